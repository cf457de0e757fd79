#include "tests/support/story_player.h"

#include "host/common/text.h"
#include "interface/dialogue_menu.h"
#include "interface/style.h"
#include "tests/support/sample_room.h"
#include "tests/support/test_files.h"

using namespace Kestravel;
using Common::Point;
using Common::String;

namespace {

constexpr uint32 kPatience = 590'000;
constexpr int kSearchGrid = 8;

// "use 11 for 307" is the form "use N for N" with two numbers.
struct Step {
  explicit Step(const String &line) {
    for (const String &word : Common::splitWords(line)) {
      const auto number = Common::parseInt(word);
      if (number) numbers.push_back(*number);
      form += (form.empty() ? "" : " ") + (number ? "N" : word);
    }
    numbers.resize(2);
  }

  String form;
  Common::Array<uint16> numbers;
};

}  // namespace

HostScript &StoryPlayer::follow(const String &steps) {
  unsigned number = 0;
  for (const String &line : Common::splitLines(Bytes(steps.begin(), steps.end()))) {
    ++number;
    const String step = Common::trim(line.substr(0, line.find('#')));
    if (step.empty()) continue;
    _script.call([=, this] {
      _step = Common::format("Line %u, '%s'", number, step.c_str());
      take(step);
    });
  }
  return _script;
}

HostScript &StoryPlayer::followFile(const Common::Path &name) {
  const Bytes text = readFile(testsFolder() / "story" / name);
  if (text.empty()) throw std::runtime_error("There is no walk-through " + name);
  return follow({text.begin(), text.end()});
}

void StoryPlayer::take(const String &line) {
  const Step step(line);
  const uint16 first = step.numbers[0], second = step.numbers[1];
  if (step.form == "do N" || step.form == "do N on N") return act({.handler = first, .spot = uint8(second)});
  if (step.form == "use N for N") return act({.handler = second, .item = uint8(first), .verb = kUse});
  if (step.form == "give N for N") return act({.handler = second, .item = uint8(first), .verb = kGive});
  if (step.form == "combine N N") return combine(first, second);
  if (step.form == "answer N") return answer(first);
  if (step.form == "music N") return awaitMusic(first);
  if (step.form == "enter N") return enter(first);
  if (step.form == "got N") return expectItem(first, true);
  if (step.form == "lost N") return expectItem(first, false);
  fail("this is no step");
}

// ---- Waiting and expecting

PlayableScene *StoryPlayer::room() const { return dynamic_cast<PlayableScene *>(_game.engine().scene()); }

bool StoryPlayer::hasTurn() const {
  if (!_game.engine().cursor().isInteractiveMode() || !room()) return false;
  return room()->dialogueMenuOnScreen() || !(room()->actor().walking() || room()->gameplayActionInputBlocked());
}

HostScript &StoryPlayer::untilTurn() {
  await(
      [this, view = -1, since = 0u]() mutable {
        const int now = hasTurn() ? room()->viewportXOffset() : -1;
        if (std::exchange(view, now) != now) since = _game.system().millis();
        return now >= 0 && _game.system().millis() > since + 10;
      },
      "the player never gets his turn");
  return _script;
}

void StoryPlayer::enter(uint16 state) {
  await([this] { return _game.state().mainFlowState != _state; }, "the room is not left");
  _script.call([=, this] {
    _state = _game.state().mainFlowState;
    if (_state != state) fail("another room is entered");
  });
}

void StoryPlayer::expectItem(uint8 item, bool held) {
  untilTurn().call([=, this] {
    if (room()->hasInventoryItem(item) != held) fail(held ? "the item is not held" : "the item is still held");
  });
}

void StoryPlayer::awaitMusic(uint8 cue) {
  untilTurn();
  await([=, this] { return _game.state().musicCue != cue; }, "the cue never ends");
  await([=, this] { return _game.state().musicCue == cue; }, "the cue is not played");
}

void StoryPlayer::await(std::function<bool()> condition, const char *otherwise) {
  _script.call([=, this] {
    _script.until([=, this, began = _game.system().millis()] {
      if (_game.system().millis() - began > kPatience) fail(otherwise);
      return condition();
    });
  });
}

