/*
 * Turns written steps into mouse and key input on the game's script. Each line waits in the script
 * until it is reached; only then are its names replaced by numbers, its form matched and its
 * actions added. This relies on steps added inside a call running before those already queued
 * behind it. Most actions first wait for the player's turn, then read the room to find out where
 * to click. The state last entered is the measure for whether a room has been left, so steps must
 * name the states they pass through.
 */
#include "tests/support/story_player.h"

#include <sstream>

#include "host/common/text.h"
#include "interface/dialogue_menu.h"
#include "interface/inventory_rules.h"
#include "interface/style.h"
#include "tests/support/sample_first_game.h"
#include "tests/support/sample_room.h"
#include "tests/support/sample_things.h"
#include "tests/support/sample_words.h"

using namespace Kestravel;
using Common::Point;
using Common::String;

namespace {

constexpr uint32 kPatience = 590'000;
constexpr uint32 kKeyPause = 500;
constexpr int kSearchGrid = 8;
constexpr int kSaveSlot = 1;

// Of changing length, so that the tries do not keep step with a figure's round.
uint32 pauseAfterTry(unsigned tries) { return tries * 370 % 3000; }

}  // namespace

HostScript &StoryPlayer::follow(const String &steps) {
  for (const StoryLine &line : storyLines(steps)) follow(line);
  return _script;
}

// The line is copied into the call, as the caller's may be gone when it runs. From then on
// failures name this line.
HostScript &StoryPlayer::follow(const StoryLine &line) {
  return _script.call([=, this] {
    _line = line;
    ++_linesBegun;
    take(line.text);
  });
}

// Read inside a call because names depend on the room and on who is played at that moment.
// Mistakes in the notation are turned into a failure that tells the line.
void StoryPlayer::take(const String &text) {
  _script.call([=, this] {
    try {
      begin(StoryWords(inNumbers(text)));
    } catch (const std::invalid_argument &mistake) {
      fail(mistake.what());
    }
  });
}

// If Bone were item 5 and giveBoneToDog handler 307, "use Bone for giveBoneToDog" would become
// "use 5 for 307". Items are tried before the room's actions. The first word names the step and is
// left alone, and so is a word without a match. A comma is put back, since it parts the steps of a
// retry.
String StoryPlayer::inNumbers(const String &text) const {
  const std::optional<PlayableSceneConfig> config = FirstSample::playableConfig(_state);
  const auto numberOf = [&](const String &word) -> std::optional<int> {
    for (int item = 1; item <= kLastInventoryItem; ++item)
      if (SampleWords::itemIdentifier(_game.state().inventoryOwner(), item) == word) return item;
    for (const SceneAction &action : config ? config->actions : std::span<const SceneAction>())
      if (nameOfAction(*config, action) == word) return action.first;
    return std::nullopt;
  };

  String numbered;
  for (String word : Common::splitWords(text)) {
    const String comma = word.ends_with(',') ? "," : "";
    word.resize(word.size() - comma.size());
    const std::optional<int> number = numbered.empty() ? std::nullopt : numberOf(word);
    numbered += (numbered.empty() ? "" : " ") + (number ? std::to_string(*number) : word) + comma;
  }
  return numbered;
}

// Exact forms are tried first, then steps whose rest may hold words, and after those only numbers
// are accepted. Registered puzzles come last, so a name used above would hide one of theirs.
void StoryPlayer::begin(const StoryWords &step) {
  if (step.times != 1) {
    // Passed on without the count, so "do 309 x3" becomes three times "do 309", each read afresh
    // when its turn comes. A count of 0 does nothing.
    for (int n = 0; n < step.times; ++n) take(step.first + ' ' + step.rest);
    return;
  }
  const uint16 first = step.number(0), second = step.number(1);
  // Without a second number the spot is 0, which stands for any spot.
  if (step.form == "do N" || step.form == "do N on N") return act({.handler = first, .spot = uint8(second)});
  if (step.form == "use N for N") return act({.handler = second, .item = uint8(first), .verb = kUse});
  if (step.form == "give N for N") return act({.handler = second, .item = uint8(first), .verb = kGive});
  if (step.form == "combine N N") return combine(first, second);
  if (step.form == "open N") return applyVerb(kOpen, first);
  if (step.form == "use N") return applyVerb(kUse, first);
  if (step.form == "walk N") return walkTo(first);
  if (step.form == "travel N") return travel(first);
  if (step.form == "music N") return awaitMusic(first);
  if (step.form == "key") return pressEnterUntilLeft(now());
  if (step.first == "retry") return retry(step.rest);
  if (step.first == "wait") return awaitFact(StoryFact(step.rest));
  if (step.first == "expect") return expect(StoryFact(step.rest));
  if (step.first == "got" || step.first == "lost") return expect(StoryFact(step.first + ' ' + step.rest));
  // The flag is read when the step begins; a value of 1 picks the second line.
  if (step.first == "answer" && step.numbers.empty()) return answer(1 + _game.state().flag(storyFlagNamed(step.rest)));
  if (!step.hasOnlyNumbers()) fail("this is no step");

  if (step.first == "answer") {
    for (const uint16 line : step.numbers) answer(line);
    return;
  }
  if (step.first == "enter") {
    for (const uint16 state : step.numbers) enter(state);
    return;
  }
  for (const PuzzleStep &puzzle : Registered<PuzzleStep>::all())
    if (step.first == puzzle.name) return puzzle.play(*this, step.numbers);
  fail("this is no step");
}

