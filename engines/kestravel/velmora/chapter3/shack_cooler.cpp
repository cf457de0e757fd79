/*
 * Runs the cooler through its states: lid opened, plug pulled, ice melted by the sun, water
 * drained, cooler pushed off the hatch, and later the helmet stirred on it. Progress is kept in
 * shack, apart from the helmet's state in the inventory. Actions are chains of queued steps, and
 * state is mostly changed after the clip that shows it, because drawing reads the same fields
 * while the clip runs.
 */
#include "velmora/chapter3/shack_cooler.h"

namespace Kestravel::Velmora {

using namespace DesertItem;
using namespace ShackRoom;

namespace {

// clang-format off
enum Sound : uint16 {
    kWaterSound = 16, kDrainSound = 28, kPushingSound = 29, kHelmetSound = 70, kStirringSound = 71, kLidSound = 80,
    kPlugSound = 83,
};
// clang-format on

}  // namespace

void ShackCooler::lookAtLid() { say(kAboutLid, shack.lidOpen); }

// lidOpen flips only after the clip, since lidFrame() uses the old value to tell opening from
// closing. The first opening also sets coolerSeen, which unplugCooler() requires, and comments on
// the contents once.
void ShackCooler::moveLid() {
  if (shack.meltState != kFrozen) return say(kAboutLid, 2);
  const unsigned creak = shack.lidOpen ? 11 : 18;
  act(lit(kLiftingLid), shack.lidOpen ? FrameList{{32, 0}} : FrameList())
      .soundFrom(creak, kLidSound, {1238, 200}, 153)
      .at(creak + 4, [this] { _audio.stopEffect(); });
  then([this] {
    shack.lidOpen = !shack.lidOpen;
    rebuild();
    if (shack.lidOpen && !std::exchange(shack.coolerSeen, 1)) say(kAboutCooler, 2);
  });
}

void ShackCooler::lookAtCooler() {
  if (shack.lidOpen) shack.coolerSeen = 1;
  say(kAboutCooler, lineAboutCooler());
}

// Earlier tests win. For frozen ice the line is a sum: in the gloom 2, or 3 when unplugged; in the
// sun 4, or 5 when unplugged.
uint8 ShackCooler::lineAboutCooler() const {
  if (shack.coolerMoved) return 0;
  if (!shack.lidOpen) return 1;
  if (shack.meltState != kFrozen) return shack.meltState == kDrained ? 6 : 5;
  return (shack.sunlit ? 4 : 2) + shack.coolerUnplugged;
}

void ShackCooler::unplugCooler() {
  if (!shack.coolerSeen) return sayStock(kNoReason);
  act(lit(kBending), {{0}, {0, 35}, {47, 57}, {35, 1}}).soundFrom(45, kPlugSound, {1273, 200});
  then([this] {
    shack.coolerUnplugged = 1;
    rebuild();
    say(17, 0);
  });
}

// Checked on each tick, so the order in which the player meets the conditions does not matter.
// idle() keeps the sequence from starting again while it runs, and kMelted ends the condition for
// good.
void ShackCooler::advanceCustomGameplayLoop(uint32) {
  if (idle() && shack.sunlit && shack.coolerUnplugged && shack.lidOpen && shack.meltState == kFrozen) waitForThaw();
}

void ShackCooler::waitForThaw() {
  walkTo({900, 473}, kRight);
  then([this] { say(kThawing, 0); });
  then([this] { fadeOut(500); });
  wait(2000);
  then([this] { fadeIn(500); });
  then([this] { say(kThawing, 1); });
  then([this] { walkTo(kAtCooler, kUpRight); });
  then([this] {
    shack.meltState = kMelted;
    say(kAboutCooler, 5);
  });
}

void ShackCooler::drainCooler() {
  if (shack.meltState == kFrozen) return shack.coolerSeen ? say(kDraining, 0) : sayStock(kNoReason);
  if (shack.meltState == kDrained) return say(kDraining, 3);
  say(kDraining, 1);
  atSpot(kDrain, [this] {
    // The list holds 45 steps before frame 44, so step 45 is where that frame begins its 129
    // repeats and the water starts.
    act(kBending.sunlit, {{0}, {0, 43}, times(129, {44}), {45, 46}, {34, 2}})
        .sound(41, kDrainSound)
        .sound(44, kWaterSound, 204, 1)
        .at(44, [this] { applyPatch(kPuddle); })
        .at(45, [this] { _drainingSince = now(); });
  });
  then([this] {
    _drainingSince.reset();
    shack.meltState = kDrained;
    walkTo(kAtCooler, kUpRight);
  });
  then([this] { say(kDraining, 2); });
}

void ShackCooler::pushCooler() {
  if (shack.coolerMoved) return say(kPushingCooler, 0);
  walkTo({1222, 538}, kUpLeft);
  // Only a drained cooler moves; frozen or melted, it gets the vain push and a line that fits.
  then([this] { shack.meltState == kDrained ? pushCoolerAside() : pushInVain(); });
}

void ShackCooler::pushInVain() {
  act(lit(kPushingInVain), {{0, 24}, times(25, {25}), {24, 1}})
      .at(13, [this] { say(kPushingCooler, 1); })
      .speech(DuringSpeech::kRuns);
  then([this] { say(kPushingCooler, shack.meltState == kMelted ? 3 : 2); });
}

void ShackCooler::pushCoolerAside() {
  say(kPushingCooler, 4);
  then([this] {
    applyPatch(kCoolerLifted);
    act(kPushing).sound(27, kPushingSound);
  });
  then([this] {
    shack.coolerMoved = 1;
    shack.hatchState = kLocked;
    rebuild();
    placeActor({1156, 468}, kDownRight);
    say(kPushingCooler, 5);
  });
  atSpot(kHatch, [this] { say(kPushingCooler, 6); });
}

void ShackCooler::bringHelmetToCooler() {
  switch (_inventory.desert().helmetState) {
  case kHelmetFitted: say(kAboutHelmet, 1); break;
  case kHelmetFilled: stirHelmet(); break;
  case kHelmetStirred: say(kAboutHelmet, 4); break;
  default: say(kAboutHelmet, 0);
  }
}

void ShackCooler::stirHelmet() {
  say(kAboutHelmet, 2);
  atSpot(kCooler, [this] { act(kStirring, {{0}, {0, 26}}).sound(22, kHelmetSound); });
  then([this] {
    applyPatch(kHelmetPutDown);
    say(kAboutHelmet, 5);
  });
  then([this] { tellViewer(kAboutHelmet, 6); });
  then([this] {
    rebuild();
    // Step 81 lies beyond the clip's 69 frames because steps count through the list: 25, then 7
    // times 7, make 74 before the last range.
    act(kStirring, {{28, 52}, times(7, {46, 52}), {53, 68}}).sound(5, kStirringSound, 191).at(81, [this] {
      _audio.stopEffect();
    });
  });
  then([this] {
    _audio.stopEffect();
    _inventory.desert().helmetState = kHelmetStirred;
    say(kAboutHelmet, 3);
  });
}

}  // namespace Kestravel::Velmora
