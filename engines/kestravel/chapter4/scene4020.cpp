// The cell with the grate in its floor. The skullcracker opens the way down to the dungeon.
#include "chapter4/castle.h"
#include "scene/playable_scene.h"

namespace Kestravel {
namespace {

// Almost everything here turns on the flag kGrateCellOpen. The remarks on the grate, the attempt
// to crack it and the climb down each test it, and crackGrate is the method that sets it. Arriving
// from the dungeon runs climbUp, which plays the clip of climbDown backwards. Both ways out of the
// cell go through the scene-changing calls at the end of an action.
struct Scene4020 final : PlayableScene {
  explicit Scene4020(KestravelEngine &engine);

  void climbUp();
  void climbDown();
  // Neither this nor closeGrate touches the flag; they pick a remark by it. Opening the grate for
  // good is left to crackGrate.
  void openGrate() { say(flag(kGrateCellOpen) ? kOpenAlready : cue(3)); }
  void closeGrate() { say(flag(kGrateCellOpen) ? kShutAlready : kNoNeedVaried); }
  void crackGrate();
};

// Shared by both climbs, so a change to the clip has to suit it forwards and in reverse.
constexpr uint8 kClimbChunk = 6, kClimbFrames = 13;
constexpr Remark kGrateIsShut = cue(5), kGrateIsOpen = cue(6);
constexpr SceneActorPose kAtGrate = {613, 279, kLeft};

constexpr SceneLayerSpec kLayers[] = {{.chunk = 5, .frames = 26, .loopMillis = 75}};

// The entry from the dungeon asks for no fade because climbUp does its own, once the right frame
// is up.
constexpr SceneEntry kEntries[] = {
    {.state = kGrateCellFromDungeon, .from = kAtGrate, .then = script<&Scene4020::climbUp>()},
    {.from = {80, 371, kRight}, .to = {206, 405}, .fadesIn = true, .firstVisit = kGrateCellSeen},
};

constexpr RouteRule kRouteRules[] = {
    {.from = 3, .to = 4, .facing = kUpRight, .steps = kShortSteps, .stepsOf = kUpRight},
    {.from = 3, .to = 1, .facing = kLeft, .steps = kShortSteps, .stepsOf = kLeft},
    {.stretch = RouteRule::kLast, .from = 3, .facing = kLeft, .steps = kShortSteps, .stepsOf = kLeft},
};

// clang-format off
constexpr SceneAction kActions[] = {
    saysEach(301, 302, 1),
    runs<&Scene4020::openGrate>(303),
    runs<&Scene4020::closeGrate>(304),
    says(305, 4),
    runs<&Scene4020::climbDown>(306),
    leavesTo(307, kHeckersRoomFromBelow),
    runs<&Scene4020::crackGrate>(308),
};
// clang-format on

PlayableSceneConfig scene4020Config() {
  return {
      .sceneId = 4020,
      .layout = {5, 5, 7},
      .viewport = 128,
      .startPose = {80, 371, kRight},
      .walkableRegions = regionsUpTo(2),
      .presentsPreview = false,
      .usesActorDepthTest = true,
      .layers = kLayers,
      .entries = kEntries,
      .actions = kActions,
      .routeRules = kRouteRules,
      .exit = {.fadeToBlack = true},
  };
}

Scene4020::Scene4020(KestravelEngine &engine) : PlayableScene(engine, scene4020Config()) {}

void Scene4020::climbUp() {
  // Reversed, the clip begins with frame 12, which is kClimbFrames - 1. That frame is put up
  // before the fade, so the room appears with him already in the opening.
  overlay().beginActorReplacement(kClimbChunk, kClimbFrames);
  overlay().setFrame(kClimbFrames - 1);
  sequence().fadeFromBlack();
  // Position 0 of the reversed clip has been on screen during the fade, so playing starts at 1. If
  // the run returns false, the turn and the walk are dropped.
  if (!runActorReplacement(ActionOverlaySpec(kClimbChunk, kClimbFrames, 75).reverse().startAt(1))) return;
  turnActor(kUpLeft);
  walkActiveActorTo(kAtGrate);
}

void Scene4020::climbDown() {
  if (!flag(kGrateCellOpen)) return say(kGrateIsShut);
  // The chain keeps the order: the climb plays first, and the change of scene follows it.
  sequence().actorReplacement(ActionOverlaySpec(kClimbChunk, kClimbFrames, 75)).leaveTo(kDungeonFromAbove);
}

void Scene4020::crackGrate() {
  // Frames 8 to 15 are the part that repeats: five passes fill positions 9 to 48, and 6, 4, 2, 0
  // at 49 to 52 lead back to the start. The sound below loops from position 9 and stops at 49,
  // just around those passes, so whoever changes this table must move both numbers too.
  static constexpr uint8 kFrames[] = {0,  0,  1,  2,  3,  4,  5,  6,  7,  8,  9,  10, 11, 12, 13, 14, 15, 8,
                                      9,  10, 11, 12, 13, 14, 15, 8,  9,  10, 11, 12, 13, 14, 15, 8,  9,  10,
                                      11, 12, 13, 14, 15, 8,  9,  10, 11, 12, 13, 14, 15, 6,  4,  2,  0};

  // The flag is tested before the item because success uses the skullcracker up. The other way
  // round, an open grate would be called shut.
  if (flag(kGrateCellOpen)) return say(kGrateIsOpen);
  if (!hasInventoryItem(DuzItem::kSkullcracker)) return say(kGrateIsShut);
  runActorReplacement(ActionOverlaySpec(7, 16, kFrames, 75).loopingSoundAt(9, 57, 50).stopSoundAt(49));
  // The result of the run is not looked at, so this also ends the loop when the clip stops short
  // of position 49.
  stopSound();
  sequence().useUpItem(DuzItem::kSkullcracker).commit(kGrateCellOpen).say(kGrateIsOpen);
}

}  // namespace

std::unique_ptr<GameScene> createScene4020(KestravelEngine &engine) { return std::make_unique<Scene4020>(engine); }

}  // namespace Kestravel
