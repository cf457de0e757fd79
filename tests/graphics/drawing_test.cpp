#include <gtest/gtest.h>

#include <numeric>

#include "graphics/actor_runs.h"
#include "graphics/block_list.h"
#include "graphics/delta_clip.h"
#include "graphics/strip_sprite.h"
#include "tests/support/damage.h"
#include "tests/support/formats.h"
#include "tests/support/typed_picture.h"

namespace Kestravel {
namespace {

using Common::Rect;
constexpr char kBlank[] = "----|----|----";

// The same little picture, "ab.c|.de." at (1, 1), by hand in each format.
const Bytes kBlocks = {3, 0, 1, 0, 1, 0, 2, 0, 'a', 'b', 4, 0, 1, 0, 1, 0, 'c', 2, 0, 2, 0, 2, 0, 'd', 'e'};
const Bytes kStrip = {0, 0, 0,   0,   1, 0, 4, 0, 1, 0,   2, 0, 3, 0, 1, 0,   1,
                      0, 2, 'a', 'b', 4, 0, 1, 0, 1, 'c', 2, 0, 2, 0, 2, 'd', 'e'};
const Bytes kClip = {0, 0, 0, 0, 1, 0, 2, 0, 2, 1, 0, 2, 'a', 'b', 4, 0, 0, 'c', 1, 1, 2, 0, 2, 'd', 'e'};
const Bytes kActor = {0, 0, 2, 'a', 'b', 3, 0, 1, 'c', 1, 1, 2, 'd', 'e'};
const ActorSpriteDescriptor kActorFrame = {.imageRunCount = 3, .hotspot = {4, 5}};

struct Format {
  const char *name;
  const Bytes &data;
  Rect (*draw)(const Bytes &data, Canvas canvas);
};
const Format kFormats[] = {
    {"block list", kBlocks, [](const Bytes &data, Canvas canvas) { return drawResourceBlockList(data, canvas); }},
    {"strip sprite", kStrip, [](const Bytes &data, Canvas canvas) { return drawStripSpriteFrame(data, 1, 0, canvas); }},
    {"actor", kActor,
     [](const Bytes &data, Canvas canvas) {
       return drawActorSpriteFrame(data, kActorFrame, {{5, 6}}, canvas).touched;
     }},
    {"delta clip", kClip,
     [](const Bytes &data, Canvas canvas) {
       Rect touched;
       drawResourceDeltaClipFrame(data, 1, 0, canvas, &touched);
       return touched;
     }},
};

TEST(Drawing, EveryFormatIsMovedAndClippedAlike) {
  const struct {
    Common::Point offset;
    Rect clip;
    const char *picture;
    Rect touched;
  } cases[] = {
      {{0, 0}, {0, 0, 9, 9}, "----|-ab-|--de", {1, 1, 4, 3}},
      {{1, 0}, {0, 0, 9, 9}, "----|--ab|---d", {2, 1, 4, 3}},
      {{-2, -1}, {-9, -9, 9, 9}, "b-c-|de--|----", {0, 0, 3, 2}},
      {{0, -2}, {0, 0, 9, 9}, "--de|----|----", {2, 0, 4, 1}},
      {{0, 1}, {0, 0, 9, 9}, "----|----|-ab-", {1, 2, 3, 3}},
      {{0, 0}, {2, 0, 3, 9}, "----|--b-|--d-", {2, 1, 3, 3}},
      {{4, 0}, {0, 0, 9, 9}, kBlank, {}},
  };
  for (const Format &format : kFormats) {
    for (const auto &[offset, clip, picture, touched] : cases) {
      auto target = typedPicture(kBlank);
      EXPECT_EQ(format.draw(format.data, Canvas(target).movedBy(offset.x, offset.y).clippedTo(clip)), touched)
          << format.name;
      EXPECT_EQ(pictureText(target), picture) << format.name;
    }
  }
}

TEST(Drawing, BoundsAreThoseOfTheRuns) {
  EXPECT_EQ(blockListBounds(kBlocks), Rect(1, 1, 5, 3));
  EXPECT_EQ(stripSpriteBounds(stripSprite({typedPicture("....|.ab.")}, {3, 4}), 1, 0), Rect(4, 5, 6, 6));
  EXPECT_EQ(actorSpriteBounds(kActor, kActorFrame, {0, 0}), Rect(-4, -5, 0, -3));
}

TEST(Drawing, CutOffDataDrawTheirWholeRuns) {
  for (const Format &format : kFormats) {
    Common::Array<Common::String> stages;
    for (size_t size = 0; size < format.data.size(); ++size) {
      auto target = typedPicture("-----|-----|-----");
      format.draw({format.data.begin(), format.data.begin() + size}, target);
      if (stages.empty() || stages.back() != pictureText(target)) stages.push_back(pictureText(target));
    }
    EXPECT_EQ(stages, (Common::Array<Common::String>{"-----|-----|-----", "-----|-ab--|-----", "-----|-ab-c|-----"}))
        << format.name;
  }
}

TEST(Drawing, DamagedDataChangeNothingOutsideTheBoxTheyReport) {
  for (const Format &format : kFormats) {
    for (const Bytes &data : alteredCopies(format.data)) {
      auto target = typedPicture(kBlank);
      const Rect touched = format.draw(data, Canvas(target).clippedTo({1, 0, 4, 2}));
      EXPECT_TRUE(touched.isEmpty() || (touched.left >= 1 && touched.bottom <= 2));
      target.fillRect(touched, '-');
      EXPECT_EQ(pictureText(target), kBlank) << format.name;
    }
  }
}

TEST(Drawing, TheWritersMakeTheSameBytesAndAlsoTwoBytePixels) {
  EXPECT_EQ(blockList(typedPicture("ab.c|.de."), {1, 1}), kBlocks);
  EXPECT_EQ(stripSprite({typedPicture("ab.c|.de.")}, {1, 1}), kStrip);

  auto target = typedPicture(kBlank, 2);
  drawResourceBlockList(blockList(typedPicture("abc.d", 2), {0, 0}), Canvas(target).movedBy(-1, 0));
  const Bytes strip = stripSprite({typedPicture("x", 2), typedPicture("e.fg", 2)}, {1, 2});
  drawStripSpriteFrame(strip, 2, 1, target);
  EXPECT_EQ(pictureText(target), "bc-d|----|-e-f");
}

TEST(Drawing, AStripFrameIsRestoredByItsStoredBox) {
  const Bytes strip = stripSprite({typedPicture("a.|.."), typedPicture("bcd")}, {1, 0});
  const auto background = typedPicture("123|456|789");
  auto target = typedPicture(kBlank);
  EXPECT_EQ(drawStripSpriteFrame(strip, 2, 2, target), Rect());
  EXPECT_EQ(restoreSpriteBackground(strip, 2, 0, background, Canvas(target).movedBy(0, 1)), Rect(1, 1, 3, 3));
  restoreSpriteBackground(strip, 2, 1, background, target);
  EXPECT_EQ(pictureText(target), "-23-|-56-|-89-");
}

TEST(Drawing, SingleRunsStayInsideBothSurfaces) {
  const auto source = typedPicture("123|456");
  auto target = typedPicture(kBlank);
  copySurfaceRun(source, target, 0, 1, 9);
  copySurfaceRun(source, target, 1, -1, 9);
  copySurfaceRun(source, target, 2, 0, 9);
  clearSurfaceRun(target, 2, 2, 9);
  EXPECT_EQ(pictureText(target), "-23-|----|--..");
}

TEST(Drawing, DeltaFramesBuildOnEachOther) {
  const Frames frames = {typedPicture("aaaa|.bc."), typedPicture("aaaa|.bd."), typedPicture("a..a|ebdf")};
  const Bytes clip = deltaClip(frames);
  auto target = typedPicture("....|....");
  for (uint32 frame = 0; frame < 3; ++frame) {
    EXPECT_TRUE(drawResourceDeltaClipFrame(clip, 3, frame, target));
    EXPECT_EQ(pictureText(target), pictureText(frames[frame]));
  }
  EXPECT_FALSE(drawResourceDeltaClipFrame(clip, 3, 3, target));
  EXPECT_FALSE(drawResourceDeltaClipFrame(clip, 900, 0, target));

  const auto cutOff = std::span(clip).first(clip.size() - 1);
  auto firstRowOnly = typedPicture("....");
  EXPECT_FALSE(drawResourceDeltaClipFrame(cutOff, 3, 2, target));
  EXPECT_TRUE(drawResourceDeltaClipFrame(cutOff, 3, 2, firstRowOnly));
}

struct ActorDrawing : testing::Test {
  static constexpr int kFacing = 4, kBodies = 6, kHeadRuns = 7, kHeads = 13;

