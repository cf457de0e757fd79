/*
 * Ties a spoken line to the mouth of the layer that talks. A start stores the turn and runs the
 * line, advance watches for its end, and end frees the slot and tells the listener whether the
 * line was completed. Mouths run on a clock of their own through advanceMouth. SceneSpeech drives
 * two such slots.
 */
#include "scene/speech/speech_slots.h"

namespace Kestravel {

SpeechSlot::SpeechSlot(KestravelEngine &engine, const SceneView &view, SceneLayerStack &layers, Listener ended)
    : _layers(layers), _ended(std::move(ended)), _line(engine, view) {}

void SpeechSlot::start(const SceneTextStore &texts, SceneSpeechCue cue, const Turn &turn) {
  _line.start(texts, cue, begin(turn));
  advance(0);
}

void SpeechSlot::start(const ComposedLine &line, const Turn &turn) {
  _line.start(line, begin(turn));
  advance(0);
}

SubtitleStyle SpeechSlot::begin(const Turn &turn) {
  // moveMouth reads the layer from _turn, so the turn must be stored first.
  _turn = turn;
  _mouthClock = {turn.speaker.millis};
  moveMouth(turn.speaker.restFrame);
  return {
      .at = turn.speaker.anchor, .index = turn.colour, .positioned = turn.positioned, .volume = turn.speaker.volume};
}

void SpeechSlot::advance(uint32 ms) {
  if (!_turn) return;
  _line.advance(ms);
  if (!_line.active()) end(true);
}

void SpeechSlot::advanceMouth(uint32 ms, Common::RandomSource &random) {
  if (!_turn) return;
  for (unsigned steps = _mouthClock.consumeFrames(ms); steps > 0; --steps)
    moveMouth(pickOther(random, _turn->speaker.restFrame, _turn->speaker.frames, _mouth));
}

void SpeechSlot::nextRecord() {
  _line.nextRecord();
  // After the last record this ends the turn, as completed.
  advance(0);
}

void SpeechSlot::stop() {
  _line.stop();
  if (_turn) end(false);
}

void SpeechSlot::moveMouth(uint8 frame) {
  _mouth = frame;
  if (_turn->speaker.layer != Speaker().layer) _layers.setLayerFrame(_turn->speaker.layer, frame);
}

// The listener may start the next line in this slot.
void SpeechSlot::end(bool completed) {
  // A copy, because reset destroys the original before the listener gets it. The slot has to be
  // free by then: a reset after the call would wipe out a line the listener started.
  const Turn turn = *_turn;
  moveMouth(turn.speaker.restFrame);
  _turn.reset();
  _ended(turn, completed);
}

SceneSpeech::SceneSpeech(KestravelEngine &engine, const SceneView &view, SceneLayerStack &layers,
                         std::span<const Speaker> speakerRows, const SpeechSlot::Listener &ended)
    : secondary(engine, view, layers, ended),
      primary(engine, view, layers, ended),
      speakers(speakerRows.begin(), speakerRows.end()) {}

SpeechSlot *SceneSpeech::realtimeSlot() {
  if (secondary.realtime()) return &secondary;
  return primary.realtime() ? &primary : nullptr;
}

void SceneSpeech::advance(uint32 ms) {
  // A line that the end of another one starts has its time still before it.
  const bool primaryWasActive = primary.active();
  secondary.advance(ms);
  // The other way round needs no check: the secondary slot has had its time before a primary line
  // ends here.
  if (primaryWasActive) primary.advance(ms);
}

void SceneSpeech::stop() {
  secondary.stop();
  primary.stop();
}

void SceneSpeech::setViewportPosition(int viewX) {
  secondary.setViewportPosition(viewX);
  primary.setViewportPosition(viewX);
}

}  // namespace Kestravel
