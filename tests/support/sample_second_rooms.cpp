#include "tests/support/sample_second_rooms.h"

#include <algorithm>
#include <numeric>

#include "host/common/constant_name.h"
#include "tests/support/sample_art.h"
#include "tests/support/sample_second_furniture.h"
#include "tests/support/sample_words.h"
#include "tests/support/velmora_formats.h"
#include "velmora/state/places.h"

namespace Kestravel::Velmora {
namespace {

using Look = SampleGame::Look;

constexpr Common::Point kView{1024, 600};
constexpr uint8 kLeastHotspots = 16;

// The floor is walk zone 1. Where a room blocks that, the actor jumps to his goals unless its own zone stands here.
const std::map<uint16, uint8> kFloorZones{{6220, 2}, {8220, 2}, {8370, 2}, {8400, 8}};

// The museum's hall has a gallery: its own walk zone, with the hotspots that are not on the lower level.
constexpr uint16 kHall = 4060;
constexpr uint8 kFirstLowerHotspot = 12, kLastLowerHotspot = 17, kGalleryZone = 5, kGalleryFloor = 255;
constexpr uint8 kWall = 254;
constexpr int kGalleryRows = 400, kLowerLevel = 600, kHallBoxRows = 191;

uint8 floorZone(const VelmoraRoom &room) { return kFloorZones.contains(room.number) ? kFloorZones.at(room.number) : 1; }

bool inCloseUp(const VelmoraRoom &room, uint8 hotspot) {
  return std::ranges::any_of(room.otherMasks,
                             [&](const OtherMask &mask) { return hotspot >= mask.first && hotspot <= mask.last; });
}

void addBoxes(Boxes &boxes, const Common::Array<uint8> &hotspots, const Common::Rect &area) {
  const int count = int(hotspots.size());
  const auto edge = [&](int index) { return area.left + area.width() * index / count; };
  for (int i = 0; i < count; ++i) boxes[hotspots[i]] = {edge(i), area.top, edge(i + 1), area.bottom};
}

Boxes closeUpBoxes(const OtherMask &mask) {
  Common::Array<uint8> hotspots(mask.last - mask.first + 1);
  std::iota(hotspots.begin(), hotspots.end(), mask.first);
  Boxes boxes;
  addBoxes(boxes, hotspots, {0, 0, kView.x, kView.y / 2});
  return boxes;
}

Graphics::ManagedSurface labelledGround(Common::Point size, int horizon, const Common::String &title,
                                        const Common::String &note) {
  Graphics::ManagedSurface picture(size.x, size.y, kVelmoraPixelFormat);
  SampleArt::Canvas canvas(picture);
  canvas.ground(horizon);
  canvas.title(title, note, {size.x / 2, horizon + 24});
  return picture;
}

}  // namespace

Common::String roomName(uint16 number) {
  std::string_view name;
  switch (number) {
#define ROOM(room)                                  \
  case room:                                        \
    name = Common::constantName<Place::Id(room)>(); \
    break;
#include "velmora/scene/rooms.def"
#undef ROOM
  }
  Common::Array<Common::String> words = SampleWords::split(name);
  std::erase(words, "Finale");
  return SampleWords::label(words);
}

Common::Rect inSight(const VelmoraRoom &room) {
  return {std::max<int>(0, room.camera.minX), 0, std::min<int>(room.size.x, room.camera.maxX + kView.x),
          std::min<int>(room.size.y, room.camera.maxY + kView.y)};
}

Boxes hotspotBoxes(const VelmoraRoom &room) {
  uint8 highest = kLeastHotspots;
  for (const VelmoraHotspot &spot : room.hotspots)
    if (!inCloseUp(room, spot.id)) highest = std::max(highest, spot.id);
  Common::Array<uint8> upper, lower;
  for (int id = 1; id <= highest; ++id) {
    (room.number == kHall && id >= kFirstLowerHotspot && id <= kLastLowerHotspot ? lower : upper).push_back(uint8(id));
  }

  const auto [left, top, right, bottom] = inSight(room);
  Boxes boxes;
  if (room.number == kHall) {
    addBoxes(boxes, upper, {left, top, right, kHallBoxRows});
    addBoxes(boxes, lower, {left, kLowerLevel, right, kLowerLevel + kHallBoxRows});
  } else {
    addBoxes(boxes, upper, {left, bottom - kView.y, right, room.size.y / 2});  // the lowest view shows them too
  }
  return boxes;
}

void addMask(SampleGame::Chunks &chunks, int chunk, const VelmoraRoom &room, const Boxes &boxes, const Ground &ground) {
  Graphics::ManagedSurface mask(room.size.x, room.size.y, Graphics::PixelFormat::createFormatCLUT8());
  Bytes table(VelmoraMask().table.size());
  const auto column = [&](VelmoraMask::Column which) { return table.begin() + which * VelmoraMask::kColumnSize; };
  std::fill_n(column(VelmoraMask::kWalk), VelmoraMask::kColumnSize, floorZone(room));
  std::fill_n(column(VelmoraMask::kFootstep), VelmoraMask::kColumnSize, 1);

  const bool gallery = room.number == kHall;
  if (gallery) {
    mask.fillRect({0, 0, room.size.x, kGalleryRows}, kGalleryFloor);
    column(VelmoraMask::kWalk)[kGalleryFloor] = kGalleryZone;
  }
  if (ground.top || !ground.walls.empty()) column(VelmoraMask::kWalk)[kWall] = 0;
  mask.fillRect({0, 0, room.size.x, ground.top}, kWall);
  for (const Common::Rect &wall : ground.walls) mask.fillRect(wall, kWall);

  for (const auto &[id, box] : boxes) {
    mask.fillRect(box, id);
    column(VelmoraMask::kHotspot)[id] = id;
    if (gallery && box.top < kGalleryRows) column(VelmoraMask::kWalk)[id] = kGalleryZone;
    if (box.bottom <= ground.top) column(VelmoraMask::kWalk)[id] = 0;
  }
  chunks.emplace(chunk, fillRuns(mask));
  chunks.emplace(chunk + 1, table);
}

Bytes samplePicture(Common::Point size, const Common::String &title, const Common::String &note, Look look) {
  constexpr byte kPlainColour = 0x52;
  if (look == Look::kPlain) return Bytes(size_t(size.x) * size.y * kVelmoraPixelFormat.bytesPerPixel, kPlainColour);
  Graphics::ManagedSurface picture = labelledGround(size, size.y - kView.y / 2, title, note);
  if (title.empty()) SampleArt::Canvas(picture).body({size.x / 2, size.y - 40}, kView.y / 2, 180);
  return std::move(picture.bytes);
}

void addSampleRoom(SampleGame::Chunks &chunks, const VelmoraRoom &room, Look look) {
  if (look == Look::kLabelled && room.number < kFirstPresentation) addFurnishedRoom(chunks, room);
  const Common::Point size{room.size.x, room.pictureHeight ? room.pictureHeight : room.size.y};
  chunks.emplace(room.picture, samplePicture(size, {}, {}, look));
  for (const int chunk : room.otherPictures) chunks.emplace(chunk, samplePicture(size, {}, {}, look));
  for (const int chunk : room.closeUps) chunks.emplace(chunk, samplePicture(kView, "A closer look", {}, look));

  const Boxes boxes = room.mask ? hotspotBoxes(room) : Boxes();
  if (room.mask) addMask(chunks, room.mask, room, boxes);
  for (const OtherMask &mask : room.otherMasks)
    addMask(chunks, mask.chunk, room, mask.last ? closeUpBoxes(mask) : boxes);
}

}  // namespace Kestravel::Velmora
