// Input events, and the queue that hands them to the game.
#pragma once

#include <deque>
#include <set>

#include "host/common/types.h"

class OSystem;

namespace Common {

enum class EventType : uint8 {
  kNone,
  kKeyDown,
  kKeyUp,
  kMouseMove,
  kLeftButtonDown,
  kLeftButtonUp,
  kRightButtonDown,
  kRightButtonUp,
  kActionStart,
  kActionEnd,
  kMainMenu,
  kReturnToLauncher,
  kCloseWindow,  // the game gets a kQuit, or nothing when the player stays
  kQuit,
};

// Letters, digits and signs are their small ASCII character.
enum KeyCode {
  kKeyReturn = 13,
  kKeyEscape = 27,
  kKeySpace = 32,
  kKeypadEnter = 271,
  kKeyUp = 273,
  kKeyDown,
  kKeyRight,
  kKeyLeft,
  kKeyF1 = 282,
  kKeyF5 = 286,   // the host's: main menu
  kKeyF6 = 287,   // the host's: hotspot display
  kKeyF12 = 293,  // the host's: console
};

struct Event {
  EventType type = EventType::kNone;
  int key = 0;
  bool kbdRepeat = false;
  Point mouse = {};
  int action = 0;
};

// A bound key gives kActionStart and kActionEnd in place of its key events.
struct KeymapAction {
  int action;
  String id, label;
  Array<int> keys;
};
struct Keymap {
  String id, name;
  Array<KeymapAction> actions;
};
using KeymapArray = Array<Keymap>;

class EventManager {
public:
  explicit EventManager(OSystem &system);
  ~EventManager();

  bool pollEvent(Event &event);  // every event carries the mouse position
  void pushEvent(const Event &event);
  bool hasEvents() const { return !_queue.empty(); }
  void dropInput();  // and lets go what is held; a request to quit stays

  // What has just appeared takes no press until 400 ms have passed without one: they were meant for what was there
  // before. Only what people press to get on is refused; a letter or an arrow key shows that they have seen it.
  void awaitCalm();
  bool isCalm() const;
  // An open dialog, which reads its events itself, tells of each, and when none is left.
  bool takes(const Event &event);
  void noteSilence();
  bool refusesPresses() const { return _hasRefused && !isCalm(); }

  Point getMousePos() const { return _mouse; }
  uint32 getButtonState() const { return _buttons; }  // bit 0: left held
  bool isHeld(int action) const { return _heldActions.contains(action); }

  void setKeymaps(KeymapArray keymaps);
  bool shouldQuit() const { return _quit; }
  void requestQuit() { _quit = true; }

private:
  friend OSystem;

  void track(Event &event);
  bool translateKey(Event &event);

  OSystem &_system;
  std::deque<Event> _queue;
  KeymapArray _keymaps;
  Point _mouse{-1, -1};  // nowhere, until it moves
  uint32 _buttons = 0;
  std::set<int> _heldActions;
  uint32 _calmAt = 0;
  bool _hasRefused = false;
  bool _quit = false;
};

// Lives while a menu, a question or a picture hides the game, and awaits calm as it comes and as it goes.
struct Interlude {
  Interlude();
  Interlude(const Interlude &) = delete;
  ~Interlude();
};

}  // namespace Common
