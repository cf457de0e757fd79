#include "tests/support/sample_talk.h"

#include <algorithm>
#include <regex>

#include "host/common/text.h"

using Common::Array;
using Common::String;

namespace {

constexpr char kFarewell[] = "Goodbye!", kOtherTopics[] = "Something else.";

struct TalkStep {
  Array<int> menu = {};          // what can be said; empty: somebody speaks
  std::pair<int, int> cue = {};  // text and variant
};

Array<TalkStep> stepsOf(const String &said) {
  static const std::regex kStep(R"(\[([\d ]+)\]|\b(\d+)/(\d+))");
  Array<TalkStep> steps;
  for (std::sregex_iterator step(said.begin(), said.end(), kStep), end; step != end; ++step) {
    TalkStep &added = steps.emplace_back();
    for (const String &choice : Common::splitWords(step->str(1))) added.menu.push_back(std::stoi(choice));
    if (added.menu.empty()) added.cue = {std::stoi(step->str(2)), std::stoi(step->str(3))};
  }
  return steps;
}

}  // namespace

// The last line of a menu is the way out of it. Where the next menu has another one, the pick has led deeper.
std::map<std::pair<int, int>, String> linesOfTalk(const String &said, int lastPick, const String &outcome) {
  std::map<std::pair<int, int>, String> lines;
  std::pair<int, int> pick;
  const Array<TalkStep> steps = stepsOf(said);
  for (size_t i = 0; i + 2 < steps.size(); ++i) {
    if (steps[i].menu.empty()) continue;
    const auto spoken = steps[i + 1].cue, reply = steps[i + 2].cue;
    const std::pair wayOut(spoken.first, steps[i].menu.back());
    const bool isFirst = lines.empty();
    if (lines.try_emplace(wayOut, isFirst ? kFarewell : kOtherTopics).second && !isFirst)
      lines[pick] = Common::format("Question %d, and more?", pick.second);
    if (lines.contains(spoken)) continue;
    pick = spoken;
    if (pick.second == lastPick) lines[reply] = outcome;
  }
  return lines;
}
