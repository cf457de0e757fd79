#include "interface/inventory_actions.h"

#include <set>

#include "interface/inventory_rules.h"
#include "tests/interface/interface_rig.h"

namespace Kestravel {
namespace {

using Items = std::set<int>;
using Flags = std::map<StoryFlag, int>;

const Log kChanged = {"sound 1"}, kRefused = {"say 218/1"};

struct ActionRig : InterfaceRig {
  void reset(uint8 owner, const Items &items, const Flags &flags = {}) {
    state.reset();
    state.mainFlowState = 3010;
    state.activeCharacter = owner;
    for (const int item : items) state.addInventoryItem(owner, item);
    for (const auto &[flag, value] : flags) state.flag(flag) = value;
    scene.log.clear();
  }

  void act(Verb verb, uint8 item, uint8 first = 0) {
    const InventoryClick click = resolveInventoryClick(state, verb, item, first);
    if (click.kind == InventoryClick::kAsksForPartner) scene.log.push_back("with what?");
    if (click.kind != InventoryClick::kActs) return;
    if (!dispatchInventoryAction(engine, scene, {.owner = state.activeCharacter, .handler = click.handler}, click.rule))
      scene.log.push_back(Common::format("scene %u", click.handler));
  }

  Items held() const {
    const Inventory &inventory = state.inventories[state.activeCharacter];
    return {&inventory.slots[1], &inventory.slots[1] + inventory.count};
  }
};

TEST(InventoryRules, ChangeItemsAndFlags) {
  // clang-format off
  const struct {
    Verb verb;
    uint8 item, with;
    Flags before;
    Items after;
    Flags flags;
    Log log;
    uint8 owner = kOwnerDuz;
  } kCases[] = {
      {kOpen, 25, 0, {}, {25, 2, 3, 4, 5, 6, 7, 8, 10, 16, 18, 19, 20, 21, 102, 103, 104}, {{kSuitcaseOpened, 1}}, kChanged},
      {kOpen, 25, 0, {{kSuitcaseOpened, 1}}, {25}, {}, kRefused},
      {kOpen, 1, 0, {}, {1, 41}, {{kMoneyFound, 1}}, kChanged},
      {kOpen, 1, 0, {{kMoneyFound, 1}}, {1}, {}, kRefused},
      {kOpen, 29, 0, {}, {29}, {{kTravelOpen, 1}}, {"tape", "sound 1"}},
      {kUse, 29, 9, {}, {29, 9}, {{kTravelOpen, 1}}, {"tape", "sound 1"}},
      {kOpen, 29, 0, {{kTravelOpen, 1}}, {29}, {{kTravelOpen, 1}}, {"tape"}},
      {kOpen, 51, 0, {}, {51}, {{kDiaryRead, 1}}, {"still 1", "sound 1"}},
      {kLook, 33, 0, {}, {33}, {}, {"still 0"}},
      {kLook, 81, 0, {}, {81}, {}, {"still 2"}},
      {kLook, 88, 0, {}, {88}, {}, {"still 3"}},
      {kLook, 105, 0, {}, {105}, {}, {"still 4"}},
      {kLook, 106, 0, {}, {106}, {}, {"map"}},
      {kUse, 60, 67, {}, {60}, {{kLampFilled, 1}}, kChanged},
      {kUse, 27, 61, {}, {107}, {}, kChanged},
      {kGive, 27, 61, {}, {27, 61}, {}, {}},
      {kUse, 61, 0, {}, {61}, {}, {"with what?"}},
      {kUse, 78, 69, {{kTigerFed, 1}}, {17}, {}, kChanged},
      {kUse, 78, 69, {}, {78, 69}, {}, kRefused},
      {kUse, 79, 108, {}, {79, 108}, {}, {"scene 310"}},
      {kOpen, 59, 0, {{kPillsInBox, 1}}, {14, 15}, {{kPillsInBox, 0}}, kChanged},
      {kUse, 14, 15, {}, {59}, {{kPillsInBox, 1}}, kChanged},
      {kUse, 14, 13, {}, {13}, {{kPillsInBox, 1}}, kChanged},
      {kOpen, 13, 0, {{kPillsInBox, 1}}, {13, 14}, {{kPillsInBox, 0}}, kChanged},
      {kOpen, 13, 0, {}, {13}, {}, kRefused},
      {kUse, 15, 58, {}, {13, 58}, {}, kChanged},
      {kUse, 12, 58, {}, {11, 58}, {}, kChanged},
      {kUse, 45, 95, {{kMultiTool, 5}}, {45, 95}, {}, kRefused},
      {kUse, 45, 95, {{kMultiTool, 7}}, {45, 95}, {}, {"sound 1", "say 190/1"}},
      {kClose, 45, 0, {{kMultiTool, 9}}, {45}, {{kMultiTool, 10}}, kChanged},
      {kClose, 45, 0, {{kMultiTool, 2}}, {45}, {{kMultiTool, 2}}, kRefused},
      {kUse, 8, 15, {}, {8, 15}, {}, {"scene 68"}, kOwnerZuz},
      {kOpen, 33, 0, {}, {33}, {}, {"scene 66"}, kOwnerZuz},
      {kOpen, 26, 0, {{kMultiTool, 8}}, {26}, {{kMultiTool, 9}}, kChanged, kOwnerZuz},
      {kClose, 26, 0, {}, {26}, {}, {"say 22/1"}, kOwnerZuz},
      {kOpen, 25, 0, {}, {25}, {{kSuitcaseOpened, 0}}, {}, kOwnerZuz},
  };
  // clang-format on
  ActionRig rig;
  for (const auto &row : kCases) {
    for (const bool swapped : {false, row.with != 0}) {
      SCOPED_TRACE(Common::format("verb %u, items %u and %u, swapped %d", row.verb, row.item, row.with, swapped));
      rig.reset(row.owner, {row.item, row.with}, row.before);
      swapped ? rig.act(row.verb, row.with, row.item) : rig.act(row.verb, row.item, row.with);
      EXPECT_EQ(rig.held(), row.after);
      for (const auto &[flag, value] : row.flags) EXPECT_EQ(rig.state.flag(flag), value);
      EXPECT_EQ(rig.scene.log, row.log);
    }
  }
}

TEST(InventoryRules, TheWalletAddsItsMoneyOnce) {
  ActionRig rig;
  rig.reset(kOwnerDuz, {1});
  rig.state.setWord(kMoney, 400);
  rig.act(kOpen, 1);
  rig.act(kOpen, 1);
  EXPECT_EQ(rig.state.word(kMoney), 435);
}

TEST(InventoryRules, TheMultiToolGoesRoundAndAltersTheWire) {
  ActionRig rig;
  const int kNextTool[] = {1, 3, 3, 5, 5, 7, 7, 9, 9, 1, 1};
  for (int tool = 0; tool <= 10; ++tool) {
    rig.reset(kOwnerDuz, {45}, {{kMultiTool, tool}, {kInventoryChanged, 0}});
    rig.act(kOpen, 45);
    EXPECT_EQ(rig.state.flag(kMultiTool), kNextTool[tool]) << tool;
    EXPECT_EQ(rig.state.flag(kInventoryChanged), 1);
  }
  EXPECT_EQ(rig.state.inventories[kOwnerDuz].artPage[45], 30);
  EXPECT_EQ(rig.state.inventories[kOwnerZuz].artPage[26], 30);

  rig.reset(kOwnerDuz, {45, 95}, {{kMultiTool, 7}});
  rig.act(kUse, 95, 45);
  EXPECT_EQ(rig.state.inventories[kOwnerDuz].artPage[95], kAlteredWireArtPage);
}

TEST(InventoryRules, TheGamesOwnTableNamesTheMagnet) {
  const struct {
    uint16 number;
    Items after;
  } kCases[] = {{0, {15, 64}}, {231, {15, 64}}, {150, {13, 64}}};
  ActionRig rig;
  for (const auto &row : kCases) {
    rig.reset(kOwnerDuz, {15, 64});
    rig.state.useRelationHandlers[15 * GameplayState::kItemIds + 64] = row.number;
    rig.act(kUse, 64, 15);
    EXPECT_EQ(rig.held(), row.after) << row.number;
  }
}

TEST(InventoryRules, TheStoryGoesOnWithoutPictures) {
  ActionRig rig;
  rig.scene.hasMedia = false;
  rig.reset(kOwnerDuz, {29, 51, 33});
  rig.act(kOpen, 29);
  rig.act(kOpen, 51);
  rig.act(kLook, 33);
  EXPECT_TRUE(rig.state.flag(kTravelOpen));
  EXPECT_TRUE(rig.state.flag(kDiaryRead));
  EXPECT_EQ(rig.scene.log, (Log{"sound 1", "sound 1", "say 218/1"}));
}

TEST(InventoryRules, GiveWayToANumberThatTheRoomTakes) {
  ActionRig rig;
  for (const auto &[state, expected] : {std::pair{3020, "scene 144"}, {3010, "map"}}) {
    rig.reset(kOwnerDuz, {106});
    rig.state.mainFlowState = state;
    rig.state.setFixedInventoryVerbHandler(106, kLook, 144);
    rig.act(kLook, 106);
    EXPECT_EQ(rig.scene.log, Log{expected});
  }
}

TEST(InventoryHandlers, GoToTheSceneOrGetAnAnswer) {
  // clang-format off
  const struct {
    uint16 handler, state;
    const char *expected;
    uint8 owner = kOwnerDuz;
  } kCases[] = {
      {69, 3010, "scene 69"},   {70, 3010, "say 218/1"},  {200, 3010, "scene 200"}, {224, 3010, "scene 224"},
      {227, 3010, "scene 227"}, {230, 3010, "scene 230"}, {231, 3010, "scene 231"}, {238, 3010, "scene 238"},
      {299, 3010, "say 218/1"}, {300, 3010, "scene 300"}, {81, 3010, "say 76/0"},   {108, 3010, "say 100/0"},
      {141, 3010, "say 130/0"}, {144, 3010, "say 133/0"}, {144, 3021, "scene 144"}, {178, 3020, "say 218/1"},
      {183, 3010, "say 170/0"}, {226, 3010, "say 213/1"}, {229, 3010, "say 216/0"}, {232, 3010, "say 218/1"},
      {183, 7050, "say 22/1", kOwnerZuz}, {239, 7050, "say 22/1", kOwnerZuz}, {230, 7050, "scene 230", kOwnerZuz},
  };
  // clang-format on
  ActionRig rig;
  for (const auto &row : kCases) {
    rig.reset(row.owner, {70}, {{kMultiTool, 7}});
    rig.state.mainFlowState = row.state;
    rig.state.setFixedInventoryVerbHandler(70, kTake, row.handler);
    rig.act(kTake, 70);
    EXPECT_EQ(rig.scene.log, Log{row.expected}) << row.handler << " in " << row.state;
  }
}

// What Duz starts with, and what rooms hand him without asking for the result of a rule.
const Items kGivenByRooms = {1,  9,  106, 22, 24, 25, 26, 27, 28, 29, 30, 31, 32, 33, 34,  35,  36,  37, 39, 40,
                             42, 43, 44,  45, 46, 47, 48, 49, 50, 51, 52, 53, 54, 55, 57,  58,  60,  61, 62, 63,
                             64, 65, 66,  67, 68, 69, 70, 71, 72, 73, 75, 76, 77, 78, 79,  80,  81,  82, 83, 84,
                             85, 86, 87,  88, 89, 90, 91, 92, 94, 95, 96, 97, 98, 99, 100, 101, 105, 108};
// What rooms give for the result of a rule: {asked for, given}.
constexpr std::pair<int, int> kTrades[] = {{2, 23}, {8, 56}, {17, 38}, {21, 59}, {15, 12}, {11, 74}};
constexpr int kBeachDose = 93;  // appears after handler 310

// Tries every verb on every item and every pair until nothing new turns up. What is used up is given back, so this
// asks whether a way exists, not whether a player can spoil it.
TEST(InventoryRules, ReachEveryItemFromThoseThatRoomsGive) {
  ActionRig rig;
  rig.reset(kOwnerDuz, {}, {{kTigerFed, 1}});
  Items reached = kGivenByRooms;
  const auto attempt = [&](Verb verb, int item, int first) {
    if (!findInventoryRule(kOwnerDuz, verb, item, first, 0)) return;
    rig.hold({uint8(item), uint8(first)});
    rig.act(verb, item, first);
    reached.merge(rig.held());
  };

  for (Items known; known != reached;) {
    known = reached;
    for (const int item : known) {
      for (const Verb verb : {kLook, kOpen, kClose}) attempt(verb, item, 0);
      for (const int first : known) attempt(kUse, item, first);
    }
    for (const auto &[asked, given] : kTrades)
      if (reached.contains(asked)) reached.insert(given);
    if (std::count(rig.scene.log.begin(), rig.scene.log.end(), "scene 310")) reached.insert(kBeachDose);
  }

  // A room's own tables may ask for any item that has a picture.
  rig.state.initializeDuzItemResourcePages();
  for (int item = 1; item <= kLastInventoryItem; ++item)
    EXPECT_EQ(reached.contains(item), rig.state.inventories[kOwnerDuz].artPage[item] != kNoArtPage) << item;
  for (const StoryFlag asked : {kTravelOpen, kDiaryRead, kLampFilled}) EXPECT_TRUE(rig.state.flag(asked)) << asked;
}

}  // namespace
}  // namespace Kestravel
