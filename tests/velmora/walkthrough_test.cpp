// The proof that the game can be finished: each file of walkthrough/ is played click by click.
#include <gmock/gmock.h>

#include "tests/support/chapter_driver.h"
#include "tests/support/test_files.h"
#include "tests/support/test_room.h"

namespace Kestravel::Velmora {
namespace {

using Common::String;
using testing::IsEmpty;

Common::FSNode folder() { return testsFolder() / "velmora/walkthrough"; }

Common::Array<String> walkthroughs() {
  Common::Array<String> names;
  for (const auto &file : std::filesystem::directory_iterator(folder())) names.push_back(file.path().stem());
  std::ranges::sort(names);
  return names;
}

String stepsOf(const String &name) {
  const Bytes file = readFile(folder() / (name + ".txt"));
  return {file.begin(), file.end()};
}

VelmoraGameType editionOf(const String &name) {
  if (name == "shack_demo") return VelmoraGameType::kShackDemo;
  return name == "museum_demo" ? VelmoraGameType::kMuseumDemo : VelmoraGameType::kFull;
}

// A chapter can come to its end without the first room of the next one.
const VelmoraRoomEntry *findRoomOrEmptyStart(uint16 room) {
  const VelmoraRoomEntry *entry = findVelmoraEntry(room);
  return entry || room != kVelmoraChapters[velmoraChapterOf(room)].startRoom ? entry : &TestRoom::kEntry;
}

class VelmoraWalkthrough : public testing::TestWithParam<String> {
protected:
  void play(std::function<void()> meddle = {}) {
    EXPECT_EQ(playChapter(game, stepsOf(GetParam()), std::move(meddle)).code, Common::Error::kNoError);
    EXPECT_THAT(game.system.warnings, IsEmpty());
  }

  SecondGame game{editionOf(GetParam()), SampleGame::Look::kPlain, &findRoomOrEmptyStart};
};

TEST_P(VelmoraWalkthrough, IsPlayedToItsEnd) { play(); }

// Conversations and some close-ups allow no saving.
TEST_P(VelmoraWalkthrough, GoesOnFromASavedGameAtEveryStageInTheSecondCut) {
  provideSecondCut(*game.data);
  int stages = 0, saves = 0;
  play([&] {
    ++stages;
    if (!game.scene().canSave()) return;
    ++saves;
    Common::SeekableReadStream saved(game.save());
    game.records() = {};
    game.inventory().startChapter(game.inventory().chapter());
    EXPECT_EQ(game.engine().loadGameStream(saved).code, Common::Error::kNoError) << "in room " << game.room();
  });
  EXPECT_GT(saves, stages / 2);
}

INSTANTIATE_TEST_SUITE_P(Files, VelmoraWalkthrough, testing::ValuesIn(walkthroughs()),
                         [](const auto &file) { return file.param; });

TEST(VelmoraWalkthroughOfTheShack, FitsTheLabelledSampleAndAllowsSavingAtEveryStage) {
  SecondGame game(VelmoraGameType::kShackDemo, SampleGame::Look::kLabelled);
  int saves = 0;
  EXPECT_EQ(playChapter(game, stepsOf("shack_demo"), [&] { saves += !game.save().empty(); }).code,
            Common::Error::kNoError);
  EXPECT_EQ(saves, 14);
  EXPECT_THAT(game.system.warnings, IsEmpty());
}

}  // namespace
}  // namespace Kestravel::Velmora
