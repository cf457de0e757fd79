// One speech cue of a room on its way, record after record. Records without text are passed over.
#pragma once

#include "resources/scene_text_store.h"
#include "scene/speech/spoken_record.h"

namespace Kestravel {

class SceneView;

class CuePlayer {
public:
  CuePlayer(KestravelEngine &engine, const SceneView &view) : _view(view), _current(engine) {}

  void start(const SceneTextStore &texts, SceneSpeechCue cue, const SubtitleStyle &style);
  void advance(uint32 ms);
  void nextRecord();
  void stop();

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
};

}  // namespace Kestravel
