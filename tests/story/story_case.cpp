#include "tests/story/story_case.h"

#include <map>

#include "interface/dialogue_menu.h"
#include "interface/style.h"
#include "scene/playable_scene.h"
#include "tests/support/first_game.h"

namespace Kestravel {
namespace {

using Facts = std::map<Common::String, int>;

constexpr std::pair<StoryFlag, const char *> kFlagNames[] = {
#define X(name, ...) {name, #name},
#include "core/story_flags.def"
#undef X
};

// The flags and items in which two records differ, with their values in the second.
Facts changes(const GameplayState &from, const GameplayState &to) {
  Facts changed;
  for (const auto &[flag, name] : kFlagNames) {
    const bool bookkeeping = flag == kInventoryChanged || flag == kInventoryTablesLoaded;
    if (!bookkeeping && from.flag(flag) != to.flag(flag)) changed[name] = to.flag(flag);
  }
  for (uint8 item = 1; item <= kLastInventoryItem; ++item) {
    const bool held = to.hasInventoryItem(to.inventoryOwner(), item);
    if (held != from.hasInventoryItem(to.inventoryOwner(), item)) changed[Common::format("item %u", item)] = held;
  }
  return changed;
}

void establish(const Common::Array<Fact> &facts, GameplayState &state) {
  for (const Fact &fact : facts) {
    if (fact.kind == Fact::kFlag) state.flag(fact.flag) = fact.value;
    if (fact.kind == Fact::kItem && fact.value) state.addInventoryItem(state.inventoryOwner(), fact.item);
    if (fact.kind == Fact::kItem && !fact.value) state.removeInventoryItem(state.inventoryOwner(), fact.item);
  }
}

// The sample texts read "Line 3/1" and "Remark 45".
Common::String shortForm(const Common::String &text) {
  return (text.starts_with("Line") ? "" : "s") + text.substr(text.find(' ') + 1);
}

int variantOf(const DialogueMenuLine &line) { return std::stoi(line.text.substr(line.text.find('/') + 1)); }

class Player : FirstGame {
public:
  Player(const StoryCase &row, bool escapes) : _row(row), _escapes(escapes) {}

  void playAndCheck();

private:
  PlayableScene &room() { return scene<PlayableScene>(); }
  bool hasCursor() { return engine().cursor().isInteractiveMode() && !room().actor().playerDirected(); }

  void act();
  void watch();
  void listen();
  void pressEscape();
  void choose(const DialogueMenuState &menu);
  void note(const Common::String &text) { _said += (_said.empty() ? "" : " ") + text; }

  const StoryCase &_row;
  const bool _escapes;
  std::unique_ptr<GameplayState> _before;
  Common::String _said, _subtitles[2];
  size_t _picked = 0;
  uint32 _escapedAt = 0;
};

void Player::playAndCheck() {
  beginAs(_row.state / 1000 == 7 ? kOwnerZuz : kOwnerDuz);
  prepare();
  establish(_row.given, state());
  for (const Fact &fact : _row.given)
    if (fact.kind == Fact::kRestoredContent) config().setBool("restored_content", fact.value);

  if (_row.handler == kArrival) {
    _before = std::make_unique<GameplayState>(state());
  } else {
    script().skipping(true);
    untilIdle().skipping(false).call([this] { act(); });
  }
  watch();
  ASSERT_TRUE(play(_row.state));
  ASSERT_TRUE(_before) << "the room was left before the action";

  GameplayState expected = *_before;
  establish(_row.then, expected);
  EXPECT_EQ(changes(*_before, state()), changes(*_before, expected));
  EXPECT_EQ(state().mainFlowState, _row.leadsTo ? _row.leadsTo : _row.state);
  EXPECT_EQ(_picked, _row.picks.size());
  if (_row.said && !_escapes) {
    EXPECT_EQ(_said, _row.said);
  }
}

// As a click on something that the actor is standing at.
void Player::act() {
  for (const Fact &fact : _row.given)
    if (fact.kind == Fact::kMusic) room().ambience().playMusic(fact.value);
  _before = std::make_unique<GameplayState>(state());
  room().startPlayerDirectedActorPath(room().actorPose(), 0, _row.handler);
}

void Player::watch() {
  script().until([this] {
    listen();
    if (_escapes && !engine().cursor().isInteractiveMode()) pressEscape();
    return hasCursor();
  });
  script().call([this] {
    const DialogueMenuState *menu = room().dialogueMenuOnScreen();
    if (!menu) return void(stop());
    choose(*menu);
    watch();
  });
}

void Player::listen() {
  for (int slot = 0; const SpeechSlot *speech : {&room().speech().secondary, &room().speech().primary}) {
    const Common::String text = speech->overlay().shown() ? speech->overlay().lines[0] : "";
    if (std::exchange(_subtitles[slot++], text) != text && !text.empty()) note(shortForm(text));
  }
}

void Player::pressEscape() {
  if (std::exchange(_escapedAt, system().millis()) == system().millis()) return;
  system().getEventManager().pushEvent({Common::EventType::kKeyDown, Common::kKeyEscape});
}

void Player::choose(const DialogueMenuState &menu) {
  Common::String choices;
  for (const DialogueMenuLine &line : menu.lines) choices += Common::format(" %d", variantOf(line));
  note('[' + choices.substr(1) + ']');

  const auto line =
      _picked < _row.picks.size() ? std::ranges::find(menu.lines, _row.picks[_picked], variantOf) : menu.lines.end();
  if (line == menu.lines.end()) return void(script().key(Common::kKeyEscape));
  ++_picked;
  const Common::Point place = Layout::dialogueLine(line - menu.lines.begin(), menu.lines.size()).center();
  script().click(place.x, place.y);
}

TEST_P(Story, Watched) { Player(GetParam(), false).playAndCheck(); }

TEST_P(Story, Escaped) { Player(GetParam(), true).playAndCheck(); }

}  // namespace
}  // namespace Kestravel
