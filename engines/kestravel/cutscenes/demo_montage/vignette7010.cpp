// A vignette of the demo's montage: Zuz meets the musician in the garden.
#include "chapter7/guests.h"
#include "cutscenes/demo_montage/vignette.h"

namespace Kestravel {
namespace {

// The pair is taken by value and handed back, so that one already reset can be written straight
// into the initializer of _guests.
AlternatingRandomFramePair aboutToChange(AlternatingRandomFramePair pair) {
  pair.reset(1, 0);
  return pair;
}

struct Garden final : DemoMontageScene {
  static constexpr uint8 kMusicianLayer = 4;  // after two pairs of guests
  enum : uint8 { kMusician };
  // Positions 7 to 11 lead into the talk, which starts from position 10, and 15 to 19 lead out of
  // it, ending on frame 0. Position 15 shows frame 21, the last in the chunk.
  static constexpr uint8 kMusicianFrames[] = {0,  1,  2, 3, 4, 5, 6,  5,  7,  8,  9,  10, 11, 12,
                                              13, 21, 9, 8, 7, 0, 14, 15, 16, 17, 18, 19, 20};
  static constexpr SceneLayerSpec kLayers[] = {
      {.chunk = 10, .frames = 16, .frame = 0},
      {.chunk = 10, .frames = 16, .frame = 4},
      {.chunk = 10, .frames = 16, .frame = 8},
      {.chunk = 10, .frames = 16, .frame = 12},
      {.stratum = SceneAnimationStratum::kForeground, .chunk = 8, .frames = 22, .map = kMusicianFrames},
      {.stratum = SceneAnimationStratum::kForeground, .chunk = 9, .frames = 2},
  };
  static constexpr Speaker kSpeakers[] = {talker({250, 310}, {51, 34, 57}, kMusicianLayer, 10)};
  // The two region masks are complements: pieces 6 and 7 belong to region 1 and piece 5 to all the
  // others, so a piece added for one side needs the matching mask.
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
                                  .foreground = kPieces}) {}

  // The guests are moved from here and not by a track.
  void advanceCustomGameplayLoop(uint32 ms) override { _guests.advance(ms); }

  void runSequence() override {
    frames(kMusicianLayer, 7, 11, 100);
    speakerSays(kMusician, 8, 0);
    speakerSays(kMusician, 8, 3);
    frames(kMusicianLayer, 15, 19, 100);
    layers().setLayerFrame(kMusicianLayer, 0);
    // The place is that of the starting pose, so only the facing changes, from up-left to down,
    // before Zuz speaks.
    walk({363, 479, kDown});
    actorSays(7, 2);
  }

  // The numbers 0, 8, 4 and 12 are the starting frames of the four guest layers, which share chunk
  // 10. The member is built after the base class, so the scene it is given already has its layers.
  Guests _guests{*this, aboutToChange({0, 8}), aboutToChange({4, 12}), 100};
};

}  // namespace

VignettePtr createVignette7010(KestravelEngine &engine) { return std::make_unique<Garden>(engine); }

}  // namespace Kestravel
