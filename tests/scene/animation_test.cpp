/*
 * Checks how animations turn into lists of frames, how a player runs through them, and how layers
 * and palettes change meanwhile. Ranges and overlay specs give a FrameList with its events;
 * SceneAnimationPlayer shows its frames and asks a delegate to present, wait and handle events.
 * Stage is that delegate: it writes each call into a log, whose order the tests compare letter by
 * letter. The last tests cover layers, fades and colour cycling on their own.
 */
#include <gtest/gtest.h>

#include "scene/animation/animation_player.h"
#include "scene/animation/scene_layers.h"
#include "scene/picture/palette_effects.h"

namespace Kestravel {
namespace {

constexpr uint8 kMap[] = {7, 8, 9};

Common::String digits(const FrameList &list) {
  Common::String text;
  for (uint8 frame : list.frames) text += std::to_string(frame);
  return text;
}

// Ranges include both ends, while frameRange, transitions and plain counts leave out the upper
// one. Frames from 300 on do not fit the list and leave it empty.
TEST(FrameLists, RangesAndOverlaysListTheirFrames) {
  using Range = AnimationFrameRange;
  const auto six = [] { return ActionOverlaySpec(5, 6, 75); };
  // Holds count places in the finished order: reversed, place 3 holds frame 2, which gives
  // 5432210. A later hold, return or bookend replaces the one before, even if it has no effect
  // itself, as holdFrame(9) shows. With a map, an overlay lists places in the map and not the
  // mapped frames.
  const std::pair<FrameList, const char *> kCases[] = {
      {Range(5, 2, 75).frames(), "5432"},
      {Range(4, 75).holdFirstFrame().frames(), "00123"},
      {Range(2, 4, 75).returnToFirstFrame().frames(), "2342"},
      {Range(kMap, 75).holdFirstFrame().frames(), "7789"},
      {Range(0, 2, 75).repeatFrame(4).frames(), "444"},
      {Range(0, 75).holdFirstFrame().frames(), ""},
      {Range(300, 310, 75).frames(), ""},
      {AnimationTransition(2, 5, 0, 75).frames(), "2340"},
      {six().holdFirstFrame().frames(), "0012345"},
      {six().holdFrame(3).reverse().frames(), "5432210"},
      {six().bookendWithLastFrame().frames(), "5012345"},
      {six().reverse().bookendWithLastFrame().frames(), "5432105"},
      {six().holdFirstFrame().returnToFirstFrame().frames(), "0123450"},
      {six().bookendWithLastFrame().holdFrame(9).frames(), "012345"},
      {six().frameRange(2, 4).frames(), "23"},
      {six().startAt(10).frames(), ""},
      {ActionOverlaySpec(5, 20, kMap, 75).holdFirstFrame().frames(), "0012"},
      {ActionOverlaySpec(5, 0, 75).returnToFirstFrame().frames(), ""},
  };
  for (const auto &c : kCases) EXPECT_EQ(digits(c.first), c.second) << &c - kCases;
}

// Writes down what happens: a frame's number, 'e' for an event, 'p' for a present, '.' for a wait.
struct Stage : SceneAnimationPlayerDelegate {
  enum Input { kNothing, kEscape, kEnter, kQuit };

  // Quitting counts only from the second wait on, when the input arrives.
  bool animationPlaybackShouldStop() const override { return input == kQuit && waits >= 2; }
  void presentAnimationFrame() override { log += 'p'; }
  // True means that the wait was cut short. A key does this only if the animation may be skipped,
  // quitting in any case.
  bool waitForAnimationFrame(uint32, bool skippable) override {
    log += '.';
    return ++waits == 2 && input != kNothing && (skippable || input == kQuit);
  }
  bool consumeAnimationFastForwardRequest() override { return input == kEnter; }
  void handleAnimationFrameEvent(const AnimationFrameEvent &event, unsigned position, bool) override {
    // Events that change a layer are carried out on the stack and leave no mark; the log shows the
    // others, such as sounds.
    if (!applyLayerEvent(event, position, layers)) log += 'e';
  }

