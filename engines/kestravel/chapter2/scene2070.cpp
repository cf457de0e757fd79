// The room behind the labyrinth. The seal opens its way to the sarcophagus chamber, and the multi-tool turns up here.
#include "chapter2/sphinx.h"
#include "scene/playable_scene.h"

namespace Kestravel {
namespace {

// Joins the labyrinth to the sarcophagus chamber. Coming from the labyrinth with the seal
// discovered plays the memory clip, which sets kSealMemorySeen and moves kSealState on to
// kSealRemembered. The first of these opens the passage to the chamber, the second lets goBack
// pass the labyrinth by. buildLook shapes the room from these flags and from those that the
// chamber scene sets when its guard leaves.
struct Scene2070 final : PlayableScene {
  explicit Scene2070(KestravelEngine &engine);

  void buildLook(SceneLook &look) override;
  void drawCustomForegroundComposite() override {
    if (_sealClip) _sealClip->draw();
  }

  void comeFromLabyrinth();
  void remarkOnReturn();
  void rememberSeal();
  // The counterpart of goDown in the mural room: once the seal is remembered, both ways skip the
  // labyrinth.
  void goBack() { leaveTo(flag(kSealState) == kSealRemembered ? kMuralRoomFromLabyrinth : kLabyrinthFromEast); }
  void tryToOpenPassage() { say(flag(kSealMemorySeen) ? kOpenAlready : cue(7)); }
  void tryToClosePassage() { say(flag(kSealMemorySeen) ? kNoNeedVaried : kShutAlready); }

