// The first sample game's RESOURCE.000: figures, their colours, the font, the inventory tables and the footsteps.
#include <cmath>
#include <numbers>

#include "core/gameplay_state.h"
#include "core/items.h"
#include "interface/style.h"
#include "resources/character_map.h"
#include "resources/game_text.h"
#include "scene/scene_config.h"
#include "tests/support/formats.h"
#include "tests/support/sample_art.h"
#include "tests/support/sample_first_game.h"
#include "tests/support/sample_sound.h"

using namespace Kestravel;
using FirstSample::blank;
using Look = SampleGame::Look;

namespace {

constexpr int kFacingDegrees[] = {0, 45, 90, 180, 270, 315};
constexpr int kWalkCels = 12, kMouths[] = {0, 40, 100, 70, 20};

int figureHeight(ActorBank bank) {
  if (bank == ActorBank::kDuzSmall) return 120;
  return bank == ActorBank::kDuzSmallest ? 80 : 160;
}

// For a height of 160 the picture is 82 by 161, with the feet at its bottom centre. The shadow
// goes in first, so that the body covers it.
Graphics::ManagedSurface body(ActorBank bank, int degrees, int cel) {
  const int height = figureHeight(bank);
  Graphics::ManagedSurface picture = blank(height / 2 + 2, height + 1);
  picture.fillRect({picture.w / 4, height - 4, picture.w * 3 / 4, height + 1}, kActorShadow);

  SampleArt::Canvas canvas(picture);
  // Cel 0 stands still; the others follow one sine wave, with the widest steps at cel 3 (100) and
  // cel 9 (-100).
  const int stride = cel == 0 ? 0 : int(100 * std::sin(2 * std::numbers::pi * cel / kWalkCels));
  canvas.body({picture.w / 2, height}, height, degrees, stride);
  canvas.head({picture.w / 2, height}, height, degrees);
  // The banks differ in shirt colour alone, so it is swapped in the finished picture instead of
  // being passed to the canvas.
  if (bank == ActorBank::kZuz) std::ranges::replace(picture.bytes, byte(SampleArt::kShirt), byte(SampleArt::kRed));
  return picture;
}

// Uses the same width and the same feet point as body(), although that point lies below this
// picture, which is a quarter as high. Thus the head lands exactly where the body's own head is,
// and can be laid over it.
Graphics::ManagedSurface head(ActorBank bank, int degrees, int mouth) {
  const int height = figureHeight(bank);
  Graphics::ManagedSurface picture = blank(height / 2 + 2, height / 4);
  SampleArt::Canvas(picture).head({picture.w / 2, height}, height, degrees, mouth);
  return picture;
}

Graphics::ManagedSurface block(int width, int height, SampleArt::Colour colour) {
  Graphics::ManagedSurface picture = blank(width, height);
  picture.fillRect({0, 0, width, height}, colour);
  return picture;
}

// Colours 208 to 255: those of the panels and of the subtitles.
Bytes actorPalette(Rgb6 ownLines) {
  constexpr int kFirst = 208, kOthersLines = 251, kOwnLines = 253;
  Bytes palette(768);
  // Goes first, because the two subtitle colours must replace whatever it puts at 251 and 253.
  applyInterfaceColours(palette);
  std::ranges::copy(Bytes{63, 63, 63}, &palette[3 * kOthersLines]);
  std::ranges::copy(Bytes{ownLines.red, ownLines.green, ownLines.blue}, &palette[3 * kOwnLines]);
  // Only the tail is stored: 48 colours, or 144 bytes, from byte 624 on.
  return {palette.begin() + 3 * kFirst, palette.end()};
}

// Strokes grow to the right, unless that would close a gap.
bool hasBoldInk(char32_t letter, int x, int y) {
  const auto ink = [&](int column) {
    return column >= 0 && column < SampleArt::kGlyphWidth && SampleArt::glyphHasInk(letter, column, y);
  };
  // With ink in columns 2 and 4, column 3 stays open; with ink in column 2 alone, column 3 is
  // filled and the stroke becomes two wide.
  return ink(x) || (ink(x - 1) && !ink(x + 1));
}

// The letter in ink, with a border of shadow.
Graphics::ManagedSurface glyph(char32_t letter) {
  constexpr int kTop = 4, kInk = 1, kShadow = 2;
  Graphics::ManagedSurface picture = blank(SampleArt::kGlyphWidth + 3, kTop + SampleArt::kGlyphHeight + 1);
  // The whole shadow is laid down before any ink. In a single pass, the 3 by 3 shadow of one dot
  // would cover the ink of its neighbours.
  for (int border : {1, 0}) {
    for (int y = 0; y < SampleArt::kGlyphHeight; ++y) {
      // Runs one column past the grid, where the rightmost stroke may still grow.
      for (int x = 0; x <= SampleArt::kGlyphWidth; ++x) {
        if (!hasBoldInk(letter, x, y)) continue;
        const Common::Rect dot(1 + x - border, kTop + y - border, 2 + x + border, kTop + y + 1 + border);
        picture.fillRect(dot, border ? kShadow : kInk);
      }
    }
  }
  return picture;
}

SampleGame::Chunks font() {
  const CharacterMap map = builtInCharacterMap();
  Frames glyphs;
  for (size_t code = 0; code < map.size(); ++code) {
    if (map[code] == kNoGlyph || map[code] == kSpaceGlyph) continue;
    // The gaps get a blank pixel, so each glyph number up to the highest has a picture even if no
    // letter is drawn for it.
    if (map[code] >= glyphs.size()) glyphs.resize(map[code] + 1, blank(1, 1));
    const char32_t letter = gameTextToUnicode(Common::String(1, char(code)))[0];
    if (letter < 256) glyphs[map[code]] = glyph(letter);  // quotation marks look like the apostrophe
  }
  return bitmapFont(glyphs);
}

constexpr uint16 kBeginsRelation = 1, kUsesGasBalloon = 178, kDescribes = 230, kRefuses = 231;

uint16 inventoryHandler(int item, int verb) {
  // Must come before the general case for kUse, which would otherwise catch the balloon too.
  if (item == DuzItem::kGasBalloon && verb == kUse) return kUsesGasBalloon;
  if (verb == kUse || verb == kGive) return kBeginsRelation;
  return verb == kLook ? kDescribes : kRefuses;
}

// For each owner: a row of handlers per item, one for each verb from kWalk to kGive, then a
// refusal for all the item pairs. The order of the loops is the layout of the table, with 16 bits
// per handler.
Bytes actionTables() {
  constexpr unsigned kItemIds = GameplayState::kItemIds;
  Common::WriteStream out;
  for (int owner = kOwnerDuz; owner <= kOwnerZuz; ++owner) {
    for (unsigned item = 0; item < kItemIds; ++item) {
      for (int verb = kWalk; verb <= kGive; ++verb) out.writeUint16LE(inventoryHandler(item, verb));
    }
    for (unsigned pair = 0; pair < 2 * kItemIds * kItemIds; ++pair) out.writeUint16LE(kRefuses);
  }
  return out.bytes();
}

SampleGame::Chunks makeEntries(Look look) {
  SampleGame::Chunks entries = font();
  for (ActorBank bank : {ActorBank::kDuz, ActorBank::kDuzSmall, ActorBank::kDuzSmallest, ActorBank::kZuz}) {
    entries.merge(FirstSample::figureBank(look, int(bank)));
  }
  entries[50] = actionTables();
  // This palette and the next differ only in colour 253, that of the figure's own lines.
  entries[51] = actorPalette({63, 58, 24});
  entries[66] = actorPalette({63, 46, 54});
  for (int effect = 85; effect <= 98; ++effect) entries[effect] = softTone(look, 60, 110, 2);
  return entries;
}

}  // namespace

