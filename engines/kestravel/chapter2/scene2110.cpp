// The treasure room, which the mummy likes to show. Duz alone gets one of Frankenstein's parts there.
#include "chapter2/egypt.h"
#include "scene/blinking_idle.h"
#include "scene/part_reward.h"
#include "scene/playable_scene.h"

namespace Kestravel {
namespace {

// A visit with the mummy is one script, beShownAround, which ends by leaving for the hall. Only
// the other entry leaves Duz free to use the actions, among them takeTreasure.
struct Scene2110 final : PlayableScene {
  explicit Scene2110(KestravelEngine &engine);

  void beShownAround();
  void sayToMummy(uint8 variant);
  void takeTreasure();
};

enum : uint8 { kMummyLayer, kLoopLayer, kBoxLayer };
enum : uint8 { kMummy, kPosedMummy, kBox };  // speakers
constexpr uint16 kTourText = 6;

// Positions 0 to 14 bring the mummy in, and 14 (picture 13) is his rest. 18 to 22 lead into the
// second pose, which rests at 22 (picture 21), and 26 to 30 lead back to picture 13.
constexpr uint8 kMummyFrames[] = {0,  0,  1,  2,  3,  4,  5,  6,  7,  8,  9,  10, 11, 12, 13, 14,
                                  15, 16, 17, 18, 19, 20, 21, 22, 23, 24, 25, 20, 19, 18, 13};
constexpr SceneLayerSpec kLayers[] = {
    {.chunk = 5, .frames = 26, .map = kMummyFrames, .visible = false},
    {.chunk = 6, .frames = 26, .loopMillis = 75},
    partRewardLayer(SceneAnimationStratum::kActorLevel, 7),
};

// The blinking starts from 14, the rest position of the upright speaker, so the change between
// idle and speech doesn't show.
constexpr auto kMummyIdle = blinkingIdle(14);
constexpr IdleFigure kIdles[] = {{.layer = kMummyLayer, .millis = 125, .states = kMummyIdle}};

constexpr Speaker kSpeakers[] = {
    {.anchor = {504, 70}, .colour = kMummyColour, .layer = kMummyLayer, .restFrame = 14, .millis = 125},
    {.anchor = {504, 70}, .colour = kMummyColour, .layer = kMummyLayer, .restFrame = 22, .millis = 125},
    partRewardSpeaker({390, 190}, kBoxLayer, 125),
};

constexpr SceneEntry kEntries[] = {
    {.state = kTreasureRoomWithMummy, .from = {800, 280, kLeft}, .then = script<&Scene2110::beShownAround>()},
    {.from = {800, 260, kLeft}, .to = {590, 290}, .fadesIn = true, .firstVisit = kTreasureRoomSeen},
};

// clang-format off
constexpr SceneAction kActions[] = {
    leavesTo(301, kHallFromTreasureRoom),
    saysEach(302, 304, 1),
    runs<&Scene2110::takeTreasure>(305),
    saysEach(306, 307, 4),
};
// clang-format on

PlayableSceneConfig scene2110Config() {
  return {
      .sceneId = 2110,
      .layout = {8, 5, 7},
      .viewport = {0, 0, 48},
      .startPose = {590, 290, kLeft},
      .checksVoices = true,
      .walkableRegions = regions(1),
      .presentsPreview = false,
      .usesActorDepthTest = true,
      .layers = kLayers,
      .entries = kEntries,
      .actions = kActions,
      .speakers = kSpeakers,
      .idles = kIdles,
      .walkArea = {.minX = 258},
      .ambience = {.cues = 3},
      .exit = {.fadeToBlack = true},
  };
}

Scene2110::Scene2110(KestravelEngine &engine) : PlayableScene(engine, scene2110Config()) {}

void Scene2110::beShownAround() {
  // The idle is held while the script moves the layer; sayToMummy lets it run for Duz's lines
  // only.
  idle(kMummyLayer).hold();
  layers().showLayerAtFrame(kMummyLayer, 0);
  // Duz follows from position 10 on. His walk may last longer than the mummy's frames, so it is
  // finished before the first line.
  playAnimationFrames(kMummyLayer,
                      AnimationFrameRange(0, 14, 75).unskippable().actorPathAt(10, {611, 309, kKeepFacing}));
  finishConcurrentActorPath(false);

  sayToMummy(0);
  // The posed line must stand between these two ranges: the first ends on the rest position of
  // kPosedMummy, and the second returns to the picture of the upright rest.
  sequence()
      .layerFrames(kMummyLayer, AnimationFrameRange(18, 22, 75).unskippable())
      .sayAs(kPosedMummy, kTourText, 1)
      .layerFrames(kMummyLayer, AnimationFrameRange(26, 30, 75).unskippable());
  sayToMummy(2);
  sayAs(kMummy, kTourText, 3);

  cutToBlack();
  leaveTo(kHallWithMummy);
}

void Scene2110::sayToMummy(uint8 variant) {
  // While Duz talks the mummy blinks. Holding the idle again afterwards gives the layer back to
  // the frames or the mummy's own speech that follow.
  idle(kMummyLayer).resume();
  say(kTourText, variant);
  idle(kMummyLayer).hold();
}

void Scene2110::takeTreasure() {
  // The shared reward script gets the layer and speaker made by the two partReward helpers above,
  // with kTreasureTaken as its flag.
  givePartReward(*this, {.given = kTreasureTaken, .layer = kBoxLayer, .speaker = kBox, .after = {404, 341, kDown}});
}

}  // namespace

std::unique_ptr<GameScene> createScene2110(KestravelEngine &engine) { return std::make_unique<Scene2110>(engine); }

}  // namespace Kestravel
