// The cost of a frame and the size of the heap in each room or scene of a game that is being played.
#pragma once

#include <benchmark/benchmark.h>

#include <map>

#include "host/common/types.h"

class RoomLog {
public:
  // At every delay. What was done since the last is a frame, unless a room was loaded meanwhile.
  void note(const Common::String &room);
  void report(benchmark::State &state) const;  // and a line for each room on stderr

private:
  struct Room {
    uint32 visits = 0, frames = 0;
    double seconds = 0;
    double firstHeap = 0, lastHeap = 0;  // on entering

    double meanSeconds() const { return frames ? seconds / frames : 0; }
    double growth() const { return lastHeap - firstHeap; }
  };

  void enter(const Common::String &name);

  std::map<Common::String, Room> _rooms;
  Common::String _current;
  double _lastSeconds = 0;
};
