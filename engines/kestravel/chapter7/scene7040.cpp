// Joseph's hall, where he keeps the guest list. He is away once the dog has left its house.
#include "chapter7/hall_door.h"
#include "chapter7/mansion.h"
#include "scene/conversation.h"
#include "scene/playable_scene.h"

namespace Kestravel {
namespace {

using namespace JosephsHall;

// Runs Joseph's hall in two forms, chosen by kJosephAway: with him at his list, or with the
// aftermath in his place. buildLook() swaps hotspots and layers accordingly, and the methods ask
// the same flag before they talk, take or try the door. The visitors seen at the door open choices
// in the talk and make the find worth taking. Taking it leads straight into the cloakroom, and the
// exit hook then brings Joseph back for her return.
struct Scene7040 final : PlayableScene {
  explicit Scene7040(KestravelEngine &engine);

  void buildLook(SceneLook &look) override;
  void drawCustomComposite() override;
  void advancePrimarySpeechAnimation(uint32 ms) override;
  void runExitSideEffectsAfterLoop() override;

  bool josephIsAway() const { return flag(kJosephAway); }
  void startAftermathLoop() { tracks().setActive(_aftermathTrack, true); }

  void greetJoseph();
  void talkToJoseph();
  void enterCloakroom();
  void lookAtFind();
  void takeFind();
  void takeBowlFind() { sequence().giveItem(ZuzItem::kBowlFind); }
  void tryDoor();

