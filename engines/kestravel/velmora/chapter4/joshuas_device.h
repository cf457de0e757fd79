// Joshua's device: Kevin's parts are tried on it, the right one starts it, and it runs until the melody is accepted.
#pragma once

#include "velmora/chapter4/keyboard.h"
#include "velmora/inventory/town_items.h"

namespace Kestravel::Velmora {

struct DeviceRoom : KeyboardRoom {
  using KeyboardRoom::KeyboardRoom;

  static constexpr uint16 kGreeting = 20, kWrongPart = 24, kStarting = 25;
  static constexpr uint16 kNotReadyCue = 19;                                                  // static
  static constexpr Clip kDevice{5, 52}, kShortCycle{7, 6}, kLongCycle{8, 31}, kOnOff{12, 2};  // chunk, frames
  static constexpr Clip kSwitchingOn{27, 27}, kFittingPart{28, 40}, kJoshuaToDevice{29, 113},
      kJoshuaFromDevice{30, 189};
  static constexpr Common::Point kAtSwitch{607, 549}, kAtDevice{1133, 434};

  void greetJoshua() {
    _joshua.turnToPlayer();
    talk(kGreeting, {0, 1}, kPlayer);
  }

  void trySecondPart() { _inventory.town().item25State ? say(kWrongPart, 0) : sayStatic(kNotReadyCue, 0); }
  void tryThirdPart() { _inventory.town().item26State ? say(kWrongPart, 0) : sayStatic(kNotReadyCue, 0); }

  void tryPart() {
    if (_part == TownItem::kPartRaw) return sayStatic(kNotReadyCue, 1);
    if (_part == TownItem::kPartWorked) return say(kStarting, 0);
    if (town.deviceRunning) return say(kStarting, town.melodyAccepted ? 3 : 1);
    fitPart();
    then([this] { startDevice(); });
    then([this] { makeRoomAtKeyboard(); });
  }

  void fitPart() {
    say(kStarting, 4);
    walkTo(kAtDevice, kUpLeft, Walk::kStraight);
    then([this] {
      play(kFittingPart, {{0, 39}, times(40, {39}), {39, 0}}).sound(11, 35, 204).sound(33, 36, 204).sound(106, 37, 204);
    });
    then([this] {
      _part = TownItem::kPartRaw;
      putItemAway();
      say(kStarting, 5);
      walkTo(kBeforeJoshua, kUpLeft, Walk::kStraight);
    });
  }

  void startDevice() {
    greetJoshua();
    talk(kStarting, {6, 9}, kPlayer);
    then([this] {
      walkTo(kAtSwitch, kUpLeft, Walk::kStraight);
      play(kJoshuaToDevice).showActor();
    });
    then([this] {
      _joshua.whereabouts = Joshua::kAtDevice;
      playSound(77, 178, 1);
      play(kSwitchingOn).sound(16, 38);
    });
    then([this] {
      town.deviceRunning = 1;
      resumeAmbience();
      rebuild();
      say(kStarting, 10);
      play(kJoshuaFromDevice, {{0, 150}}).showActor();
    });
    then([this] {
      say(kStarting, 11, kJoshua);
      hold(kJoshuaFromDevice, 150).showActor();
    });
    then([this] { play(kJoshuaFromDevice, {{151, 188}}).showActor(); });
    then([this] {
      _joshua.takePlace(Joshua::kResting);
      _joshua.turnToPlayer();
      talk(kStarting, {12, 18}, kJoshua);
    });
  }

  bool deviceRuns() const { return town.deviceRunning && !town.melodyAccepted; }

  void drawDevice(DrawTarget surface, bool mended) const {
    const bool running = deviceRuns();
    const unsigned step = now() / kClipFrameTime;
    drawClip(surface, kDevice, running ? 4 + step % 46 : mended ? 1 : 0);
    drawClip(surface, kLongCycle, running ? 6 + step % 24 : 0);
    drawClip(surface, kShortCycle, running ? step % 4 : 0);
    drawClip(surface, kOnOff, running ? 1 : 0);
  }

  uint8 &_part = _inventory.town().item24Worked;
};

}  // namespace Kestravel::Velmora
