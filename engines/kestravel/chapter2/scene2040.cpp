// Before the sphinx. Duz digs at its nose, sows and waters a flower there, and opens the way in with the tiger's tooth.
#include "chapter2/egypt.h"
#include "scene/clip_backdrop.h"
#include "scene/playable_scene.h"

namespace Kestravel {
namespace {

// Runs the place before the sphinx, where Duz digs, sows, waters and picks a flower, and opens the
// base to go in. Progress is kept in kSphinxStage, kFlowerReady, kSphinxBaseOpen and kSphinxEntry.
// An action plays its animation first and then commits its flag, and buildLook rebuilds patches
// and hotspots from the flags. The way in needs _goingIn, which makes the doorway reachable for
// the length of one walk.
struct Scene2040 final : PlayableScene {
  explicit Scene2040(KestravelEngine &engine);

  void buildLook(SceneLook &look) override;
  const RouteRule *routeRule(const RouteStretch &stretch) const override;
  uint8 paletteRegionAt(int x, int y) const override;

  // Second part of the way out: the entry leads from the doorway to (494, 340), and this takes Duz
  // on from there, clear of the base.
  void stepAwayFromBase() { runEntryPath({494, 340, actorPose().facing}, {570, 360}); }
  void openBase();
  void watchBaseOpen();
  void enterSphinx();
  void remarkOnLeaveToEnter();

  void dig();
  void lookAtHole();
  void plantSeed();
  void waterSeed();
  void pourWater();
  void lookAtFlower() { say(engine().restoredContentEnabled() ? staticCue(127) : cue(5)); }
  void pickFlower();

