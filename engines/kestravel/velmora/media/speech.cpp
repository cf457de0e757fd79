/*
 * Times one spoken line and tells which mouth shape belongs to a given moment. start() ends the
 * previous line, plays the recording if there is one, fixes the length and fills the shapes from a
 * recorded track or from the letters. After that finished() and frame() work only from the time
 * they are handed.
 */
#include "velmora/media/speech.h"

#include <algorithm>
#include <string_view>

#include "host/common/log.h"
#include "velmora/media/audio.h"

namespace Kestravel::Velmora {
namespace {

constexpr uint32 kPauseAfterRecording = 150;
constexpr uint32 kShortestSilentLine = 3000, kTimePerCharacter = 55;
constexpr uint32 kShortestShape = 40;

// The letters of the mouth shapes 0 to 10.
constexpr std::string_view kShapeLetters[] = {"mbp", "a", "e", "iy", "o", "uw", "fv", "lr", "szcxj", "tdn", "kgqh"};
constexpr uint8 kClosedMouth = 0, kOtherShape = 11;

// U+00C0 to U+00FF without their accents, capitals and small letters alike.
constexpr std::string_view kPlainLetters = "aaaaaaaceeeeiiiidnooooo ouuuuyts";

// Asked only after the letter search has failed, so plain letters do not get here; digits count as
// spoken.
bool isMark(char32_t character) {
  const bool digit = character >= U'0' && character <= U'9';
  return (character < U'À' && !digit) || (character >= U'\u2000' && character <= U'\u206F');
}

uint8 shapeOf(char32_t character) {
  // Both halves of the range share 32 entries: É (U+00C9) and é (U+00E9) both give 9, an "e". The
  // small ÿ would land on the entry of ß, so it is handled by itself.
  if (character >= U'À' && character < U'ÿ') character = kPlainLetters[character % kPlainLetters.size()];
  if (character == U'ÿ') character = U'y';
  if (character >= U'A' && character <= U'Z') character += U'a' - U'A';
  for (uint8 shape = 0; shape < std::size(kShapeLetters); ++shape) {
    const std::string_view letters = kShapeLetters[shape];
    // Compared as int, since U+0161 cut down to a char would pass for "a".
    if (std::find(letters.begin(), letters.end(), int(character)) != letters.end()) return shape;
  }
  return isMark(character) ? kClosedMouth : kOtherShape;
}

}  // namespace

void VelmoraSpeech::start(const Common::U32String &text, uint16 id, bool shared, uint32 now, uint32 minimum) {
  stop();
  const uint32 sound = id ? _audio.playSpeech(id, shared) : 0;
  const uint32 characters = uint32(text.size());
  _subtitle = text;
  _start = now;
  // A recording that yields no sound is treated as a silent line.
  _recorded = sound > 0;
  // A recording of 2000 ms lasts 2150 unless the minimum is longer. Without one, 40 characters get
  // 3000 ms and 100 get 5500.
  _length = _recorded ? std::max(minimum, sound + kPauseAfterRecording)
                      : std::max(kShortestSilentLine, characters * kTimePerCharacter);
  debugC(2, kDebugScene, "Velmora: '%s', %u ms", Common::toUtf8(text).c_str(), _length);

  if (_lipSync == LipSync::kRecorded && _recorded) _shapes = _audio.mouthTrack(id, shared);
  if (_lipSync == LipSync::kNone || !_shapes.empty() || text.empty()) return;
  for (const char32_t character : text) _shapes.push_back(shapeOf(character));
  // Spreads the letters over the sound: 2000 ms for 25 characters is 80 each, while for 100 it
  // would be 20 and is raised to 40. Empty text has already returned, so the divisor is not 0.
  if (_recorded) _frameDuration = std::max(kShortestShape, sound / characters);
}

// A line without a recording leaves the speech channel alone: another speaker may be using it.
void VelmoraSpeech::stop() {
  if (_recorded) _audio.stopSpeech();
  _recorded = false;
  reset();
}

// Leaves `_recorded` set, so the next stop(), including the one in start(), still ends the sound.
void VelmoraSpeech::reset() {
  _subtitle.clear();
  _shapes.clear();
  _length = 0;
  _frameDuration = kShapeTime;
}

// The unsigned difference stays right when the clock wraps round; a length of 0 is over at once.
bool VelmoraSpeech::finished(uint32 now) const { return now - _start >= _length; }

uint8 VelmoraSpeech::frame(uint32 now) const {
  const uint32 index = (now - _start) / _frameDuration;
  if (finished(now) || index >= _shapes.size() || _shapes[index] > kOtherShape) return kClosedMouth;
  return _shapes[index];
}

}  // namespace Kestravel::Velmora
