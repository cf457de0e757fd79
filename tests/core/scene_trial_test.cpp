// Plays the arrivals and every handler of each registered scene from random states, watched and under Escape.
#include <gtest/gtest.h>

#include <map>
#include <set>

#include "core/saved_game.h"
#include "resources/chunk_archive.h"
#include "scene/playable_scene.h"
#include "tests/core/random_player.h"
#include "tests/story/story_facts.h"
#include "tests/support/sample_first_game.h"

namespace Kestravel {
namespace {

// ---- What is compared

using Differences = std::map<Common::String, std::pair<int, int>>;

// Asks for the changes in both directions, since each call gives the values of one side only. The
// first number of a pair belongs to a, the second to b. The lookup with at expects both calls to
// name the same facts.
Differences differences(const GameplayState &a, const GameplayState &b) {
  Differences found;
  const StoryValues inB = storyChanges(a, b);
  for (const auto &[name, inA] : storyChanges(b, a)) found[name] = {inA, inB.at(name)};
  if (a.mainFlowState != b.mainFlowState) found["the state word"] = {a.mainFlowState, b.mainFlowState};
  return found;
}

using Look = std::map<Common::String, Common::Array<int>>;

// Takes down what the scene state decides about the room's looks and hotspots, as plain numbers
// under a name for each part, so that two looks can be compared and the differing part named.
Look lookOf(PlayableScene &room) {
  const byte *topRow = room.surfaces().background().pixels;
  const Common::Array<byte> &maskTable = room.surfaces().maskTable();
  Look look = {{"patches", {topRow, topRow + 256}}, {"items or regions", {maskTable.begin(), maskTable.end()}}};

  const SceneHotspotTable &spots = room.hotspots();
  // The references stay valid while further parts are added, because a std::map does not move its
  // elements.
  auto &names = look["names"], &verbs = look["verbs"], &targets = look["targets"], &layers = look["layers"];
  for (uint8 item = 1; item < SceneHotspotTable::kItemCount; ++item) {
    names.push_back(std::hash<Common::String>()(spots.itemName(item)));
    verbs.push_back(spots.itemDefaultStrip(item));
    for (uint8 verb = kWalk; verb <= kGive; ++verb) {
      const auto [handler, movement] = spots.verbActionRecord(item, verb);
      verbs.insert(verbs.end(), {handler, movement});
    }
    const auto [walk, facePoint, facing] = spots.actionTarget(item);
    targets.insert(targets.end(), {walk.x, walk.y, facePoint.x, facePoint.y, facing});
  }
  // A hidden layer counts as -1 whatever chunk it holds, so a change that cannot be seen makes no
  // difference.
  for (unsigned index = 0; index < room.layers().layerCount(); ++index)
    layers.push_back(room.layers().layerVisible(index) ? room.layers().layer(index).chunk : -1);
  return look;
}

// The sample patches are empty. These paint one pixel of the top row, and still pass for empty sprites and clips.
void makePatchesVisible(FirstGame &game, const PlayableSceneConfig &config) {
  const Common::Path name = sceneArchiveName(config.sceneId);
  ChunkArchive archive;
  archive.open(name);
  for (unsigned chunk = config.layout.firstArenaChunk; chunk <= config.layout.lastArenaChunk; ++chunk) {
    // Only chunks of the filler's size are replaced; others keep what the sample put there.
    if (archive.chunkSize(chunk) != FirstSample::kFillerSize) continue;
    // The byte made from 4 * chunk tells the patches apart. It wraps at 256, so chunk 10 gives 40
    // and chunk 74 gives 40 again.
    Bytes patch = {2, 0, 0, 0, 0, 0, 0, 0, byte(4 * chunk), 0, 0, 0, 3, 0, 0, 0, 1};
    patch.resize(FirstSample::kFillerSize);
    game.data().setChunk(name, chunk, patch);
  }
}

// ---- One visit

struct Plan {
  GameplayState start;
  // Owns nothing: the array of handlers has to outlive the plan, as the one in runRound does.
  std::span<const uint16> handlers;
  uint32 seed;  // of the player's choices
  bool restoredContent;
};

// The two visits that are compared differ in escapes alone; luck and stepMillis are the same for
// both.
struct Manner {
  bool escapes;
  uint32 luck = 0;        // the scene's own random numbers
  uint32 stepMillis = 0;  // each step is made to last at least so long
};

struct Step {  // the arrival, or a handler
  GameplayState stored;
  uint32 millis;
  bool workedAPanel;
};

// In place of `play` and its gameplay loop, so that it knows when a handler has returned.
class Visit {
public:
  Visit(FirstGame &game, RandomPlayer &player, const Plan &plan, Manner manner)
      : _game(game), _player(player), _plan(plan), _manner(manner) {}

