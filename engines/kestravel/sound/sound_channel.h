// One sound at a time on the mixer, with a volume and perhaps a place in the room.
#pragma once

#include <memory>
#include <optional>

#include "host/audio/mixer.h"
#include "host/common/types.h"

namespace Kestravel {

constexpr byte percentToMixerVolume(unsigned percent) { return byte((percent < 100 ? percent : 100) * 255 / 100); }

class SoundChannel {
public:
  enum PositionMode : uint8 { kPositionDistanceAndPan, kPositionPanOnly };

  struct Position {
    Common::Point source;  // the listener stands on y = 0
    int listenerX = 0;
    PositionMode mode = kPositionPanOnly;
    float rolloff = 0;
  };

  struct Levels {
    byte volume;
    int8 balance;
  };

  SoundChannel() = default;
  SoundChannel(const SoundChannel &) = delete;
  SoundChannel &operator=(const SoundChannel &) = delete;
  ~SoundChannel() { stop(); }

  void play(Audio::Mixer &mixer, Audio::Mixer::SoundType type, std::unique_ptr<Audio::AudioStream> stream, byte volume,
            const std::optional<Position> &position = {});
  void stop();
  bool isPlaying() const { return _mixer && _mixer->isSoundHandleActive(_handle); }
  void setVolume(byte volume);  // 0 to 255
  void setListenerPosition(int x);
  Levels mixerLevels() const;

private:
  void updateVolume();

  Audio::Mixer *_mixer = nullptr;
  Audio::SoundHandle _handle;
  byte _volume = 0;
  std::optional<Position> _position;
};

// Nothing while the player has "positional_audio" switched off.
std::optional<SoundChannel::Position> pannedPosition(Common::Point source, int listenerX);

// The first game listens from the middle of its view, 320 pixels in front of the room.
constexpr int viewListener(int viewportX) { return viewportX + 320; }
inline std::optional<SoundChannel::Position> scenePosition(int x, int viewportX) {
  return pannedPosition({int16(x), 320}, viewListener(viewportX));
}

}  // namespace Kestravel
