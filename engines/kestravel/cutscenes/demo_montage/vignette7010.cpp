// A vignette of the demo's montage: Zuz meets Vavizuzu in the garden.
#include "cutscenes/demo_montage/vignette.h"

namespace Kestravel {
namespace {

struct Garden final : DemoMontageScene {
  static constexpr uint8 kVavizuzuLayer = 4;  // after two pairs of guests
  enum : uint8 { kVavizuzu };
  static constexpr uint8 kVavizuzuFrames[] = {0,  1,  2, 3, 4, 5, 6,  5,  7,  8,  9,  10, 11, 12,
                                              13, 21, 9, 8, 7, 0, 14, 15, 16, 17, 18, 19, 20};
  static constexpr SceneLayerSpec kLayers[] = {
      {.chunk = 10, .frames = 16, .frame = 0},
      {.chunk = 10, .frames = 16, .frame = 4},
      {.chunk = 10, .frames = 16, .frame = 8},
      {.chunk = 10, .frames = 16, .frame = 12},
      {.stratum = SceneAnimationStratum::kForeground, .chunk = 8, .frames = 22, .map = kVavizuzuFrames},
      {.stratum = SceneAnimationStratum::kForeground, .chunk = 9, .frames = 2},
  };
  static constexpr Speaker kSpeakers[] = {talker({250, 310}, {51, 34, 57}, kVavizuzuLayer, 10)};
  static constexpr ForegroundPiece kPieces[] = {{.chunk = 6, .inRegions = regions(1)},
                                                {.chunk = 7, .inRegions = regions(1)},
                                                {.chunk = 5, .inRegions = ~regions(1)}};

  // Zuz is seen, with Duz's texts.
  explicit Garden(KestravelEngine &engine)
      : DemoMontageScene(engine, {.sceneId = 7010,
                                  .layout = kVignetteLayout,
                                  .viewport = 0,
                                  .startPose = {363, 479, kUpLeft},
                                  .character = Character::kDuz,
                                  .actorBank = ActorBank::kZuz,
                                  .steps = kZuzsSteps,
                                  .loadsActorDepthTables = false,
                                  .layers = kLayers,
                                  .speakers = kSpeakers,
                                  .foreground = kPieces}) {
    for (AlternatingRandomFramePair &pair : _guests) pair.reset(1, 0);
  }

  void advanceCustomGameplayLoop(uint32 ms) override {
    for (unsigned ticks = _guestClock.consumeFrames(ms); ticks > 0; --ticks) {
      for (uint8 pair = 0; pair < _guests.size(); ++pair) {
        _guests[pair].advance(randomSource());
        layers().setLayerFrame(pair, _guests[pair].frameA());
        layers().setLayerFrame(pair + 2, _guests[pair].frameB());
      }
    }
  }

  void runSequence() override {
    frames(kVavizuzuLayer, 7, 11, 100);
    speakerSays(kVavizuzu, 8, 0);
    speakerSays(kVavizuzu, 8, 3);
    frames(kVavizuzuLayer, 15, 19, 100);
    layers().setLayerFrame(kVavizuzuLayer, 0);
    walk({363, 479, kDown});
    actorSays(7, 2);
  }

  std::array<AlternatingRandomFramePair, 2> _guests = {{{0, 8}, {4, 12}}};
  TimedAnimationChannel _guestClock{100};
};

}  // namespace

VignettePtr createVignette7010(KestravelEngine &engine) { return std::make_unique<Garden>(engine); }

}  // namespace Kestravel
