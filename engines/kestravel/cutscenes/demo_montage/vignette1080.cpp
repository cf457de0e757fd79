// A vignette of the demo's montage: Duz interrupts the cook.
#include "cutscenes/demo_montage/vignette.h"

namespace Kestravel {
namespace {

// A plain function, so that the constant idle table can point to it. runSequence calls it as well,
// when the cook stops for good.
void stopWorkSound(PlayableScene &kitchen) { kitchen.ambience().channel(1).stop(); }

struct Kitchen final : DemoMontageScene {
  enum : uint8 { kCookLayer, kDetailLayer };
  enum : uint8 { kCook };
  // Frame numbers elsewhere in this scene are positions in this map, not pictures of the chunk:
  // the starting frame 9 shows picture 6, and the working loop from 9 to 18 shows pictures 6 to
  // 15.
  static constexpr uint8 kCookFrames[] = {0, 1, 2, 3, 16, 4, 17, 5, 4, 6, 7, 8, 9, 10, 11, 12, 13, 14, 15, 17, 18};
  // Five pictures played forwards and back in nine positions. The first and the last are the same
  // picture, so the movement ends where it began.
  static constexpr uint8 kThereAndBack[] = {0, 1, 2, 3, 4, 3, 2, 1, 0};
  static constexpr SceneLayerSpec kLayers[] = {
      {.chunk = 8, .frames = 19, .map = kCookFrames, .frame = 9},
      {.stratum = SceneAnimationStratum::kForeground, .chunk = 11, .frames = 5, .map = kThereAndBack},
  };
  // A single state that follows itself, so the cook works on until he is held. Its entry hook
  // stops the work sound, so that one round's sound does not run on into the next.
  static constexpr IdleState kWorking[] = {{.first = 9,
                                            .last = 18,
                                            .next = 0,
                                            .sound = 40,
                                            .sounds = 3,
                                            .volume = 15,
                                            .channel = 1,
                                            .soundAt = 10,
                                            .entered = stopWorkSound}};
  // The first state rests on position 8. The second plays positions 0 to 7 and returns to that
  // rest, which shows picture 0 again, so neither change is visible as a jump.
  static constexpr IdleState kNowAndThen[] = {{.first = 8, .last = 8, .next = 0, .chances = {{{30, 1}}}},
                                              {.first = 0, .last = 7, .next = 0}};
  static constexpr IdleFigure kIdles[] = {{.layer = kCookLayer, .millis = 75, .states = kWorking},
                                          {.layer = kDetailLayer, .millis = 100, .states = kNowAndThen}};
  static constexpr Speaker kSpeakers[] = {talker({558, 132}, {13, 50, 58}, kCookLayer, 0)};
  static constexpr ForegroundPiece kPieces[] = {
      {.chunk = 6, .maxX = 454, .maxY = 307}, {.chunk = 7, .minX = 574, .maxY = 306}, {.chunk = 5}};

  explicit Kitchen(KestravelEngine &engine)
      : DemoMontageScene(engine, {.sceneId = 1080,
                                  .layout = kVignetteLayout,
                                  .viewport = 168,
                                  .startPose = {791, 435, kDown},
                                  .layers = kLayers,
                                  .speakers = kSpeakers,
                                  .idles = kIdles,
                                  .foreground = kPieces}) {}

  void buildLook(SceneLook &look) override { look.turnRegion(6, 0); }

  // The cook goes on working through the opening line and the walk, and is only stopped once Duz
  // stands beside him.
  void runSequence() override {
    actorSays(0, 0);
    walk({498, 326, kUpRight});
    // The idle has to be held first, or it would go on moving the same layer. The cook then
    // finishes his round from wherever he is, at the idle's own pace of 75 ms: caught at position
    // 12, he plays 12 to 18.
    idle(kCookLayer).hold();
    frames(kCookLayer, layers().layerFrame(kCookLayer), 18, 75);
    stopWorkSound(*this);
    // Position 0 is the rest frame given for him in kSpeakers, so he starts his reply from there.
    layers().setLayerFrame(kCookLayer, 0);
    speakerSays(kCook, kReplyText, 0);
  }
};

}  // namespace

VignettePtr createVignette1080(KestravelEngine &engine) { return std::make_unique<Kitchen>(engine); }

}  // namespace Kestravel
