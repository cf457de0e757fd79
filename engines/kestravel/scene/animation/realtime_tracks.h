// Layers that move by themselves as time passes: looping, bouncing or at random.
#pragma once

#include "host/common/random.h"
#include "scene/animation/scene_layers.h"

namespace Kestravel {

// One of `count` numbers from `first` on; not `current`, unless there is no other.
uint8 pickOther(Common::RandomSource &random, uint8 first, unsigned count, uint8 current);

// Turns milliseconds into whole periods. A period of 0 stands still.
struct TimedAnimationChannel {
  uint32 period = 0, accumulated = 0;

  unsigned consumeFrames(uint32 ms);
};

// Tracks are numbered as they are added. A new track puts its layer on its first frame.
class RealtimeAnimationTracks {
public:
  explicit RealtimeAnimationTracks(SceneLayerStack &layers) : _layers(layers) {}

  unsigned addRange(uint8 layer, uint32 millis, uint8 first, uint8 last, bool active = true);
  unsigned addLoop(uint8 layer, uint32 millis, bool active = true);  // over all its frames, or its whole map
  unsigned addPingPong(uint8 layer, uint32 millis, uint8 first, uint8 last, bool active = true);
  unsigned addRandom(uint8 layer, uint32 millis, uint8 first, uint8 last, bool avoidRepeat = true, bool active = true);
  // For a layer outside the stack, which must outlive the tracks.
  unsigned addStableRandom(ResourceSpriteLayer &layer, uint32 millis, uint8 first, uint8 last, bool avoidRepeat = true,
                           bool active = true);

  bool isActive(unsigned track) const { return _tracks.at(track).active; }
  void setActive(unsigned track, bool active) { _tracks.at(track).active = active; }
  void reset(unsigned track) { resetToFrame(track, _tracks.at(track).first); }
  void resetToFrame(unsigned track, uint8 frame);
  void setRange(unsigned track, uint8 first, uint8 last);
  void prime(unsigned track);                          // the next advance steps at once
  void resetTimer(unsigned track, uint32 millis = 0);  // 0: the period stays

  bool advance(uint32 ms, Common::RandomSource &random);  // true when a layer stepped
  bool advance(unsigned track, uint32 ms, Common::RandomSource &random);

private:
  enum Mode : uint8 { kLoop, kPingPong, kRandom, kRandomOther };
  struct Track {
    Mode mode;
    uint8 layer;
    ResourceSpriteLayer *direct;
    TimedAnimationChannel channel;
    uint8 first, last;
    bool active, forward = true;
  };

  unsigned add(const Track &track);
  ResourceSpriteLayer &layerOf(const Track &track);
  static uint8 nextFrame(Track &track, uint8 frame, Common::RandomSource &random);

  SceneLayerStack &_layers;
  Common::Array<Track> _tracks;
};

}  // namespace Kestravel
