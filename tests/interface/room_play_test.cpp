// The interface over a real room of the sample game, with mouse and keyboard only.
#include <gtest/gtest.h>

#include "interface/dialogue_menu.h"
#include "interface/hover_caption.h"
#include "interface/style.h"
#include "scene/playable_scene.h"
#include "tests/support/first_game.h"
#include "tests/support/formats.h"
#include "tests/support/sample_room.h"

namespace Kestravel {
namespace {

using Log = Common::Array<Common::String>;

// The view starts at x 100, so a place in the room appears 100 further left on the screen.
constexpr PlayableSceneConfig kRoom = {
    .sceneId = 3020, .layout = {11, 5, 10}, .viewport = 100, .startPose = {400, 400}};
constexpr uint8 kSpot = 3;
constexpr uint16 kUseHandler = 320, kGiveHandler = 321;

struct NotingRoom : PlayableScene {
  explicit NotingRoom(KestravelEngine &engine) : PlayableScene(engine, kRoom) {}

  void buildLook(SceneLook &look) override {
    // Each verb gets its own number, 300 plus the verb, so a log entry shows which one arrived.
    for (int verb = kWalk; verb <= kGive; ++verb) look.verb(kSpot, Verb(verb), 300 + verb, kWalksAndTurns);
    look.relationHandler(kUse, DuzItem::kWallet, kSpot, kUseHandler);
    look.relationHandler(kGive, DuzItem::kRecorder, kSpot, kGiveHandler);
  }

  bool dispatchCustomSceneAction(uint16 handler) override {
    // Written before the dialogue opens, so a script waiting for this entry goes on while the menu
    // is on show.
    log.push_back(Common::format("%u on %u with %u", handler, clickedItem(), usedItem()));
    if (handler != 300 + kTalk || !talkative) return true;
    // Five choices whose text takes two lines each fill ten lines.
    Common::Array<DialogueChoiceRecord> choices(5, {.enabled = 1});
    log.push_back(Common::format("choice %u", DialogueMenu(engine(), *this).choose(98, choices, 0, 0)));
    return true;
  }

  Common::String dialogueMenuText(uint8, uint8) const override {
    return "A question so long, so winding and so full of commas that it cannot possibly be asked on one line only.";
  }

  Log log;
  bool talkative = false;
};

struct RoomPlay : testing::Test {
  // Runs inside the initialiser of room, so it may use only members declared above that. The
  // room's data has to be in place before the game begins, and the idle step queued here holds
  // back a test's own steps until the room is ready.
  KestravelEngine &begin() {
    game.data().setChunk("RESOURCE.C02", 4, SampleRoom(kRoom).metadata());
    game.beginAs(kOwnerDuz);
    game.state().mainFlowState = 3020;
    game.untilIdle();
    return game.prepare();
  }

