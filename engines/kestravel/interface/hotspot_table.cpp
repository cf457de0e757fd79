#include "interface/hotspot_table.h"

#include <algorithm>

#include "graphics/indexed_surface.h"
#include "host/common/log.h"
#include "host/common/stream.h"
#include "resources/game_text.h"

namespace Kestravel {
namespace {

constexpr size_t kMaskValues = 256;

// In the scene's metadata: default verbs, walk points, look points, facings, verb records, use table, give table.
constexpr size_t kTablesStart = 13796;
constexpr size_t kRelationsStart = 14678;
constexpr size_t kRecordSize = 4;
constexpr size_t kVerbRecords = SceneHotspotTable::kItemCount * kVerbCount;
constexpr size_t kRelationRecords = SceneHotspotTable::kInventoryItemCount * SceneHotspotTable::kItemCount;

Common::Point readPoint(Common::ByteReader &reader) { return {reader.s16(), reader.s16()}; }

// A table that is not there whole stays empty.
void readRecords(Common::ByteReader &reader, std::span<SceneVerbActionRecord> records) {
  if (reader.left() < records.size() * kRecordSize) return;
  for (SceneVerbActionRecord &record : records) record = {reader.u16(), reader.u16()};
}

template <typename Entry>
Entry *entryAt(Common::Array<Entry> &table, size_t index) {
  return index < table.size() ? &table[index] : nullptr;
}

}  // namespace

bool SceneHotspotTable::load(const Common::Array<byte> &paletteMask, const Common::Array<byte> &metadata,
                             const Common::Array<byte> &nameRows) {
  *this = {};
  if (paletteMask.size() < 2 * kMaskValues) {
    warning("Scene palette map block is too short for hotspot color map");
    return false;
  }
  if (metadata.size() < kRelationsStart) {
    warning("Scene metadata is too short for hotspot action tables");
    return false;
  }

  _itemOfMaskValue.assign(paletteMask.begin() + kMaskValues, paletteMask.begin() + 2 * kMaskValues);
  _items.resize(kItemCount);
  _verbs.resize(1 + kVerbRecords);
  _relations.resize(2 * kRelationRecords);

  Common::ByteReader reader(metadata, kTablesStart);
  for (uint8 item = 0; item < kItemCount; ++item) setItemDefaultStrip(item, reader.u8());
  for (Item &item : _items) item.target.walk = readPoint(reader);
  for (Item &item : _items) item.target.look = readPoint(reader);
  for (Item &item : _items) item.target.facing = reader.u8();
  readRecords(reader, std::span(_verbs).subspan(1));
  readRecords(reader, std::span(_relations).first(kRelationRecords));
  readRecords(reader, std::span(_relations).last(kRelationRecords));
  setItemNames(nameRows);
  return true;
}

void SceneHotspotTable::setItemNames(const Common::Array<byte> &nameRows) {
  for (size_t item = 0; item < _items.size(); ++item) _items[item].name = rowText(nameRows, kSmallRowSize, item);
}

uint8 SceneHotspotTable::itemInRects(const Common::Array<RectHotspot> &rects, Common::Point point) {
  for (auto rect = rects.rbegin(); rect != rects.rend(); ++rect)
    if (rect->box.contains(point)) return rect->item;
  return 0;
}

uint8 SceneHotspotTable::resolveItemAt(const Graphics::Surface &mask, uint16 x, uint16 y, uint16 viewX,
                                       uint16 viewY) const {
  if (_itemOfMaskValue.empty() || mask.format.bytesPerPixel != 1) return 0;
  const int sceneX = x + viewX, sceneY = y + viewY;
  if (sceneX >= std::min(mask.w, kSceneWidth) || sceneY >= std::min(mask.h, kSceneHeight)) return 0;

  const Common::Point point = {sceneX, sceneY};
  if (const uint8 item = itemInRects(_overrideRects, point)) return item;
  if (const uint8 item = _itemOfMaskValue[*mask.getBasePtr(sceneX, sceneY)]) return item;
  return itemInRects(_fallbackRects, point);
}

void SceneHotspotTable::getHotspotPositions(Common::Array<Graphics::HotspotInfo> &out, const Graphics::Surface &mask,
                                            uint16 viewX, uint16 viewY) const {
  const int width = std::min(kScreenWidth, mask.w - viewX);
  const int height = std::min(kScreenHeight, mask.h - viewY);
  if (width < 1 || height < 1) return;
  SceneHotspotSource(*this, mask, viewX, viewY).getHotspotPositions(out, {0, 0, width, height});
}

const Common::String &SceneHotspotTable::itemName(uint8 item) const {
  static const Common::String kNoName;
  if (item >= _items.size()) return kNoName;
  return _items[item].overrideName.empty() ? _items[item].name : _items[item].overrideName;
}

uint8 SceneHotspotTable::itemDefaultStrip(uint8 item) const {
  return item < _items.size() ? _items[item].defaultStrip : uint8(kWalk);
}

SceneActionTarget SceneHotspotTable::actionTarget(uint8 item) const {
  return item < _items.size() ? _items[item].target : SceneActionTarget{};
}

SceneVerbActionRecord SceneHotspotTable::verbActionRecord(uint8 item, uint8 verb) const {
  if (item >= _items.size() || !isVerb(verb)) return {};
  return _verbs[item * kVerbCount + verb];
}

size_t SceneHotspotTable::relationIndex(uint8 inventoryItem, uint8 item, uint8 mode) {
  if (inventoryItem >= kInventoryItemCount || item >= kItemCount || (mode != kUseWith && mode != kGiveTo))
    return SIZE_MAX;
  return (mode == kGiveTo ? kRelationRecords : 0) + inventoryItem * kItemCount + item;
}

SceneVerbActionRecord SceneHotspotTable::relationActionRecord(uint8 inventoryItem, uint8 item, uint8 mode) const {
  const size_t index = relationIndex(inventoryItem, item, mode);
  return index < _relations.size() ? _relations[index] : SceneVerbActionRecord{};
}

void SceneHotspotTable::setItemOfMaskValue(uint8 maskValue, uint8 item) {
  if (byte *entry = entryAt(_itemOfMaskValue, maskValue)) *entry = item;
}

void SceneHotspotTable::setItemName(uint8 item, const Common::String &name) {
  if (Item *entry = entryAt(_items, item)) entry->overrideName = name;
}

void SceneHotspotTable::setItemDefaultStrip(uint8 item, uint8 strip) {
  if (Item *entry = entryAt(_items, item)) entry->defaultStrip = isVerb(strip) ? strip : uint8(kWalk);
}

void SceneHotspotTable::setActionTarget(uint8 item, Common::Point walk, Common::Point look) {
  if (Item *entry = entryAt(_items, item)) entry->target = {walk, look, entry->target.facing};
}

void SceneHotspotTable::setActionInteraction(uint8 item, Common::Point walk, uint8 facing) {
  if (Item *entry = entryAt(_items, item)) entry->target = {walk, entry->target.look, facing};
}

void SceneHotspotTable::setVerbActionHandlerByGlobalRecordIndex(unsigned index, uint16 handler) {
  if (auto *record = entryAt(_verbs, index)) record->handler = handler;
}

void SceneHotspotTable::setVerbMovementModeByGlobalRecordIndex(unsigned index, uint16 mode) {
  if (auto *record = entryAt(_verbs, index)) record->mode = mode;
}

void SceneHotspotTable::setRelationActionHandler(uint8 inventoryItem, uint8 item, uint8 mode, uint16 handler) {
  if (auto *record = entryAt(_relations, relationIndex(inventoryItem, item, mode))) record->handler = handler;
}

void SceneHotspotTable::setRelationMovementMode(uint8 inventoryItem, uint8 item, uint8 mode, uint16 movement) {
  if (auto *record = entryAt(_relations, relationIndex(inventoryItem, item, mode))) record->mode = movement;
}

void SceneHotspotTable::addOverrideRectHotspot(uint8 item, const Common::Rect &box) {
  if (item != 0 && !box.isEmpty()) _overrideRects.push_back({item, box});
}

void SceneHotspotTable::setOverrideRectHotspot(uint8 item, const Common::Rect &box) {
  std::erase_if(_overrideRects, [item](const RectHotspot &rect) { return rect.item == item; });
  addOverrideRectHotspot(item, box);
}

void SceneHotspotTable::addFallbackRectHotspot(uint8 item, const Common::Rect &box) {
  if (item != 0 && !box.isEmpty()) _fallbackRects.push_back({item, box});
}

uint8 SceneHotspotSource::hotspotAt(Common::Point point) const {
  const uint8 item = _table.resolveItemAt(_mask, point.x, point.y, _viewX, _viewY);
  return item < SceneHotspotTable::kItemCount ? item : 0;
}

Common::U32String SceneHotspotSource::hotspotName(uint8 id) const { return gameTextToUnicode(_table.itemName(id)); }

}  // namespace Kestravel
