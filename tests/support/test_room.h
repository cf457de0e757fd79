// A room of the second game without any content: the test says what happens in it.
#pragma once

#include "velmora/scene/rooms.h"
#include "velmora/scene/scene.h"
#include "velmora/state/save_state.h"

namespace Kestravel::Velmora {

// Works in two directions. What the engine calls is added to `history` as words, each with a space
// after it, so entering and starting reads "enter start ". What the room pretends to be doing is
// set by the test, through the public flags and leave().
class TestRoom final : public VelmoraScene {
public:
  static const VelmoraRoomEntry kEntry;
  static constexpr uint16 kColour = 0x07E0;

  // While a file of this name exists, the room cannot be loaded.
  static Common::Path obstacle(uint16 room) { return Common::format("BROKEN.%u", room); }

  TestRoom(VelmoraAudio &sounds, VelmoraInventory &, const VelmoraStrings &, VelmoraSaveState &state)
      : VelmoraScene(state), audio(sounds) {}

  void leave(const Transition &transition) { _transition = transition; }

  // Looks for the file at each call, so a test can make loading fail and then succeed by removing
  // it.
  bool load(uint16 room) override { return !Common::File::exists(obstacle(room)); }
  void start(uint32) override { history += "start "; }
  void resume() override { history += "resume "; }
  bool restoreState(uint32 now, bool entering) override;
  void update(uint32, int scroll, bool) override { scrolling = scroll; }
  void draw(DrawTarget screen) override { screen.fillRect(kVelmoraViewport, kColour); }

  uint8 hotspotAt(Common::Point) const override { return 0; }
  Common::U32String hotspotName(uint8) const override { return {}; }
  void click(Common::Point, VelmoraVerb verb, uint8) override {
    history += verb == VelmoraVerb::kUse ? "use " : "look ";
  }
  Common::U32String subtitle() const override { return {}; }
  void skipSpeech() override { history += "skipSpeech "; }
  void skipVideo() override { history += "skipVideo "; }

  // A transition counts as soon as its room is not 0, so leave() alone makes the room busy and,
  // through canSave(), blocks saving.
  bool busy() const override { return scenePlays || filmPlays || _transition.room; }
  bool speaking() const override { return false; }
  bool playingVideo() const override { return filmPlays; }
  bool canSave() const override { return !busy(); }
  bool escaped() const override { return chapterOver; }

  VelmoraAudio &audio;
  Common::String history;  // what the engine has called
  int scrolling = 0;
  bool scenePlays = false, filmPlays = false, chapterOver = false;
};

}  // namespace Kestravel::Velmora
