// Divor's walk to her laser and back, with the film in between.
#pragma once

#include <optional>

#include "velmora/chapter2/divor.h"
#include "velmora/scene/room_scene.h"

namespace Kestravel::Velmora {

struct DivorsWalk : VelmoraRoomScene {
  using VelmoraRoomScene::VelmoraRoomScene;

  static constexpr Clip kLeftBehind{12, 2}, kWalkingOff{23, 95}, kWalkingBack{24, 101};  // chunk, frames
  static constexpr unsigned kPause = 15, kLongPause = 25;  // seconds until the next walk, at least

  void watchHerWalk() {
    walkOff();
    then([this] { playFilm(museumFilm(kDivorsWalkFilm)); });
    then([this] {
      museum.divorWalkSeen = 1;
      playWalk(kWalkingBack, kDivorsStepsBack).at(90, [this] { showLeftBehind(1); });
    });
    then([this] {
      planWalk(kPause);
      rebuild();
    });
  }

  void walkOff() {
    playWalk(kWalkingOff, kDivorsStepsOff).at(8, [this] { showLeftBehind(0); });
  }

  Playback &playWalk(Clip clip, std::span<const Footstep> steps) { return play(clip).showActor().footsteps(steps, 1); }

  void showLeftBehind(unsigned frame) {
    _leftBehind = frame;
    paint(kLeftBehind, frame);
  }

  void planWalk(unsigned seconds) { _nextWalk = now() + 1000 * (seconds + random(5)); }

  std::optional<unsigned> _leftBehind;  // frame
  uint32 _nextWalk = 0;
};

}  // namespace Kestravel::Velmora
