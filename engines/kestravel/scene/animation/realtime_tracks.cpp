/*
 * Moves layers by elapsed time. Each track turns milliseconds into whole steps, keeps the
 * remainder, and works out the next frame from the one its layer shows now, so a frame set from
 * outside is where it goes on. Tracks drive either a numbered layer of the stack or one handed in
 * directly. Adding a track resets its layer to the first frame, even if the track is inactive.
 */
#include "scene/animation/realtime_tracks.h"

namespace Kestravel {

uint8 pickOther(Common::RandomSource &random, uint8 first, unsigned count, uint8 current) {
  constexpr int kDraws = 8;
  if (count <= 1) return first;
  for (int draw = 0; draw < kDraws; ++draw) {
    const uint8 pick = first + random.getRandomNumber(count - 1);
    if (pick != current) return pick;
  }
  // Reached only when each draw hit `current`, which therefore lies in the range; its neighbour is
  // taken, wrapping at the end. With first 4 and count 3, 5 gives 6 and 6 gives 4.
  return first + (current - first + 1) % count;
}

unsigned TimedAnimationChannel::consumeFrames(uint32 ms) {
  // Also keeps the division below from dividing by zero.
  if (period == 0) return 0;
  accumulated += ms;
  const unsigned frames = accumulated / period;
  // With period 100 and 30 left over, 250 ms make 280: two frames, and 80 stay for the next call.
  accumulated %= period;
  return frames;
}

unsigned RealtimeAnimationTracks::addRange(uint8 layer, uint32 millis, uint8 first, uint8 last, bool active) {
  return add({kLoop, layer, nullptr, {millis}, first, last, active});
}

// The last frame is worked out once, when the track is added; if the layer's frame count changes,
// the range has to be set again.
unsigned RealtimeAnimationTracks::addLoop(uint8 layer, uint32 millis, bool active) {
  return addRange(layer, millis, 0, _layers.layer(layer).availableFrames() - 1, active);
}

unsigned RealtimeAnimationTracks::addPingPong(uint8 layer, uint32 millis, uint8 first, uint8 last, bool active) {
  return add({kPingPong, layer, nullptr, {millis}, first, last, active});
}

unsigned RealtimeAnimationTracks::addRandom(uint8 layer, uint32 millis, uint8 first, uint8 last, bool avoidRepeat,
                                            bool active) {
  return add({avoidRepeat ? kRandomOther : kRandom, layer, nullptr, {millis}, first, last, active});
}

unsigned RealtimeAnimationTracks::addStableRandom(ResourceSpriteLayer &layer, uint32 millis, uint8 first, uint8 last,
                                                  bool avoidRepeat, bool active) {
  return add({avoidRepeat ? kRandomOther : kRandom, 0, &layer, {millis}, first, last, active});
}

unsigned RealtimeAnimationTracks::add(const Track &track) {
  const unsigned index = _tracks.size();
  _tracks.push_back(track);
  reset(index);
  return index;
}

void RealtimeAnimationTracks::resetToFrame(unsigned track, uint8 frame) {
  _tracks.at(track).forward = true;
  resetTimer(track);
  layerOf(_tracks[track]).reset(frame);
}

// Leaves the layer as it is until the next step. A loop set to 2 to 5 while showing frame 8 then
// goes to 2.
void RealtimeAnimationTracks::setRange(unsigned track, uint8 first, uint8 last) {
  _tracks.at(track).first = first;
  _tracks.at(track).last = last;
}

// A full period is already on the clock, so even an advance by 0 ms makes one step, unless the
// period is 0.
void RealtimeAnimationTracks::prime(unsigned track) {
  TimedAnimationChannel &channel = _tracks.at(track).channel;
  channel.accumulated = channel.period;
}

void RealtimeAnimationTracks::resetTimer(unsigned track, uint32 millis) {
  TimedAnimationChannel &channel = _tracks.at(track).channel;
  channel = {millis ? millis : channel.period};
}

bool RealtimeAnimationTracks::advance(uint32 ms, Common::RandomSource &random) {
  bool stepped = false;
  // Needs `|=`: with `||` the tracks after the first one that stepped would not advance.
  for (unsigned track = 0; track < _tracks.size(); ++track) stepped |= advance(track, ms, random);
  return stepped;
}

bool RealtimeAnimationTracks::advance(unsigned index, uint32 ms, Common::RandomSource &random) {
  Track &track = _tracks.at(index);
  // An inactive track gathers no time, so on activation it goes on with its old remainder and does
  // not catch up.
  if (!track.active) return false;
  ResourceSpriteLayer &layer = layerOf(track);
  const unsigned steps = track.channel.consumeFrames(ms);
  for (unsigned step = 0; step < steps; ++step) layer.setFrame(nextFrame(track, layer.frame(), random));
  return steps != 0;
}

ResourceSpriteLayer &RealtimeAnimationTracks::layerOf(const Track &track) {
  return track.direct ? *track.direct : _layers.layer(track.layer);
}

uint8 RealtimeAnimationTracks::nextFrame(Track &track, uint8 frame, Common::RandomSource &random) {
  const uint8 first = track.first, last = track.last;
  if (first >= last) return first;
  if (track.mode == kLoop) return frame < first || frame >= last ? first : frame + 1;
  if (track.mode == kRandom) return first + random.getRandomNumber(last - first);
  if (track.mode == kRandomOther) return pickOther(random, first, last - first + 1, frame);

  // The turn skips the end frame just shown, so it does not appear twice in a row: 2 to 5 runs 2,
  // 3, 4, 5, 4, 3, 2, 3.
  if (track.forward ? frame >= last : frame <= first) {
    track.forward = !track.forward;
    return track.forward ? first + 1 : last - 1;
  }
  return track.forward ? frame + 1 : frame - 1;
}

}  // namespace Kestravel
