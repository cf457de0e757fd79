// All sound of the second game: music, speech, effects, footsteps and the pointer, each on its own channel.
#pragma once

#include <array>
#include <optional>

#include "host/audio/mixer.h"
#include "sound/sound_channel.h"
#include "velmora/media/resident.h"
#include "velmora/state/types.h"

namespace Kestravel::Velmora {

// A new sound replaces its channel's old one. A missing bank or cue warns and leaves the channel silent.
class VelmoraAudio {
public:
  // Of the effects' channels, 0 to 2 are the story's. What figures do by themselves is heard on the others, so that it
  // never cuts off a sound of the story.
  static constexpr unsigned kFigureChannel = 3, kSecondFigureChannel = 4, kEffectChannels = 5;
  static constexpr uint8 kMusicVolume = 96;
  static constexpr unsigned kFootstepSurfaces = 7, kFootstepVariants = 2;

  struct Loop {
    uint16 cue = 0;  // 0: no loop plays
    uint8 volume = 0;
    bool music = false;

    bool operator==(const Loop &) const = default;
  };

  VelmoraAudio(Audio::Mixer &mixer, VelmoraGameType type);

  VelmoraGameType gameType() const { return _type; }
  uint8 chapter() const { return _chapter; }
  void setChapter(uint8 chapter);  // 1 to 6; a change stops everything
  void setListener(int x);         // the middle of the view, in room pixels
  void stopAll();

  bool playMusic(uint16 cue, bool loop);  // at the usual volume
  void setMusicVolume(uint8 volume = kMusicVolume);
  void stopMusic();
  bool musicPlaying() const;
  uint16 musicCue() const { return _musicCue; }  // the one started last

  bool playEffect(uint16 cue, uint8 volume, unsigned channel, bool loop = false);
  bool playEffectAt(uint16 cue, Common::Point source, uint8 volume, unsigned channel, bool loop = false);
  bool playMusicEffect(uint16 cue, uint8 volume, unsigned channel, bool loop = false);
  bool playBackgroundSpeech(uint16 id, unsigned channel);
  void playFootstep(unsigned surface, unsigned variant, uint8 volume, int x = -1);  // silent unless surface is 1 to 7
  void playDoor();                                                                  // on channel 0
  void playPointer();
  bool effectPlaying(unsigned channel) const;
  Loop loopOn(unsigned channel) const;
  void stopEffect(unsigned channel);
  void stopEffect();  // pointer, footsteps and effects; not music or speech

  // `shared`: from the lines that belong to no chapter. Answers the length in ms; 0: no recording.
  uint32 playSpeech(uint16 id, bool shared);
  bool speechPlaying() const;
  void stopSpeech();
  // One mouth shape for every 80 ms of the recording; empty when there is no track.
  Common::Array<uint8> mouthTrack(uint16 id, bool shared) const;

private:
  using Stream = std::unique_ptr<Audio::AudioStream>;
  using Place = std::optional<SoundChannel::Position>;

  unsigned bank() const;
  Place placeAt(Common::Point source) const;
  Stream openMusic(uint16 cue, bool loop) const;
  Stream residentSound(uint32 entry);
  SoundChannel &takeEffectChannel(unsigned channel, const Loop &loop);
  bool playPlacedEffect(uint16 cue, const Place &place, uint8 volume, unsigned channel, bool loop);
  bool play(SoundChannel &channel, Audio::Mixer::SoundType type, Stream stream, uint8 volume, const Place &place = {});

  Audio::Mixer &_mixer;
  VelmoraGameType _type;
  uint8 _chapter = 1;
  uint16 _musicCue = 0;
  int _listener = kVelmoraScreenWidth / 2;
  VelmoraResidentArchive _resident;
  SoundChannel _music, _speech, _pointer;
  std::array<SoundChannel, kEffectChannels> _effects;
  std::array<Loop, kEffectChannels> _loops;
  std::array<SoundChannel, kFootstepSurfaces * kFootstepVariants> _footsteps;
};

}  // namespace Kestravel::Velmora
