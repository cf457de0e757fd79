// The hall between the garden and Joseph's hall, with the punch bowl and the bone.
#include "chapter7/guests.h"
#include "chapter7/mansion.h"
#include "scene/playable_scene.h"

namespace Kestravel {
namespace {

// Runs the hall with the bowl, the closed floor and the bone. kBowlFindStage carries the bowl's
// story: looking, taking and a new visit change it, and buildLook() turns it into a patch and a
// hotspot. The find is exchanged for punch in drawPunch(). The running cue links the dancer and
// the bone: during the main tune she sits still, and that is when takeBone() lets Zuz have one.
// The dancer is moved by her own clock and not by an idle table.
struct Scene7030 final : PlayableScene {
  explicit Scene7030(KestravelEngine &engine);

  void initializeCustomPreviewState() override;
  void buildLook(SceneLook &look) override;
  void advanceCustomGameplayLoop(uint32 ms) override;
  void musicCueStarted(uint8 cue) override;

  bool mainTunePlays() const;
  void takeDanceStep();

  void openFloor();
  void lookIntoBowl();
  void takeFromBowl();
  void drawPunch();
  void takeBone();

  Guests _guests{*this, {0, 4, false}, {8, 12, true}};
  TimedAnimationChannel _danceClock{75};
  uint8 _stepsLeft = 0;  // until the dancer may turn round
  bool _dancesForward = true;
};

constexpr uint8 kDancerLayer = 4;  // after the guests
constexpr uint8 kFirstDanceStep = 1, kLastDanceStep = 24;
constexpr uint8 kBowlFindSpot = 5, kClosedRegion = 7;

enum : uint8 { kFloorClosed = 1, kFloorOpen };              // kBowlHallFloor
enum : uint8 { kFindTaken, kFindUnnoticed, kFindNoticed };  // kBowlFindStage

// Position 0 is the dancer at rest and lies outside the dance, which goes round through positions
// 1 to 24.
constexpr uint8 kDancerFrames[] = {0, 0, 1, 2, 3, 4, 3, 2, 3, 4, 3, 2, 1, 0, 5, 6, 7, 8, 7, 6, 7, 8, 7, 6, 5};
constexpr uint8 kTakingFrames[] = {0, 1, 2, 3, 4, 5, 6, 7, 7, 8, 9, 0};
constexpr uint8 kDrawingFrames[] = {0,  1,  2,  3,  4,  5,  6,  7,  8,  9,  10, 11, 12, 13, 14, 15, 16, 17, 18,
                                    19, 20, 21, 22, 23, 24, 25, 25, 25, 25, 25, 25, 25, 25, 25, 25, 25, 26, 27,
                                    28, 29, 30, 31, 13, 12, 11, 10, 9,  8,  7,  6,  5,  4,  3,  2,  1,  0};

constexpr SceneLayerSpec kLayers[] = {
    {.chunk = 6, .frames = 16},
    {.chunk = 6, .frames = 16},
    {.chunk = 6, .frames = 16},
    {.chunk = 6, .frames = 16},
    {.chunk = 5, .frames = 9, .map = kDancerFrames, .frame = kFirstDanceStep},
};

// The second row names no state and serves the way in from the garden.
constexpr SceneEntry kEntries[] = {
    {.state = kBowlHallFromJosephsHall, .from = {96, 270, kRight}, .to = {307, 308}},
    {.from = {786, 413, kLeft}, .to = {506, 322}},
};

constexpr RouteRule kRouteRules[] = {
    {.from = 6, .to = 1, .facing = kLeft},
    {.from = 1, .to = 6, .facing = kUpRight, .heading = RouteRule::kRightAndNotDown},
    {.stretch = RouteRule::kLast, .from = 6, .to = 6, .facing = kUpRight, .steps = kZuzsSteps, .stepsOf = kRight},
    {.stretch = RouteRule::kLast, .from = 1, .to = 1, .facing = kUpRight, .heading = RouteRule::kRightAndNotDown},
};

constexpr DepthRule kDepthRules[] = {{.entry = 2, .regions = regions(6), .inside = kAlwaysInFront, .outside = 344}};

constexpr AmbientSound kAmbientSounds[] = {
    {.channel = 1, .firstSample = 11, .volume = 75},
    {.channel = 2, .firstSample = 12, .volume = 50},
};

// Taking the find writes kFindTaken into the stage, and buildLook() then shows patch 9 and removes
// the hotspot.
constexpr Pickup kFindPickup = {
    .flag = kBowlFindStage,
    .value = kFindTaken,
    .changesAt = 3,
    .gives = ZuzItem::kBowlFind,
    .chunk = 10,
    .frames = 10,
    .map = kTakingFrames,
};

// clang-format off
constexpr SceneAction kActions[] = {
    leavesTo(301, kJosephsHallFromBowlHall),
    says(302, 1),
    leavesTo(303, kGardenFromBowlHall),
    saysEach(304, 305, 2),
    runs<&Scene7030::openFloor>(306),
    runs<&Scene7030::lookIntoBowl>(309),
    saysEach(310, 311, 8),
    ignores(312),
    runs<&Scene7030::drawPunch>(313),
    runs<&Scene7030::takeBone>(314),
    runs<&Scene7030::takeFromBowl>(315),
    says(316, cue(10, 1)),
};
// clang-format on

PlayableSceneConfig scene7030Config() {
  return {
      .sceneId = 7030,
      .layout = {12, 5, 11},
      .viewport = 96,
      .startPose = {506, 322, kLeft},
      .usesActorDepthTest = true,
      .layers = kLayers,
      .entries = kEntries,
      .actions = kActions,
      .routeRules = kRouteRules,
      .depthRules = kDepthRules,
      .walkArea = {.maxX = 578},
      .ambience = bandAt(75),
      .ambientSounds = kAmbientSounds,
  };
}

Scene7030::Scene7030(KestravelEngine &engine) : PlayableScene(engine, scene7030Config()) {}

void Scene7030::initializeCustomPreviewState() {
  _guests.begin();

  // Whoever has used up the punch without getting the key can start over.
  const bool emptyHanded =
      !hasInventoryItem(ZuzItem::kBowlFind) && !hasInventoryItem(ZuzItem::kPunch) && !hasInventoryItem(ZuzItem::kKey);
  // The stage goes back to noticed, not unnoticed, so takeFromBowl() does not make her discover
  // the find a second time.
  if (emptyHanded && flag(kBowlFindStage) == kFindTaken) setFlag(kBowlFindStage, kFindNoticed);
}

void Scene7030::buildLook(SceneLook &look) {
  if (flag(kBowlFindStage) == kFindTaken)
    look.patch(9).removeItem(kBowlFindSpot);
  else
    look.patch(8);

  // Just kFloorClosed is tested, here and in openFloor(), so every other value counts as open.
  if (flag(kBowlHallFloor) == kFloorClosed) {
    look.turnRegion(kClosedRegion, 0);
    return;
  }
  look.turnRegion(kClosedRegion, 1);
  // The crossings between regions 1 and 4 are given in both directions, and only when the floor is
  // open.
  look.crossing(1, 4, 0, {329, 310}).crossing(1, 4, 1, {367, 319});
  look.crossing(4, 1, 0, {330, 310}).crossing(4, 1, 1, {368, 318});
}

// ---- The dancer goes to and fro at random, which no idle table can say, and sits out the main tune.

void Scene7030::advanceCustomGameplayLoop(uint32 ms) {
  // The clock is read before the tune is checked, so time that passes during the main tune is used
  // up and does not come back later as a burst of steps.
  for (unsigned ticks = _danceClock.consumeFrames(ms); ticks > 0 && !mainTunePlays(); --ticks) takeDanceStep();
  _guests.advance(ms);
}

void Scene7030::musicCueStarted(uint8 cue) {
  // The main tune puts her at rest on position 0, another cue at the start of the dance.
  // _stepsLeft keeps its old count, so that many steps go forward before a new direction is drawn.
  layers().setLayerFrame(kDancerLayer, cue == kMainTune ? 0 : kFirstDanceStep);
  _dancesForward = true;
  // The quick tune shortens a step from 75 to 60 milliseconds.
  _danceClock.period = cue == kQuickTune ? 60 : 75;
}

bool Scene7030::mainTunePlays() const { return gameState().musicCue == kMainTune; }

void Scene7030::takeDanceStep() {
  if (_stepsLeft == 0) {
    // The added 1 keeps the count above zero for the decrement below, which would otherwise wrap
    // round. If 2 is drawn, the count is 3 and three steps go the same way.
    _stepsLeft = 1 + random(3);
    // The draw may give the old direction again, so a new run need not be a turn.
    _dancesForward = random(1);
  }
  --_stepsLeft;

  const uint8 step = layers().layerFrame(kDancerLayer);
  // The dance closes into a ring: 24 is followed by 1 and, backwards, 1 by 24. Position 0 is left
  // out, as it belongs to the main tune.
  if (_dancesForward)
    layers().setLayerFrame(kDancerLayer, step < kLastDanceStep ? step + 1 : kFirstDanceStep);
  else
    layers().setLayerFrame(kDancerLayer, step > kFirstDanceStep ? step - 1 : kLastDanceStep);
}

// ---- What Zuz does

void Scene7030::openFloor() {
  if (flag(kBowlHallFloor) != kFloorClosed) return say(4, 1);
  // The look has to be shown anew with the flag, because the open region and its crossings come
  // from buildLook().
  sequence().say(4, 0).commitAndShow(kBowlHallFloor, kFloorOpen);
}

void Scene7030::lookIntoBowl() { sequence().say(7).commitAndShow(kBowlFindStage, kFindNoticed); }

void Scene7030::takeFromBowl() {
  // A find she has not noticed yet is looked at first, so the line about it is not lost when she
  // takes it directly.
  if (flag(kBowlFindStage) == kFindUnnoticed) lookIntoBowl();
  runPickup(kFindPickup);
}

void Scene7030::drawPunch() {
  // The line runs beside the animation. The wait after it lets the longer of the two finish before
  // the items change hands.
  startRealtimeSecondarySpeechLine(10, 0);
  runActorReplacement(ActionOverlaySpec(11, 32, kDrawingFrames, 75));
  waitForRealtimeSpeech();
  // The find goes and the punch comes in one stroke, so she leaves with one of the items that the
  // check on entry looks for.
  removeInventoryItem(ZuzItem::kBowlFind);
  giveItem(ZuzItem::kPunch);
}

// No pickup row: its flag does not keep her from taking another bone.
void Scene7030::takeBone() {
  // This check is what limits her to one bone at a time, and it comes before the tune is asked
  // about.
  if (hasInventoryItem(ZuzItem::kBone)) return say(5, 2);
  if (!mainTunePlays()) return say(5, 3);
  sequence()
      .say(5, 0)
      .actorReplacement(ActionOverlaySpec(7, 13, 75).holdFirstFrame())
      .giveItem(ZuzItem::kBone)
      .commit(kHallBoneTaken)
      .say(5, 1);
}

}  // namespace

std::unique_ptr<GameScene> createScene7030(KestravelEngine &engine) { return std::make_unique<Scene7030>(engine); }

}  // namespace Kestravel
