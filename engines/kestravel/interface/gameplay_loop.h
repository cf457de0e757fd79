// The loop of a room in which the player is in control: it turns mouse and keys into panels, captions and clicks.
#pragma once

#include "interface/delegates.h"
#include "interface/gameplay_panel.h"
#include "interface/hover_caption.h"

namespace Common {
struct Event;
}

namespace Kestravel {

class KestravelEngine;
struct InventoryClick;

class GameplayLoop {
public:
  GameplayLoop(KestravelEngine &engine, GameplayLoopDelegate &scene);

  bool run();  // until the scene wants to leave or the host quits

private:
  struct Subject {  // what the caption is made of, besides the name under the cursor
    uint8 strip = kWalk, relationItem = 0;
    bool inInventory = false;

    bool operator==(const Subject &) const = default;
  };

  bool shouldLeave() const;
  void readInput();
  void handle(const Common::Event &event);
  void show();

  void handleLeftClick();
  void handleRightClick();
  void handleEscape();
  void clickRoom(uint8 strip);
  void clickInventoryItem(uint8 strip);
  void actOnInventoryItem(uint8 strip, const InventoryClick &click);
  void choose(uint8 strip, uint8 relationItem = 0);
  uint8 inventoryStrip() const { return _strip == kWalk ? uint8(kUse) : _strip; }
  GameplayLoopCursorState makeCursorState(uint8 strip) const;

  void followCursor();
  Common::String captionFor(const Subject &subject, const Common::String &name) const;

  KestravelEngine &_engine;
  GameplayLoopDelegate &_scene;
  GameplayPanel _panel;
  SceneHoverCaption _caption;
  uint8 _strip = kWalk;
  uint8 _relationItem = 0;  // waits to be used with, or given to, something else

  std::optional<Subject> _captionSubject;
  Common::String _captionName;
};

}  // namespace Kestravel