  ActorDrawing() {
    const char shadow = char(kActorShadow);
    bank = actorBank({typedPicture(Common::format(".h.|bbb|%cf%c", shadow, shadow))}, {typedPicture("HHH")}, 0);
    std::iota(darker.begin(), darker.end(), 0);
    darker['-'] = '=';
  }

  DrawnActor drawBody(const ActorPlacement &placement) {
    return drawActorSpriteFrame(bank[kFacing], readBodyDescriptors(bank[kBodies]).at(kFacing * 13 + 12), placement,
                                target);
  }

  std::map<int, Bytes> bank;
  Bytes darker = Bytes(256);
  Graphics::ManagedSurface target = typedPicture(kBlank);
};

TEST_F(ActorDrawing, AHeadReplacesTheTopOfTheBodyAndTheShadowDarkens) {
  const auto head = readHeadDescriptors(bank[kHeads]).at(kFacing * 5 + 4);
  const DrawnActor drawn = drawActorSpriteFrame(bank[kHeadRuns + kFacing], head, {{2, 2}}, target);
  EXPECT_EQ(drawBody({{2, 2}, drawn.lastRow, darker}).touched, Rect(1, 1, 4, 3));
  EXPECT_EQ(pictureText(target), "-HHH|-bbb|-=f=");
}

TEST_F(ActorDrawing, AShortShadowTableCastsNoShadowAndUnseenRowsStillCount) {
  drawBody({.position = {0, 1}, .shadows = std::span(darker).first(255)});
  EXPECT_EQ(pictureText(target), "bb--|f---|----");
  EXPECT_EQ(drawBody({{0, 500}}).lastRow, 500);
}

TEST_F(ActorDrawing, RegionsAtOrBelowTheFeetHideImageAndShadow) {
  Bytes classes(256);
  classes['e'] = 1;  // level with the feet
  classes['u'] = 2;  // has no threshold
  const uint16 thresholds[] = {1, 2};
  const auto map = typedPicture("..u|.e.|.e.");
  const ActorDepthTest depth(map, classes, thresholds, 2);
  drawBody({.position = {2, 2}, .shadows = darker, .depth = &depth});
  EXPECT_EQ(pictureText(target), "----|--b-|--f-");
  drawBody({.position = {1, 2}, .shadows = darker, .depth = &depth});
  EXPECT_EQ(pictureText(target), "-h--|b-b-|=-f-");
}

TEST(Drawing, DescriptorsHaveSignedHotspotsInWideFields) {
  const Bytes record = {1, 1, 0, 0, 2, 0, 0, 0, 3, 0, 0, 0, 0xFE, 0xFF, 9, 9, 5, 0, 9, 9, 9, 9, 9, 9, 9, 9, 9, 9, 7};
  const auto descriptors = readBodyDescriptors(record);
  ASSERT_EQ(descriptors.size(), 1u);
  const auto [offset, imageRuns, shadowRuns, hotspot] = descriptors[0];
  EXPECT_EQ(std::tuple(offset, imageRuns, shadowRuns, hotspot), std::tuple(257u, 2u, 3u, Common::Point(-2, 5)));
}

}  // namespace
}  // namespace Kestravel
