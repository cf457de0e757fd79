/*
 * Holds a room's background, mask table and depth thresholds twice, as loaded and as now in use,
 * and answers what the mask says about a point. setLoaded() fills the loaded copies, and
 * restoreLoaded() brings them into use and drops changes made since. A mask pixel is an index into
 * each row of the mask table. The draw list refers to the background and mask here, so changes to
 * them have to invalidate it.
 */
#include "scene/picture/scene_surfaces.h"

#include "graphics/fill_runs.h"
#include "graphics/palette.h"
#include "host/common/stream.h"
#include "scene/picture/palette_effects.h"
#include "scene/picture/scene_resources.h"

namespace Kestravel {
namespace {

// The shadow row is number 6 and starts at byte 1536; kCount gives the size of the whole table,
// 1792.
constexpr size_t rowStart(MaskRow row) { return size_t(row) * SceneSurfaceState::kRowBytes; }

void createScenePicture(Graphics::ManagedSurface &picture) {
  picture.create(kSceneWidth, kSceneHeight, Graphics::PixelFormat::createFormatCLUT8());
}

}  // namespace

void SceneSurfaceState::setLoaded(std::span<const byte> background, std::span<const byte> palette,
                                  std::span<const byte> maskTable) {
  createScenePicture(_loadedBackground);
  copyWhatFits(background, _loadedBackground.bytes);

  _loadedPalette.assign(kPaletteBytes, 0);
  copyWhatFits(palette, _loadedPalette);
  resetPalette();

  // Rows that a room does not bring are zero, but for the shadows, which follow from its colours.
  _loadedMaskTable.assign(rowStart(MaskRow::kCount), 0);
  // Both tables need their full size before the shadows are rebuilt, for the rebuild writes a row
  // in each. It also reads _palette, so the palette is reset first.
  _maskTable.resize(_loadedMaskTable.size());
  copyWhatFits(maskTable, _loadedMaskTable);
  if (maskTable.size() < _loadedMaskTable.size()) rebuildPresentationPaletteRemapTable();
}

void SceneSurfaceState::setActorPalette(std::span<const byte> colours) {
  _actorPalette.assign(colours.begin(), colours.end());
  resetPalette();
}

// The actor's colours go over the room's from byte 3 * 208 = 624, and single colours set since the
// loading are lost. The resize matters when the actor's palette comes before any room's.
void SceneSurfaceState::resetPalette() {
  _palette = _loadedPalette;
  _palette.resize(kPaletteBytes);
  copyWhatFits(_actorPalette, std::span(_palette).subspan(3 * kFirstActorColour));
  copyWhatFits(_actorPalette, _actorColours);
}

void SceneSurfaceState::setMask(std::span<const byte> fillRuns, bool converts255) {
  createScenePicture(_mask);
  expandFillRuns(fillRuns, _mask.bytes);
  if (converts255) std::ranges::replace(_mask.bytes, 255, 250);
  _drawList.invalidate();
}

// Walkable regions and the open floor also stay as they are.
void SceneSurfaceState::restoreLoaded() {
  if (_background.empty()) createScenePicture(_background);
  copyWhatFits(_loadedBackground.bytes, _background.bytes);
  copyWhatFits(_loadedMaskTable, _maskTable);
  _thresholds = _loadedThresholds;
  _drawList.invalidate();
}

// Ask again for each change: painting through a reference kept from before the last composition
// would go unnoticed by the list.
Graphics::Surface &SceneSurfaceState::paintBackground() {
  _drawList.invalidate();
  return _background;
}

Rgb6 SceneSurfaceState::colour(uint8 index) const {
  return {_palette[3 * index], _palette[3 * index + 1], _palette[3 * index + 2]};
}

void SceneSurfaceState::setColour(uint8 index, Rgb6 colour) { setPaletteColour(_palette, index, colour); }

void SceneSurfaceState::rebuildPresentationPaletteRemapTable() {
  Common::Array<byte> shadows;
  buildPresentationPaletteRemapTable(_palette, shadows);
  copyWhatFits(shadows, changeRow(MaskRow::kShadow));
  // The loaded table gets the shadows too, or restoreLoaded() would bring back those of former
  // colours.
  copyWhatFits(shadows, std::span(_loadedMaskTable).subspan(rowStart(MaskRow::kShadow)));
}

// A mask value of 12 looked up in row kItem reads byte 256 + 12 = 268.
uint8 SceneSurfaceState::lookUp(MaskRow row, int x, int y) const {
  return contains(x, y) ? _maskTable[rowStart(row) + *_mask.getBasePtr(x, y)] : 0;
}

uint8 SceneSurfaceState::regionAt(int x, int y) const {
  return _floorOpen && contains(x, y) ? 1 : lookUp(MaskRow::kRegion, x, y);
}

// Region 0 is no floor. An open floor passes over the set of walkable regions.
bool SceneSurfaceState::isWalkable(int x, int y) const {
  const uint8 region = regionAt(x, y);
  return region != 0 && (_floorOpen || hasRegion(_walkableRegions, region));
}

std::span<const byte> SceneSurfaceState::loadedRow(MaskRow row) const {
  return std::span(_loadedMaskTable).subspan(rowStart(row), kRowBytes);
}

std::span<const byte> SceneSurfaceState::row(MaskRow row) const {
  return std::span(_maskTable).subspan(rowStart(row), kRowBytes);
}

std::span<byte> SceneSurfaceState::changeRow(MaskRow row) {
  // Actor marks refer to these two rows by address, so the list cannot see by itself that their
  // bytes have changed.
  if (row == MaskRow::kDepthClass || row == MaskRow::kShadow) _drawList.invalidate();
  return std::span(_maskTable).subspan(rowStart(row), kRowBytes);
}

}  // namespace Kestravel
