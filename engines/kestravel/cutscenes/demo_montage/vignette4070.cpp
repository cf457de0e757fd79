// A vignette of the demo's montage: Dracula rises.
#include "cutscenes/demo_montage/vignette.h"

namespace Kestravel {
namespace {

struct TrophyRoom final : DemoMontageScene {
  enum : uint8 { kLightLayer, kFireLayer, kDraculaLayer, kRisingLayer };
  enum : uint8 { kDracula, kGesturingDracula };
  // Positions 0 and 11 both show frame 1, and positions 3 and 6 both show frame 3. The gesture
  // from 0 to 3 therefore joins the two talking positions, 11 and 6, without a jump.
  static constexpr uint8 kDraculaFrames[] = {1, 2, 3,  3,  2,  1,  3,  4,  5,  6,  11, 1, 7,
                                             8, 9, 10, 12, 13, 14, 15, 16, 17, 18, 19, 1};
  static constexpr SceneLayerSpec kLayers[] = {
      {.chunk = 11, .frames = 2},
      {.chunk = 12, .frames = 26, .loopMillis = 100},
      {.chunk = 9, .frames = 20, .map = kDraculaFrames, .visible = false, .frame = 11},
      {.chunk = 8, .frames = 31, .visible = false},
  };
  // Both speakers are one figure on one layer. They differ in where the text stands and in the
  // position the talking starts from.
  static constexpr Speaker kSpeakers[] = {talker({455, 167}, kDraculaColour, kDraculaLayer, 11),
                                          talker({412, 159}, kDraculaColour, kDraculaLayer, 6)};
  static constexpr ForegroundPiece kPieces[] = {{.chunk = 14, .maxY = 389}, {.chunk = 5}};

  explicit TrophyRoom(KestravelEngine &engine)
      : DemoMontageScene(engine, {.sceneId = 4070,
                                  .layout = kVignetteLayout,
                                  .viewport = 88,
                                  .startPose = {84, 460, kLeft},
                                  .layers = kLayers,
                                  .speakers = kSpeakers,
                                  .foreground = kPieces,
                                  .ambientSounds = {&kVignetteFire, 1}}) {
    tracks().addRandom(kLightLayer, 100, 0, 1, false);
  }

  void initializeCustomPreviewState() override { lightByFire(); }
  void buildLook(SceneLook &look) override { look.patch(7); }

  void runSequence() override {
    // The count has to match the 31 frames of the rising layer. Sounds hang on frame numbers, so
    // at 100 ms a frame the one at 17 comes 1.7 seconds in.
    AnimationFrameRange rising(31, 100);
    playOnce(kRisingLayer,
             rising.soundAt(0, 11).soundAt(17, 12).residentSoundAt(21, 4).residentSoundAt(24, 4).soundAt(28, 13));
    // The layer was set to position 11 from the start, which is also where the first line's
    // talking begins.
    layers().setLayerVisible(kDraculaLayer, true);
    speakerSays(kDracula, 18, 0);
    frames(kDraculaLayer, 0, 3, 100);
    speakerSays(kGesturingDracula, 18, 1);
    // The same positions run backwards, ending on frame 1 again, so that the last line can start
    // from position 11.
    frames(kDraculaLayer, 3, 0, 100);
    speakerSays(kDracula, kReplyText, 3);
  }
};

}  // namespace

VignettePtr createVignette4070(KestravelEngine &engine) { return std::make_unique<TrophyRoom>(engine); }

}  // namespace Kestravel