  // Can be called on a temporary only, since it moves the steps out and leaves the visit spent.
  Common::Array<Step> play() &&;

private:
  void visitRoom(PlayableScene &room);
  void run(PlayableScene &room, uint16 handler);
  void step(const Common::String &name, const std::function<void()> &action);
  void expectRest(PlayableScene &room);
  // Also false where the scene is no PlayableScene, so the steps then skip everything that needs a
  // room.
  bool staying() const { return _room && !_room->shouldExitGameplayLoop(); }

  FirstGame &_game;
  RandomPlayer &_player;
  const Plan &_plan;
  const Manner _manner;
  PlayableScene *_room = nullptr;
  Common::Array<Step> _steps;
};

// State, settings and seed are set before the scene is created, so that it starts from them and
// not from what the last visit left. The music is stopped for the same reason.
Common::Array<Step> Visit::play() && {
  _game.state() = _plan.start;
  _game.config().setBool("restored_content", _plan.restoredContent);
  _game.config().setForThisRun("random_seed", std::to_string(_plan.seed + _manner.luck));
  _game.engine().gameplayMusic().stop();
  const std::unique_ptr<GameScene> scene = findSceneDefinition(_plan.start.mainFlowState)->create(_game.engine());
  // Null for a scene of another class, which is then played through as a single step.
  _room = dynamic_cast<PlayableScene *>(scene.get());
  _player.joinRoom(_room);

  if (_room)
    visitRoom(*_room);
  else
    step("the scene", [&] { EXPECT_TRUE(_game.play(*scene)); });
  // The scene is destroyed when this function returns, so the player must let go of the room
  // first.
  _player.joinRoom(nullptr);
  _game.engine().adoptPendingState();
  return std::move(_steps);
}

void Visit::visitRoom(PlayableScene &room) {
  ASSERT_TRUE(room.load());
  step("the arrival", [&] {
    room.drawPlayableComposite();
    room.runCustomEntrySequence();
    // The entry sequence may already have left the room, and then there is no loop to prepare.
    if (staying()) room.prepareGameplayLoop();
  });
  // Stops at the first handler that leaves the room. So there is one step for the arrival and one
  // for each handler that was run, which is what tryPlan counts on.
  for (uint16 handler : _plan.handlers)
    if (staying()) step(Common::format("handler %u", handler), [&] { run(room, handler); });
}

void Visit::run(PlayableScene &room, uint16 handler) {
  // Looks for an action that begins with this handler. If there is none, both questions below are
  // answered with no.
  const auto action = std::ranges::find(room.config().actions, handler, &SceneAction::first);
  const auto is = [&](SceneAction::Kind kind) { return action != room.config().actions.end() && action->kind == kind; };

  // Scatters the starting places over the width of the scene. It depends on the plan and the
  // handler only, so the watched and the escaped visit start from the same spot.
  int x = (_plan.seed + handler) * 397 % kSceneWidth, y = room.actorPose().y;
  if (is(SceneAction::kRuns) && room.config().walksOnClicks && room.adjustCustomWalkTargetToFloorMask(x, y)) {
    room.setActiveActorPose({int16(x), int16(y), kKeepFacing});
    room.view().centerOn(x);
  }

  // Read before the handler runs, as the handler may change it.
  const uint16 state = room.mainFlowState();
  // An Escape left from an earlier step would otherwise count in this one.
  room.keys().clear();
  room.runGameplayAction(handler);
  if (is(SceneAction::kLeaves)) room.leaveTo(state);  // spares loading the room again
}

void Visit::step(const Common::String &name, const std::function<void()> &action) {
  SCOPED_TRACE(name + (_manner.escapes ? ", under Escape" : ", watched"));
  const uint32 began = _game.system().millis();
  const auto elapsed = [&] { return _game.system().millis() - began; };

  // Each step gets a seed of its own, but the same one in both manners, so the player's random
  // numbers do not part the visits.
  _player.begin(_plan.seed + _steps.size(), _manner.escapes);
  action();
  // Keeps the player from choosing anything during the waits that follow.
  _game.engine().cursor().leaveInteractiveMode();
  while (staying() && elapsed() < _manner.stepMillis) _room->waitSceneMillis(1, false);
  if (staying()) expectRest(*_room);
  // Runs before the state is stored below, so what leaving the room changes is compared as well.
  if (_room && !staying()) _room->runExitSideEffectsAfterLoop();

  EXPECT_FALSE(_player.gaveUp()) << "it never ends";
  for (const Common::String &warning : _game.takeWarnings()) ADD_FAILURE() << "Warning: " << warning;
  _steps.push_back({_game.state(), elapsed(), _player.workedAPanel()});
}

// Gives the reason why the room is not at rest, or an empty string if it is. A held idle figure
// counts only while its condition holds and its layer can be seen.
Common::String whatIsBusy(PlayableScene &room) {
  if (room.gameplayActionInputBlocked()) return "input stays blocked";
  for (const IdleFigure &figure : room.config().idles)
    if (room.holds(figure.when) && room.layers().layerVisible(figure.layer) && room.idle(figure.layer).held())
      return Common::format("the idle figure of layer %u stays held", figure.layer);
  return {};
}

void Visit::expectRest(PlayableScene &room) {
  constexpr int kMostPasses = 250;  // about a minute, for what goes on beside the player
  // Lets the room go through one pass before it is judged, since the action may have only just
  // returned.
  room.waitSceneMillis(1, false);
  for (int pass = 0; pass < kMostPasses && staying() && !whatIsBusy(room).empty(); ++pass)
    room.waitSceneMillis(1, false);
  // Leaving the room while waiting is a proper end too, and then there is no look to compare.
  if (!staying()) return;
  EXPECT_EQ(whatIsBusy(room), "");

  // Builds the look again from the stored state and expects no change. A difference means that a
  // handler changed the state without applying it, so the room would look different after a
  // reload.
  const Look shown = lookOf(room);
  room.applySceneStateToHotspotsAndPatches();
  for (const auto &[part, values] : lookOf(room))
    EXPECT_TRUE(values == shown.at(part)) << "the look was not applied: building it anew changes its " << part;
}

// ---- The visits to one scene

class Trial {
public:
  explicit Trial(const SceneDefinition &scene);

