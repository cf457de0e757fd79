#include "tests/support/sample_room.h"

#include <bit>

#include "core/gameplay_state.h"
#include "graphics/indexed_surface.h"
#include "interface/inventory_handlers.h"
#include "tests/support/formats.h"
#include "tests/support/sample_art.h"
#include "tests/support/sample_first_game.h"
#include "tests/support/sample_scene.h"

using namespace Kestravel;

namespace {

constexpr int kColumns = 10, kBoxTop = 64, kBoxHeight = 62, kBoxGap = 2;
// Each verb begins elsewhere in its list, so that a list longer than the boxes is all there.
constexpr int kDealingOffset = 5;
constexpr uint8 kFloorValue = 1;  // item i has the mask value 1 + i, and a wall 0

bool fits(uint8 verb, const SceneAction &action) {
  const bool withItem = verb == kUse || verb == kGive;
  switch (action.kind) {
  case SceneAction::kLeaves: return verb == kWalk;
  case SceneAction::kPicksUp: return action.pickup->uses ? withItem : verb == kTake;
  case SceneAction::kRuns: return withItem || verb == kTalk || verb == kOpen;
  default: return verb == kLook || verb == kClose;
  }
}

void writePoint(Common::WriteStream &out, Common::Point point) {
  out.writeUint16LE(point.x);
  out.writeUint16LE(point.y);
}

void writeRecord(Common::WriteStream &out, uint16 handler) {
  out.writeUint16LE(handler);
  out.writeUint16LE(handler ? kWalksAndTurns : 0);
}

}  // namespace

SampleRoom::SampleRoom(const PlayableSceneConfig &config, int floorTop)
    : _config(config),
      _left(config.viewport.minX),
      _right(std::min<int>(config.viewport.maxX + kScreenWidth, kSceneWidth)),
      _floorTop(floorTop) {}

SampleRoom::SampleRoom(const PlayableSceneConfig &config) : SampleRoom(config, 0) {
  std::array<Common::Array<uint16>, kVerbCount + 1> lists;
  for (const SceneAction &action : config.actions)
    for (uint16 handler = action.first; handler <= action.last; ++handler)
      for (uint8 verb = kWalk; verb <= kGive; ++verb)
        if (fits(verb, action)) lists[verb].push_back(handler);

  const int width = (_right - _left) / kColumns;
  for (uint8 item = 1; item <= kItems; ++item) {
    Spot &spot = _spots[item];
    const int x = _left + (item - 1) % kColumns * width + kBoxGap / 2;
    const int y = kBoxTop + (item - 1) / kColumns * (kBoxHeight + kBoxGap);
    spot.box = {x, y, x + width - kBoxGap, y + kBoxHeight};
    spot.stand = {spot.box.center().x, kWalkRow, kUp};
    for (uint8 verb = kWalk; verb <= kGive; ++verb)
      if (!lists[verb].empty())
        spot.handlers[verb] = lists[verb][(item - 1 + (verb - 1) * kDealingOffset) % lists[verb].size()];
  }
  _spots[0].stand = _spots[1].stand;

  for (const SampleScene &own : Registered<SampleScene>::all())
    for (const auto &[item, verb, handler] : own.handlers)
      if (own.scene == config.sceneId) _spots[item].handlers[verb] = handler;
  for (Spot &spot : _spots) {
    spot.used = spot.handlers[kUse];
    spot.given = spot.handlers[kGive];
  }
}

Bytes SampleRoom::maskRuns() const {
  Graphics::ManagedSurface mask = FirstSample::blank(kSceneWidth, kSceneHeight);
  mask.fillRect({0, _floorTop, mask.w, mask.h}, kFloorValue);
  for (uint8 item = 1; item <= kItems; ++item) mask.fillRect(box(item), kFloorValue + item);
  return fillRuns(mask);
}

Bytes SampleRoom::maskTable() const {
  constexpr int kRegions = 0, kItemIds = 256, kShadows = 1536;
  Bytes table(kShadows + 256);
  for (uint8 item = 0; item <= kItems; ++item) {
    const bool isFloor = item == 0 || box(item).top >= _floorTop;
    table[kRegions + kFloorValue + item] = isFloor ? std::countr_zero(_config.walkableRegions & ~1u) : 0;
    table[kItemIds + kFloorValue + item] = item;
  }
  for (int colour = 0; colour < 256; ++colour) table[kShadows + colour] = colour;
  for (const int lit : {SampleArt::kWall, SampleArt::kWallLine, SampleArt::kFloor, SampleArt::kFloorLine})
    table[kShadows + lit] = SampleArt::kBox;
  return table;
}

Bytes SampleRoom::metadata() const {
  constexpr size_t kHotspotData = 13796;  // depths, lights and routes before it are all 0

  Common::WriteStream out;
  out.write(Bytes(kHotspotData).data(), kHotspotData);
  for (const Spot &spot : _spots) out.writeByte(&spot == &_spots[0] ? kWalk : spot.verb);
  for (int point = 0; point < 2; ++point)
    for (const Spot &spot : _spots) writePoint(out, {spot.stand.x, spot.stand.y});
  for (const Spot &spot : _spots) out.writeByte(spot.stand.facing);
  for (const Spot &spot : _spots)
    for (uint8 verb = kWalk; verb <= kGive; ++verb) writeRecord(out, spot.handlers[verb]);
  for (const auto handler : {&Spot::used, &Spot::given}) {
    for (uint8 held = 0; held <= kLastInventoryItem; ++held) {
      for (const Spot &spot : _spots) {
        const bool fits = !spot.item || spot.item == held;
        writeRecord(out, !held ? 0 : fits ? spot.*handler : uint16(InventoryHandler::kRefuse));
      }
    }
  }
  return out.bytes();
}
