// The game's own menu: saving and loading, sound, text and language.
#pragma once

#include "core/story_flags.h"
#include "interface/delegates.h"
#include "interface/menu_screen.h"
#include "sound/sound_bank_player.h"
#include "sound/speech_player.h"

namespace Kestravel {

// Declares the state that one open menu keeps between events: the entry under the cursor, the
// entry being dragged, whether it is still open, and a sound test in progress. Event handling
// changes that state, while the const queries and drawing helpers read it. Entries are passed by
// pointer or reference, since their layout is not known here.
struct OptionsEntry;

class OptionsMenu {
public:
  OptionsMenu(KestravelEngine &engine, GameplayLoopDelegate &scene);

  void run();

private:
  void handle(const Common::Event &event);
  void press(const OptionsEntry &entry);
  void drag(const OptionsEntry &bar);
  void setOption(StoryFlag option, uint8 value);
  void playTestSound();
  void stopTest();

  bool isShown(const OptionsEntry &entry) const;
  bool isEnabled(const OptionsEntry &entry) const;
  bool isOn(const OptionsEntry &entry) const;
  const OptionsEntry *entryUnderCursor() const;
  const OptionsEntry *answerByKey(const Common::Event &event) const;  // to "Are you sure?"

  void draw();
  void drawButton(Graphics::Surface &picture, const OptionsEntry &entry) const;
  void drawBar(Graphics::Surface &picture, const OptionsEntry &entry) const;
  byte labelColour(const OptionsEntry &entry) const;

  KestravelEngine &_engine;
  GameplayLoopDelegate &_scene;
  MenuScreen _screen;
  // Null means no entry, so test before use. The class declares no destructor and does not free
  // them.
  const OptionsEntry *_hovered = nullptr, *_dragged = nullptr;
  bool _open = true, _asksToQuit = false, _languageChanged = false;

  bool _testing = false, _testsSpeech = false;
  SoundBank0Player _testEffect;
  SpeechPlayer _testSpeech;
};

}  // namespace Kestravel
