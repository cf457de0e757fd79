/*
 * Plays samples on a single channel. Choosing the bank that is already set leaves the sound
 * running.
 */
#include "sound/sound_bank_player.h"

#include "host/common/log.h"
#include "host/system/osystem.h"

namespace Kestravel {

void SoundBank0Player::setArchive(const Common::Path &path) {
  if (path == _archive) return;
  stop();
  _archive = path;
}

bool SoundBank0Player::playSample(uint16 id, uint8 volume, bool loop) {
  // Comes before the bank is opened, so a sample that fails to open still ends the previous one
  // and leaves silence.
  stop();
  BankSound sound = openBankSound(_archive, kSoundBank, id, loop);
  if (!sound) return false;
  _channel.play(OSystem::current().getMixer(), Audio::Mixer::kEffects, std::move(sound.stream),
                percentToMixerVolume(volume));
  debugC(1, kDebugResources, "Started sound %s sample %u: offset=%u size=%u loop=%u", _archive.c_str(), id,
         sound.offset, sound.size, loop);
  return true;
}

}  // namespace Kestravel
