// The interface and the closing rooms under the real engine, by mouse and keys.
#include <gmock/gmock.h>

#include "tests/support/second_game.h"
#include "velmora/interface/layout.h"
#include "velmora/inventory/town_items.h"

namespace Kestravel::Velmora {
namespace {

TEST(VelmoraInterfacePlay, TwoItemsAreCombinedAndTheResultIsHandedOver) {
  SecondGame game;
  game.enter(6090, [](VelmoraSaveState &state) {
    state.town.didirGreeted = 1;
    state.items = {8, TownItem::kHalfOfDidirsGift};
  });
  game.settle();
  // itemPlace() takes a position and the number of items shown. Two items are carried here, but
  // only one after they are combined, so the later clicks use a count of 1.
  game.click(layout::itemPlace(0, 2).center());
  game.click(layout::itemPlace(1, 2).center());
  EXPECT_TRUE(game.scene().speaking());
  game.click(layout::itemPlace(0, 1).center());
  EXPECT_FALSE(game.scene().speaking());
  EXPECT_EQ(game.inventory().selected(), 0) << "the click that skips a line does nothing else";

  // The same place again: the first click was spent on skipping the line, this one selects the
  // item.
  game.click(layout::itemPlace(0, 1).center());
  EXPECT_EQ(game.inventory().selected(), TownItem::kGiftForDidir);
  game.click(game.find(4));
  game.settle();
  EXPECT_TRUE(game.inventory().items().empty());
  EXPECT_EQ(game.records().town.didirItemState, 2);
}

TEST(VelmoraInterfacePlay, AScriptSkipsLinesAndTheTracesTellWhatHappens) {
  SecondGame game;
  game.system.config().setForThisRun("debug_level", "2");
  // Capturing must start before the room is entered, or the first trace would be missed.
  testing::internal::CaptureStderr();
  game.enter(6290);
  game.system.script().skipping(true);
  // More than 15 lines at three seconds each would need over 45 seconds, longer than is played
  // here, so the count below can only be reached by skipping.
  game.play(30'000);
  // Causes the last trace in the list, so it has to come before the capture ends.
  game.inventory().add(TownItem::kWrench);
  const Common::String traces = testing::internal::GetCapturedStderr();

  EXPECT_GT(game.spoken.size(), 15u) << "each would take three seconds";
  for (const char *trace : {"entering room 6290", "Velmora: 'Line 0/18'", "Started music",
                            "town.joshuaIntroduced 0 -> 1", "item 10 'wrench' taken"})
    EXPECT_THAT(traces, testing::HasSubstr(trace));
}

TEST(VelmoraInterfacePlay, HalfOfADoubleClickDoesNothingBesideAMapOrACloseUp) {
  constexpr Common::Point kBesideTheControls = {512, 600};
  // A spot of 0 means that the room is left by a click beside the controls instead of on a
  // hotspot.
  constexpr std::pair<uint16, uint8> kWaysOut[] = {{5010, 2}, {6350, 2}, {8350, 2}, {4140, 0}, {6390, 0}};
  for (const auto &[room, spot] : kWaysOut) {
    SecondGame game;
    game.enter(room, [](VelmoraSaveState &state) { state.town.chapterStarted = 1; });
    EXPECT_FALSE(game.system.getEventManager().isCalm()) << "on entering " << room;
    game.settle();
    game.click(spot ? game.find(spot) : kBesideTheControls);
    EXPECT_NE(game.room(), room);
    EXPECT_FALSE(game.system.getEventManager().isCalm()) << "on leaving " << room;
  }
}

// Each press may lead only one room further: 9020 to 9010, then 9010 to 9030. The time played in
// between would expose a press that counts twice.
TEST(VelmoraInterfacePlay, EscapeLeadsThroughTheClosingRoomsOneAtATime) {
  SecondGame game;
  game.enter(9020);
  for (const uint16 next : {9010, 9030}) {
    game.key(Common::kKeyEscape);
    game.play(100);
    EXPECT_EQ(game.room(), next);
  }
}

}  // namespace
}  // namespace Kestravel::Velmora
