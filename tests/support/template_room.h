// A room that belongs to no story, with real pictures, for the tests and benchmarks of the scene framework.
// It stands in the place of scene 3020, so that a game can be saved in it.
#pragma once

#include "interface/dialogue_menu.h"
#include "interface/hover_caption.h"
#include "scene/playable_scene.h"
#include "tests/support/first_game.h"

namespace Kestravel {

class TemplateRoom : public PlayableScene {
public:
  static constexpr uint16 kState = 3020, kNextState = 3030;
  static constexpr StoryFlag kSeen = kMaceRoomVisited, kKeyTaken = kMaceTaken;
  static constexpr uint8 kKeyItem = DuzItem::kMace;
  static constexpr uint8 kKeeper = 0;  // his layer and his speaker row; layers 1 to 9 are banners that wave
  static constexpr uint8 kLayers = 10;

  // Both clips show a red square of 20 pixels in `clipSquare(frame)`, which leaves a grey trail in the delta clip.
  enum Chunk : uint8 { kReachChunk = 15, kKeyChunk, kDeltaClipChunk, kStripClipChunk, kMissingChunk };
  static constexpr uint16 kClipFrames = 4;
  static constexpr Common::Rect clipSquare(int frame) { return {460 + 30 * frame, 260, 480 + 30 * frame, 280}; }

  static constexpr Common::Rect kPillar = {330, 110, 370, 380};  // hides whoever stands above its foot
  static constexpr Common::Rect kKey = {200, 250, 240, 270}, kDoor = {720, 130, 800, 320};
  static constexpr int kShadeX = 600;              // the floor is dark from here on
  static constexpr uint8 kFirstActorColour = 208;  // plus a SampleArt colour

  explicit TemplateRoom(FirstGame &game);  // puts its files into the game's data, and the game into its state

  bool playScript(std::function<void()> script);  // in place of the entry; then the room is left
  uint8 shownAt(Common::Point inRoom) const;      // on the screen

  void buildLook(SceneLook &look) override;
  void runCustomEntrySequence() override;
  void advanceCustomGameplayLoop(uint32 ms) override;
  void realtimeSpeechEnded(uint8 speechId, bool completed) override;
  void presentGameplayFrame(const SceneHoverCaption &caption, const GameplayPanelState &panel) override;
  void presentDialogueMenuFrame(const DialogueMenuState &menu) override;

  Common::String heard;  // "A1/0 " for the actor's "Line 1/0", "S1/0 " for a speaker's; "#7 " or "#7! " as a line ends
  SceneHoverCaption lastCaption;
  DialogueMenuState lastMenu;
  std::function<void()> onPass;

private:
  FirstGame &_game;
  std::function<void()> _script;
  std::array<SpeechOverlay, 2> _subtitles;
};

}  // namespace Kestravel
