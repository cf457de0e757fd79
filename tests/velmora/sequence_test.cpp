#include "velmora/film/sequence.h"

#include "tests/support/formats.h"
#include "tests/velmora/services.h"

namespace Kestravel::Velmora {
namespace {

using namespace film;
using Rows = Common::Array<FilmRow>;

constexpr uint32 kFrameTime = 40, kLineTime = 3000;

TEST(VelmoraFilmCuts, OneListGivesBothCuts) {
  const Film film{
      'B',
      {load(9), play(0, 28), speak(1, 0, 1).still2(29), play(100, 400).firstOnly(), play(100, 199).secondOnly(),
       play(200, 400, Run::kTwitch).cut2(0, 200, 3).secondOnly(), speak(1, 1, 1).stillFile2(0).portrait2(3), effect(20),
       play(500, 510).cut2(300, -1, 3), speak(1, 2, 5).still2(42), still(7).cut2(8), load(2), play(0, 5)}};

  EXPECT_EQ(cutFilm(film, false), (Rows{load(9), play(0, 28), speak(1, 0, 1), play(100, 400), speak(1, 1, 1),
                                        effect(20), play(500, 510), speak(1, 2, 5), still(7), load(2), play(0, 5)}));
  EXPECT_EQ(cutFilm(film, true),
            (Rows{load(9), play(0, 28), still(29), speak(1, 0, 1), play(100, 199), load(9, 3),
                  play(0, 200, Run::kTwitch), still(0, true), speak(1, 1, 3), effect(20), play(300, 510), load(9, 1),
                  still(42), speak(1, 2, 5), still(8), load(2), play(0, 5)}));
}

// Film 1 of letter B has 32 frames whose colour tells their number; its stills count from 32.
struct VelmoraSequenceTest : testing::Test, Services {
  using Run = Velmora::Run;  // not the test framework's

  VelmoraSequenceTest() {
    data->set("DATAVB01.001", numberedFilm(0));
    data->set("DATAVB01.002", numberedFilm(32));
    EXPECT_TRUE(texts.loadStage(kTextArchive, "test", 202));
  }

  static Bytes numberedFilm(unsigned first) {
    Frames frames;
    for (unsigned n = first; n < first + 32; ++n)
      frames.push_back(plainPicture(16, 16, Graphics::rgb565(n % 8 * 32 + 16, n / 8 * 32 + 16, 128)));
    return ::film(frames);
  }

  uint16 colourShown() {
    Graphics::ManagedSurface screen = plainPicture(kVelmoraScreenWidth, kVelmoraScreenHeight, 0);
    sequence.draw(screen);
    return pixelAt(screen, kVelmoraViewport.center());
  }
  unsigned frameShown() {
    const uint16 colour = colourShown();
    return (colour >> 13) + 8 * (colour >> 8 & 7);
  }

  void start(Rows rows, bool keepEffects = false) { sequence.start({'B', rows, keepEffects}, texts, now); }
  void pass(uint32 ms) { sequence.update(now += ms); }
  Common::String subtitle() const { return Common::toUtf8(sequence.subtitle()); }

