// The corridor behind Bruno's room. An object in it decides to which of two side rooms the exit door leads.
#include "chapter7/mansion.h"
#include "scene/playable_scene.h"

namespace Kestravel {
namespace {

struct Scene7070 final : PlayableScene {
  explicit Scene7070(KestravelEngine &engine);

  void buildLook(SceneLook &look) override;

  void goBack() { sequence().sound(kDoorOpensSound).leaveTo(kBrunosRoomFromCorridor); }
  void prepareExitDoor();
  void useExitDoor();
  void prepareObject();
  void workObject();
  void remarkWithAfterthought() { sequence().say(23).say(restored(staticCue(48))); }
};

enum : uint8 { kDoorStuck, kDoorPrepared, kDoorPassed };                             // kExitDoor
enum : uint8 { kObjectUntouched, kObjectPrepared, kObjectWorked, kObjectFinished };  // kCorridorObject

// Restored content: the lower and the upper spot, both reached like their neighbour.
enum : uint8 { kObjectSurroundings = 3, kNeighbourSpot, kLowerSpot = 9, kObjectSpot, kUpperSpot };

constexpr uint16 kUpperSpotHandler = 322;
constexpr SceneActorPose kOutsideBrunosDoor = {890, 417, kUpLeft};
constexpr SceneEntry kEntries[] = {
    {.state = kCorridorJustUnlocked, .from = kOutsideBrunosDoor, .to = {690, 375}, .firstVisit = kExitCorridorSeen},
    {.state = kCorridorFromBrunosRoom,
     .sound = kDoorShutsSound,
     .from = kOutsideBrunosDoor,
     .to = {690, 375},
     .firstVisit = kExitCorridorSeen},
    {.state = kCorridorFromSideRoom, .sound = kDoorShutsSound, .from = {372, 276, kLeft}, .to = {330, 313}},
};

constexpr ForegroundPiece kForeground[] = {
    {.chunk = 6, .level = ForegroundPiece::kOverAll, .maxX = 249},
    {.chunk = 5, .level = ForegroundPiece::kOverAll, .minX = 250, .maxY = 307},
};

constexpr uint8 kTradingFrames[] = {0, 1, 2, 3, 3, 4, 5, 6, 9, 7, 8, 4, 3, 3, 2, 1, 0};
constexpr Pickup kTrade = {
    .gives = ZuzItem::kCorridorFind,
    .uses = ZuzItem::kCloakroomFind,
    .chunk = 7,
    .frames = 10,
    .map = kTradingFrames,
    .before = cue(15),
};

// clang-format off
constexpr SceneAction kActions[] = {
    runs<&Scene7070::goBack>(301),
    saysEach(302, 304, 1),
    runs<&Scene7070::remarkWithAfterthought>(305),
    saysBy(306, 5, {kExitDoor, kDoorPassed}),
    runs<&Scene7070::useExitDoor>(307),
    saysEach(308, 311, 7),
    says(312, restored(cue(11))),
    says(313, restored(cue(12))),
    says(314, 22),
    saysBy(315, 13, {kExitDoor, kDoorPassed}),
    runs<&Scene7070::workObject>(316),
    picksUp(317, kTrade),
    says(318, cue(15, 1)),
    runs<&Scene7070::prepareExitDoor>(319),
    runs<&Scene7070::prepareObject>(320),
    says(321, 18),
    says(kUpperSpotHandler, cue(11, 2)),
};
// clang-format on

PlayableSceneConfig scene7070Config() {
  return {
      .sceneId = 7070,
      .layout = {13, 5, 12},
      .viewport = 104,
      .startPose = {690, 375, kUpLeft},
      .walkableRegions = regions(1),
      .entries = kEntries,
      .actions = kActions,
      .foreground = kForeground,
      .ambience = createLoopingAmbientAudioProfile(50),
  };
}

Scene7070::Scene7070(KestravelEngine &engine) : PlayableScene(engine, scene7070Config()) {}

void Scene7070::buildLook(SceneLook &look) {
  if (flag(kCorridorObject) == kObjectUntouched)
    look.turnItem(kObjectSpot, kObjectSurroundings);
  else
    look.patch(10);

  if (!engine().restoredContentEnabled()) return;
  look.targetOf(kLowerSpot, kNeighbourSpot).overrideRect(kLowerSpot, {276, 270, 328, 292});
  look.targetOf(kUpperSpot, kNeighbourSpot).overrideRect(kUpperSpot, {276, 230, 328, 252});
  look.name(kUpperSpot, kLowerSpot).defaultVerb(kUpperSpot, kLook);
  look.verb(kUpperSpot, kTake, kUpperSpotHandler, kWalksAndTurns)
      .verb(kUpperSpot, kLook, kUpperSpotHandler, kWalksAndTurns);
}

void Scene7070::prepareExitDoor() {
  static constexpr uint8 kFrames[] = {0, 6, 5, 4, 3, 2, 1, 5, 6, 7, 8, 9, 8, 7, 8, 9, 8, 7,
                                      8, 9, 8, 7, 8, 9, 8, 7, 6, 5, 1, 2, 3, 4, 5, 6, 0};

  if (flag(kExitDoor) != kDoorStuck) return useExitDoor();
  sequence()
      .say(16, 0)
      .actorReplacement(ActionOverlaySpec(9, 10, kFrames, 75))
      .commit(kExitDoor, kDoorPrepared)
      .say(16, 1);
}

void Scene7070::useExitDoor() {
  if (flag(kExitDoor) == kDoorStuck) return say(6);
  sequence()
      .actorReplacement(ActionOverlaySpec(8, 4, 75).holdFirstFrame())
      .sound(kDoorOpensSound)
      .commit(kExitDoor, kDoorPassed)
      .leaveTo(flag(kCorridorObject) >= kObjectFinished ? kGatedRoom : kSideRoom);
}

void Scene7070::prepareObject() {
  static constexpr uint8 kFrames[] = {0,  1,  2,  3,  4,  5,  6,  7,  8,  8,  9,  10, 11, 12,
                                      13, 14, 15, 16, 17, 18, 19, 20, 21, 31, 32, 33, 0};

  sequence()
      .commit(kCorridorObject, kObjectPrepared)
      .actorReplacement(ActionOverlaySpec(12, 36, kFrames, 75).patchAt(22))
      .framebufferPatch()
      .useUpItem(ZuzItem::kSideRoomFind)
      .say(21);
}

// From the second time on, every use undoes the one before.
void Scene7070::workObject() {
  static constexpr uint8 kFrames[] = {0, 33, 32, 31, 35, 34, 22, 23, 24, 25, 26, 27, 28, 29, 31, 32, 33, 0};

  ActionOverlaySpec working(12, 36, kFrames, 75);
  runActorReplacement(working.resourcePatchAt(6, 11).soundAt(6, 25).soundAt(6, 26, 100, 2).resourcePatchAt(14, 10));

  const uint8 before = flag(kCorridorObject);
  if (before == kObjectPrepared) say(14);
  const bool finished = before == kObjectPrepared || before == kObjectWorked;
  setFlag(kCorridorObject, finished ? kObjectFinished : kObjectWorked);
  // The gated object opens only once, so its evidence must stay.
  if (!flag(kGatedObjectOpened)) setFlag(kVavizuzuEvidence, finished ? kSomeEvidence : kNoEvidence);
  applySceneStateToHotspotsAndPatches();
}

}  // namespace

std::unique_ptr<GameScene> createScene7070(KestravelEngine &engine) { return std::make_unique<Scene7070>(engine); }

}  // namespace Kestravel
