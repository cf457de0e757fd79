/*
 * Gives the montage's rooms their common course: load, open the iris, run the room's own
 * runSequence, close the iris, and return the music to full volume. A skip key sets a flag that
 * animationPlaybackShouldStop reports from then on, so the remaining steps fall through and play
 * still returns true. Rooms that call lightByFire also get a flickering palette, recomputed
 * whenever the foreground is drawn.
 */
#include "cutscenes/demo_montage/vignette.h"

namespace Kestravel {

static PlayableSceneConfig onlyWatched(PlayableSceneConfig room) {
  room.loadsInventoryActionTables = false;
  room.appliesPanelPalette = false;
  room.ambience = {.music = AmbientAudioProfile::kSilent};
  return room;
}

DemoMontageScene::DemoMontageScene(KestravelEngine &engine, const PlayableSceneConfig &room)
    : PlayableScene(engine, onlyWatched(room)) {}

bool DemoMontageScene::play() {
  if (!load()) return false;
  curtain(true);
  if (!animationPlaybackShouldStop()) runSequence();
  speech().stop();
  curtain(false);
  ambience().stopSounds();
  softenMusic(false);
  return true;
}

bool DemoMontageScene::pollEvents(bool skippable) {
  // Once the vignette is stopping, the keys are no longer polled, so a later poll cannot set
  // _skipped back to false.
  if (!animationPlaybackShouldStop() && keys().poll(engine(), MainMenu::kNone, skippable)) _skipped = keys().skipped();
  return animationPlaybackShouldStop();
}

void DemoMontageScene::curtain(bool opening) {
  constexpr int kShut = kScreenHeight / 2, kStep = 20;

  drawPlayableComposite();
  // The finished room is copied aside, because each step blacks out the scene and then copies back
  // only the part inside the hole.
  IndexedSurfaceBuffer room(kSceneBytes);
  room.surface().copyFrom(surfaces().scene(), 0, 0, kWholeScene);
  const HeldPicture held(*this);
  for (int moved = 0; moved <= kShut && !animationPlaybackShouldStop(); moved += kStep) {
    // The bar is equally thick on all four sides. At kShut the top and bottom edges meet and the
    // hole has no height, so opening counts down from there and closing counts up to it.
    const int bar = opening ? kShut - moved : moved;
    const Common::Rect hole(view().x() + bar, bar, view().x() + kScreenWidth - bar, kScreenHeight - bar);
    Graphics::Surface &picture = surfaces().paintScene();
    picture.fillRect(kWholeScene, 0);
    picture.copyFrom(room.surface(), hole.left, hole.top, hole);
    waitSceneMillis(20);
  }
}

void DemoMontageScene::speakerSays(uint8 speaker, uint16 text, uint8 variant) {
  softenMusic(true);
  sayAs(speaker, text, variant);
  softenMusic(false);
}

void DemoMontageScene::playOnce(uint8 layer, const AnimationFrameRange &range) {
  layers().setLayerVisible(layer, true);
  playAnimationFrames(layer, range);
  layers().setLayerVisible(layer, false);
}

// ---- Firelight

void DemoMontageScene::lightByFire(uint8 lastRoomColour) {
  _unflickeredPalette = surfaces().palette();
  _lastRoomColour = lastRoomColour;
}

void DemoMontageScene::advanceCustomGameplayLoop(uint32 ms) {
  if (_fireClock.consumeFrames(ms)) _fireDim = random(2);
}

// Dims from the saved palette, not from the current one, so the dimming never adds up: with
// _fireDim at 1 a component of 40 shows as 39, and at 0 it is 40 again. A colour takes three
// bytes, so a last colour of 159 covers bytes 0 to 479. Without lightByFire the saved palette is
// empty and nothing changes.
void DemoMontageScene::drawCustomForegroundComposite() {
  constexpr uint8 kLastLitActorColour = 232;
  if (_unflickeredPalette.empty()) return;
  const auto dim = [this](size_t first, size_t last) {
    for (size_t i = 3 * first; i < 3 * (last + 1); ++i)
      surfaces().palette()[i] = std::max(0, _unflickeredPalette[i] - _fireDim);
  };
  dim(0, _lastRoomColour);
  dim(SceneSurfaceState::kFirstActorColour, kLastLitActorColour);
}

}  // namespace Kestravel
