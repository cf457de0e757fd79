/*
 * Checks the two steps that put a spoken text on the screen: breaking it into lines, then placing
 * the finished block. Wrapping is judged by line lengths, so a 1000-letter word without a break
 * shows the limits themselves. Placing is judged by the x and y written into the overlay.
 */
#include "scene/speech/subtitle_layout.h"

#include <gtest/gtest.h>

namespace Kestravel {
namespace {

using Style = SpeechOverlayWrapStyle;

TEST(SpeechOverlay, LinesGetShorterDownwardsAndNearAnEdge) {
  // At anchor 320 the limits begin 50, 47, 44. The sentence's first line stops at 47 characters
  // because " the" would make 51, and its second at 43 because " might" would make 49.
  const Common::String sentence =
      "I think this old lamp would look much better on the table next to the window, but the owner might not agree "
      "with me.";
  const Common::String word(1000, 'x');
  const struct {
    Common::String text;
    int anchor;
    Style style;
    Common::Array<size_t> lengths;
  } kCases[] = {
      {sentence, 320, Style::kEdgeScaled, {47, 43, 24}},
      {sentence, 40, Style::kEdgeScaled, {21, 22, 20, 19, 15, 14}},
      {word, 320, Style::kEdgeScaled, {50, 47, 44, 41, 38, 35, 32, 29, 26, 23}},
      {word.substr(0, 150), 160, Style::kFixed, {50, 48, 46, 6}},
      {word.substr(0, 75), 80, Style::kEdgeScaled, {25, 24, 23, 3}},
      {word.substr(0, 75), 520, Style::kEdgeScaled, {37, 35, 3}},
      {word.substr(0, 50), -30, Style::kEdgeScaled, {24, 23, 3}},
      {word.substr(0, 75), 0, Style::kFixed, {36, 34, 5}},
      {word.substr(0, 22) + "     end  ", 700, Style::kEdgeScaled, {22, 5}},
      {"", 320, Style::kEdgeScaled, {}},
  };
  for (const auto &c : kCases) {
    Common::Array<size_t> lengths;
    for (const Common::String &line : wrapSpeechOverlayText(c.text, c.anchor, c.style)) lengths.push_back(line.size());
    EXPECT_EQ(lengths, c.lengths) << &c - kCases;
  }
  EXPECT_EQ(wrapSpeechOverlayText(sentence, 320)[1], "the table next to the window, but the owner");
}

TEST(SpeechOverlay, EndsAtItsAnchorAndStaysInTheView) {
  // x is the middle of the block, in room coordinates. At width 300 the right limit is 638 - 150 =
  // 488, and in a view at 200 the left limit is 200 + 151 = 351. At width 700 the two limits
  // cross, and the left one wins.
  const struct {
    int width;
    Common::Point anchor;
    int viewX;
    Common::Point place;
  } kCases[] = {
      {300, {600, 300}, 0, {488, 240}},   {301, {600, 300}, 0, {487, 240}}, {300, {100, 300}, 0, {151, 240}},
      {300, {500, 300}, 200, {500, 240}}, {300, {0, 30}, 200, {351, 1}},    {700, {320, 900}, 0, {351, 479}},
  };
  for (const auto &c : kCases) {
    SpeechOverlay overlay{.lines = {"one", "two", "three"}};
    layoutSpeechOverlay(overlay, c.width, c.anchor, c.viewX);
    EXPECT_EQ(Common::Point(overlay.x, overlay.y), c.place) << &c - kCases;
  }
}

}  // namespace
}  // namespace Kestravel
