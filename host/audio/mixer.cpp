/*
 * Adds up the playing sounds as fixed-point stereo each time the backend calls mix(). The other
 * public methods only read or edit the channel and level records, and all of them take the same
 * lock, so they may run on another thread than the one that mixes. For each channel, wantedGain()
 * gives the target loudness and addChannel() moves towards it while adding samples; mix() then
 * advances the position, drops finished channels and clamps the sums.
 */
#include "host/audio/mixer.h"

#include <utility>

namespace Audio {
namespace {

constexpr int kFractionBits = 32, kGainBits = 15, kFullBalance = 127, kFullVolume = 255;
// 128 of 32768 per frame: from silence to full gain takes 256 frames, about 5.8 ms.
constexpr int32 kGainStep = (1 << kGainBits) / 256;  // from one frame to the next

uint64 lengthOf(const AudioStream &stream) { return uint64(stream.samples.size()) << kFractionBits; }

uint64 stepOf(const AudioStream &stream) {
  // Rounded up, so that lost fractions cannot make a sound last a frame longer. A rate of 22050
  // gives exactly half a sample per frame.
  return ((uint64(stream.rate) << kFractionBits) + Mixer::kRate - 1) / Mixer::kRate;
}

int32 sampleAt(const AudioStream &stream, uint64 position) {
  const size_t index = position >> kFractionBits;
  const size_t next = index + 1 < stream.samples.size() ? index + 1 : stream.loop ? 0 : index;
  // Cut to 15 bits, the fraction times the largest difference of two samples, 65535 * 32767, still
  // fits in 32 bits.
  const int32 fraction = int32(uint32(position) >> (kFractionBits - kGainBits));
  return stream.samples[index] + ((stream.samples[next] - stream.samples[index]) * fraction >> kGainBits);
}

}  // namespace

std::unique_ptr<AudioStream> makeRawStream(Common::SeekableReadStream &pcm, int rate, byte format, bool loop) {
  const Common::Array<byte> bytes = pcm.readAll();
  Common::Array<int16> samples(format == kSigned16LE ? bytes.size() / 2 : bytes.size());
  if (samples.empty() || rate <= 0) return nullptr;
  Common::ByteReader reader(bytes);
  for (int16 &sample : samples) sample = format == kSigned16LE ? reader.s16() : int16((reader.u8() - 128) * 256);
  return std::make_unique<AudioStream>(std::move(samples), rate, loop);
}

SoundHandle Mixer::playStream(SoundType type, std::unique_ptr<AudioStream> stream, byte volume, int8 balance) {
  // The empty handle has id 0, while ids are counted from 1, so using it later changes nothing.
  if (!stream) return {};
  const std::scoped_lock lock(_lock);
  _channels.push_back({++_lastId, type, std::move(stream), volume, balance});
  return {_lastId};
}

void Mixer::stopHandle(SoundHandle handle) {
  const std::scoped_lock lock(_lock);
  for (Channel &channel : _channels)
    if (channel.id == handle.id) channel.stopped = true;
}

bool Mixer::isSoundHandleActive(SoundHandle handle) const {
  const std::scoped_lock lock(_lock);
  return std::ranges::any_of(_channels,
                             [&](const Channel &channel) { return channel.id == handle.id && !channel.stopped; });
}

void Mixer::setChannelVolume(SoundHandle handle, byte volume) {
  const std::scoped_lock lock(_lock);
  for (Channel &channel : _channels)
    if (channel.id == handle.id) channel.volume = volume;
}

void Mixer::setChannelBalance(SoundHandle handle, int8 balance) {
  const std::scoped_lock lock(_lock);
  for (Channel &channel : _channels)
    if (channel.id == handle.id) channel.balance = balance;
}

void Mixer::setVolumeForSoundType(SoundType type, int volume) {
  const std::scoped_lock lock(_lock);
  _levels[type].volume = std::clamp(volume, 0, kMaxTypeVolume);
}

void Mixer::muteSoundType(SoundType type, bool mute) {
  const std::scoped_lock lock(_lock);
  _levels[type].muted = mute;
}

bool Mixer::pauseAll(bool pause) {
  const std::scoped_lock lock(_lock);
  return std::exchange(_paused, pause);
}

void Mixer::mix(int16 *stereo, uint32 frames) {
  const std::scoped_lock lock(_lock);
  _sum.assign(stereo ? frames * 2 : 0, 0);
  for (Channel &channel : _channels) {
    // Without output there is nothing to fade from: the sound later starts at its wanted gain, and
    // a stopped one is dropped below at once.
    if (!stereo) channel.gain.reset();
    const uint32 heard = stereo ? addChannel(channel, frames) : 0;
    // A running sound moves on by the full time even when muted. A paused or stopped one moves
    // only by the frames of its fade, so after a pause it resumes where it fell silent.
    channel.position += stepOf(*channel.stream) * (_paused || channel.stopped ? heard : frames);
    if (channel.stream->loop) channel.position %= lengthOf(*channel.stream);
  }
  std::erase_if(_channels, [](const Channel &channel) {
    return channel.position >= lengthOf(*channel.stream) ||
           (channel.stopped && channel.gain.value_or(Gain()) == Gain());
  });
  std::ranges::transform(_sum, stereo, [](int32 sum) { return int16(std::clamp<int32>(sum, INT16_MIN, INT16_MAX)); });
}

Mixer::Gain Mixer::wantedGain(const Channel &channel) const {
  const TypeLevel &level = _levels[channel.type];
  if (_paused || channel.stopped || level.muted) return {};
  const int32 gain = int32((int64(channel.volume * level.volume) << kGainBits) / (kFullVolume * kMaxTypeVolume));
  // Balance 64 leaves the left side 63/127 of the gain, 16254 of 32768, and the right side whole.
  return {gain * std::clamp(kFullBalance - channel.balance, 0, kFullBalance) / kFullBalance,
          gain * std::clamp(kFullBalance + channel.balance, 0, kFullBalance) / kFullBalance};
}

uint32 Mixer::addChannel(Channel &channel, uint32 frames) {
  const Gain wanted = wantedGain(channel);
  Gain gain = channel.gain.value_or(wanted);
  const AudioStream &stream = *channel.stream;
  const uint64 length = lengthOf(stream), step = stepOf(stream);
  uint64 position = channel.position;
  uint32 frame = 0;
  for (; frame < frames; ++frame, position += step) {
    if (position >= length && !stream.loop) break;
    if (position >= length) position %= length;
    if (gain != wanted) {
      gain.left += std::clamp(wanted.left - gain.left, -kGainStep, kGainStep);
      gain.right += std::clamp(wanted.right - gain.right, -kGainStep, kGainStep);
    } else if (wanted == Gain()) {
      // Silence is reached and wanted, so the rest of the block adds nothing; the frame count
      // tells mix() how long the fade was.
      break;
    }
    const int32 sample = sampleAt(stream, position);
    _sum[frame * 2] += sample * gain.left >> kGainBits;
    _sum[frame * 2 + 1] += sample * gain.right >> kGainBits;
  }
  channel.gain = gain;
  return frame;
}

}  // namespace Audio
