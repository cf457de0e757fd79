// The table of the cart's destinations.
#include "chapter5/switch_table.h"

#include <gtest/gtest.h>

#include <set>

namespace Kestravel {
namespace {

// Numbers the nine lever positions: the left lever counts threes, the right one ones, so index 5
// means left 1 and right 2.
void setLevers(GameplayState &state, int index) {
  state.flag(kLeftLever) = index / 3;
  state.flag(kRightLever) = index % 3;
}

TEST(SwitchTable, TheFirstRideLeadsToTheGasAndEachRoomIsDealtOnce) {
  const std::set<uint16> allRooms = {5020, 5030, 5040, 5050, 5060, 5070, 5080, 5090, 5100};
  Common::RandomSource random("table");
  std::set<uint16> roomsAtTheEnd;
  for (int first = 0; first < 9; ++first) {
    SCOPED_TRACE(first);
    GameplayState state;
    random.setSeed(first + 1);
    setLevers(state, first);
    EXPECT_EQ(SwitchTable::destination(state), 5060);
    SwitchTable::deal(state, random);
    EXPECT_EQ(SwitchTable::destination(state), 5060);

    std::set<uint16> reached;
    for (int index = 0; index < 9; ++index) {
      setLevers(state, index);
      reached.insert(SwitchTable::destination(state));
    }
    // Nine positions can cover nine rooms only if none comes twice.
    EXPECT_EQ(reached, allRooms);
    // The levers still stand at 8 here. The last of the nine deals has 5060 there because of its
    // first ride, so two different rooms could come from otherwise equal tables.
    roomsAtTheEnd.insert(SwitchTable::destination(state));
  }
  EXPECT_GT(roomsAtTheEnd.size(), 2u) << "the tables are all alike";
}

TEST(SwitchTable, OnlyAVisitedRoomOfADealtTableIsKnown) {
  GameplayState state;
  setLevers(state, 5);
  state.setWord(kMineDestinations, 5, 5100);
  state.flag(kDestinationsDealt) = 1;
  state.visitMineDestination(5060);
  EXPECT_EQ(SwitchTable::knownDestination(state), std::nullopt);
  state.visitMineDestination(5100);
  // 8 is the place of 5100 among the rooms in order, (5100 - 5020) / 10, not the lever position 5.
  EXPECT_EQ(SwitchTable::knownDestination(state), 8);
  state.flag(kDestinationsDealt) = 0;
  EXPECT_EQ(SwitchTable::knownDestination(state), std::nullopt);
}

}  // namespace
}  // namespace Kestravel
