// The ward and the bathroom, off the path of the walk-through.
#include "tests/support/room_cases.h"
#include "tests/support/second_game.h"
#include "velmora/chapter1/ward_films.h"
#include "velmora/inventory/hospital_items.h"

namespace Kestravel::Velmora {
namespace {

using namespace HospitalItem;
using testing::ElementsAre;

// clang-format off
const RoomCase kCases[] = {
    {.room = 2020, .name = "TheWayOutMustBeNoticedFirst", .steps = "u8", .says = "Line 28/0"},
    {.room = 2020, .name = "ABlankChartFoolsNobody", .items = {kBlankChart}, .steps = "16>9", .says = "Line 34/0"},
    {.room = 2020, .name = "TheChartWaitsForTheDecoy", .items = {kPatientsChart}, .steps = "6>10", .says = "Line 31/0"},
    {.room = 2020, .name = "TheDecoyNeedsItsWig", .items = {kHead, kSecondDecoyPart, kDecoyPart},
     .steps = "17>19, 14>19", .says = "Line 36/2, Line 36/6"},
    {.room = 2020, .name = "TheDecoyNeedsAllItsParts", .given = [](Story &s) { s.hospitalItems.headWig = 1; },
     .items = {kHead, kSecondDecoyPart}, .steps = "17>19", .says = "Line 36/1"},
    {.room = 2020, .name = "NoEscapeBeforeTheClueIsSolved", .given = [](Story &s) { s.hospital.visitSeen = 1; },
     .items = {kSyringeFilling, kFilledSyringe}, .steps = "18>12", .says = "Line 37/1"},
    {.room = 2020, .name = "NoEscapeWithoutTheSyringe",
     .given = [](Story &s) { s.hospital.visitSeen = s.hospital.clueSolved = 1; },
     .items = {kSyringeFilling}, .steps = "18>12", .says = "Line 37/0"},
    {.room = 2021, .name = "TheGlassDoesNotStayFullIn2020", .given = [](Story &s) { s.hospitalItems.water = kGlassFull; },
     .entering = true, .sets = [](Story &s) { s.hospitalItems.water = kGlassUsed; }},
    {.room = 2080, .name = "TheCabinetGivesItsPenOnce", .steps = "u1, u1",
     .sets = [](Story &s) { s.hospital.cabinetOpened = 1; }, .gains = {kChartPen},
     .says = "Line 1/3, Line 1/1, Line 1/2"},
    {.room = 2080, .name = "TheGlassIsFilledOnce", .items = {kGlass}, .steps = "13>2, 13>2",
     .sets = [](Story &s) { s.hospitalItems.water = kGlassFull; }, .says = "Line 4/0, Line 4/1"},
    {.room = 2080, .name = "NoVisitForTheDecoyAlone", .given = [](Story &s) { s.hospital.decoyInBed = 1; },
     .entering = true},
};
// clang-format on
PLAY_ROOM_CASES(Hospital, kCases);

TEST(VelmoraRoom2020, ANewGameBeginsWithTheFilmAndThePlayersFirstWords) {
  SecondGame game;
  game.start();
  EXPECT_EQ(game.room(), 2020);
  EXPECT_TRUE(game.scene().playingVideo());
  EXPECT_THAT(game.inventory().items(), ElementsAre(1, 2, 3, 4));
  EXPECT_EQ(game.inventory().takeNewItem(), 0);

  game.scene().skipVideo();
  game.spoken.clear();
  game.settle();
  EXPECT_THAT(game.spoken, ElementsAre("Line 0/0", "Line 0/1", "Line 0/2", "Line 0/3"));
  EXPECT_EQ(game.actor(), Common::Point(1075, 599));
}

TEST(VelmoraRoom2020, TheSecondCutOfTheEscapeFindsEachRangeInItsOwnFile) {
  Common::Array<std::array<int, 3>> ranges;  // of film 2: part, first and last frame
  FilmRow loaded{};
  for (const FilmRow &row : cutFilm(WardFilm::kEscape, true)) {
    if (row.op == FilmOp::kLoad) loaded = row;
    if (row.op == FilmOp::kPlay && loaded.a == 2) ranges.push_back({std::max<int>(loaded.b, 1), row.a, row.b});
  }
  const decltype(ranges) expected{{1, 0, 100}, {1, 101, 199}, {3, 0, 200}, {3, 201, 519}, {3, 0, 519}, {4, 0, 99}};
  EXPECT_EQ(ranges, expected);
}

}  // namespace
}  // namespace Kestravel::Velmora
