// Vavizuzu's office. Every visit begins with his coffee; once that is spiked, he leaves Duz alone with the saxophone.
#include "chapter6/studio.h"
#include "scene/blinking_idle.h"
#include "scene/conversation.h"
#include "scene/playable_scene.h"

namespace Kestravel {
namespace {

// Plays a visit to Vavizuzu as one scripted sequence and, when the coffee on a later visit is not
// plain, hands the empty office over to the player. runCustomEntrySequence picks lines by
// kVavizuzuMet and kVavizuzuCoffee and goes through orderCoffee, which calls serveCoffee and
// drinkCoffee. It ends either in talkAndLeave, which sets kVavizuzuMet and leaves the room, or in
// runToBathroom, which sets kVavizuzuInBathroom and stays. Steps that animate Vavizuzu's layer by
// hand hold his idle animation first.
struct Scene6030 final : PlayableScene {
  explicit Scene6030(KestravelEngine &engine);

  void initializeCustomPreviewState() override;
  void buildLook(SceneLook &look) override;
  void runCustomEntrySequence() override;

  void vavizuzuSays(uint8 variant);
  void orderCoffee(uint8 lineBefore, uint8 lineAfter);
  void serveCoffee();
  void drinkCoffee();
  void talkAndLeave();
  void runToBathroom();

