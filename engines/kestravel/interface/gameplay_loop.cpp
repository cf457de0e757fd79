#include "interface/gameplay_loop.h"

#include "core/engine.h"
#include "host/common/log.h"
#include "interface/controls.h"
#include "interface/hotspot_table.h"
#include "interface/inventory_actions.h"
#include "interface/options_menu.h"
#include "interface/slice_clock.h"
#include "resources/cursor.h"
#include "resources/game_strings.h"

namespace Kestravel {

GameplayLoop::GameplayLoop(KestravelEngine &engine, GameplayLoopDelegate &scene)
    : _engine(engine), _scene(scene), _panel(engine.gameState(), scene) {}

bool GameplayLoop::run() {
  if (shouldLeave()) return true;
  _scene.prepareGameplayLoop();

  const InteractiveCursor cursor(_engine);
  followCursor();  // where the mouse rests before its first move
  while (!shouldLeave()) {
    readInput();
    if (shouldLeave()) break;
    SliceClock clock;  // begins here: actions and menus have lived their own time
    show();
    const uint32 elapsed = clock.nextPass();
    _scene.advanceGameplayLoop(elapsed);
    _engine.cursor().advance(elapsed);
  }
  _engine.drawSceneHotspots(nullptr);
  return true;
}

bool GameplayLoop::shouldLeave() const { return _engine.shouldUnwind() || _scene.shouldExitGameplayLoop(); }

void GameplayLoop::show() {
  followCursor();
  _scene.drawGameplayFrame();
  _scene.presentGameplayFrame(_caption, _panel.state());
}

void GameplayLoop::readInput() {
  Common::Event event;
  do {
    const InputResult result = _engine.nextInput(event, MainMenu::kSavesAndLoads);
    if (result == InputResult::kMenuClosed) _scene.invalidatePresentationPalette();
    if (result != InputResult::kEvent) return;
    followCursor();
    handle(event);
  } while (!shouldLeave());
}

void GameplayLoop::handle(const Common::Event &event) {
  if (event.type == Common::EventType::kLeftButtonDown) return handleLeftClick();
  if (event.type == Common::EventType::kRightButtonDown) return handleRightClick();
  if (isEscape(event)) return handleEscape();
  if (event.type == Common::EventType::kKeyDown && isVerb(event.key - '0')) choose(event.key - '0');
}

void GameplayLoop::handleLeftClick() {
  const Common::Point cursor = _engine.cursor().position();
  if (!_panel.isOpen()) return clickRoom(_strip);
  if (!_panel.covers(cursor)) return _panel.close();
  if (const uint8 strip = _panel.state().hoveredStrip) return choose(strip);
  if (_panel.hoveredItem()) return clickInventoryItem(inventoryStrip());
  _panel.scrollByArrowAt(cursor);
}

void GameplayLoop::handleRightClick() {
  if (_panel.hoveredItem()) {
    choose(kWalk);
    return clickInventoryItem(kLook);
  }
  if (_panel.isOpen()) return _panel.close();
  if (_strip != kWalk) return choose(kWalk);
  if (_caption.requestedStrip() != kWalk) return clickRoom(_caption.requestedStrip());
  _scene.handleRightClick(makeCursorState(kWalk));
}

void GameplayLoop::handleEscape() {
  if (_panel.isOpen()) return _panel.close();
  if (_strip != kWalk) return choose(kWalk);
  OptionsMenu(_engine, _scene).run();
  _captionSubject.reset();  // the language may have changed
}

void GameplayLoop::choose(uint8 strip, uint8 relationItem) {
  _strip = strip;
  _relationItem = relationItem;
}

void GameplayLoop::clickRoom(uint8 strip) {
  _engine.drawSceneHotspots(nullptr);
  _scene.handleLeftClick(makeCursorState(strip));
  choose(kWalk);
}

void GameplayLoop::clickInventoryItem(uint8 strip) {
  const uint8 item = _panel.hoveredItem();
  if (item == _relationItem) return choose(kWalk);

  const InventoryClick click = resolveInventoryClick(_engine.gameState(), strip, item, _relationItem);
  const Common::Point cursor = _engine.cursor().position();
  debugC(2, kDebugScene, "Inventory item click: owner=%u item=0x%02x '%s' slot=%u cursor=(%u,%u) strip=%u handler=%u",
         _engine.gameState().inventoryOwner(), item, _panel.hoveredName().c_str(), _panel.hoveredSlot(), cursor.x,
         cursor.y, strip, click.handler);
  if (click.kind == InventoryClick::kAsksForPartner) return choose(strip, item);
  if (click.kind == InventoryClick::kActs && _scene.beginInventoryAction()) actOnInventoryItem(strip, click);
}

void GameplayLoop::actOnInventoryItem(uint8 strip, const InventoryClick &click) {
  GameplayLoopCursorState state = makeCursorState(strip);
  state.item = _panel.hoveredItem();
  state.owner = _engine.gameState().inventoryOwner();
  state.handler = click.handler;
  state.fromInventory = true;
  if (state.relationActive())
    debugC(2, kDebugScene,
           "Inventory relation accepted: mode=%u primary=0x%02x secondary=0x%02x '%s' slot=%u handler=%u",
           state.relationMode, state.relationItem, state.item, _panel.hoveredName().c_str(), _panel.hoveredSlot(),
           state.handler);

  _panel.close();
  _engine.cursor().leaveInteractiveMode();
  if (!dispatchInventoryAction(_engine, _scene, state, click.rule)) _scene.handleInventoryItemClick(state);
  if (!shouldLeave()) {
    _scene.endInventoryAction();
    showCursorAtMouse(_engine);
  }
  choose(kWalk);
}

GameplayLoopCursorState GameplayLoop::makeCursorState(uint8 strip) const {
  const Common::Point cursor = _engine.cursor().position();
  return {
      .screenX = uint16(cursor.x),
      .screenY = uint16(cursor.y),
      .sceneX = uint16(cursor.x + _scene.viewportXOffset()),
      .sceneY = uint16(cursor.y + _scene.viewportYOffset()),
      .strip = strip,
      .requestedStrip = _caption.requestedStrip(),
      .item = _caption.item(),
      .relationMode = _relationItem ? relationModeOf(strip) : kNoRelation,
      .relationItem = _relationItem,
  };
}

// Runs on every pass, since view and hotspots move under a resting cursor. Words are joined only when they change.
void GameplayLoop::followCursor() {
  const GameplayState &game = _engine.gameState();
  // The action at the end of a walk may have used up the item that was picked on the way.
  if (_relationItem && !game.hasInventoryItem(game.inventoryOwner(), _relationItem)) choose(kWalk);

  const Common::Point cursor = _engine.cursor().position();
  _panel.follow(cursor);
  GameplayPanelState &panel = _panel.state();
  panel.strip = _strip;

  const SceneHotspotTable &hotspots = _scene.hotspots();
  const uint8 item = _panel.isOpen() ? 0
                                     : hotspots.resolveItemAt(_scene.savedFramebuffer(), cursor.x, cursor.y,
                                                              _scene.viewportXOffset(), _scene.viewportYOffset());
  const bool dropsItem = _relationItem && _panel.hoveredItem() == _relationItem;
  const Common::String name = item ? hotspots.itemName(item) : dropsItem ? "" : _panel.hoveredName();
  const Subject subject = {_panel.hoveredItem() ? inventoryStrip() : _strip, _relationItem,
                           panel.open == GameplayPanelState::kInventory};
  if (subject != _captionSubject || name != _captionName) {
    _captionSubject = subject;
    _captionName = name;
    panel.caption = captionFor(subject, name);
  }
  _caption.show(item, item ? hotspots.itemDefaultStrip(item) : uint8(kWalk), panel.caption);
}

Common::String GameplayLoop::captionFor(const Subject &subject, const Common::String &name) const {
  const KestravelGameStrings &strings = _engine.gameStrings();
  if (subject.relationItem) {
    const Common::String first = _scene.inventoryItemName(_engine.gameState().inventoryOwner(), subject.relationItem);
    return composeRelationCaption(strings, relationModeOf(subject.strip), first, name);
  }
  if (subject.inInventory && subject.strip == kWalk) return strings.text("inventoryCaption");
  return composeCaption(strings, subject.strip, name);
}

}  // namespace Kestravel
