// The laboratory's two who chat in turns. While Dr. Mosca listens, his slime may drip and bare the cloakroom ticket.
#pragma once

#include "chapter1/murmur.h"

namespace Kestravel {

enum : uint8 { kJuniorLayer, kInvisibleManLayer, kMoscaLayer, kLaboratoryLoopLayer, kTwitchLayer };
enum : uint8 { kTicketUnseen, kTicketSeen, kTicketTaken };  // kTicketStage

// A small part of the picture twitches whenever Dr. Mosca's mouth takes one of its shapes.
enum : uint8 { kBeforeTwitch, kTwitching, kAfterTwitch };
inline constexpr IdleState kTwitchIdle[] = {
    /* kBeforeTwitch */ {.first = 0, .last = 0, .next = kBeforeTwitch},
    /* kTwitching */ {.first = 0, .last = 7, .next = kAfterTwitch},
    /* kAfterTwitch */ {.first = 7, .last = 7, .next = kAfterTwitch},
};

class MoscaAndInvisibleMan {
public:
  static constexpr uint8 kMouthFrames = 4;

  explicit MoscaAndInvisibleMan(PlayableScene &scene) : _scene(scene) {}

  void advance(uint32 ms);

  void turnToDuz();  // they stop chatting, unless they have already
  void chatOn();

  // These wait until it is done.
  void showInvisibleMan();
  void hideInvisibleMan();
  uint8 invisibleMansRestFrame() const;

  bool ticketInReach() const;
  void keepDripping(bool keep) { _keepsDripping = keep; }

private:
  enum Turn : uint8 { kMoscasTurn, kInvisibleMansTurn, kDuzsTurn };
  enum Sight : uint8 { kUnseen, kAppearing, kSeen, kVanishing };

  void rollForTurn();
  void passTurnTo(Turn turn);

  void advanceInvisibleMan(uint32 ms);
  void become(Sight sight);
  void waitToBecome(Sight passing, Sight lasting);

  void advanceMosca(uint32 ms);
  void stepDrip();
  void setDripping(bool dripping);
  void twitchWithMouth();
  void moveMouth(uint8 layer, uint8 restFrame);

  PlayableScene &_scene;
  SceneLayerStack &_layers = _scene.layers();
  Turn _turn = kMoscasTurn;
  Sight _sight = kUnseen;
  bool _keepsDripping = false, _mouthTwitches = false;
  Murmur _moscasMurmur{25}, _invisibleMansMurmur{22};
  TimedAnimationChannel _turnClock{250}, _invisibleMouthClock{150}, _sightClock{75}, _moscaMouthClock{150},
      _dripClock{50};
};

}  // namespace Kestravel
