// The two full-screen clips that interrupt the wait in the lair, with Duz's voice over them.
#include "chapter6/lair.h"
#include "graphics/palette.h"
#include "host/common/log.h"
#include "scene/playable_scene.h"

namespace Kestravel::Lair {
namespace {

constexpr uint8 kVoiceOverLine = 24;

// One full-screen clip in three consecutive chunks: the first clip, from 19, uses 19, 20 and 21,
// and the second 22, 23 and 24.
struct Clip {
  uint8 firstChunk;   // palette, background and frames follow each other
  uint16 frameCount;  // the last one is never shown
  Common::Array<byte> palette = Common::Array<byte>(kPaletteBytes), background = Common::Array<byte>(kSceneBytes);
  Common::Array<byte> frames = {};

  bool load(SceneResources &resources) {
    return resources.loadFixedChunk(firstChunk, palette) && resources.loadFixedChunk(firstChunk + 1, background) &&
           resources.loadVariableChunk(firstChunk + 2, frames);
  }
  // With 47 frames the range has 46 steps, frames 0 to 45, which leaves out the last one.
  AnimationFrameRange range() const { return AnimationFrameRange(frameCount - 1, 75).noFinalFrameDelay(); }
};

void whitenSubtitle(PlayableScene &scene) {
  // A clip's palette replaces the whole scene palette, the subtitle colour included, so this is
  // called again after each change while a line is running.
  if (scene.isRealtimeSpeechActive()) scene.surfaces().setColour(kActorTextColour, kDuzColour);
}

// The original release speaks this line without showing it.
void startVoiceOver(PlayableScene &scene, SpeechPlayer &voice) {
  if (scene.engine().restoredContentEnabled()) {
    scene.startRealtimeSpeakerLine(kVoiceOver, kStoryText, kVoiceOverLine);
    return whitenSubtitle(scene);
  }
  const SceneSpeechCue line = scene.text().playableStageCue(kStoryText, kVoiceOverLine);
  // This way the line has sound only. It plays on the caller's player, which lives through both
  // clips, so the voice can run on from the first into the second.
  if (line.valid() && line.voiceSample) voice.playSample(line.voiceSample, 100);
}

void play(PlayableScene &scene, const Clip &clip, const AnimationFrameRange &range) {
  // A stop during the first clip also keeps the second from starting.
  if (scene.animationPlaybackShouldStop()) return;
  SceneSurfaceState &surfaces = scene.surfaces();
  // The screen goes black before the palette changes, so the old picture is never shown in the new
  // clip's colours.
  scene.cutToBlack();
  surfaces.palette() = clip.palette;
  whitenSubtitle(scene);
  std::ranges::copy(clip.background, surfaces.paintScene().pixels);
  scene.playAnimationFrames(
      [&](uint8 frame) { surfaces.drawList().paintClipFrame(clip.frames, clip.frameCount, frame); }, range);
}

}  // namespace

void playInterruptionClips(PlayableScene &scene) {
  Clip first{19, 47}, second{22, 56};
  // Both clips are loaded before the screen is taken over, so a failure leaves the scene as it was
  // and never stops between the two.
  if (!first.load(scene.resources()) || !second.load(scene.resources()))
    return warning("Scene 6090 failed to load an interruption clip resource");

  const FullscreenTakeover takeover(scene);
  SpeechPlayer voice(scene.engine().getLanguage(), scene.engine().hasSpeechData());
  play(scene, first, first.range().callWhenSeenAt(4, [&] { startVoiceOver(scene, voice); }));
  play(scene, second, second.range());
  scene.stopRealtimeSpeech();
  scene.cutToBlack();
}

}  // namespace Kestravel::Lair
