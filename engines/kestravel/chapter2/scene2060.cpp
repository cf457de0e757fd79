// The labyrinth. One dark chamber stands for all its cells; once the seal is found, a light shows Duz the way.
#include "chapter2/dark_chamber.h"
#include "chapter2/labyrinth.h"
#include "chapter2/sphinx.h"
#include "scene/playable_scene.h"

namespace Kestravel {
namespace {

using namespace Labyrinth;

struct Scene2060 final : PlayableScene {
  explicit Scene2060(KestravelEngine &engine);

  void initializeCustomPreviewState() override { changeActorBodies(25); }
  void buildLook(SceneLook &look) override;
  void runCustomEntrySequence() override;
  void advanceCustomGameplayLoop(uint32 ms) override;
  void prepareCustomComposite() override;
  void drawCustomComposite() override;
  bool adjustCustomWalkTargetToFloorMask(int &x, int &y) const override;
  uint8 paletteRegionAt(int x, int y) const override;
  bool isInventoryPanelAvailable() const override { return false; }

  void goThrough(Passage passage);
  uint8 cell() const { return cellOrEntrance(flag(kLabyrinthCell)); }
  ChamberLight guideLight();

  struct Guide {
    Passage passage;
    unsigned frame = 0;
    TimedAnimationChannel clock{SceneActor::kStepMillis};
  };
  std::optional<Guide> _guide;  // while it moves
  DarkChamber _chamber{surfaces()};
  uint16 _loadedWallDepth = 0;
};

// The first of six, one for each passage.
constexpr uint8 kFirstSpot = 1, kFirstRegion = 2, kFirstOpenPatch = 5, kFirstClosedPatch = 11, kFirstGuideChunk = 19;
constexpr uint8 kFloorRegion = 1, kWallDepthClass = 1;
constexpr int16 kBelowThePicture = 483;

struct Doorway {
  SceneActorPose outside;
  Common::Point inside;     // where his way in ends, and the guide light sets out
  Common::Point guideStep;  // outwards
  uint8 guideFrames;
  Common::Point lintel;  // beyond it the wall hides him; only the coordinate along `guideStep` counts
};
constexpr Doorway kDoorways[] = {
    /* kNorthLeft */ {{378, 0, kDown}, {378, 118}, {0, -5}, 24, {0, 90}},
    /* kNorthRight */ {{528, 0, kDown}, {528, 118}, {0, -5}, 24, {0, 89}},
    /* kWest */ {{100, 244, kRight}, {249, 244}, {-5, 0}, 30, {218, 0}},
    /* kEast */ {{739, 240, kLeft}, {589, 240}, {5, 0}, 30, {624, 0}},
    /* kSouthLeft */ {{338, kBelowThePicture, kUp}, {338, 364}, {0, 5}, 24, {0, 390}},
    /* kSouthRight */ {{488, kBelowThePicture, kUp}, {488, 364}, {0, 5}, 24, {0, 391}},
};

// clang-format off
constexpr SceneAction kActions[] = {
    runs<&Scene2060::goThrough, kNorthLeft>(301),
    runs<&Scene2060::goThrough, kNorthRight>(302),
    runs<&Scene2060::goThrough, kWest>(303),
    runs<&Scene2060::goThrough, kEast>(304),
    runs<&Scene2060::goThrough, kSouthLeft>(305),
    runs<&Scene2060::goThrough, kSouthRight>(306),
};
// clang-format on

constexpr StepTable kSteps = [] {
  StepTable steps{};
  steps.fill({8, 8, 7, 5, 10, 6, 10, 10, 4, 6, 4, 10});
  return steps;
}();

PlayableSceneConfig scene2060Config() {
  return {
      .sceneId = 2060,
      .layout = {32, 5, 31},
      .viewport = 104,
      .startPose = {249, 244, kRight},
      .steps = &kSteps,
      .textStage = 205,
      .walkableRegions = regionsBut(2, 3, 4, 5, 6, 7),
      .presentsPreview = false,
      .usesActorDepthTest = true,
      .appliesPanelPalette = false,
      .actions = kActions,
      .walkArea = {.minX = 249, .maxX = 589, .minY = 118, .maxY = 364},
      .ambience = kUnderTheSphinx,
      .exit = {.fadeToBlack = true},
  };
}

Scene2060::Scene2060(KestravelEngine &engine) : PlayableScene(engine, scene2060Config()) {}

void Scene2060::buildLook(SceneLook &look) {
  for (const Passage passage : kPassages) {
    look.name(kFirstSpot + passage, interfaceText("passageName"));
    if (isOpen(cell(), passage))
      look.patch(kFirstOpenPatch + passage);
    else
      look.patch(kFirstClosedPatch + passage).removeItem(kFirstSpot + passage);
  }
  _chamber.putOutDaylight();
  _loadedWallDepth = surfaces().depthThresholds()[kWallDepthClass];
}

// ---- From cell to cell

void Scene2060::goThrough(Passage passage) {
  const uint8 next = cellBehind(cell(), passage);
  setFlag(kLabyrinthCell, next);
  if (next == kOutside) return leaveTo(passage == kWest ? kMuralRoomFromLabyrinth : kLabyrinthExitFromLabyrinth);

  leaveTo(kLabyrinth + uint8(opposite(passage)));
  const Common::Array<byte> palette = surfaces().palette();
  if (fadePaletteToBlack()) return;
  surfaces().palette() = palette;
  applySceneStateToHotspotsAndPatches();
  runCustomEntrySequence();
}

void Scene2060::runCustomEntrySequence() {
  const auto cameIn = Passage(mainFlowState() - kLabyrinth);
  const Doorway &doorway = kDoorways[cameIn];
  sequence().actorPose(doorway.outside).fadeFromBlack();

  const SceneActorPose inside = poseAt(doorway.inside, kKeepFacing);
  startConcurrentActorPath(inside);
  if (const auto way = wayOn(cell(), cameIn); way && flag(kSealState) != kSealHidden) _guide = Guide{*way};
  waitWhile([this] { return actor().walking() || _guide; });

  keys().consumeStepAdvanceRequest();
  _guide.reset();
  actor().jumpToEnd();
  actor().stopWalk();
  setActiveActorPose(inside);
}

void Scene2060::advanceCustomGameplayLoop(uint32 ms) {
  if (!_guide) return;
  ambience().ensureAmbientSoundCuePlaying(kMainChannel, 47, 50);
  _guide->frame += _guide->clock.consumeFrames(ms);
  if (_guide->frame >= kDoorways[_guide->passage].guideFrames) _guide.reset();
}

// No search for the floor here.
bool Scene2060::adjustCustomWalkTargetToFloorMask(int &x, int &y) const {
  const WalkArea &area = config().walkArea;
  x = std::clamp<int>(x, area.minX, area.maxX);
  y = std::clamp<int>(y, area.minY, area.maxY);
  return surfaces().isWalkable(x, y);
}

uint8 Scene2060::paletteRegionAt(int x, int y) const {
  if (y != kBelowThePicture) return PlayableScene::paletteRegionAt(x, y);
  return kFirstRegion + (x == kDoorways[kSouthLeft].outside.x ? kSouthLeft : kSouthRight);
}

// ---- Dark and light

void Scene2060::prepareCustomComposite() {
  uint16 &wallDepth = surfaces().depthThresholds()[kWallDepthClass];
  wallDepth = actorRegion() == kFloorRegion ? 0 : _loadedWallDepth;

  const size_t passage = actorRegion() - kFirstRegion;
  if (passage >= std::size(kDoorways)) return;
  const Doorway &doorway = kDoorways[passage];
  const Common::Point past = Common::Point(actorPose().x, actorPose().y) - doorway.lintel;
  wallDepth = past.x * doorway.guideStep.x + past.y * doorway.guideStep.y > 0 ? UINT16_MAX : 0;
}

void Scene2060::drawCustomComposite() {
  const ChamberLight lamp = {{actorPose().x, actorPose().y}, 149, resources().chunk(17), false};
  if (!actor().hidden) _chamber.uncover(lamp);
  if (_guide) _chamber.uncover(guideLight());
  drawActor();
  if (!actor().hidden) _chamber.shade(lamp);
  if (_guide) _chamber.shade(guideLight());
}

ChamberLight Scene2060::guideLight() {
  const Doorway &doorway = kDoorways[_guide->passage];
  const int frame = _guide->frame;
  const Common::Point way(doorway.guideStep.x * frame, doorway.guideStep.y * frame);
  return {doorway.inside + way, 69, resources().chunk(kFirstGuideChunk + _guide->passage), true};
}

}  // namespace

std::unique_ptr<GameScene> createScene2060(KestravelEngine &engine) { return std::make_unique<Scene2060>(engine); }

}  // namespace Kestravel
