// What must hold for every room of the registry. A new room joins by itself.
#include <gmock/gmock.h>

#include <random>
#include <set>

#include "tests/support/room_bench.h"

namespace Kestravel::Velmora {
namespace {

using testing::IsEmpty;

// Rooms with this number or a higher one are left out of the tests below.
constexpr uint16 kFirstPresentation = 9000;

struct RoomInEdition {
  uint16 room;
  VelmoraGameType edition;
};

// GoogleTest takes the last part of a test's name from this, so it may hold only letters, digits
// and underscores: {4030, kMuseumDemo} becomes "4030_demo". Both demos print alike, so names stay
// unique only while no room belongs to both.
void PrintTo(const RoomInEdition &visited, std::ostream *out) {
  *out << visited.room << (visited.edition == VelmoraGameType::kFull ? "" : "_demo");
}

// A room gives one row for each edition that has it, so a room in the full game and one demo is
// tested twice.
Common::Array<RoomInEdition> playableRooms() {
  using enum VelmoraGameType;
  Common::Array<RoomInEdition> rooms;
  for (const VelmoraRoomEntry *entry : velmoraRooms()) {
    const uint16 room = entry->room.number;
    for (const VelmoraGameType edition : {kFull, kShackDemo, kMuseumDemo})
      if (room < kFirstPresentation && velmoraEditionHasRoom(edition, room)) rooms.push_back({room, edition});
  }
  return rooms;
}

// The insertion reports false for a value already in the set, which ends the search at the first
// repeat. An empty list counts as unique.
template <class Rows, class Key>
bool unique(const Rows &rows, Key key) {
  std::set<int> seen;
  return std::ranges::all_of(rows, [&](const auto &row) { return seen.insert(row.*key).second; });
}

// A player who carries everything, answers at random and comes back whenever the room sends him away.
class Visit : public testing::TestWithParam<RoomInEdition> {
protected:
  const VelmoraRoom &room() const { return *findVelmoraRoom(GetParam().room); }
  uint8 items() const { return kVelmoraChapters[velmoraChapterOf(GetParam().room)].items; }

  // False: the room plays by itself and never gives the player control.
  bool arrive() {
    bench.drawEvery = 16;
    bench.enter(entrance);
    return playOn();
  }

  // Ends whatever runs and, if that led out of the room, comes back through the same entrance.
  // True means the player has control again. A transition to room 0 names no room, so only other
  // targets are looked up.
  bool playOn() {
    finishScript();
    if (!bench.left()) return true;
    ++departures;
    if (const uint16 target = bench.scene().transition().room) {
      EXPECT_TRUE(findVelmoraRoom(target)) << "leaves to " << target;
    }
    // Stores what the visit has changed in `bench.state`, so it must come before the room is
    // entered again.
    bench.keepState();
    bench.resume(entrance);
    return !bench.scene().busy();
  }

  // Lets the script run until it stops, answers if it stopped at a question, and repeats until no
  // choices are left or the room has been left.
  void finishScript() {
    constexpr int kMostAnswers = 500;
    bench.settle();
    for (int answers = 0; !bench.left() && !bench.scene().dialogueChoices().empty(); ++answers) {
      // A conversation that leads back to itself would otherwise hang the run; the exception is
      // thrown instead of the 501st answer.
      if (answers == kMostAnswers) throw std::runtime_error("The conversation has no end");
      bench.scene().chooseDialogue(_dice() % bench.scene().dialogueChoices().size());
      bench.settle();
    }
  }

  // The room's own number needs no check, since playableRooms() has already tested it against this
  // edition.
  Common::Array<uint16> entrances() const {
    Common::Array<uint16> numbers{GetParam().room};
    for (const uint16 variant : findVelmoraEntry(GetParam().room)->variants)
      if (velmoraEditionHasRoom(GetParam().edition, variant)) numbers.push_back(variant);
    return numbers;
  }

  void tryOn(uint8 hotspot, std::optional<Common::Point> point, VelmoraVerb verb, uint8 item) {
    SCOPED_TRACE(Common::format("%s hotspot %u, item %u", verb == VelmoraVerb::kLook ? "look" : "use", hotspot, item));
    // An earlier action may have used items up, so the whole set is handed out again; add()
    // refuses those still carried.
    for (uint8 carried = 1; carried <= items(); ++carried) bench.inventory.add(carried);
    // The point was found before the first action on this hotspot, and something else may lie
    // there by now. The click is used only while it still hits the hotspot; otherwise the action
    // is started directly.
    if (point && bench.scene().hotspotAt(*point) == hotspot)
      bench.scene().click(*point, verb, item);
    else
      bench.act(hotspot, verb, item);
    EXPECT_TRUE(playOn());
    // Emptying the list as it is read charges each warning to the action that caused it.
    EXPECT_THAT(std::exchange(bench.system.warnings, {}), IsEmpty());
  }

