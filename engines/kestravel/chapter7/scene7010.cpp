// The mansion's garden, where a new game begins: the band, the dog house, and the gate where Vavizuzu stops Zuz.
#include "chapter7/guests.h"
#include "chapter7/interception.h"
#include "chapter7/mansion.h"
#include "host/common/log.h"
#include "scene/playable_scene.h"

namespace Kestravel {
namespace {

using namespace MansionGarden;

// Runs the garden from entry to exit. The tables describe what stands in the room, and the hooks
// fit it to the game: buildLook() reads the evidence and the dog's flag, followTheTune() matches
// the musician to the running cue. An action leads to a line, another room or a method. Giving the
// bone clears kDogInGarden, which also governs the dog's layer and one ambient sound, and sets
// kJosephAway for Joseph's hall. The gate asks for the joined finds before it hands over to
// Interception.
struct Scene7010 final : PlayableScene {
  explicit Scene7010(KestravelEngine &engine);

  void initializeCustomPreviewState() override;
  void buildLook(SceneLook &look) override;
  void runCustomEntrySequence() override;
  void advanceCustomGameplayLoop(uint32 ms) override { _guests.advance(ms); }
  void drawCustomForegroundComposite() override;
  void musicCueStarted(uint8) override { followTheTune(); }

  void walkIn();
  void followTheTune();
  void talkToMusician();
  void lookAtGate();
  void goToGate();

  void giveBoneToDog();
  void callToDog(uint8 line);
  void playLeavingDog(AnimationFrameRange frames);
  void showDogCloseUp();

