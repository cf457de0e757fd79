// The hideout. Duz finds Zuz here and passes things to her; in the end Vavizuzu and his accomplice catch them both.
#include <algorithm>

#include "chapter6/hideout.h"
#include "interface/inventory_handlers.h"
#include "scene/blinking_idle.h"
#include "scene/conversation.h"
#include "scene/playable_scene.h"

namespace Kestravel {
namespace {

// Runs one room in two ways: as cutscenes that start from an entry row and leave by themselves,
// and as visits in which clicks start the scripts in kActions. Story flags decide the look:
// buildLook reads kHideoutArrivalSeen and kDuzFreed to show Zuz and to open the passage, so a
// script sets the flag before it relies on the picture. Between clicks the gameplay loop starts
// Zuz's chatter, realtimeSpeechEnded counts it, and the loop then lets Duz answer. The scripts
// that use her layer hold its idle figure, which also keeps new chatter from starting.
struct Scene6070 final : PlayableScene {
  explicit Scene6070(KestravelEngine &engine);

  void initializeCustomPreviewState() override;
  void buildLook(SceneLook &look) override;
  void prepareCustomActorPathRoute(Common::Point start) override;
  void advanceCustomGameplayLoop(uint32 ms) override;
  void realtimeSpeechEnded(uint8 speechId, bool completed) override;
  void runExitSideEffectsAfterLoop() override;

  void arriveForRescue();
  void playAmbush();

  void discoverZuz();
  void talkToZuz();
  void passItem();
  void answerChatter();

  void openPassage() { say(flag(kDuzFreed) ? kOpenAlready : cue(2)); }
  void closePassage() { say(flag(kDuzFreed) ? kNoNeedVaried : kShutAlready); }
  void leaveForMuseum() { sequence().sound(kDoorOpensSound).leaveTo(kMuseumFromHideout); }
  void leaveForGallery() {
    if (flag(kDuzFreed)) leaveTo(kGallery);
  }

