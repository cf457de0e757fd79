// What the rooms of the studio and its museum have in common: the ways between them, and their music.
#pragma once

#include <algorithm>

#include "chapter6/hideout.h"
#include "core/gameplay_state.h"
#include "core/items.h"

namespace Kestravel {

// A state is a room and the way into it. Those behind the museum, and the music there, are in hideout.h.
enum : uint16 {
  kGroundsFromRoad = 6010,
  kGroundsFromZarizsOffice = 6011,
  kGroundsFromBackstage = 6012,
  kGroundsFromMuseum = 6013,
  kZarizsOfficeFromGrounds = 6020,
  kZarizsOfficeFromVavizuzu = 6021,
  kVavizuzusOffice = 6030,
  kBackstage = 6040,
  kMuseumFromGrounds = 6050,
  kMuseumFromCorridor = 6051,
  kMuseumCorridorFromEntrance = 6060,
  kMuseumCorridorFromDedizod = 6061,
  kDedizodsOffice = 6100,
};

enum : uint8 { kPlainCoffee, kSpikedCoffee, kCoffeeHasWorked };  // kVavizuzuCoffee

inline constexpr AmbientAudioProfile kStudioMusic = {.firstCue = 11, .cues = 3};

// Whether Duz has the item, or has passed it on to Zuz.
inline bool duzOrZuzHas(const GameplayState &state, uint8 duzsItem) {
  const auto zuzHas = [&](const PassedItem &item) {
    return item.duz == duzsItem && state.hasInventoryItem(kOwnerZuz, item.zuz);
  };
  return state.hasInventoryItem(kOwnerDuz, duzsItem) || std::ranges::any_of(kPassedItems, zuzHas);
}

}  // namespace Kestravel
