#include <gtest/gtest.h>

#include "host/system/virtual_system.h"
#include "tests/support/formats.h"
#include "tests/support/sample_game.h"
#include "tests/support/velmora_formats.h"
#include "velmora/media/audio.h"
#include "velmora/media/speech.h"
#include "velmora/scene/ambience.h"

namespace Kestravel::Velmora {
namespace {

using LipSync = VelmoraSpeech::LipSync;

Bytes effectOf(int ms) { return Bytes(11025 * ms / 1000, 0xC0); }
Bytes recordingOf(int ms) { return Bytes(22050 * ms / 1000, 0xC0); }

class VelmoraSound : public testing::Test {
protected:
  VelmoraSound() {
    system.config().setBool("positional_audio", true);
    files->set("RESOURCE.M01", soundBankOf(100, {{11, Bytes(2205, 0x40)}}));
    files->set("RESOURCE.S01", soundBankOf(1000, {{5, effectOf(100)}, {58, effectOf(200)}, {59, effectOf(400)}}));
    files->set("RESOURCE.S04", soundBankOf(1000, {{5, effectOf(100)}, {3, effectOf(40)}, {4, effectOf(80)}}));
    files->set("RESOURCE.000", velmoraResidentArchive({{resident::kFootsteps + 5, Bytes(2000, 0x40)}}));
    files->set("DATAACA1.000", soundBankOf(6001, {{5999, recordingOf(1000)}}));
    files->set("DATAACA0.000", soundBankOf(6001, {{5999, recordingOf(400)}}));
  }

