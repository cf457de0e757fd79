/*
 * Plays the narrated parts of the game against sample data and a clock that the tests move on. The
 * opening and the chapter cards block until they are over, so scripted events have to be queued
 * first and look at the subtitle from inside. The credits are asked for their state at chosen
 * times. The closing rooms 9020, 9010 and 9030 are stepped by hand through load, restoreState,
 * resume and update, and what they say is gathered from their subtitles as cue and line numbers.
 */
#include "tests/support/formats.h"
#include "tests/velmora/services.h"
#include "velmora/interface/ui.h"
#include "velmora/media/resident.h"
#include "velmora/presentation/credits.h"
#include "velmora/presentation/opening.h"
#include "velmora/scene/rooms.h"

namespace Kestravel::Velmora {
namespace {

using Spoken = Common::Array<Common::String>;

// A card with two lines of 3000 ms each therefore has to take 6000 ms exactly.
constexpr uint32 kLineTime = 3000, kNarrationLines = 2;  // of the sample game
constexpr Common::Event kSkipAll{.type = Common::EventType::kActionStart, .action = kCancelAction};
constexpr Common::Event kClick{.type = Common::EventType::kLeftButtonDown};

Spoken linesOf(std::initializer_list<std::array<unsigned, 3>> runs) {  // cue, first, last
  Spoken lines;
  for (const auto &[cue, first, last] : runs) {
    for (unsigned line = first; line <= last; ++line) lines.push_back(Common::format("Line %u/%u", cue, line));
  }
  return lines;
}

// A picture whose pixels tell their row, or their column.
Bytes ruler(int width, int height, bool rows) {
  // The index is stored as a raw 16-bit pixel, so a test reads a scroll position straight off the
  // screen: 1462 at the top edge means that row 1462 is there.
  Graphics::ManagedSurface picture = plainPicture(width, height, 0);
  for (int i = 0; i < (rows ? height : width); ++i)
    picture.fillRect(rows ? layout::box(0, i, width, 1) : layout::box(i, 0, 1, height), i);
  return picture.bytes;
}

struct VelmoraNarrationTest : testing::Test, Services {
  // Works for calls that block, because the clock moves on while they play.
  uint32 timeOf(std::function<bool()> play) {
    const uint32 start = system.millis();
    EXPECT_TRUE(play());
    return system.millis() - start;
  }
  bool screenIsBlack() const {
    const Graphics::Surface &screen = system.getScreen();
    return std::all_of(screen.pixels, screen.pixels + screen.pitch * screen.h, [](byte value) { return !value; });
  }

  VelmoraOpening opening{audio};
};

TEST_F(VelmoraNarrationTest, ACardLastsAsLongAsItsLines) {
  // Music has to be running beforehand, or the check that the card silences it would prove
  // nothing.
  audio.playMusic(11, true);
  EXPECT_EQ(timeOf([&] { return opening.playChapterCard(2, U"Title"); }), kNarrationLines * kLineTime);
  EXPECT_FALSE(audio.musicPlaying());
  EXPECT_FALSE(screenIsBlack());
}

TEST_F(VelmoraNarrationTest, AClickSkipsALineAndEscapeOrQuittingAll) {
  Spoken heard;
  const auto listen = [&] { heard.push_back(Common::toUtf8(opening.subtitle())); };
  system.script().wait(100).call(listen).click(500, 300).wait(100).call(listen).call(
      [&] { system.getEventManager().pushEvent(kSkipAll); });
  EXPECT_LT(timeOf([&] { return opening.playOpening(); }), 300u);
  system.script().wait(100).call(listen).quit();
  EXPECT_LT(timeOf([&] { return opening.playDemoEnding(); }), 200u);
  EXPECT_EQ(heard, linesOf({{0, 0, 1}, {11, 0, 0}}));
}

TEST_F(VelmoraNarrationTest, FailsWithoutItsData) {
  EXPECT_FALSE(opening.loadEndingNarration(6));
  EXPECT_FALSE(opening.loadEndingNarration(10));
  // Removed after the two checks above, so those refusals come from the numbers 6 and 10 and not
  // from a lost archive.
  data->remove(kTextArchive);
  EXPECT_FALSE(opening.playOpening());
}

struct VelmoraCreditsTest : testing::Test, Services {
  uint16 shownAt(uint32 time) {
    // Times are given from the start of the credits, which the test sets at 500 on the clock.
    credits.update(500 + time);
    Graphics::ManagedSurface screen = plainPicture(kVelmoraScreenWidth, kVelmoraScreenHeight, 0);
    credits.draw(screen);
    return pixelAt(screen, {512, kVelmoraViewport.top});
  }
  bool finishedAt(uint32 time) {
    credits.update(500 + time);
    return credits.finished();
  }

