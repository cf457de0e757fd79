// Inside the sphinx. The scarab mural hides a seal, and with a filled lamp Duz dares the way down into the labyrinth.
#include "chapter2/labyrinth.h"
#include "chapter2/mural_screen.h"
#include "chapter2/sphinx.h"
#include "interface/controls.h"
#include "scene/playable_scene.h"

namespace Kestravel {
namespace {

// Runs the mural room: Duz's arrivals, the mural, the seal clip and the way down. Progress lives
// in story flags, which the handlers test and buildLook turns into names and movements. Both mural
// handlers and the gameplay loop end in discoverSeal, which does nothing once kSealState has left
// kSealHidden. The way down reads that same state to choose between the labyrinth and the room
// behind it.
struct Scene2050 final : PlayableScene {
  explicit Scene2050(KestravelEngine &engine);

  void buildLook(SceneLook &look) override;
  void advanceCustomGameplayLoop(uint32 ms) override;
  void drawCustomForegroundComposite() override {
    if (_sealClip) _sealClip->draw();
  }

  void comeUpFromLabyrinth();
  void goDown();
  void lightTheWayDown();
  void revealFloorSeal() { sequence().say(9).commitAndShow(kFloorSealRevealed); }

  void workOnMural();
  void workOnMuralGuided();
  void discoverSeal();
  void playSealClip();

