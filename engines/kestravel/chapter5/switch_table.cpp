#include "chapter5/switch_table.h"

#include <bitset>

#include "chapter5/mine.h"

namespace Kestravel::SwitchTable {
namespace {

constexpr unsigned kRooms = kMineDestinations.count;
constexpr uint16 kFirstRoom = 5020, kRoomStep = 10;

constexpr uint8 numberOf(uint16 room) { return (room - kFirstRoom) / kRoomStep; }

}  // namespace

void shuffleLevers(GameplayState &state, Common::RandomSource &random) {
  for (const StoryFlag lever : {kLeftLever, kRightLever})
    state.flag(lever) = random.getRandomNumber(kLeverPositions - 1);
}

uint8 index(const GameplayState &state) { return kLeverPositions * state.flag(kLeftLever) + state.flag(kRightLever); }

void deal(GameplayState &state, Common::RandomSource &random) {
  std::bitset<kRooms> taken;
  taken.set(numberOf(kGasPocket));
  for (unsigned place = 0; place < kRooms; ++place) {
    unsigned number = numberOf(kGasPocket);
    while (place != index(state) && taken[number]) number = random.getRandomNumber(kRooms - 1);
    taken.set(number);
    state.setWord(kMineDestinations, place, kFirstRoom + kRoomStep * number);
  }
  state.flag(kDestinationsDealt) = 1;
}

uint16 destination(const GameplayState &state) {
  const uint16 room = state.word(kMineDestinations, index(state));
  return room ? room : uint16(kGasPocket);
}

std::optional<uint8> knownDestination(const GameplayState &state) {
  const uint16 room = state.word(kMineDestinations, index(state));
  if (!state.flag(kDestinationsDealt) || !state.hasVisitedMineDestination(room)) return {};
  return numberOf(room);
}

}  // namespace Kestravel::SwitchTable
