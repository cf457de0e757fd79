/*
 * Checks the store that reads dialogue rows, speech cues and item names from a scrambled text
 * archive. The fixture loads one shared sample archive, or a damaged copy of it, under the name
 * "T". A lookup goes from text and variant to a cue, and from the cue's record number to a row.
 * Loading the stage or the static speech alone drops what was loaded before, and a failed load
 * names its reason in one warning.
 */
#include "resources/scene_text_store.h"

#include "tests/support/damage.h"
#include "tests/support/game_files.h"

namespace Kestravel {
namespace {

const Bytes &archive() {
  // Built once and shared, so tests that change bytes work on a copy.
  static const Bytes file = textArchive({
      .stage =
          [](int text, int variant) {
            return text == 9 ? Common::String(400, 'x') : Common::format("Line %d/%d", text, variant);
          },
      .fixed = [](int record) { return Common::format("Fixed %d", record); },
      .items = {"bone", Common::String(50, '\xA4')},
      .spots = {"door"},
  });
  return file;
}

struct SceneTexts : GameFilesTest {
  bool load(const Bytes &file, uint32 stage = 7, bool speech = false) {
    files->set("T", file);
    return store.load("T", "Scene 70", stage, kZuzStaticRowSet, kZuzStaticCueOffset, speech);
  }

  // The key fills the first 321 bytes, and four bytes for each stage follow: the entry of stage 7
  // is at 321 + 28 = 349.
  static size_t offsetEntry(int number) { return 321 + 4 * number; }
  static size_t stageOffset() { return Common::ByteReader(archive(), offsetEntry(7)).u32(); }

  // The stage has these cues and no others, as variants of text 0.
  static Bytes withCues(const Common::Array<SceneSpeechCue> &cues) {
    Bytes file = archive();
    auto place = file.begin() + stageOffset();
    // Clears the whole cue table of the stage: 200 texts * 100 variants * 5 bytes.
    std::fill_n(place, 100000, 0);
    for (const auto &[record, lines, voice] : cues)
      for (const int field : {int(record), record >> 8, int(lines), int(voice), voice >> 8}) *place++ = byte(field);
    return file;
  }

