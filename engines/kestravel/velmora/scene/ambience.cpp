/*
 * Brings the sound in line with a room's Ambience. begin() settles the looping effects and decides
 * whether the music goes on, starts now or waits. update() then takes the elapsed time, starts
 * music again after a pause and drops in street noises by chance. A room in chapter mode gets its
 * music from the table here, while its own volume still applies.
 */
#include "velmora/scene/ambience.h"

#include <algorithm>

#include "velmora/media/audio.h"

namespace Kestravel::Velmora {
namespace {

// Indexed by chapter; entry 0 is blank so that chapter 1 has index 1.
const Ambience kMusicOfChapter[] = {
    {},
    {.mode = Ambience::kOutdoor, .cue = 12, .cues = 4, .first = 11},
    {.mode = Ambience::kOnce, .cue = 12, .restart = true},
    {.mode = Ambience::kLoop, .cue = 12},
    {.mode = Ambience::kLoop, .cue = 11},
    {.mode = Ambience::kOutdoor, .cue = 12, .cues = 3},
    {.mode = Ambience::kOutdoor, .cue = 12, .cues = 5, .restart = true},
};
const Ambience kMuseumDemoMusic{.mode = Ambience::kLoop, .cue = 11};
constexpr std::array<int, 4> kMusicPauses{0, 15'000, 30'000, 60'000};

constexpr uint16 kFirstStreetNoise = 74, kStreetNoises = 5;
constexpr uint32 kStreetChanceTime = 250, kStreetChance = 50;

}  // namespace

const Ambience &AmbiencePlayer::musicOf(const Ambience &room) const {
  if (_audio.gameType() == VelmoraGameType::kMuseumDemo) return kMuseumDemoMusic;
  return room.mode == Ambience::kChapter ? kMusicOfChapter[_audio.chapter()] : room;
}

void AmbiencePlayer::begin(const Ambience &room, bool entering) {
  beginEffects(room);
  const Ambience &music = musicOf(room);
  if (music.mode == Ambience::kSilent) return;

  // Music that is already playing goes on, with at most its volume set, unless this is an arrival
  // and the ambience asks for a restart.
  if (_audio.musicPlaying() && !(entering && music.restart)) {
    if (room.volume) _audio.setMusicVolume(room.volume);
  } else if (music.first) {
    playMusic(room, music.first);
  } else if (music.mode != Ambience::kOutdoor || music.restart) {
    // Outdoor music without `first` or `restart` does not begin here; updateMusic() starts it
    // after a pause.
    playMusic(room, anyBut(_audio.musicCue(), music.cue, music.cues));
  }
}

void AmbiencePlayer::resumeAfterFilm(const Ambience &room) {
  if (musicOf(room).mode != Ambience::kSilent) _audio.setMusicVolume();
  begin(room, false);
}

void AmbiencePlayer::beginEffects(const Ambience &room) {
  for (unsigned channel = 0; channel < VelmoraAudio::kEffectChannels; ++channel) {
    const VelmoraAudio::Loop playing = _audio.loopOn(channel);
    const auto effect = std::ranges::find(room.effects, channel, &Ambience::Effect::channel);
    if (effect == room.effects.end()) {
      if (playing.cue) _audio.stopEffect(channel);
    } else if (playing == VelmoraAudio::Loop{effect->cue, effect->volume, effect->music}) {
      // The same loop plays on without a break.
      continue;
    } else if (effect->music) {
      _audio.playMusicEffect(effect->cue, effect->volume, channel, true);
    } else if (effect->source != Common::Point()) {
      _audio.playEffectAt(effect->cue, effect->source, effect->volume, channel, true);
    } else {
      _audio.playEffect(effect->cue, effect->volume, channel, true);
    }
  }
}

void AmbiencePlayer::update(const Ambience &room, uint32 ms) {
  updateMusic(room, ms);
  if (room.street) updateStreet(room, ms);
}

void AmbiencePlayer::playMusic(const Ambience &room, uint16 cue) {
  _audio.playMusic(cue, musicOf(room).mode == Ambience::kLoop);
  if (room.volume) _audio.setMusicVolume(room.volume);
  _pause.reset();
}

void AmbiencePlayer::updateMusic(const Ambience &room, uint32 ms) {
  const Ambience &music = musicOf(room);
  if ((music.mode != Ambience::kAgain && music.mode != Ambience::kOutdoor) || _audio.musicPlaying()) {
    _pause.reset();
    return;
  }
  // Drawn once for each silence and counted down by later updates; 0 starts the music in this same
  // call.
  if (!_pause) _pause = kMusicPauses[_random.getRandomNumber(kMusicPauses.size() - 1)];
  *_pause -= int(ms);
  if (*_pause <= 0) playMusic(room, anyBut(_audio.musicCue(), music.cue, music.cues));
}

void AmbiencePlayer::updateStreet(const Ambience &room, uint32 ms) {
  _streetTime += ms;
  if (_streetTime < kStreetChanceTime) return;
  _streetTime = 0;
  // One chance in 50 about every 250 ms comes to roughly one noise in 12.5 seconds while the
  // channel is free.
  if (_audio.effectPlaying(room.streetChannel) || _random.getRandomNumber(kStreetChance - 1) != 0) return;
  _lastStreetNoise = anyBut(_lastStreetNoise, kFirstStreetNoise, kStreetNoises);
  _audio.playEffect(_lastStreetNoise, room.street, room.streetChannel);
}

uint16 AmbiencePlayer::anyBut(uint16 last, uint16 first, unsigned count) {
  // A single cue has no other to change to, and the loop below would never end if it were also the
  // last. With first 12, count 3 and last 13 the result is 12 or 14.
  if (count == 1) return first;
  uint16 cue = last;
  while (cue == last) cue = uint16(first + _random.getRandomNumber(count - 1));
  return cue;
}

}  // namespace Kestravel::Velmora
