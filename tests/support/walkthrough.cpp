/*
 * Reads walk-throughs from text and plays one, or a chain of them, in a real game. The constructor
 * hands lines to readHead() until one is refused; that line and all after it are steps. play()
 * prepares the game from the first part, queues the steps of all parts with the checks of
 * takeOver() between them, and then runs the game once. playWithEachSeed() repeats this with a new
 * game for each edition and seed.
 */
#include "tests/support/walkthrough.h"

#include <gtest/gtest.h>

#include "core/boot.h"
#include "host/common/text.h"
#include "tests/support/sample_first_demo.h"
#include "tests/support/test_files.h"

using namespace Kestravel;
using Common::Language;
using Common::Platform;
using Common::String;

namespace {

constexpr char kBootWithoutOpening[] = "7000";
constexpr int kZuzChapter = 7, kLegs = 15;

constexpr struct {
  const char *name;
  ADGameDescription description;
} kEditions[] = {
    {"demo", FirstGame::kDemo},
    {"italian-demo", FirstGame::kItalianDemo},
    {"spanish-demo", {"kestravel", "", Language::kSpanish, Platform::kWindows, kDemoFlag}},
    {"spanish-dos-demo", FirstGame::kSpanishDosDemo},
    {"full", FirstGame::kEnglish},
    {"first", {"kestravel", kFirstEditionExtra, Language::kSpanish, Platform::kWindows, 0}},
};

ADGameDescription editionNamed(const String &name) {
  for (const auto &edition : kEditions)
    if (name == edition.name) return edition.description;
  // The constructor catches this type and adds the place of the line, so other code that reads the
  // head should throw the same.
  throw std::invalid_argument("there is no such edition");
}

Common::FSNode folder() { return testsFolder() / "story" / "walkthrough"; }

String textOf(const String &name) {
  const Bytes text = readFile(folder() / (name + ".txt"));
  return {text.begin(), text.end()};
}

}  // namespace

Common::Array<String> Walkthrough::names() {
  Common::Array<String> names;
  for (const auto &file : std::filesystem::directory_iterator(folder()))
    if (file.path().extension() == ".txt") names.push_back(file.path().stem());
  // A directory is listed in no fixed order, and the tests need a stable one.
  std::ranges::sort(names);
  return names;
}

Common::Array<Walkthrough> Walkthrough::wholeStory() {
  Common::Array<Walkthrough> parts = {Walkthrough("chapter7")};
  for (int leg = 1; leg <= kLegs; ++leg) parts.emplace_back(Common::format("leg%02d", leg));
  return parts;
}

Walkthrough::Walkthrough(const String &name) : Walkthrough(name, textOf(name)) {}

Walkthrough::Walkthrough(const String &name, const String &text) : _name(name) {
  for (const StoryLine &line : storyLines(text, name)) {
    try {
      // Once there is a step, readHead() is not asked again, so a later line that looks like a
      // head line remains a step.
      if (!_steps.empty() || !readHead(line)) _steps.push_back(line);
    } catch (const std::invalid_argument &mistake) {
      throw std::runtime_error(line.place + ": " + mistake.what());
    }
  }
  if (_editions.empty()) _editions = {FirstGame::kEnglish};
  // A missing file ends here too, as readFile() returns no bytes for it and so there are no steps.
  if (_steps.empty()) throw std::runtime_error("There is no walk-through " + name);
  if (!_needs.empty() && !_start) throw std::runtime_error(name + " has needs, but no start");
}

// Returns false for a line that it does not know, which ends the head. A `set` without exactly two
// values is such a line and becomes the first step.
bool Walkthrough::readHead(const StoryLine &line) {
  const StoryWords words(line.text);
  const Common::Array<String> values = Common::splitWords(words.rest);
  if (words.first == "edition")
    std::ranges::transform(values, std::back_inserter(_editions), editionNamed);
  else if (words.first == "set" && values.size() == 2)
    _settings.emplace_back(values[0], values[1]);
  else if (words.form == "start N")
    _start = words.number(0);
  else if (words.first == "needs")
    _needs.emplace_back(line, StoryFact(words.rest));
  else
    return false;
  return true;
}

