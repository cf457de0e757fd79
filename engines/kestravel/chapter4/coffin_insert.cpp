/*
 * Plays a cutscene that starts and ends in the room and shows a full-screen picture in between.
 * runCoffinInsertSequence checks and loads its data first, so a failure leaves the room and its
 * flags as they were. It then plays the opening frames of the actor chunk, hands over to
 * showExchange for the two clips, and sets the two flags while the screen is still black. The same
 * overlay player carries on with the closing frames once the room is revealed.
 */
#include "chapter4/coffin_insert.h"

#include "chapter4/needed_chunks.h"
#include "graphics/palette.h"

namespace Kestravel {
namespace {

constexpr uint8 kClipFrames = 23;
// Steps 0 to 10 hold the last frame, 22. Step 11 starts the clip at frame 0, so step n shows frame
// n - 11 up to step 33, and the rest hold 22 again.
constexpr uint8 kCoffinDeltaClipFrames[] = {22, 22, 22, 22, 22, 22, 22, 22, 22, 22, 22, 0,  1,  2,  3,
                                            4,  5,  6,  7,  8,  9,  10, 11, 12, 13, 14, 15, 16, 17, 18,
                                            19, 20, 21, 22, 22, 22, 22, 22, 22, 22, 22, 22, 22, 22};
constexpr uint8 kOwnColours = 176;  // the next one is black, the others stay the room's
constexpr int kViewX = 112;

void carryCoffin(PlayableScene &scene, uint8 chunk) {
  AnimationFrameRange frames(kCoffinDeltaClipFrames, 75);
  frames.unskippable().noFinalFrameDelay().soundAt(10, 4).soundAt(15, 5).soundAt(26, 4).soundAt(32, 5);
  for (int footstep : {12, 14, 19, 24, 28}) frames.residentSoundAt(footstep, 1);

  const auto draw = [&](uint8 frame) {
    scene.surfaces().drawList().paintClipFrame(scene.resources().chunk(chunk), kClipFrames, frame);
  };
  scene.playAnimationFrames(draw, frames);
}

void showExchange(PlayableScene &scene, const CoffinInsert &insert, const Graphics::Surface &picture,
                  std::span<const byte> ownColours) {
  const FullscreenTakeover takeover(scene);
  Common::Array<byte> palette = scene.surfaces().palette();
  // The target ends at 3 * 176 = 528 bytes, so a longer palette chunk cannot reach the black entry
  // or the room's colours behind it.
  copyWhatFits(ownColours, std::span(palette).first(3 * kOwnColours));
  setPaletteColour(palette, kOwnColours, {});

  scene.runCurtainClearToBlack();
  scene.view().fixAt(kViewX);
  scene.surfaces().paintScene().copyFrom(picture, 0, 0, kWholeScene);
  // The new colours are put in place behind the black curtain; set earlier, they would recolour
  // the room while it still showed.
  scene.surfaces().palette() = palette;
  scene.runCurtainRevealFromBlack();

  scene.cyclePalette({168, 175, 60});
  scene.waitSceneMillis(insert.pauseBefore, false);
  carryCoffin(scene, insert.firstClip);
  scene.waitSceneMillis(insert.pauseBetween, false);
  carryCoffin(scene, insert.secondClip);
  scene.cyclePalette({});
  scene.runCurtainClearToBlack();
}

}  // namespace

bool runCoffinInsertSequence(PlayableScene &scene, const CoffinInsert &insert) {
  if (!hasNeededChunks(
          scene, "coffin insert",
          {insert.actorChunk, insert.firstClip, insert.secondClip, insert.pictureChunk, insert.paletteChunk}))
    return false;
  IndexedSurfaceBuffer picture(kSceneBytes);
  Common::Array<byte> colours;
  if (!scene.resources().loadFixedChunk(insert.pictureChunk, picture.bytes()) ||
      !scene.resources().loadVariableChunk(insert.paletteChunk, colours)) {
    warning("%s failed to load the coffin insert framebuffer or palette", scene.debugName().c_str());
    return false;
  }

  ActionOverlayPlayer &duz = scene.overlay();
  duz.beginActorReplacement(insert.actorChunk, 4);
  scene.playAnimationFrames(duz, AnimationFrameRange(4, 75).unskippable().noFinalFrameDelay());
  showExchange(scene, insert, picture.surface(), colours);

  scene.sequence().commit(kCoffinsExchanged).commitAndShow(kWideCoffinPlaced);
  scene.runCurtainRevealFromBlack();
  scene.playAnimationFrames(duz, AnimationFrameRange(insert.lettingGo, 75).unskippable().noFinalFrameDelay());
  duz.finish();
  return true;
}

}  // namespace Kestravel
