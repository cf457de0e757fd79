#include "chapter3/lab_interlude.h"

#include <algorithm>

#include "scene/playable_scene.h"

namespace Kestravel::LabInterlude {
namespace {

constexpr uint16 kLeftText = 33, kRightText = 34;
constexpr uint8 kTwoActorGestureLeftFrames[] = {0, 0, 0, 0, 5, 6, 7, 8, 9, 10};
constexpr uint8 kTwoActorGestureRightFrames[] = {5, 6, 7, 8, 8, 8, 8, 9, 10, 10};

bool loadPicture(PlayableScene &lab) {
  return lab.resources().loadFixedChunk(33, {lab.surfaces().paintBackground().pixels, kSceneBytes}) &&
         lab.resources().loadFixedChunk(34, lab.surfaces().palette());
}

void converse(PlayableScene &lab) {
  BlockingSequence steps = lab.sequence();
  steps.fadeFromBlack().speakerLine(kLeftOne, kLeftText).speakerLine(kRightOne, kRightText);
  steps.layerFrames(
      kLeftOne,
      AnimationFrameRange(kTwoActorGestureLeftFrames, 75).mappedLayerFrames(kRightOne, kTwoActorGestureRightFrames));

  lab.speaker(kLeftOne).restFrame = lab.speaker(kRightOne).restFrame = 11;
  steps.speakerLine(kLeftOne, kLeftText, 1).speakerLine(kRightOne, kRightText, 1);
  const auto leftOneFollows = [&](unsigned position) { lab.layers().setLayerFrame(kLeftOne, std::min(position, 26u)); };
  steps.layerFrames(kRightOne, AnimationFrameRange(16, 32, 75).callEveryFrame(leftOneFollows));
  lab.fadePaletteToBlack();
}

void cutAway(PlayableScene &lab) {
  const StillView roomsView(lab);
  lab.view().fixAt(16);
  lab.ambience().pause(true);
  for (uint8 layer : {kLeftOne, kRightOne}) lab.layers().showLayerAtFrame(layer, 0);
  converse(lab);
  for (uint8 layer : {kLeftOne, kRightOne}) lab.layers().setLayerVisible(layer, false);
  lab.ambience().pause(false);
}

}  // namespace

void play(PlayableScene &lab) {
  if (lab.animationPlaybackShouldStop()) return;
  const Common::Array<byte> roomsPalette = lab.surfaces().palette();
  lab.ambience().stopMusic();
  lab.ambience().channel(0).stop();
  lab.stopSound();
  lab.fadePaletteToBlack();

  if (loadPicture(lab)) cutAway(lab);

  lab.surfaces().palette() = roomsPalette;
  lab.sequence().framebufferPatch().fadeFromBlack();
}

bool isShowing(const PlayableScene &lab) { return lab.layers().layerVisible(kLeftOne); }

}  // namespace Kestravel::LabInterlude
