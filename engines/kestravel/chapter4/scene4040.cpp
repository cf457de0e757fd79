// The top of the stairway, between the dungeon and the ledge, with the lamp.
#include <algorithm>

#include "chapter4/castle.h"
#include "host/common/log.h"
#include "scene/playable_scene.h"

namespace Kestravel {
namespace {

// The figure in the background creeps to and fro among its first frames, and now and then runs off past the last.
class Prowler {
public:
  uint8 tick(Common::RandomSource &random);  // the frame to show

private:
  // The figure rests, then creeps one way for a random number of steps. Going forwards past the
  // turning point it either turns back or runs off; once away, it waits for a chance to start
  // again from the first frame.
  enum Mode : uint8 { kResting, kForwards, kBackwards, kRunningOff, kAway };
  // Frames 0 to 13 are for creeping, the run goes on from there to 24, and 25 is shown for a
  // single tick when the figure returns.
  static constexpr uint8 kTurningPoint = 13, kOutOfSight = 24, kComingBack = 25;

  void creepForwards(Common::RandomSource &random);
  void creepBackwards();
  void finishStride(int direction);

  Mode _mode = kResting;
  uint8 _frame = 0, _stepsLeft = 0;
};

// What tells one flight from the other, so that walkStairs and playStairs serve both. Footsteps
// and lightChangesAt are frames of the clip; light is the palette chunk in force at the end of the
// flight.
struct Stairs {
  uint8 clip;
  std::array<uint8, 10> footsteps;
  uint8 lightChangesAt, light;
};

// Besides the usual hotspots, the room runs two things by hand. The background figure is moved by
// the loop, which asks Prowler for a frame at each tick and puts it on a layer. The stairs are a
// clip that stands in for actor and foreground while _stairs holds a value: walkStairs loads and
// checks it, playStairs plays it, and lightClip swaps the actor's colours on the way.
struct Scene4040 final : PlayableScene {
  explicit Scene4040(KestravelEngine &engine);

  void buildLook(SceneLook &look) override;
  void advanceCustomGameplayLoop(uint32 ms) override;
  void drawCustomActorForegroundComposite() override;

  void comeUpStairs();
  void goDownStairs();
  bool walkStairs(const Stairs &stairs, bool fadesIn);
  bool playStairs(const Stairs &stairs, uint8 lastFrame, bool fadesIn);
  void lightClip(uint8 paletteChunk);
  void takeLamp();