  SceneTextStore texts;
  VelmoraSequence sequence{audio};
  uint32 now = 5000;
};

TEST_F(VelmoraSequenceTest, ARangePlaysByTheFilmsRateAndLoadingCostsNoFrames) {
  start({load(1), play(4, 9), wait(500), play(30)});
  pass(2000);
  EXPECT_EQ(frameShown(), 4u);
  pass(2 * kFrameTime);
  EXPECT_EQ(frameShown(), 6u);
  pass(20 * kFrameTime);
  pass(499);
  EXPECT_EQ(frameShown(), 9u);
  pass(1);
  EXPECT_EQ(frameShown(), 30u);
  pass(1);
  pass(2 * kFrameTime - 1);
  EXPECT_EQ(frameShown(), 31u);
  pass(1);
  EXPECT_FALSE(sequence.active());
  EXPECT_FALSE(sequence.skipped());
}

TEST_F(VelmoraSequenceTest, AFilmMayNameAnotherRateThanItsFiles) {
  sequence.start({.letter = 'B', .rows = {load(1), play()}, .frameRate = 24}, texts, now);
  pass(1);
  pass(1000);
  EXPECT_EQ(frameShown(), 24u);
}

TEST_F(VelmoraSequenceTest, TheSecondCutIsPlayedWhenItsFileExists) {
  const Rows rows{load(1), speak(1, 0).stillFile2(3), play(10, 12).cut2(20, 22)};
  start(rows);
  EXPECT_EQ(colourShown(), 0);
  pass(kLineTime);
  EXPECT_EQ(frameShown(), 10u);

  data->set("DATAVC00.000", {0});
  start(rows);
  EXPECT_EQ(frameShown(), 35u);
  pass(kLineTime);
  EXPECT_EQ(frameShown(), 20u);
}

TEST_F(VelmoraSequenceTest, RangesAndLinesWaitForEachOtherByMode) {
  const struct {
    Run run;
    uint16 last;
    uint32 skipLineAt, end;
  } cases[] = {
      {Run::kOnce, 9, 0, 400},
      {Run::kOnce, 9, 120, 400},
      {Run::kWhileSpeaking, 9, 1000, 1000},
      {Run::kWhileSpeaking, 9, 120, 120},
      {Run::kUntilSpoken, 9, 0, 400},
      {Run::kUntilSpoken, 9, 120, 120},
      {Run::kTwitch, 9, 120, 400},
      {Run::kTwitch, 0, 2000, 2000},
  };
  for (const auto &c : cases) {
    start({load(1), lines(1, 0), play(0, c.last, c.run)});
    pass(1);
    uint32 time = 0;
    while (sequence.active() && time < 10000) {
      time += kFrameTime;
      if (time == c.skipLineAt) sequence.skipSpeech();
      pass(kFrameTime);
    }
    EXPECT_EQ(time, c.end) << "row " << &c - cases;
  }
}

TEST_F(VelmoraSequenceTest, RangesRepeatWhileLinesAreSpoken) {
  start({load(1), lines(1, 0), play(8, 11, Run::kWhileSpeaking)});
  pass(1);
  pass(5 * kFrameTime);
  EXPECT_EQ(frameShown(), 9u);

  start({load(1), lines(1, 0, 19), play(8, 11, Run::kTwitch)});
  pass(1);
  pass(1000);
  unsigned tries = 0;
  for (; frameShown() == 11 && tries < 200; ++tries) pass(80);
  EXPECT_GT(tries, 0u);
  EXPECT_EQ(frameShown(), 10u) << "80 ms after the range began again";
}

TEST_F(VelmoraSequenceTest, LinesFollowEachOtherAndAClickEndsOnlyOne) {
  start({lines(2, 3, 5), waitSkip(), speak(4, 0)});
  EXPECT_EQ(subtitle(), "Line 2/3");
  pass(kLineTime);
  EXPECT_EQ(subtitle(), "Line 2/4");
  sequence.skipSpeech();
  pass(1);
  EXPECT_EQ(subtitle(), "Line 2/5");
  pass(10 * kLineTime);
  EXPECT_EQ(subtitle(), "");
  sequence.skipSpeech();
  pass(1);
  EXPECT_EQ(subtitle(), "Line 4/0");
}

TEST_F(VelmoraSequenceTest, PortraitsAndPicturesCoverTheFilm) {
  constexpr uint16 kClosed = 0x1111, kOpen = 0x2222, kPicture = 0x3333;
  data->set("DATAPB01.000", chunkArchive({{2, {1, 0, 1, 0, 0x11, 0x11, 0x22, 0x22}}}));
  data->setChunk("RESOURCE.000", 146, plainPicture(1024, 600, kPicture).bytes);
  start({load(1), still(5), speak(1, 0, 5, true), speak(1, 1, 5), speak(1, 2), picture(146), wait(1)});
  for (const uint16 mouth : {kClosed, kOpen}) {
    pass(100);
    EXPECT_EQ(colourShown(), mouth);
    pass(kLineTime);
  }
  EXPECT_EQ(frameShown(), 5u);
  pass(kLineTime);
  EXPECT_EQ(colourShown(), kPicture);
}

TEST_F(VelmoraSequenceTest, ASkippedFilmLeavesTheMusicItWouldEndWith) {
  const Rows rows{load(1),       loopMusic(11), speak(1, 0),           loopMusic(12), speak(1, 1),
                  loopMusic(13), speak(1, 2),   loopEffect(5, 255, 1), load(77),      play()};
  for (const unsigned linesHeard : {0, 1, 2}) {
    start(rows, true);
    for (unsigned i = 0; i < linesHeard; ++i) pass(kLineTime);
    if (linesHeard == 2) audio.stopMusic();  // a music row that has run does not run again
    sequence.skip();
    EXPECT_EQ(subtitle(), "");
    pass(0);
    EXPECT_FALSE(sequence.active());
    EXPECT_TRUE(sequence.skipped());
    EXPECT_EQ(audio.musicCue(), 13);
    EXPECT_EQ(audio.musicPlaying(), linesHeard < 2);
    EXPECT_FALSE(audio.effectPlaying(1));
  }
}

TEST_F(VelmoraSequenceTest, EffectsEndWithTheFilmUnlessKept) {
  for (const bool keep : {false, true}) {
    audio.playEffect(7, 255, 2, true);
    start({loopEffect(5, 255, 0), loopEffect(6, 255, 1), stopEffect(2), waitEffect(700)}, keep);
    EXPECT_EQ(audio.effectPlaying(2), keep);
    EXPECT_FALSE(audio.effectPlaying(1));
    pass(699);
    EXPECT_TRUE(sequence.active());
    pass(1);
    EXPECT_FALSE(sequence.active());
    EXPECT_EQ(audio.effectPlaying(0), keep);
  }
}

TEST_F(VelmoraSequenceTest, MissingDataAreFatal) {
  data->remove("DATAPB01.000");
  data->remove("DATAVB01.002");
  const std::pair<Rows, Common::String> cases[] = {
      {{load(77)}, "Cannot load Velmora film DATAVB77.001"},
      {{load(1), play(32, 40)}, "Cannot seek to Velmora film frame 32"},
      {{load(1), play(30, 40)}, "Cannot decode Velmora film frame 40"},
      {{load(1), still(0, true)}, "Cannot load Velmora film stills"},
      {{load(1), still(32)}, "Cannot load Velmora film still 32"},
      {{picture(3)}, "Cannot load Velmora image 3"},
      {{load(1), speak(1, 0, 1)}, "Cannot load Velmora film portraits"},
  };
  for (const auto &[rows, message] : cases) {
    try {
      start(rows);
      pass(1);
      pass(1000);
      ADD_FAILURE() << message;
    } catch (const Common::FatalError &error) {
      EXPECT_EQ(error.what(), message);
    }
  }
}

TEST_F(VelmoraSequenceTest, AMissingMuseumFilmWarnsAndIsOverAtOnce) {
  EXPECT_EQ(museumFilm(0).rows, (Rows{load(1), play()}));
  data->remove("DATAVD01.001");
  sequence.start(museumFilm(0), texts, now);
  pass(0);
  EXPECT_FALSE(sequence.active());
  EXPECT_EQ(system.warnings.size(), 1u);
}

}  // namespace
}  // namespace Kestravel::Velmora
