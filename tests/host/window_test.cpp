// The system that people play on, with SDL's driver that shows nothing and without a loudspeaker.
#include <gtest/gtest.h>

#include <csignal>

#include "host/engine/engine.h"
#include "host/system/sdl_system.h"

namespace {

using GUI::Answer;

constexpr SDL_Scancode kUp = SDL_SCANCODE_UP, kDown = SDL_SCANCODE_DOWN, kRight = SDL_SCANCODE_RIGHT,
                       kReturn = SDL_SCANCODE_RETURN, kEscape = SDL_SCANCODE_ESCAPE, kDelete = SDL_SCANCODE_DELETE,
                       kBackspace = SDL_SCANCODE_BACKSPACE,
                       kRead = SDL_SCANCODE_A;  // any letter shows that the player has seen what is new

struct Window : testing::Test {
  static void SetUpTestSuite() {
    setenv("SDL_VIDEODRIVER", "dummy", 1);
    setenv("SDL_AUDIODRIVER", "none", 1);
    std::signal(SIGHUP, SIG_DFL);  // nohup has it ignored
  }

  Window() { system.setUserFolder(folder); }
  ~Window() override { std::filesystem::remove_all(folder); }

  static Uint32 id() {  // Dear ImGui takes only what is meant for its window
    Uint32 id = 1;
    while (!SDL_GetWindowFromID(id)) ++id;
    return id;
  }

  static void send(Uint32 type, SDL_Scancode key, bool repeat = false) {
    SDL_Event event = {
        .key = {.type = type, .windowID = id(), .repeat = repeat, .keysym = {key, SDL_GetKeyFromScancode(key)}}};
    SDL_PushEvent(&event);
  }

  static void type(const Common::Array<SDL_Scancode> &keys) {
    for (const SDL_Scancode key : keys) {
      send(SDL_KEYDOWN, key);
      send(SDL_KEYUP, key);
    }
  }

  const Common::FSNode folder = Common::FSNode(testing::TempDir()) / Common::format("kestravel-%d", getpid());
  SdlSystem system;
};

struct GameToLose final : Engine {
  using Engine::Engine;
  Common::Error run() override { return {}; }
  bool canSaveGameStateCurrently() const override { return playersTurn; }
  Common::Error saveGameStream(Common::WriteStream &stream) override {
    stream.writeByte(step);
    return {};
  }

