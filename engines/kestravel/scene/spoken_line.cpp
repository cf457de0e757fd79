#include "scene/spoken_line.h"

#include "core/engine.h"
#include "graphics/font.h"
#include "scene/scene_view.h"

namespace Kestravel {

constexpr uint32 kShortestSilentMillis = 1200, kMillisPerLine = 1100;

SpokenLine::SpokenLine(KestravelEngine &engine, const SceneView &view)
    : _engine(engine), _view(view), _voice(engine.getLanguage(), engine.hasSpeechData()) {}

void SpokenLine::start(const SceneTextStore &texts, SceneSpeechCue cue, const Style &style) {
  _style = style;
  _records.clear();
  _next = 0;
  for (uint16 i = 0; cue.valid() && i < cue.lines(); ++i) {
    Common::String text = texts.largeTextRecord(cue.textRecord + i);
    if (!text.empty()) _records.push_back({std::move(text), uint16(cue.voiceSample ? cue.voiceSample + i : 0)});
  }
  nextRecord();
}

void SpokenLine::advance(uint32 ms) {
  _millisLeft -= std::min(ms, _millisLeft);
  if (active() && _millisLeft == 0 && !_voice.isPlaying()) nextRecord();
}

void SpokenLine::nextRecord() {
  if (_next >= _records.size()) return stop();
  const Record &record = _records[_next++];
  show(record.text);
  _millisLeft = speak(record.sample) ? std::max(_voice.lastSampleDurationMillis(), kShortestVoicedMillis)
                                     : std::max<uint32>(kShortestSilentMillis, kMillisPerLine * _overlay.lines.size());
}

void SpokenLine::stop() {
  _voice.stop();
  _overlay.hide();
  _records.clear();
}

void SpokenLine::show(const Common::String &text) {
  _overlay.colour = _style.colour;
  _overlay.lines = wrapSpeechOverlayText(text, _style.anchor.x - _view.x());
  layoutSpeechOverlay(_overlay, speechOverlayWidth(_overlay, _engine.font()), _style.anchor, _view.x());
}

bool SpokenLine::speak(uint16 sample) {
  _voice.stop();
  if (sample == 0) return false;
  return _style.positioned ? _voice.playSampleAt(sample, _style.anchor.x, _view.x(), _style.volume)
                           : _voice.playSample(sample, _style.volume);
}

}  // namespace Kestravel
