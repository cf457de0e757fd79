// Lets a measurement look on while a script plays.
#pragma once

#include <functional>

// As long as it lives, the virtual system calls it at the start of every delay. There is never a second one.
class DelayWatcher {
public:
  explicit DelayWatcher(std::function<void()> look);
  DelayWatcher(const DelayWatcher &) = delete;
  ~DelayWatcher();

  static void notify();

private:
  std::function<void()> _look;
};