void StoryPlayer::fail(const char *reason) const {
  throw std::runtime_error(Common::format("%s, in state %u: %s", _step.c_str(), _game.state().mainFlowState, reason));
}

// ---- Clicking

void StoryPlayer::answer(unsigned line) {
  untilTurn().call([=, this] {
    const DialogueMenuState *menu = room()->dialogueMenuOnScreen();
    if (!menu || line < 1 || line > menu->lines.size()) fail("the answer is not offered");
    const Point point = Layout::dialogueLine(line - 1, menu->lines.size()).center();
    _script.click(point.x, point.y);
  });
}

void StoryPlayer::combine(uint8 item, uint8 other) {
  untilTurn().key('0' + kUse).move(0, Layout::kPanelTriggerY);
  clickInventoryItem(item);
  clickInventoryItem(other);
}

// The view follows the actor, so what is out of sight is looked for by walking to either side.
void StoryPlayer::act(const Aim &aim) {
  untilTurn().call([this] {
    if (room()->dialogueMenuOnScreen()) fail("a conversation goes on");
  });
  if (aim.spot) {
    await([=, this] { return findClick(aim).has_value(); }, "the spot does not appear");
    return click(aim);
  }
  for (const int edge : {0, 0, kScreenWidth - 1, kScreenWidth - 1}) {
    _script.call([=, this] {
      if (findClick(aim)) return;
      _script.click(edge, SampleRoom::kWalkRow);
      untilTurn();
    });
  }
  click(aim);
}

void StoryPlayer::click(const Aim &aim) {
  _script.call([=, this] {
    const std::optional<Click> found = findClick(aim);
    if (!found) fail("no spot has this handler");
    _script.key('0' + found->verb);
    if (aim.item) {
      _script.move(0, Layout::kPanelTriggerY);
      clickInventoryItem(aim.item);
      _script.move(0, 0);  // closes the panel
    }
    _script.click(found->point.x, found->point.y);
  });
}

// In the open panel, which is scrolled until it shows the item.
void StoryPlayer::clickInventoryItem(uint8 item) {
  _script.call([=, this] {
    const Inventory &inventory = _game.state().inventories[_game.state().inventoryOwner()];
    if (!room()->hasInventoryItem(item)) fail("the item is not held");

    const int place = inventory.itemSlot[item] - inventory.firstVisibleSlot;
    const bool shown = place >= 0 && place < Layout::kItemPlaces;
    const Point point = (shown ? Layout::itemPlace(place) : place < 0 ? Layout::kArrowUp : Layout::kArrowDown).center();
    _script.click(point.x, point.y);
    if (!shown) clickInventoryItem(item);
  });
}

uint8 StoryPlayer::verbFor(const Aim &aim, uint8 spot) const {
  if (spot == 0 || (aim.spot && spot != aim.spot)) return 0;
  const SceneHotspotTable &spots = room()->hotspots();
  if (aim.item)
    return spots.relationActionRecord(aim.item, spot, relationModeOf(aim.verb)).handler == aim.handler ? aim.verb : 0;
  for (uint8 verb = kWalk; verb <= kGive; ++verb)
    if (spots.verbActionRecord(spot, verb).handler == aim.handler) return verb;
  return 0;
}

std::optional<StoryPlayer::Click> StoryPlayer::findClick(const Aim &aim) const {
  std::array<uint8, SceneHotspotTable::kItemCount> verbs;
  for (uint8 spot = 0; spot < verbs.size(); ++spot) verbs[spot] = verbFor(aim, spot);

  const PlayableScene &scene = *room();
  const int view = scene.viewportXOffset(), actor = scene.actorPose().x - view;
  std::optional<Click> nearest;
  for (int y = 0; y < Layout::kPanelTriggerY; y += kSearchGrid) {
    for (int x = 0; x < kScreenWidth; x += kSearchGrid) {
      if (nearest && std::abs(x - actor) >= std::abs(nearest->point.x - actor)) continue;
      const uint8 verb = verbs.at(scene.hotspots().resolveItemAt(scene.savedFramebuffer(), x, y, view, 0));
      if (verb) nearest = {{x, y}, verb};
    }
  }
  return nearest;
}
