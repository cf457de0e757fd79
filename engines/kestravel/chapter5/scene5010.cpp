// The switch yard, hub of the mine. A cart takes Duz to the room that the two levers choose.
#include "chapter5/mine.h"
#include "chapter5/mine_cart.h"
#include "chapter5/switch_panel.h"
#include "chapter5/switch_table.h"
#include "scene/playable_scene.h"

namespace Kestravel {
namespace {

constexpr uint8 kSwitchLayer = 0, kHandLayer = 1;

// Sends Duz out by cart and takes him back in. The work passes through flags: a ready method sets
// kCartReady, which ride() demands, kAwayInCart decides whether the cart stands in the picture,
// and kLastCartTrip carries the kind of trip over to the return. The levers live in the game
// state, from which SwitchTable gives both the picture of the switches and the destination.
struct Scene5010 final : PlayableScene {
  explicit Scene5010(KestravelEngine &engine);

  void initializeCustomPreviewState() override;
  void buildLook(SceneLook &look) override;
  void drawCustomComposite() override;

  void comeBackByCart();
  void quake();

  void readyCartWithSignal();
  void readyCartWithoutSignal();
  void finishReadyingCart();
  void ride();
  void setLevers();

  SwitchPanel _panel{*this, kHandLayer};
  // True only during the five seconds of the signal, when the composite adds blocks 27.
  bool _signalShows = false;
};

enum : uint8 { kCartSpot = 1, kPanelSpot = 5 };
constexpr uint16 kCartText = 2, kReadyText = 4;

constexpr SceneLayerSpec kLayers[] = {
    {.stratum = SceneAnimationStratum::kTop, .chunk = 6, .frames = 9},
    {.stratum = SceneAnimationStratum::kTop, .visible = false},
};

// The first entry is bound to its state. The second names none and serves the returns by cart.
constexpr SceneEntry kEntries[] = {
    {.state = kYardOnFoot,
     .from = {637, 260, kRight},
     .to = {611, 370},
     .facing = kLeft,
     .fadesIn = true,
     .firstVisit = kMineYardSeen},
    {.from = {540, 332, kRight}, .then = script<&Scene5010::comeBackByCart>()},
};

constexpr RouteRule onSlope(uint8 from, uint8 to, Facing facing) {
  return {.from = from, .to = to, .facing = facing, .steps = kShortestSteps, .stepsOf = kUpRight};
}

// clang-format off
constexpr RouteRule kRouteRules[] = {
    {.from = 3, .to = 4, .facing = kUpLeft},
    onSlope(4, 5, kUpLeft), onSlope(5, 6, kUpLeft), onSlope(6, 7, kUpLeft),
    {.from = 7, .to = 8, .facing = kUpLeft},
    {.from = 8, .to = 7, .facing = kLeft},
    {.from = 7, .to = 6, .facing = kRight},
    onSlope(6, 5, kRight), onSlope(5, 4, kRight), onSlope(4, 3, kRight),
    {.from = 3, .to = 2, .facing = kRight},
    {.stretch = RouteRule::kLast, .from = 8, .facing = kUpRight},
};

constexpr SceneAction kActions[] = {
    says(301, 1),
    runs<&Scene5010::ride>(302),
    says(303, 3),
    runs<&Scene5010::readyCartWithSignal>(304),
    says(305, 5),
    runs<&Scene5010::readyCartWithoutSignal>(306),
    saysEach(307, 308, 5),
    runs<&Scene5010::setLevers>(309),
    says(310, 6),
    runs<&Scene5010::setLevers>(311),
    travels(312),
};
// clang-format on

PlayableSceneConfig scene5010Config() {
  return {
      .sceneId = 5010,
      .layout = {5, 5, 27},
      .viewport = {168, 104, 168},
      .startPose = {611, 370, kLeft},
      .actorBank = ActorBank::kDuzSmall,
      .steps = kShortSteps,
      .walkableRegions = regionsUpTo(8),
      .presentsPreview = false,
      .layers = kLayers,
      .entries = kEntries,
      .actions = kActions,
      .routeRules = kRouteRules,
      .ambience =
          {.sound = AmbientAudioProfile::kRandom, .firstSample = 37, .samples = 3, .soundVolume = 20, .musicOneIn = 20},
      .exit = {.fadeToBlack = true},
  };
}

Scene5010::Scene5010(KestravelEngine &engine) : PlayableScene(engine, scene5010Config()) {}

// A saved pose means that Duz is already placed here, so nothing is set up again. In any state but
// kYardOnFoot he is coming by cart, and the yard must first show without it. The levers are
// shuffled only before kMineYardSeen is set, as a later shuffle would undo the player's setting.
void Scene5010::initializeCustomPreviewState() {
  if (hasSavedActiveActorPoseForCurrentState()) return;
  if (mainFlowState() != kYardOnFoot)
    setFlag(kAwayInCart);
  else if (!flag(kMineYardSeen))
    SwitchTable::shuffleLevers(gameState(), randomSource());
}

void Scene5010::buildLook(SceneLook &look) {
  if (flag(kAwayInCart))
    look.patch(9).patch(12);
  else
    look.patch(10).patch(11);
  if (flag(kSwitchPanelUsed)) look.defaultVerb(kPanelSpot, kUse);

  // Until the cart is ready, using it only brings a remark from ride(), so Duz need not walk
  // there.
  look.movement(kCartSpot, kUse, flag(kCartReady) ? kWalksAndTurns : kTurnsOnly);
  if (flag(kCartReady)) look.movement(3, kWalk, kTurnsOnly).movement(4, kWalk, kTurnsOnly);
  layers().setLayerFrame(kSwitchLayer, SwitchTable::index(gameState()));
}

// What is drawn after Duz covers him, and the smaller his y, the more is drawn again over him. At
// y 340 only the switches return in front of him; at 311 or less blocks 7, the switches and blocks
// 5 all do. While an overlay replaces him, these depth tests are skipped.
void Scene5010::drawCustomComposite() {
  if (actorReplaced()) {
    drawActionOverlayLayer();
    drawSceneLayer(kSwitchLayer);
    return;
  }

  const int y = actorPose().y;
  drawSceneLayer(kSwitchLayer);
  drawActor();
  if (y <= 334) drawBlocks(7);
  if (y <= 362) drawSceneLayer(kSwitchLayer);
  if (hasRegion(regions(6, 7, 8), actorRegion())) drawBlocks(13);
  if (y <= 311) drawBlocks(5);
  if (_signalShows) drawBlocks(27);
  _panel.draw();
}

// ---- Coming back

ActionOverlaySpec climbingIn() { return {8, 8, 75}; }

Remark remarkAfter(uint8 trip) {
  switch (trip) {
  case kFirstTrip: return cue(kCartText, 1);
  case kBlockedTrip: return cue(kCartText, 2);
  case kTripFromKarlsPillbox: return cue(8);
  default: return {};
  }
}

// The cart's own overlay runs first. Then kAwayInCart is cleared, so that the standing cart is in
// the picture before Duz climbs out, which is the climbing in played backwards.
void Scene5010::comeBackByCart() {
  runActorReplacement(
      ActionOverlaySpec(15, 52, 75).fadeFromBlackAt(0).soundAt(30, kCartBrakesSound).noFinalFrameDelay());
  sequence().commitAndShow(kAwayInCart, 0).actorReplacement(climbingIn().reverse().noFinalFrameDelay());
  if (flag(kLastCartTrip) == kTripFromKarlsPillbox) quake();

  // The quake and the remark both read kLastCartTrip, so it goes back to kUsualTrip only at the
  // end. Without that reset the same news would be told after the next ride too.
  const Remark remark = remarkAfter(flag(kLastCartTrip));
  const bool hasNews = remark.kind != Remark::kNothing;
  sequence().actorPath({553, 369, hasNews ? kDown : kRight}).say(remark);
  if (hasNews) setFlag(kLastCartTrip, kUsualTrip);
}

void Scene5010::quake() {
  sequence().sound(23);
  shakeView(150);
}

// ---- Setting off

void Scene5010::readyCartWithSignal() {
  if (flag(kCartReady)) return say(kReadyText);
  waitSceneMillis(1000, false);
  // The composite reads this member while the scene waits, so the signal shows between a second of
  // pause on either side.
  _signalShows = true;
  waitSceneMillis(5000, false);
  _signalShows = false;
  waitSceneMillis(1000, false);
  finishReadyingCart();
}

void Scene5010::readyCartWithoutSignal() {
  if (flag(kCartReady)) return say(kReadyText);
  waitSceneMillis(3000, false);
  finishReadyingCart();
}

// Both ways of readying the cart end here. Setting kCartReady through the sequence also rebuilds
// the look, which lets Duz walk to the cart.
void Scene5010::finishReadyingCart() {
  sequence().actorPath({286, 363, kRight}).say(kReadyText, 1).commitAndShow(kCartReady);
}

void Scene5010::setLevers() {
  _panel.run();
  sequence().commitAndShow(kSwitchPanelUsed);
}

void Scene5010::ride() {
  if (!flag(kCartReady)) return say(kCartText, 3);
  // The rooms are dealt on the first ride and must be in place before destination() is asked
  // below. Marking the trip as kFirstTrip here brings its own remark on the return.
  if (!flag(kDestinationsDealt)) {
    say(kCartText, 0);
    setFlag(kLastCartTrip, kFirstTrip);
    SwitchTable::deal(gameState(), randomSource());
  }
  // The flag is set between the two overlays: the standing cart must stay in the picture while Duz
  // climbs in, and be gone when the moving one drives off.
  sequence()
      .actorReplacement(climbingIn())
      .commitAndShow(kAwayInCart)
      .actorReplacement(ActionOverlaySpec(16, 63, 75).soundAt(30, kCartLeavesSound))
      .leaveTo(SwitchTable::destination(gameState()));
}

}  // namespace

std::unique_ptr<GameScene> createScene5010(KestravelEngine &engine) { return std::make_unique<Scene5010>(engine); }

}  // namespace Kestravel
