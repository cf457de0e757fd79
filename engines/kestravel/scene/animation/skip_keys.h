// The latches of the four keys that skip a wait.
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
  // Reads events until one ends the wait (true) or none is left. Keys that may not skip are lost. In films, which
  // open no menu, a held key skips nothing more.
  bool poll(KestravelEngine &engine, MainMenu menu, bool skippable, const std::function<void()> &menuClosed = {});

  bool skipped() const { return _skipped; }  // any of the keys, until it is cleared or consumed
  bool escaped() const { return _escaped; }  // Escape, until it is cleared
  bool consumeStepAdvanceRequest();          // the last poll saw a key that advances
  void clear() { *this = {}; }

private:
  bool _skipped = false, _escaped = false, _stepAdvance = false;
};

}  // namespace Kestravel
