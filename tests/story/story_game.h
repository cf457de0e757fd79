// The fixture of all story tests: a new game that stands before one scene, and a player for it.
//
//   StoryGame game(7061);
//   game.given({with(kPunch)});
//   game.arrive();
//   game.act(316).until([&] { return game.itemOn(8) == 8; });
//   game.visit();
#pragma once

#include <gtest/gtest.h>

#include "scene/playable_scene.h"
#include "scene/presentation/presentation_scene.h"
#include "tests/story/story_facts.h"
#include "tests/support/screen_probe.h"
#include "tests/support/story_player.h"

namespace Kestravel {

class StoryGame : public FirstGame {
public:
  static constexpr int kSaveSlot = 1;

  // A state of the registry, or the number of an opening scene. From 9000 on nobody holds any items.
  explicit StoryGame(uint16 stateWord, Edition edition = Edition::kFull);

  void given(const Common::Array<Fact> &facts);  // before playing
  void putSpotInRegion(uint8 spot, uint8 region);

  // ---- Playing. These return when the scene or the game has ended; the script is the player meanwhile.

  bool play();
  void visit();           // stops after the script's last step, which must be reached
  uint32 millisToPlay();  // the scene must end by itself, or by the script
  void boot();            // the whole program from this scene on; quits after the last step, which must be reached

  // ---- Steps of the script

  HostScript &arrive();  // skips the entry and cancels its menus, until the player has the cursor
  // As a click on something that the actor is standing at; `used` alone is a click in the inventory.
  HostScript &act(uint16 handler, uint8 clicked = 0, uint8 used = 0);
  // Until the player has his turn. Menus are answered with the lines of these variants, then cancelled.
  HostScript &watch(Common::Array<uint8> picks = {});
  HostScript &at(uint32 ms, std::function<void()> check);  // this long after the start of the scene
  HostScript &save();                                      // these two under `boot`
  HostScript &loadAndCompare();                            // the first turn must find everything as it was saved

  // ---- What is there now. The scene of `play` can still be asked when it has ended.

  PlayableScene &room() { return dynamic_cast<PlayableScene &>(*currentScene()); }
  PresentationScene &presentation() { return dynamic_cast<PresentationScene &>(*currentScene()); }
  int frame(unsigned layer) { return room().layers().layerFrame(layer); }
  Common::Point place() { return {room().actorPose().x, room().actorPose().y}; }
  Common::Point pointOn(uint8 spot);  // a spot is one of the sample room's boxes
  int itemOn(uint8 spot);
  bool isFloor(uint8 spot);

  StoryPlayer player{*this};  // for steps with mouse and keys
  bool escapes = false;       // `watch` presses Escape wherever that cuts something short
  Common::String said;        // what `watch` saw: "3/1" a line, "s45/0" a static one, "[2 3]" a menu's choices
  size_t picked = 0;          // lines that `watch` has chosen

private:
  GameScene *currentScene() { return engine().scene() ? engine().scene() : _scene.get(); }
  PlayableScene *currentRoom() { return dynamic_cast<PlayableScene *>(currentScene()); }
  const DialogueMenuState *menu() { return currentRoom() ? room().dialogueMenuOnScreen() : nullptr; }
  bool hasTurn();

  void pointAt(uint8 clicked, uint8 used);
  void listen();
  void hear(Common::String &last, const SpeechOverlay &subtitle);
  void note(const Common::String &text) { said += (said.empty() ? "" : " ") + text; }
  void pressEscape();
  void choose(Common::Array<uint8> &picks);

  const uint16 _stateWord;
  std::unique_ptr<GameScene> _scene;
  uint32 _startedAt = 0, _escapedAt = 0;
  Common::String _actorsLine, _othersLine;
  std::unique_ptr<GameplayState> _saved;
  SceneActorPose _savedPose;
  uint16 _savedView = 0;
};

}  // namespace Kestravel
