// What the punch-bowl hall and Joseph's hall look like; their story is in the table of cases.
#include <gtest/gtest.h>

#include <set>

#include "scene/playable_scene.h"
#include "tests/support/first_game.h"
#include "tests/support/sample_room.h"
#include "tests/support/screen_probe.h"

namespace Kestravel {
namespace {

// Steps are queued on the script first and run when visit() plays the state. The helpers ask for
// the scene at each call, so they belong inside such steps.
struct Mansion : FirstGame {
  Mansion() { beginAs(kOwnerZuz); }

  PlayableScene &room() { return scene<PlayableScene>(); }
  int frame(unsigned layer) { return room().layers().layerFrame(layer); }
  Common::Point pointOn(uint8 spot) { return SampleRoom(room().config()).box(spot).center(); }
  // Looks at the middle of the spot's box; 0 is the answer where no item is found.
  int itemOn(uint8 spot) {
    return room().hotspots().resolveItemAt(room().savedFramebuffer(), pointOn(spot).x, pointOn(spot).y, 0, 0);
  }

  // Spot 1 lies in region 7.
  void addRegion7(const char *archive) {
    // Entry 2 is the one that puts spot 1 into region 7. The table is made for 7030 but serves
    // Joseph's hall as well.
    Bytes table = SampleRoom({7030, {}, 0, {}}).maskTable();
    table[2] = 7;
    data().setChunk(archive, 3, table);
  }
  bool region7IsFloor() { return room().surfaces().isWalkable(pointOn(1).x, pointOn(1).y); }

  // The path starts from the pose that the actor has already. The step runs after this method has
  // returned, so the handler is captured by value.
  HostScript &begin(uint16 handler) {
    return script().call([=, this] { room().startPlayerDirectedActorPath(room().actorPose(), 0, handler); }).wait(200);
  }
  // An until() whose condition never came true would leave its checks unrun; finished() turns that
  // into a failure.
  void visit(uint16 state) {
    stop();
    ASSERT_TRUE(play(state));
    EXPECT_TRUE(script().finished());
  }
};

// Frames are gathered in sets until enough different ones were seen, so the test does not depend
// on which tune comes first.
TEST(PunchBowlHall, TheDancerSitsOutTheMainTuneWhileTheGuestsChat) {
  Mansion hall;
  hall.data().set("RESOURCE.M07", soundBank(20, Bytes(100'000)));  // tunes of some seconds
  std::set<int> duringMainTune, otherwise, guests;
  hall.untilIdle().until([&] {
    (hall.state().musicCue == 15 ? duringMainTune : otherwise).insert(hall.frame(4));
    // The guest's number goes into the hundreds. Guest 2 may show frames 8 to 11, noted as 208 to
    // 211, and 209 % 100 / 4 is 2 again. Four guests with four frames each make the 16 that are
    // waited for.
    for (int guest = 0; guest < 4; ++guest) guests.insert(100 * guest + hall.frame(guest));
    return otherwise.size() >= 12 && guests.size() == 16 && otherwise.contains(24);
  });
  hall.visit(7030);
  EXPECT_EQ(duringMainTune, std::set{0});
  EXPECT_EQ(*otherwise.begin(), 1);
  EXPECT_EQ(*otherwise.rbegin(), 24);
  for (int seen : guests) EXPECT_EQ(seen % 100 / 4, seen / 100);
}

TEST(PunchBowlHall, FloorAndBowlChangeAtOnce) {
  Mansion hall;
  hall.addRegion7("RESOURCE.G03");
  // The expected values are copied into the step, because the lambda's parameters are gone by the
  // time it runs.
  const auto expect = [&](bool floor, int bowlItem) {
    hall.untilIdle().call([=, &hall] {
      EXPECT_EQ(hall.region7IsFloor(), floor);
      EXPECT_EQ(hall.itemOn(5), bowlItem);
    });
  };
  expect(false, 5);
  hall.begin(306);
  expect(true, 5);
  hall.begin(315);
  expect(true, 0);
  hall.visit(7030);
}

// Each round builds a game of its own, so nothing from the one with Joseph present reaches the
// other.
TEST(JosephsHall, HasASecondLookWhileHeIsAway) {
  for (bool away : {false, true}) {
    SCOPED_TRACE(away);
    Mansion hall;
    hall.addRegion7("RESOURCE.G04");
    // A palette filled with 33 makes the second look known by the red of colour 0.
    hall.data().setChunk("RESOURCE.G04", 19, Bytes(768, 33));
    hall.state().flag(kDoghouseSequenceDone) = away;
    hall.untilIdle().wait(20).call([&] {
      EXPECT_EQ(ScreenProbe::red(0) == 33, away);
      EXPECT_EQ(hall.region7IsFloor(), !away);
      EXPECT_EQ((std::array{hall.itemOn(8), hall.itemOn(9), hall.itemOn(10)}),
                (away ? std::array{0, 8, 8} : std::array{8, 2, 0}));
      EXPECT_EQ(hall.room().hotspots().actionTarget(8).walk == Common::Point(242, 326), away);
      // Layers 0 and 1 show while he is away, and layer 3 while he is there.
      for (int layer : {0, 1, 3}) EXPECT_EQ(hall.room().layers().layerVisible(layer), away == (layer != 3));
    });
    if (away) hall.script().until([&] { return hall.frame(0) != 0; }).call([&] { EXPECT_EQ(hall.frame(1), 27); });
    hall.visit(7041);
  }
}

// Progress 2 makes the next try at the door the third, which brings the visitors.
TEST(JosephsHall, ZuzHidesBehindJosephAndTheVisitorsLeaveNoTrace) {
  constexpr Common::Point kPlace = {500, 10};
  constexpr uint8 kJosephsColours = 100, kJosephsFrames = 31;
  Mansion hall;
  // Both strips lie at one place. Joseph's colours start at 100, so a pixel of 100 or more proves
  // that his picture is in front.
  hall.data().setChunk("RESOURCE.G04", 11, ScreenProbe::countingStrip(kJosephsFrames, kPlace, kJosephsColours));
  hall.data().setChunk("RESOURCE.G04", 13, ScreenProbe::countingStrip(28, kPlace));
  hall.state().flag(kHallStageProgress) = 2;

  hall.untilIdle();
  hall.begin(303).call([&] {
    EXPECT_TRUE(hall.room().actorReplaced());
    EXPECT_GE(ScreenProbe::pixel(kPlace.x - 200, kPlace.y), kJosephsColours);
  });
  hall.script().until([&] { return hall.state().flag(kHallItem15) == 1; }).call([&] {
    EXPECT_TRUE(hall.room().actor().hidden);
  });
  hall.untilIdle().call([&] {
    EXPECT_EQ(hall.room().actorPose(), (SceneActorPose{269, 292, kLeft}));
    EXPECT_FALSE(hall.room().actor().hidden);
    for (int layer : {2, 4, 5}) EXPECT_FALSE(hall.room().layers().layerVisible(layer));
  });
  // No check follows, as visit() fails if this frame is never reached.
  hall.script().until([&] { return hall.frame(3) == 6; });  // Joseph idles again
  hall.visit(7041);
}

}  // namespace
}  // namespace Kestravel
