#include "host/system/virtual_system.h"

#include <cstdlib>
#include <utility>

#include "host/common/log.h"
#include "host/graphics/repaint_check.h"
#include "host/gui/dialog_views.h"
#include "host/gui/screen_painter.h"

namespace {

constexpr uint32 kMostCallsWithoutDelay = 1'000'000;
constexpr uint32 kLongestTimeAfterScript = 30 * 60'000;

Common::FSNode makeTemporaryFolder() {
  Common::String name = std::filesystem::temp_directory_path() / "kestravel-XXXXXX";
  if (!mkdtemp(name.data())) error("Cannot make the temporary folder %s", name.c_str());
  return name;
}

uint64 soundFramesAt(uint32 ms) { return uint64(ms) * Audio::Mixer::kRate / 1000; }

}  // namespace

VirtualSystem::VirtualSystem(std::shared_ptr<Common::Archive> gameData) : _temporaryFolder(makeTemporaryFolder()) {
  setUserFolder(_temporaryFolder);
  config().setForThisRun("random_seed", "1");
  files().add("game data", std::move(gameData));
}

VirtualSystem::~VirtualSystem() {
  std::error_code ignored;
  std::filesystem::remove_all(_temporaryFolder, ignored);
}

bool VirtualSystem::writeScreenshot(const Common::FSNode &png) { return GUI::writeScreenshot(*this, _drawDialog, png); }

void VirtualSystem::countCall() {
  if (++_callsSinceDelay < kMostCallsWithoutDelay) return;
  _callsSinceDelay = 0;
  throw HostTimeout("The game goes round a loop that never waits");
}

uint32 VirtualSystem::readClock() {
  countCall();
  return _now;
}

void VirtualSystem::sleep(uint32 ms) {
  if (ms == 0) return countCall();
  if (onDelay) onDelay();
  _callsSinceDelay = 0;
  getMixer().mix(nullptr, uint32(soundFramesAt(_now + ms) - soundFramesAt(_now)));
  _now += ms;

  if (!_script.finished()) _lastScripted = _now;
  if (_now - _lastScripted > kLongestTimeAfterScript) {
    _lastScripted = _now;
    throw HostTimeout("The game is still running half an hour after the end of its script");
  }
  _script.run();
  if (_skipping && getEventManager().isCalm() && !getEventManager().hasEvents())
    getEventManager().pushEvent({Common::EventType::kKeyDown, Common::kKeySpace});
}

void VirtualSystem::collectEvents() {
  countCall();
  _script.run();
}

void VirtualSystem::showFrame() {
  countCall();
  if (++framesShown % Graphics::kFramesBetweenChecks) return;
  const byte *pixels = getScreen().pixels, *end = pixels + getScreen().h * getScreen().pitch;
  if (std::exchange(_shownVersion, pictureVersion()) == pictureVersion()) {
    if (std::equal(pixels, end, _shownPixels.begin(), _shownPixels.end()) && _shownColours == getPalette().rgb) return;
    warning("The picture has changed, but not its version: a window would not show it");
  }
  _shownPixels.assign(pixels, end);
  _shownColours = getPalette().rgb;
}

void VirtualSystem::showDialog(std::function<void()> draw, HostScript::Step::Kind reply) {
  _drawDialog = std::move(draw);
  _script.runInDialog(reply);
  _drawDialog = nullptr;
}

GUI::Answer VirtualSystem::ask(std::function<void()> drawDialog) {
  if (_answers.empty()) showDialog(std::move(drawDialog), HostScript::Step::kAnswer);
  if (_answers.empty()) return {};
  const GUI::Answer answer = _answers.front();
  _answers.pop_front();
  return answer;
}

GUI::Answer VirtualSystem::mainMenu(Engine &engine, const Common::Array<GUI::SaveInfo> &saves) {
  GUI::MainMenu menu(engine, saves);
  return ask([&] { menu.draw(); });
}

GUI::Answer VirtualSystem::chooseSlot(bool saving, const Common::Array<GUI::SaveInfo> &saves) {
  GUI::SlotChooser chooser(saving, saves);
  return ask([&] { chooser.draw(); });
}

bool VirtualSystem::confirm(const char *action, const Common::String &text, bool harmless) {
  GUI::Question question(action, text, harmless);
  return ask([&] { question.draw(); }).kind != GUI::Answer::kResume;
}

void VirtualSystem::console(GUI::Debugger &debugger) {
  GUI::ConsoleWindow window(debugger, consoleLog);
  showDialog([&] { window.draw(); }, HostScript::Step::kConsole);
}

void VirtualSystem::message(const Common::String &text) {
  messages.push_back(text);
  if (_answers.empty()) showDialog([&] { GUI::drawMessage(text); }, HostScript::Step::kScreenshot);
}
