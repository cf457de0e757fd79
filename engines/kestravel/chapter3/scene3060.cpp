// The globe room. Two buttons turn the globe; after the right turns the red one opens the secret door.
#include "chapter3/forest.h"
#include "chapter3/globe_code.h"
#include "scene/playable_scene.h"

namespace Kestravel {
namespace {

// Keeps the globe's position in a flag and moves it in two ways: one step for a press of a turning
// button, or a timed spin after the red one. While the door is shut, turning presses are also
// recorded through GlobeCode. When the spin is over, the red button asks GlobeCode whether the
// record is right, and either opens the door or has the record forgotten. The spin advances in the
// gameplay loop while pressRedButton waits for it, and both work on _laps and _spinMillis.
// kSecretDoor then decides how the doorway and the buttons behave.
constexpr uint8 kSpinLaps = 6;

struct Scene3060 final : PlayableScene {
  explicit Scene3060(KestravelEngine &engine);

  void initializeCustomPreviewState() override;
  void buildLook(SceneLook &look) override;
  void advanceCustomGameplayLoop(uint32 ms) override;
  void drawCustomComposite() override;

  void readTitle(uint8 title);
  void lookAtDoor();
  void goThroughDoor();

  void press(GlobeCode::Button button);
  void pressRedButton();
  void turnGlobe(int by);
  void spinOnce();
  void openDoor();

  bool spinning() const { return _laps < kSpinLaps; }
  // The globe speeds up lap by lap: 30 ms a step at lap 0, 25 at lap 1, down to 5 at lap 5. At lap
  // 6 the result is 0, so spinning() must be asked first, or the loop that uses this would not
  // end.
  uint32 spinStepMillis() const { return 30 - 5 * _laps; }

