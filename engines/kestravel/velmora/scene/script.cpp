/*
 * Works off a room's script from the front, in one call of run() until a wait, an unmet condition
 * or an unquiet room holds it. A running step may add entries of its own. These go before the rest
 * in the order they were added: A, then B, then the waiting C.
 */
#include "velmora/scene/script.h"

namespace Kestravel::Velmora {

void ScriptQueue::then(Step step) { add({.step = std::move(step)}); }

void ScriptQueue::waitUntil(Condition condition) { add({.condition = std::move(condition)}); }

void ScriptQueue::wait(uint32 ms) { add({.ms = ms}); }

void ScriptQueue::add(Entry entry) {
  _entries.insert(_nested ? _entries.begin() + (*_nested)++ : _entries.end(), std::move(entry));
}

void ScriptQueue::run(uint32 now, const Condition &quiet) {
  while (!_entries.empty() && quiet()) {
    Entry &next = _entries.front();
    if (!next.since) next.since = now;
    if (now - *next.since < next.ms || (next.condition && !next.condition())) return;

    const Step step = std::move(next.step);
    // Taken off before the call, as the step may itself insert at the front.
    _entries.pop_front();
    if (!step) continue;
    _nested = 0;
    step();
    _nested.reset();
  }
}

}  // namespace Kestravel::Velmora
