// Dracula's trophy room. He rises when the trophy base is opened; only while he is away does it give up a body part.
#include "chapter4/castle.h"
#include "scene/conversation.h"
#include "scene/part_reward.h"
#include "scene/playable_scene.h"
#include "scene/progress_remark.h"

namespace Kestravel {
namespace {

// Ties the room's look, an idle figure and the click handlers to one question, answered by
// draculaPresent() from two game flags. The game loop tracks the side on which Duz stands and now
// and then starts a mutter, either as bare speech or through the hand-raising idle states, whose
// speech reports back in realtimeSpeechEnded(). Handlers that deal with Dracula call
// stopMuttering() first, because the idle states, the mutters and the scripted lines all use the
// same layer. Longer animations run on a separate script layer, and mayMutter() holds mutters back
// while that layer is visible or a conversation is open.
struct Scene4070 final : PlayableScene {
  explicit Scene4070(KestravelEngine &engine);

  void selectAudio() override;
  void initializeCustomPreviewState() override;
  void buildLook(SceneLook &look) override;
  void prepareCustomComposite() override;
  void advanceCustomGameplayLoop(uint32 ms) override;
  void realtimeSpeechEnded(uint8 speechId, bool completed) override;

  bool followActorsSide();
  void remarkBySide() { say(_onRightSide ? 8 : 9); }

  bool draculaPresent() const;
  RandomIdleAnimation &dracula();
  bool mayMutter();
  void mutterWithHandRaised();
  void stopMuttering();

  void openTrophyBase();
  void liftLidAndLookLeft();
  void raiseDracula();

  void talkToDracula();
  void talkAfterInterlude();
  void showFlyer();
  void giveSlimmingTreatmentToDracula();
  void handTreatmentOver();

