/*
 * Holds one mixer handle and turns a volume and an optional position into the mixer's volume and
 * balance. The levels are worked out at the start and again when the volume or the listener
 * changes. A null _mixer means that there is nothing to stop.
 */
#include "sound/sound_channel.h"

#include <algorithm>
#include <cassert>
#include <cmath>
#include <numbers>

#include "host/system/osystem.h"

namespace Kestravel {

void SoundChannel::play(Audio::Mixer &mixer, Audio::Mixer::SoundType type, std::unique_ptr<Audio::AudioStream> stream,
                        byte volume, const std::optional<Position> &position) {
  // A negative rolloff could bring the divisor in mixerLevels() down to zero or below.
  assert(stream && (!position || position->rolloff >= 0));
  stop();
  _mixer = &mixer;
  _volume = volume;
  _position = position;
  const Levels levels = mixerLevels();
  _handle = mixer.playStream(type, std::move(stream), levels.volume, levels.balance);
}

void SoundChannel::stop() {
  if (_mixer) _mixer->stopHandle(_handle);
  _mixer = nullptr;
}

void SoundChannel::setVolume(byte volume) {
  _volume = volume;
  updateVolume();
}

void SoundChannel::setListenerPosition(int x) {
  if (!_position || _position->listenerX == x) return;
  _position->listenerX = x;
  updateVolume();
}

SoundChannel::Levels SoundChannel::mixerLevels() const {
  if (!_position) return {_volume, 0};
  const float dx = float(_position->source.x - _position->listenerX), dy = _position->source.y;

  // 0 is fully left, 1 fully right. The two sides together always have the same power.
  const float pan = std::clamp(float(std::atan2(dx, std::abs(dy)) / std::numbers::pi + 0.5), 0.0f, 1.0f);
  // A source 320 to the right and 320 away has a pan of 0.75, so left is 0.5, right 0.866 and the
  // balance 53. Dividing by the louder side lets the balance reach 127 at the edge.
  const float left = std::sqrt(1 - pan), right = std::sqrt(pan), peak = std::max(left, right);
  const int8 balance = int8((right - left) * 127 / peak);
  if (_position->mode == kPositionPanOnly) return {_volume, balance};

  // At least 1, so that the gain cannot exceed 1 close to the source.
  const float distance = std::max(1.0f, std::sqrt(dx * dx + dy * dy));
  const float gain = 1 / ((distance - 1) * _position->rolloff + 1);
  return {byte(_volume * gain * peak + 0.5f), balance};
}

void SoundChannel::updateVolume() {
  if (!isPlaying()) return;
  const Levels levels = mixerLevels();
  _mixer->setChannelVolume(_handle, levels.volume);
  _mixer->setChannelBalance(_handle, levels.balance);
}

std::optional<SoundChannel::Position> pannedPosition(Common::Point source, int listenerX) {
  if (!OSystem::current().config().getBool("positional_audio")) return std::nullopt;
  return SoundChannel::Position{source, listenerX};
}

}  // namespace Kestravel
