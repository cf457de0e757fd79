// How the shack looks, where it can be clicked and what its captions say, in each of its states.
#pragma once

#include "velmora/chapter3/shack.h"
#include "velmora/scene/room_scene.h"

namespace Kestravel::Velmora {

class ShackInterior : public VelmoraRoomScene {
public:
  using VelmoraRoomScene::VelmoraRoomScene;

protected:
  uint16 backgroundChunk() const override { return lit(ShackRoom::kBackground); }
  void applyCustomBackgroundPatches() override;
  void applyCustomHotspotState(RoomMap &map) override;
  void drawCustomComposite(DrawTarget surface, bool front) override;
  Common::U32String composedCaption(const HotspotView &spot, VelmoraVerb verb) const override;
  std::string_view captionVariant(uint8 spot, uint8 item) const;

  template <class T>
  T lit(const ShackRoom::Lit<T> &choice) const {
    return shack.sunlit ? choice.sunlit : choice.dark;
  }

  Playback &act(Clip clip, FrameList frames = {});  // at the shack's pace
  // The clips show him at a fixed place, so he goes there even after a click that acts in place.
  void atSpot(ShackRoom::Spot id, Step step);

  std::optional<uint32> _drainingSince;  // while the water runs

private:
  std::string_view useVerb(uint8 spot) const;
  unsigned lidFrame() const;
};

}  // namespace Kestravel::Velmora
