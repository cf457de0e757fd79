// Joshua's figure: he rests, makes one of two gestures now and then, and turns to the player to talk.
#pragma once

#include "velmora/scene/figure.h"
#include "velmora/scene/room.h"

namespace Kestravel::Velmora {

inline constexpr Speaker kJoshua = kPartner;
inline constexpr Common::Point kBeforeJoshua{440, 556};

// Combines a self-running figure with a talking pose. While he speaks, frame() picks a mouth and
// leaves the figure's position alone, so it can go on from there afterwards. The room reads
// whereabouts, which the device and keyboard sequences change as he walks off and returns.
class Joshua {
public:
  enum Whereabouts : uint8 { kAtHisPlace, kAtDevice, kAway };

  static constexpr Clip kClip{10, 131}, kMakingRoom{25, 46}, kReturning{26, 38};  // chunk, frames
  static constexpr Clip kToDevice{29, 113}, kFromDevice{30, 189};
  static constexpr uint8 kResting = 0, kTurned = 6;
  static constexpr FrameRun kLongGesture{12, 99}, kShortGesture{100, 130};

  void update(uint32 now, Common::RandomSource &random) { _figure.update(now, random); }
  unsigned frame(bool speaking, uint8 mouth) const { return speaking ? kTurned + mouth % kMouths : _figure.frame(); }

  void turnToPlayer() {
    // From a position below 6 he turns through the frames between; from within a gesture, say at
    // 50, he is put straight into the turned pose.
    _figure.position() < kTurned ? _figure.move(_figure.position(), kTurned, kTurned) : _figure.pose(kTurned);
  }
  void turnAway() { _figure.move(_figure.position(), kResting, kResting); }
  void takePlace(uint8 frame) {
    whereabouts = kAtHisPlace;
    _figure.pose(frame);
  }

  Whereabouts whereabouts = kAtHisPlace;

private:
  // Each pair is an index into this array and its weight, so the order of the rows matters. At
  // rest he stays so in 98 of 100 draws, and each gesture has 1.
  static constexpr FigureState kIdle[] = {
      {kResting, kResting, {{0, 98}, {1, 1}, {2, 1}}},
      {kLongGesture.first, kLongGesture.last, {{0, 1}}},
      {kShortGesture.first, kShortGesture.last, {{0, 1}}},
  };

  Figure _figure{kIdle};
};

}  // namespace Kestravel::Velmora