  // Filled only while rememberSeal runs; its frame callback uses the clip without a test.
  std::optional<ClipOverlay> _sealClip;
};

// The pieces belong to the passage and its neighbour until the way to the chamber is open.
enum : uint8 { kNeighbourSpot = 4, kPassageSpot, kOpenWaySpot, kMultiToolSpot, kPassagePiece, kNeighbourPiece };
// Named because the action table and buildLook must agree on it: buildLook gives this handler to
// the passage once it is open.
constexpr uint16 kGoToChamberHandler = 307;
constexpr uint8 kRemarkedOnReturn = 2;  // kLabyrinthExitRemarks
constexpr Common::Point kPassage = {782, 238};

constexpr SceneLayerSpec kLayers[] = {{.chunk = 7, .frames = 26, .loopMillis = 75}};

// Two entries share the state for coming from the chamber. The one with the condition applies once
// remarkOnReturn has raised the flag to 2; until then the other runs that script.
constexpr SceneEntry kEntries[] = {
    {.state = kLabyrinthExitFromChamber,
     .when = {kLabyrinthExitRemarks, kRemarkedOnReturn},
     .from = poseAt(kPassage, kLeft),
     .to = {589, 304},
     .fadesIn = true},
    {.state = kLabyrinthExitFromChamber,
     .from = poseAt(kPassage, kLeft),
     .fadesIn = true,
     .then = script<&Scene2070::remarkOnReturn>()},
    {.from = {75, 272, kRight}, .fadesIn = true, .then = script<&Scene2070::comeFromLabyrinth>()},
};

// Taking the tool sets its flag to 0, and buildLook then removes the spot.
constexpr Pickup kMultiToolPickup = {
    .flag = kMultiToolPresent,
    .value = 0,
    .gives = DuzItem::kMultiTool,
    .chunk = 10,
    .frames = 13,
    .extra = Extra::kHoldFirst,
    .before = cue(10),
};

// clang-format off
constexpr SceneAction kActions[] = {
    runs<&Scene2070::goBack>(301),
    saysEach(302, 304, 2),
    saysBy(305, 5, {kSealMemorySeen}),
    says(306, 6),
    leavesTo(kGoToChamberHandler, kChamberFromLabyrinthExit),
    saysBy(308, 7, {kSealMemorySeen}),
    runs<&Scene2070::tryToOpenPassage>(309),
    runs<&Scene2070::tryToClosePassage>(310),
    saysEach(311, 312, 8),
    picksUp(313, kMultiToolPickup),
    says(314, 11),
};
// clang-format on

PlayableSceneConfig scene2070Config() {
  return {
      .sceneId = 2070,
      .layout = {11, 5, 10},
      .viewport = {104, 104, 168},
      .startPose = {239, 300, kRight},
      .checksVoices = true,
      .walkableRegions = regionsBut(2, 3),
      .presentsPreview = false,
      .usesActorDepthTest = true,
      .layers = kLayers,
      .entries = kEntries,
      .actions = kActions,
      .walkArea = {.minX = 100, .maxX = 695},
      .ambience = kUnderTheSphinx,
      .exit = {.fadeToBlack = true},
  };
}

Scene2070::Scene2070(KestravelEngine &engine) : PlayableScene(engine, scene2070Config()) {}

void Scene2070::buildLook(SceneLook &look) {
  // Before the memory has been seen a walk to the passage is only a walk; afterwards it leads on
  // into the chamber.
  look.handler(kPassageSpot, kWalk, flag(kSealMemorySeen) ? kGoToChamberHandler : kOnlyWalksHandler);
  // Both points move to the place where Duz appears when he comes back from the chamber.
  if (flag(kSealMemorySeen)) look.patch(5).points(kPassageSpot, kPassage, kPassage);

  if (flag(kChamberPassageOpen)) {
    look.patch(6).turnRegion(8, 0).removeItem(kPassagePiece).removeItem(kNeighbourPiece);
  } else {
    // While the way is closed, regions 4 and up are all turned to 1, and the two pieces answer as
    // the passage and its neighbour. In the open room the pieces are gone and only region 8 is
    // turned.
    for (uint8 region = 4; region < ActorPathController::kRegions; ++region) look.turnRegion(region, 1);
    look.removeItem(kOpenWaySpot).turnItem(kPassagePiece, kPassageSpot).turnItem(kNeighbourPiece, kNeighbourSpot);
    look.route(1, 2, {2}).route(2, 1, {1}).depthThreshold(3, 0);
  }

  if (flag(kMultiToolPresent)) return;
  look.removeItem(kMultiToolSpot);
  // A missing tool has two meanings. With the passage closed it has not turned up yet; with it
  // open it has been taken, because the guard's leaving sets both flags together. Only the second
  // case gets the patch.
  if (flag(kChamberPassageOpen)) look.patch(9);
}

void Scene2070::comeFromLabyrinth() {
  // The state moves on inside rememberSeal, so the clip plays on one arrival only, before Duz
  // speaks or walks in.
  if (flag(kSealState) == kSealDiscovered) rememberSeal();
  say(1);
  runEntryPath({75, 272, kRight}, {239, 300});
  sayOnce(kLabyrinthExitRemarks, cue(0));
}

void Scene2070::remarkOnReturn() {
  sequence().actorPath({695, 319, kLeft}).say(staticCue(208)).commit(kLabyrinthExitRemarks, kRemarkedOnReturn);
}

void Scene2070::rememberSeal() {
  constexpr int kHeldFrame = 13, kHeldFor = 8;
  const auto show = [&](uint8 position) {
    // Stretches 90 frames over 98 positions by holding frame 13. Positions 0 to 13 show their own
    // number, 14 to 21 stay on 13, 22 gives 14 and 97 gives 89, the last frame.
    _sealClip->setFrame(position - std::clamp(position - kHeldFrame, 0, +kHeldFor));
  };

  _sealClip.emplace(*this, 8, 90);
  playLoopingSound(36, 50);
  playAnimationFrames(show, AnimationFrameRange(98, 60).unskippable().soundAt(86, 46, 50));
  _sealClip.reset();
  // The memory flag goes first, so that both are set when the second commit shows the change.
  sequence().commit(kSealMemorySeen).commitAndShow(kSealState, kSealRemembered);
}

}  // namespace

std::unique_ptr<GameScene> createScene2070(KestravelEngine &engine) { return std::make_unique<Scene2070>(engine); }

}  // namespace Kestravel
