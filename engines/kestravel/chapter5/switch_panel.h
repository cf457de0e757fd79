// The close-up of the yard's two levers, over the darkened yard, with a loop of its own.
#pragma once

#include <optional>

#include "scene/scene_tables.h"

namespace Kestravel {

class SwitchPanel {
public:
  // Its mask holds one byte for each pixel of the scene: 1 to 3 the left lever's positions, 4 to 6 the right one's.
  static constexpr uint8 kMaskChunk = 17, kFirstLeverSpot = 1, kExitSpot = 7;

  // It borrows an empty layer for Duz's hand, and applies the scene's look after each move.
  SwitchPanel(PlayableScene &scene, uint8 handLayer) : _scene(scene), _handLayer(handLayer) {}

  void run();   // until the player leaves, quits or loads
  void draw();  // last of all in the scene's frame; nothing while it is closed

private:
  struct Lever;

  uint8 awaitSpot();
  std::optional<uint8> readSpot();
  uint8 spotUnderCursor() const;
  void move(const Lever &lever, uint8 to);

  void darkenYard();
  void drawDestination();

  static const Lever kLevers[2];

  PlayableScene &_scene;
  uint8 _handLayer;
  bool _open = false;
  const Lever *_grasped = nullptr;  // the hand's frames show this one
};

}  // namespace Kestravel
