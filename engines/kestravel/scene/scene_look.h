// How a room looks and reacts for the story flags as they are: what `buildLook` changes in the room as it was loaded.
#pragma once

#include <initializer_list>

#include "scene/picture/scene_surfaces.h"

namespace Kestravel {

class SceneHotspotTable;

// Every change takes effect at once and lasts until the next look.
class SceneLook {
public:
  explicit SceneLook(PlayableScene &scene);

  SceneLook &patch(uint8 chunk);  // a block list onto the background

  // Items, regions and depth classes always go by what the mask meant as loaded.
  SceneLook &turnItem(uint8 loadedItem, uint8 item);
  SceneLook &removeItem(uint8 loadedItem) { return turnItem(loadedItem, 0); }
  SceneLook &itemOfMaskValue(uint8 maskValue, uint8 item);
  SceneLook &turnRegion(uint8 loadedRegion, uint8 region);
  SceneLook &walkable(RegionSet regions);  // in place of the configuration's set
  SceneLook &depthClass(uint8 loadedClass, uint8 depthClass);
  SceneLook &depthThreshold(uint8 entry, uint16 y);
  SceneLook &route(uint8 from, uint8 to, std::initializer_list<uint8> regions);
  SceneLook &crossing(uint8 from, uint8 to, uint8 candidate, Common::Point point);

  SceneLook &name(uint8 item, uint8 fromItem);  // takes the name row of another item
  SceneLook &name(uint8 item, const Common::String &text);
  SceneLook &target(uint8 item, Common::Point walk, Common::Point look, uint8 facing);
  SceneLook &walkPoint(uint8 item, Common::Point point);
  SceneLook &points(uint8 item, Common::Point walk, Common::Point look);
  SceneLook &facing(uint8 item, uint8 facing);
  SceneLook &targetOf(uint8 item, uint8 otherItem);
  SceneLook &overrideRect(uint8 item, Common::Rect rect);  // counts before the mask
  SceneLook &fallbackRect(uint8 item, Common::Rect rect);  // counts where the mask has no item

  SceneLook &defaultVerb(uint8 item, Verb verb);
  SceneLook &verb(uint8 item, Verb verb, uint16 handler, uint8 movement);
  SceneLook &handler(uint8 item, Verb verb, uint16 handler);
  SceneLook &movement(uint8 item, Verb verb, uint8 mode);
  SceneLook &relationHandler(Verb useOrGive, uint8 inventoryItem, uint8 item, uint16 handler);
  SceneLook &relationMovement(Verb useOrGive, uint8 inventoryItem, uint8 item, uint8 mode);
  SceneLook &otherGifts(uint8 item, uint16 handler);  // for every inventory item without a give handler there

  // A new look leaves the palette as it is, so these two stay until they are said otherwise.
  SceneLook &colour(uint8 index, Rgb6 colour);
  SceneLook &darken(uint8 first, uint8 last, uint8 by);  // from the palette as loaded, so it never adds up

private:
  SceneLook &turn(MaskRow row, uint8 loadedValue, uint8 value);

  PlayableScene &_scene;
  SceneSurfaceState &_surfaces;
  SceneHotspotTable &_hotspots;
};

}  // namespace Kestravel