  // Turns elapsed milliseconds into whole ticks, so the chance of a mutter does not depend on the
  // frame rate.
  TimedAnimationChannel _mutterClock{100};
  // _onRightSide caches the side that buildLook() last had to show. It starts true to agree with
  // the start pose, whose x of 750 lies right of column 600.
  bool _onRightSide = true, _inConversation = false;
};

// The values index kLayers, so the two lists must keep the same order.
enum : uint8 { kLightLayer, kLoopLayer, kDraculaLayer, kScriptLayer, kBoxLayer };
// The values index kSpeakers. Three of them are the same figure, split up because volume, anchor
// and rest frame differ.
enum : uint8 { kDracula, kMutterer, kGesturingMutterer, kBox };  // speakers
// Marks the mutter spoken with a raised hand. The plain mutter passes no id, so its end does not
// lower a hand that was not raised.
constexpr uint8 kGestureId = 1;
// The values index kDraculaIdle, so a new state needs its row at the same position.
enum : uint8 { kResting, kBlinking, kRaisingHand, kHandRaised, kLoweringHand };
enum : uint8 { kTrophyBaseSpot = 3, kDraculaSpot = 6 };

constexpr uint16 kRisingText = 4, kTreatmentText = 16, kMutterText = 18;
// An index into kDraculaFrames, not a picture number: entry 11 of that map is picture 1.
constexpr uint8 kRestFrame = 11;
constexpr SceneActorPose kBeforeDracula = {315, 366, kUpRight};

// Maps layer frames to pictures, so that a movement can be named as one unbroken run. Frames 0 to
// 2 raise the hand with pictures 1, 2, 3, and frames 3 to 5 lower it with 3, 2, 1. Frames 16 to
// 24, used while he takes the treatment, give pictures 12 to 19 and then 1, which is the resting
// picture again.
constexpr uint8 kDraculaFrames[] = {1,  2,  3,  3,  2,  1,  3,  4,  5, 6, 11, 1, 7, 8, 9, 10,
                                    12, 13, 14, 15, 16, 17, 18, 19, 1, 0, 0,  0, 0, 0, 0, 0};
// The script layer has no chunk here because each animation played on it names its own. Dracula's
// layer starts hidden, and buildLook() shows it when he is present.
constexpr SceneLayerSpec kLayers[] = {
    {.chunk = 11, .frames = 2},
    {.chunk = 12, .frames = 26, .loopMillis = 75},
    {.chunk = 9, .frames = 20, .map = kDraculaFrames, .visible = false, .frame = kRestFrame},
    {.visible = false},
    partRewardLayer(SceneAnimationStratum::kBackground, 13),
};

// Resting may turn into a blink and falls back to itself otherwise. Raising the hand leads to
// kHandRaised, which names itself as its successor, so the hand stays up until code outside the
// table enters another state.
constexpr IdleState kDraculaIdle[] = {
    /* kResting */
    {.first = kRestFrame, .last = kRestFrame, .next = kResting, .chances = {{{15, kBlinking}}}, .millis = 125},
    /* kBlinking */ {.first = 15, .last = 15, .next = kResting, .millis = 125},
    /* kRaisingHand */ {.first = 0, .last = 2, .next = kHandRaised},
    /* kHandRaised */
    {.first = 6, .last = 6, .next = kHandRaised, .entered = script<&Scene4070::mutterWithHandRaised>()},
    /* kLoweringHand */ {.first = 3, .last = 5, .next = kResting},
};
constexpr IdleFigure kIdles[] = {{.layer = kDraculaLayer, .millis = 100, .states = kDraculaIdle}};

constexpr Speaker draculaAt(Common::Point anchor, uint8 restFrame, uint8 volume) {
  return {anchor, kDraculaColour, kDraculaLayer, restFrame, 5, 125, volume};
}
// The mutterers speak at volume 25 against 100 for proper dialogue. The gesturing one rests on
// frame 6, the frame of kHandRaised, so the hand stays up between mouth movements.
constexpr Speaker kSpeakers[] = {
    draculaAt({455, 167}, kRestFrame, 100),
    draculaAt({455, 167}, kRestFrame, 25),
    draculaAt({412, 159}, 6, 25),
    partRewardSpeaker({732, 173}, kBoxLayer, 125),
};

constexpr PartReward kReward = {
    .given = kTrophyRoomPartGiven, .layer = kBoxLayer, .speaker = kBox, .after = {753, 322, kDown}};

// clang-format off
constexpr DialogueRow kChoices[] = {
    {.choice = 0, .line = 2, .reply = 2, .once = true},
    {.choice = 1, .line = 3, .reply = 3, .once = true},
    {.choice = 2, .line = 4, .reply = 4, .move = Move::kDeeper, .once = true},
    {.choice = 3, .line = 5, .reply = 5, .move = Move::kDeeper, .nextMenu = 1, .once = true, .open = false},
    {.choice = 4, .line = 6, .reply = 6, .move = Move::kDeeper, .nextMenu = 2, .once = true},
    {.choice = 5, .line = 7, .reply = 7, .move = Move::kEnd},

    {.level = 1, .choice = 0, .line = 8, .reply = 8, .once = true},
    {.level = 1, .choice = 1, .line = 9, .reply = 9, .once = true},
    {.level = 1, .choice = 2, .line = 10, .reply = 10, .once = true},
    {.level = 1, .choice = 3, .line = 11, .reply = 11, .move = Move::kBack},

    {.level = 1, .menu = 1, .choice = 0, .line = 12, .reply = 12, .once = true, .open = false},
    {.level = 1, .menu = 1, .choice = 1, .line = 13, .reply = 13, .once = true, .open = false},
    {.level = 1, .menu = 1, .choice = 2, .line = 14, .reply = 14, .once = true},
    {.level = 1, .menu = 1, .choice = 3, .line = 15, .reply = 15, .move = Move::kBack},

    {.level = 1, .menu = 2, .choice = 0, .line = 16, .reply = 16, .once = true},
    {.level = 1, .menu = 2, .choice = 1, .line = 17, .reply = 17, .once = true},
    {.level = 1, .menu = 2, .choice = 2, .line = 18, .reply = 18, .once = true},
    {.level = 1, .menu = 2, .choice = 3, .line = 19, .reply = 19, .once = true},
    {.level = 1, .menu = 2, .choice = 4, .line = 15, .reply = 15, .move = Move::kBack},
};
// clang-format on

constexpr SceneEntry kEntries[] = {{.from = {935, 314, kLeft}, .to = {750, 360}, .firstVisit = kTrophyRoomSeen}};

// Shared by followActorsSide() and the first foreground piece, so both change at the same column.
// x = 600 still counts as left, 601 as right.
constexpr int16 kLastColumnOfLeftSide = 600;
constexpr ForegroundPiece kForeground[] = {{.chunk = 14, .maxX = kLastColumnOfLeftSide, .maxY = 389}, {.chunk = 5}};

constexpr uint8 kBackgroundChannel = 1;
constexpr AmbientSound kAmbientSounds[] = {{.channel = kBackgroundChannel, .firstSample = 51}};
constexpr AmbientSound kDemoAmbientSounds[] = {{.channel = kBackgroundChannel, .firstSample = 14}};

// clang-format off
constexpr SceneAction kActions[] = {
    leavesTo(301, kCorridorFromTrophyRoom),
    saysEach(302, 304, 1),
    runs<&Scene4070::openTrophyBase>(305),
    saysEach(306, 307, 5),
    runs<&Scene4070::talkToDracula>(308),
    saysEach(309, 310, 7),
    runs<&Scene4070::remarkBySide>(311),
    saysEach(312, 317, 10),
    runs<&Scene4070::giveSlimmingTreatmentToDracula>(318),
    runs<&Scene4070::showFlyer>(319),
};
// clang-format on

PlayableSceneConfig scene4070Config(const KestravelEngine &engine) {
  return {
      .sceneId = 4070,
      .layout = {5, 5, 15},
      .viewport = {296, 88, 296},
      .startPose = {750, 360, kLeft},
      .walkableRegions = regionsUpTo(20),
      .layers = kLayers,
      .entries = kEntries,
      .actions = kActions,
      .speakers = kSpeakers,
      .idles = kIdles,
      .foreground = kForeground,
      .ambience =
          {.sound = AmbientAudioProfile::kRandom, .firstSample = 15, .samples = 5, .soundOneIn = 25, .soundVolume = 8},
      .ambientSounds = engine.isDemo() ? kDemoAmbientSounds : kAmbientSounds,
  };
}

Scene4070::Scene4070(KestravelEngine &engine) : PlayableScene(engine, scene4070Config(engine)) {
  // The layer has two frames, hence the range 0 to 1.
  tracks().addRandom(kLightLayer, 75, 0, 1, false);
}

// The base class chooses its audio first, then the demo redirects the one background channel.
// kDemoAmbientSounds numbers its sample for that archive, so the two must change together.
void Scene4070::selectAudio() {
  PlayableScene::selectAudio();
  if (engine().isDemo()) ambience().channel(kBackgroundChannel).setArchive("RESOURCE.S0D");
}

// Without a saved pose, kDraculaShown is derived afresh from the story progress: set from
// kBackAgain on, cleared before it. A Dracula who was raised earlier is then gone and the base
// must be opened again. With a saved pose the flag stays as it was, so he remains standing.
void Scene4070::initializeCustomPreviewState() {
  if (!hasSavedActiveActorPoseForCurrentState()) setFlag(kDraculaShown, flag(kDraculaProgress) >= kBackAgain);
}

// Also sets the visibility of Dracula's layer, so the figure and his clickable item come and go
// together. While he is present Duz just turns to the base, since opening it then yields no more
// than a remark.
void Scene4070::buildLook(SceneLook &look) {
  look.patch(_onRightSide ? 6 : 7);
  if (engine().restoredContentEnabled()) look.itemOfMaskValue(77, 4);
  if (!draculaPresent()) look.removeItem(kDraculaSpot);
  look.movement(kTrophyBaseSpot, kOpen, draculaPresent() ? kTurnsOnly : kWalksAndTurns);
  layers().setLayerVisible(kDraculaLayer, draculaPresent());
}

void Scene4070::prepareCustomComposite() { followActorsSide(); }  // silently, after a jump

void Scene4070::advanceCustomGameplayLoop(uint32 ms) {
  // A long frame can bring several ticks, and each one asks mayMutter() again, because a mutter
  // begun in one tick has to bar the next. Passing the roll of one in 50, half the mutters raise
  // the hand first and half are speech alone.
  for (unsigned ticks = _mutterClock.consumeFrames(ms); ticks > 0; --ticks) {
    if (!mayMutter() || !oneIn(50)) continue;
    if (oneIn(2))
      dracula().enter(kRaisingHand);
    else
      startRealtimeSpeakerLine(kMutterer, kMutterText, random(1));
  }
  if (followActorsSide()) ambience().playNoise(60, 50);
}

// One patch follows the side on which Duz stands. True when he has changed sides.
bool Scene4070::followActorsSide() {
  // At x = 650 with the flag true both sides agree and nothing happens; at x = 600 they differ.
  // The flag must flip before the look is applied, because buildLook() reads it to choose between
  // patches 6 and 7.
  if (_onRightSide == (actorPose().x > kLastColumnOfLeftSide)) return false;
  _onRightSide = !_onRightSide;
  applySceneStateToHotspotsAndPatches();
  return true;
}

// ---- Dracula by himself

bool Scene4070::draculaPresent() const { return flag(kDraculaShown) || flag(kDraculaProgress) >= kBackAgain; }

RandomIdleAnimation &Scene4070::dracula() { return idle(kDraculaLayer); }

// A blink counts as rest, while the hand states do not, so one gesture cannot start inside
// another.
bool Scene4070::mayMutter() {
  const bool atRest = dracula().state() == kResting || dracula().state() == kBlinking;
  const bool quiet = !_inConversation && !isAnybodySpeaking();
  return draculaPresent() && atRest && quiet && !actor().walking() && !layers().layerVisible(kScriptLayer);
}

// Runs when the idle table enters kHandRaised. If the line cannot start, no end of speech will
// follow to lower the hand, so he goes straight back to rest.
void Scene4070::mutterWithHandRaised() {
  if (!startRealtimeSpeakerLine(kGesturingMutterer, kMutterText, random(2), kGestureId)) dracula().enter(kResting);
}

void Scene4070::realtimeSpeechEnded(uint8 speechId, bool completed) {
  // A gesture that was cut short is ignored here, since stopMuttering() puts him at rest itself
  // and a lowering hand would disturb the scripted line that follows.
  if (speechId == kGestureId && completed) dracula().enter(kLoweringHand);
}

void Scene4070::stopMuttering() {
  stopRealtimeSpeech();
  dracula().enter(kResting);
}

// ---- The trophy base

void Scene4070::openTrophyBase() {
  // The order of the tests matters. Past the second one he is absent and the progress has moved on
  // from kAtHome, which is the one case that leads to the reward.
  if (draculaPresent()) return say(kRisingText, 4);
  if (flag(kDraculaProgress) == kAtHome) return raiseDracula();
  setFlag(kDraculaProgress, kRobbed);
  givePartReward(*this, kReward);
}

void Scene4070::liftLidAndLookLeft() {
  constexpr int kScrollStep = 8;

  const HiddenActor inTheFrames(*this);
  layers().showLayerAtFrame(kBoxLayer, 0);
  playAnimationFrames(kBoxLayer, AnimationFrameRange(0, 4, 75).unskippable());
  // Rounds up so that a remainder gets a step too: a distance of 20 gives (20 + 7) / 8 = 3 steps,
  // the last reaching 24. The moveTo() after the loop then sets the exact edge. A view already
  // there gives 0 steps and skips the scroll.
  const int from = view().x(), steps = (from - config().viewport.minX + kScrollStep - 1) / kScrollStep;
  const auto scroll = [&](uint8 step) { view().moveTo(from - step * kScrollStep); };
  if (steps > 0) playAnimationFrames(scroll, AnimationFrameRange(1, steps, 10).unskippable());
  view().moveTo(config().viewport.minX);  // it has begun to follow Duz again
  layers().setLayerVisible(kBoxLayer, false);
}

void Scene4070::raiseDracula() {
  liftLidAndLookLeft();
  {
    // The view is held for this block alone, so it is released before Duz walks off below.
    const StillView onDracula(*this);
    AnimationFrameRange rising(31, 100);
    rising.unskippable().soundAt(17, 49).residentSoundAt(21, 4).residentSoundAt(24, 4).soundAt(28, 50);
    // The flag is committed between the rising frames and the line, because speaker kDracula talks
    // on kDraculaLayer, which buildLook() keeps hidden until he counts as present.
    sequence()
        .sound(48)
        .resourceLayerFrames(kScriptLayer, 8, 31, {}, rising)
        .commitAndShow(kDraculaShown)
        .sayAs(kDracula, kRisingText, 1);
  }
  sequence().actorPath({753, 322, kUpRight}).actorPath(kBeforeDracula).say(kRisingText, 2);
}

// ---- Dealing with Dracula

void Scene4070::talkToDracula() {
  stopMuttering();
  if (flag(kDraculaProgress) >= kBackAgain) return talkAfterInterlude();
  if (flag(kDraculaProgress) != kAtHome || !draculaPresent()) return;

  Conversation talk(*this, kChoices, kDracula);
  // These rows start closed in kChoices. Choice 3 leads to menu 1 and opens if either topic is
  // known: with kDarirorodTalk alone set, it opens and shows choice 1 there, while choice 0 stays
  // closed.
  talk.open(0, 0, 3, flag(kVorezuvuMet) || flag(kDarirorodTalk));
  talk.open(1, 1, 0, flag(kVorezuvuMet));
  talk.open(1, 1, 1, flag(kDarirorodTalk));
  // While the player picks a line nobody speaks, and without this flag mayMutter() could let him
  // mutter over the menu.
  _inConversation = true;
  talk.greet(kDraculaGreeted);
  talk.run();
  _inConversation = false;
}

void Scene4070::talkAfterInterlude() {
  sequence().say(19).sayAs(kDracula, 19, 1).actorPath({200, 470, kDown}).say(19, 2);
  // The remark on progress is made once, as the flag then leaves kBackAgain and later talks end
  // here.
  if (flag(kDraculaProgress) != kBackAgain) return;
  remarkOnProgress(*this);
  setFlag(kDraculaProgress, kTalkedAgain);
}

void Scene4070::showFlyer() {
  stopMuttering();
  say(17);
  if (hasInventoryItem(DuzItem::kFlyer)) sayAs(kDracula, 17, 1);
}

// He throws his pillbox out of the window, where it lands before the castle.
void Scene4070::giveSlimmingTreatmentToDracula() {
  // 20 steps over 19 pictures; the doubled 0 holds the first one for an extra step.
  static constexpr uint8 kThrowing[] = {0, 0, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 13, 14, 15, 16, 17, 18};

  stopMuttering();
  say(kTreatmentText);
  if (!hasInventoryItem(DuzItem::kSlimmingTreatment) || !draculaPresent()) return;

  handTreatmentOver();
  sayAs(kDracula, kTreatmentText, 1);
  // The throwing frames on the script layer stand in for him, so his own layer is hidden meanwhile
  // and comes back at its rest frame.
  layers().setLayerVisible(kDraculaLayer, false);
  playResourceLayerSequence(kScriptLayer, 10, 19, kThrowing,
                            AnimationFrameRange(std::size(kThrowing), 100).unskippable());
  layers().showLayerAtFrame(kDraculaLayer, kRestFrame);
  setFlag(kThrownItem, kThrownItemThere);
}

void Scene4070::handTreatmentOver() {
  static constexpr uint8 kHanding[] = {13, 12, 11, 10, 9, 8, 7, 6, 5, 4, 3, 3, 3, 3, 2, 1, 0, 0, 0, 0, 0};
  static constexpr uint8 kTaking[] = {0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 16, 17, 18, 19, 20, 21, 22, 23, 24};

  // Lives to the end of the method, so it covers both the walk to {389, 347} and the walk back.
  const OpenFloor floor(*this);
  sequence().actorPath(kBeforeDracula).actorPath({389, 347, kUpRight});
  {
    const HiddenActor inTheFrames(*this);
    // The handing animation drives kDraculaLayer through kTaking, so the idle figure must let go
    // of that layer until resume().
    dracula().hold();
    AnimationFrameRange frames(std::size(kHanding), 75);
    playResourceLayerSequence(kScriptLayer, 15, 14, kHanding,
                              frames.unskippable().mappedLayerFrames(kDraculaLayer, kTaking));
    dracula().resume();
  }
  sequence().useUpItem(DuzItem::kSlimmingTreatment).actorPath(kBeforeDracula);
}

}  // namespace

std::unique_ptr<GameScene> createScene4070(KestravelEngine &engine) { return std::make_unique<Scene4070>(engine); }

}  // namespace Kestravel
