// A vignette of the demo's montage: the gatekeeper lets Duz in.
#include "cutscenes/demo_montage/vignette.h"

namespace Kestravel {
namespace {

struct PyramidGate final : DemoMontageScene {
  enum : uint8 { kGatekeeperLayer, kDuzLayer, kGateLayer };
  enum : uint8 { kGatekeeper };
  // Picture 14 fills positions 14 to 18, which at 100 ms each holds the pose for half a second.
  // From there on a picture lies four positions later than its number: picture 17 is at position
  // 21.
  static constexpr uint8 kGatekeeperFrames[] = {0,  1,  2,  3,  4,  5,  6,  7,  8,  9,  10, 11, 12, 13, 14, 14,
                                                14, 14, 14, 15, 16, 17, 18, 19, 20, 21, 22, 23, 24, 25, 26, 27};
  // Out to picture 9 and back in 19 positions, the count that runSequence plays. Its sound at
  // position 9 therefore falls on the furthest point of the movement.
  static constexpr uint8 kDuzFrames[] = {0, 1, 2, 3, 4, 5, 6, 7, 8, 9, 8, 7, 6, 5, 4, 3, 2, 1, 0};
  static constexpr SceneLayerSpec kLayers[] = {
      {.chunk = 7, .frames = 28, .map = kGatekeeperFrames, .visible = false},
      {.stratum = SceneAnimationStratum::kActorLevel, .chunk = 5, .frames = 10, .map = kDuzFrames, .visible = false},
      {.chunk = 6, .frames = 16, .visible = false},
  };
  static constexpr Speaker kSpeakers[] = {talker({450, 120}, {0, 63, 63}, kGatekeeperLayer, 21)};
  static constexpr RouteRule kRouteRules[] = {
      {.from = 5, .to = 4, .facing = kUpRight, .steps = kLongSteps, .stepsOf = kUp},
      {.from = 6, .to = 4, .facing = kUpLeft, .steps = kLongSteps, .stepsOf = kUp},
      {.from = 3, .to = 2, .facing = kUpLeft, .steps = kLongSteps, .stepsOf = kUp},
      {.from = 3, .to = 4, .facing = kRight, .steps = kLongSteps, .stepsOf = kDown},
      {.stretch = RouteRule::kLast, .from = 5, .facing = kLeft, .steps = kLongSteps, .stepsOf = kDown},
      {.stretch = RouteRule::kLast, .from = 6, .facing = kRight, .steps = kLongSteps, .stepsOf = kDown},
  };
  // The end of the last walk. paletteRegionAt compares against this same constant, so moving the
  // point moves its palette region too.
  static constexpr SceneActorPose kInside = {304, 261, kKeepFacing};

  explicit PyramidGate(KestravelEngine &engine)
      : DemoMontageScene(engine, {.sceneId = 2010,
                                  .layout = kVignetteLayout,
                                  .viewport = 232,
                                  .startPose = {868, 479, kUpLeft},
                                  .usesActorDepthTest = true,
                                  .layers = kLayers,
                                  .speakers = kSpeakers,
                                  .routeRules = kRouteRules}) {}

  // Only this exact point is put in region 1. One pixel to the side, the room's own lookup decides
  // again.
  uint8 paletteRegionAt(int x, int y) const override {
    return x == kInside.x && y == kInside.y ? 1 : PlayableScene::paletteRegionAt(x, y);
  }

  // The three layers start hidden, and each is shown just for its part: Duz at the gate, the gate
  // opening, then the gatekeeper, who plays his arrival, talks and plays his last frames before
  // Duz walks in.
  void runSequence() override {
    const auto sounding = [this] { return ambience().channel().isPlaying(); };

    walk({540, 294, kUpLeft});
    playOnce(kDuzLayer, AnimationFrameRange(19, 50).soundAt(9, 30));
    // Waits for the sound to end, so that the gate does not start to move over it. The wait after
    // the gate's animation does the same for the gate's own sound before the gatekeeper appears.
    waitWhile(sounding);
    layers().setLayerVisible(kGateLayer, true);
    playAnimationFrames(kGateLayer, AnimationFrameRange(16, 100).soundAt(0, 31));
    waitWhile(sounding);
    // The patch puts the changed gate into the room itself. It comes before the layer is hidden,
    // so no picture is drawn with neither of them.
    SceneLook(*this).patch(8);
    layers().setLayerVisible(kGateLayer, false);

    layers().setLayerVisible(kGatekeeperLayer, true);
    // Stops at position 21, which is also his rest frame as a speaker, so his first line follows
    // without a jump.
    frames(kGatekeeperLayer, 0, 21, 100);
    speakerSays(kGatekeeper, 3, 0);
    actorSays(3, 1);
    speakerSays(kGatekeeper, 3, 4);
    // These positions show pictures 22 to 27, the last six of the chunk.
    frames(kGatekeeperLayer, 26, 31, 100);
    walk(kInside);
  }
};

}  // namespace

VignettePtr createVignette2010(KestravelEngine &engine) { return std::make_unique<PyramidGate>(engine); }

}  // namespace Kestravel
