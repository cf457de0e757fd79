// Hecker's room, where the chapter begins and ends. Once the bridge is open it has another picture, and he is gone.
#include "chapter4/castle.h"
#include "chapter4/hecker.h"
#include "scene/playable_scene.h"

namespace Kestravel {
namespace {

// What the room shows and allows is worked out from the flags in buildLook, while the scripts
// change those flags and play the movements.
struct Scene4010 final : PlayableScene {
  explicit Scene4010(KestravelEngine &engine);

  void buildLook(SceneLook &look) override;
  void buildOpenBridgeLook(SceneLook &look);

  void arriveFromOutside();
  void arriveFromBridge();
  void climbUp() { runActorReplacement(ActionOverlaySpec(17, 19, 75)); }
  void crossBridge();
  void climbDown();

  void remarkOnLayout() { say(flag(kBridgeOpen) ? 7 : 3); }
  void talkToHecker();
  void useHecker() { say(flag(kBridgeOpen) ? cue(8, 1) : cue(11)); }

  void lookAtMagnet();
  void takeMagnet();
  void takeThrownItem();
  void findWayToMine();
  void playFindingTheWay();
  void playInStillRoom(const ActionOverlaySpec &overlay);

  Hecker _hecker{*this};
};

enum : uint8 { kBridgeSpot = 1, kHeckerSpot = 4, kMagnetSpot, kSpotOnceOpen, kThrownItemSpot };
enum : uint8 { kHeckersPlaceSpot = 9, kHeckerPiece, kSpotNotInDemos };
// Names and spots are numbered separately, so kOpenBridgeName and kHeckersPlaceSpot can both be 9.
enum : uint8 { kOpenBridgeName = 9, kNoticedMagnetName, kKnownHeckerName };
constexpr uint8 kMagnetPatch = 7, kNoMagnetPatch = 8, kThrownItemPatch = 10, kNoThrownItemPatch = 11;
constexpr uint16 kUseHeckerHandler = 312;

constexpr uint8 kDaringAttempt = 2, kLastAttempt = 3;  // kHeckerExitAttempts

// The third row walks to {200, 430}, which is where Hecker::greet starts its own path. The other
// two have no .to, as their scripts do the moving.
constexpr SceneEntry kEntries[] = {
    {.state = kHeckersRoomFromBridge, .from = {708, 243, kLeft}, .then = script<&Scene4010::arriveFromBridge>()},
    {.state = kHeckersRoomFromBelow, .from = {429, 462, kLeft}, .then = script<&Scene4010::climbUp>()},
    {.from = {76, 450, kRight}, .to = {200, 430}, .then = script<&Scene4010::arriveFromOutside>()},
};

constexpr ForegroundPiece kForeground[] = {{.chunk = 13, .maxY = 338}, {.chunk = 14, .maxY = 289}};

constexpr RouteRule kRouteRules[] = {
    {.from = 3, .to = 4, .facing = kUpRight, .steps = kShortSteps, .stepsOf = kUpRight},
    {.from = 3, .to = 2, .facing = kLeft, .steps = kShortSteps, .stepsOf = kUpRight},
};

constexpr AmbientSound kAmbientSounds[] = {nightBed(0, 20), nightNoises(1, 25, 100)};
constexpr AmbientSound kItalianDemoAmbientSounds[] = {nightBed(0, 20), nightNoises(1, 25, 100, 8, 4)};

// clang-format off
constexpr SceneAction kActions[] = {
    runs<&Scene4010::crossBridge>(301),
    saysBy(302, 1, {kBridgeOpen}),
    says(303, 2),
    runs<&Scene4010::remarkOnLayout>(304),
    saysEach(305, 306, 4),
    runs<&Scene4010::climbDown>(307),
    saysBy(308, 7, {kHeckerExitAttempts, kDaringAttempt}),
    runs<&Scene4010::talkToHecker>(309),
    saysBy(310, 8, {kBridgeOpen}),
    saysBy(311, 9, {kBridgeOpen}),
    runs<&Scene4010::useHecker>(kUseHeckerHandler),
    runs<&Scene4010::takeMagnet>(313),
    runs<&Scene4010::lookAtMagnet>(314),
    says(315, 14),
    runs<&Scene4010::findWayToMine>(316),
    runs<&Scene4010::takeThrownItem>(317),
    says(318, 16),
    travels(319),
};
// clang-format on

bool isItalianDemo(const KestravelEngine &engine) {
  return engine.isDemo() && engine.getLanguage() == Common::Language::kItalian;
}

PlayableSceneConfig scene4010Config(KestravelEngine &engine) {
  const bool italianDemo = isItalianDemo(engine);
  // Read when the scene is constructed, so a flag changed later does not alter this choice. Demos
  // other than the Italian one get the second picture even while the bridge is closed.
  const bool secondPicture = engine.gameState().flag(kBridgeOpen) || (engine.isDemo() && !italianDemo);
  return {
      .sceneId = 4010,
      .layout = {5, 6, 17},
      .viewport = {104, 104, 184},
      .startPose = {282, 397, kUpRight},
      .walkableRegions = regions(1),
      .backgroundChunk = uint8(secondPicture ? 5 : 0),
      .layers = Hecker::layers(),
      .entries = kEntries,
      .actions = kActions,
      .speakers = Hecker::speakers(),
      .idles = italianDemo ? Hecker::italianDemoIdles() : Hecker::idles(),
      .foreground = kForeground,
      .routeRules = kRouteRules,
      .ambientSounds = italianDemo ? kItalianDemoAmbientSounds : kAmbientSounds,
      .paletteCycle = {128, 159, uint16(engine.isFirstEdition() && !engine.isDemo() ? 100 : 300)},
  };
}

Scene4010::Scene4010(KestravelEngine &engine) : PlayableScene(engine, scene4010Config(engine)) {}

void Scene4010::buildLook(SceneLook &look) {
  layers().setLayerVisible(Hecker::kLayer, !flag(kBridgeOpen) && resources().hasChunk(Hecker::kChunk));
  if (flag(kBridgeOpen))
    buildOpenBridgeLook(look);
  else
    look.removeItem(kMagnetSpot).removeItem(kSpotOnceOpen).removeItem(kHeckersPlaceSpot);
  look.turnItem(kHeckerPiece, kHeckerSpot);
  if (engine().isDemo()) look.removeItem(kSpotNotInDemos);
  if (flag(kHeckerAcquaintance) == kSpokenWith) look.name(kHeckerSpot, kKnownHeckerName);
  if (engine().restoredContentEnabled()) look.verb(kHeckerSpot, kUse, kUseHeckerHandler, kTurnsOnly);

  // A stage of zero gets no patch. kMagnetThere and kMagnetNoticed share one patch and differ in
  // the name given below; kMagnetTaken gets the other.
  if (flag(kMagnetStage)) look.patch(flag(kMagnetStage) == kMagnetTaken ? kNoMagnetPatch : kMagnetPatch);
  if (flag(kMagnetStage) == kMagnetNoticed) look.name(kMagnetSpot, kNoticedMagnetName);

  // There are four outcomes. When the item is not there its spot goes, and a demo also needs patch
  // 11; when it is there patch 10 is laid, except in the Spanish demo, which gets none.
  if (flag(kThrownItem) != kThrownItemThere) {
    look.removeItem(kThrownItemSpot);
    if (engine().isDemo()) look.patch(kNoThrownItemPatch);
  } else if (!isSpanishDemo(engine())) {
    look.patch(kThrownItemPatch);
  }
}

void Scene4010::buildOpenBridgeLook(SceneLook &look) {
  look.walkable(regionsBut(3, 5));
  look.name(kBridgeSpot, kOpenBridgeName).walkPoint(kBridgeSpot, {708, 243});
  for (const Verb verb : {kLook, kOpen, kClose, kGive}) look.verb(kBridgeSpot, verb, 0, kTurnsOnly);

  look.removeItem(kHeckerSpot).turnItem(kHeckersPlaceSpot, kHeckerSpot);
  look.points(kHeckerSpot, {245, 361}, {323, 339});
  if (flag(kMagnetStage) == kMagnetTaken) look.turnItem(kMagnetSpot, kHeckerSpot);
}

// ---- Coming and going. The demos have neither the grate cell nor the bridge.

void Scene4010::arriveFromOutside() {
  // The Italian demo uses the same flag for a single line and leaves out the walk and the exchange
  // in Hecker::greet, which sets that flag itself.
  if (isItalianDemo(engine())) return sayOnce(kHeckerGreetingHeard, cue(0));
  turnActor(kUpRight);
  if (!flag(kHeckerGreetingHeard) && !flag(kBridgeOpen)) _hecker.greet();
  if (isSpanishDemo(engine())) say(0);
}

void Scene4010::arriveFromBridge() {
  // Finding him gone is played once: the walk stops at {568, 273} for a line, then goes on to
  // {245, 361}, the point that buildOpenBridgeLook gives to his spot.
  if (engine().isDemo() || flag(kHeckerAcquaintance) >= kSeenGone) return runEntryPath({708, 243, kLeft}, {285, 381});
  runEntryPath({708, 243, kLeft}, {568, 273});
  say(staticCue(208));
  runEntryPath({568, 273, kLeft}, {245, 361});
  say(1, 10);
  setFlag(kHeckerAcquaintance, kSeenGone);
  // buildLook reads kHeckerAcquaintance, so the hotspots and patches have to be renewed after the
  // change.
  applySceneStateToHotspotsAndPatches();
}

void Scene4010::crossBridge() {
  if (!flag(kBridgeOpen)) return say(0);
  leaveTo(engine().isDemo() ? kCorridorFromBridge : kBridgeFromHeckersRoom);
}

void Scene4010::climbDown() {
  const uint8 attempt = std::min(flag(kHeckerExitAttempts), kLastAttempt);
  say(6, attempt);
  if (attempt >= kDaringAttempt) {
    runActorReplacement(ActionOverlaySpec(16, 19, 75).soundAt(10, 39));
    leaveTo(engine().isDemo() ? kDungeonFromAbove : kGrateCellFromHeckersRoom);
  }
  if (attempt < kLastAttempt) setFlag(kHeckerExitAttempts, attempt + 1);
}

// ---- What there is to do

void Scene4010::talkToHecker() {
  if (flag(kBridgeOpen)) return say(10);
  _hecker.talk();
}

void Scene4010::lookAtMagnet() {
  if (flag(kMagnetStage) == kNoMagnet) return;
  if (flag(kMagnetStage) != kMagnetThere) return say(13, 1);
  sequence().say(13).commitAndShow(kMagnetStage, kMagnetNoticed);
}

void Scene4010::takeMagnet() {
  const uint8 magnet = flag(kMagnetStage);
  if (magnet == kNoMagnet || magnet == kMagnetTaken || hasInventoryItem(DuzItem::kMagnet)) return;
  // If he has not looked at it yet, he first says the line that looking would have given.
  if (magnet == kMagnetThere) say(13);
  say(12);
  // The picture loses the magnet at step 6 of the movement. The flag follows when the movement is
  // over, and buildLook then picks the same patch.
  playInStillRoom(ActionOverlaySpec(9, 14, 75).resourcePatchAt(6, kNoMagnetPatch));
  sequence().commitAndShow(kMagnetStage, kMagnetTaken).giveItem(DuzItem::kMagnet);
}

void Scene4010::takeThrownItem() {
  // Demos and the full game put different items behind the same flag, so the inventory test and
  // the gift below must use this one value.
  const uint8 item = engine().isDemo() ? DuzItem::kLever : DuzItem::kFullPillbox;
  if (flag(kThrownItem) != kThrownItemThere || hasInventoryItem(item)) return;
  playInStillRoom(ActionOverlaySpec(12, 13, 75).resourcePatchAt(6, kNoThrownItemPatch));
  sequence().commitAndShow(kThrownItem, kThrownItemTaken).giveItem(item).say(kGotIt);
}

void Scene4010::findWayToMine() {
  setFlag(kWayToMineKnown, gameState().hasTravelScreenDestination(kTravelToMine));
  if (!flag(kMineHintHeard)) return say(15);
  if (flag(kWayToMineKnown)) return say(14);

  say(15, 1);
  playFindingTheWay();
  if (unlockTravelDestination(kTravelToMine)) setFlag(kWayToMineKnown);
}

// In the middle of the movement he goes to and fro among five of its frames, and on from the last of them.
void Scene4010::playFindingTheWay() {
  static constexpr uint8 kMovement[] = {0,  1,  2,  3,  4,  5, 6, 7, 8, 9, 10, 11, 12, 12, 13,
                                        14, 15, 16, 11, 10, 9, 8, 7, 6, 5, 4,  3,  2,  1,  0};
  constexpr uint8 kFirstToAndFro = 12, kSilentTail = 10;

  // Positions 0 to 12 make 13 entries, so the random part and the looping sound both begin at
  // entry 13.
  Common::Array<uint8> frames(kMovement, kMovement + kFirstToAndFro + 1);
  uint8 index = kFirstToAndFro;
  for (int step = 0; step < 25; ++step) {
    // Picks among positions 12 to 16, leaving out the last pick. Positions 12 and 13 share sprite
    // 12, so he can still pause for a step.
    index = pickOther(randomSource(), kFirstToAndFro, 5, index);
    frames.push_back(kMovement[index]);
  }
  // Going on from the last pick avoids a jump. From position 16 there are 13 left, 51 entries in
  // all; from 12 there are 17 left, 55 in all. Either way the final ten are sprites 9 down to 0,
  // so the sound stops at sprite 9.
  frames.insert(frames.end(), kMovement + index + 1, std::end(kMovement));

  playInStillRoom(
      ActionOverlaySpec(15, 17, frames, 75).loopingSoundAt(13, 56, 25).stopSoundAt(frames.size() - kSilentTail));
  stopSound();
}

void Scene4010::playInStillRoom(const ActionOverlaySpec &overlay) {
  // Colour cycling and Hecker's idling pause for the movement. The cycle comes back from the
  // config and not from a constant, because its last value depends on the edition.
  cyclePalette({});
  whileFrozen(Hecker::kLayer, [&] { runActorReplacement(overlay); });
  cyclePalette(config().paletteCycle);
}

}  // namespace

std::unique_ptr<GameScene> createScene4010(KestravelEngine &engine) { return std::make_unique<Scene4010>(engine); }

}  // namespace Kestravel
