/*
 * Gathers processor time and heap size by room name and reports them with the dearest room first.
 * While the name stays the same, note() charges the time since the last call to that room as one
 * frame. A new name starts a visit instead, and the time that led up to it, loading included, is
 * charged to no room.
 */
#include "tests/benchmarks/room_log.h"

#include <algorithm>
#include <cstdio>

#include "tests/benchmarks/usage.h"

namespace {

constexpr size_t kSlowestNamed = 3;

}  // namespace

void RoomLog::note(const Common::String &name) {
  if (name != _current) {
    enter(name);
  } else {
    Room &room = _rooms[name];
    ++room.frames;
    room.seconds += processorSeconds() - _lastSeconds;
  }
  // The clock is read anew, so that the log's own work does not count towards the next frame.
  _lastSeconds = processorSeconds();
}

void RoomLog::enter(const Common::String &name) {
  _current = name;
  Room &room = _rooms[name];
  room.lastHeap = heapBytes();
  // The first visit sets both sizes, so growth is 0 until the room is entered again.
  if (++room.visits == 1) room.firstHeap = room.lastHeap;
}

void RoomLog::report(benchmark::State &state) const {
  Common::Array<std::pair<Common::String, Room>> rooms(_rooms.begin(), _rooms.end());
  std::ranges::sort(rooms, std::greater(), [](const auto &entry) { return entry.second.meanSeconds(); });

  double mostGrowth = 0;
  std::fprintf(stderr, "%-24s %8s %8s %7s %8s %10s\n", "", "mean ms", "frames", "visits", "heap MB", "growth MB");
  for (const auto &[name, room] : rooms) {
    std::fprintf(stderr, "%-24s %8.4f %8u %7u %8.2f %10.2f\n", name.c_str(), room.meanSeconds() * 1e3, room.frames,
                 room.visits, room.firstHeap / 1e6, room.growth() / 1e6);
    mostGrowth = std::max(mostGrowth, room.growth());
  }
  state.counters["mostGrowthMB"] = mostGrowth / 1e6;

  Common::String slowest = "slowest:";
  // Cut only now, since the table and the growth above take in all rooms.
  rooms.resize(std::min(rooms.size(), kSlowestNamed));
  for (const auto &[name, room] : rooms)
    slowest += Common::format(" %s (%.3f ms)", name.c_str(), room.meanSeconds() * 1e3);
  state.SetLabel(slowest);
}
