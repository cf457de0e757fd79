// Zuz's attempt to rescue Duz from his cell, scene 7100. It succeeds only with the find from the briefcase.
#pragma once

#include "scene/playable_scene.h"

namespace Kestravel::Cell {

enum : uint8 { kDuzLayer, kRescueLayer };
enum : uint8 { kDuz, kMutteringDuz, kRescueDuz };  // speakers

constexpr SceneActorPose kBesideDuz = {736, 325, kUpRight}, kRescueStart = {667, 313, kRight};

class Rescue {
public:
  explicit Rescue(PlayableScene &scene) : _scene(scene) {}

  void attempt();

private:
  bool persuade();
  void succeed();
  void giveUp();
  void showRescuePoses(bool shown);
  void letDuzFinish();

  PlayableScene &_scene;
};

}  // namespace Kestravel::Cell
