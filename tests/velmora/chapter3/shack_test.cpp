// The shack: what each click says and changes in each state, its captions and its entrances.
#include "velmora/chapter3/shack.h"

#include <gmock/gmock.h>

#include <set>

#include "tests/support/formats.h"
#include "tests/support/room_bench.h"
#include "tests/support/sample_second_rooms.h"
#include "tests/velmora/services.h"

namespace Kestravel::Velmora {
namespace {

using namespace ShackRoom;
using namespace DesertItem;
using enum VelmoraVerb;
using enum VelmoraGameType;
using Common::Point;
using Shack = VelmoraSaveState::Shack;
using Spoken = Common::Array<Common::String>;
using testing::ElementsAre;

constexpr uint16 kQuietEntrance = 5032;
constexpr const char *kArchive = "RESOURCE.E03";
constexpr Shack kMeltedIce{.lidOpen = 1, .coolerUnplugged = 1, .sunlit = 1, .coolerSeen = 1, .meltState = kMelted};

constexpr Shack withHatch(Hatch state) { return {1, 1, 1, 1, 1, 1, kDrained, state}; }

struct InShack : RoomBench {
  explicit InShack(VelmoraGameType type = kFull) : RoomBench(type) {}
  ~InShack() { EXPECT_THAT(system.warnings, testing::IsEmpty()); }

