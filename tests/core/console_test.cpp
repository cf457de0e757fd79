/*
 * Types lines into the first game's debug console and checks both the printed answer and what
 * changed in the gameplay state. `get` is tested for its parsing, its refusals and the choice of
 * items that a puzzle still lacks. `solve` is typed for the lookup of the running scene, while the
 * solvers themselves are called directly by scene number. Some changes may wait for a scene
 * restart, so the tests adopt the pending state before they look at the result.
 */
#include "core/console.h"

#include <gtest/gtest.h>

#include "core/items.h"
#include "tests/support/first_game.h"

namespace Kestravel {
namespace {

using Items = Common::Array<uint8>;

// Takes the output after the line has run, so each call returns only its own answer.
Common::String type(FirstGame &game, const Common::String &line) {
  GUI::Debugger &console = *game.prepare().getDebugger();
  EXPECT_TRUE(console.execute(line));
  return console.takeOutput();
}

Items heldByDuz(FirstGame &game) {
  const Inventory &inventory = game.state().inventories[kOwnerDuz];
  // Items stand from slot 1 on, so a count of 3 means slots 1 to 3.
  return {&inventory.slots[1], &inventory.slots[1] + inventory.count};
}

TEST(FirstGameConsole, AnswersEachLine) {
  const Common::String usage = "Usage: get <item id|all|frankie|karnak>\n";
  // The order of the rows matters: 0x2d is 45, so the first of the two adds the item and the next
  // finds it there. 4294967297 would become 1 if it were cut to 32 bits, and must be reported as
  // out of range instead.
  const struct {
    uint8 owner;
    Common::String line, answer;
  } cases[] = {
      {kOwnerDuz, "get", usage},
      {kOwnerDuz, "get 0x2d", "Added inventory item 45 to owner 0\n"},
      {kOwnerDuz, "get 45", "Inventory owner 0 already has item 45\n"},
      {kOwnerDuz, "get 45x", "Invalid inventory item id '45x'\n" + usage},
      {kOwnerDuz, "get -3", "Invalid inventory item id '-3'\n" + usage},
      {kOwnerDuz, "get 4294967297", "Inventory item id 4294967297 is out of range; valid range is 1..120\n"},
      {kOwnerZuz, "get 3", "Inventory item 3 does not belong to owner 1 or has no resource page\n"},
      {kOwnerZuz, "get frankie", "Frankenstein revival items can only be given to Duz\n"},
      {kOwnerZuz, "get karnac", "Sphinx and Karnak ceremony items can only be given to Duz\n"},
      {kOwnerZuz, "get ALL", "Added 29 inventory items with resource pages to owner 1\n"},
      {kOwnerZuz, "solve it", "Usage: solve\n"},
  };
  FirstGame game;
  for (const auto &c : cases) {
    game.state().activeCharacter = c.owner;
    EXPECT_EQ(type(game, c.line), c.answer) << c.line;
  }
  // Only the one accepted line for Duz has left an item; the refused ones changed nothing.
  EXPECT_EQ(heldByDuz(game), Items{DuzItem::kMultiTool});
}

TEST(FirstGameConsole, GivesWhatAPuzzleStillNeeds) {
  // Each command appears first with no progress and then with flags set. The flags shorten the
  // first list from 15 items to 6 and the second from 9 to 5, and the order of the rest stays the
  // same.
  const struct {
    const char *line;
    Common::Array<std::pair<StoryFlag, uint8>> flags;
    Items items;
  } cases[] = {
      {"get frankie", {}, {91, 10, 31, 51, 48, 66, 76, 37, 68, 62, 56, 93, 87, 5, 39}},
      {"get frankie",
       {{kMachineStarted, 1}, {kDiaryRead, 1}, {kOperatingTable, 1}, {kSerumDoses, 3}},
       {91, 37, 68, 62, 5, 39}},
      {"get karnak", {}, {80, 43, 38, 60, 67, 18, 42, 90, 44}},
      {"get karnak",
       {{kSphinxStage, 1}, {kSphinxBaseOpen, 1}, {kLampFilled, 1}, {kPrincessLeftPool, 1}},
       {43, 60, 18, 42, 90}},
  };
  for (const auto &c : cases) {
    FirstGame game;
    for (const auto &[flag, value] : c.flags) game.state().flag(flag) = value;
    EXPECT_TRUE(type(game, c.line).starts_with(Common::format("Added %zu ", c.items.size())));
    // The same line again finds every item in the inventory and adds none.
    EXPECT_TRUE(type(game, c.line).starts_with("Added 0 "));
    EXPECT_EQ(heldByDuz(game), c.items);
    // The line is a plain character pointer, so without the `String` the comparison would be of
    // addresses and not of text.
    EXPECT_EQ(game.state().flag(kSphinxEntry), Common::String(c.line) == "get karnak" ? 2 : 0);
  }
}

TEST(FirstGameConsole, SolveLooksUpTheRunningScene) {
  FirstGame game;
  game.state().mainFlowState = kTravelScreenState;
  EXPECT_EQ(type(game, "solve"), "State 0xffff does not belong to a gameplay scene\n");
  // 3021 is a state inside scene 3020, and the answer must name the scene.
  game.state().mainFlowState = 3021;
  EXPECT_EQ(type(game, "solve"), "No puzzle solver is available for scene 3020\n");
}

TEST(FirstGameConsole, SolvesThreePuzzles) {
  // The mural's flag goes from 0 to 2 and from 1 to 3, so what it held before is not lost. A
  // passage that is already open keeps its 2 and asks for no restart.
  const struct {
    int scene;
    const char *answer;
    StoryFlag flag = kNoFlag;
    uint8 before = 0, after = 0;
    bool restarts = false;
  } cases[] = {
      {2050, "Solved the scene 2050 scarab mural;", kMuralState, 0, 2},
      {2050, "Solved the scene 2050 scarab mural;", kMuralState, 1, 3},
      {3060, "Solved the scene 3060 globe puzzle;", kSecretDoor, 0, 1, true},
      {3060, "The secret passage to Frankie's laboratory is already open\n", kSecretDoor, 2, 2},
      {6090, "Scheduled the scene 6090 interruption;"},
  };
  FirstGame game;
  Console console(game.prepare());
  for (const auto &c : cases) {
    SCOPED_TRACE(c.scene);
    // Game and console are shared by the rows, so the state is wiped before each.
    game.state().reset();
    game.state().flag(c.flag) = c.before;
    console.solveScene(c.scene);
    EXPECT_TRUE(console.takeOutput().starts_with(c.answer));
    EXPECT_EQ(game.engine().isSceneRestartRequested(), c.restarts);
    // A solver may leave its change in the state that waits for the restart. Adopting it first
    // lets the flags be read the same way for every row.
    game.engine().adoptPendingState();
    EXPECT_EQ(game.state().flag(c.flag), c.after);
    EXPECT_EQ(game.state().bytes(kMuralTiles)[48], c.flag == kMuralState ? 48 : 0);
    // Only the interruption of scene 6090 is left as a request for the running scene to pick up.
    EXPECT_EQ(game.engine().consumeDebugSceneSolveRequest(6090), c.scene == 6090);
  }
}

TEST(FirstGameConsole, ItemsGivenBeforeARestartAreKept) {
  FirstGame game;
  // The restart is asked for before the item is given. An item written only to the state about to
  // be replaced would be lost when the pending one is adopted.
  game.engine().requestSceneRestart();
  type(game, "get 45");
  game.engine().adoptPendingState();
  EXPECT_EQ(heldByDuz(game), Items{DuzItem::kMultiTool});
}

}  // namespace
}  // namespace Kestravel
