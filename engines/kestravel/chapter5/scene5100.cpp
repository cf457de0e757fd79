// The foot of the elevator that leads from the mine up to the hotel's salon and bar.
#include <utility>

#include "chapter5/elevator.h"
#include "chapter5/hotel.h"
#include "chapter5/mine.h"
#include "chapter5/mine_cart.h"
#include "scene/playable_scene.h"

namespace Kestravel {
namespace {

// Connects a mine cart stop with an elevator made of a cabin layer and a door layer. The entry
// state picks the script: he rolls in by cart, or comes down in the cabin and stays hidden until
// it has landed. After that scripts move the door, but the game loop can also close it behind him
// when a scripted walk takes him inside. Both work on the same layer, so closeDoor() first takes
// over a closing already under way. A hidden door layer counts as an open door.
constexpr uint32 kElevatorMillis = 125;

struct Scene5100 final : PlayableScene {
  explicit Scene5100(KestravelEngine &engine);

  void buildLook(SceneLook &look) override;
  void advanceCustomGameplayLoop(uint32 ms) override;
  void handleLeftClick(const GameplayLoopCursorState &cursor) override;

  void arrive();
  void leave();
  void comeDown();
  void rideUpTo(uint16 state);
  void pressThisFloor();
  void openDoor();
  void closeDoor();

