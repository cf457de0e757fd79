#include "chapter2/mural.h"

#include <algorithm>
#include <numeric>
#include <utility>

namespace Kestravel {

bool Mural::isDealt() const {
  for (uint8 tile = 1; tile <= kTiles; ++tile)
    if (std::ranges::count(_tiles.subspan(1), tile) != 1) return false;
  return true;
}

void Mural::deal(Common::RandomSource &random) {
  std::iota(_tiles.begin(), _tiles.end(), 0);
  while (countRight() > 0) {  // about one shuffle in three will do
    for (uint8 last = kTiles; last > 1; --last) std::swap(_tiles[last], _tiles[1 + random.getRandomNumber(last - 1)]);
  }
}

Mural::Pick Mural::pick(uint8 position, bool rightTilesAreFixed) {
  if (position == 0 || position > kTiles) return Pick::kMissed;
  if (rightTilesAreFixed && liesRight(position)) return Pick::kRefused;
  if (!_selected) {
    _selected = position;
    return Pick::kSelected;
  }

  const uint8 other = std::exchange(_selected, 0);
  if (other == position) return Pick::kDeselected;
  const unsigned before = countRight();
  std::swap(_tiles[other], _tiles[position]);
  return countRight() > before ? Pick::kPlaced : Pick::kSwapped;
}

unsigned Mural::countRight() const {
  unsigned count = 0;
  for (uint8 position = 1; position <= kTiles; ++position) count += liesRight(position);
  return count;
}

}  // namespace Kestravel
