// The sprite formats beside SDL's blits of the same pictures, and the cost of an upload when nothing changed.
#include <SDL.h>

#include "graphics/actor_runs.h"
#include "graphics/present.h"
#include "graphics/strip_sprite.h"
#include "host/system/virtual_system.h"
#include "tests/benchmarks/baseline.h"
#include "tests/support/formats.h"
#include "tests/support/sample_art.h"

namespace Kestravel {
namespace {

constexpr int kWidth = 120, kHeight = 240, kFrames = 13;
constexpr Common::Point kPlace = {301, 100};

// A walk of the sample figure, and the room that it is drawn into.
struct Walk {
  Walk() {
    for (int frame = 0; frame < kFrames; ++frame) {
      auto &picture = frames.emplace_back(kWidth, kHeight, Graphics::PixelFormat::createFormatCLUT8());
      SampleArt::Canvas art(picture);
      // The last argument runs from -100 in frame 0 to 92 in frame 12, in steps of 16.
      art.body({kWidth / 2, kHeight - 1}, kHeight, 90, 16 * frame - 100);
      art.head({kWidth / 2, kHeight - 1}, kHeight, 90);
      // Index 0 is transparent, so the other bytes are the pixels that a blit has to write.
      opaquePixels += picture.bytes.size() - std::count(picture.bytes.begin(), picture.bytes.end(), 0);
    }
  }

  template <class Draw>
  void measure(benchmark::State &state, Draw draw) {
    // An opaque pixel is one byte, so the unit is a memcpy of just the pixels that one pass over
    // the 13 frames writes.
    measureAgainstMemcpy(state, opaquePixels, [&] {
      for (int frame = 0; frame < kFrames; ++frame) draw(frame);
    });
    // Multiplied by the iterations and divided by the time, this becomes opaque pixels per second.
    state.counters["pixels"] = benchmark::Counter(double(opaquePixels), benchmark::Counter::kIsIterationInvariantRate);

    // The plain way to the same picture, outside the measured time. The frames lie on top of each
    // other and the room is not cleared between them: at each place the last opaque pixel wins, so
    // one pass gives the same result as many.
    IndexedSurfaceBuffer expected(kSceneBytes);
    for (const auto &frame : frames)
      for (int y = 0; y < kHeight; ++y)
        for (int x = 0; x < kWidth; ++x)
          if (const byte pixel = *frame.getBasePtr(x, y))
            *expected.surface().getBasePtr(kPlace.x + x, kPlace.y + y) = pixel;
    if (std::memcmp(room.data(), expected.data(), kSceneBytes) != 0) state.SkipWithError("the picture is wrong");
  }

  Frames frames;
  size_t opaquePixels = 0;
  IndexedSurfaceBuffer room{kSceneBytes};
};

void spritesAsStrip(benchmark::State &state) {
  Walk walk;
  // The place goes into the strip itself, which is why the drawing call below names none.
  const Bytes strip = stripSprite(walk.frames, kPlace);
  walk.measure(state, [&](int frame) { drawStripSpriteFrame(strip, kFrames, frame, walk.room.surface()); });
}
BENCHMARK(spritesAsStrip);

void spritesAsActor(benchmark::State &state, bool depthTest) {
  Walk walk;
  auto bank = actorBank(walk.frames, {}, 0);
  const Bytes &runs = bank[0];
  const auto descriptors = readBodyDescriptors(bank[6]);
  const IndexedSurfaceBuffer map(kSceneBytes);
  const uint16 thresholds[] = {0};
  // The depth test may cost time but must hide no pixel, because measure() expects the same
  // picture with and without it.
  const ActorDepthTest depth(map.surface(), Bytes(256), thresholds, 1);
  // An actor is placed by his hotspot, so it is added to bring the corner of the picture to
  // kPlace. The hotspot of the first frame serves for the whole walk.
  const ActorPlacement placement = {.position = kPlace + descriptors[0].hotspot, .depth = depthTest ? &depth : nullptr};
  walk.measure(state,
               [&](int frame) { drawActorSpriteFrame(runs, descriptors[frame], placement, walk.room.surface()); });
}
BENCHMARK_CAPTURE(spritesAsActor, plain, false);
BENCHMARK_CAPTURE(spritesAsActor, depthTest, true);

using SdlSurface = std::unique_ptr<SDL_Surface, decltype(&SDL_FreeSurface)>;

// The view shares the pixels of `surface`, which must outlive it. Freeing the view leaves them
// alone.
SdlSurface sdlViewOf(const Graphics::Surface &surface) {
  return {SDL_CreateRGBSurfaceWithFormatFrom(surface.pixels, surface.w, surface.h, 8, surface.pitch,
                                             SDL_PIXELFORMAT_INDEX8),
          SDL_FreeSurface};
}

void spritesBySdl(benchmark::State &state, bool runLength) {
  Walk walk;
  const SdlSurface room = sdlViewOf(walk.room.surface());
  Common::Array<SdlSurface> sprites;
  for (const auto &frame : walk.frames) {
    SDL_Surface *sprite = sprites.emplace_back(sdlViewOf(frame)).get();
    // With one palette on both sides, SDL can copy the indices as they are and need not search for
    // matching colours.
    SDL_SetSurfacePalette(sprite, room->format->palette);
    SDL_SetColorKey(sprite, SDL_TRUE, 0);
    SDL_SetSurfaceRLE(sprite, runLength);
  }
  walk.measure(state, [&](int frame) {
    // SDL reads only the corner and writes the clipped rectangle back, so each blit gets a fresh
    // one.
    SDL_Rect place = {kPlace.x, kPlace.y};
    SDL_BlitSurface(sprites[frame].get(), nullptr, room.get(), &place);
  });
}
BENCHMARK_CAPTURE(spritesBySdl, colourKey, false);
BENCHMARK_CAPTURE(spritesBySdl, runLength, true);

// `area` is what the caller says may have changed; the "uploads" are those that reached the system.
void uploadOfAnUnchangedFrame(benchmark::State &state, Common::Rect area) {
  VirtualSystem system;
  system.initGraphics(kScreenWidth, kScreenHeight, Graphics::PixelFormat::createFormatCLUT8());
  IndexedSurfaceBuffer room(kSceneBytes);
  room.clear(1);
  // 63 is the highest value that six bits hold.
  const Bytes colours(kPaletteBytes, 63);
  Palette6Bit palette;
  // The first upload does change the picture. It comes before the version is noted, so that the
  // counter tells of the loop alone.
  presentIndexedFrame(room.surface(), colours, palette);

  const uint32 version = system.pictureVersion();
  measureAgainstMemcpy(state, kScreenWidth * kScreenHeight, [&] {
    palette.uploadFrom6Bit(colours);
    uploadScreen(room.surface(), {}, area);
  });
  state.counters["uploads"] = system.pictureVersion() - version;
}
// With an empty area the caller vouches that nothing changed; with the whole screen, that is left
// to the upload to find out.
BENCHMARK_CAPTURE(uploadOfAnUnchangedFrame, knownToBe, Common::Rect());
BENCHMARK_CAPTURE(uploadOfAnUnchangedFrame, foundToBe, kWholeScreen);

}  // namespace
}  // namespace Kestravel
