// The two merchants of the market: they idle, take turns to cry their wares, and attend to Duz.
#pragma once

#include "scene/animation/frame_ranges.h"
#include "scene/animation/idle_animation.h"

namespace Kestravel {

enum Merchant : uint8 { kRightMerchant, kLeftMerchant };  // also his layer

class Merchants {
public:
  static constexpr uint8 kCryId = 1;  // of the realtime lines

  // Their rows in the tables of the room.
  static std::span<const SceneLayerSpec> layers();
  static std::span<const Speaker> speakers();
  static std::span<const IdleFigure> idles();

  explicit Merchants(PlayableScene &scene) : _scene(scene) {}

  void advance(uint32 ms);
  void stopCrying();
  void calmDown();                                // whoever was about to cry, or has, is at rest
  void keepQuiet(bool quiet) { _quiet = quiet; }  // no new cry begins

  // Nobody cries from `attend` to `dismiss`.
  void attend(Merchant who);
  void address(Merchant who, uint16 text, uint8 variant);  // he attends while Duz says this line
  void say(Merchant who, uint16 text, uint8 variant);
  void handOver(Merchant who, ActionOverlaySpec duz);
  void dismiss(Merchant who);

private:
  RandomIdleAnimation &figure(Merchant who);
  bool hasTurnToCry(Merchant who);
  void cry(Merchant who);
  void play(Merchant who, uint8 state);

  PlayableScene &_scene;
  TimedAnimationChannel _cryClock{300};
  bool _quiet = false;
};

}  // namespace Kestravel
