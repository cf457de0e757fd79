/*
 * Plays speech samples on a single channel and keeps the length of the last one in milliseconds.
 * The language picks the bank layout, which sets both the format of the stream and the sum for its
 * length.
 */
#include "sound/speech_player.h"

#include "host/common/log.h"
#include "host/system/osystem.h"

namespace Kestravel {

SpeechPlayer::SpeechPlayer(Common::Language language, bool enabled)
    : _bank(language == Common::Language::kItalian ? kItalianSpeechBank : kSpeechBank), _enabled(enabled) {}

bool SpeechPlayer::playSample(uint16 id, uint8 volume, bool loop,
                              const std::optional<SoundChannel::Position> &position) {
  stop();
  // Cleared before the early returns, so a failed line does not report the length of the one
  // before.
  _millis = 0;
  if (!_enabled) return false;
  BankSound sound = openBankSound(kSpeechArchive, _bank, id, loop);
  if (!sound) return false;

  // 22050 bytes last 1000 ms in either speech layout. For a loop, this is one pass.
  _millis = _bank.pcm.millisOf(sound.size);
  _channel.play(OSystem::current().getMixer(), Audio::Mixer::kSpeech, std::move(sound.stream),
                percentToMixerVolume(volume), position);
  debugC(1, kDebugResources, "Started speech %s sample %u: offset=%u size=%u format=%u-bit/%uHz duration=%u ms loop=%u",
         kSpeechArchive, id, sound.offset, sound.size, 8 * _bank.pcm.bytesPerSample(), _bank.pcm.rate, _millis, loop);
  return true;
}

bool SpeechPlayer::playSampleAt(uint16 id, int x, int viewportX, uint8 volume) {
  return playSample(id, volume, false, scenePosition(x, viewportX));
}

}  // namespace Kestravel
