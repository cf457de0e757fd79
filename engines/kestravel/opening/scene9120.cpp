// A tall picture: at its foot three things appear, each with a sound; then the view climbs to two small sprites.
#include "opening/bobbing.h"
#include "opening/theme.h"
#include "scene/presentation/presentation_scene.h"

namespace Kestravel {
namespace {

// Shows a tall picture from its foot, draws overlays there on a timetable, then moves the view up
// to the top while two strip sprites are animated. play() sets the view before the picture is
// revealed and runs showOverlays() before climb(), which saves the picture as the overlays left
// it. Leaving showOverlays() early just skips to the climb. Bobbing and blinking keep their
// positions in the scene between ticks.
constexpr PresentationArchive kArchive = {
    .file = "RESOURCE.I12", .lastChunk = 9, .picture = 0, .palette = 1, .firstArena = 2, .lastArena = 9};
constexpr int kPictureRows = 940, kFootRow = kPictureRows - kScreenHeight;

// Ticks count from the start of the timetable, not from the overlay before, and must not decrease.
constexpr struct {
  int tick;
  uint8 chunk;
  bool sounds;
} kOverlays[] = {{80, 2, true}, {85, 3, false}, {116, 4, true}, {121, 5, false}, {153, 6, true}, {158, 7, false}};
constexpr int kFirstTick = 1, kLastTick = 385, kOverlayRow = kFootRow + 10;
constexpr uint32 kTickMillis = 16;
constexpr uint16 kOverlaySound = 26;

constexpr uint32 kClimbAndStayMillis = 13'000;
// Four rows every 50 ms make 1040 rows in 13 seconds, more than the picture has, so the view rests
// at the top for the remaining time.
constexpr int kRowsPerStep = 4;

constexpr uint8 kBobFrames[] = {5, 6, 7, 8, 9}, kBlinkFrames[] = {1, 2, 1, 0};
constexpr StripSprite kBobber(8, 10, kBobFrames), kBlinker(9, 3, kBlinkFrames);
constexpr uint8 kBlinkOdds = 25;

struct Scene9120 final : PresentationScene {
  explicit Scene9120(KestravelEngine &engine) : PresentationScene(engine, "Scene 9120", kSceneWidth * kPictureRows) {}

  bool play() override;
  void showOverlays();
  void climb();
  void blink();

  Bobbing _bobbing;
  uint8 _blinkPosition = 0;  // the next to be shown
};

bool Scene9120::play() {
  if (!loadArchive(kArchive)) return false;
  setView({0, kFootRow});
  keepOpeningThemePlaying(engine());
  revealPicture();
  showOverlays();
  climb();
  hidePicture();
  return endInBlack();
}

// Enter drops those that are still to come.
void Scene9120::showOverlays() {
  int tick = kFirstTick;
  for (const auto &overlay : kOverlays) {
    // Waits for the difference between ticks: (80 - 1) * 16 = 1264 ms before the first overlay,
    // (85 - 80) * 16 = 80 ms before the second.
    if (delay((overlay.tick - tick) * kTickMillis)) return;
    tick = overlay.tick;
    if (overlay.sounds) sound().playSample(kOverlaySound);
    drawBlocks(overlay.chunk, kOverlayRow);
    presentFrame();
  }
  delay((kLastTick - tick) * kTickMillis);
}

void Scene9120::climb() {
  savePicture();
  TimedAnimationChannel climbTimer{50, 50}, spriteTimer{60, 60};
  animateFor(kClimbAndStayMillis, [&](uint32 ms) {
    if (climbTimer.consumeFrames(ms)) setView({0, std::max(view().y - kRowsPerStep, 0)});
    // Scrolling has its own timer above, so this return holds back just the sprites.
    if (!spriteTimer.consumeFrames(ms)) return;
    if (_bobbing.step(randomSource())) redraw(kBobber, _bobbing.frame);
    blink();
  });
  // Reaches the top even if animateFor() came back before the steps did.
  setView({0, 0});
}

void Scene9120::blink() {
  // The odds are asked at position 0 alone; a blink once begun runs through frames 1, 2, 1, 0 and
  // then waits again.
  if (_blinkPosition == 0 && !oneIn(kBlinkOdds)) return;
  redraw(kBlinker, _blinkPosition);
  _blinkPosition = (_blinkPosition + 1) % std::size(kBlinkFrames);
}

}  // namespace

std::unique_ptr<GameScene> createScene9120(KestravelEngine &engine) { return std::make_unique<Scene9120>(engine); }

}  // namespace Kestravel
