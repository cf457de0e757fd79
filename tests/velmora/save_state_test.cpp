#include "velmora/state/save_state.h"

#include <gtest/gtest.h>

#include "tests/support/damage.h"
#include "tests/support/record_fields.h"

namespace Kestravel::Velmora {
namespace {

using State = VelmoraSaveState;
constexpr Common::Point kRoomSize{1024, 600};

State highestState() {
  State state{.room = 6223, .actorX = 1023, .actorY = 599, .cameraX = 300, .cameraY = 20, .facing = 7, .upperFloor = 1};
  forEachField(state, [](const auto &, uint8 &field, uint8 highest) { field = highest; });
  state.shack.taken[19] = state.shack.examined[3] = state.desert.visited[9] = 1;
  state.museum.keypadNumber = 9999;
  state.museum.chamberTimer = 30000;
  state.items = {32, 1, 7};
  state.randomSeed = 0xDEADBEEF;
  return state;
}

Bytes written(State state) {
  Common::WriteStream out;
  Common::Serializer stream(out);
  EXPECT_TRUE(state.sync(stream));
  return out.bytes();
}

std::optional<State> loaded(const Bytes &bytes) {
  Common::SeekableReadStream in(bytes);
  Common::Serializer stream(in);
  State state;
  if (!state.sync(stream) || !state.valid()) return std::nullopt;
  state.repair(kRoomSize);
  return state;
}

TEST(VelmoraSaveState, EveryFieldSurvivesAtItsHighestValue) {
  Bytes bytes = written(highestState());
  EXPECT_EQ(Bytes(bytes.begin(), bytes.begin() + 10), (Bytes{'V', 'E', 'L', 'M', 27, 0, 0, 0, 0x4F, 0x18}));
  EXPECT_EQ(bytes.size(), 419u) << "a changed stream needs a new version";

  bytes.insert(bytes.end(), 9, 0xEE);  // the host's part
  std::optional<State> state = loaded(bytes);
  ASSERT_TRUE(state);
  forEachField(*state, [](const auto &name, uint8 field, uint8 highest) { EXPECT_EQ(field, highest) << name; });
  EXPECT_EQ(std::tuple(state->room, state->actorX, state->actorY, state->cameraX, state->cameraY, state->facing),
            std::tuple(6223, 1023, 599, 300, 20, 7));
  EXPECT_TRUE(state->upperFloor && state->shack.taken[19] && state->shack.examined[3] && state->desert.visited[9]);
  EXPECT_EQ(std::tuple(state->museum.keypadNumber, state->museum.chamberTimer), std::tuple(9999, 30000u));
  EXPECT_EQ(state->items, (Bytes{32, 1, 7}));
  EXPECT_EQ(state->randomSeed, 0xDEADBEEF);
}

TEST(VelmoraSaveState, RefusesStreamsThatAreNotWholeOrNotOurs) {
  const Bytes good = written(highestState());
  for (const Bytes &cut : cutOffCopies(good)) EXPECT_FALSE(loaded(cut)) << cut.size();
  for (const auto &[offset, value] : {std::pair{0, 'X'}, {4, 26}, {4, 28}}) {
    Bytes bytes = good;
    bytes[offset] = value;
    EXPECT_FALSE(loaded(bytes)) << offset << " = " << int(value);
  }
}

TEST(VelmoraSaveState, RefusesWhatCannotBeMended) {
  using enum VelmoraGameType;
  const std::pair<State, bool> cases[] = {
      {{.room = 6220}, true},
      {{.room = 6220, .facing = 8}, false},
      {{.room = 6220, .gameType = VelmoraGameType(3)}, false},
      {{.room = 1999}, false},
      {{.room = 5030, .gameType = kShackDemo}, true},
      {{.room = 5031, .gameType = kShackDemo}, false},
      {{.room = 4140, .gameType = kMuseumDemo}, true},
      {{.room = 5030, .gameType = kMuseumDemo}, false},
      {{.room = 5032, .actorX = 1375, .actorY = 599, .cameraX = 352}, true},
      {{.room = 5032, .actorX = 1376}, false},
      {{.room = 5032, .actorY = 600}, false},
      {{.room = 5030, .cameraX = 353}, false},
      {{.room = 5050, .actorX = 1376}, true},
      {{.room = 5030, .shack = {.meltState = 3}}, false},
  };
  for (int row = 0; const auto &[state, loads] : cases) EXPECT_EQ(loaded(written(state)).has_value(), loads) << row++;
}

TEST(VelmoraSaveState, RepairBringsValuesBackIntoTheirBounds) {
  State damaged{.room = 7020, .actorX = -5, .actorY = 4000, .upperFloor = 2, .items = {16, 0, 17, 3, 16}};
  damaged.hopi.climbLevel = 5;
  damaged.hopi.ginaMet = 1;
  damaged.town.dialPosition = 100;
  damaged.desert.visited[4] = 2;
  damaged.museum.keypadNumber = 10000;
  damaged.museum.chamberTimer = 30001;

  State mended{.room = 7020, .actorX = 0, .actorY = 599, .items = {16, 3}};
  mended.hopi.ginaMet = 1;
  EXPECT_EQ(mended.town.dialPosition, 69);
  EXPECT_EQ(written(loaded(written(damaged)).value()), written(mended));
}

TEST(VelmoraSaveState, WhateverLoadsIsWithinBounds) {
  for (const Bytes &altered : alteredCopies(written(highestState()))) {
    std::optional<State> state = loaded(altered);
    if (!state) continue;
    forEachField(*state, [](const auto &name, uint8 field, uint8 highest) { EXPECT_LE(field, highest) << name; });
  }
}

TEST(VelmoraSaveState, AChapterClearsOnlyWhatIsItsOwn) {
  for (uint8 chapter = 1; chapter <= kVelmoraLastChapter; ++chapter) {
    State s = highestState();
    s.clearChapter(chapter);
    const std::array<uint8, 2> records[] = {
        {s.hospital.glassTaken, s.hospitalItems.water},  {s.museum.divorState, s.museumItems.chamberStage},
        {s.desert.doorState, s.desertItems.clothState},  {s.town.searchState, s.townItems.item29Stage},
        {s.hopi.climbLevel, s.hopiItems.boneBundleMade}, {s.finale.recordings, s.finaleItems.item19State}};
    for (int owner = 1; const auto &record : records) {
      for (const uint8 field : record) EXPECT_EQ(field == 0, owner == chapter) << owner << " in " << int(chapter);
      ++owner;
    }
    EXPECT_EQ(s.shack.sunlit == 0, chapter == 3);
    EXPECT_EQ(s.town.dialPosition, chapter == 4 ? 69 : 99);
    EXPECT_FALSE(s.roomState.booksState || s.upperFloor);
  }
}

}  // namespace
}  // namespace Kestravel::Velmora
