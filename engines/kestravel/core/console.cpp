/*
 * Hands out items and solves puzzles by changing the upcoming state, which is the pending copy
 * when a load or restart is waiting and the running state otherwise. cmdGet settles the owner
 * first and stores it in activeCharacter, from which the item functions take it. The sets of items
 * depend on story flags, so that what the story has already used up is left out. Solving either
 * changes the state at once or leaves a request with the engine.
 */
#include "core/console.h"

#include <algorithm>
#include <cstdlib>
#include <optional>

#include "core/engine.h"
#include "core/items.h"
#include "core/scene_registry.h"

namespace Kestravel {
namespace {

constexpr char kGetUsage[] = "Usage: %s <item id|all|frankie|karnak>\n";

// Base 0 lets the prefix choose the notation: "16" and "0x10" both give 16, while "010" gives 8.
// Text left over after the number, as in "12a", makes it invalid. Zero and numbers that are too
// large pass here and are turned down in getItem.
std::optional<unsigned long> parseItemId(const char *text) {
  char *end = nullptr;
  const long id = std::strtol(text, &end, 0);
  if (end == text || *end != '\0' || id < 0) return std::nullopt;
  return id;
}

void giveDuz(GameplayState &state, std::initializer_list<uint8> items) {
  for (uint8 item : items) state.addInventoryItem(kOwnerDuz, item);
}

// As many as are still missing from the serum.
void giveSerumDoses(GameplayState &state) {
  const auto holds = [&](uint8 item) { return state.hasInventoryItem(kOwnerDuz, item); };
  for (uint8 dose : kSerumDoseItems) {
    // Doses in the serum and doses carried count together, and the sum is taken again before each
    // gift because the last one may have raised it. If there were three kinds, one in the serum
    // and one carried would leave room for one more.
    if (state.flag(kSerumDoses) + std::ranges::count_if(kSerumDoseItems, holds) >= std::ssize(kSerumDoseItems)) return;
    giveDuz(state, {dose});
  }
}

void giveRevivalItems(GameplayState &state) {
  giveDuz(state, {DuzItem::kZarizDeskItem});
  if (!state.flag(kHiddenObjectRevealed) && !state.flag(kMachineStarted)) giveDuz(state, {DuzItem::kRevealingTool});
  if (!state.flag(kMachineStarted)) giveDuz(state, {DuzItem::kMachinePart});
  if (!state.flag(kDiaryRead)) giveDuz(state, {DuzItem::kDiary});
  if (state.flag(kOperatingTable) == 0) {
    for (uint8 part : kFrankensteinPartItems) giveDuz(state, {part});
  }
  // The brain is still handed out at stage 1 of the table, when the body parts no longer are.
  if (state.flag(kOperatingTable) <= 1) giveDuz(state, {DuzItem::kBrain});
  giveSerumDoses(state);
  giveDuz(state, {DuzItem::kRevivalTool, DuzItem::kSunglasses});
}

void giveCeremonyItems(GameplayState &state) {
  // Stage 0 brings both shovel and seed, stage 1 only the seed, later stages neither.
  if (state.flag(kSphinxStage) == 0) giveDuz(state, {DuzItem::kShovel});
  if (state.flag(kSphinxStage) <= 1) giveDuz(state, {DuzItem::kSeed});
  if (!state.flag(kSphinxBaseOpen)) giveDuz(state, {DuzItem::kTigerTooth});
  if (!state.flag(kLabyrinthEntered)) {
    giveDuz(state, {DuzItem::kLamp});
    if (!state.flag(kLampFilled)) giveDuz(state, {DuzItem::kBottle});
  }
  giveDuz(state, {DuzItem::kFirstCeremonyObject, DuzItem::kSecondCeremonyObject, DuzItem::kMagnifier});
  if (!state.flag(kPrincessLeftPool)) giveDuz(state, {DuzItem::kFlower});
}

// Compares the inventory's size before and after, so an item that did not go in is not counted.
unsigned countAdded(GameplayState &state, void (*give)(GameplayState &)) {
  const unsigned before = state.inventories[kOwnerDuz].count;
  give(state);
  return state.inventories[kOwnerDuz].count - before;
}

}  // namespace

Console::Console(KestravelEngine &engine) : _engine(engine) {
  registerCmd("get", [this](int argc, const char **argv) { return cmdGet(argc, argv); });
  registerCmd("solve", [this](int argc, const char **argv) { return cmdSolve(argc, argv); });
}

bool Console::cmdGet(int argc, const char **argv) {
  if (argc != 2) {
    debugPrintf(kGetUsage, argv[0]);
    return true;
  }
  GameplayState &state = _engine.upcomingGameState();
  const uint8 owner = state.activeCharacter = state.inventoryOwner();
  // Has to come before the items are given: getItem refuses an item whose page is kNoArtPage, and
  // a new state holds that value for every item.
  state.initializeItemResourcePages(owner);

  const char *what = argv[1];
  if (Common::equalsIgnoreCase(what, "all")) {
    debugPrintf("Added %u inventory items with resource pages to owner %u\n",
                state.giveInventoryItemsWithResourcePages(owner), owner);
  } else if (Common::equalsIgnoreCase(what, "frankie")) {
    getRevivalItems();
  } else if (Common::equalsIgnoreCase(what, "karnak") || Common::equalsIgnoreCase(what, "karnac")) {
    getCeremonyItems();
  } else if (const auto item = parseItemId(what)) {
    getItem(*item);
  } else {
    debugPrintf("Invalid inventory item id '%s'\n", what);
    debugPrintf(kGetUsage, argv[0]);
  }
  return true;
}

void Console::getRevivalItems() {
  GameplayState &state = _engine.upcomingGameState();
  if (state.activeCharacter != kOwnerDuz) return debugPrintf("Frankenstein revival items can only be given to Duz\n");
  debugPrintf("Added %u inventory items needed for Frankenstein's revival\n", countAdded(state, giveRevivalItems));
}

void Console::getCeremonyItems() {
  GameplayState &state = _engine.upcomingGameState();
  if (state.activeCharacter != kOwnerDuz) {
    return debugPrintf("Sphinx and Karnak ceremony items can only be given to Duz\n");
  }
  debugPrintf("Added %u inventory items needed for the sphinx and Karnak ceremony\n",
              countAdded(state, giveCeremonyItems));
  // A value of 2 or more is kept, so that progress beyond this point is not set back.
  if (state.flag(kSphinxEntry) >= 2) return;
  state.flag(kSphinxEntry) = 2;
  debugPrintf("Enabled the sphinx entrance without the prerequisite conversations\n");
}

void Console::getItem(unsigned long id) {
  // The whole number is checked before it is narrowed to uint8 below, where 257 would turn into
  // item 1.
  if (id == 0 || id > kLastInventoryItem) {
    return debugPrintf("Inventory item id %lu is out of range; valid range is 1..%u\n", id, kLastInventoryItem);
  }
  GameplayState &state = _engine.upcomingGameState();
  const uint8 owner = state.activeCharacter, item = id;
  if (state.inventories[owner].artPage[item] == kNoArtPage) {
    return debugPrintf("Inventory item %u does not belong to owner %u or has no resource page\n", item, owner);
  }
  if (state.hasInventoryItem(owner, item)) return debugPrintf("Inventory owner %u already has item %u\n", owner, item);

  state.addInventoryItem(owner, item);
  // Looks again to learn whether the item really went in.
  if (state.hasInventoryItem(owner, item)) return debugPrintf("Added inventory item %u to owner %u\n", item, owner);
  debugPrintf("Could not add inventory item %u to owner %u\n", item, owner);
}

bool Console::cmdSolve(int argc, const char **argv) {
  if (argc != 1) {
    debugPrintf("Usage: %s\n", argv[0]);
    return true;
  }
  const uint16 state = _engine.upcomingGameState().mainFlowState;
  if (const int scene = gameplaySceneNumberForState(state); scene >= 0)
    solveScene(scene);
  else
    debugPrintf("State 0x%04x does not belong to a gameplay scene\n", state);
  return true;
}

void Console::solveScene(int scene) {
  switch (scene) {
  case 2050: return solveMural();
  case 3060: return solveGlobe();
  // Nothing changes in the state here; the request waits in the engine until
  // consumeDebugSceneSolveRequest is called with this number.
  case 6090:
    _engine.requestDebugSceneSolve(scene);
    return debugPrintf("Scheduled the scene 6090 interruption; close the debugger to play it\n");
  default: return debugPrintf("No puzzle solver is available for scene %d\n", scene);
  }
}

void Console::solveMural() {
  GameplayState &state = _engine.upcomingGameState();
  uint8 &mural = state.flag(kMuralState);
  // Must be read before the assignment below, since mural refers to the flag itself. Solved means
  // 2 or 3 with the seal state set as well.
  const bool wasSolved = mural > 1 && state.flag(kSealState) != 0;
  const bool guidedViewOpen = mural == 1 || mural == 3;
  // Keeps the guided view as it was while marking the mural solved: 0 and 2 become 2, 1 and 3
  // become 3.
  mural = guidedViewOpen ? 3 : 2;
  state.arrangeSolvedMural();
  if (wasSolved) return debugPrintf("The scene 2050 scarab mural is already solved\n");
  debugPrintf("Solved the scene 2050 scarab mural; close the debugger to play the completion sequence\n");
}

void Console::solveGlobe() {
  uint8 &door = _engine.upcomingGameState().flag(kSecretDoor);
  if (door != 0) return debugPrintf("The secret passage to Frankie's laboratory is already open\n");
  // The flag has to be set before the restart is requested. With nothing pending,
  // requestSceneRestart copies the running state at that moment, and a door opened afterwards
  // would be missing from the copy that replaces it.
  door = 1;
  _engine.requestSceneRestart();
  debugPrintf("Solved the scene 3060 globe puzzle; close the debugger to refresh the scene\n");
}

}  // namespace Kestravel
