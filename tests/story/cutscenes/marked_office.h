// An office in which the screen tells who is shown how, and the tests that each script played in it must pass.
#pragma once

#include "cutscenes/office.h"
#include "tests/story/story_game.h"

namespace Kestravel::MarkedOffice {

using namespace ScreenProbe;
using Transcript = Common::Array<Common::String>;

// Each thing of the office is one pixel in a column of its own; a sprite's colour is its frame plus 1.
enum Column : uint8 { kCloseUp, kMouth, kQuill, kDuz, kZuz, kPatch, kSecond };
// An untouched pixel is 0 and so gives -1, which the callers read as not shown; frame 0 is a pixel
// of 1.
inline int shown(Column column) { return pixel(column, 0) - 1; }

// Replaces the pictures of the office archive with marks, so that a test can read from single
// pixels who is shown and in which frame.
struct Office : StoryGame {
  explicit Office(uint16 number, Edition edition = Edition::kFull) : StoryGame(number, edition) {
    // The palettes are marked too: the office has 1 in all its parts and the close-ups 10, 11 and
    // 12, so red(1) tells which of them is in force.
    setChunk(1, Bytes(kPaletteBytes, 1));
    setChunk(5, countingStrip(36, {kQuill, 0}));
    setChunk(9, countingStrip(60, {kSecond, 0}));
    setChunk(18, countingStrip(3, {kDuz, 0}));
    setChunk(19, countingStrip(6, {kZuz, 0}));
    for (int chunk : {16, 17}) setChunk(chunk, dot(kPatch, chunk));
    // The mouths of one person take ten colours in a row, starting at 1, 11 and 21. Frame 7 of
    // person 1 is colour 18, which shown() turns into 17: person 17 / 10 = 1, frame 17 % 10 = 7.
    for (int person = 0; person < 3; ++person) {
      setChunk(10 + person, Bytes(kPaletteBytes, 10 + person));
      setChunk(13 + person, dot(kCloseUp, person));
      setChunk(20 + person, countingStrip(10, {kMouth, 0}, 1 + 10 * person));
    }
  }

  static Bytes dot(Column column, int value) { return dotAt({column, 0}, 1 + value); }

  void setChunk(int chunk, Bytes bytes) { data().setChunk(kOfficeArchive, chunk, std::move(bytes)); }

  // Notes each line with the picture that it begins on, to the end of the scene.
  void transcribe() {
    // The condition returns false on every path, so this step goes on watching to the end of the
    // scene. Steps added after it would not be reached.
    script().until([this] {
      const SpeechOverlay &subtitle = presentation().voice().subtitle();
      // The hand cannot be seen in a close-up, so its last visible place is kept.
      if (shown(kSecond) >= 0) secondHand = shown(kSecond);
      if (!subtitle.shown()) return false;
      // The exchange stores the new line and compares the old one with it, so a line is noted
      // once, together with the picture of its first moment.
      if (std::exchange(_line, subtitle.lines[0]) != subtitle.lines[0])
        transcript.push_back(_line.substr(_line.find(' ') + 1) + " " + voiceOf(subtitle) + ": " + picture());
      // Counts how often the sum of the two frames changes between looks, as a measure of how much
      // the mouths move.
      talkingFrames += std::exchange(_mouths, shown(kMouth) + shown(kQuill)) != shown(kMouth) + shown(kQuill);
      return false;
    });
  }

  Transcript transcript;
  int secondHand = 0, talkingFrames = 0;

private:
  static Common::String voiceOf(const SpeechOverlay &subtitle) {
    // The screen's palette has 8 bits for each part and the speakers' colours have 6. Dividing by
    // 4 brings them together: 255 becomes 63.
    const byte *rgb = &OSystem::current().getPalette().rgb[3 * subtitle.colour];
    const Rgb6 colour = {uint8(rgb[0] / 4), uint8(rgb[1] / 4), uint8(rgb[2] / 4)};
    const char *name = colour == Rgb6{0, 38, 63}    ? "Quill"
                       : colour == Rgb6{63, 63, 63} ? "Duz"
                       : colour == Rgb6{63, 40, 50} ? "Zuz"
                                                    : "nobody";
    return Common::String(name) + (subtitle.colour == 253 ? " outside" : "");
  }

  static Common::String picture() {
    // A close-up must come with its own palette and its own mouth. A mix of two persons fails
    // here, whatever the transcript says.
    if (const int person = shown(kCloseUp); person >= 0) {
      EXPECT_EQ(red(1), 10 + person);
      EXPECT_EQ(shown(kMouth) / 10, person);
      // Frames 0 to 4 of a mouth give 0 and frames 5 to 9 give 1, so the transcript does not
      // depend on the exact frame.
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

// What a scene must do when it is played without input. The transcript is held by reference, so
// the list has to outlive the tests.
struct Script {
  uint16 scene, nextState;
  const Transcript &transcript;
  uint32 leastMillis, blinkingMillis;
  uint32 millisWithoutClock;  // curtains, close-ups and Zuz's walk
  int firstSecond;
};

class OfficeScript : public testing::TestWithParam<Script> {
protected:
  uint32 millisToEndIn(uint16 state) {
    const uint32 millis = office.millisToPlay();
    EXPECT_EQ(office.state().mainFlowState, state);
    // The items may be handed over just when the scene leads on to 1000. With any other state the
    // flag must be clear.
    EXPECT_EQ(office.state().flag(kDuzItemsGiven), state == 1000);
    EXPECT_TRUE(isDark());
    return millis;
  }

  // The script has to be declared before the office, because members are initialised in this order
  // and the office takes its scene number from it.
  const Script &script = GetParam();
  Office office{script.scene};
};

}  // namespace Kestravel::MarkedOffice
