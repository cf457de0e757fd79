// The office of the opening and that after Zuz's capture.
#include "cutscenes/office.h"

#include <gtest/gtest.h>

#include "core/items.h"
#include "opening/office_walker.h"
#include "tests/support/first_game.h"
#include "tests/support/screen_probe.h"

namespace Kestravel {
namespace {

using namespace ScreenProbe;
using Transcript = Common::Array<Common::String>;

// Each thing of the office is one pixel in a column of its own; a sprite's colour is its frame plus 1.
enum Column : uint8 { kCloseUp, kMouth, kQuill, kDuz, kZuz, kPatch, kSecond };
// Gives the frame, or -1 where the pixel is 0 and the thing is not on the screen.
int shown(Column column) { return pixel(column, 0) - 1; }

// The archive is filled so that a whole picture can be read from a row of pixels. Each person's
// mouth strip has ten colours of its own, starting at 1, 11 and 21, and each palette is filled
// with one value, so a close-up with the wrong mouth or palette gives itself away.
struct Office : FirstGame {
  explicit Office(const ADGameDescription &edition = kEnglish) : FirstGame(edition) {
    setChunk(1, Bytes(kPaletteBytes, 1));
    setChunk(5, countingStrip(36, {kQuill, 0}));
    setChunk(9, countingStrip(60, {kSecond, 0}));
    setChunk(18, countingStrip(3, {kDuz, 0}));
    setChunk(19, countingStrip(6, {kZuz, 0}));
    for (int chunk : {16, 17}) setChunk(chunk, dot(kPatch, chunk));
    for (int person = 0; person < 3; ++person) {
      setChunk(10 + person, Bytes(kPaletteBytes, 10 + person));
      setChunk(13 + person, dot(kCloseUp, person));
      setChunk(20 + person, countingStrip(10, {kMouth, 0}, 1 + 10 * person));
    }
  }

  // Stores the value plus 1, since a pixel of 0 has to mean that nothing is there.
  static Bytes dot(Column column, int value) {
    Graphics::ManagedSurface picture(1, 1, Graphics::PixelFormat::createFormatCLUT8());
    picture.bytes[0] = 1 + value;
    return blockList(picture, {column, 0});
  }

  void setChunk(int chunk, Bytes bytes) { data().setChunk(kOfficeArchive, chunk, std::move(bytes)); }

  // Scene 9101 is played by its state number. The other scenes are looked up in the table of the
  // opening, so the number must be in it, and the state is set by hand for them.
  bool watch(uint16 number) {
    if (number == 9101) return play(number);
    state().mainFlowState = number;
    const auto row = std::ranges::find(openingScenes(), number, &OpeningScene::number);
    return play(*row->create(prepare()));
  }

  // Notes each line with the picture that it begins on, to the end of the scene.
  void listen() {
    // The condition never comes true, so it works as a recorder that looks on until the scene is
    // over. It has to be set up before the scene is played.
    script().until([this] {
      const SpeechOverlay &subtitle = scene<PresentationScene>().voice().subtitle();
      // Read before the test for a subtitle, so the hand is followed through silences too. While a
      // close-up hides the clock, the last value stays.
      if (shown(kSecond) >= 0) secondHand = shown(kSecond);
      if (!subtitle.shown()) return false;
      if (std::exchange(_line, subtitle.lines[0]) != subtitle.lines[0])
        transcript.push_back(_line.substr(_line.find(' ') + 1) + " " + voiceOf(subtitle) + ": " + picture());
      // Counts the frames on which the sum of the mouth's and Quill's frames differs from the one
      // before. It is not reached while no subtitle shows, so movement in silence does not count
      // as talking.
      talkingFrames += std::exchange(_mouths, shown(kMouth) + shown(kQuill)) != shown(kMouth) + shown(kQuill);
      return false;
    });
  }

  Transcript transcript;
  int secondHand = 0, talkingFrames = 0;

private:
  // The speaker is known by the subtitle's colour. The palette holds eight bits a channel, and
  // dividing by 4 brings them back to the six bits of Rgb6, so that 252 and 255 both give 63.
  // Palette entry 253 marks a voice from outside.
  static Common::String voiceOf(const SpeechOverlay &subtitle) {
    const byte *rgb = &OSystem::current().getPalette().rgb[3 * subtitle.colour];
    const Rgb6 colour = {uint8(rgb[0] / 4), uint8(rgb[1] / 4), uint8(rgb[2] / 4)};
    const char *name = colour == Rgb6{0, 38, 63}    ? "Quill"
                       : colour == Rgb6{63, 63, 63} ? "Duz"
                       : colour == Rgb6{63, 40, 50} ? "Zuz"
                                                    : "nobody";
    return Common::String(name) + (subtitle.colour == 253 ? " outside" : "");
  }

