#include "tests/support/chapter_driver.h"

#include <algorithm>

#include "host/common/text.h"
#include "tests/support/room_bench.h"
#include "velmora/interface/layout.h"

namespace Kestravel::Velmora {
namespace {

using Common::Point;
using Common::String;

constexpr uint32 kPatience = 500'000, kLongFrame = 96;

Common::Array<String> splitSteps(String text) {
  bool remark = false;
  for (char &letter : text) {
    if (letter == '(') remark = true;
    const bool blank = remark || std::string_view(",|:\n").find(letter) != String::npos;
    if (letter == ')') remark = false;
    if (blank) letter = ' ';
  }
  return Common::splitWords(text);
}

// Each operation only adds steps to the system's script; those added inside a step go before the rest.
class ChapterDriver {
public:
  ChapterDriver(SecondGame &game, std::function<void()> meddle)
      : _game(game), _script(game.system.script()), _meddle(std::move(meddle)) {}

  Common::Error play(const Common::Array<String> &steps) {
    _game.system.config().setForThisRun("boot_param", steps.at(0));
    for (const String &step : steps) _script.call([this, step] { begin(step); });
    const Common::Error result = _game.run();
    if (!_ended) fail(Common::format("the game has ended with code %d. %s", result.code, result.message.c_str()));
    return result;
  }

private:
  void begin(const String &step) {
    _step = step;
    ++_stepNumber;
    _stepBegan = _game.system.millis();
    if (step == "end") return endChapter();
    if (Common::parseInt(step)) return enter(number(step));
    if (step[0] == '=') return receive(number(step.substr(1)));

    const size_t star = std::min(step.find('*'), step.size());
    for (int left = star < step.size() ? number(step.substr(star + 1)) : 1; left > 0; --left) {
      awaitTurn();
      if (_meddle) {
        _script.call(_meddle);
        awaitTurn();
      }
      _script.call([this, action = step.substr(0, star)] { act(action); });
    }
  }

  void act(const String &action) {
    const String rest = action.substr(1);
    switch (action[0]) {
    case 'c': return answer(rest.empty() ? std::nullopt : std::optional(number(rest)));
    case 'u': return clickHotspot(number(rest), VelmoraVerb::kUse);
    case 'l': return clickHotspot(number(rest), VelmoraVerb::kLook);
    case 'x': return clickItem(number(rest), false);
    }
    const size_t sign = action.find_first_of(">+");
    if (sign == String::npos) fail("this is no step");
    const int second = number(action.substr(sign + 1));
    clickItem(number(action.substr(0, sign)), true);
    _script.call(
        [=, this] { action[sign] == '+' ? clickItem(second, true) : clickHotspot(second, VelmoraVerb::kUse); });
  }

  void enter(uint16 room) {
    await([this] { return scene() && _game.room() != _room; }, "the room is not left");
    _script.call([=, this] {
      _room = _game.room();
      if (_room != room) fail("another room is entered");
    });
  }

  void receive(uint8 item) {
    await([=, this] { return _game.inventory().contains(item); }, "the item is not received");
  }

  void endChapter() {
    await([this] { return !scene(); }, "the chapter goes on");
    _script.call([this] { _ended = true; });
    if (_game.engine().gameType() == VelmoraGameType::kFull)
      _script.quit();
    else
      await([] { return false; }, "the demo goes on");
  }

  void awaitTurn() {
    _script.until([this] {
      if (!scene() || _game.room() != _room) fail("the room has been left");
      return hurry();
    });
    _script.call([this] {
      _stood.reset();
      if (_game.inventory().selected() && scene()->dialogueChoices().empty()) click(kVelmoraViewport.center(), false);
    });
  }

  void await(std::function<bool()> condition, const char *otherwise) {
    _script.until([=, this] {
      if (condition()) return true;
      if (hurry()) fail(otherwise);
      return false;
    });
  }

