#include "velmora/scene/action.h"

namespace Kestravel::Velmora {

Answer says(uint16 cue, uint8 line) { return saysOneOf(cue, {line, line}); }

Answer saysOneOf(uint16 cue, Lines lines) { return Remark{cue, lines}; }

Answer stock(uint8 number) { return Stock(number); }

Answer leavesTo(Place::Id room) { return room; }

Answer leavesBy(const RoomExit &exit) { return exit; }

Action::Action(Answer answer) : answer(std::move(answer)) {}

Action::Action(Approach approach, Answer answer) : approach(approach), answer(std::move(answer)) {}

}  // namespace Kestravel::Velmora