  // True only during the walk in enterSphinx; paletteRegionAt reads it.
  bool _goingIn = false;
};

// The stages follow one another in this order: dig needs kUntouched, waterSeed needs kSown, and
// the flower can stand from kWatered on.
enum : uint8 { kUntouched, kDug, kSown, kWatered };  // kSphinxStage
enum : uint8 { kOpenBaseSpot = 2, kHoleSpot, kUncoveredBaseSpot, kPlantSpot, kFlowerSpot, kClosedBaseSpot = 8 };
enum : uint8 { kGrowingLayer, kForegroundLayer };
enum : uint8 { kResting, kStirring };

constexpr uint8 kDugPatch = 6, kUncoveredBasePatch = 9, kPickedFlowerPatch = 10;
// Planting and watering share this chunk: their frame lists both use the approach from 10 down to
// 3 or 4, and differ in the pictures between.
constexpr uint8 kGardeningChunk = 14, kGardeningFrames = 17;
constexpr uint8 kDoorwayRegion = 3;
constexpr Common::Point kDoorway = {420, 400};

constexpr uint8 kForegroundFrames[] = {0, 1, 2, 3, 4, 3, 2, 1};
constexpr SceneLayerSpec kLayers[] = {
    {.visible = false},
    {.stratum = SceneAnimationStratum::kForeground, .chunk = 5, .frames = 5, .map = kForegroundFrames},
};

constexpr IdleState kForegroundIdle[] = {
    /* kResting */ {.first = 0, .last = 0, .next = kResting, .chances = {{{25, kStirring}}}},
    /* kStirring */ {.first = 1, .last = 7, .next = kResting},
};
constexpr IdleFigure kIdles[] = {{.layer = kForegroundLayer, .millis = 300, .states = kForegroundIdle}};

constexpr SceneEntry kEntries[] = {
    {.state = kSphinxFromInside,
     .music = 11,
     .from = poseAt(kDoorway, kRight),
     .to = {494, 340},
     .then = script<&Scene2040::stepAwayFromBase>()},
    {.from = {870, 374, kLeft}, .to = {617, 373}},
};

constexpr RouteRule kRouteRules[] = {
    {.from = kDoorwayRegion, .to = 2, .facing = kRight, .steps = kLongSteps, .stepsOf = kUp},
    {.stretch = RouteRule::kLast, .from = kDoorwayRegion, .facing = kUpLeft, .steps = kLongSteps, .stepsOf = kDown},
};

constexpr DepthRule kDepthRules[] = {
    {.entry = 2, .regions = regions(kDoorwayRegion), .inside = kAlwaysInFront, .outside = 0}};

// clang-format off
constexpr SceneAction kActions[] = {
    leavesTo(301, kMarketFromSphinx),
    runs<&Scene2040::enterSphinx>(302),
    says(303, 0),
    runs<&Scene2040::lookAtHole>(304),
    saysEach(305, 307, 2),
    runs<&Scene2040::pickFlower>(308),
    runs<&Scene2040::lookAtFlower>(309),
    says(310, 6),
    says(311, cue(7, 1)),
    runs<&Scene2040::openBase>(312),
    runs<&Scene2040::waterSeed>(313),
    runs<&Scene2040::plantSeed>(314),
    runs<&Scene2040::dig>(315),
};
// clang-format on

PlayableSceneConfig scene2040Config() {
  return {
      .sceneId = 2040,
      .layout = {19, 5, 18},
      .viewport = {0, 0, 80},
      .startPose = {617, 373, kLeft},
      .actorBank = ActorBank::kDuzSmall,
      .steps = kShortSteps,
      .checksVoices = true,
      .walkableRegions = regionsUpTo(8),
      .usesActorDepthTest = true,
      .layers = kLayers,
      .entries = kEntries,
      .actions = kActions,
      .idles = kIdles,
      .routeRules = kRouteRules,
      .depthRules = kDepthRules,
      .walkArea = {.minX = 276},
      .ambience = {.cues = 3, .tickMillis = 125},
  };
}

Scene2040::Scene2040(KestravelEngine &engine) : PlayableScene(engine, scene2040Config()) {}

void Scene2040::buildLook(SceneLook &look) {
  const bool open = flag(kSphinxBaseOpen);
  const uint8 stage = flag(kSphinxStage);

  // The uncovered base ends up as one of three spots: the open base once it is open, the closed
  // base while nothing is dug, and itself when Duz has dug but the base is still closed.
  if (open)
    look.patch(8).removeItem(kClosedBaseSpot).turnItem(kUncoveredBaseSpot, kOpenBaseSpot);
  else
    look.turnItem(kOpenBaseSpot, kClosedBaseSpot).walkable(regions(1));

  look.patch(stage == kUntouched ? 7 : kDugPatch);
  if (!open && stage == kUntouched) look.turnItem(kUncoveredBaseSpot, kClosedBaseSpot);
  if (!open && stage != kUntouched) look.patch(kUncoveredBasePatch);
  // The hole can be clicked on from digging until watering; after that the plant takes its place.
  if (stage != kDug && stage != kSown) look.removeItem(kHoleSpot);

  if (stage == kWatered)
    look.patch(11);
  else
    look.removeItem(kPlantSpot);

  // What follows applies without a flower. At kWatered that means it was picked, so the picked
  // patch goes over the plant.
  if (flag(kFlowerReady)) return;
  look.removeItem(kFlowerSpot);
  if (stage == kWatered) look.patch(kPickedFlowerPatch);
}

// ---- The way in

const RouteRule *Scene2040::routeRule(const RouteStretch &stretch) const {
  static constexpr RouteRule kFromThreshold[] = {{.from = 2, .to = kDoorwayRegion, .facing = kUpLeft}};

  // The special rule is for stretches that start at exactly (494, 339). Other starts, and
  // stretches it doesn't fit, fall back on the rules of the configuration.
  const RouteRule *rule = stretch.start == Common::Point(494, 339) ? findRouteRule(kFromThreshold, stretch) : nullptr;
  return rule ? rule : PlayableScene::routeRule(stretch);
}

// The end of the way in belongs to no region, so no route would lead there.
uint8 Scene2040::paletteRegionAt(int x, int y) const {
  const Graphics::Surface &mask = surfaces().mask();
  // A point counts as doorway if its mask value equals the one at kDoorway. The bounds are tested
  // first, so the mask is not read outside the picture.
  if (_goingIn && SceneSurfaceState::contains(x, y) &&
      *mask.getBasePtr(x, y) == *mask.getBasePtr(kDoorway.x, kDoorway.y))
    return kDoorwayRegion;
  return PlayableScene::paletteRegionAt(x, y);
}

void Scene2040::openBase() {
  static constexpr uint8 kFrames[] = {8, 8, 7, 6, 5, 4, 3, 3, 3, 3, 3, 2, 1, 0, 9};

  // With the base already open this is just a remark, and neither the tooth nor the animation is
  // used.
  if (flag(kSphinxBaseOpen)) return say(8, 1);
  runActorReplacement(ActionOverlaySpec(16, 10, kFrames, 75));
  sequence().useUpItem(DuzItem::kTigerTooth).say(8);
  // Duz is led to a fixed place and facing before the clip plays. The flag is committed after it,
  // so the patch of the open base doesn't show too early.
  walkActiveActorTo({620, 366, kUpLeft});
  watchBaseOpen();
  sequence().commitAndShow(kSphinxBaseOpen).say(8, 1);
  remarkOnLeaveToEnter();
}

void Scene2040::watchBaseOpen() {
  static constexpr uint8 kLiveLayers[] = {kForegroundLayer};
  // The first picture stands 150 ms before frame 1 follows.
  static constexpr SceneClip::Hold kHolds[] = {{.beforeFrame = 1, .millis = 150}};

  const ClipBackdrop backdrop(*this);
  playSound(45);
  playSceneClip({.chunk = 18, .frames = 29, .layersUnder = kLiveLayers, .holds = kHolds});
  stopSound();
}

void Scene2040::enterSphinx() {
  // kSphinxEntry is compared by order: below kSphinxAllowed Duz is refused, and from there on, the
  // later kSphinxLeaveRemarked included, he may go in.
  if (flag(kSphinxEntry) < kSphinxAllowed) return say(11);
  remarkOnLeaveToEnter();

  _goingIn = true;
  // The path ends at the doorway, which has no region of its own. Without _goingIn around this
  // call no route would lead there.
  sequence().actorPath(poseAt(kDoorway, kKeepFacing), kKeepCel).leaveTo(kMuralRoomFromOutside);
  _goingIn = false;
}

void Scene2040::remarkOnLeaveToEnter() {
  // Called after opening the base and on going in. The commit moves the flag past kSphinxAllowed,
  // so the remark is made once, whichever comes first.
  if (flag(kSphinxEntry) == kSphinxAllowed) sequence().say(8, 2).commit(kSphinxEntry, kSphinxLeaveRemarked);
}

// ---- The flower

void Scene2040::dig() {
  if (flag(kSphinxStage) != kUntouched) return say(7, 1);

  ActionOverlaySpec digging(17, 97, 75);
  digging.holdFirstFrame();
  // With the base still closed, digging uncovers it from the first frame. buildLook sets the same
  // patch for that case, so the picture doesn't change when the stage is committed.
  if (!flag(kSphinxBaseOpen)) digging.resourcePatchAt(0, kUncoveredBasePatch);
  // Six strokes, twelve frames apart, with the same sound at each.
  for (const int stroke : {18, 30, 42, 54, 66, 78}) digging.soundAt(stroke, 44, 50);
  sequence().actorReplacement(digging).commitAndShow(kSphinxStage, kDug).say(7);
}

void Scene2040::lookAtHole() {
  // The comparison gives the variant: 0 for the empty hole and 1 once the seed is in it.
  if (holds({kSphinxStage, kDug, kSown})) say(1, flag(kSphinxStage) == kSown);
}

void Scene2040::plantSeed() {
  static constexpr uint8 kFrames[] = {10, 10, 9, 8, 7, 6, 5, 4, 3, 13, 14, 3, 2, 1, 0, 11};

  say(10);
  runActorReplacement(ActionOverlaySpec(kGardeningChunk, kGardeningFrames, kFrames, 75));
  // The seed is used up and the stage moved on only after the animation. From kSown on, waterSeed
  // goes through.
  sequence().useUpItem(DuzItem::kSeed);
  sequence().commitAndShow(kSphinxStage, kSown).say(10, 1);
}

void Scene2040::waterSeed() {
  // Without a seed in the hole Duz just says so; in the stages before digging and after watering
  // nothing happens.
  if (flag(kSphinxStage) == kDug) return say(9);
  if (flag(kSphinxStage) != kSown) return;

  pourWater();
  // The full bowl is exchanged for the empty one, so the player keeps a bowl.
  removeInventoryItem(DuzItem::kFullBowl);
  giveItem(DuzItem::kBowl);
  // kWatered is committed without showing it. Shown before kFlowerReady is set, it would look to
  // buildLook like a flower already picked.
  sequence()
      .actorPath({528, 370, kUpRight})
      .resourceLayerFrames(kGrowingLayer, 12, 18, {},
                           AnimationFrameRange(18, 75).holdFirstFrame().soundAt(1, 31).stopSoundAt(18))
      .stopSound()
      .commit(kSphinxStage, kWatered)
      .commitAndShow(kFlowerReady)
      .say(9, 1);
}

// The water borrows eight colours, and glitters in them.
void Scene2040::pourWater() {
  static constexpr uint8 kFrames[] = {10, 10, 9,  8,  7,  6,  5,  4,  16, 15, 12, 12, 12, 12, 12, 12, 12, 12, 12,
                                      12, 12, 12, 12, 12, 12, 12, 12, 12, 12, 12, 4,  5,  6,  7,  8,  9,  10, 11};
  constexpr PaletteCycle kGlitter = {242, 249, 300};

  // Colours 242 to 249 are eight entries of three bytes: 24 bytes from offset 3 * 242 = 726. The
  // span looks into the live palette, so the usual colours need a copy of their own before they
  // are overwritten.
  const std::span<byte> colours = std::span(surfaces().palette()).subspan(3 * kGlitter.first, 3 * 8);
  const Common::Array<byte> usual(colours.begin(), colours.end());
  copyWhatFits(resources().chunk(15), colours);
  cyclePalette(kGlitter);
  runActorReplacement(ActionOverlaySpec(kGardeningChunk, kGardeningFrames, kFrames, 75).soundAt(8, 32).stopSoundAt(23));
  stopSound();
  // The cycle is stopped before the colours are put back; otherwise it would go on shifting the
  // restored ones.
  cyclePalette({});
  copyWhatFits(usual, colours);
}

void Scene2040::pickFlower() {
  // The picked patch appears at frame 6, as Duz takes the flower. It is the one buildLook uses for
  // a watered plant without a flower, so clearing the flag afterwards keeps the picture and
  // removes the flower's spot.
  runActorReplacement(ActionOverlaySpec(13, 11, 75).holdFirstFrame().resourcePatchAt(6, kPickedFlowerPatch));
  sequence().commitAndShow(kFlowerReady, 0);
  giveItem(DuzItem::kFlower);
  say(5);
}

}  // namespace

std::unique_ptr<GameScene> createScene2040(KestravelEngine &engine) { return std::make_unique<Scene2040>(engine); }

}  // namespace Kestravel
