/*
 * Takes the workshop's catapult from its first, empty shot through loading to the loaded shot.
 * fire() and useLoader() check the state and the town's records, then queue clips, speech and
 * further steps on the room. The state changes in a step after the clips that lead to it, followed
 * by rebuild(), since drawing and hotspots read the same state. Kevin comments on the empty shot
 * and objects to loading while he is there.
 */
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

void Catapult::addTo(VelmoraRoom &workshop) {
  workshop.clips.insert(workshop.clips.end(), {kCatapult, kLoad, kLiftingLoad, kPlacingLoad, kEmptyImpact,
                                               kLoadedImpact, kWorkingLoader, kPullingTrigger});
  workshop.closeUps = {kImpactPicture};
}

void Catapult::fire() {
  if (_state == kFiredEmpty || _state == kFiredLoaded) return _room.say(kFiring, 7);
  const bool loaded = _state == kCatapultLoaded;
  _room.say(kFiring, loaded ? 8 : 0);
  _room.play(kPullingTrigger);
  _room.then([this, loaded] {
    _room.playSound(26);
    // An empty throw starts at 41, the frame that draw() shows before the first shot, and joins
    // the loaded throw at frame 6. A loaded one starts at 0, its own resting frame.
    _room.play(kCatapult, loaded ? FrameList{{0, 40}} : FrameList{{41, 46}, {6, 40}}).showActor();
  });
  _room.then([this, loaded] { _room.say(kFiring, loaded ? 1 : 10); });
  _room.then([this] { showImpact(); });
  _room.then([this, loaded] {
    _room.showView(VelmoraRoomScene::View::kRoom);
    // showImpact() chooses its clip by _state, so the state may change only after the impact has
    // played.
    _state = loaded ? kFiredLoaded : kFiredEmpty;
    _room.rebuild();
    if (loaded) return _room.say(kFiring, 9);
    if (!town.kevinLeft) hearKevinOnShot();
  });
}

void Catapult::showImpact() {
  _room.showView(VelmoraRoomScene::View::kPicture, kImpactPicture);
  _state == kCatapultLoaded ? _room.play(kLoadedImpact).sound(63, 44) : _room.play(kEmptyImpact).sound(58, 28);
}

void Catapult::hearKevinOnShot() {
  _kevin.talk();
  _room.talk(kFiring, {2, 6}, kKevin);
  _room.then([this] { _kevin.resumeWork(); });
}

void Catapult::useLoader() {
  // All three must hold: a shot, the visit state of after the shot, and the answer heard.
  // Otherwise he only speaks.
  const bool hasReason = _state && town.room6190VisitState == kAfterShot && town.sushiAnswer26Heard;
  if (!hasReason) return _room.say(kLoading, 0);
  if (town.loaderUsed) return _room.say(kLoading, !town.kevinLeft ? 6 : _state == kCatapultLoaded ? 11 : 12);
  town.kevinLeft ? _room.monologue(kLoading, {7, 8}) : _room.say(kLoading, 1);
  _room.walkTo(Workshop::kAtLoader, kUpLeft, VelmoraRoomScene::Walk::kStraight);
  _room.play(kWorkingLoader, {{0, kHandOnLoader}});
  _room.then([this] { town.kevinLeft ? load() : hearKevinObject(); });
}

void Catapult::hearKevinObject() {
  _kevin.talk();
  _room.say(kLoading, 13, kKevin);
  _room.talk(kLoading, {2, 5}, kKevin);
  town.loaderUsed = 1;
  _room.play(kWorkingLoader, {{kHandOnLoader, 0}}).speech(DuringSpeech::kFrozen);
  _room.then([this] { _kevin.resumeWork(); });
}

void Catapult::load() {
  _room.playSound(42);
  _room.play(kLiftingLoad).over(kWorkingLoader, {{kHandOnLoader}});
  _room.then([this] {
    _room.say(kLoading, 9);
    _room.playSound(43);
    _room.play(kPlacingLoad).over(kWorkingLoader, {{kHandOnLoader}}).speech(DuringSpeech::kFrozen);
  });
  _room.then([this] {
    _state = kCatapultLoaded;
    // Recorded before rebuild(), because mapSpots() then has to drop the load's old hotspot and
    // put the load on the arm.
    town.catapultLoadPlaced = town.loaderUsed = 1;
    _room.rebuild();
    _room.say(kLoading, 10);
    _room.play(kWorkingLoader, {{kHandOnLoader, 0}}).speech(DuringSpeech::kFrozen);
  });
}

bool Catapult::throwing() const { return _room.playing(kCatapult); }

bool Catapult::showingImpact() const { return _room.playing(kEmptyImpact) || _room.playing(kLoadedImpact); }

void Catapult::draw(DrawTarget surface, bool front) const {
  // Just one of the two passes draws the catapult: the front one while the player's y is 405 or
  // less, so that it covers him. During a throw the playing clip takes its place.
  if (front != hidesPlayer() || (throwing() && _room.drawingRoomAnimation())) return;
  // Frame 41 is the catapult before any shot, 0 with the load on it, and 47, the clip's last,
  // after either shot.
  _room.drawClip(surface, kCatapult, _state == kNeverFired ? 41 : _state == kCatapultLoaded ? 0 : 47);
}

void Catapult::drawLoad(DrawTarget surface) const {
  if (!town.catapultLoadPlaced && !_room.playing(kLiftingLoad) && !_room.playing(kPlacingLoad))
    _room.drawClip(surface, kLoad, 0);
}

void Catapult::mapSpots(RoomMap &map) const {
  if (town.catapultLoadPlaced) map.hotspot(Workshop::kLoadSpot, kNoHotspot);
  if (_state == kCatapultLoaded) return map.hotspots(kArmOrCatapult, kLoadOrNothing, Workshop::kLoadSpot);
  // Before the first shot, places 19 and 20 are the arm and 21 is the catapult. After a shot 19
  // and 21 are the catapult and 20 is nothing; 22 counts only when loaded.
  map.hotspot(kArmOrCatapult, _state ? Workshop::kCatapultSpot : Workshop::kArmSpot);
  map.hotspot(kArmOrNothing, _state ? kNoHotspot : Workshop::kArmSpot);
  map.hotspot(kLoadOrCatapult, Workshop::kCatapultSpot);
  map.hotspot(kLoadOrNothing, kNoHotspot);
}

void Catapult::customizeHotspot(HotspotView &spot, uint8 item) const {
  if (spot.id == Workshop::kLoadSpot && town.catapultLoadPlaced) spot.lookAt = Workshop::kOnArm;
  if (spot.id == Workshop::kCatapultSpot && _state) spot.name = kKnownCatapultName;
  if (spot.id == Workshop::kTriggerSpot && _state) spot.name = kKnownTriggerName;
  // After the empty shot fire() has only a remark to make, so he turns to the trigger and need not
  // walk there.
  if (spot.id == Workshop::kTriggerSpot && !item && _state == kFiredEmpty) spot.use.approach = kTurn;
}

}  // namespace Kestravel::Velmora
