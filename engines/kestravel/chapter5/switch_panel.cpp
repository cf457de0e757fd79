#include "chapter5/switch_panel.h"

#include "chapter5/switch_table.h"
#include "interface/controls.h"
#include "interface/slice_clock.h"
#include "interface/style.h"
#include "scene/playable_scene.h"

namespace Kestravel {

struct SwitchPanel::Lever {
  StoryFlag position;
  uint8 handChunk, firstStillChunk;
};

const SwitchPanel::Lever SwitchPanel::kLevers[] = {{kLeftLever, 18, 21}, {kRightLever, 19, 24}};

namespace {

constexpr uint8 kPanelChunk = 20;
constexpr uint8 kClickSound = 36, kClickVolume = 15;

// A lever's frames 0 to 34 show the bare hand, and from 35 on the hand on the lever.
constexpr uint8 kHandFrames = 66, kHandAway = 34;
constexpr struct {
  uint8 reached, grasped, released;
} kFramesAt[SwitchTable::kLeverPositions] = {{0, 35, 0}, {16, 50, 15}, {30, 65, 30}};

struct HandMove {
  Common::Array<uint8> frames = {kHandAway};
  unsigned graspsAt, releasesAt;

  HandMove(uint8 from, uint8 to) {
    const int start = kFramesAt[from].grasped, end = kFramesAt[to].grasped, way = from < to ? 1 : -1;
    run(kHandAway, kFramesAt[from].reached);
    graspsAt = frames.size();
    frames.insert(frames.end(), 7, start);
    tug(start, way);
    run(start + way, end);
    tug(end, -way);
    frames.insert(frames.end(), 6, end);
    releasesAt = frames.size();
    run(kFramesAt[to].released, kHandAway);
  }

  void run(int first, int last) {
    for (int frame = first; frame != last; frame += first < last ? 1 : -1) frames.push_back(frame);
    frames.push_back(last);
  }

  void tug(int frame, int way) {
    run(frame + way, frame + 5 * way);
    run(frame + 4 * way, frame);
  }
};

struct Shadow {
  DataRef darker;

  bool operator==(const Shadow &) const = default;
  void paint(Graphics::Surface part, Common::Point) const {
    const byte *table = darker.data();
    for (int y = 0; y < part.h; ++y)
      for (byte &colour : std::span(part.getBasePtr(0, y), part.w)) colour = table[colour];
  }
};

}  // namespace

void SwitchPanel::run() {
  const Common::Interlude interlude;
  _open = true;
  for (uint8 spot = awaitSpot(); spot != kExitSpot; spot = awaitSpot()) {
    const uint8 place = spot - kFirstLeverSpot;
    move(kLevers[place / SwitchTable::kLeverPositions], place % SwitchTable::kLeverPositions);
  }
  _open = false;
}

// The yard stands still meanwhile; only its sounds go on.
uint8 SwitchPanel::awaitSpot() {
  if (_scene.animationPlaybackShouldStop()) return kExitSpot;
  _scene.presentAnimationFrame();

  KestravelEngine &engine = _scene.engine();
  const InteractiveCursor cursor(engine);
  for (SliceClock clock;;) {
    if (const std::optional<uint8> spot = readSpot()) return *spot;
    engine.system().updateScreen();
    const uint32 ms = clock.nextPass();
    engine.cursor().advance(ms);
    _scene.advanceAmbience(ms);
  }
}

std::optional<uint8> SwitchPanel::readSpot() {
  for (Common::Event event;;) {
    switch (_scene.engine().nextInput(event, MainMenu::kLoads)) {
    case InputResult::kEmpty: return {};
    case InputResult::kUnwind: return kExitSpot;
    case InputResult::kMenuClosed:
      _scene.invalidatePresentationPalette();
      _scene.presentAnimationFrame();
      break;
    case InputResult::kEvent:
      if (isClose(event)) return kExitSpot;
      if (isPick(event) && spotUnderCursor()) return spotUnderCursor();
      break;
    }
  }
}

uint8 SwitchPanel::spotUnderCursor() const {
  const Common::Point cursor = _scene.engine().cursor().position();
  const std::span<const byte> mask = _scene.resources().chunk(kMaskChunk);
  const size_t pixel = cursor.y * kSceneWidth + _scene.view().x() + cursor.x;
  return pixel < mask.size() && mask[pixel] <= kExitSpot ? mask[pixel] : 0;
}

void SwitchPanel::move(const Lever &lever, uint8 to) {
  if (to == _scene.flag(lever.position)) return;

  const HandMove hand(_scene.flag(lever.position), to);
  AnimationFrameRange range(1, hand.frames.size() - 1, 20);
  range.soundAt(hand.graspsAt, kClickSound, kClickVolume).callAt(hand.graspsAt, [&] { _grasped = &lever; });
  range.soundAt(hand.releasesAt, kClickSound, kClickVolume).commitAt(hand.releasesAt, lever.position, to);
  range.callAt(hand.releasesAt, [this] { _grasped = nullptr; });
  _scene.playResourceLayerSequence(_handLayer, lever.handChunk, kHandFrames, hand.frames, range.unskippable());
  _scene.applySceneStateToHotspotsAndPatches();
}

void SwitchPanel::draw() {
  if (!_open) return;
  darkenYard();
  _scene.drawBlocks(kPanelChunk);
  for (const Lever &lever : kLevers)
    if (&lever != _grasped) _scene.drawBlocks(lever.firstStillChunk + _scene.flag(lever.position));
  _scene.drawSceneLayer(_handLayer);
  if (!_scene.layers().layerVisible(_handLayer)) drawDestination();
}

void SwitchPanel::darkenYard() {
  SceneSurfaceState &surfaces = _scene.surfaces();
  const Common::Rect view = {_scene.view().x(), 0, _scene.view().x() + kScreenWidth, kScreenHeight};
  surfaces.drawList().add(DrawList::Custom(view, Shadow{surfaces.row(MaskRow::kShadow)}));
}

void SwitchPanel::drawDestination() {
  constexpr Common::Point kLabel = {218, 396};
  KestravelEngine &engine = _scene.engine();
  if (!engine.restoredContentEnabled() || engine.gameState().word(kMineVisits) == 0) return;

  const std::optional<uint8> known = SwitchTable::knownDestination(engine.gameState());
  const Common::String name = known ? engine.gameStrings().mineDestination(*known) : "???";
  KestravelFont &font = engine.font();
  const int width = font.getStringWidth(name) + 2;
  const int left = std::max(_scene.view().x() + 2, kLabel.x - width / 2);
  font.setShadowColor(0);
  _scene.surfaces().setColour(kCaption, {63, 63, 63});
  font.drawString(_scene.surfaces().paintScene(), name, left, kLabel.y, width, kCaption, Graphics::TextAlign::kCenter);
}

}  // namespace Kestravel
