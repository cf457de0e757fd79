// A vignette of the demo's montage: the scouts at their fire in the mine.
#include "cutscenes/demo_montage/vignette.h"

namespace Kestravel {
namespace {

struct ScoutsCamp final : DemoMontageScene {
  enum : uint8 { kFireLayer, kLeftScoutLayer, kRightScoutLayer, kDuzLayer };
  enum : uint8 { kLeftScout, kRightScout };
  // Positions, not chunk frames, are used everywhere else: the layer starts at position 15, which
  // shows frame 9, and the left scout also talks from there.
  static constexpr uint8 kLeftFrames[] = {0, 1,  2,  3,  4,  5,  2,  6,  0,  7,  8,  9,  9,  8, 7,
                                          9, 10, 11, 12, 13, 14, 15, 16, 17, 18, 19, 20, 21, 22};
  // Position 21 shows frame 8. It is both the starting position and the one the right scout talks
  // from.
  static constexpr uint8 kRightFrames[] = {0, 1, 2, 3, 4, 5, 2, 1, 0, 1, 2,  3,  4,
                                           6, 7, 7, 6, 4, 3, 2, 1, 8, 9, 10, 11, 12};
  static constexpr SceneLayerSpec kLayers[] = {
      {.chunk = 8, .frames = 26, .loopMillis = 100},
      {.chunk = 9, .frames = 23, .map = kLeftFrames, .frame = 15},
      {.chunk = 10, .frames = 13, .map = kRightFrames, .frame = 21},
      {.chunk = 13, .frames = 11, .visible = false},
  };
  static constexpr Speaker kSpeakers[] = {talker({441, 292}, {0, 32, 63}, kLeftScoutLayer, 15),
                                          talker({628, 283}, {63, 32, 0}, kRightScoutLayer, 21)};
  static constexpr AmbientSound kSounds[] = {kVignetteFire, {.channel = 1, .firstSample = 39, .volume = 50}};

  explicit ScoutsCamp(KestravelEngine &engine)
      : DemoMontageScene(engine, {.sceneId = 5030,
                                  .layout = kVignetteLayout,
                                  .viewport = 200,
                                  .startPose = {532, 354, kLeft},
                                  .layers = kLayers,
                                  .speakers = kSpeakers,
                                  .ambientSounds = kSounds}) {}

  void initializeCustomPreviewState() override { lightByFire(); }

  void drawCustomComposite() override {
    // Duz is either the walking actor or the picture on his own layer, never both. The layer's
    // visibility decides which, so runSequence needs no other switch.
    const bool standing = !layers().layerVisible(kDuzLayer);
    if (standing) drawActor();
    // The drawing order is given by hand and is the reverse of the layer numbers. The actor goes
    // before the layers, and blocks 6 and 7 are laid on afterwards only while he stands.
    drawSceneLayers({kDuzLayer, kRightScoutLayer, kLeftScoutLayer, kFireLayer});
    if (standing) {
      drawBlocks(6);
      drawBlocks(7);
    }
    drawCustomForegroundComposite();
  }

  void runSequence() override {
    static constexpr uint8 kTurning[] = {5, 5, 0};

    speakerSays(kRightScout, 96, 4);
    // From here the actor and blocks 6 and 7 are no longer drawn.
    layers().setLayerVisible(kDuzLayer, true);
    softenMusic(true);
    // This line is only started here, so that the turn, three frames of 75 ms, plays while the
    // scout is already speaking. The wait below must come before the music is restored, or it
    // would return to full volume in the middle of the line.
    startRealtimeSpeakerLine(kLeftScout, 97, 2);
    playAnimationFrames(kDuzLayer, {kTurning, 75});
    waitForRealtimeSpeech();
    softenMusic(false);
  }
};

}  // namespace

VignettePtr createVignette5030(KestravelEngine &engine) { return std::make_unique<ScoutsCamp>(engine); }

}  // namespace Kestravel
