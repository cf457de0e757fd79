// Everything that moves in the beauty salon: the werewolf, the guests around him, and the order they are drawn in.
#pragma once

#include "scene/animation/realtime_tracks.h"

namespace Kestravel {

class SalonFigures {
public:
  enum Layer : uint8 {
    kFlickerLayer,
    kCentrePairLayer,
    kWerewolfLayer,
    kCentreDetailLayer,
    kLeftGuestLayer,
    kUpperGuestLayer,
    kRightDetailLayer,
    kLowerDetailLayer,
    kStillLayer,
    kElevatorLayer,
  };

  // Their rows in the tables of the room. The one speaker is the werewolf.
  static std::span<const SceneLayerSpec> layers();
  static std::span<const Speaker> speakers();
  static std::span<const IdleFigure> idles();

  explicit SalonFigures(PlayableScene &scene) : _scene(scene) {}

  void begin(bool deserted);
  void advance(uint32 ms, bool werewolfAttends);  // while he attends he does not turn away from Duz
  void werewolfSays(uint16 text, uint8 variant = 0);

  void drawAll();
  void drawBehindFurniture();
  void drawBeforeFurniture();

private:
  void turnWerewolfToDuz();
  void moveRightDetail();
  void moveCentrePair();

  PlayableScene &_scene;
  TimedAnimationChannel _clock{75};
  uint8 _stepsLeft = 0;  // of the right detail, before it turns
  bool _forward = false;
  bool _firstMoves = false, _secondMoves = false;  // of the centre pair
};

}  // namespace Kestravel