  void runRound(unsigned round);

private:
  GameplayState randomState(uint16 arrival, unsigned oneIn);
  size_t tryPlan(const Plan &plan);
  // Takes the plan by value because it shortens the list of handlers.
  void judgeDifference(Plan plan, std::span<const Step> watched);
  Common::Array<Step> visit(const Plan &plan, Manner manner) { return Visit(_game, _player, plan, manner).play(); }

  const SceneDefinition &_scene;
  // Declared before the player, who is built from it.
  FirstGame _game;
  RandomPlayer _player{_game};
  Common::RandomSource _random{"trial"};
  GameplayState _newGame;
  Common::Array<uint16> _handlers, _arrivals;
};

Trial::Trial(const SceneDefinition &scene) : _scene(scene) {
  const std::optional<PlayableSceneConfig> config = FirstSample::playableConfig(scene.firstState);
  // A set, so that a state named twice is visited once.
  std::set<uint16> arrivals = {scene.firstState, scene.initialState};
  if (config) {
    makePatchesVisible(_game, *config);
    for (const SceneAction &action : config->actions)
      for (uint16 handler = action.first; handler <= action.last; ++handler) _handlers.push_back(handler);
    for (const SceneEntry &entry : config->entries) arrivals.insert(entry.state);
    // An entry for any state gives no number to arrive with, so it is replaced by the state after
    // the first, but not beyond the last. A scene from 7000 to 7000 gets 7000.
    if (config->entries.empty() || arrivals.erase(kAnyState))
      arrivals.insert(std::min<uint16>(scene.firstState + 1, scene.lastState));
  }
  _arrivals.assign(arrivals.begin(), arrivals.end());

  _game.beginAs(config && config->character == Character::kZuz ? kOwnerZuz : kOwnerDuz);
  _game.prepare();
  // Kept as the base of every random state, so that no visit builds on the outcome of another.
  _newGame = _game.state();
}

// A new game in which one in so many flags and items is drawn at random, repaired as a loaded game would be.
GameplayState Trial::randomState(uint16 arrival, unsigned oneIn) {
  GameplayState state = _newGame;
  state.mainFlowState = arrival;
  for (const StoryFlagSpec &spec : kStoryFlags) {
    // Leaves flags outside this range, such as kMusicOn, as the new game has them.
    const bool ofTheStory = spec.flag >= kMultiTool && spec.flag < kMusicOn;
    // A largest value of 255 sets no useful limit, so such flags are drawn from 0 to 2.
    const unsigned largest = spec.kind == kBool ? 1 : spec.largest == 255 ? 2 : spec.largest;
    // The upper bound of getRandomNumber is included, so 0 comes up once in oneIn draws, and every
    // time when oneIn is 1. Items below are half as likely.
    if (ofTheStory && _random.getRandomNumber(oneIn - 1) == 0) state.flag(spec.flag) = _random.getRandomNumber(largest);
  }
  const uint8 owner = state.inventoryOwner();
  for (uint8 item = 1; item <= kLastInventoryItem; ++item)
    if (state.inventories[owner].artPage[item] != kNoArtPage && _random.getRandomNumber(2 * oneIn - 1) == 0)
      state.addInventoryItem(owner, item);
  normalizeLoadedGameState(state);
  state.flag(kInventoryTablesLoaded) = 1;
  return state;
}

// The first round stays near a new game, where most is still to be done.
void Trial::runRound(unsigned round) {
  constexpr unsigned kMostVainVisits = 30, kFewVainVisits = 5;
  // Seeded from scene and round, so a failing round can be played again without those before it.
  _random.setSeed(1000 * _scene.firstState + round);
  Common::Array<uint16> handlers = _handlers;
  // Shuffles the handlers, so that each round tries them in another order.
  for (size_t i = 1; i < handlers.size(); ++i) std::swap(handlers[i], handlers[_random.getRandomNumber(i)]);

  std::span<const uint16> left = handlers;
  // Goes on until each arrival has had its visit and no handler is left. Odd rounds draw the state
  // from the whole range of the scene instead of taking the arrivals in turn.
  for (unsigned visits = 0, vain = 0; visits < _arrivals.size() || !left.empty(); ++visits) {
    const uint16 arrival = visits < _arrivals.size() && round % 2 == 0
                               ? _arrivals[visits]
                               : _scene.firstState + _random.getRandomNumber(_scene.lastState - _scene.firstState);
    SCOPED_TRACE(Common::format("round %u, visit %u, state %u", round, visits, arrival));
    const bool hardToEnter = vain >= kFewVainVisits;  // it may take several flags at once
    // The very first visit changes about one flag in eight. Later ones use 1 in round 0, 2 in
    // round 1 and 3 in round 2, and always 1 once five visits were in vain.
    const unsigned oneIn = round + visits == 0 ? 8 : hardToEnter ? 1 : 1 + round % 3;
    // Braces evaluate from left to right, so the state is drawn before the player's seed. With a
    // changed order the same round would play differently.
    const size_t done =
        tryPlan({randomState(arrival, oneIn), left, _random.getRandomNumber(0xFFFFFF), (round + visits) % 2 == 0});
    left = left.subspan(done);
    if (testing::Test::HasFailure()) return;
    ASSERT_TRUE(done > 0 || ++vain < kMostVainVisits) << "no arrival hands the room to the player";
  }
}

// Answers how many handlers both visits have been through. They part where they have stored something else.
size_t Trial::tryPlan(const Plan &plan) {
  const Common::Array<Step> watched = visit(plan, {.escapes = false}), escaped = visit(plan, {.escapes = true});
  const size_t steps = std::min(watched.size(), escaped.size());
  for (size_t i = 0; i < steps; ++i) {
    if (differences(watched[i].stored, escaped[i].stored).empty()) continue;
    // In a panel Escape is a choice of its own and may store something else, so such a step is not
    // judged.
    if (!watched[i].workedAPanel && !escaped[i].workedAPanel) judgeDifference(plan, std::span(watched).first(i + 1));
    // Step 0 is the arrival, so step i belongs to the i-th handler. Answering i counts the handler
    // where they part as done, and the next plan goes on after it.
    return i;
  }
  return steps ? steps - 1 : 0;
}

// Chance, or the time that watching takes, may be the cause. So both are played again with other luck and equally
// long, and only a difference that comes out the same every time is Escape's doing.
void Trial::judgeDifference(Plan plan, std::span<const Step> watched) {
  constexpr uint32 kReplays = 6;
  constexpr uint16 kCredits = 9160;
  if (_scene.firstState == kCredits) return;  // there Escape is meant to end the game
  // One step fewer than were watched, as the arrival is no handler. The replay thus ends at the
  // step where the visits parted.
  plan.handlers = plan.handlers.first(watched.size() - 1);
  const uint32 longest = std::ranges::max(watched, {}, &Step::millis).millis;

  Differences suspects;
  for (uint32 luck = 0; luck < kReplays && (luck == 0 || !suspects.empty()); ++luck) {
    // Both manners last at least as long as the longest watched step, and 700 ms more with each
    // replay, so a difference due to timing gets a chance to vanish.
    const uint32 stepMillis = longest + 700 * luck;
    const auto slow = visit(plan, {false, luck, stepMillis}), fast = visit(plan, {true, luck, stepMillis});
    // With this luck a visit ended at another step, so the last states cannot be compared.
    if (slow.size() != watched.size() || fast.size() != watched.size()) return;
    Differences now = differences(slow.back().stored, fast.back().stored);
    if (luck == 0) suspects = now;
    // A fact that no longer differs is missing from now and reads as 0 and 0. That cannot equal a
    // suspect, whose two values differ, so the suspect is dropped.
    std::erase_if(suspects, [&](const auto &suspect) { return now[suspect.first] != suspect.second; });
  }
  for (const auto &[fact, values] : suspects)
    ADD_FAILURE() << "After "
                  << (plan.handlers.empty() ? "the arrival" : "handler " + std::to_string(plan.handlers.back())) << ", "
                  << fact << " is " << values.first << " when watched and " << values.second << " under Escape";
}

class SceneTrial : public testing::TestWithParam<SceneDefinition> {};

TEST_P(SceneTrial, EndsAtRestAndStoresTheSameUnderEscape) {
  // Without the variable one round is played. A text that is not a number counts as 0 and plays
  // none.
  const char *rounds = std::getenv("KESTRAVEL_TRIAL_ROUNDS");
  Trial trial(GetParam());
  for (int round = 0; round < (rounds ? std::atoi(rounds) : 1) && !HasFailure(); ++round) trial.runRound(round);
}

// Names each test by the first state of its scene, so one scene can be picked by number. The test
// library needs these names to be unique.
INSTANTIATE_TEST_SUITE_P(, SceneTrial, testing::ValuesIn(sceneDefinitions().begin(), sceneDefinitions().end()),
                         [](const auto &info) { return std::to_string(info.param.firstState); });

}  // namespace
}  // namespace Kestravel
