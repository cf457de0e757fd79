// The crossing of forest path, cabin and brook, within earshot of the blind man. Here lie a stick and later the diary.
#include "chapter3/forest.h"
#include "scene/playable_scene.h"

namespace Kestravel {
namespace {

// Joins the forest path, the cabin and the blind man's room, and keeps his music running softly
// across the way in and out. The flags for window, stick and diary, partly set in his room, choose
// patches, foreground pieces and spots. On entry the music is either started or only turned down,
// depending on where Duz comes from, and on leaving it is stopped unless he goes to the blind man.
// The stick and the diary are pickups, and here Duz can also coat the flyer.
struct Scene3080 final : PlayableScene {
  explicit Scene3080(KestravelEngine &engine);

  void initializeCustomPreviewState() override;
  void buildLook(SceneLook &look) override;
  void runCustomEntrySequence() override;
  void runExitSideEffectsAfterLoop() override;
  const RouteRule *routeRule(const RouteStretch &stretch) const override;
  AmbientAudioProfile ambientAudioProfile() const override;

  void goToCabin() { sequence().commit(kCabinPathTaken).leaveTo(kCabin); }
  // The window cannot be worked from outside: this and closeWindow only remark on its state, which
  // changes when straw is burnt in the blind man's room.
  void openWindow() { say(flag(kBlindMansWindowOpen) ? kOpenAlready : cue(9)); }
  void closeWindow() { say(flag(kBlindMansWindowOpen) ? kNoNeed : kShutAlready); }
  void takeDiary();
  void coatFlyer();

