// The lagoon under its waterfall, where Duz fills his bowl. Only the colours move.
#include "chapter5/mine.h"
#include "chapter5/mine_cart.h"
#include "graphics/strip_sprite.h"
#include "scene/playable_scene.h"

namespace Kestravel {
namespace {

// Animates water through the palette: on entry sixteen lagoon colours are copied once the picture
// is dark, and a clock in the game loop writes them back one place further round. One script
// brings him in by cart and walks him to the ledge, and others fill the bowl or send him off
// again. The loop also watches _cartRolls, which leave() raises around the departure to get the
// rumble going. The copy in _lagoon must exist before the first ripple, because the ripples take
// their colours from it and not from the palette.
constexpr uint8 kFirstLagoonColour = 128, kLagoonColours = 16;

struct Scene5090 final : PlayableScene {
  explicit Scene5090(KestravelEngine &engine);

  void initializeCustomPreviewState() override;
  void advanceCustomGameplayLoop(uint32 ms) override;
  const RouteRule *routeRule(const RouteStretch &stretch) const override;

  void rippleLagoon();
  void arrive();
  void leave();
  void fillBowl();

  std::array<Rgb6, kLagoonColours> _lagoon;
  // One step every 500 ms, so sixteen steps bring the colours round in 8 seconds if the direction
  // holds.
  TimedAnimationChannel _rippleClock{500};
  uint8 _rippleShift = 1;
  bool _ripplesBack = false;
  bool _cartRolls = false;
};

constexpr uint8 kCartChunk = 5;  // read as a clip when he comes, and as a strip when he leaves
constexpr Common::Point kCartStop = {84, 104};
constexpr SceneActorPose kOnTheLedge = {181, 118, kRight};

constexpr SceneEntry kEntries[] = {{.from = poseAt(kCartStop, kRight), .then = script<&Scene5090::arrive>()}};

constexpr AmbientSound kAmbientSounds[] = {{.channel = 0, .firstSample = 28, .volume = 10}};

// Gives 8, 7, ... 1 in entries 0 to 7, 0 in entries 8 to 40, and 1 to 8 in entries 41 to 48, so
// the filling ends on the frame it began with.
constexpr auto kFillingFrames = [] {
  std::array<uint8, 49> frames{};
  for (uint8 frame = 1; frame <= 8; ++frame) frames[8 - frame] = frames[40 + frame] = frame;
  return frames;
}();

// clang-format off
constexpr SceneAction kActions[] = {
    runs<&Scene5090::leave>(301),
    saysEach(302, 303, 1),
    runs<&Scene5090::fillBowl>(304),
    says(305, 4),
};
// clang-format on

PlayableSceneConfig scene5090Config() {
  return {
      .sceneId = 5090,
      .layout = {5, 5, 7},
      .viewport = 104,
      .startPose = kOnTheLedge,
      .actorBank = ActorBank::kDuzSmallest,
      .steps = kShortestSteps,
      .walkableRegions = regionsBut(1),
      .presentsPreview = false,
      .usesActorDepthTest = true,
      .entries = kEntries,
      .actions = kActions,
      .walkArea = {.minX = 181, .maxX = 439},
      .ambientSounds = kAmbientSounds,
      .paletteCycle = {.first = 112, .last = 127, .millis = 300},
      .exit = {.fadeToBlack = true},
  };
}

Scene5090::Scene5090(KestravelEngine &engine) : PlayableScene(engine, scene5090Config()) {}

void Scene5090::initializeCustomPreviewState() {
  // Darkening comes before the copy: rippleLagoon() writes the copies back and would otherwise
  // restore the bright colours.
  SceneLook(*this).darken(0, 175, 8);
  for (uint8 n = 0; n < kLagoonColours; ++n) _lagoon[n] = surfaces().colour(kFirstLagoonColour + n);
}

void Scene5090::advanceCustomGameplayLoop(uint32 ms) {
  // The rumble starts only once the channel has fallen silent, so it does not cut off a sound
  // still playing there.
  if (_cartRolls && !ambience().channel().isPlaying()) playLoopingSound(kCartRumblesSound);
  for (unsigned ripples = _rippleClock.consumeFrames(ms); ripples > 0; --ripples) rippleLagoon();
}

void Scene5090::rippleLagoon() {
  if (oneIn(50)) _ripplesBack = !_ripplesBack;
  // Adding 15 modulo 16 is one step back without going below zero: from 0 it gives 15, from 7 it
  // gives 6.
  _rippleShift = (_rippleShift + (_ripplesBack ? kLagoonColours - 1 : 1)) % kLagoonColours;
  for (uint8 n = 0; n < kLagoonColours; ++n)
    surfaces().setColour(kFirstLagoonColour + n, _lagoon[(_rippleShift + n) % kLagoonColours]);
}

const RouteRule *Scene5090::routeRule(const RouteStretch &stretch) const {
  static constexpr RouteRule kBackToCart[] = {{.stretch = RouteRule::kLast, .from = 1, .facing = kLeft}};
  // Where the palette gives region 0 at the start of the stretch, the actor's own region decides
  // instead.
  const uint8 underFeet = paletteRegionAt(stretch.start.x, stretch.start.y);
  return (underFeet ? underFeet : actorRegion()) == 2 ? findRouteRule(kBackToCart, stretch) : nullptr;
}

void Scene5090::arrive() {
  // The clip's frames run from 0 to 11, so a hold before frame 12 is the one after the last frame;
  // at 0 ms the walk follows at once.
  static constexpr SceneClip::Hold kNoLastHold[] = {{.beforeFrame = 12, .millis = 0}};
  {
    const HiddenActor inTheCart(*this);
    sequence().fadeFromBlack().sound(kCartBrakesSound);
    playSceneClip({.chunk = kCartChunk, .frames = 12, .skippable = false, .holds = kNoLastHold});
  }
  walkActiveActorTo(kOnTheLedge);
  sayOnce(kLagoonSeen, cue(0));
}

// A clip's first bytes can pass for some frames of a strip, but not for all.
bool isStrip(std::span<const byte> data, unsigned frames) {
  // Walks the runs of each frame without using them, merely to learn whether they can be read; the
  // first frame that is absent or unreadable settles it.
  for (unsigned n = 0; n < frames; ++n) {
    const std::optional<StripFrame> frame = findStripFrame(data, frames, n);
    if (!frame || !forEachStripRun(*frame, 1, [](const PixelRun &) {})) return false;
  }
  return true;
}

void Scene5090::leave() {
  constexpr uint16 kFrames = 19, kMillis = 75;
  sequence().actorPath(poseAt(kCartStop, kKeepFacing)).sound(kCartLeavesSound);
  HiddenActor(*this).keep();
  _cartRolls = true;
  // Without a readable strip the wait lasts as long as the animation would: 18 gaps of 75 ms, or
  // 1350 ms, as the last of the 19 frames has no delay.
  if (isStrip(resources().chunk(kCartChunk), kFrames))
    runActorReplacement(ActionOverlaySpec(kCartChunk, kFrames, kMillis).noFinalFrameDelay());
  else
    waitSceneMillis((kFrames - 1) * kMillis);
  _cartRolls = false;
  leaveTo(kYardByCart);
}

void Scene5090::fillBowl() {
  sequence()
      .say(3)
      .actorReplacement(ActionOverlaySpec(7, 9, kFillingFrames, 75).startAt(1).noFinalFrameDelay())
      .takeItem(DuzItem::kBowl)
      .giveItem(DuzItem::kFullBowl);
}

}  // namespace

std::unique_ptr<GameScene> createScene5090(KestravelEngine &engine) { return std::make_unique<Scene5090>(engine); }

}  // namespace Kestravel
