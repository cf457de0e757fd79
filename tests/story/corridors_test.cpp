// What the table of cases cannot say about Bruno's machine, the gated room and the capture.
#include <gtest/gtest.h>

#include "scene/playable_scene.h"
#include "tests/support/first_game.h"
#include "tests/support/sample_room.h"
#include "tests/support/screen_probe.h"

namespace Kestravel {
namespace {

// These are the handler numbers that act() hands to the path. The two spots are item numbers as
// itemAt() reads them from the mask.
constexpr uint16 kTalkToBruno = 303, kTakeKey = 312, kFeed = 316;
constexpr uint8 kBrunoSpot = 2, kKeySpot = 8;

// Each test makes a Visit of its own, so flags, inventory and clock start afresh, and Zuz is the
// character who enters.
struct Visit : FirstGame {
  Visit() { beginAs(kOwnerZuz); }

  PlayableScene &room() { return scene<PlayableScene>(); }
  // The target is the pose the actor already has, so the handler comes up without a walk across
  // the room first.
  void act(uint16 handler) { room().startPlayerDirectedActorPath(room().actorPose(), 0, handler); }

  // What the pixels of a sample room's box stand for now.
  int itemAt(uint8 box) {
    // The sample room is rebuilt from the config of the room being played, so the centre lies
    // inside the box that the mask was painted with. The result is the item that the mask row
    // names now, which the game can change while the picture stays.
    const Common::Point place = SampleRoom(room().config()).box(box).center();
    return room().surfaces().lookUp(MaskRow::kItem, place.x, place.y);
  }

