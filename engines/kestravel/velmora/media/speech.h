// One spoken line: its sound, its subtitle, its length and the speaker's mouth.
#pragma once

#include "host/common/types.h"

namespace Kestravel::Velmora {

class VelmoraAudio;

class VelmoraSpeech {
public:
  enum class LipSync { kNone, kLetters, kRecorded };  // kRecorded takes the letters where no track is recorded

  VelmoraSpeech(VelmoraAudio &audio, LipSync lipSync) : _audio(audio), _lipSync(lipSync) {}

  // `id` 0: no recording. A recorded line lasts at least `minimum` ms, any other by the length of its text.
  void start(const Common::U32String &text, uint16 id, bool shared, uint32 now, uint32 minimum);
  void stop();   // sound, subtitle and mouth
  void reset();  // subtitle and mouth only

  bool finished(uint32 now) const;  // also before the first line and after stop() or reset()
  uint8 frame(uint32 now) const;    // the mouth shape, 0 to 11; 0 outside a line
  uint32 frameDuration() const { return _frameDuration; }
  const Common::U32String &subtitle() const { return _subtitle; }  // empty: silent

private:
  static constexpr uint32 kShapeTime = 80;

  VelmoraAudio &_audio;
  LipSync _lipSync;
  Common::U32String _subtitle;
  Common::Array<uint8> _shapes;
  uint32 _start = 0, _length = 0, _frameDuration = kShapeTime;
  bool _recorded = false;
};

}  // namespace Kestravel::Velmora
