/*
 * Checks how a boot parameter and an edition become a start of the game: the opening scenes that
 * play, the gameplay state that follows and the story flags that go with it. Plans are made from a
 * small chain of scenes built for the test, and late scenes are compared with a fresh state so
 * that only the differences need listing. New games are drawn under a series of seeds. The
 * `FirstGame` objects are never played here; they collect the warnings and hold the seed.
 */
#include "core/boot.h"

#include <gtest/gtest.h>

#include <set>

#include "core/items.h"
#include "tests/support/first_game.h"

namespace Kestravel {
namespace {

TEST(Boot, TheParameterChoosesWhereTheOpeningBegins) {
  using enum BootEdition;
  constexpr auto kAll = OpeningScene::kAllEditions;
  constexpr auto kEnding = OpeningScene::kSpanishDemoEnding;
  // Both demos leave out 9110. The two endings are in no normal opening and play only when the
  // Spanish demo names them; the other demo warns about 255 and starts normally.
  const OpeningScene chain[] = {{9000, kAll},   {9010, kAll},   {9100, kAll},
                                {9050, kAll},   {9120, kAll},   {9110, OpeningScene::kNotInDemo},
                                {255, kEnding}, {9001, kEnding}};
  const Common::Array<int> whole = {9000, 9010, 9100, 9050, 9120, 9110};
  const struct {
    int param;
    BootEdition edition;
    Common::Array<int> opening;
    int gameplayParam = 0;
    Common::Array<Common::String> warnings = {};
    bool storyFollows = true;
  } cases[] = {
      {0, kFull, whole},
      {0, kSpanishDemo, {9000, 9010, 9100, 9050, 9120}},
      {9050, kFull, {9050, 9120, 9110}},
      {9110, kDemo, {}},
      {9030,
       kFull,
       {9010, 9100, 9050, 9120, 9110},
       0,
       {"Scene 9030 requires the preceding scene; starting from scene 9010 instead"}},
      {255, kSpanishDemo, {255}, 0, {}, false},
      {9001, kSpanishDemo, {9001}, 0, {}, false},
      {255, kDemo, {9000, 9010, 9100, 9050, 9120}, 0, {"Unsupported Kestravel boot parameter 255; starting normally"}},
      {7000, kFull, {}, 7000},
      {65535, kFull, {}, 65535},
      {12345, kFull, whole, 0, {"Unsupported Kestravel boot parameter 12345; starting normally"}},
      {65536 + 7000, kFull, whole, 0, {"Unsupported Kestravel boot parameter 72536; starting normally"}},
  };
  // One game serves all cases, so the warnings must be taken in every round or the next case would
  // find them.
  FirstGame game;
  for (const auto &c : cases) {
    SCOPED_TRACE(c.param);
    // The last case gives 72536, which cut to 16 bits would be 7000, a valid state. It must be
    // refused whole, while 65535 still passes.
    const BootPlan plan = planBoot(c.param, c.edition, chain);
    Common::Array<int> opening;
    for (const OpeningScene &scene : plan.opening) opening.push_back(scene.number);
    EXPECT_EQ(opening, c.opening);
    EXPECT_EQ(plan.gameplayParam, c.gameplayParam);
    EXPECT_EQ(plan.storyFollows, c.storyFollows);
    EXPECT_EQ(game.takeWarnings(), c.warnings);
  }
}

TEST(Boot, LateScenesGetTheFlagsThatLeadThere) {
  using Changes = std::map<int, int>;
  const Changes pastLabyrinth = {{206, 1}, {207, 2}, {208, 71}, {209, 2}, {210, 1}, {211, 1}, {214, 0}, {222, 1}};
  const std::map<int, Changes> cases = {
      {2050, {}},
      {2070, {{206, 1}, {207, 1}, {208, 71}}},
      {2080, pastLabyrinth},
      {2090, pastLabyrinth},
      {2100, pastLabyrinth},
      {2110, pastLabyrinth},
      {5130, {{121, 1}, {366, 2}}},
  };
  // The base of the comparison already has Duz's items, so bytes touched by handing them out do
  // not show up as changes.
  GameplayState start;
  start.initializeDuzInventoryItems(false);
  for (const auto &[param, expected] : cases) {
    GameplayState state;
    prepareGameplayStateForBootParam(state, param, true);
    Changes changes;
    for (unsigned n = 0; n < kStoryByteCount; ++n) {
      // Compares with the fresh state and not with zero, so a cleared byte counts too: 214 begins
      // at 2 and is listed with 0.
      if (state.storyBytes[n] != start.storyBytes[n]) changes[n] = state.storyBytes[n];
    }
    EXPECT_EQ(changes, expected) << param;
    EXPECT_EQ(state.mainFlowState, param);
    // Shows that the items were handed out along with the flags.
    EXPECT_EQ(state.inventorySlotForItem(kOwnerDuz, DuzItem::kSuitcase), 4);
  }
}

TEST(Boot, NewGamesDrawTheGuardsAnswers) {
  FirstGame game;
  std::set<int> drawn;
  for (int seed = 0; seed < 20; ++seed) {
    // The seed must be set before the new state is made, since the guard's answer is drawn there.
    game.config().setForThisRun("random_seed", std::to_string(seed));
    GameplayState state;
    // Odd seeds start the demo, even ones the full game, so each gets ten of the twenty draws.
    const bool demo = seed % 2;
    initializeNewGameState(state, demo);
    drawn.insert(state.flag(kGuardAnswer3));
    EXPECT_EQ(state.flag(kBridgeOpen), demo);
    EXPECT_EQ(state.flag(kThrownItem), demo);
  }
  // All three answers must turn up among the draws, and nothing else.
  EXPECT_EQ(drawn, (std::set{0, 1, 2}));
}

}  // namespace
}  // namespace Kestravel
