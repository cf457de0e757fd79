// The pictures of a room's archive, each read when it is first drawn and then kept.
#pragma once

#include <map>

#include "resources/chunk_archive.h"
#include "velmora/media/animation.h"
#include "velmora/media/pictures.h"
#include "velmora/scene/room.h"

namespace Kestravel::Velmora {

// What is missing or broken while the room runs is a fatal error.
class RoomArt {
public:
  bool open(const VelmoraRoom &room);
  ChunkArchive &archive() { return _archive; }

  bool loadBackground(uint16 chunk);
  DrawTarget changeBackground();
  void patchBackground(uint16 chunk);  // costs nothing when that patch was the last change
  void drawBackground(DrawTarget surface, Common::Point view) const;
  void drawForeground(DrawTarget surface, uint16 chunk, Common::Point view);
  void drawPicture(DrawTarget surface, uint16 chunk);  // of the viewport's size
  void drawPatch(DrawTarget surface, uint16 chunk, Common::Point offset);
  void drawClip(DrawTarget surface, Clip clip, unsigned frame, Common::Point offset);
  // Warns of a frame that the descriptor does not name.
  void checkFrame(Clip clip, unsigned frame) const;

private:
  [[noreturn]] void fail(const char *kind, uint16 chunk) const;

  const VelmoraRoom *_room = nullptr;
  ChunkArchive _archive;
  std::shared_ptr<Graphics::ManagedSurface> _background;
  std::optional<uint16> _topPatch;
  std::map<uint16, VelmoraPicture> _pictures;
  std::map<uint16, VelmoraPatch> _patches;
  std::map<uint16, VelmoraForeground> _foregrounds;
  std::map<uint16, VelmoraAnimation> _clips;
};

}  // namespace Kestravel::Velmora