  RoomBench bench{GetParam().edition};
  uint16 entrance = GetParam().room;
  unsigned departures = 0;

private:
  // Default-seeded, and new with each test's fixture, so a failing conversation takes the same
  // answers on the next run.
  std::minstd_rand _dice;
};

using EveryRoom = Visit;
using EveryDescriptor = Visit;

// The framework warns of an unknown stock answer, and of a frame that `clips` do not hold.
// Items and ways out are tried only after the first entrance that gives the player control.
TEST_P(EveryRoom, IsQuietAgainAfterEveryEntranceAndEveryActionOnEveryHotspot) {
  // Copied before the first entrance, so what is done after one entrance can't influence the next.
  const VelmoraSaveState fresh = bench.state;
  uint8 itemsToTry = items();
  std::set<uint8> waysOut;
  for (const uint16 number : entrances()) {
    SCOPED_TRACE(Common::format("entered as %u", number));
    entrance = number;
    bench.state = fresh;
    const bool playable = arrive();
    ASSERT_THAT(bench.system.warnings, IsEmpty());
    if (!playable) continue;

    for (const VelmoraHotspot &spot : room().hotspots) {
      // A hotspot that led out after an earlier entrance is not tried again, not even with a look.
      if (waysOut.contains(spot.id)) continue;
      const unsigned departuresBefore = departures;
      const std::optional<Common::Point> point = bench.pointOn(spot.id);
      tryOn(spot.id, point, VelmoraVerb::kLook, 0);
      // Item 0 is the empty hand. It is still tried once `itemsToTry` has dropped to 0, so later
      // entrances test each remaining hotspot with a look and a bare use.
      for (uint8 item = 0; item <= itemsToTry; ++item) tryOn(spot.id, point, VelmoraVerb::kUse, item);
      if (departures > departuresBefore) waysOut.insert(spot.id);
    }
    itemsToTry = 0;
  }
}

// Whatever its figures and its street do meanwhile.
TEST_P(EveryRoom, CutsOffNoSoundOfTheStoryWhileThePlayerWaits) {
  constexpr uint16 kSound = 11;
  bench.state.finale.gangstersInTown = bench.state.finale.gangstersMet = 1;
  const VelmoraSaveState fresh = bench.state;
  for (const uint16 number : entrances()) {
    SCOPED_TRACE(Common::format("entered as %u", number));
    entrance = number;
    bench.state = fresh;
    if (!arrive()) continue;
    const auto loops = [&] { return std::array{bench.audio.loopOn(0), bench.audio.loopOn(1), bench.audio.loopOn(2)}; };
    // A silent channel could not show that something was cut off, so each one without a cue gets a
    // looping sound first. The snapshot must come after this.
    for (unsigned channel = 0; channel < loops().size(); ++channel)
      if (!loops()[channel].cue) bench.audio.playEffect(kSound, 255, channel, true);
    const auto before = loops();
    // Up to 600 steps of 80 make 48,000. The loop ends early when the scene becomes busy, because
    // the player is no longer waiting then.
    for (int frames = 0; frames < 600 && !bench.scene().busy(); ++frames) bench.frame(80);
    EXPECT_EQ(loops(), before);
  }
}

TEST_P(EveryDescriptor, IsConsistent) {
  EXPECT_TRUE(unique(room().hotspots, &VelmoraHotspot::id));
  EXPECT_TRUE(unique(room().entrances, &Entrance::as));
  // Compares addresses: the number of each entrance must lead to this very descriptor, not to one
  // that looks like it.
  for (const Entrance &entrance : room().entrances) EXPECT_EQ(findVelmoraRoom(entrance.as), &room());
  for (const VelmoraHotspot &spot : room().hotspots) EXPECT_NE(spot.id, kNoHotspot);
  for (const Clip &clip : room().clips) EXPECT_LT(clip.chunk, room().chunkCount());
  for (const Parallax &layer : room().parallax) EXPECT_NE(layer.divisor, 0);
  for (const ItemUse &use : room().itemUses) {
    SCOPED_TRACE(Common::format("items on hotspot %u", use.on));
    EXPECT_TRUE(room().findHotspot(use.on));
    // Each() accepts an empty list, so emptiness has to be ruled out separately.
    EXPECT_THAT(use.items, testing::AllOf(testing::Not(IsEmpty()), testing::Each(testing::Le(items()))));
  }
}

INSTANTIATE_TEST_SUITE_P(Velmora, EveryRoom, testing::ValuesIn(playableRooms()), testing::PrintToStringParamName());
INSTANTIATE_TEST_SUITE_P(Velmora, EveryDescriptor, testing::ValuesIn(playableRooms()),
                         testing::PrintToStringParamName());

}  // namespace
}  // namespace Kestravel::Velmora
