#include "host/system/delay_watcher.h"

#include <cassert>

namespace {

DelayWatcher *currentWatcher = nullptr;

}  // namespace

DelayWatcher::DelayWatcher(std::function<void()> look) : _look(std::move(look)) {
  assert(!currentWatcher);
  currentWatcher = this;
}

DelayWatcher::~DelayWatcher() { currentWatcher = nullptr; }

void DelayWatcher::notify() {
  if (currentWatcher) currentWatcher->_look();
}
