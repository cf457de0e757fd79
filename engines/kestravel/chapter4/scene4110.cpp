// The inner end of the bridge, with the straw. Opening the bridge joins the castle to Hecker's room.
#include "chapter4/castle.h"
#include "scene/playable_scene.h"

namespace Kestravel {
namespace {

// Handlers in kActions call the methods below, which choose their remarks by the story flags.
// After a flag or _openingBridge changes, the look has to be applied again before the room shows
// it. The foreground fidget runs apart from this, on its own clock.
struct Scene4110 final : PlayableScene {
  explicit Scene4110(KestravelEngine &engine);

  void buildLook(SceneLook &look) override;
  void advanceCustomGameplayLoop(uint32 ms) override;
  uint8 nextFidgetFrame();

  // Either flag is enough; openBridge sets both.
  bool bridgeOpen() const { return flag(kBridgeOpen) || flag(kBridgeOpenedHere); }
  void crossBridge();
  // The bool serves as the variant of text 1: 0 while the bridge is closed, 1 once it is open.
  void lookAtBridge() { say(1, bridgeOpen()); }
  // Remark 2 answers an attempt that would change something, here and in tryToCloseBridge. Remarks
  // 7 and 10 answer one that finds the bridge already open or already closed.
  void tryToOpenBridge() { say(bridgeOpen() ? 7 : 2); }
  void tryToCloseBridge() { say(bridgeOpen() ? 2 : 10); }
  void openBridge();
  void letWheelRun();
  void takeStraw();

