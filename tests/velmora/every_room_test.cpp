// What must hold for every room of the registry. A new room joins by itself.
#include <gmock/gmock.h>

#include <random>
#include <set>

#include "tests/support/room_bench.h"

namespace Kestravel::Velmora {
namespace {

using testing::IsEmpty;

constexpr uint16 kFirstPresentation = 9000;

// The game's 73 rooms, each with its variants.
// clang-format off
const Common::Array<std::set<uint16>> kWholeGame{
    {2020, 2021, 2022, 2023}, {2060}, {2080},
    {4030}, {4050}, {4060, 4010, 4061, 4062, 4063, 4064, 4065}, {4070, 4071, 4072}, {4090}, {4100, 4101}, {4140, 4141, 4142},
    {5010}, {5020, 5021, 5022}, {5030, 5031, 5032}, {5050}, {5060, 5061, 5062}, {5070}, {5080, 5081}, {5100, 5101}, {5110},
    {5130}, {5140}, {5160}, {5170, 5171},
    {6030, 6014, 6015, 6031}, {6080, 6081, 6082}, {6090}, {6130, 6131}, {6180, 6181}, {6190, 6191}, {6200, 6201}, {6210},
    {6220, 6221, 6222, 6223, 6224, 6225}, {6226, 6227, 6228}, {6240, 6241}, {6250, 6251, 6252}, {6260, 6261, 6262, 6265},
    {6263, 6264}, {6270}, {6280}, {6290, 6291}, {6300, 6301, 6302, 6303}, {6350}, {6370}, {6390, 6391},
    {7010}, {7020, 7021, 7022}, {7030, 7031}, {7040}, {7050},
    {8090, 8091, 8092, 8093, 8094}, {8100, 8101, 8102, 8103}, {8130, 8131, 8132}, {8180, 8181, 8182}, {8190, 8191},
    {8200, 8201}, {8210}, {8220, 8221, 8222, 8223, 8224, 8225, 8229}, {8226, 8227, 8228}, {8230, 8231, 8232},
    {8240, 8241, 8242, 8243}, {8260, 8261, 8262, 8265}, {8263, 8264}, {8290}, {8300, 8301, 8302, 8303}, {8350},
    {8370, 8371, 8372, 8373, 8374, 8375}, {8380, 8381, 8382, 8383, 8384, 8385}, {8400, 8401, 8402, 8403}, {8410},
    {8420, 8421, 8422}, {9010}, {9020}, {9030},
};
// clang-format on

bool gameHas(uint16 room) {
  return std::ranges::any_of(kWholeGame, [&](const std::set<uint16> &numbers) { return numbers.contains(room); });
}

std::set<uint16> numbersOf(const VelmoraRoomEntry &entry) {
  std::set<uint16> numbers(entry.variants.begin(), entry.variants.end());
  numbers.erase(0);
  numbers.insert(entry.room.number);
  return numbers;
}

Common::Array<uint16> playableRooms(bool withVariants) {
  Common::Array<uint16> rooms;
  for (const VelmoraRoomEntry *entry : velmoraRooms())
    for (const uint16 number : numbersOf(*entry))
      if (number < kFirstPresentation && (withVariants || number == entry->room.number)) rooms.push_back(number);
  return rooms;
}

template <class Rows, class Key>
bool unique(const Rows &rows, Key key) {
  std::set<int> seen;
  return std::ranges::all_of(rows, [&](const auto &row) { return seen.insert(row.*key).second; });
}

// A player who carries everything, answers at random and comes back whenever the room sends him away.
class Visit : public testing::TestWithParam<uint16> {
protected:
  const VelmoraRoom &room() const { return *findVelmoraRoom(GetParam()); }
  uint8 items() const { return kVelmoraChapters[velmoraChapterOf(GetParam())].items; }

  // False: the room plays by itself and never gives the player control.
  bool arrive() {
    bench.drawEvery = 16;
    bench.enter(GetParam());
    return playOn();
  }

  bool playOn() {
    finishScript();
    if (!bench.left()) return true;
    if (const uint16 target = bench.scene().transition().room) {
      EXPECT_TRUE(gameHas(target)) << "leaves to " << target;
    }
    bench.keepState();
    bench.resume(GetParam());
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

  RoomBench bench;

private:
  std::minstd_rand _dice;
};

using EveryEntrance = Visit;
using EveryDescriptor = Visit;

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
  EXPECT_THAT(kWholeGame, testing::Contains(numbersOf(*findVelmoraEntry(GetParam()))));
  EXPECT_TRUE(unique(room().hotspots, &VelmoraHotspot::id));
  EXPECT_TRUE(unique(room().lines, &SayLine::action));
  EXPECT_TRUE(unique(room().exits, &RoomExit::action));
  for (const VelmoraHotspot &spot : room().hotspots) EXPECT_NE(spot.id, 0);
  for (const RoomExit &exit : room().exits) EXPECT_TRUE(gameHas(exit.room)) << exit.room;
  for (const Clip &clip : room().clips) EXPECT_LT(clip.chunk, room().chunkCount());
  for (const Parallax &layer : room().parallax) EXPECT_NE(layer.divisor, 0);
  for (const ItemUse &use : room().itemUses) {
    EXPECT_TRUE(room().findHotspot(use.hotspot)) << "action " << use.action;
    EXPECT_LE(use.item, items()) << "action " << use.action;
  }
}

// The framework warns of an action without an answer, and of a frame that `clips` do not hold.
TEST_P(EveryDescriptor, HasAnAnswerToEachOfItsActions) {
  constexpr uint16 kFirstOwnAction = 300;
  std::set<uint16> actions;
  for (const VelmoraHotspot &spot : room().hotspots) actions.insert({spot.look, spot.use});
  for (const ItemUse &use : room().itemUses)
    if (use.action >= kFirstOwnAction) actions.insert(use.action);

  const bool playable = arrive();
  for (const uint16 action : playable ? actions : std::set<uint16>()) {
    SCOPED_TRACE(action);
    bench.execute(action);
    EXPECT_TRUE(playOn());
  }
  EXPECT_THAT(bench.system.warnings, IsEmpty());
}

INSTANTIATE_TEST_SUITE_P(Velmora, EveryEntrance, testing::ValuesIn(playableRooms(true)),
                         testing::PrintToStringParamName());
INSTANTIATE_TEST_SUITE_P(Velmora, EveryDescriptor, testing::ValuesIn(playableRooms(false)),
                         testing::PrintToStringParamName());

}  // namespace
}  // namespace Kestravel::Velmora
