/*
 * Plays Zuz's tries at the door and, on the third, the scene with the two visitors. tryIt() splits
 * her animation in two at kTurnsAway and puts the visitors between the halves, with her figure
 * hidden. The visitors' frames drive the door layer and the find on the floor through cues, while
 * Joseph is turned from pose to pose by hand. The door layer is shown only while somebody uses the
 * door.
 */
#include "chapter7/hall_door.h"

#include <algorithm>

namespace Kestravel::JosephsHall {
namespace {

constexpr uint8 kZuzAtDoorFrames[] = {0,  0,  1,  2,  3,  4,  5,  6,  6,  7,  8,  7,  6,  6,  7,  8,
                                      9,  8,  7,  6,  6,  7,  8,  9,  10, 9,  8,  7,  6,  6,  7,  8,
                                      9,  10, 11, 11, 11, 11, 12, 13, 14, 15, 16, 17, 18, 18, 18, 18,
                                      18, 18, 18, 18, 18, 19, 20, 21, 22, 23, 24, 25, 26, 27};
// Position 53 is the first after a pause on sprite 18, which runs from 44 to 52. Cutting the
// animation there hides the join.
constexpr unsigned kTurnsAway = 53;

}  // namespace

void Door::tryIt() {
  const uint8 tries = _scene.flag(kHallDoorTries);
  const bool answered = tries == kDoorTriedTwice;
  // The copy is made before the sound is added, so the second half, played from atDoor, stays
  // silent.
  ActionOverlaySpec atDoor(13, 28, kZuzAtDoorFrames, 75), trying = atDoor;
  trying.soundAt(44, 21);
  if (answered) trying.endAt(kTurnsAway);
  resetDoor(true);
  _scene.runActorReplacement(trying);
  if (answered) {
    watchVisitors();
    _scene.runActorReplacement(atDoor.startAt(kTurnsAway));
  }
  resetDoor(false);
  _scene.sequence()
      .actorPose({377, 275, kUpLeft})
      .actorPath({377, 275, kLeft})
      .actorPath({269, 292, answered ? kLeft : kUpLeft});

  _scene.say(answered ? cue(kCutsceneText, 10) : cue(2, std::min<uint8>(tries, 2)));
  // The count stops at 3, so the visitors come out only once.
  if (tries < kVisitorsSeen) _scene.setFlag(kHallDoorTries, tries + 1);
  if (answered) _scene.setFlag(kDogInGarden);
}

void Door::watchVisitors() {
  const HiddenActor inHiding(_scene);
  // His idling would overwrite the poses set below, so it is held until he is back at frame 0.
  _scene.idle(kJosephLayer).hold();
  watchFirstVisitor();
  watchSecondVisitor();
  _scene.sayAs(kJoseph, kCutsceneText, 9);
  _scene.layers().setLayerFrame(kJosephLayer, 0);
  _scene.idle(kJosephLayer).resume();
}

void Door::watchFirstVisitor() {
  AnimationFrameRange comingOut(1, 16, 75);
  comingOut.soundAt(1, kDoorOpensSound)
      .layerFrameAt(1, kDoorLayer, 1)
      .layerFrameAt(2, kDoorLayer, 2)
      .layerFrameAt(9, kDoorLayer, 1);
  comingOut.soundAt(10, kDoorShutsSound).layerFrameAt(10, kDoorLayer, 0).layerVisibleAt(11, kDoorLayer, false);

  _scene.layers().setLayerVisible(kFirstVisitorLayer, true);
  _scene.playAnimationFrames(kFirstVisitorLayer, comingOut);
  resetDoor(false);
  // The find appears between frames 97 and 98 of the first visitor, and the second takes it out of
  // sight at frame 44 of going in.
  _scene.sequence()
      .sayAs(kFirstVisitorArriving, kCutsceneText, 0)
      .sayAs(kJoseph, kCutsceneText, 1)
      .layerFrames(kFirstVisitorLayer, AnimationFrameRange(22, 97, 75).soundAt(35, 22, 50))
      .commitAndShow(kHallFindStage, kFindShown)
      .layerFrames(kFirstVisitorLayer, AnimationFrameRange(98, 107, 75).stopSoundAt(107))
      .stopSound()
      .sayAs(kFirstVisitorLeaving, kCutsceneText, 2)
      .layerFrames(kFirstVisitorLayer, AnimationFrameRange(112, 124, 75));
  _scene.layers().setLayerVisible(kFirstVisitorLayer, false);
}

void Door::watchSecondVisitor() {
  // Each turn is played before the line of the speaker for that pose. The same goes for the second
  // visitor's frames.
  playFrames(kJosephLayer, 12, 18);
  _scene.sayAs(kJosephTurned, kCutsceneText, 3);
  _scene.layers().setLayerVisible(kSecondVisitorLayer, true);
  playFrames(kSecondVisitorLayer, 1, 20);
  _scene.sayAs(kSecondVisitorArriving, kCutsceneText, 4);

  playFrames(kJosephLayer, 23, 26);
  _scene.sayAs(kJosephTurnedFurther, kCutsceneText, 5);
  playFrames(kJosephLayer, 31, 33);
  playFrames(kSecondVisitorLayer, 25, 28);
  _scene.sayAs(kSecondVisitorStaying, kCutsceneText, 6);
  playFrames(kSecondVisitorLayer, 33, 37);
  _scene.sayAs(kJoseph, kCutsceneText, 7);
  playFrames(kSecondVisitorLayer, 25, 28);
  _scene.sayAs(kSecondVisitorStaying, kCutsceneText, 8);

  AnimationFrameRange goingIn(38, 63, 75);
  goingIn.soundAt(44, 23, 50).commitAndShowAt(44, kHallFindStage, kFindHidden);
  goingIn.soundAt(56, kDoorOpensSound).layerVisibleAt(56, kDoorLayer, true).layerFrameAt(56, kDoorLayer, 1);
  goingIn.layerFrameAt(57, kDoorLayer, 2).soundAt(62, kDoorOpensSound).layerFrameAt(62, kDoorLayer, 1);
  goingIn.soundAt(63, kDoorShutsSound).layerFrameAt(63, kDoorLayer, 0);
  // The commit repeats the one at frame 44, so the find is hidden at the end whatever became of
  // that cue.
  _scene.sequence().layerFrames(kSecondVisitorLayer, goingIn).commitAndShow(kHallFindStage, kFindHidden);
  _scene.layers().setLayerVisible(kSecondVisitorLayer, false);
  // The door is needed again at once, for the second half of Zuz's animation.
  resetDoor(true);
}

void Door::playFrames(uint8 layer, uint8 first, uint8 last) {
  _scene.playAnimationFrames(layer, AnimationFrameRange(first, last, 75));
}

void Door::resetDoor(bool shown) {
  _scene.layers().setLayerFrame(kDoorLayer, 0);
  _scene.layers().setLayerVisible(kDoorLayer, shown);
}

}  // namespace Kestravel::JosephsHall
