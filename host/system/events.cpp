#include "host/system/events.h"

#include "host/engine/engine.h"

namespace Common {
namespace {

bool endsTheGame(const Event &event) {
  return event.type == EventType::kQuit || event.type == EventType::kReturnToLauncher;
}

bool isKeyEvent(const Event &event) { return event.type == EventType::kKeyDown || event.type == EventType::kKeyUp; }

bool isPress(const Event &event) {
  using enum EventType;
  return event.type == kKeyDown || event.type == kLeftButtonDown || event.type == kRightButtonDown;
}

bool isAct(const Event &event) { return (isPress(event) && !event.kbdRepeat) || event.type == EventType::kCloseWindow; }

// What people press over and over to get on.
bool isHasty(const Event &event) {
  constexpr int kKeys[] = {kKeyReturn, kKeypadEnter, kKeySpace, kKeyEscape, kKeyF1, kKeyF5};
  return event.type != EventType::kKeyDown || std::ranges::count(kKeys, event.key);
}

const KeymapAction *actionOf(const KeymapArray &keymaps, int key) {
  for (const Keymap &keymap : keymaps)
    for (const KeymapAction &action : keymap.actions)
      if (std::ranges::count(action.keys, key)) return &action;
  return nullptr;
}

}  // namespace

EventManager::EventManager(OSystem &system) : _system(system) {}
EventManager::~EventManager() = default;

void EventManager::pushEvent(const Event &event) { _queue.push_back(event); }

void EventManager::setKeymaps(KeymapArray keymaps) { _keymaps = std::move(keymaps); }

bool EventManager::pollEvent(Event &event) {
  if (_queue.empty()) _system.collectEvents();
  while (!_queue.empty()) {
    event = _queue.front();
    _queue.pop_front();
    if (!takes(event)) continue;
    Engine *engine = _system.getEngine();
    if (engine && isAct(event)) engine->holdGame();
    if (event.type == EventType::kCloseWindow) {
      if (engine && !engine->confirmQuit()) continue;
      event.type = EventType::kQuit;
    }
    if (isKeyEvent(event) && !translateKey(event)) continue;
    track(event);
    return true;
  }
  noteSilence();
  return false;
}

void EventManager::dropInput() {
  std::erase_if(_queue, [](const Event &event) { return !endsTheGame(event); });
  _buttons = 0;
  _heldActions.clear();
}

void EventManager::awaitCalm() {
  constexpr uint32 kCalmMillis = 400;
  _calmAt = _system.millis() + kCalmMillis;
  _hasRefused = false;
}

bool EventManager::isCalm() const { return _calmAt == 0; }

// Only now is it certain that no press came while the program was busy.
void EventManager::noteSilence() {
  if (_system.millis() >= _calmAt) _calmAt = 0;
}

bool EventManager::takes(const Event &event) {
  if (!isPress(event) || isCalm()) return true;
  if (!isHasty(event)) {
    _calmAt = 0;
    return true;
  }
  awaitCalm();
  _hasRefused = true;
  return false;
}

void EventManager::track(Event &event) {
  constexpr uint32 kLeft = 1, kRight = 2;
  switch (event.type) {
  case EventType::kMouseMove: break;
  case EventType::kLeftButtonDown: _buttons |= kLeft; break;
  case EventType::kLeftButtonUp: _buttons &= ~kLeft; break;
  case EventType::kRightButtonDown: _buttons |= kRight; break;
  case EventType::kRightButtonUp: _buttons &= ~kRight; break;
  default: event.mouse = _mouse;
  }
  _mouse = event.mouse;
  if (event.type == EventType::kActionStart) _heldActions.insert(event.action);
  if (event.type == EventType::kActionEnd) _heldActions.erase(event.action);
  if (endsTheGame(event)) _quit = true;
}

// False: the key was the host's, or the repeat of a bound one, and the game gets no event.
bool EventManager::translateKey(Event &event) {
  const bool down = event.type == EventType::kKeyDown, pressed = down && !event.kbdRepeat;
  Engine *engine = _system.getEngine();
  switch (event.key) {
  case kKeyF5: event.type = EventType::kMainMenu; return pressed;
  case kKeyF6:
    if (pressed && engine) engine->showHotspots(!engine->hotspotsShown());
    return false;
  case kKeyF12:
    if (pressed && engine) engine->openConsole();
    return false;
  }

  const KeymapAction *bound = actionOf(_keymaps, event.key);
  if (!bound) return true;
  event.type = down ? EventType::kActionStart : EventType::kActionEnd;
  event.action = bound->action;
  return !event.kbdRepeat;
}

Interlude::Interlude() { OSystem::current().getEventManager().awaitCalm(); }
Interlude::~Interlude() { OSystem::current().getEventManager().awaitCalm(); }

}  // namespace Common
