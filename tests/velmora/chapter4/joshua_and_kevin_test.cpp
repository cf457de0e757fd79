// The stories of Joshua's place, the workshop and the hotel.
#include "tests/support/room_cases.h"
#include "velmora/chapter4/melody.h"
#include "velmora/chapter4/town_story.h"
#include "velmora/inventory/town_items.h"

namespace Kestravel::Velmora {
namespace {

using namespace TownItem;
using Common::Point;
using testing::ElementsAre;
using testing::ElementsAreArray;

void deviceRuns(Story &s) { s.town.joshuaIntroduced = s.town.deviceRunning = 1; }

void loaderWanted(Story &s) {
  s.town.catapultState = kFiredEmpty;
  s.town.room6190VisitState = kAfterShot;
  s.town.sushiAnswer26Heard = 1;
}

// clang-format off
const RoomCase kCases[] = {
    {.room = 6270, .name = "JoshuaLivesHere", .entering = true,
     .sets = [](Story &s) { s.town.tallViewSeen = 1; }, .says = "Line 0/0, Line 0/1", .leavesTo = 6291},

    {.room = 6290, .name = "JoshuaTakesNoStrapThatHeHasNotAskedFor", .items = {kStrap}, .steps = "11>8, 11>5",
     .says = "Remark 25, Line 19/0"},
    {.room = 6290, .name = "AStrapWithoutItsFittingIsRefused", .given = [](Story &s) { s.town.joshuaAnswer11Heard = 1; },
     .items = {kStrap}, .steps = "11>13, 11>5",
     .sets = [](Story &s) { s.town.item11TriedAtDevice = s.townItems.item11State = 1; }, .says = "Line 19/1, Line 19/2"},
    {.room = 6290, .name = "AddressingJoshuaHandsOverTheWrench",
     .given = [](Story &s) { s.town.item11WithJoshua = s.town.item11Discussed = 1; }, .items = {kWrench},
     .steps = "u8, u2",
     .sets = [](Story &s) { s.town.item11WithJoshua = s.town.item10WithJoshua = 2; s.town.joshuaRoomLeftToMap = 1; },
     .loses = {kWrench}, .leavesTo = 6350},
    {.room = 6290, .name = "TheStrapAloneIsNotBuiltIn", .given = [](Story &s) { s.town.item11WithJoshua = 1; },
     .steps = "u2", .sets = [](Story &s) { s.town.joshuaRoomLeftToMap = 1; }, .leavesTo = 6350},
    {.room = 6290, .name = "ThePartNeedsItsFitting", .given = [](Story &s) { s.townItems.item24Worked = 1; },
     .items = {kDevicePart}, .steps = "24>5", .says = "Line 25/0"},
    {.room = 6290, .name = "LeavingTheKeyboardEarlyIsNotAppraised", .given = deviceRuns, .steps = "u3, u23, u27, l5",
     .says = "Line 4/0, Line 80/8, 1: Line 90/8, 1: Line 30/0, Line 30/16, 1: Line 30/18, Line 7/3"},
    {.room = 6290, .name = "AWrongMelodyIsAppraised", .given = deviceRuns,
     .steps = "u3, u20, u21, u22, u23, u24, c16, l5", .sets = [](Story &s) { s.town.melodyReviewed = 1; },
     .says = "Line 4/0, Line 80/8, 1: Line 90/8, 1: Line 30/0, Line 30/1, 1: Line 30/2, 1: Line 30/6, 1: Line 30/12, "
             "Line 30/16, 1: Line 30/18, Line 7/3"},
    {.room = 6290, .name = "ASecondTryMaySucceed", .given = deviceRuns,
     .steps = "u8, c8, u26, u22, u25, u21, u23, c15, u23, u21, u25, u22, u26",
     .sets = [](Story &s) { s.town.melodyReviewed = s.town.melodyAccepted = 1; }, .leavesTo = 6280},
    {.room = 6290, .name = "JoshuasPlaceHidesTwoThings", .given = [](Story &s) { s.town.melodyAccepted = 1; },
     .steps = "u6, u6", .sets = [](Story &s) { s.town.hotspot6ItemsTaken = 1; },
     .gains = {kFirstFindAtJoshuas, kSecondFindAtJoshuas},
     .says = "Line 10/1, Line 10/2, Line 10/3, Line 10/4, Line 10/5"},

    {.room = 6302, .name = "KevinGreetsOnlyAtTheDoor", .entering = true, .says = ""},
    {.room = 6300, .name = "KevinForbidsTheLoader", .given = loaderWanted, .steps = "u5, u5",
     .sets = [](Story &s) { s.town.loaderUsed = 1; },
     .says = "Line 4/1, 1: Line 4/13, 1: Line 4/2, Line 4/3, 1: Line 4/4, Line 4/5, Line 4/6"},
    {.room = 6300, .name = "WithoutKevinTheCatapultIsLoadedAndFired",
     .given = [](Story &s) { loaderWanted(s); s.town.kevinLeft = 1; }, .steps = "u5, u5, u8, u5, u8",
     .sets = [](Story &s) { s.town.catapultState = kFiredLoaded; s.town.catapultLoadPlaced = s.town.loaderUsed = 1; },
     .says = "Line 4/7, Line 4/8, Line 4/9, Line 4/10, Line 4/11, Line 10/8, Line 10/1, Line 10/9, Line 4/12, Line 10/7"},
    {.room = 6300, .name = "TheWrenchIsThrownOnceAndOnlyAfterAsking", .given = [](Story &s) { s.town.item11Discussed = 1; },
     .steps = "u11, u13, c5, c13, c16, c7, u11, u11",
     .sets = [](Story &s) { s.town.wrenchState = 2; s.town.saloonStreetObjectState = 1; },
     .says = "Line 16/1, Line 80/0, 1: Line 90/0, Line 80/5, 1: Line 90/5, Line 80/13, 1: Line 90/13, Line 80/16, "
             "1: Line 90/16, Line 80/7, 1: Line 90/7, Line 16/3, Line 16/4, 1: Line 16/5, Line 16/6, 1: Line 16/7, "
             "1: Line 16/8, Line 16/9, Line 16/2"},
    {.room = 6300, .name = "ThePartIsFinishedInThreeShowings", .given = [](Story &s) { s.town.partExplained = 1; },
     .items = {kUnfinishedPart, kFirstAddition, kSecondAddition}, .steps = "29>13, 29>13, 29+32, 29>13, 4+29, 29>13",
     .sets = [](Story &s) { s.town.stage0Advice = s.town.stage1Advice = s.town.kevinWorkDone = 1; s.townItems.item29Stage = 2; },
     .gains = {kDevicePartFitting, kDevicePart, kSecondDevicePart, kThirdDevicePart},
     .loses = {kUnfinishedPart, kSecondAddition}},
    {.room = 6300, .name = "TheWorkbenchNeedsKevinsLeave", .items = {kBucket}, .steps = "23>10",
     .sets = [](Story &s) { s.town.workbenchUsed = 1; }, .says = "Line 26/1"},
    {.room = 6300, .name = "KevinGivesHisTipBeforeHeLeaves", .given = [](Story &s) { s.town.loaderUsed = 1; },
     .items = {kGiftForKevin}, .steps = "13>13, u16",
     .sets = [](Story &s) { s.town.kevinLeft = s.town.kevinTipHeard = s.town.benchItemTaken = 1; s.town.loaderUsed = 0; },
     .gains = {kLighter}, .loses = {kGiftForKevin},
     .says = "Line 28/0, Line 28/1, 1: Line 28/2, Line 28/3, 1: Line 28/4, 1: Line 28/9, 1: Line 28/10, 1: Line 28/5, "
             "Line 28/6, Line 28/11, 1: Line 90/16, Line 80/15, 1: Line 90/15, Line 28/12, 1: Line 90/7, Line 28/7, "
             "Line 28/8, Line 23/0, Line 23/1"},

    {.room = 6370, .name = "SushiIsAskedAboutTheBackDoor",
     .given = [](Story &s) { s.town.sushiMet = s.town.backDoorNoticed = 1; }, .entering = true,
     .steps = "c19, c28, c31, c17, c25, c20",
     .sets = [](Story &s) { s.town.streetEncounterSeen = s.town.sushiAnswer19Heard = 1; }, .leavesTo = 6222},
};
// clang-format on
PLAY_ROOM_CASES(JoshuaAndKevin, kCases);

TEST(Melody6290, IsAppraisedByItsNotesAndTheirPlaces) {
  const std::pair<Melody, Common::Array<uint8>> kAppraisals[] = {
      {{0, 4, 1, 3, 5}, {2, 5, 12}},  {{3, 0, 4, 1, 5}, {2, 6, 12}},     {{3, 1, 0, 4, 5}, {2, 7, 13}},
      {{3, 1, 5, 0, 4}, {2, 9, 13}},  {{3, 1, 5, 6, 0}, {3, 8, 13}},     {{3, 1, 5, 6, 2}, {4, 8, 14}},
      {{3, 1, 5, 2, 0}, {3, 11, 14}}, {{6, 2, 5, 1, 3}, {4, 6, 19, 13}},
  };
  for (const auto &[melody, lines] : kAppraisals)
    EXPECT_THAT(appraiseWrongMelody(melody), ElementsAreArray(lines)) << testing::PrintToString(melody);
}

using JoshuaAndKevinRooms = RoomTest;

TEST_F(JoshuaAndKevinRooms, In6290AKeyTakesItsTimeAndIsPlayedOnce) {
  deviceRuns(bench.state);
  arrive(6290);
  use(3);
  VelmoraRoomScene &scene = bench.scene();
  EXPECT_FALSE(scene.canSave());
  const Point highest = *bench.pointOn(26), lowest = *bench.pointOn(20);
  EXPECT_EQ(scene.actionCaption(26, VelmoraVerb::kLook, 0), U"Play seventh key");

  bench.drawEvery = 4;
  bench.audio.stopEffect(0);
  scene.click(highest, VelmoraVerb::kLook, 0);
  bench.play(1439);
  EXPECT_FALSE(bench.audio.effectPlaying(0));
  bench.frame(1);
  EXPECT_TRUE(bench.audio.effectPlaying(0));
  scene.click(lowest, VelmoraVerb::kUse, 0);
  bench.play(719);
  EXPECT_TRUE(scene.busy());
  bench.frame(1);
  scene.click(highest, VelmoraVerb::kUse, 0);
  EXPECT_FALSE(scene.busy());
  EXPECT_EQ(scene.hotspotAt(highest), 29);
  EXPECT_EQ(scene.hotspotAt(lowest), 20);
}

TEST_F(JoshuaAndKevinRooms, In6290TheDeviceHumsFromItsStartUntilTheMelody) {
  bench.state.town.joshuaIntroduced = 1;
  bench.state.townItems.item24Worked = 2;
  bench.state.items = {kDevicePart};
  bench.drawEvery = 16;
  arrive(6291);
  use(5, kDevicePart);
  EXPECT_EQ(bench.audio.loopOn(1), (VelmoraAudio::Loop{78, 178}));
  follow("u23, u21, u25, u22, u26");
  EXPECT_FALSE(bench.audio.effectPlaying(1));
  EXPECT_EQ(bench.audio.musicCue(), 30);
}

TEST_F(JoshuaAndKevinRooms, In6290TheFindsAreWalkedToForAUseAndOnlyAfterTheMelody) {
  bench.state.town.joshuaIntroduced = 1;
  arrive(6291);
  use(6);
  EXPECT_EQ(pose().first, Point(1363, 484));
  bench.state.town.melodyAccepted = 1;
  arrive(6291);
  look(6);
  EXPECT_EQ(pose().first, Point(1363, 484));
  use(6);
  EXPECT_EQ(pose().first, Point(1396, 293));
}

TEST_F(JoshuaAndKevinRooms, In6300TheSpentCatapultIsNotWalkedToAfterAnyEntrance) {
  bench.state.town.catapultState = kFiredEmpty;
  arrive(6303);
  EXPECT_THAT(use(8), ElementsAre("Line 10/7"));
  EXPECT_EQ(pose().first, Point(719, 359));
}

}  // namespace
}  // namespace Kestravel::Velmora
