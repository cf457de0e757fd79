// The town's end, with a bucket. Didir readies the site from which the player sets out, once he has his three finds.
#include <algorithm>

#include "velmora/chapter4/didir.h"
#include "velmora/inventory/town_items.h"
#include "velmora/scene/room_scene.h"

namespace Kestravel::Velmora {
namespace {

using namespace TownItem;

// The site has two hotspots at the same place: the room map carries kSiteBefore, and
// applyCustomHotspotState swaps in kSiteAfter once the site is ready.
enum Spot : uint8 { kWayToMap = 1, kBucketSpot = 2, kCharacterSpot = 3, kSiteBefore = 4, kSiteAfter = 5 };
constexpr uint8 kKnownBucketName = 8;
enum Cue : uint16 { kAboutSite = 6, kSettingOut = 9, kWithDidir = 20 };
constexpr uint16 kBucketGonePatch = 5;
constexpr unsigned kGround = 2;  // surface of the footsteps
constexpr Clip kSiteClip{6, 2}, kPlayerLeaving{8, 90}, kDidirAtWork{9, 135}, kDidirLeaving{10, 128};  // chunk, frames
constexpr int kDidirsX = 610;
constexpr Common::Point kAtCharacter{483, 318}, kAtSite{656, 347}, kOnSite{732, 337};

struct Scene6080 final : VelmoraRoomScene {
  using VelmoraRoomScene::VelmoraRoomScene;

  // clang-format off
  static VelmoraRoom describe() {
    return {
      .number = 6080,
      .size = {1412, 600},
      .entry = {141, 457},
      .hotspots = {
        {.id = kWayToMap, .walk = {0, 550}, .lookAt = {-100, 550}, .cursor = kExitDownLeft,
         .look = says(1), .use = {kWalk, leavesTo(Place::kTownMap)}},
        {.id = kBucketSpot, .walk = {95, 358}, .facing = kUpLeft, .lookAt = {76, 335},
         .look = runs(&Scene6080::lookAtBucket), .use = {kWalkAndFace, runs(&Scene6080::takeBucket)}},
        {.id = kCharacterSpot, .walk = kAtCharacter, .facing = kUp, .lookAt = {483, 299},
         .look = {kWalkAndFace, leavesTo(Place::kCloseUp)}, .use = {kWalkAndFace, leavesTo(Place::kCloseUpForTalk)}},
        {.id = kSiteBefore, .walk = kAtSite, .facing = kUpRight, .lookAt = kOnSite,
         .look = runs(&Scene6080::lookAtSite), .use = runs(&Scene6080::remarkOnSite, 7)},
        {.id = kSiteAfter, .walk = kAtSite, .facing = kUpRight, .lookAt = kOnSite,
         .look = runs(&Scene6080::remarkOnSite, 8), .use = {kWalkAndFace, runs(&Scene6080::useSite)}},
        {.id = 6, .lookAt = {1201, 363}, .look = says(10), .use = says(11)},
        {.id = 7, .facing = kDown, .lookAt = {1014, 566}, .look = says(12), .use = says(13)},
      },
      .itemUses = {
        {.items = {kStrap}, .on = kCharacterSpot, .use = says(16)},
        {.items = {kSecondFindAtJoshuas}, .on = kCharacterSpot, .use = says(15)},
        {.items = {kAnyItem}, .on = kCharacterSpot, .use = says(14)},
      },
      .lights = {{100, 100, 100}, {95, 90, 80}},
      .heights = {{.perY = 1.12355f, .base = -218.008f}},
      .walkArea = {.maxX = 1152},
      .foregrounds = {{.chunk = 4, .where = {.minX = 738}}, {.chunk = 7, .where = {.minX = 755, .maxY = 397}}},
      .clips = {kSiteClip, kPlayerLeaving, kDidirAtWork, kDidirLeaving},
    };
  }
  // clang-format on

  void runCustomEntrySequence() override {
    // The two special arrivals return before the greeting check, so only a plain arrival can start
    // the first look around.
    if (enteredAs() == Place::kTownsEndFromCloseUp) return placeActor(kAtCharacter, kUp);
    if (enteredAs() == Place::kTownsEndFromDidir) return arriveWithDidir();
    face(kUpRight);
    if (!town.room6080Greeted) lookAroundFirstTime();
  }

  void lookAroundFirstTime() {
    say(kArriving, 0);
    then([this] { walkTo(kAtSite, kUpRight); });
    then([this] {
      say(kAboutSite, 2);
      town.room6080Greeted = 1;
    });
  }

  void lookAtBucket() { look(4, _bucket); }

  void takeBucket() {
    if (_bucket == kUntouched) lookAtBucket();
    // Queued so that the description, when it is needed, comes before the bucket is taken.
    then([this] {
      take(kBucket, _bucket, kTaken);
      say(5, 0);
    });
  }

  void lookAtSite() { say(kAboutSite, _siteReady ? 1 : town.sushiMet ? 2 : 0); }

  void remarkOnSite(uint16 cue) { say(cue, _siteReady); }

