// The engine on the virtual system, with a scene that only writes down what the interface asks of it.
#pragma once

#include <gtest/gtest.h>

#include "interface/dialogue_menu.h"
#include "interface/hotspot_table.h"
#include "interface/hover_caption.h"
#include "interface/panel_art.h"
#include "tests/support/first_game.h"

namespace Kestravel {

using Log = Common::Array<Common::String>;

// A room whose view begins at x 100, with a lamp (item 1, default verb "look") and a wall (item 2).
struct FakeScene : GameplayLoopDelegate, DialogueMenuDelegate {
  // These are mouse positions on the screen, passed to the script unchanged. With viewX at 100,
  // the lamp's x 50 stands for x 150 in the room.
  static constexpr Common::Point kLamp = {50, 50}, kWall = {150, 50}, kFloor = {300, 200};

  FakeScene();

  const SceneHotspotTable &hotspots() const override { return table; }
  const Graphics::Surface &savedFramebuffer() const override { return mask; }
  uint16 viewportXOffset() const override { return viewX; }
  void advanceGameplayLoop(uint32 ms) override;
  void drawGameplayFrame() override {}
  void presentGameplayFrame(const SceneHoverCaption &shownCaption, const GameplayPanelState &shownPanel) override;
  void invalidatePresentationPalette() override { log.push_back("palette"); }
  bool shouldExitGameplayLoop() const override { return leaving; }

  Common::Path optionsMenuSoundBank0ArchiveName() const override { return "RESOURCE.S03"; }
  // The assignment yields 1, which converts to true, so one expression fills the out parameter and
  // also reports that there is a sample.
  bool optionsMenuSpeechPreviewSampleId(uint16 &sample) const override { return (sample = 1); }
  void suspendAudioForOptionsMenu() override { log.push_back("options"); }
  void refreshTranslatedText() override { log.push_back("translate"); }

  bool isInventoryPanelAvailable() const override { return hasInventory; }
  Common::String inventoryItemName(uint8, uint8 item) const override;
  void beginSharedInventorySpeechLine(uint16 text, uint8 variant) override;
  // Gives back the frame it was handed, so nothing in a test depends on chance.
  uint8 randomSharedInventorySpeechFrame(uint8 last) override { return last; }
  void playSharedInventorySound(uint16 sample) override { log.push_back(Common::format("sound %u", sample)); }
  void showTravelScreenViewer() override { log.push_back("map"); }
  bool showInventoryMedia(InventoryMediaId id) override { return show(Common::format("still %u", id)); }
  bool playZuzTapeRecording() override { return show("tape"); }
  // A test sets blocked to have the scene refuse the start of an inventory action.
  bool beginInventoryAction() override { return !blocked; }
  void handleLeftClick(const GameplayLoopCursorState &click) override { note("room", click); }
  void handleInventoryItemClick(const GameplayLoopCursorState &click) override { note("inventory", click); }
  void handleRightClick(const GameplayLoopCursorState &) override { log.push_back("right"); }

  // The variant is the index into choiceTexts, counted from 0, so a test has to fill that array
  // before a menu asks for its lines.
  Common::String dialogueMenuText(uint8, uint8 variant) const override { return choiceTexts.at(variant); }
  // While redirect is empty the player's choice stands; once it holds a number, that number
  // replaces any choice.
  uint8 redirectDialogueMenuChoice(uint8, uint8, uint8 choice) const override { return redirect.value_or(choice); }
  void advanceDialogueMenu(uint32 ms) override { millis += ms; }
  void drawDialogueMenuFrame() override {}
  // Keeps a copy of the last state shown, so a test can still read it after the menu has closed.
  void presentDialogueMenuFrame(const DialogueMenuState &shown) override { menu = shown; }

  bool show(const Common::String &what);
  void note(const char *where, const GameplayLoopCursorState &click);

  SceneHotspotTable table;
  Graphics::ManagedSurface mask;
  uint16 viewX = 100;
  bool leaving = false, blocked = false, hasInventory = true, hasMedia = true;
  Common::Array<Common::String> choiceTexts;
  std::optional<uint8> redirect;

  Log log;
  uint32 millis = 0, frames = 0;
  uint32 clickTakes = 0, arrivalTakes = 0;  // an action's time, which the scene lives through by itself
  // mutable lets a const query such as inventoryItemName() change this count.
  mutable uint32 namesAsked = 0;
  SceneHoverCaption caption;
  GameplayPanelState panel;
  DialogueMenuState menu;
  GameplayLoopCursorState lastClick;
};

enum class Ending { kQuit, kReturnToLauncher, kLoad };
// Tests loop over this list, so a new Ending has to be added here as well or it goes untried.
inline constexpr Ending kEndings[] = {Ending::kQuit, Ending::kReturnToLauncher, Ending::kLoad};

// Duz stands in scene 3020 with an empty inventory.
struct InterfaceRig {
  explicit InterfaceRig(const ADGameDescription &edition = FirstGame::kEnglish) : game(edition) {
    state.mainFlowState = 3020;
  }

  void hold(std::initializer_list<uint8> items);
  // The three mouse helpers return the script, so further steps can be chained. Steps queue up and
  // play once the engine runs, which is why tests write them before they start a menu.
  HostScript &move(Common::Point to) { return script.move(to.x, to.y); }
  HostScript &click(Common::Point at) { return script.click(at.x, at.y); }
  HostScript &rightClick(Common::Point at) { return script.rightClick(at.x, at.y); }
  void clickWithoutReading(Common::Point at) {
    // Five presses, 200 apart, fall within the first 1000 after the step before, and no release is
    // sent between them. They stand for a player who hammers the button before the question can be
    // read.
    for (int click = 0; click < 5; ++click)
      script.wait(200).send({.type = Common::EventType::kLeftButtonDown, .mouse = at});
  }
  void end(Ending ending);

  // Members are initialised in the order of their declaration, and each reference comes from a
  // member above it: engine from game.prepare(), script from system, state from engine. Moving
  // game down, or state above engine, would read something not yet made.
  FirstGame game;
  VirtualSystem &system = game.system();
  KestravelEngine &engine = game.prepare();
  HostScript &script = system.script();
  GameplayState &state = engine.gameState();
  FakeScene scene;
};

}  // namespace Kestravel
