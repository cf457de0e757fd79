// The dungeon. A lever opens the iron maiden with the rope in it, a skeleton drops a bone, and the tower leads up.
#include <algorithm>

#include "chapter4/castle.h"
#include "scene/playable_scene.h"

namespace Kestravel {
namespace {

// A pair of eyes on one row, each eye a single pixel.
struct Eyes {
  int16 left, right, y;
};
constexpr Eyes kEyes[] = {{346, 349, 95},  {700, 704, 208}, {722, 725, 47},
                          {766, 770, 120}, {775, 779, 206}, {870, 874, 103}};

// The room's state lives in flags, and buildLook derives patches, names and hotspots from them.
// The actions play a clip on hidden layers or in the actor's place, then commit a flag and have
// the look rebuilt. Two chains run through it: installLever makes pullLever work, which opens the
// maiden and bares the rope; talkToSkeleton shakes out the bone that takeBone picks up. The
// blinking eyes run on a clock of their own and touch no flag.
struct Scene4030 final : PlayableScene {
  explicit Scene4030(KestravelEngine &engine);

  void buildLook(SceneLook &look) override;
  void advanceCustomGameplayLoop(uint32 ms) override;
  void drawCustomBackgroundComposite() override;

  void climbDown();
  void climbUp();
  void comeDownTower();
  void goUpTower();
  bool playTowerClip(SceneClip clip, std::span<const uint8> footsteps);

  // Opening and closing by hand yield only remarks. The maiden moves in pullLever.
  void openMaiden() { say(flag(kIronMaidenClosed) ? staticCue(2) : cue(6)); }
  void closeMaiden() { say(flag(kIronMaidenClosed) ? cue(6) : kDoneAlready); }
  void installLever();
  void pullLever();

  void talkToSkeleton();
  void shakeOutBone();
  void takeBone();

