// The shack in the desert, and all of the shack demo. The way out is a hatch under a cooler full of ice: the sun must
// come in and melt it, and the water must run out, before the cooler can be pushed aside.
#include "velmora/chapter3/shack_cooler.h"

namespace Kestravel::Velmora {
namespace {

using namespace DesertItem;
using namespace ShackRoom;

enum Sound : uint16 { kHatchSound = 17, kCleaningSound = 22, kUnlockingSound = 30 };
constexpr unsigned kFloorboards = 3;
constexpr uint8 kFilmRate = 24;

// clang-format off
const Film kArrivalFilm{.letter = 'E', .rows = {
    film::load(3), film::play(0, 352), film::footstep(kFloorboards, 255), film::play(353),
}, .keepEffects = true, .frameRate = kFilmRate};

const Film kCleaningFilm{.letter = 'E', .rows = {
    film::load(1), film::play(0, 55), film::effect(kCleaningSound), film::play(56),
}, .frameRate = kFilmRate};
// clang-format on

struct Scene5030 final : ShackCooler {
  using ShackCooler::ShackCooler;

  // clang-format off
  static VelmoraRoom describe() {
    // Entries without kWalkAndFace may still gain it at run time: customizeHotspot() sets it, for
    // instance, once the shirt has been examined or when a use opens with a clip. The coordinates
    // of the cooler are those before it is moved.
    return {
      .number = 5030,
      .size = {1376, 600},
      .entry = {623, 447},
      .hotspots = {
        {.id = kDoor, .walk = kAtDoor, .facing = kUpLeft, .lookAt = {42, 451},
         .look = runs(&Scene5030::lookAtDoor), .use = {kWalkAndFace, says(2)}},
        {.id = kPeephole, .walk = kAtDoor, .facing = kUpLeft, .lookAt = {42, 451},
         .look = {kWalkAndFace, runs(&Scene5030::watchInterrogation)}, .use = says(4)},
        {.id = kBackWindow, .walk = {406, 383}, .facing = kUp, .lookAt = {406, 360},
         .look = {kWalkAndFace, says(5)}, .use = {kWalkAndFace, says(6)}},
        {.id = kWindow, .walk = kAtCooler, .facing = kUpRight, .lookAt = {1212, 459},
         .look = {kWalkAndFace, runs(&Scene5030::lookAtWindow)}, .use = {kWalkAndFace, says(8)}},
        {.id = kOddmentSpot, .walk = {942, 407}, .facing = kUp, .lookAt = {942, 385},
         .look = runs(&Scene5030::lookAtPickup, kOddmentSpot), .use = runs(&Scene5030::collect, kOddmentSpot)},
        {.id = kHatch, .walk = kAtHatch, .facing = kUpLeft, .lookAt = {1169, 479},
         .look = runs(&Scene5030::lookAtHatch), .use = runs(&Scene5030::tryHatch)},
        {.id = kShirt, .walk = {406, 383}, .facing = kUpLeft, .lookAt = {371, 336},
         .look = runs(&Scene5030::lookAtShirt), .use = {kWalkAndFace, runs(&Scene5030::tryShirt)}},
        {.id = kCooler, .walk = kAtCooler, .facing = kUpLeft, .lookAt = {1100, 450},
         .look = {kWalkAndFace, runs(&Scene5030::lookAtCooler)}, .use = {kWalkAndFace, runs(&Scene5030::pushCooler)}},
        {.id = kClothSpot, .walk = {1019, 405}, .facing = kUp, .lookAt = {1019, 375},
         .look = runs(&Scene5030::lookAtPickup, kClothSpot), .use = runs(&Scene5030::collect, kClothSpot)},
        {.id = kPlug, .walk = kAtHatch, .facing = kUpLeft, .lookAt = {1271, 477},
         .look = says(16), .use = runs(&Scene5030::unplugCooler)},
        {.id = kDrain, .walk = kAtHatch, .facing = kUpLeft, .lookAt = {1100, 427},
         .look = says(18), .use = runs(&Scene5030::drainCooler)},
        {.id = kPhone, .walk = {495, 381}, .facing = kUpLeft, .lookAt = {545, 362},
         .look = {kWalkAndFace, says(21)}, .use = {kWalkAndFace, says(22)}},
        {.id = kShelf, .walk = {873, 409}, .facing = kUpRight, .lookAt = {844, 385},
         .look = {kWalkAndFace, says(23)}, .use = {kWalkAndFace, says(24)}},
        {.id = kToolSpot, .walk = {974, 406}, .facing = kUpLeft, .lookAt = {974, 380},
         .look = {kWalkAndFace, says(25)}, .use = runs(&Scene5030::collect, kToolSpot)},
        {.id = kFixture, .walk = {262, 426}, .facing = kUp, .lookAt = {253, 399},
         .look = says(40), .use = {kWalkAndFace, says(41)}},
        {.id = kFillingSpot, .walk = {262, 426}, .facing = kUpLeft, .lookAt = {208, 400},
         .look = {kWalkAndFace, says(29)}, .use = runs(&Scene5030::collect, kFillingSpot)},
        {.id = kLiquidSpot, .walk = {609, 379}, .facing = kUpRight, .lookAt = {652, 360},
         .look = runs(&Scene5030::lookAtPickup, kLiquidSpot), .use = runs(&Scene5030::collect, kLiquidSpot)},
        {.id = kLid, .walk = kAtCooler, .facing = kUpRight, .lookAt = {1100, 450},
         .look = {kWalkAndFace, runs(&Scene5030::lookAtLid)}, .use = runs(&Scene5030::moveLid)},
      },
      .itemUses = {
        {.items = {kCloth}, .on = kBackWindow, .use = {kWalkAndFace, says(35)}},
        {.items = {kCloth}, .on = kWindow, .use = runs(&Scene5030::cleanWindow)},
        {.items = {kLiquid}, .on = kWindow, .use = {kWalkAndFace, says(39)}},
        {.items = {kHatchTool}, .on = kWindow, .use = {kWalkAndFace, says(38)}},
        {.items = {kHatchTool}, .on = kHatch, .use = runs(&Scene5030::unlockHatch)},
        {.items = {kHelmetFitting}, .on = kCooler, .use = {kWalkAndFace, says(36)}},
        {.items = {kHelmet}, .on = kCooler, .use = runs(&Scene5030::bringHelmetToCooler)},
      },
      .heights = {{.perY = 0.536585f, .base = 165.2439f}},
      .actor = ActorKind::kShack,
      .clips = {kHatchCover, kPeeping, kStirring, kUnlocking, kWater, kClimbingIn, kClimbingOut, kOpeningHatch,
                kPushing, kWiping, kGettingUp, kLiftingLid.dark, kLiftingLid.sunlit, kCoolerLid.dark, kCoolerLid.sunlit,
                kBending.dark, kBending.sunlit, kPushingInVain.dark, kPushingInVain.sunlit},
      .ambience = {.mode = Ambience::kLoop, .cue = 11},
      .chunks = 50,
      .redirectsWalks = true,
      .shortestRecording = 1000,
      .otherPictures = {kBackground.sunlit},
    };
  }
  // clang-format on

