#include <gtest/gtest.h>

#include "core/meta_engine.h"
#include "tests/support/second_game.h"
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
  EXPECT_EQ(detectedFlags(*SampleGame::second()), findVelmoraRoom(kVelmoraChapters[1].startRoom) ? 0 : kDemoFlag);
}

TEST(VelmoraSampleData, EveryRoomCanBeEnteredInBothLooks) {
  for (const SampleGame::Look look : {SampleGame::Look::kPlain, SampleGame::Look::kLabelled}) {
    for (const VelmoraRoomEntry *entry : velmoraRooms()) {
      SecondGame game(kFull, look);
      game.enter(entry->room.number);
      game.frame();
      EXPECT_EQ(game.system.warnings, Common::Array<Common::String>()) << entry->room.number;
    }
  }
}

}  // namespace
}  // namespace Kestravel::Velmora
