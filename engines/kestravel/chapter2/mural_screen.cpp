#include "chapter2/mural_screen.h"

#include "chapter2/sphinx.h"
#include "host/common/stream.h"
#include "interface/controls.h"
#include "interface/slice_clock.h"
#include "scene/playable_scene.h"

namespace Kestravel {
namespace {

constexpr uint8 kPaletteChunk = 5, kMaskChunk = 6, kRightColoursChunk = 7, kPlainChunk = 13, kGuidedChunk = 14;
constexpr uint8 kPickSound = 37, kRefusalSound = 38, kSwapSound = 39, kPlacedSound = 40;
constexpr PaletteCycle kFrameColours = {240, 244, 75};

// The mask is runs of a value and a count. Nothing when they end before the point.
std::optional<uint8> maskValueAt(std::span<const byte> mask, Common::Point point) {
  int pixel = point.y * kSceneWidth + point.x;
  for (Common::ByteReader runs(mask); runs.left() >= 3;) {
    const uint8 value = runs.u8();
    pixel -= runs.u16();
    if (pixel < 0) return value;
  }
  return std::nullopt;
}

class MuralScreen {
public:
  MuralScreen(PlayableScene &scene, std::span<const byte> picture) : _scene(scene), _picture(picture) {
    if (_state >= kMuralSolved || scene.flag(kSealState) != kSealHidden)
      scene.gameState().arrangeSolvedMural();
    else if (!_mural.isDealt())
      _mural.deal(scene.randomSource());

    scene.view().fixAt(0);
    copyWhatFits(scene.resources().chunk(kPaletteChunk), scene.surfaces().palette());
    std::copy_n(picture.begin(), kSceneBytes, scene.surfaces().paintScene().pixels);
  }

  void run() {
    const InteractiveCursor cursor(_scene.engine());
    PaletteCycler frameColours(kFrameColours);
    for (SliceClock clock; !_scene.animationPlaybackShouldStop();) {
      paint();
      _scene.presentFrame();
      if (_leaving || sealAwaitsDiscovery()) return;

      const uint32 ms = clock.nextPass();
      frameColours.advance(ms, _scene.surfaces().palette());
      _scene.engine().cursor().advance(ms);
      _scene.advanceAmbience(ms);
      readInput();
    }
  }

private:
  bool sealAwaitsDiscovery() const { return _state >= kMuralSolved && _scene.flag(kSealState) == kSealHidden; }

  void readInput() {
    for (Common::Event event; !_leaving;) {
      const InputResult input = _scene.engine().nextInput(event, MainMenu::kLoads);
      if (input == InputResult::kMenuClosed) _scene.invalidatePresentationPalette();
      if (input != InputResult::kEvent) return;
      if (isClose(event)) _leaving = true;
      if (isPick(event)) pickAt(_scene.engine().cursor().position());
    }
  }

  void pickAt(Common::Point point) {
    const uint8 framed = _mural.selected();
    const uint8 position = maskValueAt(_scene.resources().chunk(kMaskChunk), point).value_or(0);
    switch (_mural.pick(position, _state != kMuralUnsolved)) {
    case Mural::Pick::kMissed: return;
    case Mural::Pick::kRefused: return _scene.playSound(kRefusalSound, 50);
    case Mural::Pick::kSelected: return _scene.playSound(kPickSound);
    case Mural::Pick::kDeselected: break;
    case Mural::Pick::kPlaced: _scene.ambience().playNoise(kPlacedSound); [[fallthrough]];
    case Mural::Pick::kSwapped: noteSwap(); break;
    }
    paintFrame(framed, false);
  }

  void noteSwap() {
    _scene.playSound(kSwapSound, 50);
    if (!_mural.isSolved()) return;
    _state = _state == kMuralUnsolved ? kMuralSolved : kMuralSolvedGuided;
    _leaving = true;
  }

  void paint() {
    for (uint8 position = 1; position <= Mural::kTiles; ++position) paintTile(position);
    if (_mural.selected()) paintFrame(_mural.selected(), true);
  }

  void paintTile(uint8 position) {
    const std::span<const byte> rightColours = _scene.resources().chunk(kRightColoursChunk);
    const bool marked = _state != kMuralUnsolved && _mural.liesRight(position) && rightColours.size() >= 256;
    const Common::Rect from = muralPlace(_mural.tileAt(position)), to = muralPlace(position);
    Graphics::Surface &screen = _scene.surfaces().paintScene();
    for (int row = 0; row < to.height(); ++row) {
      const auto pixels =
          _picture.subspan((from.top + row) * kSceneWidth + from.left + kFinishedMuralOffset, to.width());
      std::ranges::transform(pixels, screen.getBasePtr(to.left, to.top + row),
                             [&](byte colour) { return marked ? rightColours[colour] : colour; });
    }
  }

  // Clockwise, so that the cycling colours run round the tile.
  void paintFrame(uint8 position, bool shown) {
    const Common::Rect box = muralPlace(position);
    Graphics::Surface &screen = _scene.surfaces().paintScene();
    for (int i = 0; i < box.width(); ++i) {
      const byte colour = shown ? kFrameColours.first + i % (kFrameColours.last - kFrameColours.first + 1) : 0;
      *screen.getBasePtr(box.left + i, box.top - 1) = colour;
      *screen.getBasePtr(box.right, box.top + i) = colour;
      *screen.getBasePtr(box.right - 1 - i, box.bottom) = colour;
      *screen.getBasePtr(box.left - 1, box.bottom - 1 - i) = colour;
    }
  }

  PlayableScene &_scene;
  const std::span<const byte> _picture;
  const FullscreenTakeover _takeover{_scene};
  const Common::Interlude _interlude;
  uint8 &_state = _scene.gameState().flag(kMuralState);
  Mural _mural{_scene.gameState().bytes(kMuralTiles)};
  bool _leaving = false;
};

}  // namespace

void showMural(PlayableScene &scene) {
  const bool guided = scene.flag(kMuralState) == kMuralGuided || scene.flag(kMuralState) == kMuralSolvedGuided;
  const std::span<const byte> picture = scene.resources().chunk(guided ? kGuidedChunk : kPlainChunk);
  const bool maskIsWhole =
      maskValueAt(scene.resources().chunk(kMaskChunk), {kSceneWidth - 1, kSceneHeight - 1}).has_value();
  if (picture.size() >= kSceneBytes && maskIsWhole) MuralScreen(scene, picture).run();
}

}  // namespace Kestravel
