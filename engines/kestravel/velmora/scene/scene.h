// What the engine drives: a room or a presentation.
#pragma once

#include "graphics/hotspot_display.h"
#include "host/system/events.h"
#include "velmora/media/draw_list.h"
#include "velmora/state/types.h"

namespace Kestravel::Velmora {

struct InventoryReply;
struct VelmoraSaveState;

// Collects the player's requests to skip.
class VelmoraPresentation {
public:
  virtual ~VelmoraPresentation() = default;

  void handlePresentationEvent(const Common::Event &event);
  // Applies one request, skip-all first, and clears both.
  void processPresentationInput(uint32 now);

protected:
  virtual void skipPresentation(uint32 now) = 0;
  virtual void skipPresentationSpeech(uint32 now) = 0;

private:
  bool _skipAll = false, _skipLine = false;
};

class VelmoraScene : public VelmoraPresentation, public HotspotSource {
public:
  struct Transition {
    uint16 room = 0;
    Common::Point point;
    Facing facing = kDownRight;
    bool doorSound = false;
  };

  explicit VelmoraScene(VelmoraSaveState &state) : _state(state) {}

  virtual bool load(uint16 room) = 0;
  virtual void start(uint32 now) = 0;  // a game or chapter begins here; calls resume()
  virtual void resume() = 0;           // after restoreState() the engine calls it
  VelmoraSaveState &records() const { return _state; }
  virtual void captureState() const {}  // writes into the record where the player is
  virtual bool restoreState(uint32 now, bool entering) = 0;
  virtual void setOptions(bool /*antialias*/, bool /*fastScrolling*/) {}
  virtual void update(uint32 now, int scroll, bool inventoryOpen) = 0;
  virtual void draw(DrawTarget screen) = 0;  // on black
  Graphics::ManagedSurface picture();        // the same on a screen of its own
  virtual int cameraX() const { return 0; }  // 0 during films, so that they sound from the middle

  // Only the room has hotspots to mark and name. Where nothing is to be seen, words are always shown.
  enum class Sight : uint8 { kRoom, kOtherPicture, kNothing };
  virtual Sight sight() const { return playingVideo() ? Sight::kOtherPicture : Sight::kRoom; }

  virtual void click(Common::Point, VelmoraVerb, uint8 /*item*/) {}
  virtual void sayInventory(const InventoryReply &) {}
  virtual bool hasVerbControls() const { return true; }
  virtual Cursor actionCursor(uint8 /*hotspot*/) const { return kArrow; }
  virtual bool preferLook(uint8 /*hotspot*/) const { return false; }
  virtual Common::U32String actionCaption(uint8 /*hotspot*/, VelmoraVerb, uint8 /*item*/) const { return {}; }
  virtual Common::U32String subtitle() const = 0;
  virtual Common::Array<Common::U32String> dialogueChoices() const { return {}; }
  virtual void chooseDialogue(unsigned /*index*/) {}
  virtual void skipSpeech() = 0;
  virtual void skipVideo() {}

  virtual bool busy() const = 0;
  virtual bool speaking() const = 0;
  virtual bool playingVideo() const = 0;
  virtual bool inventoryPresentation() const { return false; }  // the panel is shown by the scene
  virtual bool canSave() const { return false; }
  virtual bool escaped() const { return false; }  // the chapter is over
  const Transition &transition() const { return _transition; }

protected:
  void skipPresentation(uint32) override { skipVideo(); }
  void skipPresentationSpeech(uint32) override { skipSpeech(); }

  VelmoraSaveState &_state;  // of the game that runs
  Transition _transition;
  uint16 _room = 0;  // as entered: 6223, 8092
};

}  // namespace Kestravel::Velmora
