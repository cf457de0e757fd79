/*
 * Plays the options menu through scripted clicks and keys and checks the flags, the saved
 * settings, the sound and the way it ends. Steps are queued first; run() then works through them
 * and returns when the menu closes. A script therefore has to end with something that closes it,
 * which runAndClose() adds as a last click on kPlay.
 */
#include "interface/options_menu.h"

#include "resources/game_strings.h"
#include "sound/music_player.h"
#include "tests/interface/interface_rig.h"
#include "tests/support/formats.h"

namespace Kestravel {
namespace {

constexpr Common::Point kSave = {145, 65}, kLoad = {265, 65}, kQuit = {385, 65}, kPlay = {500, 65};
constexpr Common::Point kMusic = {160, 110}, kEffects = {320, 110}, kTest = {480, 110};
constexpr Common::Point kTextOnly = {160, 305}, kVoiceOnly = {320, 305}, kBoth = {480, 305};
constexpr Common::Point kLanguage = {320, 350}, kYes = {440, 400}, kNo = {515, 400};
// Bars lie 35 apart, and a value is its distance from the bar's left end at x 330: level(2, 50) is
// the point (380, 220).
constexpr Common::Point level(int bar, int value) { return {330 + value, 150 + 35 * bar}; }

struct OptionsRig : InterfaceRig {
  using InterfaceRig::InterfaceRig;

