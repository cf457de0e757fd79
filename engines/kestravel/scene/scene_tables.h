// The rows that a playable scene's constant tables are written in.
#pragma once

#include <array>
#include <span>

#include "core/story_flags.h"
#include "host/common/constant_name.h"
#include "host/common/types.h"
#include "interface/verbs.h"

namespace Kestravel {

class PlayableScene;

// ---- Small types

enum Facing : uint8 { kUp, kUpRight, kRight, kDown, kLeft, kUpLeft, kKeepFacing = 255 };

// What the actor does before an action. kWalksOn stays in mid-stride, as for leaving through a door.
enum Movement : uint8 { kTurnsOnly, kWalksAndTurns, kWalksOnly, kWalksOn };

struct SceneActorPose {
  int16 x = 0, y = 0;
  uint8 facing = kRight;
  bool operator==(const SceneActorPose &) const = default;
};

// At the place of a point or of another pose.
constexpr SceneActorPose poseAt(const auto &place, uint8 facing) { return {place.x, place.y, facing}; }

struct Rgb6 {
  uint8 red = 0, green = 0, blue = 0;
  bool operator==(const Rgb6 &) const = default;
};

// Bit r is walk region r. Region 0 is never floor, but an actor can stand in it: doorways, the picture's edge.
using RegionSet = uint32;
constexpr RegionSet regions(auto... region) { return ((1u << region) | ...); }
constexpr RegionSet regionsUpTo(int last) { return (2u << last) - 2; }
constexpr RegionSet regionsBut(auto... region) { return ~regions(0, region...); }
constexpr bool hasRegion(RegionSet set, uint8 region) { return set >> (region < 31 ? region : 31) & 1; }

// A test of one story flag; {flag} means "is set", {} always holds.
struct When {
  StoryFlag flag = kNoFlag;
  uint8 least = 1, most = 255;
};
constexpr When clear(StoryFlag flag) { return {flag, 0, 0}; }
constexpr When is(StoryFlag flag, uint8 value) { return {flag, value, value}; }

// A member function of a scene, as a table can hold it: script<&Scene3020::arrive>(). Arguments follow the name.
using SceneScript = void (*)(PlayableScene &);
template <typename Scene, typename Result, typename... Parameters>
Scene scriptOwner(Result (Scene::*)(Parameters...));
template <auto Method, auto... kArguments>
constexpr SceneScript script() {
  return [](PlayableScene &scene) { (static_cast<decltype(scriptOwner(Method)) &>(scene).*Method)(kArguments...); };
}

// ---- What the actor says, takes and does

struct Remark {
  enum Kind : uint8 { kNothing, kCue, kStatic };
  Kind kind = kNothing;
  uint16 text = 0;
  uint8 variant = 0, choices = 1;  // says variant + (0 to choices - 1) at random
  bool restoredOnly = false;
};
constexpr Remark cue(uint16 text, uint8 variant = 0, uint8 choices = 1) {
  return {Remark::kCue, text, variant, choices};
}
constexpr Remark staticCue(uint16 text, uint8 variant = 0, uint8 choices = 1) {
  return {Remark::kStatic, text, variant, choices};
}
// Said only with the "restored_content" setting.
constexpr Remark restored(Remark remark) {
  remark.restoredOnly = true;
  return remark;
}

enum class Extra : uint8 { kNone, kHoldFirst, kLastFirst, kReturnToFirst };  // an overlay's one extra position

// An item changes hands while an overlay replaces the actor.
struct Pickup {
  StoryFlag flag = kNoFlag;
  uint8 value = 1;            // stored into flag; done when the flag holds it already
  uint8 changesAt = 255;      // overlay position where flag and look change; 255: after the overlay
  uint8 gives = 0, uses = 0;  // inventory items, 0 none; done when `gives` is held
  uint8 chunk = 0, frames = 0;
  std::span<const uint8> map = {};
  uint8 millis = 75;
  Extra extra = Extra::kNone;
  bool holdsLastFrame = true;
  Remark done = {}, before = {}, after = {};
};

inline constexpr uint16 kOnlyWalksHandler = 1;  // the actor goes to the item, and that is all

// What one handler number, or a run of them, does.
struct SceneAction {
  enum Kind : uint8 { kSays, kSaysFirst, kLeaves, kPicksUp, kRuns, kIgnores };
  uint16 first, last;
  Kind kind = kIgnores;
  Remark remark = {};  // handler first + n says cue text + n
  When when = {};      // variant + 1 while it holds
  uint16 state = 0;
  const Pickup *pickup = nullptr;
  SceneScript script = nullptr;
  std::array<std::string_view, 3> names = {};  // of the script and its arguments
};
constexpr SceneAction says(uint16 handler, Remark remark) { return {handler, handler, SceneAction::kSays, remark}; }
constexpr SceneAction says(uint16 handler, uint16 text) { return says(handler, cue(text)); }
constexpr SceneAction saysEach(uint16 first, uint16 last, uint16 text) {
  return {first, last, SceneAction::kSays, cue(text)};
}
// Variant 0, or 1 while the test holds.
constexpr SceneAction saysBy(uint16 handler, Remark remark, When when) {
  return {handler, handler, SceneAction::kSays, remark, when};
}
constexpr SceneAction saysBy(uint16 handler, uint16 text, When when) { return saysBy(handler, cue(text), when); }
// Variant 0 the first time, then 1; sets the flag and applies the look.
constexpr SceneAction saysFirst(uint16 handler, uint16 text, StoryFlag said) {
  return {handler, handler, SceneAction::kSaysFirst, cue(text), {said}};
}
constexpr SceneAction leavesTo(uint16 handler, uint16 state) {
  return {handler, handler, SceneAction::kLeaves, {}, {}, state};
}
constexpr SceneAction picksUp(uint16 handler, const Pickup &pickup) {
  return {handler, handler, SceneAction::kPicksUp, {}, {}, 0, &pickup};
}
constexpr SceneAction ignores(uint16 handler) { return {handler, handler}; }
template <auto Method, auto... kArguments>
constexpr SceneAction runs(uint16 handler) {
  return {.first = handler,
          .last = handler,
          .kind = SceneAction::kRuns,
          .script = script<Method, kArguments...>(),
          .names = {Common::constantName<Method>(), Common::constantName<kArguments>()...}};
}

// ---- Arriving

constexpr uint16 kAnyState = 0;

// How the actor arrives; the first row that fits counts.
struct SceneEntry {
  uint16 state = kAnyState;
  When when = {};
  uint8 sound = 0, music = 0;  // sample and cue, before the picture; 0 none
  SceneActorPose from;
  Common::Point to = {};           // {}: he stays where he is
  uint8 facing = kKeepFacing;      // after the walk
  bool fadesIn = false;            // black, fade, then the walk; goes with presentsPreview = false
  StoryFlag firstVisit = kNoFlag;  // while clear: says `remark`, then sets it
  Remark remark = cue(0);
  SceneScript then = nullptr;  // the rest of the arrival; without a walk or fade it shows the first picture itself

