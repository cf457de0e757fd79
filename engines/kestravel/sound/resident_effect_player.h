// Plays the sixteen effects that every scene has, such as footsteps. Volumes are percentages.
#pragma once

#include <array>

#include "sound/sound_channel.h"

namespace Kestravel {

class ResidentSoundEffectPlayer {
public:
  static constexpr uint8 kEffects = 16;

  explicit ResidentSoundEffectPlayer(bool dosDemo = false) : _dosDemo(dosDemo) {}

  // Effects count from 1; 0 is silence. Different effects overlap, the same one starts again.
  bool playSample(uint8 id, uint8 volume = 100, const std::optional<SoundChannel::Position> &position = {});
  bool playSampleAt(uint8 id, int x, int viewportX, uint8 volume = 100);
  void setViewportPosition(int viewportX);
  void stopSample(uint8 id);
  void stop();

private:
  std::array<SoundChannel, kEffects> _channels;
  bool _dosDemo;
};

}  // namespace Kestravel