  // A close-up is looked for first, because it replaces the room. A mouth value of 23 belongs to
  // person 2, since 23 / 10 is 2, and 23 % 10 / 5 gives the 0 of "C0"; from 25 on it would be
  // "C1". In the room, Duz, Zuz and the patch are named just when they are there.
  static Common::String picture() {
    if (const int person = shown(kCloseUp); person >= 0) {
      EXPECT_EQ(red(1), 10 + person);
      EXPECT_EQ(shown(kMouth) / 10, person);
      return Common::format("close-up %c%d", 'A' + person, shown(kMouth) % 10 / 5);
    }
    EXPECT_EQ(red(1), 1);
    Common::String seen = Common::format("frame %d", shown(kQuill));
    if (shown(kDuz) >= 0) seen += Common::format(", Duz %d", shown(kDuz));
    if (shown(kZuz) >= 0) seen += Common::format(", Zuz %d", shown(kZuz));
    if (shown(kPatch) >= 0) seen += Common::format(", patch %d", shown(kPatch));
    return seen;
  }

  Common::String _line;
  int _mouths = 0;
};

// clang-format off
const Transcript kOpening = {
    "0/0 Quill: frame 13, patch 16",
    "0/1 Duz outside: frame 16, patch 16",
    "0/2 Quill: frame 16, patch 16",
    "0/3 Duz: close-up B0",
    "1/0 Quill: close-up A1",
    "1/1 Duz: close-up B0",
    "1/2 Quill: frame 23, Duz 0",
    "1/3 Duz: close-up B0",
    "1/4 Quill: close-up A1",
    "1/5 Duz: close-up B0",
    "1/6 Quill: frame 23, Duz 0",
    "1/7 Zuz outside: frame 16, Duz 2",
    "1/16 Zuz: close-up C0",
    "1/8 Duz: close-up B1",
    "1/17 Zuz: close-up C1",
    "1/9 Zuz: close-up C0",
    "1/10 Quill: close-up A0",
    "1/11 Duz: close-up B0",
    "1/12 Zuz: close-up C1",
    "1/13 Duz: close-up B1",
    "1/14 Quill: frame 16, Duz 2, Zuz 5",
    "1/15 Zuz: close-up C0",
};
// The first entry comes from the colours 24, 1 and 18, each of them one more than what is noted.
// By the last line the patch is gone, so the order in which the things vanish is tested as well.
const Transcript kAfterCapture = {
    "3/0 Quill: frame 23, Duz 0, patch 17",
    "3/1 Duz: close-up B0",
    "3/2 Quill: close-up A1",
    "3/3 Duz: close-up B0",
    "3/4 Quill: close-up A1",
    "3/5 Duz: close-up B0",
    "3/6 Quill: frame 16, Duz 0",
};
// clang-format on

struct Script {
  // For 9100 the next state is 9100 itself, as the scene leaves the state alone when it is played
  // by itself.
  uint16 scene, nextState;
  const Transcript &transcript;
  // The least length is exact but for the blinking, which may add up to blinkingMillis. With 0
  // there, the length must match to the millisecond.
  uint32 leastMillis, blinkingMillis;
  uint32 millisWithoutClock;  // curtains, close-ups and Zuz's walk
  int firstSecond;
};

class OfficeScript : public testing::TestWithParam<Script> {
protected:
  // Time is read from the game's own clock. However the scene ends, the screen must be dark, and
  // Duz's things must be given exactly when state 1000 was reached; a scene that is quit must not
  // give them.
  uint32 millisToEndIn(uint16 state) {
    const uint32 start = office.system().millis();
    EXPECT_TRUE(office.watch(script.scene));
    EXPECT_EQ(office.state().mainFlowState, state);
    EXPECT_EQ(office.state().flag(kDuzItemsGiven), state == 1000);
    EXPECT_TRUE(isDark());
    return office.system().millis() - start;
  }

