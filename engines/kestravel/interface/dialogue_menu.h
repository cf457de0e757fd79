// The menu from which the player picks the next line of a conversation.
#pragma once

#include <optional>
#include <span>

#include "host/common/types.h"
#include "interface/delegates.h"

namespace Kestravel {

class KestravelEngine;
class SliceClock;

inline constexpr uint8 kNoChoice = 255;

// A conversation is a tree of these. The menu reads `enabled`, `playerLine` and `selectable`; the rest is the scene's.
struct DialogueChoiceRecord {
  static constexpr unsigned kLevels = 10, kMenus = 10, kChoices = 7;
  static constexpr unsigned kTreeSize = kLevels * kMenus * kChoices;
  static constexpr unsigned index(unsigned level, unsigned menu, unsigned choice) {
    return (level * kMenus + menu) * kChoices + choice;
  }

  uint8 enabled = 0, nextMenu = 0, transition = 0, playerLine = 0, replyLine = 0, effect = 0, selectable = 1;
};

struct DialogueMenuLine {
  Common::String text;
  uint8 choice = 0;
  bool firstOfChoice = false, selectable = true;

  bool operator==(const DialogueMenuLine &) const = default;
};

struct DialogueMenuState {
  static constexpr uint8 kNoLine = 255;

  Common::Array<DialogueMenuLine> lines;
  uint8 hoveredLine = kNoLine;

  bool visible() const { return !lines.empty(); }
  uint8 choiceForLine(uint8 line) const;  // kNoChoice when it cannot be picked
  bool operator==(const DialogueMenuState &) const = default;
};

class DialogueMenu {
public:
  DialogueMenu(KestravelEngine &engine, DialogueMenuDelegate &scene) : _engine(engine), _scene(scene) {}

  // A single choice is answered without a menu. kNoChoice: none to make, Escape, a quit or a loaded game.
  uint8 choose(uint8 group, std::span<const DialogueChoiceRecord> records, uint8 level, uint8 menu);
  uint8 choose(std::span<const Common::String> lines);  // each is a choice, and is not wrapped

private:
  void addLines(const Common::String &text, uint8 choice, bool selectable);
  uint8 awaitPick(SliceClock &clock);
  std::optional<uint8> readPick();
  uint8 redirect(SliceClock &clock, uint8 picked, uint8 wanted);
  bool holdPointer(SliceClock &clock, Common::Point pointer, uint32 ms);
  void hover();
  void show();
  uint32 advance(SliceClock &clock);

  KestravelEngine &_engine;
  DialogueMenuDelegate &_scene;
  DialogueMenuState _state;
};

}  // namespace Kestravel
