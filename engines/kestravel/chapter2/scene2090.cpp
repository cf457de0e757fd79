// The altar. With the hair and the flower Duz holds the ceremony that calls the princess away from her pool.
#include <numeric>

#include "chapter2/sphinx.h"
#include "interface/inventory_handlers.h"
#include "scene/playable_scene.h"

namespace Kestravel {
namespace {

// The ceremony is split over two visits. beginCeremony plays the first half and leaves for the
// pool; entering with kAltarAfterPrincessLeft starts finishCeremony, which plays the second. No
// member links the halves, so each sets the layer to kTrance itself.
struct Scene2090 final : PlayableScene {
  explicit Scene2090(KestravelEngine &engine);

  void drawCustomForegroundComposite() override {
    // Empty until goBack fills it, so until then nothing extra is drawn.
    if (_wayBack) _wayBack->draw();
  }

  void comeFromChamber();
  void goBack();
  void beginCeremony();
  void finishCeremony();
  void invoke(AnimationFrameRange range);

  std::optional<ClipOverlay> _wayBack;
};

// kTrance is a position in kCelebrantFrames, not a picture number: position 53 shows picture 52,
// the last one before the pictures run backwards.
constexpr uint8 kCelebrantLayer = 0, kTrance = 53;
constexpr uint16 kCeremonyText = 4;
constexpr SceneActorPose kAtAltar = {337, 223, kUpRight};

// Maps 77 positions to 59 pictures. Position 0 keeps the zero of the initializer, 1 to 53 show 0
// to 52, 54 to 70 run back from 51 to 35, and 71 to 76 show 53 to 58. The reverse iterators fill
// the middle part from its end: rbegin() + 6 is position 70 and gets 35.
constexpr auto kCelebrantFrames = [] {
  std::array<uint8, 77> frames{};
  std::iota(frames.begin() + 1, frames.begin() + 54, 0);     // up to 52
  std::iota(frames.rbegin() + 6, frames.rbegin() + 23, 35);  // from 51 back to 35
  std::iota(frames.begin() + 71, frames.end(), 53);
  return frames;
}();
constexpr SceneLayerSpec kLayers[] = {
    {.stratum = SceneAnimationStratum::kActorLevel,
     .chunk = 7,
     .frames = 59,
     .map = kCelebrantFrames,
     .visible = false},
};

constexpr SceneEntry kEntries[] = {
    {.state = kAltarAfterPrincessLeft, .sound = 15, .from = kAtAltar, .then = script<&Scene2090::finishCeremony>()},
    {.from = {338, 404, kLeft}, .then = script<&Scene2090::comeFromChamber>()},
};

constexpr RouteRule kRouteRules[] = {
    {.from = 4, .to = 5, .facing = kRight},
    {.from = 4, .to = 3, .facing = kUpLeft},
    {.from = 5, .to = 4, .facing = kUpLeft},
    {.stretch = RouteRule::kLast, .from = 5, .facing = kUpLeft, .heading = RouteRule::kLeftward},
};

// clang-format off
constexpr SceneAction kActions[] = {
    runs<&Scene2090::beginCeremony>(InventoryHandler::kHoldCeremony),
    ignores(301),
    saysEach(302, 303, 1),
    runs<&Scene2090::goBack>(304),
    says(305, 3),
    runs<&Scene2090::beginCeremony>(306),
    says(307, 5),
};
// clang-format on

PlayableSceneConfig scene2090Config() {
  // The start pose is the spot where comeFromChamber ends its walk.
  return {
      .sceneId = 2090,
      .layout = {8, 5, 7},
      .viewport = 32,
      .startPose = {278, 427, kLeft},
      .actorBank = ActorBank::kDuzSmallest,
      .steps = kShortestSteps,
      .checksVoices = true,
      .walkableRegions = regionsBut(3, 6),
      .presentsPreview = false,
      .usesActorDepthTest = true,
      .layers = kLayers,
      .entries = kEntries,
      .actions = kActions,
      .routeRules = kRouteRules,
      .walkArea = {.minX = 57, .maxX = 596},
      .ambience = kUnderTheSphinx,
      .exit = {.fadeToBlack = true},
  };
}

Scene2090::Scene2090(KestravelEngine &engine) : PlayableScene(engine, scene2090Config()) {}

// ---- Coming and going

void Scene2090::comeFromChamber() {
  static constexpr SceneClip::Hold kNoPauseAfterFade[] = {{.beforeFrame = 1, .millis = 0}};

  playSceneClip({.chunk = 5, .frames = 10, .fadesIn = true, .holds = kNoPauseAfterFade});
  // The clip's sound is stopped before the walk from the entry's place to the start pose. The
  // remark comes last and is tied to kAltarSeen, so later arrivals pass without it.
  sequence().stopSound().actorPath({278, 427, kKeepFacing});
  sayOnce(kAltarSeen, cue(0));
}

// The clip is painted over the actor, and stays while the room fades.
void Scene2090::goBack() {
  // From here drawCustomForegroundComposite has something to draw. The clip is not reset
  // afterwards, which keeps its last picture, frame 8, up until the room is gone.
  _wayBack.emplace(*this, 6, 9);
  playSound(30);
  playAnimationFrames(*_wayBack, AnimationFrameRange(9, 75));
  _wayBack->setFrame(8);
  presentAnimationFrame();
  leaveTo(kChamberFromAltar);
}

// ---- The ceremony, in whose middle the princess leaves the pool

void Scene2090::beginCeremony() {
  const bool hair = hasInventoryItem(DuzItem::kHair), flower = hasInventoryItem(DuzItem::kFlower);
  // Three refusals: variant 0 with only the flower, 2 with neither thing, 1 with only the hair.
  // Nothing has moved or changed yet at this point.
  if (!hair) return say(kCeremonyText, flower ? 0 : 2);
  if (!flower) return say(kCeremonyText, 1);

  walkActiveActorTo(kAtAltar);
  for (const uint8 line : {3, 4, 5, 6}) say(kCeremonyText, line);
  layers().setLayerVisible(kCelebrantLayer, true);
  // The layer table hides the celebrant, so he is made visible just before his first frames.
  sequence()
      .layerFrames(kCelebrantLayer, AnimationFrameRange(1, 36, 75).unskippable().noFinalFrameDelay())
      .say(kCeremonyText, 7)
      .sound(14);
  // The line starts at position 38, and the range lasts only 16 positions of 125 ms, about two
  // seconds. The speech may run longer, hence the wait below before the curtain closes.
  invoke(AnimationFrameRange(37, 52, 125).sayAt(38, kCeremonyText, 8));
  layers().setLayerFrame(kCelebrantLayer, kTrance);
  waitForRealtimeSpeech();

  drawPlayableComposite();
  runCurtainClearToBlack();
  sequence().stopSound().leaveTo(kPoolWhilePrincessLeaves);
}

void Scene2090::finishCeremony() {
  // The layer is shown in the trance position before the curtain opens, so the picture is the one
  // on which beginCeremony closed it.
  layers().setLayerVisible(kCelebrantLayer, true);
  layers().setLayerFrame(kCelebrantLayer, kTrance);
  runCurtainRevealFromBlack();
  invoke(AnimationFrameRange(54, 71, 125));
  // The things are taken only after the closing frames. Duz therefore still carries hair and
  // flower while the princess leaves the pool.
  sequence()
      .layerFrames(kCelebrantLayer, AnimationFrameRange(72, 76, 125).unskippable().noFinalFrameDelay())
      .takeItem(DuzItem::kSecondCeremonyObject)
      .takeItem(DuzItem::kFlower)
      .takeItem(DuzItem::kHair);
  layers().setLayerVisible(kCelebrantLayer, false);
  say(kCeremonyText, 9);
  leaveTo(kAltarFromChamber);
}

void Scene2090::invoke(AnimationFrameRange range) {
  constexpr PaletteCycle kGlow = {160, 175, 75};

  // A new cycler given one full period of 75 ms is due for a step at once; otherwise the glow
  // would lag behind the first frame.
  PaletteCycler(kGlow).advance(kGlow.millis, surfaces().palette());  // the first step comes at once
  cyclePalette(kGlow);
  playAnimationFrames(kCelebrantLayer, range.unskippable());
  // An empty cycle ends the glow, so it lasts exactly as long as the frames.
  cyclePalette({});
}

}  // namespace

std::unique_ptr<GameScene> createScene2090(KestravelEngine &engine) { return std::make_unique<Scene2090>(engine); }

}  // namespace Kestravel
