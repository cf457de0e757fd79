/*
 * Turns a text into lines, places the block and draws it. Wrapping comes first, because placing
 * needs the number of lines and the width of the widest. The centre is stored in scene
 * coordinates, so drawing takes viewX off again and centres each line by its own width.
 */
#include "scene/speech/subtitle_layout.h"

#include "graphics/indexed_surface.h"
#include "resources/font.h"

namespace Kestravel {
namespace {

constexpr size_t kMostLines = 10;
constexpr int kLinePitch = KestravelFont::kHeight;

struct LineLimit {
  int characters, shrink;
};

// The shrink depends on the first length, so that no limit falls below 15 within ten lines: 42
// less 9 * 3, 33 less 9 * 2 and 24 less 9 * 1 all give 15. An anchor at 80 starts with 80 * 50 /
// 160 = 25 characters.
LineLimit firstLimit(int anchorX, SpeechOverlayWrapStyle style) {
  constexpr int kWidest = 50, kNarrowest = 24, kEdgeZone = 160;
  const int room = std::min({anchorX, kScreenWidth - anchorX, kEdgeZone});
  if (style == SpeechOverlayWrapStyle::kFixed) return {room == kEdgeZone ? kWidest : 36, 2};
  const int characters = std::max(room * kWidest / kEdgeZone, kNarrowest);
  return {characters, characters > 41 ? 3 : characters > 32 ? 2 : 1};
}

// Up to the last word that fits; a word that is too long by itself is cut.
size_t lineLength(std::string_view text, size_t limit) {
  if (text.size() <= limit) return text.size();
  // The search includes the place just after the limit, so a word that ends exactly there still
  // fits: "one two three" with a limit of 7 gives "one two".
  const size_t space = text.rfind(' ', limit);
  const size_t lastLetter = space == text.npos ? text.npos : text.find_last_not_of(' ', space);
  return lastLetter == text.npos ? limit : lastLetter + 1;
}

int lineWidth(const KestravelFont &font, const Common::String &line) {
  return font.isLoaded() ? font.getStringWidth(line) + KestravelFont::kGlyphMargin : 0;
}

Common::Array<Common::String> writtenLines(const Common::String &text) {
  Common::Array<Common::String> lines;
  for (size_t begin = 0; begin < text.size(); begin += lines.back().size() + 1)
    lines.push_back(text.substr(begin, text.find('\n', begin) - begin));
  return lines;
}

}  // namespace

Common::Array<Common::String> wrapSpeechOverlayText(const Common::String &text, int anchorX,
                                                    SpeechOverlayWrapStyle style) {
  if (style == SpeechOverlayWrapStyle::kAsWritten) return writtenLines(text);
  Common::Array<Common::String> lines;
  LineLimit limit = firstLimit(anchorX, style);
  for (std::string_view rest = text; !rest.empty() && lines.size() < kMostLines; limit.characters -= limit.shrink) {
    const size_t length = lineLength(rest, limit.characters);
    lines.emplace_back(rest.substr(0, length));
    // If only blanks remain, the search finds nothing and the minimum takes off the whole rest.
    // Text beyond the last permitted line is dropped.
    rest.remove_prefix(std::min(rest.find_first_not_of(' ', length), rest.size()));
  }
  return lines;
}

int speechOverlayWidth(const SpeechOverlay &overlay, const KestravelFont &font) {
  int width = 0;
  for (const Common::String &line : overlay.lines) width = std::max(width, lineWidth(font, line));
  return width;
}

void layoutSpeechOverlay(SpeechOverlay &overlay, int width, Common::Point anchor, int viewX) {
  constexpr int kLastColumn = kScreenWidth - 2;
  int left = anchor.x - viewX - width / 2;
  // A block of 200 around column 600 moves from 500 to 438, which puts its centre at 538. The left
  // edge is checked afterwards and so wins for a block that is too wide.
  if (left + width - 1 > kLastColumn) left = kLastColumn - width;
  left = std::max(left, 1);
  overlay.x = viewX + std::min(left + width / 2, kScreenWidth - 1);
  overlay.y = std::clamp(anchor.y - kLinePitch * int(overlay.lines.size()), 1, kScreenHeight - 1);
}

Common::Rect speechOverlayBounds(const SpeechOverlay &overlay) {
  if (!overlay.shown()) return {};
  // One line more: letters may hang below theirs.
  const int bottom = overlay.y + kLinePitch * int(overlay.lines.size() + 1);
  return {0, overlay.y, kScreenWidth, std::min(bottom, kScreenHeight)};
}

void drawSpeechOverlayText(const SpeechOverlay &overlay, KestravelFont &font, Graphics::Surface &screen, int viewX,
                           int viewY) {
  font.setShadowColor(0);
  int y = overlay.y - viewY;
  for (const Common::String &line : overlay.lines) {
    const int width = lineWidth(font, line);
    // The inner maximum keeps the upper bound from falling below 0 for a very wide line, which
    // std::clamp does not allow.
    const int x = std::clamp(overlay.x - width / 2 - viewX, 0, std::max(0, kScreenWidth - width));
    font.drawString(screen, line, x, y, width, overlay.colour);
    y += kLinePitch;
  }
}

}  // namespace Kestravel
