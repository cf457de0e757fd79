// The passage with two sides. The key opens the stair door; beyond it Duz is nearer, and finds a book.
#include "chapter5/mine.h"
#include "chapter5/mine_cart.h"
#include "interface/inventory_handlers.h"
#include "scene/playable_scene.h"

namespace Kestravel {
namespace {

struct Scene5080 final : PlayableScene {
  explicit Scene5080(KestravelEngine &engine);

  void buildLook(SceneLook &look) override;
  void prepareCustomComposite() override;
  bool adjustCustomWalkTargetToFloorMask(int &x, int &y) const override;

  void shapeStairDoor(SceneLook &look);
  void turnOnStairs(MaskRow row, uint8 farValue);

  void arrive();
  void leave();
  void rattleWardrobe();

  void cross();
  void walkToDoor();
  void lookAtDoor();
  void learnOfDoor(StoryFlag known);
  void openDoor();
  void closeDoor() { say(flag(kPassageUnlocked) ? kNoNeedVaried : kShutAlready); }
  void unlockDoor();

  bool onFarSide() const { return flag(kPassageSide); }
};

constexpr uint8 kCartLayer = 0;
enum : uint8 { kBookSpot = 2, kBooksPlaceSpot = 4, kPassageSpot = 7, kDoorSpot, kFarPassagePiece, kBookPiece };
constexpr uint8 kStairsRegion = 5;
constexpr Remark kSharedRemark = staticCue(170);
constexpr Common::Point kCartStop = {840, 350};

struct Side {
  ActorBank bank;
  const StepTable *steps;
  Common::Point passage, passageLook, middle;
  Facing comingOut, goingOn;
};
constexpr Side kSides[] = {
    {ActorBank::kDuzSmallest, kShortestSteps, {600, 253}, {646, 314}, {696, 392}, kDown, kRight},
    {ActorBank::kDuz, kLongSteps, {560, 343}, {426, 164}, {358, 214}, kUpLeft, kLeft},
};
constexpr const Side &kCartSide = kSides[0], &kFarSide = kSides[1];

constexpr SceneActorPose middleOf(const Side &side, Facing facing = kKeepFacing) { return poseAt(side.middle, facing); }

constexpr SceneLayerSpec kLayers[] = {cartLayer(5, 84)};

constexpr SceneEntry kEntries[] = {
    {.when = {kPassageSide}, .from = middleOf(kFarSide, kLeft)},
    {.from = poseAt(kCartStop, kLeft), .then = script<&Scene5080::arrive>()},
};

constexpr RouteRule intoPassage(const Side &side, Facing facing, Facing stepsOf) {
  return {
      .stretch = RouteRule::kLast, .facing = facing, .steps = side.steps, .stepsOf = stepsOf, .target = side.passage};
}
constexpr RouteRule kRouteRules[] = {
    {.from = 4, .to = kStairsRegion, .facing = kLeft, .steps = kFarSide.steps, .stepsOf = kUp},
    {.from = 3, .to = 1, .facing = kRight, .steps = kCartSide.steps, .stepsOf = kDown},
    intoPassage(kCartSide, kUpLeft, kUp),
    intoPassage(kFarSide, kUpRight, kDown),
};

constexpr DepthRule kDepthRules[] = {
    {.entry = 1, .regions = regionsUpTo(4), .inside = 418, .outside = 0},
    {.entry = 2, .regions = regionsUpTo(4), .inside = kAlwaysInFront, .outside = 268},
    {.entry = 4, .regions = regionsUpTo(kStairsRegion), .inside = kAlwaysInFront, .outside = 0},
};

constexpr Pickup kBookPickup = {
    .flag = kBookTaken,
    .gives = DuzItem::kBook,
    .chunk = 7,
    .frames = 13,
    .extra = Extra::kHoldFirst,
    .holdsLastFrame = false,
    .before = kGotItVaried,
};

// clang-format off
constexpr SceneAction kActions[] = {
    says(InventoryHandler::kMinePassageRemark, kSharedRemark),
    runs<&Scene5080::leave>(301),
    picksUp(302, kBookPickup),
    says(303, kSharedRemark),
    says(304, 2),
    runs<&Scene5080::rattleWardrobe>(305),
    saysEach(306, 309, 4),
    runs<&Scene5080::cross>(310),
    says(311, 9),
    runs<&Scene5080::walkToDoor>(312),
    runs<&Scene5080::lookAtDoor>(313),
    runs<&Scene5080::openDoor>(314),
    runs<&Scene5080::closeDoor>(315),
    runs<&Scene5080::unlockDoor>(316),
};
// clang-format on

const Side &currentSide(const GameplayState &state) { return state.flag(kPassageSide) ? kFarSide : kCartSide; }

PlayableSceneConfig scene5080Config(KestravelEngine &engine) {
  const Side &side = currentSide(engine.gameState());
  return {
      .sceneId = 5080,
      .layout = {5, 5, 8},
      .viewport = 80,
      .startPose = middleOf(kCartSide, kUpLeft),
      .actorBank = side.bank,
      .steps = side.steps,
      .walkableRegions = regionsUpTo(2),
      .presentsPreview = false,
      .usesActorDepthTest = true,
      .layers = kLayers,
      .entries = kEntries,
      .actions = kActions,
      .routeRules = kRouteRules,
      .depthRules = kDepthRules,
      .ambience = createMineAmbientAudioProfile(),
      .ambientSounds = kTunnelSounds,
      .exit = {.fadeToBlack = true},
  };
}

Scene5080::Scene5080(KestravelEngine &engine) : PlayableScene(engine, scene5080Config(engine)) {}

void Scene5080::buildLook(SceneLook &look) {
  const bool bookGone = isTaken(kBookPickup);
  if (bookGone) look.patch(6);
  look.depthClass(5, bookGone ? 1 : 2);

  if (onFarSide()) {
    for (const uint8 item : std::to_array<uint8>({1, 6, kPassageSpot, kDoorSpot})) look.removeItem(item);
    look.turnItem(kFarPassagePiece, kPassageSpot).fallbackRect(kPassageSpot, {386, 116, 456, 197});
    look.turnItem(kBookPiece, bookGone ? 0 : kBookSpot).walkable(regionsBut(1, 2, 3, 4, kStairsRegion));
    if (bookGone) look.turnItem(kBookSpot, kBooksPlaceSpot);
  } else {
    for (const uint8 item : std::to_array<uint8>({kBookSpot, 3, kBooksPlaceSpot, 5, kFarPassagePiece, kBookPiece}))
      look.removeItem(item);
  }

  const Side &side = currentSide(gameState());
  look.points(kPassageSpot, side.passage, side.passageLook);
  shapeStairDoor(look);
}

// He does not climb up to it for what he knows already.
void Scene5080::shapeStairDoor(SceneLook &look) {
  if (flag(kStairDoorExamined)) look.movement(kDoorSpot, kLook, kTurnsOnly);
  if (flag(kPassageUnlocked)) {
    for (const Verb verb : {kLook, kUse, kOpen}) look.movement(kDoorSpot, verb, kTurnsOnly);
    look.relationMovement(kUse, DuzItem::kMineKey, kDoorSpot, kTurnsOnly);
  } else if (flag(kStairDoorBarrierTried)) {
    look.movement(kDoorSpot, kWalk, kTurnsOnly);
  }
}

void Scene5080::prepareCustomComposite() {
  PlayableScene::prepareCustomComposite();
  if (actorPose().x > 376 && actorPose().y <= 206) surfaces().depthThresholds()[4] = kAlwaysInFront;
  if (actorRegion() != kStairsRegion) return;
  turnOnStairs(MaskRow::kBrightness, 3);
  turnOnStairs(MaskRow::kFootstep, 10);
}

// The stairs pass behind the far side's floor. There he keeps their light and their sound.
void Scene5080::turnOnStairs(MaskRow row, uint8 farValue) {
  constexpr uint8 kAsLoaded = 2;
  const bool behindFloor = paletteRegionAt(actorPose().x, actorPose().y) > kStairsRegion;
  const std::span<const byte> loaded = surfaces().loadedRow(row);
  const std::span<byte> current = surfaces().changeRow(row);
  for (size_t maskValue = 0; maskValue < loaded.size(); ++maskValue)
    if (loaded[maskValue] == kAsLoaded) current[maskValue] = behindFloor ? farValue : kAsLoaded;
}

bool Scene5080::adjustCustomWalkTargetToFloorMask(int &x, int &y) const {
  return moveToFloor(onFarSide() ? WalkArea{.minX = 143, .maxX = 489} : WalkArea{.minX = 590}, x, y);
}

void Scene5080::arrive() {
  arriveByCart(*this, {.layer = kCartLayer, .brakeFrame = 60});
  walkActiveActorTo(middleOf(kCartSide, flag(kMinePassageSeen) ? kKeepFacing : kUpLeft));
  sayOnce(kMinePassageSeen, cue(0));
}

void Scene5080::leave() { leaveByCart(*this, kCartStop); }

void Scene5080::rattleWardrobe() {
  static constexpr uint8 kFrames[] = {0, 1, 2, 3, 4, 5, 4, 3, 4, 5, 4, 3, 4, 5, 4, 3, 2, 1, 0};
  sequence().actorReplacement(ActionOverlaySpec(8, 6, kFrames, 75).noFinalFrameDelay()).say(3);
}

// ---- The stair door and the passage behind it

void Scene5080::cross() {
  if (!flag(kPassageUnlocked)) {
    sequence().say(8).actorPath(middleOf(kCartSide));
    return;
  }
  setFlag(kPassageSide, !onFarSide());
  const Side &side = currentSide(gameState());
  changeActor(side.bank, *side.steps);
  sequence()
      .framebufferPatch()
      .actorPose(poseAt(side.passage, side.comingOut))
      .actorPath(poseAt(side.passage, side.goingOn))
      .actorPath(middleOf(side));
}

void Scene5080::walkToDoor() {
  if (flag(kPassageUnlocked)) return cross();
  say(10);
  learnOfDoor(kStairDoorBarrierTried);
}

void Scene5080::lookAtDoor() {
  say(11, flag(kPassageUnlocked));
  if (!flag(kPassageUnlocked)) learnOfDoor(kStairDoorExamined);
}

void Scene5080::learnOfDoor(StoryFlag known) {
  if (!flag(known)) sequence().commitAndShow(known).actorPath(middleOf(kCartSide));
}

void Scene5080::openDoor() {
  if (flag(kPassageUnlocked)) return say(kOpenAlready);
  sequence().say(12).actorPath(middleOf(kCartSide));
}

void Scene5080::unlockDoor() {
  if (flag(kPassageUnlocked)) return say(kOpenAlready);
  sequence().commitAndShow(kPassageUnlocked);
  say(engine().restoredContentEnabled() ? staticCue(53) : kOpenAlready);
  cross();
}

}  // namespace

std::unique_ptr<GameScene> createScene5080(KestravelEngine &engine) { return std::make_unique<Scene5080>(engine); }

}  // namespace Kestravel
