/*
 * Checks which music cues and sounds a scene plays by itself, and for how long. The Ambience
 * fixture owns a virtual system with made-up sound banks, and its run method moves the ambience
 * and the clock on together in steps of 10 ms. It collects the cues and the time that channel 0
 * was busy, which the tests then compare with what chance and lengths predict. Others call the
 * ambience directly to check pauses, volumes, noises and warnings.
 */
#include <gtest/gtest.h>

#include <set>

#include "host/system/virtual_system.h"
#include "scene/scene_ambience.h"
#include "sound/music_player.h"
#include "tests/support/formats.h"
#include "tests/support/sample_game.h"

namespace Kestravel {
namespace {

using Profile = AmbientAudioProfile;

// Sample n lasts n tenths of a second, for n from 1 to 20; every cue lasts one second.
std::shared_ptr<SampleGame> soundBanks() {
  std::map<int, Bytes> samples;
  // 1100 bytes last a tenth of a second. The value 192 lies 64 above the silence of unsigned
  // samples, a steady level from which a volume can be read.
  for (int n = 1; n <= 20; ++n) samples[n] = Bytes(n * 1100, 192);
  auto files = std::make_shared<SampleGame>();
  files->set("RESOURCE.S09", soundBankOf(1000, samples));
  files->set("RESOURCE.M09", soundBank(100, Bytes(22050)));
  return files;
}

struct Ambience : testing::Test {
  void run(SceneAmbience &ambience, const Profile &profile, uint32 millis) {
    for (uint32 passed = 0; passed < millis; passed += 10) {
      // Rows without a flag may play at any time, the others only while flagSet is true.
      const auto cue = ambience.advance(10, profile, random, [&](When when) { return !when.flag || flagSet; });
      if (cue) cues.push_back(*cue);
      heardMillis += ambience.channel(channel).isPlaying() ? 10 : 0;
      system.delay(10);
    }
  }

