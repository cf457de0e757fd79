// The fixture of all tests of the first game: its sample data, a virtual system and the engine.
//
//   FirstGame game;
//   game.beginAs(kOwnerDuz);
//   game.untilIdle().click(300, 420).wait(3000);
//   game.stop();
//   ASSERT_TRUE(game.play(3020));
#pragma once

#include <utility>

#include "core/engine.h"
#include "core/meta_engine.h"
#include "core/scene_registry.h"
#include "host/system/virtual_system.h"
#include "tests/support/sample_game.h"

class FirstGame {
public:
  static constexpr ADGameDescription kEnglish = {"kestravel", "", Common::Language::kEnglish,
                                                 Common::Platform::kWindows, 0};
  // Only this one loads the translation pack, with English and Italian.
  static constexpr ADGameDescription kSpanish = {"kestravel", "", Common::Language::kSpanish,
                                                 Common::Platform::kWindows, 0};
  static constexpr ADGameDescription kDemo = {"kestravel", "", Common::Language::kEnglish, Common::Platform::kWindows,
                                              kDemoFlag};
  static constexpr ADGameDescription kItalianDemo = {"kestravel", "", Common::Language::kItalian,
                                                     Common::Platform::kWindows, kDemoFlag};
  static constexpr ADGameDescription kSpanishDosDemo = {"kestravel", "", Common::Language::kSpanish,
                                                        Common::Platform::kDOS, kDemoFlag};

  explicit FirstGame(const ADGameDescription &edition = kEnglish, SampleGame::Look look = SampleGame::Look::kPlain);
  ~FirstGame();  // fails the test for every warning that was not taken

  SampleGame &data() { return *_data; }
  VirtualSystem &system() { return _system; }
  Common::ConfigManager &config() { return _system.config(); }
  HostScript &script() { return _system.script(); }
  Kestravel::KestravelEngine &engine() { return static_cast<Kestravel::KestravelEngine &>(_runner.getEngine()); }
  Kestravel::GameplayState &state() { return engine().gameState(); }
  Common::Array<Common::String> takeWarnings() { return std::exchange(_system.warnings, {}); }

  // Before playing: change data and settings first.
  Kestravel::KestravelEngine &prepare();  // screen, font and texts, for a test without a scene
  void beginAs(uint8 owner);              // with the starting items and the inventory tables

  // These return when the scene or the game has ended; the script is the player meanwhile.
  bool play(uint16 stateWord);  // one scene; a game loaded in it is in place afterwards
  bool play(Kestravel::GameScene &scene);
  Common::Error run() { return _runner.run(); }  // as the program does

  // Steps of the script.
  HostScript &untilIdle();  // the player has the cursor
  HostScript &stop();       // ends the scene with the state as it is then; unlike after a quit, another can be played

  template <class Scene>
  Scene &scene() {  // the one being played
    return dynamic_cast<Scene &>(*engine().scene());
  }

private:
  std::shared_ptr<SampleGame> _data;
  VirtualSystem _system;
  Kestravel::KestravelMetaEngine _metaEngine;
  GameRunner _runner;
  bool _prepared = false;
};
