// What people find in a room of the first sample game: things that are named after what the scene's actions do.
#pragma once

#include "interface/verbs.h"
#include "scene/scene_config.h"

struct SampleThing {
  Common::String name;                                          // "Dog"
  Common::String deed;                                          // what a box says above it: "Take", "Give: Bone"
  Common::String identifier;                                    // "TreasureRoom"
  Kestravel::Verb verb = Kestravel::kLook;                      // what one does with it; Walk for ways out
  std::array<uint16, Kestravel::kVerbCount + 1> handlers = {};  // by verb
  uint16 withItem = 0;                                          // the handler for an item that is used with it
  uint8 item = 0;                                               // the only one that will do; 0: any
  const Kestravel::Pickup *pickup = nullptr;                    // if that is all that happens
  bool leadsOut = false;                                        // to another room
  uint8 spot = 0;                                               // 1 to 20
};

// "takeBone", "goToBowlHall"; empty for what only makes him say a line.
Common::String nameOfAction(const Kestravel::PlayableSceneConfig &config, const Kestravel::SceneAction &action);

Common::Array<SampleThing> thingsIn(const Kestravel::PlayableSceneConfig &config);
