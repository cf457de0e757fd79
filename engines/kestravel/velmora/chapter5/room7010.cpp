// Above the village, where the Hopi chapter begins. Two bones bring down an anchor, from which the player descends.
#include "velmora/inventory/hopi_items.h"
#include "velmora/scene/room_scene.h"

namespace Kestravel::Velmora {
namespace {

using namespace HopiItem;

// clang-format off
enum Spot : uint8 {
    // kBrinkOrAnchor marks the area at the brink in the mask, and applyCustomHotspotState turns it
    // into kAnchorSpot or kBrink according to the anchor's stage.
    kBoneSpot = 2, kBrink = 4, kAnchorsPlace = 5, kAnchorSpot = 6, kHeap = 8, kInHeap = 9,
    kBrinkOrAnchor = 11,  // only in the mask
};
constexpr uint8 kKnownLongBoneName = 15;
enum Cue : uint16 {
    kOpening = 0, kAboutBones = 3, kTakingBone = 4, kTakingDown = 13, kSettingUp = 14, kDescending = 15,
    kSearchingHeap = 17, kTakingLongBone = 19,
};
// clang-format on
enum AnchorStage : uint8 { kAnchorInPlace, kAnchorTakenDown, kAnchorSetUp };
// The heap runs through these stages in order. The room saves the current one, and the patches,
// the hotspots, the spot's name and the spoken lines depend on it.
enum HeapStage : uint8 { kHeapUntouched, kHeapSearched, kLongBoneSeen, kLongBoneTaken };
enum Patch : uint16 { kSearchedHeap = 12, kEmptyHeap = 13, kBoneGone = 14 };
// Frames count from zero, so kGearUp with its 200 frames ends at 199, the last one descend plays.
constexpr Clip kScenery{4, 50}, kAnchorAsFound{5, 2}, kTakeDown{6, 45}, kSetUp{7, 54};  // chunk, frames
constexpr Clip kAnchorAtBrink{8, 1}, kGearUp{9, 200}, kDescent{10, 56};
constexpr Common::Point kAtBones{249, 411}, kAtHeap{507, 444}, kOnHeap{629, 485};
constexpr Common::Point kAtBrink{1180, 307}, kAtAnchorsPlace{1180, 308}, kOnBrink{1193, 299};

// clang-format off
const Film kOpeningFilm{.letter = 'G', .rows = {
    film::load(1), film::loopMusic(18), film::still(0),
    film::speak(kOpening, 0), film::speak(kOpening, 1), film::speak(kOpening, 2),
    film::music(19), film::effect(31),
    film::lines(kOpening, 3), film::play(1, 110), film::waitLines(),
    film::lines(kOpening, 4), film::play(111, 249), film::waitLines(),
    film::lines(kOpening, 5), film::play(250, 316), film::waitLines(),
}};
// clang-format on

struct Scene7010 final : VelmoraRoomScene {
  using VelmoraRoomScene::VelmoraRoomScene;

  // clang-format off
  static VelmoraRoom describe() {
    // The climbing gear on kAnchorSpot names no approach here, because descend refuses it while
    // the anchor is where it was found. customizeHotspot adds the walk once the anchor is set up.
    return {
      .number = 7010,
      .size = {1400, 760},
      .entry = kAtBrink,
      .facing = kUpRight,
      .hotspots = {
        {.id = 1, .facing = kUpLeft, .lookAt = {153, 397},
         .look = says(1), .use = says(2)},
        {.id = kBoneSpot, .walk = kAtBones, .facing = kUpRight, .lookAt = {282, 366},
         .look = runs(&Scene7010::lookAtBones), .use = {kWalkAndFace, runs(&Scene7010::takeBone)}},
        {.id = 3, .facing = kUpRight, .lookAt = {281, 360},
         .look = says(5), .use = says(6)},
        {.id = kBrink, .walk = kAtBrink, .facing = kUpRight, .lookAt = kOnBrink,
         .look = runs(&Scene7010::lookAtBrink), .use = says(8)},
        {.id = kAnchorsPlace, .walk = kAtAnchorsPlace, .facing = kUpRight, .lookAt = kOnBrink,
         .look = {kWalkAndFace, runs(&Scene7010::tellViewer, 9, 0)}, .use = says(10)},
        {.id = kAnchorSpot, .walk = {189, 505}, .facing = kUpLeft, .lookAt = {130, 468},
         .look = {kWalkAndFace, runs(&Scene7010::lookAtAnchor)}, .use = runs(&Scene7010::tryAnchor)},
        {.id = kHeap, .walk = kAtHeap, .facing = kDownRight, .lookAt = kOnHeap,
         .look = {kWalkAndFace, runs(&Scene7010::tellViewer, 16, 0)},
         .use = {kWalkAndFace, runs(&Scene7010::searchHeap)}},
        {.id = kInHeap, .walk = kAtHeap, .facing = kDownRight, .lookAt = kOnHeap,
         .look = {kWalkAndFace, runs(&Scene7010::lookIntoHeap)}, .use = {kWalkAndFace, runs(&Scene7010::takeLongBone)}},
      },
      .itemUses = {
        {.items = {kClimbingGear}, .on = kBrink, .use = {kWalkAndFace, runs(&Scene7010::tryGearAtBrink)}},
        {.items = {kClimbingGear}, .on = kAnchorSpot, .use = runs(&Scene7010::descend)},
        {.items = {kLongBone}, .on = kAnchorSpot, .use = {kWalkAndFace, runs(&Scene7010::takeAnchorDown)}},
        {.items = {kAnchor}, .on = kAnchorsPlace, .use = {kWalkAndFace, runs(&Scene7010::setAnchorUp)}},
      },
      .lights = {{100, 100, 100}, {55, 45, 45}, {65, 55, 55}, {90, 80, 80}},
      .heights = {{.perY = 0.71022725f, .base = 32.5892f, .perX = -0.09627728f}},
      .walkArea = {.minX = 189, .maxX = 1180, .maxY = 599},
      .actor = ActorKind::kFirst,
      .foregrounds = {{.chunk = 11}},
      .loops = {kScenery},
      .clips = {kAnchorAsFound, kTakeDown, kSetUp, kAnchorAtBrink, kGearUp, kDescent},
      .ambience = {.effects = {{.cue = 12, .volume = 204, .channel = 1}}},
    };
  }
  // clang-format on

