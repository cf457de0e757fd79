// The shack in the desert, and all of the shack demo. The way out is a hatch under a cooler full of ice: the sun must
// come in and melt it, and the water must run out, before the cooler can be pushed aside.
#include "velmora/chapter3/shack_interior.h"

namespace Kestravel::Velmora {
namespace {

using namespace DesertItem;
using namespace ShackRoom;

// clang-format off
enum Action : uint16 {
    kLook = 300, kUse = 400,  // plus the hotspot
    kRefuseItem = 500, kWipeBackWindow, kCleanWindow, kSplashWindow, kPryWindow, kUnlockHatch, kFittingOnCooler,
    kHelmetOnCooler,
};
enum Approach : int8 { kInPlace, kWalks };
constexpr uint16 kBackThroughHatch = 5031, kOutside = 5021, kFrameTime = 60, kInterrogationCue = 43;
constexpr unsigned kFloorboards = 3;

constexpr VelmoraHotspot hotspot(Spot id, Common::Point walk, uint8 facing, Approach look, Approach use, Common::Point at) {
    return {id, walk, facing, uint16(kLook + int(id)), uint16(kUse + int(id)), look, use, at};
}
constexpr SayLine looking(Spot id, uint16 cue) { return {uint16(kLook + int(id)), cue, 0}; }
constexpr SayLine handling(Spot id, uint16 cue) { return {uint16(kUse + int(id)), cue, 0}; }

const VelmoraRoom kRoom{
    .number = 5030,
    .size = {1376, 600},
    .entry = {623, 447},
    .hotspots = {
        hotspot(kDoor,        kAtDoor,     7, kInPlace, kWalks,   {42, 451}),
        hotspot(kPeephole,    kAtDoor,     7, kInPlace, kInPlace, {42, 451}),
        hotspot(kBackWindow,  {406, 383},  0, kWalks,   kWalks,   {406, 360}),
        hotspot(kWindow,      kAtCooler,   1, kWalks,   kWalks,   {1212, 459}),
        hotspot(kOddmentSpot, {942, 407},  0, kInPlace, kInPlace, {942, 385}),
        hotspot(kHatch,       kAtHatch,    7, kInPlace, kInPlace, {1169, 479}),
        hotspot(kShirt,       {406, 383},  7, kInPlace, kWalks,   {371, 336}),
        hotspot(kCooler,      kAtCooler,   7, kWalks,   kWalks,   {1100, 450}),
        hotspot(kClothSpot,   {1019, 405}, 0, kInPlace, kInPlace, {1019, 375}),
        hotspot(kPlug,        kAtHatch,    7, kInPlace, kInPlace, {1271, 477}),
        hotspot(kDrain,       kAtHatch,    7, kInPlace, kInPlace, {1100, 427}),
        hotspot(kPhone,       {495, 381},  7, kWalks,   kWalks,   {545, 362}),
        hotspot(kShelf,       {873, 409},  1, kWalks,   kWalks,   {844, 385}),
        hotspot(kToolSpot,    {974, 406},  7, kWalks,   kInPlace, {974, 380}),
        hotspot(kFixture,     {262, 426},  0, kInPlace, kWalks,   {253, 399}),
        hotspot(kFillingSpot, {262, 426},  7, kWalks,   kInPlace, {208, 400}),
        hotspot(kLiquidSpot,  {609, 379},  1, kInPlace, kInPlace, {652, 360}),
        hotspot(kLid,         kAtCooler,   1, kWalks,   kInPlace, {1100, 450}),
    },
    .lines = {
        looking(kBackWindow, 5), looking(kPlug, 16), looking(kDrain, 18), looking(kPhone, 21), looking(kShelf, 23),
        looking(kToolSpot, 25), looking(kFixture, 40), looking(kFillingSpot, 29),
        handling(kDoor, 2), handling(kPeephole, 4), handling(kBackWindow, 6), handling(kWindow, 8), handling(kShirt, 28),
        handling(kPhone, 22), handling(kShelf, 24), handling(kFixture, 41),
        {kWipeBackWindow, 35, 0}, {kSplashWindow, 39, 0}, {kPryWindow, 38, 0}, {kFittingOnCooler, 36, 0},
    },
    .itemUses = {
        {kCloth, kBackWindow, kWipeBackWindow, kWalks}, {kCloth, kWindow, kCleanWindow, kInPlace},
        {kLiquid, kWindow, kSplashWindow, kWalks}, {kHatchTool, kWindow, kPryWindow, kWalks},
        {kHatchTool, kHatch, kUnlockHatch, kInPlace},
        {kHelmetFitting, kCooler, kFittingOnCooler, kWalks}, {kHelmet, kCooler, kHelmetOnCooler, kInPlace},
    },
    .heights = {{0.536585f, 165.2439f}},
    .actor = ActorKind::kShack,
    .clips = {kHatchCover, kPeeping, kStirring, kUnlocking, kWater, kClimbingIn, kClimbingOut, kOpeningHatch, kPushing,
              kWiping, kGettingUp, kLiftingLid.dark, kLiftingLid.sunlit, kCoolerLid.dark, kCoolerLid.sunlit,
              kBending.dark, kBending.sunlit, kPushingInVain.dark, kPushingInVain.sunlit},
    .ambience = {.mode = Ambience::kLoop, .cue = 11},
    .chunks = 50,
};

const Film kArrivalFilm{'E', {film::load(3), film::play(0, 352), film::footstep(kFloorboards, 255), film::play(353)}, true};
const Film kCleaningFilm{'E', {film::load(1), film::play(0, 55), film::effect(22), film::play(56)}};
// clang-format on

struct Scene5030 final : ShackInterior {
  using ShackInterior::ShackInterior;

