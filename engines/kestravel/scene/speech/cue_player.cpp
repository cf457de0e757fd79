/*
 * Plays the records of a cue, or the pieces of a composed line, one after another on a single
 * SpokenRecord. Both starts fill the list and call nextRecord, as advance does once a record is
 * over. An empty list marks the player as idle.
 */
#include "scene/speech/cue_player.h"

#include "scene/picture/scene_view.h"

namespace Kestravel {

void CuePlayer::start(const SceneTextStore &texts, SceneSpeechCue cue, const SubtitleStyle &style) {
  _style = style;
  _records.clear();
  _next = 0;
  _composed = false;
  for (uint16 i = 0; cue.valid() && i < cue.lines(); ++i) {
    Common::String text = texts.largeTextRecord(cue.textRecord + i);
    // A skipped empty text still uses up its voice number: with voiceSample 40 the third record
    // keeps 42.
    if (!text.empty()) _records.push_back({std::move(text), uint16(cue.voiceSample ? cue.voiceSample + i : 0)});
  }
  nextRecord();
}

void CuePlayer::start(const ComposedLine &line, const SubtitleStyle &style) {
  constexpr uint16 kShortestPieceMillis = 250;
  _style = style;
  _style.wrap = SpeechOverlayWrapStyle::kAsWritten;
  _style.silentMillis = line.silentMillis;
  _style.perLineMillis = line.perLineMillis;
  _style.voicedMillis = kShortestPieceMillis;
  _records.clear();
  _next = 0;
  _composed = true;
  _heard = false;
  for (uint16 voice : line.voices) _records.push_back({line.text, voice});
  nextRecord();
}

void CuePlayer::advance(uint32 ms) {
  _current.advance(ms);
  if (!_current.active()) nextRecord();
}

void CuePlayer::nextRecord() {
  while (_next < _records.size()) {
    const Record &record = _records[_next++];
    const bool voiced = _current.start(record.text, record.sample, _style, _view.x());
    _heard |= voiced;
    // If no piece was heard, the last stays on unvoiced so the text can be read.
    const bool lastChanceToRead = _next == _records.size() && !_heard;
    if (voiced || !_composed || lastChanceToRead) return;
  }
  stop();
}

void CuePlayer::stop() {
  _current.stop();
  _records.clear();
}

}  // namespace Kestravel
