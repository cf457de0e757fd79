/*
 * Runs the travel screen on scripted mouse and key input and checks the state number it yields,
 * the pixels it leaves and the time it takes. The two route tests call travelTo directly on a
 * GameplayState instead. Input is queued before a screen starts, because the call comes back when
 * the screen has closed. Slots and map files are likewise set up first.
 */
#include "interface/travel_screen.h"

#include "graphics/indexed_surface.h"
#include "interface/travel_routes.h"
#include "tests/interface/interface_rig.h"

namespace Kestravel {
namespace {

// Start value of the selection; it is still there when a screen closes without a choice.
constexpr uint16 kUntouched = 0xFFFF;

// The slots hold mansion, studio, nothing, castle.
struct TravelRig : InterfaceRig {
  TravelRig() { state.bytes(kTravelSlots)[3] = kTravelToCastle; }

  // Expects true from runSelection even when nothing was picked, so a cancelled screen shows
  // itself by kUntouched and not by the result.
  int select() {
    uint16 selected = kUntouched;
    EXPECT_TRUE(TravelScreen(engine).runSelection(1, selected));
    return selected;
  }
  uint32 pixel(int x, int y) const { return system.getScreen().getPixel(x, y); }
};

constexpr Common::Point slot(int index) { return Layout::travelSlot(index).center(); }

TEST(TravelRoutes, LeadToTheTitleCardOrStayInTheChapter) {
  const struct {
    uint8 chapter;
    uint16 card, inside;
  } kPlaces[] = {{1, 1000, 1012}, {2, 2000, 2030}, {3, 3000, 3010}, {4, 4000, 4010},
                 {5, 5000, 5010}, {6, 6000, 6010}, {8, 8000, 8010}};
  GameplayState state;
  for (uint8 destination = 0; destination < 7; ++destination)
    for (const auto &origin : kPlaces) {
      // A destination is an index into this table, not a chapter number: 6 is chapter 8. Comparing
      // addresses asks whether the trip stays in its chapter, so 8 to 6 gives 8010 and 1 to 6
      // gives 8000.
      const auto &place = kPlaces[destination];
      EXPECT_EQ(travelTo(state, origin.chapter, destination), &origin == &place ? place.inside : place.card);
    }
}

// A due interlude diverts the trip to 9140 and moves its story flag on by one. The other rows each
// miss a condition: no treasure, already in that chapter, another destination, no trophy part.
TEST(TravelRoutes, PlayTheInterludeOnceWhenItIsDue) {
  using Flags = std::map<StoryFlag, int>;
  const struct {
    uint8 origin, destination;
    Flags before;
    int expected;
    Flags after;
  } kCases[] = {
      {1, 1, {{kPrincessStage, 1}, {kTreasureTaken, 1}}, 9140, {{kPrincessStage, 2}, {kPyramidTravelRemark, 1}}},
      {1, 1, {{kPrincessStage, 1}}, 2000, {{kPrincessStage, 1}, {kPyramidTravelRemark, 0}}},
      {1, 3, {{kDraculaProgress, 2}}, 9140, {{kDraculaProgress, 3}}},
      {4, 3, {{kDraculaProgress, 2}}, 4010, {{kDraculaProgress, 2}}},
      {1, 2, {{kDraculaProgress, 2}}, 3000, {{kDraculaProgress, 2}}},
      {1, 4, {{kBarStage, 2}, {kTrophyBoxPartGiven, 1}}, 9140, {{kBarStage, 3}}},
      {1, 4, {{kBarStage, 2}}, 5000, {{kBarStage, 2}}},
  };
  for (const auto &row : kCases) {
    SCOPED_TRACE(&row - kCases);
    GameplayState state;
    for (const auto &[flag, value] : row.before) state.flag(flag) = value;
    EXPECT_EQ(travelTo(state, row.origin, row.destination), row.expected);
    for (const auto &[flag, value] : row.after) EXPECT_EQ(state.flag(flag), value);
    if (row.expected != 9140) continue;
    // The real destination waits in the state meanwhile: destination 1 gives (1 + 1) * 1000 =
    // 2000. The formula would not hold for 6, whose card is 8000.
    EXPECT_EQ(state.scene9140ReturnState, (row.destination + 1) * 1000);
    EXPECT_EQ(travelTo(state, row.origin, row.destination), state.scene9140ReturnState);
  }
}

TEST(TravelScreen, PicksWithMouseOrKeys) {
  using namespace Common;
  // clang-format off
  const struct {
    // Queues the input of one case. Down from slot 1 passes the empty slot 2 and lands on 3, and
    // Down from 3 wraps to 0. Return over the empty slot picks nothing, so the screen waits for
    // the next click.
    void (*play)(TravelRig &);
    int expected;
  } kCases[] = {
      {[](TravelRig &r) { r.click(slot(0)); }, 1012},
      {[](TravelRig &r) { r.clickWithoutReading(slot(0)); r.click(slot(3)); }, 4000},
      {[](TravelRig &r) { r.click(slot(2)).key(kKeyReturn); r.click(slot(3)); }, 4000},
      {[](TravelRig &r) { r.move(slot(1)).key(kKeyDown).key(kKeySpace); }, 4000},
      {[](TravelRig &r) { r.script.key(kKeyUp).key(kKeyUp).key(kKeypadEnter); }, 6000},
      {[](TravelRig &r) { r.move(slot(3)).key(kKeyDown).key(kKeyReturn); }, 1012},
      {[](TravelRig &r) { r.move(slot(1)).key(kKeyEscape); }, kUntouched},
      {[](TravelRig &r) { r.rightClick(slot(1)).wait(20).key(kKeyReturn); }, kUntouched},
  };
  // clang-format on
  for (const auto &row : kCases) {
    TravelRig rig;
    row.play(rig);
    EXPECT_EQ(rig.select(), row.expected) << "case " << &row - kCases;
  }
}

TEST(TravelScreen, ShowsTheMapOrDoesWithoutIt) {
  const struct {
    void (*change)(SampleGame &);
    // Colour expected where no slot is drawn. A palette of 767 bytes is one short of 256 * 3, and
    // the map is then given up as if the file were missing.
    uint32 background;
  } kCases[] = {
      {[](SampleGame &data) { data.setChunk("RESOURCE.I04", 0, Bytes(kSceneBytes, 9)); }, 9},
      {[](SampleGame &data) { data.setChunk("RESOURCE.I04", 1, Bytes(767)); }, kFaceDark},
      {[](SampleGame &data) { data.remove("RESOURCE.I04"); }, kFaceDark},
  };
  for (const auto &row : kCases) {
    TravelRig rig;
    row.change(rig.game.data());
    rig.move(slot(1)).wait(20).key(Common::kKeyReturn);
    EXPECT_EQ(rig.select(), 6000);
    EXPECT_EQ(rig.pixel(5, 5), row.background);
    // The samples go down the slots in steps of 50: slot 0 is plain, slot 1 is marked under the
    // mouse, and the empty slot 2 lets the background through.
    EXPECT_EQ(rig.pixel(200, 40), kEdge);
    EXPECT_EQ(rig.pixel(200, 90), kMark);
    EXPECT_EQ(rig.pixel(200, 140), row.background);
  }
}

TEST(TravelScreen, NamesThePlacesInTheLanguageOfTheTranslation) {
  const auto pictureOf = [](Common::Language edition, const char *setting) {
    ADGameDescription description = FirstGame::kSpanish;
    description.language = edition;
    FirstGame game(description);
    game.config().set("language", setting);
    game.script().key(Common::kKeyEscape);
    TravelScreen(game.prepare()).showViewer();
    const byte *pixels = game.system().getScreen().pixels;
    // Copied, because the game that owns the screen ends with this lambda.
    return Bytes(pixels, pixels + kScreenWidth * kScreenHeight);
  };
  const Bytes italian = pictureOf(Common::Language::kItalian, "");
  EXPECT_TRUE(pictureOf(Common::Language::kSpanish, "it") == italian);
  EXPECT_FALSE(pictureOf(Common::Language::kSpanish, "en") == italian);
}

TEST(TravelScreen, AnnouncesANewDestinationForFiveSeconds) {
  TravelRig rig;
  EXPECT_FALSE(TravelScreen(rig.engine).showUnlockTransition(2));
  EXPECT_FALSE(TravelScreen(rig.engine).showUnlockTransition(8));

  uint32 start = rig.system.millis();
  // Runs from inside the transition, 450 ms in, while the slot is still unmarked.
  rig.script.wait(450).call([&] { EXPECT_EQ(rig.pixel(200, 190), 0u); });
  EXPECT_TRUE(TravelScreen(rig.engine).showUnlockTransition(3));
  EXPECT_EQ(rig.pixel(200, 190), kMark);
  EXPECT_EQ(rig.system.millis() - start, 5000u);

  start = rig.system.millis();
  rig.script.wait(600).rightClick(1, 1);
  EXPECT_TRUE(TravelScreen(rig.engine).showUnlockTransition(3));
  EXPECT_LT(rig.system.millis() - start, 700u);
}

TEST(TravelScreen, TheViewerOnlyCloses) {
  TravelRig rig;
  rig.click(slot(1)).wait(300).key(Common::kKeyEscape);
  EXPECT_TRUE(TravelScreen(rig.engine).showViewer());
  // Passing 1300 ms shows that the click on a slot did not close the viewer before the wait was
  // over.
  EXPECT_GT(rig.system.millis(), 1300u);
}

TEST(TravelScreen, EndsWithAQuitOrALoad) {
  void (*const kScreens[])(TravelRig &) = {
      [](TravelRig &rig) { EXPECT_EQ(rig.select(), kUntouched); },
      [](TravelRig &rig) { TravelScreen(rig.engine).showViewer(); },
      [](TravelRig &rig) { TravelScreen(rig.engine).showUnlockTransition(0); },
  };
  for (const Ending ending : kEndings)
    for (const auto show : kScreens) {
      TravelRig rig;
      rig.end(ending);
      show(rig);
      EXPECT_TRUE(rig.engine.shouldUnwind());
      // The limit shows that even the five-second announcement breaks off early.
      EXPECT_LT(rig.system.millis(), 1100u);
    }
}

}  // namespace
}  // namespace Kestravel
