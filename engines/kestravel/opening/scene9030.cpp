// The view sinks from the film's last picture to what lies below it, and closes. Any skip key ends the scene.
#include "host/common/log.h"
#include "opening/descent.h"
#include "scene/presentation/presentation_scene.h"

namespace Kestravel {
namespace {

// It begins like a chunk archive, but only the sizes count: the picture and the palette follow the table.
constexpr char kFile[] = "RESOURCE.I03";
constexpr uint32 kTableBytes = 8 * kChunksPerArchive;
constexpr uint32 kCanvasBytes = kSceneWidth * 1024;
constexpr uint32 kBothPicturesBytes = 2 * kSceneBytes;  // the first edition brings its own upper half

constexpr uint32 kHoldMillis = 5000, kTickMillis = 50;
constexpr int kScrollTicks = 120, kRowsPerTick = 4, kLowestRow = 280;

struct Scene9030 final : PresentationScene {
  explicit Scene9030(KestravelEngine &engine) : PresentationScene(engine, "Scene 9030", kCanvasBytes, 0) {}

  bool play() override;
  bool load();
  bool scrollDown();  // false when a key cut it short
  void closeView();
};

template <typename... Values>
bool refuse(const char *format, Values... values) {
  warning(format, kFile, values...);
  return false;
}

bool Scene9030::play() {
  if (!load()) return false;
  presentFrame();
  if (!delay(kHoldMillis) && scrollDown()) closeView();
  return endInBlack();
}

bool Scene9030::load() {
  ChunkArchive file;
  if (!file.open(kFile)) return refuse(Common::File::exists(kFile) ? "%s is too small" : "Failed to open %s");

  const uint32 pixels = file.chunkSize(0), colours = file.chunkSize(1);
  if (pixels == 0 || pixels > kCanvasBytes || !file.holds(kTableBytes + pixels, colours))
    return refuse("%s has invalid scene span: scene=%u palette=%u", pixels, colours);

  const std::span<byte> room = framebuffer().bytes().subspan(pixels == kBothPicturesBytes ? 0 : kSceneBytes);
  if (pixels > room.size()) return refuse("%s scene does not fit appended scene buffer");
  if (!file.readAt(kTableBytes, room.first(pixels))) return refuse("Failed to read %s scene");
  if (colours > kPaletteBytes) return refuse("%s palette is too large: %u", colours);
  if (!file.readAt(kTableBytes + pixels, palette().first(colours))) return refuse("Failed to read %s palette");
  debugC(1, kDebugResources, "Loaded %s scene=%u palette=%u", kFile, pixels, colours);
  return true;
}

bool Scene9030::scrollDown() {
  for (int tick = 0; tick < kScrollTicks; ++tick) {
    if (view().y < kLowestRow) {
      setView({0, view().y + kRowsPerTick});
      presentFrame();
    }
    if (delay(kTickMillis)) return false;
  }
  return true;
}

// All is black after half of the rings.
void Scene9030::closeView() {
  for (int inset = 0; inset < kScreenHeight; inset += kCurtainRing) {
    forEachCurtainRun(inset, kCurtainRing, [this](int row, int x, int length) {
      clearSurfaceRun(framebuffer().surface(), kLowestRow + row, x, length);
    });
    presentFrame();
    if (delay(kTickMillis)) return;
  }
}

}  // namespace

bool playDescent(KestravelEngine &engine, std::span<const byte> picture, std::span<const uint8> palette) {
  Scene9030 scene(engine);
  copyWhatFits(picture, scene.framebuffer().bytes());
  scene.setPalette(palette);
  return scene.play();
}

}  // namespace Kestravel