  byte step = 0;
  bool playersTurn = true;
};

TEST_F(Window, SoundsGoOnWhileTheGameIsBusy) {
  Audio::Mixer &mixer = system.getMixer();
  Common::SeekableReadStream pcm(Common::Array<byte>(1000));
  const uint32 start = system.millis();
  const auto sound = mixer.playStream(Audio::Mixer::kSpeech, Audio::makeRawStream(pcm, 10'000, Audio::kUnsigned8));
  while (mixer.isSoundHandleActive(sound) && system.millis() - start < 10'000) SDL_Delay(5);
  EXPECT_FALSE(mixer.isSoundHandleActive(sound));
  EXPECT_GE(system.millis() - start, 70u);
}

TEST(HotspotCaptions, MoveDownWhereTheyWouldCoverAnEarlierOne) {
  Common::Array<Common::Rect> captions{
      {0, 0, 40, 10}, {30, 5, 70, 15}, {60, 0, 100, 10}, {35, 8, 45, 18}, {200, 0, 240, 10}};
  GUI::spreadCaptions(captions);
  EXPECT_EQ(captions, (Common::Array<Common::Rect>{
                          {0, 0, 40, 10}, {30, 10, 70, 20}, {60, 0, 100, 10}, {35, 20, 45, 30}, {200, 0, 240, 10}}));
}

TEST_F(Window, ADialogTakesEveryQuickKeyButNoneMeantForTheGame) {
  send(SDL_KEYDOWN, SDL_SCANCODE_RETURN, true);
  type({kReturn, kReturn, kDown, kDown, kReturn});
  const GUI::Answer answer = system.dialogs().chooseSlot(true, {});
  EXPECT_EQ(answer.kind, GUI::Answer::kSave);
  EXPECT_EQ(answer.slot, 2);
}

TEST_F(Window, TheMenuAsksBeforeItQuits) {
  struct Game final : Engine {
    using Engine::Engine;
    Common::Error run() override { return {}; }
  } game(system);
  type({kDown, kReturn, kReturn, kRead, kReturn, kRead, kEscape});
  EXPECT_EQ(system.dialogs().mainMenu(game, {}).kind, Answer::kResume);
  type({kDown, kReturn, kRight, kReturn});
  EXPECT_EQ(system.dialogs().mainMenu(game, {}).kind, Answer::kQuit);
}

TEST_F(Window, TheSlotListAsksBeforeItOverwritesOrDeletes) {
  const struct {
    bool saving;
    Common::Array<SDL_Scancode> keys;
    Answer::Kind kind;
    int slot;
  } cases[] = {
      {true, {kUp, kReturn, kRead, kReturn, kRead, kEscape}, Answer::kResume, -1},
      {true, {kUp, kReturn, kRight, kReturn}, Answer::kSave, 0},
      {false, {kDelete, kRead, kEscape, kRead, kReturn}, Answer::kLoad, 0},
      {false, {kDelete, kRight, kReturn}, Answer::kDelete, 0},
      {false, {kDown, kReturn}, Answer::kLoad, 7},
  };
  for (const auto &c : cases) {
    type(c.keys);
    const Answer answer = system.dialogs().chooseSlot(c.saving, {{0, "Mine"}, {7, "Yours"}});
    EXPECT_EQ(std::pair(answer.kind, answer.slot), std::pair(c.kind, c.slot));
  }
}

TEST_F(Window, TheMouseButtonIsLetGoWhenAnotherWindowTakesTheFocus) {
  SDL_Event press = {.button = {.type = SDL_MOUSEBUTTONDOWN, .button = SDL_BUTTON_LEFT}};
  SDL_Event loss = {.window = {.type = SDL_WINDOWEVENT, .event = SDL_WINDOWEVENT_FOCUS_LOST}};
  SDL_PushEvent(&press);
  SDL_PushEvent(&loss);
  uint32 held = 0;
  for (Common::Event event; system.getEventManager().pollEvent(event);)
    held |= system.getEventManager().getButtonState();
  EXPECT_EQ(held, 1u);
  EXPECT_EQ(system.getEventManager().getButtonState(), 0u);
}

TEST_F(Window, TheDescriptionCanBeTypedAfterAQuestionHasCoveredIt) {
  GameToLose game(system);
  game.holdGame();
  SDL_Event close = {.window = {.type = SDL_WINDOWEVENT, .event = SDL_WINDOWEVENT_CLOSE}};
  type({kUp, kRight});
  SDL_PushEvent(&close);
  type({kRight, kRight, kReturn, kRight, kBackspace, kReturn, kRight, kReturn});
  const Answer answer = system.dialogs().chooseSlot(true, {{0, "Mine"}});
  EXPECT_EQ(answer.kind, Answer::kSave);
  EXPECT_EQ(answer.description, "");
}

TEST_F(Window, ClosingItInsideADialogAsksWhileThereIsAGameToLoseAndASignalNever) {
  GameToLose game(system);
  SDL_Event close = {.window = {.type = SDL_WINDOWEVENT, .event = SDL_WINDOWEVENT_CLOSE}};
  const auto answerAfter = [&](const Common::Array<SDL_Scancode> &keys) {
    SDL_PushEvent(&close);
    type(keys);
    return system.dialogs().chooseSlot(false, {{0, "Mine"}}).kind;
  };
  EXPECT_EQ(answerAfter({}), Answer::kQuit);

  game.holdGame();
  EXPECT_EQ(answerAfter({kRead, kReturn, kRead, kReturn}), Answer::kLoad) << "the first key stays, the second loads";
  EXPECT_EQ(answerAfter({kRight, kReturn}), Answer::kQuit);

  SDL_PushEvent(&close);
  type({kRead, kReturn, kRight, kReturn});
  EXPECT_FALSE(system.dialogs().confirm("Quit", "Sure?")) << "a second click on the cross asks a second time";
  SDL_FlushEvents(SDL_FIRSTEVENT, SDL_LASTEVENT);
  raise(SIGHUP);
  EXPECT_EQ(system.dialogs().chooseSlot(false, {}).kind, Answer::kQuit);
  EXPECT_TRUE(system.getEventManager().shouldQuit());
  system.dialogs().message("Nobody is there to close this");
}

TEST_F(Window, ASignalKeepsTheGameOnceThePlayerHasDoneSomething) {
  GameToLose game(system);
  const SavedGames saves(folder, "");
  const auto receive = [&](int signal) {
    raise(signal);
    for (Common::Event event; system.getEventManager().pollEvent(event);) {
    }
  };
  const auto stepIn = [&](int slot) { return saves.read(slot).value_or(SavedGames::Game()).stream; };
  receive(SIGTERM);
  EXPECT_TRUE(saves.list().empty());

  game.holdGame();
  game.step = 1;
  receive(SIGHUP);
  EXPECT_EQ(stepIn(SavedGames::kRescueSlot), Common::Array<byte>{1}) << "as it is now";

  game.holdGame();
  game.step = 2;
  game.playersTurn = false;
  receive(SIGTERM);
  EXPECT_EQ(stepIn(SavedGames::kRescueSlot + 1), Common::Array<byte>{1}) << "as it last could be saved";
}

}  // namespace
