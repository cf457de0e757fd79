// The base of the first game's scenes that are only watched: the opening, cutscenes, title cards and credits.
#pragma once

#include "core/engine.h"
#include "core/scene_registry.h"
#include "interface/slice_clock.h"
#include "resources/scene_text_store.h"
#include "scene/animation/animation_player.h"
#include "scene/animation/skip_keys.h"
#include "scene/picture/palette_effects.h"
#include "scene/picture/scene_resources.h"
#include "scene/presentation/presentation_screen.h"
#include "scene/scene_effects.h"
#include "scene/speech/spoken_record.h"
#include "sound/sound_bank_player.h"

namespace Kestravel {

struct PresentationArchive {
  const char *file;
  uint8 lastChunk;                      // chunks 0 to this one must exist
  int8 picture = -1, palette = -1;      // into both framebuffers, and into basePalette()
  uint8 firstArena = 0, lastArena = 0;  // 0: no arena
};

// A strip-sprite chunk of the arena with its frame count and its map from positions to frames.
struct StripSprite {
  constexpr StripSprite(uint8 chunk, uint16 frames, std::span<const uint8> map = {})
      : chunk(chunk), frames(frames), map(map) {}
  constexpr uint8 frameAt(uint8 position) const { return position < map.size() ? map[position] : position; }

  uint8 chunk;
  uint16 frames;
  std::span<const uint8> map;
};

// A scene draws into its framebuffer, 1024 pixels wide, and presents a window of it. The saved framebuffer is what
// lies under its sprites.
//
// Enter or Space end the step that is running. Escape or a quit end the scene: every later step returns at once and
// shows nothing, so a script needs no tests between its steps. Only a loop of its own must ask `interrupted`.
class PresentationScene : public GameScene, public SceneAnimationPlayerDelegate {
public:
  using Tick = std::function<void(uint32 ms)>;  // moves and draws what lives during a wait; the frame is then presented

  //   for (TimedPresentationLoop loop(*this); !done() && loop.beginFrame();) move(loop.finishFrame());
  class TimedPresentationLoop {
  public:
    explicit TimedPresentationLoop(PresentationScene &scene, uint32 millis = UINT32_MAX, bool skippable = true)
        : _scene(scene), _millis(millis), _skippable(skippable) {}

    bool beginFrame();     // false when the time is over or the loop is cut short
    uint32 finishFrame();  // sleeps one slice; the time since the last one
    uint32 elapsed() const { return _clock.elapsed(); }
    bool cutShort() const { return _keyPressed || _scene.interrupted(); }

  private:
    PresentationScene &_scene;
    SliceClock _clock;
    uint32 _millis;
    bool _skippable, _keyPressed = false;
  };

  PresentationScene(KestravelEngine &engine, const char *debugName, uint32 framebufferSize = kSceneBytes,
                    uint32 savedFramebufferSize = kSceneBytes);

  // ---- Hooks

  virtual bool pollEvents(bool skippable);  // true when an event ends the wait
  bool pollAnyKey();                        // for an override: all keys count, and clicks
  virtual void stopAudio();                 // on Escape, on a quit and at the end; an override calls this one too
  virtual FrameOverlays frameOverlays() { return {_voice.subtitle()}; }
  void presentAnimationFrame() override { presentFrame(); }  // a scene with layers composes them first
  bool waitForAnimationFrame(uint32 ms, bool skippable) override { return delay(ms, skippable); }

  // ---- Beginning and end

  bool loadArchive(const PresentationArchive &archive);  // false after a warning; the palette stays black
  bool loadTextStage(unsigned stage) { return _text.loadStage(kTextArchive, _debugName, stage); }
  bool interrupted() const { return _keys.escaped() || _engine.shouldUnwind(); }
  bool endInBlack();           // and in silence, but for the engine's intro music; true, for `play` to return
  bool leaveTo(uint16 state);  // the same, and the next state unless the player quits

  // ---- Waits. True when they were cut short, by Enter too.

  bool delay(uint32 ms, bool skippable = true);
  bool animateFor(uint32 ms, const Tick &onTick);

  // ---- Steps. Enter jumps to their end; false when the scene is interrupted.

