#include "host/system/host_script.h"

#include "host/common/log.h"
#include "host/common/text.h"
#include "host/engine/engine.h"
#include "host/system/virtual_system.h"

namespace {

using Common::Event;
using Common::EventType;
using Common::String;

constexpr uint32 kInputLimit = 600'000;

constexpr struct {
  const char *name;
  int key;
} kKeyNames[] = {
    {"Return", Common::kKeyReturn},  {"Escape", Common::kKeyEscape}, {"Space", Common::kKeySpace},
    {"Enter", Common::kKeypadEnter}, {"Up", Common::kKeyUp},         {"Down", Common::kKeyDown},
    {"Right", Common::kKeyRight},    {"Left", Common::kKeyLeft},     {"F1", Common::kKeyF1},
    {"F5", Common::kKeyF5},          {"F6", Common::kKeyF6},         {"F12", Common::kKeyF12},
};

std::optional<int> parseKey(const String &name) {
  if (name.size() == 1) return Common::toLower(name)[0];
  for (const auto &known : kKeyNames)
    if (Common::equalsIgnoreCase(name, known.name)) return known.key;
  return std::nullopt;
}

// The first word, and the rest of the line.
std::pair<String, String> splitFirstWord(const String &line) {
  const size_t blank = std::min(line.find_first_of(" \t"), line.size());
  return {line.substr(0, blank), Common::trim(line.substr(blank))};
}

std::optional<Common::Point> parsePoint(const String &text) {
  const auto [first, second] = splitFirstWord(text);
  const auto x = Common::parseInt(first), y = Common::parseInt(second);
  return x && y ? std::optional(Common::Point(*x, *y)) : std::nullopt;
}

std::optional<GUI::Answer> parseAnswer(const String &text) {
  if (text == "resume") return GUI::Answer{};
  if (text == "quit") return GUI::Answer{GUI::Answer::kQuit};
  const auto [kind, rest] = splitFirstWord(text);
  const auto [number, description] = splitFirstWord(rest);
  const auto slot = rest.empty() ? -1 : Common::parseInt(number);
  if (slot && kind == "load" && description.empty()) return GUI::Answer{GUI::Answer::kLoad, *slot};
  if (slot && kind == "save") return GUI::Answer{GUI::Answer::kSave, *slot, description};
  return std::nullopt;
}

// Steps run inside the game's calls. What a test's own step throws must not pass for an error of the game.
bool runOutsideTheGame(const std::function<bool(uint32)> &step, uint32 elapsed) try {
  return step(elapsed);
} catch (const Common::FatalError &) {
  throw;
} catch (const std::exception &failure) {
  throw HostTimeout(failure.what());
}

}  // namespace

HostScript &HostScript::add(Step step) {
  if (_inStep)
    _nested.push_back(std::move(step));
  else
    _steps.push_back(std::move(step));
  return *this;
}

HostScript &HostScript::once(Step::Kind kind, std::function<void()> action) {
  return add({kind, [action = std::move(action)](uint32) {
                action();
                return true;
              }});
}

HostScript &HostScript::awaitCalm() {
  return add({Step::kPlain, [this](uint32) { return _system.getEventManager().isCalm(); }, kInputLimit});
}

HostScript &HostScript::input(Common::Array<Event> events) {
  Common::EventManager &queue = _system.getEventManager();
  call([&queue, events = std::move(events)] {
    for (const Event &event : events) queue.pushEvent(event);
  });
  add({Step::kInputTaken, [&queue](uint32) { return !queue.hasEvents(); }, kInputLimit});
  return add({Step::kInputTaken, [](uint32 elapsed) { return elapsed > 0; }});
}

HostScript &HostScript::wait(uint32 ms) {
  return add({Step::kPlain, [ms](uint32 elapsed) { return elapsed >= ms; }});
}

HostScript &HostScript::until(std::function<bool()> condition, uint32 limitMs) {
  return add({Step::kPlain, [condition = std::move(condition)](uint32) { return condition(); }, limitMs});
}

HostScript &HostScript::call(std::function<void()> action) { return once(Step::kPlain, std::move(action)); }

HostScript &HostScript::send(const Event &event) { return input({event}); }

HostScript &HostScript::key(int key) {
  return awaitCalm().input({{EventType::kKeyDown, key}, {EventType::kKeyUp, key}});
}

HostScript &HostScript::move(int x, int y) { return send({.type = EventType::kMouseMove, .mouse = {x, y}}); }

