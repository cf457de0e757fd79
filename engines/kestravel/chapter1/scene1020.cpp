// The grate room. Two levers bring the grate into place, and Quasimodo comes to lift it.
#include "chapter1/mansion.h"
#include "graphics/indexed_surface.h"
#include "graphics/strip_sprite.h"
#include "host/common/log.h"
#include "scene/playable_scene.h"

namespace Kestravel {
namespace {

// The grate's progress lives in the flags kGrateStage, kBallFastened and kGrateLifted. Handlers
// commit a flag, and buildLook() derives patches, spots and walking points from the flags, so a
// new stage needs its column in kGrateParts and its patch there as well.
struct Scene1020 final : PlayableScene {
  explicit Scene1020(KestravelEngine &engine);

  void initializeCustomPreviewState() override;
  void buildLook(SceneLook &look) override;
  void drawCustomComposite() override;

  void clearGrateUnderOverlay();

  void discoverFind();
  void takeFind();
  void lookAtGrate();
  void examineCuriosity();
  void takeCuriosity();

  void greaseLever();
  void pullLever();
  void pullStiffLever();
  void pullHoistLever();
  void pushLeverOut();
  void pullLeverBack();
  void moveGrate(ActionOverlaySpec grate, uint8 sample, uint8 silentAt);
  void useBallAndChain();

  void watchQuasimodoLiftGrate();
  void quasimodoSays(const SceneTextStore &texts, uint8 speaker, uint8 variant);
  void quake();

