// A playable scene's pictures, palette, mask and the tables that give the mask its meaning.
#pragma once

#include <array>
#include <span>

#include "scene/picture/draw_list.h"
#include "scene/scene_tables.h"

namespace Kestravel {

// The mask table: one row of 256 bytes for each thing that a mask value stands for.
enum class MaskRow : uint8 { kRegion, kItem, kDepthClass, kBrightness, kZone, kFootstep, kShadow, kCount };

class SceneSurfaceState {
public:
  static constexpr size_t kRowBytes = 256;
  static constexpr uint8 kFirstActorColour = 208;
  static constexpr size_t kActorPaletteBytes = 3 * 48;
  using ActorColours = std::array<byte, 3 * 25>;     // those that follow the light
  using ActorLight = std::array<byte, 21 + 2 * 31>;  // a step for each brightness; mode and step for each zone

  // ---- As loaded. Background and mask table show with the next look, the colours at once.
  void setLoaded(std::span<const byte> background, std::span<const byte> palette, std::span<const byte> maskTable);
  void setActorPalette(std::span<const byte> colours);
  void setMask(std::span<const byte> fillRuns, bool converts255);
  void setLoadedDepthThresholds(const DepthThresholds &thresholds) { _loadedThresholds = thresholds; }
  const Common::Array<byte> &loadedPalette() const { return _loadedPalette; }
  std::span<const byte> loadedRow(MaskRow row) const;
  void restoreLoaded();  // background, mask table and depth thresholds; not the palette

  // ---- Pictures, 1024 x 480. Painting by hand makes the whole picture count as changed.
  const Graphics::Surface &background() const { return _background; }  // with its patches
  Graphics::Surface &paintBackground();
  DrawList &drawList() { return _drawList; }
  const Graphics::Surface &scene() { return _drawList.picture(); }  // the composed frame
  Graphics::Surface &paintScene() { return _drawList.paintByHand(); }
  const Graphics::Surface &mask() const { return _mask; }  // of hotspots, floor and depth: see MaskRow

  // ---- Colours, 6 bits a component
  Common::Array<byte> &palette() { return _palette; }
  const Common::Array<byte> &palette() const { return _palette; }
  Rgb6 colour(uint8 index) const;
  void setColour(uint8 index, Rgb6 colour);
  ActorColours &actorColours() { return _actorColours; }  // unlit
  ActorLight &actorLight() { return _actorLight; }
  void rebuildPresentationPaletteRemapTable();  // the shadow row, from the palette as it is now

  // ---- What the mask says about a point; 0 outside the picture
  static bool contains(int x, int y) { return x >= 0 && x < kSceneWidth && y >= 0 && y < kSceneHeight; }
  uint8 lookUp(MaskRow row, int x, int y) const;
  uint8 regionAt(int x, int y) const;
  bool isWalkable(int x, int y) const;
  void setWalkableRegions(RegionSet regions) { _walkableRegions = regions; }
  void setFloorOpen(bool open) { _floorOpen = open; }  // while open, all is floor of region 1

  const Common::Array<byte> &maskTable() const { return _maskTable; }
  std::span<const byte> row(MaskRow row) const;
  std::span<byte> changeRow(MaskRow row);  // until the next look
  DepthThresholds &depthThresholds() { return _thresholds; }

private:
  void resetPalette();

  Graphics::ManagedSurface _loadedBackground, _background, _mask;
  Common::Array<byte> _loadedPalette, _actorPalette, _palette;
  Common::Array<byte> _loadedMaskTable, _maskTable;
  DepthThresholds _loadedThresholds{}, _thresholds{};
  ActorColours _actorColours{};
  ActorLight _actorLight{};
  RegionSet _walkableRegions = 0;
  bool _floorOpen = false;
  DrawList _drawList{_background, _mask};
};

}  // namespace Kestravel
