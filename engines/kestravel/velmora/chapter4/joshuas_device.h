// Joshua's device: Kevin's part is fitted, Joshua switches it on, and it runs until the melody is accepted.
#pragma once

#include "velmora/chapter4/joshua.h"
#include "velmora/inventory/town_items.h"
#include "velmora/scene/room_scene.h"

namespace Kestravel::Velmora {

// Holds the two sequences around the device and draws its state. fitPart() and start() queue their
// steps on the room with then(), so each waits for the walk, clip or speech before it. Both the
// drawing and runs() depend on the town's records, not on a state kept here.
class JoshuasDevice {
public:
  static constexpr uint16 kStarting = 25;  // cue
  static constexpr Common::Point kAtSwitch{607, 549}, kBeforeIt{1133, 434};

  static void addTo(VelmoraRoom &room) {
    room.clips.insert(room.clips.end(), {kDevice, kShortCycle, kLongCycle, kOnOff, kFitting, kSwitchingOn});
  }

  JoshuasDevice(VelmoraRoomScene &room, Joshua &joshua) : _room(room), _joshua(joshua) {}

  // deviceRunning stays set after the melody is accepted; the second flag is what ends the
  // running.
  bool runs() const { return town.deviceRunning && !town.melodyAccepted; }

  void fitPart() {
    _room.say(kStarting, 4);
    _room.walkTo(kBeforeIt, kUpLeft, Walk::kStraight);
    _room.then([this] {
      // The clip goes in, holds frame 39 for 40 steps and runs back, 120 steps in all. The sounds
      // are timed in these steps: 106 is on the way back, at frame 13.
      _room.play(kFitting, {{0, 39}, times(40, {39}), {39, 0}})
          .sound(11, 35, 204)
          .sound(33, 36, 204)
          .sound(106, 37, 204);
    });
    _room.then([this] {
      _room.inventory().town().item24Worked = TownItem::kPartRaw;
      _room.putItemAway();
      _room.say(kStarting, 5);
      _room.walkTo(kBeforeJoshua, kUpLeft, Walk::kStraight);
    });
  }

  void start() {
    _room.talk(kStarting, {6, 9}, kPlayer);
    _room.then([this] {
      _room.walkTo(kAtSwitch, kUpLeft, Walk::kStraight);
      _room.play(Joshua::kToDevice).showActor();
    });
    _room.then([this] {
      _joshua.whereabouts = Joshua::kAtDevice;
      _room.playSound(77, 178, 1);
      _room.play(kSwitchingOn).sound(16, 38);
    });
    _room.then([this] {
      // Set before the two calls below, so that whatever they derive from runs() already finds the
      // device on.
      town.deviceRunning = 1;
      _room.resumeAmbience();
      _room.rebuild();
      _room.say(kStarting, 10);
      _room.play(Joshua::kFromDevice, {{0, 150}}).showActor();
    });
    _room.then([this] {
      _room.say(kStarting, 11, kJoshua);
      // The return clip is cut at frame 150 so that he can stand still for his line; the next step
      // plays the remaining 151 to 188.
      _room.hold(Joshua::kFromDevice, 150).showActor();
    });
    _room.then([this] { _room.play(Joshua::kFromDevice, {{151, 188}}).showActor(); });
    _room.then([this] {
      // takePlace() has to come first: it puts him at frame 0, from where turnToPlayer() can show
      // the turn.
      _joshua.takePlace(Joshua::kResting);
      _joshua.turnToPlayer();
      _room.talk(kStarting, {12, 18}, kJoshua);
    });
  }

  void draw(DrawTarget surface, bool mended) const {
    const bool running = runs();
    const unsigned step = _room.now() / kClipFrameTime;
    // The parts loop over sections of their clips from one shared step. Step 100 gives frame 4 + 8
    // = 12 here and 6 + 4 = 10 for the long cycle. When the device is off, mended chooses between
    // frames 0 and 1.
    _room.drawClip(surface, kDevice, running ? 4 + step % 46 : mended ? 1 : 0);
    _room.drawClip(surface, kLongCycle, running ? 6 + step % 24 : 0);
    _room.drawClip(surface, kShortCycle, running ? step % 4 : 0);
    _room.drawClip(surface, kOnOff, running ? 1 : 0);
  }

private:
  using Walk = VelmoraRoomScene::Walk;

  static constexpr Clip kDevice{5, 52}, kShortCycle{7, 6}, kLongCycle{8, 31}, kOnOff{12, 2};  // chunk, frames
  static constexpr Clip kSwitchingOn{27, 27}, kFitting{28, 40};

  VelmoraRoomScene &_room;
  Joshua &_joshua;
  // Initialised from _room, so it has to be declared after it.
  VelmoraSaveState::Town &town = _room.records().town;
};

}  // namespace Kestravel::Velmora
