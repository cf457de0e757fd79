// The stories of the rooms 6090, 6220 and 6280, and through them clicks, captions, maps and ambience.
#include "tests/support/room_cases.h"
#include "velmora/inventory/town_items.h"

namespace Kestravel::Velmora {
namespace {

using Common::Point;
using testing::ElementsAre;
using testing::IsEmpty;
using enum VelmoraVerb;

// The reference points into bench.state, so a test writes here before arriving and reads here what
// the room has changed.
struct TownRooms : RoomTest {
  VelmoraSaveState::Town &town = bench.state.town;
};

TEST_F(TownRooms, TheMelodyOpensThePlaceOfKevinsGift) {
  // Evaluated anew at each call. Hotspot 4 shows that one can stand in for another: once the
  // melody is accepted it reports as 2, and after the gift is taken as 3, while 2 itself then
  // reports 0.
  const auto hotspots = [&] { return Common::Array<int>{shownAs(2), shownAs(3), shownAs(4)}; };
  EXPECT_THAT(arrive(6280), ElementsAre("Line 0/0", "Line 0/1"));
  EXPECT_THAT(hotspots(), ElementsAre(0, 0, 0));
  bench.scene().click({100, 600}, kUse, 0);
  bench.settle();
  EXPECT_EQ(pose().first, Point(662, 516));

  town.melodyAccepted = 1;
  EXPECT_THAT(arrive(6280), IsEmpty());
  EXPECT_THAT(hotspots(), ElementsAre(2, 3, 2));
  EXPECT_THAT(use(2), ElementsAre("Line 3/0", "Line 3/1"));
  EXPECT_EQ(pose(), std::pair(Point(662, 546), 4));
  EXPECT_THAT(hotspots(), ElementsAre(0, 3, 3));
  EXPECT_TRUE(bench.inventory.contains(TownItem::kGiftForKevin));
  EXPECT_THAT(use(3, TownItem::kGiftForKevin), ElementsAre("Line 6/0"));
}

TEST_F(TownRooms, LoopingEffectsBelongToTheirRoom) {
  arrive(6280);
  EXPECT_EQ(bench.audio.musicCue(), 30);
  EXPECT_EQ(bench.audio.loopOn(1), (VelmoraAudio::Loop{38, 128, true}));
  town.streetEncounterSeen = 1;
  arrive(6221);
  EXPECT_FALSE(bench.audio.effectPlaying(1));
  EXPECT_EQ(bench.audio.musicCue(), 30);
  arrive(6223);
  // On arrival any cue from 12 to 16 is accepted. After stopAll() a loaded game starts with 11,
  // which lies outside that range, so loading does not choose its music as an arrival does.
  EXPECT_THAT(bench.audio.musicCue(), testing::AllOf(testing::Ge(12), testing::Le(16)));
  bench.audio.stopAll();
  bench.resume(6223);
  EXPECT_EQ(bench.audio.musicCue(), 11);
}

// Nothing is clicked here: entering alone speaks the five lines, leaves for 6370 and sets the
// pose. The arrival in 6221 that follows must not leave again, so the first visit counts for the
// street under its other room number too.
TEST_F(TownRooms, TheFirstVisitOfTheStreetEndsAtTheHotel) {
  EXPECT_THAT(arrive(6224), ElementsAre("Line 0/0", "Line 0/1", "1: Line 0/2", "Line 0/3", "1: Line 0/4"));
  EXPECT_EQ(leftTo(), 6370);
  EXPECT_EQ(pose(), std::pair(Point(125, 441), 7));
  EXPECT_TRUE(town.chapterStarted);

  arrive(6221);
  EXPECT_FALSE(bench.left());
  EXPECT_EQ(pose(), std::pair(Point(686, 474), 7));
}

TEST_F(TownRooms, TheStrapComesOffOnlyAfterALook) {
  town.streetEncounterSeen = 1;
  bench.state.items = {TownItem::kStrapTool};
  arrive(6220);
  EXPECT_EQ(bench.scene().actionCaption(8, kUse, 0), U"Use fastening");
  EXPECT_EQ(bench.scene().actionCaption(3, kUse, 0), U"Go to hotel");
  // Even the right tool gains nothing before a look. The look changes the caption of hotspot 8
  // from the fastening to the strap, and the same tool then works.
  use(8, TownItem::kStrapTool);
  EXPECT_EQ(pose(), std::pair(Point(275, 530), 0));
  EXPECT_FALSE(bench.inventory.contains(TownItem::kStrap));

  EXPECT_THAT(look(8), ElementsAre("Line 9/0"));
  EXPECT_EQ(pose(), std::pair(Point(293, 350), 7));
  EXPECT_EQ(bench.scene().actionCaption(8, kUse, 0), U"Take strap");
  EXPECT_THAT(use(8, TownItem::kStrapTool), ElementsAre("Line 11/0", "Line 11/1"));
  EXPECT_TRUE(bench.inventory.contains(TownItem::kStrap));
  EXPECT_THAT(look(8), ElementsAre("Line 9/2"));
}

TEST_F(TownRooms, DidirWantsHisGiftAndThenComesAlong) {
  town.kevinTipHeard = 1;
  bench.state.items = {TownItem::kGiftForDidir};
  const Said greeting = arrive(6090);
  // ASSERT rather than EXPECT, because back() must not be called on an empty list.
  ASSERT_EQ(greeting.size(), 15u);
  EXPECT_EQ(greeting.back(), "1: Line 0/14");

  EXPECT_THAT(use(4), ElementsAre("Line 81/8", "1: Line 91/0"));
  answer(5);
  EXPECT_THAT(answer(6), ElementsAre("Line 81/6", "1: Line 91/6"));
  answer(4);
  EXPECT_FALSE(bench.scene().busy());
  EXPECT_THAT(use(3), ElementsAre("Line 5/0"));
  EXPECT_THAT(use(3, TownItem::kGiftForDidir).at(0), testing::StartsWith("Remark"));

  EXPECT_EQ(use(4, TownItem::kGiftForDidir).size(), 7u);
  EXPECT_THAT(bench.inventory.items(), IsEmpty());
  use(4);
  answer(5);
  // The same answer 6 as before the gift was handed over; now 91/6 gives way to 91/8 and 81/7, and
  // the room is left for 6082.
  EXPECT_THAT(answer(6), ElementsAre("Line 81/6", "1: Line 91/8", "Line 81/7"));
  EXPECT_EQ(leftTo(), 6082);
}

TEST_F(TownRooms, ALoadedGameRepeatsTheRoomsChoicesAndSkipsItsEntry) {
  town.didirGreeted = 1;
  arrive(6090);
  const auto saved = pose();
  const auto looks = [&] {
    Common::String lines;
    bench.resume(6090);
    // Twelve looks are joined, since a single line could match by chance. Both runs begin with a
    // resume, so equal results mean that loading brings the choices back to the same starting
    // point.
    for (int i = 0; i < 12; ++i) lines += look(4).at(0);
    return lines;
  };
  const Common::String first = looks();
  EXPECT_EQ(looks(), first);
  bench.resume(6090);
  EXPECT_TRUE(bench.scene().canSave());
  EXPECT_EQ(pose(), saved);
}

TEST_F(TownRooms, ALoadedGameDoesNotMarkTheChapterAsStarted) {
  bench.resume(6220);
  EXPECT_FALSE(bench.records().town.chapterStarted);
}

TEST_F(TownRooms, AMissingAnimationIsFatalWithRoomAndChunk) {
  bench.data->setChunk("RESOURCE.F09", 6, {1, 2, 3});
  bench.enter(6090);
  // The call to enter() stands outside the lambda, so it must get by with the broken chunk; the
  // error is raised when the picture is asked for.
  EXPECT_THAT([&] { bench.scene().picture(); },
              testing::ThrowsMessage<Common::FatalError>("Cannot load Velmora room 6090 animation 6"));
  // Exchanging with an empty list checks the warning and removes it at the same time.
  EXPECT_THAT(std::exchange(bench.system.warnings, {}), ElementsAre("RESOURCE.F09 is damaged"));
}

}  // namespace
}  // namespace Kestravel::Velmora
