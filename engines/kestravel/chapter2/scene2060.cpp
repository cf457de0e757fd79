// The labyrinth. One dark chamber stands for all its cells; once the seal is found, a light shows Duz the way.
#include "chapter2/chamber_ways.h"
#include "chapter2/sphinx.h"
#include "scene/playable_scene.h"

namespace Kestravel {
namespace {

using namespace Labyrinth;

// Plays every cell of the labyrinth in one scene, with kLabyrinthCell telling which one it is.
// buildLook opens and closes the passages for that cell. goThrough stores the next cell and,
// unless it lies outside, fades out, rebuilds the look and runs the entry sequence again without
// changing scenes. That sequence walks Duz in and may start the guide, which the gameplay loop
// moves and the composite draws as a second light beside the lamp.
struct Scene2060 final : PlayableScene {
  explicit Scene2060(KestravelEngine &engine);

  void initializeCustomPreviewState() override { changeActorBodies(kLampBearerChunk); }
  void buildLook(SceneLook &look) override;
  void runCustomEntrySequence() override;
  void advanceCustomGameplayLoop(uint32 ms) override;
  void prepareCustomComposite() override;
  void drawCustomComposite() override;
  bool adjustCustomWalkTargetToFloorMask(int &x, int &y) const override;
  uint8 paletteRegionAt(int x, int y) const override;
  bool isInventoryPanelAvailable() const override { return false; }

  void goThrough(Passage passage);
  // goThrough can leave kOutside in the flag, so the cell is read through cellOrEntrance and not
  // straight from the flag.
  uint8 cell() const { return cellOrEntrance(flag(kLabyrinthCell)); }
  ChamberLight guideLight();

  struct Guide {
    Passage passage;
    unsigned frame = 0;
    TimedAnimationChannel clock{SceneActor::kStepMillis};
  };
  std::optional<Guide> _guide;  // while it moves
  DarkChamber _chamber{surfaces()};
  // The wall threshold as buildLook found it. prepareCustomComposite works from this copy, because
  // it overwrites the slot itself.
  uint16 _loadedWallDepth = 0;
};

// The first of six, one for each passage.
constexpr uint8 kFirstSpot = 1, kFirstGuideChunk = 19;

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

PlayableSceneConfig scene2060Config() {
  return {
      .sceneId = 2060,
      .layout = {32, 5, 31},
      .viewport = 104,
      .startPose = {249, 244, kRight},
      .steps = &kSteps,
      .textStage = 205,
      .checksVoices = true,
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
  // The passage's value serves as an offset to the spots, both sets of patches and, in guideLight,
  // the chunks. All of them must keep the order of Passage.
  for (const Passage passage : kPassages) {
    look.name(kFirstSpot + passage, interfaceText("passageName"));
    // Each passage gets one of two patches. A closed one loses its spot as well, so it cannot be
    // chosen to call goThrough.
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
  // Outside is reached on two sides: west leads back up to the mural room, any other passage to
  // the room behind the labyrinth.
  if (next == kOutside) return leaveTo(passage == kWest ? kMuralRoomFromLabyrinth : kLabyrinthExitFromLabyrinth);

  // Going out by one passage means coming in by the opposite one. The entry sequence gets it back
  // by subtracting kLabyrinth from the state.
  leaveTo(kLabyrinth + uint8(opposite(passage)));
  // A copy, not a reference: the fade darkens the live palette, and the colours must be back in
  // place before the entry sequence fades in from black.
  const Common::Array<byte> palette = surfaces().palette();
  if (fadePaletteToBlack()) return;
  surfaces().palette() = palette;
  // Done while the picture is dark and after the flag has changed, so the look is that of the new
  // cell.
  applySceneStateToHotspotsAndPatches();
  runCustomEntrySequence();
}

void Scene2060::runCustomEntrySequence() {
  // The result indexes kDoorways unchecked, so each state that leads into this scene has to be
  // kLabyrinth plus a passage.
  const auto cameIn = Passage(mainFlowState() - kLabyrinth);
  const Doorway &doorway = kDoorways[cameIn];
  sequence().actorPose(doorway.outside).fadeFromBlack();

  const SceneActorPose inside = poseAt(doorway.inside, kKeepFacing);
  // The walk runs alongside the guide, and the wait below lasts until both are done.
  startConcurrentActorPath(inside);
  // There is no guide while the seal is hidden, nor when wayOn finds no way from this cell.
  if (const auto way = wayOn(cell(), cameIn); way && flag(kSealState) != kSealHidden) _guide = Guide{*way};
  waitWhile([this] { return actor().walking() || _guide; });

  // The wait can be cut short, so the request is used up here, the guide dropped and Duz put at
  // the end of his walk. After a full wait these steps change nothing that matters.
  keys().consumeStepAdvanceRequest();
  _guide.reset();
  actor().jumpToEnd();
  actor().stopWalk();
  setActiveActorPose(inside);
}

void Scene2060::advanceCustomGameplayLoop(uint32 ms) {
  if (!_guide) return;
  ambience().keepNoisePlaying(47, 50);
  _guide->frame += _guide->clock.consumeFrames(ms);
  // One call may consume several frames, so the count can jump past the last one. Clearing the
  // guide is also what lets the entry sequence's wait end.
  if (_guide->frame >= kDoorways[_guide->passage].guideFrames) _guide.reset();
}

// No search for the floor here.
bool Scene2060::adjustCustomWalkTargetToFloorMask(int &x, int &y) const {
  // The target is first pulled into the walk area, then tested: (700, 100) becomes (589, 118). If
  // that point is not walkable the answer is false, and no nearby one is tried.
  const WalkArea &area = config().walkArea;
  x = std::clamp<int>(x, area.minX, area.maxX);
  y = std::clamp<int>(y, area.minY, area.maxY);
  return surfaces().isWalkable(x, y);
}

uint8 Scene2060::paletteRegionAt(int x, int y) const {
  return y == kBelowThePicture ? regionBelowThePicture(x) : PlayableScene::paletteRegionAt(x, y);
}

// ---- Dark and light

void Scene2060::prepareCustomComposite() {
  // Worked out afresh from the loaded value, so one picture's change does not build on that of the
  // last.
  surfaces().depthThresholds()[kWallDepthClass] = wallDepth(*this, _loadedWallDepth);
}

void Scene2060::drawCustomComposite() {
  const ChamberLight lamp = lampOf(*this);
  // Both lights are uncovered before Duz is drawn and shaded after him, so that the shading falls
  // on him too. A hidden Duz carries no light.
  if (!actor().hidden) _chamber.uncover(lamp);
  if (_guide) _chamber.uncover(guideLight());
  drawActor();
  if (!actor().hidden) _chamber.shade(lamp);
  if (_guide) _chamber.shade(guideLight());
}

// Needs a guide under way; the composite tests for one before each call.
ChamberLight Scene2060::guideLight() {
  const Doorway &doorway = kDoorways[_guide->passage];
  const int frame = _guide->frame;
  // The light starts at the doorway's inside point and moves by one guideStep a frame: a step of
  // (3, -1) puts it (12, -4) away at frame 4.
  const Common::Point way(doorway.guideStep.x * frame, doorway.guideStep.y * frame);
  return {doorway.inside + way, 69, resources().chunk(kFirstGuideChunk + _guide->passage), true};
}

}  // namespace

std::unique_ptr<GameScene> createScene2060(KestravelEngine &engine) { return std::make_unique<Scene2060>(engine); }

}  // namespace Kestravel
