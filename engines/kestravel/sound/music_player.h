// Plays one cue of a music bank at a time, and remembers it. Volumes are percentages.
#pragma once

#include "sound/pcm_bank.h"
#include "sound/sound_channel.h"

namespace Kestravel {

class MusicPlayer {
public:
  void setArchive(const Common::Path &path);  // another bank stops the music and forgets its cue
  const Common::Path &archiveName() const { return _archive; }

  bool playMusicCue(uint16 cue, uint8 volume = 100, bool loop = false);
  bool playIntroMusic();
  bool resumeLastCue();  // from its start
  void carryOn();        // at full volume; resumes the last cue if it is silent
  void setVolume(uint8 volume);
  void stop() { _channel.stop(); }
  bool isPlaying() const { return _channel.isPlaying(); }

private:
  static constexpr char kIntroBank[] = "RESOURCE.M09";

  struct Cue {
    uint16 number;
    uint8 volume;
    bool loop;
  };

  SoundChannel _channel;
  Common::Path _archive = kIntroBank;
  std::optional<Cue> _lastCue;
};

}  // namespace Kestravel
