// All that the gameplay loop and the menus know of a scene.
#pragma once

#include "host/common/types.h"
#include "interface/verbs.h"

namespace Graphics {
struct Surface;
}

namespace Kestravel {

class SceneHotspotTable;
class SceneHoverCaption;
struct DialogueMenuState;
struct GameplayPanelState;
enum InventoryMediaId : uint8;

inline constexpr uint16 kInventorySound = 1;  // an item changes hands

struct GameplayLoopCursorState {
  uint16 screenX = 0, screenY = 0;
  uint16 sceneX = 0, sceneY = 0;
  uint8 strip = kWalk;           // the verb of this click
  uint8 requestedStrip = kWalk;  // the default verb of the item under the cursor
  uint8 item = 0;                // a scene item, or the inventory item of an inventory click
  uint8 owner = 0;               // inventory clicks only
  uint16 handler = 0;            // inventory clicks only
  uint8 relationMode = kNoRelation;
  uint8 relationItem = 0;  // the first item of the relation
  bool fromInventory = false;

  bool relationActive() const { return relationMode != kNoRelation && relationItem != 0; }
};

class GameplayLoopDelegate {
public:
  virtual ~GameplayLoopDelegate() = default;

  virtual const SceneHotspotTable &hotspots() const = 0;
  virtual const Graphics::Surface &savedFramebuffer() const = 0;  // the hotspot mask
  virtual uint16 viewportXOffset() const = 0;
  virtual uint16 viewportYOffset() const { return 0; }

  virtual void prepareGameplayLoop() {}
  virtual void advanceGameplayLoop(uint32 ms) = 0;
  virtual void drawGameplayFrame() = 0;
  virtual void presentGameplayFrame(const SceneHoverCaption &caption, const GameplayPanelState &panel) = 0;
  virtual void invalidatePresentationPalette() {}  // something else has used the screen
  virtual bool shouldExitGameplayLoop() const { return false; }

  virtual void prepareOptionsMenuPalette(Common::Array<byte> &palette) { palette.clear(); }
  virtual Common::Path optionsMenuSoundBank0ArchiveName() const { return {}; }
  virtual bool optionsMenuSpeechPreviewSampleId(uint16 &sample) const {
    sample = 0;
    return false;
  }
  virtual void suspendAudioForOptionsMenu() {}
  virtual void refreshTranslatedText() {}

  virtual bool isInventoryPanelAvailable() const { return true; }
  virtual Common::String inventoryItemName(uint8 /*owner*/, uint8 /*item*/) const { return {}; }
  virtual void beginSharedInventorySpeechLine(uint16 /*text*/, uint8 /*variant*/) {}
  virtual uint8 randomSharedInventorySpeechFrame(uint8 /*last*/) { return 0; }
  virtual void playSharedInventorySound(uint16 /*sample*/) {}
  virtual void showTravelScreenViewer() {}
  virtual bool showInventoryMedia(InventoryMediaId) { return false; }
  virtual bool playZuzTapeRecording() { return false; }

  // False while input is blocked. Otherwise a walk of the player's is cancelled, so that the actor can speak.
  virtual bool beginInventoryAction() = 0;
  virtual void endInventoryAction() {}  // a key that cut it short must not cut the next script short too
  virtual void handleLeftClick(const GameplayLoopCursorState &) {}
  virtual void handleInventoryItemClick(const GameplayLoopCursorState &) {}
  virtual void handleRightClick(const GameplayLoopCursorState &) {}
};

class DialogueMenuDelegate {
public:
  virtual ~DialogueMenuDelegate() = default;

  virtual Common::String dialogueMenuText(uint8 group, uint8 variant) const = 0;
  virtual uint8 redirectDialogueMenuChoice(uint8 /*level*/, uint8 /*menu*/, uint8 choice) const { return choice; }
  virtual void advanceDialogueMenu(uint32 ms) = 0;
  virtual void drawDialogueMenuFrame() = 0;
  virtual void presentDialogueMenuFrame(const DialogueMenuState &menu) = 0;
};

}  // namespace Kestravel