  void takeSaxophone();
  void leave() { sequence().sound(kDoorOpensSound).leaveTo(kZarizsOfficeFromVavizuzu); }
};

// Indices into kLayers, so both must keep the same order.
enum : uint8 { kVavizuzuLayer, kRunningLayer, kCupLayer, kZarizLayer };
// Indices into kSpeakers. The first two share a layer and differ in rest frame; the third has no
// layer, because runToBathroom animates kRunningLayer itself while the line is heard.
enum : uint8 { kVavizuzu, kTurnedVavizuzu, kRunningVavizuzu };  // speakers
enum : uint8 { kNoCup, kCupOnDesk, kCupLifted };                // frames of kCupLayer
constexpr uint8 kSaxophoneSpot = 3;

constexpr SceneActorPose kAtDoor = {900, 478, kUpLeft}, kBeforeDesk = {485, 390, kUpLeft}, kAside = {603, 381, kLeft};

// Maps animation positions to pictures of chunk 6, so the ranges used below count entries here,
// not pictures. Drinking plays 19 to 44: pictures 17 to 21, then 22 for positions 24 to 38, then
// back down to 17 and 0. The run plays 45 to 62 and ends on picture 26, the last of the 27.
constexpr uint8 kVavizuzuFrames[] = {0,  1,  2,  3,  4,  5,  6,  7,  8,  9,  10, 10, 11, 12, 13, 14, 15, 16,
                                     0,  17, 18, 19, 20, 21, 22, 22, 22, 22, 22, 22, 22, 22, 22, 22, 22, 22,
                                     22, 22, 22, 21, 20, 19, 18, 17, 0,  23, 0,  23, 24, 23, 0,  23, 24, 25,
                                     24, 23, 24, 25, 26, 25, 24, 25, 26, 26, 26, 26, 26, 0,  0,  0,  0,  0};

constexpr SceneLayerSpec kLayers[] = {
    {.chunk = 6, .frames = 27, .map = kVavizuzuFrames},
    {.chunk = 7, .frames = 14, .visible = false},
    {.chunk = 8, .frames = 3},
    hiddenInFront(9, 69),
};

constexpr IdleFigure kIdles[] = {{.layer = kVavizuzuLayer, .millis = 125, .states = kBlinkingIdle}};

constexpr Speaker kSpeakers[] = {
    {.anchor = {371, 169}, .colour = kVavizuzuColour, .layer = kVavizuzuLayer, .millis = 125},
    {.anchor = {371, 169}, .colour = kVavizuzuColour, .layer = kVavizuzuLayer, .restFrame = 11, .millis = 125},
    {.anchor = {500, 100}, .colour = kVavizuzuColour},
};

// clang-format off
constexpr DialogueRow kChoices[] = {
    {.choice = 0, .line = 10, .reply = 10, .move = Move::kDeeper, .once = true},
    {.choice = 1, .line = 11, .reply = 11, .once = true},
    {.choice = 2, .line = 12, .reply = 12, .once = true},
    {.choice = 3, .line = 13, .reply = 13, .once = true},
    {.choice = 4, .line = 14, .reply = 14, .move = Move::kEnd},
    {.level = 1, .choice = 0, .line = 15, .reply = 15, .once = true},
    {.level = 1, .choice = 1, .line = 16, .reply = 16, .once = true},
    {.level = 1, .choice = 2, .line = 17, .reply = 17, .once = true},
    {.level = 1, .choice = 3, .line = 18, .reply = 18, .move = Move::kDeeper, .once = true},
    {.level = 1, .choice = 4, .line = 19, .reply = 19, .move = Move::kBack},
    {.level = 2, .choice = 0, .line = 20, .reply = 20, .once = true},
    {.level = 2, .choice = 1, .line = 21, .reply = 21, .once = true},
    {.level = 2, .choice = 2, .line = 22, .reply = 22, .once = true},
    {.level = 2, .choice = 3, .line = 23, .reply = 19, .move = Move::kBack},
};
// clang-format on

constexpr ForegroundPiece kForeground[] = {{.chunk = 11, .minX = 513, .maxY = 387}};

// Tied to the coffee flag, not to kVavizuzuInBathroom; runToBathroom sets the value it waits for.
constexpr AmbientSound kAmbientSounds[] = {
    {.channel = 0, .firstSample = 17, .volume = 50, .oneIn = 60, .when = is(kVavizuzuCoffee, kCoffeeHasWorked)},
};

// clang-format off
constexpr SceneAction kActions[] = {
    saysEach(301, 304, 1),
    runs<&Scene6030::takeSaxophone>(305),
    saysEach(306, 307, 5),
    runs<&Scene6030::leave>(308),
    saysEach(309, 316, 7),
};
// clang-format on

PlayableSceneConfig scene6030Config() {
  return {
      .sceneId = 6030,
      .layout = {13, 5, 12},
      .viewport = 100,
      .startPose = kBeforeDesk,
      .walkableRegions = regionsBut(2),
      .layers = kLayers,
      .actions = kActions,
      .speakers = kSpeakers,
      .idles = kIdles,
      .foreground = kForeground,
      .ambience = kStudioMusic,
      .ambientSounds = kAmbientSounds,
  };
}

Scene6030::Scene6030(KestravelEngine &engine) : PlayableScene(engine, scene6030Config()) {}

// Without a saved pose for this state, the visit starts afresh and Vavizuzu must be at his desk,
// so the bathroom flag is cleared. With one, a flag still set rebuilds the empty office: his layer
// hidden, the cup back on the desk.
void Scene6030::initializeCustomPreviewState() {
  if (!hasSavedActiveActorPoseForCurrentState()) setFlag(kVavizuzuInBathroom, 0);
  if (!flag(kVavizuzuInBathroom)) return;
  layers().setLayerVisible(kVavizuzuLayer, false);
  layers().setLayerFrame(kCupLayer, kCupOnDesk);
}

void Scene6030::buildLook(SceneLook &look) {
  if (flag(kSaxophoneTaken)) look.patch(5).removeItem(kSaxophoneSpot);
}

// ---- The visit

void Scene6030::runCustomEntrySequence() {
  // talkAndLeave sets this flag at the end of a conversation, so the first full visit still reads
  // it as unset here.
  const bool again = flag(kVavizuzuMet);
  runEntry({.sound = kDoorShutsSound, .from = kAtDoor});
  // Vavizuzu greets Duz while he is still walking. The finish call below keeps the next line back
  // until Duz stands before the desk.
  startConcurrentActorPath(kBeforeDesk);
  vavizuzuSays(again ? 2 : 0);
  finishConcurrentActorPath();

  // A first visit ends in conversation whatever the coffee flag holds.
  if (!again) {
    sequence().say(kChoiceText, 0).sayAs(kVavizuzu, kReplyText, 1);
    orderCoffee(3, 6);
    return talkAndLeave();
  }
  orderCoffee(flag(kVavizuzuCoffee) > kSpikedCoffee ? 4 : 3, 7);
  // Any state but plain sends him running, so a visit after the coffee has worked repeats the
  // exit.
  if (flag(kVavizuzuCoffee) == kPlainCoffee) return talkAndLeave();
  runToBathroom();
}

void Scene6030::vavizuzuSays(uint8 variant) { sayAs(kVavizuzu, kReplyText, variant); }

void Scene6030::orderCoffee(uint8 lineBefore, uint8 lineAfter) {
  vavizuzuSays(lineBefore);
  // Held so that the idle animation does not fight the turn for the same layer. Position 11, where
  // the turned speaker rests, shows the same picture as 10, and 18 shows the same as 0, so neither
  // end of the turn jumps.
  idle(kVavizuzuLayer).hold();
  sequence()
      .layerFrames(kVavizuzuLayer, AnimationTransition(5, 10, 11, 75).unskippable())
      .sayAs(kTurnedVavizuzu, kReplyText, 5)
      .layerFrames(kVavizuzuLayer, AnimationTransition(16, 18, 0, 75).unskippable());
  idle(kVavizuzuLayer).resume();
  vavizuzuSays(lineAfter);
  serveCoffee();
  drinkCoffee();
}

void Scene6030::serveCoffee() {
  // Duz makes way for Zariz, to a spot that is no floor otherwise.
  surfaces().changeRow(MaskRow::kRegion)[surfaces().mask().getPixel(kAside.x, kAside.y)] = 1;
  startConcurrentActorPath(kAside);
  // Zariz comes and goes in two clips from different chunks on one layer. The cup appears at
  // position 66 of the first, about 3.3 seconds in at 50 ms a frame, while Duz stands aside.
  sequence()
      .resourceLayerFrames(kZarizLayer, 9, 69, {},
                           AnimationFrameRange(69, 50).unskippable().layerFrameAt(66, kCupLayer, kCupOnDesk))
      .resourceLayerFrames(kZarizLayer, 10, 42, {}, AnimationFrameRange(42, 50).unskippable());
  finishConcurrentActorPath();

  startConcurrentActorPath(kBeforeDesk);
  vavizuzuSays(8);
  finishConcurrentActorPath();
  applySceneStateToHotspotsAndPatches();
}

void Scene6030::drinkCoffee() {
  AnimationFrameRange drinking(19, 44, 75);
  // The cup layer shows the lifted cup from position 22 up to 41, which is 19 steps of 75 ms or
  // about 1.4 seconds, matching the raised pictures in kVavizuzuFrames.
  drinking.unskippable().layerFrameAt(22, kCupLayer, kCupLifted).layerFrameAt(41, kCupLayer, kCupOnDesk);

  idle(kVavizuzuLayer).hold();
  playAnimationFrames(kVavizuzuLayer, drinking);
  idle(kVavizuzuLayer).resume();
}

// Ends through the last row of the first level: the two deeper levels have rows that lead back,
// but none that ends the talk. kVavizuzuMet is committed after it and before the walk to the door.
void Scene6030::talkAndLeave() {
  Conversation(*this, kChoices, kVavizuzu).run();
  sequence().commit(kVavizuzuMet).actorPath(kAtDoor);
  leave();
}

void Scene6030::runToBathroom() {
  // Not resumed in this method, as the layer is hidden once he is up and kRunningLayer takes over.
  idle(kVavizuzuLayer).hold();
  playAnimationFrames(kVavizuzuLayer, AnimationFrameRange(45, 62, 75).unskippable().noFinalFrameDelay());
  layers().setLayerVisible(kVavizuzuLayer, false);
  layers().setLayerVisible(kRunningLayer, true);

  const auto shutDoor = [this] { speech().primary.setVolume(25); };
  startRealtimeSpeakerLine(kRunningVavizuzu, kReplyText, 9);
  playAnimationFrames(kRunningLayer, AnimationFrameRange(14, 75).unskippable().callAt(13, shutDoor));
  waitForRealtimeSpeech();
  layers().setLayerVisible(kRunningLayer, false);

  sequence().commit(kVavizuzuInBathroom).commit(kVavizuzuCoffee, kCoffeeHasWorked);
  sequence().actorPath(poseAt(kBeforeDesk, kUpRight)).say(10);
}

// ---- The empty office

void Scene6030::takeSaxophone() {
  if (flag(kSaxophoneTaken)) return;
  sequence()
      .actorReplacement(ActionOverlaySpec(12, 12, 75).unskippable().drawAt(SceneAnimationStratum::kTop))
      .commitAndShow(kSaxophoneTaken)
      .giveItem(DuzItem::kSaxophone)
      .say(kGotItVaried);
}

}  // namespace

std::unique_ptr<GameScene> createScene6030(KestravelEngine &engine) { return std::make_unique<Scene6030>(engine); }

}  // namespace Kestravel
