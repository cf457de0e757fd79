/*
 * Holds the sprite resource, current frame and visibility of each layer for other code to draw. A
 * frame number goes through the layer's map to a sprite number, and the layer also remembers which
 * sprite it showed before. The stack's setters check the index, then change that layer alone.
 */
#include "scene/animation/scene_layers.h"

namespace Kestravel {

void ResourceSpriteLayer::configure(uint8 newChunk, uint16 frames, std::span<const uint8> newMap) {
  chunk = newChunk;
  frameCount = frames;
  map = newMap;
  reset(0);
}

void ResourceSpriteLayer::reset(uint8 frame) {
  _frame = frame;
  // Needs the new frame in place: both descriptors then name the same sprite, and none from before
  // the reset is remembered.
  _previousDescriptor = descriptorIndex();
}

// Only a change of sprite counts. With the map {0, 1, 1}, going from frame 0 to 1 remembers sprite
// 0, and going on to frame 2 keeps it.
void ResourceSpriteLayer::setFrame(uint8 frame) {
  const uint8 before = descriptorIndex();
  _frame = frame;
  if (descriptorIndex() != before) _previousDescriptor = before;
}

void SceneLayerStack::configure(std::span<const SceneLayerSpec> specs) {
  _layers.clear();
  for (const SceneLayerSpec &spec : specs) addLayer(spec);
}

unsigned SceneLayerStack::addLayer(const SceneLayerSpec &spec) {
  const unsigned index = layerCount();
  // The entry must exist first, as the setters below refuse an unknown index. The resource then
  // comes before the frame, because it rewinds to 0, and before visibility, which depends on its
  // frame count.
  _layers.push_back({spec.stratum, {}});
  setLayerResource(index, spec.chunk, spec.frames, spec.map);
  resetLayer(index, spec.frame);
  setLayerVisible(index, spec.visible);
  return index;
}

bool SceneLayerStack::expectLayer(unsigned index) const {
  if (!hasLayer(index)) _warner.warn("has no layer %u", index);
  return hasLayer(index);
}

void SceneLayerStack::setLayerStratum(unsigned index, SceneAnimationStratum stratum) {
  if (expectLayer(index)) _layers[index].stratum = stratum;
}

void SceneLayerStack::setLayerVisible(unsigned index, bool visible) {
  if (expectLayer(index)) layer(index).visible = visible && layer(index).availableFrames() != 0;
}

void SceneLayerStack::setLayerFrame(unsigned index, uint8 frame) {
  if (expectLayer(index)) layer(index).setFrame(frame);
}

void SceneLayerStack::setVisibleLayerFrame(unsigned index, uint8 frame) {
  if (expectLayer(index) && layerVisible(index)) layer(index).setFrame(frame);
}

void SceneLayerStack::resetLayer(unsigned index, uint8 frame) {
  if (expectLayer(index)) layer(index).reset(frame);
}

void SceneLayerStack::showLayerAtFrame(unsigned index, uint8 frame) {
  resetLayer(index, frame);
  setLayerVisible(index, true);
}

bool SceneLayerStack::advanceLayerFrame(unsigned index, uint8 limit) {
  // The limit is itself a frame that is reached: with limit 5, frame 4 moves to 5 and answers
  // true, and the next call answers false.
  if (!expectLayer(index) || layerFrame(index) >= limit) return false;
  setLayerFrame(index, layerFrame(index) + 1);
  return true;
}

void SceneLayerStack::setLayerResource(unsigned index, uint8 chunk, uint16 frames, std::span<const uint8> map) {
  if (!expectLayer(index)) return;
  layer(index).configure(chunk, frames, map);
  // Applies the old visibility again, so that a visible layer is hidden when its new resource has
  // no frames.
  setLayerVisible(index, layerVisible(index));
}

void SceneLayerStack::setLayerFrameMap(unsigned index, std::span<const uint8> map) {
  if (expectLayer(index)) layer(index).map = map;
}

void SceneLayerStack::setLayerChunk(unsigned index, uint8 chunk) {
  if (expectLayer(index)) layer(index).chunk = chunk;
}

void ActionOverlayPlayer::begin(uint8 chunk, uint16 frames, std::span<const uint8> map, SceneAnimationStratum level,
                                bool replaces, bool restores) {
  layer.configure(chunk, frames, map);
  layer.visible = true;
  stratum = level;
  standsForActor = replaces;
  restoresBackground = restores;
}

}  // namespace Kestravel
