// The room with the gated object.
#include "tests/story/story_case.h"
#include "tests/story/story_game.h"

namespace Kestravel {
namespace {

// clang-format off
const StoryCase kCases[] = {
    {.name = "TheObjectInThisRoomIsShut", .state = 7090, .then = {{kGatedRoomSeen}}, .said = "0/0"},
    {.name = "LaterVisit", .state = 7090, .given = {{kGatedRoomSeen}}, .said = ""},
    {.name = "ThisOpensOnlyAfterVavizuzusHint", .state = 7090, .handler = 311, .said = "10/0"},
    {.name = "TheOpenObjectCompletesHerEvidence", .state = 7090, .given = {{kVavizuzuHintHeard}}, .handler = 311,
     .then = {{kGatedObjectOpened}, {kVavizuzuEvidence, 2}}, .said = "10/1 10/2"},
    {.name = "TheObjectIsOpenAlready", .state = 7090, .given = {{kVavizuzuHintHeard}, {kGatedObjectOpened}},
     .handler = 311, .said = "10/3"},
};
// clang-format on
STORY_CASES(Scene7090, kCases);

TEST(Scene7090, TheObjectsHotspotMovesWhenItOpens) {
  for (bool open : {false, true}) {
    StoryGame game(7090);
    // The state is set before the room is entered, so this checks how the room is built for a shut
    // and for an open object, not the opening itself.
    game.state().flag(kGatedObjectOpened) = open;
    game.untilIdle().call([&] {
      const std::array items = {game.itemOn(9), game.itemOn(10), game.itemOn(11), game.itemOn(12)};
      // Item 8 is on spots 10 and 12 while the object is shut and on 9 and 11 once it is open.
      // Item 2 takes the place of item 8 on spot 10 or 9.
      EXPECT_EQ(items, (open ? std::array{8, 2, 8, 0} : std::array{2, 8, 0, 8}));
      // The place she walks to for item 8 has to move along with it.
      EXPECT_EQ(game.room().hotspots().actionTarget(8).walk, open ? Common::Point(508, 272) : Common::Point(581, 287));
    });
    game.visit();
  }
}

}  // namespace
}  // namespace Kestravel
