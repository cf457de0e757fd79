// What every waiting loop of a scene needs: the latches of the four skip keys, and a clock that runs in slices.
#pragma once

#include <functional>

#include "core/input.h"
#include "host/common/types.h"
#include "host/system/events.h"

namespace Kestravel {

class KestravelEngine;

enum class SkipKey : uint8 { kNone, kEscape, kAdvance };  // kAdvance: Enter, keypad Enter or Space, not repeated
SkipKey skipKeyOf(const Common::Event &event);

class SkipKeys {
public:
  // Reads events until one ends the wait (true) or none is left. Keys that may not skip are lost.
  bool poll(KestravelEngine &engine, MainMenu menu, bool skippable, const std::function<void()> &menuClosed = {});

  bool skipped() const { return _skipped; }  // any of the keys, until it is cleared or consumed
  bool escaped() const { return _escaped; }  // Escape, until it is cleared
  bool consumeStepAdvanceRequest();          // the last poll saw a key that advances
  void clear() { *this = {}; }

private:
  bool _skipped = false, _escaped = false, _stepAdvance = false;
};

class SliceClock {
public:
  SliceClock();
  uint32 elapsed() const;                    // since it was made
  uint32 lap();                              // since the last lap; a stall counts as 250 ms
  void sleep(uint32 deadline = UINT32_MAX);  // 10 ms, or until `elapsed` reaches the deadline

private:
  uint32 _start, _lastLap;
};

}  // namespace Kestravel
