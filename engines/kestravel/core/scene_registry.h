// Which scene owns which values of the state word, and which scenes make up the opening.
#pragma once

#include <memory>
#include <span>

#include "host/common/types.h"

namespace Kestravel {

class KestravelEngine;

inline constexpr uint16 kEndOfGameState = 255;

struct GameScene {  // all that the registry knows of a scene
  virtual ~GameScene() = default;
  virtual bool play() = 0;
};
using SceneFactory = std::unique_ptr<GameScene> (*)(KestravelEngine &);

struct SceneDefinition {
  uint16 firstState, lastState;
  uint16 initialState;  // where a boot parameter starts the scene
  SceneFactory create;
};

struct OpeningScene {
  enum Editions : uint8 { kAllEditions, kNotInDemo, kSpanishDemoEnding };  // the last: by boot parameter, and alone
  uint16 number;
  Editions editions;
  SceneFactory create;
};

enum GameplaySceneRunResult : uint8 { kSceneNotFound, kScenePlayed, kSceneFailed };

std::span<const SceneDefinition> sceneDefinitions();
std::span<const OpeningScene> openingScenes();  // in the order they play

const SceneDefinition *findSceneDefinition(uint16 state);
bool isImplementedGameplayState(int state);  // the travel screen counts
bool isGameplayStateInScene(uint16 a, uint16 b);
int gameplaySceneNumberForState(uint16 state);  // -1 outside every scene
int gameplayStateForBootParam(int param);
GameplaySceneRunResult runGameplayScene(KestravelEngine &engine, uint16 state);

Common::Path sceneArchiveName(uint16 scene);  // 3070: "RESOURCE.C07"

}  // namespace Kestravel