  void run() { OptionsMenu(engine, scene).run(); }
  void runAndClose() {
    click(kPlay);
    run();
  }
  int heard() {
    int16 stereo[2 * 257];  // a change takes 256 frames
    system.getMixer().mix(stereo, 257);
    // Each frame is a left and a right sample, so this is the left one of frame 256, the first
    // after a change has run its course.
    return stereo[2 * 256];
  }
};

// Volumes run to 200 in the game and to 256 in the settings, so 100 is stored as 128, whereas the
// text speed is stored as it is. The mute keys are the opposite of their flags.
TEST(OptionsMenu, ChangesTheGameAndTheSettings) {
  const struct {
    Common::Array<Common::Point> clicks;
    StoryFlag option;
    int value;
    const char *key, *setting;
  } kCases[] = {
      {{kMusic}, kMusicOn, 0, "music_mute", "true"},
      {{kMusic, kMusic}, kMusicOn, 1, "music_mute", "false"},
      {{kEffects}, kEffectsOn, 0, "sfx_mute", "true"},
      {{level(0, 100)}, kMusicVolume, 100, "music_volume", "128"},
      {{level(1, 0)}, kEffectsVolume, 0, "sfx_volume", "0"},
      {{level(2, 50), level(2, 200)}, kSpeechVolume, 200, "speech_volume", "256"},
      {{level(3, 1)}, kTextSpeed, 1, "talkspeed", "1"},
      {{kTextOnly}, kTextMode, kSubtitlesOnly, "speech_mute", "true"},
      {{kTextOnly, kVoiceOnly}, kTextMode, kSpeechOnly, "subtitles", "false"},
      {{kVoiceOnly, kBoth}, kTextMode, kSpeechAndSubtitles, "subtitles", "true"},
  };
  for (const auto &row : kCases) {
    SCOPED_TRACE(&row - kCases);
    // A fresh game per row keeps one row's settings from reaching the next.
    OptionsRig rig;
    for (const Common::Point point : row.clicks) rig.click(point);
    rig.runAndClose();
    EXPECT_EQ(rig.state.flag(row.option), row.value);
    EXPECT_EQ(rig.system.config().get(row.key), row.setting);
  }
}

// The press picks the music bar, and it keeps the mouse until the release. Far to the left it
// stops at 0; at the height of the effects bar it still follows x and takes 60, leaving effects at
// 200. The move to 90 comes after the release and changes nothing.
TEST(OptionsMenu, ABarFollowsTheMouseOnlyWhileTheButtonIsHeld) {
  using Common::EventType;
  OptionsRig rig;
  rig.move(level(0, 150)).wait(500).send({.type = EventType::kLeftButtonDown, .mouse = level(0, 150)});
  rig.move({10, 400}).call([&] { EXPECT_EQ(rig.state.flag(kMusicVolume), 0); });
  rig.move(level(1, 60)).send({.type = EventType::kLeftButtonUp, .mouse = level(1, 60)});
  rig.move(level(0, 90));
  rig.runAndClose();
  EXPECT_EQ(rig.state.flag(kMusicVolume), 60);
  EXPECT_EQ(rig.state.flag(kEffectsVolume), 200);
}

TEST(OptionsMenu, SpeechCannotBeChosenInAnEditionWithoutIt) {
  OptionsRig rig(FirstGame::kDemo);
  rig.click(level(2, 10));
  rig.click(kVoiceOnly);
  rig.runAndClose();
  EXPECT_EQ(rig.state.flag(kSpeechVolume), 200);
  EXPECT_EQ(rig.state.flag(kTextMode), kSubtitlesOnly);
}

TEST(OptionsMenu, TheTestSoundTakesThePlaceOfTheMusic) {
  // The levels follow from the sample bytes: two music bytes of 4 make 0x0404, and the eight-bit
  // sounds centre on 0x80, so 0xA0 gives +0x20 and 0x40 gives -0x40, each shifted up by 8. Three
  // distinct levels tell which sound is playing.
  constexpr int kMusicLevel = 0x0404, kEffectLevel = 0x20 << 8, kSpeechLevel = -(0x40 << 8);
  OptionsRig rig;
  rig.game.data().set("RESOURCE.M09", soundBank(100, Bytes(64, 4)));
  rig.game.data().set("RESOURCE.S03", soundBank(1000, Bytes(8, 0xA0)));
  rig.game.data().set("RESOURCE.004", soundBank(4000, Bytes(8, 0x40)));
  ASSERT_TRUE(rig.engine.gameplayMusic().playMusicCue(1, 100, true));
  const auto expectAfter = [&](Common::Point click, int expected) {
    // expected is captured by value because the script runs this step long after expectAfter() has
    // returned.
    rig.click(click).wait(100).call([&rig, expected] { EXPECT_NEAR(rig.heard(), expected, 100); });
  };

  expectAfter(level(0, 100), kMusicLevel / 2);
  expectAfter(kTest, kEffectLevel);
  // Moving a volume bar during the test switches to a sound of that kind: here speech at 100 of
  // 200, below an effect at 50 of 200.
  expectAfter(level(2, 100), kSpeechLevel / 2);
  expectAfter(level(1, 50), kEffectLevel / 4);
  // Muted effects leave silence, not music; the music comes back only when the test is switched
  // off.
  expectAfter(kEffects, 0);
  expectAfter(kTest, kMusicLevel / 2);
  expectAfter(kEffects, kMusicLevel / 2);
  expectAfter(kTest, kEffectLevel / 4);
  rig.runAndClose();
  EXPECT_NEAR(rig.heard(), kMusicLevel / 2, 100);
  EXPECT_EQ(rig.state.flag(kTestSoundPlaying), 0);
}

TEST(OptionsMenu, GoesRoundTheLanguagesOfThePack) {
  OptionsRig rig(FirstGame::kSpanish);
  // Three changes lead from Spanish through English and Italian back to Spanish. The texts are
  // refreshed before the palette is restored.
  for (const char *expected : {"Take", "Prendere", "Coger"}) {
    rig.scene.log.clear();
    rig.click(kLanguage);
    rig.runAndClose();
    EXPECT_EQ(rig.engine.gameStrings().verb(kTake), expected);
    EXPECT_EQ(rig.scene.log, (Log{"options", "translate", "palette"}));
  }
}

TEST(OptionsMenu, OffersNoLanguageWithoutAPack) {
  OptionsRig rig;
  rig.click(kLanguage);
  rig.runAndClose();
  // Without "translate" in the log, the click on the language button had no effect.
  EXPECT_EQ(rig.scene.log, (Log{"options", "palette"}));
}

// A yes counts only while the question is open and after a moment to read it: the first two come
// without a question, and the rapid presses come too soon after one.
TEST(OptionsMenu, AsksBeforeItQuits) {
  OptionsRig rig;
  for (const Common::Point point : {kYes, kQuit, kNo, kYes, kQuit}) rig.click(point);
  rig.clickWithoutReading(kYes);
  rig.rightClick({5, 5});
  rig.run();
  EXPECT_FALSE(Engine::shouldQuit());

  for (const Common::Point point : {kQuit, kYes}) rig.click(point);
  rig.run();
  EXPECT_TRUE(Engine::shouldQuit());
}

TEST(OptionsMenu, TakesTheKeysOfItsAnswersOnceItHasAsked) {
  const struct {
    const ADGameDescription &edition;
    int key;
    bool quits;
  } kCases[] = {
      {FirstGame::kEnglish, 'y', true},
      {FirstGame::kEnglish, 'n', false},
      {FirstGame::kEnglish, Common::kKeyReturn, true},
      {FirstGame::kSpanish, 's', true},
  };
  for (const auto &row : kCases) {
    SCOPED_TRACE(row.key);
    OptionsRig rig(row.edition);
    // The same key is pressed before the question exists and must do nothing, so the outcome below
    // is due to the second press.
    rig.script.key(row.key).call([] { EXPECT_FALSE(Engine::shouldQuit()); });
    rig.click(kQuit).key(row.key).call([&] { EXPECT_EQ(Engine::shouldQuit(), row.quits); });
    rig.runAndClose();
  }
}

TEST(OptionsMenu, SavesAndStaysOpenThenLoadsAndCloses) {
  OptionsRig rig;
  rig.state.flag(kMaceTaken) = 1;
  rig.script.answer({GUI::Answer::kSave, 4, "here"});
  // The flag is cleared by a step that runs after saving, so the 1 found later can only come from
  // the saved game.
  rig.click(kSave).call([&] { rig.state.flag(kMaceTaken) = 0; });
  rig.click(kLoad).answer({GUI::Answer::kLoad, 4});
  rig.run();
  ASSERT_TRUE(rig.engine.isSceneRestartRequested());
  // The loaded state waits as the upcoming one until the scene restarts.
  EXPECT_EQ(rig.engine.upcomingGameState().flag(kMaceTaken), 1);
  EXPECT_FALSE(rig.engine.canSave());
  Graphics::ManagedSurface thumb;
  EXPECT_FALSE(rig.engine.copyLastGameplayThumbnail(thumb)) << "the main menu must not save an old picture";
}

TEST(OptionsMenu, EndsWithAQuitOrALoad) {
  for (const Ending ending : kEndings) {
    OptionsRig rig;
    rig.end(ending);
    // No click on kPlay follows, so the menu has to close by itself for run() to return.
    rig.run();
    EXPECT_TRUE(rig.engine.shouldUnwind());
  }
}

}  // namespace
}  // namespace Kestravel
