// The boiler room. With fuel, water and fire the boiler burns; valve and lever then send a blast up into the street.
#include <algorithm>

#include "velmora/chapter4/boiler_room.h"
#include "velmora/inventory/town_items.h"

namespace Kestravel::Velmora {
namespace {

using namespace Boiler;
using namespace TownItem;

// Runs the boiler from fuelling to the blast. town.boilerState moves through fuelled, burning and
// at pressure: putFuelIn(), lightBoiler() and turnValve() make one step each, with lighting() and
// valve() deciding whether the last two may. pullLever() is given the street as its target; from
// there the player returns by kBoilerRoomFromBlast, and the lever is released. Fire, remarks,
// ambience and the pressure gauge follow the boiler's state.
enum Cue : uint16 { kTurningValve = 28, kLightingCue = 33 };
enum Sound : uint16 { kDownSound = 23, kFlameSound = 52, kLeverSound = 54, kValveSound = 55, kUpSound = 81 };
constexpr uint8 kValveOpened = 2;                          // after kUntouched and kExamined
constexpr Clip kFuelling{28, 162}, kLightingClip{29, 23};  // chunk, frames
constexpr Ambience::Effect kRoar{.cue = 53, .volume = 178, .channel = 1};
const Ambience kRoaring{.effects = {kRoar}};

struct Scene6263 final : BoilerRoom {
  using BoilerRoom::BoilerRoom;

  // clang-format off
  static VelmoraRoom describe() {
    VelmoraRoom room = describePlace(6263, {
      .goUp = runs(&Scene6263::goUp),
      .lookAtBoiler = runs(&Scene6263::lookAtBoiler),
      .useBoiler = runs(&Scene6263::remarkByFire, 24),
      .tryItem = runs(&Scene6263::remarkByFire, 30),
      .lookAtLever = runs(&Scene6263::lookAtLever),
      .useLever = runs(&Scene6263::useLever),
      .lookAtValve = runs(&Scene6263::lookAtValve),
      .useValve = runs(&Scene6263::turnValve),
      .useScenery = runs(&Scene6263::remarkByFire, 35),
    });
    room.itemUses.insert(room.itemUses.begin(), {
      {.items = {kFuel}, .on = kBoilerSpot, .use = {kWalkAndFace, runs(&Scene6263::putFuelIn)}},
      {.items = {kLighter}, .on = kBoilerSpot, .use = {kWalkAndFace, runs(&Scene6263::lightBoiler)}},
    });
    room.clips.insert(room.clips.end(), {kFuelling, kLightingClip});
    return room;
  }
  // clang-format on

  void runCustomEntrySequence() override {
    if (enteredAs() == Place::kBoilerRoomFromBlast) return releaseLever(kLeverSound);
    climbDown(kDownSound);
    then([this] { sayOnce(20, 0, town.boilerRoomVisited); });
  }

  void goUp() {
    sayOnce(22, 0, town.boilerRoomLeft);
    climbUp(kUpSound, Place::kBoilerStreetFromBelow);
  }

  // States above kBurning share its line, so min() keeps the index from running past it.
  void lookAtBoiler() { say(23, std::min<uint8>(town.boilerState, kBurning)); }

  void remarkByFire(uint16 cue) { say(cue, burns(town) ? 1 : 0); }

  void putFuelIn() {
    say(29, 0);
    putItemAway();
    // Frame 0 is shown twice, so a position is one ahead of its frame: the sounds at 12 and 53
    // fall on frames 11 and 52.
    play(kFuelling, {{0}, {0, 161}}).sound(12, 24).sound(53, 25);
    then([this] {
      town.boilerState = kFuelled;
      _inventory.remove(kFuel);
    });
  }

