// The credits: a column of panels, each of which rests and then scrolls away. Escape here ends the game.
#include "graphics/block_list.h"
#include "host/common/log.h"
#include "scene/presentation/presentation_scene.h"

namespace Kestravel {
namespace {

constexpr char kFile[] = "RESOURCE.I16";
constexpr int8 kPaletteChunk = 2;
constexpr uint8 kFirstCredit = 3;  // as many follow as the archive has
constexpr uint16 kLastScene = 9180;

constexpr int kPanelHeight = 512;
constexpr size_t kPanelBytes = kScreenWidth * kPanelHeight;
constexpr byte kStrayColour = 255, kStrayColourShownAs = 116;

constexpr uint8 kScrollSteps[] = {4, 8, 12, 16, 20, 24, 28, 32, 36, 48, 56, 48, 36, 32, 28, 24, 20, 16, 12, 8, 4};
constexpr uint32 kScrollStepMillis = 50, kRestMillis = 8000;

struct Scene9160 final : PresentationScene {
  explicit Scene9160(KestravelEngine &engine)
      : PresentationScene(engine, "Scene 9160", 2 * kPanelHeight * kSceneWidth) {}

  bool play() override;
  bool load();
  bool loadPanel(unsigned chunk);

  void show(uint8 credit);
  void drawCredit(uint8 credit, int top);
  void scrollTo(uint8 credit);
  void waitForMusicEnd();

  std::array<Common::Array<byte>, 2> _panels;  // they take turns
  uint8 _lastCredit = kFirstCredit - 1;
};

bool Scene9160::play() {
  if (!load()) return false;
  engine().dropHeldGame();  // the story is over
  engine().introMusic().carryOn();
  show(kFirstCredit);
  fadeInSlowly();
  for (uint8 credit = kFirstCredit + 1; credit <= _lastCredit && !interrupted(); ++credit) {
    delay(kRestMillis);
    scrollTo(credit);
  }
  if (!delay(kRestMillis)) waitForMusicEnd();
  fadeOutSlowly();
  engine().introMusic().stop();
  return leaveTo(interrupted() ? kEndOfGameState : kLastScene);
}

bool Scene9160::load() {
  if (!resources().loadChunkTable(kFile)) return false;
  while (_lastCredit + 1u < SceneResources::kSlots && resources().hasChunk(_lastCredit + 1)) ++_lastCredit;
  if (_lastCredit <= kFirstCredit) {
    warning("%s is missing the initial %s credit overlays", kFile, debugName());
    return false;
  }
  const PresentationArchive archive = {.file = kFile,
                                       .lastChunk = _lastCredit,
                                       .palette = kPaletteChunk,
                                       .firstArena = kFirstCredit,
                                       .lastArena = _lastCredit};
  return loadArchive(archive) && loadPanel(0) && loadPanel(1);
}

bool Scene9160::loadPanel(unsigned chunk) {
  Common::Array<byte> &panel = _panels[chunk];
  if (!resources().loadVariableChunk(chunk, panel)) return false;
  if (panel.size() < kPanelBytes) {
    warning("%s chunk %u is too small for a 640x512 panel", debugName(), chunk);
    return false;
  }
  std::ranges::replace(panel, kStrayColour, kStrayColourShownAs);
  return true;
}

// With the next one below it.
void Scene9160::show(uint8 credit) {
  setView({0, 0});
  drawCredit(credit, 0);
  if (credit < _lastCredit) drawCredit(credit + 1, kPanelHeight);
}

void Scene9160::drawCredit(uint8 credit, int top) {
  Canvas canvas = Canvas(framebuffer().surface()).movedBy(0, top);
  const Common::Array<byte> &panel = _panels[(credit - kFirstCredit) % _panels.size()];
  for (int row = 0; row < kPanelHeight; ++row) canvas.copy({0, row, kScreenWidth, &panel[row * kScreenWidth]});
  drawResourceBlockList(resources().blocks(credit), canvas);
}

void Scene9160::scrollTo(uint8 credit) {
  playAnimationFrames(
      [this](uint8 step) {
        setView({0, view().y + kScrollSteps[step]});
      },
      AnimationFrameRange(std::size(kScrollSteps), kScrollStepMillis));
  show(credit);
}

void Scene9160::waitForMusicEnd() {
  for (TimedPresentationLoop loop(*this); engine().introMusic().isPlaying() && loop.beginFrame();) loop.finishFrame();
}

}  // namespace

std::unique_ptr<GameScene> createScene9160(KestravelEngine &engine) { return std::make_unique<Scene9160>(engine); }

}  // namespace Kestravel
