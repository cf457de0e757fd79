#include "host/system/sdl_system.h"

#include <csignal>

#include "host/common/log.h"
#include "host/engine/engine.h"
#include "host/gui/dialog_views.h"
#include "host/gui/imgui.h"

namespace {

using Common::EventType;

constexpr Common::Point kSmallestWindow = {640, 480};
constexpr uint32 kDialogFrameMillis = 16, kQuietDialogFrameMillis = 400;
constexpr int kFramesUntilQuiet = 8;
constexpr uint16 kAudioBufferFrames = 1024;

int keyOf(const SDL_Keysym &pressed) {
  const SDL_Keycode key = pressed.sym;
  switch (key) {
  case SDLK_KP_ENTER: return Common::kKeypadEnter;
  case SDLK_UP: return Common::kKeyUp;
  case SDLK_DOWN: return Common::kKeyDown;
  case SDLK_RIGHT: return Common::kKeyRight;
  case SDLK_LEFT: return Common::kKeyLeft;
  }
  if (key >= SDLK_F1 && key <= SDLK_F12) return Common::kKeyF1 + (key - SDLK_F1);
  if (key >= SDLK_KP_1 && key <= SDLK_KP_9) return '1' + (key - SDLK_KP_1);
  if (key < 128) return key;
  // Where the key gives no Latin letter, as on a Russian keyboard, its place counts.
  const int letter = pressed.scancode - SDL_SCANCODE_A;
  return letter >= 0 && letter < 26 ? 'a' + letter : 0;
}

// As on SIGTERM, which SDL takes. A program that was started to outlive its terminal does.
void endOnHangup() {
  if (std::signal(SIGHUP, [](int) { std::raise(SIGTERM); }) == SIG_IGN) std::signal(SIGHUP, SIG_IGN);
}

// SDL falls back on drivers that show nothing; those count only when the user asked for them.
bool hasDisplay() {
  const char *driver = SDL_GetCurrentVideoDriver();
  if (!driver) return false;
  return SDL_getenv("SDL_VIDEODRIVER") || (SDL_strcmp(driver, "offscreen") && SDL_strcmp(driver, "dummy"));
}

// Without a graphics card OpenGL is emulated, and that alone takes twice as long to start as the whole game.
void avoidEmulatedOpenGl() {
  if (SDL_strcmp(SDL_GetCurrentVideoDriver(), "x11")) return;
  std::error_code ignored;
  for (const char *card : {"/dev/dri", "/dev/nvidiactl", "/dev/dxg"})
    if (std::filesystem::exists(card, ignored)) return;
  SDL_SetHint(SDL_HINT_RENDER_DRIVER, "software");
  SDL_SetHint(SDL_HINT_FRAMEBUFFER_ACCELERATION, "0");
}

bool closesWindow(const SDL_Event &event) {
  return event.type == SDL_WINDOWEVENT && event.window.event == SDL_WINDOWEVENT_CLOSE;
}

bool isKeyOrButton(const SDL_Event &event) {
  return event.type == SDL_KEYDOWN || event.type == SDL_KEYUP || event.type == SDL_MOUSEBUTTONDOWN ||
         event.type == SDL_MOUSEBUTTONUP;
}

SDL_AudioDeviceID openAudioDevice(Audio::Mixer &mixer) {
  const SDL_AudioSpec wanted = {
      .freq = Audio::Mixer::kRate,
      .format = AUDIO_S16SYS,
      .channels = 2,
      .samples = kAudioBufferFrames,
      .callback =
          [](void *source, Uint8 *stereo, int bytes) {
            static_cast<Audio::Mixer *>(source)->mix(reinterpret_cast<int16 *>(stereo),
                                                     uint32(bytes) / (2 * sizeof(int16)));
          },
      .userdata = &mixer,
  };
  return SDL_InitSubSystem(SDL_INIT_AUDIO) == 0 ? SDL_OpenAudioDevice(nullptr, 0, &wanted, nullptr, 0) : 0;
}

// The largest whole multiple of the picture that leaves room on the desktop. On a small one, room above and below: some
// systems put the picture in the middle, others the picture with its title bar.
Common::Point windowSizeFor(const Graphics::Surface &screen) {
  constexpr int kRoomForTitleBar = 40;
  SDL_Rect desktop = {};
  SDL_GetDisplayUsableBounds(0, &desktop);
  if (screen.empty()) return kSmallestWindow;
  const int scale = std::min(desktop.w / screen.w, (desktop.h - kRoomForTitleBar) / screen.h);
  if (scale > 0) return {screen.w * scale, screen.h * scale};
  const int height = std::min(desktop.h - 2 * kRoomForTitleBar, desktop.w * screen.h / screen.w);
  return {std::max<int>(kSmallestWindow.x, height * screen.w / screen.h), std::max<int>(kSmallestWindow.y, height)};
}

// Nobody can be asked: the terminal or the display is gone, or the machine shuts down.
void keepGame() {
  if (OSystem::exists() && OSystem::current().getEngine()) OSystem::current().getEngine()->keepGame();
}

}  // namespace