  void runCustomEntrySequence() override {
    // Waking up belongs to the arrival in kShack alone; coming back through the hatch plays just
    // the climb.
    if (enteredAs() == Place::kShack) wakeUp();
    if (enteredAs() == Place::kShackFromHatch) climbIn();
  }

  // Runs the opening as a chain of queued steps: film, getting up, talk, pockets, door,
  // interrogation. Each stage sits in its own step so that it begins when the one before it is
  // over; called directly, they would run into each other.
  void wakeUp() {
    playFilm(kArrivalFilm);
    then([this] { act(kGettingUp, {{0}, {0, 17}}).footsteps({5}, kFloorboards, 512, 179); });
    then([this] { monologue(kWakingUp, {0, 1}); });
    then([this] {
      face(kDown);
      _showingPockets = true;
      say(kWakingUp, 2);
    });
    then([this] {
      _showingPockets = false;
      say(kWakingUp, 3);
    });
    atSpot(kDoor, [this] {
      lookAtDoor();
      // Marked by hand, since noteAction() marks a spot for the player's own look and this one is
      // scripted.
      markExamined(kDoor);
    });
    then([this] { watchInterrogation(); });
  }

  void lookAtDoor() { say(kAboutDoor, shack.interrogationReplayed); }

  // The peeping clip runs from 0 to 18, the talk plays over a black view, and the clip then runs
  // back from 18 to 0. The room must be shown again before that second half.
  void watchInterrogation() {
    act(kPeeping, {{0}, {0, 18}});
    then([this] {
      showView(View::kBlack);
      talk(kInterrogation, {0, 9}, kPartner);
    });
    then([this] {
      showView(View::kRoom);
      act(kPeeping, {{18}, {18, 0}});
    });
    then([this] {
      face(kDown);
      std::exchange(shack.interrogationReplayed, 1) ? say(3, random(3)) : say(kAboutDoor, 1);
    });
  }

  void lookAtShirt() { look(27, shack.examined[kShirt]); }

  void tryShirt() {
    if (!shack.examined[kShirt]) lookAtShirt();
    say(28, 0);
  }

  // The result of pickupAt() is used without a test, so pass only spots that have a pickup;
  // collect() has the same need.
  void lookAtPickup(Spot spot) { look(pickupAt(spot)->lookCue, shack.examined[spot]); }

  void collect(Spot spot) {
    const Pickup &pickup = *pickupAt(spot);
    if (pickup.lookCue && !shack.examined[spot]) lookAtPickup(spot);
    // The inventory is checked when the step runs, not at the click, so a second collect already
    // queued takes nothing. The pickup is captured by reference and must outlive the step.
    then([this, &pickup] {
      if (_inventory.contains(pickup.item)) return;
      take(pickup.item, shack.taken[pickup.spot]);
      pickup.takeCue ? say(pickup.takeCue, 0) : sayTaking();
    });
  }

