// The low voice of a figure who chats in the background. Of all who chat in a room, one is heard at a time.
#pragma once

#include "scene/playable_scene.h"

namespace Kestravel {

class Murmur {
public:
  explicit Murmur(uint8 firstSample) : _firstSample(firstSample) {}

  void keepUp(PlayableScene &scene) {
    if (scene.ambience().channel(kChannel).isPlaying()) return;
    _lastSample = pickOther(scene.randomSource(), _firstSample, kSamples, _lastSample);
    scene.ambience().ensureAmbientSoundCuePlaying(kChannel, _lastSample, kVolume);
  }

  static void hush(PlayableScene &scene) { scene.ambience().channel(kChannel).stop(); }

private:
  static constexpr uint8 kChannel = 2, kSamples = 3, kVolume = 5;

  uint8 _firstSample, _lastSample = 0;
};

}  // namespace Kestravel
