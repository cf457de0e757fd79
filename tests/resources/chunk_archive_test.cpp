/*
 * Checks how chunks are found through an archive's directory and copied into buffers, surfaces and
 * streams. The fixture puts a small archive under the name "A" and opens it; the tests then read
 * from it or damage the bytes first. A refused read must leave its target alone and give one
 * warning that names the file and chunk.
 */
#include "resources/resident_archive.h"
#include "tests/support/damage.h"
#include "tests/support/game_files.h"

namespace Kestravel {
namespace {

struct ChunkArchives : GameFilesTest {
  // A failed ASSERT_TRUE leaves this helper but not the test that called it.
  void open(const Bytes &file) {
    files->set("A", file);
    ASSERT_TRUE(archive.open("A"));
  }

  const Bytes good = chunkArchive({{0, {1, 2, 3}}, {38, {4}}, {39, {5, 6}}});
  ChunkArchive archive;
  Bytes out = Bytes(6, 9);
};

TEST_F(ChunkArchives, ReadsALayoutWrittenByHand) {
  // The directory starts at byte 1 and holds two offsets, then two sizes: 1 + 2 * 4 + 2 * 4 = 17.
  // Chunk 1 lies at 17 with two bytes, chunk 0 behind it at 19 with one.
  files->set("A", {0xEE, 19, 0, 0, 0, 17, 0, 0, 0, 1, 0, 0, 0, 2, 0, 0, 0, 'b', 'b', 'a'});
  ASSERT_TRUE(archive.open("A", 2, 1));
  EXPECT_TRUE(archive.readVariableChunk(0, out));
  EXPECT_EQ(out, textBytes("a"));
  EXPECT_EQ(archive.openChunk(1)->readAll(), textBytes("bb"));
}

TEST_F(ChunkArchives, FillsEachKindOfTarget) {
  open(good);
  EXPECT_TRUE(archive.readChunkTo(39, out, 4));
  EXPECT_EQ(out, (Bytes{9, 9, 9, 9, 5, 6}));
  // The 4 is the most the chunk may hold. It has three bytes, and the whole rest of the target is
  // zeroed, even past the fourth byte.
  EXPECT_TRUE(archive.readFixedChunk(0, out, 4, "palette"));
  EXPECT_EQ(out, (Bytes{1, 2, 3, 0, 0, 0}));
  Graphics::ManagedSurface picture(2, 2, {1});
  EXPECT_TRUE(archive.readFixedChunk(0, picture, 4, "picture"));
  EXPECT_EQ(picture.bytes, (Bytes{1, 2, 3, 0}));
  EXPECT_EQ(archive.totalChunkSize(37, 45), 3u);
  EXPECT_EQ(createResourceChunkReadStream("A", 39)->readAll(), (Bytes{5, 6}));
  EXPECT_FALSE(createResourceChunkReadStream("A", 40));
}

TEST_F(ChunkArchives, LeavesATargetAloneThatIsTooSmall) {
  open(good);
  // Chunk 0 has three bytes, over the limit of 2; the next limit, 7, is over the six bytes of the
  // target. Then 5 + 2 runs past the end, and 7 starts beyond it.
  EXPECT_FALSE(archive.readFixedChunk(0, out, 2, "palette"));
  EXPECT_FALSE(archive.readFixedChunk(0, out, 7, "picture"));
  EXPECT_FALSE(archive.readChunkTo(39, out, 5));
  EXPECT_FALSE(archive.readChunkTo(38, out, 7));
  EXPECT_EQ(out, Bytes(6, 9));
  EXPECT_EQ(takeWarnings(),
            (Texts{"A chunk 0 does not fit its fixed palette destination",
                   "A chunk 0 does not fit its fixed picture destination", "A chunk 39 does not fit destination buffer",
                   "A chunk 38 does not fit destination buffer"}));
}

TEST_F(ChunkArchives, RefusesChunksThatAreNotInTheFile) {
  const std::pair<Bytes, uint32> cases[] = {
      {good, 1},
      {good, 40},
      {cutTo(good, good.size() - 1), 39},
      {withLong(good, 0, 0xFFFFFFFF), 0},    // offset + size wraps
      {withLong(good, 160, 0xFFFFFFFF), 0},  // would ask for 4 GB
  };
  for (const auto &[file, chunk] : cases) {
    open(file);
    EXPECT_FALSE(archive.readVariableChunk(chunk, out));
    EXPECT_EQ(takeWarnings(), Texts{Common::format("Failed to open A chunk %u", chunk)});
  }
}

TEST_F(ChunkArchives, AFailedOpenClosesTheFileBefore) {
  open(good);
  EXPECT_FALSE(archive.open("B"));
  EXPECT_FALSE(archive.readVariableChunk(0, out));
  // The warning names B, so the archive takes the new name even when opening fails.
  EXPECT_EQ(takeWarnings(), Texts{"Failed to open B chunk 0"});
}

TEST_F(ChunkArchives, OpensOnlyWithAWholeDirectoryAndReadsOnlyWholeChunks) {
  for (const Bytes &file : cutOffCopies(good, good.size())) {
    files->set("A", file);
    // The directory takes 40 * (4 + 4) = 320 bytes, and the three bytes of chunk 0 follow, up to
    // 323.
    EXPECT_EQ(archive.open("A"), file.size() >= 320);
    EXPECT_EQ(archive.openChunk(0) != nullptr, file.size() >= 323);
  }
}

TEST_F(ChunkArchives, ResidentEntriesCanBeReadAsOneStretch) {
  const Bytes file = residentArchive({{44, {1, 2}}, {45, {3}}});
  ResidentArchive resident;
  files->set(kResidentArchive, cutTo(file, 800));
  EXPECT_FALSE(resident.open());
  files->set(kResidentArchive, file);
  ASSERT_TRUE(resident.open());
  // Entries 44 and 45 lie back to back, so three bytes from the start of 44 take in both.
  EXPECT_TRUE(resident.readAt(resident.chunkTable().offset(44), 3, out));
  EXPECT_EQ(out, (Bytes{1, 2, 3}));
  EXPECT_FALSE(resident.readAt(802, 3, out));
}

}  // namespace
}  // namespace Kestravel
