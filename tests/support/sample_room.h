// A made-up room of the first game for tests: floor everywhere, and twenty boxes over which the actions are dealt out.
#pragma once

#include "interface/verbs.h"
#include "scene/scene_config.h"
#include "tests/support/sample_game.h"

class SampleRoom {
public:
  static constexpr uint8 kItems = 20;
  static constexpr int kWalkRow = 400;

  // The verbs fit the actions: Walk leaves, Take picks up, Look and Close remark, the others run scripts. Any item that
  // is used with a box, or given to it, starts the box's action for Use or Give.
  explicit SampleRoom(const Kestravel::PlayableSceneConfig &config);

  uint16 scene() const { return _config.sceneId; }
  Common::Rect box(uint8 item) const { return _spots.at(item).box; }  // 1 to 20, in what the view can show

  Bytes maskRuns() const;
  Bytes maskTable() const;
  Bytes metadata() const;

protected:
  struct Spot {
    Common::Rect box;
    Kestravel::SceneActorPose stand;                              // of who acts on it
    Kestravel::Verb verb = Kestravel::kLook;                      // that of the right button
    std::array<uint16, Kestravel::kVerbCount + 1> handlers = {};  // by verb
    uint16 used = 0, given = 0;                                   // the handlers for an item
    uint8 item = 0;                                               // the only one that will do; 0: any
  };

  SampleRoom(const Kestravel::PlayableSceneConfig &config, int floorTop);  // without spots

  Kestravel::PlayableSceneConfig _config;
  int _left, _right;  // of what the view can show
  int _floorTop = 0;
  std::array<Spot, kItems + 1> _spots;
};
