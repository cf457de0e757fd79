/*
 * Lays one picture of a translation pack over one chunk of the game's data, changing the chunk in
 * place. `readImageOverlay` takes a record from the pack's index and checks its numbers;
 * `applyImageOverlay` later loads the bitmap and branches by mode. A palette is replaced whole,
 * while a picture or block list is mixed with the bitmap pixel by pixel through the mask. On false
 * the chunk may be half changed, so the caller must discard it.
 */
#include "resources/image_overlay.h"

#include "graphics/block_list.h"
#include "graphics/indexed_surface.h"
#include "graphics/palette.h"
#include "host/graphics/image.h"

namespace Kestravel {
namespace {

struct Image {
  Graphics::ManagedSurface bitmap;
  Graphics::Palette palette;
  Common::Array<byte> mask;  // 0 keeps the pixel underneath, 1 takes the bitmap's

  size_t pixelCount() const { return size_t(bitmap.w) * bitmap.h; }
};

Common::Array<byte> contentOf(const std::unique_ptr<Common::SeekableReadStream> &stream) {
  return stream ? stream->readAll() : Common::Array<byte>();
}

// `picture` has the bitmap's size.
bool paste(const Image &image, Common::Array<byte> &picture) {
  // A missing mask arrives here as an empty array and fails this test.
  if (image.mask.size() != image.pixelCount()) return false;
  for (size_t i = 0; i < picture.size(); ++i) {
    if (image.mask[i] > 1) return false;
    if (image.mask[i]) picture[i] = image.bitmap.pixels[i];
  }
  return true;
}

// The index that colour `index` of the game has in the bitmap's palette; unchanged when it is not there.
byte sameColourIn(const Graphics::Palette &palette, std::span<const byte> gameColours, byte index) {
  // The game's components are a quarter of the bitmap's, so 63 matches 252 but not 255.
  const auto matches = [&](uint32 other) {
    for (uint32 component = 0; component < 3; ++component)
      if (palette.rgb[3 * other + component] != gameColours[3 * index + component] * 4) return false;
    return true;
  };
  // The colour's own number is tried first, so that a colour standing twice in the palette is not
  // moved to its first place.
  if (matches(index)) return index;
  for (uint32 other = 0; other < kPaletteColours; ++other)
    if (matches(other)) return byte(other);
  return index;
}

bool replacePalette(const Image &image, Common::Array<byte> &chunk) {
  if (chunk.size() != kPaletteBytes) return false;
  for (uint32 i = 0; i < kPaletteBytes; ++i) chunk[i] = image.palette.rgb[i] >> 2;
  return true;
}

bool renumberColours(const Image &image, const Common::Array<byte> &gameColours, Common::Array<byte> &picture) {
  if (gameColours.size() != kPaletteBytes) return false;
  std::array<byte, kPaletteColours> renumbered;
  for (uint32 index = 0; index < kPaletteColours; ++index)
    renumbered[index] = sameColourIn(image.palette, gameColours, byte(index));
  for (byte &pixel : picture) pixel = renumbered[pixel];
  return true;
}

bool patchPicture(const Image &image, uint8 paletteChunk, const ChunkArchive &original, Common::Array<byte> &chunk) {
  if (chunk.size() != image.pixelCount()) return false;
  // Renumbering comes before pasting, or the pasted pixels, already in the bitmap's numbering,
  // would be changed too. A missing palette chunk reads as empty and fails.
  if (paletteChunk != ImageOverlay::kNoPalette &&
      !renumberColours(image, contentOf(original.openChunk(paletteChunk)), chunk))
    return false;
  return paste(image, chunk);
}

// The new list is the bitmap's rectangle, row by row, with what the old one drew there underneath.
bool patchBlockList(const Image &image, int x, int y, Common::Array<byte> &chunk) {
  const int width = image.bitmap.w, height = image.bitmap.h;
  if (x + width > kSceneWidth || y + height > kSceneHeight) return false;

  Graphics::ManagedSurface picture;
  picture.create(width, height, Graphics::PixelFormat::createFormatCLUT8());
  // The move puts scene position (x, y) at the picture's corner. What the old list drew outside
  // this rectangle is not in the new one.
  drawResourceBlockList(chunk, Canvas(picture).movedBy(-x, -y));
  if (!paste(image, picture.bytes)) return false;

  Common::WriteStream list;
  // A row count, then x, y, width and pixels for each row: 2 rows of 3 pixels take 2 + 2 * (6 + 3)
  // = 20 bytes.
  list.writeUint16LE(uint16(height));
  for (int row = 0; row < height; ++row) {
    for (const int field : {x, y + row, width}) list.writeUint16LE(uint16(field));
    list.write(picture.getBasePtr(0, row), width);
  }
  chunk = list.bytes();
  return true;
}

}  // namespace

std::optional<ImageOverlay> readImageOverlay(Common::ByteReader &index, const Common::String &extension) {
  const uint8 chunk = index.u8(), image = index.u8(), mode = index.u8(), paletteChunk = index.u8();
  const uint16 x = index.u16(), y = index.u16();
  if (chunk >= kChunksPerArchive || image >= kChunksPerArchive || mode > ImageOverlay::kPalette) return std::nullopt;
  if (paletteChunk >= kChunksPerArchive && paletteChunk != ImageOverlay::kNoPalette) return std::nullopt;
  // Image 7 of extension 003 gives images/003-7, to which .bmp and .mask are added.
  const Common::String imageBase = Common::format("images/%s-%u", extension.c_str(), image);
  return ImageOverlay{imageBase, chunk, ImageOverlay::Mode(mode), paletteChunk, x, y};
}

bool applyImageOverlay(const ImageOverlay &overlay, const Common::Archive &pack, const ChunkArchive &original,
                       Common::Array<byte> &chunk) {
  Image image;
  const auto bitmap = pack.open(overlay.bitmapName());
  // An empty bitmap is refused, since its pixel count of 0 would agree with a missing mask.
  if (!bitmap || !Graphics::decodeBitmap(*bitmap, image.bitmap, image.palette) || image.pixelCount() == 0) return false;
  if (overlay.mode == ImageOverlay::kPalette) return replacePalette(image, chunk);

  image.mask = contentOf(pack.open(overlay.maskName()));
  if (overlay.mode == ImageOverlay::kPicture) return patchPicture(image, overlay.paletteChunk, original, chunk);
  return patchBlockList(image, overlay.x, overlay.y, chunk);
}

}  // namespace Kestravel
