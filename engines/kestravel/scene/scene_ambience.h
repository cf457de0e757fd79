// A room's sound channels, and the scheduler that keeps its background sounds and its music going.
#pragma once

#include <bitset>
#include <functional>
#include <map>

#include "host/common/random.h"
#include "scene/animation/frame_events.h"
#include "scene/animation/idle_animation.h"
#include "sound/resident_effect_player.h"
#include "sound/sound_bank_player.h"

namespace Kestravel {

class MusicPlayer;

class SceneAmbience {
public:
  static constexpr uint8 kAmbientChannels = 3;

  // `musicCue` is the game's record of the cue that plays.
  SceneAmbience(MusicPlayer &music, uint8 &musicCue, std::span<const AmbientSound> sounds, bool dosDemo = false);

  void setArchive(const Common::Path &soundBank);
  SoundBank0Player &channel(uint8 number = kMainChannel) { return _channels.at(std::min(number, kAmbientChannels)); }
  ResidentSoundEffectPlayer &effects() { return _effects; }

  bool playMusic(uint8 cue, uint8 volume = 100);
  void stopMusic();
  void stopAmbientSoundCues();
  void stopSounds();  // all but the music
  void ensureAmbientSoundCuePlaying(uint8 channel, uint8 sample, uint8 volume = 100);

  // What figures and rooms sound by themselves. Each noise has a channel of its own, so it ends no other sound.
  SoundBank0Player &noise(uint8 sample);
  void playNoise(uint8 sample, uint8 volume = 100);
  void keepNoisePlaying(uint8 sample, uint8 volume = 100);
  void stopNoises();
  void playIdleSound(const IdleState &state, IdleEvent event, Common::RandomSource &random);

  void pause(bool paused) { _paused = paused; }  // nothing new starts; what sounds goes on
  // Answers the music cue that it started, if it did.
  std::optional<uint8> advance(uint32 ms, const AmbientAudioProfile &profile, Common::RandomSource &random,
                               const std::function<bool(When)> &holds);

private:
  struct Bed {
    const AmbientSound *row;
    uint8 lastSample = 0;
    bool loops = false;
  };

  void play(SoundBank0Player &player, uint8 sample, uint8 volume, bool loop);
  void advanceBed(Bed &bed, bool wanted, bool tick, Common::RandomSource &random);
  void tickSound(const AmbientAudioProfile &profile, Common::RandomSource &random);
  std::optional<uint8> nextCue(const AmbientAudioProfile &profile, Common::RandomSource &random);

  MusicPlayer &_music;
  uint8 &_musicCue;
  std::array<SoundBank0Player, kAmbientChannels + 1> _channels;  // the main one is the last
  std::map<uint8, SoundBank0Player> _noises;                     // by sample
  ResidentSoundEffectPlayer _effects;
  Common::Array<Bed> _beds;
  TimedAnimationChannel _profileClock, _bedClock{250};
  uint8 _lastSample = 0, _lastFiller = 0;
  std::bitset<256> _badSamples, _badCues;  // they warned once and are left alone
  bool _paused = false;
};

}  // namespace Kestravel