  Input input = kNothing;  // comes in the second wait
  int waits = 0;
  Common::String log;
  SceneLayerStack layers;
};

TEST(AnimationPlayer, EscapeDropsTheRestAndEnterAppliesIt) {
  const auto range = [] { return AnimationFrameRange(6, 3, 75).soundAt(4, 1); };
  const struct {
    AnimationFrameRange range;
    Stage::Input input;
    bool present, played;
    // Escape drops the remaining frames and their events and reports false. Enter still runs
    // through them without waiting and presents just the last one. On the way it carries out a
    // plain sound event but leaves out a resident one, so 4ee becomes 4e.
    const char *log;
  } kCases[] = {
      {range(), Stage::kNothing, false, true, "6.5.4e.3."},
      {range().noFinalFrameDelay(), Stage::kNothing, true, true, "6p.5p.4ep.3p"},
      {range(), Stage::kEscape, false, false, "6.5."},
      {range(), Stage::kEnter, true, true, "6p.5p.4e3p"},
      {range(), Stage::kEnter, false, true, "6.5.4e3p"},
      {range().residentSoundAt(4, 1), Stage::kNothing, false, true, "6.5.4ee.3."},
      {range().residentSoundAt(4, 1), Stage::kEnter, true, true, "6p.5p.4e3p"},
      {range().unskippable(), Stage::kEscape, false, true, "6.5.4e.3."},
      {range().unskippable(), Stage::kQuit, false, false, "6.5."},
      {AnimationFrameRange(0, 75), Stage::kNothing, true, false, ""},
  };
  for (const auto &c : kCases) {
    Stage stage;
    stage.input = c.input;
    const auto show = [&](uint8 frame) { stage.log += std::to_string(frame); };
    EXPECT_EQ(SceneAnimationPlayer(stage).playFrames(show, c.range.frames(), c.range.events(), c.present), c.played)
        << c.log;
    EXPECT_EQ(stage.log, c.log);
  }
}

TEST(AnimationPlayer, AnOverlayTakesOtherLayersAlongAndIsGoneAfterwards) {
  Stage stage;
  stage.layers.addLayer({.frames = 10});
  stage.layers.addLayer({.frames = 10, .visible = false});
  ActionOverlayPlayer overlay;
  Common::String seen;
  // Called for each position once its layer events are done, so it sees what would be on the
  // screen.
  const auto look = [&](unsigned position) {
    EXPECT_TRUE(overlay.replacesActor());
    EXPECT_EQ(overlay.stratum, SceneAnimationStratum::kActorLevel);
    seen += Common::format("%u:%u%u%u ", position, overlay.layer.frame(), stage.layers.layerFrame(0),
                           stage.layers.layerFrame(1));
  };
  const ActionOverlaySpec spec = ActionOverlaySpec(5, 5, 75)
                                     .holdFirstFrame()
                                     .startAt(1)
                                     .mappedLayerFrames(0, kMap, 2)
                                     .layerVisibleAt(4, 1, true)
                                     .visibleMappedLayerFrames(1, kMap, 2)
                                     .callEveryFrame(look);
  EXPECT_TRUE(SceneAnimationPlayer(stage).playOverlay(overlay, spec, true));
  // The held list is 001234, and startAt(1) leaves out its first place without renumbering the
  // rest. Layer 0 takes 7, 8 and 9 from position 2 on and then keeps 9. Layer 1 is hidden until
  // position 4, so it misses 7 and 8 and starts with 9.
  EXPECT_EQ(seen, "1:000 2:170 3:280 4:399 5:499 ");
  EXPECT_FALSE(overlay.isVisible());
}

TEST(SceneLayers, MapFramesAndHideWhatHasNone) {
  SceneLayerStack layers;
  const SceneLayerSpec specs[] = {{.frames = 10, .map = kMap, .frame = 1}, {.frames = 0}};
  layers.configure(specs);
  // Configured frames go through the map, so frame 1 shows descriptor 8. The frame set next is a
  // descriptor already and stays 5.
  EXPECT_EQ(layers.layer(0).descriptorIndex(), 8);
  layers.setLayerFrame(0, 5);
  // Setting the same frame again must not overwrite the previous descriptor, which would otherwise
  // become 5 as well.
  layers.setLayerFrame(0, 5);
  EXPECT_EQ(layers.layer(0).descriptorIndex(), 5);
  EXPECT_EQ(layers.layer(0).previousDescriptor(), 8);
  EXPECT_TRUE(layers.advanceLayerFrame(0, 6));
  EXPECT_FALSE(layers.advanceLayerFrame(0, 6));

  // A layer without frames stays hidden, and a layer that does not exist is no error.
  layers.showLayerAtFrame(1, 0);
  layers.showLayerAtFrame(2, 0);
  EXPECT_FALSE(layers.layerVisible(1));
  EXPECT_FALSE(layers.layerVisible(2));
}

TEST(PaletteFade, BrightColoursRiseFirstAndSinkLast) {
  using Colours = Common::Array<uint8>;
  const Colours full = {63, 40, 4, 200};
  const struct {
    PaletteFade::Direction direction;
    // A step changes a colour by 3. From black, 63 has risen ten times to 30, while 40 waits for
    // eight steps and has risen twice to 6. The value 200 could not get there by 22 steps of 3, so
    // the end values must be set outright.
    Colours afterTenSteps, end;
  } kCases[] = {{PaletteFade::kFromBlack, {30, 6, 0, 30}, full}, {PaletteFade::kToBlack, {33, 10, 0, 170}, Colours(4)}};
  for (const auto &c : kCases) {
    Colours palette = full;
    PaletteFade fade(c.direction, palette);
    int steps = 0;
    while (fade.step(palette)) {
      if (++steps != 10) continue;
      EXPECT_EQ(palette, c.afterTenSteps);
    }
    EXPECT_EQ(steps, 22);
    EXPECT_EQ(palette, c.end);
  }
  Colours black(4);
  // With nothing left to darken the fade is over at once, so no time is spent on a black screen.
  EXPECT_FALSE(PaletteFade(PaletteFade::kToBlack, black).step(black));
}

TEST(PaletteCycler, MovesItsColoursUpByOne) {
  Common::Array<uint8> palette = {0, 0, 0, 1, 1, 1, 2, 2, 2, 3, 4, 5, 6, 6, 6};
  // 150 ms hold one step of 100. Colours 1 to 3 move up by one, and the top one, 3 4 5, comes
  // round to place 1; colours 0 and 4 lie outside and stay.
  PaletteCycler({1, 3, 100}).advance(150, palette);
  EXPECT_EQ(palette, (Common::Array<uint8>{0, 0, 0, 3, 4, 5, 1, 1, 1, 2, 2, 2, 6, 6, 6}));
}

}  // namespace
}  // namespace Kestravel
