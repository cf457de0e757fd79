// A made-up room of the first game: floor everywhere, and twenty boxes over which the scene's actions are dealt out.
#pragma once

#include "interface/verbs.h"
#include "scene/scene_config.h"
#include "tests/support/sample_game.h"

class SampleRoom {
public:
  static constexpr uint8 kItems = 20;
  static constexpr int kHorizon = 240, kWalkRow = 400;

  // The verbs fit the actions: Walk leaves, Take picks up, Look and Close remark, the others run scripts. Any item that
  // is used with a box, or given to it, starts the box's action for Use or Give.
  explicit SampleRoom(const Kestravel::PlayableSceneConfig &config);

  Common::Rect box(uint8 item) const;  // 1 to 20, in the part of the picture that the view can show

  Bytes picture(const Common::String &file) const;
  Bytes maskRuns() const;
  Bytes maskTable() const;
  Bytes metadata() const;
  SampleGame::Chunks standIns() const;  // a figure under the lines of each layer that speaks

private:
  uint16 verbHandler(uint8 item, uint8 verb) const;

  Kestravel::PlayableSceneConfig _config;
  std::array<Common::Array<uint16>, Kestravel::kVerbCount + 1> _handlers;  // by verb
};