  void runCustomEntrySequence() override {
    if (enteredAs() == kRoom.number) arrive();
    if (enteredAs() == kBackThroughHatch) climbIn();
  }

  void advanceCustomGameplayLoop(uint32) override {
    if (idle() && shack.sunlit && shack.coolerUnplugged && shack.lidOpen && shack.meltState == kFrozen) waitForThaw();
  }

  bool inventoryPresentation() const override { return _showingPockets; }
  float actorWalkSpeed() const override { return 0.18f; }

  void customizeHotspot(HotspotView &spot, uint8 item) const override {
    const Pickup *pickup = pickupAt(spot.id);
    const bool namedByLooking = pickup && pickup->lookCue;
    if (shack.examined[spot.id]) {
      if (namedByLooking) spot.itemName = pickup->item;
      if (spot.id == kShirt) spot.interfaceName = "shirt";
      if (namedByLooking || spot.id == kShirt || spot.id == kFixture) spot.lookApproach = kWalks;
    }
    if (spot.id == kCooler && shack.coolerMoved) {
      spot.walk = {1054, 448};
      spot.lookAt = {1128, 406};
    }
    if (item && (!kRoom.findItemUse(item, spot.id) || (demo() && spot.id == kCooler))) {
      spot.use = kRefuseItem;
      spot.useApproach = kWalks;
    }
    if (demo()) spot.lookApproach = spot.useApproach = kWalks;
    spot.useVariant = captionVariant(spot.id, item);
  }

  bool dispatchCustomSceneAction(uint16 action) override {
    if (action < kLook) return false;
    if (action < kUse) return examine(action - kLook);
    if (action < kRefuseItem) return use(action - kUse);

    _inventory.select(0);
    switch (action) {
    case kRefuseItem: executeItemAction(InventoryReply::kRefusalAction); break;
    case kCleanWindow: cleanWindow(); break;
    case kUnlockHatch: unlockHatch(); break;
    case kHelmetOnCooler: bringHelmetToCooler(); break;
    default: return false;
    }
    return true;
  }

  bool examine(uint8 spot) {
    const uint8 again = std::exchange(shack.examined[spot], 1);
    updateMaps();
    switch (spot) {
    case kDoor: say(1, shack.interrogationReplayed); break;
    case kPeephole: watchInterrogation(); break;
    case kWindow: say(7, shack.sunlit); break;
    case kOddmentSpot:
    case kClothSpot:
    case kLiquidSpot: say(pickupAt(spot)->lookCue, again); break;
    case kHatch: say(shack.hatchState == kOpen ? 12 : 10, shack.hatchState == kUnlocked); break;
    case kShirt: say(27, again); break;
    case kLid: say(32, shack.lidOpen); break;
    case kCooler:
      if (shack.lidOpen) shack.coolerSeen = 1;
      say(13, lineAboutCooler());
      break;
    default: return false;
    }
    return true;
  }

  uint8 lineAboutCooler() const {
    if (shack.coolerMoved) return 0;
    if (!shack.lidOpen) return 1;
    if (shack.meltState != kFrozen) return shack.meltState == kDrained ? 6 : 5;
    return (shack.sunlit ? 4 : 2) + shack.coolerUnplugged;
  }