  // Both flags count: the diary must have become available and must not have been taken yet.
  bool diaryLiesHere() const { return flag(kDiaryAvailable) && !flag(kDiaryTaken); }
};

enum : uint8 { kHouseLayer, kFigureLayer };
enum : uint8 { kDiarySpot = 5, kUnusedSpot = 6, kStickSpot = 8 };
enum : uint8 { kComing, kBusy, kGoing, kGone };
constexpr uint8 kDistantMusicVolume = 50;

// Positions 8 to 11 show pictures 8, 9, 8, 7, a small movement to and fro that kBusy repeats.
// Picture 10 is left out, so from position 12 on the picture is one less than the position.
constexpr uint8 kFigureFrames[] = {0, 1, 2, 3, 4, 5, 6, 7, 8, 9, 8, 7, 11, 12, 13, 14, 15, 16, 17, 18, 19, 20, 21};
constexpr SceneLayerSpec kLayers[] = {
    {.chunk = 17, .frames = 16},
    {.stratum = SceneAnimationStratum::kForeground, .chunk = 7, .frames = 22, .map = kFigureFrames},
};

constexpr IdleState kFigureIdle[] = {
    /* kComing */ {.first = 0, .last = 7, .next = kBusy},
    /* kBusy */ {.first = 8, .last = 11, .next = kBusy, .chances = {{{20, kGoing}}}},
    /* kGoing */ {.first = 12, .last = 21, .next = kGone},
    /* kGone */ {.first = 22, .last = 22, .next = kGone, .chances = {{{100, kComing}}}},
};
constexpr IdleFigure kIdles[] = {{.layer = kFigureLayer, .millis = 100, .states = kFigureIdle}};

// The pieces come in pairs with opposite conditions, so one for the stick and one for the window
// applies at a time.
constexpr ForegroundPiece kForeground[] = {
    {.chunk = 5, .level = ForegroundPiece::kOverActorOnly, .maxY = 357, .when = {kStickTaken}},
    {.chunk = 13, .level = ForegroundPiece::kOverActorOnly, .maxY = 357, .when = clear(kStickTaken)},
    {.chunk = 16, .level = ForegroundPiece::kOverActorOnly, .maxY = 357, .when = {kBlindMansWindowOpen}},
    {.chunk = 6, .level = ForegroundPiece::kOverActorOnly, .maxY = 357, .when = clear(kBlindMansWindowOpen)},
};

constexpr RouteRule kRouteRules[] = {
    {.from = 6, .to = 7, .facing = kUpRight},
    {.from = 6, .to = 5, .facing = kLeft},
    {.from = 8, .to = 7, .facing = kLeft},
    {.from = 7, .to = 6, .facing = kLeft},
    {.stretch = RouteRule::kLast, .from = 8, .facing = kUpRight},
    {.stretch = RouteRule::kLast, .from = 4, .facing = kUpRight, .target = {317, 356}},
};

constexpr SceneEntry kEntries[] = {
    {.state = kCrossingFromForestPath,
     .from = {180, 479, kUpRight},
     .to = {336, 447},
     .firstVisit = kForestCrossingSeen},
    {.state = kCrossingFromCabin, .from = {317, 356, kLeft}, .to = {300, 450}},
    {.state = kCrossingFromBrook, .from = {475, 311, kLeft}, .to = {448, 382}},
};

// The remark for a diary already taken is also the one takeDiary gives when none lies here.
constexpr Pickup kDiaryPickup = {
    .flag = kDiaryTaken,
    .changesAt = 10,
    .gives = DuzItem::kDiary,
    .chunk = 10,
    .frames = 14,
    .extra = Extra::kHoldFirst,
    .done = cue(6),
    .after = cue(5),
};

constexpr Pickup kStickPickup = {
    .flag = kStickTaken,
    .changesAt = 10,
    .gives = DuzItem::kLever,
    .chunk = 9,
    .frames = 13,
    .extra = Extra::kHoldFirst,
    .done = cue(10),
    .after = kGotIt,
};

// clang-format off
constexpr SceneAction kActions[] = {
    leavesTo(301, kForestPathFromWindmill),
    runs<&Scene3080::goToCabin>(302),
    leavesTo(303, kBlindMansRoom),
    saysEach(304, 305, 1),
    saysBy(306, 3, {kCabinPathTaken}),
    says(307, 4),
    runs<&Scene3080::takeDiary>(308),
    saysEach(309, 310, 6),
    saysBy(311, 8, clear(kBlindMansWindowOpen)),
    runs<&Scene3080::openWindow>(312),
    runs<&Scene3080::closeWindow>(313),
    picksUp(314, kStickPickup),
    says(315, 10),
    runs<&Scene3080::coatFlyer>(316),
};
// clang-format on

PlayableSceneConfig scene3080Config() {
  return {
      .sceneId = 3080,
      .layout = {18, 5, 17},
      .viewport = 120,
      .startPose = {336, 447, kUpRight},
      .actorBank = ActorBank::kDuzSmall,
      .steps = kShortSteps,
      .walkableRegions = regionsUpTo(20) & ~regions(6, 8),
      .layers = kLayers,
      .entries = kEntries,
      .actions = kActions,
      .idles = kIdles,
      .foreground = kForeground,
      .routeRules = kRouteRules,
      .walkArea = {.minX = 138, .maxX = 544},
  };
}

Scene3080::Scene3080(KestravelEngine &engine) : PlayableScene(engine, scene3080Config()) {}

void Scene3080::initializeCustomPreviewState() {
  // The layer holds two loops of eight frames: 0 to 7 with the window shut, 8 to 15 with it open.
  const uint8 first = flag(kWindowOpenOutside) ? 8 : 0;
  tracks().addRange(kHouseLayer, 125, first, first + 7);
}

void Scene3080::buildLook(SceneLook &look) {
  look.removeItem(kUnusedSpot);
  if (diaryLiesHere())
    look.patch(11);
  else
    look.patch(12).removeItem(kDiarySpot);
  if (flag(kBlindMansWindowOpen)) look.patch(15);
  if (flag(kStickTaken)) look.patch(8).removeItem(kStickSpot);
}

const RouteRule *Scene3080::routeRule(const RouteStretch &stretch) const {
  static constexpr RouteRule kFromBelow = {.facing = kUpRight};

  // On the first stretch there is no earlier region, so the one Duz stands in is used instead.
  const uint8 cameFrom = stretch.before ? stretch.before : actorRegion();
  // Coming from region 3, Duz ends his way in region 4 by facing up right, without the fixed
  // target that the table gives for that region.
  if (stretch.stretch == RouteRule::kLast && stretch.from == 4 && cameFrom == 3) return &kFromBelow;
  return PlayableScene::routeRule(stretch);
}

// ---- The blind man's music goes on between here and his room

void Scene3080::runCustomEntrySequence() {
  // From these two sides no tune of his is playing yet, so it is started at the distant volume.
  if (mainFlowState() == kCrossingFromForestPath || mainFlowState() == kCrossingFromCabin)
    ambience().playMusic(blindMansTune(gameState()), kDistantMusicVolume);
  // From the brook side the tune is already playing, at the 100 his room sets, and only has to
  // become softer. Starting it again would break it off.
  if (mainFlowState() == kCrossingFromBrook) engine().gameplayMusic().setVolume(kDistantMusicVolume);
  PlayableScene::runCustomEntrySequence();
}

AmbientAudioProfile Scene3080::ambientAudioProfile() const {
  // Names the same tune and volume as the entry, so the ambience carries on with what is already
  // heard.
  return {.firstCue = blindMansTune(gameState()), .cues = 1, .musicOneIn = 1, .musicVolume = kDistantMusicVolume};
}

void Scene3080::runExitSideEffectsAfterLoop() {
  fadePaletteToBlack();
  // The state already names the next scene here. On the way to the blind man the tune is left
  // running, and his room only raises the volume.
  if (mainFlowState() != kBlindMansRoom) ambience().stopMusic();
}

// ---- Things

void Scene3080::takeDiary() {
  // Also reached before the diary has appeared, since the flag for its being available is part of
  // the test.
  if (!diaryLiesHere()) return say(kDiaryPickup.done);
  runPickup(kDiaryPickup);
  sequence().commitAndShow(kDiaryAvailable, 0);
}

void Scene3080::coatFlyer() {
  // From index 8 to 27 the pictures go to and fro between 0 and 1, and the looping sound covers
  // just this part. At index 28 the hand draws back and the sound ends.
  static constexpr uint8 kFrames[] = {8, 8, 7, 6, 5, 4, 3, 2, 1, 0, 0, 1, 1, 0, 0, 1, 1, 0,
                                      0, 1, 1, 0, 0, 1, 1, 0, 0, 1, 2, 3, 4, 5, 6, 7, 8};

  runActorReplacement(ActionOverlaySpec(14, 9, kFrames, 75).loopingSoundAt(8, 27, 75).stopSoundAt(28));
  // Stops the loop again, in case the animation did not get as far as index 28.
  stopSound();
  giveItem(DuzItem::kCoatedFlyer);
  removeInventoryItem(DuzItem::kFlyer);
}

}  // namespace

std::unique_ptr<GameScene> createScene3080(KestravelEngine &engine) { return std::make_unique<Scene3080>(engine); }

}  // namespace Kestravel