// ---- Waiting and expecting

PlayableScene *StoryPlayer::room() const { return dynamic_cast<PlayableScene *>(_game.engine().scene()); }

// A dialogue menu on screen is a turn in itself; without one the actor must stand and actions must
// not be blocked. In a cutscene there is no room and so no turn.
bool StoryPlayer::hasTurn() const {
  if (!_game.engine().cursor().isInteractiveMode() || !room()) return false;
  return room()->dialogueMenuOnScreen() || !(room()->actor().walking() || room()->gameplayActionInputBlocked());
}

// The turn must last more than 10 ms with the view unmoved. If it starts at 100 and the view
// shifts at 105, it counts from 116 on. The closure remembers view and time, so each wait needs a
// new one.
std::function<bool()> StoryPlayer::turnHasCome() const {
  return [this, view = -1, since = 0u]() mutable {
    const int viewNow = hasTurn() ? room()->viewportXOffset() : -1;
    if (std::exchange(view, viewNow) != viewNow) since = now();
    return viewNow >= 0 && now() > since + 10;
  };
}

HostScript &StoryPlayer::untilTurn() {
  await(turnHasCome(), "the player never gets his turn");
  return _script;
}

// Compares with the state last entered, so "enter 3000 3010" waits for two changes. Entering the
// same state again goes unnoticed and ends in the time limit.
void StoryPlayer::enter(uint16 state) {
  constexpr uint16 kStillInOpening = 9120;  // scene 9050 writes it
  await([this] { return hasLeft() && _game.state().mainFlowState != kStillInOpening; }, "the room is not left");
  _script.call([=, this] {
    _state = _game.state().mainFlowState;
    // Lets the first action in the new room save again.
    _savedHere = false;
    if (_state != state) fail("another room is entered");
  });
}

void StoryPlayer::expect(const StoryFact &fact) {
  untilTurn().call([=, this] {
    if (!fact.holds(_game.state())) fail("it is not so");
  });
}

// Looks from now on without waiting for a turn, so a fact that holds only for a while can be
// caught too.
void StoryPlayer::awaitFact(const StoryFact &fact) {
  await([=, this] { return fact.holds(_game.state()); }, "it does not come about");
}

void StoryPlayer::awaitMusic(uint8 cue) {
  untilTurn();
  // A cue that is already playing must end first, as the step is about its beginning.
  await([=, this] { return _game.state().musicCue != cue; }, "the cue never ends");
  await([=, this] { return _game.state().musicCue == cue; }, "the cue is not played");
}

// The clock starts in the outer call, when the wait is reached; taken earlier, it would count the
// steps before it.
void StoryPlayer::await(std::function<bool()> condition, const char *otherwise) {
  _script.call([=, this] {
    _script.until([=, this, began = now()] {
      if (now() - began > kPatience) fail(otherwise);
      return condition();
    });
  });
}

void StoryPlayer::fail(const char *reason) const {
  throw std::runtime_error(Common::format("%s, '%s', in state %u: %s", _line.place.c_str(), _line.text.c_str(),
                                          _game.state().mainFlowState, reason));
}

// ---- Trying again

void StoryPlayer::retry(const String &stepsUntilGoal) {
  constexpr std::string_view kUntil = " until ";
  const size_t until = stepsUntilGoal.find(kUntil);
  if (until == String::npos) fail("the goal is missing");

  // The time is taken once for all tries together. Leaving the room is the goal unless a fact is
  // given below.
  Retry plan = {.reached = [this] { return hasLeft(); }, .began = now()};
  std::istringstream steps(stepsUntilGoal.substr(0, until));
  for (String step; std::getline(steps, step, ',');) plan.steps.push_back(step);
  // The fact is built before the first try, so a mistake in it shows at once.
  if (const String goal = stepsUntilGoal.substr(until + kUntil.size()); goal != "left")
    plan.reached = [this, fact = StoryFact(goal)] { return fact.holds(_game.state()); };
  tryOnce(plan, 1);
}

