// The office after Zuz's capture.
#include "tests/story/cutscenes/marked_office.h"
#include "tests/story/story_case.h"

namespace Kestravel {
namespace {

using namespace MarkedOffice;

// clang-format off
const StoryCase kCases[] = {
    {.name = "DuzTakesOver", .state = 9101, .given = {playedAs(kOwnerZuz), with(ZuzItem::kKey, kOwnerZuz)},
     .then = {playedAs(kOwnerDuz), {kDuzItemsGiven}, with(DuzItem::kTravelMap, kOwnerDuz),
              with(DuzItem::kRecorder, kOwnerDuz), with(DuzItem::kWallet, kOwnerDuz)},
     .leadsTo = 1000, .said = "3/0 3/1 3/2 3/3 3/4 3/5 3/6"},
};
// clang-format on
STORY_CASES(Scene9101, kCases);

// clang-format off
const Transcript kAfterCapture = {
    "3/0 Quill: frame 23, Duz 0, patch 17",
    "3/1 Duz: close-up B0",
    "3/2 Quill: close-up A1",
    "3/3 Duz: close-up B0",
    "3/4 Quill: close-up A1",
    "3/5 Duz: close-up B0",
    "3/6 Quill: frame 16, Duz 0",
};
// clang-format on
INSTANTIATE_TEST_SUITE_P(Scene9101, OfficeScript, testing::Values(Script{9101, 1000, kAfterCapture, 7450, 0, 4950, 8}));

TEST(Scene9101, DuzTakesOverAlsoWhenTheCurtainIsSkipped) {
  // The full game and the demo differ in what Duz owns afterwards, so both are played.
  for (Edition edition : {Edition::kFull, Edition::kDemo}) {
    Office office(9101, edition);
    // Zuz is made the active character first, so that finding Duz afterwards proves that the scene
    // made the change.
    office.beginAs(kOwnerZuz);
    // The flag is cleared for the same reason: the 1 expected below has to come from the scene.
    office.state().flag(kInventoryChanged) = 0;
    // Escape is the first step of the script and so falls into the curtain, before any line. The
    // change of character must not depend on how much of the scene was seen.
    office.script().key(Common::kKeyEscape);
    ASSERT_TRUE(office.play());

    const GameplayState &state = office.state();
    EXPECT_EQ(state.activeCharacter, kOwnerDuz);
    EXPECT_EQ(state.audioChapter, 9);
    EXPECT_EQ(state.flag(kInventoryChanged), 1);
    // The suitcase has its art page in both editions, but Duz holds it in the demo only.
    EXPECT_NE(state.inventories[kOwnerDuz].artPage[DuzItem::kSuitcase], kNoArtPage);
    EXPECT_EQ(state.hasInventoryItem(kOwnerDuz, DuzItem::kSuitcase), office.engine().isDemo());
  }
}

}  // namespace
}  // namespace Kestravel
