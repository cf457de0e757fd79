// The entrance hall: the way to the banquet hall and the grate room, and from chapter 1 to the other chapters.
#include "chapter1/blink.h"
#include "chapter1/mansion.h"
#include "scene/playable_scene.h"

namespace Kestravel {
namespace {

// The tables below describe nearly the whole room; the class itself adds only the way out to the
// other chapters.
struct Scene1010 final : PlayableScene {
  explicit Scene1010(KestravelEngine &engine);

  void buildLook(SceneLook &look) override;

  void travel();
};

constexpr uint8 kWayOutSpot = 4;
// Ties the verb set in buildLook() to the entry in kActions that runs travel(); both must use the
// same number.
constexpr uint16 kTravelHandler = 306;

constexpr SceneLayerSpec kLayers[] = {
    {.stratum = SceneAnimationStratum::kForeground, .chunk = 5, .frames = Blink::kFrames, .map = Blink::kMap},
};
// The states count positions in Blink::kMap, not strip frames. kShort, for example, runs over
// positions 2 to 6, which show frames 0, 1, 2, 1, 0.
constexpr IdleFigure kIdles[] = {{.layer = 0, .millis = Blink::kMillis, .states = Blink::kIdle}};

// The x limits leave a gap from 500 to 650 in which none of these pieces counts.
constexpr ForegroundPiece kForeground[] = {
    {.chunk = 6, .level = ForegroundPiece::kOverActorOnly, .maxX = 499, .maxY = 460},
    {.chunk = 7, .level = ForegroundPiece::kOverActorOnly, .minX = 651, .maxY = 458},
    {.chunk = 8, .level = ForegroundPiece::kOverActorOnly, .minX = 651, .maxY = 458},
};

constexpr RouteRule kRouteRules[] = {
    {.from = 3, .to = 2, .facing = kUpRight, .steps = kShortSteps, .stepsOf = kUpRight},
    {.stretch = RouteRule::kLast, .facing = kUpRight, .target = {948, 428}},
    {.stretch = RouteRule::kLast, .from = 3, .facing = kLeft, .steps = kShortSteps, .stepsOf = kLeft},
};

// Each way in has a state of its own. Coming from the grate room, Duz starts at x 944 and walks
// left to 775.
constexpr SceneEntry kEntries[] = {
    {.state = kEntranceFromBanquetHall, .from = {220, 345, kUpRight}, .to = {550, 460}},
    {.state = kEntranceFromGrateRoom, .from = {944, 429, kLeft}, .to = {775, 443}},
    {.state = kEntranceFromOutside,
     .from = {683, 479, kUpLeft},
     .to = {630, 448},
     .facing = kUpLeft,
     .firstVisit = kEntranceHallSeen},
};

// clang-format off
constexpr SceneAction kActions[] = {
    leavesTo(301, kBanquetHallFromEntrance),
    saysEach(302, 303, 1),
    leavesTo(304, kGrateRoom),
    says(305, 3),
    runs<&Scene1010::travel>(kTravelHandler),
};
// clang-format on

PlayableSceneConfig scene1010Config() {
  return {
      .sceneId = 1010,
      .layout = {9, 5, 8},
      .viewport = {160, 96, 296},
      .startPose = {630, 448, kUpLeft},
      .walkableRegions = regions(1),
      .loadsActorDepthTables = false,
      .layers = kLayers,
      .entries = kEntries,
      .actions = kActions,
      .idles = kIdles,
      .foreground = kForeground,
      .routeRules = kRouteRules,
      .walkArea = {.minX = 463, .stopsAtAnyRegion = true},
      .ambience = kMansionAmbience,
  };
}

Scene1010::Scene1010(KestravelEngine &engine) : PlayableScene(engine, scene1010Config()) {}

void Scene1010::buildLook(SceneLook &look) {
  // Use on the way out runs travel() through its handler number, and the spot gets its fallback
  // rectangle here rather than in a table.
  look.verb(kWayOutSpot, kUse, kTravelHandler, kTurnsOnly).fallbackRect(kWayOutSpot, {666, 430, 942, 480});
}

// kTravelOpen alone decides between the selection screen and a remark. Nothing is changed here, so
// the way out can be tried again at will.
void Scene1010::travel() {
  if (flag(kTravelOpen))
    requestTravelScreenSelection();
  else
    say(4);
}

}  // namespace

std::unique_ptr<GameScene> createScene1010(KestravelEngine &engine) { return std::make_unique<Scene1010>(engine); }

}  // namespace Kestravel
