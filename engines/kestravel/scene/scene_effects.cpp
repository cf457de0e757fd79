/*
 * Runs the blocking effects of a scene and implements the guards that scripts hold around them.
 * Fades, curtains and the wait for sound all go through showFor(), which presents a frame, polls
 * events and delays, and which ends the effect early when the scene must stop. The guards change a
 * piece of scene state when built and put it back when destroyed, so early returns need no
 * cleanup.
 */
#include "scene/scene_effects.h"

#include "graphics/canvas.h"
#include "host/system/osystem.h"
#include "interface/slice_clock.h"
#include "scene/playable_scene.h"

namespace Kestravel {
namespace {

// The room stands still meanwhile, and keys do nothing. False after a quit or a load.
bool showFor(PlayableScene &scene, uint32 ms) {
  if (scene.animationPlaybackShouldStop()) return false;
  scene.presentFrame();
  if (scene.pollEvents(false)) return false;
  OSystem::current().delay(ms);
  return true;
}

// Steps the live palette in place, so an interrupted fade leaves it half done. True means that the
// scene should stop.
bool runFade(PlayableScene &scene, PaletteFade::Direction direction) {
  constexpr uint32 kFadeStepMillis = 10;
  Common::Array<byte> &palette = scene.surfaces().palette();
  PaletteFade fade(direction, palette);
  while (fade.step(palette))
    if (!showFor(scene, kFadeStepMillis)) break;
  return scene.animationPlaybackShouldStop();
}

}  // namespace

// With inset 40 and thickness 20, rows 40 to 59 and 420 to 439 are runs of 560 pixels from x 40;
// the rows between get 20 pixels at x 40 and at x 580. At inset 220 just 40 rows are left, so full
// runs close the centre.
void forEachCurtainRun(int inset, int thickness, const std::function<void(int row, int x, int length)> &run) {
  const int right = kScreenWidth - inset, bottom = kScreenHeight - inset;
  for (int row = inset; row < bottom; ++row) {
    if (row < inset + thickness || row >= bottom - thickness) {
      run(row, inset, right - inset);
    } else {
      run(row, inset, thickness);
      run(row, right - thickness, thickness);
    }
  }
}

bool PlayableScene::fadePaletteFromBlack() { return runFade(*this, PaletteFade::kFromBlack); }

bool PlayableScene::fadePaletteToBlack() { return runFade(*this, PaletteFade::kToBlack); }

void PlayableScene::cyclePalette(PaletteCycle cycle) { _cycler = PaletteCycler(cycle); }

// True if interrupted, with the remaining rings still black.
bool PlayableScene::runCurtainRevealFromBlack() {
  drawPlayableComposite();
  // The finished room is kept aside, because the scene surface itself is blackened and then
  // refilled ring by ring from the centre outwards.
  IndexedSurfaceBuffer kept(kSceneBytes);
  Graphics::Surface &room = kept.surface();
  room.copyFrom(surfaces().scene(), 0, 0, kWholeScene);
  surfaces().paintScene().fillRect({_view.x(), 0, _view.x() + kScreenWidth, kScreenHeight}, 0);

  for (int inset = kInnermostCurtainInset; inset >= 0; inset -= kCurtainRing) {
    Graphics::Surface &picture = surfaces().paintScene();
    forEachCurtainRun(inset, kCurtainRing,
                      [&](int row, int x, int length) { copySurfaceRun(room, picture, row, _view.x() + x, length); });
    if (!showFor(*this, kCurtainRingMillis)) return true;
  }
  return false;
}

void PlayableScene::runCurtainClearToBlack() {
  for (int inset = 0; inset <= kInnermostCurtainInset; inset += kCurtainRing) {
    Graphics::Surface &picture = surfaces().paintScene();
    forEachCurtainRun(inset, kCurtainRing,
                      [&](int row, int x, int length) { clearSurfaceRun(picture, row, _view.x() + x, length); });
    if (!showFor(*this, kCurtainRingMillis)) return;
  }
  cutToBlack();
}

void PlayableScene::cutToBlack() {
  std::ranges::fill(surfaces().palette(), 0);
  presentFrame();
}

void PlayableScene::finishSound() {
  constexpr uint32 kSliceMillis = 10;
  // Ends at the time limit even if the sample plays on, so a long or looping sound cannot block
  // the exit.
  for (const SliceClock clock; _ambience.channel().isPlaying() && clock.elapsed() < kLongestSoundWait;)
    if (!showFor(*this, kSliceMillis)) return;
}

void PlayableScene::shakeView(int jolts) {
  constexpr int kJoltPixels = 4, kJoltMillis = 15;
  // Restores the view on every way out, including the early return.
  const StillView putBack(*this);
  const int steady = _view.x();
  for (int jolt = 0; jolt < jolts; ++jolt) {
    // Each offset counts from the steady position, so jolts do not add up to a drift.
    _view.fixAt(steady + kJoltPixels * (int(random(2)) - 1));
    if (waitSceneMillis(kJoltMillis, false)) return;
  }
}

HiddenActor::HiddenActor(PlayableScene &scene) : SceneGuard(scene), _hiddenAfter(scene.actor().hidden) {
  scene.actor().hidden = true;
}

// Restores the state found at the start, so an actor who was already hidden stays so, unless
// keep() was called.
HiddenActor::~HiddenActor() { _scene.actor().hidden = _hiddenAfter; }

OpenFloor::OpenFloor(PlayableScene &scene) : SceneGuard(scene) { scene.surfaces().setFloorOpen(true); }

OpenFloor::~OpenFloor() { _scene.surfaces().setFloorOpen(false); }

StillView::StillView(PlayableScene &scene) : SceneGuard(scene), _view(scene.view()) { scene.view().fixAt(_view.x()); }

// The whole view is put back, not just its x, which also undoes fixAt().
StillView::~StillView() { _scene.view() = _view; }

HeldPicture::HeldPicture(PlayableScene &scene) : SceneGuard(scene), _still(scene), _wasHeld(scene._pictureHeld) {
  scene._pictureHeld = true;
}

// Restoring the earlier value lets held pictures nest.
HeldPicture::~HeldPicture() { _scene._pictureHeld = _wasHeld; }

FullscreenTakeover::FullscreenTakeover(PlayableScene &scene)
    : SceneGuard(scene), _held(scene), _palette(scene.surfaces().palette()) {}

FullscreenTakeover::~FullscreenTakeover() {
  // Released by hand, since members are destroyed only after this body: the view must be back
  // before the room is composed.
  _held.reset();
  _scene.surfaces().palette() = _palette;
  _scene.drawPlayableComposite();
}

}  // namespace Kestravel
