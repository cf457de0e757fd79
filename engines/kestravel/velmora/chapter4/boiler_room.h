// The boiler room as both chapters show it: the fire, four gauges, and the lever that lets the steam out.
#pragma once

#include "velmora/chapter4/boiler.h"
#include "velmora/scene/room_scene.h"

namespace Kestravel::Velmora {

// Base for a scene of the boiler room, with its layout, the climbs, the lever and the fire.
// Answers, sounds and the outcome of a pull are passed in.
struct BoilerRoom : VelmoraRoomScene {
  using VelmoraRoomScene::VelmoraRoomScene;

  enum Spot : uint8 { kWayUp = 1, kBoilerSpot = 2, kLeverSpot = 3, kValveSpot = 4 };
  // Indexes both kGauges and _needles, so the three must keep the same order.
  enum Gauge : uint8 { kFirstGauge, kPressureGauge, kWaterGauge, kLastGauge };
  static constexpr uint16 kPulling = 26;  // cue
  // A gauge clip has 31 frames, which makes 30 its full reading.
  static constexpr int kFullScale = 30, kFirstFlames = 41;
  static constexpr Clip kClimbingDown{24, 24}, kClimbingUp{25, 29}, kAtControls{26, 64};  // chunk, frames
  static constexpr Clip kLeverAtRest{27, 1}, kFire{30, 101};
  static constexpr Clip kGauges[] = {{31, 31}, {32, 31}, {33, 31}, {34, 31}};
  static constexpr Common::Point kBelowHatch{252, 492}, kBeforeControls{287, 505}, kOnControls{340, 448};

  struct Answers {
    Answer goUp, lookAtBoiler, useBoiler, tryItem, lookAtLever, useLever, lookAtValve, useValve, useScenery;
  };

  // clang-format off
  static VelmoraRoom describePlace(uint16 number, const Answers &answers) {
    return {
      .number = number,
      .entry = kBelowHatch,
      .hotspots = {
        {.id = kWayUp, .walk = kBelowHatch, .facing = kUp, .lookAt = {233, 165}, .cursor = kExitUpRight,
         .look = says(21), .use = {kWalkAndFace, answers.goUp}},
        {.id = kBoilerSpot, .walk = {223, 483}, .facing = kUpRight, .lookAt = {300, 443},
         .look = answers.lookAtBoiler, .use = answers.useBoiler},
        {.id = kLeverSpot, .walk = kBeforeControls, .facing = kUpRight, .lookAt = kOnControls,
         .look = answers.lookAtLever, .use = {kWalkAndFace, answers.useLever}},
        {.id = kValveSpot, .walk = kBeforeControls, .facing = kUpRight, .lookAt = kOnControls,
         .look = answers.lookAtValve, .use = {kWalkAndFace, answers.useValve}},
        {.id = 5, .walk = kBeforeControls, .facing = kUpRight, .lookAt = kOnControls,
         .look = says(31), .use = says(32)},
        {.id = 6, .lookAt = {265, 445},
         .look = says(34), .use = answers.useScenery},
        {.id = 7, .facing = kUpRight, .lookAt = kOnControls,
         .look = runs(&BoilerRoom::lookAtScenery), .use = says(37)},
      },
      .itemUses = {{.items = {kAnyItem}, .on = kBoilerSpot, .use = answers.tryItem}},
      .lights = {{100, 100, 100}, {60, 60, 60}},
      .heights = {{.perY = 1.04838705f, .base = -175.645157f}},
      .depth = {599},
      .actor = ActorKind::kFirst,
      .clips = {kClimbingDown, kClimbingUp, kAtControls, kLeverAtRest, kFire, kGauges[kFirstGauge],
                kGauges[kPressureGauge], kGauges[kWaterGauge], kGauges[kLastGauge]},
      .picture = 20,
      .mask = 21,
    };
  }
  // clang-format on

  void climbDown(uint16 sound) {
    play(kClimbingDown).ms(60).sound(13, sound, 204);
    then([this] { placeActor(kBelowHatch, kDown); });
  }

  void climbUp(uint16 sound, Place::Id street) {
    play(kClimbingUp).ms(60).sound(10, sound, 204);
    leaveRoom(street);
  }

  void lookAtScenery() { look(36, town.boilerHotspot7Seen); }

  // For a blast he keeps the lever down while the street is shown.
  void pullLever(Boiler::Lever outcome, uint16 sound, Place::Id street) {
    // Counted in steps of this list, 1 + 19 + 21 = 41 pass before frame 20, so the second sound,
    // at step 43, falls on frame 22.
    FrameList frames{{0}, {0, 18}, times(21, {19})};
    // For a blast the list ends on frame 19 and does not reach step 43. releaseLever() goes on
    // from that frame and sounds at its own step 3, which is frame 22 again.
    if (outcome != Boiler::Lever::kBlast) frames.add({20, 34});
    play(kAtControls, frames).ms(60).sound(16, sound).sound(43, sound);
    then([=, this] {
      switch (outcome) {
      case Boiler::Lever::kCold: return say(kPulling, 0);
      case Boiler::Lever::kTooWeak: return say(kPulling, 1);
      case Boiler::Lever::kBlast: return leaveRoom(street);
      case Boiler::Lever::kBlastOver: return say(kPulling, 3);
      }
    });
  }

  void releaseLever(uint16 sound) {
    play(kAtControls, {{19, 34}}).ms(60).sound(3, sound);
    then([this] {
      placeActor(kBeforeControls, kUpRight);
      say(kPulling, 2);
    });
  }

  void showFireFrom(uint8 frame) {
    _fireFrame = frame;
    _fireTime = now();
  }

  // True: the fire has taken a step, which it does at most once a frame.
  bool flicker() {
    // A step restarts the time at now(), so after a long frame the fire takes one step and does
    // not catch up.
    if (now() - _fireTime < 80) return false;
    // Frames 0 to 40 run once in order; after them each step picks a frame from 41 up, and 41 + 59
    // = 100 is still the clip's last.
    showFireFrom(_fireFrame + 1 < kFirstFlames ? _fireFrame + 1 : kFirstFlames + random(59));
    return true;
  }

  void customizeHotspot(HotspotView &spot, uint8 item) const override {
    const bool known =
        (spot.id == kLeverSpot && town.steamLeverIdentified) || (spot.id == kValveSpot && town.valveState);
    if (known && !item) spot.useVariant = "identified";
  }
  void drawCustomComposite(DrawTarget surface, bool front) override {
    // All of this belongs to the back pass, with the fire first and the lever last, so that later
    // clips lie on top.
    if (front) return;
    drawClip(surface, kFire, _fireFrame);
    for (size_t gauge = 0; gauge < _needles.size(); ++gauge) drawClip(surface, kGauges[gauge], _needles[gauge]);
    // The resting lever gives way only while the clip at the controls is itself being drawn, or
    // the lever would show twice.
    if (!drawingRoomAnimation() || !playing(kAtControls)) drawClip(surface, kLeverAtRest, 0);
  }

  // Each needle is a frame of its gauge's clip, from 0 to kFullScale; a larger value would point
  // past the clip's end.
  std::array<int, std::size(kGauges)> _needles{};
  uint8 _fireFrame = 0;
  uint32 _fireTime = 0;
};

}  // namespace Kestravel::Velmora
