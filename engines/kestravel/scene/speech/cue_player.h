// One speech cue of a room on its way, record after record. Records without text are passed over.
#pragma once

#include "resources/scene_text_store.h"
#include "scene/speech/spoken_record.h"

namespace Kestravel {

class SceneView;

// A line that is in no cue. Its text stays as it is written while the voices of its pieces follow each other.
struct ComposedLine {
  Common::String text;
  Common::Array<uint16> voices;                      // at least one; those that cannot play are passed over
  uint16 silentMillis = 1200, perLineMillis = 1100;  // when none plays: the larger of the two
};

class CuePlayer {
public:
  CuePlayer(KestravelEngine &engine, const SceneView &view) : _view(view), _current(engine) {}

  void start(const SceneTextStore &texts, SceneSpeechCue cue, const SubtitleStyle &style);
  void start(const ComposedLine &line, const SubtitleStyle &style);
  void advance(uint32 ms);
  void nextRecord();
  void stop();
  void setVolume(uint8 volume) { _current.setVolume(_style.volume = volume); }  // for the rest of the cue

  bool active() const { return !_records.empty(); }
  const SpeechOverlay &overlay() const { return _current.subtitle(); }
  void setViewportPosition(int viewX) { _current.setViewportPosition(viewX); }

private:
  struct Record {
    Common::String text;
    uint16 sample;
  };

  const SceneView &_view;
  SpokenRecord _current;
  SubtitleStyle _style;
  Common::Array<Record> _records;
  size_t _next = 0;
  bool _composed = false, _heard = false;
};

}  // namespace Kestravel
