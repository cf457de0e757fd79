// Hecker, who stands before the castle until the bridge is opened: his idling, his greeting and his conversation.
#pragma once

#include "scene/scene_tables.h"

namespace Kestravel {

enum : uint8 { kSpokenWith = 1, kSeenGone };  // kHeckerAcquaintance

class Hecker {
public:
  static constexpr uint8 kLayer = 0, kChunk = 6;

  // His rows in the tables of the room.
  static std::span<const SceneLayerSpec> layers();
  static std::span<const Speaker> speakers();
  static std::span<const IdleFigure> idles();
  static std::span<const IdleFigure> italianDemoIdles();

  explicit Hecker(PlayableScene &scene) : _scene(scene) {}

  void greet();
  void talk();

private:
  void faceDuz();
  void setTurnedAway(bool away);
  void goBackToRest();
  void play(uint8 first, uint8 last);

  PlayableScene &_scene;
  bool _turnedAway = false;  // for his last answer
};

}  // namespace Kestravel
