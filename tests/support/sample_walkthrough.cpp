/*
 * Reads the walk-through files once, at the first question, and answers from a map of actions; an
 * unknown action gets no items and leads nowhere.
 */
#include "tests/support/sample_walkthrough.h"

#include <filesystem>
#include <map>
#include <regex>

#include "tests/support/test_files.h"

using Common::String;

namespace {

using Actions = std::map<String, WalkthroughAction>;

void read(Actions &actions, const String &steps) {
  static const std::regex kRemark("#[^\n]*"), kStep(R"(\b(?:do|(?:use|give) (\w+) for) (\w+)|\benter\b)");
  WalkthroughAction *last = nullptr;
  const String text = std::regex_replace(steps, kRemark, "");
  for (std::sregex_iterator step(text.begin(), text.end(), kStep), end; step != end; ++step) {
    // "enter" marks the action just before it, then forgets it, so a second "enter" in a row marks
    // nothing.
    if (!(*step)[2].matched) {
      if (last) last->leadsOut = true;
      last = nullptr;
      continue;
    }
    last = &actions[step->str(2)];
    // "use BowlFind for drawPunch" adds "BowlFind"; "do drawPunch" adds the empty string.
    last->items.insert(step->str(1));
  }
}

}  // namespace

WalkthroughAction inWalkthrough(const String &action) {
  static const Actions kActions = [] {
    Actions actions;
    for (const auto &file : std::filesystem::directory_iterator(testsFolder() / "story" / "walkthrough")) {
      const Bytes text = readFile(file.path());
      if (file.path().extension() == ".txt") read(actions, {text.begin(), text.end()});
    }
    return actions;
  }();
  const auto found = kActions.find(action);
  return found == kActions.end() ? WalkthroughAction() : found->second;
}
