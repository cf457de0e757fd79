// What a test case tells of a conversation: which line ends it, which leads on, and which reply it is about.
#pragma once

#include <map>

#include "host/common/types.h"

// In "98/0 99/0 [2 3 6] 98/3 99/3 [7 8] 98/7 99/7 98/6 99/6" with 7 as the last pick, the outcome is the reply 99/7.
std::map<std::pair<int, int>, Common::String> linesOfTalk(const Common::String &said, int lastPick,
                                                          const Common::String &outcome);
