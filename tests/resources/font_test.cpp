/*
 * Checks the bitmap font, from its tables in the resident archive to the pixels drawn, and the map
 * from characters to glyph numbers. The fixture builds a font of three glyphs, which the map gives
 * to A, B and C. Tests damage the entries or the finished archive before they call load. Pictures
 * are compared as text, one letter for each pixel.
 */
#include "resources/font.h"

#include "resources/executable.h"
#include "resources/resident_archive.h"
#include "tests/support/damage.h"
#include "tests/support/game_files.h"
#include "tests/support/typed_picture.h"

namespace Kestravel {
namespace {

struct GameFont : GameFilesTest {
  Common::String drawn(const Common::String &text, int x, int y) {
    auto target = typedPicture("--------------|--------------");
    font.setShadowColor('s');
    for (const char character : text) {
      font.drawChar(target, byte(character), x, y, 'i');
      // The advance is two less than the glyph's width, so neighbours overlap: A is four wide and
      // moves on by two.
      x += font.getCharWidth(byte(character));
    }
    return pictureText(target);
  }

  std::map<int, Bytes> entries =
      bitmapFont({typedPicture("\1\2\3\4|.\1.."), typedPicture("\1"), typedPicture("\1...........")});
  KestravelFont font;
};

TEST_F(GameFont, DrawsInkAndShadowOfOverlappingGlyphs) {
  files->set(kResidentArchive, residentArchive(entries));
  EXPECT_EQ(font.getStringWidth("A "), 0);
  ASSERT_TRUE(font.load());
  // A gives 2 and the space 8. B is one pixel wide and gives 0 rather than -1, and Z has no glyph
  // in this font.
  EXPECT_EQ(font.getStringWidth("A BZ"), 10);
  EXPECT_EQ(font.getMaxCharWidth(), 10);
  // Pixel value 1 is ink, 2 and 3 are shadow, and 4 draws nothing.
  EXPECT_EQ(drawn("AA A", 0, 0), "isiss-------is|-i-i---------i");
  EXPECT_EQ(drawn("A", -1, 1), "--------------|ss------------");
}

TEST_F(GameFont, LowersGlyphsAndSkipsThoseWithoutPixels) {
  // Byte 2 of the second five-byte glyph record lowers B by one row.
  entries[45][5 + 2] = 1;
  // C now lacks its last pixel. B advances by 0, so C would have put ink in the top left corner,
  // which stays empty.
  entries[44].pop_back();
  files->set(kResidentArchive, residentArchive(entries));
  ASSERT_TRUE(font.load());
  EXPECT_EQ(drawn("BC", 0, 0), "--------------|i-------------");
}

TEST_F(GameFont, DoesNotLoadFromADamagedArchive) {
  EXPECT_FALSE(font.load());
  EXPECT_EQ(takeWarnings(), Texts{"Failed to open RESOURCE.000 for Kestravel font"});

  Common::Array<Bytes> damaged = cutOffCopies(residentArchive(entries));
  // Must come after the cut copies are made from the intact entries. Twelve bytes are too few for
  // three records of five.
  entries[45].resize(12);
  damaged.push_back(residentArchive(entries));
  for (const Bytes &file : damaged) {
    files->set(kResidentArchive, file);
    EXPECT_FALSE(font.load());
    EXPECT_EQ(takeWarnings(), Texts{file.size() <= 800 ? "RESOURCE.000 is too small for Kestravel font tables"
                                                       : "RESOURCE.000 has invalid Kestravel font table bounds"});
  }
}

TEST_F(GameFont, HasABuiltInCharacterMap) {
  const CharacterMap map = builtInCharacterMap();
  Bytes glyphs;
  // An octal escape takes at most three digits, so \2020 is the character \202 and then a 0.
  for (const byte character : textBytes(" Zn\244oz\240\2020(\\.\255!?%\360\361@\354\200\227\""))
    glyphs.push_back(map[character]);
  EXPECT_EQ(glyphs,
            (Bytes{254, 25, 39, 40, 41, 52, 53, 54, 58, 68, 76, 79, 82, 83, 85, 90, 90, 90, 91, 93, 94, 100, 255}));
}

TEST_F(GameFont, TakesTheFirstSensibleCharacterMapOfTheExecutable) {
  const auto changed = [](const Common::String &characters, byte glyph) {
    CharacterMap map = builtInCharacterMap();
    for (const char character : characters) map[character] = glyph;
    return map;
  };
  // Seven characters may share a glyph; with eight the map is refused. The change also tells this
  // map from the built-in one.
  const CharacterMap sensible = changed("0123456", 200);
  for (const CharacterMap &first : {changed(" ", 1), changed("?", kNoGlyph), changed("01234567", 200)}) {
    constexpr uint32 kFirstTried = 0x501540, kSecondTried = 0x4fe60c;
    Bytes data(sensible.begin(), sensible.end());
    // Pads the data so that the next map lands exactly on the address tried first.
    data.resize(kFirstTried - kSecondTried);
    data.insert(data.end(), first.begin(), first.end());
    files->set(kGameExecutable, windowsProgram(kSecondTried, data));
    EXPECT_EQ(loadCharacterMap(), sensible);
  }
  files->set(kGameExecutable, textBytes("MZ"));
  EXPECT_EQ(loadCharacterMap(), builtInCharacterMap());
}

}  // namespace
}  // namespace Kestravel
