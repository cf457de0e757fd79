#include "tests/support/sample_room.h"

#include <bit>

#include "core/gameplay_state.h"
#include "graphics/indexed_surface.h"
#include "tests/support/formats.h"
#include "tests/support/sample_art.h"
#include "tests/support/sample_first_game.h"
#include "tests/support/sample_scene.h"

using namespace Kestravel;
using FirstSample::blank;

namespace {

// The boxes end above the subtitles of an actor on the walk row.
constexpr int kColumns = 10, kBoxTop = 64, kBoxHeight = 62, kBoxGap = 2;
// Each verb begins elsewhere in its list, so that a list longer than the boxes is all there.
constexpr int kDealingOffset = 5;
constexpr uint8 kFloorValue = 1;  // item i has the mask value 1 + i

// The actions whose outcome the tables tell.
Common::Array<Common::String> legend(std::span<const SceneAction> actions) {
  Common::Array<Common::String> lines;
  for (const SceneAction &action : actions) {
    if (action.kind == SceneAction::kLeaves) lines.push_back(Common::format("%u to %u", action.first, action.state));
    if (action.kind == SceneAction::kPicksUp && action.pickup->gives)
      lines.push_back(Common::format("%u item %u", action.first, action.pickup->gives));
  }
  return lines;
}

// Its mouth moves from frame to frame.
Bytes standIn(const Common::String &label, int frameCount, Common::Point top) {
  constexpr int kWidth = 70, kHeight = 120;
  Frames frames(frameCount, blank(kWidth, kHeight + SampleArt::kGlyphHeight + 2));
  for (int n = 0; n < frameCount; ++n) {
    SampleArt::Canvas canvas(frames[n]);
    canvas.body({kWidth / 2, kHeight}, kHeight, 180);
    canvas.head({kWidth / 2, kHeight}, kHeight, 180, n % 3 * 50);
    canvas.centredText(label, {kWidth / 2, kHeight + 2}, SampleArt::kGreen);
    std::ranges::replace(frames[n].bytes, byte(SampleArt::kShirt), byte(SampleArt::kGreen));
  }
  return stripSprite(frames, top - Common::Point(kWidth / 2, 0));
}

bool fits(uint8 verb, const SceneAction &action) {
  const bool withItem = verb == kUse || verb == kGive;
  switch (action.kind) {
  case SceneAction::kLeaves: return verb == kWalk;
  case SceneAction::kPicksUp: return action.pickup->uses ? withItem : verb == kTake;
  case SceneAction::kRuns: return withItem || verb == kTalk || verb == kOpen;
  default: return verb == kLook || verb == kClose;
  }
}

void writePoint(Common::WriteStream &out, int x, int y) {
  out.writeUint16LE(x);
  out.writeUint16LE(y);
}

void writeRecord(Common::WriteStream &out, uint16 handler) {
  constexpr uint16 kWalksThere = 1;
  out.writeUint16LE(handler);
  out.writeUint16LE(handler ? kWalksThere : 0);
}

}  // namespace

SampleRoom::SampleRoom(const PlayableSceneConfig &config) : _config(config) {
  for (const SceneAction &action : config.actions)
    for (uint16 handler = action.first; handler <= action.last; ++handler)
      for (uint8 verb = kWalk; verb <= kGive; ++verb)
        if (fits(verb, action)) _handlers[verb].push_back(handler);
}

Common::Rect SampleRoom::box(uint8 item) const {
  const int right = std::min<int>(_config.viewport.maxX + kScreenWidth, kSceneWidth);
  const int width = (right - _config.viewport.minX) / kColumns;
  const int x = _config.viewport.minX + (item - 1) % kColumns * width + kBoxGap / 2;
  const int y = kBoxTop + (item - 1) / kColumns * (kBoxHeight + kBoxGap);
  return {x, y, x + width - kBoxGap, y + kBoxHeight};
}

uint16 SampleRoom::verbHandler(uint8 item, uint8 verb) const {
  for (const SampleScene &own : Registered<SampleScene>::all()) {
    if (own.scene != _config.sceneId) continue;
    for (const SampleScene::FixedHandler &fixed : own.handlers)
      if (fixed.spot == item && fixed.verb == verb) return fixed.handler;
  }
  const Common::Array<uint16> &handlers = _handlers[verb];
  if (item == 0 || handlers.empty()) return 0;
  return handlers[(item - 1 + (verb - 1) * kDealingOffset) % handlers.size()];
}