  bool playSprite(const StripSprite &sprite, const AnimationFrameRange &range);
  bool playAnimationFrames(unsigned layer, const AnimationFrameRange &range);
  bool playAnimationFrames(const SceneAnimationPlayer::FrameTarget &show, const AnimationFrameRange &range);
  bool speakCue(SceneSpeechCue cue, const SubtitleStyle &style, const Tick &onTick = {});  // Enter ends one row
  bool fade(PaletteFade fade, uint32 stepMillis);
  bool fadeInSlowly() { return fade(PaletteFade(PaletteFade::kFromBlack, _basePalette, 1), kSlowFadeMillis); }
  bool fadeOutSlowly() { return fade(PaletteFade(PaletteFade::kToBlack, _basePalette, 1), kSlowFadeMillis); }
  bool revealPicture(uint32 ringMillis = kCurtainRingMillis);  // the framebuffer, out of black, in the base palette
  bool hidePicture(uint32 ringMillis = kCurtainRingMillis);
  bool finishSound();  // lets that of the main channel end, for half a second at most

  // Returns at once. With a second voice, shown by `frameOverlays`, two can speak together.
  void startRow(SpokenRecord &voice, SceneSpeechCue cue, uint8 row, const SubtitleStyle &style);

  // ---- Drawing. Nothing is seen before the next `presentFrame`; a chunk that is not in the arena draws nothing.

  void clearPicture() { framebuffer().clear(); }
  void savePicture() { _picture.save(); }                   // the framebuffer becomes what lies under the sprites
  void restorePicture() { _picture.restore(); }             // and back
  void restore(const StripSprite &sprite, uint8 position);  // the saved picture, in the box of this frame
  void draw(const StripSprite &sprite, uint8 position, int rowsLower = 0);
  void redraw(const StripSprite &sprite, uint8 position);  // both
  void drawBlocks(uint8 chunk, int rowsLower = 0);
  void drawClipFrameDelta(uint8 chunk, uint16 frames, uint16 frame);
  void drawResourceSpriteLayer(const ResourceSpriteLayer &layer);
  void drawLayerStack(SceneAnimationStratum stratum);

  void setPalette(std::span<const uint8> palette);  // missing colours are black
  void setColour(uint8 index, Rgb6 colour) { setPaletteColour(_palette, index, colour); }
  void setView(Common::Point corner) { _view = corner; }
  void presentFrame();
  void invalidatePresentationPalette() { _screen.invalidatePalette(); }  // after the main menu

  // ---- The parts

  KestravelEngine &engine() const { return _engine; }
  const char *debugName() const { return _debugName; }
  Common::RandomSource &randomSource() { return _random; }
  bool oneIn(unsigned n) { return _random.getRandomNumber(n - 1) == 0; }
  SceneResources &resources() { return _resources; }
  SceneTextStore &text() { return _text; }
  std::span<uint8> palette() { return _palette; }
  std::span<uint8> basePalette() { return _basePalette; }
  PresentationPicture &picture() { return _picture; }
  IndexedSurfaceBuffer &framebuffer() { return _picture.paintByHand(); }  // these two cost a whole frame
  IndexedSurfaceBuffer &savedFramebuffer() { return _picture.paintSavedByHand(); }
  Common::Point view() const { return _view; }
  SceneLayerStack &layers() { return _layers; }
  RealtimeAnimationTracks &tracks() { return _tracks; }
  SpokenRecord &voice() { return _voice; }
  MusicPlayer &music() { return _music; }                 // the scene's own: it ends with the scene
  SoundBank0Player &sound(uint8 channel = kMainChannel);  // or 0 to 2
  void setSoundBank(const Common::Path &bank);            // "RESOURCE.S09" at first
  void stopSounds();

private:
  static constexpr uint32 kSlowFadeMillis = 10;
  using CurtainRun = std::function<void(int row, int x, int length)>;

  bool animationPlaybackShouldStop() const override { return interrupted(); }
  bool consumeAnimationFastForwardRequest() override { return !interrupted(); }
  void handleAnimationFrameEvent(const AnimationFrameEvent &event, unsigned position, bool seen) override;

  void animate(uint32 ms, const Tick &onTick);
  void speakRow(SceneSpeechCue cue, uint8 row, const SubtitleStyle &style, const Tick &onTick);
  bool runCurtain(int inset, int step, uint32 ringMillis, const CurtainRun &paint);

  KestravelEngine &_engine;
  const char *_debugName;
  Common::RandomSource _random;
  SceneResources _resources;
  SceneTextStore _text;

  std::array<uint8, kPaletteBytes> _palette{}, _basePalette{};
  PresentationPicture _picture;
  Common::Point _view;
  PresentationScreen _screen;

  SceneLayerStack _layers{_debugName};
  RealtimeAnimationTracks _tracks{_layers};
  SceneAnimationPlayer _player{*this, _debugName};
  SkipKeys _keys;

  SpokenRecord _voice;
  MusicPlayer _music;
  std::array<SoundBank0Player, 4> _sounds;
};

}  // namespace Kestravel
