// The cloakroom off Joseph's hall, with its attendant.
#include "chapter7/mansion.h"
#include "scene/conversation.h"
#include "scene/playable_scene.h"

namespace Kestravel {
namespace {

struct Scene7050 final : PlayableScene {
  explicit Scene7050(KestravelEngine &engine);

  void buildLook(SceneLook &look) override;
  void advanceCustomGameplayLoop(uint32 ms) override;

  void leave();
  void talkToAttendant();
  void lookAtRecords() { say(restored(cue(5, _recordRemarks++ % 4))); }

  uint8 _recordRemarks = 0;
};

constexpr uint8 kAttendantLayer = 0;
enum : uint8 { kAttendantSpot = 2, kFindSpot, kCounterSpot, kKnownAttendantName };
enum : uint8 { kRagSpot = 7, kRecordsSpot };  // restored content: the rag in her hand, the records on the right
constexpr uint16 kLookAtRagHandler = 305, kTakeRagHandler = 306, kLookAtRecordsHandler = 307;
enum : uint8 { kAttendant, kPosedAttendant };  // speakers
enum : uint8 { kResting, kGlancing, kFetchingRag, kPolishing, kPuttingRagAway };

constexpr uint8 kAttendantFrames[] = {0,  0,  1,  2,  3,  25, 4,  5,  6,  7,  8,  9,  10, 11, 12,
                                      13, 14, 15, 16, 17, 16, 15, 14, 13, 12, 11, 10, 9,  8,  7,
                                      6,  5,  4,  18, 19, 20, 21, 22, 23, 24, 26, 20, 19, 18, 0};
constexpr SceneLayerSpec kLayers[] = {{.chunk = 7, .frames = 27, .map = kAttendantFrames}};

constexpr IdleState kAttendantIdle[] = {
    /* kResting */ {.first = 1, .last = 1, .next = kResting, .chances = {{{50, kFetchingRag}, {15, kGlancing}}}},
    /* kGlancing */ {.first = 5, .last = 5, .next = kResting},
    /* kFetchingRag */ {.first = 6, .last = 14, .next = kPolishing},
    /* kPolishing */ {.first = 15, .last = 23, .next = kPuttingRagAway, .loops = 3, .moreLoops = 3},
    /* kPuttingRagAway */ {.first = 24, .last = 32, .next = kResting},
};
constexpr IdleFigure kIdles[] = {{.layer = kAttendantLayer, .millis = 75, .states = kAttendantIdle}};

constexpr Speaker kSpeakers[] = {
    {.anchor = {470, 149}, .colour = kAttendantColour, .layer = kAttendantLayer, .restFrame = 1},
    {.anchor = {459, 150}, .colour = kAttendantColour, .layer = kAttendantLayer, .restFrame = 36},
};

constexpr DialogueRow kChoices[] = {
    {.choice = 0, .line = 2, .reply = 2, .once = true},
    {.choice = 1, .line = 3, .reply = 3, .once = true},
    {.choice = 2, .line = 4, .reply = 4, .move = Move::kEnd},
};

constexpr SceneEntry kEntries[] = {{.sound = kDoorShutsSound, .from = {161, 344, kRight}}};

constexpr ForegroundPiece kForeground[] = {
    {.chunk = 5, .level = ForegroundPiece::kOverAll, .maxX = 419},
    {.chunk = 6, .level = ForegroundPiece::kOverAll, .minX = 420},
};

constexpr Pickup kFindPickup = {
    .flag = kCloakroomFindPresent,
    .value = 0,
    .changesAt = 4,
    .gives = ZuzItem::kCloakroomFind,
    .chunk = 11,
    .frames = 12,
    .before = kZuzGotIt,
};

// clang-format off
constexpr SceneAction kActions[] = {
    says(301, 1),
    runs<&Scene7050::leave>(302),
    runs<&Scene7050::talkToAttendant>(303),
    says(304, 2),
    says(kLookAtRagHandler, 3),
    saysBy(kTakeRagHandler, restored(cue(4)), {kZuzMetAttendant}),
    runs<&Scene7050::lookAtRecords>(kLookAtRecordsHandler),
    says(308, 6),
    picksUp(311, kFindPickup),
};
// clang-format on

PlayableSceneConfig scene7050Config() {
  return {
      .sceneId = 7050,
      .layout = {12, 5, 11},
      .viewport = 104,
      .startPose = {161, 344, kRight},
      .layers = kLayers,
      .entries = kEntries,
      .actions = kActions,
      .speakers = kSpeakers,
      .idles = kIdles,
      .foreground = kForeground,
      .walkArea = {.minX = 122, .maxX = 704, .stopsAtAnyRegion = true},
  };
}

Scene7050::Scene7050(KestravelEngine &engine) : PlayableScene(engine, scene7050Config()) {}

void Scene7050::buildLook(SceneLook &look) {
  if (flag(kCloakroomFindPresent))
    look.patch(10);
  else
    look.patch(9).turnItem(kFindSpot, kCounterSpot);
  if (flag(kZuzMetAttendant)) look.name(kAttendantSpot, kKnownAttendantName);

  if (!engine().restoredContentEnabled()) return;
  look.name(kRagSpot, kFindSpot).targetOf(kRagSpot, kAttendantSpot).defaultVerb(kRagSpot, kTake);
  look.verb(kRagSpot, kWalk, kOnlyWalksHandler, kWalksAndTurns);
  look.verb(kRagSpot, kTake, kTakeRagHandler, kTurnsOnly).verb(kRagSpot, kLook, kLookAtRagHandler, kTurnsOnly);
  look.name(kRecordsSpot, interfaceText("recordsName")).fallbackRect(kRecordsSpot, {709, 380, 800, 450});
  look.target(kRecordsSpot, {690, 400}, {728, 407}, kRight).defaultVerb(kRecordsSpot, kLook);
  look.verb(kRecordsSpot, kWalk, kOnlyWalksHandler, kWalksAndTurns)
      .verb(kRecordsSpot, kLook, kLookAtRecordsHandler, kWalksAndTurns);
}

void Scene7050::advanceCustomGameplayLoop(uint32) {
  // Where the rag is, for each of her frames 8 to 17.
  static constexpr Common::Rect kRag[] = {
      {442, 237, 458, 248}, {441, 225, 459, 247}, {437, 223, 455, 243}, {428, 241, 447, 257}, {419, 244, 448, 259},
      {409, 247, 446, 259}, {420, 247, 455, 259}, {431, 247, 464, 259}, {442, 247, 476, 259}, {453, 247, 486, 259}};
  const int frame = kAttendantFrames[layers().layerFrame(kAttendantLayer)] - 8;
  const bool inHand = frame >= 0 && frame < int(std::size(kRag)) && engine().restoredContentEnabled();
  hotspots().setOverrideRectHotspot(kRagSpot, inHand ? kRag[frame] : Common::Rect{});
}

void Scene7050::leave() {
  sequence()
      .actorReplacement(ActionOverlaySpec(8, 4, 75).holdFirstFrame())
      .sound(kDoorOpensSound)
      .leaveTo(kJosephsHallFromCloakroom);
}

void Scene7050::talkToAttendant() {
  Conversation talk(*this, kChoices, kAttendant);
  talk.onReply = [this](uint8 reply, const DialogueRow *row) {
    if (!row || row->move == Move::kEnd) return sayAs(kAttendant, kReplyText, reply);
    idle(kAttendantLayer).hold();
    playAnimationFrames(kAttendantLayer, AnimationFrameRange(33, 36, 75));
    sayAs(kPosedAttendant, kReplyText, reply);
    playAnimationFrames(kAttendantLayer, AnimationFrameRange(41, 44, 75));
    idle(kAttendantLayer).resume();
  };
  talk.greet(kZuzMetAttendant);
  talk.run();
  applySceneStateToHotspotsAndPatches();
}

}  // namespace

std::unique_ptr<GameScene> createScene7050(KestravelEngine &engine) { return std::make_unique<Scene7050>(engine); }

}  // namespace Kestravel