// The state waits like a loaded game, so it is in place before the first scene is made.
void Walkthrough::setUp(FirstGame &game) const {
  for (const auto &[key, value] : _settings) game.config().setForThisRun(key, value);
  if (!_start) return;

  game.config().setForThisRun("boot_param", kBootWithoutOpening);
  KestravelEngine &engine = game.engine();
  engine.requestSceneRestart();
  GameplayState &state = engine.upcomingGameState();
  initializeNewGameState(state, engine.isDemo());
  state.initializeZuzItemResourcePages();
  state.initializeZuzInventoryItems();
  state.initializeDuzItemResourcePages();
  state.initializeDuzInventoryItems(engine.isDemo());
  // The thousands of the state are its chapter: 7010 / 1000 is 7 and gives Zuz, 5000 gives Duz.
  state.activeCharacter = _start / 1000 == kZuzChapter ? kOwnerZuz : kOwnerDuz;
  state.mainFlowState = _start;
  // Comes last, so that the facts build on the items of a new game.
  for (const auto &[line, fact] : _needs) fact.bringAbout(state);
}

// Queues two calls that run when the script gets to them, so this part and the player must live
// until the run is over. The first enters the start state unless the story is there already. The
// second is queued on its own so that it checks the needs after that.
void Walkthrough::takeOver(StoryPlayer &player) const {
  HostScript &script = player.game().script();
  script.call([this, &player] {
    if (player.enteredState() != _start) player.take(Common::format("enter %u", _start));
  });
  script.call([this, &player] {
    for (const auto &[line, fact] : _needs) {
      if (fact.holds(player.game().state())) continue;
      throw std::runtime_error(line.place + ", '" + line.text + "': the story has not brought this about");
    }
  });
}

Common::Array<StoryLine> Walkthrough::stepsUpToTheMap() const {
  Common::Array<StoryLine> steps = _steps;
  const auto isJourney = [](const StoryLine &line) { return StoryWords(line.text).first == "travel"; };
  // Searches from the end, so earlier journeys are played in full.
  const auto journey = std::find_if(steps.rbegin(), steps.rend(), isJourney);
  if (journey == steps.rend()) return steps;
  journey->text = Common::format("enter %u", kTravelScreenState);
  // base() of a reverse iterator points one past its element, so the rewritten line is kept and
  // what follows it goes: "a, travel, b" becomes "a, enter".
  steps.erase(journey.base(), steps.end());
  return steps;
}

void Walkthrough::play(FirstGame &game, const Common::Array<Walkthrough> &parts, bool savesInEveryRoom) {
  StoryPlayer player(game);
  player.savesInEveryRoom = savesInEveryRoom;
  parts.front().setUp(game);

  // Collects what the player has been given, for the checks on the last line and on linesBegun()
  // below.
  Common::Array<StoryLine> lines;
  const auto follow = [&](const StoryLine &line) { player.follow(lines.emplace_back(line)); };
  for (const Walkthrough &part : parts) {
    if (&part != &parts.front())
      part.takeOver(player);
    else if (part._start)
      follow({part._name, Common::format("enter %u", part._start)});
    const bool lastLeg = &part == &parts.back() && part._name.starts_with("leg");
    std::ranges::for_each(lastLeg ? part.stepsUpToTheMap() : part._steps, follow);
  }
  const bool endsTheGame = lines.back().text == Common::format("enter %u", kEndOfGameState);
  // A story that reaches the end of the game stops by itself; any other needs a quit after its
  // last step.
  if (!endsTheGame) game.script().quit();

  // The game runs here. Until now the steps were just queued.
  if (game.run().code != Common::Error::kNoError) player.fail("the game has failed");
  if (!game.system().messages.empty()) player.fail(game.system().messages.front().c_str());
  // A game that has ended polls no more, so the player may not get to the line that says so.
  const bool ended = game.state().mainFlowState == kEndOfGameState && player.linesBegun() + 1 >= lines.size();
  // When the game ends itself, one line may remain unbegun: with 40 lines, 39 are enough.
  // Otherwise the script must have run to its end, or the game stopped too early.
  if (!(endsTheGame ? ended : game.script().finished())) player.fail("the game has ended");
}

void Walkthrough::playWithEachSeed(const Common::Array<Walkthrough> &parts, bool savesInEveryRoom) {
  const char *wanted = std::getenv("SEEDS");
  const int seeds = wanted ? Common::parseInt(wanted).value() : 1;
  for (const ADGameDescription &edition : parts.front().editions()) {
    for (int seed = 1; seed <= seeds; ++seed) {
      SCOPED_TRACE(
          Common::format("Edition %td of the head, seed %d", &edition - &parts.front().editions()[0] + 1, seed));
      // A new game for each seed, so that nothing carries over from the run before.
      FirstGame game(edition);
      if (game.engine().isDemo()) reduceToFirstDemo(game.data(), edition);
      game.config().setForThisRun("random_seed", std::to_string(seed));
      // An exception is noted as a failure and the loop goes on, so one run shows all the seeds
      // and editions that fail.
      EXPECT_NO_THROW(play(game, parts, savesInEveryRoom));
    }
  }
}
