// What the tests of the rooms' stories are written in: a table of cases, and a player for those that need more.
#pragma once

#include <gmock/gmock.h>

#include "tests/support/room_bench.h"

namespace Kestravel::Velmora {

// Each action plays until the room rests, and answers what was said. One that cannot be done throws.
// A warning fails the test.
class RoomPlayer {
public:
  using Said = Common::Array<Common::String>;

  explicit RoomPlayer(VelmoraGameType edition = VelmoraGameType::kFull) : bench(edition) {}
  ~RoomPlayer();

  Said arrive(uint16 room);  // with the fields and items of bench.state
  Said use(uint8 hotspot, uint8 item = 0) { return click(hotspot, VelmoraVerb::kUse, item); }
  Said look(uint8 hotspot) { return click(hotspot, VelmoraVerb::kLook, 0); }
  Said answer(int line);                     // by the player's line
  Said follow(const Common::String &steps);  // "l8, 22>8, c3": the player's own steps of room_steps.h

  uint8 shownAs(uint8 stored);           // the hotspot that now lies where the mask has `stored`
  std::pair<Common::Point, int> pose();  // feet and facing; also brings bench.state up to date
  uint16 leftTo() { return bench.scene().transition().room; }

  RoomBench bench;

private:
  Said click(uint8 hotspot, VelmoraVerb verb, uint8 item);
  Said reply(const InventoryReply &reply);
  Said listen();
  std::optional<Common::Point> find(uint8 hotspot);
  void requireItem(uint8 item) const;
};

struct RoomTest : testing::Test, RoomPlayer {};

using Story = VelmoraSaveState;

// In this room, with these fields and items, these steps have this outcome; no other field or item changes.
struct RoomCase {
  uint16 room;
  const char *name;  // letters and digits
  VelmoraGameType edition = VelmoraGameType::kFull;
  void (*given)(Story &) = nullptr;
  Common::Array<uint8> items = {};
  bool entering = false;  // the entry is played first; else it is as after loading
  const char *steps = "";

  void (*sets)(Story &) = nullptr;
  Common::Array<uint8> gains = {}, loses = {};
  const char *says = nullptr;  // "Line 3/0, 1: Line 3/1, Remark 18"; null: not compared
  uint16 leavesTo = 0;
  bool endsChapter = false;
};

void PrintTo(const RoomCase &roomCase, std::ostream *out);

struct RoomCases : testing::TestWithParam<RoomCase> {};

// Makes a test of each row, with the room's number in its name.
#define PLAY_ROOM_CASES(name, cases) \
  INSTANTIATE_TEST_SUITE_P(name, RoomCases, testing::ValuesIn(cases), testing::PrintToStringParamName())

}  // namespace Kestravel::Velmora