  constexpr bool walks() const { return to != Common::Point(); }
};

// ---- Figures: talking and idling

// The row's index is the speaker's number.
struct Speaker {
  Common::Point anchor;  // the lines end at this row, centred on this x; {}: above the layer's picture
  Rgb6 colour;           // {}: the actor's own
  uint8 layer = 255;     // layer that talks, 255 none
  uint8 restFrame = 0, frames = 5, millis = 75, volume = 100;  // talks with positions restFrame and up
  uint8 idleAfter = 0;                                         // state the layer's idle figure enters after a line
};

struct IdleChance {
  uint16 oneIn = 0;  // odds per tick
  uint8 next = 0;    // state entered
};

// A figure's behaviour while no script directs it.
struct IdleState {
  uint8 first, last;                          // positions, one a tick; equal: a rest; last < first: backwards
  uint8 next;                                 // after `last`: a chance, another run, or this state
  std::array<IdleChance, 4> chances = {};     // drawn in order on every tick at `last`
  uint8 loops = 1, moreLoops = 0;             // runs in a row: loops + (0 to moreLoops)
  uint16 millis = 0;                          // 0: the figure's own
  uint8 sound = 0, sounds = 1, volume = 100;  // sample sound + (0 to sounds - 1)
  uint8 channel = 255;                        // 255: a noise of its own, 0 to 2 an ambient channel
  uint8 soundAt = 0;                          // position that starts it, 0: on entering
  bool soundLoops = false;                    // until the state is left, in whatever way
  SceneScript entered = nullptr;
};

struct IdleFigure {
  uint8 layer;
  uint16 millis;
  std::span<const IdleState> states;  // starts in state 0
  When when = {};                     // of several rows for a layer the first that holds runs
};

// ---- Pictures

enum class SceneAnimationStratum : uint8 { kBackground, kForeground, kActorLevel, kTop };

struct SceneLayerSpec {
  SceneAnimationStratum stratum = SceneAnimationStratum::kBackground;
  uint8 chunk = 0;
  uint16 frames = 0;
  std::span<const uint8> map = {};
  bool visible = true;
  uint8 frame = 0;
  uint16 loopMillis = 0;  // not 0: a realtime track loops the layer, from `frame` on;
  When loopsWhen = {};    // it rests on `frame` while this does not hold
};

// A layer in front of the actor that waits until a script shows it.
constexpr SceneLayerSpec hiddenInFront(uint8 chunk, uint16 frames, std::span<const uint8> map = {}) {
  return {SceneAnimationStratum::kForeground, chunk, frames, map, false};
}

// A block list drawn over the actor.
struct ForegroundPiece {
  enum Level : uint8 { kOverActor, kOverActorOnly, kOverAll };
  uint8 chunk;
  Level level = kOverActor;                           // Only: not while an overlay replaces the actor
  int16 minX = 0, maxX = 1023, minY = 0, maxY = 479;  // where the actor's feet must be
  RegionSet inRegions = ~0u;
  When when = {};
};

inline constexpr uint16 kAlwaysInFront = 999;  // as a depth threshold: it hides the actor wherever he stands

// A depth threshold that follows the actor's region.
struct DepthRule {
  uint8 entry;
  RegionSet regions;
  uint16 inside, outside;
};

// Colours move up by one, the last becomes the first.
struct PaletteCycle {
  uint8 first = 0, last = 0;
  uint16 millis = 0;
};

// ---- Walking

// Where a click on the floor may lead.
struct WalkArea {
  int16 minX = 0, maxX = 1023, minY = 0, maxY = 479;
  int16 gapFrom = 0, gapTo = 0;   // x strictly between moves to the nearer end
  bool stopsAtAnyRegion = false;  // the search ends at a closed region too, and the click is lost
};

using StepTable = std::array<std::array<uint8, 12>, 6>;  // facing, cel
extern const StepTable kActorPathStepDeltaTableSet00, kActorPathStepDeltaTableSetB4, kActorPathStepDeltaTableSet87,
    kActorPathStepDeltaTableSet5A;

// What the rooms call them. Zuz's steps are also Duz's in some rooms; the short ones go with his small sprites.
inline constexpr const StepTable *kZuzsSteps = &kActorPathStepDeltaTableSet00;
inline constexpr const StepTable *kLongSteps = &kActorPathStepDeltaTableSetB4;
inline constexpr const StepTable *kShortSteps = &kActorPathStepDeltaTableSet87;
inline constexpr const StepTable *kShortestSteps = &kActorPathStepDeltaTableSet5A;

constexpr int16 kAnywhere = -1;

// Forces the facing of one stretch of a walk.
struct RouteRule {
  enum Stretch : uint8 { kCrossing, kLast };  // into the next region; the last one, to the target
  enum Heading : uint8 { kAnyWay, kLeftward, kRightward, kRightAndNotDown };
  Stretch stretch = kCrossing;
  uint8 from = 0, to = 0;  // regions, 0 any
  uint8 facing;
  const StepTable *steps = nullptr;  // lengths borrowed for this stretch: steps[stepsOf]
  uint8 stepsOf = 0;
  Heading heading = kAnyWay;
  Common::Point target = {kAnywhere, kAnywhere};  // kLast: the exact target
};

// What `routeRule` is asked.
struct RouteStretch {
  RouteRule::Stretch stretch;
  uint8 from, to;
  uint8 before;                 // the region crossed before `from`, 0 none
  Common::Point start, target;  // of the whole walk
  Common::Point here, end;      // of this stretch
};

// ---- Sound

// Samples of the chapters with doors.
inline constexpr uint8 kDoorOpensSound = 3, kDoorShutsSound = 4;

// The common profile is {}: random cues 11 to 15, no samples.
struct AmbientAudioProfile {
  enum Mode : uint8 { kSilent, kLoop, kRandom };
  Mode sound = kSilent;
  uint8 firstSample = 0, samples = 1, soundOneIn = 1, soundVolume = 100;
  Mode music = kRandom;  // kLoop: mainCue and a random cue take turns
  uint8 mainCue = 0, firstCue = 11, cues = 5, musicOneIn = 50, musicVolume = 100;
  std::span<const uint8> sampleVolumes = {};
  uint16 tickMillis = 250;
};

constexpr AmbientAudioProfile createLoopingAmbientAudioProfile(uint8 volume) {
  return {.sound = AmbientAudioProfile::kLoop,
          .firstSample = 11,
          .soundVolume = volume,
          .music = AmbientAudioProfile::kLoop,
          .mainCue = 15,
          .firstCue = 12,
          .cues = 3,
          .musicVolume = volume};
}

inline constexpr uint8 kMineSampleVolumes[] = {10, 10, 10, 2, 10, 10, 10, 100};
constexpr AmbientAudioProfile createMineAmbientAudioProfile(uint8 firstCue = 11, uint8 cues = 5,
                                                            uint8 musicOneIn = 50) {
  return {.sound = AmbientAudioProfile::kRandom,
          .firstSample = 13,
          .samples = 8,
          .soundOneIn = 25,
          .soundVolume = 10,
          .firstCue = firstCue,
          .cues = cues,
          .musicOneIn = musicOneIn,
          .sampleVolumes = kMineSampleVolumes};
}

// Started whenever its ambient channel is silent.
struct AmbientSound {
  uint8 channel, firstSample, samples = 1, volume = 100;
  uint8 oneIn = 1;                       // per tick of 250 ms; 1: at once, and one sample alone loops
  uint8 rareSample = 0, rareVolume = 0;  // 1 in 10 of the sounds started
  When when = {};
};

struct ExitEffects {
  bool fadeToBlack = false, stopSound = false, stopAmbience = false, stopMusic = false;
};

}  // namespace Kestravel
