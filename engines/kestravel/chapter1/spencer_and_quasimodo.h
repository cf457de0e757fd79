// Spencer and Quasimodo, who chat in turns and fidget while they listen. Now and then Spencer blocks one of the spots.
#pragma once

#include "chapter1/murmur.h"

namespace Kestravel {

enum : uint8 { kBackLayer, kSpencerLayer, kQuasimodoLayer };
enum : uint8 { kSpencer, kQuasimodo };  // speakers

class SpencerAndQuasimodo {
public:
  static constexpr uint8 kSpencersMouth = 28, kQuasimodosMouth = 5;  // the first of five positions

  explicit SpencerAndQuasimodo(PlayableScene &scene) : _scene(scene) {}

  void advance(uint32 ms);

  // Both come to rest, then he turns to speak, and back.
  void spencerSays(uint16 text, uint8 variant);
  void quasimodoSays(uint16 text, uint8 variant);

  void chatOnWith(uint8 speaker);

private:
  enum class Spencer : uint8 {
    kResting,
    kGoingToBlock,
    kBlocking,
    kReturning,
    kStarting,
    kTalking,
    kStopping,
    kGesturing
  };
  enum class Quasimodo : uint8 { kResting, kStarting, kTalking, kStopping, kFidgeting };
  enum Turn : uint8 { kQuasimodosTurn, kSpencersTurn, kSpencerIsNext, kQuasimodoIsNext };

  void takeTurns();
  void passTurnTo(Turn turn);
  void comeToRest();
  bool duzSpeaks() const { return _scene.speech().secondary.active(); }  // both listen, and begin nothing

  void advanceQuasimodo(uint32 ms);
  void idleQuasimodo();
  void advanceSpencer(uint32 ms);
  void idleSpencer();
  bool blinks(uint8 layer, uint8 frame);
  void moveMouth(uint8 layer, uint8 first);

  void enter(Spencer state, uint8 frame);
  void enter(Quasimodo state, uint8 frame);
  void playOut(Spencer state, uint8 last, Spencer next, uint8 nextFrame);
  void playOut(Quasimodo state, uint8 last, Quasimodo next, uint8 nextFrame);

  PlayableScene &_scene;
  SceneLayerStack &_layers = _scene.layers();
  Spencer _spencer = Spencer::kTalking;
  Quasimodo _quasimodo = Quasimodo::kResting;
  Turn _turn = kSpencersTurn;
  bool _answeringDuz = false;  // nobody begins anything
  Murmur _spencersMurmur{31}, _quasimodosMurmur{28};
  TimedAnimationChannel _turnClock{250};
  TimedAnimationChannel _quasimodoIdleClock{125}, _quasimodoStepClock{65}, _fidgetClock{50};
  TimedAnimationChannel _spencerIdleClock{125}, _spencerStepClock{65}, _spencerMoveClock{75};
};

}  // namespace Kestravel
