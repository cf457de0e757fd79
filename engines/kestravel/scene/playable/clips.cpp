// Clips: films of delta frames or of whole ones, played while the room lives on behind them.
#include "graphics/block_list.h"
#include "graphics/delta_clip.h"
#include "graphics/palette.h"
#include "host/common/log.h"
#include "interface/slice_clock.h"
#include "scene/playable_scene.h"

namespace Kestravel {
namespace {

// Keeps a clip to its pace. After a skip key, time no longer passes.
class ClipClock {
public:
  explicit ClipClock(PlayableScene &scene) : _scene(scene) {}

  // `draw` is called again and again, for what moves around the frame.
  void show(uint32 ms, const std::function<void()> &draw, bool skippable = true) {
    // The wait is cut into slices of at most 25 ms, so that `draw` runs again between them. A
    // frame of 60 ms is waited for as 25, 25 and 10 ms if each slice takes just its time.
    constexpr uint32 kRedrawMillis = 25;
    SliceClock clock;
    // `_due` and `_now` carry over from call to call, so an overrun is taken from the next frame:
    // if the first of two 100 ms frames ends at 110, the second is held until 200, which leaves it
    // 90 ms.
    for (_due += ms; _now < _due && !_skipped; _now += clock.lap()) {
      draw();
      _skipped = _scene.waitSceneMillis(std::min(_due - _now, kRedrawMillis), skippable);
    }
  }

  // Shows the last frame of a skipped clip.
  bool finish(const std::function<void()> &draw) {
    if (_scene.animationPlaybackShouldStop()) return false;
    // The key that skipped the clip must not stay pending, or the next line of speech would take
    // it as a request to advance.
    _scene.keys().consumeStepAdvanceRequest();
    draw();
    _scene.presentFrame();
    return true;
  }

  uint32 now() const { return _now; }

private:
  PlayableScene &_scene;
  uint32 _now = 0, _due = 0;
  bool _skipped = false;
};

// The frames gather on a picture of their own, which starts as the room's background.
class DeltaClipPlayer {
public:
  explicit DeltaClipPlayer(PlayableScene &scene) : _scene(scene), _clock(scene) {
    _gathered.surface().copyFrom(scene.surfaces().background(), 0, 0, kWholeScene);
  }
  ~DeltaClipPlayer() { drawList().leaveList(); }  // the last frame outlives `_gathered`

  // False when the chunk is empty, a frame of a named clip does not decode, or playback has to
  // stop. A skipped clip still ends in true.
  bool play(const SceneClip &clip) {
    const std::span<const byte> data = _scene.resources().fetchChunk(clip.chunk);
    if (data.empty()) return false;

    // A second clip may run on the same player and clock, so its steps are counted from the time
    // it starts, not from zero.
    const uint32 start = _clock.now();
    uint16 frame = 0, step = 0;
    const auto draw = [&] { drawFrame(clip, data, frame); };
    const auto drawAndStep = [&] {
      // Steps follow `clip.millis` even while a hold keeps one frame longer, and a late draw
      // catches up: at 250 ms into a clip of 100 ms steps, with step 1 next, steps 1 and 2 both
      // run. They run before the draw, so that it shows their effect.
      for (; clip.onStep && start + step * clip.millis <= _clock.now(); ++step) clip.onStep(step);
      draw();
    };
    // After a skip the loop still decodes each remaining frame, since every delta builds on the
    // picture left by those before it; just the waiting falls away.
    for (uint16 next = 0; next < clip.frames && !_scene.animationPlaybackShouldStop(); ++next) {
      frame = next;
      Common::Rect touched;
      const bool intact = drawResourceDeltaClipFrame(data, clip.frames, frame, _gathered.surface(), &touched);
      // The list holds the same surface and the same rectangle for every frame, so it has to be
      // told which pixels have changed. This comes before the check below, as a broken frame may
      // have been painted in part.
      drawList().noteChangedCutout(touched);
      // A clip without a name plays on over a broken frame, with whatever has gathered so far.
      if (!intact && clip.name) {
        warning("%s failed to decode %s chunk %u frame %u", _scene.debugName().c_str(), clip.name, clip.chunk, frame);
        return false;
      }
      if (frame == 0 && clip.fadesIn) {
        draw();
        _scene.fadePaletteFromBlack();
      }
      // A hold replaces the usual time of the frame before the one it names: `beforeFrame` 5
      // matches when `frame` is 4.
      const auto hold = std::ranges::find(clip.holds, frame + 1, &SceneClip::Hold::beforeFrame);
      _clock.show(hold == clip.holds.end() ? clip.millis : hold->millis, drawAndStep, clip.skippable);
    }
    return _clock.finish(draw);
  }

private:
  DrawList &drawList() { return _scene.surfaces().drawList(); }