  void lookAtWindow() { say(7, shack.sunlit); }

  void cleanWindow() {
    if (shack.sunlit) return say(kCleaningWindow, 3);
    if (_inventory.desert().clothState == kClothDry) return say(kCleaningWindow, 0);
    say(kCleaningWindow, 1);
    atSpot(kWindow, [this] { act(kWiping, {{0}, {0, 16}}); });
    then([this] { playFilm(kCleaningFilm); });
    then([this] {
      shack.sunlit = 1;
      _inventory.desert().clothState = kClothDirty;
      rebuild();
      say(kCleaningWindow, 2);
    });
  }

  void lookAtHatch() { shack.hatchState == kOpen ? say(12, 0) : say(10, shack.hatchState == kUnlocked); }

  void unlockHatch() {
    if (shack.hatchState != kLocked) return say(kUnlockingHatch, shack.hatchState == kUnlocked ? 2 : 3);
    say(kUnlockingHatch, 0);
    atSpot(kHatch, [this] {
      // The patch goes on at 31, in the middle of the clip, so the hatch looks unlocked before
      // hatchState says so. The next step sets the state, and rebuild() must come after that.
      act(kUnlocking, {{0}, {0, 42}, {12, 0}}).sound(30, kUnlockingSound).at(31, [this] {
        applyPatch(kHatchUnlocked);
      });
    });
    then([this] {
      shack.hatchState = kUnlocked;
      rebuild();
      say(kUnlockingHatch, 1);
    });
  }

  // One use moves the hatch on by at most one stage: a locked one gets a remark, an unlocked one
  // opens, and climbing out takes another use. Unlocking comes through the item rule for
  // kHatchTool.
  void tryHatch() {
    switch (shack.hatchState) {
    case kLocked: return say(11, 0);
    case kUnlocked: return openHatch();
    case kOpen: return climbOut();
    }
  }

  // Starts the clip with no walk of its own, unlike climbOut(), and so relies on
  // useBeginsWithClip() to have him at the hatch first. The state turns to kOpen after the clip.
  void openHatch() {
    applyPatch(kHatchOpen);
    act(kOpeningHatch, {{1}, {1, 46}}).soundFrom(25, kHatchSound, {1184, 200});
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
      demo() ? endChapter() : leaveRoom(Place::kOutsideShackFromHatch, {618, 386});
    });
  }

  void climbIn() {
    placeActor(kAtHatch, kDownRight);
    act(kClimbingIn, {{0}, {0, 30}}).footsteps({24}, kFloorboards, 1238);
  }

  void noteAction(uint8 hotspot, VelmoraVerb verb, uint8 item) override {
    // Using an item ends here, so it doesn't count as examining the spot.
    if (item) return putItemAway();
    if (verb == VelmoraVerb::kLook) markExamined(hotspot);
  }
  void customizeHotspot(HotspotView &spot, uint8 item) const override {
    const Pickup *pickup = pickupAt(spot.id);
    const bool namedByLooking = pickup && pickup->lookCue;
    if (shack.examined[spot.id]) {
      if (namedByLooking) spot.itemName = pickup->item;
      if (spot.id == kShirt) spot.interfaceName = "shirt";
      if (namedByLooking || spot.id == kShirt || spot.id == kFixture) spot.look.approach = kWalkAndFace;
    }
    if (spot.id == kCooler && shack.coolerMoved) {
      spot.walk = {1054, 448};
      spot.lookAt = {1128, 406};
    }
    // An item with no rule for this spot gets the stock refusal, such as the cloth on the phone.
    // In the demo the cooler refuses items even where a rule exists, as with the helmet.
    if (item && (!descriptor().findItemUse(item, spot.id) || (demo() && spot.id == kCooler)))
      spot.use = {kWalkAndFace, stock(kRefusal)};
    if (!item && (pickup || useBeginsWithClip(spot.id))) spot.use.approach = kWalkAndFace;
    // Comes after the other choices so that in the demo it overrides the approach of both verbs.
    if (demo()) spot.look.approach = spot.use.approach = kWalkAndFace;
    spot.useVariant = captionVariant(spot.id, item);
  }
  bool inventoryPresentation() const override { return _showingPockets; }
  float actorWalkSpeed() const override { return 0.18f; }

  bool useBeginsWithClip(uint8 spot) const {
    return (spot == kLid && shack.meltState == kFrozen) || (spot == kPlug && shack.coolerSeen) ||
           (spot == kHatch && shack.hatchState == kUnlocked);
  }

  // The flag has to be written before updateMaps(), as customizeHotspot() reads it for names and
  // approaches.
  void markExamined(uint8 spot) {
    shack.examined[spot] = 1;
    updateMaps();
  }

  bool _showingPockets = false;
};

}  // namespace

extern const VelmoraRoomEntry kVelmoraRoom5030{
    Scene5030::describe(), &createVelmoraRoom<Scene5030>, {Place::kShackFromHatch, Place::kShackUnused}};

}  // namespace Kestravel::Velmora
