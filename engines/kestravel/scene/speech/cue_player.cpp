#include "scene/speech/cue_player.h"

#include "scene/picture/scene_view.h"

namespace Kestravel {

void CuePlayer::start(const SceneTextStore &texts, SceneSpeechCue cue, const SubtitleStyle &style) {
  _style = style;
  _records.clear();
  _next = 0;
  for (uint16 i = 0; cue.valid() && i < cue.lines(); ++i) {
    Common::String text = texts.largeTextRecord(cue.textRecord + i);
    if (!text.empty()) _records.push_back({std::move(text), uint16(cue.voiceSample ? cue.voiceSample + i : 0)});
  }
  nextRecord();
}

void CuePlayer::advance(uint32 ms) {
  _current.advance(ms);
  if (!_current.active()) nextRecord();
}

void CuePlayer::nextRecord() {
  if (_next >= _records.size()) return stop();
  const Record &record = _records[_next++];
  _current.start(record.text, record.sample, _style, _view.x());
}

void CuePlayer::stop() {
  _current.stop();
  _records.clear();
}

}  // namespace Kestravel
