/*
 * Plays music on a single channel and remembers the last cue that started, with its volume and
 * loop, so that it can be started again. All starts go through playMusicCue().
 */
#include "sound/music_player.h"

#include "host/common/log.h"
#include "host/system/osystem.h"

namespace Kestravel {

void MusicPlayer::setArchive(const Common::Path &path) {
  if (path == _archive) return;
  stop();
  _archive = path;
  _lastCue.reset();
}

bool MusicPlayer::playMusicCue(uint16 cue, uint8 volume, bool loop) {
  // The old music stops even if the new cue fails, but _lastCue changes only on success.
  stop();
  BankSound sound = openBankSound(_archive, kMusicBank, cue, loop);
  if (!sound) return false;
  _channel.play(OSystem::current().getMixer(), Audio::Mixer::kMusic, std::move(sound.stream),
                percentToMixerVolume(volume));
  _lastCue = {cue, volume, loop};
  debugC(1, kDebugResources, "Started music %s cue %u: offset=%u size=%u loop=%u", _archive.c_str(), cue, sound.offset,
         sound.size, loop);
  return true;
}

bool MusicPlayer::playIntroMusic() {
  constexpr uint16 kIntroCue = 13;
  setArchive(kIntroBank);
  return playMusicCue(kIntroCue);
}

bool MusicPlayer::resumeLastCue() {
  return _lastCue && playMusicCue(_lastCue->number, _lastCue->volume, _lastCue->loop);
}

void MusicPlayer::carryOn() {
  // A resumed cue starts at its remembered volume, so the full volume is set afterwards.
  if (!isPlaying()) resumeLastCue();
  setVolume(100);
}

void MusicPlayer::setVolume(uint8 volume) {
  // Remembered too, or a resumed cue would return to its old volume.
  if (_lastCue) _lastCue->volume = volume;
  _channel.setVolume(percentToMixerVolume(volume));
}

}  // namespace Kestravel
