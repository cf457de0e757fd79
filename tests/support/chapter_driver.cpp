#include "tests/support/chapter_driver.h"

#include <algorithm>

#include "tests/support/room_bench.h"
#include "tests/support/room_steps.h"
#include "tests/support/test_files.h"
#include "velmora/interface/layout.h"
#include "velmora/state/input.h"
#include "velmora/state/settings.h"

namespace Kestravel::Velmora {
namespace {

using Common::Point;
using Common::String;

constexpr uint32 kPatience = 1'200'000;   // ms for one step
constexpr uint32 kIdlePatience = 30'000;  // ms for what a room that is not busy does by itself
constexpr uint32 kLongFrame = 96, kUnseenFrames = 15;
constexpr uint16 kEpilogueRoom = 9030;
constexpr size_t kQuitLine = kVelmoraLastChapter + 1;  // of the chapter menu
constexpr int kLeftEdge = 0, kRightEdge = kVelmoraScreenWidth - 1;

// Each operation only adds steps to the system's script; those added inside a step go before the rest.
class ChapterDriver {
public:
  enum class Pace : uint8 { kHurried, kEveryFrame };

  ChapterDriver(SecondGame &game, Pace pace, std::function<void()> meddle = {})
      : _game(game), _script(game.system.script()), _pace(pace), _meddle(std::move(meddle)) {}

  Common::Error play(const Common::Array<RoomStep> &steps) {
    if (velmoraChapterReached())
      skipOpeningAndPick(velmoraChapterOf(steps.at(0).number));
    else if (steps.at(0).number != kVelmoraChapters[Chapter::kHospital].startRoom)
      _game.system.config().setForThisRun("boot_param", steps[0].text);
    for (const RoomStep &step : steps) _script.call([this, step] { begin(step); });
    _script.call([&] { finish(steps.back()); });
    const Common::Error result = _game.run();
    if (!_finished) fail(Common::format("the game has ended with code %d. %s", result.code, result.message.c_str()));
    return result;
  }

private:
  void begin(const RoomStep &step) {
    _step = step.text;
    ++_stepNumber;
    _stepBegan = now();
    switch (step.kind) {
    case RoomStep::kEnter: return enter(step.number);
    case RoomStep::kEnd: return await([this] { return !scene(); }, "the chapter goes on");
    case RoomStep::kReceive:
      return await([=, this] { return _game.inventory().contains(step.number); }, "the item is not received");
    default:
      for (int left = step.times; left > 0; --left) takeTurn(step);
    }
  }

  void finish(const RoomStep &last) {
    if (last.kind != RoomStep::kEnd) awaitTurn();
    _script.call([this] { _finished = true; });
    if (last.kind == RoomStep::kEnd && _game.engine().gameType() != VelmoraGameType::kFull)
      await([] { return false; }, "the demo goes on");
    else if (last.kind == RoomStep::kEnd && _room == kEpilogueRoom)
      pickInChapterMenu(kQuitLine);
    else
      _script.quit();
  }

  void skipOpeningAndPick(uint8 chapter) {
    _script.wait(1000).key(Common::kKeyEscape);
    pickInChapterMenu(chapter - 1);
  }

  void pickInChapterMenu(size_t line) {
    _script.wait(1000);
    click(layout::menuLine(line, kQuitLine + 1).center(), true);
  }

  void enter(uint16 room) {
    await([this] { return scene() && _game.room() != _room; }, "the room is not left");
    _script.call([=, this] {
      _room = _game.room();
      if (_room != room) fail("another room is entered");
    });
  }

  void takeTurn(const RoomStep &step) {
    awaitTurn();
    if (_meddle) {
      _script.call(_meddle);
      awaitTurn();
    }
    if (step.held) _script.call([=, this] { clickItem(step.held, true); });
    _script.call([=, this] {
      switch (step.kind) {
      case RoomStep::kAnswer: return answer(step.number);
      case RoomStep::kCombine: return clickItem(step.number, true);
      case RoomStep::kExamine: return clickItem(step.number, false);
      default: return clickHotspot(step.number, step.kind == RoomStep::kLook ? VelmoraVerb::kLook : VelmoraVerb::kUse);
      }
    });
  }

  void answer(int line) {
    await([this] { return choosing(); }, "there is no conversation");
    _script.wait(1).call([=, this] {  // until they are shown
      const std::optional<unsigned> place = placeOfAnswer(static_cast<VelmoraRoomScene &>(*scene()), line);
      if (!place) fail("the answer is not offered");
      click(layout::choiceLine(*place, scene()->dialogueChoices().size()).center(), true);
    });
  }

  void clickItem(uint8 item, bool left) {
    if (choosing()) fail("a conversation goes on");
    const std::span<const uint8> items = _game.inventory().items();
    const auto carried = std::ranges::find(items, item);
    if (carried == items.end()) fail("the item is not carried");
    click(layout::itemPlace(carried - items.begin(), items.size()).center(), left);
  }

  // A hotspot that is nowhere may be one that comes and goes; he waits for it at either end of the room.
  void clickHotspot(uint8 hotspot, VelmoraVerb verb) {
    if (choosing()) fail("a conversation goes on");
    const auto inReach = [=, this] {
      requireRoom();
      return !scene()->busy() && _game.inView(hotspot);
    };
    scrollTo(hotspot, kLeftEdge);
    scrollTo(hotspot, kRightEdge);
    await(inReach);
    scrollTo(hotspot, kLeftEdge);
    await(inReach, "the hotspot is not there");
    _script.call([=, this] {
      const bool ownVerb = scene()->preferLook(hotspot) == (verb == VelmoraVerb::kLook);
      click(*_game.inView(hotspot), ownVerb || _game.inventory().selected());
    });
  }