namespace FirstSample {

// The plain look gets one body and one head. Otherwise there are 6 facings of 13 cels, or 78
// bodies, and 30 heads, stored facing by facing: cel 2 of the fourth facing is body 3 * 13 + 2 =
// 41.
SampleGame::Chunks figureBank(Look look, int firstEntry) {
  if (look == Look::kPlain)
    return actorBank({block(8, 16, SampleArt::kShirt)}, {block(8, 4, SampleArt::kSkin)}, firstEntry);

  Frames bodies, heads;
  for (int degrees : kFacingDegrees) {
    for (int cel = 0; cel <= kWalkCels; ++cel) bodies.push_back(body(ActorBank(firstEntry), degrees, cel));
    for (int mouth : kMouths) heads.push_back(head(ActorBank(firstEntry), degrees, mouth));
  }
  return actorBank(bodies, heads, firstEntry);
}

Bytes talkingPerson(int frameCount, Common::Point feet) {
  constexpr int kHeight = 120, kWidth = 70;
  constexpr Common::Point kFeet = {kWidth / 2, kHeight};
  Frames frames(frameCount, blank(kWidth, kHeight + 1));
  for (int n = 0; n < frameCount; ++n) {
    SampleArt::Canvas(frames[n]).body(kFeet, kHeight, 180);
    // The mouth runs through 0, 50, 100 and starts again with every third frame.
    SampleArt::Canvas(frames[n]).head(kFeet, kHeight, 180, n % 3 * 50);
    std::ranges::replace(frames[n].bytes, byte(SampleArt::kShirt), byte(SampleArt::kGreen));
  }
  // The strip is placed by its top left corner: feet at (320, 330) put it at (285, 210).
  return stripSprite(frames, feet - kFeet);
}

void provideResidentArchive(SampleGame &game, Look look) {
  const auto entries = [look] {
    if (look == Look::kLabelled) return makeEntries(look);
    // Built on the first call and copied afterwards; the labelled entries are made anew each time.
    static const SampleGame::Chunks plain = makeEntries(look);  // every test needs them
    return plain;
  };
  game.provideChunks("RESOURCE.000", entries, [](const SampleGame::Chunks &all) { return residentArchive(all); });
}

}  // namespace FirstSample
