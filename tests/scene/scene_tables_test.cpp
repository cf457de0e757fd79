// What the rows of a room's tables do: arrivals, actions, pickups and foreground pieces.
#include <gmock/gmock.h>

#include "tests/scene/table_room.h"
#include "tests/support/typed_picture.h"

using namespace Kestravel;

namespace {

// Adds a script that the constexpr tables can name by member pointer, and notes the view's x
// whenever the background is composed, so a test can follow the scrolling picture by picture.
struct Room : TableRoom {
  using TableRoom::TableRoom;
  void sayNine() { say(9); }
  void drawCustomBackgroundComposite() override { views.push_back(view().x()); }

  Common::Array<int> views;  // one for each picture
};

TEST(SceneEntries, TheFirstRowThatFitsBringsTheActorIn) {
  static constexpr SceneEntry kEntries[] = {
      {.state = 7081, .when = {kRatActive}, .from = {200, 300, kLeft}},
      {.state = 7081, .from = {210, 310, kDown}, .firstVisit = kSideRoomSeen, .then = script<&Room::sayNine>()},
      {.state = 7082, .from = {200, 400, kRight}, .to = {260, 400}},
      {.state = 7083, .music = 12, .from = {200, 400}, .to = {260, 400}, .facing = kUp, .fadesIn = true},
  };
  const struct {
    uint16 state;
    uint8 rat, seen;
    SceneActorPose pose;
    Texts said;
    uint8 seenAfter, music;
  } cases[] = {
      {7080, 0, 0, TableRoom::plain().startPose, {}, 0, 0},
      {7081, 1, 0, {200, 300, kLeft}, {}, 0, 0},
      {7081, 0, 0, {210, 310, kDown}, {"Line 0/0", "Line 9/0"}, 1, 0},
      {7081, 0, 2, {210, 310, kDown}, {"Line 9/0"}, 2, 0},
      {7082, 0, 0, {260, 400, kRight}, {}, 0, 0},
      {7083, 0, 0, {260, 400, kUp}, {}, 0, 12},
  };
  for (const auto &test : cases) {
    SCOPED_TRACE(&test - cases);
    FirstGame game;
    game.state().flag(kRatActive) = test.rat;
    game.state().flag(kSideRoomSeen) = test.seen;
    PlayableSceneConfig config = TableRoom::plain();
    config.entries = kEntries;
    // Silences the room's own music, so that a cue in the state can come only from the entry row.
    config.ambience = {.music = AmbientAudioProfile::kSilent};
    Room room(game, config, test.state);
    // The script is queued before play(), which runs the room until the game is stopped.
    game.untilIdle();
    game.stop();

    ASSERT_TRUE(game.play(room));
    EXPECT_EQ(room.actorPose(), test.pose);
    EXPECT_EQ(room.said, test.said);
    EXPECT_EQ(room.flag(kSideRoomSeen), test.seenAfter);
    EXPECT_EQ(game.state().musicCue, test.music);
    // A row that fades in must have brought the colours back by the time the room is idle.
    EXPECT_NE(room.surfaces().colour(kActorTextColour), Rgb6()) << "the picture stayed black";
  }
}

TEST(SceneEntries, ThePictureScrollsButNeverJumps) {
  constexpr int kScrollsInOnePicture = 4;
  static constexpr SceneEntry kEntries[] = {
      {.state = 7081, .from = {600, 400}, .to = {560, 400}},
      {.state = 7082, .from = {600, 400}, .to = {560, 400}, .fadesIn = true},
      {.state = 7083, .from = {600, 400}},
  };
  for (const uint16 state : {7081, 7082, 7083}) {
    SCOPED_TRACE(state);
    FirstGame game;
    PlayableSceneConfig config = TableRoom::plain();
    config.viewport = {100, 0, 384};
    config.entries = kEntries;
    Room room(game, config, state);
    game.untilIdle();
    game.stop();

    ASSERT_TRUE(game.play(room));
    // The first picture is already centred on the arriving actor, 600 - 320 = 280, instead of
    // starting at the 100 of the config and scrolling over.
    EXPECT_EQ(room.views.front(), 280);
    for (size_t i = 1; i < room.views.size(); ++i) EXPECT_NEAR(room.views[i], room.views[i - 1], kScrollsInOnePicture);
  }
}

// The saved values lie far outside the picture and the facings. Position is held to the last
// pixel, 1023 and 479, the facing becomes kUp and the cel 0. The entry row is passed over
// entirely, so its first visit line stays unsaid.
TEST(SceneEntries, ASavedPoseTakesTheirPlaceAndIsNotTrusted) {
  static constexpr SceneEntry kEntries[] = {{.from = {200, 300}, .firstVisit = kSideRoomSeen}};
  FirstGame game;
  GameplayState &state = game.state();
  state.hasSavedActorPose = true;
  // Ties the saved pose to this room.
  state.savedActorPoseState = TableRoom::kState;
  state.savedActorX = state.savedActorY = state.savedViewportX = 60000;
  state.savedActorFacing = state.savedActorCel = 200;
  PlayableSceneConfig config = TableRoom::plain();
  config.entries = kEntries;
  TableRoom room(game, config);
  game.untilIdle();
  game.stop();

  ASSERT_TRUE(game.play(room));
  EXPECT_EQ(room.actor().pose, (ActorPathFrame{1023, 479, kUp, 0, 1}));
  EXPECT_EQ(room.view().x(), 104);
  EXPECT_EQ(room.said, Texts());
}

TEST(SceneActions, AHandlerRunsItsRowOrElseTheSharedAnswer) {
  static constexpr SceneAction kActions[] = {
      says(3, 7),
      says(301, staticCue(40)),
      saysEach(302, 304, 1),
      saysBy(305, 5, is(kMousetrap, 2)),
      saysFirst(306, 6, kPlateRemoved),
      leavesTo(307, 7072),
      runs<&Room::sayNine>(308),
      ignores(6),
  };
  // Shared remarks trail the handler number, by 1 for 8, 19 and 69 and by 13 for 200 and 231.
  // Handler 37 says three remarks in a row. Some handlers are silent on purpose, but 70 has no
  // answer at all and is warned of.
  const struct {
    Common::Array<uint16> handlers;
    Texts said;
    uint8 mousetrap = 0;
    uint16 state = TableRoom::kState;
    Texts warnings = {};
  } cases[] = {
      {{3, 301, 302, 304, 308}, {"Line 7/0", "Remark 40/0", "Line 1/0", "Line 3/0", "Line 9/0"}},
      {{305}, {"Line 5/0"}, 3},
      {{305}, {"Line 5/1"}, 2},
      {{306, 306}, {"Line 6/0", "Line 6/1"}},
      {{307}, {}, 0, 7072},
      {{0, 1, 6, 35, 49}, {}},
      {{8, 19, 69, 200, 231}, {"Remark 7/0", "Remark 18/[012]", "Remark 68/0", "Remark 187/0", "Remark 218/[01]"}},
      {{37}, {"Remark 67/1", "Remark 36/0", "Remark 67/2"}},
      {{70}, {}, 0, TableRoom::kState, {"Unhandled Scene 7080 action handler 70"}},
  };
  for (const auto &test : cases) {
    SCOPED_TRACE(test.handlers[0]);
    FirstGame game;
    game.state().flag(kMousetrap) = test.mousetrap;
    PlayableSceneConfig config = TableRoom::plain();
    config.actions = kActions;
    Room room(game, config);
    ASSERT_TRUE(room.load());

    for (uint16 handler : test.handlers) room.runGameplayAction(handler);
    // Has to hold before the loop indexes both lists with the same i.
    ASSERT_EQ(room.said.size(), test.said.size());
    // Patterns are needed because some shared remarks may pick any of several variants, such as
    // [012].
    for (size_t i = 0; i < room.said.size(); ++i) EXPECT_THAT(room.said[i], testing::MatchesRegex(test.said[i]));
    EXPECT_EQ(room.mainFlowState(), test.state);
    EXPECT_EQ(game.takeWarnings(), test.warnings);
  }
}

TEST(SceneActions, TwoSharedAnswersChangeZuzsItems) {
  FirstGame game;
  TableRoom room(game, TableRoom::plain());
  ASSERT_TRUE(room.load());
  room.addInventoryItem(ZuzItem::kCorridorFind);
  room.addInventoryItem(ZuzItem::kHallFind);

  // Handler 66 runs twice, and the inventory must still end with just two items.
  for (uint16 handler : {68, 66, 66}) room.runGameplayAction(handler);
  // Slots are counted from 1, so the held items lie in slots 1 to count.
  const Inventory &held = game.state().inventories[kOwnerZuz];
  EXPECT_EQ(Bytes(&held.slots[1], &held.slots[1 + held.count]),
            (Bytes{ZuzItem::kJoinedFinds, ZuzItem::kBriefcaseFind}));
}

TEST(ScenePickups, ChangeFlagLookAndItemsWhateverKeyIsPressed) {
  static constexpr Pickup kPickup = {.flag = kMousetrap,
                                     .value = 2,
                                     .changesAt = 4,
                                     .gives = ZuzItem::kRat,
                                     .uses = ZuzItem::kBone,
                                     .chunk = 7,
                                     .frames = 8,
                                     .extra = Extra::kHoldFirst,
                                     .done = cue(1),
                                     .before = cue(2),
                                     .after = cue(3)};
  // Left alone, the overlay shows 8 frames and the look changes at frame 3, one less than
  // changesAt because the first frame is held. With a key at the second frame the overlay is gone
  // before the change, so it is never seen there and stays at -1.
  const struct {
    int key;  // at the overlay's second frame
    int framesSeen, changedAtFrame;
  } cases[] = {{0, 8, 3}, {Common::kKeyEscape, 2, -1}, {Common::kKeyReturn, 2, -1}};
  for (const auto &test : cases) {
    SCOPED_TRACE(test.key);
    FirstGame game;
    TableRoom room(game, TableRoom::plain());
    // Ties the look to the flag: spot 3 gives item 10 before the pickup and 12 once the flag is 2.
    room.look = [&](SceneLook &look) { look.turnItem(3, 10 + room.flag(kMousetrap)); };
    ASSERT_TRUE(room.load());
    room.addInventoryItem(ZuzItem::kBone);

    int framesSeen = 0, changedAtFrame = -1;
    // Runs on every pass but looks only while the overlay stands in for the actor. The test for a
    // negative value keeps the first frame at which the change was seen.
    room.everyPass = [&] {
      if (!room.actorReplaced()) return;
      framesSeen = room.overlay().layer.frame() + 1;
      if (changedAtFrame < 0 && room.itemOnSpot(3) == 12) changedAtFrame = framesSeen - 1;
    };
    if (test.key) game.script().until([&] { return framesSeen == 2; }).key(test.key);
    room.runPickup(kPickup);
    room.runPickup(kPickup);

    EXPECT_EQ(framesSeen, test.framesSeen);
    EXPECT_EQ(changedAtFrame, test.changedAtFrame);
    EXPECT_EQ(room.said, (Texts{"Line 2/0", "Line 3/0", "Line 1/0"}));
    EXPECT_EQ(room.itemOnSpot(3), 12);
    EXPECT_TRUE(room.hasInventoryItem(ZuzItem::kRat));
    EXPECT_FALSE(room.hasInventoryItem(ZuzItem::kBone));
  }
}

TEST(SceneForeground, APieceShowsWhereAndWhenItsRowSays) {
  using Piece = ForegroundPiece;
  // Limits include their own value: an actor at y 293 brings up a piece with minY 293, and one at
  // 292 does not. An actor beyond the picture's edge, as at x 1100, counts as outside region 1. An
  // overlay in place of the actor covers an ordinary piece but not one at kOverAll.
  const struct {
    Piece piece;
    SceneActorPose actor;
    bool replaced;
    char shown;  // 'p' the piece, 'o' the overlay that replaces the actor, 0 the background
  } cases[] = {
      {{.chunk = 5, .minY = 293}, {400, 293}, false, 'p'},
      {{.chunk = 5, .minY = 293}, {400, 292}, false, 0},
      {{.chunk = 5, .maxX = 419}, {420, 400}, false, 0},
      {{.chunk = 5, .maxX = 419}, {-30, 500}, false, 'p'},
      {{.chunk = 5, .inRegions = ~regions(1)}, {400, 400}, false, 0},
      {{.chunk = 5, .inRegions = ~regions(1)}, {1100, 400}, false, 'p'},
      {{.chunk = 5, .when = clear(kRatActive)}, {400, 400}, false, 0},
      {{.chunk = 5}, {400, 400}, true, 'o'},
      {{.chunk = 5, .level = Piece::kOverAll}, {400, 400}, true, 'p'},
  };
  FirstGame game;
  // Piece and overlay are drawn at the same point, so the pixel there tells which lies on top.
  game.data().setChunk(TableRoom::kArchive, 5, blockList(typedPicture("p"), {700, 10}));
  game.data().setChunk(TableRoom::kArchive, 6, stripSprite({typedPicture("o")}, {700, 10}));
  for (const auto &test : cases) {
    SCOPED_TRACE(&test - cases);
    PlayableSceneConfig config = TableRoom::plain();
    config.startPose = test.actor;
    // Points into the table of cases, which outlives the room.
    config.foreground = {&test.piece, 1};
    TableRoom room(game, config);
    ASSERT_TRUE(room.load());
    if (test.replaced) room.overlay().beginActorReplacement(6, 1);

    room.presentAnimationFrame();
    EXPECT_EQ(game.system().getScreen().getPixel(700 - 104, 10), test.shown);
  }
}

TEST(BlockingSequence, AFailedStepEndsTheShowButNotTheStory) {
  FirstGame game;
  TableRoom room(game, TableRoom::plain());
  ASSERT_TRUE(room.load());

  BlockingSequence beat = room.sequence();
  EXPECT_TRUE(beat.say(1).completed());
  // The plain room has no layer 7, so this step fails. The line after it is skipped, but the
  // commit still sets the flag, and the chain reports that it did not complete.
  EXPECT_FALSE(beat.layerFrames(7, AnimationFrameRange(3, 75)).say(2).commit(kMousetrap, 2).completed());
  EXPECT_EQ(room.said, Texts{"Line 1/0"});
  EXPECT_EQ(room.flag(kMousetrap), 2);
  EXPECT_EQ(game.takeWarnings(), Texts{"Scene 7080 has no layer 7"});
}

// Leaving waits for the sound, though for half a second at most: 300 ms for the short one, 500 for
// the long and for the looping one. A load or quit after 100 ms ends the wait, and the room is
// then not left for 7072.
TEST(BlockingSequence, ADoorIsHeardBeforeTheRoomIsLeft) {
  constexpr uint8 kShort = 3, kLong = 4;
  const struct {
    const char *name;
    std::function<void(BlockingSequence)> leave;
    std::function<void(FirstGame &)> interrupt;
    uint32 millis;
    uint16 leadsTo;
  } cases[] = {
      {"short", [](auto steps) { steps.sound(kShort).commit(kMousetrap).leaveTo(7072); }, {}, 300, 7072},
      {"long", [](auto steps) { steps.sound(kLong).leaveTo(7072); }, {}, 500, 7072},
      {"hum", [](auto steps) { steps.loopingSound(kShort).leaveTo(7072); }, {}, 500, 7072},
      {"load", [](auto steps) { steps.sound(kLong).leaveTo(7072); },
       [](FirstGame &game) { game.engine().requestSceneRestart(); }, 100, TableRoom::kState},
      {"quit", [](auto steps) { steps.sound(kLong).leaveTo(7072); }, [](FirstGame &game) { game.engine().quitGame(); },
       100, TableRoom::kState},
  };
  for (const auto &c : cases) {
    SCOPED_TRACE(c.name);
    FirstGame game;
    // At 11025 samples a second the short sound lasts 0.3 seconds and the long one a whole second.
    game.data().set("RESOURCE.S07", soundBankOf(1000, {{kShort, Bytes(11025 * 3 / 10)}, {kLong, Bytes(11025)}}));
    TableRoom room(game, TableRoom::plain());
    ASSERT_TRUE(room.load());
    if (c.interrupt) game.script().wait(100).call([&] { c.interrupt(game); });

    const uint32 start = game.system().millis(), frames = game.system().framesShown;
    c.leave(room.sequence());
    EXPECT_NEAR(game.system().millis() - start, c.millis, 10);
    // The screen has to keep being drawn during the wait, about one frame every 10 ms, so 300 ms
    // give 30.
    EXPECT_NEAR(game.system().framesShown - frames, c.millis / 10, 1);
    EXPECT_EQ(room.mainFlowState(), c.leadsTo);
  }
}

}  // namespace
