// The hotel's salon. The werewolf lends Duz the projector; after the film all are gone, and leave bottle and mirror.
#include "chapter5/elevator.h"
#include "chapter5/hotel.h"
#include "chapter5/salon_figures.h"
#include "scene/conversation.h"
#include "scene/playable_scene.h"

namespace Kestravel {
namespace {

// Plays the salon in two conditions, with guests and deserted, which decide the floor, the spots,
// the figures and the answers. He arrives in an elevator whose cabin and doors share one layer;
// while that layer is visible, drawing follows a separate path. buildLook() derives spots and
// patches from flags and from _cabinCame and _cabinLeft, so these must be set before the look is
// applied again. With guests present the werewolf speaks for them and can lend the projector, a
// permission the bar checks. Bottle and mirror can be taken only once the salon is deserted.
struct Scene5110 final : PlayableScene {
  explicit Scene5110(KestravelEngine &engine);

  void initializeCustomPreviewState() override;
  void buildLook(SceneLook &look) override;
  void runCustomEntrySequence() override;
  void advanceCustomGameplayLoop(uint32 ms) override;
  void drawCustomComposite() override;
  void handleLeftClick(const GameplayLoopCursorState &cursor) override;
  bool adjustCustomWalkTargetToFloorMask(int &x, int &y) const override;

  void arriveByElevator();
  void rideTo(uint16 state);
  void pressThisFloor();
  void moveElevator(std::span<const uint8> frames);

  void talkToWerewolf();
  void addressGuest(uint16 text, uint8 variant);
  void addressManicureGirl() { addressGuest(6, 1); }
  void addressJacuzziGirl() { addressGuest(8, 0); }
  void addressHairGirl() { addressGuest(19, random(1)); }
  void approachJacuzzi();

  void takeBottle();
  void approachMirror();
  void takeMirror();

  bool deserted() const { return holds(kBarIsOpen); }

