/*
 * Joins a verb, item names and connecting words into one caption, and keeps the finished caption
 * until it is drawn.
 */
#include "interface/hover_caption.h"

#include "interface/style.h"
#include "resources/game_strings.h"

namespace Kestravel {
namespace {

// Most names and connecting words bring a leading space of their own, but not all.
Common::String joinWords(std::initializer_list<std::string_view> words) {
  Common::String text;
  // Padding is trimmed before a single space is put between words, so " a", "" and " b" give "a
  // b": a blank word adds neither text nor a gap.
  for (const std::string_view padded : words) {
    const std::string_view word = trimSpaces(padded);
    if (!text.empty() && !word.empty()) text += ' ';
    text += word;
  }
  return text;
}

}  // namespace

Common::String composeCaption(const KestravelGameStrings &strings, uint8 strip, const Common::String &item) {
  // Only walking is left without a caption here; another verb with a blank item still shows the
  // verb alone.
  if (strip == kWalk && trimSpaces(item).empty()) return {};
  return joinWords({strings.action(strip), item});
}

Common::String composeRelationCaption(const KestravelGameStrings &strings, uint8 mode, const Common::String &first,
                                      const Common::String &second) {
  // Any mode but kGiveTo gets the wording for using.
  if (mode == kGiveTo) return joinWords({strings.action(kGive), first, strings.text("relationTo"), second});
  return joinWords({strings.action(kUse), first, strings.text("relationWith"), second});
}

void SceneHoverCaption::show(uint8 item, uint8 requestedStrip, const Common::String &text) {
  _item = item;
  _requestedStrip = requestedStrip;
  if (_text != text) _text = text;
}

void SceneHoverCaption::draw(Graphics::Surface &target, KestravelFont &font) const {
  drawCaptionLine(target, font, _text, Layout::kHoverCaptionY);
}

}  // namespace Kestravel
