// Didir idles and makes one of two gestures now and then. He is heard only in his own room.
#pragma once

#include "velmora/media/audio.h"
#include "velmora/scene/figure.h"

namespace Kestravel::Velmora {

inline constexpr Speaker kDidir = kPartner;

class DidirAnimation {
public:
  enum Seen : uint8 { kFromAfar, kInOwnRoom };
  static constexpr unsigned kStill = 105, kTalking = 107;  // frames
  static constexpr unsigned kChannel = VelmoraAudio::kFigureChannel;

  DidirAnimation(Seen seen, uint8 chapter) : _ownRoom(seen == kInOwnRoom), _chapter(chapter) { startIdle(); }

  void update(uint32 now, Common::RandomSource &random, VelmoraAudio &audio);
  void setTalking(bool on);  // on: his own looping effect stops with the next update
  void startIdle();
  unsigned frame(bool speaking, uint8 mouth) const;

private:
  void step(Common::RandomSource &random, VelmoraAudio &audio);

  bool _ownRoom;
  uint8 _chapter;
  StepClock _clock;
  unsigned _position = 0;
  bool _talking = false, _fallingSilent = false;
};

}  // namespace Kestravel::Velmora
