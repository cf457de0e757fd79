// Plays the rows of a film: pictures, lines and sound.
#pragma once

#include <optional>

#include "host/common/random.h"
#include "velmora/film/film.h"
#include "velmora/film/film_screen.h"
#include "velmora/film/spoken_lines.h"

namespace Kestravel::Velmora {

// A film ends only in update(), also when it was skipped or has no rows.
class VelmoraSequence {
public:
  explicit VelmoraSequence(VelmoraAudio &audio) : _audio(audio), _lines(audio) {}

  void start(const Film &film, const SceneTextStore &texts, uint32 now);  // copies the film; the texts must stay
  void update(uint32 now);
  bool active() const { return _active; }
  bool skipped() const { return _skipped; }
  void skip();  // of the rows ahead only the last music row and the volume rows behind it run
  void skipSpeech();
  const Common::U32String &subtitle() const { return _lines.subtitle(); }
  uint8 speechFrame() const { return _lines.mouth(_now); }
  void draw(DrawTarget surface) const;
  bool black() const { return _screen.black(); }

private:
  void silence();
  void setRows(Common::Array<FilmRow> rows);
  void runRows();
  void begin(const FilmRow &row);
  bool waitsAt(const FilmRow &row);
  void queueLines(uint16 cue, unsigned first, unsigned last, bool fixed);
  bool playRange(const FilmRow &row);
  uint32 framesIn(uint32 ms) const;
  bool twitches();

  VelmoraAudio &_audio;
  Common::RandomSource _random{"velmoraFilm"};
  SpokenLines _lines;
  FilmScreen _screen;
  const SceneTextStore *_texts = nullptr;
  Common::Array<FilmRow> _rows;
  size_t _position = 0;
  uint32 _now = 0;
  std::optional<uint32> _rowStart;    // none until the row has begun
  std::optional<uint32> _rangeStart;  // none until the update after the range's first picture
  uint32 _lastTwitchChance = 0;
  uint8 _frameRate = 0;
  bool _skipRequested = false;
  bool _keepEffects = false;
  bool _active = false;
  bool _skipped = false;
};

}  // namespace Kestravel::Velmora