  bool use(uint8 spot) {
    switch (spot) {
    case kLid: moveLid(); break;
    case kCooler: pushCooler(); break;
    case kPlug: unplugCooler(); break;
    case kDrain: drainCooler(); break;
    case kHatch: tryHatch(); break;
    case kShirt:
      if (!shack.examined[kShirt]) examine(kShirt);
      return false;
    default:
      if (!pickupAt(spot)) return false;
      collect(*pickupAt(spot));
    }
    return true;
  }

  void arrive() {
    playFilm(kArrivalFilm);
    then([this] { act(kGettingUp, {{0}, {0, 17}}).footstep(5, kFloorboards, 512, 179); });
    then([this] {
      say(0, 0);
      say(0, 1);
    });
    then([this] {
      face(kFacingPlayer);
      _showingPockets = true;
      say(0, 2);
    });
    then([this] {
      _showingPockets = false;
      say(0, 3);
    });
    atSpot(kDoor, [this] { examine(kDoor); });
    watchInterrogation();
  }

  void watchInterrogation() {
    atSpot(kPeephole, [this] { act(kPeeping, {{0}, {0, 18}}); });
    then([this] {
      showView(View::kBlack);
      talk(kInterrogationCue, 0, 9, 1);
    });
    then([this] {
      showView(View::kRoom);
      act(kPeeping, {{18}, {18, 0}});
    });
    then([this] {
      face(kFacingPlayer);
      std::exchange(shack.interrogationReplayed, 1) ? say(3, random(3)) : say(1, 1);
    });
  }

  void collect(const Pickup &pickup) {
    if (pickup.lookCue && !shack.examined[pickup.spot]) examine(pickup.spot);
    then([this, &pickup] {
      if (_inventory.contains(pickup.item)) return;
      take(pickup.item, shack.taken[pickup.spot]);
      pickup.takeCue ? say(pickup.takeCue, 0) : sayStatic(18, random(2));
    });
  }

  void moveLid() {
    if (shack.meltState != kFrozen) return say(32, 2);
    atSpot(kLid, [this] {
      const unsigned creak = shack.lidOpen ? 11 : 18;
      act(lit(kLiftingLid), shack.lidOpen ? FrameList{{32, 0}} : FrameList())
          .at(creak, soundFrom(1238, 80, 153))
          .at(creak + 4, [this] { _audio.stopEffect(); });
    });
    then([this] {
      shack.lidOpen = !shack.lidOpen;
      rebuild();
      if (shack.lidOpen && !std::exchange(shack.coolerSeen, 1)) say(13, 2);
    });
  }

  void unplugCooler() {
    if (!shack.coolerSeen) return sayStatic(25, 0);
    atSpot(kPlug, [this] { act(lit(kBending), {{0}, {0, 35}, {47, 57}, {35, 1}}).at(45, soundFrom(1273, 83)); });
    then([this] {
      shack.coolerUnplugged = 1;
      rebuild();
      say(17, 0);
    });
  }

  void cleanWindow() {
    if (shack.sunlit) return say(33, 3);
    if (_inventory.desert().clothState == kClothDry) return say(33, 0);
    say(33, 1);
    atSpot(kWindow, [this] { act(kWiping, {{0}, {0, 16}}); });
    then([this] { playFilm(kCleaningFilm); });
    then([this] {
      shack.sunlit = 1;
      _inventory.desert().clothState = kClothDirty;
      rebuild();
      say(33, 2);
    });
  }

  void waitForThaw() {
    walkTo({900, 473}, 2);
    then([this] { say(20, 0); });
    then([this] { fadeOut(500); });
    wait(2000);
    then([this] { fadeIn(500); });
    then([this] { say(20, 1); });
    then([this] { walkTo(kAtCooler, 1); });
    then([this] {
      shack.meltState = kMelted;
      say(13, 5);
    });
  }

  void drainCooler() {
    if (shack.meltState == kFrozen) return shack.coolerSeen ? say(19, 0) : sayStatic(25, 0);
    if (shack.meltState == kDrained) return say(19, 3);
    say(19, 1);
    atSpot(kDrain, [this] {
      act(kBending.sunlit, {{0}, {0, 43}, {44, 44, 129}, {45, 46}, {34, 2}})
          .sound(41, 28)
          .sound(44, 16, 204, 1)
          .at(44, [this] { applyPatch(kPuddle); })
          .at(45, [this] { _drainingSince = now(); });
    });
    then([this] {
      _drainingSince.reset();
      shack.meltState = kDrained;
      walkTo(kAtCooler, 1);
    });
    then([this] { say(19, 2); });
  }

