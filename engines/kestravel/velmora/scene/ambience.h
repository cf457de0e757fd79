// Keeps a room's music, looping effects and street noises going.
#pragma once

#include <optional>

#include "host/common/random.h"
#include "velmora/scene/room.h"

namespace Kestravel::Velmora {

class VelmoraAudio;

inline const Ambience kMusicLeftAlone{.mode = Ambience::kSilent};

class AmbiencePlayer {
public:
  AmbiencePlayer(VelmoraAudio &audio, Common::RandomSource &random) : _audio(audio), _random(random) {}

  // Looping effects that the room does not name stop here.
  void begin(const Ambience &room, bool entering);
  void resumeAfterFilm(const Ambience &room);  // which may have left its music at another volume
  void update(const Ambience &room, uint32 ms);

private:
  const Ambience &musicOf(const Ambience &room) const;
  void beginEffects(const Ambience &room);
  void playMusic(const Ambience &room, uint16 cue);
  void updateMusic(const Ambience &room, uint32 ms);
  void updateStreet(const Ambience &room, uint32 ms);
  uint16 anyBut(uint16 last, uint16 first, unsigned count);

  VelmoraAudio &_audio;
  Common::RandomSource &_random;
  std::optional<int> _pause;  // ms until the music begins anew
  uint32 _streetTime = 0;
  uint16 _lastStreetNoise = 0;
};

}  // namespace Kestravel::Velmora
