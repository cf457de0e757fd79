// A vignette of the demo's montage: Duz calls on the blind man.
#include "cutscenes/demo_montage/vignette.h"

namespace Kestravel {
namespace {

struct BlindMansRoom final : DemoMontageScene {
  enum : uint8 { kFireLayer, kPropLayer, kBlindManLayer };
  enum : uint8 { kBlindMan };
  // Only three of the chunk's 38 pictures are used, so the prop's positions 0, 1 and 2 show
  // pictures 24, 25 and 26.
  static constexpr uint8 kPropFrames[] = {24, 25, 26};
  // Positions 8 to 22 run from picture 7 up to 12, reached at position 13, and back down to 0.
  static constexpr uint8 kBlindManFrames[] = {0, 1, 2, 3, 0, 4, 5, 6, 7, 8, 9, 10, 11, 12, 11, 10, 9, 8, 7, 6, 5, 4, 0};
  static constexpr SceneLayerSpec kLayers[] = {
      {.chunk = 9, .frames = 26, .loopMillis = 100},
      {.chunk = 12, .frames = 38, .map = kPropFrames},
      {.chunk = 11, .frames = 36, .map = kBlindManFrames, .frame = 7},
  };
  static constexpr Speaker kSpeakers[] = {talker({340, 172}, {44, 63, 19}, kBlindManLayer, 0)};
  // The two pieces divide the picture between rows 330 and 331, without a gap or an overlap.
  static constexpr ForegroundPiece kPieces[] = {{.chunk = 17, .minY = 331}, {.chunk = 18, .maxY = 330}};

  // The fire sound is a single constant, so it is passed as an address and a count of one.
  explicit BlindMansRoom(KestravelEngine &engine)
      : DemoMontageScene(engine, {.sceneId = 3090,
                                  .layout = kVignetteLayout,
                                  .viewport = 152,
                                  .startPose = {609, 284, kDown},
                                  .steps = kShortSteps,
                                  .layers = kLayers,
                                  .speakers = kSpeakers,
                                  .foreground = kPieces,
                                  .ambientSounds = {&kVignetteFire, 1}}) {}

  void buildLook(SceneLook &look) override { look.patch(6); }

  void runSequence() override {
    static constexpr uint8 kPropMoves[] = {1, 2, 0};

    walk({437, 367, kUpLeft});
    // The prop joins in from position 13, where the blind man reaches furthest. Its moves end on
    // 0, the position it started from.
    playAnimationFrames(kBlindManLayer, AnimationFrameRange(8, 22, 100).mappedLayerFrames(kPropLayer, kPropMoves, 13));
    // Position 0 shows the same picture as position 22, so the step to his rest frame as a speaker
    // cannot be seen.
    layers().setLayerFrame(kBlindManLayer, 0);
    speakerSays(kBlindMan, kReplyText, 1);
    actorSays(kChoiceText, 3);
    speakerSays(kBlindMan, kReplyText, 4);
  }
};

}  // namespace

VignettePtr createVignette3090(KestravelEngine &engine) { return std::make_unique<BlindMansRoom>(engine); }

}  // namespace Kestravel