  void begin(const Shack &shack) {
    state.shack = shack;
    state.actorX = 623;
    state.actorY = 447;
    resume(kVelmoraShack);
  }
  Spoken click(uint8 spot, VelmoraVerb verb, uint8 item = 0) {
    act(spot, verb, item);
    settle();
    frame();  // a thaw begins only now
    settle();
    return takeSpoken();
  }
  Point actor() { return (scene().*&OpenRoom::actor)(); }
};

TEST(VelmoraShack, BeginsWithTheFilmTheEmptyPocketsAndTheInterrogation) {
  InShack bench;
  bench.enter(kVelmoraShack);
  EXPECT_TRUE(bench.scene().playingVideo());
  bench.scene().skipVideo();
  std::set<Common::U32String> saidOverPanel;
  for (; !bench.resting(); bench.frame(100)) {
    if (bench.scene().inventoryPresentation()) saidOverPanel.insert(bench.scene().subtitle());
    const bool questioning = bench.scene().subtitle().starts_with(U"Line 43/");
    EXPECT_EQ(bench.scene().sight() == VelmoraScene::Sight::kNothing, questioning) << "the door's other side is black";
  }
  EXPECT_THAT(saidOverPanel, ElementsAre(U"Line 0/2"));

  Spoken lines = bench.takeSpoken();
  EXPECT_EQ(std::erase_if(lines, [](const auto &line) { return line.find("Line 43/") != line.npos; }), 10u);
  EXPECT_THAT(lines, ElementsAre("Line 0/0", "Line 0/1", "Line 0/2", "Line 0/3", "Line 1/0", "Line 1/1"));
  EXPECT_EQ(bench.actor(), kAtDoor);
  EXPECT_THAT(bench.click(kPeephole, kLook).back(), testing::MatchesRegex("Line 3/[0-3]"));
}

TEST(VelmoraShack, AnswersByItsState) {
  const struct {
    Shack shack;
    Spot spot;
    VelmoraVerb verb;
    Spoken said;
    uint8 item = 0;
  } cases[] = {
      {{}, kCooler, kLook, {"Line 13/1"}},
      {{.lidOpen = 1, .coolerUnplugged = 1}, kCooler, kLook, {"Line 13/3"}},
      {{.lidOpen = 1, .sunlit = 1}, kCooler, kLook, {"Line 13/4"}},
      {kMeltedIce, kCooler, kLook, {"Line 13/5"}},
      {{}, kCooler, kUse, {"Line 14/1", "Line 14/2"}},
      {kMeltedIce, kCooler, kUse, {"Line 14/1", "Line 14/3"}},
      {{.meltState = kDrained}, kCooler, kUse, {"Line 14/4", "Line 14/5", "Line 14/6"}},
      {{}, kLid, kUse, {"Line 13/2"}},
      {{.coolerSeen = 1}, kLid, kUse, {}},
      {kMeltedIce, kLid, kUse, {"Line 32/2"}},
      {{}, kPlug, kUse, {"Remark 25"}},
      {{}, kDrain, kUse, {"Remark 25"}},
      {{.coolerSeen = 1}, kDrain, kUse, {"Line 19/0"}},
      {kMeltedIce, kDrain, kUse, {"Line 19/1", "Line 19/2"}},
      {{.coolerUnplugged = 1, .sunlit = 1, .coolerSeen = 1}, kLid, kUse, {"Line 20/0", "Line 20/1", "Line 13/5"}},
      {{}, kShirt, kUse, {"Line 27/0", "Line 28/0"}},
      {{}, kLiquidSpot, kUse, {"Line 30/0", "Line 31/0"}},
      {{}, kWindow, kUse, {"Line 33/0"}, kCloth},
      {{.sunlit = 1}, kWindow, kUse, {"Line 33/3"}, kCloth},
      {withHatch(kLocked), kDrain, kUse, {"Line 19/3"}},
      {withHatch(kLocked), kCooler, kUse, {"Line 14/0"}},
      {withHatch(kLocked), kHatch, kUse, {"Line 11/0"}},
      {withHatch(kLocked), kHatch, kUse, {"Line 34/0", "Line 34/1"}, kHatchTool},
      {withHatch(kUnlocked), kHatch, kUse, {"Line 34/2"}, kHatchTool},
      {withHatch(kUnlocked), kHatch, kLook, {"Line 10/1"}},
      {withHatch(kOpen), kHatch, kLook, {"Line 12/0"}},
  };
  InShack bench;
  for (const auto &c : cases) {
    bench.begin(c.shack);
    EXPECT_EQ(bench.click(c.spot, c.verb, c.item), c.said) << "case " << &c - cases;
  }
}

TEST(VelmoraShack, TheMaskAnswersByItsState) {
  InShack bench;
  Boxes boxes;
  for (uint8 value = 1; value <= kMovedCooler; ++value) boxes[value] = {value, 0, value + 1, 1};
  SampleGame::Chunks chunks;
  addMask(chunks, 1, *findVelmoraRoom(kVelmoraShack), boxes);
  for (const auto &[chunk, data] : chunks) bench.data->setChunk(kArchive, chunk, data);

  const std::pair<Shack, std::map<int, int>> cases[] = {
      {{},
       {{kPeephole, kDoor},
        {kHatch, kCooler},
        {kBehindDrain, kDrain},
        {kCoolerInBothPlaces, kCooler},
        {kMovedCooler, 0}}},
      {{.coolerUnplugged = 1, .coolerMoved = 1, .taken = {0, 0, 0, 0, 0, 1}, .examined = {0, 1}},
       {{kOddmentSpot, 0},
        {kCooler, 0},
        {kPlug, 0},
        {kDrain, kHatch},
        {kLid, kCooler},
        {kBehindDrain, 0},
        {kCoolerInBothPlaces, kCooler},
        {kMovedCooler, kCooler}}},
  };
  for (const auto &[shack, expected] : cases) {
    bench.begin(shack);
    std::map<int, int> changed;
    for (int value = 1; value <= kMovedCooler; ++value)
      if (const int spot = bench.scene().hotspotAt({value, kVelmoraViewport.top}); spot != value) changed[value] = spot;
    EXPECT_EQ(changed, expected);
  }
}

// Patch n is one pixel of colour n at x = n.
TEST(VelmoraShack, ShowsThePatchesOfItsState) {
  constexpr int kFirstPatch = 5, kLastPatch = 27;
  InShack bench;
  for (int chunk = kFirstPatch; chunk <= kLastPatch; ++chunk)
    if (chunk != kHatchCover.chunk)
      bench.data->setChunk(kArchive, chunk, blockList(plainPicture(1, 1, chunk), {chunk, 0}));

  const std::pair<Shack, Common::Array<int>> cases[] = {
      {{}, {9, 26}},
      {{.lidOpen = 1, .coolerUnplugged = 1, .taken = {0, 0, 0, 0, 0, 1, 0, 0, 0, 1}}, {5, 7, 18, 20, 26}},
      {{.sunlit = 1, .taken = {0, 0, 0, 0, 0, 1, 0, 0, 0, 1}}, {10, 21, 27}},
      {{.lidOpen = 1, .coolerUnplugged = 1, .sunlit = 1, .meltState = kDrained}, {6, 8, 11, 27}},
      {withHatch(kLocked), {12, 27}},
      {withHatch(kOpen), {13, 24, 27}},
  };
  for (const auto &[shack, expected] : cases) {
    bench.begin(shack);
    const Graphics::ManagedSurface picture = bench.scene().picture();
    Common::Array<int> shown;
    for (int chunk = kFirstPatch; chunk <= kLastPatch; ++chunk)
      if (picture.row565(kVelmoraViewport.top)[chunk] == chunk) shown.push_back(chunk);
    EXPECT_EQ(shown, expected);
  }
}

TEST(VelmoraShack, OnlyTheFullGameActsInPlaceAndKnowsTheHelmet) {
  for (const VelmoraGameType type : {kFull, kShackDemo}) {
    InShack bench(type);
    bench.state.items = {kHelmet};
    bench.state.desertItems.helmetState = kHelmetFilled;
    bench.begin({});
    bench.click(kShirt, kLook);
    EXPECT_EQ(bench.actor(), type == kFull ? Point(623, 447) : Point(406, 383));

    bench.inventory.select(kHelmet);
    EXPECT_EQ(bench.click(kCooler, kUse, kHelmet),
              (type == kFull ? Spoken{"Line 37/2", "Line 37/5", "Line 37/6", "Line 37/3"} : Spoken{"Remark 1"}));
    EXPECT_EQ(bench.inventory.desert().helmetState, type == kFull ? kHelmetStirred : kHelmetFilled);
    EXPECT_EQ(bench.inventory.selected(), 0);
  }
}

TEST(VelmoraShack, ThePlayerWalksToWhereAClipShowsHim) {
  InShack bench;
  bench.begin({.coolerSeen = 1});
  bench.act(kPlug, kUse);
  while (!bench.resting() && !(bench.scene().*&OpenRoom::drawingRoomAnimation)()) bench.frame(100);
  EXPECT_EQ(bench.actor(), kAtHatch);
}

TEST(VelmoraShack, AClickRedirectsAWalkToAHotspot) {
  InShack bench;
  for (const Spot first : {kWindow, kLid}) {
    bench.begin({});
    bench.act(first, kUse);
    bench.play(200);
    EXPECT_FALSE(bench.scene().busy() || bench.scene().canSave());
    bench.scene().click({500, kVelmoraViewport.top + 500}, kUse, 0);
    bench.settle();
    EXPECT_EQ(bench.actor().y, 500);
    EXPECT_THAT(bench.takeSpoken(), testing::IsEmpty());
  }
}

TEST(VelmoraShack, AShortRecordingIsShownForASecond) {
  constexpr int kVoiceAboutPlug = 321;
  InShack bench;
  bench.data->set("DATAACA3.000", soundBankOf(6001, {{kVoiceAboutPlug, Bytes(2205, 0xC0)}}));
  bench.begin({});
  bench.act(kPlug, kLook);
  bench.play(990);
  EXPECT_TRUE(bench.scene().speaking());
  bench.play(20);
  EXPECT_FALSE(bench.scene().speaking());
}

TEST(VelmoraShack, TheHatchLeadsOutAndBackIn) {
  InShack bench;
  bench.state.shack = withHatch(kOpen);
  bench.enter(kQuietEntrance);
  EXPECT_FALSE(bench.scene().busy());
  EXPECT_THAT(bench.click(kHatch, kUse), ElementsAre("Line 42/0"));
  EXPECT_EQ(bench.scene().transition().room, 5021);
  EXPECT_EQ(bench.scene().transition().point, Point(618, 386));
  EXPECT_FALSE(bench.audio.musicPlaying());

  bench.enter(5031);
  EXPECT_TRUE((bench.scene().*&OpenRoom::playing)(kClimbingIn));
  EXPECT_EQ(bench.actor(), kAtHatch);
  EXPECT_EQ(bench.scene().cameraX(), 352);
}

TEST(VelmoraShack, HasItsOwnVerbs) {
  const struct {
    Shack shack;
    Spot spot;
    VelmoraVerb verb;
    const char *demo, *full = demo;
    uint8 item = 0;
  } cases[] = {
      {{}, kWindow, kLook, "Look through window"},
      {{}, kCooler, kUse, "Move cooler"},
      {{}, kPlug, kUse, "Unplug the cooler"},
      {{}, kShelf, kUse, "Take something from shelf"},
      {{}, kOddmentSpot, kUse, "Take small thing"},
      {{.examined = {0, 0, 0, 0, 0, 1}}, kOddmentSpot, kUse, "Take oddment"},
      {{}, kLid, kUse, "Open lid"},
      {{.lidOpen = 1}, kLid, kUse, "Close lid"},
      {withHatch(kOpen), kHatch, kUse, "Leave through the hatch", "Leave through hatch"},
      {withHatch(kUnlocked), kHatch, kUse, "Use hatch tool with hatch", "Try hatch tool on hatch again", kHatchTool},
  };
  for (const VelmoraGameType type : {kFull, kShackDemo}) {
    InShack bench(type);
    for (const auto &c : cases) {
      bench.begin(c.shack);
      EXPECT_EQ(Common::toUtf8(bench.scene().actionCaption(c.spot, c.verb, c.item)), type == kFull ? c.full : c.demo);
    }
  }
}

}  // namespace
}  // namespace Kestravel::Velmora
