// The musical keyboard at Joshua's place: he makes room, the player plays five notes, and they are judged.
#pragma once

#include "velmora/chapter4/joshua.h"
#include "velmora/chapter4/melody.h"
#include "velmora/scene/room_scene.h"

namespace Kestravel::Velmora {

class Keyboard {
public:
  static constexpr uint16 kMask = 22, kMusicAfterMelody = 30;

  static void addTo(VelmoraRoom &room);

  Keyboard(VelmoraRoomScene &room, Joshua &joshua) : _room(room), _joshua(joshua) {}

  void letPlayerPlay();
  bool inUse() const { return _inUse; }
  void click(Common::Point point);
  void mapKeys(RoomMap &map) const;
  void draw(DrawTarget surface) const;

private:
  void setInUse(bool inUse);
  void pressKey(uint8 note);
  void finishMelody();
  void giveUp();
  void letJoshuaReturn();
  void appraiseMelody();
  void seeJoshuaOff();

  VelmoraRoomScene &_room;
  Joshua &_joshua;
  VelmoraSaveState::Town &town = _room.records().town;
  bool _inUse = false;
  Melody _melody{};
  unsigned _notesPlayed = 0;
  std::optional<uint32> _pressedAt;  // while the last of these notes is being played
};

}  // namespace Kestravel::Velmora
