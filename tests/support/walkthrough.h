// A file of tests/story/walkthrough: a head that tells how the game stands, and the steps of story_player.h.
#pragma once

#include "tests/support/story_player.h"

//   edition full first           each is played; also demo, italian-demo, spanish-demo, spanish-dos-demo; or else full
//   set restored_content false   a setting
//   start 5000                   the first state, in place of an `enter`; without this line a new game with its opening
//   needs 13 26                  facts, one kind a line, on top of a new game and its starting items
//   needs kRodSwap 1
class Walkthrough {
public:
  static Common::Array<Common::String> names();    // of all files, without ".txt"
  static Common::Array<Walkthrough> wholeStory();  // chapter 7 and the 15 legs

  explicit Walkthrough(const Common::String &name);
  Walkthrough(const Common::String &name, const Common::String &text);

  const Common::Array<ADGameDescription> &editions() const { return _editions; }

  // Runs the game through all parts, or throws. The needs of the first are brought about, those of the others checked.
  // If the last part is a leg (its name begins so), it ends on the map of its last `travel`.
  static void play(FirstGame &game, const Common::Array<Walkthrough> &parts, bool savesInEveryRoom = false);
  // Each time in a game of its own, in each edition and with the random seeds 1 to $SEEDS. Fails the test.
  static void playWithEachSeed(const Common::Array<Walkthrough> &parts, bool savesInEveryRoom = false);

private:
  bool readHead(const StoryLine &line);
  void setUp(FirstGame &game) const;
  void takeOver(StoryPlayer &player) const;
  Common::Array<StoryLine> stepsUpToTheMap() const;

  Common::String _name;
  Common::Array<ADGameDescription> _editions;
  Common::Array<std::pair<Common::String, Common::String>> _settings;
  uint16 _start = 0;
  Common::Array<std::pair<StoryLine, StoryFact>> _needs;
  Common::Array<StoryLine> _steps;
};
