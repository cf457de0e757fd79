/*
 * Works out where the player is and which picture shows him. walkTo() sets the way, walk() moves
 * him along it and reports footfalls, and pose() picks a walking or standing frame. At rest
 * VelmoraIdleHead supplies the head, unless a mouth shape is given.
 */
#include "velmora/scene/player.h"

namespace Kestravel::Velmora {
namespace {

constexpr uint32 kCelTime = 60, kWalkCels = 12, kFootstepTime = 360;

// A turn of the head: six pictures out, a look, six pictures back.
constexpr uint32 kTurnPictures = 6, kTurnOut = kTurnPictures * kCelTime, kTurnBack = kTurnOut + 500;
// 360 ms out, 500 ms of looking and 360 ms back: 1220 ms.
constexpr uint32 kTurnTime = kTurnBack + kTurnOut;
constexpr uint8 kFirstHeadOfOneSide = 12, kFirstHeadOfOtherSide = 19;
constexpr uint32 kShortestRest = 3000, kLongestRest = 8000;

}  // namespace

void VelmoraIdleHead::update(uint32 ms, bool resting, Common::RandomSource &random) {
  // Forgets the drawn rest too, so the next one starts from zero with a new length. A requested
  // look around goes on regardless.
  if (!resting && !_lookingAround) {
    *this = {};
    return;
  }
  _time += ms;
  if (_turn == Turn::kNone) {
    if (!_rest) _rest = kShortestRest + random.getRandomNumber(kLongestRest - kShortestRest);
    if (_time < *_rest) return;
    _turn = random.getRandomBit() ? Turn::kOneSide : Turn::kOtherSide;
    _time = 0;
  } else if (_time >= kTurnTime && _lookingAround && _turn == Turn::kOneSide) {
    _turn = Turn::kOtherSide;
    // The time beyond the first turn counts for the second.
    _time -= kTurnTime;
  } else if (_time >= kTurnTime) {
    *this = {};
  }
}

void VelmoraIdleHead::lookAround() {
  _turn = Turn::kOneSide;
  _lookingAround = true;
  _time = 0;
}

// At 130 ms step is 2 and the first side shows 13; at 980 ms it is 4 again, on the way back, and
// shows 15. Without a turn _time measures the rest, and step means nothing.
uint8 VelmoraIdleHead::frame() const {
  const uint32 step = _time < kTurnOut    ? _time / kCelTime
                      : _time < kTurnBack ? kTurnPictures
                                          : kTurnPictures - (_time - kTurnBack) / kCelTime;
  if (_turn == Turn::kNone || step == 0) return 0;
  return uint8((_turn == Turn::kOneSide ? kFirstHeadOfOneSide : kFirstHeadOfOtherSide) + step - 1);
}

void Player::place(Common::Point point) { _path.reset(point); }

void Player::face(Facing facing) {
  if (facing != kKeepFacing) _facing = facing;
}

void Player::lookAt(Common::Point point) {
  if (point != position()) _facing = velmoraFacingTo(position(), point);
}

void Player::walkTo(Common::Point point, Facing facing, const VelmoraWalkMap *map) {
  // A new target during a walk keeps the rhythm of the legs.
  if (!_path.active()) _walkTime = 0;
  if (point == Common::Point())
    _path.clear();
  else if (map)
    _path.findPath(*map, point);
  else
    _path.straightTo(point);
  _arrivalFacing = facing;
  // No way was set or found, so walk() will not get to turn him.
  if (!_path.active()) face(facing);
}

void Player::stop() { _path.clear(); }

bool Player::walk(uint32 ms, float speed) {
  if (!walking() || !_path.advance(ms * speed, _facing)) return false;
  if (!_path.active()) face(_arrivalFacing);
  _walkTime += ms;
  // True when a multiple of 360 ms was passed in this call: 350 plus 20 leaves 10, which is below
  // 20. The 12 cels take 720 ms, so a round has two footfalls.
  return _walkTime % kFootstepTime < ms;
}

void Player::pose(VelmoraActor &actor, std::optional<uint8> mouth) const {
  // Frame 0 is for standing; the walk uses 1 to 12.
  if (walking())
    actor.setFrame(_facing, uint8(_walkTime / kCelTime % kWalkCels + 1));
  else
    actor.setFrame(_facing, 0, mouth.value_or(head.frame()));
}

}  // namespace Kestravel::Velmora
