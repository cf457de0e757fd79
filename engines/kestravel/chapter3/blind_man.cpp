/*
 * Moves the blind musician through his playing and keeps the music and the note puzzle in step
 * with his layer. While he plays or gets ready, advance turns elapsed time into positions;
 * stopPlaying and openWindow play their frames themselves. The calls belong in the order
 * stopPlaying, openWindow if wanted, resumePlaying.
 */
#include "chapter3/blind_man.h"

#include "chapter3/forest.h"
#include "scene/playable_scene.h"

namespace Kestravel {
namespace {

constexpr uint32 kMillis = 100;

// Positions of his layer. Those from the first note to the last are played again and again.
struct Positions {
  uint8 talks, getsReady, firstNote, musicBegins, topNote, lastNote, hasStopped;
  uint8 reachesForWindow, windowOpens, isBack;
};
// The notes of both sets take 12 positions, 1.2 seconds a round: 7 to 18 and 43 to 54.
constexpr Positions kWithOldInstrument = {0, 4, 7, 8, 13, 18, 22, 23, 28, 35};
constexpr Positions kWithSaxophone = {36, 40, 43, 44, 47, 50, 54, 55, 59, 67};

const Positions &positions(const PlayableScene &scene) {
  // Asked anew by each method, so a saxophone given while he is silent counts from the next call.
  return scene.flag(kSaxophoneGiven) ? kWithSaxophone : kWithOldInstrument;
}

}  // namespace

void BlindMan::showPlaying() {
  _clock = {kMillis};
  _scene.layers().setLayerFrame(kLayer, positions(_scene).firstNote);
}

void BlindMan::advance(uint32 ms) {
  if (_phase != kPlaying && _phase != kGettingReady) return;
  const Positions &at = positions(_scene);
  ResourceSpriteLayer &layer = _scene.layers().layer(kLayer);

  for (unsigned ticks = _clock.consumeFrames(ms); ticks > 0; --ticks) {
    // After the last note he goes back to the first, not to getsReady.
    layer.setFrame(layer.frame() < at.lastNote ? layer.frame() + 1 : at.firstNote);
    if (_phase == kGettingReady && layer.frame() == at.musicBegins) {
      _phase = kPlaying;
      _scene.gameState().musicCue = blindMansTune(_scene.gameState());
    }
    if (layer.frame() == at.topNote) {
      _puzzle.hearTopNote();
      _scene.ambience().playNoise(22, 20);
    }
  }
}

void BlindMan::stopPlaying() {
  const Positions &at = positions(_scene);
  const auto listen = [&](unsigned position) {
    if (position == at.topNote) _puzzle.hearTopNote();
  };

  // Either phase makes advance return at once, so only the range below moves the layer. A top note
  // on the way still reaches the puzzle.
  _phase = isHeard() ? kStopping : kSilent;
  AnimationFrameRange lastNotes(_scene.layers().layerFrame(kLayer), at.hasStopped, kMillis);
  _scene.playAnimationFrames(kLayer, lastNotes.unskippable().callEveryFrame(listen));

  _phase = kSilent;
  _scene.ambience().stopMusic();
  _puzzle.halt();
  _scene.layers().setLayerFrame(kLayer, at.talks);
  _scene.speaker(kSpeaker).restFrame = at.talks;
}

void BlindMan::openWindow() {
  const Positions &at = positions(_scene);
  AnimationFrameRange reach(at.reachesForWindow, at.isBack, kMillis);
  reach.unskippable().resourcePatchAt(at.windowOpens, kOpenWindowPatch);
  reach.layerVisibleAt(at.windowOpens, kWindowLayer, true);
  if (!_scene.flag(kSaxophoneGiven)) reach.soundAt(at.windowOpens, 23);

  _scene.playAnimationFrames(kLayer, reach);
  _scene.layers().setLayerVisible(kWindowLayer, false);
}

void BlindMan::resumePlaying() {
  _phase = kGettingReady;
  _clock = {kMillis};
  // From 4 it takes four ticks, 400 ms, to reach musicBegins at 8, where advance sets the tune.
  _scene.layers().setLayerFrame(kLayer, positions(_scene).getsReady);
}

}  // namespace Kestravel
