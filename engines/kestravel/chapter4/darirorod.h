// Darirorod in scene 4080: she eats and talks until pills put her to sleep, and asleep she can be staked.
#pragma once

#include "chapter4/castle.h"
#include "scene/playable_scene.h"

namespace Kestravel {

enum : uint8 { kTalkedToDarirorod = 1, kSpecialTopicHeard };  // kDarirorodTalk

class Darirorod {
public:
  // Her rows come first in the room's tables.
  enum : uint8 { kAwakeLayer, kAsleepLayer, kLayerCount };
  static std::span<const SceneLayerSpec> layers();
  static std::span<const Speaker> speakers();
  static std::span<const IdleFigure> idles();

  explicit Darirorod(PlayableScene &scene) : _scene(scene) {}

  void showAsSheIs();
  void draw();
  void chew();                // on every pass
  bool fillsTheRoom() const;  // as the stake does its work

  void talk();
  void refuse(uint16 offer);
  void stake();

private:
  RandomIdleAnimation &figure() { return _scene.idle(kAwakeLayer); }
  bool awake() const { return _scene.flag(kDarirorod) == kAwake; }
  void stopEating();

  PlayableScene &_scene;
};

}  // namespace Kestravel
