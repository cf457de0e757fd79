#include <gmock/gmock.h>
#include <sys/wait.h>

#include <csignal>

#include "host/common/log.h"
#include "host/engine/meta_engine.h"
#include "host/engine/saved_games.h"
#include "host/system/virtual_system.h"
#include "tests/support/damage.h"
#include "tests/support/test_files.h"

namespace {

using Common::Error;
using Common::EventType;
using GUI::Answer;
using testing::ElementsAre;
using testing::HasSubstr;

struct InPlace final : Graphics::HotspotRenderer {
  void layout(const Graphics::ScreenLayout &, int, int) override {}
  Common::Point toOverlay(Common::Point point) const override { return point; }
};

// A game whose whole state is a text, and that notes the events it gets.
struct NoteGame final : Engine {
  using Engine::Engine;

  Error run() override {
    system().initGraphics(640, 480, Graphics::PixelFormat::createFormatCLUT8());
    for (; !shouldQuit(); system().delay(10)) {
      for (Common::Event event; system().getEventManager().pollEvent(event);) {
        events.push_back(event.type);
        if (event.type == EventType::kMainMenu) openMainMenuDialog();
        if (event.key == 'x') error("Cannot go on");
        if (event.key == 'm') throw std::bad_alloc();
      }
    }
    return {};
  }
  bool canLoadGameStateCurrently() const override { return true; }
  bool canSaveGameStateCurrently() const override { return playersTurn; }
  Error loadGameStream(Common::SeekableReadStream &stream) override {
    note = stream.readAll();
    return {};
  }
  Error saveGameStream(Common::WriteStream &stream) override {
    stream.write(note);
    return {refuses ? Error::kWritingFailed : Error::kNoError};
  }

  void getHotspotPositions(Common::Array<Graphics::HotspotInfo> &spots) override {
    ++searches;
    spots.push_back({hotspot, U"Note"});
  }
  std::unique_ptr<Graphics::HotspotRenderer> createHotspotRenderer() override { return std::make_unique<InPlace>(); }

  Common::Point hotspot;
  int searches = 0;
  Bytes note = textBytes("old");
  bool refuses = false, playersTurn = true;
  Common::Array<EventType> events;
};

struct NoteMetaEngine final : AdvancedMetaEngine {
  const char *getName() const override { return "note"; }
  std::span<const DetectionRule> getDetectionRules() const override { return {}; }
  std::unique_ptr<Engine> createInstance(OSystem &system, const ADGameDescription &) const override {
    return std::make_unique<NoteGame>(system);
  }
  Common::String getEdition(const ADGameDescription &game) const override {
    return game.gameId + Common::String(game.flags & kDemoFlag ? "-demo" : "");
  }
  Common::KeymapArray initKeymaps(const Common::String &) const override {
    return {{"note", "Note", {{1, "I", "I", {'i'}}}}};
  }
};

// While the player chooses a slot, another copy of the program saves there.
struct SystemBesideAnother final : VirtualSystem {
  explicit SystemBesideAnother(bool yes) : overwrites(yes) {}
  SavedGames saves() { return {userFolder(), "note"}; }

  Answer chooseSlot(bool, const Common::Array<GUI::SaveInfo> &) override {
    if (asked) return {};
    saves().write({textBytes("other"), {0, "other"}});
    return {Answer::kSave, 0, "mine"};
  }
  bool confirm(const char *, const Common::String &, bool) override {
    asked = true;
    return overwrites;
  }

  bool overwrites, asked = false;
};

struct Host : testing::Test {
  Bytes noteIn(int slot) { return saves.read(slot).value().stream; }
  long userFiles() { return std::distance(std::filesystem::directory_iterator(system.userFolder()), {}); }
  void runScript(const Common::String &text) {
    writeFile(system.userFolder() / "script", textBytes(text));
    system.script().load(system.userFolder() / "script");
    system.script().quit();
    EXPECT_EQ(runner.run().code, Error::kNoError);
  }

