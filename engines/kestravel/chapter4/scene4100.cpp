// The dim corridor whose doors join the rooms of the castle.
#include "chapter4/castle.h"
#include "scene/playable_scene.h"

namespace Kestravel {
namespace {

struct Scene4100 final : PlayableScene {
  explicit Scene4100(KestravelEngine &engine);

  void buildLook(SceneLook &look) override;
  bool adjustCustomWalkTargetToFloorMask(int &x, int &y) const override;

  void enterCardRoom();
  void enterDarirorodsRoom() { goThroughDoor(6, kDarirorodsRoom); }
  void enterCoffinChamber() { goThroughDoor(7, kCoffinChamber); }
  // The three room doors share this: the chunk picks the animation that stands in for Duz, and the
  // state picks both the next room and the way into it.
  void goThroughDoor(uint8 chunk, uint16 state);
  // A demo skips the bridge scene and goes straight to the state that crossing the bridge leads
  // to.
  void goToBridge() { leaveTo(engine().isDemo() ? kHeckersRoomFromBridge : kBridgeFromCorridor); }
  void makeLastRemark() { say(engine().restoredContentEnabled() ? cue(6) : staticCue(6)); }
};

// Index of the only row in kSpeakers, which enterCardRoom passes to sayAs.
constexpr uint8 kVoiceBehindDoor = 0;
constexpr uint8 kSpotNotInDemos = 7;
constexpr Remark kDoorRemark = cue(1, 0, 2);

// Rows with a .to give Duz a second point to go to after he appears; the others leave him at
// .from. The last row names no state and sets only a pose.
constexpr SceneEntry kEntries[] = {
    {.state = kCorridorFromBridge, .from = {286, 245, kRight}, .to = {382, 312}, .fadesIn = true},
    {.state = kCorridorFromCardRoom,
     .sound = kHeavyDoorShutsSound,
     .from = {147, 164, kRight},
     .fadesIn = true,
     .firstVisit = kDoorCorridorSeen},
    {.state = kCorridorFromDarirorodsRoom, .sound = kHeavyDoorShutsSound, .from = {358, 117, kDown}, .fadesIn = true},
    {.state = kCorridorFromCoffinChamber, .sound = kHeavyDoorShutsSound, .from = {497, 119, kDown}, .fadesIn = true},
    {.state = kCorridorFromTrophyRoom, .from = {660, 140, kDown}, .to = {568, 116}, .fadesIn = true},
    {.from = {286, 245, kRight}},
};

constexpr Speaker kSpeakers[] = {{.anchor = {134, 50}, .colour = kVorezuvuColour}};

// The last value takes the steps of kUpLeft whatever way Duz faces, so the stretches to the left
// and to the right below share one set of steps.
constexpr RouteRule withShortestSteps(RouteRule::Stretch stretch, uint8 from, uint8 to, uint8 facing) {
  return {stretch, from, to, facing, kShortestSteps, kUpLeft};
}

// clang-format off
constexpr RouteRule kRouteRules[] = {
    withShortestSteps(RouteRule::kCrossing, 6, 5, kLeft),
    withShortestSteps(RouteRule::kCrossing, 3, 8, kRight),
    withShortestSteps(RouteRule::kCrossing, 6, 17, kRight),
    withShortestSteps(RouteRule::kLast, 3, 8, kRight),
    withShortestSteps(RouteRule::kLast, 6, 17, kRight),
};

// The first six handlers come in pairs, one pair for each door: the odd one gives the shared
// remark and the even one goes through, as with 301 and 302 for the card room.
constexpr SceneAction kActions[] = {
    says(301, kDoorRemark),
    runs<&Scene4100::enterCardRoom>(302),
    says(303, kDoorRemark),
    runs<&Scene4100::enterDarirorodsRoom>(304),
    says(305, kDoorRemark),
    runs<&Scene4100::enterCoffinChamber>(306),
    saysEach(307, 308, 2),
    runs<&Scene4100::goToBridge>(309),
    says(310, 4),
    leavesTo(311, kTrophyRoom),
    says(312, 5),
    runs<&Scene4100::makeLastRemark>(313),
};
// clang-format on

constexpr AmbientSound kAmbientSounds[] = {nightNoises(2, 4, 50)};

// The region mask takes those up to 6 out of those up to 19, so the first regions are not
// walkable.
PlayableSceneConfig scene4100Config() {
  return {
      .sceneId = 4100,
      .layout = {5, 5, 7},
      .viewport = {64, 64, 112},
      .startPose = {382, 312, kRight},
      .actorBank = ActorBank::kDuzSmallest,
      .steps = kShortestSteps,
      .walkableRegions = regionsUpTo(19) & ~regionsUpTo(6),
      .presentsPreview = false,
      .usesActorDepthTest = true,
      .entries = kEntries,
      .actions = kActions,
      .speakers = kSpeakers,
      .routeRules = kRouteRules,
      .walkArea = {.maxX = 660, .maxY = 444},
      .ambientSounds = kAmbientSounds,
      .paletteCycle = {168, 175, 300},
      .exit = {.fadeToBlack = true, .stopAmbience = true},
  };
}

Scene4100::Scene4100(KestravelEngine &engine) : PlayableScene(engine, scene4100Config()) {}

void Scene4100::buildLook(SceneLook &look) {
  // The darkened range ends at 167, just short of the colours 168 to 175 that the palette cycle in
  // the configuration uses.
  look.darken(1, 167, 4);
  // Restored content brings the spot back even in a demo, so both conditions must hold before it
  // goes.
  if (engine().isDemo() && !engine().restoredContentEnabled()) look.removeItem(kSpotNotInDemos);
}

// The lowest rows count only in a column that has no other floor.
bool Scene4100::adjustCustomWalkTargetToFloorMask(int &x, int &y) const {
  // The second try runs only if the first finds no floor. It keeps the limit on x but drops the
  // one of 444 on y. The result is false when both fail.
  return moveToFloor(config().walkArea, x, y) || moveToFloor({.maxX = config().walkArea.maxX}, x, y);
}

// The Spanish demo ends in that room, which it reaches only by the rope.
void Scene4100::enterCardRoom() {
  if (!isSpanishDemo(engine())) return goThroughDoor(5, kCardRoomFromCorridor);
  // No door opens and no state changes here: Duz speaks, the voice answers, and Duz speaks again,
  // all from text 7.
  sequence().say(7).sayAs(kVoiceBehindDoor, 7, 1).say(7, 2);
}

void Scene4100::goThroughDoor(uint8 chunk, uint16 state) {
  // Leaving comes last in the chain, because the animation and the sound belong to this room.
  sequence().actorReplacement(ActionOverlaySpec(chunk, 3, 75)).sound(kDoorOpensSound).leaveTo(state);
}

}  // namespace

std::unique_ptr<GameScene> createScene4100(KestravelEngine &engine) { return std::make_unique<Scene4100>(engine); }

}  // namespace Kestravel