HostScript &HostScript::click(int x, int y) {
  return awaitCalm().input({{.type = EventType::kMouseMove, .mouse = {x, y}},
                            {.type = EventType::kLeftButtonDown, .mouse = {x, y}},
                            {.type = EventType::kLeftButtonUp, .mouse = {x, y}}});
}

HostScript &HostScript::rightClick(int x, int y) {
  return awaitCalm().input({{.type = EventType::kMouseMove, .mouse = {x, y}},
                            {.type = EventType::kRightButtonDown, .mouse = {x, y}},
                            {.type = EventType::kRightButtonUp, .mouse = {x, y}}});
}

HostScript &HostScript::skipping(bool on) {
  return call([this, on] { _system._skipping = on; });
}

HostScript &HostScript::quit() {
  return call([this] { _system.getEventManager().pushEvent({EventType::kQuit}); });
}

HostScript &HostScript::answer(GUI::Answer answer) {
  return once(Step::kAnswer, [this, answer] { _system._answers.push_back(answer); });
}

HostScript &HostScript::console(const String &line, String *output) {
  return once(Step::kConsole, [this, line, output] {
    GUI::Debugger *debugger = _system.getEngine() ? _system.getEngine()->getDebugger() : nullptr;
    if (!debugger) error("There is no console for '%s'", line.c_str());
    debugger->execute(line);
    const String printed = debugger->takeOutput();
    _system.consoleLog += "> " + line + '\n' + printed;
    if (output) *output = printed;
  });
}

HostScript &HostScript::screenshot(const Common::FSNode &png) {
  return once(Step::kScreenshot, [this, png] {
    if (!_system.writeScreenshot(png)) error("Cannot write %s", png.c_str());
  });
}

void HostScript::load(const Common::FSNode &file) {
  const auto stream = Common::SeekableReadStream::openOnDisk(file);
  if (!stream) error("Cannot read the script %s", file.c_str());
  unsigned number = 0;
  for (const String &line : Common::splitLines(stream->readAll())) {
    ++number;
    const String step = Common::trim(line.substr(0, line.find('#')));
    if (!step.empty() && !addLine(step)) error("%s:%u: '%s' is no step", file.c_str(), number, step.c_str());
  }
}

bool HostScript::addLine(const String &line) {
  const auto [name, rest] = splitFirstWord(line);
  const auto number = Common::parseInt(rest);
  const auto point = parsePoint(rest);
  // clang-format off
  if (name == "wait" && number >= 0) wait(*number);
  else if (name == "key" && parseKey(rest)) key(*parseKey(rest));
  else if (name == "move" && point) move(point->x, point->y);
  else if (name == "click" && point) click(point->x, point->y);
  else if (name == "rightClick" && point) rightClick(point->x, point->y);
  else if (name == "answer" && parseAnswer(rest)) answer(*parseAnswer(rest));
  else if (name == "console" && !rest.empty()) console(rest);
  else if (name == "skipping" && (rest == "on" || rest == "off")) skipping(rest == "on");
  else if (name == "screenshot" && !rest.empty()) screenshot(rest);
  else if (name == "quit" && rest.empty()) quit();
  else return false;
  // clang-format on
  return true;
}

// True when the first step is over.
bool HostScript::runStep() {
  if (!_startedAt) _startedAt = _system._now;
  const uint32 elapsed = _system._now - *_startedAt;
  _inStep = true;
  const bool over = runOutsideTheGame(_steps.front().run, elapsed);
  _inStep = false;
  if (!over && elapsed >= _steps.front().limit)
    throw HostTimeout(Common::format("The script has waited in vain for %u ms", elapsed));
  if (!over) return false;

  dropStep();
  _steps.insert(_steps.begin(), std::make_move_iterator(_nested.begin()), std::make_move_iterator(_nested.end()));
  _nested.clear();
  return true;
}

void HostScript::dropStep() {
  _steps.pop_front();
  _startedAt.reset();
}

void HostScript::run() {
  while (!_inStep && !_steps.empty() && runStep()) continue;
}

// A question takes one answer, the console any number of lines.
void HostScript::runInDialog(Step::Kind reply) {
  const auto nextIs = [&](Step::Kind kind) { return !_inStep && !_steps.empty() && _steps.front().kind == kind; };
  while (nextIs(Step::kInputTaken)) dropStep();
  while (nextIs(Step::kScreenshot) || nextIs(reply)) {
    const bool answers = nextIs(Step::kAnswer);
    runStep();
    if (answers) return;
  }
}