  VelmoraCredits credits;
};

TEST_F(VelmoraCreditsTest, TheStripRollsToItsEndAndThePictureFollows) {
  data->setChunk("RESOURCE.000", resident::kCreditsStrip, ruler(400, 1000, true));
  // Three bytes cannot be the picture, yet load() still succeeds and the credits end with the
  // strip, at 8500 ms.
  data->setChunk("RESOURCE.000", resident::kCreditsPicture, {1, 2, 3});
  ASSERT_TRUE(credits.load());
  credits.start(500);
  EXPECT_EQ(shownAt(3000), 100);
  // From row 400 on, 600 of the strip's 1000 rows are left, which fill the viewport.
  EXPECT_EQ(shownAt(7000), 400);
  EXPECT_FALSE(finishedAt(8499));
  EXPECT_TRUE(finishedAt(8500));

  data->setChunk("RESOURCE.000", resident::kCreditsPicture, plainPicture(1024, 600, 0x1234).bytes);
  ASSERT_TRUE(credits.load());
  EXPECT_EQ(shownAt(30000), 0x1234);
  EXPECT_FALSE(finishedAt(69499));
  // The picture adds 61 seconds to the 8500 ms that the strip takes alone.
  EXPECT_TRUE(finishedAt(69500));
}

TEST_F(VelmoraCreditsTest, AStripOfTheWrongSizeIsRefused) {
  // A row is 400 pixels of two bytes, 800 in all. The first size is one row short of the
  // viewport's 600, the second one pixel more than whole rows.
  for (const size_t size : {599 * 800, 600 * 800 + 2}) {
    data->setChunk("RESOURCE.000", resident::kCreditsStrip, Bytes(size));
    EXPECT_FALSE(credits.load()) << size;
  }
}

struct VelmoraClosingRoomTest : testing::Test, Services {
  std::unique_ptr<VelmoraScene> create(uint16 room) {
    return findVelmoraEntry(room)->create(audio, inventory, strings, story);
  }
  // The chapter and the story's room are set before the scene is loaded and restored, and resume()
  // comes last. The method returns void because ASSERT_TRUE requires it.
  void enter(uint16 room) {
    audio.setChapter(6);
    scene = create(room);
    story.room = room;
    ASSERT_TRUE(scene->load(room) && scene->restoreState(system.millis(), true));
    scene->resume();
  }
  // A room ends either by naming the next one or, as the epilogue does, by escaping with no room
  // to follow.
  bool over() const { return scene->transition().room || scene->escaped(); }
  void pass(uint32 ms) {
    // The clock moves first, so update() sees the new time. With 0 ms it handles what is pending
    // without letting time pass.
    system.delay(ms);
    scene->update(system.millis(), 0, false);
  }
  void send(const Common::Event &event) {
    scene->handlePresentationEvent(event);
    scene->processPresentationInput(system.millis());
  }
  uint16 corner() { return pixelAt(scene->picture(), {0, kVelmoraViewport.top}); }

  // Draws one frame a line.
  Spoken playThrough() {
    Spoken heard;
    // The limit of 900 seconds ends the loop if a room gets stuck. A repeated or empty line is
    // skipped by continue, which still runs pass(1000), so time goes on.
    for (const uint32 start = system.millis(); !over() && system.millis() - start < 900'000; pass(1000)) {
      const Common::String line = Common::toUtf8(scene->subtitle());
      if (line.empty() || (!heard.empty() && heard.back() == line)) continue;
      heard.push_back(line);
      scene->picture();
    }
    return heard;
  }

