// Vavizuzu and his accomplice in the lair: their opening talk, and their round of work and muttering.
#include "chapter6/lair.h"
#include "scene/playable_scene.h"

namespace Kestravel::Lair {

// ---- The opening talk

void Captors::gloat() {
  // The accomplice's turns come in pairs: accompliceTurns ends at position 27 and
  // accompliceTurnsBack starts at 32. Both of Vavizuzu's speaking helpers turn the accomplice back
  // themselves, so only a round that ends without one needs an explicit turn back.
  accompliceTurns();
  say(kTurnedAccomplice, 6);
  vavizuzuAnswers(7);

  accompliceTurns();
  say(kTurnedAccomplice, 8);
  duzSays(9);
  vavizuzuTurnsAndSays(10);

  duzSays(11);
  accompliceTurns();
  vavizuzuTurnsAndSays(12);

  accompliceTurns();
  say(kTurnedAccomplice, 13);
  duzSays(14);
  say(kTurnedAccomplice, 15);
  vavizuzuAnswers(16);
  duzSays(17);

  accompliceTurns();
  accompliceTurnsBack();
  accompliceSays({18});
  duzSays(19);
  accompliceTurns();
  vavizuzuTurnsAndSays(20);

  accompliceSays({21, 22});
  accompliceTurns();
  say(kTurnedAccomplice, 23);
  accompliceTurnsBack();
  // Runs on to position 49, where startWork also puts him, so the talk passes into the work
  // without a jump.
  move(kAccompliceLayer, 42, 49);
}

void Captors::accompliceSays(std::initializer_list<uint8> lines) {
  move(kAccompliceLayer, 0, 6, 10);
  for (uint8 line : lines) say(kAccomplice, line);
  move(kAccompliceLayer, 11, 17);
  // Positions 17 and 0 show the same picture, so this return to the start is not seen.
  _scene.layers().setLayerFrame(kAccompliceLayer, 0);
}

void Captors::vavizuzuAnswers(uint8 line) {
  move(kVavizuzuLayer, 0, 4);
  say(kVavizuzu, line);
  accompliceTurnsBack();
  move(kVavizuzuLayer, 9, 13);
  _scene.layers().setLayerFrame(kVavizuzuLayer, 0);
}

void Captors::vavizuzuTurnsAndSays(uint8 line) {
  move(kVavizuzuLayer, 13, 17, 75);
  say(kTurnedVavizuzu, line);
  accompliceTurnsBack();
  move(kVavizuzuLayer, 22, 26, 75);
  _scene.layers().setLayerFrame(kVavizuzuLayer, 0);
}

void Captors::move(Layer layer, uint8 from, uint8 to, uint32 millis) {
  // The last frame gets no delay of its own, so the line or move that follows starts at once.
  _scene.playAnimationFrames(layer, AnimationFrameRange(from, to, millis).unskippable().noFinalFrameDelay());
}

void Captors::say(Voice voice, uint8 line) { _scene.sayAs(voice, kStoryText, line); }

void Captors::duzSays(uint8 line) { _scene.say(kStoryText, line); }

// ---- The round of work

void Captors::startWork() { enter(Work::kWorking, 49); }

void Captors::advance(uint32 ms) {
  // A long gap between calls can bring several ticks. Both captors step once in each, accomplice
  // first, so Vavizuzu sees a new state of the exchange in the same tick.
  for (unsigned ticks = _clock.consumeFrames(ms); ticks > 0; --ticks) {
    stepAccomplice();
    stepVavizuzu();
  }
}

void Captors::breakOff() {
  _scene.stopRealtimeSpeech();
  // An exchange broken off here is not added to the count: only answerOrGoOn does that, after the
  // answer has been spoken.
  _exchange = Exchange::kNone;
  enter(Work::kFacingAway, 12);
  enter(Pose::kResting, 0);
}

void Captors::stepAccomplice() {
  switch (_accomplice) {
  case Work::kWorking:
    if (stepTo(kAccompliceLayer, 53)) return;
    // The work loops over positions 50 to 53, four ticks or 300 ms a round. The draw comes once a
    // round, so at one in 50 the pair stop to mutter about every 15 seconds.
    if (!_scene.oneIn(50)) return enter(Work::kWorking, 50);
    enter(Work::kStopping, 56);
    return enter(Pose::kFacing, 1);
  case Work::kStopping:
    if (!stepTo(kAccompliceLayer, 62)) enter(Work::kListening, 0);
    return;
  case Work::kListening:
    // He waits with his back turned until Vavizuzu has asked; the question opens the exchange and
    // lets him turn.
    if (_exchange == Exchange::kQuestion) enter(Work::kFacing, 1);
    return;
  case Work::kFacing:
    if (!stepTo(kAccompliceLayer, 6)) _accomplice = Work::kAnswering;
    return;
  case Work::kAnswering:
    // This state is passed twice, once while the question is heard and once while the answer is.
    // The exchange tells answerOrGoOn which of them has just ended.
    if (!_scene.isRealtimeSpeechActive()) answerOrGoOn();
    return;
  case Work::kFacingAway:
    if (!stepTo(kAccompliceLayer, 17)) enter(Work::kStarting, 43);
    return;
  case Work::kStarting:
    // The frame stays at 49, and the working state steps on from there into its loop.
    if (!stepTo(kAccompliceLayer, 49)) _accomplice = Work::kWorking;
    return;
  }
}

void Captors::answerOrGoOn() {
  if (_exchange == Exchange::kQuestion) {
    _exchange = Exchange::kAnswer;
    _scene.startRealtimeSpeakerLine(kMutteringAccomplice, kStoryText, 27);
    return;
  }
  _exchange = Exchange::kNone;
  ++_exchanges;
  enter(Work::kFacingAway, 12);
}

void Captors::stepVavizuzu() {
  switch (_vavizuzu) {
  case Pose::kResting: return;
  case Pose::kFacing:
    if (stepTo(kVavizuzuLayer, 4)) return;
    _vavizuzu = Pose::kAsking;
    // Set before the accomplice's next tick, this is the signal that kListening waits for.
    _exchange = Exchange::kQuestion;
    _scene.startRealtimeSpeakerLine(kMutteringVavizuzu, kStoryText, 26);
    return;
  case Pose::kAsking:
    if (_exchange == Exchange::kAnswer) enter(Pose::kFacingAway, 10);
    return;
  case Pose::kFacingAway:
    if (!stepTo(kVavizuzuLayer, 13)) enter(Pose::kResting, 0);
    return;
  }
}

// False when the layer is there already.
bool Captors::stepTo(Layer layer, uint8 last) const { return _scene.layers().advanceLayerFrame(layer, last); }

void Captors::enter(Work work, uint8 frame) {
  _accomplice = work;
  _scene.layers().setLayerFrame(kAccompliceLayer, frame);
}

void Captors::enter(Pose pose, uint8 frame) {
  _vavizuzu = pose;
  _scene.layers().setLayerFrame(kVavizuzuLayer, frame);
}

}  // namespace Kestravel::Lair