  TimedAnimationChannel _fidgetClock{75};
  // _fidget is a row of kFidgets, _fidgetPosition the next frame in that row, and _fidgetsLeft the
  // number still to finish, the current one included. Zero left means rest.
  uint8 _fidget = 0, _fidgetPosition = 0, _fidgetsLeft = 0;
  // True only while openBridge runs; buildLook reads it to add patch 7.
  bool _openingBridge = false;
};

// The order must match the rows of kLayers, as these are their indices.
enum : uint8 { kFidgetLayer, kWheelLayer, kOpeningLayer };
enum : uint8 { kStrawSpot = 2, kRestoredSpot = 5, kWheelSpot };
// Must stay a handler that kActions lists, since buildLook ties the restored spot to it.
constexpr uint16 kRestoredHandler = 312;
constexpr uint8 kFirstWheelFrame = 10, kLastWheelFrame = 12;

// Maps positions to frames 0 to 9; frames 10 to 12 of the same chunk belong to the wheel layer.
// Frame 5 comes back at positions 12, 18 and 24, one pull every six positions.
constexpr uint8 kOpeningFrames[] = {0, 0, 1, 2, 3, 4, 5, 6, 6, 6, 6, 6, 5, 6, 6,
                                    6, 6, 6, 5, 6, 6, 6, 6, 6, 5, 6, 7, 8, 9};
constexpr SceneLayerSpec kLayers[] = {
    {.stratum = SceneAnimationStratum::kForeground, .chunk = 9, .frames = 10},
    {.chunk = 6, .frames = 13, .visible = false, .frame = kFirstWheelFrame},
    hiddenInFront(6, 13, kOpeningFrames),
};

// The first of a run begins at its second frame, even where that lies beyond its length.
constexpr struct {
  uint8 length, frames[11];
} kFidgets[] = {
    {1, {0, 1}}, {3, {0, 1, 2}}, {5, {0, 1, 2, 3, 2}}, {11, {0, 1, 2, 3, 4, 5, 6, 7, 8, 3, 2}}, {2, {0, 9}}};
// The sounding fidget stands last, so that the random choice among the silent ones cannot reach
// it.
constexpr uint8 kLastSilentFidget = 3, kSoundingFidget = 4;

constexpr SceneEntry kEntries[] = {
    {.state = kBridgeFromHeckersRoom, .from = {595, 242, kLeft}, .to = {360, 350}, .fadesIn = true},
    {.from = {81, 418, kRight}, .to = {280, 384}, .fadesIn = true},
};

constexpr AmbientSound kAmbientSounds[] = {nightBed(1, 20), nightNoises(2, 25, 100)};

// clang-format off
constexpr SceneAction kActions[] = {
    runs<&Scene4110::crossBridge>(301),
    runs<&Scene4110::lookAtBridge>(302),
    runs<&Scene4110::tryToOpenBridge>(303),
    runs<&Scene4110::tryToCloseBridge>(304),
    runs<&Scene4110::takeStraw>(305),
    saysEach(306, 310, 4),
    leavesTo(311, kCorridorFromBridge),
    saysEach(312, 313, 9),
    runs<&Scene4110::openBridge>(314),
};
// clang-format on

PlayableSceneConfig scene4110Config() {
  return {
      .sceneId = 4110,
      .layout = {5, 5, 9},
      .viewport = 192,
      .startPose = {280, 384, kRight},
      .walkableRegions = regionsUpTo(20),
      .presentsPreview = false,
      .usesActorDepthTest = true,
      .layers = kLayers,
      .entries = kEntries,
      .actions = kActions,
      .ambientSounds = kAmbientSounds,
      .exit = {.fadeToBlack = true, .stopAmbience = true},
  };
}

Scene4110::Scene4110(KestravelEngine &engine) : PlayableScene(engine, scene4110Config()) {}

void Scene4110::buildLook(SceneLook &look) {
  if (_openingBridge) look.patch(7);
  // Once the bridge is open, using the wheel yields only a remark, so Duz just turns to it instead
  // of walking there. The straw below follows the same rule.
  if (bridgeOpen()) look.patch(8).movement(kWheelSpot, kUse, kTurnsOnly);
  if (flag(kStrawTaken)) look.movement(kStrawSpot, kTake, kTurnsOnly);
  if (engine().restoredContentEnabled()) look.handler(kRestoredSpot, kTake, kRestoredHandler);
}

// ---- What fidgets in the foreground

void Scene4110::advanceCustomGameplayLoop(uint32 ms) {
  // A long pass can hold several ticks of 75 ms; taking them one by one keeps the fidget in time.
  for (unsigned ticks = _fidgetClock.consumeFrames(ms); ticks > 0; --ticks)
    layers().setLayerFrame(kFidgetLayer, nextFidgetFrame());
}

uint8 Scene4110::nextFidgetFrame() {
  if (_fidgetsLeft > 0) {
    if (_fidgetPosition >= kFidgets[_fidget].length) {
      // When the last of a run is done, row 0 takes over, whose first frame is the resting frame
      // 0. The next tick then finds none left and rolls for a new run.
      _fidget = --_fidgetsLeft > 0 ? random(kLastSilentFidget) : 0;
      _fidgetPosition = 0;
    }
    return kFidgets[_fidget].frames[_fidgetPosition++];
  }

  // The second chance is rolled only when the first fails, so the sounding fidget begins on about
  // 4.9 percent of resting ticks (0.98 x 0.05).
  if (oneIn(50)) {
    _fidget = random(kLastSilentFidget);
    _fidgetsLeft = 1 + random(9);
  } else if (oneIn(20)) {
    _fidget = kSoundingFidget;
    _fidgetsLeft = 1;
    ambience().playNoise(36, 25);
  } else {
    return 0;
  }
  // Frame 1 of the row is returned now, so the run goes on at position 2. The sounding row has
  // length 2: it shows 9 for one tick, then ends at 0.
  _fidgetPosition = 2;
  return kFidgets[_fidget].frames[1];
}

// ---- The bridge and the straw

void Scene4110::crossBridge() {
  if (!bridgeOpen()) return say(0);
  sequence().actorPath({595, 242, kKeepFacing}).leaveTo(kHeckersRoomFromBridge);
}

void Scene4110::openBridge() {
  if (bridgeOpen()) return say(7);

  // Set before the look is applied, so that patch 7 is there while the wheel runs. The bridge
  // flags are still clear, which keeps patch 8 out until they are committed.
  _openingBridge = true;
  applySceneStateToHotspotsAndPatches();
  letWheelRun();
  // Only the first stage moves on; a later magnet stage must not be set back.
  if (flag(kMagnetStage) == kNoMagnet) setFlag(kMagnetStage, kMagnetThere);
  sequence().commit(kBridgeOpen).commitAndShow(kBridgeOpenedHere);

  const OpenFloor floor(*this);
  sequence().actorPose({545, 284, kLeft}).actorPath({486, 284, kUpLeft});
  // Cleared only after Duz has walked away from the wheel; applying the look again then drops
  // patch 7 and keeps patch 8.
  _openingBridge = false;
  applySceneStateToHotspotsAndPatches();
}

// The wheel begins to spin just before Duz lets go of it, and slows down in its last turns.
void Scene4110::letWheelRun() {
  constexpr uint8 kWheelStarts = 26, kLastPosition = std::size(kOpeningFrames) - 1;
  // A turn is three wheel steps, so 40 turns take 120 passes of the loop once the wheel has
  // started.
  constexpr uint8 kTurns = 40, kBridgeLandsAtTurn = 15, kSlowTurns = 6;

  // The opening frames show Duz himself, so the actor stays hidden until this object goes out of
  // scope.
  const HiddenActor inTheFrames(*this);
  layers().showLayerAtFrame(kOpeningLayer, 0);
  layers().showLayerAtFrame(kWheelLayer, kFirstWheelFrame);

  TimedAnimationChannel opening{60};
  uint8 position = 0, wheel = kFirstWheelFrame, turnsLeft = kTurns;
  for (uint32 millis = 25; turnsLeft > 0 && !waitSceneMillis(millis);) {
    // At 25 ms a pass, at most one step of 60 ms falls due, so a single advance is enough. Both
    // remaining positions after the wheel starts are over long before the passes grow longer.
    if (position < kLastPosition && opening.consumeFrames(millis)) {
      layers().setLayerFrame(kOpeningLayer, ++position);
      if (position == kLastPosition) playSound(49);
    }
    if (position < kWheelStarts) continue;

    // Runs 10, 12, 11 and back to 10; reaching 10 again completes a turn.
    wheel = wheel == kFirstWheelFrame ? kLastWheelFrame : wheel - 1;
    layers().setLayerFrame(kWheelLayer, wheel);
    if (wheel != kFirstWheelFrame) continue;
    // Tested before the count drops, so the sound comes at the end of the 26th turn.
    if (turnsLeft == kBridgeLandsAtTurn) playSound(59);
    // The wait grows once six turns are left: they run at 32, 39, 46, 53, 60 and 67 ms a step.
    if (--turnsLeft <= kSlowTurns) millis += 7;
  }
  // Uses up a pending step request, so that it does not carry over into the walk that follows.
  keys().consumeStepAdvanceRequest();
  for (const uint8 layer : {kOpeningLayer, kWheelLayer}) layers().setLayerVisible(layer, false);
}

void Scene4110::takeStraw() {
  if (flag(kStrawTaken) || hasInventoryItem(DuzItem::kStraw)) return say(3, 1);
  sequence().say(3).actorReplacement(ActionOverlaySpec(5, 12, 60).restoreBaseBackground());
  // The flag is committed after the item is given, and showing it lets buildLook reduce taking the
  // straw to a turn.
  sequence().giveItem(DuzItem::kStraw).commitAndShow(kStrawTaken);
}

}  // namespace

std::unique_ptr<GameScene> createScene4110(KestravelEngine &engine) { return std::make_unique<Scene4110>(engine); }

}  // namespace Kestravel