// A goal that is already reached needs no try. Where the goal is a fact, leaving the room without
// it is a failure, since the steps belong to that room.
void StoryPlayer::tryOnce(const Retry &plan, unsigned tries) {
  if (plan.reached()) return;
  if (hasLeft() || now() - plan.began > kPatience) fail("no try succeeds");
  for (const String &step : plan.steps) take(step);
  // A try may end in another room or a cutscene, where no turn would come, so leaving ends the
  // wait as well.
  await([this, turn = turnHasCome()] { return hasLeft() || turn(); }, "the player never gets his turn");
  _script.call([=, this] {
    // The pause is 370 ms after the first try and 2960 after the eighth; after the ninth it is
    // back to 330.
    if (!plan.reached()) _script.wait(pauseAfterTry(tries)).call([=, this] { tryOnce(plan, tries + 1); });
  });
}

// After each press it waits half a second or until the state changes. The start time is handed on,
// so the limit covers all presses.
void StoryPlayer::pressEnterUntilLeft(uint32 began) {
  if (hasLeft()) return;
  if (now() - began > kPatience) fail("the key changes nothing");
  _script.key(Common::kKeyReturn).call([=, this] {
    _script.until([this, pressed = now()] { return hasLeft() || now() - pressed >= kKeyPause; });
    _script.call([=, this] { pressEnterUntilLeft(began); });
  });
}

// ---- Clicking

// Before each action in a room.
void StoryPlayer::getReady() {
  untilTurn().call([this] {
    // An open menu also counts as a turn, so it has to be ruled out here.
    if (room()->dialogueMenuOnScreen()) fail("a conversation goes on");
    // The labyrinth changes its state without being left.
    if (isGameplayStateInScene(_state, _game.state().mainFlowState)) _state = _game.state().mainFlowState;
    // Marked before saving, so this happens once until enter() notes another state.
    if (savesInEveryRoom && !std::exchange(_savedHere, true)) saveAndLoad();
  });
}

void StoryPlayer::saveAndLoad() {
  _script.key(Common::kKeyF5).answer({GUI::Answer::kSave, kSaveSlot});
  _script.key(Common::kKeyF5).answer({GUI::Answer::kLoad, kSaveSlot});
  // The turn awaited next must be one in the loaded game, so the request for a restart has to be
  // gone first.
  await([this] { return !_game.engine().isSceneRestartRequested(); }, "the loaded game does not begin");
  untilTurn().call([this] {
    if (!_game.system().messages.empty()) fail(_game.system().messages.front().c_str());
  });
}

// Lines count from 1, those of the layout from 0. Where a line lies also depends on how many are
// offered.
void StoryPlayer::answer(unsigned line) {
  untilTurn().call([=, this] {
    const DialogueMenuState *menu = room()->dialogueMenuOnScreen();
    if (!menu || line < 1 || line > menu->lines.size()) fail("the answer is not offered");
    const Point point = Layout::dialogueLine(line - 1, menu->lines.size()).center();
    _script.click(point.x, point.y);
  });
}

void StoryPlayer::travel(uint8 chapter) {
  enter(kTravelScreenState);
  // The map is no scene, so untilTurn() would wait in vain; the cursor alone tells that it is
  // ready.
  await([this] { return !_game.engine().scene() && _game.engine().cursor().isInteractiveMode(); }, "no map is shown");
  _script.call([=, this] {
    const std::span<const uint8> slots = _game.state().bytes(kTravelSlots);
    // A place is drawn by its slot, not by its number: chapter 3 is destination 2, and the slot
    // that holds 2 is clicked.
    const auto slot = std::ranges::find(slots, destinationOfChapter(chapter));
    if (slot == slots.end()) fail("the place is not on the map");
    const Point point = Layout::travelSlot(slot - slots.begin()).center();
    _script.click(point.x, point.y);
  });
}

// Sets the verb by its digit key and opens the panel by moving down to its edge. The panel is left
// open for the caller.
void StoryPlayer::pickItem(uint8 verb, uint8 item) {
  _script.key('0' + verb).move(0, Layout::kPanelTriggerY);
  clickInventoryItem(item);
}

void StoryPlayer::applyVerb(uint8 verb, uint8 item) {
  getReady();
  pickItem(verb, item);
  // Looked up while the steps are being queued, before the click can change what is held.
  const InventoryRule *rule = findInventoryRule(_game.state().inventoryOwner(), verb, item, 0, 0);
  if (rule && rule->effect == InventoryEffect::kPicture) _script.key(Common::kKeyReturn);
}

// The panel is still open after the first pick, so the other item is clicked in it directly.
void StoryPlayer::combine(uint8 item, uint8 other) {
  getReady();
  pickItem(kUse, item);
  clickInventoryItem(other);
}

void StoryPlayer::walkTo(int x) {
  getReady();
  // The view is only known once the turn has come, so the target is worked out in a call.
  _script.call([=, this] { walkTowards(x); });
}

