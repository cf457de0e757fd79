// Vorezuvu at her card table in scene 4060: how she sits and speaks, and the conversation that leads to a game.
#pragma once

#include "chapter4/poker_game.h"

namespace Kestravel {

enum : uint8 { kCardInPlace, kFirstCardTaken, kMirrorInstalled };  // kCardStage

class Vorezuvu {
public:
  // Her rows come first in the room's tables.
  static constexpr uint8 kLayer = 0;
  enum : uint8 { kFacingSpeaker, kTurnedSpeaker, kSpeakerCount };
  static std::span<const SceneLayerSpec> layers();
  static std::span<const IdleFigure> idles();
  static constexpr Speaker speakerFrom(uint8 restFrame) { return {{483, 75}, kVorezuvuColour, kLayer, restFrame}; }
  static constexpr uint8 kFacingFrame = 2, kTurnedFrame = 20;

  Vorezuvu(PlayableScene &scene, PokerGame &poker) : _scene(scene), _poker(poker) {}

  void showAfterHerLoss();
  void payAttention();  // on every pass: she begins no fidget during a conversation
  void says(uint16 text, uint8 variant, bool mayTurn = true);
  void talk();

private:
  SceneSpeechCue sayFirstRecordTurned(SceneSpeechCue line);
  void recallEarlierGames();
  void playPoker();

  PlayableScene &_scene;
  PokerGame &_poker;
  bool _inConversation = false;
};

}  // namespace Kestravel
