// How a new game begins, and how the setting "boot_param" lets it begin elsewhere.
#pragma once

#include <span>

#include "core/gameplay_state.h"
#include "core/scene_registry.h"

namespace Kestravel {

enum class BootEdition : uint8 { kFull, kDemo, kSpanishDemo };

struct BootPlan {
  Common::Array<OpeningScene> opening;  // the scenes to play
  int gameplayParam = 0;                // not 0: the scene or state that follows in place of the story's first
  bool storyFollows = true;
};

BootPlan planBoot(int bootParam, BootEdition edition, std::span<const OpeningScene> chain);

void initializeNewGameState(GameplayState &state, bool demo);

// Sets the state word, and gives the items and flags that the story would have brought there.
void prepareGameplayStateForBootParam(GameplayState &state, int bootParam, bool withSuitcase);

}  // namespace Kestravel
