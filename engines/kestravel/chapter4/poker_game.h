// Duz and Vorezuvu at cards, in close-up. Chance has no part in it: with the mirror in place he wins.
#pragma once

#include "scene/playable_scene.h"

namespace Kestravel {

class PokerGame {
public:
  struct Shot {
    uint8 table, hand;  // frames of the two sprites
    bool winningHand = false, overTableBlock = false;
  };

  explicit PokerGame(PlayableScene &scene) : _scene(scene) {}

  void play(bool wins);
  bool running() const { return _shot.has_value(); }
  void draw();  // while it runs, in place of all figures

private:
  PlayableScene &_scene;
  std::optional<Shot> _shot;
};

}  // namespace Kestravel
