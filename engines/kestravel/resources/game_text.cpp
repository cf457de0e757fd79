/*
 * Cuts texts out of tables of fixed-size rows and converts them between the games' one-byte codes
 * and Unicode. Both directions use kOwnCodes, which goes before the ordinary meaning of a code.
 */
#include "resources/game_text.h"

#include <algorithm>

namespace Kestravel {
namespace {

struct OwnCode {
  byte code;
  char32_t character;
};
constexpr OwnCode kOwnCodes[] = {{37, U'\''}, {240, U'\u201C'}, {241, U'\u201D'}};

std::optional<byte> codeOf(char32_t character) {
  // The own codes come first because the apostrophe is also plain ASCII and would otherwise be
  // returned as 39 instead of 37.
  for (const OwnCode &own : kOwnCodes)
    if (own.character == character) return own.code;
  if (character == U'\t' || character == U'\v' || (character >= U' ' && character <= U'~')) return byte(character);
  return std::nullopt;
}

}  // namespace

Common::String rowText(std::span<const byte> rows, uint32 rowSize, size_t row) {
  // Whole rows only: a shorter rest at the end of the table is no row. `rowSize` must not be 0.
  if (row >= rows.size() / rowSize) return {};
  const std::span<const byte> text = rows.subspan(row * rowSize, rowSize);
  return {text.begin(), std::find(text.begin(), text.end(), 0)};
}

Common::U32String gameTextToUnicode(const Common::String &text) {
  Common::U32String unicode = Common::decode(text, Common::CodePage::kDOS);
  for (size_t i = 0; i < text.size(); ++i)
    for (const OwnCode &own : kOwnCodes)
      if (byte(text[i]) == own.code) unicode[i] = own.character;
  return unicode;
}

std::optional<Common::String> unicodeToGameText(const Common::U32String &text) {
  Common::String encoded;
  for (const char32_t character : text) {
    const std::optional<byte> code = codeOf(character);
    if (!code) return std::nullopt;
    encoded += char(*code);
  }
  return encoded;
}

}  // namespace Kestravel
