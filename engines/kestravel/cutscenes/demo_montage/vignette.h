// One vignette of the Spanish demo's montage: a room of the full game between an opening and a closing iris.
#pragma once

#include "scene/conversation.h"
#include "scene/playable_scene.h"

namespace Kestravel {

inline constexpr char kDemoSoundBank[] = "RESOURCE.S0D";
inline constexpr SceneResourceLayout kVignetteLayout = {5, 5, 39};
inline constexpr AmbientSound kVignetteFire = {.channel = 0, .firstSample = 14};

constexpr Speaker talker(Common::Point anchor, Rgb6 colour, uint8 layer, uint8 restFrame) {
  return {.anchor = anchor, .colour = colour, .layer = layer, .restFrame = restFrame, .millis = 100};
}

// The player never gets control. Any skip key stops the vignette like a quit: every later step returns at once.
class DemoMontageScene : public PlayableScene {
public:
  DemoMontageScene(KestravelEngine &engine, const PlayableSceneConfig &room);

  bool play() final;
  void selectAudio() final { ambience().setArchive(kDemoSoundBank); }  // the montage's music plays on
  bool pollEvents(bool skippable) final;
  bool animationPlaybackShouldStop() const final { return _skipped || PlayableScene::animationPlaybackShouldStop(); }
  void advanceCustomGameplayLoop(uint32 ms) override;
  void drawCustomForegroundComposite() final;

protected:
  virtual void runSequence() = 0;

  // The music is softer during a line.
  void speakerSays(uint8 speaker, uint16 text, uint8 variant);
  void actorSays(uint16 text, uint8 variant) { speakerSays(kActorHimself, text, variant); }
  void softenMusic(bool soft) { engine().gameplayMusic().setVolume(soft ? 50 : 100); }

  void walk(SceneActorPose target) { walkActiveActorTo(target, 0, true); }
  void frames(uint8 layer, uint8 first, uint8 last, uint32 millis) {
    playAnimationFrames(layer, {first, last, millis});
  }
  void playOnce(uint8 layer, const AnimationFrameRange &range);  // a hidden layer shows for this long
  void lightByFire(uint8 lastRoomColour = 159);                  // these colours and the actor's flicker

private:
  void curtain(bool opening);

  Common::Array<byte> _unflickeredPalette;
  TimedAnimationChannel _fireClock{100};
  uint8 _lastRoomColour = 0, _fireDim = 0;
  bool _skipped = false;
};

using VignettePtr = std::unique_ptr<DemoMontageScene>;
using VignetteFactory = VignettePtr(KestravelEngine &);
VignetteFactory createVignette3090, createVignette2080, createVignette3100, createVignette2060, createVignette1080,
    createVignette2010, createVignette5030, createVignette7010, createVignette6070, createVignette4070;

// In the order they play.
inline constexpr VignetteFactory *kDemoMontage[] = {
    createVignette3090, createVignette2080, createVignette3100, createVignette2060, createVignette1080,
    createVignette2010, createVignette5030, createVignette7010, createVignette6070, createVignette4070};

}  // namespace Kestravel
