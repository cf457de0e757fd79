#include "tests/support/sample_second_resident.h"

#include "host/common/text.h"
#include "tests/support/sample_art.h"
#include "tests/support/sample_second_rooms.h"
#include "tests/support/sample_shack.h"
#include "tests/support/sample_sound.h"
#include "tests/support/sample_words.h"
#include "tests/support/velmora_formats.h"
#include "velmora/inventory/inventory.h"
#include "velmora/media/resident.h"
#include "velmora/media/strings.h"

namespace Kestravel::Velmora {
namespace {

using Look = SampleGame::Look;

// An actor model: 19 bodies for each direction, then 40 heads for each.
constexpr int kModels = 13, kDirections = 8, kCels = 19, kHeads = 40;
constexpr int kFigureWidth = 232, kFigureHeight = 455;
constexpr Common::Point kModelFeet{256, 479}, kFeet{kFigureWidth / 2, kModelFeet.y};

// A few pictures stand for all frames.
constexpr int kStrides[] = {0, 50, 87, 100, -50, -87, -100};
constexpr int kStrideOfCel[kCels] = {0, 1, 2, 3, 2, 1, 0, 4, 5, 6, 5, 4};
struct Face {
  int mouth, turn;
};
constexpr Face kFaces[] = {{0, 0}, {45, 0}, {100, 0}, {0, -45}, {0, 45}};
constexpr int kFaceOfHead[kHeads] = {0, 2, 2, 1, 2, 1, 1, 1, 1, 1, 2, 1, 3, 3, 3, 3, 3, 3, 0, 4, 4, 4, 4, 4, 4};

// For tests a post, without heads.
Bytes plainModel() {
  constexpr int kWidth = 16;
  Frames pictures(2, {kWidth, kFigureHeight, kVelmoraPixelFormat});
  pictures[0].fillRect(pictures[0].bounds(), Graphics::rgb565(255, 255, 255));
  Common::Array<int> order(kDirections * kCels, 0);
  order.resize(kDirections * (kCels + kHeads), 1);
  return spanAnimation(pictures, order, kModelFeet - Common::Point(kWidth / 2, kFigureHeight - 1));
}

Bytes labelledModel() {
  Frames pictures;
  const auto nextPicture = [&] {
    return SampleArt::Canvas(pictures.emplace_back(kFigureWidth, kFeet.y + 1, kVelmoraPixelFormat));
  };
  Common::Array<int> bodies, heads;
  for (int degrees = 0; degrees < 360; degrees += 360 / kDirections) {
    for (const int stride : kStrideOfCel) bodies.push_back(int(pictures.size()) + stride);
    for (const int stride : kStrides) {
      SampleArt::Canvas canvas = nextPicture();
      canvas.body(kFeet, kFigureHeight, degrees, stride);
      canvas.head(kFeet, kFigureHeight, degrees);
    }
    for (const int face : kFaceOfHead) heads.push_back(int(pictures.size()) + face);
    for (const Face &face : kFaces)
      nextPicture().head(kFeet, kFigureHeight, (degrees + face.turn + 360) % 360, face.mouth);
  }
  bodies.insert(bodies.end(), heads.begin(), heads.end());
  return spanAnimation(pictures, bodies, kModelFeet - kFeet);
}

// Each on a square of 64 pixels whose middle points: an arrow, a balloon for talking, four arrows for the exits.
Bytes pointers() {
  constexpr int kSide = 64, kTalk = 3, kFirstExit = 4;
  constexpr Common::Point kMiddle{kSide / 2, kSide / 2};
  constexpr Common::Point kTails[] = {{1, 1}, {-1, 1}, {-1, -1}, {1, -1}};
  Frames pictures(kFirstExit + std::size(kTails), {kSide, kSide, kVelmoraPixelFormat});
  const auto arrow = [&](int pointer, Common::Point tail, int length, SampleArt::Colour colour) {
    SampleArt::Canvas canvas(pictures[pointer]);
    for (const auto &[thickness, ink] : {std::pair{5, SampleArt::kBlack}, {3, colour}}) {
      canvas.line(kMiddle, kMiddle + Common::Point(tail.x * length, tail.y * length), thickness, ink);
      canvas.line(kMiddle, kMiddle + Common::Point(tail.x * length * 2 / 3, 0), thickness, ink);
      canvas.line(kMiddle, kMiddle + Common::Point(0, tail.y * length * 2 / 3), thickness, ink);
    }
  };
  arrow(0, kTails[0], 16, SampleArt::kWhite);
  for (int exit = 0; exit < int(std::size(kTails)); ++exit)
    arrow(kFirstExit + exit, kTails[exit], 24, SampleArt::kGold);

  SampleArt::Canvas balloon(pictures[kTalk]);
  const Common::Point centre = kMiddle + Common::Point(14, -14);
  for (const auto &[grown, ink] : {std::pair{1, SampleArt::kBlack}, {0, SampleArt::kWhite}}) {
    balloon.disc(centre, 13 + grown, ink);
    balloon.line(kMiddle, centre, 3 + 2 * grown, ink);
  }
  for (const int dx : {-7, 0, 7}) balloon.disc(centre + Common::Point(dx, 0), 2, SampleArt::kBlack);
  return stripSprite(pictures, {});
}

// Four shapes in eight colours, so that no two items of a chapter look alike.
void drawItem(SampleArt::Canvas canvas, int item, Common::Point middle) {
  constexpr SampleArt::Colour kColours[] = {SampleArt::kGold, SampleArt::kGreen, SampleArt::kShirt, SampleArt::kRed,
                                            SampleArt::kSkin, SampleArt::kSlate, SampleArt::kHair,  SampleArt::kWhite};
  constexpr int kRadius = 13;
  const SampleArt::Colour colour = kColours[item / 4 % std::size(kColours)];
  for (int y = -kRadius; y <= kRadius; ++y) {
    const int halves[] = {0, kRadius, kRadius - std::abs(y), (y + kRadius) / 2};  // disc, square, diamond, triangle
    const int half = halves[item % 4];
    canvas.fill(Common::Rect(-half, y, half + 1, y + 1).movedBy(middle.x, middle.y), colour);
  }
  if (item % 4 == 0) canvas.disc(middle, kRadius, colour);
  canvas.centredText(std::to_string(item), middle - Common::Point(0, 6), SampleArt::kBlack);
}

// "key" for the key to the clue, and "second part" for the second decoy part.
Common::Array<Common::String> shortName(const Common::String &name) {
  Common::Array<Common::String> words = Common::splitWords(name);
  const auto isLink = [](Common::String word) {
    word[0] = char(std::toupper(word[0]));
    return SampleWords::isLink(word);
  };
  words.erase(std::ranges::find_if(words, isLink), words.end());
  if (words.size() > 2) words.erase(words.begin() + 1, words.end() - 1);
  return words;
}

// Each has a look of its own above its name.
Bytes itemIcons(uint8 chapter) {
  constexpr int kSide = 60, kLineHeight = 10;
  constexpr size_t kLetters = kSide / SampleArt::kGlyphWidth;
  VelmoraStrings strings;
  strings.load(Common::Language::kEnglish);
  VelmoraSaveState story;
  VelmoraInventory inventory(strings, story);
  inventory.startChapter(chapter);

  Frames pictures(inventory.iconCount(), {kSide, kSide, kVelmoraPixelFormat});
  for (uint8 icon = 1; icon < pictures.size(); ++icon) {
    Common::String name = chapter == velmoraChapterOf(kVelmoraShack) ? shackItemName(icon) : "";
    if (name.empty()) name = Common::toUtf8(inventory.name(icon));
    Common::Array<Common::String> words = shortName(name);

    SampleArt::Canvas canvas(pictures[icon]);
    drawItem(canvas, icon, {kSide / 2, 17});
    for (int y = kSide - kLineHeight * int(words.size()) - 4; Common::String & word : words) {
      if (word.ends_with("'s")) word.resize(word.size() - 2);
      if (word.size() > kLetters) word = word.substr(0, kLetters - 1) + ".";
      canvas.centredText(word, {kSide / 2, y}, SampleArt::kWhite);
      y += kLineHeight;
    }
  }
  return stripSprite(pictures, {});
}

Bytes creditsStrip(Look look) {
  constexpr int kWidth = 400, kLeastRows = 600, kLineHeight = 90;
  constexpr const char *kLines[] = {"Velmora",        "on sample data", "", "Every picture,",
                                    "line and sound", "is made up.",    "", "Thank you",
                                    "for playing."};
  if (look == Look::kPlain) return samplePicture({kWidth, kLeastRows}, {}, {}, look);
  Graphics::ManagedSurface strip(kWidth, kLeastRows + kLineHeight * int(std::size(kLines)), kVelmoraPixelFormat);
  for (int y = kLeastRows / 2; const char *line : kLines) {
    SampleArt::Canvas(strip).centredText(line, {kWidth / 2, y}, SampleArt::kGold, 3);
    y += kLineHeight;
  }
  return std::move(strip.bytes);
}

}  // namespace

SampleGame::Chunks sampleResidentEntries(Look look) {
  SampleGame::Chunks entries;
  for (const int picture : {146, 147, 151}) {
    entries[picture] = samplePicture({1024, 600}, {}, {}, look);
  }
  entries[resident::kCreditsStrip] = creditsStrip(look);
  for (uint32 action = resident::kActorActions; action < resident::kActorModels; ++action)
    entries[action] = kVelmoraFiller;

  const Bytes figure = look == Look::kPlain ? plainModel() : labelledModel();
  for (int model = 0; model < kModels; ++model) entries[resident::kActorModels + model] = figure;
  for (uint32 step = resident::kFootsteps; step < resident::kPointerClick; ++step) {
    entries[step] = softTone(look, 60, step % 2 ? 98 : 110, 2);
  }
  entries[resident::kPointerClick] = softTone(look, 20, 880, 2);
  if (look == Look::kPlain) return entries;
  entries[resident::kPointers] = pointers();
  for (uint8 chapter = 1; chapter <= kVelmoraLastChapter; ++chapter)
    entries[resident::kItemIcons + chapter] = itemIcons(chapter);
  return entries;
}

}  // namespace Kestravel::Velmora
