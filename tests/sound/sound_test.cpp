/*
 * Checks the players for music, speech, room sounds and resident effects by what comes out of the
 * mixer. Test banks hold steady levels, so the loudness heard tells which sounds play, at what
 * volume and on which side. Time passes only through the test system's delays and mixing, and
 * warnings are collected to be compared word for word.
 */
#include "resources/resident_archive.h"
#include "sound/music_player.h"
#include "sound/resident_effect_player.h"
#include "sound/sound_bank_player.h"
#include "sound/speech_player.h"
#include "tests/support/game_files.h"

namespace Kestravel {
namespace {

constexpr int kTolerance = 130;  // of a level; about two steps of the mixer's volume

// A second of one level, at 11025 Hz in 16 bits.
Bytes steady(int16 level) {
  Common::WriteStream out;
  for (int i = 0; i < 11025; ++i) out.writeUint16LE(uint16(level));
  return out.bytes();
}

struct Sound : GameFilesTest {
  Sound() { system.config().setBool("positional_audio", true); }

  // Mixes 257 frames and judges the last one, when a change of volume is complete. The sound moves
  // on by that much with each call.
  testing::AssertionResult hears(int left, int right) {
    int16 stereo[2 * 257];
    system.getMixer().mix(stereo, 257);  // a change takes 256 frames
    const int16 *last = &stereo[2 * 256];
    if (std::abs(last[0] - left) <= kTolerance && std::abs(last[1] - right) <= kTolerance)
      return testing::AssertionSuccess();
    return testing::AssertionFailure() << "heard " << last[0] << ", " << last[1];
  }
  testing::AssertionResult hears(int both) { return hears(both, both); }
};

TEST_F(Sound, AChannelPansAndFadesByPosition) {
  constexpr auto kDistance = SoundChannel::kPositionDistanceAndPan;
  // Without a mode of its own a position changes only the balance and leaves the volume at 255. An
  // offset of 320 to either side gives 53 or -53; with no height at all the sound is fully on one
  // side.
  const struct {
    SoundChannel::Position position;
    int volume, balance;
  } cases[] = {
      {{{500, 320}, 500}, 255, 0},
      {{{100, 320}}, 255, 22},
      {{{320, 320}}, 255, 53},
      {{{0, 320}, 320}, 255, -53},
      {{{2000, 320}}, 255, 97},
      {{{1, 0}}, 255, 127},
      {{{-1, 0}}, 255, -127},
      {{{101, 0}, 0, kDistance, 1}, 3, 127},
      {{{0, 0}, 0, kDistance, 1}, 180, 0},
  };
  SoundChannel channel;
  for (const auto &[position, volume, balance] : cases) {
    // Two bytes are enough, because the levels are read from the channel without mixing.
    Common::SeekableReadStream pcm({1, 2});
    channel.play(system.getMixer(), Audio::Mixer::kEffects, Audio::makeRawStream(pcm, 11025, Audio::kUnsigned8), 255,
                 position);
    EXPECT_EQ(channel.mixerLevels().volume, volume) << position.source.x;
    EXPECT_EQ(channel.mixerLevels().balance, balance) << position.source.x;
  }
}

TEST_F(Sound, ABankNamesWhatIsWrongWithAnItem) {
  // The table takes 100 * 4 = 400 bytes, so cue 1 lies at 400 to 401 and cue 98 at 401 to 404. An
  // odd last byte of a music cue is dropped: three bytes give two, and the single byte of cue 1
  // gives none.
  const Bytes bank = soundBankOf(100, {{1, {7}}, {98, {1, 2, 3}}});
  files->set("M", bank);
  EXPECT_EQ(openBankItem("M", kMusicBank, 98).data->readAll(), (Bytes{1, 2}));

  const std::tuple<Bytes, uint32, const char *> cases[] = {
      {bank, 99, "Invalid M cue id 99"},
      {bank, 0, "Invalid M cue 0 span: start=400 end=400 fileSize=404"},
      {bank, 1, "M cue 1 is empty"},
      {cutTo(bank, 403), 98, "Invalid M cue 98 span: start=401 end=404 fileSize=403"},
      {cutTo(bank, 399), 1, "M is too small for the cue table"},
  };
  for (const auto &[file, id, message] : cases) {
    files->set("M", file);
    EXPECT_FALSE(openBankSound("M", kMusicBank, id));
    EXPECT_EQ(takeWarnings(), Texts{message});
  }
  EXPECT_FALSE(openBankSound("N", kSoundBank, 1));
  EXPECT_EQ(takeWarnings(), Texts{"Failed to open N"});
}

TEST_F(Sound, MusicResumesItsLastCueUntilTheBankChanges) {
  files->set("RESOURCE.M09", soundBankOf(100, {{2, steady(8000)}, {13, steady(4000)}}));
  MusicPlayer music;
  EXPECT_FALSE(music.resumeLastCue());
  // The 150 sounds like full volume, and 50 halves 8000 to 4000. Naming the bank that is already
  // in use does not stop the cue.
  ASSERT_TRUE(music.playMusicCue(2, 150, true));
  EXPECT_TRUE(hears(8000));
  music.setVolume(50);
  music.setArchive("RESOURCE.M09");
  EXPECT_TRUE(hears(4000));

  // A cue that cannot be played still stops the music, but the last good one stays remembered,
  // with its volume and its looping: it outlasts 5 seconds on one second of data.
  EXPECT_FALSE(music.playMusicCue(99));
  EXPECT_EQ(takeWarnings().size(), 1u);
  EXPECT_TRUE(hears(0));
  ASSERT_TRUE(music.resumeLastCue());
  system.delay(5000);
  EXPECT_TRUE(hears(4000));

  // Another bank makes the player forget the cue. The intro does not depend on that bank, and it
  // plays only once.
  music.setArchive(musicBankName(3));
  EXPECT_FALSE(music.isPlaying());
  EXPECT_FALSE(music.resumeLastCue());
  ASSERT_TRUE(music.playIntroMusic());
  system.getMixer().setVolumeForSoundType(Audio::Mixer::kMusic, 128);
  EXPECT_TRUE(hears(2000));
  system.delay(1010);
  EXPECT_FALSE(music.isPlaying());
}

TEST_F(Sound, SpeechLastsAsLongAsItSaysInBothFormats) {
  files->set(kSpeechArchive, soundBankOf(4000, {{3998, Bytes(11026, 160)}}));
  // The same 11026 bytes last 500 ms either way. As single bytes 160 means (160 - 128) * 256 =
  // 8192; as pairs 0xA0A0 is -24416, with half as many samples at half the rate.
  for (const auto &[language, level] :
       {std::pair(Common::Language::kSpanish, 8192), {Common::Language::kItalian, -24416}}) {
    SpeechPlayer speech(language, true);
    ASSERT_TRUE(speech.playSample(3998));
    EXPECT_EQ(speech.lastSampleDurationMillis(), 500u);
    EXPECT_TRUE(hears(level));
    system.delay(490);
    EXPECT_TRUE(speech.isPlaying());
    system.delay(20);
    EXPECT_FALSE(speech.isPlaying());

    EXPECT_FALSE(speech.playSample(3999));
    EXPECT_EQ(takeWarnings(), Texts{"Invalid RESOURCE.004 sample id 3999"});
    EXPECT_EQ(speech.lastSampleDurationMillis(), 0u);
  }
  EXPECT_FALSE(SpeechPlayer(Common::Language::kSpanish, false).playSample(3998));
}

TEST_F(Sound, SpeechFollowsTheViewUnlessThatIsSwitchedOff) {
  files->set(kSpeechArchive, soundBankOf(4000, {{1, steady(12700)}}));
  SpeechPlayer speech(Common::Language::kItalian, true);
  // The sound is 320 to the right of the view's middle, so the left side gets 12700 * (127 - 53) /
  // 127 = 7400. With the view at 640 it is as far to the left, and the sides change places.
  speech.playSampleAt(1, 640, 0);
  EXPECT_TRUE(hears(7400, 12700));
  speech.setViewportPosition(640);
  EXPECT_TRUE(hears(12700, 7400));

  system.config().setBool("positional_audio", false);
  speech.playSampleAt(1, 640, 0);
  speech.setViewportPosition(640);
  system.getMixer().setVolumeForSoundType(Audio::Mixer::kSpeech, 128);
  EXPECT_TRUE(hears(6350));
}

TEST_F(Sound, ASceneSoundLoopsUntilItsBankOrItsPlayerGoes) {
  files->set(soundBankName(7), soundBank(1000, {160, 160}));
  {
    SoundBank0Player sounds;
    sounds.setArchive("RESOURCE.S07");
    // Half of (160 - 128) * 256 = 8192 is 4096. The item is tiny, so hearing it after a second
    // proves the loop.
    ASSERT_TRUE(sounds.playSampleLooping(998, 50));
    system.delay(1000);
    EXPECT_TRUE(hears(4096));
    sounds.setArchive("RESOURCE.S08");
    EXPECT_TRUE(hears(0));
    sounds.setArchive("RESOURCE.S07");
    // Started again so that the end of the block has a sound to stop: the player's destructor must
    // silence it.
    ASSERT_TRUE(sounds.playSampleLooping(0));
  }
  EXPECT_TRUE(hears(0));
}

TEST_F(Sound, ResidentEffectsOverlapEachOtherButNotThemselves) {
  const Bytes archive = residentArchive({{85, steady(1000)}, {86, {1}}, {92, steady(4000)}, {98, steady(2000)}});
  files->set(kResidentArchive, archive);
  ResidentSoundEffectPlayer effects;
  // Effect 1 is started twice but may count only once in the sum of 4000.
  for (const uint8 id : {1, 1, 5, 16}) EXPECT_TRUE(effects.playSample(id));
  EXPECT_TRUE(hears(4000));
  effects.stopSample(5);

  // Five starts are refused here but only two warn: 0, 2 and 3 fail silently. None of them
  // disturbs the effects already playing.
  for (const uint8 id : {0, 2, 3, 17}) EXPECT_FALSE(effects.playSample(id));
  files->set(kResidentArchive, cutTo(archive, 900));
  EXPECT_FALSE(effects.playSample(1));
  EXPECT_EQ(takeWarnings(), (Texts{"Invalid RESOURCE.000 resident effect id 17",
                                   "Invalid RESOURCE.000 resident effect 1 span: start=801 size=22050 fileSize=900"}));
  EXPECT_TRUE(hears(3000));
  effects.stop();

  files->set(kResidentArchive, archive);
  ResidentSoundEffectPlayer dosDemo(true);
  // The sound ends up 320 to the left of the middle, so the right side falls to 4000 * 74 / 127 =
  // 2330.
  dosDemo.playSampleAt(1, 320, 0);
  dosDemo.setViewportPosition(320);
  EXPECT_TRUE(hears(4000, 2330));
}

}  // namespace
}  // namespace Kestravel
