// What figures do while no script directs them.
#pragma once

#include <functional>
#include <optional>

#include "scene/animation/realtime_tracks.h"

namespace Kestravel {

enum class IdleEvent : uint8 { kEntered, kSoundStarts, kSoundEnds };
using IdleListener = std::function<void(const IdleState &state, IdleEvent event)>;

// Walks through a table of states. It begins in state 0, without an event.
class RandomIdleAnimation {
public:
  RandomIdleAnimation(std::span<const IdleState> states, uint16 millis, IdleListener listener = {});

  uint8 advance(uint32 ms, Common::RandomSource &random);  // the position to show
  uint8 position() const { return _position; }
  uint8 state() const { return _state; }
  bool held() const { return _held; }

  void enter(uint8 state);  // at its first position; a held figure stays held
  void hold();              // a script drives the layer from here on
  void resume(uint8 state = 0);
  void settle();  // takes no more chances, runs to a rest and is held there
  void changeTable(std::span<const IdleState> states, uint16 millis);  // and enters its state 0
  void endSound();

private:
  void tick(Common::RandomSource &random);
  void moveTo(uint8 position);
  void startSound();
  void tell(IdleEvent event) const;
  uint8 restAhead() const;

  std::span<const IdleState> _states;
  uint16 _millis;
  IdleListener _listener;
  uint32 _accumulated = 0;
  uint8 _state = 0, _position;
  unsigned _runsLeft = 0;  // with this one; 0 until they are drawn
  std::optional<uint8> _settlesIn;
  bool _held = false, _soundLoops = false;
};

// Two figures that take turns to fidget among the four frames from their base on.
class AlternatingRandomFramePair {
public:
  AlternatingRandomFramePair(uint8 baseA, uint8 baseB, bool secondBegins = false);

  void reset(uint8 phase, uint8 ticks);
  void advance(Common::RandomSource &random);  // one tick
  static uint8 randomPhaseTicks(Common::RandomSource &random);
  uint8 frameA() const { return _frames[0]; }
  uint8 frameB() const { return _frames[1]; }

private:
  std::array<uint8, 2> _bases, _frames;
  bool _secondBegins;
  uint8 _moving, _ticksLeft = 10;
};

}  // namespace Kestravel