  TimedAnimationChannel _doorClock;
  // True while the game loop moves the door; closeDoor() clears it before moving the door itself.
  bool _doorClosesByItself = false;
};

// These number the entries of kLayers, so both must keep the same order. The cabin's 14 frames and
// the door's 12 also fix the end positions below, 13 and 11.
enum : uint8 { kCartLayer, kCabinLayer, kDoorLayer };
constexpr uint8 kDoorOpen = 0, kDoorClosed = 11, kCabinDown = 0, kCabinUp = 13;
constexpr Common::Point kCartStop = {944, 430};
constexpr SceneActorPose kBeforeElevator = {448, 409, kKeepFacing};

constexpr ElevatorButtons kButtons = {
    .items = {5, 6, 7}, .inside = {355, 371, kRight}, .outside = {342, 401, kUpRight}};

constexpr SceneLayerSpec kLayers[] = {
    cartLayer(8, 47),
    hiddenInFront(9, 14),
    hiddenInFront(7, 12),
};

// There are 46 entries for a cart layer of 47 frames, one for each step between two frames, and
// the cart gets slower towards the end.
constexpr uint8 kCartSlowness[] = {1, 1, 1, 1, 1, 2, 2, 2, 2, 2, 3, 3, 3, 3, 3, 4, 4, 4, 4, 4, 5, 5, 5,
                                   5, 5, 6, 6, 6, 6, 6, 7, 7, 7, 7, 7, 8, 8, 8, 8, 8, 9, 9, 9, 9, 9, 9};
// The ride is silent here because arrive() has started the rumble itself.
constexpr CartArrival kRide = {
    .layer = kCartLayer, .brakeFrame = 26, .slowness = kCartSlowness, .rumble = CartArrival::kSilent};

constexpr SceneEntry kEntries[] = {
    {.state = kElevatorByCart, .from = poseAt(kCartStop, kLeft), .then = script<&Scene5100::arrive>()},
    {.state = kElevatorFromHotel, .from = kButtons.inside, .then = script<&Scene5100::comeDown>()},
};

constexpr ForegroundPiece kForeground[] = {
    {.chunk = 5, .level = ForegroundPiece::kOverAll},
    {.chunk = 6, .level = ForegroundPiece::kOverAll},
};

// clang-format off
constexpr SceneAction kActions[] = {
    runs<&Scene5100::leave>(301),
    says(302, cue(1, 1)),
    runs<&Scene5100::rideUpTo, kBarByElevator>(303),
    runs<&Scene5100::rideUpTo, kSalonFromMine>(304),
    runs<&Scene5100::pressThisFloor>(305),
};
// clang-format on

PlayableSceneConfig scene5100Config() {
  return {
      .sceneId = 5100,
      .layout = {5, 5, 9},
      .viewport = 160,
      .startPose = {448, 409, kRight},
      .walkableRegions = regions(1),
      .presentsPreview = false,
      .layers = kLayers,
      .entries = kEntries,
      .actions = kActions,
      .foreground = kForeground,
      .walkArea = {.minX = 342, .maxX = 944},
      .ambience = createMineAmbientAudioProfile(),
      .ambientSounds = kTunnelSounds,
      .exit = {.fadeToBlack = true},
  };
}

Scene5100::Scene5100(KestravelEngine &engine) : PlayableScene(engine, scene5100Config()) {}

void Scene5100::buildLook(SceneLook &look) {
  if (flag(kMineElevatorUsed))
    for (const uint8 button : kButtons.items) look.defaultVerb(button, kUse);
  setButtonTargets(*this, kButtons);
}

void Scene5100::handleLeftClick(const GameplayLoopCursorState &cursor) {
  // The targets depend on the strip under the cursor, so they are renewed before the base class
  // acts on the click.
  setButtonTargets(*this, kButtons, cursor.strip);
  PlayableScene::handleLeftClick(cursor);
}

// The door closes by itself when a script walks him through it.
void Scene5100::advanceCustomGameplayLoop(uint32 ms) {
  // While the door is closing nothing else is checked. At 125 ms a step, the way from frame 0 to
  // 11 takes 1375 ms.
  if (_doorClosesByItself) {
    for (unsigned ticks = _doorClock.consumeFrames(ms); ticks > 0; --ticks)
      layers().advanceLayerFrame(kDoorLayer, kDoorClosed);
    _doorClosesByItself = layers().layerFrame(kDoorLayer) != kDoorClosed;
    return;
  }

  // Only a scripted walk counts, and only in region 2, facing up and left, with the door layer
  // hidden. Once the layer is shown the last test fails, so the closing is not started twice.
  const bool passes = actor().walking() && !actor().playerDirected() && actorRegion() == 2;
  if (!passes || actorPose().facing != kUpLeft || layers().layerVisible(kDoorLayer)) return;
  layers().showLayerAtFrame(kDoorLayer, kDoorOpen);
  // A new clock drops time left over from an earlier closing, so the first step gets its full 125
  // ms.
  _doorClock = {kElevatorMillis};
  _doorClosesByItself = true;
}

// ---- The cart

void Scene5100::arrive() {
  sequence().loopingSound(kCartRumblesSound);  // under the fade already
  arriveByCart(*this, kRide);
  walkActiveActorTo({744, 430, kKeepFacing});
  sayOnce(kMineElevatorSeen, cue(0));
}

void Scene5100::leave() { leaveByCart(*this, kCartStop); }

// ---- The elevator

AnimationFrameRange moving(uint8 from, uint8 to) {
  return AnimationFrameRange(from, to, kElevatorMillis).unskippable();
}

void Scene5100::comeDown() {
  {
    // The block ends before openDoor(), so he is visible again by the time the door moves.
    const HiddenActor inTheCabin(*this);
    layers().showLayerAtFrame(kCabinLayer, kCabinUp);
    sequence().fadeFromBlack().layerFrames(kCabinLayer, moving(kCabinUp, kCabinDown));
    layers().setLayerVisible(kCabinLayer, false);
  }
  openDoor();
  walkActiveActorTo(kBeforeElevator);
}

void Scene5100::rideUpTo(uint16 state) {
  closeDoor();
  sequence().loopingSound(kElevatorRideSound);
  if (mainFlowState() != kElevatorByCart) waitSceneMillis(1000, false);

  // He and the door go before the cabin appears at the bottom, since the cabin layer takes over
  // the picture for the ride up. keep() leaves him hidden after this statement, until the scene is
  // left.
  HiddenActor(*this).keep();
  layers().setLayerVisible(kDoorLayer, false);
  layers().showLayerAtFrame(kCabinLayer, kCabinDown);
  sequence()
      .layerFrames(kCabinLayer, moving(kCabinDown, kCabinUp).noFinalFrameDelay())
      .commitAndShow(kMineElevatorUsed)
      .leaveTo(state);
}

void Scene5100::pressThisFloor() {
  closeDoor();
  waitSceneMillis(1000, false);
  openDoor();
  sequence().actorPath(kBeforeElevator).commitAndShow(kMineElevatorUsed);
}

// Shows the closed door for half a second, plays it from 11 to 0, then hides the layer.
// closeDoor() and the game loop both read the hidden layer as an open door.
void Scene5100::openDoor() {
  layers().showLayerAtFrame(kDoorLayer, kDoorClosed);
  sequence().loopingSound(kElevatorDoorSound);
  waitSceneMillis(500, false);
  sequence().layerFrames(kDoorLayer, moving(kDoorClosed, kDoorOpen)).stopSound();
  layers().setLayerVisible(kDoorLayer, false);
}

void Scene5100::closeDoor() {
  sequence().loopingSound(kElevatorDoorSound);
  // An open door has no visible layer, so it is shown at frame 0 first; a door that is partly
  // closed goes on from where it is.
  if (!layers().layerVisible(kDoorLayer)) layers().showLayerAtFrame(kDoorLayer, kDoorOpen);
  if (layers().layerFrame(kDoorLayer) == kDoorClosed) return;

  // The flag is cleared before the wait, or the game loop would move the door during it as well.
  // The wait is only the rest of the current step: with 50 ms accumulated it lasts 75 ms. Then the
  // remaining frames are played from here.
  if (std::exchange(_doorClosesByItself, false)) {
    waitSceneMillis(kElevatorMillis - _doorClock.accumulated, false);
    layers().advanceLayerFrame(kDoorLayer, kDoorClosed);
  }
  playAnimationFrames(kDoorLayer, moving(layers().layerFrame(kDoorLayer), kDoorClosed));
}

}  // namespace

std::unique_ptr<GameScene> createScene5100(KestravelEngine &engine) { return std::make_unique<Scene5100>(engine); }

}  // namespace Kestravel
