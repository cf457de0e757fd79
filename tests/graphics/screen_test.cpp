#include "graphics/present.h"
#include "tests/support/game_files.h"

namespace Kestravel {
namespace {

struct IndexedScreen : GameFilesTest {
  IndexedScreen() { system.initGraphics(kScreenWidth, kScreenHeight, Graphics::PixelFormat::createFormatCLUT8()); }

  uint32 pixel(int x, int y) const { return system.getScreen().getPixel(x, y); }
  byte red(int colour) const { return system.getPalette().rgb[3 * colour]; }

  IndexedSurfaceBuffer picture{kSceneBytes};
  Bytes colours = Bytes(kPaletteBytes, 63);
  Palette6Bit palette;
};

TEST_F(IndexedScreen, ShowsAWindowOrBlackWhereThePictureEnds) {
  picture.clear(1);
  picture[10 * kSceneWidth + 384] = 2;
  presentIndexedFrame(picture.surface(), colours, palette, {384, 10});
  EXPECT_EQ(std::tuple(pixel(0, 0), pixel(639, 469), pixel(639, 470)), std::tuple(2u, 1u, 0u));
  EXPECT_EQ(system.framesShown, 1u);
  uploadScreen(picture.surface(), {385, 0});
  EXPECT_EQ(pixel(0, 0), 0u);
}

TEST_F(IndexedScreen, SendsOnlyWhatChanged) {
  presentIndexedFrame(picture.surface(), colours, palette);
  const uint32 version = system.pictureVersion();
  presentIndexedFrame(picture.surface(), colours, palette);
  EXPECT_EQ(system.pictureVersion(), version);

  picture.clear(1);
  EXPECT_TRUE(uploadScreen(picture.surface(), {}, {630, -5, 700, 1}));
  EXPECT_EQ(std::tuple(pixel(629, 0), pixel(630, 0), pixel(639, 0), pixel(639, 1)), std::tuple(0u, 1u, 1u, 0u));
}

TEST_F(IndexedScreen, UploadsTheRangeOfChangedColours) {
  EXPECT_TRUE(palette.uploadFrom6Bit(colours));
  EXPECT_EQ(red(255), 252);
  system.setPalette(Bytes(kPaletteBytes, 7).data(), 0, kPaletteColours);
  EXPECT_FALSE(palette.uploadFrom6Bit(colours));

  colours[3 * 10] = 1;
  colours[3 * 200] = 99;
  EXPECT_TRUE(palette.uploadFrom6Bit(colours));
  EXPECT_EQ((Bytes{red(9), red(10), red(11), red(200), red(201)}), (Bytes{7, 4, 252, 255, 7}));

  palette.markAllDirty();
  EXPECT_TRUE(palette.uploadFrom6Bit(cutTo(colours, 300)));
  EXPECT_EQ((Bytes{red(0), red(99), red(100)}), (Bytes{252, 252, 0}));
}

TEST(IndexedBuffer, HasWholeRowsButClearsOnlyItsSize) {
  IndexedSurfaceBuffer buffer(1025);
  buffer.clear(5);
  EXPECT_EQ(std::tuple(buffer.surface().h, buffer[1024], buffer[1025]), std::tuple(2, 5, 0));
  buffer.resize(0);
  EXPECT_TRUE(buffer.surface().empty());
}

TEST(ShadowTable, TakesTheFirstNearestColourOfTheSameGroup) {
  Bytes palette(kPaletteBytes), table;
  for (const auto &[index, grey] : {std::pair(1, 60), {2, 44}, {3, 46}, {208, 45}, {209, 60}})
    std::fill_n(&palette[3 * index], 3, grey);
  buildPresentationPaletteRemapTable(palette, table);
  EXPECT_EQ((Bytes{table[1], table[209], table[100], table[255]}), (Bytes{2, 208, 0, 210}));
  buildPresentationPaletteRemapTable(cutTo(palette, 767), table);
  EXPECT_EQ((Bytes{table[1], table[255]}), (Bytes{1, 255}));
}

}  // namespace
}  // namespace Kestravel
