/*
 * Reads the interface pictures of a chapter and paints the inventory panel, its items and the
 * pointer. load() has to come first and reads again only for another chapter. A picture that could
 * not be read is left empty, and the drawing code tests for empty bounds to fall back on a name or
 * another pointer.
 */
#include "velmora/interface/art.h"

#include "host/graphics/image.h"
#include "host/system/osystem.h"
#include "velmora/interface/layout.h"
#include "velmora/interface/paint.h"
#include "velmora/inventory/inventory.h"
#include "velmora/media/font.h"
#include "velmora/media/resident.h"

namespace Kestravel::Velmora {
namespace {

constexpr uint32 kPointerCount = 8;
constexpr int kPointerSize = 64;  // a pointer is stored on a square whose middle points

VelmoraAnimation readPictures(VelmoraResidentArchive &archive, uint32 entry, uint32 frames) {
  Common::Array<uint8> data;
  VelmoraAnimation pictures;
  if (!archive.read(entry, data) || !pictures.load(std::move(data), frames)) return {};
  return pictures;
}

bool hasPicture(const VelmoraAnimation &pictures, uint32 frame) { return !pictures.bounds(frame).isEmpty(); }

uint32 opaque(uint16 rgb565) {
  // Each channel is stretched to the full 0 to 255, so 31 in five bits becomes 255 and 16 becomes
  // 131. The alpha byte is set in full.
  const uint32 red = (rgb565 >> 11) * 255 / 31, green = (rgb565 >> 5 & 63) * 255 / 63, blue = (rgb565 & 31) * 255 / 31;
  return 0xFF000000 | red << 16 | green << 8 | blue;
}

Graphics::CursorImage cursorOf(const VelmoraAnimation &pointers, uint32 frame) {
  Graphics::CursorImage image{kPointerSize, kPointerSize, {kPointerSize / 2, kPointerSize / 2}, {}};
  image.argb.resize(kPointerSize * kPointerSize);
  pointers.forEachRun(frame, [&](int x, int y, std::span<const uint8> run) {
    // Pixels past the right or lower edge of the square are dropped, as writing them would land in
    // the next row or behind the array.
    for (Common::ByteReader pixels(run); pixels.left() && x < kPointerSize && y < kPointerSize; ++x)
      image.argb[y * kPointerSize + x] = opaque(pixels.u16());
  });
  return image;
}

}  // namespace

void InterfaceArt::load(const VelmoraInventory &inventory) {
  if (_chapter == inventory.chapter()) return;
  // Noted before reading, so a failed read is not repeated with each call but only when the
  // chapter changes.
  _chapter = inventory.chapter();
  VelmoraResidentArchive archive;
  if (!archive.open()) return;
  _icons = readPictures(archive, resident::kItemIcons + _chapter, inventory.iconCount());
  _pointers = readPictures(archive, resident::kPointers, kPointerCount);
  _panel = readPictures(archive, resident::kPanel, 1);
}

void InterfaceArt::showPointer(uint8 cursor) {
  // A cursor without a picture becomes 0 before the comparison, so two such cursors in a row do
  // not set the pointer twice. If 0 has no picture either, an empty image is set.
  if (!hasPicture(_pointers, cursor)) cursor = 0;
  if (_pointerShown == cursor) return;
  _pointerShown = cursor;
  OSystem::current().setCursor(hasPicture(_pointers, cursor) ? cursorOf(_pointers, cursor) : Graphics::CursorImage{});
}

void InterfaceArt::drawPanel(DrawTarget screen) const {
  paintBox(screen, layout::kInventoryBar, layout::kPanel, layout::kTile);
  _panel.draw(screen, 0);
}

void InterfaceArt::drawItem(DrawTarget screen, const Common::Rect &place, const VelmoraInventory &inventory, uint8 item,
                            bool marked) const {
  // A place 60 pixels wide leaves a tile of 58 and, inside its edge, a face of 56.
  const Common::Rect tile = layout::inset(place, 1, 1);
  paintBox(screen, tile, layout::kTile, marked ? layout::kAccent : layout::kEdge);
  const uint8 icon = inventory.icon(item);
  const DrawTarget face = screen.getSubArea(layout::inset(tile, 1, 1));
  // The shift brings the middle of the icon's own bounds onto the middle of the face: from (20,
  // 20) to (28, 28) it is (8, 8). Without an icon the shortened name is written instead.
  if (hasPicture(_icons, icon)) return _icons.draw(face, icon, face.bounds().center() - _icons.bounds(icon).center());
  const Common::U32String name = shortenWords(inventory.name(item), face.bounds().width(), VelmoraFontSize::kSmall);
  drawVelmoraText(face, name, face.bounds(), marked ? layout::kAccent : layout::kText, VelmoraFontSize::kSmall);
}

}  // namespace Kestravel::Velmora
