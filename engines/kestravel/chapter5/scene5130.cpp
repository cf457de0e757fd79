// The drink mixer, a close-up with a loop of its own. Duz pours three of its drinks, and they are shaken.
#include "chapter5/cocktail.h"
#include "chapter5/hotel.h"
#include "graphics/fill_runs.h"
#include "host/common/log.h"
#include "interface/controls.h"
#include "interface/style.h"
#include "resources/game_strings.h"
#include "resources/resident_archive.h"
#include "scene/picture/scene_surfaces.h"
#include "scene/picture/scene_view.h"
#include "scene/presentation/presentation_scene.h"
#include "scene/scene_ambience.h"
#include "scene/speech/speech_slots.h"

namespace Kestravel {
namespace {

enum Action : uint8 { kNoAction, kChangeDrink, kOpenTap, kStop };

struct Scene5130 final : PresentationScene {
  explicit Scene5130(KestravelEngine &engine) : PresentationScene(engine, "scene 5130") {}

  bool play() override;
  bool pollEvents(bool skippable) override;
  void stopAudio() override;
  FrameOverlays frameOverlays() override;
  void presentAnimationFrame() override;
  bool waitForAnimationFrame(uint32 ms, bool skippable) override;

  bool load();
  bool loadActorPalette();
  void compose();

  void handle(const Common::Event &event);
  Action awaitAction();
  Action actionAtCursor();
  void passTime(uint32 ms);
  void startLine(uint8 variant);
  void finishLine();

  void showMachine();
  void changeDrink();
  void openTap();
  void shake();
  void colourCocktail(Rgb6 colour);

  GameplayState &state() const { return engine().gameState(); }

  IndexedSurfaceBuffer _mask{kSceneBytes};
  const SceneView _view{0, 0, 0};
  CuePlayer _line{engine(), _view};
  SceneAmbience _ambience{engine().gameplayMusic(), state().musicCue, {}};

