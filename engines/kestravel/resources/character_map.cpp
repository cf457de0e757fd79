/*
 * Makes the table that turns a character code into a glyph number. loadCharacterMap() tries the
 * known addresses in the game's executable and takes the first table that passes
 * isValidCharacterMap(). If the file won't open or no table passes, builtInCharacterMap() derives
 * one from kGlyphOrder.
 */
#include "resources/character_map.h"

#include <bitset>
#include <string_view>

#include "host/common/executable.h"
#include "host/common/log.h"
#include "resources/executable.h"

namespace Kestravel {
namespace {

constexpr uint32 kMapAddresses[] = {0x501540, 0x4fe60c, 0x503ff8};  // one for each known build

// The characters in the order of their glyphs, in the games' code page.
constexpr std::string_view kGlyphOrder =
    "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmn\244opqrstuvwxyz\240\202\241\242\2430123456789"
    "()-+=<>/\\,;.:\375\255!\250?\245[]#%@\374\354\200\207\205\212\215\225\227";
// Catches a lost or added glyph, which would shift those after it. An octal escape ends after
// three digits, so \2430 is two characters.
static_assert(kGlyphOrder.size() == 101);

bool isValidCharacterMap(const CharacterMap &map) {
  constexpr std::string_view kNeeded = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789.,!?";
  constexpr size_t kLeastDistinctGlyphs = 60;

  std::bitset<256> glyphs;
  for (const char character : kNeeded) glyphs.set(map[character]);
  // Of the 66 needed characters, up to six may share a glyph with another; none may be a space or
  // missing.
  return map[' '] == kSpaceGlyph && !glyphs[kSpaceGlyph] && !glyphs[kNoGlyph] && glyphs.count() >= kLeastDistinctGlyphs;
}

}  // namespace

CharacterMap builtInCharacterMap() {
  CharacterMap map;
  map.fill(kNoGlyph);
  map[' '] = kSpaceGlyph;
  // The position is the glyph number: A gets 0, B gets 1. The cast keeps codes above 127 from
  // becoming negative indices.
  for (size_t glyph = 0; glyph < kGlyphOrder.size(); ++glyph) map[byte(kGlyphOrder[glyph])] = byte(glyph);
  // Must follow the loop, which fills in the entry for '%'.
  for (const byte quotationMark : {240, 241}) map[quotationMark] = map['%'];  // the apostrophe's
  return map;
}

CharacterMap loadCharacterMap() {
  Common::WindowsExecutable executable;
  if (executable.open(kGameExecutable)) {
    CharacterMap map;
    for (const uint32 address : kMapAddresses)
      if (executable.readAt(address, map) && isValidCharacterMap(map)) return map;
  }
  debugC(1, kDebugResources, "Using built-in Kestravel font character map for %s", kGameExecutable);
  return builtInCharacterMap();
}

}  // namespace Kestravel
