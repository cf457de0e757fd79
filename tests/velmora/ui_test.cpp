#include "velmora/interface/ui.h"

#include "tests/support/formats.h"
#include "tests/velmora/services.h"
#include "velmora/interface/paint.h"
#include "velmora/media/resident.h"
#include "velmora/scene/scene.h"
#include "velmora/state/input.h"

namespace Kestravel::Velmora {
namespace {

using enum Common::EventType;
using enum VelmoraVerb;
using Request = VelmoraRequest;

// Hotspots side by side, 100 pixels each. The painting prefers to be looked at.
constexpr Common::Point kFloor{50, 300}, kDoor{150, 300}, kPainting{250, 300};
constexpr Cursor kExitCursor = kExitUpRight;

struct StillRoom : VelmoraScene {
  using VelmoraScene::VelmoraScene;

  uint8 hotspotAt(Common::Point point) const override { return point.x / 100; }
  Common::U32String hotspotName(uint8 id) const override { return std::array{U"floor", U"door", U"painting"}[id]; }
  Cursor actionCursor(uint8 id) const override { return id == 1 ? kExitCursor : kArrow; }
  bool preferLook(uint8 id) const override { return id == 2; }
  Common::U32String actionCaption(uint8 id, VelmoraVerb verb, uint8 item) const override {
    if (item) return U"Item on " + hotspotName(id);
    return id ? (verb == kUse ? U"Use " : U"Look at ") + hotspotName(id) : U"";
  }
  bool hasVerbControls() const override { return verbs; }
  Common::U32String subtitle() const override { return line; }
  Common::Array<Common::U32String> dialogueChoices() const override { return choices; }
  bool busy() const override { return scripted || speaking() || film || !choices.empty(); }
  bool speaking() const override { return !line.empty(); }
  bool playingVideo() const override { return film; }
  bool inventoryPresentation() const override { return presentsInventory; }

  bool load(uint16) override { return true; }
  void start(uint32) override {}
  void resume() override {}
  bool restoreState(uint32, bool) override { return true; }
  void update(uint32, int, bool) override {}
  void draw(DrawTarget screen) override { screen.fillRect(screen.bounds(), 0xFFFF); }
  void skipSpeech() override {}

  Common::U32String line;
  Common::Array<Common::U32String> choices;
  bool verbs = true, scripted = false, film = false, presentsInventory = false;
};

struct VelmoraUITest : testing::Test, Services {
  VelmoraUITest() {
    system.config().setBool("subtitles", true);
    story.room = 2020;
    story.items = {13, 15, 17};  // glass, syringe, head
    inventory.restoreState();
  }

  std::optional<Request> send(Common::Event event) {
    if (event.type != kActionStart) system.warpMouse(event.mouse.x, event.mouse.y);
    ui.handleEvent(event, room);
    ui.update(now, room);
    return ui.takeRequest();
  }
  std::optional<Request> move(Common::Point to) { return send({.type = kMouseMove, .mouse = to}); }
  std::optional<Request> left(Common::Point at) { return send({.type = kLeftButtonDown, .mouse = at}); }
  std::optional<Request> right(Common::Point at) { return send({.type = kRightButtonDown, .mouse = at}); }
  std::optional<Request> key(VelmoraAction action) { return send({.type = kActionStart, .action = action}); }
  void pass(uint32 ms) { ui.update(now += ms, room); }
  Common::Point place(size_t index) const { return layout::itemPlace(index, inventory.items().size()).center(); }

  Common::String bar() const {
    const VelmoraUI::BarText shown = ui.barText(room);
    return Common::toUtf8(shown.hint.empty() ? shown.text : shown.text + U" | " + shown.hint);
  }
  Graphics::ManagedSurface drawn() {
    Graphics::ManagedSurface screen = room.picture();
    ui.draw(screen, room);
    return screen;
  }

