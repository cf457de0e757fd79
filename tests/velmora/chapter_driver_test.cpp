#include "tests/support/chapter_driver.h"

#include <gmock/gmock.h>

#include "tests/support/room_bench.h"
#include "tests/support/sample_second_rooms.h"
#include "tests/support/velmora_formats.h"
#include "velmora/state/places.h"

namespace Kestravel::Velmora {
namespace {

// Two chapters in one made-up room, whose entry number says what it does.
enum Entry : uint16 { kStart = 2020, kPassage, kInterlude, kCloseUp, kNextStart = 4010 };
enum Spot : uint8 { kShySpot = 1, kFarSpot = 16, kKey = 20 };
constexpr uint16 kKeyMask = 3;
constexpr uint8 kPrize = 9, kMuseumStartItem = 7;

const VelmoraRoom kRoom{.number = kStart,
                        .size = {2000, 600},
                        .entry = {500, 500},
                        .hotspots = {{.id = kShySpot}, {.id = kFarSpot}, {.id = kKey}},
                        .otherMasks = {{kKeyMask, kKey, kKey}}};

struct MadeUpRoom : OpenRoom {
  using OpenRoom::OpenRoom;

  bool load(uint16 room) override {
    _room = room;
    return loadFiles(kRoom);
  }
  void runCustomEntrySequence() override {
    if (_room == kPassage) leaveRoom(Place::Id(kInterlude), kRoom.entry);
    if (_room == kInterlude) playFilm({'B', {film::load(1), film::play(0, 200), film::waitSkip()}});
  }
  void advanceCustomGameplayLoop(uint32 ms) override {
    _time += ms;
    updateMaps();
    if (_room == kInterlude && _time > 5000) leaveRoom(Place::Id(kCloseUp), kRoom.entry);
  }
  void applyCustomHotspotState(RoomMap &map) override {
    if (_time % 15'000 < 14'500) map.hotspot(kShySpot, 0);
  }
  uint16 maskChunk() const override { return _room == kCloseUp ? kKeyMask : kRoom.mask; }
  void click(Common::Point point, VelmoraVerb, uint8 item) override {
    const uint8 spot = hotspotAt(point);
    if (spot == kShySpot && item) _inventory.add(kPrize);
    if (spot == kFarSpot) leaveRoom(Place::Id(kPassage), kRoom.entry);
    if (spot == kKey) ++_presses;
    if (!spot && _presses == 3) endChapter();
  }

  uint32 _time = 0, _presses = 0;
};

const VelmoraRoomEntry *findMadeUpRoom(uint16) {
  static const VelmoraRoomEntry kEntry{kRoom, &createVelmoraRoom<MadeUpRoom>, {}};
  return &kEntry;
}

TEST(VelmoraChapterDriver, WaitsForWhatARoomDoesByItselfAndGoesOnIntoTheNextChapter) {
  SecondGame game(VelmoraGameType::kFull, SampleGame::Look::kPlain, &findMadeUpRoom);
  SampleGame::Chunks chunks;
  addSampleRoom(chunks, kRoom, SampleGame::Look::kPlain);
  game.data->set(kRoom.archiveName(), chunkArchive(chunks, kVelmoraFiller));

  const char *steps = "2020 4>1 =9, u16 | 2021 | 2022 (film) | 2023 u20*3, u0: end  4010 x7";
  EXPECT_EQ(playChapter(game, steps).code, Common::Error::kNoError);
  EXPECT_EQ(game.room(), kNextStart);
  EXPECT_TRUE(game.inventory().contains(kMuseumStartItem));
  EXPECT_THAT(game.system.warnings, testing::IsEmpty());
}

TEST(VelmoraChapterDriver, WatchesTheEndingUpToTheChapterMenu) {
  SecondGame game;
  EXPECT_EQ(playChapter(game, "9020 | 9010 | 9030: end").code, Common::Error::kNoError);
  EXPECT_THAT(game.system.warnings, testing::IsEmpty());
}

TEST(VelmoraChapterDriver, NamesTheFirstStepThatCannotBeDone) {
  const std::pair<const char *, const char *> cases[] = {
      {"6090 u4 c1 c4, l6, u6 =31, x31, u1 | 6131 u4 =28", "Step 12, '=28', in room 6131: the item is not received"},
      {"6090 u4 c22", "Step 3, 'c22', in room 6090: the answer is not offered"},
      {"6090 u6, u6", "Step 3, 'u6', in room 6090: the hotspot is not there"},
      {"6090 u1 | 6130", "Step 3, '6130', in room 6131: another room is entered"},
      {"6090 u0*2, 1>3: end", "Step 4, 'end', in room 6090: the chapter goes on"},
      {"6090 u7 | 6350", "Step 3, '6350', in room 6090: the game has ended with code"},
      {"6090 u7, go", "'go' is no step"},
  };
  for (const auto &[steps, complaint] : cases) {
    SecondGame game;
    game.data->remove("RESOURCE.F35");
    EXPECT_THAT([&] { playChapter(game, steps); },
                testing::ThrowsMessage<std::exception>(testing::HasSubstr(complaint)));
  }
}

}  // namespace
}  // namespace Kestravel::Velmora
