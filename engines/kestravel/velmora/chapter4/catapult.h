// The workshop's catapult. It is fired empty first; when Kevin has gone, the loader gives it something to throw.
#pragma once

#include "velmora/chapter4/kevin.h"
#include "velmora/chapter4/workshop.h"

namespace Kestravel::Velmora {

// Keeps references to the room and to Kevin, so both must outlive it.
class Catapult {
public:
  static void addTo(VelmoraRoom &workshop);

  Catapult(VelmoraRoomScene &workshop, Kevin &kevin) : _room(workshop), _kevin(kevin) {}

  void remark(uint16 cue) { _room.say(cue, _state ? 1 : 0); }
  void lookAtLoad() { _room.say(5, town.catapultLoadPlaced ? 2 : _room.random(1)); }
  void tryLoad() { _room.say(6, town.catapultLoadPlaced); }
  void fire();
  void useLoader();

  bool throwing() const;
  bool showingImpact() const;
  bool hidesPlayer() const { return _room.actor().y <= 405; }
  void draw(DrawTarget surface, bool front) const;
  void drawLoad(DrawTarget surface) const;
  void mapSpots(RoomMap &map) const;
  void customizeHotspot(HotspotView &spot, uint8 item) const;

private:
  void showImpact();
  void hearKevinOnShot();
  void hearKevinObject();
  void load();

  VelmoraRoomScene &_room;
  Kevin &_kevin;
  // Bound through _room, as _state is through this member, so their order of declaration must
  // stay. _state is the town's record itself: a change to it needs no copying back.
  VelmoraSaveState::Town &town = _room.records().town;
  uint8 &_state = town.catapultState;
};

}  // namespace Kestravel::Velmora