  // Once a frame: skips what can be skipped and makes the frame a long one. True: it is the player's turn.
  bool hurry() {
    if (_game.system.millis() == _lastFrame) return false;
    const bool free = scene() && !scene()->busy() && !scene()->escaped();
    const std::optional<Point> stood = std::exchange(_stood, free ? std::optional(_game.actor()) : std::nullopt);
    if ((stood && stood == _stood) || (scene() && !scene()->dialogueChoices().empty())) return true;
    if (_game.system.millis() - _stepBegan > kPatience) fail("the player waits in vain");

    if (!scene() || scene()->playingVideo())
      press(Common::kKeyEscape);
    else if (scene()->speaking())
      press(Common::kKeySpace);
    lengthenFrame();
    return false;
  }

  void lengthenFrame() {
    _game.system.delay(kLongFrame - kVelmoraFrameTime);
    _lastFrame = _game.system.millis();
  }

  void press(int key) {
    for (const Common::EventType type : {Common::EventType::kKeyDown, Common::EventType::kKeyUp})
      _game.system.getEventManager().pushEvent({type, key});
  }

  void click(Point point, bool left) { left ? _script.click(point.x, point.y) : _script.rightClick(point.x, point.y); }

  void answer(std::optional<int> line) {
    const auto choices = (static_cast<VelmoraRoomScene &>(*scene()).*&OpenRoom::offeredChoices)();
    const auto chosen = line ? std::ranges::find(choices, *line, &DialogueChoice::line) : choices.begin();
    if (chosen == choices.end()) fail("the answer is not offered");
    click(layout::choiceLine(chosen - choices.begin(), choices.size()).center(), true);
  }

  void clickItem(uint8 item, bool left) {
    const std::span<const uint8> items = _game.inventory().items();
    const auto carried = std::ranges::find(items, item);
    if (carried == items.end()) fail("the item is not carried");
    click(layout::itemPlace(carried - items.begin(), items.size()).center(), left);
  }

  void clickHotspot(uint8 hotspot, VelmoraVerb verb) {
    if (!scene()->dialogueChoices().empty()) fail("a conversation goes on");
    for (const int edge : {0, kVelmoraScreenWidth - 1})
      _script.call([=, this] {
        if (!_game.inView(hotspot)) scrollTo(hotspot, edge);
      });
    _script.call([=, this] {
      const std::optional<Point> point = _game.inView(hotspot);
      if (!point) fail("the hotspot is not there");
      const bool ownVerb = scene()->preferLook(hotspot) == (verb == VelmoraVerb::kLook);
      click(*point, ownVerb || _game.inventory().selected());
    });
  }

  // The pointer rests at the screen's edge until the hotspot is in view or the view has come to its limit.
  void scrollTo(uint8 hotspot, int edge) {
    _script.move(edge, kVelmoraViewport.center().y).until([=, this, camera = -1]() mutable {
      if (_game.system.millis() == _lastFrame) return false;
      if (_game.inView(hotspot) || std::exchange(camera, scene()->cameraX()) == scene()->cameraX()) return true;
      lengthenFrame();
      return false;
    });
  }

  int number(const String &text) const {
    if (const auto value = Common::parseInt(text)) return *value;
    fail("this is no step");
  }

  [[noreturn]] void fail(const String &reason) const {
    throw std::runtime_error(
        Common::format("Step %u, '%s', in room %u: %s", _stepNumber, _step.c_str(), _game.room(), reason.c_str()));
  }

  VelmoraScene *scene() const { return _game.engine().scene(); }

  SecondGame &_game;
  HostScript &_script;
  std::function<void()> _meddle;
  String _step;
  unsigned _stepNumber = 0;
  uint16 _room = 0;
  uint32 _lastFrame = 0, _stepBegan = 0;  // clock readings
  std::optional<Point> _stood;            // the actor in the last frame, unless the room was busy
  bool _ended = false;
};

}  // namespace

Common::Error playChapter(SecondGame &game, const String &steps, std::function<void()> meddle) {
  return ChapterDriver(game, std::move(meddle)).play(splitSteps(steps));
}

}  // namespace Kestravel::Velmora