  std::unique_ptr<VelmoraScene> scene;
};

TEST_F(VelmoraClosingRoomTest, TheEndingAlternatesNarrationsAndFilms) {
  enter(9020);
  // Cues 7, 8 and 9 are narrations of two lines, and cue 1 brings the fifteen lines of a film
  // between them.
  EXPECT_EQ(playThrough(), linesOf({{7, 0, 1}, {8, 0, 1}, {1, 0, 14}, {9, 0, 1}}));
  EXPECT_EQ(scene->transition().room, 9010);
  EXPECT_EQ(system.warnings, Spoken{});
}

TEST_F(VelmoraClosingRoomTest, WithoutSubtitlesTheWordsOnTheBlackScreenAreShownAllTheSame) {
  // The switch affects what barText() shows but not subtitle(), so the loop below can still wait
  // for a line by its text.
  system.config().setBool("subtitles", false);
  const VelmoraUI ui(inventory, strings, audio);
  enter(9020);
  EXPECT_EQ(ui.barText(*scene).text, U"Line 7/0");
  while (scene->subtitle() != U"Line 1/0" && !over()) pass(1000);
  EXPECT_EQ(ui.barText(*scene).text, U"") << "a film has its pictures";
}

TEST_F(VelmoraClosingRoomTest, TheFarewellPlaysThroughInBothCuts) {
  for (const bool secondCut : {false, true}) {
    // The second round gives this file a single zero byte. The same lines, next room and music are
    // expected, without a warning.
    if (secondCut) data->set("DATAVC00.000", {0});
    enter(9010);
    EXPECT_EQ(playThrough(), linesOf({{1, 0, 7}, {1, 10, 19}}));
    EXPECT_EQ(scene->transition().room, 9030);
    EXPECT_EQ(audio.musicCue(), 27);
  }
  EXPECT_EQ(system.warnings, Spoken{});
}

TEST_F(VelmoraClosingRoomTest, TheFarewellFadesInAndPansLeft) {
  data->setChunk("RESOURCE.I01", 0, ruler(2048, 900, false));
  enter(9010);
  EXPECT_EQ(corner(), 0);
  // The pan goes 4 columns every 40 ms: 768 columns take 7680 ms. After 1040 ms it is at 764, and
  // 191 more steps need 7640 ms, so one millisecond earlier it still stands at 4.
  for (const auto &[ms, x] : {std::pair{1000, 768}, {40, 764}, {7639, 4}, {1, 0}}) {
    pass(ms);
    EXPECT_EQ(corner(), x);
  }
}

TEST_F(VelmoraClosingRoomTest, TheEpilogueSaysItsLinesAndEndsTheGame) {
  enter(9030);
  EXPECT_EQ(playThrough(), linesOf({{10, 0, 7}}));
  EXPECT_TRUE(scene->escaped());
  EXPECT_EQ(scene->transition().room, 0);
  EXPECT_EQ(system.warnings, Spoken{});
}

TEST_F(VelmoraClosingRoomTest, TheEpilogueFlashesToTheBeachAndLooksUpAgain) {
  // The viewport takes 600 of these 2062 rows, so 1462 is the top row when the lower end of the
  // picture is shown.
  data->setChunk("RESOURCE.I03", 0, ruler(1024, 2062, true));
  enter(9030);
  send(kClick);
  pass(1);
  pass(3959);
  EXPECT_EQ(corner(), 0);
  pass(1);
  pass(250);
  // The flash takes 250 ms to turn white and another 250 ms to uncover the beach.
  EXPECT_EQ(corner(), 0xFFFF);
  pass(250);
  EXPECT_EQ(corner(), 1462);
  // Bounded to 100 rounds, so a line that does not come fails the test instead of hanging it.
  for (int i = 0; i < 100 && scene->subtitle() != U"Line 10/7"; ++i) pass(1000);
  pass(10000);
  // The view has risen 1000 rows from 1462.
  EXPECT_EQ(corner(), 462);
}

TEST_F(VelmoraClosingRoomTest, EscapeEndsEachRoomAtOnceAndInSilence) {
  for (const auto &[room, next] : {std::pair{9020, 9010}, {9010, 9030}, {9030, 0}}) {
    // Tried at the start, after 20 seconds and late in the room. The epilogue is shorter, hence 30
    // instead of 140.
    for (const int seconds : {0, 20, room == 9030 ? 30 : 140}) {
      SCOPED_TRACE(Common::format("room %d after %d s", room, seconds));
      enter(room);
      for (int i = 0; i < seconds; i += 2) pass(2000);
      // Makes sure that the cancel ends the room, and not its own course.
      ASSERT_FALSE(over());
      send(kSkipAll);
      pass(0);
      EXPECT_EQ(scene->transition().room, next);
      EXPECT_EQ(scene->escaped(), !next);
      EXPECT_FALSE(scene->speaking() || audio.musicPlaying() || audio.effectPlaying(1) || audio.effectPlaying(2));
    }
  }
}

TEST_F(VelmoraClosingRoomTest, OnlyTheStoryOfTheFullGameLeadsHere) {
  enter(9020);
  EXPECT_FALSE(scene->canSave());
  // With true the same call succeeds in enter(), so the refusal is due to the second argument.
  // Below it is due to the demo.
  EXPECT_FALSE(scene->restoreState(0, false));
  story.gameType = VelmoraGameType::kShackDemo;
  EXPECT_FALSE(scene->restoreState(0, true));

  // Three bytes are too few for the chunk the room needs, so load() has to report failure.
  data->setChunk("RESOURCE.I01", 1, {1, 2, 3});
  EXPECT_FALSE(create(9010)->load(9010));
  data->setChunk("RESOURCE.I03", 11, {1, 2, 3});
  EXPECT_FALSE(create(9030)->load(9030));
}

}  // namespace
}  // namespace Kestravel::Velmora