  HostScript &feedUntilTheKeyShows() {
    // The feed has to wait for the idle room, and the key must show within the limit of 30'000.
    // The script is returned so that a test can chain its next steps to the moment when the key
    // appears.
    return untilIdle().call([this] { act(kFeed); }).until([this] { return itemAt(kKeySpot) == kKeySpot; }, 30'000);
  }
};

TEST(BrunosMachine, ShowsTheKeyLongerAfterEveryFeed) {
  // Plays a whole visit for one counter and measures from the moment the key spot reads 8 until it
  // reads 2, Bruno's number, again.
  const auto millisShown = [](uint8 counter) {
    Visit visit;
    visit.state().flag(kMachineFeedCounter) = counter;
    uint32 shownAt = 0, goneAt = 0;
    visit.feedUntilTheKeyShows().call([&] { shownAt = visit.system().millis(); });
    visit.script().until([&] { return visit.itemAt(kKeySpot) == kBrunoSpot; });
    visit.script().call([&] { goneAt = visit.system().millis(); });
    visit.stop();
    EXPECT_TRUE(visit.play(7061));
    return goneAt - shownAt;
  };
  // The difference of two runs cancels all time that does not depend on the counter. What is left
  // is the 80 counts between 4 and 84, so 9 * 4 * 80 = 2880 ms.
  EXPECT_NEAR(millisShown(84) - millisShown(4), 9 * 4 * 80, 20);  // nine frames, 4 ms for each count
}

TEST(BrunosMachine, StartsAlsoWhenThePouringIsSkipped) {
  Visit visit;
  visit.untilIdle().call([&] { visit.act(kFeed); });
  // Escape comes as soon as the actor is replaced, while the pouring still runs. The key must then
  // show within 1000, much sooner than the 30'000 that an unhurried feed is given.
  visit.script().until([&] { return visit.room().actorReplaced(); }).key(Common::kKeyEscape);
  visit.script().until([&] { return visit.itemAt(kKeySpot) == kKeySpot; }, 1000);
  visit.stop();
  EXPECT_TRUE(visit.play(7061));
}

TEST(BrunosMachine, NoLongerShowsAKeyThatIsTaken) {
  Visit visit;
  const auto sprite = [&] { return visit.room().layers().layer(0).descriptorIndex(); };
  visit.feedUntilTheKeyShows();
  visit.untilIdle().call([&] { visit.act(kTakeKey); });
  // The spot must fall back to Bruno within 500 of the wait's start. The frames are counted from
  // here on, so those in which the key was rightly seen before do not count.
  visit.script().until([&] { return visit.itemAt(kKeySpot) == kBrunoSpot; }, 500);
  int framesWithKey = 0;
  // The condition doubles as a counter: it adds 1 for each look that finds a sprite from 29 to 39,
  // and it ends once the sprite is back at 0.
  visit.script().until([&] {
    framesWithKey += sprite() >= 29 && sprite() <= 39;
    return sprite() == 0;
  });
  visit.stop();
  ASSERT_TRUE(visit.play(7061));
  EXPECT_EQ(framesWithKey, 0);
  EXPECT_TRUE(visit.state().hasInventoryItem(kOwnerZuz, ZuzItem::kKey));
}

TEST(BrunosMachine, RunsOutBeforeBrunoAnswersUnlessAKeyCutsItShort) {
  for (bool impatient : {false, true}) {
    Visit visit;
    // A high counter keeps the key out long enough for the patient run to last clearly more than
    // 500.
    visit.state().flag(kMachineFeedCounter) = 84;
    uint32 waited = 0;
    visit.feedUntilTheKeyShows();
    visit.untilIdle().call([&] { visit.act(kTalkToBruno); });
    visit.script().until([&] { return visit.room().speech().secondary.active(); });
    // Speech is inactive before it starts as well as after it ends, so its start has to be awaited
    // first.
    visit.script().until([&] { return !visit.room().speech().secondary.active(); });
    // Here waited holds a time of day; the subtraction below turns it into a span. Both pauses of
    // 50 lie inside that span, in both runs.
    visit.script().call([&] { waited = visit.system().millis(); }).wait(50);
    if (impatient) visit.script().key(Common::kKeySpace);
    visit.script().until([&] { return visit.room().isPrimarySpeaking(); }).wait(50).call([&] {
      waited = visit.system().millis() - waited;
      EXPECT_EQ(visit.itemAt(kKeySpot), kBrunoSpot);
    });
    visit.stop();
    ASSERT_TRUE(visit.play(7061));
    // One comparison serves both runs: with the key press the wait must stay under 500, without it
    // the wait must reach at least 500.
    EXPECT_EQ(waited < 500, impatient) << waited;
  }
}

TEST(GatedRoom, TheObjectsHotspotMovesWhenItOpens) {
  for (bool open : {false, true}) {
    Visit visit;
    visit.state().flag(kGatedObjectOpened) = open;
    visit.untilIdle().call([&] {
      // Item 8 answers in boxes 10 and 12 while the object is closed, and in boxes 9 and 11 once
      // it is open. The place to walk to changes along with it.
      const std::array items = {visit.itemAt(9), visit.itemAt(10), visit.itemAt(11), visit.itemAt(12)};
      EXPECT_EQ(items, (open ? std::array{8, 2, 8, 0} : std::array{2, 8, 0, 8}));
      EXPECT_EQ(visit.room().hotspots().actionTarget(8).walk, open ? Common::Point(508, 272) : Common::Point(581, 287));
    });
    visit.stop();
    ASSERT_TRUE(visit.play(7090));
  }
}

TEST(Capture, OnlySubtitlesShowInTheDarkAndAQuitDoesNotLeadOn) {
  Visit visit;
  visit.script().until([&] {
    const SpeechOverlay &subtitle = visit.room().speech().primary.overlay();
    return subtitle.shown() && subtitle.lines[0].starts_with("Remark");
  });
  visit.script().wait(50).call([&] {
    const auto &rgb = visit.system().getPalette().rgb;
    // The first 250 colours, 750 components in all, are black. Colour 251 keeps its full red of 63
    // and has pixels on the screen, so the text is readable though the room is not.
    EXPECT_EQ(std::count(rgb.begin(), rgb.begin() + 3 * 250, 0), 3 * 250);
    EXPECT_EQ(ScreenProbe::red(251), 63);
    EXPECT_FALSE(ScreenProbe::boxOf(251).isEmpty());
  });
  visit.script().quit();
  ASSERT_TRUE(visit.play(7020));
  // A scene that ran to its end would have led to another state. After a quit the state must still
  // be the one that was started.
  EXPECT_EQ(visit.state().mainFlowState, 7020);
}

TEST(Capture, CannotBePlayedWithoutDuzsStaticSpeech) {
  Visit visit;
  const auto file = visit.data().open(kTextArchive);
  // The archive is read into a copy with a single field cleared, so the refusal can come from
  // nothing but that field.
  Bytes texts(file->size());
  file->read(texts.data(), texts.size());
  std::fill_n(&texts[kLargeRowSize], 4, 0);  // the offset of his rows
  visit.data().set(kTextArchive, texts);
  EXPECT_FALSE(visit.play(7020));
  EXPECT_EQ(visit.takeWarnings().at(0), "RESOURCE.003 static text rows are out of range");
}

}  // namespace
}  // namespace Kestravel
