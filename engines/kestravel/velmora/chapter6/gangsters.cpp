/*
 * Animates the two gangsters as a pair of small state machines, each with a pose and a position in
 * that pose's frame list. update() turns elapsed time into steps; a step moves a transition on by
 * one frame, or lets chance decide what a standing gangster does next. A target pose overrides
 * chance until both have reached it. Spoken lines go out through a callback, and _taunter
 * remembers who is speaking until the situation says that the line is over.
 */
#include "velmora/chapter6/gangsters.h"

#include <algorithm>
#include <utility>

namespace Kestravel::Velmora {
namespace {

// soundAt counts positions in the list from 0, not clip frames: the first gangster's kRestToFirst
// starts at frame 1, so position 8 is frame 9.
struct PoseFrames {
  FrameList frames;  // of a talking attitude: its twelve mouth shapes
  std::optional<unsigned> soundAt = {};
};

// clang-format off
const PoseFrames kPoses[Gangsters::kCount][Gangsters::kGestureBack + 1] = {
  {
    /* kRest          */ {.frames = {{0}}},
    /* kRestToFirst   */ {.frames = {{1, 49}}, .soundAt = 8},
    /* kFirst         */ {.frames = {{49, 60}}},
    /* kFirstToSecond */ {.frames = {{63, 84}}, .soundAt = 12},
    /* kSecond        */ {.frames = {{84, 95}}},
    /* kSecondToFirst */ {.frames = {{83, 63}, {49}}, .soundAt = 8},
    /* kGestureOut    */ {.frames = {{98, 107}}},
    /* kGestureHeld   */ {.frames = {{107}}},
    /* kGestureBack   */ {.frames = {{106, 98}, {84}}},
  },
  {
    /* kRest          */ {.frames = {{0}}},
    /* kRestToFirst   */ {.frames = {{1, 35}}},
    /* kFirst         */ {.frames = {{35, 46}}},
    /* kFirstToSecond */ {.frames = {{48, 108}}, .soundAt = 24},
    /* kSecond        */ {.frames = {{108, 119}}},
    /* kSecondToFirst */ {.frames = {{107}, {107, 48}, {35}}, .soundAt = 26},
    /* kGestureOut    */ {.frames = {{107, 98}, {98, 94}}},
    /* kGestureHeld   */ {.frames = {{94}}},
    /* kGestureBack   */ {.frames = {{95, 108}, {108}}},
  },
};
// clang-format on

constexpr uint16 kMovingSounds[Gangsters::kCount] = {53, 54};
constexpr unsigned kChannels[Gangsters::kCount] = {VelmoraAudio::kFigureChannel, VelmoraAudio::kSecondFigureChannel};
// A position within a standing pose's list: for the first gangster in kFirst it is frame 49 + 6 =
// 55.
constexpr unsigned kBlink = 6;

}  // namespace

void Gangsters::takePlaces(bool knowPlayer) {
  for (unsigned gangster = 0; gangster < kCount; ++gangster)
    setPose(gangster, knowPlayer && _random.getRandomBit() ? kFirst : kRest);
  letReply(_random.getRandomBit());
}

void Gangsters::update(uint32 now, const Situation &situation) {
  if (!situation.tauntGoesOn) _taunter.reset();
  for (unsigned steps = _clock.steps(now); steps > 0; --steps)
    for (unsigned gangster = 0; gangster < kCount; ++gangster) step(gangster, situation);
  // The target is dropped only when both stand in it. Until then moving() holds back passTime(),
  // so the one who arrives first waits for the other.
  if (std::ranges::all_of(_gangsters, [this](const Gangster &he) { return he.pose == _target; })) _target.reset();
}

// Both start the transition at once, whatever they were doing. The target kFirst calls nobody in
// step(); it just keeps moving() true until both have arrived.
void Gangsters::moveBackToFirst() {
  _target = kFirst;
  for (unsigned gangster = 0; gangster < kCount; ++gangster) setPose(gangster, kSecondToFirst);
}

void Gangsters::letReply(unsigned gangster) {
  _gangsters[gangster].mayReply = true;
  _gangsters[1 - gangster].mayReply = false;
}

// A mouth shape replaces the position only in the two talking attitudes; the other lists hold no
// mouth shapes.
unsigned Gangsters::frame(unsigned gangster, std::optional<uint8> mouth) const {
  const Gangster &he = _gangsters[gangster];
  const bool talks = mouth && (he.pose == kFirst || he.pose == kSecond);
  return kPoses[gangster][he.pose].frames.frameAt(talks ? *mouth : he.position);
}

void Gangsters::step(unsigned gangster, const Situation &situation) {
  Gangster &he = _gangsters[gangster];
  const bool called = _target == kSecond;
  switch (he.pose) {
  case kRest:
    if (called || oneIn(35)) setPose(gangster, kRestToFirst);
    return;
  case kGestureHeld:
    if (called || oneIn(15)) setPose(gangster, kGestureBack);
    return;
  case kFirst:
  case kSecond:
    if (called && he.pose == kFirst) setPose(gangster, kFirstToSecond);
    // Clearing the position here ends a blink after one step, and nothing else is decided in that
    // step.
    if (std::exchange(he.position, 0) == kBlink) return;
    if (!moving() && situation.undisturbed && !taunting(gangster)) passTime(gangster);
    return;
  default: break;
  }

  const PoseFrames &shown = kPoses[gangster][he.pose];
  // Testing for the last frame before advancing keeps the position inside the list, and the last
  // frame is shown for a full step.
  if (he.position + 1 == shown.frames.frames().size()) return setPose(gangster, poseAfter(he.pose, situation));
  if (++he.position == shown.soundAt) _audio.playEffect(kMovingSounds[gangster], 178, kChannels[gangster]);
}

void Gangsters::passTime(unsigned gangster) {
  Gangster &he = _gangsters[gangster];
  if (oneIn(15)) {
    he.position = kBlink;
    return;
  }

  if (he.pose == kFirst) {
    if (_random.getRandomNumber(4) <= 1) return setPose(gangster, kFirstToSecond);
    if (!_taunter && std::exchange(he.mayReply, false)) speak(gangster, kReply);
    return;
  }
  // Of twenty equal lots, 1 starts a gesture, 0, 2 and 3 lead back to the first attitude, 4 is a
  // taunt, and the other fifteen change nothing.
  const unsigned lot = _random.getRandomNumber(19);
  if (lot <= 3) setPose(gangster, lot == 1 ? kGestureOut : kSecondToFirst);
  if (lot == 4 && !_taunter) taunt(gangster);
}

// Draws until the line differs from his previous one, so there must be at least two taunts. The
// right to reply then passes to the other, who uses it in passTime() once he is in the first
// attitude and nobody is speaking.
void Gangsters::taunt(unsigned gangster) {
  std::optional<uint8> &line = _gangsters[gangster].lastTaunt;
  const std::optional<uint8> last = line;
  while (line == last) line = uint8(_random.getRandomNumber(kReply - 1));
  speak(gangster, *line);
  letReply(1 - gangster);
}

void Gangsters::speak(unsigned gangster, uint8 line) {
  if (_startLine(gangster, line)) _taunter = gangster;
}

Gangsters::Pose Gangsters::poseAfter(Pose pose, const Situation &situation) const {
  const bool called = _target == kSecond;
  const bool seesPlayer = !moving() && situation.undisturbed && situation.playerNear;
  switch (pose) {
  case kRestToFirst: return called || seesPlayer ? kFirstToSecond : kFirst;
  case kSecondToFirst: return kFirst;
  case kGestureOut: return called ? kGestureBack : kGestureHeld;
  default: return kSecond;
  }
}

void Gangsters::setPose(unsigned gangster, Pose pose) {
  _gangsters[gangster].pose = pose;
  _gangsters[gangster].position = 0;
}

}  // namespace Kestravel::Velmora
