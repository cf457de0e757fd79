/*
 * Loads the bitmap font from the resident archive and draws its characters on surfaces of one byte
 * a pixel. load() reads pixels and glyph records, then the character map. Widths and drawing both
 * go through findGlyph(), from character to glyph number to record. Before loading, the glyph list
 * is empty and the map holds zeros, so no character is found.
 */
#include "resources/font.h"

#include "graphics/canvas.h"
#include "host/common/log.h"
#include "resources/resident_archive.h"

namespace Kestravel {
namespace {

constexpr uint32 kPixelEntry = 44, kGlyphEntry = 45;
constexpr uint32 kGlyphRecordSize = 5;
constexpr int kSpaceWidth = 8;
enum GlyphPixel : byte { kInk = 1, kShadow = 2, kOtherShadow = 3 };

bool fail(const char *message) {
  // The message must contain one %s, for the archive's name.
  warning(message, kResidentArchive);
  return false;
}

}  // namespace

bool KestravelFont::load() {
  if (_loaded) return true;
  if (!Common::File::exists(kResidentArchive)) return fail("Failed to open %s for Kestravel font");
  ResidentArchive archive;
  if (!archive.open()) return fail("%s is too small for Kestravel font tables");

  const uint64 offset = archive.chunkTable().offset(kPixelEntry);
  const uint64 pixelBytes = archive.chunkSize(kPixelEntry), recordBytes = archive.chunkSize(kGlyphEntry);
  // The records are read from right behind the pixels, so the two tables must lie back to back;
  // the directory's own offset for the records is not used.
  if (recordBytes % kGlyphRecordSize != 0 || !archive.holds(offset, pixelBytes + recordBytes))
    return fail("%s has invalid Kestravel font table bounds");

  Common::Array<byte> records;
  if (!archive.readAt(offset, pixelBytes, _pixels)) return fail("Failed to read Kestravel font glyph pixels");
  if (!archive.readAt(offset + pixelBytes, recordBytes, records))
    return fail("Failed to read Kestravel font glyph descriptors");

  // Glyphs are appended only after both reads have succeeded, so load() can be tried again without
  // doubling them.
  readGlyphs(records);
  _characterMap = loadCharacterMap();
  _loaded = true;
  return true;
}

void KestravelFont::readGlyphs(const Common::Array<byte> &records) {
  _maxCharWidth = kSpaceWidth;
  for (Common::ByteReader reader(records); reader.left() > 0;) {
    // Braces evaluate the reads from left to right, in the order of the record: two bytes of
    // offset, then yOffset, height and width.
    _glyphs.push_back({reader.u16(), reader.u8(), reader.u8(), reader.u8()});
    _maxCharWidth = std::max(_maxCharWidth, _glyphs.back().advance());
  }
}

const KestravelFont::Glyph *KestravelFont::findGlyph(uint32 chr) const {
  const byte index = _characterMap[byte(chr)];
  // The first test drops the space and missing marks, the second a map entry beyond the loaded
  // records.
  return index < kSpaceGlyph && index < _glyphs.size() ? &_glyphs[index] : nullptr;
}

int KestravelFont::getCharWidth(uint32 chr) const {
  if (_characterMap[byte(chr)] == kSpaceGlyph) return kSpaceWidth;
  const Glyph *glyph = findGlyph(chr);
  // A glyph 10 columns wide advances by 8; a character without a glyph takes no room.
  return glyph ? glyph->advance() : 0;
}

void KestravelFont::drawChar(Graphics::Surface &target, uint32 chr, int x, int y, uint32 colour) const {
  const Glyph *glyph = findGlyph(chr);
  if (!glyph || target.format.bytesPerPixel != 1) return;
  // Skips a glyph whose record points past the pixel table.
  if (size_t(glyph->pixelOffset + glyph->width * glyph->height) > _pixels.size()) return;

  Canvas canvas(target);
  for (int row = 0; row < glyph->height; ++row) {
    const Canvas::Visible part = canvas.claim(x, y + glyph->yOffset + row, glyph->width);
    // Columns cut off on the left are skipped in the source as well, which keeps the visible part
    // aligned.
    const byte *pixels = _pixels.data() + glyph->pixelOffset + row * glyph->width + part.skipped;
    for (int i = 0; i < part.length; ++i) {
      // Pixel values other than ink and the two shadows leave the target as it was.
      if (pixels[i] == kInk) part.target[i] = byte(colour);
      if (pixels[i] == kShadow || pixels[i] == kOtherShadow) part.target[i] = _shadowColour;
    }
  }
}

}  // namespace Kestravel
