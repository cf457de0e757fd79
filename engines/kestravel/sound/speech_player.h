// Plays one spoken line of the first game at a time. Volumes are percentages.
#pragma once

#include "sound/pcm_bank.h"
#include "sound/sound_channel.h"

namespace Kestravel {

inline constexpr char kSpeechArchive[] = "RESOURCE.004";

class SpeechPlayer {
public:
  SpeechPlayer(Common::Language language, bool enabled);  // not enabled: every line fails, without a warning

  bool playSample(uint16 id, uint8 volume = 100, bool loop = false,
                  const std::optional<SoundChannel::Position> &position = {});
  bool playSampleAt(uint16 id, int x, int viewportX, uint8 volume = 100);
  uint32 lastSampleDurationMillis() const { return _millis; }  // 0 when it failed

  void setViewportPosition(int viewportX) { _channel.setListenerPosition(viewListener(viewportX)); }
  void setVolume(uint8 volume) { _channel.setVolume(percentToMixerVolume(volume)); }
  void stop() { _channel.stop(); }
  bool isPlaying() const { return _channel.isPlaying(); }

private:
  SoundChannel _channel;
  const BankLayout &_bank;
  bool _enabled;
  uint32 _millis = 0;
};

}  // namespace Kestravel
