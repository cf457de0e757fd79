// Keeps the looping layers and the idle figures of a room's tables going.
#pragma once

#include "scene/animation/idle_animation.h"

namespace Kestravel {

class SceneFigures {
public:
  SceneFigures(SceneLayerStack &layers, std::span<const SceneLayerSpec> specs, std::span<const IdleFigure> idles,
               std::function<bool(When)> holds, const IdleListener &listener);

  // The figure of a layer for which `talks` answers true stands still.
  void advance(uint32 ms, Common::RandomSource &random, const std::function<bool(uint8 layer)> &talks);

  bool hasIdle(uint8 layer) const;
  bool idles(uint8 layer);  // its figure is visible, not held, and has a row that holds
  RandomIdleAnimation &idle(uint8 layer);
  void loopLayer(uint8 layer, bool running);  // a stopped loop leaves its layer to the scene

private:
  struct Loop {
    uint8 layer, first;
    When when;
    TimedAnimationChannel channel;
    bool running = true, moving = false;
  };
  struct Figure {
    uint8 layer;
    RandomIdleAnimation animation;
    const IdleFigure *row = nullptr;  // the one that runs
  };

  void advanceLoop(Loop &loop, uint32 ms);
  void chooseRow(Figure &figure);

  SceneLayerStack &_layers;
  std::span<const IdleFigure> _rows;
  std::function<bool(When)> _holds;
  Common::Array<Loop> _loops;
  Common::Array<Figure> _figures;
};

}  // namespace Kestravel
