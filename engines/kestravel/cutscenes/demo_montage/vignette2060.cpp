// A vignette of the demo's montage: Duz carries a circle of light through the dark labyrinth.
#include "chapter2/dark_chamber.h"
#include "cutscenes/demo_montage/vignette.h"

namespace Kestravel {
namespace {

class Labyrinth final : public DemoMontageScene {
public:
  explicit Labyrinth(KestravelEngine &engine);

  void initializeCustomPreviewState() override { changeActorBodies(25); }
  void buildLook(SceneLook &look) override;
  uint8 paletteRegionAt(int x, int y) const override;
  void prepareCustomComposite() override;
  void drawCustomBackgroundComposite() override { _chamber.uncover(lamp()); }
  void drawCustomActorForegroundComposite() override { _chamber.shade(lamp()); }

private:
  void runSequence() override;
  std::optional<bool> actorInFrontOfWalls() const;
  ChamberLight lamp() { return {{actorPose().x, actorPose().y}, 149, resources().chunk(17), false}; }

  DarkChamber _chamber{surfaces()};
  uint16 _loadedWallThreshold = 0;
};

constexpr uint8 kWallClass = 1;
constexpr SceneActorPose kBelowThePicture = {338, 483, kUp};

constexpr std::array<uint8, 12> kStride = {8, 8, 7, 5, 10, 6, 10, 10, 4, 6, 4, 10};
constexpr StepTable kSteps = {kStride, kStride, kStride, kStride, kStride, kStride};

Labyrinth::Labyrinth(KestravelEngine &engine)
    : DemoMontageScene(engine, {.sceneId = 2060,
                                .layout = kVignetteLayout,
                                .viewport = 104,
                                .startPose = kBelowThePicture,
                                .steps = &kSteps,
                                .textStage = 205,
                                .usesActorDepthTest = true}) {}

void Labyrinth::buildLook(SceneLook &look) {
  for (uint8 wall : {11, 6, 13, 8, 9, 16}) look.patch(wall);
  _loadedWallThreshold = surfaces().depthThresholds()[kWallClass];
  _chamber.putOutDaylight();
}

void Labyrinth::runSequence() {
  walk({338, 364, kKeepFacing});
  walk({739, 240, kKeepFacing});
}

uint8 Labyrinth::paletteRegionAt(int x, int y) const {
  if (y != kBelowThePicture.y) return PlayableScene::paletteRegionAt(x, y);
  return x == kBelowThePicture.x ? 6 : 7;
}

std::optional<bool> Labyrinth::actorInFrontOfWalls() const {
  const SceneActorPose pose = actorPose();
  switch (actorRegion()) {
  case 1: return true;
  case 2: return pose.y >= 90;
  case 3: return pose.y > 88;
  case 4: return pose.x > 217;
  case 5: return pose.x <= 624;
  case 6: return pose.y <= 390;
  case 7: return pose.y < 392;
  default: return {};
  }
}

void Labyrinth::prepareCustomComposite() {
  const std::optional<bool> inFront = actorInFrontOfWalls();
  surfaces().depthThresholds()[kWallClass] = !inFront ? _loadedWallThreshold : *inFront ? 0 : UINT16_MAX;
}

}  // namespace

VignettePtr createVignette2060(KestravelEngine &engine) { return std::make_unique<Labyrinth>(engine); }

}  // namespace Kestravel
