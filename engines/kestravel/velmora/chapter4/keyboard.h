// The musical keyboard at Joshua's place: he makes room, the player plays five notes, and they are judged.
#pragma once

#include "velmora/chapter4/joshua.h"
#include "velmora/chapter4/melody.h"
#include "velmora/scene/room_scene.h"

namespace Kestravel::Velmora {

class KeyboardRoom : public VelmoraRoomScene {
public:
  using VelmoraRoomScene::VelmoraRoomScene;

  void click(Common::Point point, VelmoraVerb verb, uint8 item) override;
  Common::U32String hotspotName(uint8 id) const override;
  Common::U32String actionCaption(uint8 hotspot, VelmoraVerb verb, uint8 item) const override;
  bool canSave() const override { return !_atKeyboard && VelmoraRoomScene::canSave(); }

protected:
  static constexpr Clip kJoshuaMakingRoom{25, 46};  // chunk, frames
  static constexpr uint16 kMusicAfterMelody = 30;

  static void addKeyboard(VelmoraRoom &room);
  void makeRoomAtKeyboard();
  bool atKeyboard() const { return _atKeyboard; }
  void mapKeys(RoomMap &map) const;
  void drawKeyboard(DrawTarget surface) const;
  uint16 maskChunk() const override;

  Joshua _joshua;

private:
  void setAtKeyboard(bool there);
  void pressKey(uint8 note);
  void finishMelody();
  void giveUp();
  void letJoshuaReturn();
  void appraiseMelody();
  void seeJoshuaOff();

  bool _atKeyboard = false;
  Melody _melody{};
  unsigned _notesPlayed = 0;
  std::optional<uint32> _pressedAt;  // while the last of these notes is being played
};

}  // namespace Kestravel::Velmora