  TimedAnimationChannel _blinkClock{125};
  // One entry for each pair in kEyes, all open at first. The size follows the table.
  std::array<bool, std::size(kEyes)> _eyesShut = {};
};

// These are indices into kLayers, so both lists must keep the same order.
enum : uint8 { kLoopLayer, kLurkerLayer, kBoneLayer, kDuzAtSkeletonLayer, kMaidenLayer, kDuzAtLeverLayer };
enum : uint8 { kMaidenSpot = 3, kRopeSpot = 9, kMechanismSpot, kBoneSpot, kMaidenDoorSpot };
// A number for a name, not for a spot, although kMaidenDoorSpot also comes to 12.
constexpr uint8 kLeverName = 12;
// Zero means that the skeleton still has the bone. talkToSkeleton tests for anything but zero,
// takeBone for exactly kBoneRevealed.
constexpr uint8 kBoneRevealed = 1, kBoneTaken = 2;  // kDungeonBone
constexpr uint8 kClimbChunk = 9, kClimbFrames = 8;
constexpr uint8 kEyeColour = 179;

// The idle states below count positions in this map, not frames of the chunk. Positions 10 to 12
// show frames 9, 10, 9 for the swaying, and 13 to 26 show 10 up to 23 for the departure.
constexpr uint8 kLurkerFrames[] = {0,  1,  2,  3,  4,  5,  6,  7,  8,  9,  9,  10, 9, 10,
                                   11, 12, 13, 14, 15, 16, 17, 18, 19, 20, 21, 22, 23};
constexpr uint8 kBoneFrames[] = {0, 0, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12};
constexpr uint8 kDuzAtSkeletonFrames[] = {0,  0,  1, 2,  3,  4,  5, 6, 7, 8, 9, 10, 11, 10, 9, 10,
                                          11, 10, 9, 10, 11, 10, 9, 8, 7, 6, 5, 4,  3,  2,  1, 0};
constexpr uint8 kDuzAtLeverFrames[] = {0, 1, 2, 3, 4, 3, 2, 3, 4, 3, 2, 1, 0, 11};

constexpr SceneLayerSpec kLayers[] = {
    {.chunk = 7, .frames = 26, .loopMillis = 75},
    {.stratum = SceneAnimationStratum::kForeground, .chunk = 8, .frames = 24, .map = kLurkerFrames},
    hiddenInFront(13, 13, kBoneFrames),
    hiddenInFront(12, 12, kDuzAtSkeletonFrames),
    hiddenInFront(15, 6),
    hiddenInFront(19, 12, kDuzAtLeverFrames),
};

enum : uint8 { kComing, kLurking, kSwaying, kLeaving, kAway };
// kLurking and kAway stand on one position and name themselves as next, so their chances are what
// moves the figure on. The other three states play their stretch once and pass to the next.
constexpr IdleState kLurkerIdle[] = {
    /* kComing */ {.first = 0, .last = 10, .next = kLurking},
    /* kLurking */ {.first = 10, .last = 10, .next = kLurking, .chances = {{{25, kSwaying}, {40, kLeaving}}}},
    /* kSwaying */ {.first = 10, .last = 12, .next = kLurking},
    /* kLeaving */ {.first = 13, .last = 26, .next = kAway},
    /* kAway */ {.first = 26, .last = 26, .next = kAway, .chances = {{{40, kComing}}}},
};
constexpr IdleFigure kIdles[] = {{.layer = kLurkerLayer, .millis = 75, .states = kLurkerIdle}};

// Neither entry asks for a fade, since both scripts bring their own. The one without a state
// serves the arrival by the tower, for which scene 4040 leaves with kDungeonFromStairway.
constexpr SceneEntry kEntries[] = {
    {.state = kDungeonFromAbove, .from = {704, 406, kRight}, .then = script<&Scene4030::climbDown>()},
    {.from = {531, 343, kLeft}, .then = script<&Scene4030::comeDownTower>()},
};

constexpr Pickup kRopePickup = {
    .flag = kRopeTaken,
    .changesAt = 4,
    .gives = DuzItem::kRope,
    .chunk = 20,
    .frames = 14,
    .extra = Extra::kHoldFirst,
    .done = cue(17),
    .before = kGotItVaried,
};

// The value is spelled out because this flag has more than two: kBoneTaken is what makes buildLook
// drop the bone and its spot.
constexpr Pickup kBonePickup = {
    .flag = kDungeonBone,
    .value = kBoneTaken,
    .changesAt = 7,
    .gives = DuzItem::kBone,
    .chunk = 14,
    .frames = 13,
    .extra = Extra::kHoldFirst,
    .after = kGotItVaried,
};

// The chunk that pullLever shows as a layer, here run mostly backwards: 11 down to 2, frame 2 for
// three positions in all, then 1, 0 and 11 again.
constexpr uint8 kInstallingFrames[] = {11, 10, 9, 8, 7, 6, 5, 4, 3, 2, 2, 2, 1, 0, 11};
constexpr Pickup kLeverInstallation = {
    .flag = kLeverInstalled,
    .changesAt = 9,
    .uses = DuzItem::kLever,
    .chunk = 19,
    .frames = 12,
    .map = kInstallingFrames,
    .done = cue(22),
    .after = cue(22),
};

// clang-format off
constexpr SceneAction kActions[] = {
    runs<&Scene4030::goUpTower>(301),
    saysBy(302, 0, {kTowerClimbed}),
    saysEach(303, 306, 2),
    runs<&Scene4030::openMaiden>(307),
    runs<&Scene4030::closeMaiden>(308),
    saysEach(309, 312, 7),
    runs<&Scene4030::climbUp>(313),
    says(314, 11),
    says(315, 14),
    saysBy(316, 15, {kDungeonBone}),
    saysEach(317, 318, 14),
    picksUp(319, kRopePickup),
    saysEach(320, 321, 16),
    saysBy(322, 18, {kLeverInstalled}),
    runs<&Scene4030::pullLever>(323),
    runs<&Scene4030::talkToSkeleton>(324),
    runs<&Scene4030::takeBone>(325),
    says(326, 21),
    runs<&Scene4030::installLever>(327),
};
// clang-format on

PlayableSceneConfig scene4030Config() {
  return {
      .sceneId = 4030,
      .layout = {5, 7, 20},
      .viewport = {96, 96, 384},
      .startPose = {704, 406, kRight},
      .actorBank = ActorBank::kDuzSmall,
      .steps = kShortSteps,
      .walkableRegions = regionsUpTo(20),
      .presentsPreview = false,
      .usesActorDepthTest = true,
      .layers = kLayers,
      .entries = kEntries,
      .actions = kActions,
      .idles = kIdles,
      .walkArea = {.maxX = 895},
      .ambience = {.sound = AmbientAudioProfile::kLoop, .firstSample = 40, .soundVolume = 50},
      .exit = {.fadeToBlack = true},
  };
}

Scene4030::Scene4030(KestravelEngine &engine) : PlayableScene(engine, scene4030Config()) {}

void Scene4030::buildLook(SceneLook &look) {
  // An open maiden counts as having its lever even when kLeverInstalled is not set, so the
  // mechanism then carries the lever's name and movement as well.
  const bool closed = flag(kIronMaidenClosed), hasLever = !closed || flag(kLeverInstalled);
  // While the maiden is closed, its door and the rope both turn into the maiden's own spot. The
  // rope gets a spot to itself only when the maiden is open and the rope still hangs there.
  look.turnItem(kMaidenDoorSpot, closed ? kMaidenSpot : 0);
  if (closed || flag(kRopeTaken)) look.turnItem(kRopeSpot, kMaidenSpot);
  // Open, the picture is patch 17 with the rope and 18 without it. Closed, it is patch 16 with the
  // lever, and no patch at all without.
  if (!closed) look.patch(flag(kRopeTaken) ? 18 : 17);
  if (closed && hasLever) look.patch(16);
  if (hasLever) look.name(kMechanismSpot, kLeverName);
  look.movement(kMechanismSpot, kUse, hasLever ? kWalksAndTurns : kTurnsOnly);

  // The test is for one exact value: before the bone falls and after it is taken, the other branch
  // clears it from the picture in the same way.
  if (flag(kDungeonBone) == kBoneRevealed)
    look.patch(10);
  else
    look.patch(11).removeItem(kBoneSpot);
}

// ---- The eyes in the dark

void Scene4030::advanceCustomGameplayLoop(uint32 ms) {
  // Every 125 ms tick that has passed is played out in turn. An open pair shuts when oneIn(15)
  // says so; for a shut pair !shut is false, so it opens at the next tick and a blink lasts one
  // tick.
  for (unsigned ticks = _blinkClock.consumeFrames(ms); ticks > 0; --ticks)
    for (bool &shut : _eyesShut) shut = !shut && oneIn(15);
}

void Scene4030::drawCustomBackgroundComposite() {
  for (size_t pair = 0; pair < std::size(kEyes); ++pair) {
    const auto [left, right, y] = kEyes[pair];
    // Shut eyes are painted over in colour 0 and not left out. The rectangle from x, y to x + 1, y
    // + 1 covers one pixel.
    const byte colour = _eyesShut[pair] ? 0 : kEyeColour;
    for (const int x : {left, right}) surfaces().drawList().add(DrawList::Fill{{x, y, x + 1, y + 1}, colour});
  }
}

// ---- The two ways in and out

void Scene4030::climbDown() {
  ActionOverlaySpec climb(kClimbChunk, kClimbFrames, 75);
  // The clip of climbUp in reverse, with the fade tied to its first position so that he is on the
  // ladder as the picture comes up.
  runActorReplacement(climb.reverse().drawAt(SceneAnimationStratum::kTop).fadeFromBlackAt(0));

  // The turn goes with the remark of the first visit, so the flag is read here, ahead of sayOnce,
  // which works with the same one.
  if (!flag(kDungeonSeen)) turnActor(kUpLeft);
  sayOnce(kDungeonSeen, cue(1));
}

void Scene4030::climbUp() {
  runActorReplacement(ActionOverlaySpec(kClimbChunk, kClimbFrames, 75).holdFirstFrame());
  // In the demo the way up passes over the grate cell and goes straight to the room beyond.
  leaveTo(engine().isDemo() ? kHeckersRoomFromBelow : kGrateCellFromDungeon);
}

// In the middle of both clips he is out of sight, and only heard.
constexpr uint16 kInsideTowerMillis = 41 * 75;

void Scene4030::comeDownTower() {
  static constexpr SceneClip::Hold kInside[] = {{66, kInsideTowerMillis}};
  // These are steps, not frames. The clip has 177 frames, yet the list goes on to 211, because the
  // 41 steps of 75 ms (3075 ms) spent on frame 66 are counted too.
  static constexpr uint8 kFootsteps[] = {2,   8,   14,  20,  26,  32,  38,  44,  50,  56,  62,  68,
                                         74,  80,  86,  94,  101, 107, 114, 120, 125, 131, 137, 143,
                                         149, 155, 161, 167, 173, 179, 185, 193, 199, 205, 211};

  // The clip does the fade itself; when it returns false, the room still has to be brought out of
  // black here.
  if (!playTowerClip({.chunk = 6, .frames = 177, .fadesIn = true, .holds = kInside}, kFootsteps))
    sequence().fadeFromBlack();
}

void Scene4030::goUpTower() {
  static constexpr SceneClip::Hold kInside[] = {{113, kInsideTowerMillis}};
  static constexpr uint8 kFootsteps[] = {3,   9,   15,  21,  27,  31,  37,  43,  49,  55,  61,  67,  70,
                                         76,  82,  88,  94,  100, 106, 112, 118, 124, 130, 136, 142, 148,
                                         156, 162, 168, 174, 180, 186, 192, 198, 204, 210, 216};

  // keep() lets the hiding outlast this temporary object. He has gone up the tower and must not
  // show up again in the room before the scene changes.
  HiddenActor(*this).keep();
  playTowerClip({.chunk = 5, .frames = 179, .holds = kInside}, kFootsteps);
  // The result of the clip is ignored: with or without it the tower counts as climbed and the
  // scene changes.
  sequence().commit(kTowerClimbed).leaveTo(kStairwayFromDungeon);
}

bool Scene4030::playTowerClip(SceneClip clip, std::span<const uint8> footsteps) {
  static constexpr uint8 kLiveLayers[] = {kLoopLayer, kLurkerLayer};

  // The callers give what differs between the two ways; the name, the layers and the footsteps are
  // filled in here for both.
  clip.name = "tower transition";
  clip.layersOver = kLiveLayers;
  clip.onStep = [&](uint16 step) {
    // The binary search needs both footstep lists in ascending order. The span is captured by
    // reference, which holds because the clip is played before this method returns.
    if (std::ranges::binary_search(footsteps, step)) playActiveActorFootstep();
  };
  return playSceneClip(clip);
}

// ---- The iron maiden

void Scene4030::installLever() {
  // Installing uses the lever up, so a second try ends here too, and the flag then selects the
  // other line.
  if (!hasInventoryItem(DuzItem::kLever)) return say(18, flag(kLeverInstalled));
  runPickup(kLeverInstallation);
}

void Scene4030::pullLever() {
  static constexpr uint8 kOpening[2][3] = {{0, 3, 4}, {0, 1, 2}};  // with the rope inside, and without
  static constexpr uint8 kClosing[2][3] = {{4, 3, 0}, {2, 1, 0}};
  constexpr uint8 kMaidenMoves = 6;

  if (!flag(kLeverInstalled)) return say(staticCue(2));

  // Read before anything changes: the closed flag tells which way this pull goes, and the same
  // value is turned round for the commit at the end.
  const bool opens = flag(kIronMaidenClosed);
  const auto &maiden = (opens ? kOpening : kClosing)[flag(kRopeTaken) != 0];
  const auto show = [&](uint8 position) {
    layers().showLayerAtFrame(kDuzAtLeverLayer, position);
    // The maiden starts to move at position 6. Opening with the rope inside, positions 6, 7 and 8
    // show frames 0, 3 and 4, and the limit of 2 keeps frame 4 for the remaining positions up to
    // 13.
    if (position >= kMaidenMoves) layers().showLayerAtFrame(kMaidenLayer, maiden[std::min(position - kMaidenMoves, 2)]);
  };
  {
    // The block ends the hiding as soon as the clip is over, so he is back before the remark.
    const HiddenActor inTheFrames(*this);
    playAnimationFrames(show, AnimationFrameRange(std::size(kDuzAtLeverFrames), 75).soundAt(kMaidenMoves, 43));
  }
  // The clip's layers have to go before the look is rebuilt, or they would lie over the patches
  // that show the new state.
  for (const uint8 layer : {kMaidenLayer, kDuzAtLeverLayer}) layers().setLayerVisible(layer, false);

  sequence().commitAndShow(kIronMaidenClosed, !opens);
  sayOnce(kIronMaidenRemarkMade, cue(19));
}

// ---- The skeleton

void Scene4030::talkToSkeleton() {
  if (flag(kDungeonBone)) return say(staticCue(16, 0, 3));
  say(20);
  shakeOutBone();
  // The same value that the clip commits at its last position. Setting it here as well makes the
  // remark find the bone revealed however the clip ended.
  sequence().commitAndShow(kDungeonBone, kBoneRevealed).say(20, 1);
}

void Scene4030::shakeOutBone() {
  constexpr uint8 kBoneLoosens = 21, kBoneLies = 34;

  const auto show = [this](uint8 position) {
    // His table has 32 entries but the clip runs to position 34, so the limit keeps him on entry
    // 31 while the bone finishes its fall.
    layers().showLayerAtFrame(kDuzAtSkeletonLayer, std::min<uint8>(position, std::size(kDuzAtSkeletonFrames) - 1));
    // Position 22 shows entry 1 of the bone's table and position 34 shows entry 13, its last. A
    // longer clip needs a longer table.
    if (position > kBoneLoosens) layers().showLayerAtFrame(kBoneLayer, position - kBoneLoosens);
  };
  AnimationFrameRange frames(0, kBoneLies, 75);
  // The commit falls on the last position, so the patch with the lying bone is in the picture
  // before the layer with the falling one is hidden.
  frames.soundAt(kBoneLoosens + 2, 58, 25).commitAndShowAt(kBoneLies, kDungeonBone, kBoneRevealed);

  const HiddenActor inTheFrames(*this);
  playAnimationFrames(show, frames);
  for (const uint8 layer : {kBoneLayer, kDuzAtSkeletonLayer}) layers().setLayerVisible(layer, false);
}

void Scene4030::takeBone() {
  // Refuses both when the bone has not fallen yet and when he already has it.
  if (flag(kDungeonBone) != kBoneRevealed) return say(21);
  runPickup(kBonePickup);
}

}  // namespace

std::unique_ptr<GameScene> createScene4030(KestravelEngine &engine) { return std::make_unique<Scene4030>(engine); }

}  // namespace Kestravel