  Guests _guests{*this, {0, 8, true}, {4, 12, true}};
  // Moves the overlay while Zuz calls the dog; callToDog() switches it on for the length of a
  // line. The base class is built before this member, so tracks() and overlay() can be used here.
  unsigned _callingTrack = tracks().addStableRandom(overlay().layer, 150, 10, 14, true, false);
  // Both live in the scene object and not in the flags, so a newly made scene starts with an
  // unnamed gate and an unknown musician.
  bool _gateNamed = false, _musicianMet = false;
};

enum : uint8 { kPlaying, kPlayingMainTune };
enum : uint8 { kEyesOpen, kEyesShut };

enum : uint8 { kGateSpot = 3, kKnownGateName = 5 };
constexpr SceneActorPose kAtGardenEntrance = {363, 479, kUpRight}, kInGarden = {388, 454, kUpRight};

// The maps turn a position in an animation into a picture, and the frame ranges in the methods
// count positions. Position 27 of kLeavingDogFrames, for example, is picture 26, the last of that
// layer's 27.
constexpr uint8 kDogFrames[] = {0, 1, 2, 1};
constexpr uint8 kLeavingDogFrames[] = {0,  0,  1,  2,  3,  4,  5,  6,  7,  8,  9,  10, 11, 12,
                                       13, 14, 15, 16, 17, 18, 19, 20, 21, 22, 23, 24, 25, 26};
constexpr uint8 kReactionFrames[] = {0,  0,  1,  2,  3,  4,  5,  6,  7,  7,  7,  7,  7,  7,  7,  7,  7,  7,  6,
                                     5,  4,  3,  2,  1,  0,  0,  1,  2,  3,  4,  5,  6,  7,  8,  9,  10, 11, 12,
                                     13, 14, 15, 16, 17, 18, 19, 20, 21, 22, 23, 24, 25, 26, 27, 28, 29, 30, 31};
constexpr uint8 kVavizuzuFrames[] = {0,  0,  1,  2,  3,  4,  5,  6,  7,  8,  9,  10, 11, 12, 13, 14, 15, 16, 17,
                                     18, 19, 20, 21, 22, 23, 24, 25, 20, 19, 18, 13, 12, 11, 10, 9,  8,  7,  6,
                                     5,  4,  3,  2,  1,  0,  35, 13, 26, 27, 28, 29, 30, 31, 32, 33, 34, 13, 36};
constexpr uint8 kMusicianFrames[] = {0,  1,  2, 3, 4, 5, 6,  5,  7,  8,  9,  10, 11, 12,
                                     13, 21, 9, 8, 7, 0, 14, 15, 16, 17, 18, 19, 20};
constexpr uint8 kZuzAtDogHouseFrames[] = {0,  1,  2,  3,  4,  5,  6,  7,  8,  9,  10, 19,
                                          20, 21, 10, 11, 12, 13, 14, 15, 16, 17, 18, 22};

// The rows stand in the order of the layer numbers: 0 to 3 are the guests, then kDogLayer = 4 up
// to kBlinkLayer = 9. A row that moves takes its number with it, so the enum must follow.
constexpr SceneLayerSpec kLayers[] = {
    {.chunk = 10, .frames = 16},
    {.chunk = 10, .frames = 16},
    {.chunk = 10, .frames = 16},
    {.chunk = 10, .frames = 16},
    {.chunk = 12, .frames = 3, .map = kDogFrames, .loopMillis = 60},
    {.chunk = 16, .frames = 27, .map = kLeavingDogFrames, .visible = false},
    {.chunk = 14, .frames = 32, .map = kReactionFrames, .visible = false},
    {.chunk = 11, .frames = 37, .map = kVavizuzuFrames, .visible = false},
    {.stratum = SceneAnimationStratum::kForeground, .chunk = 8, .frames = 22, .map = kMusicianFrames},
    {.stratum = SceneAnimationStratum::kForeground, .chunk = 9, .frames = 2},
};

// Both states lead back to themselves, so the musician stays in one loop until followTheTune()
// enters the other.
constexpr IdleState kMusicianIdle[] = {
    /* kPlaying */ {.first = 0, .last = 7, .next = kPlaying},
    /* kPlayingMainTune */ {.first = 20, .last = 26, .next = kPlayingMainTune},
};
constexpr IdleState kBlinkIdle[] = {
    /* kEyesOpen */ {.first = 0, .last = 0, .next = kEyesOpen, .chances = {{{5, kEyesShut}}}},
    /* kEyesShut */ {.first = 1, .last = 1, .next = kEyesOpen},
};
constexpr IdleFigure kIdles[] = {
    {.layer = kMusicianLayer, .millis = 75, .states = kMusicianIdle},
    {.layer = kBlinkLayer, .millis = 150, .states = kBlinkIdle},
};

// The rows follow the speakers' enum. Vavizuzu has two, which share a layer but rest at different
// positions. The last one, kZuzAtDogHouse, names no layer, because _callingTrack does the moving
// for her.
constexpr Speaker kSpeakers[] = {
    {.anchor = {770, 227}, .colour = kVavizuzuColour, .layer = kVavizuzuLayer, .restFrame = 14, .millis = 125},
    {.anchor = {750, 232}, .colour = kVavizuzuColour, .layer = kVavizuzuLayer, .restFrame = 22, .millis = 125},
    {.anchor = {250, 310},
     .colour = {51, 34, 57},
     .layer = kMusicianLayer,
     .restFrame = 11,
     .frames = 4,
     .millis = 125},
    {.anchor = {526, 265}, .colour = kZuzColour},
};

constexpr ForegroundPiece kForeground[] = {
    {.chunk = 6, .level = ForegroundPiece::kOverActorOnly, .inRegions = regions(1)},
    {.chunk = 7, .level = ForegroundPiece::kOverActorOnly, .inRegions = regions(1)},
    {.chunk = 5, .level = ForegroundPiece::kOverActorOnly, .inRegions = ~regions(1)},
};

constexpr RouteRule kRouteRules[] = {
    {.from = 3, .to = 2, .facing = kUpRight, .steps = kZuzsSteps, .stepsOf = kLeft},
    {.from = 2, .to = 1, .facing = kUpRight, .heading = RouteRule::kRightAndNotDown},
    {.stretch = RouteRule::kLast, .from = 3, .to = 3, .facing = kLeft},
    {.stretch = RouteRule::kLast, .from = 1, .to = 1, .facing = kUpRight, .heading = RouteRule::kRightAndNotDown},
};

constexpr AmbientSound kAmbientSounds[] = {
    {.channel = 0, .firstSample = 13, .volume = 50, .when = {kDogInGarden}},
    {.channel = 1, .firstSample = 11, .volume = 50},
    {.channel = 2, .firstSample = 12},
};

// clang-format off
constexpr SceneAction kActions[] = {
    leavesTo(301, kBowlHallFromGarden),
    says(302, 1),
    saysBy(303, 2, {kDogInGarden}),
    runs<&Scene7010::goToGate>(304),
    runs<&Scene7010::lookAtGate>(305),
    runs<&Scene7010::giveBoneToDog>(307),
    runs<&Scene7010::talkToMusician>(308),
    says(309, 9),
};
// clang-format on

PlayableSceneConfig scene7010Config() {
  return {
      .sceneId = 7010,
      .layout = {19, 5, 18},
      .viewport = {0, 0, 208},
      .startPose = kInGarden,
      .loadsActorDepthTables = false,
      .loadsInventoryActionTables = false,
      .layers = kLayers,
      .actions = kActions,
      .speakers = kSpeakers,
      .idles = kIdles,
      .foreground = kForeground,
      .routeRules = kRouteRules,
      .walkArea = {.minX = 363, .maxX = 616},
      .ambience = bandAt(50),
      .ambientSounds = kAmbientSounds,
  };
}

Scene7010::Scene7010(KestravelEngine &engine) : PlayableScene(engine, scene7010Config()) {}

void Scene7010::initializeCustomPreviewState() {
  // The tune may already be running when she comes in, so the musician is matched to it here and
  // not just when a new cue starts.
  _guests.begin();
  followTheTune();
}

void Scene7010::buildLook(SceneLook &look) {
  look.movement(kGateSpot, kWalk, kTurnsOnly);
  if (_gateNamed) look.name(kGateSpot, kKnownGateName);
  // Without evidence there is no patch; some evidence gives patch 17 and full evidence patch 18.
  if (flag(kVavizuzuEvidence)) look.patch(flag(kVavizuzuEvidence) == kFullEvidence ? 18 : 17);
  layers().setLayerVisible(kDogLayer, flag(kDogInGarden));
}

void Scene7010::runCustomEntrySequence() {
  if (mainFlowState() == kGardenFromBowlHall) {  // the player has control while she walks
    setActiveActorPose({120, 331, kUpRight});
    startPlayerDirectedActorPath({390, 453, kKeepFacing});
    return;
  }

  // The garden is silent until the player has control, and so are her steps.
  ambience().pause(true);
  walkIn();
  // Skipping the walk drops the line too, but both ways reach the end of the pause below.
  if (!keys().skipped()) say(0);
  ambience().pause(false);
}

void Scene7010::walkIn() {
  // This object lives until the method returns, so it covers the start and the finish of the walk.
  const StillView still(*this);
  setActiveActorPose(kAtGardenEntrance);
  startConcurrentActorPath(kInGarden);
  finishConcurrentActorPath();
}

// This piece stands in front of her overlays, wherever she is.
void Scene7010::drawCustomForegroundComposite() {
  if (actorReplaced()) drawBlocks(6);
}

// ---- The musician and the gate

void Scene7010::followTheTune() {
  // While talkToMusician() holds the idle, a new cue must not take the layer away from it. That
  // method calls this one again after resume(), which catches up with a change of tune during the
  // talk.
  if (idle(kMusicianLayer).held()) return;
  const bool mainTune = gameState().musicCue == kMainTune;
  idle(kMusicianLayer).enter(mainTune ? kPlayingMainTune : kPlaying);
  // The new state's first position is put on the layer at once, so no picture of the old tune is
  // left standing.
  layers().setLayerFrame(kMusicianLayer, idle(kMusicianLayer).position());
  layers().setLayerVisible(kBlinkLayer, !mainTune);
}

void Scene7010::talkToMusician() {
  static constexpr std::array<uint8, 2> kFirstReplies[] = {{0, 3}, {0, 4}, {3, 4}}, kLaterReplies = {1, 2};

  say(7, 0);
  // The idle is held before the layer is played by hand, or both would set its frames. The eyes
  // are a layer of their own and are hidden for the talk; followTheTune() brings them back unless
  // the main tune is on.
  idle(kMusicianLayer).hold();
  layers().setLayerVisible(kBlinkLayer, false);
  // This ends at position 11, which is the musician's rest frame as a speaker, so his replies
  // follow without a jump.
  playAnimationFrames(kMusicianLayer, AnimationFrameRange(7, 11, 75));
  // The first talk draws one of three pairs, so that index 1 plays replies 0 and 4. Later talks in
  // the same scene object play 1 and 2.
  for (uint8 reply : _musicianMet ? kLaterReplies : kFirstReplies[random(2)]) sayAs(kMusician, 8, reply);
  _musicianMet = true;

  sequence().say(7, 1).layerFrames(kMusicianLayer, AnimationFrameRange(15, 19, 75));
  idle(kMusicianLayer).resume();
  followTheTune();
  sequence().actorPath(poseAt(kAtGardenEntrance, kDown)).say(7, 2);
}

void Scene7010::lookAtGate() {
  if (_gateNamed) return say(4, hasInventoryItem(ZuzItem::kJoinedFinds) ? 2 : 1);
  say(4, 0);
  _gateNamed = true;
  // The gate's new name is put on by buildLook(), so the look has to be applied again once
  // _gateNamed is set.
  applySceneStateToHotspotsAndPatches();
}

void Scene7010::goToGate() {
  if (!hasInventoryItem(ZuzItem::kJoinedFinds)) return say(3, 0);
  // If she has the finds but has not yet looked at the gate, she does so now, so its name is known
  // before Vavizuzu stops her.
  if (!_gateNamed) lookAtGate();
  Interception(*this).play();
}

// ---- The dog house

void Scene7010::giveBoneToDog() {
  if (!flag(kDogInGarden)) return say(6, 0);

  // From here until finish() the overlay stands in for Zuz. The close-up plays before that call,
  // while she is still at the dog house.
  overlay().begin(15, 23, kZuzAtDogHouseFrames, SceneAnimationStratum::kTop, true, true);
  playAnimationFrames(overlay(), AnimationFrameRange(1, 10, 75).unskippable());
  callToDog(1);
  callToDog(2);
  // The dog's departure is cut in two: positions 1 to 5 play between her calls, 6 to 27 after the
  // close-up.
  playLeavingDog({1, 5, 60});
  callToDog(3);
  playAnimationFrames(overlay(), AnimationFrameRange(11, 23, 75).unskippable());
  showDogCloseUp();
  overlay().finish();

  sequence().useUpItem(ZuzItem::kBone);
  playLeavingDog(AnimationFrameRange(6, 27, 60).soundAt(14, 19, 80).soundAt(21, 19, 80).soundAt(27, 19, 80));
  // buildLook() looks after kDogLayer alone, so the layer of the leaving dog has to be hidden by
  // hand.
  layers().setLayerVisible(kLeavingDogLayer, false);
  // Clearing kDogInGarden makes a later attempt end at the first line of this method. kJosephAway
  // is set last and is what empties Joseph's place in his hall.
  sequence().commit(kDogInGarden, 0).say(6, 4).commit(kJosephAway);
}

void Scene7010::callToDog(uint8 line) {
  // The dog's loop rests while she speaks and is given back afterwards. The track is reset after
  // it is switched off, so that the next call does not start in the middle of the last one.
  loopLayer(kDogLayer, false);
  tracks().setActive(_callingTrack, true);
  sayAs(kZuzAtDogHouse, 6, line);
  tracks().setActive(_callingTrack, false);
  tracks().reset(_callingTrack);
  loopLayer(kDogLayer, true);
}

void Scene7010::playLeavingDog(AnimationFrameRange frames) {
  // The two layers show the same dog, so one is hidden before the other appears.
  layers().setLayerVisible(kDogLayer, false);
  layers().setLayerVisible(kLeavingDogLayer, true);
  playAnimationFrames(kLeavingDogLayer, frames.unskippable());
}

void Scene7010::showDogCloseUp() {
  // Missing chunks cost just the clip: the warning returns to giveBoneToDog(), which goes on to
  // use up the bone and set the flags.
  if (!resources().validateChunkRange(19, 21)) return warning("Scene 7010 failed to load the dog close-up clip");
  playFullscreenDeltaAnimation(19, 20, 21, 12, 60);
}

}  // namespace

std::unique_ptr<GameScene> createScene7010(KestravelEngine &engine) { return std::make_unique<Scene7010>(engine); }

}  // namespace Kestravel
