/*
 * Feeds small hand-made chunks and files to the loaders for pictures, masks, films, portraits and
 * text, and checks which are accepted and which pixels they draw. The fixture holds one patch and
 * one animation that several tests reuse whole, shortened or altered. Files are placed in a sample
 * game that the virtual system reads, so a test must set a file before loading it. Expected pixels
 * are small numbers that can be followed by hand, with 0 standing for a transparent pixel in
 * patches and animations.
 */
#include <gtest/gtest.h>

#include "host/system/virtual_system.h"
#include "resources/chunk_archive.h"
#include "tests/support/damage.h"
#include "tests/support/sample_game.h"
#include "tests/support/velmora_formats.h"
#include "velmora/media/animation.h"
#include "velmora/media/film.h"
#include "velmora/media/font.h"
#include "velmora/media/resident.h"

namespace Kestravel::Velmora {
namespace {

using Graphics::ManagedSurface;
using Pixels = Common::Array<uint16>;

// The height follows from the pixel count: 12 pixels at width 4 make 3 rows. The count must be a
// multiple of the width, otherwise the copy would run past the last row.
ManagedSurface picture(int width, const Pixels &pixels) {
  ManagedSurface surface(width, int(pixels.size()) / width, kVelmoraPixelFormat);
  std::copy(pixels.begin(), pixels.end(), surface.row565(0));
  return surface;
}

// The row after the last serves only as the end of the range. This relies on rows that follow each
// other without padding.
Pixels pixelsOf(const ManagedSurface &surface) { return {surface.row565(0), surface.row565(surface.h)}; }

Bytes plus(Bytes bytes, const Bytes &more) {
  bytes.insert(bytes.end(), more.begin(), more.end());
  return bytes;
}

// Needs at least one byte; pop_back() on an empty array is undefined.
Bytes cut(Bytes bytes) {
  bytes.pop_back();
  return bytes;
}

class VelmoraMedia : public testing::Test {
protected:
  ChunkArchive archiveOf(const std::map<int, Bytes> &chunks) {
    ChunkArchive archive;
    archive.open(std::make_unique<Common::SeekableReadStream>(chunkArchive(chunks)), "ARCHIVE");
    return archive;
  }

