// Plays one sample of a chapter's sound bank at a time. Volumes are percentages.
#pragma once

#include "sound/pcm_bank.h"
#include "sound/sound_channel.h"

namespace Kestravel {

class SoundBank0Player {
public:
  void setArchive(const Common::Path &path);  // another bank stops the sound
  const Common::Path &archiveName() const { return _archive; }

  bool playSample(uint16 id, uint8 volume = 100, bool loop = false);
  bool playSampleLooping(uint16 id, uint8 volume = 100) { return playSample(id, volume, true); }
  void setVolume(uint8 volume) { _channel.setVolume(percentToMixerVolume(volume)); }
  void stop() { _channel.stop(); }
  bool isPlaying() const { return _channel.isPlaying(); }

private:
  SoundChannel _channel;
  Common::Path _archive = "RESOURCE.S09";
};

}  // namespace Kestravel
