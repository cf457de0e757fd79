#include "tests/support/sample_second_questions.h"

#include <algorithm>

namespace Kestravel::Velmora {
namespace {

std::pair<int, int> lineOf(const DialogueChoice &choice) { return {choice.playerCue, choice.line}; }
bool endsTalk(const DialogueChoice &choice) { return choice.move == Move::kEnd; }

}  // namespace

// What has been asked least; what ends the talk comes last.
unsigned Inquiry::choose(const Common::Array<DialogueChoice> &choices) {
  const bool isFirst = _broughtUpBy.empty();
  noteWay(choices);
  const auto next = std::ranges::min_element(choices, {}, [this](const DialogueChoice &choice) {
    return std::pair(endsTalk(choice) == (_length < kLong), _questions[lineOf(choice)].asked);
  });
  _last = lineOf(*next);
  _page = next->page;
  ++_length;
  ++_questions[_last].asked;

  if (isFirst && std::ranges::all_of(choices, endsTalk)) {  // it makes no difference
    _broughtUpBy.clear();
    _last = kNone;
  } else {
    _questions[_last].move = next->move;
    const bool isFarewell = endsTalk(*next) && !next->effect && _broughtUpBy[_last] == kNone;
    if (isFarewell) _last = kNone;
    if (endsTalk(*next)) noteChange();
  }
  return unsigned(next - choices.begin());
}

// A page may be reached in several ways. Its only line belongs to the question before.
void Inquiry::noteWay(const Common::Array<DialogueChoice> &choices) {
  const bool isDeeper = choices[0].page > _page;
  for (const DialogueChoice &choice : choices) {
    if (isDeeper) _broughtUpBy[lineOf(choice)] = _last;
    _broughtUpBy.try_emplace(lineOf(choice), choice.page == _page ? _last : kNone);
  }
  if (isDeeper && choices.size() == 1 && _last != kNone)
    _questions[lineOf(choices[0])].leadsOn |= _questions[_last].leadsOn;
}

void Inquiry::noteChange() {
  for (Line line = _last; line != kNone; line = _broughtUpBy[line]) _questions[line].leadsOn = true;
}

}  // namespace Kestravel::Velmora
