/*
 * Collects the records of a cue and runs them one by one; advance() goes on to the next as soon as
 * the current one is no longer active.
 */
#include "scene/spoken_line.h"

#include "scene/scene_view.h"

namespace Kestravel {

void SpokenLine::start(const SceneTextStore &texts, SceneSpeechCue cue, const SubtitleStyle &style) {
  _style = style;
  _records.clear();
  _next = 0;
  for (uint16 i = 0; cue.valid() && i < cue.lines(); ++i) {
    // An empty record is skipped but keeps its sample number: voice 50 with an empty second record
    // gives 50 and 52.
    Common::String text = texts.largeTextRecord(cue.textRecord + i);
    if (!text.empty()) _records.push_back({std::move(text), uint16(cue.voiceSample ? cue.voiceSample + i : 0)});
  }
  nextRecord();
}

void SpokenLine::advance(uint32 ms) {
  _current.advance(ms);
  if (!_current.active()) nextRecord();
}

void SpokenLine::nextRecord() {
  if (_next >= _records.size()) return stop();
  const Record &record = _records[_next++];
  _current.start(record.text, record.sample, _style, _view.x());
}

void SpokenLine::stop() {
  _current.stop();
  _records.clear();
}

}  // namespace Kestravel
