/*
 * Schedules a room's background sounds and music. Each advance() first serves the beds, whose
 * random starts wait for a clock of their own, and then, on the profile's tick, the profile's
 * sound and the choice of the next music cue. Samples and cues that fail to play are remembered
 * and not tried again.
 */
#include "scene/scene_ambience.h"

#include "sound/music_player.h"

namespace Kestravel {

// Odds of 0 never hit and odds of 1 always do, both without drawing a number; odds of 10 draw with
// a maximum of 9 and hit on 0.
static bool oneIn(Common::RandomSource &random, unsigned odds) {
  return odds == 1 || (odds != 0 && random.getRandomNumber(odds - 1) == 0);
}

SceneAmbience::SceneAmbience(MusicPlayer &music, uint8 &musicCue, std::span<const AmbientSound> sounds, bool dosDemo)
    : _music(music), _musicCue(musicCue), _effects(dosDemo) {
  // The beds point into the table, so its rows must outlive this object.
  for (const AmbientSound &row : sounds) _beds.push_back({&row});
}

void SceneAmbience::setArchive(const Common::Path &soundBank) {
  for (SoundBank0Player &player : _channels) player.setArchive(soundBank);
}

bool SceneAmbience::playMusic(uint8 cue, uint8 volume) {
  // Recorded even when the cue fails, so nextCue() moves on from a broken main cue to a filler.
  _musicCue = cue;
  if (!_badCues[cue] && !_music.playMusicCue(cue, volume)) _badCues.set(cue);
  return !_badCues[cue];
}

void SceneAmbience::stopMusic() { _music.stop(); }

void SceneAmbience::stopAmbientSoundCues() {
  for (uint8 number = 0; number < kAmbientChannels; ++number) channel(number).stop();
}

void SceneAmbience::stopSounds() {
  stopAmbientSoundCues();
  stopNoises();
  channel().stop();
  _effects.stop();
}

void SceneAmbience::ensureAmbientSoundCuePlaying(uint8 number, uint8 sample, uint8 volume) {
  if (!channel(number).isPlaying()) play(channel(number), sample, volume, false);
}

void SceneAmbience::playNoise(uint8 sample, uint8 volume) { play(noise(sample), sample, volume, false); }

void SceneAmbience::keepNoisePlaying(uint8 sample, uint8 volume) {
  if (!noise(sample).isPlaying()) playNoise(sample, volume);
}

void SceneAmbience::stopNoises() {
  for (auto &[sample, player] : _noises) player.stop();
}

SoundBank0Player &SceneAmbience::noise(uint8 sample) {
  SoundBank0Player &player = _noises[sample];
  // The map makes players on demand and setArchive() reaches only the numbered channels, so the
  // archive is passed on at each lookup.
  player.setArchive(channel().archiveName());
  return player;
}

void SceneAmbience::playIdleSound(const IdleState &state, IdleEvent event, Common::RandomSource &random) {
  if (event == IdleEvent::kEntered) return;
  // A channel number outside the ambient ones selects a noise player. It is keyed by the first
  // sample, not the one drawn below, so that kSoundEnds finds the same player again.
  SoundBank0Player &player = state.channel < kAmbientChannels ? channel(state.channel) : noise(state.sound);
  if (event == IdleEvent::kSoundEnds) return player.stop();
  const uint8 sample = state.sound + (state.sounds > 1 ? random.getRandomNumber(state.sounds - 1) : 0);
  play(player, sample, state.volume, state.soundLoops);
}

void SceneAmbience::play(SoundBank0Player &player, uint8 sample, uint8 volume, bool loop) {
  if (!_badSamples[sample] && !player.playSample(sample, volume, loop)) _badSamples.set(sample);
}

std::optional<uint8> SceneAmbience::advance(uint32 ms, const AmbientAudioProfile &profile, Common::RandomSource &random,
                                            const std::function<bool(When)> &holds) {
  // Leaves before the clocks are fed, so paused time does not count towards a tick.
  if (_paused) return {};

  // However much time has passed, one tick runs.
  const bool bedTick = _bedClock.consumeFrames(ms) > 0;
  // The condition is asked on every call, not just on ticks, so a loop ends as soon as its
  // condition fails.
  for (Bed &bed : _beds) advanceBed(bed, holds(bed.row->when), bedTick, random);

  _profileClock.period = profile.tickMillis;
  if (_profileClock.consumeFrames(ms) == 0) return {};
  tickSound(profile, random);
  if (_music.isPlaying()) return {};
  const std::optional<uint8> cue = nextCue(profile, random);
  return cue && playMusic(*cue, profile.musicVolume) ? cue : std::nullopt;
}

void SceneAmbience::advanceBed(Bed &bed, bool wanted, bool tick, Common::RandomSource &random) {
  const AmbientSound &row = *bed.row;
  SoundBank0Player &player = channel(row.channel);
  if (!wanted) {
    // Only a loop is cut off; a single sound rings out. Clearing the flag keeps later calls from
    // stopping another bed's sound on the same channel.
    if (bed.loops) player.stop();
    bed.loops = false;
    return;
  }
  // A row with odds of 1 restarts whenever its channel is free; the others must wait for a tick
  // and then hit their odds.
  if (player.isPlaying() || (row.oneIn != 1 && !(tick && oneIn(random, row.oneIn)))) return;

  constexpr unsigned kRareOdds = 10;
  if (row.rareSample && oneIn(random, kRareOdds)) return play(player, row.rareSample, row.rareVolume, false);
  // A loop would never free the channel, so a row with several samples or a rare one plays them
  // singly.
  bed.loops = row.oneIn == 1 && row.samples == 1 && !row.rareSample;
  bed.lastSample = pickOther(random, row.firstSample, row.samples, bed.lastSample);
  play(player, bed.lastSample, row.volume, bed.loops);
}

void SceneAmbience::tickSound(const AmbientAudioProfile &profile, Common::RandomSource &random) {
  if (profile.sound == AmbientAudioProfile::kSilent || channel(0).isPlaying()) return;
  if (profile.sound == AmbientAudioProfile::kLoop)
    return play(channel(0), profile.firstSample, profile.soundVolume, true);
  if (profile.samples == 0 || !oneIn(random, profile.soundOneIn)) return;

  _lastSample = pickOther(random, profile.firstSample, profile.samples, _lastSample);
  // Volumes are listed from the first sample on: with firstSample 20, sample 22 uses entry 2. A
  // list that is too short falls back to the common volume.
  const size_t index = _lastSample - profile.firstSample;
  play(channel(0), _lastSample,
       index < profile.sampleVolumes.size() ? profile.sampleVolumes[index] : profile.soundVolume, false);
}

// In loop mode the main cue alternates with fillers. With main cue 5, the end of filler 8 stores 8
// and returns 5; when 5 ends, pickOther() gets 8 as the previous filler.
std::optional<uint8> SceneAmbience::nextCue(const AmbientAudioProfile &profile, Common::RandomSource &random) {
  const bool takesTurns = profile.music == AmbientAudioProfile::kLoop;
  if (takesTurns && _musicCue != profile.mainCue) {
    _lastFiller = _musicCue;
    return profile.mainCue;
  }
  if (profile.music == AmbientAudioProfile::kSilent || profile.cues == 0) return {};
  if (!takesTurns && !oneIn(random, profile.musicOneIn)) return {};
  return pickOther(random, profile.firstCue, profile.cues, takesTurns ? _lastFiller : _musicCue);
}

}  // namespace Kestravel