  void pushCooler() {
    if (shack.coolerMoved) return say(14, 0);
    walkTo({1222, 538}, 7);
    then([this] { shack.meltState == kDrained ? pushCoolerAside() : pushInVain(); });
  }

  void pushInVain() {
    act(lit(kPushingInVain), {{0, 24}, {25, 25, 25}, {24, 1}})
        .at(13, [this] { say(14, 1); })
        .speech(DuringSpeech::kRuns);
    then([this] { say(14, shack.meltState == kMelted ? 3 : 2); });
  }

  void pushCoolerAside() {
    say(14, 4);
    then([this] {
      applyPatch(kCoolerLifted);
      act(kPushing).sound(27, 29);
    });
    then([this] {
      shack.coolerMoved = 1;
      shack.hatchState = kLocked;
      rebuild();
      placeActor({1156, 468}, 3);
      say(14, 5);
    });
    atSpot(kHatch, [this] { say(14, 6); });
  }

  void unlockHatch() {
    if (shack.hatchState != kLocked) return say(34, shack.hatchState == kUnlocked ? 2 : 3);
    say(34, 0);
    atSpot(kHatch, [this] {
      act(kUnlocking, {{0}, {0, 42}, {12, 0}}).sound(30, 30).at(31, [this] { applyPatch(kHatchUnlocked); });
    });
    then([this] {
      shack.hatchState = kUnlocked;
      rebuild();
      say(34, 1);
    });
  }

  void tryHatch() {
    switch (shack.hatchState) {
    case kLocked: return say(11, 0);
    case kUnlocked: return openHatch();
    case kOpen: return climbOut();
    }
  }

  void openHatch() {
    atSpot(kHatch, [this] {
      applyPatch(kHatchOpen);
      act(kOpeningHatch, {{1}, {1, 46}}).at(25, soundFrom(1184, 17));
    });
    then([this] {
      shack.hatchState = kOpen;
      rebuild();
    });
  }

  void climbOut() {
    say(42, 0);
    atSpot(kHatch, [this] { act(kClimbingOut, {{1}, {1, 36}}); });
    then([this] {
      _audio.stopMusic();
      _audio.stopEffect();
      demo() ? endChapter() : leaveRoom(kOutside, {618, 386});
    });
  }

  void climbIn() {
    placeActor(kAtHatch, 3);
    act(kClimbingIn, {{0}, {0, 30}}).footstep(24, kFloorboards, 1238);
  }

  void bringHelmetToCooler() {
    switch (_inventory.desert().helmetState) {
    case kHelmetFitted: say(37, 1); break;
    case kHelmetFilled: stirHelmet(); break;
    case kHelmetStirred: say(37, 4); break;
    default: say(37, 0);
    }
  }

  void stirHelmet() {
    say(37, 2);
    atSpot(kCooler, [this] { act(kStirring, {{0}, {0, 26}}).sound(22, 70); });
    then([this] {
      applyPatch(kHelmetPutDown);
      say(37, 5);
    });
    then([this] {
      face(kFacingPlayer);
      say(37, 6);
    });
    then([this] {
      rebuild();
      act(kStirring, {{28, 52}, {46, 52, 7}, {53, 68}}).sound(5, 71, 191).at(81, [this] { _audio.stopEffect(); });
    });
    then([this] {
      _audio.stopEffect();
      _inventory.desert().helmetState = kHelmetStirred;
      say(37, 3);
    });
  }

  // The clips show him at a fixed place, so he goes there even after a click that acts in place.
  void atSpot(Spot id, Step step) {
    then([this, spot = hotspotView(id)] { walkTo(spot.walk, spot.facing); });
    then(std::move(step));
  }

  Playback &act(Clip clip, FrameList frames = {}) { return play(clip, std::move(frames)).ms(kFrameTime); }

  Step soundFrom(int x, uint16 effect, uint8 volume = 255) {
    return [=, this] { _audio.playEffectAt(effect, {x, 200}, volume, 0); };
  }

  bool _showingPockets = false;
};

}  // namespace

extern const VelmoraRoomEntry kVelmoraRoom5030{kRoom, &createVelmoraRoom<Scene5030>, {5031, 5032}};

}  // namespace Kestravel::Velmora
