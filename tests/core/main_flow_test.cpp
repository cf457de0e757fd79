/*
 * Runs the engine from its start to its end and checks where the main flow leads: a new game, the
 * demo, a start slot, the travel screen, the main menu, and scenes that end or fail. The settings
 * that choose the start and the script of the player's actions are put in place before the run.
 * Calls queued in the script look at the state or change it while the game is going on. Afterwards
 * the error code, the state, the warnings and the messages are compared.
 */
#include <gtest/gtest.h>

#include "core/items.h"
#include "tests/support/first_game.h"
#include "tests/support/formats.h"

namespace Kestravel {
namespace {

using Common::Error;
using Texts = Common::Array<Common::String>;

void bootToTravelScreen(FirstGame &game) {
  game.config().setInt("boot_param", kTravelScreenState);
  game.untilIdle();
}

void quitAfterTravelScreen(FirstGame &game) {
  // The quit waits for the state to change, since it would otherwise end the run before the travel
  // screen has led anywhere.
  game.script().until([&] { return game.state().mainFlowState != kTravelScreenState; }).quit();
}

// Told apart by its money.
void saveInSlot(FirstGame &game, int slot, uint16 money, uint16 state = kTravelScreenState) {
  game.state().mainFlowState = state;
  game.state().setWord(kMoney, money);
  // Saving is allowed only for this one call, so the run that follows starts without the
  // permission.
  game.engine().setCanSave(true);
  ASSERT_EQ(game.engine().saveGameState(slot, "test").code, Error::kNoError);
  game.engine().setCanSave(false);
  // With the state wiped, the money can come back only through a load.
  game.state().reset();
}

TEST(MainFlow, ANewGameBeginsInTheGardenAsZuz) {
  FirstGame game;
  game.script().skipping(true).until([&] { return game.state().mainFlowState == 7010; }).quit();
  EXPECT_EQ(game.run().code, Error::kNoError);

  const GameplayState &state = game.state();
  EXPECT_EQ(state.mainFlowState, 7010);
  EXPECT_EQ(state.activeCharacter, kOwnerZuz);
  // Slot 0 is unused, Zuz's four items stand in slots 1 to 4, and the 0 after them shows that
  // there is no fifth.
  EXPECT_TRUE(std::ranges::equal(std::span(state.inventories[kOwnerZuz].slots).first(6), Bytes{0, 1, 7, 2, 5, 0}));
  EXPECT_EQ(state.inventories[kOwnerDuz].count, 0);
  EXPECT_EQ(game.engine().gameplayMusic().archiveName(), "RESOURCE.M07");
}

TEST(MainFlow, ZuzGetsTheSecondSetOfInventoryTables) {
  Common::WriteStream tables;
  // Each word holds its own position, so a handler read back tells where it was read. The 60,500
  // words are two sets of 30,250, the second being for Zuz.
  for (int word = 0; word < 60500; ++word) tables.writeUint16LE(word);
  FirstGame game;
  game.prepare();
  game.data().set("RESOURCE.000", residentArchive({{50, tables.bytes()}}));
  ASSERT_TRUE(game.play(7000));

  const GameplayState &state = game.state();
  EXPECT_EQ(state.fixedInventoryVerbHandler(kOwnerZuz, 0, 1), 30250);
  // A set begins with 121 items of 8 verbs each, 968 words. Item 120 and verb 8 give 120 * 8 + 7 =
  // 967, the last of them.
  EXPECT_EQ(state.fixedInventoryVerbHandler(kOwnerZuz, 120, 8), 30250 + 967);
  // Verb 9 is past the end of a row and must give 0, not the first verb of the next item.
  EXPECT_EQ(state.fixedInventoryVerbHandler(kOwnerZuz, 3, 9), 0);
  // Two tables of 121 by 121 follow the verbs. Items 1 and 2 in the first give 1 * 121 + 2 = 123.
  EXPECT_EQ(state.dialogueInventoryRelationHandler(1, 2, 1), 30250 + 968 + 123);
  // The last word of the last table: 30250 + 968 + 14641 + 14640 = 60499.
  EXPECT_EQ(state.dialogueInventoryRelationHandler(120, 120, 2), 60499);
  EXPECT_EQ(state.dialogueInventoryRelationHandler(121, 0, 2), 0);
}

TEST(MainFlow, MissingInventoryTablesEndTheRun) {
  // The file is missing, then too short, and at last has its chunk one byte short of the full
  // tables.
  const struct {
    std::optional<Bytes> file;
    const char *warning;
  } cases[] = {
      {std::nullopt, "Failed to open RESOURCE.000 inventory action tables"},
      {Bytes(800), "RESOURCE.000 is too small for inventory action tables"},
      {residentArchive({{50, Bytes(2 * 60500 - 1)}}), "RESOURCE.000 inventory action tables are out of range"},
  };
  for (const auto &c : cases) {
    FirstGame game;
    game.config().setInt("boot_param", 7000);
    game.data().remove("RESOURCE.000");
    if (c.file) game.data().set("RESOURCE.000", *c.file);
    EXPECT_EQ(game.run().code, Error::kReadingFailed);
    // Other warnings may stand beside it, but this one must come exactly once.
    EXPECT_EQ(std::ranges::count(game.takeWarnings(), c.warning), 1) << c.warning;
  }
}

TEST(MainFlow, TheTravelScreenLeadsToThePickedDestination) {
  FirstGame game;
  bootToTravelScreen(game);
  // Set to 3 while the travel screen is up, so that the 0 found later proves that choosing a
  // destination clears it.
  game.script().call([&] { game.state().flag(kTravelOrigin) = 3; }).click(320, 108);
  quitAfterTravelScreen(game);
  EXPECT_EQ(game.run().code, Error::kNoError);
  EXPECT_EQ(game.state().mainFlowState, 6000);
  EXPECT_EQ(game.state().flag(kTravelOrigin), 0);
  EXPECT_TRUE(game.state().hasInventoryItem(kOwnerDuz, DuzItem::kTravelMap));
  EXPECT_FALSE(game.state().hasInventoryItem(kOwnerDuz, DuzItem::kSuitcase));
}

TEST(MainFlow, ACancelledTravelScreenWithNoWayBackFails) {
  FirstGame game;
  bootToTravelScreen(game);
  game.script().key(Common::kKeyEscape);
  EXPECT_EQ(game.run().code, Error::kReadingFailed);
}

TEST(MainFlow, TheStartSlotTakesThePlaceOfANewGame) {
  FirstGame game;
  saveInSlot(game, 3, 77);
  game.config().setInt("save_slot", 3);
  // This parameter would be refused with a warning in a new game; here the start slot takes
  // precedence over it.
  game.config().setInt("boot_param", 12345);
  game.untilIdle().quit();
  EXPECT_EQ(game.run().code, Error::kNoError);
  EXPECT_EQ(game.state().word(kMoney), 77);
  // Still unset, so the preparations of a new game did not run on top of the loaded one.
  EXPECT_FALSE(game.state().flag(kZuzItemsGiven));
}

TEST(MainFlow, AnEmptyStartSlotEndsTheRun) {
  FirstGame game;
  game.config().setInt("save_slot", 0);
  // No new game is started in place of the missing one.
  EXPECT_EQ(game.run().code, Error::kReadingFailed);
}

TEST(MainFlow, TheMainMenuLoadsAndTheGameGoesOnAfterARefusal) {
  FirstGame game;
  saveInSlot(game, 1, 77);
  bootToTravelScreen(game);
  // Answers are queued before the key that opens the menu. Nothing was saved in slot 2, so the
  // first load is refused with one message, which the empty answer closes.
  game.script().answer({GUI::Answer::kLoad, 2}).answer({}).key(Common::kKeyF5);
  game.script().call([&] { EXPECT_EQ(game.system().messages.size(), 1u); });
  // The second load can work only if the game went on after the refusal.
  game.script().answer({GUI::Answer::kLoad, 1}).key(Common::kKeyF5).wait(100).quit();
  EXPECT_EQ(game.run().code, Error::kNoError);
  EXPECT_EQ(game.state().word(kMoney), 77);
}

TEST(MainFlow, LoadingAGameOfADamagedRoomKeepsTheRunningOne) {
  FirstGame game;
  // The saved game is in scene 7080, whose archive is then removed; the running game in 7060 does
  // not need it.
  saveInSlot(game, 1, 77, 7080);
  game.data().remove("RESOURCE.G08");
  game.config().setInt("boot_param", 7060);
  // 55 marks the running game and 77 the saved one, so the money tells later which of them
  // survived.
  game.untilIdle().call([&] { game.state().setWord(kMoney, 55); }).answer({GUI::Answer::kLoad, 1}).key(Common::kKeyF5);
  EXPECT_EQ(game.run().code, Error::kReadingFailed);
  EXPECT_FALSE(game.takeWarnings().empty());

  // The failed load ended the run, but the game that was running had been put in the rescue slot.
  // A second run from there must bring it back.
  game.config().setInt("save_slot", SavedGames::kRescueSlot);
  game.untilIdle().quit();
  EXPECT_EQ(game.run().code, Error::kNoError);
  // Compares scenes and not states, since the state may move on within the scene.
  EXPECT_EQ(gameplaySceneNumberForState(game.state().mainFlowState), 7060);
  EXPECT_EQ(game.state().word(kMoney), 55);
}

TEST(MainFlow, EachLoopDecidesWhatTheMainMenuMayDo) {
  const struct {
    MainMenu menu;
    InputResult result;
    bool saves;
  } cases[] = {
      {MainMenu::kNone, InputResult::kEmpty, false},
      {MainMenu::kLoads, InputResult::kMenuClosed, false},
      {MainMenu::kSavesAndLoads, InputResult::kMenuClosed, true},
  };
  for (const auto &c : cases) {
    FirstGame game;
    KestravelEngine &engine = game.prepare();
    game.state().mainFlowState = kTravelScreenState;
    // The answer must be waiting before the event opens the menu.
    game.script().answer({GUI::Answer::kSave, 1, "test"});
    game.system().getEventManager().pushEvent({Common::EventType::kMainMenu});

    Common::Event event;
    EXPECT_EQ(engine.nextInput(event, c.menu), c.result);
    // Whatever the menu was allowed to do, the permission to save must be gone once the input has
    // been handled.
    EXPECT_FALSE(engine.canSave());
    // Slot 1 starts empty in each round, so this load succeeds only where the menu really wrote
    // the save.
    EXPECT_EQ(engine.loadGameState(1).code == Error::kNoError, c.saves);
  }
}

TEST(MainFlow, TheDemoStartsAtTheBootStateWithoutZuz) {
  FirstGame game(FirstGame::kDemo);
  game.config().setInt("boot_param", 3020);
  game.untilIdle().quit();
  EXPECT_EQ(game.run().code, Error::kNoError);
  EXPECT_EQ(game.state().mainFlowState, 3020);
  EXPECT_TRUE(game.state().hasInventoryItem(kOwnerDuz, DuzItem::kSuitcase));
  EXPECT_FALSE(game.state().flag(kZuzItemsGiven));
}

TEST(MainFlow, TheLastStateEndsTheGameSilentlyAndAFailingSceneEndsTheRun) {
  for (bool fails : {false, true}) {
    FirstGame game;
    game.config().setInt("boot_param", 3020);
    // Only scene 7080 needs this archive, so the start in 3020 is not disturbed.
    game.data().remove("RESOURCE.G08");
    // Changing the state is enough to make the main flow leave the room. The final state ends the
    // game with no error, warning or message, while 7080 fails to load and gives all three.
    game.untilIdle().call([&] { game.state().mainFlowState = fails ? 7080 : kEndOfGameState; });
    EXPECT_EQ(game.run().code, fails ? Error::kReadingFailed : Error::kNoError);
    EXPECT_EQ(game.takeWarnings().empty(), !fails);
    EXPECT_EQ(game.system().messages.size(), fails ? 1u : 0u);
  }
}

TEST(MainFlow, AStateOfNoSceneEndsTheGame) {
  // No scene owns this state. Unlike a scene that fails to load, it ends the game without an
  // error.
  constexpr uint16 kStateOfNoScene = 1032;
  FirstGame game;
  game.config().setInt("boot_param", 3020);
  game.untilIdle().call([&] { game.state().mainFlowState = kStateOfNoScene; });
  EXPECT_EQ(game.run().code, Error::kNoError);
  EXPECT_EQ(game.state().mainFlowState, kStateOfNoScene);
  EXPECT_TRUE(game.system().messages.empty());
}

TEST(MainFlow, TheDemoBeginsWithTheCastlesTitleCard) {
  FirstGame game(FirstGame::kDemo);
  game.script().skipping(true).until([&] { return isImplementedGameplayState(game.state().mainFlowState); }).quit();
  EXPECT_EQ(game.run().code, Error::kNoError);
  // The thousands digit is the chapter, so any scene of chapter 4 will do.
  EXPECT_EQ(game.state().mainFlowState / 1000, 4);
}

// The entry of the mace room would bring the actor to x 207.
TEST(MainFlow, TheActorIsBackInHisPlaceAfterACancelledJourneyAndAfterALoad) {
  FirstGame game;
  GameplayState &state = game.state();
  const auto expectHimBack = [&] {
    EXPECT_EQ(state.mainFlowState, 3020);
    // The first click takes him to x 500. An entry played again would put him at 207 instead.
    EXPECT_EQ(state.savedActorX, 500);
  };
  game.config().setInt("boot_param", 3020);
  game.untilIdle().click(400, 400).wait(10'000).answer({GUI::Answer::kSave, 1, "mace room"}).key(Common::kKeyF5);

  // Asks for a journey and cancels it with Escape, which must lead back to the room.
  game.script().call([&] { state.requestTravelScreenSelection(3); }).wait(100).key(Common::kKeyEscape);
  game.script().wait(10'000).call(expectHimBack);

  // Changes a flag and sends him away, so the load has both to undo.
  game.script().call([&] { state.flag(kMaceTaken) = 1; }).click(100, 400).wait(500);
  game.script().answer({GUI::Answer::kLoad, 1}).key(Common::kKeyF5).wait(10'000).call(expectHimBack).quit();
  EXPECT_EQ(game.run().code, Error::kNoError);
  // The checks above run inside queued calls. Had the game ended early they would have been
  // skipped without failing, so the script must have been used up.
  EXPECT_TRUE(game.script().finished());
  EXPECT_FALSE(state.flag(kMaceTaken));
}

TEST(MainFlow, TheHotspotKeyMarksWhatTheRoomShows) {
  FirstGame game;
  game.config().setInt("boot_param", 3020);
  game.untilIdle().key(Common::kKeyF6).wait(500);
  size_t markers = 0;
  // Counted while the room is still running, since the quit follows at once.
  game.script().call([&] { markers = game.system().getHotspotMarkers().spots.size(); }).quit();
  EXPECT_EQ(game.run().code, Error::kNoError);
  EXPECT_EQ(markers, 20u);
}

}  // namespace
}  // namespace Kestravel
