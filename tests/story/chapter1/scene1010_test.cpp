// The entrance hall.
#include <set>

#include "tests/story/story_case.h"
#include "tests/story/story_game.h"
#include "tests/support/sample_room.h"

namespace Kestravel {
namespace {

// clang-format off
const StoryCase kCases[] = {
    {.name = "DuzComesToLookForZuz", .state = 1012, .then = {{kEntranceHallSeen}}, .said = "0/0"},
    {.name = "ToTheBanquet", .state = 1013, .handler = 301, .leadsTo = 1030},
    {.name = "ToTheGrate", .state = 1013, .handler = 304, .leadsTo = 1020},
    {.name = "NoTravelBeforeZuzsTapeIsHeard", .state = 1013, .handler = 306, .said = "4/0"},
    {.name = "Travel", .state = 1013, .given = {{kTravelOpen}}, .handler = 306, .then = {{kTravelOrigin, 1}},
     .leadsTo = kTravelScreenState},
};
// clang-format on
STORY_CASES(Scene1010, kCases);

// Only state 1012 with kEntranceHallSeen unset gives the remark 0/0. The same state with the flag
// set, and the other ways in, must stay silent.
TEST(Scene1010, EachWayInEndsAtItsPlaceAndOnlyTheFirstArrivalIsRemarked) {
  const struct {
    uint16 state;
    bool seen;
    Common::Point place;
    const char *said;
  } cases[] = {
      {1010, false, {550, 460}, ""}, {1011, false, {775, 443}, ""}, {1012, false, {630, 448}, "0/0"},
      {1012, true, {630, 448}, ""},  {1013, false, {630, 448}, ""},
  };
  for (const auto &c : cases) {
    SCOPED_TRACE(c.state);
    StoryGame game(c.state);
    game.state().flag(kEntranceHallSeen) = c.seen;
    // The place is checked by a queued step that runs during visit(), once the arrival has been
    // watched. What was said and the flag are read after the visit has ended.
    game.watch().call([&] { EXPECT_EQ(game.place(), c.place); });
    game.visit();
    EXPECT_EQ(game.said, c.said);
    // The other states start with the flag unset, so this also shows that they leave it unset.
    EXPECT_EQ(game.state().flag(kEntranceHallSeen), c.state == 1012);
  }
}

// Escape comes 100 ms into the arrival. Duz must still end at (630, 448), the place of an arrival
// that is not cut short, and the flag must be set as if the scene had run through.
TEST(Scene1010, EscapeDuringTheArrivalStillBringsHimIn) {
  StoryGame game(1012);
  game.script().wait(100).key(Common::kKeyEscape);
  game.untilIdle().wait(100);
  game.visit();
  EXPECT_EQ(Common::Point(game.state().savedActorX, game.state().savedActorY), Common::Point(630, 448));
  EXPECT_TRUE(game.state().flag(kEntranceHallSeen));
}

TEST(Scene1010, CannotBePlayedWithoutItsLastChunk) {
  StoryGame game(1012);
  // Empty bytes make the chunk count as missing. The game then refuses to play, and the first
  // warning names the archive, the scene and the chunk.
  game.data().setChunk("RESOURCE.A01", 8, {});
  EXPECT_FALSE(game.play());
  EXPECT_EQ(game.takeWarnings().at(0), "RESOURCE.A01 is missing required Scene 1010 chunk 8");
}

TEST(Scene1010, UsingTheBottomEdgeTravelsOnceTheTapeIsHeard) {
  for (bool open : {false, true}) {
    StoryGame game(1013);
    game.state().flag(kTravelOpen) = open;
    game.untilIdle().call([&] {
      // 700 is a place in the room, while the mouse needs screen coordinates. The viewport offset
      // is known only once the room is up, so the mouse steps are added from inside this call.
      const int x = 700 - game.room().viewportXOffset();
      game.script().move(x, 450).key('0' + kUse).click(x, 450).wait(500);
    });
    game.watch();
    game.stop();
    ASSERT_TRUE(game.play());
    EXPECT_EQ(game.state().mainFlowState, open ? kTravelScreenState : 1013);
    EXPECT_EQ(game.state().flag(kTravelOrigin), open ? 1 : 0);
    EXPECT_EQ(game.said, open ? "" : "4/0");
    // 630 is where state 1013 puts him, so neither outcome may include a walk to the edge.
    EXPECT_EQ(game.state().savedActorX, 630);
  }
}

TEST(Scene1010, AClickOnTheFloorLeadsOnlyIntoTheFirstRegion) {
  for (uint8 region : {1, 2, 3}) {
    SCOPED_TRACE(int(region));
    StoryGame game(1013);
    Bytes table = SampleRoom({1010, {}, 0, {}}).maskTable();
    // The first 256 entries of the sample room's mask table all get the same region, so none of
    // them can lead the click into another one.
    std::fill_n(table.begin(), 256, region);
    game.data().setChunk("RESOURCE.A01", 3, table);
    game.untilIdle().click(100, 400).wait(5000);
    game.visit();
    // With region 1 he walks to 463. With 2 or 3 he stays at 630, the place where state 1013
    // starts him.
    EXPECT_EQ(game.state().savedActorX, region == 1 ? 463 : 630);
  }
}

TEST(Scene1010, TheSpriteBlinksInEveryWayAndTheActorKeepsToTheRight) {
  StoryGame game(1013);
  game.data().setChunk("RESOURCE.A01", 5, ScreenProbe::countingStrip(12, {500, 10}, 100));
  std::set<int> frames;
  // The strip's twelve frames have the colours 100 to 111. The wait ends when twelve different
  // colours have been seen, and the offset is read at each look because the view may move while he
  // walks.
  game.untilIdle().click(100, 400).wait(5000).until([&] {
    frames.insert(ScreenProbe::pixel(500 - game.room().viewportXOffset(), 10));
    return frames.size() == 12;
  });
  game.visit();
  EXPECT_EQ(game.state().savedActorX, 463);
  // The set is sorted, so twelve different values with 100 as the lowest and 111 as the highest
  // can only be the twelve frames of the strip.
  EXPECT_EQ(*frames.begin(), 100);
  EXPECT_EQ(*frames.rbegin(), 111);
}

}  // namespace
}  // namespace Kestravel