  Cocktail::Recipe _recipe{};
  uint8 _poured = 0, _drink = 1;
  uint8 _stripRow = 0;
  Action _hovered = kNoAction, _picked = kNoAction;
  bool _listening = false;
  bool _leaving = false;  // what is running comes to its end first
};

constexpr char kArchive[] = "RESOURCE.E13";
enum : uint8 { kRunsChunk = 2, kTableChunk, kFirstLayerChunk, kStripChunk = 10 };
constexpr size_t kActionRow = 256;  // in the table: what each mask value does
constexpr const char *kCaptions[] = {"", "changeDrink", "openTap", "stopMakingCocktails"};

// The names of the drinks stand on an endless strip, of which a window shows one.
constexpr int kStripWidth = 104, kRowsPerDrink = 16, kStripRows = Cocktail::kDrinks * kRowsPerDrink;
constexpr Common::Point kStripWindow = {266, 118};

constexpr uint16 kMixerText = 4;
enum : uint8 { kShakingLine = 3, kWrongLines = 4, kRightLines = 6 };  // the lines before them go with the three drinks
constexpr uint8 kSwitchSound = 36, kVolume = 50;
constexpr uint8 kCocktailColourIndex = 208, kCocktailShadeIndex = 209;

constexpr uint8 kPouringFrames[] = {0, 1, 2, 3, 4, 5, 6, 7,  8,  9,  9,  9,  9,  9, 9,
                                    9, 9, 9, 9, 9, 9, 9, 10, 11, 12, 13, 14, 15, 0};
constexpr uint8 kDialFrames[] = {13, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 13};
constexpr uint8 kTapFrames[] = {5, 1, 2, 3, 4, 5, 6, 7, 8, 9, 9, 9, 9, 9, 9, 9, 9, 9, 9, 9, 9, 9, 10, 11, 12, 13, 5};
constexpr auto kShakerFrames = [] {
  constexpr uint8 kOneShake[] = {18, 17, 16, 17, 18, 0, 1, 0};
  std::array<uint8, 99> frames{};
  for (int position = 0; position <= 80; ++position) frames[position] = kOneShake[position % 8];
  for (int frame = 1; frame <= 18; ++frame) frames[80 + frame] = frame;
  return frames;
}();

enum : uint8 { kMachineLayer, kPouringLayer, kDialLayer, kTapLayer, kShakerLayer, kGlassLayer };
constexpr SceneLayerSpec kLayers[] = {
    {.chunk = 4, .frames = 58},
    {.chunk = 5, .frames = 16, .map = kPouringFrames},
    {.chunk = 6, .frames = 14, .map = kDialFrames},
    {.chunk = 7, .frames = 14, .map = kTapFrames},
    {.chunk = 8, .frames = 19, .map = kShakerFrames},
    {.chunk = 9, .frames = 26, .visible = false},
};

bool Scene5130::play() {
  state().audioChapter = 5;
  state().activeCharacter = kOwnerDuz;
  if (!load()) return false;
  engine().gameplayMusic().setArchive("RESOURCE.M05");
  setSoundBank("RESOURCE.S05");

  showMachine();
  while (!_leaving && !interrupted()) {
    const Action action = awaitAction();
    if (action == kChangeDrink) changeDrink();
    if (action == kOpenTap) openTap();
    if (action == kStop) _leaving = true;
  }

  if (!interrupted()) state().mainFlowState = kBarFromMixer;
  fade(PaletteFade(PaletteFade::kToBlack, palette()), 10);
  stopAudio();
  return true;
}

void Scene5130::stopAudio() {
  _line.stop();
  PresentationScene::stopAudio();
}

// ---- Loading

bool fail(const Common::String &what) {
  warning("Scene 5130 load failed: %s", what.c_str());
  return false;
}

bool Scene5130::load() {
  constexpr uint32 kBarTextStage = 512;
  SceneResources &archive = resources();
  if (!archive.loadChunkTable(kArchive) || !archive.validateRequiredChunks(kStripChunk + 1)) return false;
  if (!archive.loadFixedChunk(0, savedFramebuffer().bytes()) || !archive.loadFixedChunk(1, palette()) ||
      !archive.loadArenaChunk(kRunsChunk) || !archive.loadArenaChunk(kTableChunk))
    return fail("fixed E13 chunks");
  if (!loadActorPalette()) return false;

  for (unsigned chunk = kFirstLayerChunk; chunk <= kStripChunk; ++chunk)
    if (!archive.loadArenaChunk(chunk)) return fail(Common::format("%s arena chunk %u", kArchive, chunk));
  if (archive.chunk(kTableChunk).size() < 2 * kActionRow)
    return fail(Common::format("%s chunk 3 is too short for action color map", kArchive));
  if (!text().load(kTextArchive, "Scene 5130", kBarTextStage, kDuzStaticRowSet, kDuzStaticCueOffset))
    return fail(Common::format("%s stage %u text", kTextArchive, kBarTextStage));

  expandFillRuns(archive.chunk(kRunsChunk), _mask.bytes());
  layers().configure(kLayers);
  debugC(1, kDebugScene, "Scene 5130 loaded %s", kArchive);
  return true;
}

bool Scene5130::loadActorPalette() {
  constexpr unsigned kDuzPaletteEntry = 51;
  const std::span<byte> actorColours = palette().subspan(3 * SceneSurfaceState::kFirstActorColour);
  ResidentArchive resident;
  if (!resident.open()) {
    warning("Failed to open %s actor palette for scene 5130", kResidentArchive);
    return false;
  }
  if (!resident.readAt(resident.chunkTable().offset(kDuzPaletteEntry), actorColours)) {
    warning("Scene 5130 actor palette is out of range");
    return false;
  }
  std::ranges::copy(palette().subspan(3 * kTextActive, 3), &palette()[3 * kCaption]);
  setColour(kActorTextColour, {63, 63, 63});
  return true;
}

// ---- The picture

void Scene5130::compose() {
  restorePicture();
  drawLayerStack(SceneAnimationStratum::kBackground);

  const std::span<const byte> strip = resources().chunk(kStripChunk);
  for (int row = 0; row < kRowsPerDrink; ++row) {
    const size_t start = (_stripRow + row) % kStripRows * kStripWidth;
    if (start + kStripWidth > strip.size()) continue;
    std::copy_n(&strip[start], kStripWidth, framebuffer().surface().getBasePtr(kStripWindow.x, kStripWindow.y + row));
  }
}

void Scene5130::presentAnimationFrame() {
  compose();
  presentFrame();
}

FrameOverlays Scene5130::frameOverlays() {
  if (_line.overlay().shown() || _hovered == kNoAction) return {_line.overlay()};
  return {.caption = engine().gameStrings().text(kCaptions[_hovered])};
}

// ---- Input, time and speech

bool Scene5130::pollEvents(bool) {
  for (Common::Event event;;) {
    switch (engine().nextInput(event, MainMenu::kLoads)) {
    case InputResult::kEmpty: return false;
    case InputResult::kUnwind: return true;
    case InputResult::kMenuClosed: invalidatePresentationPalette(); break;
    case InputResult::kEvent: handle(event); break;
    }
  }
}

// A line takes every key and button for itself.
void Scene5130::handle(const Common::Event &event) {
  const SkipKey key = skipKeyOf(event);
  const bool closes = key == SkipKey::kEscape || isClose(event);
  if (!closes && !isPick(event)) return;

  if (_line.active() && key == SkipKey::kAdvance)
    _line.nextRecord();
  else if (_line.active())
    _line.stop();
  else if (closes)
    _leaving = true;
  else if (_listening)
    _picked = _hovered = actionAtCursor();
}

Action Scene5130::awaitAction() {
  const InteractiveCursor cursor(engine());
  _picked = kNoAction;
  _listening = true;
  for (TimedPresentationLoop loop(*this); loop.beginFrame() && _picked == kNoAction && !_leaving;) {
    _hovered = actionAtCursor();
    presentFrame();
    passTime(loop.finishFrame());
  }
  _listening = false;
  return _leaving || interrupted() ? kStop : _picked;
}

Action Scene5130::actionAtCursor() {
  const Common::Point cursor = engine().cursor().position();
  const byte action = resources().chunk(kTableChunk)[kActionRow + _mask.bytes()[cursor.y * kSceneWidth + cursor.x]];
  return action <= kStop ? Action(action) : kNoAction;
}

bool Scene5130::waitForAnimationFrame(uint32 ms, bool) {
  for (TimedPresentationLoop loop(*this, ms); loop.beginFrame();) passTime(loop.finishFrame());
  return interrupted();
}

void Scene5130::passTime(uint32 ms) {
  engine().cursor().advance(ms);
  _line.advance(ms);
  _ambience.advance(ms, {}, randomSource(), {});
}

void Scene5130::startLine(uint8 variant) {
  if (interrupted()) return;
  const SubtitleStyle style = {.at = {320, 0}, .positioned = false};
  setColour(style.index, style.colour);
  _line.start(text(), text().stageCue(kMixerText, variant), style);
}

void Scene5130::finishLine() {
  for (TimedPresentationLoop loop(*this); _line.active() && loop.beginFrame();) {
    presentFrame();
    passTime(loop.finishFrame());
  }
}

// ---- The machine

void Scene5130::showMachine() {
  state().flag(kCocktail) = kNoCocktail;
  colourCocktail({});
  sound().playSampleLooping(35, kVolume);
  compose();
  fade(PaletteFade(PaletteFade::kFromBlack, palette()), 10);
  playAnimationFrames(kMachineLayer, AnimationFrameRange(58, 40).noFinalFrameDelay());
  sound().stop();
}

// The strip moves twice as fast as the dial, and is there first.
void Scene5130::changeDrink() {
  const auto turn = [this](uint8 tick) {
    layers().setLayerFrame(kDialLayer, tick / 2);
    if (tick >= 1 && tick <= kRowsPerDrink) _stripRow = (_stripRow + kStripRows - 1) % kStripRows;
  };
  playAnimationFrames(turn, AnimationFrameRange(0, 26, 20).soundAt(0, kSwitchSound, kVolume).noFinalFrameDelay());
  _drink = _drink % Cocktail::kDrinks + 1;
}

void Scene5130::openTap() {
  const auto pour = [this](uint8 position) {
    layers().setLayerFrame(kPouringLayer, position);
    layers().setLayerFrame(kTapLayer, std::min<uint8>(position, std::size(kTapFrames) - 1));
  };
  startLine(_poured);
  AnimationFrameRange pouring(std::size(kPouringFrames), 40);
  if (!playAnimationFrames(pour, pouring.soundAt(0, kSwitchSound, kVolume).noFinalFrameDelay())) return;

  _recipe[_poured++] = _drink;
  if (_poured == _recipe.size()) shake();
}

void Scene5130::shake() {
  const Cocktail::Mix mix = Cocktail::mix(_recipe, state().flag(kBarStage));
  startLine(kShakingLine);
  colourCocktail(mix.colour);

  AnimationFrameRange shaking(kShakerFrames.size(), 10);
  playAnimationFrames(kShakerLayer, shaking.loopingSoundAt(0, 32, kVolume).noFinalFrameDelay());
  layers().showLayerAtFrame(kGlassLayer, 0);
  playAnimationFrames(kGlassLayer, AnimationFrameRange(26, 20).soundAt(0, 33, kVolume).noFinalFrameDelay());
  finishLine();

  for (const uint8 line : {0, 1}) {
    startLine((mix.right ? kRightLines : kWrongLines) + line);
    finishLine();
  }
  if (!interrupted()) state().flag(kCocktail) = mix.right ? kRightCocktail : kWrongCocktail;
  _leaving = true;
}

void Scene5130::colourCocktail(Rgb6 colour) {
  state().flag(kCocktailRed) = colour.red;
  state().flag(kCocktailGreen) = colour.green;
  state().flag(kCocktailBlue) = colour.blue;
  setColour(kCocktailColourIndex, colour);
  setColour(kCocktailShadeIndex, Cocktail::darker(colour, 12));
}

}  // namespace

std::unique_ptr<GameScene> createScene5130(KestravelEngine &engine) { return std::make_unique<Scene5130>(engine); }

}  // namespace Kestravel
