/*
 * Applies a room's changed look through chained calls, each of which returns the same object. The
 * calls write straight through to the scene's surfaces, hotspots and paths; nothing is collected
 * for later, so their order counts. Mask values are selected by what they meant when loaded, not
 * by what earlier calls made of them.
 */
#include "scene/scene_look.h"

#include "graphics/block_list.h"
#include "scene/playable_scene.h"

namespace Kestravel {
namespace {

// Records lie item by item, one per verb: item 2 begins at 2 * kVerbCount.
unsigned verbRecord(uint8 item, Verb verb) { return item * kVerbCount + verb; }

}  // namespace

SceneLook::SceneLook(PlayableScene &scene) : _scene(scene), _surfaces(scene.surfaces()), _hotspots(scene.hotspots()) {}

// Draws over the background as it stands, so of overlapping patches the last one wins.
SceneLook &SceneLook::patch(uint8 chunk) {
  drawResourceBlockList(_scene.resources().blocks(chunk), _surfaces.paintBackground());
  return *this;
}

// Goes through itemOfMaskValue() rather than turn(), because the hotspots must learn of each
// change too.
SceneLook &SceneLook::turnItem(uint8 loadedItem, uint8 item) {
  const std::span<const byte> loaded = _surfaces.loadedRow(MaskRow::kItem);
  for (size_t maskValue = 0; maskValue < loaded.size(); ++maskValue)
    if (loaded[maskValue] == loadedItem) itemOfMaskValue(maskValue, item);
  return *this;
}

// The item is stored both in the mask row and in the hotspots; changing just one would make them
// disagree.
SceneLook &SceneLook::itemOfMaskValue(uint8 maskValue, uint8 item) {
  _surfaces.changeRow(MaskRow::kItem)[maskValue] = item;
  _hotspots.setItemOfMaskValue(maskValue, item);
  return *this;
}

// Compares with the loaded row and writes to the current one. Turning 1 into 2 and then 2 into 1
// therefore swaps them, where comparing current values would turn both into 1. For the same loaded
// value, the later call wins.
SceneLook &SceneLook::turn(MaskRow row, uint8 loadedValue, uint8 value) {
  const std::span<const byte> loaded = _surfaces.loadedRow(row);
  const std::span<byte> current = _surfaces.changeRow(row);
  for (size_t maskValue = 0; maskValue < loaded.size(); ++maskValue)
    if (loaded[maskValue] == loadedValue) current[maskValue] = value;
  return *this;
}

SceneLook &SceneLook::turnRegion(uint8 loadedRegion, uint8 region) {
  return turn(MaskRow::kRegion, loadedRegion, region);
}

SceneLook &SceneLook::walkable(RegionSet regions) {
  _surfaces.setWalkableRegions(regions);
  return *this;
}

SceneLook &SceneLook::depthClass(uint8 loadedClass, uint8 depthClass) {
  return turn(MaskRow::kDepthClass, loadedClass, depthClass);
}

SceneLook &SceneLook::depthThreshold(uint8 entry, uint16 y) {
  _surfaces.depthThresholds().at(entry) = y;
  return *this;
}

SceneLook &SceneLook::route(uint8 from, uint8 to, std::initializer_list<uint8> regions) {
  _scene.paths().setRoute(from, to, regions);
  return *this;
}

SceneLook &SceneLook::crossing(uint8 from, uint8 to, uint8 candidate, Common::Point point) {
  _scene.paths().setCrossing(from, to, candidate, point);
  return *this;
}

// Borrows the name from another item's row in the stage's small texts.
SceneLook &SceneLook::name(uint8 item, uint8 fromItem) {
  return name(item, rowText(_scene.text().stageSmallRows(), kSmallRowSize, fromItem));
}

SceneLook &SceneLook::name(uint8 item, const Common::String &text) {
  _hotspots.setItemName(item, text);
  return *this;
}

// The walk point goes into both hotspot records, so they stay in step. The narrower setters below
// read the old target, replace their part and come back through here.
SceneLook &SceneLook::target(uint8 item, Common::Point walk, Common::Point look, uint8 facing) {
  _hotspots.setActionTarget(item, walk, look);
  _hotspots.setActionInteraction(item, walk, facing);
  return *this;
}

SceneLook &SceneLook::walkPoint(uint8 item, Common::Point point) {
  const SceneActionTarget old = _hotspots.actionTarget(item);
  return target(item, point, old.look, old.facing);
}

SceneLook &SceneLook::points(uint8 item, Common::Point walk, Common::Point look) {
  return target(item, walk, look, _hotspots.actionTarget(item).facing);
}

SceneLook &SceneLook::facing(uint8 item, uint8 facing) {
  const SceneActionTarget old = _hotspots.actionTarget(item);
  return target(item, old.walk, old.look, facing);
}

// Copies the values of this moment; later changes to the other item do not follow.
SceneLook &SceneLook::targetOf(uint8 item, uint8 otherItem) {
  const SceneActionTarget other = _hotspots.actionTarget(otherItem);
  return target(item, other.walk, other.look, other.facing);
}

SceneLook &SceneLook::overrideRect(uint8 item, Common::Rect rect) {
  _hotspots.addOverrideRectHotspot(item, rect);
  return *this;
}

SceneLook &SceneLook::fallbackRect(uint8 item, Common::Rect rect) {
  _hotspots.addFallbackRectHotspot(item, rect);
  return *this;
}

SceneLook &SceneLook::defaultVerb(uint8 item, Verb verb) {
  _hotspots.setItemDefaultStrip(item, verb);
  return *this;
}

SceneLook &SceneLook::verb(uint8 item, Verb verb, uint16 handler, uint8 movement) {
  // The parameter hides the method of the same name, hence `this->`.
  return this->handler(item, verb, handler).movement(item, verb, movement);
}

SceneLook &SceneLook::handler(uint8 item, Verb verb, uint16 handler) {
  _hotspots.setVerbActionHandlerByGlobalRecordIndex(verbRecord(item, verb), handler);
  return *this;
}

SceneLook &SceneLook::movement(uint8 item, Verb verb, uint8 mode) {
  _hotspots.setVerbMovementModeByGlobalRecordIndex(verbRecord(item, verb), mode);
  return *this;
}

// The verb must be one that relationModeOf() can turn into a relation, use or give.
SceneLook &SceneLook::relationHandler(Verb useOrGive, uint8 inventoryItem, uint8 item, uint16 handler) {
  _hotspots.setRelationActionHandler(inventoryItem, item, relationModeOf(useOrGive), handler);
  return *this;
}

SceneLook &SceneLook::relationMovement(Verb useOrGive, uint8 inventoryItem, uint8 item, uint8 mode) {
  _hotspots.setRelationMovementMode(inventoryItem, item, relationModeOf(useOrGive), mode);
  return *this;
}

// Fills only the gaps: a gift that already has a handler keeps it, and a handler of 0 counts as
// none. Handlers for particular gifts that are set earlier in the chain therefore survive. Gifts
// count from 1.
SceneLook &SceneLook::otherGifts(uint8 item, uint16 handler) {
  for (uint8 gift = 1; gift <= kLastInventoryItem; ++gift)
    if (!_hotspots.relationActionRecord(gift, item, kGiveTo).handler) relationHandler(kGive, gift, item, handler);
  return *this;
}

SceneLook &SceneLook::colour(uint8 index, Rgb6 colour) {
  _surfaces.setColour(index, colour);
  return *this;
}

// Both ends are included, at three bytes a colour: 16 to 17 covers bytes 48 to 53. Each value is
// taken from the loaded palette, so repeated calls do not darken further, and it stops at 0: with
// `by` 10, 40 becomes 30 and 6 becomes 0.
SceneLook &SceneLook::darken(uint8 first, uint8 last, uint8 by) {
  for (size_t i = 3 * first; i < 3 * (last + 1u); ++i)
    _surfaces.palette()[i] = std::max(0, _surfaces.loadedPalette()[i] - by);
  return *this;
}

}  // namespace Kestravel