  void lightBoiler() {
    switch (lighting(town)) {
    case Lighting::kNoFuel: return say(kLightingCue, 0);
    case Lighting::kNoWater: return say(kLightingCue, 1);
    case Lighting::kTooLittleWater: return say(kLightingCue, 2);
    case Lighting::kBurnsAlready: return say(kLightingCue, 5);
    case Lighting::kCatches: say(kLightingCue, 3); break;
    }
    putItemAway();
    // Positions 0 and 1 show frame 0, 23 reaches frame 22, which is held through 69, and 70 starts
    // the way back. So the flame is heard from the start of the hold, the fire catches during it,
    // and the flame stops as it ends. Stopping channel 0 leaves the roar on channel 1 alone.
    play(kLightingClip, {{0}, {0, 22}, times(46, {22}), {21, 0}})
        .at(23, [this] { _audio.playEffect(kFlameSound, 255, 0, true); })
        .at(35, [this] { catchFire(); })
        .at(70, [this] { _audio.stopEffect(0); });
    then([this] { say(kLightingCue, 4); });
  }

  void catchFire() {
    town.boilerState = kBurning;
    showFireFrom(0);
    _audio.playEffect(kRoar.cue, kRoar.volume, kRoar.channel, true);
  }

  void lookAtValve() { examine(27, town.valveState); }

  void turnValve() {
    if (!town.valveState) lookAtValve();
    switch (valve(town)) {
    case Valve::kNoSteam: return say(kTurningValve, 0);
    case Valve::kOpenAlready: return say(kTurningValve, 3);
    case Valve::kPressureRises: say(kTurningValve, 1); break;
    }
    _valveTurns = true;
    play(kAtControls, {{35}, {35, 63}, {56, 35}, times(10, {0})}).ms(60).sound(23, kValveSound);
    // _valveTurns ends in the same step that sets kAtPressure; if it ended earlier, pressure()
    // would fall back to half scale for a moment.
    then([this] {
      _valveTurns = false;
      town.valveState = kValveOpened;
      town.boilerState = kAtPressure;
      say(kTurningValve, 2);
    });
  }

  void lookAtLever() { look(25, town.steamLeverIdentified); }

  void useLever() {
    if (!town.steamLeverIdentified) lookAtLever();
    pullLever(lever(town), kLeverSound, Place::kBoilerStreetForBlast);
  }

  // Gives the needle's place: 0 without fire, half or full scale at rest. While the boiler is
  // being lit, position 41 still gives 0 and 42 gives 1; while the valve turns, the value stays at
  // half scale until the position less 8 exceeds it.
  int pressure() const {
    constexpr int kHalfScale = kFullScale / 2;
    const int position = animationPosition();
    if (!burns(town)) return 0;
    if (playing(kLightingClip)) return std::clamp(position - 41, 0, kHalfScale);
    if (_valveTurns) return std::clamp(position - 8, kHalfScale, kFullScale);
    return town.boilerState == kAtPressure ? kFullScale : kHalfScale;
  }

  // A fire already burning on entry starts from kFirstFlames; catchFire() passes 0 instead, for
  // the moment it catches.
  void prepareCustomGameplayLoop() override { showFireFrom(burns(town) ? kFirstFlames : 0); }
  void advanceCustomGameplayLoop(uint32) override {
    if (!burns(town) || !flicker()) return;
    for (const Gauge gauge : {kFirstGauge, kLastGauge})
      _needles[gauge] = std::clamp(_needles[gauge] + (_random.getRandomBit() ? 1 : -1), 0, kFullScale);
  }
  void customizeHotspot(HotspotView &spot, uint8 item) const override {
    BoilerRoom::customizeHotspot(spot, item);
    if (spot.id == kLeverSpot && town.steamLeverIdentified) spot.interfaceName = "steamOutletLever";
    if (spot.id == kValveSpot && town.valveState) spot.interfaceName = "pressureWheel";
  }
  void drawCustomComposite(DrawTarget surface, bool front) override {
    _needles[kPressureGauge] = pressure();
    // Multiplied before dividing, as integer division of the level by a larger kFullTank would
    // give 0.
    _needles[kWaterGauge] = town.boilerWaterLevel * kFullScale / kFullTank;
    BoilerRoom::drawCustomComposite(surface, front);
  }
  const Ambience &ambience() const override { return burns(town) ? kRoaring : descriptor().ambience; }

  bool _valveTurns = false;
};

}  // namespace

extern const VelmoraRoomEntry kVelmoraRoom6263{
    Scene6263::describe(), &createVelmoraRoom<Scene6263>, {Place::kBoilerRoomFromBlast}};

}  // namespace Kestravel::Velmora
