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

void VelmoraInventory::startChapter(uint8 chapter) {
  _chapter = chapter;
  _state.items = kChapterRules[chapter].startItems;
  _selected = _newItem = 0;
}

void VelmoraInventory::restoreState() {
  _chapter = velmoraChapterOf(_state.room);
  _selected = _newItem = 0;
}

bool VelmoraInventory::add(uint8 item) {
  if (!item || item > kVelmoraChapters[_chapter].items || contains(item)) return false;
  debugC(2, kDebugScene, "Velmora: item %u '%s' taken", item, Common::toUtf8(name(item)).c_str());
  _state.items.push_back(item);
  _newItem = item;
  return true;
}

void VelmoraInventory::remove(uint8 item) {
  if (!std::erase(_state.items, item)) return;
  debugC(2, kDebugScene, "Velmora: item %u '%s' gone", item, Common::toUtf8(name(item)).c_str());
  if (_selected == item) _selected = 0;
  if (_newItem == item) _newItem = 0;
}

bool VelmoraInventory::contains(uint8 item) const { return std::ranges::count(_state.items, item); }

void VelmoraInventory::select(uint8 item) { _selected = contains(item) ? item : 0; }

uint8 VelmoraInventory::takeNewItem() { return std::exchange(_newItem, 0); }

VelmoraInventory::Change VelmoraInventory::changeOf(uint8 item) const {
  using namespace Chapter;
  const auto is = [&](uint8 chapter, uint8 number) { return _chapter == chapter && item == number; };
  if (is(kHospital, HospitalItem::kGlass) && _state.hospitalItems.water == HospitalItem::kGlassFull)
    return {"fullGlass"};
  if (is(kHospital, HospitalItem::kBlankChart) && _state.hospitalItems.chartWritten) return {"fakeChart"};
  if (is(kHospital, HospitalItem::kHead) && _state.hospitalItems.headWig) return {"headWithWig"};
  if (is(kDesert, DesertItem::kCloth) && _state.desertItems.clothState == DesertItem::kClothWet) return {"wetCloth"};
  if (is(kDesert, DesertItem::kCloth) && _state.desertItems.clothState == DesertItem::kClothDirty)
    return {"dirtyCloth"};
  if (is(kHopi, HopiItem::kLongBone) && _state.hopiItems.boneBundleMade) return {"boneBundle", kBoneBundleIcon};
  if (is(kFinale, FinaleItem::kJailFind) && _state.finaleItems.item19State) return {"treatedItem19", kTreatedFindIcon};
  if (is(kFinale, FinaleItem::kSeedHolder) && _state.finaleItems.item20Done) return {"usedItem20", kEmptyHolderIcon};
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

InventoryReply VelmoraInventory::examine(uint8 item) {
  if (const ItemRule *rule = findItemRule(item, ItemRule::kExamine, *this, _state)) return apply(*rule);
  if (const uint16 cue = kChapterRules[_chapter].examineCue) return {uint16(cue + item)};
  return {kShrugCue, uint8(_random.getRandomNumber(kLastRandomLine))};
}

InventoryReply VelmoraInventory::combine(uint8 first, uint8 second) {
  if (const ItemRule *rule = findItemRule(first, second, *this, _state)) {
    _selected = 0;
    return apply(*rule);
  }
  if (_state.gameType != VelmoraGameType::kFull) return {kRefusalCue};
  return {.action = InventoryReply::kRefusalAction};
}

InventoryReply VelmoraInventory::randomReply(Common::RandomSource &random) const {
  return kRefusals[random.getRandomNumber(std::size(kRefusals) - 1)];
}

InventoryReply VelmoraInventory::apply(const ItemRule &rule) {
  if (rule.effect) rule.effect(*this, _state);
  return {rule.cue, rule.line == ItemRule::kAnyLine ? uint8(_random.getRandomNumber(kLastRandomLine)) : rule.line};
}

}  // namespace Kestravel::Velmora
