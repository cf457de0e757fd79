// A player who knows no scene, and gets through every one: he picks lines, clicks about in panels, and leaves them.
#pragma once

#include "host/common/random.h"
#include "tests/support/first_game.h"

namespace Kestravel {

class PlayableScene;

// He is the game's script from now on, and makes its clock take long strides.
class RandomPlayer {
public:
  explicit RandomPlayer(FirstGame &game);

  void joinRoom(const PlayableScene *room) { _room = room; }  // whose menus he reads

  // Before each entry or action. With the same seed he makes the same choices, whether he escapes or watches.
  void begin(uint32 seed, bool escapes);
  bool workedAPanel() const { return _workedAPanel; }  // a loop of the scene's own, where Escape is a choice
  bool gaveUp() const { return _gaveUp; }              // nothing ended it; he has asked the scene to unwind

private:
  void tick();
  void choose();
  void click(Common::Point place, Common::EventType button = Common::EventType::kLeftButtonDown);
  void pressEscape();

  FirstGame &_game;
  const PlayableScene *_room = nullptr;
  Common::RandomSource _random{"player"};
  uint32 _began = 0, _now = 0;
  unsigned _choices = 0;
  bool _escapes = false, _acted = false, _workedAPanel = false, _gaveUp = false;
};

}  // namespace Kestravel