  // Counter and switch in one: starting at kSpinLaps means the globe rests, and setting it to 0
  // starts a spin.
  uint8 _laps = kSpinLaps;
  uint32 _spinMillis = 0;
};

enum : uint8 { kFrontLayer, kGlobeLayer, kHandLayer };
enum : uint8 { kDoorwaySpot = 2, kFirstTitleSpot = 3, kWallSpot = 7, kDoorPanelSpot = 12, kReadTitleName = 12 };
enum : uint8 { kDoorShut, kDoorOpen, kDoorPassed };  // kSecretDoor
enum : uint8 { kComing, kStaying, kShifted, kGoing, kGoingShifted, kGone };

constexpr uint8 kButtonSpots[] = {9, 10, 11};
constexpr uint8 kTitles = 4, kGlobePositions = 30;
constexpr uint16 kDoorText = 14;

// The three lists share pictures 0 and 1 and differ in the pressed one, 2, 4 or 3, which is shown
// twice in a row.
constexpr uint8 kForwardFrames[] = {0, 1, 2, 2, 1, 0}, kBackFrames[] = {0, 1, 4, 4, 1, 0},
                kRedFrames[] = {0, 1, 3, 3, 1, 0};
// Index 3 is the second showing of the pressed picture, so the globe starts to move while the
// button is down.
constexpr int kButtonGivesWay = 3;  // in these maps

constexpr SceneLayerSpec kLayers[] = {
    {.chunk = 5, .frames = 19},
    {.chunk = 6, .frames = kGlobePositions},
    {.chunk = 7, .frames = 5, .map = kForwardFrames, .visible = false},
};

// The rows stand in the order of the state numbers. There are two resting poses, positions 9 and
// 10, and each has its own way out: kGoingShifted begins at 10, so the figure does not jump back
// through 9.
constexpr IdleState kFrontIdle[] = {
    /* kComing */ {.first = 0, .last = 9, .next = kStaying},
    /* kStaying */ {.first = 9, .last = 9, .next = kStaying, .chances = {{{200, kGoing}, {40, kShifted}}}},
    /* kShifted */ {.first = 10, .last = 10, .next = kShifted, .chances = {{{200, kGoingShifted}, {40, kStaying}}}},
    /* kGoing */ {.first = 9, .last = 18, .next = kGone},
    /* kGoingShifted */ {.first = 10, .last = 18, .next = kGone},
    /* kGone */ {.first = 18, .last = 18, .next = kGone, .chances = {{{200, kComing}}}},
};
constexpr IdleFigure kIdles[] = {{.layer = kFrontLayer, .millis = 75, .states = kFrontIdle}};

constexpr DepthRule kDepthRules[] = {
    {.entry = 2, .regions = regions(5), .inside = kAlwaysInFront, .outside = 370},
    {.entry = 3, .regions = regions(5), .inside = kAlwaysInFront, .outside = 0},
};

constexpr RouteRule kRouteRules[] = {
    {.from = 5, .to = 4, .facing = kRight, .steps = kLongSteps, .stepsOf = kUp},
    {.stretch = RouteRule::kLast,
     .from = 5,
     .facing = kUpLeft,
     .steps = kLongSteps,
     .stepsOf = kDown,
     .heading = RouteRule::kLeftward},
    {.stretch = RouteRule::kLast, .from = 5, .facing = kRight, .steps = kLongSteps, .stepsOf = kUp},
};

// The first entry starts at the point where goThroughDoor ends its walk. The second, which names
// no state, ends at the start pose of the configuration.
constexpr SceneEntry kEntries[] = {
    {.state = kGlobeRoomFromLaboratory, .from = {138, 388, kRight}, .to = {426, 353}},
    {.from = {739, 296, kLeft}, .to = {557, 342}},
};

// clang-format off
constexpr SceneAction kActions[] = {
    leavesTo(301, kTalkersRoomFromGlobeRoom),
    says(302, 0),
    runs<&Scene3060::goThroughDoor>(303),
    runs<&Scene3060::lookAtDoor>(304),
    says(305, 3),
    runs<&Scene3060::readTitle, 0>(306),
    runs<&Scene3060::readTitle, 1>(307),
    runs<&Scene3060::readTitle, 2>(308),
    runs<&Scene3060::readTitle, 3>(309),
    saysEach(310, 315, 8),
    runs<&Scene3060::press, GlobeCode::kForward>(316),
    runs<&Scene3060::press, GlobeCode::kBack>(317),
    runs<&Scene3060::pressRedButton>(318),
};
// clang-format on

PlayableSceneConfig scene3060Config() {
  return {
      .sceneId = 3060,
      .layout = {10, 5, 9},
      .viewport = 0,
      .startPose = {557, 342, kLeft},
      .usesActorDepthTest = true,
      .layers = kLayers,
      .entries = kEntries,
      .actions = kActions,
      .idles = kIdles,
      .routeRules = kRouteRules,
      .depthRules = kDepthRules,
      .walkArea = {.minX = 103},
      .exit = {.fadeToBlack = true},
  };
}

Scene3060::Scene3060(KestravelEngine &engine) : PlayableScene(engine, scene3060Config()) {}

void Scene3060::initializeCustomPreviewState() {
  layers().setLayerFrame(kGlobeLayer, flag(kGlobePosition));
  if (hasSavedActiveActorPoseForCurrentState()) return;
  // Without a saved pose the figure begins out of sight. The layer must be given that state's
  // position, 18, by hand, or it would still show another frame.
  idle(kFrontLayer).enter(kGone);
  layers().setLayerFrame(kFrontLayer, idle(kFrontLayer).position());
}

void Scene3060::buildLook(SceneLook &look) {
  // One bit for each title: with kGlobeRemarks at 5, titles 0 and 2 have been read, so spots 3 and
  // 5 change their name.
  for (uint8 title = 0; title < kTitles; ++title)
    if (flag(kGlobeRemarks) >> title & 1) look.name(kFirstTitleSpot + title, kReadTitleName);
  if (flag(kGlobeButtonUsed))
    for (uint8 button : kButtonSpots) look.defaultVerb(button, kUse);

  if (flag(kSecretDoor) == kDoorShut) {
    // While the door is shut, doorway and panel pass for plain wall, so nothing gives the door
    // away.
    look.turnItem(kDoorwaySpot, kWallSpot).turnItem(kDoorPanelSpot, kWallSpot);
    return;
  }
  look.patch(9).removeItem(kDoorPanelSpot);
  // With the door open but not yet passed, Duz only turns here, because goThroughDoor walks him
  // through itself. Later he walks to the doorway in the ordinary way.
  look.movement(kDoorwaySpot, kWalk, flag(kSecretDoor) == kDoorOpen ? kTurnsOnly : kWalksAndTurns);
  for (uint8 button : kButtonSpots) look.movement(button, kUse, kTurnsOnly);
}

void Scene3060::drawCustomComposite() {
  const bool doorOpens = overlay().isVisible();
  // While an overlay such as the opening door is visible, the globe is drawn last, over actor and
  // overlay, and the hand is left out.
  if (doorOpens) {
    drawActor();
    drawSceneLayer(kFrontLayer);
    drawActionOverlayLayer();
    return drawSceneLayer(kGlobeLayer);
  }

  // Regions above 3 lie behind the globe, so there it is drawn after Duz and covers him.
  const bool behindGlobe = actorRegion() > 3;
  if (!behindGlobe) drawSceneLayer(kGlobeLayer);
  drawActor();
  if (behindGlobe) drawSceneLayer(kGlobeLayer);
  drawSceneLayers({kFrontLayer, kHandLayer});
}

void Scene3060::readTitle(uint8 title) {
  sequence().say(4 + title).commitAndShow(kGlobeRemarks, flag(kGlobeRemarks) | 1 << title);
}

// ---- The globe

void Scene3060::press(GlobeCode::Button button) {
  if (flag(kSecretDoor) != kDoorShut) return say(kDoorText, 1);

  const bool forward = button == GlobeCode::kForward;
  const auto turn = [&] { turnGlobe(forward ? 1 : -1); };
  playResourceLayerSequence(kHandLayer, 7, 5, forward ? kForwardFrames : kBackFrames,
                            AnimationFrameRange(6, 75).unskippable().callAt(kButtonGivesWay, turn));
  // The press is recorded once the hand has finished; the globe itself has already turned at index
  // 3 of the animation.
  GlobeCode::press(gameState(), button);
  sequence().commitAndShow(kGlobeButtonUsed);
}

void Scene3060::pressRedButton() {
  if (flag(kSecretDoor) != kDoorShut) return say(kDoorText, 1);

  const auto spin = [this] {
    _laps = 0;
    _spinMillis = 0;
    spinOnce();
  };
  playResourceLayerSequence(kHandLayer, 7, 5, kRedFrames,
                            AnimationFrameRange(6, 75).unskippable().noFinalFrameDelay().callAt(kButtonGivesWay, spin),
                            false);
  // The spin was started by the callback and goes on in advanceCustomGameplayLoop. The code is
  // judged only after the last lap, and the hand stays until then.
  waitWhile([this] { return spinning(); }, false);
  layers().setLayerVisible(kHandLayer, false);

  if (GlobeCode::isRight(gameState()))
    openDoor();
  else
    GlobeCode::forget(gameState());
  sequence().commitAndShow(kGlobeButtonUsed);
}

void Scene3060::advanceCustomGameplayLoop(uint32 ms) {
  _spinMillis += ms;
  while (spinning() && _spinMillis >= spinStepMillis()) {
    // The step must be paid for before spinOnce, which may raise _laps and so change what
    // spinStepMillis returns.
    _spinMillis -= spinStepMillis();
    spinOnce();
  }
}

void Scene3060::spinOnce() {
  // A lap counts when the globe leaves position 0. Starting at 4, it takes four steps down to 0,
  // and the fifth counts lap 1 and goes to 29. Five more laps of 30 steps follow, so a spin ends
  // at 29.
  if (flag(kGlobePosition) == 0) ++_laps;
  turnGlobe(-1);
}

void Scene3060::turnGlobe(int by) {
  // Adding kGlobePositions keeps the sum from going below zero: from 0 one step back gives (0 - 1
  // + 30) % 30 = 29.
  setFlag(kGlobePosition, (flag(kGlobePosition) + by + kGlobePositions) % kGlobePositions);
  layers().setLayerFrame(kGlobeLayer, flag(kGlobePosition));
}

// ---- The secret door

void Scene3060::openDoor() {
  sequence().sound(16);
  // The front figure is held still while the door moves. The flag changes afterwards, so the patch
  // of the open door appears when the animation is over.
  whileFrozen(kFrontLayer, [this] { runSceneOverlay(ActionOverlaySpec(8, 14, 125)); });
  sequence().stopSound().commitAndShow(kSecretDoor, kDoorOpen).say(kDoorText);
}

void Scene3060::lookAtDoor() { say(2, flag(kSecretDoor) == kDoorOpen ? 0 : 1); }

void Scene3060::goThroughDoor() {
  if (flag(kSecretDoor) == kDoorOpen) {
    sequence().actorPath({248, 329, kUpLeft}).say(1).actorPath({138, 388, kKeepFacing});
    // Marks the first passage, so the walk with its remark is not repeated on later visits.
    setFlag(kSecretDoor, kDoorPassed);
  }
  leaveTo(kLaboratoryFromGlobeRoom);
}

}  // namespace

std::unique_ptr<GameScene> createScene3060(KestravelEngine &engine) { return std::make_unique<Scene3060>(engine); }

}  // namespace Kestravel
