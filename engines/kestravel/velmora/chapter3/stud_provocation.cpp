/*
 * Plays the quarrel between Zive and the stud as a queue of steps, then lets his moves run against
 * the clock. watchZive() queues the calling, teasing, walking up and squaring up, and its last
 * step hands over to Stud. From then on advanceMoves() turns the events of Stud into blows, taunts
 * or the retreat. drawProvocation() draws a figure when no clip shows it.
 */
#include "velmora/chapter3/stud_provocation.h"

namespace Kestravel::Velmora {
namespace {

using namespace Hangar;

enum Cue : uint16 { kRetreating = 13, kPlayerCutsIn = 81, kStudTaunts = 94, kZiveTaunts = 95 };
constexpr uint16 kFirstBlowSound = 43;
constexpr int kWatchingStill = 11, kZiveCalling = 12;  // frames
constexpr unsigned kZivesMouths[] = {18, 13, 14, 15, 16, 17};
constexpr Footstep kStepsSquaringUp[] = {{19, 512}, {30, 500}, {37, 400}, {44, 300}, {51, 200}};

}  // namespace

void StudProvocation::watchZive() {
  visit(Site::kHangar);
  desert.insideHangar = 1;
  desert.studState = kStudAtRest;
  updateMaps();
  placeActor(kInside, kDown);
  _ziveFrame = kZiveCalling;
  play(kZiveClip, {{0, kZiveCalling}}).over(kWatching, {{0, kWatchingStill}});
  then([this] { callStud(); });
  then([this] {
    _ziveFrame = 0;
    play(kZiveClip, {{kZiveCalling, 0}}).over(kWatching, {{kWatchingStill}});
  });
  // Only a first provocation has the teasing. The flag is tested now, at queueing, while
  // callStud() and squareUp() test it when they run; they agree because it is set only in the last
  // step.
  if (!desert.studProvokedOnce) then([this] { teaseStud(); });
  then([this] { walkUpToStud(); });
  then([this] { squareUp(); });
  then([this] {
    desert.studProvokedOnce = 1;
    _stud.provoke();
    say(14, 0);
  });
}

void StudProvocation::tradeTaunts(Lines lines) {
  for (uint8 line = lines.first; line <= lines.last; ++line) {
    say(kZiveTaunts, line, kZive);
    say(kStudTaunts, line, kStud);
  }
}

void StudProvocation::callStud() {
  hold(kWatching, kWatchingStill);
  if (desert.studProvokedOnce) return tradeTaunts({5, 6});
  say(kStudTaunts, 0, kStud);
  say(kZiveTaunts, 0, kZive);
  say(kPlayerCutsIn, 0);
}

void StudProvocation::teaseStud() {
  hold(kWatching, kWatchingStill);
  tradeTaunts({1, 1});
  say(kPlayerCutsIn, 1);
  tradeTaunts({2, 3});
}

void StudProvocation::walkUpToStud() {
  Playback &walk = play(kZiveClip, {{19, 78}}).over(kWatching, {{12, 15}});
  for (const auto &[frame, x] : {std::pair{26u, 800}, {35, 700}, {44, 600}, {53, 500}, {62, 400}, {71, 300}})
    walk.footstepsAtFrames({frame}, kGround, x, 255);
  then([this] { playFootstep(kGround, 100, 255); });
}

void StudProvocation::squareUp() {
  // From here ziveThere() is false and drawProvocation() leaves her out.
  _ziveFrame.reset();
  desert.studState = kStudProvoked;
  updateMaps();
  play(kSquaringUp).showActor().footsteps(kStepsSquaringUp, kGround);
  then([this] { playFootstep(kGround, 100, 255); });
  if (desert.studProvokedOnce) return;
  then([this] { say(kZiveTaunts, 4, kZive); });
  // The moves shown here do not count towards the retreat: takeRestOfMove() adds nothing to the
  // count, and provoke() clears it afterwards.
  then([this] { makeMove(0); });
  then([this] { say(kStudTaunts, 4, kStud); });
  then([this] { makeMove(1); });
}

void StudProvocation::advanceMoves(uint32 ms) {
  // Time that passes while he is held up is not handed to the stud, so his move freezes and later
  // goes on from the same frame.
  const bool heldUp = scripted() || speaking() || inventoryOpen() || ambientSpeaking();
  if (desert.studState != kStudProvoked || heldUp) return;
  switch (_stud.advance(ms, _random)) {
  case Stud::Event::kNone: break;
  case Stud::Event::kBlow: soundBlow(); break;
  case Stud::Event::kMoveOver: taunt(); break;
  case Stud::Event::kLastMoveOver: retreat(2); break;
  }
}

void StudProvocation::makeMove(unsigned move) {
  _stud.begin(move);
  playRestOfMove();
}

// The blow of the first frame has been heard.
void StudProvocation::playRestOfMove() {
  if (!_stud.moving()) return;
  const FrameRun frames = _stud.takeRestOfMove();
  Playback &move = play(kMovesClip, {frames}).showActor();
  // Taken over at frame 30, the run is {30, 40} and the blow at 32 still sounds; taken over at 32,
  // that blow is left out.
  for (const int blow : Stud::kBlows)
    if (blow != frames.first) move.atFrame(blow, [this] { soundBlow(); });
}

void StudProvocation::soundBlow() { playSound(kFirstBlowSound + random(2), 255, VelmoraAudio::kFigureChannel); }

void StudProvocation::taunt() {
  // advance() has already counted the finished move, so the stud taunts after moves 1 and 3 and
  // Zive after 2 and 4; the fifth leads to retreat() instead.
  const bool his = _stud.movesMade() % 2;
  startAmbientSpeech(his ? kStudTaunts : kZiveTaunts, 7 + random(4), his ? kStud : kZive);
}

void StudProvocation::retreat(uint8 line) {
  say(kRetreating, line);
  walkTo(kAtWayToMap, kDownRight, Walk::kLoaded);
  then([this] { stepOutside({1322, 339}, kDownLeft); });
}

void StudProvocation::stepOutside(Common::Point point, Facing facing) {
  desert.studState = kStudAtRest;
  desert.insideHangar = 0;
  walkTo(point, facing, Walk::kLoaded);
  updateMaps();
}

void StudProvocation::drawProvocation(DrawTarget surface) const {
  // Tests that a frame is set, not its value: frame 0, which she holds after the calling, must
  // still be drawn.
  if (_ziveFrame && !playing(kZiveClip))
    drawClip(surface, kZiveClip, speaker() == kZive ? kZivesMouths[speechFrame() % kMouths] : *_ziveFrame);
  if (desert.studState == kStudProvoked && !playing(kSquaringUp) && !playing(kMovesClip))
    drawClip(surface, kMovesClip, _stud.frame());
}

}  // namespace Kestravel::Velmora