  void click(const Common::Rect &box) { script.click(box.center().x, box.center().y); }
  // The first move takes the pointer off the bottom edge, so that the second enters it anew even
  // if it was there already.
  void openPanel() { script.move(10, 100).move(10, 479); }
  void clickItem(uint8 item) {
    // The place is worked out when the step runs, not when it is queued, because scrolling and
    // used-up items shift it. With slot 7 and first visible slot 6, it is place 1.
    script.call([this, item] {
      click(Layout::itemPlace(state.inventorySlotForItem(kOwnerDuz, item) - state.inventories[0].firstVisibleSlot));
    });
  }
  void apply(Verb verb, uint8 item) {
    openPanel();
    click(Layout::verbCell(verb));
    clickItem(item);
  }
  void clickSpotAndArrive() {
    click(SampleRoom(kRoom).box(kSpot).movedBy(-100, 0));
    // before is fixed when the step is queued: the first call waits for more than 0 log entries,
    // the second for more than 1. Each waits for its own arrival, as long as an arrival logs one
    // entry.
    script.until([this, before = _arrivals++] { return room.log.size() > before; }, 20'000);
  }
  void play() {
    // The stop is queued last, after the room has come to rest, so an action started by the test
    // can finish first.
    game.untilIdle();
    game.stop();
    ASSERT_TRUE(game.play(room));
    EXPECT_TRUE(script.finished());
  }
  uint32 pixel(int x, int y) { return game.system().getScreen().getPixel(x, y); }

  FirstGame game;
  HostScript &script = game.script();
  GameplayState &state = game.state();
  // Must stay below game, script and state, which begin() uses.
  NotingRoom room{begin()};

private:
  size_t _arrivals = 0;
};

TEST_F(RoomPlay, EveryVerbReachesAHotspotFromPanelAndKeyboard) {
  Log expected;
  for (int verb = kWalk; verb <= kGive; ++verb) {
    openPanel();
    click(Layout::verbCell(verb));
    clickSpotAndArrive();
    script.key('0' + verb);
    clickSpotAndArrive();
    // Two entries per verb, one for the panel and one for the digit key.
    expected.insert(expected.end(), 2, Common::format("%d on 3 with 0", 300 + verb));
  }
  play();
  EXPECT_EQ(room.log, expected);
}

TEST_F(RoomPlay, UsesAndGivesItems) {
  openPanel();
  // No verb is chosen here, and the log expects the use handler, 320: clicking an item alone means
  // using it.
  clickItem(DuzItem::kWallet);
  clickSpotAndArrive();
  apply(kGive, DuzItem::kRecorder);
  clickSpotAndArrive();
  play();
  EXPECT_EQ(room.log, (Log{"320 on 3 with 1", "321 on 3 with 9"}));
}

TEST_F(RoomPlay, CombinesItemsFromBothEndsOfALongInventory) {
  state.giveInventoryItemsWithResourcePages(kOwnerDuz);
  // Taken out first, so that finding it at the end proves that the two items were combined.
  state.removeInventoryItem(kOwnerDuz, DuzItem::kLongRope);
  openPanel();
  for (int column = 0; column < 5; ++column) click(Layout::kArrowUp);
  clickItem(DuzItem::kRope);
  for (int column = 0; column < 5; ++column) click(Layout::kArrowUp);
  clickItem(DuzItem::kCord);
  play();
  EXPECT_TRUE(state.hasInventoryItem(kOwnerDuz, DuzItem::kLongRope));
  EXPECT_FALSE(state.hasInventoryItem(kOwnerDuz, DuzItem::kCord));
}

// The walk to the hotspot is still under way when the wallet is opened. The wait is as long as an
// arrival may take, so an empty log means the handler was dropped and not just late.
TEST_F(RoomPlay, AnInventoryActionDropsTheWalkAndItsHandler) {
  click(SampleRoom(kRoom).box(kSpot).movedBy(-100, 0));
  apply(kOpen, DuzItem::kWallet);
  script.wait(20'000);
  play();
  EXPECT_EQ(state.word(kMoney), 35);
  EXPECT_EQ(room.log, Log{});
}

TEST_F(RoomPlay, EscapeDuringAnInventoryRemarkEndsOnlyThatRemark) {
  apply(kClose, DuzItem::kWallet);
  script.wait(100).key(Common::kKeyEscape);
  // The key press must be spent on the remark; left standing, it could skip whatever comes next.
  game.untilIdle().call([&] { EXPECT_FALSE(room.keys().skipped()); });
  play();
}

TEST_F(RoomPlay, ShowsADialogueOfTenLines) {
  room.talkative = true;
  script.key('0' + kTalk);
  clickSpotAndArrive();
  script.wait(20).call([&] { EXPECT_EQ(pixel(320, 246), kEdge); });
  click(Layout::dialogueLine(9, 10));
  script.wait(20).call([&] { EXPECT_NE(pixel(320, 246), kEdge); });
  play();
  EXPECT_EQ(room.log.back(), "choice 4");
}

TEST_F(RoomPlay, ShowsAStillAndTheMapAndGivesTheRoomBack) {
  game.data().setChunk("RESOURCE.I04", 0, Bytes(kSceneBytes, 8));
  game.data().setChunk("RESOURCE.I04", 14, Bytes(kSceneBytes, 9));
  state.addInventoryItem(kOwnerDuz, DuzItem::kDiary);
  Graphics::Palette colours;
  // colour is copied into the steps because they outlive this call, while colours is taken by
  // reference because it is filled only when the script runs.
  const auto expectUntilClosed = [&](uint32 colour) {
    script.send({.type = Common::EventType::kLeftButtonDown, .mouse = {5, 5}});  // too early
    // The colour is still there after 3000, so the early press did not close the picture; the
    // right click does.
    script.wait(3000).call([this, colour] { EXPECT_EQ(pixel(5, 5), colour); }).rightClick(5, 5);
    game.untilIdle().wait(20).call([&, colour] {
      EXPECT_NE(pixel(5, 5), colour);
      EXPECT_EQ(game.system().getPalette().rgb, colours.rgb);
    });
  };

  openPanel();
  // The palette is taken while the room is on show, to compare with after each picture has closed.
  script.wait(20).call([&] { colours = game.system().getPalette(); });
  apply(kOpen, DuzItem::kDiary);
  expectUntilClosed(9);
  apply(kLook, DuzItem::kTravelMap);
  expectUntilClosed(8);
  script.key(Common::kKeyEscape);
  expectUntilClosed(kFaceDark);
  play();
  EXPECT_TRUE(state.flag(kDiaryRead));
}

TEST_F(RoomPlay, PlaysTheTapeToItsEnd) {
  state.addInventoryItem(kOwnerDuz, DuzItem::kPackage);
  apply(kUse, DuzItem::kRecorder);
  clickItem(DuzItem::kPackage);
  // At 6300 the pointer is still not in play, so the tape is running. No click ends it, and the
  // flag shows that it reached its end.
  script.wait(9 * 700).call([&] { EXPECT_FALSE(game.engine().cursor().isInteractiveMode()); });
  play();
  EXPECT_TRUE(state.flag(kTravelOpen));
}

TEST(RoomLanguage, FollowsTheOptionsAtOnce) {
  struct CaptionedRoom : NotingRoom {
    using NotingRoom::NotingRoom;
    void presentGameplayFrame(const SceneHoverCaption &caption, const GameplayPanelState &) override {
      // Frames come far more often than captions change, so only a different text is added.
      if (log.empty() || log.back() != caption.text()) log.push_back(caption.text());
    }
  };
  FirstGame game(FirstGame::kSpanish);
  game.state().mainFlowState = 3020;
  CaptionedRoom room(game.prepare());
  // The pointer rests on the spot, then Escape opens the options. Two clicks on the language
  // button go from Spanish past English to Italian, and after the second Escape the caption must
  // follow without a new room.
  game.untilIdle().move(320, 400).move(160, 100).key(Common::kKeyEscape);
  game.script().click(320, 350).click(320, 350).move(160, 100).key(Common::kKeyEscape).wait(20);
  game.stop();
  ASSERT_TRUE(game.play(room));
  ASSERT_GE(room.log.size(), 2u);
  EXPECT_EQ(Log(room.log.end() - 2, room.log.end()), (Log{"Ir a Spot 3", "Andare a Punto 3"}));
}

TEST(Journey, ReturnsWhenCancelledAndOtherwiseLeadsToTheTitleCard) {
  FirstGame game;
  game.config().setInt("boot_param", 3020);
  const auto untilState = [&](uint16 wanted) {
    game.script().until([&game, wanted] { return game.state().mainFlowState == wanted; }, 20'000);
  };
  // Waits for state 3020 first, so the second call also proves that cancelling the map led back to
  // the room.
  const auto openMap = [&] {
    untilState(3020);
    game.untilIdle().call([&] { game.state().requestTravelScreenSelection(3); }).wait(3000);
  };

  openMap();
  game.script().key(Common::kKeyEscape);
  openMap();
  game.script().key(Common::kKeyDown).click(320, 50);
  // Quits only once the journey has reached 1000; if it never does, the script is left unfinished
  // and the last check fails.
  untilState(1000);
  game.script().quit();
  EXPECT_EQ(game.run().code, Common::Error::kNoError);
  EXPECT_TRUE(game.script().finished());
}

}  // namespace
}  // namespace Kestravel