  VirtualSystem system;
  NoteMetaEngine metaEngine;
  GameRunner runner{system, metaEngine, {"note"}};
  NoteGame &game = static_cast<NoteGame &>(runner.getEngine());
  SavedGames saves{system.userFolder(), "note"};
};

TEST_F(Host, ASavedGameComesBackWithoutTheHostsPart) {
  system.delay(90'000);
  ASSERT_EQ(game.saveGameState(7, Common::String(99, 'a') + "é").code, Error::kNoError);
  game.note.clear();
  EXPECT_EQ(game.loadGameState(7).code, Error::kNoError);
  EXPECT_EQ(game.note, textBytes("old"));
  const GUI::SaveInfo info = saves.list().at(0);
  EXPECT_EQ(info.description, Common::String(99, 'a'));
  EXPECT_EQ(info.playTime, 90'000u);
  EXPECT_EQ(saves.fileOf(info.slot).filename(), "note-007.sav");
  for (const int slot : {-1, 8, 101}) EXPECT_EQ(game.loadGameState(slot).code, Error::kReadingFailed);
}

TEST_F(Host, AFileWithoutAValidEndIsAllTheEngines) {
  game.saveGameState(0, "mine");
  const Bytes good = readFile(saves.fileOf(0));
  for (const auto &copies : {cutOffCopies(good), alteredCopies(good)}) {
    for (const Bytes &damaged : copies) {
      if (damaged.empty()) continue;
      writeFile(saves.fileOf(0), damaged);
      EXPECT_THAT(noteIn(0).size(), testing::AnyOf(3u, damaged.size()));
    }
  }
}

TEST_F(Host, ARefusedOrFailingSaveKeepsTheOldSlot) {
  game.saveGameState(0, "");
  game.note = textBytes("new");
  game.refuses = true;
  EXPECT_EQ(game.saveGameState(0, "").code, Error::kWritingFailed);
  game.refuses = false;
  std::filesystem::create_symlink("/dev/full", saves.fileOf(0).string() + ".new1");
  EXPECT_THAT(game.saveGameState(0, "").message, HasSubstr("note-000.sav: "));
  EXPECT_EQ(game.saveGameState(SavedGames::kAllSlots, "").code, Error::kWritingFailed);
  EXPECT_EQ(noteIn(0), textBytes("old"));
}

TEST_F(Host, BeingKilledWhileSavingLeavesTheOldOrTheNewGame) {
  const Bytes notes[] = {Bytes(400'000, 1), Bytes(300'000, 2)};
  game.note = notes[0];
  game.saveGameState(0, "");
  for (int round = 0; round < 20; ++round) {
    const pid_t saver = fork();
    ASSERT_GE(saver, 0);
    int turn = 0;
    while (saver == 0) saves.write({notes[++turn % 2], {0}});
    usleep(round * 700);
    kill(saver, SIGKILL);
    waitpid(saver, nullptr, 0);
    EXPECT_TRUE(noteIn(0) == notes[0] || noteIn(0) == notes[1]);
  }
  game.saveGameState(0, "");
  EXPECT_EQ(userFiles(), 1) << "a draft is left";
}

TEST_F(Host, TwoProgramsThatSaveAtOnceBothSucceed) {
  const Bytes notes[] = {Bytes(400'000, 1), Bytes(300'000, 2)};
  const pid_t other = fork();
  ASSERT_GE(other, 0);
  int faults = 0;
  for (int turn = 0; turn < 50; ++turn) {
    faults += saves.write({notes[other == 0], {0}}).code != Error::kNoError;
    const auto saved = saves.read(0);
    faults += !saved || (saved->stream != notes[0] && saved->stream != notes[1]);
  }
  if (other == 0) _exit(faults);
  int status = -1;
  waitpid(other, &status, 0);
  EXPECT_EQ(faults, 0);
  EXPECT_EQ(status, 0);
  EXPECT_EQ(userFiles(), 1) << "a draft is left";
}

TEST(TwoCopies, TheSecondSaveInASlotAsksFirst) {
  for (const bool usedBefore : {false, true}) {
    for (const bool overwrites : {false, true}) {
      SystemBesideAnother system(overwrites);
      NoteMetaEngine metaEngine;
      GameRunner runner(system, metaEngine, {"note"});
      if (usedBefore) runner.getEngine().saveGameState(0, "before");
      EXPECT_EQ(runner.getEngine().saveGameDialog(), overwrites);
      EXPECT_EQ(system.saves().read(0).value().info.description, overwrites ? "mine" : "other");
    }
  }
}

TEST_F(Host, EachEditionHasItsOwnSavedGamesAndSettings) {
  game.saveGameState(0, "");
  system.config().set("key", "full");
  system.config().flushToDisk();
  GameRunner demo(system, metaEngine, {"note", "", Common::Language::kEnglish, Common::Platform::kWindows, kDemoFlag});
  EXPECT_FALSE(system.config().hasKey("key"));
  EXPECT_EQ(demo.getEngine().loadGameState(0).code, Error::kReadingFailed);
}

TEST_F(Host, SlotsThatCannotBeReadAreListedWithTheReasonAndCanBeDeleted) {
  game.saveGameState(0, "");
  game.saveGameState(1, "");
  writeFile(saves.fileOf(2), {});
  std::filesystem::resize_file(saves.fileOf(1), SavedGames::kLargestFile + 1);
  using testing::Field;
  const auto slot = [](int number, const char *fault) {
    return AllOf(Field(&GUI::SaveInfo::slot, number), Field(&GUI::SaveInfo::fault, fault));
  };
  std::filesystem::create_symlink(saves.fileOf(3), saves.fileOf(3));
  std::filesystem::create_directories(saves.fileOf(4) / "full");
  EXPECT_THAT(saves.list(), ElementsAre(slot(0, ""), slot(1, "damaged"), slot(2, "damaged"),
                                        slot(3, "Too many levels of symbolic links"), slot(4, "damaged")));

  for (const int deleted : {1, 0, 3, 4}) system.script().answer({Answer::kDelete, deleted});
  EXPECT_FALSE(game.loadGameDialog());
  EXPECT_THAT(saves.list(), ElementsAre(slot(2, "damaged"), slot(4, "damaged")));
  EXPECT_THAT(system.messages, ElementsAre(HasSubstr("note-004.sav: Directory not empty")));
}

TEST_F(Host, SettingsThatCannotBeReadAreNeverReplaced) {
  const Common::FSNode file = system.userFolder() / "other.ini";
  const Bytes tooLarge(2 << 20, '#');
  writeFile(file, tooLarge);
  system.script().quit();
  EXPECT_EQ(GameRunner(system, metaEngine, {"other"}).run().code, Error::kNoError);
  EXPECT_TRUE(readFile(file) == tooLarge);
  EXPECT_THAT(system.messages, ElementsAre(HasSubstr("Cannot read the settings in " + file.string())));
}

TEST_F(Host, ThePlayerIsToldWhenSettingsCannotBeWritten) {
  system.config().set("key", "value");
  std::filesystem::create_directory(system.userFolder() / "note.ini");
  runScript("");
  EXPECT_THAT(system.messages, ElementsAre(HasSubstr("note.ini")));
}

TEST_F(Host, TheMenuShowsAFailureAndAsksAgain) {
  runScript("key F5\nanswer load 5  # empty\nanswer save\nanswer save 3 My game\nwait 50\n");
  EXPECT_THAT(system.messages, ElementsAre(HasSubstr("slot 5")));
  EXPECT_EQ(saves.read(3).value().info.description, "My game");
}

TEST_F(Host, ScreenshotsShowTheDialogThatIsOpen) {
  const Common::String folder = system.userFolder();
  game.setDebugger(std::make_unique<GUI::Debugger>());
  runScript("wait 10\nscreenshot " + folder + "/game\nkey F5\nscreenshot " + folder + "/menu\nanswer resume\n" +
            "key F12\nconsole help\nscreenshot " + folder + "/console\nwait 10\nscreenshot " + folder + "/after\n");
  EXPECT_EQ(readFile(folder + "/after"), readFile(folder + "/game"));
  EXPECT_GT(readFile(folder + "/menu").size(), readFile(folder + "/game").size());
  EXPECT_GT(readFile(folder + "/console").size(), readFile(folder + "/game").size());
  EXPECT_EQ(system.consoleLog, "> help\nCommands: help exit\n");
}

TEST_F(Host, KeysGoToTheHostTheKeymapOrTheGame) {
  runScript("key F6\nkey I\nkey a\nrightClick 3 4\n");
  using enum EventType;
  EXPECT_THAT(game.events, ElementsAre(kActionStart, kActionEnd, kKeyDown, kKeyUp, kMouseMove, kRightButtonDown,
                                       kRightButtonUp, kQuit));
  EXPECT_TRUE(game.hotspotsShown());
  EXPECT_EQ(system.getEventManager().getMousePos(), Common::Point(3, 4));
}

TEST_F(Host, WhatHasJustAppearedTakesNoPressUntilThePlayerHasPaused) {
  const Common::Event click = {EventType::kLeftButtonDown}, enter = {EventType::kKeyDown, Common::kKeyReturn},
                      arrow = {EventType::kKeyDown, Common::kKeyDown}, move = {EventType::kMouseMove};
  const struct {
    uint32 pause;
    Common::Event event;
    bool taken, refusesAfterwards, busy = false;
  } steps[] = {
      {0, click, false, true},         {399, enter, false, true}, {200, move, true, true}, {199, click, false, true},
      {500, click, false, true, true}, {400, click, true, false}, {1, click, true, false},
  };
  Common::EventManager &events = system.getEventManager();
  events.awaitCalm();
  for (const auto &step : steps) {
    system.delay(step.pause);
    if (!step.busy) events.noteSilence();
    EXPECT_EQ(events.takes(step.event), step.taken) << &step - steps;
    EXPECT_EQ(events.refusesPresses(), step.refusesAfterwards) << &step - steps;
  }
  events.awaitCalm();
  EXPECT_FALSE(events.refusesPresses());
  EXPECT_TRUE(events.takes(arrow) && events.takes(enter)) << "who moves the mark has seen it";
}

TEST_F(Host, HotspotsAreSearchedWithEveryFrameOnlyWhileTheyMove) {
  const auto playOneSecond = [&](int pixelsAFrame) {
    for (int frame = 0; frame < 100; ++frame) {
      system.delay(10);
      game.hotspot.x += pixelsAFrame;
      game.drawHotspots();
    }
  };
  game.showHotspots(true);
  playOneSecond(0);
  EXPECT_LE(game.searches, 10);

  game.clearHotspots();
  EXPECT_TRUE(system.getHotspotMarkers().spots.empty());
  game.drawHotspots();
  EXPECT_EQ(system.getHotspotMarkers().spots.size(), 1u);

  playOneSecond(1);
  EXPECT_EQ(system.getHotspotMarkers().spots.at(0).position.x, 100);
}

TEST_F(Host, ALineThatIsNoStepIsRefused) {
  for (const char *line : {"jump", "wait", "wait -1", "click 1", "key Nothing", "answer load x", "skipping maybe"})
    EXPECT_THROW(runScript(line), Common::FatalError) << line;
}

TEST_F(Host, AnExceptionEndsTheRunWithItsMessageAndKeepsTheSettings) {
  for (const auto &[key, message] : {std::pair{'x', "Cannot go on"}, {'m', "The game cannot go on: std::bad_alloc"}}) {
    system.config().set("key", {key});
    system.getEventManager().pushEvent({EventType::kKeyDown, key});
    const Error result = runner.run();
    EXPECT_EQ(result.code, Error::kReadingFailed);
    EXPECT_EQ(result.message, message);
    EXPECT_EQ(readFile(system.userFolder() / "note.ini"), textBytes(Common::format("key=%c\n", key)));
  }
}

TEST_F(Host, AnErrorKeepsTheGameAsItWasBeforeThePlayersLastStep) {
  for (int slot = 0; slot < SavedGames::kSlots; ++slot) saves.write({textBytes("mine"), {slot}});
  for (int error = 0; error < 7; ++error) {
    const Bytes note = textBytes(std::to_string(error));
    system.script().call([&] { game.note = note; }).wait(60'000).key('a').call([&] {
      game.playersTurn = false;
      game.note = textBytes("half a step");
    });
    system.script().wait(5000).send({EventType::kKeyDown, 'x'});
    EXPECT_EQ(runner.run().code, Error::kReadingFailed);
    EXPECT_THAT(system.messages.back(),
                AllOf(HasSubstr("Cannot go on\n"), HasSubstr("\"Saved when the game was interrupted\"")));
    game.playersTurn = true;
    const int slot = SavedGames::kRescueSlot + error % 5;
    EXPECT_EQ(noteIn(slot), note);
    last_write_time(saves.fileOf(slot), std::filesystem::file_time_type() + std::chrono::hours(error));
  }
  const Common::Array<GUI::SaveInfo> list = saves.list();
  ASSERT_EQ(list.size(), SavedGames::kSlots + 5u);
  EXPECT_EQ(list.back().description, "Saved when the game was interrupted");
  EXPECT_EQ(list.back().playTime / 60'000, 5u);
  for (int slot = 0; slot < SavedGames::kSlots; ++slot) EXPECT_EQ(noteIn(slot), textBytes("mine"));
}

TEST_F(Host, OnAFullDiskThePlayerCanTryAgainToKeepTheGameBeforeAnythingElseIsSaid) {
  system.config().set("key", "value");
  std::filesystem::create_directory(system.userFolder() / "note.ini");
  std::filesystem::create_symlink("/dev/full", saves.fileOf(SavedGames::kRescueSlot).string() + ".new1");
  system.script().key('a').send({EventType::kKeyDown, 'x'}).answer({Answer::kSave});
  EXPECT_EQ(runner.run().code, Error::kReadingFailed);
  EXPECT_EQ(noteIn(SavedGames::kRescueSlot), textBytes("old"));
  EXPECT_THAT(system.messages, ElementsAre(HasSubstr("Your game was saved"), HasSubstr("note.ini")));
}

TEST_F(Host, AnErrorBeforeThePlayersFirstTurnKeepsNothing) {
  game.playersTurn = false;
  system.script().key('x');
  EXPECT_EQ(runner.run().code, Error::kReadingFailed);
  EXPECT_THAT(system.messages, ElementsAre("Cannot go on"));
  EXPECT_TRUE(saves.list().empty());
}

TEST_F(Host, ClosingTheWindowAsksWhileThereIsAGameToLose) {
  const auto close = [&] { system.script().send({EventType::kCloseWindow}); };
  close();
  system.script().answer({Answer::kResume}).call([&] { game.playersTurn = false; });
  close();
  system.script().answer({Answer::kResume}).wait(1000).key('a');
  close();
  system.script().answer({Answer::kQuit});
  EXPECT_EQ(runner.run().code, Error::kNoError);
  EXPECT_THAT(game.events, ElementsAre(EventType::kKeyDown, EventType::kKeyUp, EventType::kQuit));
}

TEST_F(Host, ClosingTheWindowInAnOpeningEndsTheGameAtOnce) {
  game.playersTurn = false;
  system.script().key('a').send({EventType::kCloseWindow});
  EXPECT_EQ(runner.run().code, Error::kNoError);
}

TEST_F(Host, PlayTimeStandsStillUntilTheLastPauseEnds) {
  system.delay(100);
  std::optional<PauseToken> outer = game.pauseEngine();
  {
    const PauseToken inner = game.pauseEngine();
    system.delay(50);
  }
  system.delay(50);
  outer.reset();
  system.delay(1);
  EXPECT_EQ(game.getTotalPlayTime(), 101u);
}

TEST_F(Host, EndlessLoopsAreFoundNotSuffered) {
  EXPECT_THROW(while (true) system.millis(), HostTimeout);
  system.script().until([] { return false; }, 1000);
  EXPECT_THROW(runner.run(), HostTimeout);
}

}  // namespace