  SceneTextStore store;
};

TEST_F(SceneTexts, FindsCuesAndUnscramblesTheirRows) {
  ASSERT_TRUE(load(archive(), 1020));
  // Stage rows start at record 500 with 20 for each text: 500 + 2 * 20 + 3 = 543.
  EXPECT_EQ(store.stageCue(2, 3), (SceneSpeechCue{543, 1, 44}));
  EXPECT_EQ(store.dialogueMenuText(2, 3), "Line 2/3");
  EXPECT_EQ(store.dialogueMenuText(199, 99), "Line 199/19");
  // A variant past 99 runs on into the next text: 0 * 100 + 102 is text 1, variant 2.
  EXPECT_EQ(store.dialogueMenuText(0, 102), "Line 1/2");
  // A large row holds 321 characters, as many as the key has bytes, so the 400 are cut.
  EXPECT_EQ(store.dialogueMenuText(9, 0), Common::String(321, 'x'));
  EXPECT_EQ(store.largeTextRecord(store.staticSpeechCue(399, 9).textRecord), "Fixed 400");
  EXPECT_EQ(store.inventoryItemName(1), "bone");
  EXPECT_EQ(store.inventoryItemName(2), Common::String(41, '\xA4'));
  EXPECT_EQ(rowText(store.stageSmallRows(), kSmallRowSize, 1), "door");

  EXPECT_FALSE(store.stageCue(200, 0).valid());
  EXPECT_FALSE(store.staticSpeechCue(400, 0).valid());
  EXPECT_EQ(takeWarnings().size(), 2u);
  // Records 1 to 400 are static and 500 to 5841 belong to the stage; these three lie just outside.
  for (const uint16 record : {0, 401, 5842}) EXPECT_EQ(store.largeTextRecord(record), "");
  for (const uint8 item : {0, 3}) EXPECT_EQ(store.inventoryItemName(item), "");
}

TEST_F(SceneTexts, ARowIsTheFileLessItsKey) {
  Bytes file = archive();
  file[0] += 1;
  file[3] -= 2;
  ASSERT_TRUE(load(file));
  // Each key byte is subtracted from the byte in its column. One more at column 0 turns b into a,
  // and two less at column 3 turns e into g.
  EXPECT_EQ(store.inventoryItemName(1), "aong");
}

TEST_F(SceneTexts, APartialLoadDropsTheOtherRows) {
  ASSERT_TRUE(load(archive()));
  ASSERT_TRUE(store.loadStage("T", "film", 8));
  EXPECT_EQ(store.inventoryItemName(1), "");
  EXPECT_EQ(store.largeTextRecord(500), "Line 0/0");

  ASSERT_TRUE(store.loadStaticSpeech("T", "film", kDuzStaticRowSet, kDuzStaticCueOffset));
  EXPECT_EQ(store.largeTextRecord(1), "Fixed 1");
  EXPECT_EQ(store.largeTextRecord(500), "");
  EXPECT_FALSE(store.stageCue(0, 0).valid());
}

TEST_F(SceneTexts, OnlyCuesInStepWithTheMajorityArePlayable) {
  // A cue votes with its voice number less its place after record 500: 702 - 2 = 700, but 903 - 3
  // = 900. The last two cues stay out: two lines from 5841 pass the last record, and 7 is not a
  // stage record.
  const Bytes file =
      withCues({{500, 1, 900}, {501, 0, 701}, {502, 2, 702}, {503, 1, 903}, {5841, 2, 6041}, {7, 1, 207}});
  const auto playable = [this] {
    Common::String marks;
    for (uint8 variant = 0; variant < 6; ++variant) marks += store.playableStageCue(0, variant).valid() ? 'x' : '-';
    return marks;
  };
  ASSERT_TRUE(load(file, 7, true));
  EXPECT_EQ(playable(), "-xx---");  // 700 had its two votes before 900
  // Without speech the mapping is not tested, and the same six cues pass.
  ASSERT_TRUE(load(file));
  EXPECT_EQ(playable(), "xxxxxx");

  EXPECT_FALSE(load(withCues({}), 7, true));
  EXPECT_EQ(takeWarnings(), Texts{"T stage 7 has no valid speech cue mapping"});
}

TEST_F(SceneTexts, NamesWhatIsWrongWithAFile) {
  const std::tuple<Bytes, uint32, const char *> cases[] = {
      {cutTo(archive(), 320), 7, "Failed to read T row decode key"},
      {cutTo(archive(), 44410), 7, "T static speech cue table is out of range"},
      {cutTo(archive(), 44411), 7, "T static text rows are out of range"},
      {withLong(archive(), offsetEntry(50), 0), 7, "T static text rows are out of range"},
      {archive(), 1021, "T has no stage 1021 offset entry"},
      {withLong(archive(), offsetEntry(7), 0), 7, "T stage 7 descriptor table is out of range"},
      {withLong(archive(), offsetEntry(7), 0xFFFFFFF0), 7, "T stage 7 descriptor table is out of range"},
      {cutTo(archive(), archive().size() - 1), 7, "T stage 7 text rows are out of range"},
  };
  for (const auto &[file, stage, message] : cases) {
    // The wrong bytes are found from front to back: key, static cues, static rows, stage. An
    // offset of 0xFFFFFFF0 is refused although adding a size to it would wrap.
    EXPECT_FALSE(load(file, stage));
    EXPECT_EQ(takeWarnings(), Texts{message});
  }
  EXPECT_FALSE(store.loadStage("U", "Scene 70", 7));
  EXPECT_EQ(takeWarnings(), Texts{"Failed to open U for Scene 70 text"});
}

TEST_F(SceneTexts, NoCutOffFileLoads) {
  for (const Bytes &file : cutOffCopies(archive(), 16)) {
    EXPECT_FALSE(load(file));
    EXPECT_EQ(takeWarnings().size(), 1u);
  }
}

TEST(GameText, HasItsOwnApostropheAndQuotationMarks) {
  EXPECT_EQ(gameTextToUnicode("\360Duz%s a\244o\361"), U"\u201CDuz's a\u00F1o\u201D");
  EXPECT_EQ(unicodeToGameText(U"\u201CDuz's\t\u201D"), "\360Duz%s\t\361");
  // One character that the game's set lacks refuses the whole string.
  EXPECT_EQ(unicodeToGameText(U"caf\u00E9"), std::nullopt);
}

}  // namespace
}  // namespace Kestravel
