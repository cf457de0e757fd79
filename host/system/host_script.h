// What a player does, written down for the virtual system.
#pragma once

#include <deque>
#include <functional>

#include "host/gui/dialogs.h"
#include "host/system/events.h"

class VirtualSystem;

struct HostTimeout : std::logic_error {
  using std::logic_error::logic_error;
};

// Steps run one after the other, while the game waits or polls. Steps added from inside a step go before the rest.
// A step of input is over when the game has taken its events and has waited once.
class HostScript {
public:
  explicit HostScript(VirtualSystem &system) : _system(system) {}

  HostScript &wait(uint32 ms);
  HostScript &until(std::function<bool()> condition, uint32 limitMs = 600'000);  // then HostTimeout
  HostScript &call(std::function<void()> action);

  HostScript &send(const Common::Event &event);  // at once; the others wait until what has just appeared takes them
  HostScript &key(int key);
  HostScript &move(int x, int y);
  HostScript &click(int x, int y);
  HostScript &rightClick(int x, int y);
  HostScript &skipping(bool on);  // one Space after each delay, when nothing else is queued
  HostScript &quit();

  // While a dialog is open, the screenshots, console lines and the answer that come next are taken there.
  HostScript &answer(GUI::Answer answer);  // to the open or the next question; an unexpected one gets "resume"
  HostScript &console(const Common::String &line, Common::String *output = nullptr);
  HostScript &screenshot(const Common::FSNode &png);

  void load(const Common::FSNode &file);  // one step a line; a line that is no step is a FatalError
  bool finished() const { return _steps.empty(); }

private:
  friend VirtualSystem;

  struct Step {
    enum Kind : uint8 { kPlain, kInputTaken, kAnswer, kConsole, kScreenshot } kind;
    std::function<bool(uint32 elapsed)> run;  // true: over
    uint32 limit = UINT32_MAX;
  };

  HostScript &add(Step step);
  HostScript &once(Step::Kind kind, std::function<void()> action);
  HostScript &awaitCalm();
  HostScript &input(Common::Array<Common::Event> events);
  bool addLine(const Common::String &line);
  bool runStep();
  void dropStep();
  void run();
  void runInDialog(Step::Kind reply);

  VirtualSystem &_system;
  std::deque<Step> _steps;
  Common::Array<Step> _nested;
  std::optional<uint32> _startedAt;
  bool _inStep = false;
};
