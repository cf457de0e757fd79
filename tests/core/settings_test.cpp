#include <gtest/gtest.h>

#include "tests/support/first_game.h"

namespace Kestravel {
namespace {

TEST(FirstGameSettings, LevelsAreRescaledBothWays) {
  const struct {
    const char *key;
    StoryFlag level;
    int setting, asLevel, settingAgain;
  } cases[] = {
      {"music_volume", kMusicVolume, 256, 200, 256},   {"sfx_volume", kEffectsVolume, 128, 100, 128},
      {"speech_volume", kSpeechVolume, 900, 200, 256}, {"music_volume", kMusicVolume, -4, 0, 0},
      {"talkspeed", kTextSpeed, 255, 200, 255},        {"talkspeed", kTextSpeed, 1, 1, 1},
  };
  FirstGame game;
  for (const auto &c : cases) {
    game.config().setInt(c.key, c.setting);
    game.engine().syncSoundSettings();
    EXPECT_EQ(game.state().flag(c.level), c.asLevel) << c.key;
    game.engine().syncSoundSettingsFromGameState();
    EXPECT_EQ(game.config().getInt(c.key), c.settingAgain) << c.key;
  }
}

TEST(FirstGameSettings, SpeechAndSubtitlesAreNeverBothOff) {
  const struct {
    ADGameDescription edition;
    bool speechMute, subtitles;
    TextMode mode;
    bool subtitlesAfter;
  } cases[] = {
      {FirstGame::kEnglish, false, true, kSpeechAndSubtitles, true},
      {FirstGame::kEnglish, false, false, kSpeechOnly, false},
      {FirstGame::kEnglish, true, false, kSubtitlesOnly, true},
      {FirstGame::kDemo, false, false, kSubtitlesOnly, false},
      {FirstGame::kSpanishDosDemo, false, false, kSpeechOnly, false},
  };
  for (const auto &c : cases) {
    SCOPED_TRACE(&c - cases);
    FirstGame game(c.edition);
    game.config().setBool("speech_mute", c.speechMute);
    game.config().setBool("subtitles", c.subtitles);
    game.engine().syncSoundSettings();
    game.engine().syncSoundSettingsFromGameState();
    EXPECT_EQ(game.state().flag(kTextMode), c.mode);
    EXPECT_EQ(game.config().getBool("subtitles"), c.subtitlesAfter);
    EXPECT_EQ(game.config().getBool("speech_mute"), c.speechMute);
  }
}

TEST(FirstGameSettings, LanguagesTakeTurns) {
  const struct {
    const char *name, *code, *lookAt;
  } turns[] = {{"English", "en", "Look at"}, {"Italiano", "it", "Guardare"}, {"Espa\xA4ol", "es", "Mirar"}};
  FirstGame game(FirstGame::kSpanish);
  const KestravelGameStrings &strings = game.prepare().gameStrings();
  for (const auto &turn : turns) {
    EXPECT_EQ(game.engine().nextSubtitleLanguageName(), turn.name);
    game.engine().cycleSubtitleLanguage();
    EXPECT_EQ(game.config().get("language"), turn.code);
    EXPECT_EQ(strings.action(4), turn.lookAt);
  }
}

TEST(FirstGameSettings, TheLanguageSettingChoosesTheTranslation) {
  const struct {
    ADGameDescription edition;
    const char *setting, *translation;
    Common::Array<Common::String> warnings = {};
  } cases[] = {
      {FirstGame::kSpanish, "it", "it"},
      {FirstGame::kSpanish, "es", ""},
      {FirstGame::kSpanish, "fr", "", {"No Kestravel Quorvels translation for fr"}},
      {FirstGame::kEnglish, "it", ""},
  };
  for (const auto &c : cases) {
    FirstGame game(c.edition);
    game.config().set("language", c.setting);
    EXPECT_EQ(game.prepare().textTranslation().language(), c.translation);
    EXPECT_EQ(game.takeWarnings(), c.warnings);
  }
}

}  // namespace
}  // namespace Kestravel
