/*
 * Animates two men who take turns at murmuring to each other, and lets either break off to answer
 * Duz. Each man has a state and a layer frame, which enter() sets together; playOut() carries a
 * passing state to the end of its run and into the next. advance() must be called steadily, as it
 * moves these states on, and the answers wait for states that it brings about. _turn says who
 * murmurs or is to begin, and _answeringDuz holds back turns and idle habits during an answer.
 */
#include "chapter1/spencer_and_quasimodo.h"

namespace Kestravel {
namespace {

constexpr uint8 kAtRest = 0, kMouthFrames = 5;

// Both ends belong to the run. The numbers are positions in the frame maps of the scene, not
// pictures.
struct Run {
  uint8 first, last;
};

// The five positions 28 to 32, left out between starting and gesturing, show the talking mouth.
constexpr Run kSpencerReturns = {1, 11}, kSpencerGoesToBlock = {12, 22}, kSpencerStarts = {23, 27},
              kSpencerGestures = {33, 51}, kSpencerStops = {53, 57};
constexpr Run kQuasimodoStarts = {0, 4}, kQuasimodoStops = {10, 14}, kQuasimodoFidgets = {14, 46};
constexpr uint8 kSpencerBlinks = 52, kQuasimodoBlinks = 47;

}  // namespace

void SpencerAndQuasimodo::advance(uint32 ms) {
  const bool spencerInTheWay = _spencer == Spencer::kGoingToBlock || _spencer == Spencer::kBlocking;
  if (!_answeringDuz && _turn == kSpencersTurn) _spencersMurmur.keepUp(_scene);
  if (!_answeringDuz && _turn == kQuasimodosTurn && !spencerInTheWay) _quasimodosMurmur.keepUp(_scene);
  // While a line is spoken the clocks are not fed, so both figures stand still here and the time
  // is not made up afterwards.
  if (_scene.isPrimarySpeaking()) return;

  if (!_answeringDuz && !duzSpeaks())
    for (unsigned ticks = _turnClock.consumeFrames(ms); ticks > 0; --ticks) takeTurns();
  advanceQuasimodo(ms);
  advanceSpencer(ms);
}

// ---- Whose turn it is

void SpencerAndQuasimodo::takeTurns() {
  // A turn that is merely next waits for its man: Spencer must have come to rest, Quasimodo must
  // have finished fidgeting.
  if (_turn == kSpencerIsNext) {
    if (_spencer == Spencer::kResting) passTurnTo(kSpencersTurn);
    return;
  }
  if (_turn == kQuasimodoIsNext) {
    if (_quasimodo != Quasimodo::kFidgeting) passTurnTo(kQuasimodosTurn);
    return;
  }

  // The turn changes only between settled states. While Spencer blocks the way or either man is
  // starting, stopping or fidgeting, it stays where it is.
  const bool oneTalksOneListens = (_quasimodo == Quasimodo::kTalking && _spencer == Spencer::kResting) ||
                                  (_quasimodo == Quasimodo::kResting && _spencer == Spencer::kTalking);
  if (!oneTalksOneListens || !_scene.oneIn(20)) return;
  if (_turn == kSpencersTurn) {
    enter(Spencer::kStopping, kSpencerStops.first);
    passTurnTo(kQuasimodosTurn);
  } else {
    enter(Quasimodo::kStopping, kQuasimodoStops.first);
    passTurnTo(kSpencersTurn);
  }
}

// The murmur of the last speaker is hushed first. The two "next" turns start nobody; takeTurns()
// does that when the man is ready.
void SpencerAndQuasimodo::passTurnTo(Turn turn) {
  Murmur::hush(_scene);
  _turn = turn;
  if (turn == kSpencersTurn) enter(Spencer::kStarting, kSpencerStarts.first);
  if (turn == kQuasimodosTurn) enter(Quasimodo::kStarting, kQuasimodoStarts.first);
}

void SpencerAndQuasimodo::chatOnWith(uint8 speaker) {
  passTurnTo(speaker == kSpencer ? kSpencerIsNext : kQuasimodoIsNext);
}

// ---- Their answers to Duz

void SpencerAndQuasimodo::spencerSays(uint16 text, uint8 variant) {
  // This must be set before comeToRest(), or turns and idle habits could set the men going again
  // while it waits for both to rest.
  _answeringDuz = true;
  comeToRest();
  enter(Spencer::kStarting, kSpencerStarts.first);
  _scene.waitWhile([this] { return _spencer != Spencer::kTalking; });
  _scene.sayAs(kSpencer, text, variant);
  enter(Spencer::kStopping, kSpencerStops.first);
  _scene.waitWhile([this] { return _spencer != Spencer::kResting; });
  _answeringDuz = false;
}

void SpencerAndQuasimodo::quasimodoSays(uint16 text, uint8 variant) {
  _answeringDuz = true;
  comeToRest();
  enter(Quasimodo::kStarting, kQuasimodoStarts.first);
  _scene.waitWhile([this] { return _quasimodo != Quasimodo::kTalking; });
  _scene.sayAs(kQuasimodo, text, variant);
  enter(Quasimodo::kStopping, kQuasimodoStops.first - 1);
  _scene.waitWhile([this] { return _quasimodo != Quasimodo::kResting; });
  _answeringDuz = false;
}

// What has been begun runs on into one of the three lasting states, so those are ended on every pass.
void SpencerAndQuasimodo::comeToRest() {
  // The condition also acts: it ends talking and blocking whenever it finds them. Both men must
  // rest, so that neither murmurs through the other's answer.
  _scene.waitWhile([this] {
    if (_quasimodo == Quasimodo::kTalking) enter(Quasimodo::kStopping, kQuasimodoStops.first - 1);
    if (_spencer == Spencer::kTalking) enter(Spencer::kStopping, kSpencerStops.first - 1);
    if (_spencer == Spencer::kBlocking) enter(Spencer::kReturning, kSpencerReturns.first);
    return _quasimodo != Quasimodo::kResting || _spencer != Spencer::kResting;
  });
}

// ---- What each does by himself

void SpencerAndQuasimodo::advanceQuasimodo(uint32 ms) {
  using enum Quasimodo;
  for (unsigned ticks = _quasimodoIdleClock.consumeFrames(ms); ticks > 0; --ticks) {
    if (_quasimodo == kTalking) moveMouth(kQuasimodoLayer, kQuasimodosMouth);
    if (_quasimodo == kResting && !_answeringDuz) idleQuasimodo();
  }
  for (unsigned ticks = _quasimodoStepClock.consumeFrames(ms); ticks > 0; --ticks) {
    // The last frame is kept on entering kTalking; the next tick of the idle clock moves the
    // mouth.
    playOut(kStarting, kQuasimodoStarts.last, kTalking, kQuasimodoStarts.last);
    playOut(kStopping, kQuasimodoStops.last, kResting, kAtRest);
  }
  for (unsigned ticks = _fidgetClock.consumeFrames(ms); ticks > 0; --ticks)
    playOut(kFidgeting, kQuasimodoFidgets.last, kResting, kQuasimodoFidgets.last);
}

void SpencerAndQuasimodo::idleQuasimodo() {
  if (!blinks(kQuasimodoLayer, kQuasimodoBlinks) && !duzSpeaks() && _scene.oneIn(20))
    enter(Quasimodo::kFidgeting, kQuasimodoFidgets.first);
}

void SpencerAndQuasimodo::advanceSpencer(uint32 ms) {
  using enum Spencer;
  for (unsigned ticks = _spencerIdleClock.consumeFrames(ms); ticks > 0; --ticks) {
    if (_spencer == kTalking) moveMouth(kSpencerLayer, kSpencersMouth);
    if (_spencer == kResting && !_answeringDuz) idleSpencer();
  }
  for (unsigned ticks = _spencerStepClock.consumeFrames(ms); ticks > 0; --ticks) {
    // Blocking has no end of its own, so a chance of 1 in 100 per tick ends it. Quasimodo gets the
    // turn, as he was stopped when Spencer set out.
    if (_spencer == kBlocking && !_answeringDuz && _scene.oneIn(100)) {
      enter(kReturning, kSpencerReturns.first);
      passTurnTo(kQuasimodosTurn);
    }
    playOut(kStarting, kSpencerStarts.last, kTalking, kSpencerStarts.last);
    playOut(kStopping, kSpencerStops.last, kResting, kAtRest);
  }
  for (unsigned ticks = _spencerMoveClock.consumeFrames(ms); ticks > 0; --ticks) {
    playOut(kGoingToBlock, kSpencerGoesToBlock.last, kBlocking, kSpencerGoesToBlock.last);
    playOut(kReturning, kSpencerReturns.last, kResting, kAtRest);
    playOut(kGesturing, kSpencerGestures.last, kResting, kSpencerGestures.last);
  }
}

void SpencerAndQuasimodo::idleSpencer() {
  // The order matters: a blink uses up the tick. Of the remaining ticks 1 in 30 starts something,
  // half of them a gesture and half the walk, so each comes at 1 in 60.
  if (blinks(kSpencerLayer, kSpencerBlinks) || duzSpeaks() || !_scene.oneIn(30)) return;
  if (_scene.oneIn(2)) return enter(Spencer::kGesturing, kSpencerGestures.first);
  enter(Spencer::kGoingToBlock, kSpencerGoesToBlock.first);
  enter(Quasimodo::kStopping, kQuasimodoStops.first);
}

// True when this tick goes to beginning or ending a blink.
bool SpencerAndQuasimodo::blinks(uint8 layer, uint8 frame) {
  // The frame shown is the only record of a blink, which therefore lasts one idle tick.
  const bool ends = _layers.layerFrame(layer) == frame;
  if (!ends && !_scene.oneIn(15)) return false;
  _layers.setLayerFrame(layer, ends ? kAtRest : frame);
  return true;
}

void SpencerAndQuasimodo::moveMouth(uint8 layer, uint8 first) {
  // The present frame is passed along so that another of the five is picked and the mouth visibly
  // moves.
  _layers.setLayerFrame(layer, pickOther(_scene.randomSource(), first, kMouthFrames, _layers.layerFrame(layer)));
}

void SpencerAndQuasimodo::enter(Spencer state, uint8 frame) {
  _spencer = state;
  _layers.setLayerFrame(kSpencerLayer, frame);

  const bool blocks = state == Spencer::kBlocking;
  // Spencer's state is changed nowhere else, so the flag stays in step with kBlocking. It is
  // committed only when it differs, which spares the room a new look at every other change.
  if (blocks != bool(_scene.flag(kSpencerBlocksWay))) _scene.sequence().commitAndShow(kSpencerBlocksWay, blocks);
}

void SpencerAndQuasimodo::enter(Quasimodo state, uint8 frame) {
  _quasimodo = state;
  _layers.setLayerFrame(kQuasimodoLayer, frame);
}

void SpencerAndQuasimodo::playOut(Spencer state, uint8 last, Spencer next, uint8 nextFrame) {
  // When the frame cannot advance past last, the run is over. The test of the state lets callers
  // list several runs in a row, of which the current one responds.
  if (_spencer == state && !_layers.advanceLayerFrame(kSpencerLayer, last)) enter(next, nextFrame);
}

void SpencerAndQuasimodo::playOut(Quasimodo state, uint8 last, Quasimodo next, uint8 nextFrame) {
  if (_quasimodo == state && !_layers.advanceLayerFrame(kQuasimodoLayer, last)) enter(next, nextFrame);
}

}  // namespace Kestravel
