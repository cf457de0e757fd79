/*
 * Sets up the story's starting values and gives access to the arrays kept inside storyBytes.
 * bytes() cuts out the range of one array, and the functions for words, travel slots, mural tiles
 * and mine visits work on that view, so what they write goes straight into the state.
 */
#include "core/gameplay_state.h"

#include <algorithm>
#include <cassert>
#include <numeric>

namespace Kestravel {
namespace {

constexpr uint16 kFirstMineScene = 5020, kLastMineScene = 5100;

// One bit for each mine scene, in steps of ten: 5020 gives bit 0, 5050 bit 3, 5100 bit 8. Any
// other scene gives 0, so visiting it records nothing and asking about it yields false.
uint16 mineVisitBit(uint16 scene) {
  return GameplayState::isMineDestination(scene) ? 1 << (scene - kFirstMineScene) / 10 : 0;
}

size_t byteCount(StoryArray array) { return array.kind == kWord ? 2 * array.count : array.count; }

}  // namespace

GameplayState::GameplayState() {
  for (Inventory &inventory : inventories) inventory.artPage.fill(kNoArtPage);
  for (const StoryFlagSpec &spec : kStoryFlags) flag(spec.flag) = spec.reset;

  const std::span<uint8> slots = bytes(kTravelSlots);
  std::ranges::fill(slots, kNoTravelDestination);
  slots[0] = kTravelToMansion;
  slots[1] = kTravelToStudio;
}

void GameplayState::reset() { *this = GameplayState(); }

std::span<uint8> GameplayState::bytes(StoryArray array) {
  return std::span(storyBytes).subspan(array.first, byteCount(array));
}

std::span<const uint8> GameplayState::bytes(StoryArray array) const {
  return std::span(storyBytes).subspan(array.first, byteCount(array));
}

uint16 GameplayState::word(StoryArray array, unsigned index) const {
  assert(array.kind == kWord && index < array.count);
  // The low byte comes first on every platform: 0x1234 is kept as 0x34, 0x12.
  return bytes(array)[2 * index] | bytes(array)[2 * index + 1] << 8;
}

void GameplayState::setWord(StoryArray array, unsigned index, uint16 value) {
  assert(array.kind == kWord && index < array.count);
  bytes(array)[2 * index] = value & 0xFF;
  bytes(array)[2 * index + 1] = value >> 8;
}

bool GameplayState::hasTravelScreenDestination(uint8 destination) const {
  return std::ranges::count(bytes(kTravelSlots), destination) != 0;
}

bool GameplayState::unlockTravelScreenDestination(uint8 destination) {
  if (destination > kTravelToPier || hasTravelScreenDestination(destination)) return false;
  // Slots 0 and 1 belong to the mansion and the studio from the start. New destinations take the
  // first free one of slots 2 to 6, and when these are full the call returns false.
  const std::span<uint8> unlockable = bytes(kTravelSlots).subspan(2, 5);
  const auto slot = std::ranges::find(unlockable, kNoTravelDestination);
  if (slot == unlockable.end()) return false;
  *slot = destination;
  return true;
}

void GameplayState::requestTravelScreenSelection(uint8 originChapter) {
  flag(kTravelOrigin) = originChapter;
  mainFlowState = kTravelScreenState;
  hasSavedActorPose = false;
}

// The setter writes both flags; should they differ, the larger one counts.
uint8 GameplayState::frankensteinPartRewardIndex() const { return std::max(flag(kPartReward), flag(kPartRewardCopy)); }

void GameplayState::setFrankensteinPartRewardIndex(uint8 index) { flag(kPartReward) = flag(kPartRewardCopy) = index; }

void GameplayState::arrangeSolvedMural() {
  const std::span<uint8> tiles = bytes(kMuralTiles);
  // In the solved mural each tile holds its own index.
  std::iota(tiles.begin(), tiles.end(), 0);
}

bool GameplayState::isMineDestination(uint16 scene) {
  return scene >= kFirstMineScene && scene <= kLastMineScene && scene % 10 == 0;
}

void GameplayState::visitMineDestination(uint16 scene) {
  setWord(kMineVisits, word(kMineVisits) | mineVisitBit(scene));
}

bool GameplayState::hasVisitedMineDestination(uint16 scene) const { return word(kMineVisits) & mineVisitBit(scene); }

}  // namespace Kestravel
