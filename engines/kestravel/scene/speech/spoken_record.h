// One record of speech, in a room or a presentation: its voice, its subtitle, and how long it lasts.
#pragma once

#include "scene/scene_tables.h"
#include "scene/speech/subtitle_layout.h"
#include "sound/speech_player.h"

namespace Kestravel {

class KestravelEngine;

struct SubtitleStyle {
  Common::Point at;            // the voice comes from this x; in a presentation the point is on the screen
  Rgb6 colour = {63, 63, 63};  // what a presentation writes into the palette colour `index`; {}: that stays as it is
  uint8 index = 251;
  bool anchored = true;  // the block ends at the point; false: it begins there
  SpeechOverlayWrapStyle wrap = SpeechOverlayWrapStyle::kEdgeScaled;
  uint16 silentMillis = 1200, perLineMillis = 1100;  // a row without a voice: the larger of the two
  uint16 voicedMillis = 750;                         // a row with a voice: at least so long
  uint16 gapMillis = 0;                              // between two rows
  bool shown = true;
  bool positioned = true;  // false: the voice comes from the middle
  uint8 volume = 100;
};

// The player's options count here. "Speech only" hides a subtitle unless there is no voice to take its place, and a
// lower text speed gives a record that is not heard more time.
class SpokenRecord {
public:
  explicit SpokenRecord(KestravelEngine &engine);

  // Sample 0: none. True when a voice speaks it.
  bool start(const Common::String &text, uint16 sample, const SubtitleStyle &style, int viewX = 0);
  void advance(uint32 ms) { _millisLeft -= std::min(ms, _millisLeft); }
  bool active() const { return _millisLeft > 0 || _player.isPlaying(); }
  void stop();  // the subtitle stays until then

  const SpeechOverlay &subtitle() const { return _subtitle; }
  void setVolume(uint8 volume) { _player.setVolume(volume); }  // until the next record
  void setViewportPosition(int viewX) { _player.setViewportPosition(viewX); }

private:
  bool speak(uint16 sample, const SubtitleStyle &style, int viewX);
  void show(const Common::String &text, const SubtitleStyle &style, int viewX);
  uint32 readingMillis(uint32 atFullSpeed) const;

  KestravelEngine &_engine;
  SpeechPlayer _player;
  SpeechOverlay _subtitle;
  uint32 _millisLeft = 0;
};

}  // namespace Kestravel