Bytes SampleRoom::picture(const Common::String &file) const {
  Graphics::ManagedSurface scene = blank(kSceneWidth, kSceneHeight);
  SampleArt::Canvas canvas(scene);
  canvas.ground(kHorizon);

  for (uint8 item = 1; item <= kItems; ++item) {
    Common::Array<Common::String> lines;
    for (uint8 verb = kWalk; verb <= kGive && !_config.actions.empty(); verb += 2) {
      lines.push_back(Common::format("%3u %3u", verbHandler(item, verb), verbHandler(item, verb + 1)));
    }
    canvas.hotspot(box(item), Common::format("Spot %u", item), lines);
  }
  // Subtitles are often drawn over the boxes.
  for (SampleArt::Colour loud : {SampleArt::kGrey, SampleArt::kGold})
    std::ranges::replace(scene.bytes, byte(loud), byte(SampleArt::kSlate));
  std::ranges::replace(scene.bytes, byte(SampleArt::kWhite), byte(SampleArt::kGrey));

  const int left = std::min<int>(_config.viewport.maxX, kSceneWidth - kScreenWidth);  // never scrolled out of sight
  canvas.title(std::to_string(_config.sceneId), file, {left + 170, 2});
  const Common::Rect key(left + 4, 1, left + 100, kBoxTop - kBoxGap);
  canvas.hotspot(key, "Actions of", {"Walk  Talk", "Take  Look", "Use   Open", "Close Give"});

  constexpr int kLegendRows = 4, kLegendColumn = 96;
  for (int n = 0; const Common::String &line : legend(_config.actions)) {
    canvas.text(line, {left + 240 + n / kLegendRows * kLegendColumn, 4 + n % kLegendRows * SampleArt::kGlyphHeight},
                SampleArt::kGrey);
    ++n;
  }
  return scene.bytes;
}

Bytes SampleRoom::maskRuns() const {
  Graphics::ManagedSurface mask = blank(kSceneWidth, kSceneHeight);
  mask.fillRect({0, 0, mask.w, mask.h}, kFloorValue);
  for (uint8 item = 1; item <= kItems; ++item) mask.fillRect(box(item), kFloorValue + item);
  return fillRuns(mask);
}

Bytes SampleRoom::maskTable() const {
  constexpr int kRegions = 0, kItemIds = 256, kShadows = 1536;
  Bytes table(kShadows + 256);
  for (uint8 item = 0; item <= kItems; ++item) {
    table[kRegions + kFloorValue + item] = std::countr_zero(_config.walkableRegions & ~1u);
    table[kItemIds + kFloorValue + item] = item;
  }
  for (int colour = 0; colour < 256; ++colour) table[kShadows + colour] = colour;
  table[kShadows + SampleArt::kFloor] = table[kShadows + SampleArt::kFloorLine] = SampleArt::kHair;
  return table;
}

Bytes SampleRoom::metadata() const {
  constexpr size_t kHotspotData = 13796;  // depths, lights and routes before it are all 0
  const auto x = [this](uint8 item) { return box(std::max<uint8>(item, 1)).center().x; };

  Common::WriteStream out;
  out.write(Bytes(kHotspotData).data(), kHotspotData);
  for (uint8 item = 0; item <= kItems; ++item) out.writeByte(item ? kLook : kWalk);
  for (uint8 item = 0; item <= kItems; ++item) writePoint(out, x(item), kWalkRow);
  for (uint8 item = 0; item <= kItems; ++item) writePoint(out, x(item), kWalkRow);
  for (uint8 item = 0; item <= kItems; ++item) out.writeByte(kUp);
  for (uint8 item = 0; item <= kItems; ++item) {
    for (uint8 verb = kWalk; verb <= kGive; ++verb) writeRecord(out, verbHandler(item, verb));
  }
  for (const Verb verb : {kUse, kGive}) {
    for (uint8 held = 0; held <= kLastInventoryItem; ++held) {
      for (uint8 item = 0; item <= kItems; ++item) writeRecord(out, held ? verbHandler(item, verb) : 0);
    }
  }
  return out.bytes();
}

SampleGame::Chunks SampleRoom::standIns() const {
  SampleGame::Chunks chunks;
  for (size_t number = 0; number < _config.speakers.size(); ++number) {
    const Speaker &speaker = _config.speakers[number];
    if (speaker.layer >= _config.layers.size()) continue;
    const SceneLayerSpec &layer = _config.layers[speaker.layer];
    if (chunks.contains(layer.chunk)) continue;
    const Common::Point top = {speaker.anchor.x ? speaker.anchor.x : box(kColumns - 2).left,
                               std::max<int>(speaker.anchor.y, box(kItems).bottom) + kBoxGap};
    chunks[layer.chunk] = standIn(Common::format("Speaker %zu", number), layer.frames, top);
  }
  return chunks;
}