  Office office;
  const Script &script = GetParam();
};

TEST_P(OfficeScript, PlaysToItsEnd) {
  office.listen();
  const uint32 millis = millisToEndIn(script.nextState);
  EXPECT_EQ(office.transcript, script.transcript);
  EXPECT_GE(millis, script.leastMillis);
  EXPECT_LE(millis, script.leastMillis + script.blinkingMillis);
  // The 22 lines of the opening need more than 88 changes, so a mouth that stands still through
  // its lines is noticed.
  EXPECT_GT(office.talkingFrames, 4 * std::ssize(script.transcript));
  // The clock stands still for millisWithoutClock. For 9101 that leaves 7450 - 4950 = 2500 ms, two
  // whole seconds, and 8 + 1 + 2 is 11. For 9100 at its shortest it is 26 seconds, which gives 59;
  // one second more wraps round to 0.
  EXPECT_EQ(office.secondHand, (script.firstSecond + 1 + (millis - script.millisWithoutClock) / 1000) % 60);
}

// The transcript holds the picture of each line too. It must equal that of the unhurried run, so
// figures whose walk is cut short have to stand at its end when the next line begins.
TEST_P(OfficeScript, EnterLosesNoLineAndLeavesNobodyHalfWay) {
  office.script().skipping(true);
  office.listen();
  EXPECT_LT(millisToEndIn(script.nextState), 2000u);
  EXPECT_EQ(office.transcript, script.transcript);
}

// Sound is looked for before the key as well; otherwise silence at the end would prove nothing.
// The scene has 50 ms left after the key at 1500 ms.
TEST_P(OfficeScript, EscapeEndsItInSilence) {
  office.data().set("RESOURCE.S09", soundBankOf(1000, {{11, Bytes(2)}, {17, Bytes(100, 100)}}));
  const auto isSilent = [this] {
    // One stereo frame is mixed, hence two samples, of which the first is looked at.
    std::array<int16, 2> sample;
    office.system().getMixer().mix(sample.data(), 1);
    return sample[0] == 0;
  };
  office.script().wait(1500).call([&] { EXPECT_FALSE(isSilent()); }).key(Common::kKeyEscape);
  EXPECT_LT(millisToEndIn(script.nextState), 1550u);
  EXPECT_TRUE(isSilent());
}

// At 3000 ms the scene is well under way, yet the state must still be its own number afterwards.
TEST_P(OfficeScript, QuitChangesNothing) {
  office.script().wait(3000).quit();
  EXPECT_LT(millisToEndIn(script.scene), 3050u);
}

INSTANTIATE_TEST_SUITE_P(, OfficeScript,
                         testing::Values(Script{9100, 9100, kOpening, 42'600, 1000, 16'050, 32},
                                         Script{9101, 1000, kAfterCapture, 7450, 0, 4950, 8}),
                         [](const auto &info) { return std::to_string(info.param.scene); });

// The game begins as Zuz with the inventory's flag cleared, so that each value checked below has
// to come from the scene, even though Escape is pressed at its start. Both editions set the
// suitcase's art page, but the demo alone has the suitcase in the inventory.
TEST(Office, DuzTakesOverAlsoWhenTheCurtainIsSkipped) {
  for (const ADGameDescription &edition : {FirstGame::kEnglish, FirstGame::kDemo}) {
    Office office(edition);
    office.beginAs(kOwnerZuz);
    office.state().flag(kInventoryChanged) = 0;
    office.script().key(Common::kKeyEscape);
    ASSERT_TRUE(office.watch(9101));

    const GameplayState &state = office.state();
    EXPECT_EQ(state.activeCharacter, kOwnerDuz);
    EXPECT_EQ(state.audioChapter, 9);
    EXPECT_EQ(state.flag(kInventoryChanged), 1);
    EXPECT_NE(state.inventories[kOwnerDuz].artPage[DuzItem::kSuitcase], kNoArtPage);
    EXPECT_EQ(state.hasInventoryItem(kOwnerDuz, DuzItem::kSuitcase), office.engine().isDemo());
  }
}

// One chunk is spoilt in each case, and the scene must refuse to start before a frame is shown. An
// empty chunk counts as missing. The sizes sit close to the limits: 1535 is one byte short of the
// footstep table, and 29 is not a multiple of the 28 bytes that a descriptor takes. Scene 9101
// warns under the number 9100.
TEST(Office, ShowsNothingWithBadData) {
  const struct {
    uint16 scene;
    int chunk;
    size_t size;
    const char *warning;
  } cases[] = {
      {9100, 4, 0, "is missing intro scene 9100 chunk 4"},
      {9100, 26, 0, "is missing intro scene 9100 chunk 26"},
      {9101, 17, 0, "is missing intro scene 9100 chunk 17"},
      {9100, 3, 1535, "chunk 3 is shorter than the scene footstep map"},
      {9100, 23, 160'001, "actor run chunk 23 is too large"},
      {9100, 24, 29, "actor descriptor chunk 24 has an invalid size"},
      {9100, 26, 14 * 28, "actor descriptor chunk 26 has too many descriptors"},
  };
  for (const auto &c : cases) {
    SCOPED_TRACE(c.warning);
    Office office;
    office.setChunk(c.chunk, Bytes(c.size));
    EXPECT_FALSE(office.watch(c.scene));
    EXPECT_EQ(office.takeWarnings(), Transcript{Common::String("RESOURCE.I10 ") + c.warning});
    EXPECT_EQ(office.state().mainFlowState, c.scene);
    EXPECT_EQ(office.system().framesShown, 0u);
  }
}

// Effects that do not exist tell by their warnings which floor a foot came down on.
TEST(Office, FootstepsSoundLikeTheFloorUnderThem) {
  Graphics::ManagedSurface floor(kSceneWidth, kSceneHeight, Graphics::PixelFormat::createFormatCLUT8());
  // The upper band has the value 1 and the lower one 2; the rows from 400 to 449 keep 0.
  floor.fillRect({0, 0, kSceneWidth, 400}, 1);
  floor.fillRect({0, 450, kSceneWidth, kSceneHeight}, 2);
  Bytes table(1536);
  // A floor value is looked up from entry 1280 on, so value 1 finds effect 21 and value 2 finds
  // effect 22.
  table[1281] = 21;
  table[1282] = 22;

  Office office;
  office.setChunk(2, fillRuns(floor));
  office.setChunk(3, table);
  office.setChunk(17, {});  // the opening does without it
  const auto hears = [&](const char *line) {
    return [&office, line] { return office.scene<PresentationScene>().voice().subtitle().lines == Transcript{line}; };
  };
  // Skipping is switched off for the stretches between 0/2 and 0/3 and between 1/7 and 1/16, so
  // the steps in them are heard at their normal pace. The quit keeps later walks out of the count.
  office.script().skipping(true).until(hears("Line 0/2")).skipping(false).until(hears("Line 0/3"));
  office.script().skipping(true).until(hears("Line 1/7")).skipping(false).until(hears("Line 1/16")).quit();
  ASSERT_TRUE(office.watch(9100));

  const Transcript warnings = office.takeWarnings();
  EXPECT_EQ(std::ranges::count(warnings, "Invalid RESOURCE.000 resident effect id 22"), 2) << "Duz, in one short line";
  EXPECT_EQ(std::ranges::count(warnings, "Invalid RESOURCE.000 resident effect id 21"), 5) << "half of Zuz's way";
}

TEST(OfficeWalker, GoesInStepsAndStopsAtTheEndOfHisWay) {
  // The way takes 4200 ms and is gone in steps of 60, so the first 50 ms move nothing and the next
  // 10 complete a step. It covers 583 * 60 / 4200 = 8.3 across and 67 * 60 / 4200 = 0.96 up; the
  // fractions are dropped, which gives 767 and leaves 468.
  OfficeWalker walker({23, 24, {775, 468}, {192, 401}, 4200});
  EXPECT_FALSE(walker.advance(50));
  EXPECT_TRUE(walker.advance(10));
  EXPECT_EQ(walker.position(), Common::Point(767, 468));
  // Far more time than the way needs must end exactly on its last point, after which no further
  // step is reported.
  EXPECT_TRUE(walker.advance(5000));
  EXPECT_EQ(walker.position(), Common::Point(192, 401));
  EXPECT_FALSE(walker.advance(60));
}

// The hands are counted in sixtieths of the dial, the hour hand too. It stays at 44 while the
// minute hand goes from 48 to 49, and moves to 45 as that goes from 49 to 50. The last case takes
// all three over the top at once.
TEST(OfficeClock, CarriesFromHandToHand) {
  using Hands = std::array<uint8, 3>;
  const std::pair<Hands, Hands> cases[] = {{{44, 45, 32}, {44, 45, 33}},
                                           {{44, 48, 59}, {44, 49, 0}},
                                           {{44, 49, 59}, {45, 50, 0}},
                                           {{59, 59, 59}, {0, 0, 0}}};
  for (const auto &[before, after] : cases) {
    OfficeClock clock = {before[0], before[1], before[2]};
    clock.tick();
    EXPECT_EQ((Hands{clock.hour, clock.minute, clock.second}), after);
  }
}

}  // namespace
}  // namespace Kestravel
