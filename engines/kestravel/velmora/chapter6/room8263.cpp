// The boiler room in the finale. The boiler is at full pressure, and the lever is good for one more blast.
#include "velmora/chapter4/boiler_room.h"
#include "velmora/chapter6/finale_story.h"

namespace Kestravel::Velmora {
namespace {

using namespace Boiler;

// Runs the boiler room with its lever, fire and four gauges. Pulling the lever before any blast
// leads to the street above, which shows the blast and sends the player back here, where the entry
// sequence releases the lever. The needles are moved by hand in the gameplay loop, in time with
// the flames.
enum Sound : uint16 { kDownSound = 21, kLeverSound = 29, kUpSound = 73 };

struct Scene8263 final : BoilerRoom {
  using BoilerRoom::BoilerRoom;

  // clang-format off
  static VelmoraRoom describe() {
    VelmoraRoom room = describePlace(8263, {
      .goUp = runs(&BoilerRoom::climbUp, kUpSound, Place::kFinaleBoilerStreetFromBelow),
      .lookAtBoiler = says(23, 2),
      .useBoiler = says(24, 1),
      .tryItem = says(30, 1),
      .lookAtLever = says(25, 2),
      .useLever = runs(&Scene8263::useLever),
      .lookAtValve = says(27, 1),
      .useValve = says(28, 3),
      .useScenery = says(35, 1),
    });
    room.ambience = {.effects = {kOutdoorLoop, {.cue = 33, .volume = 178, .channel = 1}}};
    return room;
  }
  // clang-format on

  void runCustomEntrySequence() override {
    enteredAs() == Place::kFinaleBoilerRoomFromBlast ? releaseLever(kLeverSound) : climbDown(kDownSound);
  }

  void useLever() {
    // Any stage other than kNoBlastYet means the one blast has been spent.
    const Lever outcome = finale.finaleSteamBlastStage == kNoBlastYet ? Lever::kBlast : Lever::kBlastOver;
    pullLever(outcome, kLeverSound, Place::kFinaleBoilerStreetForBlast);
  }

  // A step that would pass a limit is dropped and the needle stands still. With step 2, a needle
  // at 3 can't go down, since 1 is below the step, but may rise.
  void wander(int &needle, int step) {
    const bool up = _random.getRandomBit();
    if (up && needle + step <= kFullScale) needle += step;
    if (!up && needle - step >= step) needle -= step;
  }

  // A dip of 2 lasts one call, because a needle off full scale goes straight back. With oneIn =
  // 10, a full needle dips 1 time in 10.
  void tremble(int &needle, unsigned oneIn) {
    needle = needle == kFullScale && random(oneIn - 1) == 0 ? kFullScale - 2 : kFullScale;
  }

  void prepareCustomGameplayLoop() override {
    showFireFrom(kFirstFlames);
    _needles = {int(random(kFullScale)), kFullScale, kFullScale, int(random(kFullScale))};
  }
  void advanceCustomGameplayLoop(uint32) override {
    // The needles hold still unless flicker() reports a change.
    if (!flicker()) return;
    wander(_needles[kFirstGauge], 1);
    wander(_needles[kLastGauge], 2);
    tremble(_needles[kPressureGauge], 10);
    tremble(_needles[kWaterGauge], 15);
  }
};

}  // namespace

extern const VelmoraRoomEntry kVelmoraRoom8263{
    Scene8263::describe(), &createVelmoraRoom<Scene8263>, {Place::kFinaleBoilerRoomFromBlast}};

}  // namespace Kestravel::Velmora
