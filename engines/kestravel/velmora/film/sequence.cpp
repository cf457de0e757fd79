/*
 * Steps through the rows of a film, doing what each asks for and holding at those that take time.
 * start() sets up the rows and runs the first ones at once; each later update() moves the spoken
 * lines on and then resumes at the waiting row. begin() acts once per row, while waitsAt() is
 * asked again with each update until it lets the row go. When the rows run out, update() silences
 * the film, blanks the screen and becomes inactive.
 */
#include "velmora/film/sequence.h"

#include <algorithm>

#include "host/common/stream.h"
#include "velmora/media/audio.h"

namespace Kestravel::Velmora {
namespace {

constexpr uint32 kTwitchInterval = 80;
constexpr uint32 kTwitchOdds = 25;

// What is left of the rows when they are skipped: the music that they would end with.
Common::Array<FilmRow> closingMusic(std::span<const FilmRow> rows) {
  Common::Array<FilmRow> music;
  for (const FilmRow &row : rows) {
    // A music row throws away what was gathered before it: music A, volume, music B, volume leaves
    // B and the last volume.
    if (row.op == FilmOp::kMusic) music = {row};
    if (row.op == FilmOp::kMusicVolume) music.push_back(row);
  }
  return music;
}

}  // namespace

void VelmoraSequence::start(const Film &film, const SceneTextStore &texts, uint32 now) {
  // Must be set before silence(), which reads it: the new film decides whether effects already
  // playing go on.
  _keepEffects = film.keepEffects;
  _frameRate = film.frameRate;
  silence();
  _audio.stopSpeech();
  _screen.reset(film.letter);
  _texts = &texts;
  _now = now;
  _active = true;
  _skipped = false;
  setRows(cutFilm(film, Common::File::exists(film.secondCut)));
  runRows();
}

void VelmoraSequence::update(uint32 now) {
  if (!_active) return;
  _now = now;
  // Lines move on before the rows, so a row waiting for the end of speech can finish in this same
  // update.
  _lines.update(now);
  runRows();
  if (_position < _rows.size()) return;
  silence();
  _screen.reset(0);
  _active = false;
}

void VelmoraSequence::skip() {
  if (!_active) return;
  _skipped = true;
  _lines.clear();
  // The span starts at the row being waited on, and closingMusic() copies from it before setRows()
  // replaces the array. The remaining rows run with the next update().
  setRows(closingMusic(std::span(_rows).subspan(_position)));
}

// With nothing being spoken, the request is kept for a kWaitSkip row. That row clears it when it
// begins, so an earlier request does not count.
void VelmoraSequence::skipSpeech() {
  if (_lines.speaking())
    _lines.skipRow(_now);
  else
    _skipRequested = true;
}

void VelmoraSequence::draw(DrawTarget surface) const {
  if (_active) _screen.draw(surface, speechFrame());
}

void VelmoraSequence::silence() {
  _lines.clear();
  if (!_keepEffects) _audio.stopEffect();
}

void VelmoraSequence::setRows(Common::Array<FilmRow> rows) {
  _rows = std::move(rows);
  _position = 0;
  _rowStart.reset();
}

void VelmoraSequence::runRows() {
  for (; _position < _rows.size(); ++_position) {
    // An empty _rowStart means that the row has not begun. It stays set while the row waits, which
    // keeps begin() from loading or queueing again at the next update.
    if (!_rowStart) begin(_rows[_position]);
    if (waitsAt(_rows[_position])) return;
    _rowStart.reset();
  }
}

void VelmoraSequence::begin(const FilmRow &row) {
  _rowStart = _now;
  switch (row.op) {
  case FilmOp::kLoad: _screen.load(row.a, row.b); break;
  case FilmOp::kPlay:
    _screen.seekFrame(row.a);
    _rangeStart.reset();
    break;
  case FilmOp::kStill: _screen.showStill(row.a, row.b); break;
  case FilmOp::kPicture: _screen.showPicture(row.a); break;
  case FilmOp::kSpeak:
    _screen.showPortrait(row.c, row.d);
    queueLines(row.a, row.b, row.b, false);
    break;
  case FilmOp::kLines: queueLines(row.a, row.b, std::max<unsigned>(row.b, row.c), row.d); break;
  case FilmOp::kWaitLines:
    if (row.c) _screen.showPortrait(row.c, row.d);
    break;
  case FilmOp::kWaitSkip: _skipRequested = false; break;
  case FilmOp::kMusic:
    _audio.playMusic(row.a, row.c);
    _audio.setMusicVolume(row.b);
    break;
  case FilmOp::kMusicVolume: _audio.setMusicVolume(row.a); break;
  case FilmOp::kEffect: _audio.playEffect(row.a, row.b, row.c, row.d); break;
  // Zero takes the call without a number; other values are one higher than what is passed on, so 1
  // stops effect 0.
  case FilmOp::kStopEffect: row.a ? _audio.stopEffect(row.a - 1) : _audio.stopEffect(); break;
  case FilmOp::kFootstep: _audio.playFootstep(row.a, _random.getRandomBit(), row.b, kVelmoraScreenWidth / 2); break;
  case FilmOp::kWaitEffect:
  case FilmOp::kWait: break;
  }
}

bool VelmoraSequence::waitsAt(const FilmRow &row) {
  switch (row.op) {
  case FilmOp::kPlay: return playRange(row);
  case FilmOp::kSpeak:
  case FilmOp::kWaitLines: return _lines.speaking();
  case FilmOp::kWaitSkip: return !_skipRequested;
  // Goes on when effect 0 ends or after row.a milliseconds, whichever comes first.
  case FilmOp::kWaitEffect: return _audio.effectPlaying(0) && _now - *_rowStart < row.a;
  case FilmOp::kWait: return _now - *_rowStart < row.a;
  default: return false;
  }
}

void VelmoraSequence::queueLines(uint16 cue, unsigned first, unsigned last, bool fixed) {
  for (unsigned line = first; line <= last; ++line)
    _lines.add(*_texts, fixed ? _texts->staticSpeechCue(cue, line) : _texts->stageCue(cue, line), fixed, _now);
}

// True while the range goes on. Its clock starts with the update after its first picture, so loading costs no frames.
bool VelmoraSequence::playRange(const FilmRow &row) {
  if (_now == *_rowStart) return true;
  if (!_rangeStart) _rangeStart = _lastTwitchChance = _now;

  const Run run = Run(row.c);
  const bool spoken = !_lines.speaking();
  if (spoken && (run == Run::kWhileSpeaking || run == Run::kUntilSpoken)) return false;

  // Except with kEnd, an end before the start gives a range of one frame.
  const uint32 last = row.b == film::kEnd ? _screen.video().frameCount() - 1 : std::max(row.a, row.b);
  const uint32 length = last - row.a + 1;
  uint32 played = framesIn(_now - *_rangeStart);
  // Looping wraps the count: in frames 10 to 14 the length is 5, so 7 played frames become 2 and
  // frame 12 is shown.
  if (run == Run::kWhileSpeaking) played %= length;
  _screen.showFrame(std::min(row.a + played, last));
  if (played < length) return true;

  // A kTwitch range rests on its last frame while speech goes on, until twitches() restarts its
  // clock and it plays again.
  if (run != Run::kTwitch || spoken) return false;
  if (twitches()) _rangeStart = _now;
  return true;
}

uint32 VelmoraSequence::framesIn(uint32 ms) const {
  // At 15 frames a second, 200 ms give 3 frames. The product is taken in 64 bits, as it could
  // overflow 32; a rate of zero leaves the timing to the video.
  return _frameRate ? uint32(uint64(ms) * _frameRate / 1000) : _screen.video().frameAtTime(ms);
}

bool VelmoraSequence::twitches() {
  // At most one chance in 80 ms, each 1 in 25, so a twitch comes after two seconds or more on
  // average.
  if (_now - _lastTwitchChance < kTwitchInterval) return false;
  _lastTwitchChance = _now;
  return _random.getRandomNumber(kTwitchOdds - 1) == 0;
}

}  // namespace Kestravel::Velmora
