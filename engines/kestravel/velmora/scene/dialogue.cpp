/*
 * Walks through pages of dialogue choices. In each round offered() lists the open page, take()
 * marks a row, followChoice() makes that row's move, and settle() leaves pages that have nothing
 * to offer. end() closes the offers at once, but the conversation counts as running until settle()
 * has been called.
 */
#include "velmora/scene/dialogue.h"

#include <algorithm>
#include <utility>

#include "host/common/log.h"

namespace Kestravel::Velmora {
namespace {

constexpr int kPagesPerLevel = 10;

// The tens are the level: from page 23, one level deeper with next 4 is 34, and two levels up from
// 12 stops at level 0.
uint8 pageAfter(uint8 page, int levels, uint8 next) {
  return static_cast<uint8>(std::max(0, page / kPagesPerLevel + levels) * kPagesPerLevel + next);
}

}  // namespace

void Conversation::start(uint16 playerCue, uint16 answerCue, Common::Array<DialogueChoice> choices) {
  _choices = std::move(choices);
  _playerCue = playerCue;
  _answerCue = answerCue;
  _state = State::kOpen;
  _page = 0;
  // It pointed into the rows just replaced. Cleared, a followChoice() still due from the old
  // conversation does nothing.
  _taken = nullptr;
}

DialogueChoice &Conversation::choice(uint8 page, uint8 line) {
  for (const bool offered : {true, false})
    for (DialogueChoice &row : _choices)
      if (row.page == page && row.line == line && row.offered == offered) return row;
  error("Velmora conversation has no line %u on page %u", line, page);
}

Common::Array<DialogueChoice> Conversation::offered() const {
  Common::Array<DialogueChoice> rows;
  // A copy, so that the filled-in cues do not get into the table.
  for (DialogueChoice row : _choices) {
    if (!onOffer(row)) continue;
    if (!row.playerCue) row.playerCue = _playerCue;
    if (!row.answerCue) row.answerCue = _answerCue;
    rows.push_back(row);
  }
  return rows;
}

void Conversation::take(unsigned index) {
  for (DialogueChoice &row : _choices) {
    // The index counts down at rows on offer only, since the first test skips the decrement.
    if (!onOffer(row) || index-- > 0) continue;
    if (row.once) row.offered = false;
    _taken = &row;
    return;
  }
}

void Conversation::followChoice() {
  const DialogueChoice *taken = std::exchange(_taken, nullptr);
  if (!taken) return;
  switch (taken->move) {
  case Move::kEnd: end(); break;
  case Move::kDeeper: _page = pageAfter(_page, 1, taken->next); break;
  case Move::kBack: _page = pageAfter(_page, -1, taken->next); break;
  case Move::kBackTwo: _page = pageAfter(_page, -2, taken->next); break;
  case Move::kStay: break;
  }
}

// From page 23 it tries 10, then 0. A page below 10 is not left: with nothing on offer there, the
// conversation is over.
bool Conversation::settle() {
  while (offered().empty() && _page >= kPagesPerLevel) _page = pageAfter(_page, -1, 0);
  if (offered().empty()) _state = State::kOff;
  return running();
}

}  // namespace Kestravel::Velmora
