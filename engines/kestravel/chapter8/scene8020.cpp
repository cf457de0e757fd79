// The beach below the pier. With the aviator's cap the creature that lies here changes, and leaves a dose of serum.
#include <utility>

#include "chapter8/shore.h"
#include "scene/playable_scene.h"

namespace Kestravel {
namespace {

// kBeachObject says whether the creature lies here, is carried or has changed, and the picture,
// hotspots, idle states and floor limit follow from it. The scripts change the flag in
// mid-animation, so the order of their steps matters.
struct Scene8020 final : PlayableScene {
  explicit Scene8020(KestravelEngine &engine);

  void buildLook(SceneLook &look) override;
  void advanceCustomGameplayLoop(uint32 ms) override;
  bool adjustCustomWalkTargetToFloorMask(int &x, int &y) const override;

  void lieStill() { ambience().stopNoises(); }

  void leave();
  void takeCreature();
  void putCreatureBack();
  void transformCreature();
  void takeDose();

  // Once set they stay set for the visit, so the patch under the creature remains even after it
  // has been laid down again.
  bool _creatureLifted, _doseLifted = false;  // during this visit
  uint8 _creaturePosition = 0;
};

enum : uint8 { kLying, kTransformed, kCarried };  // kBeachObject
enum : uint8 { kExitSpot = 1, kSpotBehindCreature, kCreatureSpot, kTransformedSpot, kDoseSpot };
constexpr uint8 kDosePatch = 6, kNoDosePatch = 7, kNoCreaturePatch = 9;
constexpr uint16 kRefuseGiftHandler = 312;

constexpr uint8 kCreatureLayer = 0;
// Positions 0 to 7 serve the first form, 7 to 23 the change and 23 to 33 the second form. Calling
// starts and ends on frame 15, the resting picture of that form.
constexpr uint8 kCreatureFrames[] = {0, 0,  1,  1,  2,  2,  1,  1,  0,  1,  2,  3,  4,  5,  6,  7,  8,
                                     9, 10, 11, 12, 13, 14, 15, 16, 17, 18, 13, 18, 17, 18, 13, 14, 15};
constexpr SceneLayerSpec kLayers[] = {{.chunk = 5, .frames = 19, .map = kCreatureFrames}};

constexpr uint8 kResting = 0;  // in both forms
enum : uint8 { kTwitching = 1, kWriggling, kWrigglingUnderCap };
constexpr uint8 kWriggleSound = 26;
// No chance leads to kWrigglingUnderCap; transformCreature starts it. Its number of loops is
// fixed, with no moreLoops, as that script waits for its end.
constexpr IdleState kFirstForm[] = {
    {.first = 0,
     .last = 0,
     .next = kResting,
     .chances = {{{60, kTwitching}, {59, kWriggling}}},  // one in thirty, half of them each
     .entered = script<&Scene8020::lieStill>()},
    /* kTwitching */ {.first = 0, .last = 3, .next = kResting, .loops = 4, .moreLoops = 7, .sound = 25, .volume = 30},
    /* kWriggling */ {.first = 0, .last = 7, .next = kResting, .loops = 4, .moreLoops = 7, .sound = kWriggleSound},
    /* kWrigglingUnderCap */ {.first = 0, .last = 7, .next = kResting, .loops = 5, .sound = kWriggleSound},
};

enum : uint8 { kBlinking = 1, kCalling };
constexpr uint8 kSecondFormRest = 23;
constexpr IdleState kSecondForm[] = {
    {.first = kSecondFormRest,
     .last = kSecondFormRest,
     .next = kResting,
     .chances = {{{30, kCalling}, {10, kBlinking}}}},
    /* kBlinking */ {.first = 24, .last = 24, .next = kResting},
    /* kCalling */ {.first = kSecondFormRest, .last = 33, .next = kResting, .sound = 24, .soundAt = 25},
};

// Both rows serve the same layer. The one with a condition stands first, since the other has none
// and would fit in either form.
constexpr IdleFigure kIdles[] = {
    {.layer = kCreatureLayer, .millis = 75, .states = kSecondForm, .when = is(kBeachObject, kTransformed)},
    {.layer = kCreatureLayer, .millis = 75, .states = kFirstForm},
};

constexpr auto kAmbientSounds = seaSounds(50);

constexpr SceneEntry kEntries[] = {
    {.from = {740, 419, kUpLeft}, .to = {540, 401}, .facing = kUpLeft, .fadesIn = true, .firstVisit = kBeachSeen},
};

constexpr int16 kShoreX = 280;
constexpr Common::Point kBesideTransformed = {317, 252};

// Taking and laying down share this movement. It cannot be skipped, so the steps at which the flag
// changes are reached.
ActionOverlaySpec stoop(std::span<const uint8> map = {}) {
  return ActionOverlaySpec(10, 8, map, 75).unskippable().noFinalFrameDelay();
}
constexpr uint8 kLaidDownAt = 5;
// The creature is lifted at frame 4. Backwards, step 4 shows frame 4 again and step 5 shows frame
// 3, the first at which it must be on the ground.
ActionOverlaySpec layCreatureDown() {
  static constexpr uint8 kBackwards[] = {0, 7, 6, 5, 4, 3, 2, 1, 0};
  return stoop(kBackwards).commitAndShowAt(kLaidDownAt, kBeachObject, kLying);
}

// clang-format off
constexpr SceneAction kActions[] = {
    runs<&Scene8020::leave>(301),
    saysEach(302, 303, 2),
    runs<&Scene8020::takeCreature>(304),
    saysEach(305, 307, 5),
    runs<&Scene8020::takeDose>(308),
    ignores(309),
    runs<&Scene8020::transformCreature>(310),
    runs<&Scene8020::putCreatureBack>(311),
    says(kRefuseGiftHandler, 9),
};
// clang-format on

PlayableSceneConfig scene8020Config() {
  return {
      .sceneId = 8020,
      .layout = {5, 5, 11},
      .viewport = 0,
      .startPose = {540, 401, kUpLeft},
      .steps = kZuzsSteps,
      .walkableRegions = regionsUpTo(20),
      .presentsPreview = false,
      .loadsActorDepthTables = false,
      .layers = kLayers,
      .entries = kEntries,
      .actions = kActions,
      .idles = kIdles,
      .ambience = kShoreMusic,
      .ambientSounds = kAmbientSounds,
      .exit = {.fadeToBlack = true, .stopSound = true, .stopAmbience = true},
  };
}

// A saved game may hold the creature in Duz's bag.
Scene8020::Scene8020(KestravelEngine &engine)
    : PlayableScene(engine, scene8020Config()), _creatureLifted(flag(kBeachObject) == kCarried) {}

void Scene8020::buildLook(SceneLook &look) {
  const bool carried = flag(kBeachObject) == kCarried;
  layers().setLayerVisible(kCreatureLayer, !carried);
  // With the creature in the bag Zuz just turns toward the exit, and leave() then refuses; he does
  // not walk there for nothing.
  look.movement(kExitSpot, kWalk, carried ? kTurnsOnly : kWalksAndTurns);
  if (carried) look.removeItem(kCreatureSpot);
  if (_creatureLifted) look.patch(kNoCreaturePatch);

  if (flag(kBeachObject) == kTransformed) {
    // The second form rests at position 23. Taking the idle's position keeps the layer from
    // showing the first form at 0.
    layers().setLayerFrame(kCreatureLayer, idle(kCreatureLayer).position());
    look.turnRegion(1, 0).turnItem(kCreatureSpot, kTransformedSpot);
    look.walkPoint(kSpotBehindCreature, kBesideTransformed).walkPoint(kTransformedSpot, kBesideTransformed);
  }

  if (flag(kBeachDosePresent))
    look.patch(kDosePatch);
  else
    look.removeItem(kDoseSpot);
  if (_doseLifted) look.patch(kNoDosePatch);

  if (engine().restoredContentEnabled()) look.otherGifts(kTransformedSpot, kRefuseGiftHandler);
}

// In its first form the creature's noise begins anew with each run, unless it is still heard.
void Scene8020::advanceCustomGameplayLoop(uint32) {
  if (flag(kBeachObject) != kLying) return;
  const RandomIdleAnimation &creature = idle(kCreatureLayer);
  // A smaller position than last time means that a new run began: 7 followed by 0 counts, 2
  // followed by 3 does not.
  const bool newRun = std::exchange(_creaturePosition, creature.position()) > creature.position();
  // This lookup holds for the first form alone, which the test of the flag above ensures; the
  // states of kSecondForm have other meanings.
  const IdleState &state = kFirstForm[creature.state()];
  if (newRun && state.sound) ambience().keepNoisePlaying(state.sound, state.volume);
}

bool Scene8020::adjustCustomWalkTargetToFloorMask(int &x, int &y) const {
  // The left limit moves from 280 to 317 with the second form. 317 is also the x of the walk point
  // that buildLook sets, so that point stays within reach.
  return moveToFloor({.minX = flag(kBeachObject) == kTransformed ? kBesideTransformed.x : kShoreX}, x, y);
}

void Scene8020::leave() {
  if (flag(kBeachObject) == kCarried) return say(1);
  leaveTo(kPierFromBeach);
}

void Scene8020::takeCreature() {
  // Entering the resting state runs lieStill, which ends any noise; holding alone would leave it
  // playing.
  idle(kCreatureLayer).enter(kResting);
  idle(kCreatureLayer).hold();
  layers().setLayerFrame(kCreatureLayer, 0);
  // Set before the overlay, because the look changes at step 4 and the patch must be there when
  // the creature's layer vanishes.
  _creatureLifted = true;
  sequence()
      .actorReplacement(stoop().returnToFirstFrame().commitAndShowAt(4, kBeachObject, kCarried))
      .giveItem(DuzItem::kBeachObject)
      .say(4);
}

void Scene8020::putCreatureBack() {
  runActorReplacement(layCreatureDown());
  idle(kCreatureLayer).resume();
  sequence().useUpItem(DuzItem::kBeachObject).say(1, 1);
}

void Scene8020::transformCreature() {
  BlockingSequence steps = sequence();
  steps.say(8, 0).say(8, 1).actorPath({kShoreX, 235, kUpLeft});
  const auto wriggle = [this] {
    idle(kCreatureLayer).resume(kWrigglingUnderCap);
    ambience().stopNoises();  // its first run is silent
  };
  // Neither the creature nor the cap has been taken from the bags yet, so a stop here costs no
  // item.
  if (!steps.actorReplacement(layCreatureDown().callAt(kLaidDownAt, wriggle)).completed()) return;
  steps.takeItem(DuzItem::kBeachObject).useUpItem(DuzItem::kAviatorCap);
  steps.actorPath({350, 260, kKeepFacing}).actorPath({350, 260, kUpLeft});

  // The wriggling runs its five loops and falls back to rest. The hold follows at once, before a
  // chance can start another movement.
  waitWhile([this] { return idle(kCreatureLayer).state() != kResting; }, false);
  idle(kCreatureLayer).hold();
  AnimationFrameRange change(7, kSecondFormRest, 75);
  // These numbers are positions of the layer within 7 to 23, not steps counted from 0. The dose
  // appears at 19, ahead of its flag.
  change.unskippable().noFinalFrameDelay().soundAt(12, 27).soundAt(19, 28, 50).resourcePatchAt(19, kDosePatch);
  steps.sound(kWriggleSound).layerFrames(kCreatureLayer, change);
  // The first commit does not show, so the look is rebuilt once with both flags set. Shown in
  // between, the changed creature would lie there without its dose.
  steps.commit(kBeachObject, kTransformed).commitAndShow(kBeachDosePresent);
  // Resuming comes after the commit, as kIdles chooses the second form by that flag.
  idle(kCreatureLayer).resume();
  steps.say(8, 2);
}

void Scene8020::takeDose() {
  _doseLifted = true;
  sequence()
      .actorReplacement(ActionOverlaySpec(11, 13, 75).holdFirstFrame().unskippable().noFinalFrameDelay().patchAt(7))
      .giveItem(DuzItem::kBeachSerumDose)
      .commitAndShow(kBeachDosePresent, 0)
      .say(cue(20, 0, 5));
}

}  // namespace

std::unique_ptr<GameScene> createScene8020(KestravelEngine &engine) { return std::make_unique<Scene8020>(engine); }

}  // namespace Kestravel
