// The base of the closing rooms: a timed script of numbered steps that the player can only skip.
#pragma once

#include "resources/scene_text_store.h"
#include "velmora/media/audio.h"
#include "velmora/scene/room.h"
#include "velmora/scene/rooms.h"
#include "velmora/scene/scene.h"

namespace Kestravel::Velmora {

class VelmoraPresentationScene : public VelmoraScene {
public:
  VelmoraPresentationScene(VelmoraAudio &audio, VelmoraInventory &, const VelmoraStrings &, VelmoraSaveState &state)
      : VelmoraScene(state), _audio(audio) {}

  bool load(uint16 room) final;
  void start(uint32 now) final;
  void resume() final { go(0); }
  void update(uint32 now, int scroll, bool inventoryOpen) final;
  bool restoreState(uint32 now, bool entering) final;
  bool busy() const final { return true; }
  bool playingVideo() const final { return true; }
  bool speaking() const final { return !subtitle().empty(); }
  uint8 hotspotAt(Common::Point) const final { return 0; }
  Common::U32String hotspotName(uint8) const final { return {}; }

protected:
  virtual bool prepare() = 0;             // texts, pictures; false fails the load
  virtual void enter(unsigned step) = 0;  // what a step begins with
  virtual void advance() = 0;             // every frame

  void go(unsigned step);
  unsigned step() const { return _step; }
  uint32 now() const { return _now; }
  uint32 stepTime() const { return _now - _stepStart; }
  int ticks(uint32 ms, uint32 most, uint32 after = 0) const;  // periods of `ms` in this step, counted from `after`

  VelmoraAudio &_audio;
  SceneTextStore _texts;

private:
  unsigned _step = 0;
  uint32 _now = 0, _stepStart = 0;
};

}  // namespace Kestravel::Velmora
