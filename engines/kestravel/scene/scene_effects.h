// Curtains, clips, and the guards with which a script changes the rules of its room for a while.
#pragma once

#include <functional>
#include <optional>
#include <span>

#include "host/common/types.h"
#include "scene/picture/scene_view.h"

namespace Kestravel {

class PlayableScene;

constexpr int kCurtainRing = 20, kInnermostCurtainInset = 220;
constexpr uint32 kCurtainRingMillis = 15;
constexpr uint32 kLongestSoundWait = 500;  // before a scene is left

// The runs of the ring between `inset` and `inset + thickness` of a 640 x 480 view.
void forEachCurtainRun(int inset, int thickness, const std::function<void(int row, int x, int length)> &run);

class SceneGuard {
public:
  SceneGuard(const SceneGuard &) = delete;
  SceneGuard &operator=(const SceneGuard &) = delete;

protected:
  explicit SceneGuard(PlayableScene &scene) : _scene(scene) {}
  PlayableScene &_scene;
};

class HiddenActor : SceneGuard {
public:
  explicit HiddenActor(PlayableScene &scene);
  ~HiddenActor();
  void keep() { _hiddenAfter = true; }  // the scene ends with him hidden

private:
  bool _hiddenAfter;
};

// All is floor of region 1, for a scripted walk; a look applied meanwhile leaves it so.
class OpenFloor : SceneGuard {
public:
  explicit OpenFloor(PlayableScene &scene);
  ~OpenFloor();
};

// The view does not follow the actor.
class StillView : SceneGuard {
public:
  explicit StillView(PlayableScene &scene);
  ~StillView();

private:
  SceneView _view;
};

// Waits present the picture as it stands and do not compose the room, and the view stands still.
class HeldPicture : SceneGuard {
public:
  explicit HeldPicture(PlayableScene &scene);
  ~HeldPicture();

private:
  StillView _still;
  bool _wasHeld;
};

// A held picture with a palette of its own. The next wait or curtain after it shows the room as it was.
class FullscreenTakeover : SceneGuard {
public:
  explicit FullscreenTakeover(PlayableScene &scene);
  ~FullscreenTakeover();

private:
  std::optional<HeldPicture> _held;
  Common::Array<byte> _palette;
};

// A delta clip in place of the background.
struct SceneClip {
  struct Hold {
    uint16 beforeFrame, millis;  // the frame before it stays this long, in place of one frame time
  };
  uint8 chunk;  // read when needed; a missing chunk plays nothing
  uint16 frames, millis = 75;
  bool fadesIn = false, skippable = true;
  std::span<const uint8> layersUnder = {}, layersOver = {};  // live layers below or above the current frame
  std::span<const Hold> holds = {};
  std::function<void(uint16 step)> onStep = {};  // every `millis` from the start, holds included
  const char *name = nullptr;                    // only a clip with a name ends at a damaged frame, and warns of it
};

// A delta clip over the living room.
class ClipOverlay {
public:
  ClipOverlay(PlayableScene &scene, uint8 chunk, uint16 frames) : _scene(scene), _chunk(chunk), _frames(frames) {}

  void setFrame(uint8 frame) { _frame = frame; }  // a target for playAnimationFrames
  void draw();                                    // frames 0 to the current one, from a composite hook
  uint16 intactFrames() const;                    // those before the first damaged one

private:
  PlayableScene &_scene;
  uint8 _chunk;
  uint16 _frames;
  uint8 _frame = 0;
};

}  // namespace Kestravel
