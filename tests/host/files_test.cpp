/*
 * Checks how the host reads and writes files: streams, the search path, zip archives, settings,
 * translations and Windows programs. The tests build content in memory or in a VirtualSystem's
 * user folder, read it back and compare exact values. Several formats are also fed cut and altered
 * copies of a good file, which may be refused but must not leave a half-valid result.
 */
#include <gmock/gmock.h>

#include "host/common/translation.h"
#include "host/system/virtual_system.h"
#include "tests/support/damage.h"
#include "tests/support/sample_game.h"
#include "tests/support/test_files.h"

namespace {

using Common::SeekableReadStream;
using Common::String;
using testing::ElementsAre;
using testing::HasSubstr;

String textOf(const std::unique_ptr<SeekableReadStream> &stream) {
  // An empty file reads as "", so a missing one needs a mark of its own.
  if (!stream) return "(none)";
  const Bytes bytes = stream->readAll();
  return {bytes.begin(), bytes.end()};
}

std::shared_ptr<Common::Archive> zipOf(const Bytes &file) {
  return Common::openZip(std::make_unique<SeekableReadStream>(file));
}

std::shared_ptr<Common::Archive> archiveWith(const String &name, const String &text) {
  auto archive = std::make_shared<SampleGame>();
  archive->set(name, textBytes(text));
  return archive;
}

TEST(Stream, APartIsAWindowThatEndsWhereTheDataEnd) {
  // Offsets count from the start of the part, so 1 within 1 begins at the byte 3; the end 99 is
  // cut back to the data.
  const auto part = SeekableReadStream({1, 2, 3, 4, 5, 6}).part(1, 99)->part(1, 4);
  EXPECT_EQ(part->readUint16LE(), 0x0403);
  EXPECT_EQ(part->readByte(), 5);
  EXPECT_FALSE(part->eos());
  EXPECT_FALSE(part->seek(1, SEEK_CUR) || part->seek(INT64_MIN, SEEK_END) || part->seek(INT64_MAX, SEEK_CUR));
  EXPECT_TRUE(part->seek(-1, SEEK_END));
  // One byte is left where two are wanted: the read gives 0, not half a value, and eos is set.
  EXPECT_EQ(part->readUint16LE(), 0);
  EXPECT_TRUE(part->eos());
}

TEST(Stream, ByteReaderStaysFailedAfterAMiss) {
  const Bytes data = {0xFE, 0xFF, 1, 2, 3};
  Common::ByteReader reader(data);
  EXPECT_EQ(reader.s16(), -2);
  EXPECT_TRUE(reader.ok());
  // Three bytes remain of five, so reading four gives 0 and marks the reader as failed. Seeking
  // back does not clear the mark, so a caller can check ok() once after many reads.
  EXPECT_EQ(reader.u32(), 0u);
  reader.seek(0);
  EXPECT_FALSE(reader.ok());
  EXPECT_TRUE(reader.bytes(SIZE_MAX).empty());
}

TEST(Stream, SerializerReadsWhatItWrote) {
  struct Record {
    int16 number = 0;
    bool flag = false;
    // One function serves both directions, so the order of its calls is the file format. When
    // reading, version is the highest one accepted: data of version 2 are refused with 1 and read
    // with 3.
    bool sync(Common::Serializer stream, uint32 version) {
      if (!stream.syncMagic(0x41424344) || !stream.syncVersion(version)) return false;
      stream.sync(number);
      stream.sync(flag);
      return !stream.err();
    }
  };
  // A record takes 4 + 4 + 2 + 1 = 11 bytes, so a stream limited to 10 has no room for the flag.
  Common::WriteStream out, tooSmall(10);
  EXPECT_TRUE((Record{-2, true}).sync(Common::Serializer(out), 2));
  EXPECT_FALSE(Record().sync(Common::Serializer(tooSmall), 2));
  EXPECT_THAT(out.bytes(), ElementsAre('A', 'B', 'C', 'D', 2, 0, 0, 0, 0xFE, 0xFF, 1));

  Record record;
  const auto loads = [&](const Bytes &bytes, uint32 version) {
    SeekableReadStream in(bytes);
    return record.sync(Common::Serializer(in), version);
  };
  for (const Bytes &cut : cutOffCopies(out.bytes())) EXPECT_FALSE(loads(cut, 2));
  EXPECT_FALSE(loads(out.bytes(), 1));
  EXPECT_TRUE(loads(out.bytes(), 3));
  EXPECT_TRUE(record.number == -2 && record.flag);
}

TEST(Stream, ChecksumIsOfTheWholeContent) {
  SeekableReadStream stream(textBytes("abc"));
  stream.readByte();
  EXPECT_EQ(Common::computeStreamMD5AsString(stream), "900150983cd24fb0d6963f7d28e17f72");
}

TEST(SearchPath, GoesByPriorityThenOrderAndPassesOverWhatIsNotServed) {
  // Claims to have each file yet opens none. At priority 5 it is asked first, so its null must
  // send the search on.
  struct Declining : Common::Archive {
    bool hasFile(const Common::Path &) const override { return true; }
    std::unique_ptr<SeekableReadStream> open(const Common::Path &) const override { return nullptr; }
  };
  const auto first = archiveWith("A", "first");
  Common::SearchSet files;
  files.add("low", archiveWith("A", "low"), -1);
  files.add("first", first);
  files.add("second", archiveWith("A", "second"));
  files.add("declining", std::make_shared<Declining>(), 5);
  EXPECT_EQ(textOf(files.open("a")), "first");
  EXPECT_EQ(textOf(files.open("a", first.get())), "second");
  files.remove("first");
  files.remove("second");
  EXPECT_EQ(textOf(files.open("a")), "low");
  EXPECT_EQ(textOf(files.open("b")), "(none)");
}

TEST(SearchPath, FoldersServeOnlyWhatTheyFound) {
  VirtualSystem system;
  const Common::FSNode root = system.userFolder();
  // Each file holds its own path as text, which tells which one was served. DATA.1 and data.1 need
  // a file system that keeps case apart.
  for (const char *name : {"game/DATA.1", "game/data.1", "game/CD/one/disc", "game/CD/one/deep/hidden", "secret"})
    writeFile(root / name, textBytes(name));
  system.files().add("game", Common::openFolder(root / "game"));
  // The pattern matches game/CD/one, so disc is found by its bare name, while hidden lies one
  // folder deeper and is not.
  system.files().addSubDirectoriesMatching(root / "game", "cd/*", 0);
  system.files().addSubDirectoriesMatching({}, "*", 0);

  EXPECT_EQ(textOf(system.files().open("Data.1")), "game/DATA.1");
  EXPECT_EQ(textOf(system.files().open("DISC")), "game/CD/one/disc");
  Common::File file;
  for (const String &name : Common::Array<String>{"hidden", "CD", "../secret", root / "secret"})
    EXPECT_FALSE(file.open(name) || Common::File::exists(name)) << name;
}

TEST(Zip, GivesTheRightContentOrNone) {
  const String text = String(300, 'x').append("the end");
  const Bytes good = zipFile({{"images/One.bmp", textBytes(text)}, {"empty", {}}});
  EXPECT_EQ(textOf(zipOf(good)->open("IMAGES/one.bmp")), text);
  EXPECT_EQ(textOf(zipOf(good)->open("empty")), "");
  EXPECT_FALSE(zipOf(good)->hasFile("one.bmp"));

  for (const Bytes &cut : cutOffCopies(good)) EXPECT_FALSE(zipOf(cut));
  // An altered archive may still open, but its member must then read as the exact text or not at
  // all.
  for (const Bytes &altered : alteredCopies(good)) {
    const auto zip = zipOf(altered);
    EXPECT_THAT(textOf(zip ? zip->open("images/one.bmp") : nullptr), testing::AnyOf(text, "(none)"));
  }
}

TEST(Settings, TheFirstLayerWithTheKeyCounts) {
  VirtualSystem system;
  const Common::FSNode file = system.userFolder() / "game.ini";
  // As fast is no number, getInt falls back to the default 2, while the file's 7 goes before the
  // default 1. The line without an equals sign is the one counted in the warning.
  writeFile(file, textBytes("volume = 7\r\nspeed=fast\nname=a=b\nnonsense\n"));
  Common::ConfigManager config;
  config.registerDefault("volume", "1");
  config.registerDefault("speed", "2");
  config.load(file);
  EXPECT_THAT(system.warnings, ElementsAre(HasSubstr("game.ini: 1 lines")));
  EXPECT_EQ(config.getInt("volume"), 7);
  EXPECT_EQ(config.getInt("speed"), 2);
  EXPECT_FALSE(config.hasKey("other") || config.getBool("other") || config.getInt("other"));

  config.setForThisRun("volume", "8");
  config.setForThisRun("slot", "3");
  EXPECT_EQ(config.getInt("volume"), 8);
  // A lasting change also replaces the value for this run, or 8 would still hide it. slot is never
  // written to the file.
  config.setInt("volume", 9);
  EXPECT_EQ(config.getInt("volume"), 9);
  config.flushToDisk();
  EXPECT_EQ(readFile(file), textBytes("volume=9\nspeed=fast\nname=a=b\nnonsense\n"));
}

TEST(Settings, ARunWritesOnlyWhatItHasChangedIntoTheFileAsItThenIs) {
  VirtualSystem system;
  const Common::FSNode file = system.userFolder() / "game.ini";
  writeFile(system.userFolder() / "elsewhere/real.ini", textBytes("# mine\nvolume = 7\nchapter=1\n"));
  std::filesystem::create_symlink("elsewhere/real.ini", file);
  Common::ConfigManager first, second;
  first.load(file);
  second.load(file);

  first.setInt("chapter", 5);
  first.flushToDisk();
  // Both values equal what second loaded, so they are no changes: volume keeps its spaces, and the
  // 5 that first has written meanwhile is not set back to 1.
  second.setInt("volume", 7);
  second.setInt("chapter", 1);
  second.setBool("mute", true);
  second.flushToDisk();
  EXPECT_EQ(readFile(file), textBytes("# mine\nvolume = 7\nchapter=5\nmute=true\n"));
  EXPECT_TRUE(std::filesystem::is_symlink(file));
  EXPECT_EQ(second.getInt("chapter"), 1);
  second.refresh();
  EXPECT_EQ(second.getInt("chapter"), 5);
}

TEST(Settings, ADamagedLineSpoilsNoOther) {
  VirtualSystem system;
  const Common::FSNode file = system.userFolder() / "game.ini";
  for (Bytes content : alteredCopies(textBytes("mute=true\nspeed=99999999999999999999\n"), 50)) {
    // The leading line break keeps this line apart from a damaged end.
    std::ranges::copy(String("\nvolume=7"), std::back_inserter(content));
    writeFile(file, content);
    Common::ConfigManager config;
    config.load(file);
    EXPECT_EQ(config.getInt("volume"), 7);
  }
}

TEST(TranslationCatalogue, AnswersInTheChosenLanguageOrWithTheKey) {
  VirtualSystem system;
  const Bytes good = textBytes("[game-en] English\nhello=Hi\\tthere\\\\\n\n[game-it] Italiano\nhello=Ciao é\n");
  Common::TranslationManager catalogue;
  const auto loads = [&](const Bytes &bytes) {
    SeekableReadStream stream(bytes);
    system.warnings.clear();
    return catalogue.load(stream);
  };
  ASSERT_TRUE(loads(good));
  EXPECT_EQ(catalogue.getLanguages().at(1).displayName, "Italiano");
  EXPECT_EQ(catalogue.getTranslation("hello"), U"hello");
  EXPECT_TRUE(catalogue.setLanguage("game-en"));
  EXPECT_FALSE(catalogue.setLanguage("game-pt"));
  EXPECT_EQ(catalogue.getTranslation("hello"), U"Hi\tthere\\");
  EXPECT_TRUE(catalogue.setLanguage("game-it"));
  EXPECT_EQ(catalogue.getTranslation("hello"), U"Ciao é");

  // In turn: an entry before any heading, an unclosed heading, a line without an equals sign, an
  // unknown escape and a lone backslash at the end.
  for (const char *bad : {"a=b", "[open", "[x]\nno text", "[x]\na=\\n", "[x]\na=\\"})
    EXPECT_FALSE(loads(textBytes(bad))) << bad;
  EXPECT_FALSE(loads(Bytes((16 << 20) + 1, '\n')));
  // A failed load warns once and also drops the languages of the load before.
  for (const auto &copies : {cutOffCopies(good), alteredCopies(good)})
    for (const Bytes &damaged : copies)
      EXPECT_TRUE(loads(damaged) || (system.warnings.size() == 1 && catalogue.getLanguages().empty()));
}

TEST(WindowsProgram, GivesItsDataAndCursorsAndSurvivesDamage) {
  const Graphics::CursorImage cursor = {2, 2, {1, 0}, {0xFFFFFFFF, 0, 0xFF000000, 0xFFFFFFFF}};
  // The data take 0x501540 to 0x501543. Three bytes from 0x501542 would run one past the end,
  // 0x50153F starts one too early, and 0xFFFFFFFF plus 3 wraps round in 32 bits.
  const Bytes good = windowsProgram(0x501540, {1, 2, 3, 4}, {{108, cursor}, {111, cursor}});
  Common::WindowsExecutable program;
  Bytes three(3);
  ASSERT_TRUE(program.load(good));
  EXPECT_TRUE(program.readAt(0x501541, three));
  EXPECT_THAT(three, ElementsAre(2, 3, 4));
  for (const uint32 address : {0x1000u, 0x50153Fu, 0x501542u, 0xFFFFFFFFu})
    EXPECT_FALSE(program.readAt(address, three));
  EXPECT_THAT(Graphics::readCursorGroup(program, 111), ElementsAre(cursor));
  EXPECT_TRUE(Graphics::readCursorGroup(program, 109).empty());
  ASSERT_TRUE(program.load(windowsProgram(0x501540, {}, {{108, {257, 1, {}, Common::Array<uint32>(257)}}})));
  EXPECT_TRUE(Graphics::readCursorGroup(program, 108).empty());

  for (const Bytes &cut : cutOffCopies(good))
    EXPECT_FALSE(program.load(cut) && !Graphics::readCursorGroup(program, 111).empty());
  for (const Bytes &altered : alteredCopies(good, 2000)) {
    program.load(altered);
    program.readAt(0x501541, three);
    // Damage may change a cursor's size, but the pixels returned must still number w times h.
    for (const auto &read : Graphics::readCursorGroup(program, 111))
      EXPECT_EQ(read.argb.size(), size_t(read.w * read.h));
  }
}

}  // namespace