  IndexedSurfaceBuffer _bareRoom{kSceneBytes};  // without any patch
};

constexpr uint8 kQuasimodoLayer = 0;
// These index kSpeakers, so the order of both must agree.
enum : uint8 { kQuasimodo, kRaisedQuasimodo, kVoice };  // speakers

// The spots from 13 on are where the grate hangs in its later stages.
enum : uint8 {
  kNoSpot,
  kWaySpot,
  kPitSpot,
  kFindSpot,
  kGrateSpot = 5,
  kBallSpot,
  kStiffLeverSpot,
  kHoistLeverSpot,
  kSpotGoneWithGrate,
  kCuriositySpot = 12,
  kMovedGrate,
  kPlacedGrate,
  kPlacedGrateOverPit,
  kPlacedGrateOverWay,
};
constexpr uint8 kExaminedCuriosityName = 13;

// The grate's further stages, after those of kGrateStage.
enum : uint8 { kGrateWithBall = kGrateInPlace + 1, kGrateGone };

// clang-format off
constexpr struct {
  uint8 part;
  // Five columns, indexed by the stage that buildLook() works out. The part over the pit, for
  // instance, belongs to the pit for stages 0 and 1, to the grate at 2, to the ball at 3 and to
  // nothing at 4.
  uint8 spots[kGrateGone + 1];  // that it belongs to, by the grate's stage
} kGrateParts[] = {
    //                     at rest     moved       in place    with ball   gone
    {kGrateSpot,          {kGrateSpot, kWaySpot,   kWaySpot,   kWaySpot,   kWaySpot}},
    {kMovedGrate,         {kWaySpot,   kGrateSpot, kWaySpot,   kWaySpot,   kWaySpot}},
    {kPlacedGrate,        {kNoSpot,    kNoSpot,    kGrateSpot, kGrateSpot, kNoSpot}},
    {kPlacedGrateOverWay, {kWaySpot,   kWaySpot,   kGrateSpot, kGrateSpot, kWaySpot}},
    {kPlacedGrateOverPit, {kPitSpot,   kPitSpot,   kGrateSpot, kBallSpot,  kNoSpot}},
    {kBallSpot,           {kPitSpot,   kPitSpot,   kPitSpot,   kBallSpot,  kNoSpot}},
};
// clang-format on

constexpr uint8 kLeverChunk = 14, kStiffLeverGrateChunk = 16, kLiftChunk = 21, kEmptyPitPatch = 12;
constexpr uint8 kHoistSound = 47, kStiffLeverSound = 55;
constexpr Remark kGrateStays = cue(8, 2);
constexpr uint16 kSpencersRoomStage = 107, kLiftText = 16;  // the lines of the lift lie among that room's

// The last four positions, 17 to 20, repeat frames 11, 10, 9 and 4, so that the raised pose can be
// left by playing forwards.
constexpr uint8 kQuasimodoFrames[] = {0, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 13, 14, 15, 16, 11, 10, 9, 4};
constexpr SceneLayerSpec kLayers[] = {hiddenInFront(20, 17, kQuasimodoFrames)};

constexpr Speaker kSpeakers[] = {
    {.anchor = {280, 165}, .colour = kQuasimodoColour, .layer = kQuasimodoLayer, .restFrame = 4},
    {.anchor = {260, 140}, .colour = kQuasimodoColour, .layer = kQuasimodoLayer, .restFrame = 12},
    {.anchor = {170, 245}, .colour = {63, 63, 63}},
};

// The entry with Quasimodo has no walk; its script takes over instead.
constexpr SceneEntry kEntries[] = {
    {.state = kGrateRoom, .from = {80, 264, kRight}, .to = {278, 323}, .firstVisit = kGrateRoomSeen},
    {.state = kGrateRoomWithQuasimodo,
     .from = {397, 341, kUpLeft},
     .then = script<&Scene1020::watchQuasimodoLiftGrate>()},
};

// clang-format off
constexpr SceneAction kActions[] = {
    leavesTo(301, kEntranceFromGrateRoom),
    saysEach(302, 303, 1),
    runs<&Scene1020::discoverFind>(304),
    runs<&Scene1020::takeFind>(305),
    saysEach(306, 308, 5),
    runs<&Scene1020::lookAtGrate>(309),
    saysEach(310, 312, 9),
    runs<&Scene1020::pullLever>(313),
    saysEach(314, 315, 13),
    saysBy(316, 15, {kGrateLifted}),
    saysEach(317, 319, 16),
    runs<&Scene1020::takeCuriosity>(320),
    runs<&Scene1020::examineCuriosity>(321),
    runs<&Scene1020::useBallAndChain>(322),
    runs<&Scene1020::greaseLever>(323),
};
// clang-format on

PlayableSceneConfig scene1020Config() {
  return {
      .sceneId = 1020,
      .layout = {23, 5, 22},
      .viewport = 16,
      .startPose = {278, 323, kRight},
      .walkableRegions = regionsUpTo(2),
      .usesActorDepthTest = true,
      .layers = kLayers,
      .entries = kEntries,
      .actions = kActions,
      .speakers = kSpeakers,
      .ambience = kMansionAmbience,
  };
}

Scene1020::Scene1020(KestravelEngine &engine) : PlayableScene(engine, scene1020Config()) {}

void Scene1020::initializeCustomPreviewState() {
  // Must run while the background is still without patches, since clearGrateUnderOverlay() later
  // copies from this picture.
  _bareRoom.surface().copyFrom(surfaces().background(), 0, 0, kWholeScene);
}

void Scene1020::buildLook(SceneLook &look) {
  const bool lifted = flag(kGrateLifted), findVisible = flag(kGrateFindVisible);
  // The ball can be fastened only when the grate is in place, so the sum 2 + 1 gives
  // kGrateWithBall. Lifting overrides both flags, which keep their values afterwards.
  const uint8 stage = lifted ? kGrateGone : flag(kGrateStage) + flag(kBallFastened);
  for (const auto &[part, spots] : kGrateParts) look.turnItem(part, spots[stage]);
  // A find not yet visible answers as part of the pit. Once the grate is lifted the pit's own spot
  // is removed, so the find then belongs to nothing.
  if (!findVisible) look.turnItem(kFindSpot, lifted ? kNoSpot : kPitSpot);

  if (lifted) {
    look.patch(6).patch(11).patch(kEmptyPitPatch).removeItem(kPitSpot).removeItem(kSpotGoneWithGrate);
    if (findVisible) look.patch(13);
  } else {
    // The four stages before the lift have consecutive patches: 7 at rest, 8 moved, 9 in place and
    // 10 with the ball.
    look.patch(5).patch(7 + stage);
    if (stage == kGrateAtRest)
      look.points(kGrateSpot, {286, 333}, {285, 332});
    else
      look.points(kGrateSpot, {183, 394}, {182, 393});
  }

  // All that follows concerns the examined curiosity, so further changes to the look belong above
  // this return.
  if (!flag(kCuriosityExamined)) return;
  look.name(kCuriositySpot, kExaminedCuriosityName);
  look.movement(kCuriositySpot, kTake, kTurnsOnly).movement(kCuriositySpot, kLook, kTurnsOnly);
}

// No overlay of this room hides the actor; each wipes its own box instead.
void Scene1020::drawCustomComposite() {
  drawActor();
  // An overlay that restores its background needs no wiping. For the others it must come before
  // the overlay is drawn, or it would erase the new frame.
  if (overlay().isVisible() && !overlay().restoresBackground) clearGrateUnderOverlay();
  drawActionOverlayLayer();
  drawSceneLayer(kQuasimodoLayer);
}

// The resting grate is a patch, which must not show behind the moving one.
void Scene1020::clearGrateUnderOverlay() {
  const ResourceSpriteLayer &grate = overlay().layer;
  // Both the frame shown last and the current one are wiped, as their boxes can differ and a
  // remnant of the former would stay. A sprite without a frame is skipped.
  for (const uint8 sprite : {grate.previousDescriptor(), grate.descriptorIndex()}) {
    if (const auto frame = findStripFrame(resources().chunk(grate.chunk), grate.frameCount, sprite))
      surfaces().paintScene().copyFrom(_bareRoom.surface(), frame->box.left, frame->box.top, frame->box);
  }
}

// ---- What lies about

void Scene1020::discoverFind() {
  if (flag(kGrateFindVisible)) return say(staticCue(14));
  // The first flag is committed without redrawing; the second one's commitAndShow() then brings
  // both into the picture together.
  sequence().commit(kGrateFindVisible).commitAndShow(kGrateFindDiscovered).say(3);
}

void Scene1020::takeFind() {
  // The flag picks the variant: 0 while the grate is still there, 1 once it is lifted. Only in the
  // second case does the taking go ahead.
  say(4, flag(kGrateLifted));
  if (!flag(kGrateLifted)) return;
  runSceneOverlay(
      ActionOverlaySpec(22, 13, 75).holdFirstFrame().restoreBaseBackground().resourcePatchAt(8, kEmptyPitPatch));
  giveItem(DuzItem::kGrateFind);
  // Clearing this flag keeps buildLook() from laying patch 13 again. kGrateFindDiscovered stays
  // set.
  sequence().commitAndShow(kGrateFindVisible, 0);
}

void Scene1020::examineCuriosity() {
  // Read before the commit below sets the flag; otherwise the first look would already get the
  // variant for a repeated one.
  const bool again = flag(kCuriosityExamined);
  sequence().commitAndShow(kCuriosityExamined).say(20, again);
}

void Scene1020::takeCuriosity() {
  // Taking it unexamined makes Duz examine it first, which also sets the flag, so this happens
  // once.
  if (!flag(kCuriosityExamined)) examineCuriosity();
  say(19);
}

// ---- The levers and the grate

void Scene1020::lookAtGrate() { say(flag(kGrateStage) == kGrateInPlace ? kGrateStays : cue(17)); }

void Scene1020::greaseLever() {
  static constexpr uint8 kFrames[] = {0, 1,  2, 3, 4, 5,  6, 7, 8, 9,  10, 9, 8, 9, 10, 9, 8, 9, 10, 9, 8,
                                      9, 10, 9, 8, 9, 10, 9, 8, 9, 10, 9,  8, 7, 6, 5,  4, 3, 2, 1,  0};

  say(22, flag(kLeverGreased));
  if (flag(kLeverGreased)) return;
  runSceneOverlay(
      ActionOverlaySpec(19, 11, kFrames, 75).restoreBaseBackground().loopingSoundAt(8, 46, 5).stopSoundAt(40));
  // The sound stops at position 40, the last of the 41. Stopping it again here covers an overlay
  // that ended sooner, which would leave the loop running.
  sequence().stopSound().commit(kLeverGreased);
}

// Both levers share this handler, and the clicked spot tells them apart. After the lift neither
// does anything more.
void Scene1020::pullLever() {
  if (flag(kGrateLifted)) return say(kNoNeed);
  if (clickedItem() == kStiffLeverSpot) pullStiffLever();
  if (clickedItem() == kHoistLeverSpot) pullHoistLever();
}

void Scene1020::pullStiffLever() {
  static constexpr uint8 kJiggling[] = {0, 1, 0, 1, 0, 1, 0, 1, 0, 1, 0};
  // As long as kJiggling, 11 positions, so the sound can stop at position 10 in both cases.
  static constexpr uint8 kMoving[] = {0, 0, 2, 3, 4, 5, 6, 7, 8, 9, 10};

  if (flag(kGrateStage) != kGrateAtRest) return say(kGrateStays);
  const bool greased = flag(kLeverGreased);
  pushLeverOut();
  // The stage changes before the animation, so the room already holds the moved grate when the
  // overlay ends.
  if (greased) sequence().commitAndShow(kGrateStage, kGrateMoved);
  moveGrate(ActionOverlaySpec(kStiffLeverGrateChunk, 11, greased ? kMoving : kJiggling, 75), kStiffLeverSound, 10);
  pullLeverBack();
  // Variant 0 is for a lever that only jiggled, 1 for one that moved the grate; kGrateStays is
  // variant 2 of the same text.
  say(8, greased);
}

void Scene1020::pullHoistLever() {
  // 45 positions: up to frame 20, a hold of five positions there, and down again. The sound stops
  // at 44, the last one.
  static constexpr uint8 kUpAndDown[] = {0,  0,  1,  2,  3,  4,  5,  6,  7,  8,  9,  10, 11, 12, 13,
                                         14, 15, 16, 17, 18, 19, 20, 20, 20, 20, 20, 19, 18, 17, 16,
                                         15, 14, 13, 12, 11, 10, 9,  8,  7,  6,  5,  4,  3,  2,  1};

  // Kept in a local because the flag may change below, while the closing remarks depend on the
  // stage before the pull.
  const uint8 stage = flag(kGrateStage);
  if (stage == kGrateInPlace && !flag(kBallFastened)) return say(kGrateStays);

  pushLeverOut();
  if (stage == kGrateAtRest) moveGrate(ActionOverlaySpec(15, 21, kUpAndDown, 75), kHoistSound, 44);
  if (stage == kGrateMoved) {
    sequence().commitAndShow(kGrateStage, kGrateInPlace);
    moveGrate(ActionOverlaySpec(17, 21, 75).holdFirstFrame(), kHoistSound, 21);
  }
  pullLeverBack();
  if (stage == kGrateMoved) return say(staticCue(53));
  // What remains here is a grate at rest, which has gone up and come down again, or one in place
  // with the ball fastened, for which only the lever has moved.
  say(stage == kGrateAtRest ? kGrateStays : cue(12));
}

void Scene1020::pushLeverOut() {
  runSceneOverlay(ActionOverlaySpec(kLeverChunk, 6, 75).restoreBaseBackground().soundAt(4, 45, 50));
}

void Scene1020::pullLeverBack() {
  static constexpr uint8 kFrames[] = {0, 4, 3, 2, 1, 0};
  runSceneOverlay(ActionOverlaySpec(kLeverChunk, 6, kFrames, 75).restoreBaseBackground());
}

void Scene1020::moveGrate(ActionOverlaySpec grate, uint8 sample, uint8 silentAt) {
  runSceneOverlay(grate.loopingSoundAt(1, sample).stopSoundAt(silentAt));
  // Covers an overlay that ended before silentAt was reached, since the sound loops.
  stopSound();
}

void Scene1020::useBallAndChain() {
  static constexpr uint8 kFrames[] = {0, 0,  1, 2, 3, 4,  17, 16, 15, 14, 13, 12, 11, 8,  9, 10, 9, 8, 9, 10, 9, 8,
                                      9, 10, 9, 8, 9, 10, 9,  8,  9,  10, 9,  8,  9,  10, 9, 8,  4, 3, 2, 1,  0};

  if (flag(kGrateStage) != kGrateInPlace) return say(21, 0);
  // Called at position 12 and again after the overlay. The inventory check makes the second call
  // do nothing, unless the overlay ended before the first could happen.
  const auto letGo = [this] {
    if (!hasInventoryItem(DuzItem::kBallAndChain)) return;
    sequence().takeItem(DuzItem::kBallAndChain);
    ambience().playNoise(kInventorySound);  // the fastening is heard at once
  };
  ActionOverlaySpec fastening(18, 18, kFrames, 75);
  fastening.restoreBaseBackground().sayAsAt(5, kVoice, 21, 1).callAt(12, letGo).loopingSoundAt(13, 49);
  // Positions 13 to 37 go back and forth over frames 8 to 10 while the sound loops. At 38 the
  // figure returns to frame 4, so the sound ends there.
  fastening.commitAndShowAt(34, kBallFastened).stopSoundAt(38).sayAsAt(38, kVoice, 21, 2);
  runSceneOverlay(fastening);
  stopSound();
  letGo();
  // Repeats the commit of position 34 in case the overlay did not get that far.
  sequence().commitAndShow(kBallFastened);
}

// ---- Quasimodo

void Scene1020::watchQuasimodoLiftGrate() {
  presentAnimationFrame();
  // Coming into this state again after the lift must not play the scene a second time.
  if (flag(kGrateLifted)) return;

  // The texts belong to another room and may fail to load. The lift is then played without its
  // lines, so the flags are still set and the story can go on.
  const std::optional<SceneTextStore> texts = loadDuzsTexts(kSpencersRoomStage);
  if (!texts) warning("%s failed to load stage %u cutscene text", debugName().c_str(), kSpencersRoomStage);

  layers().showLayerAtFrame(kQuasimodoLayer, 0);
  presentAnimationFrame();
  if (texts) {
    speakCue(*texts, texts->stageCue(kLiftText, 0));
    quasimodoSays(*texts, kQuasimodo, 1);
  }

  // Quasimodo's layer is drawn over overlays, so it is hidden while the overlay plays.
  layers().setLayerVisible(kQuasimodoLayer, false);
  runSceneOverlay(ActionOverlaySpec(kLiftChunk, 23, 75).endAt(9).soundAt(6, 13).callAt(6, [this] { quake(); }));
  // Lifting the grate also reveals a find that Duz had not discovered. If he had, discoverFind()
  // has already set both flags.
  if (!flag(kGrateFindDiscovered)) sequence().commit(kGrateFindDiscovered).commit(kGrateFindVisible);
  sequence().commitAndShow(kGrateLifted);

  if (texts) {
    layers().setLayerVisible(kQuasimodoLayer, true);
    quasimodoSays(*texts, kQuasimodo, 2);
    speakCue(*texts, texts->stageCue(kLiftText, 3));
    quasimodoSays(*texts, kRaisedQuasimodo, 4);
    layers().setLayerVisible(kQuasimodoLayer, false);
  }
  // The second part of the same 23-frame strip, resumed at 8 after the first part was ended at 9
  // for the talk.
  runSceneOverlay(ActionOverlaySpec(kLiftChunk, 23, 75).startAt(8));
}

// For the raised pose the positions run 1 to 4 and 9 to 12, rest at 12 for the line, then 17 to
// 20, which show frames 11, 10, 9 and 4, and lastly 3 back to 0. The ordinary pose leaves out the
// middle moves.
void Scene1020::quasimodoSays(const SceneTextStore &texts, uint8 speaker, uint8 variant) {
  const auto move = [this](uint8 first, uint8 last) {
    playAnimationFrames(kQuasimodoLayer, AnimationFrameRange(first, last, 75));
  };
  move(1, 4);
  if (speaker == kRaisedQuasimodo) move(9, 12);
  speakCue(texts, texts.stageCue(kLiftText, variant), speaker);
  if (speaker == kRaisedQuasimodo) move(17, 20);
  move(3, 0);
}

void Scene1020::quake() {
  // Lives until the function is left, so the view is put back after the last jolt as well as after
  // an early return.
  const StillView putBack(*this);
  const int x = view().x();
  for (int jolt = 0; jolt < 20; ++jolt) {
    // Each jolt is measured from the starting x, so the offsets do not add up.
    view().fixAt(x + 4 * random(1));
    if (waitSceneMillis(4)) return;
  }
}

}  // namespace

std::unique_ptr<GameScene> createScene1020(KestravelEngine &engine) { return std::make_unique<Scene1020>(engine); }

}  // namespace Kestravel
