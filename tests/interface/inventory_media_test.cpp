/*
 * Feeds the media player small archives made up on the spot and checks the palette, the pixels and
 * the warnings that result. A still or the tape has to be loaded before anything can be drawn, and
 * each load takes the place of the one before.
 */
#include "interface/inventory_media.h"

#include <gtest/gtest.h>

#include "host/system/virtual_system.h"
#include "tests/support/formats.h"
#include "tests/support/sample_game.h"

namespace Kestravel {
namespace {

Graphics::ManagedSurface dot(byte colour) {
  Graphics::ManagedSurface picture(1, 1, Graphics::PixelFormat::createFormatCLUT8());
  picture.bytes[0] = colour;
  return picture;
}

struct InventoryMedia : testing::Test {
  std::shared_ptr<SampleGame> data = std::make_shared<SampleGame>();
  VirtualSystem system{data};
  InventoryMediaPlayer player;
};

TEST_F(InventoryMedia, LoadsAStillAndTheRunningTape) {
  Frames frames;
  // Frame n is a single dot of colour 100 + n, so a pixel tells which frame was drawn.
  for (byte frame = 0; frame < 10; ++frame) frames.push_back(dot(100 + frame));
  // Most chunks are filled with their own number, so a palette or pixel names the chunk it came
  // from.
  data->set("RESOURCE.I04", chunkArchive({{8, Bytes(768, 8)},
                                          {9, blockList(dot(50), {3, 4})},
                                          {10, stripSprite(frames, {7, 8})},
                                          {15, Bytes(768, 15)},
                                          {16, Bytes(kSceneBytes, 16)}}));
  ASSERT_TRUE(player.loadZuzTape());
  ASSERT_TRUE(player.loadStill(kBookStill));
  // The still has replaced the tape, so this must draw nothing and leave the book's 16 in place.
  player.drawZuzTapeFrame(0);
  EXPECT_EQ(player.palette(), Bytes(768, 15));
  EXPECT_EQ(player.framebuffer().getPixel(7, 8), 16u);

  ASSERT_TRUE(player.loadZuzTape());
  player.drawZuzTapeFrame(9);
  // Ten frames end at 9. Asking for frame 10 must leave the last one, 109, on show.
  player.drawZuzTapeFrame(10);
  EXPECT_EQ(player.palette(), Bytes(768, 8));
  EXPECT_EQ(player.framebuffer().getPixel(0, 0), 0u);
  EXPECT_EQ(player.framebuffer().getPixel(3, 4), 50u);
  EXPECT_EQ(player.framebuffer().getPixel(7, 8), 109u);
}

TEST_F(InventoryMedia, SaysWhichChunkIsWrong) {
  EXPECT_FALSE(player.loadZuzTape());
  // Chunk 11 has a full palette, but 12 is too short to be its picture, and 13 is absent.
  data->set("RESOURCE.I04", chunkArchive({{11, Bytes(768)}, {12, Bytes(100)}}));
  EXPECT_FALSE(player.loadStill(kPaperStill));
  EXPECT_FALSE(player.loadStill(kDiaryStill));
  EXPECT_FALSE(player.loadStill(InventoryMediaId(5)));
  // Four loads fail but only three warn: an id outside the known stills is turned down silently.
  EXPECT_EQ(system.warnings, (Common::Array<Common::String>{"Failed to open RESOURCE.I04 chunk 8",
                                                            "RESOURCE.I04 chunk 12 has unexpected size 100",
                                                            "Failed to open RESOURCE.I04 chunk 13"}));
}

}  // namespace
}  // namespace Kestravel
