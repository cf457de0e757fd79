#include <gtest/gtest.h>

#include "core/meta_engine.h"
#include "tests/support/sample_second_furniture.h"
#include "tests/support/second_game.h"
#include "velmora/media/animation.h"
#include "velmora/scene/room.h"

namespace Kestravel::Velmora {
namespace {

using enum VelmoraGameType;

uint32 detectedFlags(const SampleGame &files) {
  return detectGame(KestravelMetaEngine().getDetectionRules(), files).value().flags;
}

TEST(VelmoraSampleData, EachEditionIsDetectedAsItself) {
  EXPECT_EQ(detectedFlags(*sampleSecondGame(kFull)), 0u);
  EXPECT_EQ(detectedFlags(*sampleSecondGame(kMuseumDemo)), 1u);
  EXPECT_EQ(detectedFlags(*sampleSecondGame(kShackDemo)), kDemoFlag);
  EXPECT_EQ(detectedFlags(*SampleGame::second()), 0u);
}

TEST(VelmoraSampleData, TheLabelledLookHasEveryClipThatARoomNames) {
  const auto files = sampleSecondGame(kFull, SampleGame::Look::kLabelled);
  VirtualSystem system(files);
  for (const VelmoraRoomEntry *entry : velmoraRooms()) {
    const VelmoraRoom &room = entry->room;
    ChunkArchive archive;
    ASSERT_TRUE(archive.open(room.archiveName(), room.chunkCount())) << room.number;
    for (const Common::Array<Clip> *clips : {&room.loops, &room.clips}) {
      for (const Clip &clip : *clips) {
        VelmoraAnimation animation;
        EXPECT_TRUE(animation.load(archive, clip.chunk, clip.frames))
            << "room " << room.number << ", chunk " << clip.chunk;
      }
    }
  }
}

TEST(VelmoraSampleData, ARehearsalTellsWhatARoomShowsAndSays) {
  constexpr uint8 kPatient = 2, kGlassSpot = 3, kWayOut = 8, kOtherChart = 9, kGlass = 13, kBlankChart = 16;
  constexpr uint8 kLureSpot = 10;
  constexpr uint16 kCabinet = 6;
  constexpr uint16 kGlassGone = 8;
  const VirtualSystem system(sampleSecondGame(kFull));
  const Rehearsal &ward = rehearse(*findVelmoraRoom(Place::kWard));
  EXPECT_EQ(ward.background.at(kGlassSpot), kGlassSpot);
  EXPECT_EQ(ward.background.at(kWayOut), kWayOut) << "no picture shows when it comes on";
  EXPECT_EQ(ward.pictures.at(kGlassGone).at(0), (Spots{{kGlassSpot, kNoHotspot}}));
  EXPECT_EQ(ward.finds.at(kGlassSpot), kGlass);
  EXPECT_EQ(ward.lines.at({4, 0}).hotspot, kGlassSpot);
  EXPECT_TRUE(ward.waysOut.contains(kWayOut)) << "it leads on only later";
  EXPECT_TRUE(ward.tools.contains({kOtherChart, kBlankChart}));
  EXPECT_FALSE(ward.tools.contains({kPatient, kGlass})) << "he refuses it at any time";
  EXPECT_TRUE(rehearse(*findVelmoraRoom(Place::kBathroom)).poses.contains(kCabinet)) << "it is also seen at rest";
  EXPECT_TRUE(rehearse(*findVelmoraRoom(Place::kHall)).busy.contains(kLureSpot)) << "only while he carries the lure";
}

TEST(VelmoraSampleData, ARehearsalTellsAnOpenCabinetFromAShutOne) {
  constexpr uint8 kPapers = 5, kPiece = 6;
  constexpr uint16 kCabinet = 14, kCabinetWithoutPiece = 15, kOpen = 12;
  const VirtualSystem system(sampleSecondGame(kFull));
  const Rehearsal &room = rehearse(*findVelmoraRoom(Place::kCabinetRoom));
  EXPECT_EQ(room.background.at(kPapers), kNoHotspot);
  EXPECT_TRUE(room.pictures.at(kCabinet).at(kOpen).contains(kPiece));
  EXPECT_TRUE(room.pictures.at(kCabinetWithoutPiece).at(kOpen).contains(kPapers));
  EXPECT_FALSE(room.pictures.at(kCabinetWithoutPiece).at(kOpen).contains(kPiece));
}

TEST(VelmoraSampleData, ARehearsalTellsWhichQuestionsLeadOn) {
  constexpr struct {
    Place::Id room;
    int line;
    bool leadsOn = false;
    Move move = Move::kStay;
  } kQuestions[] = {
      {.room = Place::kZavur, .line = 9},
      {.room = Place::kHotel, .line = 26, .leadsOn = true, .move = Move::kBack},
      {.room = Place::kDoritasHouse, .line = 10, .move = Move::kEnd},
      {.room = Place::kDoritasHouse, .line = 31},
      {.room = Place::kDoritasHouse, .line = 32, .leadsOn = true},  // brings up the next verse
      {.room = Place::kOffice, .line = 13, .move = Move::kBack},
      {.room = Place::kOffice, .line = 17, .leadsOn = true, .move = Move::kDeeper},  // two pages on is the plan
  };
  const VirtualSystem system(sampleSecondGame(kFull));
  for (const auto &[room, line, leadsOn, move] : kQuestions) {
    const Question &question = rehearse(*findVelmoraRoom(room)).questions.at({80, line});
    EXPECT_EQ(question.leadsOn, leadsOn) << room << ", " << line;
    EXPECT_EQ(question.move, move) << room << ", " << line;
  }
}

// Where two lines give him different heights, he goes round a wall.
TEST(VelmoraSampleData, TheGroundEndsWhereHeWouldShrinkOrLeapInSize) {
  const Ground ground = groundOf(*findVelmoraRoom(Place::kWard));
  EXPECT_GT(ground.top, 400);
  ASSERT_FALSE(ground.walls.empty());
  EXPECT_EQ(ground.walls.front().left, 864);
  EXPECT_LT(ground.walls.back().bottom, 590);
}

TEST(VelmoraSampleData, ASavedGameOfALabelledRoomShowsTheSamePicture) {
  SecondGame game(kFull, SampleGame::Look::kLabelled);
  const auto picture = [&] {
    const Graphics::Surface &screen = game.system.getScreen();
    return Bytes(screen.getBasePtr(0, kVelmoraViewport.top), screen.getBasePtr(0, kVelmoraViewport.bottom));
  };
  game.enter(6280, [](VelmoraSaveState &state) { state.town.melodyAccepted = 1; });
  game.frame();
  EXPECT_TRUE(game.save().empty()) << "while the entry plays";
  game.settle();
  const Bytes saved = game.save(), before = picture();

  game.use(2);
  game.settle();
  ASSERT_TRUE(game.inventory().contains(13));
  EXPECT_FALSE(picture() == before);
  ASSERT_EQ(game.load(saved).code, Common::Error::kNoError);
  EXPECT_FALSE(game.inventory().contains(13) || game.records().town.item13Taken);
  EXPECT_TRUE(picture() == before);
  EXPECT_EQ(game.system.warnings, Common::Array<Common::String>());
}

}  // namespace
}  // namespace Kestravel::Velmora
