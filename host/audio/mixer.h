// Mixes any number of mono sounds to 44,100 Hz stereo.
#pragma once

#include <mutex>
#include <optional>

#include "host/common/stream.h"

namespace Audio {

enum PcmFormat : byte { kUnsigned8 = 1, kSigned16LE = 10 };

struct AudioStream {
  Common::Array<int16> samples;
  int rate = 0;
  bool loop = false;
};

// Reads from the stream's position to its end. None when there is not one whole sample.
std::unique_ptr<AudioStream> makeRawStream(Common::SeekableReadStream &pcm, int rate, byte format, bool loop = false);

struct SoundHandle {
  uint32 id = 0;  // never used twice
};

// A sound is active until its last sample has been mixed, muted or not; so a wait for its end always ends.
// No change is heard as a click: a gain takes up to 6 ms to its new value, and a stopped sound fades for as long.
class Mixer {
public:
  enum SoundType : uint8 { kMusic = 1, kEffects = 2, kSpeech = 3 };
  static constexpr int kRate = 44100, kMaxTypeVolume = 256;

  SoundHandle playStream(SoundType type, std::unique_ptr<AudioStream> stream, byte volume = 255, int8 balance = 0);
  void stopHandle(SoundHandle handle);
  bool isSoundHandleActive(SoundHandle handle) const;
  void setChannelVolume(SoundHandle handle, byte volume);
  void setChannelBalance(SoundHandle handle, int8 balance);  // -127 to 127; lowers the farther side only

  void setVolumeForSoundType(SoundType type, int volume);
  void muteSoundType(SoundType type, bool mute);
  bool pauseAll(bool pause);  // answers how it was

  // For backends. Null: time passes, nothing is heard.
  void mix(int16 *stereo, uint32 frames);

private:
  struct Gain {
    int32 left = 0, right = 0;
    bool operator==(const Gain &) const = default;
  };
  struct Channel {
    uint32 id;
    SoundType type;
    std::unique_ptr<AudioStream> stream;
    byte volume;
    int8 balance;
    uint64 position = 0;            // in samples, with 32 bits of fraction
    std::optional<Gain> gain = {};  // at which it was last heard
    bool stopped = false;
  };
  struct TypeLevel {
    int volume = kMaxTypeVolume;
    bool muted = false;
  };

  Gain wantedGain(const Channel &channel) const;
  uint32 addChannel(Channel &channel, uint32 frames);  // the frames until it has ended or faded away

  mutable std::mutex _lock;
  Common::Array<Channel> _channels;
  Common::Array<int32> _sum;
  std::array<TypeLevel, 4> _levels;
  uint32 _lastId = 0;
  bool _paused = false;
};

}  // namespace Audio
