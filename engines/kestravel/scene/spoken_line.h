// One speech cue on its way: record after record as a subtitle with its voice, each for as long as it takes.
#pragma once

#include "resources/scene_text_store.h"
#include "scene/speech_overlay.h"
#include "sound/speech_player.h"

namespace Kestravel {

class KestravelEngine;
class SceneView;

inline constexpr uint32 kShortestVoicedMillis = 750;

class SpokenLine {
public:
  struct Style {
    Common::Point anchor;  // the subtitle ends at this row, and the voice comes from this x
    uint8 colour = 0, volume = 100;
    bool positioned = true;  // false: the voice comes from the middle
  };

  SpokenLine(KestravelEngine &engine, const SceneView &view);

  void start(const SceneTextStore &texts, SceneSpeechCue cue, const Style &style);
  void advance(uint32 ms);
  void nextRecord();
  void stop();

  bool active() const { return _overlay.shown(); }
  const SpeechOverlay &overlay() const { return _overlay; }
  SpeechPlayer &voice() { return _voice; }

private:
  struct Record {
    Common::String text;
    uint16 sample;
  };

  void show(const Common::String &text);
  bool speak(uint16 sample);

  KestravelEngine &_engine;
  const SceneView &_view;
  SpeechPlayer _voice;
  SpeechOverlay _overlay;
  Style _style;
  Common::Array<Record> _records;
  size_t _next = 0;
  uint32 _millisLeft = 0;
};

}  // namespace Kestravel