SdlSystem::Library::Library() {
  SDL_SetHint(SDL_HINT_QUIT_ON_LAST_WINDOW_CLOSE, "0");  // so only a signal gives SDL_QUIT
  SDL_Init(SDL_INIT_VIDEO);
  endOnHangup();
  std::atexit(keepGame);  // the X library's way out when the display goes away
  if (hasDisplay()) return;
  SDL_Quit();
  error("There is no display to open a window on. To play without one, use --headless SCRIPT.");
}

SdlSystem::Library::~Library() { SDL_Quit(); }

SdlSystem::SdlSystem() {
  avoidEmulatedOpenGl();
  _window.reset(
      SDL_CreateWindow("", 0, 0, kSmallestWindow.x, kSmallestWindow.y, SDL_WINDOW_HIDDEN | SDL_WINDOW_RESIZABLE));
  if (_window) _renderer.reset(SDL_CreateRenderer(_window.get(), -1, 0));
  if (!_renderer) error("Cannot open a window: %s", SDL_GetError());
  SDL_SetWindowMinimumSize(_window.get(), kSmallestWindow.x, kSmallestWindow.y);
  SDL_ShowCursor(SDL_DISABLE);
  _painter.emplace(*this, *_renderer);
  ImGui_ImplSDL2_InitForSDLRenderer(_window.get(), _renderer.get());
  openAudio();
}

SdlSystem::~SdlSystem() {
  SDL_CloseAudioDevice(_audio);
  ImGui_ImplSDL2_Shutdown();
}

// Scenes wait for the end of sounds. Without a loudspeaker, SDL's silent device lets them take their true time.
void SdlSystem::openAudio() {
  _audio = openAudioDevice(getMixer());
  if (!_audio) {
    report(Common::format("Playing without sound: %s", SDL_GetError()));
    SDL_QuitSubSystem(SDL_INIT_AUDIO);
    SDL_SetHintWithPriority(SDL_HINT_AUDIODRIVER, "dummy", SDL_HINT_OVERRIDE);
    _audio = openAudioDevice(getMixer());
  }
  if (!_audio) error("Cannot start the mixer: %s", SDL_GetError());
  SDL_PauseAudioDevice(_audio, 0);
}

