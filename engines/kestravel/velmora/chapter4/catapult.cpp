#include "velmora/chapter4/catapult.h"

#include "velmora/chapter4/town_story.h"

namespace Kestravel::Velmora {
namespace {

// Where the arm lies depends on the catapult's state; these hotspots are only in the mask.
enum ArmPlace : uint8 { kArmOrCatapult = 19, kArmOrNothing = 20, kLoadOrCatapult = 21, kLoadOrNothing = 22 };
enum Name : uint8 { kKnownCatapultName = 17, kKnownTriggerName = 18 };
enum Cue : uint16 { kLoading = 4, kFiring = 10 };
constexpr uint16 kImpactPicture = 22;

// chunk, frames
constexpr Clip kCatapult{6, 48}, kLoad{7, 2}, kLiftingLoad{20, 85}, kPlacingLoad{21, 90};
constexpr Clip kEmptyImpact{23, 59}, kLoadedImpact{24, 134}, kWorkingLoader{25, 16}, kPullingTrigger{26, 20};
constexpr int kHandOnLoader = 9;  // its frame

}  // namespace

// clang-format off
VelmoraRoom CatapultRoom::describeWithCatapult(uint16 number, const Ways &ways, const Verbs &tool,
                                               const Verbs &worker) {
  VelmoraRoom room = describePlace(number, ways, {
    .useLoader = runs(&CatapultRoom::useLoader),
    .load = {runs(&CatapultRoom::lookAtLoad), runs(&CatapultRoom::tryLoad)},
    .catapult = {runs(&CatapultRoom::remarkOnCatapult, 7), runs(&CatapultRoom::remarkOnCatapult, 8)},
    .trigger = {runs(&CatapultRoom::remarkOnCatapult, 9), runs(&CatapultRoom::fire)},
    .arm = {says(11), says(12)},
    .tool = tool,
    .worker = worker,
  });
  room.clips = {kCatapult, kLoad, kLiftingLoad, kPlacingLoad, kEmptyImpact, kLoadedImpact, kWorkingLoader,
                kPullingTrigger};
  room.closeUps = {kImpactPicture};
  return room;
}
// clang-format on

void CatapultRoom::fire() {
  if (_catapult == kFiredEmpty || _catapult == kFiredLoaded) return say(kFiring, 7);
  const bool loaded = _catapult == kCatapultLoaded;
  say(kFiring, loaded ? 8 : 0);
  play(kPullingTrigger);
  then([this, loaded] {
    playSound(26);
    play(kCatapult, loaded ? FrameList{{0, 40}} : FrameList{{41, 46}, {6, 40}}).showActor();
  });
  then([this, loaded] { say(kFiring, loaded ? 1 : 10); });
  then([this] { showImpact(); });
  then([this, loaded] {
    showView(View::kRoom);
    _catapult = loaded ? kFiredLoaded : kFiredEmpty;
    rebuild();
    if (loaded) return say(kFiring, 9);
    if (!town.kevinLeft) hearKevinOnShot();
  });
}

void CatapultRoom::showImpact() {
  showView(View::kPicture, kImpactPicture);
  _catapult == kCatapultLoaded ? play(kLoadedImpact).sound(63, 44) : play(kEmptyImpact).sound(58, 28);
}

void CatapultRoom::hearKevinOnShot() {
  _kevin.talk();
  talk(kFiring, {2, 6}, kKevin);
  then([this] { _kevin.resumeWork(); });
}

void CatapultRoom::useLoader() {
  const bool hasReason = _catapult && town.room6190VisitState == kAfterShot && town.sushiAnswer26Heard;
  if (!hasReason) return say(kLoading, 0);
  if (town.loaderUsed) return say(kLoading, !town.kevinLeft ? 6 : _catapult == kCatapultLoaded ? 11 : 12);
  town.kevinLeft ? monologue(kLoading, {7, 8}) : say(kLoading, 1);
  walkTo(kAtLoader, kUpLeft, Walk::kStraight);
  play(kWorkingLoader, {{0, kHandOnLoader}});
  then([this] { town.kevinLeft ? loadCatapult() : hearKevinObject(); });
}

void CatapultRoom::hearKevinObject() {
  _kevin.talk();
  say(kLoading, 13, kKevin);
  talk(kLoading, {2, 5}, kKevin);
  town.loaderUsed = 1;
  play(kWorkingLoader, {{kHandOnLoader, 0}});
  then([this] { _kevin.resumeWork(); });
}

void CatapultRoom::loadCatapult() {
  playSound(42);
  play(kLiftingLoad).over(kWorkingLoader, {{kHandOnLoader}});
  then([this] {
    say(kLoading, 9);
    playSound(43);
    play(kPlacingLoad).over(kWorkingLoader, {{kHandOnLoader}}).speech(DuringSpeech::kFrozen);
  });
  then([this] {
    _catapult = kCatapultLoaded;
    town.catapultLoadPlaced = town.loaderUsed = 1;
    rebuild();
    say(kLoading, 10);
    play(kWorkingLoader, {{kHandOnLoader, 0}});
  });
}

bool CatapultRoom::showingImpact() const { return playing(kEmptyImpact) || playing(kLoadedImpact); }

void CatapultRoom::drawCatapult(DrawTarget surface, bool front) const {
  if (front != behindCatapult() || (playing(kCatapult) && drawingRoomAnimation())) return;
  drawClip(surface, kCatapult, _catapult == kNeverFired ? 41 : _catapult == kCatapultLoaded ? 0 : 47);
}

void CatapultRoom::drawLoad(DrawTarget surface) const {
  if (!town.catapultLoadPlaced && !playing(kLiftingLoad) && !playing(kPlacingLoad)) drawClip(surface, kLoad, 0);
}

void CatapultRoom::applyCustomHotspotState(RoomMap &map) {
  Workshop::applyCustomHotspotState(map);
  if (town.catapultLoadPlaced) map.hotspot(kLoadSpot, kNoHotspot);
  if (_catapult == kCatapultLoaded) return map.hotspots(kArmOrCatapult, kLoadOrNothing, kLoadSpot);
  map.hotspot(kArmOrCatapult, _catapult ? kCatapultSpot : kArmSpot);
  map.hotspot(kArmOrNothing, _catapult ? kNoHotspot : kArmSpot);
  map.hotspot(kLoadOrCatapult, kCatapultSpot);
  map.hotspot(kLoadOrNothing, kNoHotspot);
}

void CatapultRoom::customizeHotspot(HotspotView &spot, uint8 item) const {
  Workshop::customizeHotspot(spot, item);
  if (spot.id == kLoadSpot && town.catapultLoadPlaced) spot.lookAt = kOnArm;
  if (spot.id == kCatapultSpot && _catapult) spot.name = kKnownCatapultName;
  if (spot.id == kTriggerSpot && _catapult) spot.name = kKnownTriggerName;
  if (spot.id == kTriggerSpot && !item && _catapult == kFiredEmpty) spot.use.approach = kTurn;
}

bool CatapultRoom::roomAnimationInForeground() const { return playing(kCatapult) ? behindCatapult() : behindWorker(); }

}  // namespace Kestravel::Velmora