  // Declared first, so that the system with its mixer and files exists before the music player and
  // outlives it.
  VirtualSystem system{soundBanks()};
  Common::RandomSource random{"ambience"};
  MusicPlayer music;
  uint8 musicCue = 0, channel = 0;
  bool flagSet = false;
  Common::Array<int> cues;
  int heardMillis = 0;
};

TEST_F(Ambience, TheMainCueTakesTurnsWithFillersThatNeverRepeat) {
  SceneAmbience ambience(music, musicCue, {});
  run(ambience, createLoopingAmbientAudioProfile(100), 60'000);
  ASSERT_GT(cues.size(), 40u);
  // Even places hold the main cue and odd places a filler, so i + 1 and i + 3 are two fillers in a
  // row. The bound keeps i + 3 inside the list.
  for (size_t i = 0; i + 3 < cues.size(); i += 2) {
    EXPECT_EQ(cues[i], 15);
    EXPECT_NE(cues[i + 1], cues[i + 3]);
  }
  EXPECT_EQ(std::set(cues.begin(), cues.end()), (std::set{12, 13, 14, 15}));
  EXPECT_EQ(musicCue, cues.back());
}

TEST_F(Ambience, RandomCuesLeavePausesAndNeverRepeat) {
  SceneAmbience ambience(music, musicCue, {});
  run(ambience, {.musicOneIn = 12}, 200'000);
  // A cue lasts one second, and a chance of 1 in 12 on each tick of 250 ms adds some 2.75 seconds
  // of pause. That makes about 53 cues in 200 seconds.
  EXPECT_NEAR(cues.size(), 52, 20);
  EXPECT_EQ(std::ranges::adjacent_find(cues), cues.end());
  EXPECT_EQ(std::set(cues.begin(), cues.end()), (std::set{11, 12, 13, 14, 15}));
}

TEST_F(Ambience, SoundsFillTheirShareOfTheTime) {
  const struct {
    Profile profile;
    AmbientSound row;
    // Random sounds start on ticks of 250 ms. Sample 1 lasts 100 ms and so fills 40 percent;
    // samples 1 and 2 in turn average 150 ms, or 60 percent. Sample 2 with a chance of 1 in 4
    // fills 200 ms of each second, and its wide slack allows for luck.
    int percent, slack;
  } kCases[] = {
      {{.sound = Profile::kLoop, .firstSample = 1}, {2, 1}, 100, 1},
      {{.sound = Profile::kLoop, .firstSample = 1, .tickMillis = 0}, {2, 1}, 0, 0},
      {{.sound = Profile::kRandom, .firstSample = 1}, {2, 1}, 40, 1},
      {{.sound = Profile::kRandom, .firstSample = 1, .samples = 2}, {2, 1}, 60, 1},
      {{.sound = Profile::kRandom, .firstSample = 2, .soundOneIn = 4}, {2, 1}, 20, 7},
      {{}, {.channel = 0, .firstSample = 1, .samples = 3}, 100, 1},
      {{}, {.channel = 0, .firstSample = 2, .oneIn = 4}, 20, 7},
      {{}, {.channel = 0, .firstSample = 1, .when = {kMachineRuns}}, 0, 0},
  };
  for (const auto &c : kCases) {
    SceneAmbience ambience(music, musicCue, {&c.row, 1});
    heardMillis = 0;
    run(ambience, c.profile, 60'000);
    // 60,000 ms divided by 600 makes percent.
    EXPECT_NEAR(heardMillis / 600.0, c.percent, c.slack) << &c - kCases;
  }
}

TEST_F(Ambience, ABedFollowsItsFlagAndWaitsOutAPause) {
  constexpr AmbientSound kBed[] = {{.channel = 1, .firstSample = 20, .when = {kMachineRuns}}};
  SceneAmbience ambience(music, musicCue, kBed);
  // One short step is enough: a bed must start and stop at once when its flag or the pause
  // changes.
  const auto heard = [&] {
    run(ambience, {}, 10);
    return ambience.channel(1).isPlaying();
  };
  flagSet = true;
  EXPECT_TRUE(heard());
  flagSet = false;
  EXPECT_FALSE(heard());
  flagSet = true;
  ambience.pause(true);
  EXPECT_FALSE(heard());
  ambience.pause(false);
  EXPECT_TRUE(heard());
}

TEST_F(Ambience, SamplesKeepTheirOwnVolumes) {
  // Plays a single tick a hundred times and gathers the levels heard. The sounds are stopped after
  // each tick, so the next starts afresh.
  const auto levelsHeard = [&](const Profile &profile, const AmbientSound &row) {
    SceneAmbience ambience(music, musicCue, {&row, 1});
    std::set<int> levels;
    for (int tick = 0; tick < 100; ++tick) {
      ambience.advance(250, profile, random, [](When when) { return !when.flag; });
      std::array<int16, 2 * 257> stereo;  // the last sound takes 256 frames to fade
      system.getMixer().mix(stereo.data(), stereo.size() / 2);
      // Reads the last value of frame 257, just past the fade. Full volume gives 64 * 256 = 16384,
      // and 164 is a hundredth of that; adding 82 rounds to the nearest percent.
      levels.insert((stereo.back() + 82) / 164);  // percent of the samples' level
      ambience.stopSounds();
    }
    return levels;
  };
  Profile mine = createMineAmbientAudioProfile(11, 0);
  // A sound on each tick makes sure that the rare volumes turn up too. The row waits for a flag
  // that is never set here, so only the profile is heard.
  mine.soundOneIn = 1;
  EXPECT_EQ(levelsHeard(mine, {.channel = 1, .firstSample = 1, .when = {kMachineRuns}}), (std::set{2, 10, 100}));
  EXPECT_EQ(levelsHeard({.cues = 0}, {.channel = 1, .firstSample = 1, .volume = 40, .rareSample = 2, .rareVolume = 80}),
            (std::set{40, 80}));
}

TEST_F(Ambience, NoisesEndNeitherEachOtherNorASoundOfTheStory) {
  constexpr uint8 kSnore = 1, kBelch = 19, kDoor = 20;
  constexpr IdleState kSnoring = {.first = 0, .last = 1, .next = 0, .sound = kSnore, .soundLoops = true};
  SceneAmbience ambience(music, musicCue, {});
  ambience.channel().playSample(kDoor);
  ambience.playIdleSound(kSnoring, IdleEvent::kSoundStarts, random);
  ambience.playNoise(kBelch);
  system.delay(1000);
  // After one second the snore of 100 ms can only be heard because it loops. The belch lasts 1.9
  // seconds and the door 2, so both are still on their first pass.
  EXPECT_TRUE(ambience.channel().isPlaying() && ambience.noise(kSnore).isPlaying());

  ambience.playIdleSound(kSnoring, IdleEvent::kSoundEnds, random);
  EXPECT_FALSE(ambience.noise(kSnore).isPlaying());
  EXPECT_TRUE(ambience.channel().isPlaying() && ambience.noise(kBelch).isPlaying());
}

TEST_F(Ambience, WhatCannotPlayWarnsOnce) {
  constexpr AmbientSound kBed[] = {{.channel = 1, .firstSample = 77}};
  SceneAmbience ambience(music, musicCue, kBed);
  run(ambience, {.firstCue = 200, .cues = 1, .musicOneIn = 1}, 5000);
  // One warning is for the missing cue and one for sample 77. Five seconds hold many ticks, and
  // the further attempts must stay silent.
  EXPECT_EQ(system.warnings.size(), 2u);
  EXPECT_TRUE(cues.empty());
}

}  // namespace
}  // namespace Kestravel
