#include <gtest/gtest.h>

#include "tests/support/second_game.h"
#include "tests/support/test_room.h"
#include "tests/support/velmora_formats.h"
#include "velmora/interface/layout.h"
#include "velmora/presentation/opening.h"
#include "velmora/state/input.h"
#include "velmora/state/settings.h"

namespace Kestravel::Velmora {
namespace {

using Common::Error;
using enum VelmoraGameType;

constexpr uint16 kUnknownRoom = 6232;

const VelmoraRoomEntry *findTestRoom(uint16 room) { return room == kUnknownRoom ? nullptr : &TestRoom::kEntry; }

// The engine with a test room behind every number. A narration takes its own time, which tells what has been played.
struct Game : SecondGame {
  static constexpr uint32 kCard = 3000, kOpening = 6000, kDemoEnding = 12000;

  explicit Game(VelmoraGameType type = kFull) : SecondGame(type, SampleGame::Look::kPlain, &findTestRoom) {
    static const Bytes kTexts = [] {
      TextLines::Cues narration{{0, {"a", "b"}}, {11, {"a", "b", "c", "d"}}};
      for (int chapter = 1; chapter <= kVelmoraLastChapter; ++chapter) narration[chapter] = {"card"};
      return textArchive({.ownStages = {{kNarratorStage, narration}}});
    }();
    data->set("RESOURCE.003", kTexts);
  }

  TestRoom &testRoom() { return static_cast<TestRoom &>(scene()); }
  Bytes items() { return {inventory().items().begin(), inventory().items().end()}; }
  uint32 narrated() { return (system.millis() - 1000) / kCard * kCard; }