  void arriveWithDidir() {
    placeActor({844, 362}, kUpLeft);
    // Set before the talk, since drawCustomComposite shows Didir standing and moving his mouth
    // only while this is true.
    _didirHere = true;
    talk(kWithDidir, {0, 2}, kDidir);
    then([this] { watchDidirWork(); });
    then([this] {
      // Must change after the work clip and before rebuild: the flag swaps the hotspot, the site's
      // frame and Didir's pose all at once.
      _siteReady = 1;
      rebuild();
      talk(kWithDidir, {3, 7}, kDidir);
    });
    then([this] { watchDidirLeave(); });
    then([this] {
      // Cleared once the leaving clip is over; otherwise drawCustomComposite would put him back in
      // his standing pose.
      _didirHere = false;
      walkTo({734, 402}, kDownLeft, Walk::kStraight);
    });
    then([this] { say(kWithDidir, 8); });
  }

  void watchDidirWork() {
    // sound counts positions from the start of playback while footstepsAtFrames takes frames of
    // the clip, so frame 41 becomes position 41 - 6 = 35.
    constexpr int kFirstFrame = 6;
    play(kDidirAtWork, {{kFirstFrame, 133}})
        .ms(60)
        .showActor()
        .sound(41 - kFirstFrame, 64)
        .footstepsAtFrames({18, 26, 33, 44, 53, 62, 82, 93, 111, 118, 125}, kGround, kDidirsX, 77);
  }

  void watchDidirLeave() {
    face(kDownLeft);
    Playback &walk = play(kDidirLeaving).ms(60).showActor();
    int steps = 0;
    for (const unsigned position : {10, 18, 25, 31, 37, 44, 50, 55, 62, 68, 74, 80, 87, 93, 99, 105, 112, 118, 124}) {
      // The steps grow louder and shift left as he goes: the first has x 610 and volume 51, the
      // seventeenth x 290 and the full 255, and the cap holds the last two at 255.
      const int percent = std::min(100, 20 + 5 * steps);
      walk.footsteps({position}, kGround, kDidirsX - 20 * steps, percent * 255 / 100);
      ++steps;
    }
  }

  // The conditions are tested in order and the first one unmet picks the line; only with all three
  // finds in the inventory does the chapter end.
  void useSite() {
    if (!_siteReady) return say(kSettingOut, 0);
    if (!_inventory.contains(kSafeFind)) return say(kSettingOut, 1);
    if (!_inventory.contains(kFirstFindAtJoshuas) || !_inventory.contains(kSecondFindAtJoshuas))
      return say(kSettingOut, 2);
    leaveTown();
  }

  void leaveTown() {
    say(kSettingOut, 3);
    then([this] { play(kPlayerLeaving, {{0, 32}}); });
    then([this] {
      hold(kPlayerLeaving, 32).lips(12);
      say(kSettingOut, 4);
    });
    // Frames 33 to 43 are skipped because they belong to the mouth of the held pose: 32 plus 12
    // gives 44.
    then([this] { play(kPlayerLeaving, {{44, 89}}).footsteps({8, 15, 23, 30, 37, 44}, kGround, actor().x, 77); });
    endChapter();
  }

  // Before the site is ready the mouth number is the frame itself. Afterwards mouth 3 gives frame
  // 131, and mouth 0 gives 134.
  unsigned didirsFrame() const {
    const unsigned mouth = mouthOf(kDidir) % kMouths;
    if (!_siteReady) return mouth;
    return mouth ? 128 + mouth : 134;
  }

  void applyCustomBackgroundPatches() override {
    if (_bucket == kTaken) applyPatch(kBucketGonePatch);
  }
  void applyCustomHotspotState(RoomMap &map) override {
    map.blockZones({6});
    if (_bucket == kTaken) map.hotspot(kBucketSpot, kNoHotspot);
    if (_siteReady) map.hotspot(kSiteBefore, kSiteAfter);
  }
  void customizeHotspot(HotspotView &spot, uint8) const override {
    if (spot.id == kBucketSpot && _bucket != kUntouched) spot.name = kKnownBucketName;
  }
  void drawCustomComposite(DrawTarget surface, bool front) override {
    if (front) return;
    // Frame 0 is the site before the work, frame 1 the ready one. While Didir is here and has not
    // finished, this clip stays out and only his own is drawn.
    if (_siteReady || !_didirHere) drawClip(surface, kSiteClip, _siteReady);
    if (_didirHere && !drawingRoomAnimation()) drawClip(surface, kDidirAtWork, didirsFrame());
  }

  // Both refer to the town's state rather than to the scene's own. Room 6090 reads scene6082Seen
  // too, to stop offering the talk that leads here.
  uint8 &_bucket = town.item23State, &_siteReady = town.scene6082Seen;
  bool _didirHere = false;
};

}  // namespace

extern const VelmoraRoomEntry kVelmoraRoom6080{
    Scene6080::describe(), &createVelmoraRoom<Scene6080>, {Place::kTownsEndFromCloseUp, Place::kTownsEndFromDidir}};

}  // namespace Kestravel::Velmora