// The window stays hidden until there is something to show, so that it opens in the game's size.
// A message may come before the game has one.
void SdlSystem::openWindow() {
  if (_hasGameSize) return;
  _hasGameSize = !getScreen().empty();
  SDL_SetWindowTitle(_window.get(), config().get("title").c_str());
  const Common::Point size = windowSizeFor(getScreen());
  SDL_SetWindowSize(_window.get(), size.x, size.y);
  SDL_SetWindowPosition(_window.get(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED);
  SDL_ShowWindow(_window.get());
  if (config().getBool("fullscreen")) SDL_SetWindowFullscreen(_window.get(), SDL_WINDOW_FULLSCREEN_DESKTOP);
}

void SdlSystem::sleep(uint32 ms) {
  const uint32 start = readClock();
  if (_presentedVersion == pictureVersion()) refresh();  // the cursor moves over a picture that stands still
  SDL_Delay(ms - std::min(ms, readClock() - start));
}

void SdlSystem::showFrame() {
  _presentedVersion = pictureVersion();
  refresh();
}

void SdlSystem::refresh() {
  if (getScreen().empty() || SDL_GetWindowFlags(_window.get()) & SDL_WINDOW_MINIMIZED) return;
  Shown now = {pictureVersion(), std::nullopt, getCursor(), getHotspotMarkers()};
  if (isMouseVisible()) now.mouse = getEventManager().getMousePos();
  now.refusesPresses = getEventManager().refusesPresses();
  if (_shown == now) return;
  _shown = std::move(now);
  openWindow();
  _painter->paint(nullptr);
  SDL_RenderPresent(_renderer.get());
}

Common::Point SdlSystem::overlaySize() const {
  int width, height;
  SDL_GetWindowSize(_window.get(), &width, &height);
  return {width, height};
}

Common::Point SdlSystem::toGame(int x, int y) const {
  const Common::Rect area = _painter->pictureInOverlay();
  if (area.isEmpty() || getScreen().empty()) return {};
  return {std::clamp((x - area.left) * getScreen().w / area.width(), 0, getScreen().w - 1),
          std::clamp((y - area.top) * getScreen().h / area.height(), 0, getScreen().h - 1)};
}

// To the middle of the game's pixel, so that toGame() gives the same point back.
void SdlSystem::movePointer(Common::Point point) {
  if (getScreen().empty()) return;
  const Common::Rect area = _painter->pictureInOverlay();
  SDL_WarpMouseInWindow(_window.get(), area.left + (2 * point.x + 1) * area.width() / (2 * getScreen().w),
                        area.top + (2 * point.y + 1) * area.height() / (2 * getScreen().h));
}

void SdlSystem::collectEvents() {
  for (SDL_Event event; SDL_PollEvent(&event);) {
    if (handleWindowEvent(event)) continue;
    if (const auto translated = translate(event)) getEventManager().pushEvent(*translated);
  }
}

bool SdlSystem::handleWindowEvent(const SDL_Event &event) {
  if (event.type == SDL_WINDOWEVENT) _shown.reset();
  if (event.type == SDL_QUIT) {
    _signalled = true;
    keepGame();
  }
  if (event.type != SDL_KEYDOWN || event.key.keysym.sym != SDLK_RETURN || !(event.key.keysym.mod & KMOD_ALT))
    return false;
  if (event.key.repeat) return true;
  config().setBool("fullscreen", !config().getBool("fullscreen"));
  SDL_SetWindowFullscreen(_window.get(), config().getBool("fullscreen") ? SDL_WINDOW_FULLSCREEN_DESKTOP : 0);
  return true;
}

std::optional<Common::Event> SdlSystem::translate(const SDL_Event &event) const {
  const auto button = [&](EventType left, EventType right) -> std::optional<Common::Event> {
    if (event.button.button != SDL_BUTTON_LEFT && event.button.button != SDL_BUTTON_RIGHT) return std::nullopt;
    return Common::Event{.type = event.button.button == SDL_BUTTON_LEFT ? left : right,
                         .mouse = toGame(event.button.x, event.button.y)};
  };
  if (closesWindow(event)) return Common::Event{EventType::kCloseWindow};
  switch (event.type) {
  case SDL_WINDOWEVENT: {
    if (event.window.event != SDL_WINDOWEVENT_FOCUS_LOST) break;
    // SDL lets go of the keys by itself, but the button's release may go to another window.
    int x, y;
    SDL_GetMouseState(&x, &y);
    return Common::Event{.type = EventType::kLeftButtonUp, .mouse = toGame(x, y)};
  }
  case SDL_QUIT: return Common::Event{EventType::kQuit};
  case SDL_KEYDOWN: return Common::Event{EventType::kKeyDown, keyOf(event.key.keysym), event.key.repeat != 0};
  case SDL_KEYUP: return Common::Event{EventType::kKeyUp, keyOf(event.key.keysym)};
  case SDL_MOUSEMOTION:
    return Common::Event{.type = EventType::kMouseMove, .mouse = toGame(event.motion.x, event.motion.y)};
  case SDL_MOUSEBUTTONDOWN: return button(EventType::kLeftButtonDown, EventType::kRightButtonDown);
  case SDL_MOUSEBUTTONUP: return button(EventType::kLeftButtonUp, EventType::kRightButtonUp);
  }
  return std::nullopt;
}

// Stops after a key or button, or Dear ImGui would miss a short press. False: there was no event.
bool SdlSystem::passEventsToDialog() {
  bool any = false;
  for (SDL_Event event; SDL_PollEvent(&event);) {
    any = true;
    if (closesWindow(event) && _confirming) continue;  // the player answers the first question first
    if (closesWindow(event) && getEngine() && getEngine()->hasHeldGame())
      _quitting.emplace("Quit", GUI::kQuitWarning);
    else if (event.type == SDL_QUIT || closesWindow(event))
      quitFromDialog();
    const bool repeated = event.type == SDL_KEYDOWN && event.key.repeat;  // a key held from before answers nothing
    if (handleWindowEvent(event) || repeated || comesTooEarly(event)) continue;
    ImGui_ImplSDL2_ProcessEvent(&event);
    if (isKeyOrButton(event)) return true;
  }
  getEventManager().noteSilence();
  return any;
}

bool SdlSystem::comesTooEarly(const SDL_Event &event) {
  const auto translated = translate(event);
  return translated && !getEventManager().takes(*translated);
}

void SdlSystem::quitFromDialog() {
  getEventManager().requestQuit();
  _quitting.reset();
  _dialogClosed = true;
}

void SdlSystem::drawQuitQuestion() {
  const std::optional<bool> yes = _quitting->draw();
  if (yes) _quitting.reset();
  if (yes == true) quitFromDialog();
}

GUI::Answer SdlSystem::runDialog(const std::function<std::optional<GUI::Answer>()> &draw) {
  if (_signalled) return {GUI::Answer::kQuit};
  openWindow();
  const Common::Interlude interlude;
  std::optional<GUI::Answer> answer;
  _dialogClosed = false;
  for (int quietFrames = 0; !answer && !_dialogClosed; ++quietFrames) {
    if (!SDL_HasEvents(SDL_KEYDOWN, SDL_KEYUP)) SDL_Delay(kDialogFrameMillis);
    if (quietFrames > kFramesUntilQuiet && getEventManager().isCalm())
      SDL_WaitEventTimeout(nullptr, kQuietDialogFrameMillis);
    if (passEventsToDialog()) quietFrames = 0;
    ImGui_ImplSDL2_NewFrame();
    _painter->paint([&] {
      ImVec4 *colours = ImGui::GetStyle().Colors;
      if (getEventManager().refusesPresses()) colours[ImGuiCol_Text] = colours[ImGuiCol_TextDisabled];
      _quitting ? drawQuitQuestion() : void(answer = draw());
    });
    SDL_RenderPresent(_renderer.get());
  }
  leaveDialog();
  return answer.value_or(GUI::Answer{GUI::Answer::kQuit});
}

void SdlSystem::leaveDialog() {
  ImGui::GetIO().ClearInputKeys();  // for the next dialog
  _painter->paint([] {});
  SDL_CaptureMouse(SDL_FALSE);  // Dear ImGui takes it while a button is down, as at the end of a double click

  // The game has not seen the mouse move meanwhile.
  SDL_Event moved = {.type = SDL_MOUSEMOTION};
  SDL_GetMouseState(&moved.motion.x, &moved.motion.y);
  SDL_PushEvent(&moved);
  SDL_ShowCursor(SDL_DISABLE);
  _shown.reset();
}

GUI::Answer SdlSystem::mainMenu(Engine &engine, const Common::Array<GUI::SaveInfo> &saves) {
  GUI::MainMenu menu(engine, saves);
  return runDialog([&] { return menu.draw(); });
}

GUI::Answer SdlSystem::chooseSlot(bool saving, const Common::Array<GUI::SaveInfo> &saves) {
  GUI::SlotChooser chooser(saving, saves);
  return runDialog([&] { return chooser.draw(); });
}

bool SdlSystem::confirm(const char *action, const Common::String &text, bool harmless) {
  GUI::Question question(action, text, harmless);
  std::optional<bool> yes;
  _confirming = true;
  runDialog([&] {
    yes = question.draw();
    return yes ? std::optional(GUI::Answer{}) : std::nullopt;
  });
  _confirming = false;
  return yes == true;
}

void SdlSystem::console(GUI::Debugger &debugger) {
  GUI::ConsoleWindow window(debugger, _consoleLog);
  runDialog([&] { return window.draw(); });
}

void SdlSystem::message(const Common::String &text) {
  runDialog([&] { return GUI::drawMessage(text); });
}
