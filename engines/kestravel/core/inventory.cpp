// GameplayState: the two inventories, their art pages and their action tables.
#include <algorithm>

#include "core/gameplay_state.h"
#include "core/items.h"

namespace Kestravel {
namespace {

// Stands for an item without a picture, which giveInventoryItemsWithResourcePages therefore never
// hands out.
constexpr uint8 kNo = kNoArtPage;

// From item 1 on, ten to a line. The page of Duz's multi-tool follows the tool that is out.
// clang-format off
constexpr uint8 kDuzArtPages[] = {
      9,  92,   3,   4,  10,  13,  71,  72,   6,   7,
     79,  80,  79,  81,  80,  97,  23, 106,   1,  89,
    105,  22,  94, 103,   2,  83,  93,  95,   5,  11,
     51,  46,   4,   0,  76,  96,  21,  26,  28,  38,
     35,  40,  44,  12, kNo,  39,  15,  90,  34,  49,
     25,  86,  84,  43,  47,  88,  33,  57,  80,  58,
     91,  68,  18,  98,  63,  55,  48,  66,  16,  36,
     27,  20,  56,  59,  31, 102,  65,  87,  67,  37,
     29,  77,  17,  32,  61,  41,  73,  62,  99,  74,
     78, 100,  69,  53,  50,  82, 101,  52, 107,  85,
     75, 110, 109, 108,  60,   8,  54,  70,
};
// Ends at item 34; fillArtPages leaves the items above it without a page.
constexpr uint8 kZuzArtPages[] = {
    111, 124, kNo, kNo, 122, 120,   6, 118, 119, kNo,
    116, 113, 114, kNo, 112, 117, 115, kNo, 121, 101,
    107,  85,   3,  97,  38, 104,  47,  63,  20,  41,
     74,  82,  75, 123,
};
// clang-format on

constexpr uint8 kDuzStartingItems[] = {DuzItem::kTravelMap, DuzItem::kRecorder, DuzItem::kWallet};
// The order matters: replaceInventory adds from the front, so the first entry lands in slot 1.
constexpr uint8 kZuzStartingItems[] = {ZuzItem::kPocketItem1, ZuzItem::kRecorder, ZuzItem::kPocketItem2,
                                       ZuzItem::kPocketItem5};

bool isOwner(uint8 owner) { return owner <= kOwnerZuz; }
// Item 0 is refused because 0 marks an empty slot.
bool isItem(uint8 item) { return item >= 1 && item <= kLastInventoryItem; }

// A view of slots 1 to count, not a copy, so it changes when the inventory does. The cap keeps it
// inside the table even when count is above 120.
std::span<const uint8> heldItems(const Inventory &inventory) {
  return std::span(inventory.slots).subspan(1, std::min(inventory.count, kLastInventoryItem));
}

// The fill comes first so that items past the end of a shorter list get kNoArtPage instead of an
// old page. Entry 0 of the list belongs to item 1.
void fillArtPages(Inventory &inventory, std::span<const uint8> pages) {
  inventory.artPage.fill(kNoArtPage);
  std::ranges::copy(pages, &inventory.artPage[1]);
}

}  // namespace

// Searches the slots themselves and does not rely on itemSlot. A find at offset 0 is slot 1, which
// leaves 0 free to mean "not held"; of duplicates, the lowest slot is answered.
uint8 GameplayState::inventorySlotForItem(uint8 owner, uint8 item) const {
  if (!isOwner(owner) || !isItem(item)) return 0;
  const std::span<const uint8> held = heldItems(inventories[owner]);
  const auto place = std::ranges::find(held, item);
  return place == held.end() ? 0 : place - held.begin() + 1;
}

void GameplayState::addInventoryItem(uint8 owner, uint8 item) {
  if (!isOwner(owner) || !isItem(item)) return;
  Inventory &inventory = inventories[owner];
  // An item is held once at most: adding it again only brings itemSlot into line and leaves count,
  // scrolling and kInventoryChanged alone.
  if (const uint8 slot = inventorySlotForItem(owner, item)) {
    inventory.itemSlot[item] = slot;
    return;
  }
  if (inventory.count >= kLastInventoryItem) return;

  // The count is raised before it is used because slots start at 1: with three items held, the new
  // one goes into slot 4.
  inventory.slots[++inventory.count] = item;
  inventory.itemSlot[item] = inventory.count;
  inventory.firstVisibleSlot = firstVisibleInventorySlotForCount(inventory.count);
  flag(kInventoryChanged) = 1;
}

// Rebuilds the whole inventory without the item, so no gap stays behind and itemSlot is right for
// everything that moved up. Removing the second of three items puts the third into slot 2.
void GameplayState::removeInventoryItem(uint8 owner, uint8 item) {
  if (!hasInventoryItem(owner, item)) return;
  // A copy is needed, since replaceInventory empties the slots that heldItems looks at.
  Common::Array<uint8> kept;
  for (uint8 held : heldItems(inventories[owner])) {
    if (held != item) kept.push_back(held);
  }
  replaceInventory(owner, kept);
}

// The art pages decide what is given, so they must have been filled before; in a table of zeros
// every item would count as having a picture.
unsigned GameplayState::giveInventoryItemsWithResourcePages(uint8 owner) {
  if (!isOwner(owner)) return 0;
  Common::Array<uint8> items;
  for (uint8 item = 1; item <= kLastInventoryItem; ++item) {
    if (inventories[owner].artPage[item] != kNoArtPage) items.push_back(item);
  }
  replaceInventory(owner, items);
  // Adding the items has scrolled the panel to the last one; this takes it back to the top.
  inventories[owner].firstVisibleSlot = 1;
  return items.size();
}

void GameplayState::replaceInventory(uint8 owner, std::span<const uint8> items) {
  // Empties count, slots and itemSlot but carries the art pages over, as they belong to the items
  // and not to what is held.
  inventories[owner] = {.firstVisibleSlot = 1, .artPage = inventories[owner].artPage};
  for (uint8 item : items) addInventoryItem(owner, item);
  // Needed for an empty list, where addInventoryItem never gets to raise the flag.
  flag(kInventoryChanged) = 1;
}

// The panel shows two rows of eight; the last item stands in the second.
uint8 GameplayState::firstVisibleInventorySlotForCount(unsigned count) {
  // For 17 items, (17 - 9) / 8 * 8 + 1 is 9, so slots 9 to 24 show and item 17 opens the second
  // row. It stays 9 up to 24 items and becomes 17 at 25.
  return count <= 16 ? 1 : (count - 9) / 8 * 8 + 1;
}

void GameplayState::initializeDuzItemResourcePages() {
  Inventory &inventory = inventories[kOwnerDuz];
  const bool wireAltered = inventory.artPage[DuzItem::kWire] == kAlteredWireArtPage;  // nothing else remembers it
  fillArtPages(inventory, kDuzArtPages);
  // Must follow the fill, which leaves the multi-tool without a page.
  inventory.artPage[DuzItem::kMultiTool] = multiToolKnifeResourcePage();
  if (wireAltered) inventory.artPage[DuzItem::kWire] = kAlteredWireArtPage;
}

void GameplayState::initializeZuzItemResourcePages() { fillArtPages(inventories[kOwnerZuz], kZuzArtPages); }

void GameplayState::initializeItemResourcePages(uint8 owner) {
  if (owner == kOwnerDuz) initializeDuzItemResourcePages();
  if (owner == kOwnerZuz) initializeZuzItemResourcePages();
}

// Even values and 0 share page 104. The art table keeps a copy of the answer, so it has to be
// refreshed after kMultiTool changes.
uint8 GameplayState::multiToolKnifeResourcePage() const {
  switch (flag(kMultiTool)) {
  case 1: return 30;
  case 3: return 45;
  case 5: return 125;
  case 7: return 14;
  case 9: return 24;
  default: return 104;
  }
}

// Throws away whatever Duz held; the suitcase, if wanted, takes slot 4.
void GameplayState::initializeDuzInventoryItems(bool withSuitcase) {
  replaceInventory(kOwnerDuz, kDuzStartingItems);
  if (withSuitcase) addInventoryItem(kOwnerDuz, DuzItem::kSuitcase);
  flag(kDuzItemsGiven) = 1;
}

void GameplayState::initializeZuzInventoryItems() {
  replaceInventory(kOwnerZuz, kZuzStartingItems);
  flag(kZuzItemsGiven) = 1;
}

// Strips count from 1 to 8, so item 0 uses entries 1 to 8 and item 120 with strip 8 uses 968, the
// last one. The owner is only checked for existence and does not choose a table.
uint16 GameplayState::fixedInventoryVerbHandler(uint8 owner, uint8 item, uint8 strip) const {
  if (!isOwner(owner) || item > kLastInventoryItem || strip < 1 || strip > kStrips) return 0;
  return fixedVerbHandlers[item * kStrips + strip];
}

void GameplayState::setFixedInventoryVerbHandler(uint8 item, uint8 strip, uint16 handler) {
  if (item > kLastInventoryItem || strip < 1 || strip > kStrips) return;
  fixedVerbHandlers[item * kStrips + strip] = handler;
}

// The order of the pair counts: 2 with 5 reads entry 247, 5 with 2 reads entry 607. Modes other
// than 1 and 2 answer 0.
uint16 GameplayState::dialogueInventoryRelationHandler(uint8 primary, uint8 secondary, uint8 mode) const {
  if (primary > kLastInventoryItem || secondary > kLastInventoryItem) return 0;
  if (mode == 1) return useRelationHandlers[primary * kItemIds + secondary];
  if (mode == 2) return giveRelationHandlers[primary * kItemIds + secondary];
  return 0;
}

}  // namespace Kestravel
