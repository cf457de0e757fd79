// Plays every file of this folder alone.
#include "tests/support/walkthrough.h"

#include <gtest/gtest.h>

namespace Kestravel {
namespace {

class WalkthroughFile : public testing::TestWithParam<Common::String> {};

TEST_P(WalkthroughFile, IsPlayedAlone) { Walkthrough::playWithEachSeed({Walkthrough(GetParam())}); }

INSTANTIATE_TEST_SUITE_P(, WalkthroughFile, testing::ValuesIn(Walkthrough::names()),
                         [](const auto &test) { return test.param; });

}  // namespace
}  // namespace Kestravel