  // Filled only while discoverSeal runs. playSealClip uses it without a test, so it has to be set
  // up before that call.
  std::optional<ClipOverlay> _sealClip;
};

enum : uint8 { kWayDownSpot = 5, kFloorSealSpot, kRevealedSealName };
constexpr uint8 kRemarkedOnCrossing = 2;  // kSphinxInteriorRemarks
constexpr Remark kGivesUpMural = cue(7);

constexpr SceneLayerSpec kLayers[] = {{.chunk = 10, .frames = 26, .loopMillis = 75}};

constexpr SceneEntry kEntries[] = {
    {.state = kMuralRoomFromLabyrinth, .from = {740, 234, kLeft}, .then = script<&Scene2050::comeUpFromLabyrinth>()},
    {.music = 14, .from = {75, 346, kRight}, .to = {282, 380}, .firstVisit = kSphinxInteriorRemarks},
};

constexpr RouteRule kRouteRules[] = {
    {.from = 3, .to = 1, .facing = kUpRight, .steps = kLongSteps, .stepsOf = kDown},
    {.stretch = RouteRule::kLast, .from = 3, .to = 3, .facing = kLeft, .steps = kLongSteps, .stepsOf = kUp},
};

// clang-format off
constexpr SceneAction kActions[] = {
    leavesTo(301, kSphinxFromInside),
    saysEach(302, 303, 1),
    runs<&Scene2050::workOnMural>(304),
    saysEach(305, 306, 3),
    runs<&Scene2050::goDown>(307),
    says(308, 8),
    runs<&Scene2050::revealFloorSeal>(309),
    runs<&Scene2050::workOnMuralGuided>(310),
};
// clang-format on

PlayableSceneConfig scene2050Config() {
  return {
      .sceneId = 2050,
      .layout = {15, 5, 14},
      .viewport = 40,
      .startPose = {282, 380, kLeft},
      .checksVoices = true,
      .walkableRegions = regions(1),
      .usesActorDepthTest = true,
      .layers = kLayers,
      .entries = kEntries,
      .actions = kActions,
      .routeRules = kRouteRules,
      .walkArea = {.minX = 194, .maxX = 666},
      .ambience = kUnderTheSphinx,
  };
}

Scene2050::Scene2050(KestravelEngine &engine) : PlayableScene(engine, scene2050Config()) {}

void Scene2050::buildLook(SceneLook &look) {
  if (flag(kFloorSealRevealed)) look.name(kFloorSealSpot, kRevealedSealName);
  // After the first descent goDown leaves at once, without the overlay of lightTheWayDown, so Duz
  // walks on at this spot.
  if (flag(kLabyrinthEntered)) look.movement(kWayDownSpot, kWalk, kWalksOn);
}

// The console can solve the mural at any moment. Its seal waits until Duz has nothing else to do.
void Scene2050::advanceCustomGameplayLoop(uint32) {
  // Only plain kMuralSolved counts. During workOnMuralGuided the state is a guided one, so the
  // seal waits until that method has put the plain state back.
  if (flag(kMuralState) != kMuralSolved || flag(kSealState) != kSealHidden) return;
  // When one of these holds nothing is lost: the flags stay as they are and the next call tries
  // again.
  if (!engine().cursor().isInteractiveMode() || actor().walking() || gameplayActionInputBlocked()) return;
  // With interactive mode off, the test above also stops a call that comes while the clip is
  // playing.
  engine().cursor().leaveInteractiveMode();
  discoverSeal();
  showCursorAtMouse(engine());
}

// ---- The way down

void Scene2050::comeUpFromLabyrinth() {
  say(11);
  runEntryPath({740, 234, kLeft}, {588, 264});
  // The remark needs the seal remembered. Its commit raises the flag to 2, and since 2 < 2 fails,
  // it is not made again.
  if (flag(kSphinxInteriorRemarks) < kRemarkedOnCrossing && flag(kSealState) == kSealRemembered)
    sequence().say(10).commit(kSphinxInteriorRemarks, kRemarkedOnCrossing);
}

// The lamp is tested only before the first descent, because lightTheWayDown takes it from Duz.
// Later visits would fail that test, so kLabyrinthEntered stands in for it. Once the seal is
// remembered the labyrinth is skipped and its cell is left alone.
void Scene2050::goDown() {
  if (!flag(kLabyrinthEntered)) {
    if (!hasInventoryItem(DuzItem::kLamp)) return say(5);
    if (!flag(kLampFilled)) return say(5, 1);
    lightTheWayDown();
  } else if (flag(kSealState) == kSealRemembered) {
    return leaveTo(kLabyrinthExitFromLabyrinth);
  }
  // Must be set before leaving, as the labyrinth reads its cell from this flag. Each descent into
  // it starts at the entrance, whatever cell Duz was in last.
  setFlag(kLabyrinthCell, Labyrinth::kEntranceCell);
  leaveTo(kLabyrinthFromWest);
}

void Scene2050::lightTheWayDown() {
  // Spreads 31 frames, 0 to 30, over 47 steps. Frame 6 is held for sixteen of them, then each step
  // brings a new frame.
  static constexpr uint8 kFrames[] = {0,  0,  1,  2,  3,  4,  5,  6,  6,  6,  6,  6,  6,  6,  6,  6,
                                      6,  6,  6,  6,  6,  6,  6,  7,  8,  9,  10, 11, 12, 13, 14, 15,
                                      16, 17, 18, 19, 20, 21, 22, 23, 24, 25, 26, 27, 28, 29, 30};

  ActionOverlaySpec descent(12, 31, kFrames, 75);
  // The footsteps fall six steps apart in the last stretch of the table. Changing the number of
  // held frames would put them out of time with the picture.
  for (const int step : {27, 33, 39, 45}) descent.callWhenSeenAt(step, [this] { playActiveActorFootstep(); });
  sequence().say(5, 2).actorPath({438, 271, kUpRight}).actorReplacement(descent.startAt(1));
  sequence().takeItem(DuzItem::kLamp).commit(kLabyrinthEntered);
}

// ---- The mural and its seal

void Scene2050::workOnMural() {
  showMural(*this);
  // The mural's result is read from the flag after it closes. A mural that was solved before can
  // be opened again: discoverSeal then returns at once.
  if (flag(kMuralState) == kMuralUnsolved) say(kGivesUpMural);
  if (flag(kMuralState) == kMuralSolved) discoverSeal();
}

void Scene2050::workOnMuralGuided() {
  // The way back starts at 6, so that frame 7, where the first table ends, is not played a second
  // time.
  static constexpr uint8 kStartFrames[] = {1, 2, 3, 4, 5, 6, 7}, kEndFrames[] = {6, 5, 4, 3, 2, 1, 0};

  if (flag(kMuralState) == kMuralUnsolved) say(12);
  runActorReplacement(ActionOverlaySpec(9, 8, kStartFrames, 75));
  // Marks the mural as guided while it is shown, yet keeps whether it was solved. This and the
  // test below need both unsolved states to rank below kMuralSolved and kMuralSolvedGuided not to.
  setFlag(kMuralState, flag(kMuralState) < kMuralSolved ? kMuralGuided : kMuralSolvedGuided);
  showMural(*this);
  runActorReplacement(ActionOverlaySpec(9, 8, kEndFrames, 75));

  const bool solved = flag(kMuralState) >= kMuralSolved;
  // Back to a plain state, since the gameplay loop and workOnMural compare with the plain values
  // only.
  setFlag(kMuralState, solved ? kMuralSolved : kMuralUnsolved);
  if (solved)
    discoverSeal();
  else
    say(kGivesUpMural);
}

void Scene2050::discoverSeal() {
  if (flag(kSealState) != kSealHidden) return;
  // Set before the clip starts, so that neither the gameplay loop nor a second call can start it
  // again.
  setFlag(kSealState, kSealDiscovered);

  _sealClip.emplace(*this, 11, 51);
  playLoopingSound(36, 50);
  playSealClip();
  playSound(47, 50);
  // playSealClip leaves its spoken line running. The clip stays in place until that line has
  // ended, and only then does the next one follow.
  waitForRealtimeSpeech();
  _sealClip.reset();
  say(6, 1);
}

// Duz turns in step with the clip, and speaks when he has turned.
void Scene2050::playSealClip() {
  constexpr unsigned kTurnsAt = 12, kRepeatsFrameAt = 27;

  Common::Array<ActorPathFrame> turn;
  const auto watch = [&](unsigned position) {
    if (position < kTurnsAt) return;
    if (position == kTurnsAt) {
      setActiveActorPose({393, 285, kKeepFacing});
      // The path is found once, at position 12, from the pose just set. The array outlives the
      // single calls of watch, which take one pose from it each.
      turn = paths().findPath(*this, *actor().steps, actor().pose, {393, 285, kRight}, 0);
    }
    const size_t step = position - kTurnsAt + 1;
    // At position 12 the step is 1, so turn[0] is passed over. With five poses, positions 12 to 15
    // show turn[1] to turn[4] and position 16 starts the line, just once because the test is for
    // equality.
    if (step < turn.size()) actor().pose = turn[step];
    if (step == turn.size()) startRealtimeSecondarySpeechLine(6);
  };
  // Fits 52 positions to 51 frames: 1 gives frame 0, 26 and 27 both give 25, 28 gives 26 and 52
  // gives 50.
  const auto show = [&](uint8 position) { _sealClip->setFrame(position - (position < kRepeatsFrameAt ? 1 : 2)); };
  playAnimationFrames(show, AnimationFrameRange(1, 52, 75).callEveryFrame(watch));
  // Sets the final pose outright, so Duz faces right even if the playback stopped before the turn
  // was through.
  setActiveActorPose({393, 285, kRight});
}

}  // namespace

std::unique_ptr<GameScene> createScene2050(KestravelEngine &engine) { return std::make_unique<Scene2050>(engine); }

}  // namespace Kestravel
