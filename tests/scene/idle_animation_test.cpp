/*
 * Steps idle animations, layer loops and frame tracks through simulated time and compares the
 * frames they show with strings written out by hand. The fixture's run() advances a figure and
 * logs its pose after each tick, while the listener adds marks for sound events to the same log,
 * so one string holds both in order. Random behaviour is pinned down by chances that leave no
 * choice, or by counts over many ticks.
 */
#include <gtest/gtest.h>

#include <set>
#include <utility>

#include "host/system/virtual_system.h"
#include "scene/animation/scene_figures.h"

namespace Kestravel {
namespace {

struct Idling : testing::Test {
  // One digit a tick; before it '<' where a sound starts, '>' where one ends.
  Common::String run(RandomIdleAnimation &figure, int ticks) {
    while (ticks-- > 0) {
      const uint8 position = figure.advance(100, random);
      log += std::to_string(position);
    }
    // Emptied for the next run. Marks logged between runs, as by hold(), stay and open the next
    // string.
    return std::exchange(log, "");
  }

  VirtualSystem system;
  Common::RandomSource random{"idling"};
  Common::String log;
  const IdleListener listener = [this](const IdleState &, IdleEvent event) {
    if (event != IdleEvent::kEntered) log += event == IdleEvent::kSoundStarts ? '<' : '>';
  };
};

TEST_F(Idling, StatesFollowTheirTable) {
  // A figure stands on the first pose of state 0 before the first tick, so {1, 3, 1} logs 2 and 3,
  // and {6, 4, 2} then runs backwards as 654. A chance is one in so many, then a state: {0, 1} is
  // never taken, and {1, 2} is certain, so {1, 1} is not reached. A looping sound ends with its
  // state; a state that follows itself, as in the last row, does not start its sound again.
  const std::pair<Common::Array<IdleState>, const char *> kCases[] = {
      {{{1, 3, 1}, {6, 4, 2}, {0, 0, 2}}, "23654000"},
      {{{1, 2, 1, {}, 3}, {0, 0, 1}}, "21212000"},
      {{{0, 0, 0, {{{0, 1}, {1, 2}, {1, 1}}}}, {7, 7, 0}, {3, 4, 0}}, "34034034"},
      {{{0, 0, 1}, {.first = 1, .last = 2, .next = 0, .millis = 300}}, "11122201"},
      {{{0, 0, 1}, {.first = 1, .last = 3, .next = 0, .loops = 2, .sound = 9, .soundAt = 2}}, "1<231<2301"},
      {{{0, 0, 1}, {.first = 1, .last = 2, .next = 0, .loops = 2, .sound = 9, .soundLoops = true}}, "<1212>0<121"},
      {{{0, 0, 1}, {.first = 5, .last = 5, .next = 1, .sound = 9}}, "<55555555"},
  };
  for (const auto &[states, expected] : kCases) {
    RandomIdleAnimation figure(states, 100, listener);
    EXPECT_EQ(run(figure, 8), expected);
  }
}

TEST_F(Idling, RunsAndChancesVary) {
  constexpr IdleState kStates[] = {{0, 0, 0, {{{10, 1}}}}, {1, 1, 0, {}, 2, 2}};
  RandomIdleAnimation figure(kStates, 100);
  const Common::String ticks = run(figure, 13'000);
  // State 0 is left with a chance of one in ten, so it lasts ten ticks on average, and state 1
  // lasts two to four, three on average: 3000 ones in 13,000 ticks.
  EXPECT_NEAR(std::ranges::count(ticks, '1'), 3000, 300);
  for (const char *some : {"0110", "01110", "011110"}) EXPECT_NE(ticks.find(some), ticks.npos) << some;
  for (const char *never : {"010", "11111"}) EXPECT_EQ(ticks.find(never), ticks.npos) << never;
}

TEST_F(Idling, SettlesWithoutChancesOrRunsAndIsHeldThere) {
  constexpr IdleState kStates[] = {
      {0, 0, 0, {{{1, 1}}}}, {.first = 1, .last = 3, .next = 2, .loops = 9, .sound = 9, .soundLoops = true}, {5, 5, 0}};
  RandomIdleAnimation figure(kStates, 100, listener);
  EXPECT_EQ(run(figure, 2), "<12");
  figure.settle();
  // The run in progress goes on to 3, its other loops are dropped, the sound ends, and pose 0 then
  // ignores its one in one chance.
  EXPECT_EQ(run(figure, 6), "3>50000");
  EXPECT_TRUE(figure.held());

  figure.resume();
  EXPECT_EQ(run(figure, 2), "<12");
  figure.hold();
  EXPECT_EQ(run(figure, 2), ">22");
}

TEST_F(Idling, StillSettlesWhenALineEndsInAnotherPose) {
  constexpr IdleState kStates[] = {{0, 0, 0}, {1, 3, 0}, {5, 5, 2}};
  RandomIdleAnimation figure(kStates, 100);
  figure.enter(1);
  figure.settle();
  figure.enter(2);
  EXPECT_EQ(run(figure, 2), "55");
  EXPECT_TRUE(figure.held());
}

TEST_F(Idling, FiguresAndLoopsObeyFlagsSpeechAndScripts) {
  constexpr StoryFlag kAwake = kMachineRuns;
  constexpr IdleState kWaking[] = {{1, 4, 0}}, kSleeping[] = {{7, 8, 0}};
  const IdleFigure rows[] = {{0, 100, kWaking, {kAwake}}, {0, 100, kSleeping}};
  const SceneLayerSpec specs[] = {{.frames = 9}, {.frames = 4, .frame = 1, .loopMillis = 100, .loopsWhen = {kAwake}}};
  SceneLayerStack layers;
  layers.configure(specs);
  bool awake = false, talks = false;
  SceneFigures figures(
      layers, specs, rows, [&](When when) { return when.flag == kNoFlag || awake; }, listener);
  // Both layers in one number: 81 is frame 8 on layer 0 and frame 1 on layer 1.
  const auto pass = [&] {
    figures.advance(100, random, [&](uint8) { return talks; });
    return 10 * layers.layerFrame(0) + layers.layerFrame(1);
  };

  EXPECT_EQ(pass(), 81);
  awake = true;
  EXPECT_EQ(pass(), 22);
  talks = true;
  // Speech stops the figure at 2, while the loop goes on to 3 and then returns to 1, its starting
  // frame.
  EXPECT_EQ(pass(), 23);
  talks = false;
  EXPECT_EQ(pass(), 31);
  figures.idle(0).hold();
  layers.setLayerFrame(0, 5);
  EXPECT_EQ(pass(), 52);
  awake = false;
  EXPECT_EQ(pass(), 51) << "the row that takes over waits for the script";
  figures.idle(0).resume();
  EXPECT_EQ(pass(), 81);
}

TEST_F(Idling, TracksLoopBounceAndNeverRepeat) {
  SceneLayerStack layers;
  for (int i = 0; i < 3; ++i) layers.addLayer({.frames = 9});
  RealtimeAnimationTracks tracks(layers);
  tracks.addRange(0, 100, 2, 4);
  tracks.addPingPong(1, 100, 2, 4);
  tracks.addRandom(2, 100, 5, 6);
  Common::String shown[3];
  for (int tick = 0; tick < 8; ++tick) {
    EXPECT_FALSE(tracks.advance(60, random));
    // The 60 ms are kept and added to these 40, which completes the 100 ms of a frame.
    EXPECT_TRUE(tracks.advance(40, random));
    for (int i = 0; i < 3; ++i) shown[i] += std::to_string(layers.layerFrame(i));
  }
  EXPECT_EQ(shown[0], "34234234");
  EXPECT_EQ(shown[1], "34323432");
  EXPECT_EQ(shown[2], "65656565");
}

TEST_F(Idling, APairTakesTurns) {
  AlternatingRandomFramePair pair(0, 8, true);
  std::set<int> first, second;
  for (int tick = 0; tick < 500; ++tick) {
    const AlternatingRandomFramePair before = pair;
    pair.advance(random);
    // The two never change in the same tick, and in ticks 0 to 10 the first must stand still.
    EXPECT_TRUE(pair.frameA() == before.frameA() || (tick > 10 && pair.frameB() == before.frameB()));
    first.insert(pair.frameA());
    second.insert(pair.frameB());
  }
  EXPECT_EQ(first, (std::set{0, 1, 2, 3}));
  EXPECT_EQ(second, (std::set{8, 9, 10, 11}));
}

}  // namespace
}  // namespace Kestravel
