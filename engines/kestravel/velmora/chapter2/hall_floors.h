// The two floors of the museum's hall: what the view shows of each, how tall the actor is, and what hides him.
#pragma once

#include <algorithm>

#include "velmora/scene/room_scene.h"

namespace Kestravel::Velmora {

struct HallFloors : VelmoraRoomScene {
  using VelmoraRoomScene::VelmoraRoomScene;

  bool onGallery() const { return _state.upperFloor; }
  bool inZone(std::initializer_list<uint8> zones) const { return std::ranges::count(zones, walkZone()); }

  int sceneViewportYOffset() const override {
    return onGallery() ? 0 : std::clamp(VelmoraRoomScene::sceneViewportYOffset(), 200, 600);
  }
  float actorHeight() const override {
    if (onGallery()) return VelmoraRoomScene::actorHeight();
    const float x = actor().x, y = actor().y;
    if (inZone({7, 8})) return 0.43708611f * y - 140.649f;
    if (inZone({12, 13})) return 0.29007635f * y - 33.519085f;
    return ((0.43478259f * y - 118.69566f) + (-0.08982036f * x + 258.26346f)) / 2;
  }
  void setupActorDepth(std::array<int16, 9> &lines) const override {
    const auto hides = [](bool behind) -> int16 { return behind ? 1199 : 0; };
    lines = {hides(true), hides(inZone({1})), hides(inZone({13, 15, 16, 17})), hides(inZone({7, 8, 19})),
             hides(inZone({17, 18}))};
  }
};

}  // namespace Kestravel::Velmora
