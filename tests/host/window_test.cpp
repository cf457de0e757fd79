// The system that people play on, with SDL's driver that shows nothing and without a loudspeaker.
#include <gtest/gtest.h>

#include "host/system/sdl_system.h"

namespace {

struct Window : testing::Test {
  static void SetUpTestSuite() {
    setenv("SDL_VIDEODRIVER", "dummy", 1);
    setenv("SDL_AUDIODRIVER", "none", 1);
  }

  static void send(Uint32 type, SDL_Scancode key, bool repeat = false) {
    SDL_Event event = {.key = {.type = type, .repeat = repeat, .keysym = {key}}};
    SDL_PushEvent(&event);
  }

  SdlSystem system;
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

TEST_F(Window, ADialogTakesEveryQuickKeyButNoneHeldFromBefore) {
  send(SDL_KEYDOWN, SDL_SCANCODE_RETURN, true);
  for (const SDL_Scancode key : {SDL_SCANCODE_DOWN, SDL_SCANCODE_DOWN, SDL_SCANCODE_RETURN}) {
    send(SDL_KEYDOWN, key);
    send(SDL_KEYUP, key);
  }
  const GUI::Answer answer = system.dialogs().chooseSlot(true, {});
  EXPECT_EQ(answer.kind, GUI::Answer::kSave);
  EXPECT_EQ(answer.slot, 2);
}

TEST_F(Window, ClosingItInsideADialogEndsTheGame) {
  SDL_Event close = {.type = SDL_QUIT};
  SDL_PushEvent(&close);
  EXPECT_EQ(system.dialogs().chooseSlot(false, {}).kind, GUI::Answer::kQuit);
  EXPECT_TRUE(system.getEventManager().shouldQuit());
}

}  // namespace
