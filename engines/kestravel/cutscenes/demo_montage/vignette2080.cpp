// A vignette of the demo's montage: the guard leaves Duz alone with the sarcophagus.
#include "cutscenes/demo_montage/vignette.h"

namespace Kestravel {
namespace {

struct SarcophagusChamber final : DemoMontageScene {
  enum : uint8 { kFireLayer, kGuardLayer, kLeavingLayer, kDuzLayer };
  enum : uint8 { kGuard };
  static constexpr uint8 kGuardFrames[] = {1, 0, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 13, 14, 15};
  static constexpr SceneLayerSpec kLayers[] = {
      {.chunk = 10, .frames = 26, .loopMillis = 100},
      {.chunk = 5, .frames = 16, .map = kGuardFrames, .frame = 11},
      {.chunk = 6, .frames = 33, .visible = false},
      {.chunk = 7, .frames = 6, .visible = false},
  };
  static constexpr Speaker kSpeakers[] = {talker({425, 105}, {32, 48, 63}, kGuardLayer, 11)};

  explicit SarcophagusChamber(KestravelEngine &engine)
      : DemoMontageScene(engine, {.sceneId = 2080,
                                  .layout = kVignetteLayout,
                                  .viewport = 208,
                                  .startPose = {360, 323, kUpRight},
                                  .layers = kLayers,
                                  .speakers = kSpeakers}) {}

  // Extends the flicker to room colours 0 to 175, past the default end of 159.
  void initializeCustomPreviewState() override { lightByFire(175); }

  // Once kDuzLayer is visible it stands in for the actor, who is no longer drawn, and the opening
  // clip goes on top. As this replaces the whole composite, it has to call the foreground step
  // itself, or the firelight would stop flickering.
  void drawCustomComposite() override {
    if (layers().layerVisible(kDuzLayer)) {
      drawBlocks(12);
      drawSceneLayers({kFireLayer, kDuzLayer});
      _opening.draw();
    } else {
      drawBeforeTheOpening();
    }
    drawCustomForegroundComposite();
  }

  void drawBeforeTheOpening() {
    // At x = 588 piece 11 is still used, from 589 on piece 12.
    const uint8 piece = actorPose().x > 588 ? 12 : 11;
    // The piece is drawn behind the layers while an animation replaces the actor, and otherwise in
    // front of him. While the guard is leaving and the actor is not replaced, neither case applies
    // and it is left out.
    if (actorReplaced()) drawBlocks(piece);
    drawSceneLayers({kGuardLayer, kLeavingLayer, kFireLayer});
    drawActor();
    drawActionOverlayLayer();
    if (!actorReplaced() && !layers().layerVisible(kLeavingLayer)) drawBlocks(piece);
  }

  void runSequence() override {
    static constexpr uint8 kTrying[] = {0, 1, 2, 3, 4, 5, 4, 5, 4, 3, 2, 1, 0};

    speakerSays(kGuard, kReplyText, 12);
    // The guard at rest is hidden before his leaving animation is shown, or he would be seen
    // twice.
    layers().setLayerVisible(kGuardLayer, false);
    AnimationFrameRange leaving(33, 75);
    // Each number is a frame of the 33: at 75 ms a frame, the first footstep comes after 6 * 75 =
    // 450 ms.
    for (int footstep : {6, 12, 19, 24, 30}) leaving.residentSoundAt(footstep, 10);
    playOnce(kLeavingLayer, leaving);

    walk({360, 323, kUpLeft});
    waitSceneMillis(1000);
    walk({383, 305, kUpLeft});
    // Uses the same six pictures as kDuzLayer and ends on picture 0, so the layer can take over
    // from it.
    runActorReplacement(ActionOverlaySpec(7, 6, kTrying, 100).soundAt(6, 34));
    // Has to come before the clip is played, because drawCustomComposite draws _opening only while
    // this layer is visible.
    layers().setLayerVisible(kDuzLayer, true);
    playAnimationFrames(_opening, AnimationFrameRange(20, 100).soundAt(0, 35));
  }

  ClipOverlay _opening{*this, 13, 20};
};

}  // namespace

VignettePtr createVignette2080(KestravelEngine &engine) { return std::make_unique<SarcophagusChamber>(engine); }

}  // namespace Kestravel
