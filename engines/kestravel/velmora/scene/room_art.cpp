/*
 * Draws the pictures of one room's archive, reading each on demand and keeping it by chunk number.
 * open() must come first, as it sets the room and archive that the loaders read, and
 * loadBackground() must succeed before the background is changed. A picture that cannot be loaded
 * while drawing ends in fail(), which does not return. The background is held by a shared pointer,
 * and changes to it go through changeBackground().
 */
#include "velmora/scene/room_art.h"

#include <algorithm>

#include "host/common/log.h"

namespace Kestravel::Velmora {

bool RoomArt::open(const VelmoraRoom &room) {
  // Only a pointer is kept, so the descriptor must outlive its use here.
  _room = &room;
  return _archive.open(room.archiveName(), room.chunkCount()) || warnOfBadFile(room.archiveName());
}

bool RoomArt::loadBackground(uint16 chunk) {
  const int height = _room->pictureHeight ? _room->pictureHeight : _room->size.y;
  _background = loadVelmoraPicture(_archive, chunk, {_room->size.x, height});
  // A newly loaded background carries no patch, so the same patch must be drawn again when next
  // asked for.
  _topPatch.reset();
  return _background != nullptr;
}

// The frame on the screen keeps the background that it was drawn with, and so sees that this is another.
DrawTarget RoomArt::changeBackground() {
  // The count includes the pointer held here, so at 1 the pixels can be changed in place.
  if (_background.use_count() > 1) _background = std::make_shared<Graphics::ManagedSurface>(*_background);
  _topPatch.reset();
  return *_background;
}

void RoomArt::patchBackground(uint16 chunk) {
  if (_topPatch == chunk) return;
  drawPatch(changeBackground(), chunk, {});
  // Must follow changeBackground(), which clears it because other changes may cover the patch.
  _topPatch = chunk;
}

void RoomArt::drawBackground(DrawTarget surface, Common::Point view) const {
  drawVelmoraPicture(surface, _background, {-view.x, -view.y});
}

void RoomArt::drawForeground(DrawTarget surface, uint16 chunk, Common::Point view) {
  // `fresh` is true only when the chunk had no entry yet, so the archive is read once per chunk.
  const auto [entry, fresh] = _foregrounds.try_emplace(chunk);
  Common::Array<uint8> data;
  if (fresh && !(_archive.readVariableChunk(chunk, data) && entry->second.load(data, _room->size)))
    fail("foreground", chunk);
  entry->second.draw(surface, _background, {-view.x, -view.y});
}

void RoomArt::drawPicture(DrawTarget surface, uint16 chunk) {
  VelmoraPicture &picture = _pictures[chunk];
  // The size of the first surface decides how the picture is loaded; later draws reuse it whatever
  // their surface.
  if (!picture) picture = loadVelmoraPicture(_archive, chunk, {surface.bounds().width(), surface.bounds().height()});
  if (!picture) fail("picture", chunk);
  drawVelmoraPicture(surface, picture);
}

void RoomArt::drawPatch(DrawTarget surface, uint16 chunk, Common::Point offset) {
  const auto [entry, fresh] = _patches.try_emplace(chunk);
  Common::Array<uint8> data;
  if (fresh && !(_archive.readVariableChunk(chunk, data) && entry->second.load(std::move(data)))) fail("patch", chunk);
  entry->second.draw(surface, offset);
}

void RoomArt::drawClip(DrawTarget surface, Clip clip, unsigned frame, Common::Point offset) {
  checkFrame(clip, frame);
  VelmoraAnimation &animation = _clips[clip.chunk];
  // The entries are keyed by chunk alone, so the frame count is compared too: a clip of the same
  // chunk with another count is loaded anew.
  if (animation.frameCount() != clip.frames && !animation.load(_archive, clip.chunk, clip.frames))
    fail("animation", clip.chunk);
  animation.draw(surface, frame, offset);
}

void RoomArt::fail(const char *kind, uint16 chunk) const {
  warnOfBadFile(_archive.fileName());
  error("Cannot load Velmora room %u %s %u", _room->number, kind, chunk);
}

void RoomArt::checkFrame(Clip clip, unsigned frame) const {
  const bool named = std::ranges::count(_room->clips, clip) || std::ranges::count(_room->loops, clip);
  // Frames count from 0, so frame 12 of a clip with 12 frames is already outside. This only warns,
  // and drawClip() still goes on to draw.
  if (!named || frame >= clip.frames)
    warning("Velmora: room %u has no frame %u of animation %u", _room->number, frame, clip.chunk);
}

}  // namespace Kestravel::Velmora
