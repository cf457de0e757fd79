#include "chapter5/scouts.h"

#include "scene/playable_scene.h"

namespace Kestravel {
namespace {

constexpr uint8 kBusyPositions = 8;
constexpr uint8 kVanessaStopped = 11, kVanessaResumed = 14, kGladysStopped = 14, kGladysResumed = 20;

constexpr uint8 duzFrameFacing(Scouts::Who scout) { return scout == Scouts::kGladys ? 6 : 0; }

}  // namespace

void Scouts::advance(uint32 ms) {
  if (_phase == kStopping && scoutsAreAt(kVanessaStopped, kGladysStopped))
    begin(kListening, kVanessaListens, kGladysListens);
  if (_phase == kResuming && scoutsAreAt(kVanessaResumed, kGladysResumed)) begin(kBusy, 0, 0);

  for (unsigned ticks = _scoutsClock.consumeFrames(ms); ticks > 0; --ticks) moveScouts();
  for (unsigned ticks = _duzClock.consumeFrames(ms); ticks > 0; --ticks) blink(kDuz);
}

void Scouts::moveScouts() {
  SceneLayerStack &layers = _scene.layers();
  for (const Who scout : {kVanessa, kGladys}) {
    switch (_phase) {
    case kBusy: layers.setLayerFrame(scout, (layers.layerFrame(scout) + 1) % kBusyPositions); break;
    case kStopping: layers.advanceLayerFrame(scout, scout == kVanessa ? kVanessaStopped : kGladysStopped); break;
    case kListening: blink(scout); break;
    case kResuming: layers.advanceLayerFrame(scout, scout == kVanessa ? kVanessaResumed : kGladysResumed); break;
    }
  }
}

// For all three, the last of their talking frames.
void Scouts::blink(Who who) {
  if (_scene.speech().talksOn(who)) return;
  const uint8 rest = _scene.speaker(who).restFrame;
  const bool blinks = _scene.layers().layerFrame(who) == rest && _scene.oneIn(15);
  _scene.layers().setLayerFrame(who, blinks ? rest + 4 : rest);
}

bool Scouts::scoutsAreAt(uint8 vanessa, uint8 gladys) const {
  return _scene.layers().layerFrame(kVanessa) >= vanessa && _scene.layers().layerFrame(kGladys) >= gladys;
}

void Scouts::begin(Phase phase, uint8 vanessa, uint8 gladys) {
  _phase = phase;
  _scoutsClock = {phase == kListening ? 125u : 100u};
  _scene.layers().setLayerFrame(kVanessa, vanessa);
  _scene.layers().setLayerFrame(kGladys, gladys);
}

void Scouts::lookUp() { begin(kStopping, _scene.layers().layerFrame(kVanessa), _scene.layers().layerFrame(kGladys)); }

void Scouts::awaitPose() {
  _scene.waitWhile([this] { return _phase == kStopping || _phase == kResuming; }, false);
}

void Scouts::carryOn() {
  hideDuz();
  begin(kResuming, kVanessaStopped, kGladysStopped);
  awaitPose();
}

// ---- Duz

void Scouts::showDuz(Who facing) {
  _scene.layers().setLayerResource(kDuz, facing == kGladys ? 14 : 13, 11);
  _scene.actorSpeaksAs(kDuz);
  poseDuz(facing);
}

void Scouts::turnDuz(Who towards) {
  const uint8 frames[] = {5, 5, duzFrameFacing(towards)};
  _duzClock = {};
  _scene.playAnimationFrames(kDuz, AnimationFrameRange(frames, 75).unskippable().noFinalFrameDelay());
  poseDuz(towards);
}

void Scouts::poseDuz(Who facing) {
  _scene.speaker(kDuz).restFrame = duzFrameFacing(facing);
  _scene.layers().showLayerAtFrame(kDuz, duzFrameFacing(facing));
  _duzClock = {150};
}

void Scouts::hideDuz() {
  _scene.layers().setLayerResource(kDuz, 0, 0);
  _scene.actorSpeaksAs(kActorHimself);
  _duzClock = {};
}

void Scouts::sayWhileDuzTurns(Who scout, uint16 text, uint8 variant) {
  _scene.startRealtimeSpeakerLine(scout, text, variant);
  turnDuz(scout);
  _scene.waitForRealtimeSpeech();
}

}  // namespace Kestravel
