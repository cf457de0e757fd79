// The office of the opening.
#include "opening/office_walker.h"
#include "tests/story/cutscenes/marked_office.h"

namespace Kestravel {
namespace {

using namespace MarkedOffice;

// clang-format off
const Transcript kOpening = {
    "0/0 Quill: frame 13, patch 16",
    "0/1 Duz outside: frame 16, patch 16",
    "0/2 Quill: frame 16, patch 16",
    "0/3 Duz: close-up B0",
    "1/0 Quill: close-up A1",
    "1/1 Duz: close-up B0",
    "1/2 Quill: frame 23, Duz 0",
    "1/3 Duz: close-up B0",
    "1/4 Quill: close-up A1",
    "1/5 Duz: close-up B0",
    "1/6 Quill: frame 23, Duz 0",
    "1/7 Zuz outside: frame 16, Duz 2",
    "1/16 Zuz: close-up C0",
    "1/8 Duz: close-up B1",
    "1/17 Zuz: close-up C1",
    "1/9 Zuz: close-up C0",
    "1/10 Quill: close-up A0",
    "1/11 Duz: close-up B0",
    "1/12 Zuz: close-up C1",
    "1/13 Duz: close-up B1",
    "1/14 Quill: frame 16, Duz 2, Zuz 5",
    "1/15 Zuz: close-up C0",
};
// clang-format on
INSTANTIATE_TEST_SUITE_P(Scene9100, OfficeScript,
                         testing::Values(Script{9100, 9100, kOpening, 42'600, 1000, 16'050, 32}));

// Effects that do not exist tell by their warnings which floor a foot came down on.
TEST(Scene9100, FootstepsSoundLikeTheFloorUnderThem) {
  // Rows 0 to 399 get colour 1 and those from 450 down colour 2; the band between gets neither.
  Graphics::ManagedSurface floor(kSceneWidth, kSceneHeight, Graphics::PixelFormat::createFormatCLUT8());
  floor.fillRect({0, 0, kSceneWidth, 400}, 1);
  floor.fillRect({0, 450, kSceneWidth, kSceneHeight}, 2);
  Bytes table(1536);
  // The effect for floor colour c is read at 1280 + c, so colour 1 sounds as 21 and colour 2 as
  // 22.
  table[1281] = 21;
  table[1282] = 22;

  Office office(9100);
  office.setChunk(2, fillRuns(floor));
  office.setChunk(3, table);
  office.setChunk(17, {});  // the opening does without it
  // Makes a condition for until() that holds while the subtitle is exactly this one line. It keeps
  // the pointer, so pass literals.
  const auto hears = [&](const char *line) {
    return [&office, line] { return office.presentation().voice().subtitle().lines == Transcript{line}; };
  };
  office.script().skipping(true).until(hears("Line 0/2")).skipping(false).until(hears("Line 0/3"));
  office.script().skipping(true).until(hears("Line 1/7")).skipping(false).until(hears("Line 1/16")).quit();
  ASSERT_TRUE(office.play());

  const Transcript warnings = office.takeWarnings();
  EXPECT_EQ(std::ranges::count(warnings, "Invalid RESOURCE.000 resident effect id 22"), 2) << "Duz, in one short line";
  EXPECT_EQ(std::ranges::count(warnings, "Invalid RESOURCE.000 resident effect id 21"), 5) << "half of Zuz's way";
}

TEST(OfficeWalker, GoesInStepsAndStopsAtTheEndOfHisWay) {
  // Time adds up across calls: 50 ms make no step yet, 10 more complete one of 60. That is a 70th
  // of 4200 ms, so x moves 583 / 70, about 8, and y 67 / 70, not yet a whole pixel.
  OfficeWalker walker({23, 24, {775, 468}, {192, 401}, 4200});
  EXPECT_FALSE(walker.advance(50));
  EXPECT_TRUE(walker.advance(10));
  EXPECT_EQ(walker.position(), Common::Point(767, 468));
  EXPECT_TRUE(walker.advance(5000));
  EXPECT_EQ(walker.position(), Common::Point(192, 401));
  EXPECT_FALSE(walker.advance(60));
}

}  // namespace
}  // namespace Kestravel
