// Bruno's room: the key's spot is there only for a moment, and the door that opens is the one Zuz stands at.
#include "graphics/indexed_surface.h"
#include "graphics/strip_sprite.h"
#include "tests/support/formats.h"
#include "tests/support/sample_first_game.h"
#include "tests/support/sample_furnished_room.h"
#include "tests/support/sample_scene.h"

namespace Kestravel {
namespace {

constexpr uint8 kKeySpot = 8, kBrunoChunk = 6, kBrunoFrames = 54;
constexpr uint8 kFirstWithKey = 29, kLastWithKey = 39;  // of the frames on which his machine shows the key

// The key's box is faint, but for the moment in which she can take it.
void paintKey(SampleGame::Chunks &chunks, SampleGame::Look look) {
  if (look == SampleGame::Look::kPlain) return;
  const FurnishedRoom room(*FirstSample::playableConfig(7060));
  Graphics::ManagedSurface picture = FirstSample::blank(kSceneWidth, kSceneHeight);
  std::ranges::copy(chunks[0], picture.bytes.begin());
  room.drawThing(picture, kKeySpot, false);
  chunks[0] = picture.bytes;

  Frames frames(kBrunoFrames, FirstSample::blank(kSceneWidth, kSceneHeight));
  for (uint8 n = 0; n < kBrunoFrames; ++n) {
    drawStripSpriteFrame(chunks[kBrunoChunk], kBrunoFrames, n, frames[n]);
    if (n >= kFirstWithKey && n <= kLastWithKey) room.drawThing(frames[n], kKeySpot);
  }
  chunks[kBrunoChunk] = stripSprite(frames, {});
}

const Registered<SampleScene> kBrunosRoom({
    .scene = 7060,
    .paint = paintKey,
    .handlers = {{kKeySpot, kTake, 312}, {5, kOpen, 307}},
});

}  // namespace
}  // namespace Kestravel