  void runCustomEntrySequence() override {
    // The film and the lines after it run only until openingFilmSeen is set, which happens in the
    // last queued step.
    if (hopi.openingFilmSeen) return;
    playFilm(kOpeningFilm);
    then([this] {
      _audio.playMusic(11, false);
      say(kOpening, 6);
    });
    then([this] {
      tellViewer(kOpening, 7);
      hopi.openingFilmSeen = 1;
    });
  }

  // The first search yields kSplintStuff and moves the heap to kHeapSearched, which opens kInHeap
  // in place of kHeap.
  void searchHeap() {
    say(kSearchingHeap, 0);
    then([this] {
      take(kSplintStuff, _heap, kHeapSearched);
      playSound(11);
      say(kSearchingHeap, 1);
    });
  }

  void lookIntoHeap() {
    tellViewer(18, _heap == kHeapSearched ? 0 : 1);
    _heap = kLongBoneSeen;
    rebuild();
  }

  void takeLongBone() {
    // A player who grabs the bone without having looked gets the look first, so its line is not
    // skipped.
    if (_heap == kHeapSearched) lookIntoHeap();
    pickUp(kTakingLongBone, kLongBone, _heap, kLongBoneTaken);
  }

  void lookAtBones() {
    if (hopi.boneSpotExamined) return say(kAboutBones, _boneTaken ? 3 : 2);
    say(kAboutBones, 0);
    then([this] { walkTo(kAtBones, kUpRight); });
    then([this] {
      say(kAboutBones, 1);
      hopi.boneSpotExamined = 1;
    });
  }

  void takeBone() {
    // The long bone from the heap has to be in the inventory before a bone can be taken here, and
    // this check comes ahead of the one for a bone already taken.
    if (!_inventory.contains(kLongBone)) return say(kTakingBone, 0);
    if (_boneTaken) return say(kTakingBone, 3);
    say(kTakingBone, 1);
    then([this] {
      take(kBone, _boneTaken);
      playSound(13, 230);
      say(kTakingBone, 2);
    });
  }

  void lookAtAnchor() { say(11, _anchor == kAnchorInPlace ? 0 : 1); }

  void tryAnchor() { _anchor == kAnchorSetUp ? sayStock(kNoUse) : say(12, 0); }

  void takeAnchorDown() {
    if (!_inventory.hopi().boneBundleMade) return say(kTakingDown, 0);
    // Once set up, the anchor at the brink answers as kAnchorSpot too, so the long bone can be
    // used on it again. Without this check it would be taken down a second time.
    if (_anchor == kAnchorSetUp) return sayStock(kNoUse);
    say(kTakingDown, 1);
    then([this] {
      // The stage changes before the clip starts, so that drawCustomComposite stops drawing the
      // anchor as found while the clip shows it being taken down. The item follows only after the
      // clip.
      _anchor = kAnchorTakenDown;
      rebuild();
      play(kTakeDown).sound(25, 15);
    });
    then([this] {
      _inventory.add(kAnchor);
      say(kTakingDown, 2);
    });
  }

  // Here the order is the reverse of takeAnchorDown: the item goes as the clip starts, but the
  // stage changes only after it. An earlier change would draw the anchor at the brink before the
  // clip has put it there.
  void setAnchorUp() {
    say(kSettingUp, 0);
    then([this] {
      _inventory.remove(kAnchor);
      play(kSetUp).sound(24, 16);
    });
    then([this] {
      _anchor = kAnchorSetUp;
      rebuild();
      say(kSettingUp, 1);
    });
  }