  StillRoom room{story};
  VelmoraUI ui{inventory, strings, audio};
  uint32 now = 1000;
};

TEST_F(VelmoraUITest, LeftTakesTheHotspotsVerbAndRightTheOther) {
  EXPECT_EQ(left(kDoor), (Request{Request::kAct, kDoor, kUse}));
  EXPECT_EQ(right(kDoor), (Request{Request::kAct, kDoor, kLook}));
  EXPECT_EQ(left(kPainting), (Request{Request::kAct, kPainting, kLook}));
  EXPECT_EQ(right(kPainting), (Request{Request::kAct, kPainting, kUse}));
  EXPECT_EQ(left(kFloor), (Request{Request::kAct, kFloor, kUse}));
  EXPECT_FALSE(left({150, 700}));
  EXPECT_FALSE(send({.type = kLeftButtonUp, .mouse = kDoor}));
  room.verbs = false;
  EXPECT_EQ(right(kDoor), (Request{Request::kAct, kDoor, kUse}));
}

TEST_F(VelmoraUITest, ItemsAreExaminedHeldCombinedUsedAndPutBack) {
  EXPECT_EQ(right(place(1)), (Request{.kind = Request::kExamine, .item = 15}));
  EXPECT_FALSE(left(place(0)));
  EXPECT_EQ(left(place(2)), (Request{.kind = Request::kCombine, .item = 13, .second = 17}));
  EXPECT_FALSE(left(layout::kTextBar.center()));
  EXPECT_EQ(left(kPainting), (Request{Request::kAct, kPainting, kUse, 13}));
  EXPECT_FALSE(right(kPainting));
  EXPECT_EQ(inventory.selected(), 0);

  left(place(1));
  EXPECT_FALSE(left(place(1)));
  EXPECT_EQ(inventory.selected(), 0);

  room.scripted = true;
  EXPECT_FALSE(right(place(1)));
  move(kFloor);
  EXPECT_FALSE(left(layout::kMenuButton.center())) << "the button is not shown";
}

TEST_F(VelmoraUITest, EveryItemOfAFullInventoryCanBeReached) {
  inventory.startChapter(4);
  for (uint8 item = 1; item <= 32; ++item) inventory.add(item);
  for (uint8 item = 1; item <= 32; ++item)
    EXPECT_EQ(right(place(item - 1)), (Request{.kind = Request::kExamine, .item = item}));
  EXPECT_EQ(left(layout::kMenuButton.center()), Request{Request::kMenu});
}

TEST_F(VelmoraUITest, TheInventoryFollowsPointerAndKey) {
  pass(16);
  EXPECT_FALSE(ui.inventoryOpen());
  move(place(9));
  EXPECT_TRUE(ui.inventoryOpen());
  key(kInventoryAction);
  move(place(8));
  EXPECT_FALSE(ui.inventoryOpen());

  move(kFloor);
  key(kInventoryAction);
  move(kDoor);
  EXPECT_TRUE(ui.inventoryOpen());
  move(place(0));
  move(kDoor);
  EXPECT_FALSE(ui.inventoryOpen());

  room.scripted = true;
  move(place(0));
  key(kInventoryAction);
  EXPECT_FALSE(ui.inventoryOpen());
  room.scripted = false;
  pass(16);
  EXPECT_TRUE(ui.inventoryOpen());
  room.film = true;
  pass(16);
  EXPECT_FALSE(ui.inventoryOpen());
  room.film = false;
  pass(16);
  EXPECT_TRUE(ui.inventoryOpen()) << "the mouse has not moved since";
}

TEST_F(VelmoraUITest, EscapeClosesThenDropsThenOpensTheMenu) {
  left(place(0));
  EXPECT_FALSE(key(kCancelAction));
  EXPECT_FALSE(ui.inventoryOpen());
  EXPECT_EQ(inventory.selected(), 13);
  EXPECT_FALSE(key(kCancelAction));
  EXPECT_EQ(inventory.selected(), 0);
  EXPECT_EQ(key(kCancelAction), Request{Request::kMenu});
  EXPECT_EQ(key(kGameMenuAction), Request{Request::kMenu});
}

TEST_F(VelmoraUITest, LinesAndChoicesTakeAllClicks) {
  EXPECT_FALSE(key(kSkipLineAction));
  room.line = U"Hello";
  for (const auto &request : {left(kDoor), right(place(0)), key(kSkipLineAction)})
    EXPECT_EQ(request, Request{Request::kSkipLine});

  room.line = U"";
  room.choices = {U"One", U"Two", Common::U32String(200, 'x')};
  EXPECT_FALSE(left(kDoor));
  EXPECT_FALSE(right(place(0)));
  const Common::Point second = layout::choiceLine(1, 3).center();
  EXPECT_FALSE(system.getEventManager().isCalm());
  EXPECT_FALSE(right(second));
  EXPECT_EQ(left(second), (Request{.kind = Request::kChoose, .index = 1}));
  room.choices.pop_back();
  EXPECT_FALSE(left(second)) << "others have come since the last frame";
  room.choices.push_back(Common::U32String(200, 'x'));
  EXPECT_EQ(bar(), "");
  move(layout::choiceLine(2, 3).center());
  EXPECT_EQ(bar(), Common::String(200, 'x'));
}

TEST_F(VelmoraUITest, CaptionsTellWhatBothButtonsDo) {
  const struct {
    uint8 held;
    Common::Point pointer;
    const char *text;
  } cases[] = {
      {0, kFloor, ""},
      {0, kDoor, "Use door | Right click: Look at door"},
      {0, kPainting, "Look at painting | Right click: Use painting"},
      {0, place(1), "Use syringe | Right click: Look at syringe"},
      {0, place(5), ""},
      {13, kFloor, "Item on floor | Right click: put it back"},
      {13, kPainting, "Item on painting | Right click: put it back"},
      {13, place(0), "Use glass | Right click: put it back"},
      {13, place(2), "Use glass with head | Right click: put it back"},
  };
  for (const auto &c : cases) {
    inventory.select(c.held);
    move(c.pointer);
    EXPECT_EQ(bar(), c.text);
  }
  room.scripted = true;
  EXPECT_EQ(bar(), "");
}

TEST_F(VelmoraUITest, ANewItemIsAnnouncedWhenTheLineIsOver) {
  inventory.add(16);
  room.line = U"Got it";
  pass(16);
  pass(5000);
  EXPECT_EQ(bar(), "Got it");
  room.line = U"";
  pass(1999);
  EXPECT_EQ(bar(), "New: blank chart");
  move(kDoor);
  EXPECT_EQ(bar(), "Use door | New: blank chart");
  move(kFloor);
  pass(1);
  EXPECT_EQ(bar(), "");
}

TEST_F(VelmoraUITest, SubtitlesFollowTheSettings) {
  room.line = U"Hello";
  system.config().setBool("subtitles", false);
  EXPECT_EQ(bar(), "");
  system.config().setBool("speech_mute", true);
  EXPECT_EQ(bar(), "Hello");
}

TEST_F(VelmoraUITest, ThePointerTakesTheHotspotsShapeAndHidesInFilms) {
  Frames pointers(8, plainPicture(1, 1, 0xFFFF));
  pointers[kExitCursor] = plainPicture(1, 1, Graphics::rgb565(255, 0, 0));
  data->setChunk("RESOURCE.000", resident::kPointers, stripSprite(pointers, {32, 32}));
  const auto tip = [&] {
    const Graphics::CursorImage &cursor = system.getCursor();
    return cursor.argb.at(cursor.hotspot.y * cursor.w + cursor.hotspot.x);
  };
  move(kFloor);
  EXPECT_EQ(tip(), 0xFFFFFFFF);
  move(kDoor);
  EXPECT_EQ(tip(), 0xFFFF0000);
  ui.handleEvent({.type = kActionStart, .action = kGameMenuAction}, room);
  EXPECT_EQ(tip(), 0xFFFFFFFF);
  pass(16);
  EXPECT_EQ(tip(), 0xFFFF0000) << "the menu has closed, and the mouse has not moved";
  EXPECT_TRUE(system.isMouseVisible());
  room.film = true;
  pass(16);
  EXPECT_FALSE(system.isMouseVisible());
}

TEST_F(VelmoraUITest, DrawsIconsInTheirPlacesAndNothingOverAFilm) {
  Frames icons;
  for (uint16 icon = 0; icon < inventory.iconCount(); ++icon) icons.push_back(plainPicture(20, 20, 0x1000 + icon));
  data->setChunk("RESOURCE.000", resident::kItemIcons + 1, stripSprite(icons, {0, 0}));
  move(kFloor);
  EXPECT_EQ(pixelAt(drawn(), place(1)), 0xFFFF);
  room.presentsInventory = true;
  EXPECT_EQ(pixelAt(drawn(), place(1)), 0x1000 + 15);
  room.film = true;
  EXPECT_TRUE(drawn().bytes == room.picture().bytes);
}

TEST_F(VelmoraUITest, ANameInPlaceOfAnIconBreaksOnlyBetweenWords) {
  constexpr VelmoraFontSize kSmall = VelmoraFontSize::kSmall;
  const int width = velmoraFont(kSmall).getStringWidth(U"anthro…");
  const auto lines = [&](const char32_t *name) {
    return wrapVelmoraText(shortenWords(name, width, kSmall), width, kSmall);
  };
  EXPECT_EQ(lines(U"anthropology book"), (Common::Array<Common::U32String>{U"anthro…", U"book"}));
  EXPECT_EQ(lines(U"old anthropology"), (Common::Array<Common::U32String>{U"old", U"anthro…"}));
}

}  // namespace
}  // namespace Kestravel::Velmora
