// The door in Joseph's hall, scene 7040, which brings out two visitors at Zuz's third try.
#pragma once

#include "scene/playable_scene.h"

namespace Kestravel::JosephsHall {

enum : uint8 {
  kAftermathLoopLayer,  // of the dog's escape
  kAftermathLayer,
  kDoorLayer,
  kJosephLayer,
  kFirstVisitorLayer,
  kSecondVisitorLayer
};
enum : uint8 {  // speakers, in each of their poses
  kJoseph,
  kJosephTurned,
  kJosephTurnedFurther,
  kFirstVisitorArriving,
  kFirstVisitorLeaving,
  kSecondVisitorArriving,
  kSecondVisitorStaying,
};

enum : uint8 { kDoorUntried, kDoorTriedOnce, kDoorTriedTwice, kVisitorsSeen };  // kHallDoorTries
enum : uint8 { kFindHidden, kFindShown, kFindTaken };                           // kHallFindStage

constexpr uint16 kCutsceneText = 3;

class Door {
public:
  explicit Door(PlayableScene &scene) : _scene(scene) {}

  void tryIt();

private:
  void watchVisitors();
  void watchFirstVisitor();
  void watchSecondVisitor();
  void playFrames(uint8 layer, uint8 first, uint8 last);
  void resetDoor(bool shown);

  PlayableScene &_scene;
};

}  // namespace Kestravel::JosephsHall