  void pick(int line) {
    system.script().wait(100);  // until the menu is open
    for (int down = 0; down < line; ++down) system.script().key(Common::kKeyDown);
    system.script().key(Common::kKeyReturn);
  }
};

TEST(VelmoraEngine, BeginsAsEditionAndSettingsSay) {
  const struct {
    VelmoraGameType type;
    int boot, reached, menuLine;  // -1: the chapter menu is not expected
    uint16 room;
    uint32 narrated;
    int reachedAfter;
  } cases[] = {
      {kShackDemo, 0, 0, -1, 5030, Game::kOpening, 0},
      {kShackDemo, 6350, 4, -1, 5030, Game::kOpening, 4},
      {kMuseumDemo, 4030, 0, -1, 4050, 0, 0},
      {kFull, 0, 0, -1, 2020, Game::kOpening + Game::kCard, 1},
      {kFull, 0, 7, -1, 2020, Game::kOpening + Game::kCard, 1},
      {kFull, 2020, 3, -1, 2020, Game::kOpening, 3},
      {kFull, 4010, 0, -1, 4010, Game::kCard, 2},
      {kFull, 5030, 0, -1, 5030, Game::kCard, 3},
      {kFull, 6350, 0, -1, 6350, Game::kCard, 4},
      {kFull, 7010, 6, -1, 7010, Game::kCard, 6},
      {kFull, 8100, 0, -1, 8100, Game::kCard, 6},
      {kFull, 6223, 0, -1, 6223, 0, 0},
      {kFull, 1000, 0, 0, 2020, Game::kOpening + Game::kCard, 1},
      {kFull, 0, 5, 3, 6350, Game::kOpening + Game::kCard, 5},
  };
  for (const auto &row : cases) {
    SCOPED_TRACE(Common::format("edition %d, boot %d, reached %d", int(row.type), row.boot, row.reached));
    Game game(row.type);
    game.system.config().setInt(kLastChapterKey, row.reached);
    if (row.menuLine >= 0) {
      game.system.script().wait(Game::kOpening + 500);
      game.pick(row.menuLine);
    }
    game.start(row.boot);
    EXPECT_EQ(game.room(), row.room);
    EXPECT_EQ(game.narrated(), row.narrated);
    EXPECT_EQ(game.testRoom().history, "start ");
    EXPECT_EQ(game.records().gameType, row.type);
    EXPECT_EQ(game.inventory().chapter(), velmoraChapterOf(row.room));
    EXPECT_EQ(game.system.config().getInt(kLastChapterKey), row.reachedAfter);
  }
}

TEST(VelmoraEngine, SaysWhyItCannotBegin) {
  const std::tuple<int, Common::Path, Error::Code, const char *> cases[] = {
      {kUnknownRoom, "", Error::kNoSuchRoom, "Velmora has no room 6232"},
      {1999, "", Error::kNoSuchRoom, "Velmora has no room 1999"},
      {65536 + 6220, "", Error::kNoSuchRoom, "Velmora has no room 71756"},
      {6220, TestRoom::obstacle(6220), Error::kReadingFailed, "Cannot load Velmora scene 6220"},
      {6350, TestRoom::obstacle(6350), Error::kReadingFailed, "Cannot load Velmora chapter resources"},
      {6220, "kestravel.dat", Error::kReadingFailed, "Cannot load Velmora text catalogue"},
      {0, "RESOURCE.003", Error::kReadingFailed, "Cannot play Velmora opening"},
      {7010, "RESOURCE.003", Error::kReadingFailed, "Cannot play Velmora chapter card 5"},
  };
  for (const auto &[boot, spoiledFile, code, message] : cases) {
    Game game;
    game.system.config().setInt("boot_param", boot);
    game.data->set(spoiledFile, {0});
    const Error result = game.run();
    EXPECT_EQ(result.code, code) << message;
    EXPECT_EQ(result.message, message);
    EXPECT_EQ(velmoraChapterReached(), 0);
  }
}

TEST(VelmoraEngine, BeginsWithASavedGameWithoutOpening) {
  Game game(kShackDemo);
  game.start();
  game.records().shack.meltState = 2;
  game.inventory().add(9);
  ASSERT_EQ(game.engine().saveGameState(3, "melting").code, Error::kNoError);
  game.inventory().remove(9);

  game.system.config().setInt("save_slot", 3);
  game.start();
  EXPECT_EQ(game.narrated(), Game::kOpening) << "that of the first start";
  EXPECT_EQ(game.testRoom().history, "restore resume ");
  EXPECT_EQ(game.records().shack.meltState, 2);
  EXPECT_EQ(game.items(), Bytes{9});

  game.system.config().setInt("save_slot", 4);
  EXPECT_EQ(game.run().code, Error::kReadingFailed);
}

TEST(VelmoraEngine, QuittingInTheOpeningReachesNoChapter) {
  Game game;
  game.system.script().wait(100).quit();
  EXPECT_EQ(game.run().code, Error::kNoError);
  EXPECT_EQ(game.narrated(), 0u);
  EXPECT_EQ(velmoraChapterReached(), 0);
}

TEST(VelmoraEngine, TheHostsMenuOpensInTheOpening) {
  for (const int key : {Common::kKeyF5, Common::kKeyF1}) {
    Game game;
    game.system.script().wait(100).answer({GUI::Answer::kQuit}).key(key);
    EXPECT_FALSE(game.engine().startUp());
    EXPECT_EQ(game.engine().result().code, Error::kNoError);
    EXPECT_EQ(game.narrated(), 0u);
  }
}

TEST(VelmoraEngine, ARoomChangeKeepsItemsAndRecords) {
  Game game;
  game.start(2060);
  game.inventory().add(15);
  game.inventory().hospital().water = 1;
  VelmoraSaveState &left = game.records();
  left.hospital.wigState = left.roomState.booksState = left.roomState.digitsTyped = 2;
  game.testRoom().leave({2022, {700, 500}, kLeft});
  game.frame();

  const VelmoraSaveState &s = game.records();
  EXPECT_EQ(game.testRoom().history, "enter resume ");
  EXPECT_EQ(std::tuple(s.room, s.actorX, s.actorY, s.facing), std::tuple(2022, 700, 500, 6));
  EXPECT_EQ(std::tuple(s.hospital.wigState, s.roomState.booksState, s.roomState.digitsTyped), std::tuple(2, 2, 0));
  EXPECT_EQ(game.items(), (Bytes{1, 2, 3, 4, 15}));
  EXPECT_EQ(game.inventory().hospital().water, 1);

  game.data->remove("RESOURCE.S01");
  game.testRoom().leave({.room = 2080, .doorSound = true});
  game.frame();
  EXPECT_EQ(game.system.warnings, Common::Array<Common::String>(2, "Failed to open RESOURCE.S01")) << "the door's cues";
}

TEST(VelmoraEngine, AFailedRoomChangeEndsTheGameAndKeepsTheRoom) {
  for (const auto &[target, code] : {std::pair{kUnknownRoom, Error::kNoSuchRoom}, {6180, Error::kReadingFailed}}) {
    Game game;
    game.start(6220);
    game.data->set(TestRoom::obstacle(6180), {0});
    game.testRoom().leave({target});
    EXPECT_FALSE(game.engine().runFrame());
    EXPECT_EQ(game.engine().result().code, code);
    EXPECT_EQ(game.testRoom().history, "start ");
  }
}

TEST(VelmoraEngine, AGameThatEndsAtADamagedRoomGoesOnBeforeTheDoor) {
  Game game;
  game.system.config().setInt("boot_param", 6223);
  game.data->set(TestRoom::obstacle(6180), {0});
  game.system.script().until([&] { return game.engine().scene(); }).call([&] { game.inventory().add(15); });
  game.system.script().click(500, 400).call([&] {
    game.inventory().remove(15);
    game.testRoom().leave({6180});
  });
  EXPECT_EQ(game.run().code, Error::kReadingFailed);

  game.system.config().setInt("save_slot", SavedGames::kRescueSlot);
  game.start();
  EXPECT_EQ(game.room(), 6223);
  EXPECT_TRUE(game.inventory().contains(15));
}

TEST(VelmoraEngine, AChapterThatFollowsKeepsTheRecordsOfTheOthers) {
  Game game;
  game.start(6080);
  game.records().town.searchState = game.records().hopi.climbLevel = game.records().roomState.booksState = 2;
  game.inventory().town().item29Stage = game.inventory().hopi().boneBundleMade = 1;
  game.inventory().add(29);
  game.testRoom().chapterOver = true;
  game.frame();
  EXPECT_EQ(game.room(), 7010);
  EXPECT_EQ(game.narrated(), Game::kCard);
  EXPECT_EQ(game.records().town.searchState, 2);
  EXPECT_EQ(game.inventory().town().item29Stage, 1);
  EXPECT_FALSE(game.records().hopi.climbLevel || game.records().roomState.booksState);
  EXPECT_FALSE(game.inventory().hopi().boneBundleMade);
  EXPECT_EQ(game.items(), (Bytes{1, 2, 3, 4, 5, 6, 7}));
  EXPECT_EQ(velmoraChapterReached(), 5);

  game.testRoom().leave({8092});
  game.frame();
  game.testRoom().leave({8350});
  game.frame();
  EXPECT_EQ(game.room(), 8100);
  EXPECT_EQ(game.testRoom().history, "start ");
  EXPECT_EQ(game.records().town.searchState, 2);
  EXPECT_EQ(game.items(), (Bytes{1, 2, 3, 5, 6, 7, 8, 9}));
  EXPECT_EQ(velmoraChapterReached(), 6);
}

TEST(VelmoraEngine, AfterTheLastChapterThePlayerChoosesOneOrLeaves) {
  Game game;
  game.start(9030);
  setVelmoraChapterReached(6);
  game.records().town.searchState = 2;
  game.testRoom().chapterOver = true;
  game.system.script().wait(100);
  game.pick(5);
  game.frame();
  EXPECT_EQ(game.room(), 8100);
  EXPECT_EQ(game.records().town.searchState, 0);

  game.testRoom().chapterOver = true;
  game.system.script().wait(100);
  game.pick(kVelmoraLastChapter + 1);
  EXPECT_FALSE(game.engine().runFrame());
  EXPECT_EQ(game.engine().result().code, Error::kNoError);
}

TEST(VelmoraEngine, AGameIsLoadedFromTheOpeningOrTheChaptersBeforeAnyRuns) {
  const Common::Point loadLine = layout::menuLine(kVelmoraLastChapter, kVelmoraLastChapter + 2).center();
  for (const bool fromChapters : {false, true}) {
    Game game;
    HostScript &script = game.system.script();
    game.start(6220);
    ASSERT_EQ(game.engine().saveGameState(1, "street").code, Error::kNoError);
    game.records().room = kUnknownRoom;
    ASSERT_EQ(game.engine().saveGameState(2, "nowhere").code, Error::kNoError);
    game.start(9030);
    game.testRoom().chapterOver = true;
    script.wait(100).key(Common::kKeyUp).key(Common::kKeyReturn);
    ASSERT_FALSE(game.engine().runFrame() || game.engine().scene());

    const auto askToLoad = [&] { fromChapters ? script.click(loadLine.x, loadLine.y) : script.key(Common::kKeyF5); };
    script.wait(100);
    if (fromChapters) script.key(Common::kKeyEscape).wait(100);
    script.answer({GUI::Answer::kLoad, 2}).answer({});
    askToLoad();
    script.wait(100).call([&] { EXPECT_FALSE(game.engine().scene()); }).answer({GUI::Answer::kLoad, 1});
    askToLoad();
    script.wait(100).quit();
    game.system.config().setForThisRun("boot_param", "1000");
    EXPECT_EQ(game.run().code, Error::kNoError);
    EXPECT_EQ(game.system.messages.size(), 1u);
    ASSERT_TRUE(game.engine().scene());
    EXPECT_EQ(game.room(), 6220);
    EXPECT_EQ(game.testRoom().history, "restore resume ");
  }
}

TEST(VelmoraEngine, ADemoEndsWithItsEnding) {
  Game game(kShackDemo);
  game.system.script().until([&] { return game.engine().scene(); }).call([&] { game.testRoom().chapterOver = true; });
  EXPECT_EQ(game.run().code, Error::kNoError);
  EXPECT_EQ(game.narrated(), Game::kOpening + Game::kDemoEnding);
}

TEST(VelmoraEngine, SavingIsRefusedWhileAScenePlays) {
  Game game;
  game.start(6220);
  game.testRoom().scenePlays = true;
  Common::WriteStream stream, tooSmall(100);
  EXPECT_EQ(game.engine().saveGameStream(stream).code, Error::kWritingFailed);
  EXPECT_TRUE(stream.bytes().empty());
  EXPECT_TRUE(game.engine().canLoadGameStateCurrently());

  game.testRoom().scenePlays = false;
  EXPECT_EQ(game.engine().saveGameStream(stream).code, Error::kNoError);
  EXPECT_EQ(game.engine().saveGameStream(tooSmall).code, Error::kWritingFailed);
}

TEST(VelmoraEngine, ALoadedGameReplacesTheRunningOneBeforeThatGoesOn) {
  Game game;
  game.start(6220);
  game.records().town.dialPosition = 200;
  game.records().town.searchState = 1;
  game.frame();
  ASSERT_EQ(game.engine().saveGameState(1, "street").code, Error::kNoError);

  game.start(9030);
  game.testRoom().filmPlays = game.testRoom().chapterOver = true;
  game.system.script().answer({GUI::Answer::kLoad, 1});
  game.key(Common::kKeyF5);
  EXPECT_EQ(game.room(), 6220);
  EXPECT_EQ(game.testRoom().history, "restore resume ");
  EXPECT_EQ(std::tuple(game.records().town.searchState, game.records().town.dialPosition), std::tuple(1, 69));
  EXPECT_EQ(game.items(), (Bytes{1, 2, 3, 4, 5}));
}

TEST(VelmoraEngine, ARefusedSavedGameLeavesTheRunningOneAlone) {
  Game game;
  game.start(6220);
  const Bytes good = game.save();
  const auto savedAs = [&](uint16 room, VelmoraGameType type) {
    game.records() = {.room = room, .gameType = type};
    return game.save();
  };
  for (const Bytes &bad : {Bytes(good.begin(), good.end() - 1), savedAs(5030, kShackDemo), savedAs(kUnknownRoom, kFull),
                           savedAs(9010, kFull)}) {
    EXPECT_EQ(game.load(bad).code, Error::kReadingFailed);
    EXPECT_EQ(game.testRoom().history, "start ");
  }
  EXPECT_EQ(game.load(good).code, Error::kNoError);
}

TEST(VelmoraEngine, ASavedGameWhoseRoomCannotBeLoadedIsRefusedAndTheGameGoesOn) {
  SecondGame game;
  game.start(6280);
  game.settle();
  ASSERT_EQ(game.engine().saveGameState(1, "").code, Error::kNoError);
  game.data->remove("RESOURCE.F28");

  game.start(2060);
  game.settle();
  game.inventory().add(15);
  game.system.script().answer({GUI::Answer::kLoad, 1});
  game.key(Common::kKeyF5);
  game.play(100);
  EXPECT_EQ(game.system.messages,
            Common::Array<Common::String>{"Cannot load Velmora scene 6280\nRESOURCE.F28 is missing"});
  EXPECT_EQ(game.room(), 2060);
  EXPECT_TRUE(game.inventory().contains(15));
}

TEST(VelmoraEngine, AFrameInWhichNothingHasChangedIsNotPresented) {
  Game game;
  game.start(6220);
  game.frame();
  const uint32 version = game.system.pictureVersion();
  game.play(1000);
  EXPECT_EQ(game.system.pictureVersion(), version);
  game.key('i');
  game.play(1000);
  EXPECT_EQ(game.system.pictureVersion(), version + 1);
}

TEST(VelmoraEngine, ScrollsByKeysAndAtTheEdges) {
  Game game;
  game.start(6220);
  const std::pair<Common::Point, int> places[] = {
      {{23, 84}, -1}, {{24, 300}, 0}, {{999, 300}, 0}, {{0, 684}, 0}, {{1000, 683}, 1}};
  for (const auto &[pointer, direction] : places) {
    game.move(pointer);
    EXPECT_EQ(game.testRoom().scrolling, direction) << pointer.x;
  }
  game.system.getEventManager().pushEvent({Common::EventType::kKeyDown, Common::kKeyLeft});
  game.frame();
  EXPECT_EQ(game.testRoom().scrolling, -1);
  game.testRoom().scenePlays = true;
  game.frame();
  EXPECT_EQ(game.testRoom().scrolling, 0);

  game.testRoom().scenePlays = false;
  game.key(Common::kKeyF5);
  game.frame();
  EXPECT_EQ(game.testRoom().scrolling, 1) << "the menu may have swallowed the key's release";
  game.key('i');
  EXPECT_EQ(game.testRoom().scrolling, 0);
}

TEST(VelmoraEngine, InputGoesToTheRoomOrSkipsItsFilm) {
  Game game;
  game.start(6220);
  game.click({500, 400});
  game.testRoom().filmPlays = true;
  game.click({500, 400});
  game.key(Common::kKeyEscape);
  EXPECT_EQ(game.testRoom().history, "start use skipSpeech skipVideo ");

  game.testRoom().history.clear();
  for (const int key : {Common::kKeyEscape, Common::kKeyF1}) {
    game.system.getEventManager().pushEvent({Common::EventType::kKeyDown, key});
  }
  game.system.script().wait(100);
  game.key(Common::kKeyEscape);
  game.frame();
  EXPECT_EQ(game.testRoom().history, "") << "the menu drops a request to skip";
}

TEST(VelmoraEngine, TheMenuStopsTimeSavesAndStartsChapters) {
  constexpr int kSave = 1, kChapters = 3, kQuit = 5;
  Game game;
  game.start(6220);
  setVelmoraChapterReached(2);
  game.records().town.searchState = 2;
  game.system.script().key(Common::kKeyF1).wait(60'000).answer({GUI::Answer::kSave, 7, "from the menu"});
  game.pick(kSave);
  game.playUntil([&] { return game.system.script().finished(); });
  EXPECT_LT(game.engine().getTotalPlayTime(), 100u);

  game.system.script().wait(60'000).key(Common::kKeyF1);
  game.pick(kChapters);
  game.pick(1);
  game.pick(1);
  game.playUntil([&] { return game.room() == 4010; });
  EXPECT_EQ(game.records().town.searchState, 0);
  ASSERT_EQ(game.engine().saveGameState(8, "a new game").code, Error::kNoError);
  const SavedGames saves(game.system.userFolder(), game.system.config().get("edition"));
  EXPECT_LT(saves.read(8).value().info.playTime, 60'000u) << "the game before it does not count";
  ASSERT_EQ(game.engine().loadGameState(7).code, Error::kNoError);
  game.frame();
  EXPECT_EQ(game.records().town.searchState, 2);

  game.system.script().key(Common::kKeyF1);
  game.pick(kQuit);
  game.pick(1);
  EXPECT_FALSE(game.engine().runFrame());
  EXPECT_EQ(game.engine().result().code, Error::kNoError);
}

TEST(VelmoraEngine, TheSoundOfAFilmOrAVoiceWaitsWhileTheMenuIsOpen) {
  for (const auto &[film, voice] : {std::pair{false, false}, {true, false}, {false, true}}) {
    Game game;
    game.data->set("DATAACA0.000", soundBankOf(6001, {{1, Bytes(22050)}}));
    game.start(6220);
    game.testRoom().filmPlays = film;
    if (voice) game.testRoom().audio.playSpeech(1, true);
    Audio::Mixer &mixer = game.system.getMixer();
    Common::SeekableReadStream oneSecond(Bytes(1000));
    const Audio::SoundHandle sound = mixer.playStream(Audio::Mixer::kMusic, Audio::makeRawStream(oneSecond, 1000, 0));
    game.system.script().key(Common::kKeyF1).wait(5000);
    game.key(Common::kKeyEscape);
    EXPECT_EQ(mixer.isSoundHandleActive(sound), film || voice);
    game.system.delay(1000);
    EXPECT_FALSE(mixer.isSoundHandleActive(sound));
  }
}

TEST(VelmoraEngine, ShowsTheRoomAndMakesItsThumbnail) {
  Game game;
  Graphics::ManagedSurface thumb(160, 100, Graphics::PixelFormat::createFormatRGB565());
  EXPECT_FALSE(game.engine().copySaveThumbnail(thumb));
  game.start(6220);
  game.frame();
  EXPECT_EQ(game.system.getScreen().getPixel(1023, 683), TestRoom::kColour);
  ASSERT_TRUE(game.engine().copySaveThumbnail(thumb));
  EXPECT_EQ(std::count(thumb.row565(0), thumb.row565(100), TestRoom::kColour), 160 * 100);
}

TEST(VelmoraEngine, ARoomCoversTheLastFrameAndIsDrawnAnewForItsThumbnail) {
  constexpr uint16 kLeftOver = 0xF81F;
  SecondGame game(kFull, SampleGame::Look::kLabelled);
  game.start(6280);
  game.settle();
  Graphics::Surface screen = game.system.changeScreen();
  screen.fillRect(screen.bounds(), kLeftOver);
  game.frame();
  EXPECT_EQ(std::count(screen.row565(0), screen.row565(screen.h), kLeftOver), 0);

  Graphics::ManagedSurface thumb(160, 100, screen.format), shown = thumb;
  shown.stretchFrom(screen.getSubArea(kVelmoraViewport), shown.bounds());
  ASSERT_TRUE(game.engine().copySaveThumbnail(thumb));
  EXPECT_TRUE(thumb.bytes == shown.bytes);
}

TEST(VelmoraEngine, TheConsoleGivesItemsAndUnlocksChapters) {
  Game game;
  game.start(7020);
  const std::tuple<const char *, const char *, size_t, int> steps[] = {
      {"get 16", "Added 1 ", 8, 0},   {"get 16", "Added 0 ", 8, 0},    {"get 17", "Usage: get", 8, 0},
      {"get 9x", "Usage: get", 8, 0}, {"get", "Usage: get", 8, 0},     {"get all", "Added 8 ", 16, 0},
      {"unlock", "Chapters", 16, 6},  {"unlock 2", "Chapters", 16, 2}, {"unlock 7", "Usage: unlock", 16, 2},
  };
  GUI::Debugger &console = *game.engine().getDebugger();
  for (const auto &[line, answer, items, reached] : steps) {
    console.execute(line);
    EXPECT_TRUE(console.takeOutput().starts_with(answer)) << line;
    EXPECT_EQ(game.items().size(), items) << line;
    EXPECT_EQ(velmoraChapterReached(), reached) << line;
  }
}

}  // namespace
}  // namespace Kestravel::Velmora
