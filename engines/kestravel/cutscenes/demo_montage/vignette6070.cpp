// A vignette of the demo's montage: Vavizuzu and his accomplice spring their ambush in the hideout.
#include "cutscenes/demo_montage/vignette.h"

namespace Kestravel {
namespace {

// The two ambushers move in turn by stretches of positions in their maps: one stretch leads into
// the talking position, and another leads back to frame 0. The Zuz layer is not touched by the
// sequence.
struct Hideout final : DemoMontageScene {
  enum : uint8 { kZuzLayer, kAccompliceLayer, kVavizuzuLayer };
  enum : uint8 { kAccomplice, kVavizuzu };
  static constexpr uint8 kAccompliceFrames[] = {0, 1, 2, 3, 4,  5,  6,  7,  8,  9,  10, 11, 12,
                                                7, 6, 5, 0, 13, 14, 15, 16, 17, 18, 19, 0};
  // Frames 1 to 4 of the chunk are not used. Position 1 already shows frame 5, so a position must
  // not be taken for a frame number.
  static constexpr uint8 kVavizuzuFrames[] = {0, 5, 6, 7, 8, 9, 10, 11, 12, 7, 6, 5, 0};
  static constexpr SceneLayerSpec kLayers[] = {
      {.stratum = SceneAnimationStratum::kForeground, .chunk = 13, .frames = 5},
      {.stratum = SceneAnimationStratum::kForeground, .chunk = 12, .frames = 20, .map = kAccompliceFrames},
      {.stratum = SceneAnimationStratum::kForeground, .chunk = 11, .frames = 13, .map = kVavizuzuFrames},
  };
  static constexpr Speaker kSpeakers[] = {talker({380, 168}, kAccompliceColour, kAccompliceLayer, 8),
                                          talker({456, 150}, kVavizuzuColour, kVavizuzuLayer, 4)};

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
    frames(kAccompliceLayer, 4, 8, 75);
    speakerSays(kAccomplice, 15, 0);
    // Positions 12 to 16 show frames 12, 7, 6, 5 and 0, which brings him back to his first pose.
    frames(kAccompliceLayer, 12, 16, 75);
    // The track keeps the accomplice moving by itself while the other speaks: eight positions at
    // 125 ms make a round of one second.
    tracks().addRange(kAccompliceLayer, 125, 17, 24);
    frames(kVavizuzuLayer, 1, 4, 75);
    speakerSays(kVavizuzu, 15, 1);
    frames(kVavizuzuLayer, 9, 12, 75);
    // Position 12 shows frame 0 as well, so this changes the position but not the picture.
    layers().setLayerFrame(kVavizuzuLayer, 0);
  }
};

}  // namespace

VignettePtr createVignette6070(KestravelEngine &engine) { return std::make_unique<Hideout>(engine); }

}  // namespace Kestravel
