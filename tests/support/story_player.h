// Plays the first game from a written walk-through, with mouse and keys alone, under the engine's own run().
#pragma once

#include "scene/playable_scene.h"
#include "tests/support/first_game.h"

// One step a line; # begins a remark. The player waits for his turn before he acts, and skips nothing.
//
//   do 306           click the nearest spot on which some verb has handler 306, with that verb
//   do 312 on 8      the same on spot 8 only, as soon as it is there
//   use 11 for 307   pick item 11 in the inventory, and click a spot on which it has handler 307
//   give 13 for 316  the same with the other verb
//   combine 8 15     use one item of the inventory with another
//   answer 2         pick the second line of the dialogue menu
//   music 15         wait until cue 15 begins
//   enter 7030       expect the next state to be 7030
//   got 12, lost 12  expect the item to be held, or not, when the player has the next turn
//
// A step that cannot be done throws, and names its line.
class StoryPlayer {
public:
  explicit StoryPlayer(FirstGame &game) : _game(game), _script(game.script()) {}

  // These add steps to the game's script.
  HostScript &follow(const Common::String &steps);
  HostScript &followFile(const Common::Path &name);  // of tests/story
  HostScript &untilTurn();                           // he has the cursor, and actor and view stand still

  Kestravel::PlayableScene *room() const;  // null in a cutscene

private:
  struct Aim {
    uint16 handler;
    uint8 spot = 0;            // 0: any
    uint8 item = 0, verb = 0;  // of a relation
  };
  struct Click {
    Common::Point point;
    uint8 verb;
  };

  void take(const Common::String &step);
  void enter(uint16 state);
  void expectItem(uint8 item, bool held);
  void awaitMusic(uint8 cue);
  void answer(unsigned line);
  void combine(uint8 item, uint8 other);

  void act(const Aim &aim);
  void click(const Aim &aim);
  void clickInventoryItem(uint8 item);
  uint8 verbFor(const Aim &aim, uint8 spot) const;
  std::optional<Click> findClick(const Aim &aim) const;

  bool hasTurn() const;
  void await(std::function<bool()> condition, const char *otherwise);
  [[noreturn]] void fail(const char *reason) const;

  FirstGame &_game;
  HostScript &_script;
  Common::String _step;  // with its line number
  uint16 _state = 0;     // last entered
};
