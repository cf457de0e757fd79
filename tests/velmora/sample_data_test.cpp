#include <gtest/gtest.h>

#include "core/meta_engine.h"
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
