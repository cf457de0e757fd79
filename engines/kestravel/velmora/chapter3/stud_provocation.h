// Zive provokes the stud in the hangar. The player has five of his moves to act, then he retreats.
#pragma once

#include "velmora/chapter3/desert_room.h"
#include "velmora/chapter3/stud.h"

namespace Kestravel::Velmora {

namespace Hangar {

constexpr Speaker kStud = kPartner, kZive = kSecondPartner;
constexpr Clip kMovesClip{8, 89}, kWatching{15, 16}, kZiveClip{16, 79}, kSquaringUp{17, 52};  // chunk, frames
constexpr uint8 kGround = 2;  // surface of the footsteps
constexpr Common::Point kAtWayToMap{1279, 267}, kInside{253, 418};

}  // namespace Hangar

class StudProvocation : public DesertRoom {
public:
  using DesertRoom::DesertRoom;

protected:
  void watchZive();
  bool ziveThere() const { return _ziveFrame.has_value(); }  // until she and the stud square up
  void advanceMoves(uint32 ms);
  void playRestOfMove();
  void retreat(uint8 line);
  void stepOutside(Common::Point point, Facing facing);  // ends the provocation
  void drawProvocation(DrawTarget surface) const;

private:
  void tradeTaunts(Lines lines);
  void callStud();
  void teaseStud();
  void walkUpToStud();
  void squareUp();
  void makeMove(unsigned move);
  void soundBlow();
  void taunt();

  Stud _stud;
  std::optional<unsigned> _ziveFrame;
};

}  // namespace Kestravel::Velmora
