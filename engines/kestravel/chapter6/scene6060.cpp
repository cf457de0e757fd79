// The museum's corridor, between its entrance and Dedizod's office.
#include "chapter6/studio.h"
#include "scene/playable_scene.h"

namespace Kestravel {
namespace {

// A scene made almost wholly of tables: scene6060Config gathers the entries, actions and route
// rules and hands them to PlayableScene, so an exit, a spoken line or a walk is changed by
// changing a row. The one behaviour of its own is the depth test, which it switches by the actor's
// position.
struct Scene6060 final : PlayableScene {
  explicit Scene6060(KestravelEngine &engine);

  // The test is off in the middle stretch of the corridor and on at both sides of it: x 418 tests,
  // 419 and 642 do not, 643 does again.
  bool shouldUseActorDepthTest() const override { return actorPose().x <= 418 || actorPose().x > 642; }
};

constexpr SceneEntry kEntries[] = {
    {.state = kMuseumCorridorFromDedizod, .from = {80, 241, kRight}, .to = {360, 392}},
    {.from = {944, 450, kLeft}, .to = {720, 402}},
};

// clang-format off
constexpr RouteRule kRouteRules[] = {
    {.from = 2, .to = 1, .facing = kRight, .steps = kLongSteps, .stepsOf = kDown},
    {.stretch = RouteRule::kLast, .facing = kUpLeft, .steps = kLongSteps, .stepsOf = kUp,
     .target = {80, kAnywhere}},
};

constexpr SceneAction kActions[] = {
    saysEach(301, 303, 1),
    leavesTo(304, kDedizodsOffice),
    saysEach(305, 306, 4),
    leavesTo(307, kMuseumFromCorridor),
};
// clang-format on

PlayableSceneConfig scene6060Config() {
  return {
      .sceneId = 6060,
      .layout = {5, 5, 4},
      .viewport = {128, 128, 256},
      .startPose = {720, 402, kUpLeft},
      .walkableRegions = regions(1),
      .usesActorDepthTest = true,
      .entries = kEntries,
      .actions = kActions,
      .routeRules = kRouteRules,
      .ambience = kMuseumMusic,
      .exit = {.fadeToBlack = true},
  };
}

Scene6060::Scene6060(KestravelEngine &engine) : PlayableScene(engine, scene6060Config()) {}

}  // namespace

std::unique_ptr<GameScene> createScene6060(KestravelEngine &engine) { return std::make_unique<Scene6060>(engine); }

}  // namespace Kestravel