  SalonFigures _salon{*this};
  // The cabin's two traces in the picture: buildLook() adds patch 23 once it has come and patch 24
  // once it has left.
  bool _cabinCame = false, _cabinLeft = false;
  bool _conversing = false;
};

constexpr uint8 kElevatorLayer = SalonFigures::kElevatorLayer;
enum : uint8 { kUnderpantsSpot = 5, kBottleSpot, kMirrorSpot = 12, kBottlePiece = 17 };
constexpr uint8 kFigureSpots[] = {7, 8, 9}, kGuestSpots[] = {13, 14, 15, 16};  // the latter share one name
enum : uint8 { kGuestName = 9, kKnownBottleName = 13 };
// The flag has three stages, so a noticed bottle already gets its known name while it can still be
// taken.
enum : uint8 { kBottleUnnoticed, kBottleNoticed, kBottleTaken };  // kSalonBottle
constexpr uint16 kTakeBottleText = 3, kBottleText = 4, kMirrorText = 10, kJacuzziText = 14;
constexpr uint8 kProjectorChoice = 4;
constexpr uint8 kLendsProjector = 1;  // an effect

// Region 4 is taken out of the floor while the guests are there.
constexpr RegionSet kFloor = regionsUpTo(20) & ~regions(2, 5), kGuestsFloor = regions(4);

constexpr ElevatorButtons kButtons = {.items = {2, 3, 4}, .inside = {132, 361, kRight}, .outside = {180, 372, kUpLeft}};
constexpr SceneActorPose kBeforeElevator = poseAt(kButtons.outside, kKeepFacing);

// Frame 5 is the closed door in which the rides end or begin. Coming from either side ends on 5,
// and going to the mine starts there; going to the bar starts at 12, as the closing has already
// left the layer on 5.
constexpr uint8 kComingFromMine[] = {0, 1, 2, 3, 4, 5}, kGoingToMine[] = {5, 4, 3, 2, 1, 0};
constexpr uint8 kComingFromBar[] = {16, 15, 14, 13, 12, 5}, kGoingToBar[] = {12, 13, 14, 15, 16};
// Opening starts at 6 because the layer already shows 5, and closing starts at 10 because 11 is
// the open door.
constexpr uint8 kDoorClosing[] = {10, 9, 8, 7, 6, 5}, kDoorOpening[] = {6, 7, 8, 9, 10, 11};

// clang-format off
constexpr DialogueRow kChoices[] = {
    {.choice = 0, .line = 2, .reply = 2, .move = Move::kDeeper, .once = true},
    {.choice = 1, .line = 3, .reply = 3, .once = true},
    {.choice = 2, .line = 4, .reply = 4, .once = true},
    {.choice = 3, .line = 5, .reply = 5, .once = true},
    {.choice = kProjectorChoice, .line = 6, .reply = 6, .once = true, .effect = kLendsProjector, .open = false},
    {.choice = 5, .line = 7, .reply = 7, .move = Move::kEnd},
    {.level = 1, .choice = 0, .line = 8, .reply = 8, .once = true},
    {.level = 1, .choice = 1, .line = 9, .reply = 9, .once = true},
    {.level = 1, .choice = 2, .line = 10, .reply = 10, .once = true},
    {.level = 1, .choice = 3, .line = 11, .reply = 11, .move = Move::kBack},
};
// clang-format on

constexpr RouteRule kRouteRules[] = {
    {.from = 2, .to = 1, .facing = kUpLeft, .steps = kShortestSteps, .stepsOf = kRight},
    {.from = 2, .to = 3, .facing = kRight, .steps = kShortestSteps, .stepsOf = kRight},
};

// Sets what the three pickups share. It overwrites these five fields, so a value given for one of
// them in the argument is lost.
constexpr Pickup reachedFor(Pickup pickup) {
  pickup.changesAt = 6;
  pickup.frames = 12;
  pickup.extra = Extra::kLastFirst;
  pickup.holdsLastFrame = false;
  return pickup;
}
constexpr Pickup kUnderpantsPickup =
    reachedFor({.flag = kUnderpantsTaken, .gives = DuzItem::kUnderpants, .chunk = 12, .done = cue(2)});
constexpr Pickup kMirrorPickup =
    reachedFor({.flag = kMirrorTaken, .gives = DuzItem::kMirror, .chunk = 14, .done = cue(13)});
// Unlike the other two, this one needs a value, because a flag that is merely set can also mean
// that the bottle was noticed.
constexpr Pickup kBottlePickup = reachedFor({
    .flag = kSalonBottle,
    .value = kBottleTaken,
    .gives = DuzItem::kSalonBottle,
    .chunk = 6,
    .done = cue(kTakeBottleText, 2),
    .before = cue(kTakeBottleText, 1),
});

// clang-format off
constexpr SceneAction kActions[] = {
    says(301, 1),
    runs<&Scene5110::rideTo, kBarByElevator>(302),
    runs<&Scene5110::pressThisFloor>(303),
    runs<&Scene5110::rideTo, kElevatorFromHotel>(304),
    picksUp(305, kUnderpantsPickup),
    says(306, 2),
    runs<&Scene5110::takeBottle>(307),
    saysFirst(308, kBottleText, kSalonBottle),
    runs<&Scene5110::talkToWerewolf>(309),
    says(310, 5),
    runs<&Scene5110::addressManicureGirl>(311),
    says(312, 7),
    runs<&Scene5110::addressJacuzziGirl>(313),
    says(314, 9),
    runs<&Scene5110::approachMirror>(315),
    says(316, 11),
    runs<&Scene5110::takeMirror>(317),
    says(318, 13),
    runs<&Scene5110::approachJacuzzi>(319),
    saysEach(320, 322, 16),
    says(323, 15),
    runs<&Scene5110::addressHairGirl>(324),
};
// clang-format on

PlayableSceneConfig scene5110Config(KestravelEngine &engine) {
  // Read from the engine, because the configuration is needed to construct the base class, before
  // deserted() can be called on the scene.
  const bool deserted = engine.gameState().flag(kBarStage) >= kBarOpened;
  return {
      .sceneId = 5110,
      .layout = {5, 5, 25},
      .viewport = 104,
      .startPose = kButtons.outside,
      .walkableRegions = deserted ? kFloor : kFloor & ~kGuestsFloor,
      .presentsPreview = false,
      .convertsMask255 = true,
      .fillRunsChunk = uint8(deserted ? 26 : 2),
      .maskTableChunk = uint8(deserted ? 27 : 3),
      .layers = SalonFigures::layers(),
      .actions = kActions,
      .speakers = SalonFigures::speakers(),
      .idles = SalonFigures::idles(),
      .routeRules = kRouteRules,
      .ambience = {.sound = AmbientAudioProfile::kLoop, .firstSample = 40, .soundVolume = 15},
      .exit = {.fadeToBlack = true},
  };
}

Scene5110::Scene5110(KestravelEngine &engine) : PlayableScene(engine, scene5110Config(engine)) {}

void Scene5110::initializeCustomPreviewState() {
  _salon.begin(deserted());
  // With a saved pose for this state the cabin counts as arrived from the start; otherwise
  // arriveByElevator() sets this.
  _cabinCame = hasSavedActiveActorPoseForCurrentState();
}

void Scene5110::buildLook(SceneLook &look) {
  if (isTaken(kUnderpantsPickup)) look.patch(11).removeItem(kUnderpantsSpot);
  if (isTaken(kBottlePickup)) look.patch(5);
  // The piece belongs to the bottle's spot while the bottle is there, and to spot 0 afterwards.
  look.turnItem(kBottlePiece, isTaken(kBottlePickup) ? 0 : kBottleSpot);
  if (flag(kSalonBottle) || isTaken(kBottlePickup)) look.name(kBottleSpot, kKnownBottleName);
  if (isTaken(kMirrorPickup)) look.patch(13).removeItem(kMirrorSpot);

  if (deserted()) {
    for (const uint8 figure : kFigureSpots) look.removeItem(figure);
    for (const uint8 guest : kGuestSpots) look.removeItem(guest);
    // With the guests gone both things get new walk points, and further down he turns up and left
    // to them instead of right.
    look.walkPoint(kBottleSpot, {470, 262}).walkPoint(kMirrorSpot, {522, 260});
  } else {
    for (const uint8 guest : kGuestSpots) look.name(guest, kGuestName);
  }
  for (const uint8 spot : {kBottleSpot, kMirrorSpot}) look.facing(spot, deserted() ? kUpLeft : kRight);

  if (_cabinCame) look.patch(23);
  if (_cabinLeft) look.patch(24);
  if (flag(kSalonElevatorUsed))
    for (const uint8 button : kButtons.items) look.defaultVerb(button, kUse);
  setButtonTargets(*this, kButtons);
}

void Scene5110::runCustomEntrySequence() {
  arriveByElevator();
  // The meeting is skipped once the flag is set or nobody is left to meet; then he just steps out
  // of the elevator.
  if (flag(kWerewolfMet) || deserted()) {
    walkActiveActorTo(kBeforeElevator);
    return;
  }
  // 407 is also the right limit for walks while the guests are here, so the meeting takes place at
  // the edge of his floor.
  walkActiveActorTo({407, 264, kKeepFacing});
  _salon.werewolfSays(0, 0);
  say(0, 1);
  _salon.werewolfSays(0, 2);
  setFlag(kWerewolfMet);
}

void Scene5110::advanceCustomGameplayLoop(uint32 ms) {
  if (deserted()) return;
  // The figures are told when a conversation runs, when the secondary speech is shown or when the
  // elevator layer is visible; one of these is enough.
  _salon.advance(ms, _conversing || speech().secondary.overlay().shown() || layers().layerVisible(kElevatorLayer));
}

void Scene5110::drawCustomComposite() {
  constexpr uint8 kShaftChunk = 20;
  // Whatever is drawn later covers what came before. A replacement of the actor goes under all
  // figures, and neither shaft nor elevator is drawn then.
  if (actorReplaced()) {
    drawActionOverlayLayer();
    return _salon.drawAll();
  }

  drawActor();
  // The shaft blocks cover the actor and the elevator layer covers the shaft, so he disappears
  // behind a closing door without being hidden.
  if (layers().layerVisible(kElevatorLayer)) {
    drawBlocks(kShaftChunk);
    drawSceneLayer(kElevatorLayer);
    return _salon.drawAll();
  }

  // The figures are split here, so that shaft and furniture blocks come between the two groups.
  _salon.drawBehindFurniture();
  drawBlocks(kShaftChunk);
  if (deserted()) drawBlocks(25);
  if (actorPose().y > 265) drawBlocks(21);
  _salon.drawBeforeFurniture();
}

void Scene5110::handleLeftClick(const GameplayLoopCursorState &cursor) {
  setButtonTargets(*this, kButtons, cursor.strip);
  PlayableScene::handleLeftClick(cursor);
}

bool Scene5110::adjustCustomWalkTargetToFloorMask(int &x, int &y) const {
  // The right limit is 407 with guests and 646 without; the gap from 201 to 360 is the same in
  // both cases.
  return moveToFloor({.minX = 180, .maxX = int16(deserted() ? 646 : 407), .gapFrom = 201, .gapTo = 360}, x, y);
}

// ---- The elevator

void Scene5110::arriveByElevator() {
  // Any state other than the one from the mine uses the ride from the bar.
  const std::span<const uint8> ride = mainFlowState() == kSalonFromMine ? kComingFromMine : kComingFromBar;
  setActiveActorPose(kButtons.inside);
  // The first frame is set before the fade, so the picture appears with the cabin already at its
  // starting point.
  layers().showLayerAtFrame(kElevatorLayer, ride.front());
  {
    const HiddenActor inTheCabin(*this);
    sequence().fadeFromBlack();
    moveElevator(ride);
  }
  // Set before the look is applied, which then adds patch 23 for the cabin that has arrived.
  _cabinCame = true;
  applySceneStateToHotspotsAndPatches();
  waitSceneMillis(1000, false);

  // He stays hidden until the function ends, and so appears only after the elevator layer is gone.
  const HiddenActor inTheFrames(*this);
  sequence().loopingSound(kElevatorDoorSound);
  moveElevator(kDoorOpening);
  stopSound();
  layers().setLayerVisible(kElevatorLayer, false);
}

void Scene5110::rideTo(uint16 state) {
  sequence().loopingSound(kElevatorDoorSound);
  moveElevator(kDoorClosing);
  HiddenActor(*this).keep();
  waitSceneMillis(1000, false);

  // Set before the patches are renewed, so that patch 24 is there for the ride.
  _cabinLeft = true;
  sequence().framebufferPatch().loopingSound(kElevatorRideSound);
  // The two arrays have different lengths, so one is written as a span to give both branches a
  // common type.
  moveElevator(state == kBarByElevator ? std::span<const uint8>(kGoingToBar) : kGoingToMine);
  sequence().commitAndShow(kSalonElevatorUsed).leaveTo(state);
}

void Scene5110::pressThisFloor() {
  sequence().loopingSound(kElevatorDoorSound);
  moveElevator(kDoorClosing);
  waitSceneMillis(1000, false);
  moveElevator(kDoorOpening);
  // Hiding the layer brings back the ordinary drawing order and lets the figures go on.
  layers().setLayerVisible(kElevatorLayer, false);
  sequence().stopSound().commitAndShow(kSalonElevatorUsed);
  sequence().actorPose(kButtons.inside).actorPath(kBeforeElevator);
}

// Shows the layer but leaves it visible on the last frame, so a caller that ends with an open door
// must hide it. Six frames take 625 ms: five gaps of 125 ms, with no delay after the last.
void Scene5110::moveElevator(std::span<const uint8> frames) {
  layers().setLayerVisible(kElevatorLayer, true);
  playAnimationFrames(kElevatorLayer, AnimationFrameRange(frames, 125).unskippable().noFinalFrameDelay());
}

// ---- The werewolf, who also answers for his guests

void Scene5110::talkToWerewolf() {
  Conversation talk(*this, kChoices);
  talk.onReply = [this](uint8 reply, const DialogueRow *) { _salon.werewolfSays(kReplyText, reply); };
  talk.onEffect = [this](const DialogueRow &) {
    // Changes only a forbidden projector. Were kProjectorMentioned set back to allowed, the
    // exchange in approachJacuzzi() would play again.
    if (flag(kProjectorPermission) == kProjectorForbidden) setFlag(kProjectorPermission, kProjectorAllowed);
    return true;
  };
  // The projector choice starts closed in kChoices and opens only when he has seen the bar.
  talk.open(0, 0, kProjectorChoice, flag(kBarSeen));
  talk.greet(kWerewolfMet);
  // Raised only around run(), so the figures know of the conversation exactly as long as it lasts.
  _conversing = true;
  talk.run();
  _conversing = false;
}

void Scene5110::addressGuest(uint16 text, uint8 variant) {
  say(6);
  _salon.werewolfSays(text, variant);
}

void Scene5110::approachJacuzzi() {
  // The permission goes from forbidden to allowed in the conversation, and from allowed to
  // mentioned here. The exchange at the end is thus reached only in the allowed stage, and later
  // visits get the short remark.
  if (flag(kProjectorPermission) == kProjectorForbidden) return addressJacuzziGirl();
  if (flag(kProjectorPermission) == kProjectorMentioned) return say(kJacuzziText, 2);
  say(kJacuzziText, 0);
  _salon.werewolfSays(kJacuzziText, 1);
  setFlag(kProjectorPermission, kProjectorMentioned);
}

// ---- What can be taken when nobody looks

void Scene5110::takeBottle() {
  // The order matters: a bottle already taken gets its closing remark, and then guests prevent the
  // theft. If he has not noticed the bottle yet, he first says what he sees and then takes it at
  // once.
  if (isTaken(kBottlePickup)) return say(kBottlePickup.done);
  if (!deserted()) return say(kTakeBottleText, 0);
  if (flag(kSalonBottle) == kBottleUnnoticed) say(kBottleText, 0);
  runPickup(kBottlePickup);
}

void Scene5110::approachMirror() {
  if (!deserted()) return say(kMirrorText, 0);
  // This path goes to 781, past the limit of 646 that applies to his ordinary walks.
  sequence().actorPath({781, 245, kKeepFacing}).say(kMirrorText, 1);
  sequence().actorPath({600, 257, kKeepFacing}).say(kMirrorText, 2);
}

void Scene5110::takeMirror() {
  // The refusal is only for a mirror that is still there; after the theft runPickup() gets the
  // call in either case.
  if (!isTaken(kMirrorPickup) && !deserted()) return say(12);
  runPickup(kMirrorPickup);
}

}  // namespace

std::unique_ptr<GameScene> createScene5110(KestravelEngine &engine) { return std::make_unique<Scene5110>(engine); }

}  // namespace Kestravel