  TimedAnimationChannel _chatterClock{40};
  // 255 is no chatter line, so the first pick has nothing to avoid. _chatterLines counts the lines
  // finished since the last answer.
  uint8 _lastChatter = 255, _chatterLines = 0;
  // Set when a line of hers ends, but acted on in the gameplay loop, which waits until nobody
  // speaks and Duz stands still.
  bool _answerDue = false;
};

// These numbers are row numbers of kLayers, and the speakers below are row numbers of kSpeakers.
// Enum and table must keep the same order.
enum : uint8 { kZuzLayer, kArrivalLayer, kCaughtZuzLayer, kAccompliceLayer, kVavizuzuLayer };
enum : uint8 { kZuz, kChatteringZuz, kCaughtZuz, kPosedAccomplice, kAccomplice, kVavizuzu };  // speakers
enum : uint8 { kPassageSpot = 1, kZuzSpot = 4 };

constexpr uint8 kChatterId = 1, kLinesPerAnswer = 5;
constexpr uint16 kChatterText = 9, kAmbushText = 15;
constexpr uint8 kHandsOverToZuz = 1;        // an effect
constexpr uint16 kKeepsPaperHandler = 121;  // what "give" does with the pocket paper in other rooms

// 61 positions for 52 pictures. Picture 12 fills positions 13 to 19, a pause of 525 ms at the 75
// ms that arriveForRescue uses, and picture 51 is held at the end.
constexpr uint8 kArrivalFrames[] = {0,  0,  1,  2,  3,  4,  5,  6,  7,  8,  9,  10, 11, 12, 12, 12, 12, 12, 12, 12, 13,
                                    14, 15, 16, 17, 18, 19, 20, 21, 22, 23, 24, 25, 26, 27, 28, 29, 30, 31, 32, 33, 34,
                                    35, 36, 37, 38, 39, 40, 41, 42, 43, 44, 45, 46, 47, 48, 49, 50, 51, 51, 51};
// Scripts name positions in this map, not pictures. Positions 4 to 8 lead into his pose, 12 to 16
// show pictures 12, 7, 6, 5 and 0 to take him out of it, and 17 to 24 are the loop of his
// fidgeting.
constexpr uint8 kAccompliceFrames[] = {0, 1, 2, 3, 4,  5,  6,  7,  8,  9,  10, 11, 12,
                                       7, 6, 5, 0, 13, 14, 15, 16, 17, 18, 19, 0};
// Positions 1 to 4 show pictures 5 to 8, and 9 to 12 go back through 7, 6 and 5 to 0, so the same
// pictures serve for both directions.
constexpr uint8 kVavizuzuFrames[] = {0, 5, 6, 7, 8, 9, 10, 11, 12, 7, 6, 5, 0};

constexpr SceneLayerSpec kLayers[] = {
    {.chunk = 8, .frames = 25, .visible = false, .frame = 14},
    {.chunk = 9, .frames = 52, .map = kArrivalFrames, .visible = false},
    hiddenInFront(13, 5),
    hiddenInFront(12, 20, kAccompliceFrames),
    hiddenInFront(11, 13, kVavizuzuFrames),
};

// Frame 14 is where discoverZuz ends her animation and where her speakers rest, so idling takes
// over without a jump.
constexpr auto kZuzIdle = blinkingIdle(14);
constexpr IdleFigure kIdles[] = {{.layer = kZuzLayer, .millis = 125, .states = kZuzIdle}};

// The first two rows differ in volume alone: the second is for what Zuz says to herself.
constexpr Speaker kSpeakers[] = {
    {.anchor = {226, 140}, .colour = kZuzColour, .layer = kZuzLayer, .restFrame = 14, .millis = 125},
    {.anchor = {226, 140}, .colour = kZuzColour, .layer = kZuzLayer, .restFrame = 14, .millis = 125, .volume = 25},
    {.anchor = {258, 150}, .colour = kZuzColour, .layer = kCaughtZuzLayer, .millis = 125},
    {.anchor = {380, 168}, .colour = kAccompliceColour, .layer = kAccompliceLayer, .restFrame = 8, .millis = 125},
    {.anchor = {390, 150}, .colour = kAccompliceColour, .layer = kAccompliceLayer, .millis = 125},
    {.anchor = {456, 150}, .colour = kVavizuzuColour, .layer = kVavizuzuLayer, .restFrame = 4, .millis = 60},
};

// clang-format off
constexpr DialogueRow kChoices[] = {
    {.choice = 0, .line = 8, .reply = 8, .move = Move::kEnd, .effect = kHandsOverToZuz},
    {.choice = 1, .line = 4, .reply = 4, .once = true},
    {.choice = 2, .line = 5, .reply = 5, .once = true},
    {.choice = 3, .line = 6, .reply = 6, .once = true},
    {.choice = 4, .line = 7, .reply = 7, .once = true},
    {.choice = 5, .line = 9, .reply = 9, .move = Move::kEnd},
};
// clang-format on

constexpr SceneActorPose kBesideZuz = {252, 342, kUpLeft}, kRescuePlace = {648, 410, kUpLeft};

// The rows with a .to walk Duz in from the edge. The others put him in place and run a script or
// open the curtain.
constexpr SceneEntry kEntries[] = {
    {.state = kHideoutFromMuseum, .sound = kDoorShutsSound, .from = {944, 174, kLeft}, .to = {739, 346}},
    {.state = kHideoutFromGallery, .from = {197, 313, kRight}, .to = {290, 354}},
    {.state = kHideoutBeforeRescue, .from = kBesideZuz, .then = script<&Scene6070::arriveForRescue>()},
    {.state = kHideoutAmbush, .from = {290, 336, kRight}, .then = script<&Scene6070::playAmbush>()},
    {.state = kHideoutAfterRescue, .from = kRescuePlace, .then = kOpensCurtain},
    {.state = kHideoutFromCell, .from = kBesideZuz, .then = kOpensCurtain},
};

// Region 8 exists on the map only once buildLook has turned region 10 into it. In there chunk 7
// covers Duz, elsewhere chunk 5 does, with a limit that changes at x 578: at y 380 it covers him
// at x 600 but not at x 500.
constexpr RegionSet kInPassage = regions(8);
constexpr ForegroundPiece kForeground[] = {
    {.chunk = 7, .level = ForegroundPiece::kOverAll, .inRegions = kInPassage},
    {.chunk = 5, .level = ForegroundPiece::kOverAll, .maxX = 577, .maxY = 377, .inRegions = ~kInPassage},
    {.chunk = 5, .level = ForegroundPiece::kOverAll, .minX = 578, .maxY = 384, .inRegions = ~kInPassage},
};

constexpr RouteRule kRouteRules[] = {
    {.from = 7, .to = 1, .facing = kLeft, .steps = kShortSteps, .stepsOf = kLeft},
    {.stretch = RouteRule::kLast,
     .facing = kUpRight,
     .steps = kShortSteps,
     .stepsOf = kUpRight,
     .target = {944, kAnywhere}},
};

// clang-format off
constexpr SceneAction kActions[] = {
    saysEach(301, 302, 1),
    runs<&Scene6070::discoverZuz>(303),
    runs<&Scene6070::leaveForMuseum>(304),
    says(305, 4),
    runs<&Scene6070::talkToZuz>(306),
    says(307, 5),
    runs<&Scene6070::passItem>(308),
    runs<&Scene6070::openPassage>(309),
    runs<&Scene6070::closePassage>(310),
    runs<&Scene6070::leaveForGallery>(311),
};
// clang-format on

PlayableSceneConfig scene6070Config(uint16 state) {
  // The preview test relies on the numeric order of the states: those from kHideoutBeforeRescue to
  // kHideoutFromCell go without it.
  PlayableSceneConfig config = {
      .sceneId = 6070,
      .layout = {15, 5, 13},
      .viewport = {168, 104, 256},
      .startPose = kBesideZuz,
      .walkableRegions = regionsUpTo(6),
      .presentsPreview = state < kHideoutBeforeRescue || state > kHideoutFromCell,
      .layers = kLayers,
      .entries = kEntries,
      .actions = kActions,
      .speakers = kSpeakers,
      .idles = kIdles,
      .foreground = kForeground,
      .routeRules = kRouteRules,
      .ambience = kMuseumMusic,
  };
  // The ambush has its own text stage and palette, and no foreground pieces are laid over its
  // figures.
  if (state == kHideoutAmbush) {
    config.textStage = 609;
    config.paletteChunk = 14;
    config.foreground = {};
  }
  return config;
}

// The state is read from the engine because this argument is evaluated before the base class
// exists, when mainFlowState() cannot be called yet.
Scene6070::Scene6070(KestravelEngine &engine)
    : PlayableScene(engine, scene6070Config(engine.gameState().mainFlowState)) {}

void Scene6070::initializeCustomPreviewState() {
  // Clearing the flag hides Zuz for this cutscene, as buildLook shows her only when it is set.
  // arriveForRescue sets it again at its end.
  if (mainFlowState() == kHideoutBeforeRescue) setFlag(kHideoutArrivalSeen, 0);
  if (mainFlowState() == kHideoutFromMuseum)
    gameState().setFixedInventoryVerbHandler(DuzItem::kPocketPaper, kGive, InventoryHandler::kAsksForPartner);
}

void Scene6070::buildLook(SceneLook &look) {
  // As long as Zuz is undiscovered, her spot is turned into the passage's, so that it does not
  // give her away.
  if (flag(kHideoutArrivalSeen))
    look.movement(kPassageSpot, kLook, kTurnsOnly);
  else
    look.turnItem(kZuzSpot, kPassageSpot);

  // The open passage turns region 10 into 8, the one that kInPassage tests, and its walk point is
  // the place where the entry from the gallery begins.
  if (flag(kDuzFreed)) {
    look.patch(6).turnRegion(9, 0).turnRegion(10, 8).walkPoint(kPassageSpot, {197, 313});
    look.movement(kPassageSpot, kWalk, kWalksOn).movement(kPassageSpot, kLook, kTurnsOnly);
  } else {
    // While it is shut, both of its regions become part of region 2.
    look.turnRegion(9, 2).turnRegion(10, 2);
  }

  // In the ambush kCaughtZuzLayer takes the place of her usual layer, so the two are not shown
  // together.
  const bool ambush = mainFlowState() == kHideoutAmbush;
  layers().setLayerVisible(kZuzLayer, flag(kHideoutArrivalSeen) && !ambush);
  for (uint8 layer : {kCaughtZuzLayer, kAccompliceLayer, kVavizuzuLayer}) layers().setLayerVisible(layer, ambush);
}

// He passes the middle of the room on the side that he is nearer to.
void Scene6070::prepareCustomActorPathRoute(Common::Point start) {
  // The dividing height depends on the end he starts from. From {739, 346} he goes by 5 and 6, as
  // 346 is below 360; from {290, 354} he goes by 6 and 5, as 354 is below 400.
  if (start.x >= 600) return start.y >= 360 ? setRoute(1, 2, {3, 4, 2}) : setRoute(1, 2, {5, 6, 2});
  return start.y >= 400 ? setRoute(2, 1, {4, 3, 1}) : setRoute(2, 1, {6, 5, 1});
}

void Scene6070::runExitSideEffectsAfterLoop() {
  // Undoes the handler that initializeCustomPreviewState installs, which must not stay behind in
  // other rooms.
  gameState().setFixedInventoryVerbHandler(DuzItem::kPocketPaper, kGive, kKeepsPaperHandler);
  // By now the flow state names the destination. The ways to the cell, the rescue and the lair
  // have already cleared the screen in their scripts.
  if (mainFlowState() == kMuseumFromHideout || mainFlowState() == kGallery) fadePaletteToBlack();
}

// ---- The two cutscenes

void Scene6070::arriveForRescue() {
  view().fixAt(136);
  runCurtainRevealFromBlack();
  walkActiveActorTo(kRescuePlace);
  waitSceneMillis(2000, false);
  layers().setLayerVisible(kArrivalLayer, true);
  playAnimationFrames(kArrivalLayer, AnimationFrameRange(0, 60, 75));
  runCurtainClearToBlack();
  // The state after the rescue starts Duz at kRescuePlace, where this walk has left him.
  sequence().commit(kHideoutArrivalSeen).leaveTo(kCellRescue);
}

void Scene6070::playAmbush() {
  // Ends on position 8, the rest frame of kPosedAccomplice, so that his line starts from the pose
  // just reached.
  playAnimationFrames(kAccompliceLayer, AnimationFrameRange(4, 8, 125));
  sayAs(kPosedAccomplice, kAmbushText, 0);
  playAnimationFrames(kAccompliceLayer, AnimationFrameRange(12, 16, 125));
  // The loop runs on while the others talk. Its number is kept because it has to stop before he
  // speaks again: loop and speech would both set the frame of his layer.
  const unsigned fidgeting = tracks().addRange(kAccompliceLayer, 125, 17, 24);

  playAnimationFrames(kVavizuzuLayer, AnimationFrameRange(1, 4, 60));
  sayAs(kVavizuzu, kAmbushText, 1);
  playAnimationFrames(kVavizuzuLayer, AnimationFrameRange(9, 12, 60));
  // Positions 12 and 0 show the same picture, so nothing jumps.
  layers().setLayerFrame(kVavizuzuLayer, 0);
  say(kAmbushText, 2);
  sayAs(kCaughtZuz, kAmbushText, 3);

  tracks().setActive(fidgeting, false);
  // The loop may have stopped anywhere from 17 to 24.
  layers().setLayerFrame(kAccompliceLayer, 0);
  sayAs(kAccomplice, kAmbushText, 4);
  runCurtainClearToBlack();
  leaveTo(kLair);
}

// ---- Zuz

// Left alone, she talks to herself, and after some lines Duz answers.
void Scene6070::advanceCustomGameplayLoop(uint32 ms) {
  // A held idle figure means that a script is using her.
  if (!layers().layerVisible(kZuzLayer) || idle(kZuzLayer).held()) return;
  for (unsigned ticks = _chatterClock.consumeFrames(ms); ticks > 0; --ticks) {
    if (isAnybodySpeaking() || actor().walking()) return;
    if (_answerDue) return answerChatter();
    // One chance in 100 per tick of 40 ms makes about four seconds of silence on average.
    if (!oneIn(100)) continue;
    _lastChatter = pickOther(randomSource(), 0, 5, _lastChatter);
    startRealtimeSpeakerLine(kChatteringZuz, kChatterText, _lastChatter, kChatterId);
  }
}

void Scene6070::realtimeSpeechEnded(uint8 speechId, bool completed) {
  // The order of the tests matters: the count goes up only for chatter that was heard to its end.
  // After four whole lines and one cut short it stands at 4, and the next whole line makes the
  // answer due.
  if (speechId != kChatterId || !completed || ++_chatterLines < kLinesPerAnswer) return;
  _chatterLines = 0;
  _answerDue = true;
}

void Scene6070::answerChatter() {
  _answerDue = false;
  const Common::Point zuz = hotspots().actionTarget(kZuzSpot).look;
  turnActor(calculateFacingTowardPoint(actorPose().x, actorPose().y, zuz.x, zuz.y));
  startRealtimeSecondarySpeechLine(kChatterText, 5);
}

void Scene6070::discoverZuz() {
  // Once she has been found, or Duz has been freed, this is an ordinary remark.
  if (flag(kHideoutArrivalSeen) || flag(kDuzFreed)) return say(5);

  idle(kZuzLayer).hold();
  say(engine().restoredContentEnabled() && random(1) ? 3 : kChoiceText);
  // The flag comes before the animation, which would otherwise play on a hidden layer.
  sequence().commitAndShow(kHideoutArrivalSeen);
  playAnimationFrames(kZuzLayer, AnimationFrameRange(0, 14, 40));
  for (uint8 line = 0; line < 3; ++line) {
    sayAs(kZuz, kReplyText, line);
    say(kChoiceText, line + 1);
  }
  sayAs(kZuz, kReplyText, 3);
  idle(kZuzLayer).resume();
}

void Scene6070::talkToZuz() {
  stopRealtimeSpeech();
  idle(kZuzLayer).hold();
  // Stopping her chatter can leave her in the middle of a word, so her mouth is put back to rest
  // by hand.
  layers().setLayerFrame(kZuzLayer, kSpeakers[kZuz].restFrame);

  Conversation talk(*this, kChoices, kZuz);
  // The row can be ignored, since a single row of kChoices carries an effect.
  talk.onEffect = [this](const DialogueRow &) {
    runCurtainClearToBlack();
    leaveTo(kCell);
    return false;
  };
  talk.run();
  idle(kZuzLayer).resume();
}

void Scene6070::passItem() {
  // Both maps have 15 positions and run in step. Zuz waits for eight of them, 600 ms, and reaches
  // out from position 8, while Duz holds picture 5 from 7 to 9.
  static constexpr uint8 kGiving[] = {0, 11, 10, 9, 8, 7, 6, 5, 5, 5, 4, 3, 2, 1, 0};
  static constexpr uint8 kTaking[] = {14, 14, 14, 14, 14, 14, 14, 14, 19, 20, 21, 22, 23, 24, 14};

  if (usedItem() == DuzItem::kPocketPaper) return say(8);
  const auto item = std::ranges::find(kPassedItems, usedItem(), &PassedItem::duz);
  // Things without a row in kPassedItems stay with Duz and get a remark.
  if (item == std::end(kPassedItems)) return say(cue(7, 0, 2));

  say(6);
  idle(kZuzLayer).hold();
  runActorReplacement(ActionOverlaySpec(10, 12, kGiving, 75).mappedLayerFrames(kZuzLayer, kTaking));
  idle(kZuzLayer).resume();
  // The same thing has one number among Zuz's belongings and another among Duz's, and the row
  // holds both.
  gameState().addInventoryItem(kOwnerZuz, item->zuz);
  sequence().useUpItem(item->duz);
}

}  // namespace

std::unique_ptr<GameScene> createScene6070(KestravelEngine &engine) { return std::make_unique<Scene6070>(engine); }

}  // namespace Kestravel
