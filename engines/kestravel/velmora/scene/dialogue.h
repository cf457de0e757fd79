// A conversation: pages of choices, and the way from one page to the next.
#pragma once

#include "velmora/scene/script.h"

namespace Kestravel::Velmora {

enum class Move : uint8 { kEnd, kDeeper, kBack, kStay, kBackTwo };

inline constexpr uint8 kNoAnswer = 255;

struct DialogueChoice {
  uint8 page = 0;  // level x 10 + page of that level
  int line, answer = kNoAnswer;
  uint16 playerCue = 0, answerCue = 0;  // 0: the conversation's
  bool once = false;
  Move move = Move::kStay;
  uint8 next = 0;  // page of the level that the move leads to
  bool offered = true;
  Step effect = {};  // when its lines are queued, before the move
};

class Conversation {
public:
  void start(uint16 playerCue, uint16 answerCue, Common::Array<DialogueChoice> choices);
  DialogueChoice &choice(uint8 page, uint8 line);  // of two forms, the one that is offered
  void openPage(uint8 page) { _page = page; }
  void end() { _state = _state == State::kOff ? State::kOff : State::kEnding; }

  // Those of the open page, with their cues filled in.
  Common::Array<DialogueChoice> offered() const;
  // Between these two the room may change the choice or begin another conversation.
  void take(unsigned index);  // of offered()
  void followChoice();
  // Leaves used-up pages. False: the conversation is over.
  bool settle();
  bool running() const { return _state != State::kOff; }

private:
  enum class State : uint8 { kOff, kOpen, kEnding };

  bool onOffer(const DialogueChoice &row) const { return _state == State::kOpen && row.page == _page && row.offered; }

  Common::Array<DialogueChoice> _choices;
  uint16 _playerCue = 0, _answerCue = 0;
  State _state = State::kOff;
  uint8 _page = 0;
  const DialogueChoice *_taken = nullptr;
};

}  // namespace Kestravel::Velmora
