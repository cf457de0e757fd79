// A vignette of the demo's montage: two voices in the hideout.
#include "cutscenes/demo_montage/vignette.h"

namespace Kestravel {
namespace {

struct Hideout final : DemoMontageScene {
  enum : uint8 { kStillLayer, kFirstLayer, kSecondLayer };
  enum : uint8 { kFirstSpeaker, kSecondSpeaker };
  static constexpr uint8 kFirstFrames[] = {0, 1, 2, 3, 4,  5,  6,  7,  8,  9,  10, 11, 12,
                                           7, 6, 5, 0, 13, 14, 15, 16, 17, 18, 19, 0};
  static constexpr uint8 kSecondFrames[] = {0, 5, 6, 7, 8, 9, 10, 11, 12, 7, 6, 5, 0};
  static constexpr SceneLayerSpec kLayers[] = {
      {.stratum = SceneAnimationStratum::kForeground, .chunk = 13, .frames = 5},
      {.stratum = SceneAnimationStratum::kForeground, .chunk = 12, .frames = 20, .map = kFirstFrames},
      {.stratum = SceneAnimationStratum::kForeground, .chunk = 11, .frames = 13, .map = kSecondFrames},
  };
  static constexpr Speaker kSpeakers[] = {talker({380, 168}, {32, 50, 0}, kFirstLayer, 8),
                                          talker({456, 150}, {40, 22, 11}, kSecondLayer, 4)};

  explicit Hideout(KestravelEngine &engine)
      : DemoMontageScene(engine, {.sceneId = 6070,
                                  .layout = kVignetteLayout,
                                  .viewport = 104,
                                  .startPose = {290, 336, kRight},
                                  .textStage = 609,
                                  .paletteChunk = 14,
                                  .layers = kLayers,
                                  .speakers = kSpeakers}) {}

  void runSequence() override {
    frames(kFirstLayer, 4, 8, 75);
    speakerSays(kFirstSpeaker, 15, 0);
    frames(kFirstLayer, 12, 16, 75);
    tracks().addRange(kFirstLayer, 125, 17, 24);
    frames(kSecondLayer, 1, 4, 75);
    speakerSays(kSecondSpeaker, 15, 1);
    frames(kSecondLayer, 9, 12, 75);
    layers().setLayerFrame(kSecondLayer, 0);
  }
};

}  // namespace

VignettePtr createVignette6070(KestravelEngine &engine) { return std::make_unique<Hideout>(engine); }

}  // namespace Kestravel
