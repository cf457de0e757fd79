/*
 * Plays effects out of the resident archive, each id on a channel of its own. An id is turned into
 * a chunk number by one of two tables, and the chunk is checked and wrapped as a stream before its
 * channel is touched.
 */
#include "sound/resident_effect_player.h"

#include "host/common/log.h"
#include "host/system/osystem.h"
#include "resources/resident_archive.h"
#include "sound/pcm_bank.h"

namespace Kestravel {
namespace {

using EffectEntries = std::array<uint8, ResidentSoundEffectPlayer::kEffects>;
// Indexed by id - 1. Numbers may repeat, so several effects can share a chunk: ids 1, 5 and 7 all
// lead to 85 here.
constexpr EffectEntries kEntries = {85, 86, 87, 88, 85, 89, 85, 90, 91, 92, 93, 94, 95, 96, 97, 98};
constexpr EffectEntries kDosDemoEntries = {92, 92, 95, 95, 92, 92, 92, 95, 95, 96, 92, 95, 92, 92, 95, 95};

// The archive's name is always the first value, so each message needs its %s before any other
// placeholder.
template <typename... Values>
BankSound fail(const char *message, Values... values) {
  warning(message, kResidentArchive, values...);
  return {};
}

BankSound openEffect(uint32 id, const EffectEntries &entries) {
  // Silence is no error, so there is no warning, but playSample() still returns false for it.
  if (id == 0) return {};
  if (id > entries.size()) return fail("Invalid %s resident effect id %u", id);
  ResidentArchive archive;
  if (!archive.open()) {
    // open() can also fail with the file in place, and that case gets a message of its own.
    if (!Common::File::exists(kResidentArchive)) return fail("Failed to open %s");
    return fail("%s resident effect %u table entry is out of range", id);
  }

  const uint32 entry = entries[id - 1], offset = archive.chunkTable().offset(entry), size = archive.chunkSize(entry);
  if (!archive.holds(offset, size))
    return fail("Invalid %s resident effect %u span: start=%u size=%u fileSize=%u", id, offset, size,
                uint32(archive.fileSize()));
  const uint32 played = kResidentEffectPcm.wholeSamples(size);
  if (played == 0) return {};

  auto stream = Audio::makeRawStream(*archive.openChunk(entry), kResidentEffectPcm.rate, kResidentEffectPcm.format);
  if (!stream) return fail("Failed to create raw stream for %s resident effect %u", id);
  return {std::move(stream), offset, played};
}

}  // namespace

bool ResidentSoundEffectPlayer::playSample(uint8 id, uint8 volume,
                                           const std::optional<SoundChannel::Position> &position) {
  // An id of 0 or above 16 has no sound and returns here, before id - 1 is used as an index. A
  // failure leaves the same effect playing if it was started earlier.
  BankSound sound = openEffect(id, _dosDemo ? kDosDemoEntries : kEntries);
  if (!sound) return false;
  _channels[id - 1].play(OSystem::current().getMixer(), Audio::Mixer::kEffects, std::move(sound.stream),
                         percentToMixerVolume(volume), position);
  debugC(1, kDebugResources, "Started resident sound %s effect %u: offset=%u size=%u", kResidentArchive, id,
         sound.offset, sound.size);
  return true;
}

bool ResidentSoundEffectPlayer::playSampleAt(uint8 id, int x, int viewportX, uint8 volume) {
  return playSample(id, volume, scenePosition(x, viewportX));
}

void ResidentSoundEffectPlayer::setViewportPosition(int viewportX) {
  for (SoundChannel &channel : _channels) channel.setListenerPosition(viewListener(viewportX));
}

void ResidentSoundEffectPlayer::stopSample(uint8 id) {
  if (id >= 1 && id <= kEffects) _channels[id - 1].stop();
}

void ResidentSoundEffectPlayer::stop() {
  for (SoundChannel &channel : _channels) channel.stop();
}

}  // namespace Kestravel
