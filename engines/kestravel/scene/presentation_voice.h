// One row of speech in a presentation: its voice, its subtitle, and how long it lasts.
#pragma once

#include "resources/scene_text_store.h"
#include "scene/scene_tables.h"
#include "scene/speech_overlay.h"
#include "sound/speech_player.h"

namespace Kestravel {

class KestravelEngine;

struct SubtitleStyle {
  Common::Point at;            // on the screen; the voice comes from this x
  Rgb6 colour = {63, 63, 63};  // written into the palette colour `index`; {}: that stays as it is
  uint8 index = 251;
  bool anchored = true;  // the block ends at the point; false: it begins there
  SpeechOverlayWrapStyle wrap = SpeechOverlayWrapStyle::kEdgeScaled;
  uint16 silentMillis = 1200, perLineMillis = 1100;  // a row without a voice: the larger of the two
  uint16 gapMillis = 0;                              // between two rows
  bool shown = true;
  bool positioned = true;  // false: the voice comes from the middle
};

class PresentationVoice {
public:
  explicit PresentationVoice(KestravelEngine &engine);

  // Only a subtitle that is shown writes its colour into `palette`.
  void start(const SceneTextStore &texts, SceneSpeechCue cue, uint8 row, const SubtitleStyle &style,
             std::span<uint8> palette);
  void advance(uint32 ms) { _millisLeft -= std::min(ms, _millisLeft); }
  bool active() const { return _millisLeft > 0 || _player.isPlaying(); }
  void stop();  // the subtitle stays until then

  const SpeechOverlay &subtitle() const { return _subtitle; }
  void draw(Graphics::Surface &screen) const;

private:
  void show(const Common::String &text, const SubtitleStyle &style);
  bool speak(uint16 sample, const SubtitleStyle &style);

  KestravelEngine &_engine;
  SpeechPlayer _player;
  SpeechOverlay _subtitle;
  uint32 _millisLeft = 0;
};

}  // namespace Kestravel
