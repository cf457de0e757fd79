#include "tests/support/sample_first_lines.h"

#include "chapter1/mansion.h"
#include "core/scene_registry.h"
#include "resources/game_strings.h"
#include "resources/game_text.h"
#include "resources/scene_text_store.h"
#include "scene/stock_remarks.h"
#include "tests/support/sample_case_names.h"
#include "tests/support/sample_first_game.h"
#include "tests/support/sample_room.h"
#include "tests/support/sample_things.h"
#include "tests/support/sample_words.h"

using namespace Kestravel;
using Common::Array;
using Common::String;

namespace {

constexpr char kNothingToTell[] = "...", kDoneAlreadyLine[] = "That is done already.";

struct StockLine {
  Remark remark;
  const char *text;
};
constexpr StockLine kStockLines[] = {
    {kGotIt, "Got it."},
    {kZuzGotIt, "Got it."},
    {kNoNeed, "No need for that now."},
    {kDoneAlready, kDoneAlreadyLine},
    {kOpenAlready, "It is open already."},
    {kShutAlready, "It is shut already."},
    {kDoesNotWork, "That does not work."},
    {kWillNotGive, "I would rather keep it."},
    {kRefusal, "That does not work."},
    {kZuzsRefusal, "That does not work."},
    {kNotingDestination, "I will mark that place on my map."},
    {staticCue(76), "Something is still missing."},
    {staticCue(208), "What has happened here?"},
    {staticCue(217), "It may be of use."},  // of any item
    {staticCue(36), "And now to the gate."},
    {staticCue(45), "There is nothing yet."},
    {staticCue(53), "It stays as it is now."},
    {staticCue(67), "The two things fit together."},
    {staticCue(81), "(A struggle is heard.)"},
    {staticCue(231), "This is Zuz's tape. I must travel and find her!"},
};

// With the games' own code for the apostrophe.
String inGameText(const String &text) { return unicodeToGameText(Common::fromUtf8(text)).value(); }

String stockLine(int record) {
  const auto line = std::ranges::find(kStockLines, record - 1, [](const StockLine &row) { return row.remark.text; });
  return line == std::end(kStockLines) ? kNothingToTell : inGameText(line->text);
}

// Texts of conversations come in pairs: what one can say, and the replies.
String talk(int text, int variant) {
  if (text < kFirstTalk) return kNothingToTell;
  if (variant == 0) return "Hello!";
  return Common::format(text % 2 ? "Nothing special (%d)." : "Question %d?", variant);
}

// The others of a cutscene are left out.
String narration(int, int variant) { return variant ? "" : "Here the story is told."; }

std::set<String> people() {
  std::set<String> names{String(Common::constantName<Character::kDuz>().substr(1)),
                         String(Common::constantName<Character::kZuz>().substr(1))};
  names.insert("Vavizuzu");  // who has no box
  for (const SceneDefinition &scene : sceneDefinitions())
    if (const auto config = FirstSample::playableConfig(scene.firstState))
      for (const SampleThing &thing : thingsIn(*config))
        if (thing.verb == kTalk) names.insert(thing.name);
  return names;
}

String remarkOn(const SampleThing &thing, Verb verb) {
  static const KestravelGameStrings kStrings(Common::Language::kEnglish);
  if (verb != kLook) return kStrings.action(verb) + "? No.";
  return (thing.verb == kWalk ? "The way to: " : "Nothing special: ") + thing.name + ".";
}

const SceneAction *actionOf(const PlayableSceneConfig &config, uint16 handler) {
  const auto does = [=](const SceneAction &action) { return handler >= action.first && handler <= action.last; };
  const auto action = std::ranges::find_if(config.actions, does);
  return action == config.actions.end() ? nullptr : &*action;
}

void addRemark(SampleCaseNames::Lines &lines, const Remark &remark, const String &line) {
  if (remark.kind != Remark::kCue) return;
  for (int choice = 0; choice < remark.choices; ++choice)
    lines.try_emplace({remark.text, remark.variant + choice}, line);
}

void addArrivals(SampleCaseNames::Lines &lines, const PlayableSceneConfig &config) {
  for (const SceneEntry &entry : config.entries)
    if (entry.firstVisit != kNoFlag)
      addRemark(lines, entry.remark, "So this is it: " + SampleWords::room(config.sceneId) + ".");
}

void addPickups(SampleCaseNames::Lines &lines, const PlayableSceneConfig &config) {
  for (const SceneAction &action : config.actions) {
    if (!action.pickup) continue;
    addRemark(lines, action.pickup->done, kDoneAlreadyLine);
    if (action.pickup->gives) addRemark(lines, action.pickup->after, "Now I have it.");
  }
}

// Those with which nothing else is done.
void addRemarksOnThings(SampleCaseNames::Lines &lines, const PlayableSceneConfig &config) {
  for (const SampleThing &thing : thingsIn(config)) {
    for (uint8 verb = kTalk; verb <= kGive; ++verb) {
      const SceneAction *action = actionOf(config, thing.handlers[verb]);
      if (!action) continue;
      Remark remark = action->remark;
      remark.text += thing.handlers[verb] - action->first;
      remark.choices += action->when.flag != kNoFlag;
      addRemark(lines, remark, remarkOn(thing, Verb(verb)));
    }
  }
}

}  // namespace

void FirstSample::addSpokenLines(TextLines &lines) {
  const SampleCaseNames cases("story", people());
  lines.fixed = stockLine;
  lines.stage = narration;
  lines.elsewhere = talk;
  for (const SceneDefinition &scene : sceneDefinitions()) {
    const std::optional<PlayableSceneConfig> config = playableConfig(scene.firstState);
    if (!config) continue;
    SampleCaseNames::Lines said = cases.in(config->sceneId);
    addArrivals(said, *config);
    addPickups(said, *config);
    addRemarksOnThings(said, *config);
    for (const auto &[place, line] : said) lines.say(config->textStage, place, inGameText(line));
  }
}

void FirstSample::addNames(TextLines &lines) {
  for (const SceneDefinition &scene : sceneDefinitions()) {
    const std::optional<PlayableSceneConfig> config = playableConfig(scene.firstState);
    if (!config) continue;
    Array<String> &names = lines.names[config->textStage];
    names.resize(SampleRoom::kItems);  // the other spots have none
    for (const SampleThing &thing : thingsIn(*config)) names[thing.spot - 1] = inGameText(thing.name);
  }
  for (const auto &[owner, rowSet] : {std::pair(kOwnerDuz, kDuzStaticRowSet), std::pair(kOwnerZuz, kZuzStaticRowSet)}) {
    Array<String> &names = lines.names[rowSet] = lines.items;
    for (size_t item = 1; item <= names.size(); ++item)
      if (const String name = SampleWords::item(owner, uint8(item)); !name.empty()) names[item - 1] = inGameText(name);
  }
}
