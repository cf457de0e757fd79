#include "host/common/types.h"

#include <gtest/gtest.h>

using Common::Rect;

TEST(Rect, ClipCutsConstrainMovesExtendGrows) {
  const Rect bounds(0, 0, 100, 50);
  const struct {
    Rect given, clipped, constrained, extended;
  } cases[] = {
      {{10, 10, 20, 20}, {10, 10, 20, 20}, {10, 10, 20, 20}, bounds},
      {{-5, 40, 15, 60}, {0, 40, 15, 50}, {0, 30, 20, 50}, {-5, 0, 100, 60}},
      {{200, 0, 210, 10}, {100, 0, 100, 10}, {90, 0, 100, 10}, {0, 0, 210, 50}},
  };
  for (const auto &c : cases) {
    Rect clipped = c.given, constrained = c.given, extended = c.given;
    clipped.clip(bounds);
    constrained.constrain(bounds);
    extended.extend(bounds);
    EXPECT_EQ(clipped, c.clipped);
    EXPECT_EQ(constrained, c.constrained);
    EXPECT_EQ(extended, c.extended);
  }
}