  uint32 timeWhile(const std::function<bool()> &sounding) {
    uint32 ms = 0;
    for (; sounding() && ms < 10'000; ms += 10) system.delay(10);
    return ms;
  }

  // Left and right, once a change has taken its 256 frames.
  std::array<int16, 2> levels() {
    int16 stereo[2 * 257];
    system.getMixer().mix(stereo, 257);
    return {stereo[2 * 256], stereo[2 * 256 + 1]};
  }

  // '-' silence, else the louder side: 'L', 'R' or '='.
  char heard() {
    const auto [left, right] = levels();
    if (!left && !right) return '-';
    return left == right ? '=' : left > right ? 'L' : 'R';
  }

  Bytes mouthsOf(const VelmoraSpeech &speech, uint32 start, int count) {
    Bytes shapes;
    for (int i = 0; i < count; ++i) shapes.push_back(speech.frame(start + i * speech.frameDuration()));
    return shapes;
  }

  std::shared_ptr<SampleGame> files = std::make_shared<SampleGame>();
  VirtualSystem system{files};
  VelmoraAudio audio{system.getMixer(), VelmoraGameType::kFull};
  VelmoraAudio demoAudio{system.getMixer(), VelmoraGameType::kMuseumDemo};
};

TEST_F(VelmoraSound, OnlyARoomThatNamesAVolumeChangesTheMusicThatGoesOn) {
  const auto level = [&] { return levels()[0]; };
  Common::RandomSource random("test");
  AmbiencePlayer ambience(audio, random);
  audio.playMusic(11, true);
  audio.setMusicVolume(255);
  const int full = level();
  ASSERT_GT(full, 1000);

  ambience.begin({.mode = Ambience::kLoop, .cue = 11}, true);
  EXPECT_EQ(level(), full);
  ambience.begin({.mode = Ambience::kLoop, .cue = 11, .volume = 191}, true);
  EXPECT_NEAR(level(), full * 191 / 255, 2);
  ambience.begin({.mode = Ambience::kLoop, .cue = 11, .restart = true}, true);
  EXPECT_NEAR(level(), full * 96 / 255, 2);
}

TEST_F(VelmoraSound, AfterAFilmMusicHasItsUsualVolumeUnlessTheRoomLeavesItAlone) {
  Common::RandomSource random("test");
  AmbiencePlayer ambience(audio, random);
  audio.playMusic(11, true);
  const int usual = levels()[0];
  for (const auto &[room, factor] : {std::pair<Ambience, double>{{.mode = Ambience::kLoop, .cue = 11}, 1},
                                     {{.mode = Ambience::kLoop, .cue = 11, .volume = 192}, 2},
                                     {kMusicLeftAlone, 255 / 96.}}) {
    audio.setMusicVolume(255);
    ambience.resumeAfterFilm(room);
    EXPECT_NEAR(levels()[0], usual * factor, 4) << int(room.volume);
  }
}

TEST_F(VelmoraSound, ALineEndsOnTime) {
  const Common::U32String shortText = U"Yes.", longText(100, U'a');
  const std::tuple<const Common::U32String &, uint16, bool, uint32, uint32> cases[] = {
      {longText, 5999, false, 0, 1150}, {longText, 5999, true, 0, 550}, {shortText, 5999, false, 2000, 2000},
      {shortText, 0, false, 0, 3000},   {longText, 0, false, 0, 5500},  {shortText, 7, false, 0, 3000},
  };
  VelmoraSpeech speech(audio, LipSync::kNone);
  for (const auto &[text, id, shared, minimum, length] : cases) {
    speech.start(text, id, shared, system.millis(), minimum);
    EXPECT_EQ(speech.subtitle(), text);
    EXPECT_EQ(audio.speechPlaying(), id == 5999);
    EXPECT_EQ(timeWhile([&] { return !speech.finished(system.millis()); }), length);
    EXPECT_FALSE(audio.speechPlaying());
  }
  EXPECT_EQ(system.warnings.size(), 1u) << "only for the missing recording 7";

  audio.setChapter(2);  // which has no speech at all
  speech.start(shortText, 5999, false, UINT32_MAX - 10, 0);
  EXPECT_FALSE(speech.finished(2988));
  EXPECT_TRUE(speech.finished(2989));
  EXPECT_EQ(system.warnings.size(), 1u);
}

TEST_F(VelmoraSound, StopSilencesALineAndResetOnlyHidesIt) {
  VelmoraSpeech speech(audio, LipSync::kLetters);
  for (const bool stop : {false, true}) {
    speech.start(U"aaaa", 5999, false, 0, 0);
    stop ? speech.stop() : speech.reset();
    EXPECT_EQ(audio.speechPlaying(), !stop);
    EXPECT_TRUE(speech.subtitle().empty() && speech.finished(1) && speech.frame(1) == 0);
  }
}

TEST_F(VelmoraSound, TheMouthFollowsTheTrackOrElseTheLetters) {
  VelmoraSpeech speech(audio, LipSync::kRecorded);
  speech.start(U"MaÉy ówF,lçÑq7", 0, false, 500, 0);
  EXPECT_EQ(speech.frameDuration(), 80u);
  EXPECT_EQ(mouthsOf(speech, 500, 15), (Bytes{0, 1, 2, 3, 0, 4, 5, 6, 0, 7, 8, 9, 10, 11, 0}));

  speech.start(U"aeio", 5999, false, 500, 0);
  EXPECT_EQ(speech.frameDuration(), 250u);
  EXPECT_EQ(mouthsOf(speech, 500, 5), (Bytes{1, 2, 3, 4, 0}));
  speech.start(Common::U32String(100, U'a'), 5999, false, 500, 0);
  EXPECT_EQ(speech.frameDuration(), 40u);
  EXPECT_EQ(speech.frame(500 + 1150), 0);

  files->set("DATAACA1.001", soundBankOf(6001, {{5999, {11, 200, 3}}}));
  speech.start(U"aeio", 5999, false, 500, 0);
  EXPECT_EQ(speech.frameDuration(), 80u);
  EXPECT_EQ(mouthsOf(speech, 500, 4), (Bytes{11, 0, 3, 0}));

  VelmoraSpeech still(audio, LipSync::kNone);
  still.start(U"aeio", 5999, false, 500, 0);
  EXPECT_EQ(mouthsOf(still, 500, 2), (Bytes{0, 0}));
}

TEST_F(VelmoraSound, ChannelsAreReplacedAndStoppedOnTheirOwn) {
  ASSERT_TRUE(audio.playMusic(11, true) && audio.playEffect(5, 128, 1, true) && audio.playMusicEffect(11, 9, 2, true));
  system.delay(1000);
  EXPECT_EQ(audio.loopOn(1), (VelmoraAudio::Loop{5, 128, false}));
  EXPECT_EQ(audio.loopOn(2), (VelmoraAudio::Loop{11, 9, true}));

  EXPECT_FALSE(audio.playEffect(6, 255, 1));
  EXPECT_EQ(system.warnings.size(), 1u);
  EXPECT_FALSE(audio.effectPlaying(1));
  EXPECT_TRUE(audio.effectPlaying(2));

  audio.playSpeech(5999, false);
  audio.stopEffect();
  audio.setChapter(1);
  EXPECT_TRUE(audio.musicPlaying() && audio.speechPlaying() && !audio.effectPlaying(2));
  audio.playBackgroundSpeech(5999, 0);
  EXPECT_TRUE(audio.effectPlaying(0));
  audio.setChapter(4);
  EXPECT_EQ(heard(), '-');
}

TEST_F(VelmoraSound, ADoorIsTwoCuesInARow) {
  audio.playDoor();
  EXPECT_NEAR(timeWhile([&] { return audio.effectPlaying(0); }), 600, 10);
  demoAudio.playDoor();
  EXPECT_NEAR(timeWhile([&] { return demoAudio.effectPlaying(0); }), 120, 10);
}

TEST_F(VelmoraSound, PlacedSoundsFollowTheListener) {
  audio.playEffectAt(5, {900, 200}, 255, 0);
  EXPECT_EQ(heard(), 'R');
  audio.setListener(1400);
  EXPECT_EQ(heard(), 'L');
  audio.stopEffect(0);
  audio.playFootstep(3, 1, 255, 1800);
  EXPECT_EQ(heard(), 'R');
  audio.playFootstep(3, 1, 255);
  EXPECT_EQ(heard(), '=');
  system.config().setBool("positional_audio", false);
  audio.playFootstep(3, 1, 255, 1800);
  EXPECT_EQ(heard(), '=');
  system.config().setBool("positional_audio", true);

  audio.stopEffect();
  for (const unsigned noSurface : {0, 8, 255}) audio.playFootstep(noSurface, 1, 255);
  demoAudio.playFootstep(3, 1, 255);
  EXPECT_EQ(heard(), '-');
  demoAudio.playEffectAt(5, {900, 200}, 255, 0);
  EXPECT_EQ(heard(), '=');
}

}  // namespace
}  // namespace Kestravel::Velmora
