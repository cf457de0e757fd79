// A vignette of the demo's montage: Duz carries a circle of light through the dark labyrinth.
#include "chapter2/chamber_ways.h"
#include "cutscenes/demo_montage/vignette.h"

namespace Kestravel {
namespace {

using namespace Labyrinth;

// The room is built from the labyrinth's shared tables: doorways, patches, wall depth and the
// handling of the dark all come from chamber_ways.h, and only the choice of passages and the route
// are set here.
struct Chamber final : DemoMontageScene {
  explicit Chamber(KestravelEngine &engine)
      : DemoMontageScene(engine, {.sceneId = 2060,
                                  .layout = kVignetteLayout,
                                  .viewport = 104,
                                  .startPose = kDoorways[kSouthLeft].outside,
                                  .steps = &kSteps,
                                  .textStage = 205,
                                  .usesActorDepthTest = true}) {}

  void initializeCustomPreviewState() override { changeActorBodies(kLampBearerChunk); }

  void buildLook(SceneLook &look) override {
    for (const Passage passage : kPassages) {
      const bool closed = passage == kNorthLeft || passage == kWest || passage == kSouthRight;
      // Patches are numbered by passage from two bases, so the order of the Passage values has to
      // match the order of the chunks. Both doorways on the route, south left and east, get the
      // open patch.
      look.patch((closed ? kFirstClosedPatch : kFirstOpenPatch) + passage);
    }
    // Keeps the threshold as loaded, before prepareCustomComposite first overwrites it. Each later
    // value is worked out from this one and not from the previous result.
    _loadedWallDepth = surfaces().depthThresholds()[kWallDepthClass];
    _chamber.putOutDaylight();
  }

  uint8 paletteRegionAt(int x, int y) const override {
    return y == kBelowThePicture ? regionBelowThePicture(x) : PlayableScene::paletteRegionAt(x, y);
  }

  void prepareCustomComposite() override {
    surfaces().depthThresholds()[kWallDepthClass] = wallDepth(*this, _loadedWallDepth);
  }
  // The lamp's circle is handled in two passes, one with the background and one after the actor's
  // foreground, and both ask for the lamp's position afresh so that it follows Duz.
  void drawCustomBackgroundComposite() override { _chamber.uncover(lampOf(*this)); }
  void drawCustomActorForegroundComposite() override { _chamber.shade(lampOf(*this)); }

  void runSequence() override {
    const Doorway &in = kDoorways[kSouthLeft], &out = kDoorways[kEast];
    walk(poseAt(in.inside, kKeepFacing));
    // The target lies outside the east doorway, so the vignette ends with Duz leaving the chamber.
    walk(poseAt(out.outside, kKeepFacing));
  }

  // Members are set up after the base class, so surfaces() can already be used here.
  DarkChamber _chamber{surfaces()};
  uint16 _loadedWallDepth = 0;
};

}  // namespace

VignettePtr createVignette2060(KestravelEngine &engine) { return std::make_unique<Chamber>(engine); }

}  // namespace Kestravel
