/*
 * Starts a record's voice, decides whether its text is shown, and sets the least time it stays. A
 * voice that outlasts that time keeps the record active. Each start stops the record before it,
 * and the subtitle is laid out only after the voice has been tried.
 */
#include "scene/speech/spoken_record.h"

#include "core/engine.h"
#include "resources/font.h"

namespace Kestravel {

constexpr uint32 kSlowestTextStretch = 3;

SpokenRecord::SpokenRecord(KestravelEngine &engine)
    : _engine(engine), _player(engine.getLanguage(), engine.hasSpeechData()) {}

bool SpokenRecord::start(const Common::String &text, uint16 sample, const SubtitleStyle &style, int viewX) {
  stop();
  const bool voiced = speak(sample, style, viewX);
  if (style.shown && (!voiced || _engine.subtitlesEnabled())) show(text, style, viewX);
  // Comes after show, whose lines are counted: with the default style two silent lines last 2200
  // ms, one lasts 1200.
  _millisLeft = voiced ? std::max<uint32>(_player.lastSampleDurationMillis(), style.voicedMillis)
                       : std::max<uint32>(style.silentMillis, style.perLineMillis * _subtitle.lines.size());
  if (!voiced || _engine.gameState().flag(kTextMode) == kSubtitlesOnly) _millisLeft = readingMillis(_millisLeft);
  return voiced;
}

void SpokenRecord::stop() {
  _player.stop();
  _subtitle.hide();
  _millisLeft = 0;
}

bool SpokenRecord::speak(uint16 sample, const SubtitleStyle &style, int viewX) {
  if (sample == 0) return false;
  return style.positioned ? _player.playSampleAt(sample, style.at.x, viewX, style.volume)
                          : _player.playSample(sample, style.volume);
}

void SpokenRecord::show(const Common::String &text, const SubtitleStyle &style, int viewX) {
  _subtitle = {style.index, style.at.x, style.at.y, wrapSpeechOverlayText(text, style.at.x - viewX, style.wrap)};
  if (style.anchored) layoutSpeechOverlay(_subtitle, speechOverlayWidth(_subtitle, _engine.font()), style.at, viewX);
}

uint32 SpokenRecord::readingMillis(uint32 atFullSpeed) const {
  // Levels above the maximum are capped so the subtraction cannot wrap. 1200 ms stay 1200 at the
  // top level and become 3600 at level 0.
  const uint32 slowness = kMaxOptionLevel - std::min<uint32>(_engine.gameState().flag(kTextSpeed), kMaxOptionLevel);
  return atFullSpeed + atFullSpeed * (kSlowestTextStretch - 1) * slowness / kMaxOptionLevel;
}

}  // namespace Kestravel
