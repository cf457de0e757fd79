/*
 * Plays a card game as a fixed list of shots, in which just the ending depends on the result. play
 * builds the list, then puts one shot after another into _shot, which draw reads. Outside play
 * _shot is empty and running is false; draw reads it without a test, so it must not be called
 * then.
 */
#include "chapter4/poker_game.h"

namespace Kestravel {
namespace {

using Shot = PokerGame::Shot;

// clang-format off
constexpr Shot kDealing[] = {{16, 0}, {17, 1}, {18, 2}, {19, 3}, {20, 4}, {20, 5}, {20, 6}};
constexpr Shot kOddRound[] = {{20, 8}, {20, 9}, {20, 10}, {20, 9}, {20, 8}, {20, 7}};
constexpr Shot kEvenRound[] = {{21, 7}, {22, 7}, {23, 7}, {22, 7}, {21, 7}, {20, 7}};
constexpr Shot kAfterRound[] = {{20, 7}};
constexpr Shot kLosing[] = {{20, 6}, {19, 5}, {18, 4}, {17, 3}, {16, 2}, {16, 1}, {16, 0}, {16, 0}, {16, 0}, {16, 0}};
constexpr Shot kWinning[] = {
    {1, 6}, {2, 5}, {3, 4}, {4, 3}, {5, 2}, {6, 1}, {7, 0}, {8, 0}, {9, 0}, {10, 0}, {11, 0}, {12, 0}, {13, 0},
    {13, 0, true}, {13, 1, true}, {13, 2, true}, {13, 3, true}, {14, 4, true}, {15, 5, true},
    {25, 6, true}, {26, 7, true}, {24, 8, true}, {24, 9, true}, {24, 10, true}, {24, 11, true},
};
// clang-format on

Common::Array<Shot> shotsOfGame(bool wins) {
  // Ten rounds of 6 + 1 shots after 7 of dealing make 77; losing adds 10, winning 25. The longest
  // game thus has 102 shots, within the range of the uint8 index that play uses.
  constexpr int kRounds = 10, kTableBlockRound = 7;

  Common::Array<Shot> shots;
  const auto add = [&](std::span<const Shot> phase, bool overTableBlock = false) {
    for (const Shot &shot : phase) shots.push_back({shot.table, shot.hand, shot.winningHand, overTableBlock});
  };
  add(kDealing);
  for (int round = 1; round <= kRounds; ++round) {
    add(round % 2 ? kOddRound : kEvenRound, round > kTableBlockRound);
    // With >= here and > above, the table block starts at the shot that closes round 7 and lasts
    // until round 10 ends.
    add(kAfterRound, round >= kTableBlockRound);
  }
  if (wins)
    add(kWinning);
  else
    add(kLosing);
  return shots;
}

}  // namespace

void PokerGame::play(bool wins) {
  const Common::Array<Shot> shots = shotsOfGame(wins);
  _scene.playAnimationFrames([&](uint8 shot) { _shot = shots[shot]; },
                             AnimationFrameRange(shots.size(), 75).noFinalFrameDelay());
  _shot.reset();
}

void PokerGame::draw() {
  if (_shot->overTableBlock) _scene.drawBlocks(20);
  _scene.drawSprite(13, 27, _shot->table);
  if (_shot->winningHand)
    _scene.drawSprite(17, 12, _shot->hand);
  else
    _scene.drawSprite(14, 11, _shot->hand);
}

}  // namespace Kestravel
