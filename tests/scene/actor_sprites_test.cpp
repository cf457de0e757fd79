/*
 * Checks that a bank of actor sprites takes only well-formed data, and draws and lights the actor
 * from it. Most tests go through load, which packs a tiny bank into an archive, damages it on
 * request and lets ActorSpriteBank read it back. Body and head have one colour each, so counting
 * the pixels of a colour tells what was drawn. The last test needs no bank and works on bare
 * palettes.
 */
#include "scene/actor/actor_sprites.h"

#include <gtest/gtest.h>

#include "host/system/virtual_system.h"
#include "resources/resident_archive.h"
#include "tests/support/formats.h"
#include "tests/support/sample_game.h"

namespace Kestravel {
namespace {

Graphics::ManagedSurface block(int width, int height, byte colour) {
  Graphics::ManagedSurface picture(width, height, Graphics::PixelFormat::createFormatCLUT8());
  std::ranges::fill(picture.bytes, colour);
  return picture;
}

// A body of 4 x 4 in colour 1, and a head of 2 x 2 in colour 2; with one entry replaced, and cut short at its end.
bool load(ActorSpriteBank &sprites, int entry = 99, size_t size = 0, size_t cut = 0) {
  std::map<int, Bytes> entries = actorBank({block(4, 4, 1)}, {block(2, 2, 2)}, 0);
  entries[entry] = Bytes(size);
  Bytes file = residentArchive(entries);
  file.resize(file.size() - cut);
  const auto files = std::make_shared<SampleGame>();
  files->set(kResidentArchive, file);

  VirtualSystem system(files);
  ResidentArchive archive;
  const bool loaded = archive.open() && sprites.load(archive, ActorBank::kDuz, "Test");
  // A refusal gives exactly one warning and a success none. This is checked for each caller.
  EXPECT_EQ(system.warnings.size(), loaded ? 0u : 1u);
  return loaded;
}

TEST(ActorSprites, ABankIsRefusedBeyondItsLimits) {
  const struct {
    int entry;
    size_t size, cut;
    // Entries 0 and 5 may hold 160,000 bytes, 7 and 12 only 16,000, and one byte more is refused.
    // Entry 6 is too short with 27 bytes, and entry 13 is refused with 17. The last case loses the
    // final byte of the file itself.
    bool loads;
  } kCases[] = {{0, 160'000, 0, true}, {5, 160'001, 0, false}, {7, 16'000, 0, true}, {12, 16'001, 0, false},
                {6, 80 * 28, 0, true}, {6, 27, 0, false},      {13, 17, 0, false},   {13, 16, 1, false}};
  for (const auto &c : kCases) {
    ActorSpriteBank sprites;
    EXPECT_EQ(load(sprites, c.entry, c.size, c.cut), c.loads) << &c - kCases;
  }
}

TEST(ActorSprites, OtherBodiesAreTakenWholeOrNotAtAll) {
  const struct {
    int part;
    size_t size;
    bool taken;
  } kCases[] = {{0, 160'000, true}, {0, 160'001, false}, {5, 0, false}, {6, 27, false}};
  for (const auto &c : kCases) {
    ActorSpriteBank sprites;
    ASSERT_TRUE(load(sprites));
    std::map<int, Bytes> bank = actorBank({block(3, 3, 7)}, {block(1, 1, 8)}, 0);
    // Grows or shortens one part and leaves the others good, so a refusal is due to this part
    // alone.
    bank[c.part].resize(c.size);
    EXPECT_EQ(sprites.replaceBodies({bank[0], bank[1], bank[2], bank[3], bank[4], bank[5], bank[6]}), c.taken);

    Graphics::ManagedSurface picture = block(10, 10, 0);
    sprites.draw(Canvas(picture), {5, 5, kDown, 12}, {});
    // New bodies show as 3 x 3 pixels of colour 7. After a refusal the old 4 x 4 pixels of colour
    // 1 must all be there still.
    EXPECT_EQ(std::ranges::count(picture.bytes, c.taken ? 7 : 1), c.taken ? 9 : 16) << &c - kCases;
  }
}

TEST(ActorSprites, TheTalkingHeadReplacesTheTopOfTheBody) {
  ActorSpriteBank sprites;
  ASSERT_TRUE(load(sprites));
  const struct {
    ActorFigure figure;
    int bodyPixels, headPixels;
  } kCases[] = {
      {{5, 5, kUpLeft, 12}, 16, 0}, {{5, 5, kDown, 0, 4}, 8, 4}, {{5, 5, kDown, 13, 5}, 0, 0}, {{5, 5, 6, 0, 0}, 0, 0}};
  for (const auto &c : kCases) {
    Graphics::ManagedSurface picture = block(10, 10, 0);
    // Drawing is clipped to the bounds of the figure, so bounds that are too small would lower the
    // counts.
    sprites.draw(Canvas(picture).clippedTo(sprites.bounds(c.figure)), c.figure, {});
    EXPECT_EQ(std::ranges::count(picture.bytes, 1), c.bodyPixels) << &c - kCases;
    EXPECT_EQ(std::ranges::count(picture.bytes, 2), c.headPixels) << &c - kCases;
  }
}

TEST(ActorSprites, AZoneAddsASecondShadeToTheBrightness) {
  // The light table holds 21 brightness values and then 31 pairs for the zones, 83 bytes in all.
  // Brightness 21 and zone 31 lie just beyond its ends and change nothing.
  Bytes unlit(75), light(83);
  for (size_t i = 0; i < unlit.size(); ++i) unlit[i] = 10 + i / 3;
  light[1] = byte(-12);
  light[2] = 5;
  std::ranges::copy(Bytes{1, 20, 2, 60, 3, 20}, &light[21]);

  constexpr int kColours[] = {208, 209, 214, 220, 224, 232};
  const struct {
    uint8 brightness, zone;
    Bytes reds;
  } kCases[] = {{21, 31, {10, 11, 16, 22, 26, 34}},
                {1, 2, {0, 0, 4, 10, 14, 22}},
                {2, 0, {15, 16, 40, 36, 36, 39}},
                {0, 1, {10, 11, 16, 63, 26, 63}}};
  for (const auto &c : kCases) {
    Bytes palette(768), reds;
    relightActor(palette, unlit, light, c.brightness, c.zone);
    for (int colour : kColours) reds.push_back(palette[3 * colour]);
    EXPECT_EQ(reds, c.reds) << &c - kCases;
  }
}

}  // namespace
}  // namespace Kestravel