  // Two rows of three pixels, placed at {1, 1}, with a transparent pixel at the start of the
  // second row.
  const Bytes patch = blockList(picture(3, {1, 2, 3, 0, 5, 6}), {1, 1});
  // Two pictures make three frames: the sequence 0, 1, 0 shows the first one again as frame 2. All
  // are placed at {2, 1}.
  const Bytes animation = spanAnimation({picture(2, {1, 2}), picture(2, {0, 9})}, {0, 1, 0}, {2, 1});
  std::shared_ptr<SampleGame> files = std::make_shared<SampleGame>();
  // Declared after `files`, because members are built in order of declaration and the system is
  // given that pointer.
  VirtualSystem system{files};
};

TEST_F(VelmoraMedia, LoadersTakeExactlyTheirFormat) {
  using Loader = std::function<bool(const Bytes &)>;
  VelmoraMask loadedMask;
  // 4 x 3 pixels of two bytes each make 24 bytes, so 22 and 26 are one pixel off.
  const Loader asPicture = [&](const Bytes &data) {
    return loadVelmoraPicture(archiveOf({{0, data}}), 0, {4, 3}) != nullptr;
  };
  const Loader asPatch = [&](const Bytes &data) { return VelmoraPatch().load(data); };
  const Loader asForeground = [&](const Bytes &data) { return VelmoraForeground().load(data, {4, 3}); };
  const Loader asThreeFrames = [&](const Bytes &data) { return VelmoraAnimation().load(archiveOf({{0, data}}), 0, 3); };
  // The table is kept whole here, so that only the mask can be at fault; `asMaskTable` does the
  // reverse.
  const Loader asMask = [&](const Bytes &data) {
    return loadVelmoraMask(archiveOf({{1, data}, {2, Bytes(1536)}}), 1, 4, 3, loadedMask);
  };
  const Loader asMaskTable = [&](const Bytes &data) {
    return loadVelmoraMask(archiveOf({{1, {7, 12, 0}}, {2, data}}), 1, 4, 3, loadedMask);
  };

  // A mask run is a value and a two-byte length, low byte first. The lengths must add up to the
  // room's 12 pixels: 5 + 7 fits, 11 and 13 do not, and a run of 0 is refused even when the sum is
  // right. The tuples only refer to the loaders, which therefore have to be named variables that
  // outlive the table.
  const std::tuple<const char *, const Loader &, Bytes, bool> cases[] = {
      {"picture", asPicture, Bytes(24), true},
      {"short picture", asPicture, Bytes(22), false},
      {"long picture", asPicture, Bytes(26), false},
      {"patch", asPatch, patch, true},
      {"filler as patch", asPatch, kVelmoraFiller, true},
      {"no patch", asPatch, {}, false},
      {"cut patch", asPatch, cut(patch), false},
      {"patch with a rest", asPatch, plus(patch, {0}), false},
      {"patch with an empty run", asPatch, foregroundRuns({{1, 1, 0}}), false},
      {"foreground with pixels", asForeground, patch, true},
      {"foreground without", asForeground, foregroundRuns({{1, 2, 3}}), true},
      {"filler as foreground", asForeground, kVelmoraFiller, true},
      {"foreground too far right", asForeground, foregroundRuns({{2, 2, 3}}), false},
      {"foreground too low", asForeground, foregroundRuns({{1, 3, 3}}), false},
      {"foreground with an empty run", asForeground, foregroundRuns({{1, 1, 0}}), false},
      {"cut foreground", asForeground, cut(patch), false},
      {"animation", asThreeFrames, animation, true},
      {"filler as animation", asThreeFrames, kVelmoraFiller, true},
      {"no animation", asThreeFrames, {}, false},
      {"cut animation", asThreeFrames, cut(animation), false},
      {"animation of one frame", asThreeFrames, stripSprite({picture(1, {1})}, {}), false},
      {"mask", asMask, {1, 5, 0, 2, 7, 0}, true},
      {"short mask", asMask, {1, 11, 0}, false},
      {"long mask", asMask, {1, 13, 0}, false},
      {"mask with an empty run", asMask, {1, 0, 0, 1, 12, 0}, false},
      {"mask with a rest", asMask, {1, 12, 0, 1}, false},
      {"table", asMaskTable, Bytes(1536), true},
      {"short table", asMaskTable, Bytes(1535), false},
      {"long table", asMaskTable, Bytes(1537), false},
  };
  for (const auto &[name, load, data, loads] : cases) EXPECT_EQ(load(data), loads) << name;
}

TEST_F(VelmoraMedia, PatchesFramesAndForegroundsAreMovedAndClipped) {
  ManagedSurface surface(3, 2, kVelmoraPixelFormat);
  VelmoraPatch layer;
  ASSERT_TRUE(layer.load(patch));
  // Moves the patch from {1, 1} to {-1, 0}, so its first column is cut off: 2 and 3 remain of the
  // upper row, 5 and 6 of the lower.
  layer.draw(surface, {-2, -1});
  EXPECT_EQ(pixelsOf(surface), (Pixels{2, 3, 0, 5, 6, 0}));

  VelmoraAnimation frames;
  ASSERT_TRUE(frames.load(animation, 3));
  // Frame 2 lands at {2, 0}: its 1 is drawn and its 2 falls off the right edge.
  frames.draw(surface, 2, {0, -1});
  // Frame 1 lands at {-1, 1}: its transparent pixel lies outside and its 9 hits the first column.
  frames.draw(surface, 1, {-3, 0});
  // One past the last frame; nothing may be drawn.
  frames.draw(surface, 3);
  EXPECT_EQ(pixelsOf(surface), (Pixels{2, 3, 1, 9, 6, 0}));

  VelmoraForeground foreground;
  ASSERT_TRUE(foreground.load(patch, {4, 3}));
  const auto background =
      std::make_shared<ManagedSurface>(picture(4, {10, 11, 12, 13, 20, 21, 22, 23, 30, 31, 32, 33}));
  // The patch supplies only the shape, the colours come from the background at the same place: 21,
  // 22, 23 above and 32, 33 below. The 9 survives under the transparent pixel.
  foreground.draw(surface, background, {-1, -1});
  EXPECT_EQ(pixelsOf(surface), (Pixels{21, 22, 23, 9, 32, 33}));
}

TEST_F(VelmoraMedia, DamagedPicturesStayInsideTheirSurface) {
  ManagedSurface whole(8, 8, kVelmoraPixelFormat);
  // A 4 x 4 window into the middle of `whole` that shares its pixels, so anything drawn past its
  // edges lands in the border around it.
  Graphics::Surface inner = whole.getSubArea({2, 2, 6, 6});
  for (const Bytes &data : alteredCopies(patch)) {
    VelmoraPatch layer;
    // The result is ignored on purpose: drawing must stay within bounds after a failed load as
    // well.
    layer.load(data);
    layer.draw(inner, {-1, -1});
  }
  for (const Bytes &data : alteredCopies(animation)) {
    VelmoraAnimation frames;
    if (!frames.load(data, 3)) continue;
    for (uint32 frame = 0; frame < 3; ++frame) frames.draw(inner, frame, {-1, -1});
  }
  // With the window blanked, any pixel that is not 0 must have been written outside it.
  inner.fillRect(inner.bounds(), 0);
  EXPECT_EQ(pixelsOf(whole), Pixels(64));
}

TEST_F(VelmoraMedia, AMaskAnswersZeroOutsideTheRoom) {
  Bytes table(1536, 9);
  // The rest of the table holds 9, so the 4 can only come from the light column at mask value 2.
  // That value covers just the last pixel, {2, 1}, because the run of 1 takes the first five.
  table[3 * 256 + 2] = 4;
  VelmoraMask mask;
  ASSERT_TRUE(loadVelmoraMask(archiveOf({{4, {1, 5, 0, 2, 1, 0}}, {5, table}}), 4, 3, 2, mask));
  EXPECT_EQ(mask.value({1, 1}), 1);
  EXPECT_EQ(mask.zone({2, 1}, VelmoraMask::kLight), 4);
  // Looking up mask value 0 in the table would give 9, so the expected 0 shows that the table is
  // not consulted out here.
  for (const Common::Point outside : {Common::Point(-100, 1), {3, 0}, {0, 2}, {0, -1}}) {
    EXPECT_EQ(mask.zone(outside, VelmoraMask::kWalk), 0);
  }
}

TEST_F(VelmoraMedia, DimmingScalesEachChannel) {
  ManagedSurface surface = picture(2, {0xFFFF, 10 << 11 | 21 << 5 | 3});
  // A factor above one changes nothing; the second pixel would otherwise not come out as 5, 10, 1
  // below.
  dimVelmoraViewport(surface, 5, 4);
  EXPECT_EQ(surface.getPixel(0, 0), 0xFFFFu);
  // Each channel is halved by itself and rounded down: 31 gives 15, 63 gives 31, 21 gives 10.
  dimVelmoraViewport(surface, 1, 2);
  EXPECT_EQ(pixelsOf(surface), (Pixels{15 << 11 | 31 << 5 | 15, 5 << 11 | 10 << 5 | 1}));
}

TEST_F(VelmoraMedia, TheResidentArchiveFindsItsPrefix) {
  const std::map<int, Bytes> entries{{0, {1}}, {146, {2, 3}}, {499, {4, 5, 6}}};
  VelmoraResidentArchive archive;
  Bytes data;
  // The same entries lie behind prefixes of two lengths, and the archive is opened anew each time
  // without being told which.
  for (const int prefix : {10, 20}) {
    files->set("RESOURCE.000", velmoraResidentArchive(entries, prefix));
    ASSERT_TRUE(archive.open()) << prefix;
    for (const auto &[entry, content] : entries) EXPECT_TRUE(archive.read(entry, data) && data == content) << prefix;
    // Entry 1 exists but is empty, and 500 is one past the last; both count as failures.
    EXPECT_FALSE(archive.read(1, data) || archive.read(500, data));
  }
  // With the last byte gone, opening must fail, and afterwards nothing of the earlier archive may
  // be readable.
  files->set("RESOURCE.000", cut(velmoraResidentArchive(entries)));
  EXPECT_FALSE(archive.open() || archive.read(0, data));
  EXPECT_TRUE(system.warnings.empty());
}

TEST_F(VelmoraMedia, ALongFilmSeeksInAnyOrder) {
  files->set("DATAVF02.001", filmWithBlankedHeader(film(3100)));
  VelmoraVideo inSequence, jumping;
  // Only one film file is set, so the built name and the written one must both lead to it.
  ASSERT_TRUE(inSequence.load(velmoraFilmName('F', 2, 0)) && jumping.load("DATAVF02.001"));
  EXPECT_EQ(jumping.frameCount(), 3100u);
  // 40 per frame gives 200,000 / 40 = 5000. The result is not limited to the 3100 frames that
  // exist.
  EXPECT_EQ(jumping.frameAtTime(200'000), 5000u);

  ManagedSurface screen(128, 75, kVelmoraPixelFormat);
  // Before the first decoded frame there is nothing to draw.
  EXPECT_FALSE(jumping.draw(screen, screen.bounds()));
  const auto shown = [&](VelmoraVideo &video, uint32 frame) {
    EXPECT_TRUE(video.decodeToFrame(frame) && video.draw(screen, screen.bounds())) << frame;
    return screen.bytes;
  };
  // Covers the last frame, a return to the start, the same frame twice, one step back and long
  // jumps both ways.
  const uint32 order[] = {3099, 0, 1700, 1700, 1699, 2, 2400, 1701};
  std::map<uint32, Bytes> expected;
  // Decoding frame by frame gives the reference pictures, so a jump is compared with what normal
  // playing would show.
  for (uint32 frame = 0; frame < 3100; ++frame) {
    ASSERT_TRUE(inSequence.decodeToFrame(frame));
    if (std::count(std::begin(order), std::end(order), frame)) expected[frame] = shown(inSequence, frame);
  }
  // If neighbouring frames looked alike, stopping one frame off would go unnoticed.
  EXPECT_NE(expected[1699], expected[1700]);
  for (const uint32 frame : order) EXPECT_EQ(shown(jumping, frame), expected[frame]) << frame;
  EXPECT_FALSE(jumping.decodeToFrame(3100));

  files->set("DATAVF03.001", Bytes(64));
  // One file is all zeros and the other does not exist. A failed load must also drop the film that
  // was there before.
  EXPECT_FALSE(jumping.load("DATAVF03.001") || jumping.load("DATAVF04.001"));
  EXPECT_EQ(jumping.frameCount(), 0u);
}

TEST_F(VelmoraMedia, APortraitGoesRoundItsMouths) {
  const Bytes talking = portraitChunk({picture(1, {10}), picture(1, {11}), picture(1, {12})});
  files->set("DATAPH03.000", chunkArchive({{0, talking}, {1, portraitChunk({picture(1, {20})})}, {2, cut(talking)}}));
  VelmoraFilmPortrait portraits;
  EXPECT_FALSE(portraits.load('H', 4));
  ASSERT_TRUE(portraits.load('H', 3));

  ManagedSurface screen(2, 2, kVelmoraPixelFormat);
  const auto shown = [&](unsigned portrait, unsigned frame) {
    // The single pixel is stretched over the whole 2 x 2 screen, so the far corner shows its
    // colour. A failed draw is reported as 0, a colour none of the portraits uses.
    return portraits.draw(screen, screen.bounds(), portrait, frame) ? screen.getPixel(1, 1) : 0;
  };
  // Frame 0 shows the first picture; after that only the others take turns, so frame 3 is back at
  // 11.
  for (unsigned frame = 0; const uint32 colour : {10, 11, 12, 11, 12}) EXPECT_EQ(shown(0, frame++), colour);
  EXPECT_EQ(shown(1, 7), 20u);
  // Portrait 2 is cut short, 3 has no chunk, and 40 lies far beyond both.
  for (const unsigned unknown : {2, 3, 40}) EXPECT_EQ(shown(unknown, 0), 0u);
}

#ifdef __SANITIZE_ADDRESS__
extern "C" size_t __sanitizer_get_current_allocated_bytes();

TEST_F(VelmoraMedia, PortraitsTakeNoMoreMemoryThanTheirFile) {
  Bytes tinyPictures(100'000);
  tinyPictures[0] = tinyPictures[2] = 1;
  files->set("DATAPH03.000", chunkArchive({}, tinyPictures));
  ManagedSurface screen(2, 2, kVelmoraPixelFormat);
  VelmoraFilmPortrait portraits;

  const size_t before = __sanitizer_get_current_allocated_bytes();
  ASSERT_TRUE(portraits.load('H', 3));
  for (unsigned portrait = 0; portrait < 40; ++portrait)
    EXPECT_TRUE(portraits.draw(screen, screen.bounds(), portrait, 7));
  // A copy of the data for each of the 40 portraits would take about 4,000,000 bytes; the limit is
  // three times the 100,000 put in.
  EXPECT_LT(__sanitizer_get_current_allocated_bytes(), before + 3 * tinyPictures.size());
}
#endif

TEST_F(VelmoraMedia, TextIsWrappedOutlinedAndClipped) {
  const Graphics::Font &font = velmoraFont();
  using Lines = Common::Array<Common::U32String>;
  // Measured with the font itself, so the test holds whatever the widths of its letters.
  const int width = font.getStringWidth(Common::U32String(U"mañana más"));
  // A line of exactly the given width still fits, and both spaces at the break disappear. One
  // pixel less sends the second word to the next line.
  EXPECT_EQ(wrapVelmoraText(U"mañana más  tarde", width), (Lines{U"mañana más", U"tarde"}));
  EXPECT_EQ(wrapVelmoraText(U"mañana más tarde", width - 1), (Lines{U"mañana", U"más tarde"}));
  // A word too long for a line is cut between letters.
  EXPECT_EQ(wrapVelmoraText(U"WWW", font.getCharWidth('W') * 2), (Lines{U"WW", U"W"}));

  constexpr uint16 kGround = 0x8410, kInk = 0xFFFF;
  ManagedSurface surface(30, 12, kVelmoraPixelFormat);
  surface.fillRect(surface.bounds(), kGround);
  // The box reaches past the surface on all four sides, so the text is drawn across its edges.
  drawVelmoraText(surface, U"¿HÉH╬?", {-40, -10, 70, 22}, kInk);
  const Pixels pixels = pixelsOf(surface);
  EXPECT_GT(std::count(pixels.begin(), pixels.end(), kInk), 20);
  // Ground and ink are both brighter than this, so a pixel this dark can only belong to the
  // outline.
  EXPECT_LT(*std::min_element(pixels.begin(), pixels.end()), 0x1000);
}

}  // namespace
}  // namespace Kestravel::Velmora
