// What a room's script can ask for at a frame of an animation, and the changes that it can make to its figures.
#include <set>

#include "tests/scene/table_room.h"
#include "tests/support/sample_art.h"
#include "tests/support/screen_probe.h"
#include "tests/support/template_room.h"

namespace Kestravel {
namespace {

using Room = TemplateRoom;

constexpr uint8 kShirt = Room::kFirstActorColour + SampleArt::kShirt;

bool isAnythingHeard(Room &room) {
  // Eight samples are four stereo frames; the last sample decides.
  std::array<int16, 8> stereo{};
  room.engine().system().getMixer().mix(stereo.data(), stereo.size() / 2);
  return stereo.back() != 0;
}

// Each range has three frames of 50 ms and its event at position 2. The check at position 1 must
// find nothing yet, and the one after the animation must find the effect.
TEST(FrameEvents, HappenAtTheirPositionAndNotBefore) {
  using Range = AnimationFrameRange;
  const auto frames = [] { return Range(3, 50); };
  const auto sounds = [](Room &room) { return room.ambience().channel().isPlaying(); };
  // Some cases need a start at position 0. The sound is begun there so that stopping it can be
  // seen, and the key is removed there so that the later patch can bring its gold back.
  const struct {
    Range range;
    std::function<bool(Room &)> happened;
  } cases[] = {
      {frames().loopingSoundAt(2, 1), sounds},
      {frames().loopingSoundAt(0, 1).stopSoundAt(2), std::not_fn(sounds)},
      {frames().residentSoundAt(2, 1), isAnythingHeard},
      {frames().layerResetAt(2, Room::kKeeper, 4), [](Room &room) { return room.layers().layerFrame(0) == 4; }},
      {frames().commitAt(2, Room::kKeyTaken).patchAt(2),
       [](Room &room) { return room.shownAt(Room::kKey.center()) != SampleArt::kGold; }},
      {frames().commitAt(0, Room::kKeyTaken).patchAt(0).resourcePatchAt(2, Room::kKeyChunk),
       [](Room &room) { return room.shownAt(Room::kKey.center()) == SampleArt::kGold; }},
      {frames().sayAt(2, 1), [](Room &room) { return room.isRealtimeSpeechActive(); }},
      {frames().sayAsAt(2, Room::kKeeper, 4, 1), [](Room &room) { return room.heard == "S4/1 "; }},
      {frames().actorPathAt(2, {300, 400}), [](Room &room) { return room.actor().walking(); }},
  };
  FirstGame game;
  for (const auto &c : cases) {
    SCOPED_TRACE(&c - cases);
    game.state().reset();
    Room room(game);
    room.playScript([&] {
      // A keeper who idles on his own could change the layer's frame and blur the result.
      room.idle(Room::kKeeper).hold();
      // The cases are const, and the check is added to the range, so it works on a copy.
      Range range = c.range;
      room.playAnimationFrames(1, range.callAt(1, [&] { EXPECT_FALSE(c.happened(room)); }));
      EXPECT_TRUE(c.happened(room));
    });
  }
}

struct Vocabulary : testing::Test {
  FirstGame game;
  Room room{game};
};

TEST_F(Vocabulary, ALentLayerShowsAnotherChunkAndForgetsIt) {
  // Position 0 takes frame 3 of the clip. The look at 50 ms falls into the first frame of 100 ms,
  // so the square of frame 3 has to be red.
  constexpr uint8 kBackwards[] = {3, 2, 1, 0};
  room.playScript([&] {
    game.script().wait(50).call([&] { EXPECT_EQ(room.shownAt(Room::clipSquare(3).center()), SampleArt::kRed); });
    room.resources().fetchChunk(Room::kStripClipChunk);
    room.loopLayer(1, false);
    room.sequence().resourceLayerFrames(1, Room::kStripClipChunk, Room::kClipFrames, kBackwards, {2, 100});
    EXPECT_FALSE(room.layers().layerVisible(1));
    EXPECT_TRUE(room.layers().layer(1).map.empty()) << "the script's map may be gone";
  });
  EXPECT_TRUE(game.script().finished());
}

TEST_F(Vocabulary, AnActorWhoHasGrownLeavesNothingBehind) {
  room.playScript([&] {
    // The small figure has no pixel in the shirt's colour, so whatever is found after the next
    // change comes from the grown one.
    room.changeActor(ActorBank::kDuzSmall, kActorPathStepDeltaTableSet87);
    room.turnActor(kLeft);
    room.presentAnimationFrame();
    EXPECT_TRUE(ScreenProbe::boxOf(kShirt).isEmpty());

    room.changeActor(ActorBank::kDuz, kActorPathStepDeltaTableSetB4);
    room.presentAnimationFrame();
    const Common::Rect grown = ScreenProbe::boxOf(kShirt);
    EXPECT_FALSE(grown.isEmpty());
    // From x 120 to 220 the box must move by exactly 100. Pixels left at the old place would make
    // it wider instead.
    room.setActiveActorPose({220, 400, kLeft});
    room.presentAnimationFrame();
    EXPECT_EQ(ScreenProbe::boxOf(kShirt), grown.movedBy(100, 0));
  });
}

TEST_F(Vocabulary, AClipMayFadeInAndHidesTheActor) {
  room.playScript([&] {
    for (const bool fadesIn : {false, true}) {
      // After 5 ms a clip that fades in is still black, while one that does not has its full
      // colours. The actor is hidden in both.
      game.script().wait(5).call([=] {
        EXPECT_EQ(ScreenProbe::red(SampleArt::kGrey) == 0, fadesIn);
        EXPECT_TRUE(ScreenProbe::boxOf(kShirt).isEmpty());
      });
      room.playSceneClip({.chunk = Room::kDeltaClipChunk, .frames = 4, .fadesIn = fadesIn});
      EXPECT_NE(ScreenProbe::red(SampleArt::kGrey), 0);
    }
  });
}

TEST_F(Vocabulary, AnAnimationMayFadeInWhileColoursCycleOnlyBetweenItsFrames) {
  room.playScript([&] {
    // The reds are 10, 11 and 12. The interval of 40 ms runs out once during the frame of 60 ms,
    // so the last red moves to the front: 12, 10, 11.
    for (uint8 colour : {100, 101, 102}) room.surfaces().setColour(colour, {uint8(colour - 90), 0, 0});
    room.cyclePalette({100, 102, 40});
    game.script().wait(5).call([] { EXPECT_EQ(ScreenProbe::red(100), 0); });
    room.playAnimationFrames(1, AnimationFrameRange(1, 60).fadeFromBlackAt(0));
    EXPECT_EQ(std::pair(ScreenProbe::red(100), ScreenProbe::red(101)), std::pair(12, 10));
    // An empty cycle stops the turning, and another 50 ms must change nothing.
    room.cyclePalette({});
    room.waitSceneMillis(50);
    EXPECT_EQ(ScreenProbe::red(100), 12);
  });
}

TEST_F(Vocabulary, AShakenViewJoltsBothWaysAndComesBack) {
  room.playScript([&] {
    room.view().fixAt(100);
    std::set<int> seen;
    // Collects distinct positions until there are three: the resting place and 4 pixels to either
    // side.
    game.script().until([&] {
      seen.insert(room.view().x());
      return seen.size() == 3;
    });
    room.shakeView(40);
    EXPECT_EQ(seen, (std::set{96, 100, 104}));
    EXPECT_EQ(room.view().x(), 100);
  });
}

TEST_F(Vocabulary, AFrozenFigureGoesOnFromWhereItWas) {
  static constexpr IdleState kCounting[] = {{.first = 0, .last = 4, .next = 0}};
  room.playScript([&] {
    RandomIdleAnimation &keeper = room.idle(Room::kKeeper);
    keeper.changeTable(kCounting, 100);
    // At 100 ms a position, 250 ms lead to position 2 with 50 ms to spare. The 1100 ms of freezing
    // must not count, so another 100 ms lead to 3.
    room.waitSceneMillis(250);
    room.whileFrozen(Room::kKeeper, [&] { room.waitSceneMillis(1100); });
    EXPECT_EQ(keeper.position(), 2);
    room.waitSceneMillis(100);
    EXPECT_EQ(keeper.position(), 3);
  });
}

TEST_F(Vocabulary, AMissingClipWarnsOnceAndNotOnEveryFrame) {
  // The room is only loaded, not played, so the two draws below are the only ones that could warn.
  ASSERT_TRUE(room.load());
  ClipOverlay overlay(room, Room::kMissingChunk, 4);
  overlay.draw();
  overlay.draw();
  EXPECT_EQ(game.takeWarnings().size(), 1u);
}

TEST_F(Vocabulary, TheRoomComesBackWholeAfterTheMap) {
  room.playScript([&] {
    game.script().wait(100).call([&] { EXPECT_NE(room.shownAt(Room::kKey.center()), SampleArt::kGold); });
    game.script().key(Common::kKeyEscape);
    // Read before the map opens, since the map may bring its own palette. Both the pixel and its
    // colour have to return.
    const int red = ScreenProbe::red(SampleArt::kGold);
    room.showTravelScreenViewer();
    room.presentAnimationFrame();
    EXPECT_EQ(room.shownAt(Room::kKey.center()), SampleArt::kGold);
    EXPECT_EQ(ScreenProbe::red(SampleArt::kGold), red);
  });
}

TEST_F(Vocabulary, ASpeakerWithoutPointOrLayerSpeaksAboveTheActor) {
  room.playScript([&] {
    // Cleared of its point and its layer, the speaker falls back on the actor's place at 120 and
    // on his text colour.
    room.speaker(Room::kKeeper) = {};
    room.startRealtimeSpeakerLine(Room::kKeeper, 1);
    EXPECT_EQ(room.speech().primary.overlay(), (SpeechOverlay{kActorTextColour, 120, 190, {"Line 1/0"}}));
  });
}

TEST(DepthRules, FollowTheActorsRegionThroughEveryLook) {
  // Threshold 2 is to be 999 while the actor is in region 1 and 344 elsewhere. The region is
  // changed on the pose directly, so the look has to be applied again before drawing.
  constexpr DepthRule kRules[] = {{2, regions(1), 999, 344}};
  PlayableSceneConfig config = TableRoom::plain();
  config.depthRules = kRules;
  FirstGame game;
  TableRoom room(game, config);
  ASSERT_TRUE(room.load());
  for (const auto &[region, threshold] : {std::pair(1, 999), std::pair(2, 344)}) {
    room.actor().pose.region = region;
    room.applySceneStateToHotspotsAndPatches();
    room.drawPlayableComposite();
    EXPECT_EQ(room.surfaces().depthThresholds()[2], threshold);
  }
}

}  // namespace
}  // namespace Kestravel
