// A room whose chunks are cut off or altered is refused or played, and nothing else.
#include <gtest/gtest.h>

#include "tests/support/damage.h"
#include "tests/support/formats.h"
#include "tests/support/template_room.h"

namespace Kestravel {
namespace {

using Room = TemplateRoom;

// Reads the sound chunks out of an untouched room, to be copied and damaged one at a time. It must
// run before the test replaces the archive.
SampleGame::Chunks goodChunks(FirstGame &game) {
  Room room(game);
  EXPECT_TRUE(room.load());
  SampleGame::Chunks chunks = {{0, {1}}};  // the rest of the background is black
  for (int chunk = 1; chunk < Room::kMissingChunk; ++chunk) room.resources().loadVariableChunk(chunk, chunks[chunk]);
  return chunks;
}

// Returns a copy, because the screen itself changes with the next present.
Bytes screenOf(FirstGame &game) {
  const Graphics::Surface &screen = game.system().getScreen();
  return {screen.pixels, screen.pixels + screen.h * screen.pitch};
}

// Sends the room through clicks, steps, a clip, speech, an animation and an overlay, so that
// damage in any of the tested chunks can show. The walks jump to their end to save time.
void useEveryChunk(Room &room) {
  for (const Common::Point spot : {Room::kKey.center(), Room::kDoor.center(), Common::Point(400, 450)}) {
    room.handleLeftClick({.screenX = uint16(spot.x), .screenY = uint16(spot.y), .strip = kWalk});
    room.actor().jumpToEnd();
    room.actor().stopWalk();
    room.playActiveActorFootstep();
    room.drawPlayableComposite();
  }
  room.playSceneClip({.chunk = Room::kDeltaClipChunk, .frames = Room::kClipFrames, .millis = 1});
  room.startRealtimeSpeakerLine(Room::kKeeper, 1);
  room.playAnimationFrames(Room::kKeeper, AnimationFrameRange(5, 7, 1));
  room.runSceneOverlay(ActionOverlaySpec(Room::kReachChunk, 4, 1).restoreBaseBackground());
}

TEST(DamagedRoom, IsRefusedWithAWarningOrLeavesNoStalePixels) {
  FirstGame game;
  const SampleGame::Chunks good = goodChunks(game);
  int refused = 0, played = 0;
  for (const int chunk : {1, 2, 3, 4, 5, int(Room::kReachChunk), int(Room::kKeyChunk), int(Room::kDeltaClipChunk)}) {
    // Altered copies keep their place in a loadable archive, and cut off ones test the lengths.
    // Each gets a room of its own, so no state passes from one to the next.
    Common::Array<Bytes> copies = alteredCopies(good.at(chunk), 8);
    std::ranges::move(cutOffCopies(good.at(chunk), 4), std::back_inserter(copies));
    for (const Bytes &copy : copies) {
      SCOPED_TRACE(Common::format("chunk %d, copy %td", chunk, &copy - copies.data()));
      Room room(game);
      SampleGame::Chunks chunks = good;
      chunks[chunk] = copy;
      game.data().set("RESOURCE.C02", chunkArchive(chunks));

      const bool playable = room.playScript([&] {
        useEveryChunk(room);
        room.presentAnimationFrame();
        // This picture was built up by redrawing only what had changed. Invalidating the draw list
        // and the palette then forces a full redraw, and any difference is a pixel that the
        // partial drawing forgot.
        const Bytes mended = screenOf(game);
        room.surfaces().drawList().invalidate();
        room.invalidatePresentationPalette();
        room.presentAnimationFrame();
        EXPECT_TRUE(mended == screenOf(game));
      });
      const bool warned = !game.takeWarnings().empty();
      // A room may give up, but not silently. Taking the warnings also empties the list, so those
      // found here belong to this copy.
      EXPECT_TRUE(playable || warned);
      ++(playable ? played : refused);
    }
  }
  // Both counts guard the test itself: if all copies were refused, or none, the checks above would
  // prove little.
  EXPECT_GT(refused, 8);
  EXPECT_GT(played, 60);
}

}  // namespace
}  // namespace Kestravel
