// A vignette of the demo's montage: the talk in the cabin comes to a sudden end.
#include "cutscenes/demo_montage/vignette.h"

namespace Kestravel {
namespace {

// The sequence works by swapping layers: the talker and Duz are moved step by step, then both are
// hidden and the afterwards layer, which has its own idle states, takes their place.
struct Cabin final : DemoMontageScene {
  enum : uint8 { kTalkerLayer, kAfterwardsLayer, kDuzLayer };
  enum : uint8 { kTalker };
  // The map turns positions into chunk frames. Frame 0 fills positions 0 and 1, so eleven frames
  // give twelve positions and 11 is the last valid one.
  static constexpr uint8 kDuzFrames[] = {0, 0, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10};
  static constexpr SceneLayerSpec kLayers[] = {
      {.chunk = 6, .frames = 22, .frame = 6},
      {.chunk = 12, .frames = 16, .visible = false, .frame = 15},
      {.stratum = SceneAnimationStratum::kActorLevel, .chunk = 8, .frames = 11, .map = kDuzFrames, .visible = false},
  };
  static constexpr IdleState kNowAndThen[] = {{.first = 15, .last = 15, .next = 0, .chances = {{{15, 1}}}},
                                              {.first = 0, .last = 14, .next = 0}};
  static constexpr IdleFigure kIdles[] = {{.layer = kAfterwardsLayer, .millis = 100, .states = kNowAndThen}};
  static constexpr Speaker kSpeakers[] = {talker({511, 182}, {63, 32, 63}, kTalkerLayer, 0)};
  static constexpr AmbientSound kSounds[] = {{.channel = 0, .firstSample = 38, .volume = 5}};

  explicit Cabin(KestravelEngine &engine)
      : DemoMontageScene(engine, {.sceneId = 3100,
                                  .layout = kVignetteLayout,
                                  .viewport = 40,
                                  .startPose = {437, 338, kUpRight},
                                  .steps = kShortSteps,
                                  .layers = kLayers,
                                  .speakers = kSpeakers,
                                  .idles = kIdles,
                                  .ambientSounds = kSounds,
                                  .paletteCycle = {144, 159, 300}}) {}

  void buildLook(SceneLook &look) override { look.patch(10); }

  // Block list 5 belongs to the picture without the Duz layer, so showing or hiding that layer in
  // runSequence switches this piece too.
  void drawCustomActorForegroundComposite() override {
    if (!layers().layerVisible(kDuzLayer)) drawBlocks(5);
  }

  void runSequence() override {
    static constexpr uint8 kReaction[] = {17, 17, 18, 19, 20, 21};
    constexpr int kStepMillis = 25;

    speakerSays(kTalker, kReplyText, 6);
    actorSays(kChoiceText, 11);

    // The two move at different paces.
    const auto showBoth = [this](uint8 step) {
      // At step 20, ms is 500: Duz is at position 6 and the talker still at kReaction[0]. The
      // limits 11 and 5 hold the last poses, since at 1100 ms the divisions give 14 and 6.
      const int ms = step * kStepMillis;
      layers().showLayerAtFrame(kDuzLayer, std::min(ms / 75, 11));
      if (ms >= 450) layers().setLayerFrame(kTalkerLayer, kReaction[std::min((ms - 450) / 100, 5)]);
    };
    // Sounds are placed by step, not by time, hence the divisions: 375 / 25 is step 15 and 950 /
    // 25 is step 38. A change of kStepMillis keeps them in place only if it still divides these
    // times.
    AnimationFrameRange steps(0, 1100 / kStepMillis, kStepMillis);
    playAnimationFrames(showBoth, steps.soundAt(375 / kStepMillis, 37).soundAt(950 / kStepMillis, 36));

    for (uint8 layer : {kDuzLayer, kTalkerLayer}) layers().setLayerVisible(layer, false);
    layers().setLayerVisible(kAfterwardsLayer, true);
    SceneLook(*this).patch(9);
    actorSays(kChoiceText, 12);
  }
};

}  // namespace

VignettePtr createVignette3100(KestravelEngine &engine) { return std::make_unique<Cabin>(engine); }

}  // namespace Kestravel
