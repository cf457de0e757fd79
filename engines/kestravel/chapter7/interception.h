// Vavizuzu stops Zuz at the gate of the garden, scene 7010. Once he has all the evidence, she follows him.
#pragma once

#include "scene/playable_scene.h"

namespace Kestravel::MansionGarden {

// The first four layers are the guests.
enum : uint8 { kDogLayer = 4, kLeavingDogLayer, kReactionLayer, kVavizuzuLayer, kMusicianLayer, kBlinkLayer };
enum : uint8 { kVavizuzu, kLeaningVavizuzu, kMusician, kZuzAtDogHouse };  // speakers

class Interception {
public:
  explicit Interception(PlayableScene &scene) : _scene(scene) {}

  void play();

private:
  void beIntercepted();
  void meetVavizuzu();
  void meetVavizuzuAgain();
  void showEvidence();
  void followVavizuzu();
  void askVavizuzu();
  void takeLeave(uint8 line);
  void vavizuzuSays(uint8 line);
  void vavizuzuLeansAndSays(uint8 line);
  void playVavizuzusReaction(uint8 first, uint8 last);

  PlayableScene &_scene;
};

}  // namespace Kestravel::MansionGarden