// As far as the view reaches.
void StoryPlayer::walkTowards(int x) {
  // With the view at 200, x 600 is column 400 of the screen; a target beyond either side becomes
  // the outermost column there.
  _script.click(std::clamp(x - room()->viewportXOffset(), 0, kScreenWidth - 1), SampleRoom::kWalkRow);
  untilTurn();
}

// The view follows the actor, so what is out of sight is looked for by walking to either side.
void StoryPlayer::act(const Aim &aim) {
  getReady();
  if (aim.spot) return actOnSpot(aim);
  // Two walks to each side, as one gets no further than the view showed. Once a click is found,
  // the remaining rounds do nothing.
  for (const int edge : {0, 0, +kSceneWidth, +kSceneWidth}) {
    _script.call([=, this] {
      if (!findClick(aim)) walkTowards(edge);
    });
  }
  click(aim);
}

// Walks at most twice towards the spot's centre, then waits for the spot to appear instead of
// failing at once as act() does.
void StoryPlayer::actOnSpot(const Aim &aim) {
  for (int walks = 0; walks < 2; ++walks) {
    _script.call([=, this] {
      const int x = SampleRoom(room()->config()).box(aim.spot).center().x, view = room()->viewportXOffset();
      if ((x < view || x >= view + kScreenWidth) && !findClick(aim)) walkTowards(x);
    });
  }
  await([=, this] { return findClick(aim).has_value(); }, "the spot does not appear");
  click(aim);
}

void StoryPlayer::click(const Aim &aim) {
  // Searched for again, as the walks may have moved the view since the last look.
  _script.call([=, this] {
    const std::optional<Click> found = findClick(aim);
    if (!found) fail("no spot has this handler");
    if (aim.item) {
      pickItem(aim.verb, aim.item);
      _script.move(0, 0);  // closes the panel
    } else {
      _script.key('0' + found->verb);
    }
    _script.click(found->point.x, found->point.y);
  });
}

// In the open panel, which is scrolled until it shows the item.
void StoryPlayer::clickInventoryItem(uint8 item) {
  _script.call([=, this] {
    const Inventory &inventory = _game.state().inventories[_game.state().inventoryOwner()];
    // Without this check an item that is not held could keep the scrolling below going.
    if (!room()->hasInventoryItem(item)) fail("the item is not held");

    // With the item in slot 7 and slot 4 on top, the place is 3. A negative place lies above the
    // panel's view, one from kItemPlaces on below it.
    const int place = inventory.itemSlot[item] - inventory.firstVisibleSlot;
    const bool shown = place >= 0 && place < Layout::kItemPlaces;
    const Point point = (shown ? Layout::itemPlace(place) : place < 0 ? Layout::kArrowUp : Layout::kArrowDown).center();
    _script.click(point.x, point.y);
    // Queued behind the arrow's click, so the next round reads the slots as they are after
    // scrolling.
    if (!shown) clickInventoryItem(item);
  });
}

// Gives 0 where the spot does not suit. For an item the verb is fixed and only its handler is
// compared; otherwise the lowest verb with this handler is taken.
uint8 StoryPlayer::verbFor(const Aim &aim, uint8 spot) const {
  if (spot == 0 || (aim.spot && spot != aim.spot)) return 0;
  const SceneHotspotTable &spots = room()->hotspots();
  if (aim.item)
    return spots.relationActionRecord(aim.item, spot, relationModeOf(aim.verb)).handler == aim.handler ? aim.verb : 0;
  for (uint8 verb = kWalk; verb <= kGive; ++verb)
    if (spots.verbActionRecord(spot, verb).handler == aim.handler) return verb;
  return 0;
}

// The verbs are worked out once for each spot, so that a grid point needs only a lookup. Rows stop
// above the line that opens the panel. Points are 8 pixels apart, so a narrower spot may be
// missed.
std::optional<StoryPlayer::Click> StoryPlayer::findClick(const Aim &aim) const {
  std::array<uint8, SceneHotspotTable::kItemCount> verbs;
  for (uint8 spot = 0; spot < verbs.size(); ++spot) verbs[spot] = verbFor(aim, spot);

  const PlayableScene &scene = *room();
  const int view = scene.viewportXOffset(), actor = scene.actorPose().x - view;
  std::optional<Click> nearest;
  for (int y = 0; y < Layout::kPanelTriggerY; y += kSearchGrid) {
    for (int x = 0; x < kScreenWidth; x += kSearchGrid) {
      // Only the distance sideways counts, in screen columns: an actor at 500 with the view at 200
      // stands at 300. On a tie the point found first stays.
      if (nearest && std::abs(x - actor) >= std::abs(nearest->point.x - actor)) continue;
      const uint8 verb = verbs.at(scene.hotspots().resolveItemAt(scene.savedFramebuffer(), x, y, view, 0));
      if (verb) nearest = {{x, y}, verb};
    }
  }
  return nearest;
}
