// What the inventory shows in place of the room (stills, Zuz's tape, the travel map), and what it calls its items.
#include "interface/inventory_media.h"

#include "core/engine.h"
#include "core/items.h"
#include "core/story_stages.h"
#include "interface/slice_clock.h"
#include "interface/travel_screen.h"
#include "scene/playable_scene.h"

namespace Kestravel {
namespace {

constexpr Rgb6 kViolet = {32, 0, 63}, kPink = {63, 40, 50}, kRed = {63, 0, 0}, kYellow = {63, 63, 0};

// The lines play in this order. `text` and `variant` choose the speech cue, and `colour` goes into
// the palette entry that all the lines share.
constexpr struct TapeLine {
  uint16 text;
  uint8 variant;
  Rgb6 colour;
} kTapeLines[] = {{231, 0, kViolet}, {81, 1, kPink}, {81, 2, kRed},    {81, 3, kPink}, {81, 4, kViolet},
                  {81, 5, kYellow},  {81, 6, kRed},  {81, 7, kYellow}, {81, 8, kRed}};

// While it lives, the room is silent and stands still, and the screen belongs to the player's picture.
class MediaScreen {
public:
  // The takeover is built in the initialiser list, so it is in force before the body changes the
  // view, the palette and the painted scene.
  MediaScreen(PlayableScene &scene, InventoryMediaPlayer &media) : _scene(scene), _media(media), _takeover(scene) {
    scene.speech().stop();
    scene.ambience().stopMusic();
    scene.ambience().stopSounds();
    scene.view().fixAt(0);
    scene.surfaces().palette() = media.palette();
    paint();
  }

  void showUntilDismissed() {
    while (awaitInput() == SkipKey::kNone) continue;
  }

  void playTape() {
    for (const TapeLine &line : kTapeLines)
      if (!playLine(line)) break;
    // Escape leaves the loop with a line still active, which has to be stopped before the room
    // comes back.
    _scene.speech().stop();
  }

private:
  // Returns false on Escape, which ends the whole tape; true means that the line ran out and the
  // next may start.
  bool playLine(const TapeLine &line) {
    constexpr Speaker kRecorder = {.anchor = {320, 100}};
    SpeechSlot &slot = _scene.speech().primary;
    _scene.surfaces().setColour(kSpeakerTextColour, line.colour);
    slot.start(_scene.text(), _scene.text().staticSpeechCue(line.text, line.variant),
               {.speaker = kRecorder, .colour = kSpeakerTextColour, .positioned = false});
    while (slot.active()) {
      const SkipKey key = awaitInput();
      if (key == SkipKey::kEscape) return false;
      // The lap is taken on a key press as well, so the reels keep turning and the next record
      // does not inherit the time already spent.
      const uint32 ms = _clock.lap();
      turnReels(ms);
      if (key == SkipKey::kAdvance)
        slot.nextRecord();
      else
        slot.advance(ms);
    }
    return true;
  }

  // A long slice may be worth several steps. Each is drawn in turn, as the next picture may build
  // on the last, and the counter goes back to 0 after `kTapeFrames - 1`.
  void turnReels(uint32 ms) {
    for (unsigned steps = _reelClock.consumeFrames(ms); steps > 0; --steps) {
      _media.drawZuzTapeFrame(_reelFrame);
      _reelFrame = (_reelFrame + 1) % InventoryMediaPlayer::kTapeFrames;
      paint();
    }
  }

  // Shows the picture for one slice. A click, a quit and a load count as Escape.
  SkipKey awaitInput() {
    // Works through the waiting events until one ends the wait or the queue is empty. The picture
    // is presented and the clock sleeps just in the second case, so a key is answered at once.
    for (Common::Event event;;) {
      const InputResult input = _scene.engine().nextInput(event, MainMenu::kLoads);
      if (input == InputResult::kUnwind || _scene.animationPlaybackShouldStop()) return SkipKey::kEscape;
      if (input == InputResult::kEmpty) break;
      if (input == InputResult::kMenuClosed) {
        // The menu has left its own colours behind, so the screen must set the palette anew.
        _scene.invalidatePresentationPalette();
      } else if (event.type == Common::EventType::kLeftButtonDown ||
                 event.type == Common::EventType::kRightButtonDown) {
        return SkipKey::kEscape;
      } else if (const SkipKey key = skipKeyOf(event); key != SkipKey::kNone) {
        return key;
      }
    }
    _scene.presentFrame();
    _clock.sleep();
    return SkipKey::kNone;
  }

  void paint() { _scene.surfaces().paintScene().copyFrom(_media.framebuffer(), 0, 0, kWholeScene); }

  PlayableScene &_scene;
  InventoryMediaPlayer &_media;
  FullscreenTakeover _takeover;
  Common::Interlude _interlude;
  SliceClock _clock;
  TimedAnimationChannel _reelClock{100};
  uint8 _reelFrame = 0;
};

// The row that names an item which the story has altered; 0 for all others.
uint8 alteredNameRow(const GameplayState &state, uint8 owner, uint8 item) {
  constexpr uint8 kAlteredWireRow = 114, kFirstDuzToolRow = 109, kFirstZuzToolRow = 35;
  const bool duz = owner == kOwnerDuz;
  if (duz && item == DuzItem::kWire && state.inventories[owner].artPage[item] == kAlteredWireArtPage)
    return kAlteredWireRow;

  const uint8 tool = state.flag(kMultiTool);
  const bool multiTool = duz ? item == DuzItem::kMultiTool : item == ZuzItem::kMultiTool;
  // Just the odd values up to `kLastTool` have a row of their own; an even value keeps the
  // ordinary name.
  if (!multiTool || tool % 2 == 0 || tool > kLastTool) return 0;
  // Halving drops the odd bit, so tool 1 gives the first row of the set, 109 or 35, and tool 3, if
  // `kLastTool` admits it, gives 110 or 36.
  return (duz ? kFirstDuzToolRow : kFirstZuzToolRow) + tool / 2;
}

}  // namespace

void PlayableScene::showTravelScreenViewer() {
  // A realtime line would otherwise talk on behind the viewer, which runs until it is closed.
  stopRealtimeSpeech();
  TravelScreen(engine()).showViewer();
  invalidatePresentationPalette();
}

bool PlayableScene::showInventoryMedia(InventoryMediaId id) {
  InventoryMediaPlayer media;
  if (!media.loadStill(id)) return false;
  // The temporary screen lasts until the end of this statement, and `media` outlives it, as it
  // must, because the screen keeps a reference to it.
  MediaScreen(*this, media).showUntilDismissed();
  return true;
}

bool PlayableScene::playZuzTapeRecording() {
  InventoryMediaPlayer media;
  // Checked before the screen is taken over, so a failed load leaves the room undisturbed and the
  // caller can act on the false.
  if (!media.loadZuzTape()) return false;
  MediaScreen(*this, media).playTape();
  return true;
}

Common::String PlayableScene::inventoryItemName(uint8 owner, uint8 item) const {
  // Only the character played in this room has names here; for any other owner the name is empty.
  if (owner != uint8(config().character)) return {};
  // An unaltered item asks for row 0, which must have no text, so that the empty result falls back
  // to the ordinary name below.
  const Common::String altered = _text.inventoryItemName(alteredNameRow(engine().gameState(), owner, item));
  return altered.empty() ? _text.inventoryItemName(item) : altered;
}

}  // namespace Kestravel
