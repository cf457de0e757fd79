#include "host/graphics/image.h"

#include <png.h>

#include "host/system/osystem.h"

namespace Graphics {
namespace {

constexpr int kLargestSide = 4096, kLargestCursor = 256;
constexpr uint16 kBitmapMagic = 'B' | 'M' << 8, kCursorResource = 1, kCursorGroupResource = 12;
constexpr uint32 kOpaque = 0xFF000000;

// The header and colour table that bitmap files and cursors share. Only uncompressed ones are read.
struct BitmapInfo {
  int width = 0, height = 0, bits = 0;
  bool topDown = false;
  Common::Array<uint32> colours;

  bool read(Common::ByteReader &reader) {
    const size_t start = reader.pos();
    const uint32 headerSize = reader.u32();
    const int64 storedWidth = int32(reader.u32()), storedHeight = int32(reader.u32());
    reader.u16();
    bits = reader.u16();
    const uint32 compression = reader.u32();
    reader.bytes(12);
    const uint32 coloursUsed = reader.u32();
    if (headerSize < 40 || compression != 0 || coloursUsed > 256) return false;
    if (bits != 1 && bits != 4 && bits != 8 && bits != 24 && bits != 32) return false;
    if (storedWidth < 1 || storedWidth > kLargestSide || storedHeight == 0 || std::abs(storedHeight) > kLargestSide)
      return false;

    width = int(storedWidth);
    height = int(std::abs(storedHeight));
    topDown = storedHeight < 0;
    reader.seek(start + headerSize);
    colours.resize(coloursUsed || bits > 8 ? coloursUsed : 1u << bits);
    for (uint32 &colour : colours) colour = reader.u32() | kOpaque;
    return reader.ok();
  }
};

size_t rowBytes(int width, int bits) { return size_t(width * bits + 31) / 32 * 4; }

uint32 pixelIn(std::span<const byte> row, int x, int bits) {
  if (bits <= 8) return row[x * bits / 8] >> (8 - bits - x * bits % 8) & ((1 << bits) - 1);
  const auto blueGreenRed = row.subspan(size_t(x) * bits / 8);
  return blueGreenRed[0] | blueGreenRed[1] << 8 | blueGreenRed[2] << 16 | kOpaque;
}

std::optional<CursorImage> decodeCursor(std::span<const byte> resource) {
  Common::ByteReader reader(resource);
  const int16 hotX = reader.s16(), hotY = reader.s16();
  BitmapInfo info;
  if (!info.read(reader) || info.height < 2 || info.width > kLargestCursor || info.height > 2 * kLargestCursor)
    return std::nullopt;

  // The stored height counts the picture and the mask behind it.
  CursorImage cursor = {info.width, info.height / 2, {hotX, hotY}};
  const size_t pitch = rowBytes(cursor.w, info.bits), maskPitch = rowBytes(cursor.w, 1);
  const auto picture = reader.bytes(pitch * cursor.h), mask = reader.bytes(maskPitch * cursor.h);
  if (!reader.ok()) return std::nullopt;

  for (int row = cursor.h - 1; row >= 0; --row) {
    for (int x = 0; x < cursor.w; ++x) {
      uint32 colour = pixelIn(picture.subspan(row * pitch), x, info.bits);
      if (info.bits <= 8) colour = colour < info.colours.size() ? info.colours[colour] : kOpaque;
      cursor.argb.push_back(pixelIn(mask.subspan(row * maskPitch), x, 1) ? 0 : colour);
    }
  }
  return cursor;
}

constexpr uint32 argbOf565(uint32 pixel) {
  const uint32 red = pixel >> 11, green = pixel >> 5 & 63, blue = pixel & 31;
  return kOpaque | (red << 3 | red >> 2) << 16 | (green << 2 | green >> 4) << 8 | (blue << 3 | blue >> 2);
}

uint32 argbOfIndex(uint32 index, const Palette &palette) {
  const byte *rgb = &palette.rgb[index * 3];
  return kOpaque | rgb[0] << 16 | rgb[1] << 8 | rgb[2];
}

}  // namespace

bool decodeBitmap(Common::SeekableReadStream &bmp, ManagedSurface &picture, Palette &palette) {
  const Common::Array<byte> file = bmp.readAll();
  Common::ByteReader reader(file);
  if (reader.u16() != kBitmapMagic) return false;
  reader.bytes(8);
  const uint32 pixelsAt = reader.u32();
  BitmapInfo info;
  if (!info.read(reader) || info.bits != 8 || info.colours.size() != 256) return false;
  reader.seek(pixelsAt);
  const size_t pitch = rowBytes(info.width, info.bits);
  const auto rows = reader.bytes(pitch * info.height);
  if (!reader.ok()) return false;

  picture.create(info.width, info.height, PixelFormat::createFormatCLUT8());
  for (int y = 0; y < info.height; ++y)
    std::copy_n(&rows[(info.topDown ? y : info.height - 1 - y) * pitch], info.width, picture.getBasePtr(0, y));
  for (size_t i = 0; i < palette.rgb.size(); ++i) palette.rgb[i] = byte(info.colours[i / 3] >> (16 - i % 3 * 8));
  return true;
}

Common::Array<CursorImage> readCursorGroup(const Common::WindowsExecutable &program, uint16 id) {
  constexpr size_t kCountAt = 4, kBytesBeforeId = 12, kMostCursors = 16;
  const Common::Array<byte> group = program.getResource(kCursorGroupResource, id);
  Common::ByteReader reader(group, kCountAt);
  Common::Array<CursorImage> cursors(std::min<size_t>(reader.u16(), kMostCursors));
  for (CursorImage &cursor : cursors) {
    reader.bytes(kBytesBeforeId);
    auto decoded = decodeCursor(program.getResource(kCursorResource, reader.u16()));
    if (!decoded || !reader.ok()) return {};
    cursor = std::move(*decoded);
  }
  return cursors;
}

bool createThumbnail(Surface &thumb) {
  return createThumbnail(thumb, OSystem::current().getScreen(), OSystem::current().getPalette());
}

bool createThumbnail(Surface &thumb, const Surface &picture, const Palette &palette) {
  if (picture.empty() || thumb.empty() || thumb.format != PixelFormat::createFormatRGB565()) return false;
  ManagedSurface small(thumb.w, thumb.h, picture.format);
  small.stretchFrom(picture, small.bounds());
  const Common::Array<uint32> argb = toArgb(small, palette);
  const uint32 *pixel = argb.data();
  for (int y = 0; y < thumb.h; ++y)
    for (int x = 0; x < thumb.w; ++x, ++pixel) thumb.row565(y)[x] = rgb565(*pixel >> 16, *pixel >> 8, *pixel);
  return true;
}

Common::Array<uint32> toArgb(const Surface &picture, const Palette &palette) {
  std::array<uint32, 256> colours;
  for (uint32 index = 0; index < colours.size(); ++index) colours[index] = argbOfIndex(index, palette);

  Common::Array<uint32> argb(size_t(picture.w) * picture.h);
  for (int y = 0; y < picture.h; ++y) {
    uint32 *row = argb.data() + size_t(y) * picture.w;
    if (picture.format.bytesPerPixel == 2)
      std::transform(picture.row565(y), picture.row565(y) + picture.w, row, argbOf565);
    else
      std::transform(picture.getBasePtr(0, y), picture.getBasePtr(picture.w, y), row,
                     [&](byte i) { return colours[i]; });
  }
  return argb;
}

bool writePng(const Common::FSNode &file, const uint32 *argb, int width, int height) {
  Common::Array<byte> rgb;
  for (const uint32 pixel : std::span(argb, size_t(width) * height))
    for (const int shift : {16, 8, 0}) rgb.push_back(byte(pixel >> shift));
  png_image image = {
      .version = PNG_IMAGE_VERSION, .width = uint32(width), .height = uint32(height), .format = PNG_FORMAT_RGB};
  return png_image_write_to_file(&image, file.c_str(), 0, rgb.data(), 0, nullptr) != 0;
}

}  // namespace Graphics
