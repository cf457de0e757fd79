// The queue of steps that a room's scripts are made of.
#pragma once

#include <deque>
#include <functional>
#include <optional>

#include "host/common/types.h"

namespace Kestravel::Velmora {

using Step = std::function<void()>;
using Condition = std::function<bool()>;

class ScriptQueue {
public:
  void then(Step step);
  void waitUntil(Condition condition);
  void wait(uint32 ms);  // counts from its turn

  // Runs steps as long as the room is quiet and no wait holds the queue.
  void run(uint32 now, const Condition &quiet);
  bool empty() const { return _entries.empty(); }

private:
  struct Entry {
    Step step = {};
    Condition condition = {};
    uint32 ms = 0;
    std::optional<uint32> since = {};
  };

  void add(Entry entry);

  std::deque<Entry> _entries;
  std::optional<size_t> _nested;  // while a step runs: how many entries it has put before the rest
};

}  // namespace Kestravel::Velmora
