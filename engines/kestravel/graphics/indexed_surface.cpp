/*
 * Sizes a picture by bytes; its last row may reach beyond them.
 */
#include "graphics/indexed_surface.h"

#include <cstring>

namespace Kestravel {

void IndexedSurfaceBuffer::resize(uint32 size) {
  _size = size;
  if (empty()) return _surface.free();
  // 1025 bytes give 2 rows; a size of 0 would wrap here.
  _surface.create(kSceneWidth, int((size - 1) / kSceneWidth + 1), Graphics::PixelFormat::createFormatCLUT8());
}

void IndexedSurfaceBuffer::clear(byte colour) {
  if (!empty()) std::memset(data(), colour, _size);
}

}  // namespace Kestravel
