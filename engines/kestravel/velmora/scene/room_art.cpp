#include "velmora/scene/room_art.h"

#include <algorithm>

#include "host/common/log.h"

namespace Kestravel::Velmora {

bool RoomArt::open(const VelmoraRoom &room) {
  _room = &room;
  return _archive.open(room.archiveName(), room.chunkCount()) || warnOfBadFile(room.archiveName());
}

bool RoomArt::loadBackground(uint16 chunk) {
  const int height = _room->pictureHeight ? _room->pictureHeight : _room->size.y;
  return loadVelmoraSurface(_archive, chunk, _room->size.x, height, _background);
}

void RoomArt::drawBackground(Graphics::Surface &surface, Common::Point view) const {
  if (view.x + surface.w > _background.w || view.y + surface.h > _background.h) surface.fillRect(surface.bounds(), 0);
  surface.copyFrom(_background, -view.x, -view.y, _background.bounds());
}

void RoomArt::drawForeground(Graphics::Surface &surface, uint16 chunk, Common::Point view) {
  const auto [entry, fresh] = _foregrounds.try_emplace(chunk);
  Common::Array<uint8> data;
  if (fresh && !(_archive.readVariableChunk(chunk, data) && readVelmoraRuns(data, _room->size, entry->second)))
    fail("foreground", chunk);

  for (const VelmoraRun &run : entry->second)
    surface.copyFrom(_background, run.x - view.x, run.y - view.y, {run.x, run.y, run.x + run.length, run.y + 1});
}

void RoomArt::drawPicture(Graphics::Surface &surface, uint16 chunk) {
  const auto [entry, fresh] = _pictures.try_emplace(chunk);
  if (fresh && !loadVelmoraSurface(_archive, chunk, surface.w, surface.h, entry->second)) fail("picture", chunk);
  surface.copyFrom(entry->second, 0, 0, entry->second.bounds());
}

void RoomArt::drawPatch(Graphics::Surface &surface, uint16 chunk, Common::Point offset) {
  const auto [entry, fresh] = _patches.try_emplace(chunk);
  if ((fresh && !_archive.readVariableChunk(chunk, entry->second)) ||
      !applyVelmoraPatch(entry->second, surface, offset))
    fail("patch", chunk);
}

void RoomArt::drawClip(Graphics::Surface &surface, Clip clip, unsigned frame, Common::Point offset) {
  checkFrame(clip, frame);
  VelmoraAnimation &animation = _clips[clip.chunk];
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
  if (!named || frame >= clip.frames)
    warning("Velmora: room %u has no frame %u of animation %u", _room->number, frame, clip.chunk);
}

}  // namespace Kestravel::Velmora
