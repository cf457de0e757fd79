// Which questions of a conversation of the second game lead on, found by asking them all.
#pragma once

#include <map>

#include "velmora/scene/dialogue.h"

namespace Kestravel::Velmora {

struct Question {
  int asked = 0;  // how often
  bool leadsOn = false;
  Move move = Move::kStay;
};
using Questions = std::map<std::pair<int, int>, Question>;  // by cue and line

// One conversation. What leads on changes the story, or brings up a question that does.
class Inquiry {
public:
  explicit Inquiry(Questions &questions) : _questions(questions) {}

  unsigned choose(const Common::Array<DialogueChoice> &choices);
  void noteChange();  // by the last question
  bool tooLong() const { return _length >= kLongest; }

private:
  using Line = Questions::key_type;

  void noteWay(const Common::Array<DialogueChoice> &choices);

  static constexpr Line kNone{};
  static constexpr int kLong = 30, kLongest = 40;

  Questions &_questions;
  std::map<Line, Line> _broughtUpBy;
  Line _last = kNone;
  int _page = 0, _length = 0;
};

}  // namespace Kestravel::Velmora
