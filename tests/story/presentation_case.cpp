/*
 * Plays a presentation through the ways it can end: by itself, by Enter, by Escape, by quitting or
 * for lack of data. Each test prepares script or data first, then plays, then checks the flow
 * state. A normal end and a skipped one lead to the next state, while quitting and failing keep
 * the scene's own.
 */
#include "tests/story/presentation_case.h"

namespace Kestravel {

using ScreenProbe::isDark;

void Watched::expectEndIn(uint16 state) {
  EXPECT_EQ(game.state().mainFlowState, state);
  EXPECT_TRUE(isDark());
}

TEST_P(Watched, ToItsEnd) {
  EXPECT_EQ(game.millisToPlay(), row.millis);
  expectEndIn(row.nextState);
}

TEST_P(Watched, WithEnterAgainAndAgain) {
  game.script().skipping(true);
  EXPECT_LT(game.millisToPlay(), 500u);
  expectEndIn(row.nextState);
}

TEST_P(Watched, UntilEscape) {
  game.script().wait(1500).call([] { EXPECT_FALSE(isDark()); }).key(Common::kKeyEscape);
  EXPECT_LT(game.millisToPlay(), 1550u);
  expectEndIn(row.nextState);
}

TEST_P(Watched, UntilThePlayerQuits) {
  game.script().wait(1500).quit();
  EXPECT_LT(game.millisToPlay(), 1550u);
  expectEndIn(row.scene);
}

TEST_P(Watched, NotWithoutItsData) {
  // The empty last chunk fails the first attempt and the missing archive the second, which gives
  // the warnings their order.
  game.data().setChunk(row.archive, row.lastChunk, {});
  EXPECT_FALSE(game.play());
  game.data().remove(row.archive);
  EXPECT_FALSE(game.play());

  const Common::Array<Common::String> warnings = {
      Common::format("%s is missing %s chunk %d", row.archive, row.name, row.lastChunk),
      Common::format("Failed to read %s header", row.archive)};
  EXPECT_EQ(game.takeWarnings(), warnings);
  EXPECT_EQ(game.state().mainFlowState, row.scene);
  EXPECT_EQ(game.system().framesShown, 0u);
}

}  // namespace Kestravel
