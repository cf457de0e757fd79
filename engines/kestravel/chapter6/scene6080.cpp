// The gallery in which the guard watches over Zuz, until Duz fells him with a ball of wax.
#include "chapter6/hideout.h"
#include "scene/playable_scene.h"

namespace Kestravel {
namespace {

// Shows a guard and his prisoner until a single action, freeZuz, plays the escape and leaves for
// the ambush in the hideout. The throw is driven from two sides: throwWaxBall shows the ball's
// layer, speaks and waits, while advanceCustomGameplayLoop moves the ball and, from the hit on,
// the falling guard and the freed Zuz. The visibility of the ball's layer is the switch between
// them, so it must be shown first and hidden once the three have come to rest. After that the
// script has Zuz's new layer to itself for talking and for walking out.
struct Scene6080 final : PlayableScene {
  explicit Scene6080(KestravelEngine &engine);

  void buildLook(SceneLook &look) override { look.turnRegion(2, 1); }
  void advanceCustomGameplayLoop(uint32 ms) override;

  void arrive();
  void overhearGuard();

  void freeZuz();
  void throwWaxBall();
  void hit();
  bool ballAtRest() const;
  void leaveTogether();

  // The number of the guard's loop, needed to pause it while he talks.
  unsigned _guardLoop;
  // Three clocks, because after the hit the ball, Zuz and the guard move at different speeds.
  TimedAnimationChannel _ballClock{90}, _zuzClock{60}, _guardClock{45};
};

enum : uint8 { kZuzLayer, kFreedZuzLayer, kBallLayer, kGuardLayer, kFallingGuardLayer };
enum : uint8 { kZuz, kFreedZuz, kGuard };  // speakers
enum : uint8 { kResting, kBlinking, kGesturing };

// The ball hits at position 120, 10.8 seconds after the throw begins at 90 ms a position, and 128
// is the last entry of its map.
constexpr uint8 kBallHits = 120, kBallGone = 128, kZuzStands = 20, kGuardDown = 9;  // positions of their layers
constexpr uint16 kEscapeText = 6, kGuardText = 7;

// Position 4 is the blink, with a picture of its own. Positions 5 to 20 are the gesture, which
// holds picture 9 for five positions and returns by the same pictures.
constexpr uint8 kZuzFrames[] = {0, 1, 2, 3, 10, 4, 5, 6, 7, 8, 9, 9, 9, 9, 9, 8, 7, 6, 5, 4, 0};
// Positions 20 and 24 both show picture 19, Zuz standing. She stops and speaks at the first, and
// leaveTogether starts from the second without a jump.
constexpr uint8 kFreedZuzFrames[] = {0,  0,  1,  2,  3,  4,  5,  6,  7,  8,  9,  10, 11, 12, 13, 14, 15, 16, 17,
                                     18, 19, 20, 21, 22, 19, 23, 24, 25, 26, 27, 28, 29, 30, 31, 32, 33, 34, 35,
                                     36, 37, 38, 39, 40, 41, 42, 43, 44, 45, 46, 47, 48, 49, 50, 51, 52, 53, 54,
                                     55, 56, 57, 58, 59, 60, 61, 62, 63, 64, 65, 66, 67, 68, 69, 70, 71, 72, 73,
                                     74, 75, 76, 77, 78, 79, 80, 81, 82, 83, 84, 85, 86, 87, 88, 89, 90, 91};
// Positions 23 to 116 do nothing but shuffle pictures 19, 35, 36 and 37, about eight and a half
// seconds in which Duz has time for his line.
constexpr uint8 kBallFrames[] = {0,  1,  31, 32, 33, 34, 2,  3,  4,  5,  6,  7,  8,  9,  10, 11, 12, 13, 14, 15, 16, 17,
                                 18, 19, 35, 36, 37, 36, 19, 35, 37, 37, 35, 19, 36, 19, 35, 36, 37, 36, 19, 35, 37, 37,
                                 35, 37, 35, 36, 19, 35, 37, 37, 35, 19, 36, 19, 35, 36, 37, 36, 19, 35, 37, 37, 36, 19,
                                 36, 19, 35, 36, 37, 36, 19, 35, 37, 37, 35, 37, 35, 36, 19, 35, 37, 37, 35, 19, 36, 19,
                                 35, 36, 37, 36, 19, 35, 37, 37, 36, 19, 36, 19, 35, 36, 37, 36, 19, 35, 37, 37, 35, 37,
                                 35, 36, 19, 35, 19, 36, 37, 20, 21, 22, 23, 24, 25, 26, 27, 28, 29, 30, 0};
// Positions 0 to 5 are his loop, 5 to 9 turn him to talk and 13 to 17 turn him back.
constexpr uint8 kGuardFrames[] = {0, 1, 2, 2, 1, 0, 3, 4, 5, 6, 7, 8, 9, 6, 5, 4, 3, 0};
constexpr uint8 kFallingGuardFrames[] = {0, 0, 1, 2, 3, 4, 5, 6, 7, 8};

constexpr SceneLayerSpec kLayers[] = {
    {.stratum = SceneAnimationStratum::kForeground, .chunk = 5, .frames = 11, .map = kZuzFrames},
    hiddenInFront(9, 92, kFreedZuzFrames),
    hiddenInFront(8, 38, kBallFrames),
    {.stratum = SceneAnimationStratum::kForeground, .chunk = 6, .frames = 10, .map = kGuardFrames},
    hiddenInFront(7, 9, kFallingGuardFrames),
};

// Rows are found by number, so they follow the enum. A gesture has no chances of its own and ends
// in rest.
constexpr IdleState kZuzIdle[] = {
    /* kResting */ {.first = 0, .last = 0, .next = kResting, .chances = {{{200, kGesturing}, {20, kBlinking}}}},
    /* kBlinking */ {.first = 4, .last = 4, .next = kResting, .chances = {{{200, kGesturing}}}},
    /* kGesturing */ {.first = 5, .last = 20, .next = kResting},
};
constexpr IdleFigure kIdles[] = {{.layer = kZuzLayer, .millis = 60, .states = kZuzIdle}};

constexpr Speaker kSpeakers[] = {
    {.anchor = {340, 235}, .colour = kZuzColour, .layer = kZuzLayer, .millis = 125},
    {.anchor = {366, 190}, .colour = kZuzColour, .layer = kFreedZuzLayer, .restFrame = kZuzStands, .millis = 125},
    {.anchor = {436, 250}, .colour = kGuardColour, .layer = kGuardLayer, .restFrame = 9, .millis = 125},
};

constexpr Common::Point kDoorway = {773, 333}, kLookout = {715, 342};

// The one row names no state, so arrive() must itself tell a first visit from a later one.
constexpr SceneEntry kEntries[] = {
    {.from = poseAt(kDoorway, kLeft), .to = kLookout, .fadesIn = true, .then = script<&Scene6080::arrive>()},
};

// clang-format off
constexpr SceneAction kActions[] = {
    saysEach(301, 304, 1),
    leavesTo(305, kHideoutFromGallery),
    says(306, 5),
    runs<&Scene6080::freeZuz>(307),
};
// clang-format on

PlayableSceneConfig scene6080Config() {
  // The walk area has shrunk to one point, kLookout, which keeps Duz at his post. The scripts
  // still move him from there.
  return {
      .sceneId = 6080,
      .layout = {10, 5, 9},
      .viewport = {168, 0, 168},
      .startPose = poseAt(kLookout, kLeft),
      .steps = kZuzsSteps,
      .walkableRegions = regions(1),
      .presentsPreview = false,
      .layers = kLayers,
      .entries = kEntries,
      .actions = kActions,
      .speakers = kSpeakers,
      .idles = kIdles,
      .walkArea = {kLookout.x, kLookout.x, kLookout.y, kLookout.y},
      .ambience = kMuseumMusic,
      .exit = {.fadeToBlack = true},
  };
}

Scene6080::Scene6080(KestravelEngine &engine)
    : PlayableScene(engine, scene6080Config()), _guardLoop(tracks().addRange(kGuardLayer, 75, 0, 5)) {}

void Scene6080::arrive() {
  // The flag is tested before it is set, so the talk is overheard from the second visit on.
  if (flag(kGallerySeen)) overhearGuard();
  setFlag(kGallerySeen);
}

void Scene6080::overhearGuard() {
  // The loop and the turning animation both set the guard's frame, so the loop pauses until the
  // talk is over.
  tracks().setActive(_guardLoop, false);
  playAnimationFrames(kGuardLayer, AnimationFrameRange(5, 9, 75).unskippable().noFinalFrameDelay());
  // Zuz speaks on the layer on which she idles, so she is brought to rest before her first line.
  idle(kZuzLayer).settle();
  sayAs(kGuard, kGuardText, 0);
  settleIdle(kZuzLayer);
  sayAs(kZuz, kGuardText, 1);
  sayAs(kGuard, kGuardText, 2);
  sayAs(kZuz, kGuardText, 3);
  sayAs(kGuard, kGuardText, 4);
  idle(kZuzLayer).resume();
  playAnimationFrames(kGuardLayer, AnimationFrameRange(13, 17, 75).unskippable().noFinalFrameDelay());
  // Position 17 lies outside the loop's range. Position 0 shows the same picture and lets the loop
  // go on from its beginning.
  layers().setLayerFrame(kGuardLayer, 0);
  tracks().setActive(_guardLoop, true);
}

// ---- The escape

void Scene6080::freeZuz() {
  throwWaxBall();
  say(kEscapeText, 1);
  // Duz walks while the two talk. The path has to be finished before leaveTogether, which sends
  // him on another one.
  startConcurrentActorPath({630, 348, kLeft});
  sayAs(kFreedZuz, kEscapeText, 2);
  say(kEscapeText, 3);
  sayAs(kFreedZuz, kEscapeText, 4);
  finishConcurrentActorPath();
  leaveTogether();
}

// The ball's frames show Duz too. It flies while he speaks.
void Scene6080::throwWaxBall() {
  // Duz stays hidden until this function returns, otherwise he would be seen twice.
  const HiddenActor inTheFrames(*this);
  layers().showLayerAtFrame(kBallLayer, 0);
  tracks().resetTimer(_guardLoop, 45);
  idle(kZuzLayer).settle();
  say(kEscapeText, 0);
  // His line can end before the ball has landed, or after it.
  waitWhile([this] { return !ballAtRest(); }, false);
  // Hiding the ball also ends the work of advanceCustomGameplayLoop, which would otherwise go on
  // moving Zuz's layer towards kZuzStands while she speaks or leaves.
  layers().setLayerVisible(kBallLayer, false);
}

void Scene6080::advanceCustomGameplayLoop(uint32 ms) {
  if (!layers().layerVisible(kBallLayer)) return;
  for (unsigned ticks = _ballClock.consumeFrames(ms); ticks > 0; --ticks) {
    layers().advanceLayerFrame(kBallLayer, kBallGone);
    // Tested after each single step, so that a long frame with several ticks cannot skip position
    // 120.
    if (layers().layerFrame(kBallLayer) == kBallHits) hit();
  }
  if (layers().layerFrame(kBallLayer) < kBallHits) return;

  // From the hit on, Zuz needs 20 steps of 60 ms, 1.2 seconds, and the guard nine of 45 ms, about
  // 0.4, while the ball finishes its last eight positions.
  for (unsigned ticks = _zuzClock.consumeFrames(ms); ticks > 0; --ticks)
    layers().advanceLayerFrame(kFreedZuzLayer, kZuzStands);
  for (unsigned ticks = _guardClock.consumeFrames(ms); ticks > 0; --ticks) {
    // Looks one step ahead, so the thud comes with the step from 8 to 9 and is not repeated while
    // he lies at 9.
    if (layers().layerFrame(kFallingGuardLayer) + 1 == kGuardDown) playSound(19);
    layers().advanceLayerFrame(kFallingGuardLayer, kGuardDown);
  }
}

void Scene6080::hit() {
  layers().setLayerVisible(kZuzLayer, false);
  layers().setLayerVisible(kGuardLayer, false);
  layers().showLayerAtFrame(kFreedZuzLayer, 0);
  layers().showLayerAtFrame(kFallingGuardLayer, 0);
  playSound(18);
}

// Waits for more than the ball: Zuz is the last to arrive, and she must stand before she can talk.
bool Scene6080::ballAtRest() const {
  return layers().layerFrame(kBallLayer) == kBallGone && layers().layerFrame(kFreedZuzLayer) == kZuzStands &&
         layers().layerFrame(kFallingGuardLayer) == kGuardDown;
}

// She walks into the shade as she leaves her frames 60 and 80, and Duz sets off after frame 86.
void Scene6080::leaveTogether() {
  const auto shade = [this](uint8 by) { return [this, by] { SceneLook(*this).darken(160, 165, by); }; };
  playAnimationFrames(kFreedZuzLayer, AnimationFrameRange(24, 93, 60)
                                          .unskippable()
                                          .noFinalFrameDelay()
                                          .callAt(61, shade(8))
                                          .callAt(81, shade(16))
                                          .actorPathAt(87, poseAt(kDoorway, kUpRight)));
  // Duz sets off at position 87 and the frames end at 93, so he may still be on his way to the
  // doorway.
  actor().stopWalk();
  leaveTo(kHideoutAmbush);
}

}  // namespace

std::unique_ptr<GameScene> createScene6080(KestravelEngine &engine) { return std::make_unique<Scene6080>(engine); }

}  // namespace Kestravel
