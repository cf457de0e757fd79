// A vignette of the demo's montage: Duz carries a circle of light through the dark labyrinth.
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
  void drawCustomBackgroundComposite() override;
  void drawCustomActorForegroundComposite() override;

private:
  void runSequence() override;
  std::optional<bool> actorInFrontOfWalls() const;
  Common::Rect lightBox() const;
  byte darkened(byte colour, int steps) const;

  IndexedSurfaceBuffer _litRoom{kSceneBytes};
  uint16 _loadedWallThreshold = 0;
};

constexpr int kLightRadius = 74, kLightSize = 2 * kLightRadius + 1, kFullDarkness = 4;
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

  Graphics::Surface &background = surfaces().paintBackground();
  _litRoom.surface().copyFrom(background, 0, 0, kWholeScene);
  for (byte &pixel : std::span(background.pixels, kSceneBytes)) pixel = darkened(pixel, kFullDarkness);
}

void Labyrinth::runSequence() {
  walk({338, 364, kKeepFacing});
  walk({739, 240, kKeepFacing});
}

uint8 Labyrinth::paletteRegionAt(int x, int y) const {
  if (y != kBelowThePicture.y) return PlayableScene::paletteRegionAt(x, y);
  return x == kBelowThePicture.x ? 6 : 7;
}

// ---- The walls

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

// ---- The light

Common::Rect Labyrinth::lightBox() const {
  const int left = actorPose().x - kLightRadius, top = actorPose().y - kLightRadius;
  Common::Rect box(left, top, left + kLightSize, top + kLightSize);
  box.clip(kWholeScene);
  return box;
}

byte Labyrinth::darkened(byte colour, int steps) const {
  const std::span<const byte> darker = surfaces().row(MaskRow::kShadow);
  for (; steps > 0; --steps) colour = darker[colour];
  return colour;
}

void Labyrinth::drawCustomBackgroundComposite() {
  const Common::Rect box = lightBox();
  surfaces().paintScene().copyFrom(_litRoom.surface(), box.left, box.top, box);
}

// The light map holds steps of darkness. What stands in front of the actor gets no light.
void Labyrinth::drawCustomActorForegroundComposite() {
  constexpr byte kOutsideTheCircle = 208;

  const std::span<const byte> lightMap = resources().chunk(17);
  if (lightMap.size() < kLightSize * kLightSize) return;

  const SceneActorPose duz = actorPose();
  const DepthThresholds &thresholds = surfaces().depthThresholds();
  const Common::Rect box = lightBox();
  Graphics::Surface &picture = surfaces().paintScene();
  for (int y = box.top; y < box.bottom; ++y) {
    for (int x = box.left; x < box.right; ++x) {
      const byte shade = lightMap[(y - duz.y + kLightRadius) * kLightSize + x - duz.x + kLightRadius];
      if (shade >= kFullDarkness && shade != kOutsideTheCircle) continue;
      const uint8 depthClass = surfaces().lookUp(MaskRow::kDepthClass, x, y);
      const bool behindHim = depthClass < thresholds.size() && thresholds[depthClass] < duz.y;
      const int steps = behindHim ? std::min<int>(shade, kFullDarkness) : kFullDarkness;
      if (steps > 0) *picture.getBasePtr(x, y) = darkened(*_litRoom.surface().getBasePtr(x, y), steps);
    }
  }
}

}  // namespace

VignettePtr createVignette2060(KestravelEngine &engine) { return std::make_unique<Labyrinth>(engine); }

}  // namespace Kestravel
