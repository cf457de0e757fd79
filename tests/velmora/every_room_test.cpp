// What must hold for every room of the registry. A new room joins by itself.
#include <gmock/gmock.h>

#include <random>
#include <set>

#include "tests/support/room_bench.h"
#include "tests/support/whole_second_game.h"

namespace Kestravel::Velmora {
namespace {

using testing::IsEmpty;

constexpr uint16 kFirstPresentation = 9000;

struct Destination {
  uint16 room;
  VelmoraGameType edition;
};

void PrintTo(const Destination &destination, std::ostream *out) {
  *out << destination.room << (destination.edition == VelmoraGameType::kFull ? "" : "_demo");
}

Common::Array<Destination> playableRooms(bool withVariants) {
  using enum VelmoraGameType;
  Common::Array<Destination> destinations;
  for (const Common::Array<uint16> &numbers : kWholeGame) {
    if (numbers[0] >= kFirstPresentation || !findVelmoraRoom(numbers[0])) continue;
    for (const uint16 room : std::span(numbers).first(withVariants ? numbers.size() : 1))
      for (const VelmoraGameType edition : {kFull, kShackDemo, kMuseumDemo})
        if (velmoraEditionHasRoom(edition, room)) destinations.push_back({room, edition});
  }
  return destinations;
}

template <class Rows, class Key>
bool unique(const Rows &rows, Key key) {
  std::set<int> seen;
  return std::ranges::all_of(rows, [&](const auto &row) { return seen.insert(row.*key).second; });
}

// A player who carries everything, answers at random and comes back whenever the room sends him away.
class Visit : public testing::TestWithParam<Destination> {
protected:
  const VelmoraRoom &room() const { return *findVelmoraRoom(GetParam().room); }
  uint8 items() const { return kVelmoraChapters[velmoraChapterOf(GetParam().room)].items; }

  // False: the room plays by itself and never gives the player control.
  bool arrive() {
    bench.drawEvery = 16;
    bench.enter(GetParam().room);
    return playOn();
  }

  bool playOn() {
    finishScript();
    if (!bench.left()) return true;
    if (const uint16 target = bench.scene().transition().room) {
      EXPECT_NE(roomOf(target), 0) << "leaves to " << target;
    }
    bench.keepState();
    bench.resume(GetParam().room);
    return !bench.scene().busy();
  }

  void finishScript() {
    constexpr int kMostAnswers = 500;
    bench.settle();
    for (int answers = 0; !bench.left() && !bench.scene().dialogueChoices().empty(); ++answers) {
      if (answers == kMostAnswers) throw std::runtime_error("The conversation has no end");
      bench.scene().chooseDialogue(_dice() % bench.scene().dialogueChoices().size());
      bench.settle();
    }
  }

  std::optional<Common::Point> pointOn(uint8 hotspot) {
    constexpr int kStep = 24;
    for (int y = kVelmoraViewport.top; y < kVelmoraViewport.bottom; y += 4 * kStep)
      for (int x = 0; x < kVelmoraViewport.right; x += kStep)
        if (bench.scene().hotspotAt({x, y}) == hotspot) return Common::Point(x, y);
    return std::nullopt;
  }

  void tryOn(uint8 hotspot, std::optional<Common::Point> point, VelmoraVerb verb, uint8 item) {
    SCOPED_TRACE(Common::format("%s hotspot %u, item %u", verb == VelmoraVerb::kLook ? "look" : "use", hotspot, item));
    for (uint8 carried = 1; carried <= items(); ++carried) bench.inventory.add(carried);
    if (point && bench.scene().hotspotAt(*point) == hotspot)
      bench.scene().click(*point, verb, item);
    else
      bench.act(hotspot, verb, item);
    EXPECT_TRUE(playOn());
    EXPECT_THAT(std::exchange(bench.system.warnings, {}), IsEmpty());
  }

  RoomBench bench{GetParam().edition};

private:
  std::minstd_rand _dice;
};

using EveryEntrance = Visit;
using EveryDescriptor = Visit;

// The framework warns of an unknown stock answer, and of a frame that `clips` do not hold.
TEST_P(EveryEntrance, IsQuietAgainAfterEveryActionOnEveryHotspot) {
  const bool playable = arrive();
  ASSERT_THAT(bench.system.warnings, IsEmpty());
  if (!playable) return;

  for (const VelmoraHotspot &spot : room().hotspots) {
    const std::optional<Common::Point> point = pointOn(spot.id);
    tryOn(spot.id, point, VelmoraVerb::kLook, 0);
    for (uint8 item = 0; item <= items(); ++item) tryOn(spot.id, point, VelmoraVerb::kUse, item);
  }
}

TEST_P(EveryDescriptor, IsConsistent) {
  EXPECT_TRUE(unique(room().hotspots, &VelmoraHotspot::id));
  EXPECT_TRUE(unique(room().entrances, &Entrance::as));
  for (const Entrance &entrance : room().entrances) EXPECT_EQ(roomOf(entrance.as), room().number);
  for (const VelmoraHotspot &spot : room().hotspots) EXPECT_NE(spot.id, kNoHotspot);
  for (const Clip &clip : room().clips) EXPECT_LT(clip.chunk, room().chunkCount());
  for (const Parallax &layer : room().parallax) EXPECT_NE(layer.divisor, 0);
  for (const ItemUse &use : room().itemUses) {
    SCOPED_TRACE(Common::format("items on hotspot %u", use.on));
    EXPECT_TRUE(room().findHotspot(use.on));
    EXPECT_THAT(use.items, testing::AllOf(testing::Not(IsEmpty()), testing::Each(testing::Le(items()))));
  }
}

INSTANTIATE_TEST_SUITE_P(Velmora, EveryEntrance, testing::ValuesIn(playableRooms(true)),
                         testing::PrintToStringParamName());
INSTANTIATE_TEST_SUITE_P(Velmora, EveryDescriptor, testing::ValuesIn(playableRooms(false)),
                         testing::PrintToStringParamName());

}  // namespace
}  // namespace Kestravel::Velmora
