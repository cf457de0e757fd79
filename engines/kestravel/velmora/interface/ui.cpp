#include "velmora/interface/ui.h"

#include <utility>

#include "host/common/config.h"
#include "host/system/osystem.h"
#include "velmora/interface/layout.h"
#include "velmora/inventory/inventory.h"
#include "velmora/media/audio.h"
#include "velmora/scene/scene.h"
#include "velmora/state/input.h"
#include "velmora/state/settings.h"

namespace Kestravel::Velmora {
namespace {

constexpr uint32 kNewItemTime = 2000;

}  // namespace

void VelmoraUI::handleEvent(const Common::Event &event, const VelmoraScene &scene) {
  using enum Common::EventType;
  if (event.type == kActionStart) handleAction(event.action, scene);
  if (event.type != kMouseMove && event.type != kLeftButtonDown && event.type != kRightButtonDown) return;
  followPointer(scene);
  if (event.type != kMouseMove) handleClick(event.type == kLeftButtonDown, scene);
}

std::optional<VelmoraRequest> VelmoraUI::takeRequest() { return std::exchange(_request, std::nullopt); }

void VelmoraUI::update(uint32 now, const VelmoraScene &scene) {
  _art.load(_inventory);
  followPointer(scene);
  noticeNewChoices(scene);
  noticeNewItem(now, scene);

  const uint8 hotspot = pointedHotspot(scene);
  if (hotspot && hotspot != _hotspot && OSystem::current().config().getBool(kPointerSoundKey)) _audio.playPointer();
  if (!scene.busy()) _hotspot = hotspot;
  OSystem::current().showMouse(!scene.playingVideo());
  _art.showPointer(hotspot && !_inventory.selected() ? scene.actionCursor(hotspot) : 0);
}

void VelmoraUI::handleAction(int action, const VelmoraScene &scene) {
  switch (action) {
  case kCancelAction:
    if (_inventoryOpen)
      _inventoryOpen = false;
    else if (_inventory.selected())
      _inventory.select(0);
    else
      requestMenu();
    break;
  case kSkipLineAction:
    if (scene.speaking()) _request = {VelmoraRequest::kSkipLine};
    break;
  case kGameMenuAction: requestMenu(); break;
  case kInventoryAction: _inventoryOpen = !_inventoryOpen && !scene.busy(); break;
  }
}

void VelmoraUI::handleClick(bool left, const VelmoraScene &scene) {
  if (scene.speaking()) {
    _request = {VelmoraRequest::kSkipLine};
  } else if (!scene.dialogueChoices().empty()) {
    if (left) choose(scene);
  } else if (menuButtonShown(scene) && pointsAtMenuButton()) {
    requestMenu();
  } else if (!left && _inventory.selected()) {
    _inventory.select(0);
  } else if (kVelmoraViewport.contains(pointer())) {
    clickRoom(left, scene);
  } else if (layout::kInventoryBar.contains(pointer()) && !scene.busy()) {
    clickInventory(left);
  }
}

void VelmoraUI::choose(const VelmoraScene &scene) {
  const std::optional<unsigned> choice = pointedChoice(_choices.size());
  if (choice && _choices == scene.dialogueChoices()) _request = {.kind = VelmoraRequest::kChoose, .index = *choice};
}

void VelmoraUI::clickInventory(bool left) {
  const uint8 item = pointedItem(), held = _inventory.selected();
  if (!left && item)
    _request = {.kind = VelmoraRequest::kExamine, .item = item};
  else if (item && held && item != held)
    _request = {.kind = VelmoraRequest::kCombine, .item = held, .second = item};
  else
    _inventory.select(item == held ? 0 : item);
}

void VelmoraUI::clickRoom(bool left, const VelmoraScene &scene) {
  _inventoryOpen = false;
  const uint8 item = _inventory.selected();
  const VelmoraVerb verb = item ? VelmoraVerb::kUse : verbOf(left, scene.hotspotAt(pointer()), scene);
  _request = {VelmoraRequest::kAct, pointer(), verb, item};
}

void VelmoraUI::requestMenu() {
  _request = {VelmoraRequest::kMenu};
  _inventoryOpen = _pointerInInventory = false;
  _art.showPointer(0);
}

// The inventory opens and closes as the pointer comes and goes; in between the keys have their say.
void VelmoraUI::followPointer(const VelmoraScene &scene) {
  if (scene.playingVideo() || !scene.dialogueChoices().empty()) {
    _inventoryOpen = _pointerInInventory = false;
    return;
  }
  const bool inside = layout::kInventoryBar.contains(pointer());
  if (inside == _pointerInInventory || (inside && scene.busy())) return;
  _inventoryOpen = _pointerInInventory = inside;
}

void VelmoraUI::noticeNewChoices(const VelmoraScene &scene) {
  if (std::exchange(_choices, scene.dialogueChoices()) == _choices || _choices.empty()) return;
  OSystem::current().getEventManager().awaitCalm();
}

// The time of the notice does not run while a subtitle or a film hides it.
void VelmoraUI::noticeNewItem(uint32 now, const VelmoraScene &scene) {
  const uint8 item = _inventory.takeNewItem();
  if (item) _newItem = item;
  if (item || scene.speaking() || scene.playingVideo()) _newItemSince = now;
  if (now - _newItemSince >= kNewItemTime || !_inventory.contains(_newItem)) _newItem = 0;
}

// Films and menus take the mouse's events for themselves, so it is asked for anew each time.
Common::Point VelmoraUI::pointer() { return OSystem::current().getEventManager().getMousePos(); }

uint8 VelmoraUI::pointedHotspot(const VelmoraScene &scene) const {
  return kVelmoraViewport.contains(pointer()) && !scene.busy() ? scene.hotspotAt(pointer()) : 0;
}

uint8 VelmoraUI::pointedItem() const {
  const std::span<const uint8> items = _inventory.items();
  for (size_t i = 0; _inventoryOpen && i < items.size(); ++i) {
    if (layout::itemPlace(i, items.size()).contains(pointer())) return items[i];
  }
  return 0;
}

bool VelmoraUI::panelShown(const VelmoraScene &scene) const { return _inventoryOpen || scene.inventoryPresentation(); }

bool VelmoraUI::menuButtonShown(const VelmoraScene &scene) const { return panelShown(scene) || !scene.busy(); }

bool VelmoraUI::pointsAtMenuButton() const { return layout::kMenuButton.contains(pointer()); }

std::optional<unsigned> VelmoraUI::pointedChoice(size_t choices) const {
  for (unsigned i = 0; i < choices; ++i) {
    if (layout::choiceLine(i, choices).contains(pointer())) return i;
  }
  return std::nullopt;
}

VelmoraVerb VelmoraUI::verbOf(bool left, uint8 hotspot, const VelmoraScene &scene) {
  const bool ownVerb = left || !scene.hasVerbControls();
  return scene.preferLook(hotspot) == ownVerb ? VelmoraVerb::kLook : VelmoraVerb::kUse;
}

}  // namespace Kestravel::Velmora
