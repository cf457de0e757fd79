// What a loaded game goes through before a scene sees it: the clamps of the flag table, then the rules that say more.
#include <algorithm>

#include "core/items.h"
#include "core/saved_game.h"
#include "core/scene_registry.h"
#include "graphics/indexed_surface.h"

namespace Kestravel {
namespace {

// A value above the largest is not cut down to it but replaced by the flag's own fallback.
void clampFlags(GameplayState &state) {
  for (const StoryFlagSpec &spec : kStoryFlags) {
    if (state.flag(spec.flag) > spec.largest) state.flag(spec.flag) = spec.otherwise;
  }
}

// A pose counts only in the state the game resumes in and inside the scene; otherwise it is
// dropped whole. A bad facing or scroll position is merely reset, since the place itself is still
// usable.
void repairPose(GameplayState &state) {
  if (!state.hasSavedActorPose) return;
  if (state.savedActorPoseState != state.mainFlowState || state.savedActorX >= kSceneWidth ||
      state.savedActorY >= kSceneHeight) {
    state.hasSavedActorPose = false;
    return;
  }
  if (state.savedActorFacing > 5) state.savedActorFacing = 1;
  if (state.savedViewportX > kSceneWidth - kScreenWidth) state.savedViewportX = 0;
}

void repairInventory(Inventory &inventory) {
  // Comes first because the scroll checks below measure against count.
  inventory.count = std::min(inventory.count, kLastInventoryItem);
  if (inventory.count != 0 && inventory.firstVisibleSlot == 0) inventory.firstVisibleSlot = 1;
  // The lower bound of 1 lets an empty inventory keep a first slot of 1.
  if (inventory.firstVisibleSlot > std::max<uint8>(inventory.count, 1)) inventory.firstVisibleSlot = 1;
  // An item above 120 would index past the end of the item tables, so its slot is emptied. This
  // covers the slots beyond count too.
  std::ranges::replace_if(
      inventory.slots, [](uint8 item) { return item > kLastInventoryItem; }, 0);
}

// Whoever has been past the entrance hall has been greeted there.
void repairJosephGreeting(GameplayState &state) {
  constexpr StoryFlag kLaterFlags[] = {kDogInGarden,     kHallDoorTries, kHallFindStage,       kCloakroomPassageUsed,
                                       kZuzMetAttendant, kBrunoMet,      kCorridorPassageUsed, kExitCorridorSeen,
                                       kSideRoomSeen,    kGatedRoomSeen};
  // Gives -1 for a state without a scene, such as the travel screen; then the flags alone decide.
  const int scene = gameplaySceneNumberForState(state.mainFlowState);
  const bool indoors = scene >= 7040 && scene <= 7100;
  if (indoors || std::ranges::any_of(kLaterFlags, [&](StoryFlag flag) { return state.flag(flag) != 0; })) {
    state.flag(kJosephGreetingDone) = 1;
  }
}

// The first two slots always end up with a destination; later ones may be empty. A later slot that
// repeats an earlier one is emptied: 0, 5, 5, 3 becomes 0, 5, 255, 3.
void repairTravelSlots(std::span<uint8> slots) {
  if (slots[0] > kTravelToPier) slots[0] = kTravelToMansion;
  if (slots[1] > kTravelToPier) slots[1] = kTravelToStudio;
  for (size_t i = 2; i < slots.size(); ++i) {
    if (slots[i] > kTravelToPier || std::ranges::count(slots.first(i), slots[i])) slots[i] = kNoTravelDestination;
  }
}

// Entry 0 is not a tile. If each number from 1 to size - 1 occurs once in the remaining size - 1
// places, there is no room for a wrong value.
bool holdsEveryTileOnce(std::span<const uint8> tiles) {
  for (uint8 tile = 1; tile < tiles.size(); ++tile) {
    if (std::ranges::count(tiles.subspan(1), tile) != 1) return false;
  }
  return true;
}

void repairMural(GameplayState &state) {
  if (holdsEveryTileOnce(state.bytes(kMuralTiles))) return;
  // A damaged mural is laid out solved if these flags show the story is past it; otherwise it is
  // cleared.
  if (state.flag(kMuralState) > 1 || state.flag(kSealState) != 0) return state.arrangeSolvedMural();
  std::ranges::fill(state.bytes(kMuralTiles), 0);  // the scene shuffles a new one
}

// Cells 0 to 71 and the outside value 255 pass; 72 to 254 become the entrance.
void repairLabyrinthCell(uint8 &cell) {
  constexpr uint8 kLastCell = 71, kOutside = 255, kEntrance = 42;
  if (cell > kLastCell && cell != kOutside) cell = kEntrance;
}

void repairPartReward(GameplayState &state) {
  uint8 &givenInTrophyRoom = state.flag(kTrophyRoomPartGiven);  // older saved games count the parts here
  // The larger of the two counts wins: an index of 0 with 2 in the trophy room flag gives 2. It
  // has to be read before the flag is reduced to 0 or 1 below.
  const uint8 given = std::max(state.frankensteinPartRewardIndex(), givenInTrophyRoom);
  state.setFrankensteinPartRewardIndex(std::min<uint8>(given, std::size(kFrankensteinPartItems)));
  givenInTrophyRoom = givenInTrophyRoom != 0;
}

void repairMine(GameplayState &state) {
  // Keeps one bit for each destination and drops those above; with three destinations the mask
  // would be 7.
  state.setWord(kMineVisits, state.word(kMineVisits) & ((1 << kMineDestinations.count) - 1));
  for (unsigned i = 0; i < kMineDestinations.count; ++i) {
    const uint16 scene = state.word(kMineDestinations, i);
    // An entry of 0 is an empty place and no damage. One bad scene is enough to mark the
    // destinations as not dealt.
    if (scene == 0 || GameplayState::isMineDestination(scene)) continue;
    state.setWord(kMineDestinations, i, 0);
    state.flag(kDestinationsDealt) = 0;
  }
}

}  // namespace

void normalizeLoadedGameState(GameplayState &state) {
  // Runs first, because the rules below read flags and count on values within range.
  clampFlags(state);
  // These two are set whatever the file held: the tables count as not loaded and the inventory as
  // changed.
  state.flag(kInventoryTablesLoaded) = 0;
  state.flag(kInventoryChanged) = 1;
  // Values above 1 become Zuz, although inventoryOwner would have taken them for Duz.
  state.activeCharacter = std::min<uint8>(state.activeCharacter, kOwnerZuz);
  repairPose(state);
  for (Inventory &inventory : state.inventories) repairInventory(inventory);

  repairJosephGreeting(state);
  if (state.flag(kBowlHallFloor) == 0) state.flag(kBowlHallFloor) = 1;
  // Holding the wire contradicts an electric box still at 0, so the box moves on to 2. This relies
  // on the inventories having been repaired above.
  if (state.flag(kElectricBox) == 0 && state.hasInventoryItem(kOwnerDuz, DuzItem::kWire)) state.flag(kElectricBox) = 2;
  if (!state.flag(kPantrySeen) && state.flag(kBrainStage) == 0) state.flag(kPantryDark) = 1;
  repairTravelSlots(state.bytes(kTravelSlots));
  repairMural(state);
  repairLabyrinthCell(state.flag(kLabyrinthCell));
  repairPartReward(state);
  repairMine(state);
}

}  // namespace Kestravel
