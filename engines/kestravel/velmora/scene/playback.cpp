/*
 * Describes an animation as layers and events, and plays it by the clock. RoomAnimation::start()
 * takes the description and hands it back for the caller to complete; advance() then moves through
 * the positions and returns the steps due, which the caller runs. The main layer's list sets the
 * length, and the other layers follow its position. Speech can hide, freeze, hold or repeat the
 * animation.
 */
#include "velmora/scene/playback.h"

#include <algorithm>
#include <cassert>
#include <utility>

#include "velmora/media/audio.h"

namespace Kestravel::Velmora {

Playback::Playback(Kind kind, Clip clip, FrameList frames, VelmoraAudio &audio, Common::RandomSource &random)
    : _audio(audio),
      _random(random),
      _kind(kind),
      _layers{layer(clip, std::move(frames))},
      _speech(kind == Kind::kHeld ? DuringSpeech::kFrozen : DuringSpeech::kHidden) {}

// No layer's list stays empty: visitHighestFrames() takes the maximum of each, and nextPosition()
// needs the real length of the main one.
Playback::Layer Playback::layer(Clip clip, FrameList frames) {
  if (frames.frames().empty()) frames.add({0, clip.frames - 1});
  return {clip, std::move(frames)};
}

Playback &Playback::ms(uint16 perFrame) {
  // With zero, advance() would use up no time at a position, and a loop without events would never
  // end.
  assert(perFrame > 0);
  _ms = perFrame;
  return *this;
}

Playback &Playback::showActor() {
  _showActor = true;
  return *this;
}

Playback &Playback::over(Clip clip, FrameList frames) {
  _layers.push_back(layer(clip, std::move(frames)));
  return *this;
}

Playback &Playback::under(Clip clip, FrameList frames) {
  // The new layer goes directly behind the main one, whose index moves up by one. Two calls with A
  // and then B give A, B, main from back to front.
  _layers.insert(_layers.begin() + _main++, layer(clip, std::move(frames)));
  return *this;
}

Playback &Playback::at(unsigned position, Step step) {
  _events.push_back({position, std::move(step)});
  return *this;
}

// The list is searched now, so later changes to the layers do not matter. A frame held for ten
// positions gets ten events.
Playback &Playback::atFrame(unsigned frame, const Step &step) {
  const Common::Array<uint16> &frames = _layers[_main].frames.frames();
  for (unsigned position = 0; position < frames.size(); ++position)
    if (frames[position] == frame) at(position, step);
  return *this;
}

Playback &Playback::sound(unsigned position, uint16 effect, uint8 volume, unsigned channel) {
  // The step holds the audio and not this Playback, which may be moved or gone when the step runs.
  return at(position, [=, &audio = _audio] { audio.playEffect(effect, volume, channel); });
}

Playback &Playback::soundFrom(unsigned position, uint16 effect, Common::Point source, uint8 volume, unsigned channel) {
  return at(position, [=, &audio = _audio] { audio.playEffectAt(effect, source, volume, channel); });
}

Step Playback::footstep(unsigned surface, int x, uint8 volume) const {
  // The random bit is drawn when the foot comes down, so copies of one step can still sound
  // different.
  return [=, &audio = _audio, &random = _random] { audio.playFootstep(surface, random.getRandomBit(), volume, x); };
}

Playback &Playback::footsteps(std::initializer_list<unsigned> positions, unsigned surface, int x, uint8 volume) {
  for (const unsigned position : positions) at(position, footstep(surface, x, volume));
  return *this;
}

Playback &Playback::footstepsAtFrames(std::initializer_list<unsigned> frames, unsigned surface, int x, uint8 volume) {
  for (const unsigned frame : frames) atFrame(frame, footstep(surface, x, volume));
  return *this;
}

Playback &Playback::footsteps(std::span<const Footstep> steps, unsigned surface) {
  for (const Footstep &step : steps) at(step.position, footstep(surface, step.x, step.volume));
  return *this;
}

Playback &Playback::speech(DuringSpeech mode) {
  _speech = mode;
  return *this;
}

Playback &Playback::lips(uint8 shapes, Speaker speaker) {
  assert(shapes > 0);
  _lips = shapes;
  _speaker = speaker;
  return *this;
}

Playback &RoomAnimation::start(Playback playback) {
  // Position 0 has not been reported yet, so events added for it after start() still come with the
  // first advance().
  _started = false;
  _position = _time = 0;
  return _playback.emplace(std::move(playback));
}

void RoomAnimation::release() {
  // A held frame does not count as running; an animation that runs is left alone.
  if (!running()) _playback.reset();
}

// With 80 ms a position and an event at position 1, a first call with 200 ms stops there and keeps
// 120 ms. Stopping lets the caller run the event before the animation goes on, or ends.
Common::Array<Step> RoomAnimation::advance(uint32 ms, bool speaking) {
  if (!visible(speaking)) return {};
  const bool frozen = !running() || (speaking && _playback->_speech == DuringSpeech::kFrozen);
  if (!frozen) _time += ms;

  Common::Array<Step> events;
  // Comes before the test for frozen, so a held frame also reports its first events, once.
  if (!std::exchange(_started, true)) events = eventsHere();
  while (!frozen && events.empty() && _time >= _playback->_ms && nextPosition(speaking)) events = eventsHere();
  return events;
}

bool RoomAnimation::nextPosition(bool speaking) {
  // Returns true when there is a new position whose events are due, position 0 of a new round
  // included.
  _time -= _playback->_ms;
  if (_position + 1 < main().frames.frames().size()) {
    ++_position;
    return true;
  }
  if (!speaking) {
    _playback.reset();
    return false;
  }
  if (_playback->_speech != DuringSpeech::kLoops) {
    // Keeps the last position just due, so the animation ends with the first advance() after the
    // line, without another wait.
    _time = _playback->_ms;
    return false;
  }
  _position = 0;
  return true;
}

Common::Array<Step> RoomAnimation::eventsHere() const {
  Common::Array<Step> steps;
  for (const Playback::Event &event : _playback->_events)
    if (event.position == _position) steps.push_back(event.step);
  return steps;
}

bool RoomAnimation::shows(Clip clip) const { return _playback && !isActorAction() && main().clip == clip; }

bool RoomAnimation::visible(bool speaking) const {
  return _playback && !(speaking && _playback->_speech == DuringSpeech::kHidden);
}

// Needs a playback. With the default of one shape the remainder is 0, and the mouth changes
// nothing.
unsigned RoomAnimation::frame(uint8 mouth) const { return main().frames.frameAt(_position) + mouth % _playback->_lips; }

// Needs a playback. For an actor action the main layer is left out, as its frames are not visited
// as a clip's.
void RoomAnimation::visitShownFrames(uint8 mouth, const FrameVisitor &visit) const {
  for (const Playback::Layer &layer : _playback->_layers) {
    if (&layer != &main())
      visit(layer.clip, layer.frames.frameAt(_position));
    else if (!isActorAction())
      visit(layer.clip, frame(mouth));
  }
}

// An upper bound for visitShownFrames(): a main list that reaches 28, with 6 mouth shapes, gives
// 33.
void RoomAnimation::visitHighestFrames(const FrameVisitor &visit) const {
  for (const Playback::Layer &layer : _playback->_layers) {
    const unsigned highest = std::ranges::max(layer.frames.frames());
    if (&layer != &main())
      visit(layer.clip, highest);
    else if (!isActorAction())
      visit(layer.clip, highest + _playback->_lips - 1);
  }
}

}  // namespace Kestravel::Velmora
