// Plays the first game from written steps, with mouse and keys, under the engine's own run().
#pragma once

#include "scene/playable_scene.h"
#include "tests/support/first_game.h"
#include "tests/support/registered.h"
#include "tests/support/story_notation.h"

// One step a line; # begins a remark, and x3 after a step takes it three times. The player waits for his turn before
// he acts, and skips nothing.
//
//   do openFloor       click the nearest spot on which some verb has this action, with that verb
//   do takeKey on 8    the same on spot 8 only, as soon as it is there; see sample_scene.h for putting it there
//   use Bone for giveBoneToDog   pick the item in the inventory, and click a spot on which it has this action
//   give Punch for feedMachine   the same with the other verb
//   combine Hat Hair   use one item of the inventory with another
//   open Suitcase, use Book      the verb on an item of the inventory; a picture that this shows is put away
//   walk 600           click the floor at this x of the room, or as near to it as the view reaches
//   answer 2 1         pick the second line of the dialogue menu, and the first of the next
//   answer kFlag       pick line 1 + the flag's value
//   travel 3           expect the map to come next, and pick chapter 3's place
//   key                press Enter until the state changes
//   music 15           wait until cue 15 begins
//   wait FACT          wait until it is so
//   enter 3000 3010    expect the next states to be these; 255, the end of the game, stands alone on the last line
//   expect FACT        expect it to be so when the player has the next turn
//   got Bone, lost Key short for "expect got Bone"
//   retry do takeTicket until got CloakroomTicket   again and again, with pauses, until the fact is so
//   retry use Plate for setTrap, walk 600 until left   a try may have several steps; "left": until the state changes
//
// The names are those of the scene's scripts and of items.h, as the sample game shows them. What has no name is given
// by its number: "do 309" is handler 309, "got 3" item 3.
//
// Facts: "got 8 21" or just "8 21", "lost 12" (items of whoever is played); "kRodSwap 2", "kTravelOpen" (a flag has
// this value, or 1); "destination 3 4" (these chapters are on the map); "money 35".
//
// A puzzle brings a step of its own, as a PuzzleStep. A step that cannot be done throws, and names its line.
//
// The sample rooms let any item reach any script. So the steps prove an action's own conditions, but not that its spot
// is there when it is needed.
class StoryPlayer {
public:
  explicit StoryPlayer(FirstGame &game) : _game(game), _script(game.script()) {}

  // These add steps to the game's script.
  HostScript &follow(const Common::String &steps);
  HostScript &follow(const StoryLine &line);
  HostScript &untilTurn();                // he has the cursor, and actor and view stand still
  void take(const Common::String &text);  // as a part of the line that is being followed
  void await(std::function<bool()> condition, const char *otherwise);

  FirstGame &game() const { return _game; }
  Kestravel::PlayableScene *room() const;  // null in a cutscene
  uint16 enteredState() const { return _state; }
  size_t linesBegun() const { return _linesBegun; }
  [[noreturn]] void fail(const char *reason) const;

  bool savesInEveryRoom = false;  // and loads that game, before his first action there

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
  struct Retry {
    Common::Array<Common::String> steps = {};
    std::function<bool()> reached;
    uint32 began;
  };

  Common::String inNumbers(const Common::String &text) const;
  void begin(const StoryWords &step);

  uint32 now() const { return _game.system().millis(); }
  bool hasLeft() const { return _game.state().mainFlowState != _state; }
  bool hasTurn() const;
  std::function<bool()> turnHasCome() const;
  void enter(uint16 state);
  void expect(const StoryFact &fact);
  void awaitFact(const StoryFact &fact);
  void awaitMusic(uint8 cue);

  void retry(const Common::String &stepsUntilGoal);
  void tryOnce(const Retry &plan, unsigned tries);
  void pressEnterUntilLeft(uint32 began);

  void getReady();
  void saveAndLoad();
  void answer(unsigned line);
  void travel(uint8 chapter);
  void pickItem(uint8 verb, uint8 item);
  void applyVerb(uint8 verb, uint8 item);
  void combine(uint8 item, uint8 other);
  void walkTo(int x);
  void walkTowards(int x);
  void act(const Aim &aim);
  void actOnSpot(const Aim &aim);
  void click(const Aim &aim);
  void clickInventoryItem(uint8 item);
  uint8 verbFor(const Aim &aim, uint8 spot) const;
  std::optional<Click> findClick(const Aim &aim) const;

  FirstGame &_game;
  HostScript &_script;
  StoryLine _line;
  size_t _linesBegun = 0;
  uint16 _state = 0;  // last entered
  bool _savedHere = false;
};

// A step "NAME NUMBER...", in a file of its own in puzzle_steps/. `play` runs when its line is reached, and adds to the
// game's script; what it must read from the game later, it reads in a `call`. A puzzle with a loop of its own gives the
// player no turn, so its step `await`s some other sign.
struct PuzzleStep {
  const char *name;
  void (*play)(StoryPlayer &player, const Common::Array<uint16> &numbers);
};
