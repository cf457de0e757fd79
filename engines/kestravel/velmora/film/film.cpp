#include "velmora/film/film.h"

#include <algorithm>

#include "host/common/log.h"
#include "host/common/stream.h"
#include "velmora/media/film.h"

namespace Kestravel::Velmora {
namespace {

FilmRow firstCutOf(const FilmRow &row) { return {row.op, row.a, row.b, row.c, row.d}; }

FilmRow secondCutOf(const FilmRow &row) {
  FilmRow cut = firstCutOf(row);
  if (row.first >= 0) cut.a = row.first;
  if (row.last >= 0) cut.b = row.last;
  if (row.portrait != FilmRow::kSamePortrait) cut.c = row.portrait;
  return cut;
}

bool needsFilmFrames(const FilmRow &row) {
  if (row.still >= 0) return !row.stillFile;
  return row.op == FilmOp::kPlay || (row.op == FilmOp::kStill && !row.b);
}

Common::Array<FilmRow> firstCut(const Film &source) {
  Common::Array<FilmRow> rows;
  for (const FilmRow &row : source.rows) {
    if (row.cuts & FilmRow::kFirstCut) rows.push_back(firstCutOf(row));
  }
  return rows;
}

Common::Array<FilmRow> secondCut(const Film &source) {
  Common::Array<FilmRow> rows;
  uint16 number = 0, mainPart = 1, loadedPart = 1;
  for (const FilmRow &row : source.rows) {
    if (!(row.cuts & FilmRow::kSecondCut)) continue;
    if (row.op == FilmOp::kLoad) {
      number = row.a;
      loadedPart = mainPart = std::max<uint16>(row.b, 1);
    }
    const uint16 part = row.part ? row.part : mainPart;
    if (needsFilmFrames(row) && part != loadedPart) {
      rows.push_back(film::load(number, part));
      loadedPart = part;
    }
    if (row.still >= 0) rows.push_back(film::still(row.still, row.stillFile));
    rows.push_back(secondCutOf(row));
  }
  return rows;
}

}  // namespace

Common::Array<FilmRow> cutFilm(const Film &film, bool second) { return second ? secondCut(film) : firstCut(film); }

Film museumFilm(unsigned number) {
  constexpr char kLetter = 'D';
  const Common::String name = velmoraFilmName(kLetter, number + 1, 1);
  if (Common::File::exists(name)) return {kLetter, {film::load(number + 1), film::play()}};
  warning("Velmora: film %s is missing", name.c_str());
  return {kLetter, {}};
}

}  // namespace Kestravel::Velmora
