/*
 * Maps main-flow states to the scenes that play them. The .def lists are expanded several times
 * with different macros, once to declare the factory functions and once to fill the tables, so a
 * scene added to a list reaches both. Lookups go through findSceneDefinition, and runGameplayScene
 * uses it to create and play a scene.
 */
#include "core/scene_registry.h"

#include <initializer_list>

#include "core/engine.h"

namespace Kestravel {

#define SCENE(first, ...) std::unique_ptr<GameScene> createScene##first(KestravelEngine &);
// Lets both lists share one declaration macro, which needs only the first argument.
#define OPENING SCENE
#include "core/opening_scenes.def"
#include "core/scene_factories.def"
#undef OPENING
#undef SCENE

namespace {

constexpr SceneDefinition kSceneDefinitions[] = {
#define SCENE(first, last, initial) {first, last, initial, createScene##first},
#include "core/scene_factories.def"
#undef SCENE
};

constexpr std::initializer_list<OpeningScene> kOpeningScenes = {
#define OPENING(number, editions) {number, OpeningScene::editions, createScene##number},
#include "core/opening_scenes.def"
#undef OPENING
};

}  // namespace

std::span<const SceneDefinition> sceneDefinitions() { return kSceneDefinitions; }

std::span<const OpeningScene> openingScenes() { return kOpeningScenes; }

// Both ends of a range belong to the scene, and the first match wins. The pointer leads into the
// static table, so equal pointers mean the same scene.
const SceneDefinition *findSceneDefinition(uint16 state) {
  for (const SceneDefinition &scene : kSceneDefinitions) {
    if (scene.firstState <= state && state <= scene.lastState) return &scene;
  }
  return nullptr;
}

// Takes an int and checks the range first, because 72536 cut to 16 bits would pass as 7000.
bool isImplementedGameplayState(int state) {
  if (state < 0 || state > kTravelScreenState) return false;
  return state == kTravelScreenState || findSceneDefinition(state);
}

bool isGameplayStateInScene(uint16 a, uint16 b) {
  const SceneDefinition *scene = findSceneDefinition(a);
  // Without the null check, two unknown states would count as one scene.
  return scene && scene == findSceneDefinition(b);
}

int gameplaySceneNumberForState(uint16 state) {
  const SceneDefinition *scene = findSceneDefinition(state);
  return scene ? scene->firstState : -1;
}

// Only a scene's first state is translated; other numbers pass through unchanged.
int gameplayStateForBootParam(int param) {
  for (const SceneDefinition &scene : kSceneDefinitions) {
    if (scene.firstState == param) return scene.initialState;
  }
  return param;
}

GameplaySceneRunResult runGameplayScene(KestravelEngine &engine, uint16 state) {
  const SceneDefinition *scene = findSceneDefinition(state);
  if (!scene) return kSceneNotFound;
  // The created scene is a temporary that lives until play has returned.
  return engine.playScene(*scene->create(engine)) ? kScenePlayed : kSceneFailed;
}

Common::Path sceneArchiveName(uint16 scene) {
  // The thousands give the letter and the next two digits the number; the last digit is dropped.
  // Scene 3040 gives RESOURCE.C04.
  return Common::format("RESOURCE.%c%02u", 'A' + scene / 1000 - 1, scene % 1000 / 10);
}

}  // namespace Kestravel
