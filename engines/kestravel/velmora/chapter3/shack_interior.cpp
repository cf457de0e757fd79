/*
 * Turns the shack's state into what is seen and clicked: patches on the background, hotspots on
 * the map, captions, and the lid, hatch and water drawn over the room. These are derived from
 * shack anew, so a change of state shows in patches and hotspots only after a rebuild, while the
 * composite follows it at each drawing. act() and atSpot() are the helpers with which actions are
 * queued.
 */
#include "velmora/chapter3/shack_interior.h"

#include <algorithm>

namespace Kestravel::Velmora {

using namespace DesertItem;
using namespace ShackRoom;

Playback &ShackInterior::act(Clip clip, FrameList frames) {
  constexpr uint16 kFrameTime = 60;
  return play(clip, std::move(frames)).ms(kFrameTime);
}

void ShackInterior::atSpot(Spot id, Step step) {
  // The spot is looked up when atSpot() is called, not when the queued walk begins.
  const HotspotView spot = hotspotView(id);
  then([this, point = spot.walk, facing = spot.facing] { walkTo(point, facing); });
  then(std::move(step));
}

void ShackInterior::applyCustomBackgroundPatches() {
  for (const Pickup &pickup : kPickups)
    if (shack.taken[pickup.spot] && lit(pickup.gone)) applyPatch(lit(pickup.gone));
  if (shack.coolerMoved) {
    applyPatch(shack.hatchState == kLocked ? kHatchLocked : kHatchUnlocked);
    if (shack.hatchState == kOpen) applyPatch(kHatchOpen);
  } else {
    applyPatch(lit(shack.lidOpen ? kLidOpen : kLidClosed));
    if (shack.coolerUnplugged) applyPatch(lit(kUnplugged));
    if (shack.meltState == kDrained) applyPatch(kPuddle);
  }
  applyPatch(lit(kTopPatch));
}

void ShackInterior::applyCustomHotspotState(RoomMap &map) {
  // Until the door has been examined, the peephole counts as part of it.
  if (!shack.examined[kDoor]) map.hotspot(kPeephole, kDoor);
  if (shack.coolerUnplugged) map.hotspot(kPlug, kNoHotspot);
  for (const Pickup &pickup : kPickups)
    if (shack.taken[pickup.spot]) map.hotspot(pickup.spot, kNoHotspot);
  map.hotspot(kCoolerInBothPlaces, kCooler);
  // Once moved, the cooler is clicked at its new place and its lid is no longer separate. The old
  // place is freed, and the drain's area belongs to the hatch. Before that, the hatch's area acts
  // as the cooler standing on it.
  if (shack.coolerMoved) {
    map.hotspot(kLid, kCooler);
    map.hotspot(kMovedCooler, kCooler);
    map.hotspot(kCooler, kNoHotspot);
    map.hotspot(kDrain, kHatch);
  } else {
    map.hotspot(kHatch, kCooler);
    map.hotspot(kBehindDrain, kDrain);
  }
}

std::string_view ShackInterior::captionVariant(uint8 spot, uint8 item) const {
  if (item) return item == kHatchTool && spot == kHatch && shack.hatchState > kLocked ? "unlocked" : "";
  if ((spot == kHatch && shack.hatchState == kOpen) || (spot == kLid && shack.lidOpen)) return "open";
  return spot == kDrain && shack.meltState == kDrained ? "closed" : "";
}

Common::U32String ShackInterior::composedCaption(const HotspotView &spot, VelmoraVerb verb) const {
  const Common::U32String name = hotspotName(spot.id);
  const bool seeThrough = spot.id == kPeephole || spot.id == kBackWindow || spot.id == kWindow;
  if (verb == VelmoraVerb::kLook) return _strings.text(seeThrough ? "lookThrough" : "look") + name;
  if (spot.id == kHatch && shack.hatchState == kOpen) return _strings.text("leaveHatch");
  if (spot.id == kPlug) return _strings.text("unplugCooler");
  return _strings.text(useVerb(spot.id)) + name;
}

std::string_view ShackInterior::useVerb(uint8 spot) const {
  switch (spot) {
  case kDoor:
  case kBackWindow:
  case kWindow:
  case kHatch: return "open";
  case kLid: return shack.lidOpen ? "close" : "open";
  case kDrain: return shack.meltState == kDrained ? "close" : "open";
  case kCooler: return "move";
  case kPhone: return "usePhone";
  case kShelf: return "takeFromShelf";
  default: return pickupAt(spot) ? "take" : "use";
  }
}

void ShackInterior::drawCustomComposite(DrawTarget surface, bool front) {
  if (front) {
    // The frame follows the time since the water started and stays on the last one if the clip
    // runs out first.
    if (_drainingSince)
      drawClip(surface, kWater, std::min<uint32>(kWater.frames - 1, (now() - *_drainingSince) / kClipFrameTime));
    return;
  }
  if (!shack.coolerMoved && !playing(kPushing)) drawClip(surface, lit(kCoolerLid), lidFrame());
  if (shack.hatchState > kLocked && !playing(kOpeningHatch)) drawClip(surface, kHatchCover, shack.hatchState == kOpen);
}

unsigned ShackInterior::lidFrame() const {
  constexpr int kWideOpen = 4;
  if (!playing(lit(kLiftingLid))) return shack.lidOpen ? kWideOpen : 0;
  const int position = int(animationPosition());
  // The lid moves during only a few steps of the clip. Opening, steps 17 to 21 give frames 0 to 4;
  // closing, steps 11 to 15 give 4 down to 0. Clamping holds it still before and after.
  return std::clamp(shack.lidOpen ? 15 - position : position - 17, 0, kWideOpen);
}

}  // namespace Kestravel::Velmora