  // The flag serves as the line number: 0 before the gear was tried at the brink, 1 after.
  void lookAtBrink() { say(7, _gearTried); }

  void tryGearAtBrink() { look(20, _gearTried); }

  void descend() {
    // A taken-down anchor has no kAnchorSpot on the map, so past this check the anchor stands at
    // the brink.
    if (_anchor == kAnchorInPlace) return sayStatic(kRefusalCue, 2);
    say(kDescending, 0);
    then([this] {
      _inventory.remove(kClimbingGear);
      _audio.stopMusic();
      // The clip is split for the line spoken in the middle of it. From step 54 on, _gearHangs
      // makes drawCustomComposite show the first frame of kDescent behind the player.
      play(kGearUp, {{0, 80}}).sound(16, 17, 217).at(54, [this] { _gearHangs = true; });
    });
    then([this] {
      hold(kGearUp, 80).lips(12);
      say(kDescending, 1);
    });
    // The rest starts at 93 because frames 81 to 92, twelve in number as in lips(12), belong to
    // the talking in the step before.
    then([this] { play(kGearUp, {{93, 199}}).sound(25, 18, 204); });
    then([this] {
      // The descent clip now shows the gear itself, so the still frame of it has to go.
      _gearHangs = false;
      play(kDescent);
      panCamera({camera().x, 160}, 4, 80);
    });
    leaveRoom(Place::kVillage);
  }

  void applyCustomBackgroundPatches() override {
    if (_heap != kHeapUntouched) applyPatch(_heap == kLongBoneTaken ? kEmptyHeap : kSearchedHeap);
    if (_boneTaken) applyPatch(kBoneGone);
  }
  void applyCustomHotspotState(RoomMap &map) override {
    if (_anchor != kAnchorInPlace) map.hotspot(kAnchorSpot, kNoHotspot);
    // After the anchor is taken down and before it is set up, this area stays kBrink, and neither
    // place offers kAnchorSpot.
    map.hotspot(kBrinkOrAnchor, _anchor == kAnchorSetUp ? kAnchorSpot : kBrink);
    // Before the search, both areas of the heap act as kHeap. Afterwards only kInHeap remains,
    // until the long bone is taken.
    _heap == kHeapUntouched ? map.hotspot(kInHeap, kHeap) : map.hotspot(kHeap, kNoHotspot);
    if (_heap == kLongBoneTaken) map.hotspot(kInHeap, kNoHotspot);
  }
  void customizeHotspot(HotspotView &spot, uint8 item) const override {
    if (spot.id == kInHeap && _heap == kLongBoneSeen) spot.name = kKnownLongBoneName;
    if (spot.id == kBrink && item == kClimbingGear && _gearTried) spot.use.approach = kTurn;
    if (spot.id == kBoneSpot && !item) {
      // While takeBone would refuse for want of the long bone, the player only turns to the spot
      // instead of walking over.
      if (_heap != kLongBoneTaken) spot.use.approach = kTurn;
      if (_heap == kLongBoneTaken) spot.useVariant = "bone";
      // This comes after the "bone" variant so that it replaces it once the bone is taken.
      if (_boneTaken) spot.useVariant = "more_bones";
    }
    if (spot.id == kAnchorSpot && _anchor == kAnchorSetUp) {
      // The described position belongs to the place where the anchor was found. Once it is set up,
      // walking, facing and looking have to lead to the brink instead.
      spot.walk = kAtAnchorsPlace;
      spot.facing = kUpRight;
      spot.lookAt = kOnBrink;
      if (item == kClimbingGear) spot.use.approach = kWalkAndFace;
    }
  }
  int sceneViewportYOffset() const override { return 0; }
  void drawCustomComposite(DrawTarget surface, bool front) override {
    if (front) return;
    if (_gearHangs) drawClip(surface, kDescent, 0);
    if (_anchor == kAnchorInPlace) drawClip(surface, kAnchorAsFound, 1);
    if (_anchor == kAnchorSetUp) drawClip(surface, kAnchorAtBrink, 0);
  }

  // These are references into the chapter's shared state, so assigning to them changes what later
  // visits find. _gearHangs belongs to this scene object alone and starts out false.
  uint8 &_anchor = hopi.hotspotSixStage, &_heap = hopi.boneHeapStage;
  uint8 &_boneTaken = hopi.boneSpotItemTaken, &_gearTried = hopi.hotspotFourItemTried;
  bool _gearHangs = false;
};

}  // namespace

// A const at namespace scope is private to its source file unless declared extern, so the keyword
// is needed for the entry to be reachable from elsewhere.
extern const VelmoraRoomEntry kVelmoraRoom7010{Scene7010::describe(), &createVelmoraRoom<Scene7010>, {}};

}  // namespace Kestravel::Velmora