  // The pointer rests at the screen's edge until the hotspot is in view or the view has come to its limit.
  void scrollTo(uint8 hotspot, int edge) {
    _script.call([=, this] {
      if (_game.inView(hotspot)) return;
      _script.move(edge, kVelmoraViewport.center().y).until([=, this, camera = -1]() mutable {
        if (now() < _nextLook) return false;
        requireRoom();
        if (_game.inView(hotspot) || std::exchange(camera, scene()->cameraX()) == scene()->cameraX()) return true;
        lookAway();
        return false;
      });
    });
  }

  void click(Point point, bool left) { left ? _script.click(point.x, point.y) : _script.rightClick(point.x, point.y); }

  void awaitTurn() {
    _script.until(
        [this] {
          requireRoom();
          return hurry();
        },
        UINT32_MAX);
    _script.call([this] {
      _stood.reset();
      if (!mapsAreUpToDate(static_cast<VelmoraRoomScene &>(*scene()))) fail("the room has not updated its maps");
      if (_game.inventory().selected() && !choosing()) click(kVelmoraViewport.center(), false);
    });
  }

  // Without `otherwise`, giving up is no failure.
  void await(std::function<bool()> condition, const char *otherwise = nullptr) {
    _script.until(
        [=, this, idleTime = 0u]() mutable {
          if (condition()) return true;
          if (!hurry()) return false;
          if (idleTime > kIdlePatience && otherwise) fail(otherwise);
          if (idleTime > kIdlePatience) return true;
          idleTime += playUnseen([&] { return !condition(); });
          return condition();
        },
        UINT32_MAX);
  }

  // Once a long frame: skips a line, or lets time pass. True: it is the player's turn.
  bool hurry() {
    if (now() < _nextLook) return false;
    const bool free = scene() && !scene()->busy() && !scene()->escaped();
    const std::optional<Point> stood = std::exchange(_stood, free ? std::optional(_game.actor()) : std::nullopt);
    if ((stood && stood == _stood) || choosing()) return true;
    if (now() - _stepBegan > kPatience) fail("the player waits in vain");

    if (scene()) playUnseen([this] { return scene()->busy() && !scene()->speaking() && !choosing(); });
    if (!scene() || scene()->playingVideo() || scene()->speaking()) press(Common::kKeySpace);
    lookAway();
    return false;
  }

  // In a hurry, the room goes on alone between two frames of the engine. Answers the ms.
  uint32 playUnseen(const std::function<bool()> &goesOn) {
    if (_pace == Pace::kEveryFrame) {
      lookAway();
      return kLongFrame;
    }
    const uint32 start = now();
    for (uint32 left = kUnseenFrames; left > 0; --left) {
      if (scene()->transition().room || scene()->escaped() || !goesOn()) break;
      _game.system.delay(kLongFrame);
      scene()->update(_game.engine().getTotalPlayTime(), 0, false);
    }
    _nextLook = now() + 1;
    return now() - start;
  }

  // For the time of a long frame, which in a hurry is one frame of the engine.
  void lookAway() {
    if (_pace == Pace::kHurried) _game.system.delay(kLongFrame - kVelmoraFrameTime);
    _nextLook = now() + (_pace == Pace::kHurried ? 1 : kLongFrame);
  }

  void press(int key) {
    if (!_game.system.getEventManager().isCalm()) return;
    for (const Common::EventType type : {Common::EventType::kKeyDown, Common::EventType::kKeyUp})
      _game.system.getEventManager().pushEvent({type, key});
  }

  void requireRoom() const {
    if (!scene() || _game.room() != _room) fail("the room has been left");
  }

  [[noreturn]] void fail(const String &reason) const {
    throw std::runtime_error(
        Common::format("Step %u, '%s', in room %u: %s", _stepNumber, _step.c_str(), _game.room(), reason.c_str()));
  }

  VelmoraScene *scene() const { return _game.engine().scene(); }
  bool choosing() const { return scene() && !scene()->dialogueChoices().empty(); }
  uint32 now() const { return _game.system.millis(); }

  SecondGame &_game;
  HostScript &_script;
  Pace _pace;
  std::function<void()> _meddle;
  String _step;
  unsigned _stepNumber = 0;
  uint16 _room = 0;
  uint32 _nextLook = 0, _stepBegan = 0;  // clock readings
  std::optional<Point> _stood;           // the actor in the last frame, unless the room was busy
  bool _finished = false;
};

}  // namespace

Common::Error playChapter(SecondGame &game, const String &steps, std::function<void()> meddle) {
  return ChapterDriver(game, ChapterDriver::Pace::kHurried, std::move(meddle)).play(readRoomSteps(steps));
}

Common::Error playEveryFrame(SecondGame &game, const String &steps) {
  return ChapterDriver(game, ChapterDriver::Pace::kEveryFrame).play(readRoomSteps(steps));
}

String walkthroughSteps(const String &name) {
  const Bytes file = readFile(testsFolder() / "velmora/walkthrough" / (name + ".txt"));
  return {file.begin(), file.end()};
}

String wholeGameSteps() {
  String steps;
  for (unsigned chapter = 1; chapter <= kVelmoraLastChapter; ++chapter)
    steps += walkthroughSteps(Common::format("chapter%u", chapter));
  return steps;
}

bool saveAndLoad(SecondGame &game) {
  if (!game.scene().canSave()) return false;
  Common::SeekableReadStream saved(game.save());
  game.records() = {.room = game.room(), .gameType = game.engine().gameType()};
  game.inventory().startChapter(game.inventory().chapter());
  if (game.engine().loadGameStream(saved).code == Common::Error::kNoError) return true;
  throw std::runtime_error(Common::format("A game saved in room %u cannot be loaded", game.room()));
}

}  // namespace Kestravel::Velmora