  void drawFrame(const SceneClip &clip, std::span<const byte> data, uint16 frame) {
    drawList().begin();
    drawList().add(DrawList::Cutout{&_gathered.surface(), kWholeScene});
    _scene.drawCustomBackgroundComposite();
    for (uint8 layer : clip.layersUnder) _scene.drawSceneLayer(layer);
    // `_gathered` already contains this frame, but the layers under it have just covered it. Its
    // own delta, the range from `frame` to `frame`, is therefore laid over them once more.
    if (!clip.layersUnder.empty()) drawList().add(DrawList::ClipFrames{data, clip.frames, frame, frame});
    for (uint8 layer : clip.layersOver) _scene.drawSceneLayer(layer);
  }

  PlayableScene &_scene;
  ClipClock _clock;
  IndexedSurfaceBuffer _gathered{kSceneBytes};
};

}  // namespace

// Both clips share one player, so the second gathers on the last picture of the first. It plays
// even if the first failed, but the result is then false. `held` is declared before `player` and
// so is released after it, when the draw list has already left the player's surface.
bool PlayableScene::playSceneClip(const SceneClip &clip, const SceneClip *next) {
  if (animationPlaybackShouldStop()) return false;
  const HeldPicture held(*this);
  DeltaClipPlayer player(*this);
  const bool played = player.play(clip);
  return (!next || player.play(*next)) && played;
}

// `frames` must be at least 1, because the closing draw shows frame `frames - 1`.
bool PlayableScene::playStripClip(uint8 chunk, uint16 frames, uint32 millis) {
  if (animationPlaybackShouldStop() || resources().fetchChunk(chunk).empty()) return false;
  const HeldPicture held(*this);
  ClipClock clock(*this);
  const auto draw = [&](uint16 frame) {
    surfaces().drawList().begin();
    drawLayerStack(SceneAnimationStratum::kBackground);
    drawSprite(chunk, frames, frame);
  };
  for (uint16 frame = 0; frame < frames; ++frame) clock.show(millis, [&] { draw(frame); });
  return clock.finish([&] { draw(frames - 1); });
}

bool PlayableScene::playFullscreenDeltaAnimation(uint8 firstFrameChunk, uint8 paletteChunk, uint8 clipChunk,
                                                 uint16 frames, uint32 millis) {
  if (animationPlaybackShouldStop()) return false;
  const std::span<const byte> firstFrame = resources().fetchChunk(firstFrameChunk);
  const std::span<const byte> palette = resources().fetchChunk(paletteChunk), clip = resources().fetchChunk(clipChunk);
  // The clip needs at least four bytes for each frame: with 10 frames, 40 bytes pass, while 39
  // give 39 / 4 = 9 and are refused.
  if (palette.size() != kPaletteBytes || clip.size() / 4 < frames) {
    warning("%s fullscreen delta animation has invalid resources", debugName().c_str());
    return false;
  }

  const FullscreenTakeover takeover(*this);
  _view.fixAt(0);
  surfaces().palette().assign(palette.begin(), palette.end());
  // Cleared first, so that nothing of the room remains where the blocks of the first frame leave
  // gaps.
  surfaces().paintScene().fillRect(kWholeScene, 0);
  drawResourceBlockList(firstFrame, surfaces().paintScene());
  for (uint16 frame = 0; frame < frames; ++frame) {
    if (!surfaces().drawList().paintClipFrame(clip, frames, frame)) {
      warning("%s failed to decode fullscreen delta frame %u", debugName().c_str(), frame);
      return false;
    }
    // No key skips this animation, so a wait that reports an interruption ends it as not played.
    if (waitSceneMillis(millis, false)) return false;
  }
  return true;
}

void ClipOverlay::draw() {
  SceneResources &resources = _scene.resources();
  resources.fetchChunk(_chunk);
  // An overlay has no gathered picture to build on, so it asks for all deltas from frame 0 up to
  // the current one.
  _scene.surfaces().drawList().add(DrawList::ClipFrames{resources.clip(_chunk, _frames, _frame), _frames, 0, _frame});
}

// Counts the frames before the first that fails to decode: if frame 3 is broken, the result is 3,
// for frames 0 to 2.
uint16 ClipOverlay::intactFrames() const {
  const std::span<const byte> clip = _scene.resources().fetchChunk(_chunk);
  // The pixels are thrown away and just the decoder's verdict counts, so a surface one pixel wide
  // will do.
  Graphics::ManagedSurface scratch(1, kSceneHeight, Graphics::PixelFormat::createFormatCLUT8());
  uint16 frame = 0;
  while (frame < _frames && drawResourceDeltaClipFrame(clip, _frames, frame, scratch)) ++frame;
  return frame;
}

}  // namespace Kestravel
