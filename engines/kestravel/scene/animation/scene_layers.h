// The numbered sprite layers over a scene's background, and the one layer of its action overlay. They draw nothing.
#pragma once

#include <span>

#include "host/common/types.h"
#include "resources/once_warner.h"
#include "scene/scene_tables.h"

namespace Kestravel {

class ResourceSpriteLayer {
public:
  bool visible = false;
  uint8 chunk = 0;
  uint16 frameCount = 0;            // sprites in the chunk
  std::span<const uint8> map = {};  // frame to sprite; frames beyond it are their own sprite

  void configure(uint8 newChunk, uint16 frames, std::span<const uint8> newMap = {});
  void reset(uint8 frame);
  void setFrame(uint8 frame);

  uint8 frame() const { return _frame; }
  uint8 descriptorIndex() const { return _frame < map.size() ? map[_frame] : _frame; }
  uint8 previousDescriptor() const { return _previousDescriptor; }  // the current one until it first changes
  unsigned availableFrames() const { return map.empty() ? frameCount : map.size(); }

private:
  uint8 _frame = 0, _previousDescriptor = 0;
};

// For a layer that does not exist, setters warn and do nothing, and queries answer false or 0.
class SceneLayerStack {
public:
  SceneLayerStack() = default;
  explicit SceneLayerStack(Common::String label) : _warner(std::move(label)) {}

  void configure(std::span<const SceneLayerSpec> specs);
  unsigned addLayer(const SceneLayerSpec &spec);

  unsigned layerCount() const { return _layers.size(); }
  bool hasLayer(unsigned index) const { return index < _layers.size(); }
  bool expectLayer(unsigned index) const;  // the same, with a warning
  ResourceSpriteLayer &layer(unsigned index) { return _layers.at(index).sprite; }
  const ResourceSpriteLayer &layer(unsigned index) const { return _layers.at(index).sprite; }
  uint8 layerFrame(unsigned index) const { return hasLayer(index) ? layer(index).frame() : 0; }
  bool layerVisible(unsigned index) const { return hasLayer(index) && layer(index).visible; }
  bool isInStratum(unsigned index, SceneAnimationStratum stratum) const {
    return hasLayer(index) && _layers[index].stratum == stratum;
  }

  void setLayerStratum(unsigned index, SceneAnimationStratum stratum);
  void setLayerVisible(unsigned index, bool visible);  // a layer without frames stays hidden
  void setLayerFrame(unsigned index, uint8 frame);
  void setVisibleLayerFrame(unsigned index, uint8 frame);
  void resetLayer(unsigned index, uint8 frame);
  void showLayerAtFrame(unsigned index, uint8 frame);
  bool advanceLayerFrame(unsigned index, uint8 limit);  // false once the limit is reached
  void setLayerResource(unsigned index, uint8 chunk, uint16 frames, std::span<const uint8> map = {});
  void setLayerFrameMap(unsigned index, std::span<const uint8> map);
  void setLayerChunk(unsigned index, uint8 chunk);

private:
  struct LayerState {
    SceneAnimationStratum stratum;
    ResourceSpriteLayer sprite;
  };
  Common::Array<LayerState> _layers;
  OnceWarner _warner;
};

// A one-off animation over the scene or in place of the actor.
struct ActionOverlayPlayer {
  ResourceSpriteLayer layer;
  SceneAnimationStratum stratum = SceneAnimationStratum::kForeground;
  bool standsForActor = false;
  bool restoresBackground = false;  // the bare background shows in its box, whatever lay there

  void begin(uint8 chunk, uint16 frames, std::span<const uint8> map, SceneAnimationStratum level, bool replaces,
             bool restores = false);
  void beginActorReplacement(uint8 chunk, uint16 frames, std::span<const uint8> map = {}) {
    begin(chunk, frames, map, SceneAnimationStratum::kActorLevel, true);
  }
  void finish() { *this = {}; }
  void setFrame(uint8 frame) { layer.setFrame(frame); }
  bool isVisible() const { return layer.visible; }
  bool replacesActor() const { return layer.visible && standsForActor; }
};

}  // namespace Kestravel