  Prowler _prowler;
  TimedAnimationChannel _prowlerClock{75};
  // Emptied again after the way up, but left filled after the way down, so the last frame is still
  // drawn while the scene is left.
  std::optional<ClipOverlay> _stairs;  // while he is on them
};

constexpr uint8 kProwlerLayer = 0, kLampSpot = 8;
constexpr uint8 kLightBelow = 11, kLightAbove = 12;  // palette chunks
constexpr uint8 kStairFrames = 62;

// The light changes near the upper end either way: at frame 53 of 62 going up, at frame 8 going
// down.
constexpr Stairs kUpstairs = {10, {3, 9, 15, 21, 27, 33, 39, 46, 52, 58}, 53, kLightAbove};
constexpr Stairs kDownstairs = {9, {3, 9, 15, 23, 29, 35, 41, 47, 53, 59}, 8, kLightBelow};

// The figure's layer has no loop time because its frames are set from outside. Its 26 frames match
// Prowler, whose highest is 25.
constexpr SceneLayerSpec kLayers[] = {{.chunk = 13, .frames = 26}, {.chunk = 8, .frames = 26, .loopMillis = 75}};

constexpr SceneEntry kEntries[] = {
    {.state = kStairwayFromDungeon, .from = {402, 369, kRight}, .then = script<&Scene4040::comeUpStairs>()},
    {.state = kStairwayFromLedge, .from = {650, 296, kUpRight}, .to = {587, 330}, .fadesIn = true},
};

constexpr ForegroundPiece kForeground[] = {
    {.chunk = 6, .level = ForegroundPiece::kOverActorOnly, .maxY = 392},
    {.chunk = 5, .level = ForegroundPiece::kOverActorOnly},
    {.chunk = 7, .level = ForegroundPiece::kOverActorOnly},
};

constexpr AmbientSound kAmbientSounds[] = {nightBed(0, 10), nightNoises(1, 5, 50, 5)};

// clang-format off
constexpr SceneAction kActions[] = {
    leavesTo(301, kLedge),
    says(302, 1),
    runs<&Scene4040::goDownStairs>(303),
    saysEach(304, 309, 2),
    runs<&Scene4040::takeLamp>(310),
    says(311, 9),
};
// clang-format on

PlayableSceneConfig scene4040Config() {
  return {
      .sceneId = 4040,
      .layout = {5, 5, 15},
      .viewport = {104, 104, 184},
      .startPose = {402, 369, kRight},
      .walkableRegions = regionsUpTo(20),
      .presentsPreview = false,
      .layers = kLayers,
      .entries = kEntries,
      .actions = kActions,
      .foreground = kForeground,
      .walkArea = {.minX = 282},
      .ambientSounds = kAmbientSounds,
      .exit = {.fadeToBlack = true},
  };
}

Scene4040::Scene4040(KestravelEngine &engine) : PlayableScene(engine, scene4040Config()) {}

void Scene4040::buildLook(SceneLook &look) {
  look.colour(251, {0, 17, 0});
  if (flag(kLampTaken)) look.removeItem(kLampSpot).patch(15);
}

void Scene4040::advanceCustomGameplayLoop(uint32 ms) {
  // One step of the figure for each 75 ms that has passed, so its pace does not depend on how
  // often the loop runs.
  for (unsigned ticks = _prowlerClock.consumeFrames(ms); ticks > 0; --ticks)
    layers().setLayerFrame(kProwlerLayer, _prowler.tick(randomSource()));
}

void Scene4040::drawCustomActorForegroundComposite() {
  if (_stairs) return _stairs->draw();
  PlayableScene::drawCustomActorForegroundComposite();
}

// ---- The stairs

void Scene4040::comeUpStairs() {
  // The clip begins at the foot of the stairs, so the lower light must be set before the first
  // frame is seen.
  lightClip(kLightBelow);
  // When the clip is missing, playStairs and the fade inside it have not run, and the room would
  // stay black.
  if (!walkStairs(kUpstairs, true)) sequence().fadeFromBlack();
  // From here on the normal foreground is drawn again, in time for the remark.
  _stairs.reset();
  sayOnce(kStairwaySeen, cue(0));
}

void Scene4040::goDownStairs() {
  if (!walkStairs(kDownstairs, false)) return;
  // The hiding is kept past this statement; otherwise he would stand at the top of the stairs
  // while the clip shows him gone down.
  HiddenActor(*this).keep();
  leaveTo(kDungeonFromStairway);
}

// The clip's last frame stays in the picture.
bool Scene4040::walkStairs(const Stairs &stairs, bool fadesIn) {
  if (!resources().hasChunk(stairs.clip)) {
    warning("%s stair clip chunk %u is unavailable", debugName().c_str(), stairs.clip);
    return false;
  }

  const uint8 intact = _stairs.emplace(*this, stairs.clip, kStairFrames).intactFrames();
  // Play runs from frame 1 to the last good one, so it takes at least two. With 40 good frames it
  // goes up to 39; if it is watched to there, the warning below follows and the clip is dropped. A
  // skipped clip counts as done, damaged or not.
  const bool skipped = intact > 1 && !playStairs(stairs, intact - 1, fadesIn);
  if (skipped || intact == kStairFrames) return true;

  warning("%s failed to decode stair clip chunk %u frame %u", debugName().c_str(), stairs.clip, intact);
  _stairs.reset();
  return false;
}

// False when it was skipped.
bool Scene4040::playStairs(const Stairs &stairs, uint8 lastFrame, bool fadesIn) {
  AnimationFrameRange frames(1, lastFrame, 75);
  frames.noFinalFrameDelay();
  // Cues beyond the last good frame are left out. With lastFrame 39 on the way up, the change of
  // light at 53 and the footsteps at 46, 52 and 58 are not scheduled.
  if (stairs.lightChangesAt <= lastFrame) frames.callAt(stairs.lightChangesAt, [&] { lightClip(stairs.light); });
  for (const uint8 frame : stairs.footsteps)
    if (frame <= lastFrame) frames.residentSoundAt(frame, 1);

  const HiddenActor inTheClip(*this);
  const StillView still(*this);
  // The fade waits until the clip is in place and the actor hidden, so the room does not appear
  // with him standing in it.
  if (fadesIn) sequence().fadeFromBlack();
  const bool watched = playAnimationFrames(*_stairs, frames);
  // A skip must leave what a full viewing leaves: the last frame, and the light of the far end,
  // whose cue may not have been reached.
  if (!watched) {
    _stairs->setFrame(lastFrame);
    lightClip(stairs.light);
  }
  // Keys pressed during the clip, the skip among them, should not act on what follows.
  keys().clear();
  return watched;
}

// In the clips he has colours of their own, one set for each end of the stairs.
void Scene4040::lightClip(uint8 paletteChunk) {
  // Three bytes a colour: 25 colours make 75 bytes, starting at the first of the actor's. The rest
  // of the palette stays the room's.
  constexpr size_t kOffset = 3 * SceneSurfaceState::kFirstActorColour, kBytes = 3 * 25;
  const std::span<const byte> palette = resources().chunk(paletteChunk);
  if (palette.empty()) return;
  // The copy needs the whole stretch, so a short chunk is reported and the colours stay as they
  // are.
  if (palette.size() < kOffset + kBytes)
    return warning("%s actor palette chunk %u is truncated", debugName().c_str(), paletteChunk);

  std::ranges::copy(palette.subspan(kOffset, kBytes), surfaces().palette().begin() + kOffset);
}

// ---- The lamp. The Spanish demo has the cord in its place, which it could not get otherwise.

void Scene4040::takeLamp() {
  say(8);
  if (flag(kLampTaken)) return;

  const bool cord = isSpanishDemo(engine());
  ActionOverlaySpec taking(14, 9, 75);
  if (cord) taking.holdFirstFrame();
  // Set before buildLook runs again below, because that is where the flag takes away the lamp's
  // spot and keeps the patch in the picture.
  setFlag(kLampTaken);
  runActorReplacement(taking.noFinalFrameDelay().patchAt(cord ? 4 : 3));
  applySceneStateToHotspotsAndPatches();
  giveItem(cord ? DuzItem::kCord : DuzItem::kLamp);
}

// ---- The figure in the background

uint8 Prowler::tick(Common::RandomSource &random) {
  switch (_mode) {
  case kResting:
    // The upper bound is included, so the chance is one in 15 at each tick. The direction is then
    // even odds, and the stride 0 to 9 steps.
    if (random.getRandomNumber(14) != 0) break;
    _mode = random.getRandomNumber(1) ? kBackwards : kForwards;
    _stepsLeft = random.getRandomNumber(9);
    break;
  case kForwards: creepForwards(random); break;
  case kBackwards: creepBackwards(); break;
  case kRunningOff:
    // The run is not counted in steps: it goes on a frame a tick to 24, and the tick after that
    // makes the figure away.
    if (_frame < kOutOfSight)
      ++_frame;
    else
      _mode = kAway;
    break;
  case kAway:
    if (random.getRandomNumber(19) != 0) break;
    _mode = kForwards;
    _stepsLeft = random.getRandomNumber(14);
    // Shown for this one tick; creepForwards then replaces it with frame 0 without spending a
    // step.
    _frame = kComingBack;
    break;
  }
  return _frame;
}

void Prowler::creepForwards(Common::RandomSource &random) {
  if (_frame == kComingBack) {
    _frame = 0;
    return;
  }
  if (_stepsLeft > 0) {
    // Creeping gets as far as frame 14, one past the turning point, and there the figure decides.
    // Backwards puts it on 13, running off takes it on to 15.
    if (_frame > kTurningPoint) _mode = random.getRandomNumber(1) ? kRunningOff : kBackwards;
    _frame = _mode == kBackwards ? kTurningPoint : _frame + 1;
    --_stepsLeft;
  }
  // A run must not be cut short by the steps running out, so it skips the end of the stride.
  if (_mode != kRunningOff) finishStride(1);
}

void Prowler::creepBackwards() {
  if (_stepsLeft > 0) {
    // At frame 0 there is no way back, so the figure turns and spends the step on going to frame
    // 1.
    if (_frame == 0) _mode = kForwards;
    _frame = _frame == 0 ? 1 : _frame - 1;
    --_stepsLeft;
  }
  finishStride(-1);
}

void Prowler::finishStride(int direction) {
  // Frames on which the figure may not stop. If its steps run out on 6 going forwards, it moves to
  // 7 and comes to rest at the next tick. No two of them are neighbours, so one extra frame is
  // enough; the search needs them in ascending order.
  static constexpr uint8 kInMidStride[] = {1, 3, 6, 8, 11, 13};

  if (_stepsLeft > 0) return;
  if (std::ranges::binary_search(kInMidStride, _frame))
    _frame += direction;
  else
    _mode = kResting;
}

}  // namespace

std::unique_ptr<GameScene> createScene4040(KestravelEngine &engine) { return std::make_unique<Scene4040>(engine); }

}  // namespace Kestravel
