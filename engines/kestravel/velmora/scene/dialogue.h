// A conversation: pages of choices, and the way from one page to the next.
#pragma once

#include <span>

#include "host/common/types.h"

namespace Kestravel::Velmora {

enum class Move : uint8 { kEnd, kDeeper, kBack, kStay, kBackTwo };

inline constexpr uint8 kNoAnswer = 255;

struct DialogueChoice {
  uint8 page, choice;  // page: level x 10 + page of that level
  uint8 next;          // page of the level that the move leads to
  Move move;
  uint8 line, answer = kNoAnswer, id = 0;  // with an id it can be taken once
  uint16 playerCue = 0, answerCue = 0;     // 0: the conversation's
  bool offered = true;
};

class Conversation {
public:
  void start(std::span<const DialogueChoice> choices, uint16 playerCue, uint16 answerCue);
  DialogueChoice &choice(uint8 page, uint8 number);
  void openPage(uint8 page) { _page = page; }
  void end() { _state = _state == State::kOff ? State::kOff : State::kEnding; }

  // Those of the open page, with their cues filled in.
  Common::Array<DialogueChoice> offered() const;
  // Between these two the room may change the choice or begin another conversation.
  void take(const DialogueChoice &taken);
  void followChoice();
  // Leaves used-up pages. False: the conversation is over.
  bool settle();
  bool running() const { return _state != State::kOff; }

private:
  enum class State : uint8 { kOff, kOpen, kEnding };

  Common::Array<DialogueChoice> _choices;
  uint16 _playerCue = 0, _answerCue = 0;
  State _state = State::kOff;
  uint8 _page = 0;
  const DialogueChoice *_taken = nullptr;
};

}  // namespace Kestravel::Velmora
