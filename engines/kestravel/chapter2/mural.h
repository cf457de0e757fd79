// The rules of the scarab mural: 48 tiles lie out of order, and the player swaps two at a time.
#pragma once

#include <span>

#include "host/common/random.h"
#include "host/common/types.h"

namespace Kestravel {

enum : uint8 { kMuralUnsolved, kMuralGuided, kMuralSolved, kMuralSolvedGuided };  // kMuralState

// Positions and tiles count from 1, row by row; tile p belongs at position p.
class Mural {
public:
  static constexpr uint8 kColumns = 6, kTiles = 48;
  enum class Pick : uint8 { kMissed, kRefused, kSelected, kDeselected, kSwapped, kPlaced };  // kPlaced: more are right

  explicit Mural(std::span<uint8> tiles) : _tiles(tiles) {}  // the game's kMuralTiles

  bool isDealt() const;
  void deal(Common::RandomSource &random);  // no tile lies right
  Pick pick(uint8 position, bool rightTilesAreFixed);

  uint8 tileAt(uint8 position) const { return _tiles[position]; }
  bool liesRight(uint8 position) const { return tileAt(position) == position; }
  bool isSolved() const { return countRight() == kTiles; }
  uint8 selected() const { return _selected; }  // 0: none

private:
  unsigned countRight() const;

  std::span<uint8> _tiles;
  uint8 _selected = 0;
};

}  // namespace Kestravel
