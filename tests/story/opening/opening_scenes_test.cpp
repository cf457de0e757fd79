// The opening as a chain, and its scenes 9010, 9030, 9050, 9120 and 9110.
#include <set>

#include "tests/story/presentation_case.h"

namespace Kestravel {
namespace {

using namespace ScreenProbe;
using Common::Array;
using Common::String;

// Times are in milliseconds.
constexpr uint32 kCurtain = 180, kRow = 750, kScreenBytes = kScreenWidth * kScreenHeight;
// The talk has eight lines of 9 * 75 + 750 + 250 = 1675 each, 13,400 together, so the film starts
// at 16,400. A change to the number of lines in scene 9010 moves the checks that are timed from
// kFilmStart.
constexpr uint32 kTalk = 8 * (9 * 75 + kRow + 250), kFilmStart = kTalk + 3000, kDescent = 12'200;

// The sum comes to 360 + 6144 + 13,000 = 19,504.
constexpr PresentationCase kTall = {9120, 9120, "RESOURCE.I12", "Scene 9120", 9, 2 * kCurtain + 384 * 16 + 13'000};
PRESENTATION_CASE(Scene9120, kTall);
// One row for each of the five lines that the scene says, and a curtain at either end: 4110
// together.
constexpr PresentationCase kLastTalk = {9110, 9110, "RESOURCE.I11", "Scene 9110", 3, 2 * kCurtain + 5 * kRow};
PRESENTATION_CASE(Scene9110, kLastTalk);

Bytes joined(std::initializer_list<Bytes> parts) {
  Bytes all;
  for (const Bytes &part : parts) all.insert(all.end(), part.begin(), part.end());
  return all;
}

// Puts the game into the form where the opening has one still picture: the two chunks in I01 are
// emptied and I02 alone holds the picture with its palette.
void setStill(StoryGame &game, const Bytes &file) {
  for (int chunk : {3, 4}) game.data().setChunk("RESOURCE.I01", chunk, {});
  game.data().set("RESOURCE.I02", file);
}

// Plays the scene to its end; each new value of the pixel, but for 0.
Array<int> coloursAt(StoryGame &game, Common::Point at) {
  Array<int> seen;
  // The condition stays false, so the script looks on to the end of the scene. Black is passed
  // over, which means that a colour coming back after black is not listed a second time.
  game.script().until([&] {
    const int colour = pixel(at.x, at.y);
    if (colour != 0 && (seen.empty() || seen.back() != colour)) seen.push_back(colour);
    return false;
  });
  EXPECT_TRUE(game.play());
  return seen;
}

// A boot number starts the chain at its scene and plays the rest. 9030 is the exception: it starts
// at 9010 and leaves one warning, since the descent is part of that scene. The demo has no 9110,
// so its chain ends before it, and booting there shows nothing of the opening.
TEST(Opening, PlaysInItsOrderFromEachBootParameter) {
  constexpr uint8 kDescentColour = 99;
  const struct {
    Edition edition;
    int boot;
    const char *scenes;
  } runs[] = {
      {Edition::kFull, 0, "9000 9010 9030 9100 9050 9120 9110 "},
      {Edition::kFirst, 0, "9000 9010 9030 9100 9050 9120 9110 "},
      {Edition::kDemo, 0, "9000 9010 9030 9100 9050 9120 "},
      {Edition::kFull, 9000, "9000 9010 9030 9100 9050 9120 9110 "},
      {Edition::kFull, 9010, "9010 9030 9100 9050 9120 9110 "},
      {Edition::kFull, 9030, "9010 9030 9100 9050 9120 9110 "},
      {Edition::kFull, 9100, "9100 9050 9120 9110 "},
      {Edition::kFull, 9050, "9050 9120 9110 "},
      {Edition::kFull, 9120, "9120 9110 "},
      {Edition::kFull, 9110, "9110 "},
      {Edition::kDemo, 9110, ""},
  };
  for (const auto &run : runs) {
    SCOPED_TRACE(run.boot);
    StoryGame game(9000, run.edition);
    if (run.edition == Edition::kFirst) setStill(game, Bytes(kScreenBytes + kPaletteBytes));
    game.data().setChunk("RESOURCE.I03", 0, Bytes(2 * kSceneBytes, kDescentColour));
    game.config().setInt("boot_param", run.boot);

    String scenes;
    game.script().skipping(true).until([&] {
      const auto *scene = dynamic_cast<PresentationScene *>(game.engine().scene());
      // The descent has no scene object of its own and is known by its colour, which therefore has
      // to be tested first. Other scenes give the last four characters of their debug name.
      // Anything that is not a presentation scene becomes "0000", and its first digit ends the
      // watch.
      const String name = pixel(0, 0) == kDescentColour ? "9030" : scene ? scene->debugName() : "0000";
      const String number = name.substr(name.size() - 4) + ' ';
      if (number[0] != '9') return true;
      // This runs again and again during a scene, so a number is added just when it differs from
      // the last one.
      if (!scenes.ends_with(number)) scenes += number;
      return false;
    });
    game.script().call([&] { EXPECT_FALSE(game.engine().introMusic().isPlaying()); });
    game.untilIdle().quit();
    EXPECT_EQ(game.run().code, Common::Error::kNoError);
    EXPECT_EQ(scenes, run.scenes);
    // Only the thousands matter: the demo goes on in a state from 4000 on, the other editions in
    // one from 7000 on.
    EXPECT_EQ(game.state().mainFlowState / 1000, run.edition == Edition::kDemo ? 4 : 7);
    EXPECT_EQ(game.takeWarnings().size(), run.boot == 9030 ? 1u : 0u);
  }
}

TEST(Scene9010, SaysItsLinesWhileThePictureBrightens) {
  StoryGame game(9010);
  game.data().setChunk("RESOURCE.I01", 1, Bytes(kPaletteBytes, 63));
  game.at(1000, [] {
    // After a second colour 254 has come to 6 of its 63, while 255 is far ahead at 32: the text
    // must be readable before the picture is.
    EXPECT_EQ(red(254), 6);
    EXPECT_EQ(red(255), 32);
  });
  game.watch();
  // 16,400 + 50 + 12,200 = 28,650.
  EXPECT_EQ(game.millisToPlay(), kFilmStart + 50 + kDescent);
  EXPECT_EQ(game.said, "1/1 1/3 1/4 1/5 1/2 1/0 1/4 1/1");
}

// I02 may be an archive of frames, raw frames one after the other, or a still picture with its
// palette, as large as the screen or as the scene. In the archive chunk 3 is left out, and the
// film has to end at that gap: 105 in chunk 4 is not expected.
TEST(Scene9010, PlaysTheFilmInEachOfItsForms) {
  const auto rows = [](uint8 colour) { return Bytes(kScreenBytes, colour); };
  const struct {
    Bytes first, file;
    Array<int> colours;
  } films[] = {
      {dotAt({5, 5}, 101),
       chunkArchive({{0, rows(102)}, {1, Bytes(kSceneBytes, 103)}, {2, dotAt({5, 5}, 104)}, {4, rows(105)}}),
       {101, 102, 103, 104}},
      {rows(101), joined({rows(102), rows(103)}), {101, 102, 103}},
      {{}, joined({Bytes(2), Bytes(kScreenBytes - 2, 101), Bytes(kPaletteBytes, 20)}), {101}},  // a black corner
      {{}, joined({Bytes(2), Bytes(kSceneBytes - 2, 101), Bytes(kPaletteBytes, 20)}), {101}},
  };
  for (const auto &film : films) {
    StoryGame game(9010);
    // Two palettes in one chunk: the first goes with the opening frame and the second with those
    // that follow.
    game.data().setChunk("RESOURCE.I01", 3, joined({Bytes(kPaletteBytes, 20), Bytes(kPaletteBytes, 21)}));
    game.data().setChunk("RESOURCE.I01", 4, film.first);
    game.data().set("RESOURCE.I02", film.file);
    // Empties the chunks set just above, as a still must get its palette of 20 from its own file.
    if (film.first.empty()) setStill(game, film.file);
    for (size_t n = 0; n < film.colours.size(); ++n) {
      // Frames follow each other every 50 ms, and each is looked at 30 ms before its time is up:
      // the first at 16,370, the second at 16,420.
      game.at(kFilmStart - 30 + 50 * n, [&, n] {
        EXPECT_EQ(pixel(5, 5), film.colours[n]);
        EXPECT_EQ(red(7), n == 0 ? 20 : 21);
      });
    }
    // Each frame after the first adds 50 ms, so four colours end at 16,400 + 150 + 12,200 =
    // 28,750.
    EXPECT_EQ(game.millisToPlay(), kFilmStart + 50 * (film.colours.size() - 1) + kDescent);
  }
}

TEST(Scene9030, SinksFromTheFilmToTheLowerPictureUnderTheSameMusic) {
  StoryGame game(9010);
  // At 22,050 bytes a second this lasts about 90 seconds, far beyond the scene. Music that is
  // silent at the end was stopped and did not just run out.
  game.data().set("RESOURCE.M09", soundBankOf(100, {{14, Bytes(2'000'000)}}));
  game.data().setChunk("RESOURCE.I01", 4, Bytes(kScreenBytes, 101));
  game.data().set("RESOURCE.I02", Bytes(kScreenBytes, 102));
  game.data().setChunk("RESOURCE.I03", 0, Bytes(kSceneBytes, 103));
  game.at(kFilmStart + 4000, [] { EXPECT_EQ(boxOf(102), Common::Rect(0, 0, 640, 480)); });
  game.at(kFilmStart + 10'000, [&] {
    EXPECT_EQ(boxOf(103), Common::Rect(0, 200, 640, 480));
    EXPECT_TRUE(game.presentation().music().isPlaying());
  });
  // The key comes after the check at 10,000 ms, in the middle of the descent of 12,200, and must
  // end the scene at once.
  game.script().key(Common::kKeyReturn);
  EXPECT_NEAR(game.millisToPlay(), kFilmStart + 10'000, 20);
  EXPECT_TRUE(isDark());
  EXPECT_FALSE(game.presentation().music().isPlaying());
}

// Palettes of 767 and 769 bytes lie one byte to either side of the right size. Since a warning may
// go on with details, its beginning is compared, and the state has to stay where it was.
TEST(Opening, BadDataEndItWithAWarning) {
  const struct {
    uint16 scene;
    const char *file;
    int chunk;  // -1: the whole file
    Bytes data;
    const char *warning;
  } faults[] = {
      {9010, "RESOURCE.I01", 4, {}, "RESOURCE.I01 is missing required post-intro chunks"},
      {9010, "RESOURCE.I01", 3, Bytes(767), "RESOURCE.I01 has invalid I02 animation resources"},
      {9010, "RESOURCE.I01", 4, Bytes(9, 1), "RESOURCE.I01 chunk 4 has unknown I02 frame payload format: size=9"},
      {9010, "RESOURCE.I02", -1, Bytes(7), "RESOURCE.I02 has unexpected raw stream size: 7 "},
      {9010, "RESOURCE.I03", -1, Bytes(319), "RESOURCE.I03 is too small"},
      {9010, "RESOURCE.I03", 0, Bytes(600'000), "RESOURCE.I03 scene does not fit appended scene buffer"},
      {9010, "RESOURCE.I03", 1, Bytes(769), "RESOURCE.I03 palette is too large: 769"},
      {9050, "RESOURCE.I05", 34, {}, "RESOURCE.I05 is missing Stage 9050 chunk 34"},
      {9050, "RESOURCE.I08", 2, {}, "RESOURCE.I08 is missing Stage 9050 chunk 2"},
  };
  for (const auto &fault : faults) {
    StoryGame game(fault.scene);
    if (fault.chunk < 0)
      game.data().set(fault.file, fault.data);
    else
      game.data().setChunk(fault.file, fault.chunk, fault.data);
    game.script().skipping(true);
    if (String(fault.file) == "RESOURCE.I02") game.script().skipping(false);  // Enter would leave its frames unread
    EXPECT_FALSE(game.play()) << fault.warning;
    EXPECT_EQ(game.state().mainFlowState, fault.scene);
    const Array<String> warnings = game.takeWarnings();
    EXPECT_TRUE(!warnings.empty() && warnings[0].starts_with(fault.warning)) << fault.warning;
  }
}

TEST(Scene9050, ShowsItsPicturesInOrderWithOneInsertOrTwo) {
  constexpr int kRide = 60, kFinale = 70, kBlink = 80;
  for (int stride : {5, 6}) {
    StoryGame game(9050);
    std::map<int, Bytes> clips;
    for (int n = 0; n < 7; ++n) {
      // Each of the seven pictures sits at a multiple of the stride, with smaller clips filling
      // the chunks up to the next one. The limit of 40 cuts the last group short: with a stride of
      // 6 it starts at 36 and ends at 39.
      for (int chunk = 1; chunk < stride && n * stride + chunk < 40; ++chunk) clips[n * stride + chunk] = Bytes(768);
      clips[n * stride] = Bytes(kSceneBytes, n + 1);
    }
    clips[stride - 1] = countingStrip(10, {320, 240}, 100);
    game.data().set("RESOURCE.I05", chunkArchive(clips));
    game.data().setChunk("RESOURCE.I06", 1, Bytes(kSceneBytes, kRide));
    game.data().setChunk("RESOURCE.I07", 0, Bytes(kSceneBytes, kFinale));
    game.data().setChunk("RESOURCE.I08", 0, Bytes(kSceneBytes, kBlink));

    Array<int> expected = {kRide, 1};
    // The insert's ten frames run forwards and back again: 100 at n = 0, 109 at n = 9 and 100 once
    // more at n = 18.
    for (int n = 0; n < 19; ++n) expected.push_back(109 - std::abs(9 - n));
    expected.insert(expected.end(), {kBlink, 2, 3, kRide, 4, kBlink, 5, kRide, 6, 7, kFinale});
    Array<int> seen = coloursAt(game, {320, 240});
    seen.erase(std::remove(seen.begin() + 2, seen.end(), 1), seen.end());  // the first background, behind its insert
    EXPECT_EQ(seen, expected);
    EXPECT_EQ(game.state().mainFlowState, 9120);
  }
}

TEST(Scene9050, TheRideWaitsForTheReactionAlsoWithoutItsTheme) {
  // The reaction lasts as long as the music and 36 frames of 75 ms more, 5700 in all.
  constexpr uint32 kMusic = 3000, kReaction = kMusic + 36 * 75;
  const struct {
    Edition edition;
    bool theme;
    uint32 steps;
    int position;
  } rides[] = {{Edition::kFull, true, 383, 320}, {Edition::kFull, false, 383, 320}, {Edition::kFirst, true, 191, 64}};
  for (const auto &ride : rides) {
    StoryGame game(9050, ride.edition);
    // One byte a sample at 22,050 a second, so three seconds take 66,150 bytes.
    const Bytes music(kMusic * 22050 / 1000);
    game.data().set("RESOURCE.M09", soundBankOf(100, {{11, music}, {12, ride.theme ? music : Bytes()}}));
    Bytes picture(kSceneBytes);
    picture[240 * kSceneWidth + 500] = 200;
    game.data().setChunk("RESOURCE.I06", 1, picture);
    game.data().setChunk("RESOURCE.I05", 0, Bytes(kSceneBytes, 201));

    // 180 + 383 * 60 + 5700 = 28,860 for the full edition and 17,340 for the first.
    const uint32 end = kCurtain + ride.steps * 60 + kReaction;
    // The mark at column 500 shows how far the picture has moved: it is near 180 after 320 columns
    // and near 436 after 64. It must still be there 200 ms before the end, with or without the
    // theme.
    game.at(end - 200, [&] { EXPECT_NEAR(boxOf(200).left, 500 - ride.position, 16); });
    game.at(end + 500, [] { EXPECT_EQ(pixel(320, 240), 201); });
    game.visit();
    EXPECT_LE(game.takeWarnings().size(), ride.theme ? 0u : 1u);
  }
}

TEST(Scene9120, OverlaysComeAtItsFootAndTheMusicPlaysOn) {
  StoryGame game(9120);
  game.data().set("RESOURCE.M09", soundBankOf(100, {{12, Bytes(2'000'000)}}));
  for (uint8 chunk = 2; chunk <= 7; ++chunk) game.data().setChunk("RESOURCE.I12", chunk, dotAt({5, 460}, chunk));
  game.data().setChunk("RESOURCE.I12", 8, countingStrip(10, {5, 470}, 100));
  Array<int> seen = coloursAt(game, {5, 470});
  // Makes sure that there are entries beyond the six overlays and that the strip keeps changing.
  ASSERT_GT(seen.size(), 20u);
  EXPECT_EQ(Array<int>(seen.begin(), seen.begin() + 6), (Array<int>{2, 3, 4, 5, 6, 7}));
  // The order does not matter here, just that frames 5 to 9 of the strip come and the first five
  // do not.
  EXPECT_EQ(std::set(seen.begin() + 6, seen.end()), (std::set{105, 106, 107, 108, 109}));
  EXPECT_TRUE(game.engine().introMusic().isPlaying());
}

TEST(Scene9110, TwoTakeTurnsAndTheMusicEnds) {
  StoryGame game(9110);
  // Much longer than the scene, so it is the scene that has to stop the music, whereas 9120 must
  // let it play on.
  game.data().set("RESOURCE.M09", soundBankOf(100, {{12, Bytes(2'000'000)}}));
  game.watch();
  EXPECT_TRUE(game.play());
  EXPECT_EQ(game.said, "2/0 1/0 2/1 1/1 2/2");
  EXPECT_FALSE(game.engine().introMusic().isPlaying());
}

}  // namespace
}  // namespace Kestravel
