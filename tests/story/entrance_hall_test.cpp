/*
 * Plays the entrance hall from each of its four entry states, 1010 to 1013, and checks where Duz
 * ends up, what he says and which flags remain. The tests put their input into a script first,
 * then stop and play, and most results are read from the saved state after play() has returned.
 * Checks that need the live room run inside the script, because the room exists only while it is
 * played. Where a test does not care about the arrival it enters by 1013, which leaves Duz at x
 * 630 without a remark.
 */
#include <gtest/gtest.h>

#include <set>

#include "scene/playable_scene.h"
#include "tests/support/first_game.h"
#include "tests/support/sample_room.h"
#include "tests/support/screen_probe.h"

namespace Kestravel {
namespace {

struct Hall : FirstGame {
  Hall() { beginAs(kOwnerDuz); }

  PlayableScene &room() { return scene<PlayableScene>(); }

  // Collects the actor's lines in `said` until the player has the cursor or the room is left.
  HostScript &listen() {
    // The cursor can be back while a line is still up, so both are asked for. Each new subtitle
    // overwrites the one before, so `said` ends up with the last.
    return script().until([this] {
      const SpeechOverlay &subtitle = room().speech().secondary.overlay();
      if (subtitle.shown()) said = subtitle.lines[0];
      return engine().cursor().isInteractiveMode() && !subtitle.shown();
    });
  }

  Common::String said;
};

TEST(EntranceHall, EachWayInEndsAtItsPlaceAndOnlyTheFirstArrivalIsRemarked) {
  // The remark needs both the state 1012 and a hall not seen before; 1013 ends at the same place
  // in silence.
  const struct {
    uint16 state;
    bool seen;
    Common::Point place;
    const char *said;
  } cases[] = {
      {1010, false, {550, 460}, ""}, {1011, false, {775, 443}, ""}, {1012, false, {630, 448}, "Line 0/0"},
      {1012, true, {630, 448}, ""},  {1013, false, {630, 448}, ""},
  };
  for (const auto &c : cases) {
    SCOPED_TRACE(c.state);
    Hall hall;
    hall.state().flag(kEntranceHallSeen) = c.seen;
    hall.listen().call(
        [&] { EXPECT_EQ(Common::Point(hall.room().actorPose().x, hall.room().actorPose().y), c.place); });
    hall.stop();
    ASSERT_TRUE(hall.play(c.state));
    EXPECT_EQ(hall.said, c.said);
    // Arriving by the other states must leave the flag unset, or the remark would be lost for a
    // later arrival by 1012.
    EXPECT_EQ(hall.state().flag(kEntranceHallSeen), c.state == 1012);
  }
}

TEST(EntranceHall, EscapeDuringTheArrivalStillBringsHimIn) {
  Hall hall;
  // At 100 the arrival is still under way. Skipping it must give the same place and the same flag
  // as watching it.
  hall.script().wait(100).key(Common::kKeyEscape);
  hall.untilIdle().wait(100);
  hall.stop();
  ASSERT_TRUE(hall.play(1012));
  EXPECT_EQ(Common::Point(hall.state().savedActorX, hall.state().savedActorY), Common::Point(630, 448));
  EXPECT_TRUE(hall.state().flag(kEntranceHallSeen));
}

TEST(EntranceHall, CannotBePlayedWithoutItsLastChunk) {
  Hall hall;
  hall.data().setChunk("RESOURCE.A01", 8, {});
  EXPECT_FALSE(hall.play(1012));
  EXPECT_EQ(hall.takeWarnings().at(0), "RESOURCE.A01 is missing required Scene 1010 chunk 8");
}

TEST(EntranceHall, UsingTheBottomEdgeTravelsOnceTheTapeIsHeard) {
  for (bool open : {false, true}) {
    Hall hall;
    hall.state().flag(kTravelOpen) = open;
    hall.untilIdle().call([&] {
      // 700 is a column of the room, and the mouse works in columns of the screen, so the scroll
      // offset is taken off.
      const int x = 700 - hall.room().viewportXOffset();
      hall.script().move(x, 450).key('0' + kUse).click(x, 450).wait(500);
    });
    hall.listen();
    hall.stop();
    ASSERT_TRUE(hall.play(1013));
    EXPECT_EQ(hall.state().mainFlowState, open ? kTravelScreenState : 1013);
    EXPECT_EQ(hall.state().flag(kTravelOrigin), open ? 1 : 0);
    EXPECT_EQ(hall.said, open ? "" : "Line 4/0");
    // In both runs he stays where 1013 put him: using the edge makes him neither walk nor turn up
    // elsewhere.
    EXPECT_EQ(hall.state().savedActorX, 630);
  }
}

TEST(EntranceHall, AClickOnTheFloorLeadsOnlyIntoTheFirstRegion) {
  for (uint8 region : {1, 2, 3}) {
    SCOPED_TRACE(int(region));
    Hall hall;
    Bytes table = SampleRoom({1010, {}, 0, {}}).maskTable();
    // All 256 entries of the first row get the same region, so the click means that region
    // wherever it lands.
    std::fill_n(table.begin(), 256, region);
    hall.data().setChunk("RESOURCE.A01", 3, table);
    hall.untilIdle().click(100, 400).wait(5000);
    hall.stop();
    ASSERT_TRUE(hall.play(1013));
    // Region 1 lets him walk to 463. For 2 and 3 he must still stand at 630, where he came in.
    EXPECT_EQ(hall.state().savedActorX, region == 1 ? 463 : 630);
  }
}

TEST(EntranceHall, TheSpriteBlinksInEveryWayAndTheActorKeepsToTheRight) {
  Hall hall;
  // The strip gives its 12 frames the colours 100 to 111 at column 500 of the room, so one pixel
  // tells the frame.
  hall.data().setChunk("RESOURCE.A01", 5, ScreenProbe::countingStrip(12, {500, 10}, 100));
  std::set<int> frames;
  // The walk scrolls the room, so the offset is read anew at every look. The step ends once 12
  // different colours have been seen.
  hall.untilIdle().click(100, 400).wait(5000).until([&] {
    frames.insert(ScreenProbe::pixel(500 - hall.room().viewportXOffset(), 10));
    return frames.size() == 12;
  });
  hall.stop();
  ASSERT_TRUE(hall.play(1013));
  EXPECT_EQ(hall.state().savedActorX, 463);
  // Twelve different values with 100 as the least and 111 as the greatest can only be the twelve
  // frames, with no foreign pixel among them.
  EXPECT_EQ(*frames.begin(), 100);
  EXPECT_EQ(*frames.rbegin(), 111);
}

}  // namespace
}  // namespace Kestravel
