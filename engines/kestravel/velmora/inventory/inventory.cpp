#include "velmora/inventory/inventory.h"

#include <algorithm>
#include <utility>

#include "host/common/log.h"
#include "velmora/inventory/desert_items.h"
#include "velmora/inventory/finale_items.h"
#include "velmora/inventory/hopi_items.h"
#include "velmora/inventory/hospital_items.h"
#include "velmora/inventory/item_rules.h"
#include "velmora/media/strings.h"
#include "velmora/state/chapters.h"

namespace Kestravel::Velmora {
namespace {

constexpr uint8 kLastRandomLine = 2;

// Icons of changed items follow those of the chapter's items.
constexpr uint8 kBoneBundleIcon = 17, kTreatedFindIcon = 22, kEmptyHolderIcon = 23;
constexpr uint8 kExtraIcons[] = {0, 0, 0, 0, 0, 1, 2};  // by chapter

constexpr InventoryReply kRefusals[] = {
    {kShrugCue, 0}, {kShrugCue, 1}, {kShrugCue, 2}, {1}, {2}, {4}, {25}, {26}, {20, 0, 1}, {20, 0, 2}, {20, 0, 3},
};

}  // namespace

void VelmoraInventory::startChapter(uint8 chapter, const VelmoraSaveState &story) {
  restoreState(story);
  _chapter = chapter;
  _items = kChapterRules[chapter].startItems;
}

void VelmoraInventory::captureState(VelmoraSaveState &state) const {
  state.items = _items;
  state.hospitalItems = _hospital;
  state.museumItems = _museum;
  state.desertItems = _desert;
  state.townItems = _town;
  state.hopiItems = _hopi;
  state.finaleItems = _finale;
}

void VelmoraInventory::restoreState(const VelmoraSaveState &state) {
  _chapter = velmoraChapterOf(state.room);
  _items = state.items;
  _selected = _newItem = 0;
  _hospital = state.hospitalItems;
  _museum = state.museumItems;
  _desert = state.desertItems;
  _town = state.townItems;
  _hopi = state.hopiItems;
  _finale = state.finaleItems;
}

bool VelmoraInventory::add(uint8 item) {
  if (!item || item > kVelmoraChapters[_chapter].items || contains(item)) return false;
  debugC(2, kDebugScene, "Velmora: item %u '%s' taken", item, Common::toUtf8(name(item)).c_str());
  _items.push_back(item);
  _newItem = item;
  return true;
}

void VelmoraInventory::remove(uint8 item) {
  if (!std::erase(_items, item)) return;
  debugC(2, kDebugScene, "Velmora: item %u '%s' gone", item, Common::toUtf8(name(item)).c_str());
  if (_selected == item) _selected = 0;
  if (_newItem == item) _newItem = 0;
}

bool VelmoraInventory::contains(uint8 item) const { return std::count(_items.begin(), _items.end(), item); }

void VelmoraInventory::select(uint8 item) { _selected = contains(item) ? item : 0; }

uint8 VelmoraInventory::takeNewItem() { return std::exchange(_newItem, 0); }

VelmoraInventory::Change VelmoraInventory::changeOf(uint8 item) const {
  using namespace Chapter;
  const auto is = [&](uint8 chapter, uint8 number) { return _chapter == chapter && item == number; };
  if (is(kHospital, HospitalItem::kGlass) && _hospital.water == HospitalItem::kGlassFull) return {"fullGlass"};
  if (is(kHospital, HospitalItem::kBlankChart) && _hospital.chartWritten) return {"fakeChart"};
  if (is(kHospital, HospitalItem::kHead) && _hospital.headWig) return {"headWithWig"};
  if (is(kDesert, DesertItem::kCloth) && _desert.clothState == DesertItem::kClothWet) return {"wetCloth"};
  if (is(kDesert, DesertItem::kCloth) && _desert.clothState == DesertItem::kClothDirty) return {"dirtyCloth"};
  if (is(kHopi, HopiItem::kLongBone) && _hopi.boneBundleMade) return {"boneBundle", kBoneBundleIcon};
  if (is(kFinale, FinaleItem::kJailFind) && _finale.item19State) return {"treatedItem19", kTreatedFindIcon};
  if (is(kFinale, FinaleItem::kSeedHolder) && _finale.item20Done) return {"usedItem20", kEmptyHolderIcon};
  return {};
}

Common::U32String VelmoraInventory::name(uint8 item) const {
  if (!item) return {};
  const Change change = changeOf(item);
  return change.name.empty() ? _strings.itemName(_chapter, item) : _strings.text(change.name);
}

uint8 VelmoraInventory::icon(uint8 item) const {
  const Change change = changeOf(item);
  return change.icon ? change.icon : item;
}

uint8 VelmoraInventory::iconCount() const { return 1 + kVelmoraChapters[_chapter].items + kExtraIcons[_chapter]; }

InventoryReply VelmoraInventory::examine(uint8 item, VelmoraSaveState &records) {
  if (const ItemRule *rule = findItemRule(item, ItemRule::kExamine, *this, records)) return apply(*rule, records);
  if (const uint16 cue = kChapterRules[_chapter].examineCue) return {uint16(cue + item)};
  return {kShrugCue, uint8(_random.getRandomNumber(kLastRandomLine))};
}

InventoryReply VelmoraInventory::combine(uint8 first, uint8 second, VelmoraSaveState &records) {
  if (const ItemRule *rule = findItemRule(first, second, *this, records)) {
    _selected = 0;
    return apply(*rule, records);
  }
  if (_type != VelmoraGameType::kFull) return {kRefusalCue};
  return {.action = InventoryReply::kRefusalAction};
}

InventoryReply VelmoraInventory::randomReply(Common::RandomSource &random) const {
  return kRefusals[random.getRandomNumber(std::size(kRefusals) - 1)];
}

InventoryReply VelmoraInventory::apply(const ItemRule &rule, VelmoraSaveState &records) {
  if (rule.effect) rule.effect(*this, records);
  return {rule.cue, rule.line == ItemRule::kAnyLine ? uint8(_random.getRandomNumber(kLastRandomLine)) : rule.line};
}

}  // namespace Kestravel::Velmora
