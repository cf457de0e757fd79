/*
 * Decides where a new game begins and fills in the state for that place. planBoot only chooses: it
 * turns the boot parameter into a list of opening scenes or a gameplay state to jump to. The other
 * two functions write to the GameplayState, one with the starting values of a new game, the other
 * with the items and flags of a later place in the story.
 */
#include "core/boot.h"

#include <algorithm>

#include "core/story_stages.h"
#include "host/common/log.h"
#include "host/common/random.h"

namespace Kestravel {
namespace {

// A row that gives no value sets its flag to 1.
struct PresetFlag {
  StoryFlag flag;
  uint8 value = 1;
};
constexpr PresetFlag kAtLabyrinthExit[] = {{kLabyrinthEntered}, {kSealState, 1}, {kLabyrinthCell, 71}};
constexpr PresetFlag kPastLabyrinth[] = {{kLabyrinthEntered},        {kSealState, 2},   {kLabyrinthCell, 71},
                                         {kLabyrinthExitRemarks, 2}, {kSealMemorySeen}, {kChamberPassageOpen},
                                         {kSarcophagusGuard, 0},     {kAltarSeen}};
constexpr PresetFlag kAtDrinkMixer[] = {{kShakerHintHeard}, {kBarStage, kBarOpened}};

constexpr struct BootPreset {
  int bootParam;
  std::span<const PresetFlag> flags;
} kBootPresets[] = {
    {2070, kAtLabyrinthExit}, {2080, kPastLabyrinth}, {2090, kPastLabyrinth},
    {2100, kPastLabyrinth},   {2110, kPastLabyrinth}, {5130, kAtDrinkMixer},
};

bool opensEdition(const OpeningScene &scene, BootEdition edition) {
  return scene.editions == OpeningScene::kAllEditions ||
         (scene.editions == OpeningScene::kNotInDemo && edition == BootEdition::kFull);
}

}  // namespace

BootPlan planBoot(int bootParam, BootEdition edition, std::span<const OpeningScene> chain) {
  if (bootParam == 9030) {
    warning("Scene 9030 requires the preceding scene; starting from scene 9010 instead");
    bootParam = 9010;
  }

  // The Spanish demo's ending is played alone, and only in that edition. Elsewhere it counts as
  // not found, so the number is either a gameplay state or unsupported.
  auto first = std::ranges::find(chain, bootParam, &OpeningScene::number);
  if (first != chain.end() && first->editions == OpeningScene::kSpanishDemoEnding) {
    if (edition == BootEdition::kSpanishDemo) return {.opening = {*first}, .storyFollows = false};
    first = chain.end();
  }

  const bool namesState = isImplementedGameplayState(bootParam);
  if (namesState || first != chain.end()) {
    debugC(1, kDebugGeneral, "Boot parameter requested scene/state %d", bootParam);
  } else {
    if (bootParam != 0) warning("Unsupported Kestravel boot parameter %d; starting normally", bootParam);
    first = chain.begin();
  }
  // A gameplay state wins over an opening scene of the same number, and no opening is played.
  if (namesState) return {{}, bootParam};

  BootPlan plan;
  // Plays from the chosen scene to the end of the chain, leaving out what the edition lacks.
  for (const OpeningScene &scene : std::span(first, chain.end())) {
    if (opensEdition(scene, edition)) plan.opening.push_back(scene);
  }
  return plan;
}

void initializeNewGameState(GameplayState &state, bool demo) {
  Common::RandomSource random("kestravel_new_game");
  for (StoryFlag answer : {kGuardAnswer1, kGuardAnswer2, kGuardAnswer3}) state.flag(answer) = random.getRandomNumber(2);
  if (demo) {
    state.flag(kBridgeOpen) = 1;
    state.flag(kThrownItem) = kThrownItemThere;
  }
}

void prepareGameplayStateForBootParam(GameplayState &state, int bootParam, bool withSuitcase) {
  state.mainFlowState = gameplayStateForBootParam(bootParam);
  state.initializeDuzItemResourcePages();
  state.initializeDuzInventoryItems(withSuitcase);

  // A parameter without a preset still gets the state word and items set above.
  const BootPreset *preset = std::ranges::find(kBootPresets, bootParam, &BootPreset::bootParam);
  if (preset == std::end(kBootPresets)) return;
  for (const PresetFlag &row : preset->flags) state.flag(row.flag) = row.value;
}

}  // namespace Kestravel
