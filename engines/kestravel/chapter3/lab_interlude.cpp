#include "chapter3/lab_interlude.h"

#include <algorithm>

#include "scene/playable_scene.h"

namespace Kestravel::LabInterlude {
namespace {

constexpr uint16 kLeftText = 33, kRightText = 34;

bool loadPicture(PlayableScene &lab) {
  return lab.resources().loadFixedChunk(33, {lab.surfaces().paintBackground().pixels, kSceneBytes}) &&
         lab.resources().loadFixedChunk(34, lab.surfaces().palette());
}

void converse(PlayableScene &lab) {
  using namespace BanquetGuests;
  BlockingSequence steps = lab.sequence();
  steps.fadeFromBlack().sayAs(kLeftGuest, kLeftText).sayAs(kRightGuest, kRightText);
  steps.layerFrames(kLeftGuest, AnimationFrameRange(kLeftGesture, 75).mappedLayerFrames(kRightGuest, kRightGesture));

  lab.speaker(kLeftGuest).restFrame = lab.speaker(kRightGuest).restFrame = kPosed;
  steps.sayAs(kLeftGuest, kLeftText, 1).sayAs(kRightGuest, kRightText, 1);
  const auto leftGuestFollows = [&](unsigned position) {
    lab.layers().setLayerFrame(kLeftGuest, std::min<unsigned>(position, kLeftGone));
  };
  steps.layerFrames(kRightGuest, AnimationFrameRange(kLeaving, kRightGone, 75).callEveryFrame(leftGuestFollows));
  lab.fadePaletteToBlack();
}

void cutAway(PlayableScene &lab) {
  const StillView roomsView(lab);
  lab.view().fixAt(16);
  lab.ambience().pause(true);
  for (uint8 layer : {kLeftGuest, kRightGuest}) lab.layers().showLayerAtFrame(layer, 0);
  converse(lab);
  for (uint8 layer : {kLeftGuest, kRightGuest}) lab.layers().setLayerVisible(layer, false);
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

bool isShowing(const PlayableScene &lab) { return lab.layers().layerVisible(kLeftGuest); }

}  // namespace Kestravel::LabInterlude
