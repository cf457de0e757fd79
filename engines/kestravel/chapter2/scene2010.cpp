// Before the pyramid, between market and palace. Its gatekeeper lets Duz in.
#include "chapter2/egypt.h"
#include "host/system/osystem.h"
#include "scene/blinking_idle.h"
#include "scene/playable_scene.h"
#include "scene/progress_remark.h"

namespace Kestravel {
namespace {

// Runs the square before the pyramid, where Duz calls at the gate, talks to the gatekeeper and
// walks in, or comes back out and sees the gate shut behind him. The gate's state lives in _gate:
// showGate stores it and has the look rebuilt, and buildLook turns it into patches. The walks
// through the gate depend on paletteRegionAt, which gives the point behind it a region that routes
// can use.
struct Scene2010 final : PlayableScene {
  explicit Scene2010(KestravelEngine &engine);

  void buildLook(SceneLook &look) override;
  uint8 paletteRegionAt(int x, int y) const override;

  // The flag is committed before the scene is left, so that buildLook finds it on the next visit
  // and gives the palace its known name.
  void enterPalace() { sequence().commit(kPalaceEntered).leaveTo(kPoolFromPyramid); }
  void enterPyramid();
  void callAtGate();
  void talkToGatekeeper();
  void comeOutOfPyramid();

  enum class Gate : uint8 { kUntouched, kOpen, kShutAgain };
  void showGate(Gate gate);
  void letSoundEnd();

