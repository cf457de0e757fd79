// The two scouts of the camp, who break off what they are doing to listen, and Duz as he stands between them.
#pragma once

#include "scene/animation/realtime_tracks.h"

namespace Kestravel {

class Scouts {
public:
  // The camp's layers and speakers begin with these three.
  enum Who : uint8 { kVanessa, kGladys, kDuz };
  static constexpr uint8 kVanessaListens = 15, kGladysListens = 21;  // positions of their layers

  explicit Scouts(PlayableScene &scene) : _scene(scene) {}

  void advance(uint32 ms);

  void lookUp();  // returns at once
  void awaitPose();
  void carryOn();  // returns when they are busy again

  // Duz as a layer, which also speaks his lines.
  void showDuz(Who facing);
  void turnDuz(Who towards);
  void hideDuz();
  void sayWhileDuzTurns(Who scout, uint16 text, uint8 variant);

private:
  enum Phase : uint8 { kBusy, kStopping, kListening, kResuming };

  void begin(Phase phase, uint8 vanessa, uint8 gladys);
  void moveScouts();
  bool scoutsAreAt(uint8 vanessa, uint8 gladys) const;
  void poseDuz(Who facing);
  void blink(Who who);

  PlayableScene &_scene;
  Phase _phase = kBusy;
  TimedAnimationChannel _scoutsClock{100}, _duzClock;
};

}  // namespace Kestravel
