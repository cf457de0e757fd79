/*
 * Checks the gameplay state on its own, with no engine or game data behind it. An inventory is
 * kept in two tables that must agree: the slots list the items in order from slot 1, and a second
 * table gives the slot of each item. Adding and removing have to update both, along with the count
 * and the first visible slot. The other tests cover the starting values, the pictures of the
 * items, the travel destinations and the visited mine rooms, each on a fresh state.
 */
#include "core/gameplay_state.h"

#include <gtest/gtest.h>

#include <map>

#include "core/items.h"

namespace Kestravel {
namespace {

using Items = Common::Array<uint8>;

Items held(const GameplayState &state, uint8 owner) {
  const Inventory &inventory = state.inventories[owner];
  // Slot 0 is not part of the list, so the range starts one further on.
  return {&inventory.slots[1], &inventory.slots[1] + inventory.count};
}

TEST(GameplayState, StartsWithTheNewGameValues) {
  const std::map<int, int> expected = {{19, 5},  {20, 255}, {21, 255},  {22, 255},  {23, 255},  {24, 255},  {25, 255},
                                       {39, 3},  {127, 1},  {137, 1},   {138, 1},   {143, 1},   {208, 42},  {214, 2},
                                       {246, 1}, {254, 1},  {255, 1},   {275, 1},   {292, 1},   {295, 1},   {353, 1},
                                       {385, 1}, {387, 1},  {389, 1},   {391, 4},   {396, 1},   {399, 1},   {401, 1},
                                       {403, 1}, {404, 1},  {406, 200}, {407, 200}, {408, 200}, {409, 200}, {410, 1}};
  const GameplayState state;
  std::map<int, int> set;
  // Every byte is looked at, so one that is set but not listed fails the test as well.
  for (unsigned n = 0; n < kStoryByteCount; ++n) {
    if (state.storyBytes[n]) set[n] = state.storyBytes[n];
  }
  EXPECT_EQ(set, expected);
}

TEST(GameplayState, InventoryKeepsItsOrderAndClosesGaps) {
  GameplayState state;
  // The second 7 is a duplicate, and 0 and 121 lie outside the valid 1 to 120, so four of the
  // seven are kept.
  for (uint8 item : {7, 3, 7, 0, 121, 120, 9}) state.addInventoryItem(kOwnerZuz, item);
  // The owners are 0 and 1; a call for owner 2 must leave both inventories as they are.
  state.addInventoryItem(2, 4);
  EXPECT_EQ(held(state, kOwnerZuz), (Items{7, 3, 120, 9}));
  EXPECT_EQ(held(state, kOwnerDuz), Items{});

  // Cleared first, so that only the removal can set it. Removing an item that is not held must not
  // report a change.
  state.flag(kInventoryChanged) = 0;
  state.removeInventoryItem(kOwnerZuz, 50);
  EXPECT_FALSE(state.flag(kInventoryChanged));

  // Item 3 stands in slot 2, so 200 is wrong and far off. The removal must still find the item,
  // close the gap, move item 9 from slot 4 to 3 and empty slot 4.
  state.inventories[kOwnerZuz].itemSlot[3] = 200;  // as a damaged saved game may have it
  state.removeInventoryItem(kOwnerZuz, 3);
  EXPECT_EQ(held(state, kOwnerZuz), (Items{7, 120, 9}));
  EXPECT_EQ(state.inventories[kOwnerZuz].itemSlot[3], 0);
  EXPECT_EQ(state.inventories[kOwnerZuz].itemSlot[9], 3);
  EXPECT_EQ(state.inventories[kOwnerZuz].slots[4], 0);
  EXPECT_TRUE(state.flag(kInventoryChanged));
}

TEST(GameplayState, InventoryScrollsToTheNewestItem) {
  // Sixteen slots are in view and the view moves by eight: the 17th item shifts it to slot 9, and
  // with 120 items slots 105 to 120 show.
  const std::map<int, int> firstVisible = {{1, 1}, {16, 1}, {17, 9}, {24, 9}, {25, 17}, {120, 105}};
  GameplayState state;
  for (const auto &[count, slot] : firstVisible) {
    // The counts ascend and items already held are not added twice, so one state simply grows from
    // row to row.
    for (int item = 1; item <= count; ++item) state.addInventoryItem(kOwnerDuz, item);
    EXPECT_EQ(state.inventories[kOwnerDuz].firstVisibleSlot, slot) << count;
  }
}

TEST(GameplayState, RefilledArtPagesFollowTheStory) {
  GameplayState state;
  // A reference, so the checks after the second refill see the new pages.
  const Inventory::Table &pages = state.inventories[kOwnerDuz].artPage;
  state.initializeDuzItemResourcePages();
  EXPECT_EQ((Items{pages[1], pages[45], pages[95], pages[108], pages[109]}), (Items{9, 104, 50, 70, kNoArtPage}));

  // The refill picks the multi-tool's page by its flag, 14 here instead of 104, but leaves the
  // altered page of the wire alone.
  state.flag(kMultiTool) = 7;
  state.inventories[kOwnerDuz].artPage[DuzItem::kWire] = kAlteredWireArtPage;
  state.initializeDuzItemResourcePages();
  EXPECT_EQ(pages[DuzItem::kMultiTool], 14);
  EXPECT_EQ(pages[DuzItem::kWire], kAlteredWireArtPage);
}

TEST(GameplayState, EachDestinationIsUnlockedOnce) {
  GameplayState state;
  Items unlocked;
  // The repeated 3 and the values 0 and 7 are refused.
  for (uint8 destination : {3, 3, 0, 7, 1, 6, 2, 4}) {
    if (state.unlockTravelScreenDestination(destination)) unlocked.push_back(destination);
  }
  EXPECT_EQ(unlocked, (Items{3, 1, 6, 2, 4}));
  // The 5 is there from the start, and the others follow it in the order of their unlocking, not
  // by number.
  EXPECT_TRUE(std::ranges::equal(state.bytes(kTravelSlots), Items{0, 5, 3, 1, 6, 2, 4, 255}));
}

TEST(GameplayState, OnlyMineRoomsCountAsVisited) {
  GameplayState state;
  for (uint16 scene : {5010, 5020, 5025, 5100, 5110}) state.visitMineDestination(scene);
  // Two bits are set, so two of the five scenes counted.
  EXPECT_EQ(state.word(kMineVisits), 0x101);
  EXPECT_TRUE(state.hasVisitedMineDestination(5100));
  EXPECT_FALSE(state.hasVisitedMineDestination(5025));
  EXPECT_FALSE(state.hasVisitedMineDestination(5030));
}

}  // namespace
}  // namespace Kestravel