  // The loop is added switched off. The aftermath's idle table starts it on entering
  // kAftermathEnds, through startAftermathLoop().
  unsigned _aftermathTrack;
  // How long the present line has been running; zero while nobody speaks.
  uint32 _lineMillis = 0;
};

enum : uint8 { kStanding, kGlancing, kCheckingList };
enum : uint8 { kAftermathBegins, kAftermathEnds, kAftermathRests, kAftermathStirs };

// The figure is Joseph, or the aftermath of the dog's escape, which covers a part of the door and of the floor.
enum : uint8 { kDoorSpot = 2, kFigureSpot = 8, kAftermathOnDoor, kAftermathOnFloor };
constexpr uint8 kAftermathRegion = 7;

constexpr Common::Point kAtCloakroom = {600, 306}, kAtAftermath = {242, 326};

// Positions 1 to 25 rise to picture 6, swing between 4 and 6, and stop at 4. Positions 26 to 29
// then go down through 3, 2 and 1 to 0, which is why the idle table is cut between 25 and 26.
constexpr uint8 kAftermathFrames[] = {0, 0, 1, 2, 3, 4, 5, 6, 5, 4, 5, 6, 5,  4, 5, 6, 5, 4, 5, 6, 5,
                                      4, 5, 6, 5, 4, 3, 2, 1, 0, 7, 8, 9, 10, 7, 0, 0, 0, 0, 0, 0, 0};
constexpr uint8 kJosephFrames[] = {0,  1,  2,  3,  4,  5,  6,  1,  28, 29, 30, 0,  7,  8, 9, 10, 11, 12, 13, 14,
                                   15, 16, 17, 18, 19, 20, 21, 22, 23, 24, 25, 26, 27, 1, 0, 0,  0,  0,  0,  0};
constexpr uint8 kFirstVisitorFrames[] = {
    0,  49, 49, 0,  1,  2,  3,  4,  5,  6,  7,  8,  9,  10, 11, 12, 13, 14, 15, 16, 17, 14, 18, 19, 20, 21,
    25, 26, 27, 28, 29, 30, 31, 32, 33, 34, 35, 36, 34, 33, 36, 35, 34, 35, 36, 34, 33, 36, 35, 33, 36, 35,
    33, 34, 35, 36, 34, 33, 34, 35, 36, 34, 33, 36, 35, 34, 33, 34, 35, 36, 34, 33, 36, 35, 34, 35, 36, 34,
    33, 36, 35, 33, 36, 35, 33, 34, 35, 36, 34, 33, 34, 35, 36, 34, 33, 36, 35, 34, 33, 32, 31, 30, 29, 28,
    27, 26, 25, 21, 22, 23, 24, 21, 37, 38, 39, 40, 41, 42, 43, 44, 45, 46, 47, 48, 49, 0,  0,  0};
constexpr uint8 kSecondVisitorFrames[] = {0,  0,  1,  2,  3,  4,  5,  6,  7,  8,  9,  10, 11, 12, 13, 14,
                                          15, 16, 17, 18, 19, 20, 21, 22, 23, 24, 25, 26, 27, 28, 29, 30,
                                          31, 27, 26, 25, 24, 19, 32, 33, 34, 35, 36, 37, 38, 39, 40, 41,
                                          42, 43, 44, 45, 46, 47, 48, 49, 50, 51, 52, 53, 54, 55, 55, 55};

constexpr SceneLayerSpec kLayers[] = {
    {.chunk = 17, .frames = 9, .visible = false},
    {.chunk = 16, .frames = 11, .map = kAftermathFrames, .visible = false},
    {.chunk = 12, .frames = 3, .visible = false},
    {.chunk = 11, .frames = 31, .map = kJosephFrames},
    {.chunk = 14, .frames = 50, .map = kFirstVisitorFrames, .visible = false},
    {.chunk = 15, .frames = 56, .map = kSecondVisitorFrames, .visible = false},
};

// Both other states fall back to kStanding. Checking the list starts at position 0, the standing
// picture, so it can follow without a jump.
constexpr IdleState kJosephIdle[] = {
    /* kStanding */ {.first = 0, .last = 0, .next = kStanding, .chances = {{{50, kCheckingList}, {15, kGlancing}}}},
    /* kGlancing */ {.first = 1, .last = 1, .next = kStanding},
    /* kCheckingList */ {.first = 0, .last = 6, .next = kStanding},
};
// The first two states are passed through once, in order. The third leads back to itself, so the
// animation does not begin again during a visit.
constexpr IdleState kAftermathIdle[] = {
    /* kAftermathBegins */ {.first = 1, .last = 25, .next = kAftermathEnds},
    /* kAftermathEnds */
    {.first = 26, .last = 29, .next = kAftermathRests, .entered = script<&Scene7040::startAftermathLoop>()},
    /* kAftermathRests */ {.first = 30, .last = 30, .next = kAftermathRests, .chances = {{{15, kAftermathStirs}}}},
    /* kAftermathStirs */ {.first = 34, .last = 34, .next = kAftermathRests},
};
constexpr IdleFigure kIdles[] = {
    {.layer = kJosephLayer, .millis = 75, .states = kJosephIdle},
    {.layer = kAftermathLayer, .millis = 75, .states = kAftermathIdle},
};

// One figure has several rows, with the same colour and layer but another rest frame and anchor,
// for the poses in which it speaks.
constexpr Speaker kSpeakers[] = {
    {.anchor = {450, 115}, .colour = {63, 50, 12}, .layer = kJosephLayer, .restFrame = 7, .frames = 4},
    {.anchor = {425, 130}, .colour = {63, 50, 12}, .layer = kJosephLayer, .restFrame = 18, .frames = 4},
    {.anchor = {425, 130}, .colour = {63, 50, 12}, .layer = kJosephLayer, .restFrame = 26, .frames = 4},
    {.anchor = {340, 95}, .colour = {32, 0, 63}, .layer = kFirstVisitorLayer, .restFrame = 17, .frames = 4},
    {.anchor = {365, 105}, .colour = {32, 0, 63}, .layer = kFirstVisitorLayer, .restFrame = 107, .frames = 4},
    {.anchor = {310, 110}, .colour = {10, 63, 0}, .layer = kSecondVisitorLayer, .restFrame = 20, .frames = 4},
    {.anchor = {335, 115}, .colour = {10, 63, 0}, .layer = kSecondVisitorLayer, .restFrame = 28, .frames = 4},
};

// Rows 0, 1 and 3 start closed and are opened by talkToJoseph(). The last row is not marked as
// once and ends the talk, so there is a way out however many of the others are used up.
constexpr DialogueRow kChoices[] = {
    {.choice = 0, .line = 1, .reply = 1, .once = true, .open = false},
    {.choice = 1, .line = 2, .reply = 2, .once = true, .open = false},
    {.choice = 2, .line = 3, .reply = 3, .once = true},
    {.choice = 3, .line = 4, .reply = 4, .once = true, .open = false},
    {.choice = 4, .line = 5, .reply = 5, .move = Move::kEnd},
};

// The last two rows start from the same point. Without kJosephGreetingDone she stops at {330, 313}
// and greetJoseph() runs; it sets that flag, so later arrivals walk to {367, 375} with no
// greeting.
constexpr SceneEntry kEntries[] = {
    {.state = kJosephsHallFromCloakroom,
     .sound = kDoorShutsSound,
     .from = poseAt(kAtCloakroom, kLeft),
     .to = kAtCloakroom},
    {.state = kJosephsHallFromBrunosRoom, .from = {802, 457, kLeft}, .to = {670, 460}},
    {.when = {kJosephGreetingDone}, .from = {100, 433, kUpRight}, .to = {367, 375}},
    {.from = {100, 433, kUpRight}, .to = {330, 313}, .then = script<&Scene7040::greetJoseph>()},
};

constexpr ForegroundPiece kForeground[] = {
    {.chunk = 6, .level = ForegroundPiece::kOverAll, .maxY = 351, .inRegions = regions(2, 3)},
    {.chunk = 5, .level = ForegroundPiece::kOverAll, .inRegions = ~regions(2, 3)},
    {.chunk = 7, .level = ForegroundPiece::kOverAll, .inRegions = regions(6)},
    {.chunk = 9, .level = ForegroundPiece::kOverAll, .inRegions = regions(6), .when = is(kHallFindStage, kFindShown)},
};

constexpr RouteRule kRouteRules[] = {
    {.from = 3, .to = 3, .facing = kUpRight, .heading = RouteRule::kRightAndNotDown},
    {.stretch = RouteRule::kLast, .from = 3, .to = 3, .facing = kUpRight, .heading = RouteRule::kRightAndNotDown},
};

// clang-format off
constexpr SceneAction kActions[] = {
    leavesTo(301, kBowlHallFromJosephsHall),
    saysBy(302, 1, {kHallDoorTries}),
    runs<&Scene7040::tryDoor>(303),
    leavesTo(304, kBrunosRoomFromJosephsHall),
    says(305, 4),
    saysBy(306, 5, {kCloakroomPassageUsed}),
    runs<&Scene7040::enterCloakroom>(307),
    saysEach(308, 309, 6),
    runs<&Scene7040::takeFind>(310),
    says(311, 9),
    runs<&Scene7040::lookAtFind>(312),
    runs<&Scene7040::talkToJoseph>(313),
    saysBy(314, 11, {kJosephAway}),
    runs<&Scene7040::takeBowlFind>(315),
};
// clang-format on

PlayableSceneConfig scene7040Config(KestravelEngine &engine) {
  // The palette is picked from kJosephAway while the scene object is being built, so a change of
  // the flag during a visit does not alter it.
  return {
      .sceneId = 7040,
      .layout = {20, 5, 18},
      .viewport = 200,
      .startPose = {330, 313, kUpRight},
      .convertsMask255 = true,
      .paletteChunk = uint8(engine.gameState().flag(kJosephAway) ? 19 : 1),
      .layers = kLayers,
      .entries = kEntries,
      .actions = kActions,
      .speakers = kSpeakers,
      .idles = kIdles,
      .foreground = kForeground,
      .routeRules = kRouteRules,
  };
}

Scene7040::Scene7040(KestravelEngine &engine)
    : PlayableScene(engine, scene7040Config(engine)),
      _aftermathTrack(tracks().addLoop(kAftermathLoopLayer, 125, false)) {}

void Scene7040::buildLook(SceneLook &look) {
  look.patch(flag(kHallFindStage) == kFindShown ? 9 : 8);
  if (josephIsAway()) {
    // With Joseph gone, his own hotspot is removed and the pieces on the door and the floor answer
    // for the aftermath. Both the door and the figure are now approached from kAtAftermath, and
    // its region is closed to walking.
    look.turnRegion(kAftermathRegion, 0).removeItem(kFigureSpot);
    look.turnItem(kAftermathOnDoor, kFigureSpot).turnItem(kAftermathOnFloor, kFigureSpot);
    look.walkPoint(kDoorSpot, kAtAftermath).facing(kDoorSpot, kUpRight).walkPoint(kFigureSpot, kAtAftermath);
  } else {
    // With Joseph there, the piece on the door is simply door again and the one on the floor has
    // no meaning.
    look.turnRegion(kAftermathRegion, 1).turnItem(kAftermathOnDoor, kDoorSpot).removeItem(kAftermathOnFloor);
  }
  layers().setLayerVisible(kJosephLayer, !josephIsAway());
  layers().setLayerVisible(kAftermathLayer, josephIsAway());
  layers().setLayerVisible(kAftermathLoopLayer, josephIsAway());
}

// Zuz's overlays play behind Joseph, although she walks in front of him.
void Scene7040::drawCustomComposite() {
  if (!actorReplaced()) return PlayableScene::drawCustomComposite();
  // Drawn from back to front: door and aftermath, then Zuz's overlay, then Joseph, then the
  // foreground. The visitors' layers are not drawn on this path.
  drawSceneLayers({kDoorLayer, kAftermathLoopLayer, kAftermathLayer});
  drawActionOverlayLayer();
  drawSceneLayer(kJosephLayer);
  drawCustomForegroundComposite();
}

// The mouths of this room open a moment after the line has begun.
void Scene7040::advancePrimarySpeechAnimation(uint32 ms) {
  // The count starts anew after each pause in speech. With steps of 50 milliseconds, four calls
  // make 200 and do nothing, and the fifth makes 250 and sets the mouth going.
  _lineMillis = isPrimarySpeaking() ? _lineMillis + ms : 0;
  if (_lineMillis > 225) PlayableScene::advancePrimarySpeechAnimation(ms);
}

// Joseph comes back while she is in the cloakroom with her find.
void Scene7040::runExitSideEffectsAfterLoop() {
  // The flag changes after the loop has ended, so Joseph does not appear in the room while she is
  // still walking out. Leaving by another way, or without the find, keeps him away.
  if (mainFlowState() == kCloakroom && flag(kHallFindStage) == kFindTaken) setFlag(kJosephAway, 0);
}

// ---- Joseph, the cloakroom, the find and the door

void Scene7040::greetJoseph() {
  RandomIdleAnimation &joseph = idle(kJosephLayer);
  // The flag is set before the first word, so the greeting counts as done from its beginning.
  sequence().commit(kJosephGreetingDone).say(kChoiceText, 6);
  // If he is already checking the list, the animation runs on and is not started afresh.
  if (joseph.state() != kCheckingList) joseph.enter(kCheckingList);
  // The idle is settled before his first line and resumed after his last, because idle and speech
  // move the same layer.
  settleIdle(kJosephLayer, true);
  sequence().sayAs(kJoseph, kReplyText, 6).say(kChoiceText, 7).sayAs(kJoseph, kReplyText, 7);
  joseph.resume();
}

void Scene7040::talkToJoseph() {
  if (josephIsAway()) return say(11, 2);

  const bool visitorsSeen = flag(kHallDoorTries) == kVisitorsSeen;
  Conversation talk(*this, kChoices, kJoseph);
  // An untried door leaves choices 2 and 4. Once the visitors have been seen, choices 0, 1 and 3
  // are open as well, but 1 needs the joined finds to be missing and 3 needs the find not to be
  // taken.
  talk.open(0, 0, 0, flag(kHallDoorTries) != kDoorUntried);
  talk.open(0, 0, 1, visitorsSeen && !hasInventoryItem(ZuzItem::kJoinedFinds));
  talk.open(0, 0, 3, visitorsSeen && flag(kHallFindStage) != kFindTaken);

  say(kChoiceText, 0);
  // She speaks first with his idle still running. It is held from his answer to the end of the
  // talk.
  idle(kJosephLayer).hold();
  sayAs(kJoseph, kReplyText, 0);
  talk.run();
  idle(kJosephLayer).resume();
}

void Scene7040::enterCloakroom() {
  // Reached from the hotspot and from takeFind(). Leaving comes last, after the flag that the
  // passage's line depends on has been set.
  sequence()
      .actorReplacement(ActionOverlaySpec(10, 5, 75).holdFirstFrame())
      .commit(kCloakroomPassageUsed)
      .sound(kDoorOpensSound)
      .leaveTo(kCloakroom);
}

void Scene7040::lookAtFind() {
  // The comparison serves as a number: variant 0 while the find is still there, 1 once it is
  // taken. Before the visitors have been seen she has just a static line for it.
  say(flag(kHallDoorTries) == kVisitorsSeen ? cue(10, flag(kHallFindStage) >= kFindTaken) : staticCue(45));
}

void Scene7040::takeFind() {
  // Comparing with less-than relies on the door's stages being in rising order up to
  // kVisitorsSeen.
  if (flag(kHallDoorTries) < kVisitorsSeen || flag(kHallFindStage) == kFindTaken) return say(9);
  // Joseph guards the find, so it can be had just while the dog's escape keeps him away.
  if (!josephIsAway()) return say(8, 0);
  // The stage is set before she goes to the cloakroom, since the exit hook checks it when she
  // leaves. The path ends where enterCloakroom() plays its overlay.
  sequence()
      .say(8, 1)
      .actorReplacement(ActionOverlaySpec(18, 10, 75))
      .giveItem(ZuzItem::kHallFind)
      .commit(kHallFindStage, kFindTaken)
      .say(8, 2)
      .actorPath(poseAt(kAtCloakroom, kKeepFacing));
  enterCloakroom();
}

void Scene7040::tryDoor() {
  // The door's own scenes need Joseph in his place; without him there is a single line. The Door
  // object lasts for this one call.
  if (josephIsAway()) return say(kCutsceneText, 11);
  Door(*this).tryIt();
}

}  // namespace

std::unique_ptr<GameScene> createScene7040(KestravelEngine &engine) { return std::make_unique<Scene7040>(engine); }

}  // namespace Kestravel
