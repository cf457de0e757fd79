/*
 * Starts a row of speech by showing its subtitle, playing its sample and setting a countdown. The
 * owner calls advance() to run the countdown down; the row stays active while either it or the
 * player is still going. The subtitle outlasts both, until stop() or the next start().
 */
#include "scene/presentation_voice.h"

#include "core/engine.h"
#include "scene/palette_effects.h"
#include "scene/spoken_line.h"

namespace Kestravel {

PresentationVoice::PresentationVoice(KestravelEngine &engine)
    : _engine(engine), _player(engine.getLanguage(), engine.hasSpeechData()) {}

void PresentationVoice::start(const SceneTextStore &texts, SceneSpeechCue cue, uint8 row, const SubtitleStyle &style,
                              std::span<uint8> palette) {
  stop();
  if (style.shown && _engine.subtitlesEnabled()) show(texts.largeTextRecord(cue.textRecord + row), style);
  // An all-zero colour means that the palette entry is left alone.
  if (_subtitle.shown() && style.colour != Rgb6{}) setPaletteColour(palette, style.index, style.colour);

  if (cue.voiceSample != 0 && speak(cue.voiceSample + row, style))
    _millisLeft = std::max(_player.lastSampleDurationMillis(), kShortestVoicedMillis);
  else
    _millisLeft = std::max<uint32>(style.silentMillis, style.perLineMillis * _subtitle.lines.size());
}

void PresentationVoice::stop() {
  _player.stop();
  _subtitle.hide();
  _millisLeft = 0;
}

void PresentationVoice::draw(Graphics::Surface &screen) const {
  drawSpeechOverlayText(_subtitle, _engine.font(), screen, 0);
}

void PresentationVoice::show(const Common::String &text, const SubtitleStyle &style) {
  // Without a font the subtitle stays hidden, as stop() left it.
  if (!_engine.font().isLoaded()) return;
  _subtitle = {style.index, style.at.x, style.at.y, wrapSpeechOverlayText(text, style.at.x, style.wrap)};
  if (style.anchored) layoutSpeechOverlay(_subtitle, speechOverlayWidth(_subtitle, _engine.font()), style.at, 0);
}

bool PresentationVoice::speak(uint16 sample, const SubtitleStyle &style) {
  return style.positioned ? _player.playSampleAt(sample, style.at.x, 0) : _player.playSample(sample);
}

}  // namespace Kestravel
