#include "tests/support/sample_second_rooms.h"

#include <algorithm>
#include <numeric>

#include "host/common/text.h"
#include "tests/support/sample_art.h"
#include "tests/support/sample_second_panels.h"
#include "tests/support/velmora_formats.h"
#include "velmora/media/strings.h"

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
constexpr int kGalleryRows = 400, kLowerLevel = 600, kHallBoxRows = 191;

uint8 floorZone(const VelmoraRoom &room) { return kFloorZones.contains(room.number) ? kFloorZones.at(room.number) : 1; }

// The part of the room that the view can reach.
Common::Rect inSight(const VelmoraRoom &room) {
  return {std::max<int>(0, room.camera.minX), 0, std::min<int>(room.size.x, room.camera.maxX + kView.x),
          std::min<int>(room.size.y, room.camera.maxY + kView.y)};
}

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

Common::Array<Common::String> describe(const VelmoraRoom &room, const VelmoraHotspot &spot,
                                       const Common::String &name) {
  Common::Array<Common::String> lines = Common::splitWords(name);
  lines.push_back("");
  for (const ItemUse &use : room.itemUses) {
    if (use.on != spot.id) continue;
    for (const uint8 item : use.items) lines.push_back(item == kAnyItem ? "any item" : Common::format("item %u", item));
  }
  return lines;
}

Graphics::ManagedSurface labelledGround(Common::Point size, int horizon, const Common::String &title,
                                        const Common::String &note) {
  Graphics::ManagedSurface picture(size.x, size.y, kVelmoraPixelFormat);
  SampleArt::Canvas canvas(picture);
  canvas.ground(horizon);
  canvas.title(title, note, {size.x / 2, horizon + 24});
  return picture;
}

Bytes roomPicture(const VelmoraRoom &room, int chunk, Common::Point size, const Boxes &boxes, Look look) {
  const Common::String title = std::to_string(room.number);
  const Common::String note = Common::format("%s, chunk %d", room.archiveName().c_str(), chunk);
  if (look == Look::kPlain) return samplePicture(size, title, note, look);

  Graphics::ManagedSurface picture = labelledGround(size, std::min(room.size.y / 2, size.y - 150), title, note);
  VelmoraStrings strings;
  strings.load(Common::Language::kEnglish);
  for (const VelmoraHotspot &spot : room.hotspots) {
    const auto found = boxes.find(spot.id);
    if (found == boxes.end()) continue;
    const Common::Rect &box = found->second;
    const Common::String name = Common::toUtf8(strings.hotspotName(room.number, spot.id));
    SampleArt::Canvas(picture).hotspot({box.left + 1, box.top + 2, box.right - 1, box.bottom - 2},
                                       std::to_string(spot.id), describe(room, spot, name));
  }
  return std::move(picture.bytes);
}

// A sign with the clip's number and a bar that fills as it plays. Each clip has its own place at the foot of the
// highest view, which the lower ones show too.
Bytes clipSign(const VelmoraRoom &room, const Clip &clip, int place) {
  constexpr int kWidth = 70, kHeight = 20, kGap = 4, kColumns = 9, kSteps = 8;
  Frames pictures;
  for (int step = 1; step <= kSteps; ++step) {
    SampleArt::Canvas canvas(pictures.emplace_back(kWidth, kHeight, kVelmoraPixelFormat));
    canvas.fill({0, 0, kWidth, kHeight}, SampleArt::kBlack);
    canvas.centredText(Common::format("clip %u", clip.chunk), {kWidth / 2, 1}, SampleArt::kWhite);
    canvas.fill({0, kHeight - 4, kWidth * step / kSteps, kHeight}, SampleArt::kGold);
  }
  Common::Array<int> order;
  for (int frame = 0; frame < clip.frames; ++frame) order.push_back(frame * kSteps / clip.frames);
  const int left = inSight(room).center().x - kColumns * (kWidth + kGap) / 2 + place % kColumns * (kWidth + kGap);
  return spanAnimation(pictures, order, {left, kView.y - (place / kColumns + 1) * (kHeight + kGap)});
}

}  // namespace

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

void addMask(SampleGame::Chunks &chunks, int chunk, const VelmoraRoom &room, const Boxes &boxes) {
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
  for (const auto &[id, box] : boxes) {
    mask.fillRect(box, id);
    column(VelmoraMask::kHotspot)[id] = id;
    if (gallery && box.top < kGalleryRows) column(VelmoraMask::kWalk)[id] = kGalleryZone;
  }
  chunks.emplace(chunk, fillRuns(mask));
  chunks.emplace(chunk + 1, table);
}

Bytes samplePicture(Common::Point size, const Common::String &title, const Common::String &note, Look look) {
  constexpr byte kPlainColour = 0x52;
  if (look == Look::kPlain) return Bytes(size_t(size.x) * size.y * kVelmoraPixelFormat.bytesPerPixel, kPlainColour);
  return std::move(labelledGround(size, size.y / 2, title, note).bytes);
}

void addSampleRoom(SampleGame::Chunks &chunks, const VelmoraRoom &room, Look look) {
  if (look == Look::kLabelled) addSamplePanels(chunks, room);
  const Boxes boxes = room.mask ? hotspotBoxes(room) : Boxes();
  const Common::Point size{room.size.x, room.pictureHeight ? room.pictureHeight : room.size.y};
  chunks.emplace(room.picture, roomPicture(room, room.picture, size, boxes, look));
  for (const int chunk : room.otherPictures) chunks.emplace(chunk, roomPicture(room, chunk, size, boxes, look));
  for (const int chunk : room.closeUps)
    chunks.emplace(chunk, samplePicture(kView, "close-up", room.archiveName(), look));

  if (room.mask) addMask(chunks, room.mask, room, boxes);
  for (const OtherMask &mask : room.otherMasks)
    addMask(chunks, mask.chunk, room, mask.last ? closeUpBoxes(mask) : boxes);

  if (look == Look::kPlain) return;
  int place = 0;
  for (const Common::Array<Clip> *clips : {&room.loops, &room.clips}) {
    for (const Clip &clip : *clips) chunks.emplace(clip.chunk, clipSign(room, clip, place++));
  }
}

}  // namespace Kestravel::Velmora