  // Kept in the scene object and not in a story flag, so a newly created scene starts with the
  // gate untouched.
  Gate _gate = Gate::kUntouched;
};

enum : uint8 { kGateLayer, kGatekeeperLayer, kCallingLayer };
enum : uint8 { kPalaceSpot = 2, kKnownPalaceName = 6 };
constexpr uint8 kGatekeeper = 0, kGateSound = 12;
constexpr uint16 kGatekeeperText = 3;
constexpr Common::Point kBehindGate = {304, 261};

// Positions 0 to 21 bring the gatekeeper out, with picture 14 standing for positions 14 to 18. He
// rests and speaks from position 21, which shows picture 17, and positions 26 to 31 take him away
// again.
constexpr uint8 kGatekeeperFrames[] = {0,  1,  2,  3,  4,  5,  6,  7,  8,  9,  10, 11, 12, 13, 14, 14,
                                       14, 14, 14, 15, 16, 17, 18, 19, 20, 21, 22, 23, 24, 25, 26, 27};
// Ten pictures played there and back make 19 positions; position 9 is the turning point, where
// callAtGate starts its sound.
constexpr uint8 kCallingFrames[] = {0, 1, 2, 3, 4, 5, 6, 7, 8, 9, 8, 7, 6, 5, 4, 3, 2, 1, 0};
constexpr SceneLayerSpec kLayers[] = {
    {.chunk = 6, .frames = 16, .visible = false},
    {.chunk = 7, .frames = 28, .map = kGatekeeperFrames, .visible = false},
    {.stratum = SceneAnimationStratum::kActorLevel, .chunk = 5, .frames = 10, .map = kCallingFrames, .visible = false},
};

constexpr auto kGatekeeperIdle = blinkingIdle(21);
constexpr IdleFigure kIdles[] = {{.layer = kGatekeeperLayer, .millis = 75, .states = kGatekeeperIdle}};

constexpr Speaker kSpeakers[] = {
    {.anchor = {450, 120}, .colour = {0, 63, 63}, .layer = kGatekeeperLayer, .restFrame = 21},
};

constexpr SceneEntry kEntries[] = {
    {.state = kPyramidFromPool, .from = {570, 479, kUpRight}, .to = {650, 410}},
    {.state = kPyramidFromHall, .from = poseAt(kBehindGate, kRight), .then = script<&Scene2010::comeOutOfPyramid>()},
    {.from = {868, 479, kUpLeft}, .to = {745, 416}, .firstVisit = kPyramidSeen},
};

constexpr RouteRule kRouteRules[] = {
    {.from = 5, .to = 4, .facing = kUpRight, .steps = kLongSteps, .stepsOf = kUp},
    {.from = 6, .to = 4, .facing = kUpLeft, .steps = kLongSteps, .stepsOf = kUp},
    {.from = 3, .to = 2, .facing = kUpLeft, .steps = kLongSteps, .stepsOf = kUp},
    {.from = 3, .to = 4, .facing = kRight, .steps = kLongSteps, .stepsOf = kDown},
    {.stretch = RouteRule::kLast, .from = 5, .facing = kLeft, .steps = kLongSteps, .stepsOf = kDown},
    {.stretch = RouteRule::kLast, .from = 6, .facing = kRight, .steps = kLongSteps, .stepsOf = kDown},
};

// clang-format off
constexpr SceneAction kActions[] = {
    leavesTo(301, kMarketFromPyramid),
    says(302, 1),
    runs<&Scene2010::enterPalace>(303),
    says(304, 2),
    runs<&Scene2010::enterPyramid>(305),
    saysEach(306, 309, 4),
};
// clang-format on

PlayableSceneConfig scene2010Config() {
  return {
      .sceneId = 2010,
      .layout = {11, 5, 10},
      .viewport = 232,
      .startPose = {745, 416, kLeft},
      .checksVoices = true,
      .walkableRegions = regions(1, 4),
      .usesActorDepthTest = true,
      .layers = kLayers,
      .entries = kEntries,
      .actions = kActions,
      .speakers = kSpeakers,
      .idles = kIdles,
      .routeRules = kRouteRules,
      .ambience = kOpenAirAmbience,
  };
}

Scene2010::Scene2010(KestravelEngine &engine) : PlayableScene(engine, scene2010Config()) {}

void Scene2010::buildLook(SceneLook &look) {
  // A gate that is shut again gets both patches, 8 and then 9 on top of it; an open one gets 8
  // alone, and an untouched one neither.
  if (_gate != Gate::kUntouched) look.patch(8);
  if (_gate == Gate::kShutAgain) look.patch(9);
  if (flag(kPalaceEntered)) look.name(kPalaceSpot, kKnownPalaceName);
}

// The ways out end where the mask knows no region: behind the gate, and below the picture.
uint8 Scene2010::paletteRegionAt(int x, int y) const {
  constexpr Common::Point kWayToPalace = {510, 579};
  if (Common::Point(x, y) == kBehindGate) return 1;
  // The whole row 579 counts as a way out: x = 510 gives region 5 and any other x gives 6. The
  // route rules for 5 and 6 set facing and steps there.
  if (y == kWayToPalace.y) return x == kWayToPalace.x ? 5 : 6;
  return PlayableScene::paletteRegionAt(x, y);
}

void Scene2010::enterPyramid() {
  // The order matters: the call opens the gate, the talk follows, and only then does Duz walk to
  // kBehindGate. That exact point counts as region 1, so a route can end there.
  callAtGate();
  talkToGatekeeper();
  sequence().actorPath(poseAt(kBehindGate, kKeepFacing)).leaveTo(kHallFromPyramid);
}

void Scene2010::callAtGate() {
  layers().showLayerAtFrame(kCallingLayer, 0);
  playAnimationFrames(kCallingLayer, AnimationFrameRange(0, 18, 75).unskippable().soundAt(9, 11));
  letSoundEnd();
  layers().setLayerVisible(kCallingLayer, false);

  // The layer shows the gate moving and is hidden afterwards; patch 8, set through showGate, then
  // keeps the gate open in the picture.
  playResourceLayerSequence(kGateLayer, 6, 16, {}, AnimationFrameRange(16, 75).unskippable().soundAt(0, kGateSound),
                            false);
  letSoundEnd();
  layers().setLayerVisible(kGateLayer, false);
  showGate(Gate::kOpen);
}

void Scene2010::talkToGatekeeper() {
  // The idle animation is held while the frames are played by hand, since both would otherwise set
  // the same layer. It runs again during the talk.
  idle(kGatekeeperLayer).hold();
  layers().showLayerAtFrame(kGatekeeperLayer, 0);
  playAnimationFrames(kGatekeeperLayer, AnimationFrameRange(0, 21, 75).unskippable());
  idle(kGatekeeperLayer).resume();

  sayAs(kGatekeeper, kGatekeeperText, 0);
  // The flag is read before the next line sets it, so the first talk uses variant 1 and later ones
  // use 2.
  say(kGatekeeperText, flag(kGatekeeperMet) ? 2 : 1);
  setFlag(kGatekeeperMet);
  sayAs(kGatekeeper, kGatekeeperText, flag(kPrincessStage) == kPrincessHasCome ? 4 : 3);

  // No resume follows, because enterPyramid goes straight on to the walk and leaves the scene; he
  // stays at position 31.
  idle(kGatekeeperLayer).hold();
  playAnimationFrames(kGatekeeperLayer, AnimationFrameRange(26, 31, 75).unskippable());
}

void Scene2010::comeOutOfPyramid() {
  showGate(Gate::kOpen);
  // Puts the open gate on screen before the sound and the walk begin. The gate counts as shut
  // again only after the closing frames have run.
  presentAnimationFrame();
  sequence()
      .sound(kGateSound)
      .actorPath({540, 294, kKeepFacing})
      .resourceLayerFrames(kGateLayer, 10, 16, {}, AnimationFrameRange(16, 75).unskippable());
  showGate(Gate::kShutAgain);

  enum : uint8 { kRemarkDue = 1, kRemarkMade };
  // The remark is made at value 1 alone and then moves the flag to 2, so later returns stay
  // silent.
  if (flag(kPyramidTravelRemark) != kRemarkDue) return;
  remarkOnProgress(*this);
  setFlag(kPyramidTravelRemark, kRemarkMade);
}

void Scene2010::showGate(Gate gate) {
  _gate = gate;
  applySceneStateToHotspotsAndPatches();
}

void Scene2010::letSoundEnd() {
  // Waits for the ambience channel to fall silent, but for two seconds at the most, so a sound
  // that goes on longer can't hold up the scene.
  constexpr uint32 kAtMostMillis = 2000;
  OSystem &system = engine().system();
  const uint32 start = system.millis();
  waitWhile([&] { return ambience().channel().isPlaying() && system.millis() - start < kAtMostMillis; }, false);
}

}  // namespace

std::unique_ptr<GameScene> createScene2010(KestravelEngine &engine) { return std::make_unique<Scene2010>(engine); }

}  // namespace Kestravel
