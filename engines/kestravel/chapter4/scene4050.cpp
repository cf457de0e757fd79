// The ledge, where Duz cannot take a step. The long rope leads from it down into the card room.
#include <algorithm>

#include "chapter4/castle.h"
#include "scene/blinking_idle.h"
#include "scene/playable_scene.h"

namespace Kestravel {
namespace {

// Duz is no walking actor here but the layer kDuzLayer, which carries his idling, his speech, the
// tying of the rope and the climb. The flag kLedgeRope moves from no rope through tied to climbed,
// and buildLook follows it with patches and hotspots. The room also has a second use: entered with
// kLedgeCutaway, it hides him, plays a short view from outside and leaves by itself for the coffin
// chamber.
struct Scene4050 final : PlayableScene {
  explicit Scene4050(KestravelEngine &engine);

  void initializeCustomPreviewState() override;
  void buildLook(SceneLook &look) override;

  void lookAtRope();
  void tieRope();
  void climbDown();
  void showCutaway();
};

// Indices into kLayers, whose order they must match. The idle figure and the speaker refer to
// kDuzLayer as well.
enum : uint8 { kLoopLayer, kDuzLayer, kCutawayLayer };
constexpr uint8 kDuzOnLedge = 0;  // speaker
enum : uint8 { kRopeSpot = 3, kLedgeSpot, kTornRopeSpot, kKnotSpot };
// The order counts, since buildLook treats everything from kRopeClimbed upwards as a torn rope.
enum : uint8 { kNoRope, kRopeTied, kRopeClimbed };  // kLedgeRope
constexpr uint16 kClimbText = 6, kTieText = 8;
constexpr uint8 kCutawayChunk = 11, kCutawayFrames = 21;
constexpr SceneActorPose kOnLedge = {371, 314, kDown};

constexpr SceneLayerSpec kLayers[] = {
    {.stratum = SceneAnimationStratum::kForeground, .chunk = 6, .frames = 8, .loopMillis = 125},
    {.stratum = SceneAnimationStratum::kActorLevel, .chunk = 7, .frames = 29},
    hiddenInFront(kCutawayChunk, kCutawayFrames),
};

constexpr IdleFigure kIdles[] = {{.layer = kDuzLayer, .millis = 150, .states = kBlinkingIdle}};

constexpr Speaker kSpeakers[] = {{.anchor = {}, .colour = {}, .layer = kDuzLayer, .frames = 4, .millis = 150}};

// The cutaway has no fade because its script opens with a curtain; the other entry fades in the
// usual way.
constexpr SceneEntry kEntries[] = {
    {.state = kLedgeCutaway, .from = kOnLedge, .then = script<&Scene4050::showCutaway>()},
    {.from = kOnLedge, .fadesIn = true, .firstVisit = kLedgeSeen, .remark = cue(1)},
};

constexpr AmbientSound kAmbientSounds[] = {nightBed(0, 20), nightNoises(1, 25, 100)};

// clang-format off
constexpr SceneAction kActions[] = {
    says(301, 0),
    says(302, 2),
    leavesTo(303, kStairwayFromLedge),
    saysEach(304, 305, 3),
    runs<&Scene4050::lookAtRope>(306),
    runs<&Scene4050::climbDown>(307),
    saysBy(308, 7, is(kLedgeRope, kRopeClimbed)),
    says(309, cue(kClimbText, 2)),
    runs<&Scene4050::tieRope>(310),
    says(311, kTieText),
};
// clang-format on

PlayableSceneConfig scene4050Config() {
  return {
      .sceneId = 4050,
      .layout = {5, 5, 11},
      .viewport = 0,
      .startPose = kOnLedge,
      .walkableRegions = regionsUpTo(20),
      .drawsActiveActor = false,
      .presentsPreview = false,
      .walksOnClicks = false,
      .layers = kLayers,
      .entries = kEntries,
      .actions = kActions,
      .speakers = kSpeakers,
      .idles = kIdles,
      .ambientSounds = kAmbientSounds,
      .paletteCycle = {128, 175, 300},
      .exit = {.fadeToBlack = true, .stopSound = true, .stopAmbience = true},
  };
}

Scene4050::Scene4050(KestravelEngine &engine) : PlayableScene(engine, scene4050Config()) {}

// A layer shows Duz here, in the room's own colours and not in those of the actor.
void Scene4050::initializeCustomPreviewState() {
  // Three bytes a colour, so the copy takes colours 176 and up, from byte 528 to the end, out of
  // the palette loaded with the room.
  constexpr size_t kLayerColours = 3 * 176;
  const Common::Array<byte> &loaded = surfaces().loadedPalette();
  std::copy(loaded.begin() + kLayerColours, loaded.end(), surfaces().palette().begin() + kLayerColours);
  // The table is built from the palette, so this has to come after the copy.
  surfaces().rebuildPresentationPaletteRemapTable();
  // From now on his lines use the first entry of kSpeakers, which moves the mouth on his layer.
  actorSpeaksAs(kDuzOnLedge);
}

void Scene4050::buildLook(SceneLook &look) {
  if (flag(kBridgeOpen)) look.patch(5);

  if (flag(kLedgeRope) != kRopeTied) look.removeItem(kRopeSpot);
  if (flag(kLedgeRope) == kRopeTied) look.patch(8);
  // Once climbed, the torn rope and the knot both answer as the rope. Before that there is no torn
  // rope, and the knot's place is simply part of the ledge.
  if (flag(kLedgeRope) >= kRopeClimbed)
    look.patch(9).turnItem(kTornRopeSpot, kRopeSpot).turnItem(kKnotSpot, kRopeSpot);
  else
    look.removeItem(kTornRopeSpot).turnItem(kKnotSpot, kLedgeSpot);
}

void Scene4050::lookAtRope() { say(5, flag(kLedgeRope) != kRopeTied); }

void Scene4050::tieRope() {
  if (!hasInventoryItem(DuzItem::kLongRope)) return say(kTieText);

  say(kTieText, 1);
  // Blinking and tying use the same layer. Without the hold, the idle figure would go on setting
  // frames of its own in the middle of the clip.
  idle(kDuzLayer).hold();
  playAnimationFrames(kDuzLayer, AnimationFrameRange(5, 17, 75).soundAt(6, 45).unskippable().noFinalFrameDelay());
  idle(kDuzLayer).resume();
  // The rope leaves the inventory and appears in the picture only after the clip, which cannot be
  // skipped.
  sequence().useUpItem(DuzItem::kLongRope).commitAndShow(kLedgeRope, kRopeTied);
  say(kTieText, 2);
}

void Scene4050::climbDown() {
  // The rope bears him once. After the climb just the remark is left.
  if (flag(kLedgeRope) == kRopeClimbed) return say(kClimbText, 2);

  say(kClimbText, 1);
  // Held as in tieRope, but not resumed, because the scene is left straight after the clip.
  idle(kDuzLayer).hold();
  AnimationFrameRange climb(18, 27, 75);
  climb.resourcePatchAt(18, 10).soundAt(23, 46).unskippable().noFinalFrameDelay();
  // The flag is committed before the scene is left, so the rope is torn when he comes back to the
  // ledge.
  sequence().layerFrames(kDuzLayer, climb).commit(kLedgeRope, kRopeClimbed).leaveTo(kCardRoomFromLedge);
}

// What is seen from outside while the organ plays.
void Scene4050::showCutaway() {
  // Both tables hold frame 14 for 16 positions and then show 0 to 4. This one goes on with 15 to
  // 20 and ends there after 27 positions, 2.7 seconds at 100 ms each; the narrow one runs through
  // to 13, returns to 14 and stays, 46 positions in all.
  static constexpr uint8 kWideCoffin[] = {14, 14, 14, 14, 14, 14, 14, 14, 14, 14, 14, 14, 14, 14,
                                          14, 14, 0,  1,  2,  3,  4,  15, 16, 17, 18, 19, 20};
  static constexpr uint8 kNarrowCoffin[] = {14, 14, 14, 14, 14, 14, 14, 14, 14, 14, 14, 14, 14, 14, 14, 14,
                                            0,  1,  2,  3,  4,  5,  6,  7,  8,  9,  10, 11, 12, 13, 14, 14,
                                            14, 14, 14, 14, 14, 14, 14, 14, 14, 14, 14, 14, 14, 14};

  // The arrays differ in length and so in type; turning one into a span gives both branches a
  // common type. Both are static, so the view stays valid.
  const std::span<const uint8> frames = flag(kWideCoffinPlaced) ? std::span<const uint8>(kWideCoffin) : kNarrowCoffin;
  // Duz goes and the first frame comes up while the picture is still black, so that the curtain
  // opens on the finished view.
  layers().setLayerVisible(kDuzLayer, false);
  layers().showLayerAtFrame(kCutawayLayer, frames.front());
  runCurtainRevealFromBlack();
  sequence()
      .loopingSound(48)
      .layerFrames(kCutawayLayer, AnimationFrameRange(frames, 100).unskippable().noFinalFrameDelay())
      .stopSound();
  runCurtainClearToBlack();
  leaveTo(kCoffinChamberAfterCutaway);
}

}  // namespace

std::unique_ptr<GameScene> createScene4050(KestravelEngine &engine) { return std::make_unique<Scene4050>(engine); }

}  // namespace Kestravel
