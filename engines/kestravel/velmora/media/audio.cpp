/*
 * Opens sounds from the banks or the resident archive and starts them on fixed channels. All
 * starts go through play(), which silences the channel before it looks at the new stream. Effects
 * first pass takeEffectChannel(), which notes the loop that loopOn() later reports. The chapter
 * selects the banks, but the museum demo has a fixed one for music and effects, and there sounds
 * have no position and footsteps are silent. The listener's position is kept for sounds yet to
 * start and passed on to those already placed.
 */
#include "velmora/media/audio.h"

#include <cassert>

#include "host/common/log.h"
#include "sound/pcm_bank.h"

namespace Kestravel::Velmora {
namespace {

using Audio::Mixer;

// Mouth tracks are read with this layout too, so one id leads to both the recording and its mouth
// shapes.
constexpr BankLayout kVelmoraSpeechBank = {6001, kSpeechBank.pcm};
constexpr unsigned kMuseumDemoBank = 4;
constexpr uint8 kFullVolume = 255;
constexpr int16 kFootstepDistance = 200;
constexpr std::array<uint16, 2> kDoorCues{58, 59}, kMuseumDemoDoorCues{3, 4};

// Chapter 0 stands for the shared lines, which gives DATAACA0.000.
Common::Path speechName(unsigned chapter) { return Common::format("DATAACA%u.000", chapter); }
Common::Path mouthTrackName(unsigned chapter) { return Common::format("DATAACA%u.001", chapter); }

BankSound openSound(const char *kind, const Common::Path &name, const BankLayout &bank, uint16 id, bool loop) {
  BankSound sound = openBankSound(name, bank, id, loop);
  if (sound)
    debugC(1, kDebugResources, "Started %s %s %s %u: offset=%u size=%u loop=%u", kind, name.c_str(), bank.itemName, id,
           sound.offset, sound.size, loop);
  return sound;
}

// An edition may come without speech, so only a missing line is worth a warning.
BankSound openSpeech(unsigned chapter, uint16 id) {
  const Common::Path name = speechName(chapter);
  return Common::File::exists(name) ? openSound("speech", name, kVelmoraSpeechBank, id, false) : BankSound();
}

std::unique_ptr<Audio::AudioStream> streamOf(Common::Array<byte> samples, const PcmLayout &pcm) {
  Common::SeekableReadStream data(std::move(samples));
  return Audio::makeRawStream(data, pcm.rate, pcm.format);
}

}  // namespace

VelmoraAudio::VelmoraAudio(Mixer &mixer, VelmoraGameType type) : _mixer(mixer), _type(type) {}

void VelmoraAudio::setChapter(uint8 chapter) {
  assert(chapter >= 1 && chapter <= kVelmoraLastChapter);
  // Setting the current chapter again leaves its sounds running.
  if (chapter != _chapter) stopAll();
  _chapter = chapter;
}

// Only effects and footsteps can have a position, so music, speech and the pointer are not told.
void VelmoraAudio::setListener(int x) {
  _listener = x;
  for (SoundChannel &channel : _effects) channel.setListenerPosition(x);
  for (SoundChannel &channel : _footsteps) channel.setListenerPosition(x);
}

void VelmoraAudio::stopAll() {
  stopMusic();
  stopSpeech();
  stopEffect();
}

// Speech does not use this: it goes by the chapter itself, even in the museum demo.
unsigned VelmoraAudio::bank() const { return _type == VelmoraGameType::kMuseumDemo ? kMuseumDemoBank : _chapter; }

VelmoraAudio::Place VelmoraAudio::placeAt(Common::Point source) const {
  return _type == VelmoraGameType::kMuseumDemo ? std::nullopt : pannedPosition(source, _listener);
}

// The old sound is stopped even if there is no new stream, so a missing cue leaves silence and not
// the previous sound. False means that nothing was started.
bool VelmoraAudio::play(SoundChannel &channel, Mixer::SoundType type, Stream stream, uint8 volume, const Place &place) {
  channel.stop();
  if (!stream) return false;
  channel.play(_mixer, type, std::move(stream), volume, place);
  return true;
}

VelmoraAudio::Stream VelmoraAudio::openMusic(uint16 cue, bool loop) const {
  return openSound("music", musicBankName(bank()), kMusicBank, cue, loop).stream;
}

bool VelmoraAudio::playMusic(uint16 cue, bool loop) {
  // Noted before the bank is opened, so musicCue() gives this cue even when its music could not be
  // started.
  _musicCue = cue;
  return play(_music, Mixer::kMusic, openMusic(cue, loop), kMusicVolume);
}

void VelmoraAudio::setMusicVolume(uint8 volume) { _music.setVolume(volume); }

void VelmoraAudio::stopMusic() { _music.stop(); }

bool VelmoraAudio::musicPlaying() const { return _music.isPlaying(); }

// The channel, for a sound that replaces whatever it played.
SoundChannel &VelmoraAudio::takeEffectChannel(unsigned channel, const Loop &loop) {
  assert(channel < kEffectChannels);
  // Overwritten at each start, so a sound that plays once also wipes the note of an earlier loop
  // on the channel.
  _loops[channel] = loop;
  return _effects[channel];
}

// Looping cue 12 at volume 80 is noted as {12, 80, false}; played once, it leaves the empty Loop
// with cue 0.
bool VelmoraAudio::playPlacedEffect(uint16 cue, const Place &place, uint8 volume, unsigned channel, bool loop) {
  return play(takeEffectChannel(channel, loop ? Loop{cue, volume, false} : Loop{}), Mixer::kEffects,
              openSound("sound", soundBankName(bank()), kSoundBank, cue, loop).stream, volume, place);
}

bool VelmoraAudio::playEffect(uint16 cue, uint8 volume, unsigned channel, bool loop) {
  return playPlacedEffect(cue, std::nullopt, volume, channel, loop);
}

bool VelmoraAudio::playEffectAt(uint16 cue, Common::Point source, uint8 volume, unsigned channel, bool loop) {
  return playPlacedEffect(cue, placeAt(source), volume, channel, loop);
}

// The sound comes from the music bank and counts as music for the mixer, but occupies an effect
// channel and leaves musicCue() alone. The true in its Loop tells it from an effect with the same
// cue number.
bool VelmoraAudio::playMusicEffect(uint16 cue, uint8 volume, unsigned channel, bool loop) {
  return play(takeEffectChannel(channel, loop ? Loop{cue, volume, true} : Loop{}), Mixer::kMusic, openMusic(cue, loop),
              volume);
}

bool VelmoraAudio::playBackgroundSpeech(uint16 id, unsigned channel) {
  return play(takeEffectChannel(channel, {}), Mixer::kSpeech, openSpeech(_chapter, id).stream, kFullVolume);
}

void VelmoraAudio::playDoor() {
  debugC(1, kDebugResources, "Started sound %s of a door", soundBankName(bank()).c_str());
  Common::Array<byte> samples;
  // The two recordings are joined into one stream, so the second follows the first without a new
  // start on the channel. If one is missing, the other is heard alone.
  for (const uint16 cue : _type == VelmoraGameType::kMuseumDemo ? kMuseumDemoDoorCues : kDoorCues) {
    const BankItem item = openBankItem(soundBankName(bank()), kSoundBank, cue);
    if (!item) continue;
    const Common::Array<byte> half = item.data->readAll();
    samples.insert(samples.end(), half.begin(), half.end());
  }
  play(takeEffectChannel(0, {}), Mixer::kEffects, streamOf(std::move(samples), kSoundBank.pcm), kFullVolume);
}

VelmoraAudio::Stream VelmoraAudio::residentSound(uint32 entry) {
  Common::Array<byte> samples;
  // The archive is opened at the first sound that needs it and then stays open; after a failure
  // the next call tries again. Null makes play() leave the channel silent.
  if (!(_resident.isOpen() || _resident.open()) || !_resident.read(entry, samples)) return nullptr;
  debugC(1, kDebugResources, "Started resident sound %s effect %u: size=%zu", resident::kFile, entry, samples.size());
  return streamOf(std::move(samples), kResidentEffectPcm);
}

void VelmoraAudio::playFootstep(unsigned surface, unsigned variant, uint8 volume, int x) {
  assert(variant < kFootstepVariants);
  // Returns before a channel is touched, so a step that is still sounding goes on.
  if (_type == VelmoraGameType::kMuseumDemo || surface < 1 || surface > kFootstepSurfaces) return;
  // One index picks both the channel and the recording. Surface 3 with variant 1 gives (3 - 1) * 2
  // + 1 = 5, and surface 7 with variant 1 gives 13, the last of 14. The two variants of a surface
  // therefore do not cut each other off.
  const unsigned index = (surface - 1) * kFootstepVariants + variant;
  // A negative x, as by default, means a step without a position. Otherwise the fixed distance
  // serves as y, so steps differ only in x.
  const Place place = x >= 0 ? placeAt({int16(x), kFootstepDistance}) : std::nullopt;
  play(_footsteps[index], Mixer::kEffects, residentSound(resident::kFootsteps + index), volume, place);
}

void VelmoraAudio::playPointer() {
  play(_pointer, Mixer::kEffects, residentSound(resident::kPointerClick), kFullVolume);
}

bool VelmoraAudio::effectPlaying(unsigned channel) const {
  assert(channel < kEffectChannels);
  return _effects[channel].isPlaying();
}

// The channel is asked first because a note can outlive its sound: stopEffect() without a channel
// stops the sounds but does not clear the notes.
VelmoraAudio::Loop VelmoraAudio::loopOn(unsigned channel) const {
  return effectPlaying(channel) ? _loops[channel] : Loop{};
}

void VelmoraAudio::stopEffect(unsigned channel) { takeEffectChannel(channel, {}).stop(); }

void VelmoraAudio::stopEffect() {
  _pointer.stop();
  for (SoundChannel &channel : _footsteps) channel.stop();
  for (SoundChannel &channel : _effects) channel.stop();
}

uint32 VelmoraAudio::playSpeech(uint16 id, bool shared) {
  BankSound sound = openSpeech(shared ? 0 : _chapter, id);
  if (!play(_speech, Mixer::kSpeech, std::move(sound.stream), kFullVolume)) return 0;
  // Only the stream was moved away, so the size can still be read here to work out the length.
  return kVelmoraSpeechBank.pcm.millisOf(sound.size);
}

bool VelmoraAudio::speechPlaying() const { return _speech.isPlaying(); }

void VelmoraAudio::stopSpeech() { _speech.stop(); }

Common::Array<uint8> VelmoraAudio::mouthTrack(uint16 id, bool shared) const {
  const Common::Path name = mouthTrackName(shared ? 0 : _chapter);
  // The file is looked for first, so an absent one gives an empty track without an attempt to open
  // it.
  const BankItem track = Common::File::exists(name) ? openBankItem(name, kVelmoraSpeechBank, id) : BankItem();
  return track ? track.data->readAll() : Common::Array<uint8>();
}

}  // namespace Kestravel::Velmora
