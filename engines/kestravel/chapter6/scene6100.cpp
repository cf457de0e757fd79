// Dedizod's office. The envelope sends him away for good, and he leaves his briefcase behind.
#include "chapter6/studio.h"
#include "scene/conversation.h"
#include "scene/playable_scene.h"

namespace Kestravel {
namespace {

// Dedizod's whole story hangs on the flag kDedizod. It is kTalkedTo after the first greeting and
// kGone once the envelope is delivered, and talk(), deliverEnvelope(), takeBriefcase() and
// buildLook() all branch on it. His movements and his idling share one layer, so a script stops
// the idling before it moves him and starts it again afterwards.
struct Scene6100 final : PlayableScene {
  explicit Scene6100(KestravelEngine &engine);

  void buildLook(SceneLook &look) override;
  bool shouldUseActorDepthTest() const override;
  void advancePrimarySpeechAnimation(uint32 ms) override;

  void meetDedizod();
  void talk();
  void turnToDuz();
  void moveDedizod(uint8 from, uint8 to);
  void deliverEnvelope();
  void handOverEnvelope();
  void takeBriefcase();

  TimedAnimationChannel _readingClock{125};
};

// These number the entries of kLayers, so both must keep the same order. The same holds for the
// speakers and kSpeakers, and for the idle states and kDedizodIdle.
enum : uint8 { kDedizodLayer, kEnvelopeLayer, kLeavingLayer };
enum : uint8 { kFacingDuz, kInOtherPose, kReadingAloud, kHavingRead };  // speakers
enum : uint8 { kBusy, kResting, kBlinking, kListening, kListeningBlink };
enum : uint8 { kDedizodSpot = 3, kBriefcaseSpot = 7 };
enum : uint8 { kFacingPose = 16, kOtherPose = 24, kReadingPose = 41, kReadingMouthOpen, kHavingReadPose = 78 };
enum : uint8 { kGone, kNotMetYet, kTalkedTo };  // kDedizod

// This turns positions, which the rest of the code uses, into sprites. Several positions share a
// sprite so that movements join without a jump: 16 and 32 both show sprite 12, and 0 and 7 both
// show sprite 3.
constexpr uint8 kDedizodFrames[] = {3,  48, 2,  1,  0,  1,  2,  3,  4,  5,  6,  7,  8,  9,  10, 11, 12, 13, 14, 15, 16,
                                    17, 18, 19, 20, 21, 22, 23, 24, 19, 18, 17, 12, 25, 26, 27, 28, 29, 30, 31, 32, 33,
                                    34, 35, 36, 37, 38, 39, 40, 38, 40, 38, 40, 38, 40, 38, 40, 38, 40, 38, 40, 38, 40,
                                    38, 40, 38, 40, 38, 40, 38, 40, 38, 40, 38, 39, 40, 41, 42, 43, 44, 45, 46, 47};
constexpr uint8 kEnvelopeFrames[] = {0, 11, 10, 9, 8, 7, 6, 5, 4, 3, 2, 1, 0};

constexpr SceneLayerSpec kLayers[] = {
    {.stratum = SceneAnimationStratum::kForeground, .chunk = 5, .frames = 49, .map = kDedizodFrames, .frame = 2},
    hiddenInFront(8, 12, kEnvelopeFrames),
    {.chunk = 6, .frames = 23, .visible = false},
};

// The positions go through kDedizodFrames, so the busy loop from 2 to 7 shows sprites 2, 1, 0, 1,
// 2, 3. The two listening states have their own 125 ms pace in place of the figure's 75.
constexpr IdleState kDedizodIdle[] = {
    /* kBusy */ {.first = 2, .last = 7, .next = kBusy, .chances = {{{20, kResting}}}},
    /* kResting */ {.first = 0, .last = 0, .next = kResting, .chances = {{{15, kBlinking}, {20, kBusy}}}},
    /* kBlinking */ {.first = 1, .last = 1, .next = kResting},
    /* kListening */
    {.first = kFacingPose,
     .last = kFacingPose,
     .next = kListening,
     .chances = {{{15, kListeningBlink}}},
     .millis = 125},
    /* kListeningBlink */ {.first = 20, .last = 20, .next = kListening, .millis = 125},
};
constexpr IdleFigure kIdles[] = {{.layer = kDedizodLayer, .millis = 75, .states = kDedizodIdle}};

// The speakers differ only in the pose he rests in, so a line must be given to the one whose pose
// he has just reached.
constexpr Speaker dedizodIn(uint8 pose) {
  return {.anchor = {250, 305},
          .colour = {6, 63, 45},
          .layer = kDedizodLayer,
          .restFrame = pose,
          .millis = 125,
          .idleAfter = kListening};
}
constexpr Speaker kSpeakers[] = {dedizodIn(kFacingPose), dedizodIn(kOtherPose), dedizodIn(kReadingPose),
                                 dedizodIn(kHavingReadPose)};

// clang-format off
constexpr DialogueRow kChoices[] = {
    {.choice = 0, .line = 2, .reply = 2, .once = true},
    {.choice = 1, .line = 3, .reply = 3, .move = Move::kDeeper, .once = true},
    {.choice = 2, .line = 4, .reply = 4, .move = Move::kDeeper, .nextMenu = 1, .once = true},
    {.choice = 3, .line = 5, .reply = 5, .once = true},
    {.choice = 4, .line = 6, .reply = 6, .move = Move::kEnd},
    {.level = 1, .choice = 0, .line = 7, .reply = 7, .once = true},
    {.level = 1, .choice = 1, .line = 8, .reply = 8, .once = true},
    {.level = 1, .choice = 2, .line = 9, .reply = 9, .once = true},
    {.level = 1, .choice = 3, .line = 10, .reply = 10, .move = Move::kBack, .once = true},
    {.level = 1, .menu = 1, .choice = 0, .line = 11, .reply = 11, .once = true},
    {.level = 1, .menu = 1, .choice = 1, .line = 12, .reply = 12, .once = true},
    {.level = 1, .menu = 1, .choice = 2, .line = 13, .reply = 13, .once = true},
    {.level = 1, .menu = 1, .choice = 3, .line = 14, .reply = 14, .move = Move::kBack, .once = true},
};

constexpr SceneActorPose kAtDoor = {776, 479, kLeft};
// Both entries walk in from the door to the same spot, but only the one for a first visit goes on
// to meetDedizod().
constexpr SceneEntry kEntries[] = {
    {.when = clear(kDedizodsOfficeSeen), .from = kAtDoor, .to = {620, 375}, .firstVisit = kDedizodsOfficeSeen,
     .then = script<&Scene6100::meetDedizod>()},
    {.from = kAtDoor, .to = {620, 375}},
};

constexpr RouteRule kRouteRules[] = {
    {.from = 3, .to = 1, .facing = kLeft, .steps = kLongSteps, .stepsOf = kUp},
    {.stretch = RouteRule::kLast, .facing = kUpRight, .steps = kLongSteps, .stepsOf = kDown,
     .target = {kAtDoor.x, kAtDoor.y}},
};
// clang-format on

constexpr DepthRule kDepthRules[] = {{.entry = 3, .regions = regions(3), .inside = kAlwaysInFront, .outside = 0}};

// The flag drops to 0 with the pickup, and buildLook() reads that as the briefcase being gone.
constexpr Pickup kBriefcasePickup = {
    .flag = kBriefcasePresent,
    .value = 0,
    .changesAt = 7,
    .gives = DuzItem::kBriefcase,
    .chunk = 9,
    .frames = 13,
    .extra = Extra::kHoldFirst,
    .before = cue(7, 1),
};

// clang-format off
constexpr SceneAction kActions[] = {
    saysEach(301, 302, 1),
    runs<&Scene6100::talk>(303),
    saysEach(304, 306, 3),
    leavesTo(307, kMuseumCorridorFromDedizod),
    says(308, 6),
    runs<&Scene6100::takeBriefcase>(309),
    says(310, 8),
    runs<&Scene6100::deliverEnvelope>(311),
};
// clang-format on

PlayableSceneConfig scene6100Config() {
  return {
      .sceneId = 6100,
      .layout = {10, 5, 9},
      .viewport = {160, 0, 160},
      .startPose = kAtDoor,
      .walkableRegions = regionsBut(3),
      .usesActorDepthTest = true,
      .layers = kLayers,
      .entries = kEntries,
      .actions = kActions,
      .speakers = kSpeakers,
      .idles = kIdles,
      .routeRules = kRouteRules,
      .depthRules = kDepthRules,
      .ambience = kMuseumMusic,
      .exit = {.fadeToBlack = true},
  };
}

Scene6100::Scene6100(KestravelEngine &engine) : PlayableScene(engine, scene6100Config()) {}

void Scene6100::buildLook(SceneLook &look) {
  const bool gone = flag(kDedizod) == kGone;
  // Visibility is set both ways, so the layer follows the flag whatever it showed before.
  layers().setLayerVisible(kDedizodLayer, !gone);
  look.turnRegion(4, gone ? 1 : 0);
  // With Dedizod gone there is nothing to click on in his place, and the briefcase is reached from
  // {228, 479} instead.
  if (gone) look.removeItem(kDedizodSpot).walkPoint(2, {228, 479}).walkPoint(kBriefcaseSpot, {228, 479});
  if (!flag(kBriefcasePresent)) look.patch(7).removeItem(kBriefcaseSpot);
}

bool Scene6100::shouldUseActorDepthTest() const {
  // Outside region 3 the test is off from x = 276 to x = 611, both included. At the door, x = 776,
  // it is on.
  return actorRegion() == 3 || actorPose().x < 276 || actorPose().x > 611;
}

void Scene6100::advancePrimarySpeechAnimation(uint32 ms) {
  // Only the reading pose needs its own mouth movement. The other speakers, and silence, are left
  // to the base class.
  if (!isPrimarySpeaking() || speech().primary.turn().group != kReadingAloud)
    return PlayableScene::advancePrimarySpeechAnimation(ms);

  for (unsigned ticks = _readingClock.consumeFrames(ms); ticks > 0; --ticks) {
    // An open mouth is not kReadingPose, so the next tick shuts it without a draw. It therefore
    // stays open for one tick of 125 ms, and a shut one opens on one tick in three.
    const bool opens = layers().layerFrame(kDedizodLayer) == kReadingPose && oneIn(3);
    layers().setLayerFrame(kDedizodLayer, opens ? kReadingMouthOpen : kReadingPose);
  }
}

// ---- Dedizod

void Scene6100::meetDedizod() {
  walkActiveActorTo({335, 479, kUpLeft});
  talk();
}

void Scene6100::talk() {
  if (flag(kDedizod) == kGone) return;
  // This is read before the commit below. As a line number it picks greeting 0 the first time and
  // 1 from then on, for both speakers.
  const bool again = flag(kDedizod) == kTalkedTo;
  say(kChoiceText, again);
  turnToDuz();
  idle(kDedizodLayer).resume(kListening);
  sequence().sayAs(kFacingDuz, kReplyText, again).commit(kDedizod, kTalkedTo);

  Conversation talk(*this, kChoices);
  // About half the replies are given in the other pose. He moves there through 20 to 24, speaks,
  // and comes back through 28 to 32, which looks like the facing pose. A reply without a row is
  // always given facing Duz.
  talk.onReply = [this](uint8 reply, const DialogueRow *row) {
    if (!row || oneIn(2)) return sayAs(kFacingDuz, kReplyText, reply);
    moveDedizod(20, kOtherPose);
    sayAs(kInOtherPose, kReplyText, reply);
    moveDedizod(28, 32);
    // moveDedizod() has stopped his idling, so it must be started again or he would stand still
    // while Duz chooses.
    idle(kDedizodLayer).resume(kListening);
  };
  talk.run();
  // This runs backwards from 15 to 7, from sprite 11 down to 3. Resting begins at position 0, also
  // sprite 3, so the change does not show.
  moveDedizod(15, 7);
  idle(kDedizodLayer).resume(kResting);
}

void Scene6100::turnToDuz() {
  // He turns from wherever his idling left him. From position 5 he plays 6 to 16; from the
  // listening blink at 20 the minimum gives 16, and he only takes up the pose.
  moveDedizod(std::min<uint8>(layers().layerFrame(kDedizodLayer) + 1, kFacingPose), kFacingPose);
}

// He does not idle again until he is told to.
void Scene6100::moveDedizod(uint8 from, uint8 to) {
  idle(kDedizodLayer).hold();
  playAnimationFrames(kDedizodLayer, AnimationFrameRange(from, to, 75));
}

void Scene6100::deliverEnvelope() {
  constexpr uint16 kText = 9;

  // Without the envelope, or with nobody to take it, nothing happens at all.
  if (flag(kDedizod) == kGone || !hasInventoryItem(DuzItem::kEnvelope)) return;
  say(kText, 0);
  turnToDuz();
  sayAs(kFacingDuz, kText, 1);
  handOverEnvelope();
  sequence().useUpItem(DuzItem::kEnvelope).sayAs(kReadingAloud, kText, 2);
  // He goes on from the reading pose at 41 and ends at 78, where the speaker kHavingRead rests.
  moveDedizod(kReadingMouthOpen, kHavingReadPose);
  sayAs(kHavingRead, kText, 3);

  layers().setLayerVisible(kDedizodLayer, false);
  layers().setLayerVisible(kLeavingLayer, true);
  // This layer has frames 0 to 22, so 23 is a count here, not a first position as in the ranges
  // with three arguments.
  playAnimationFrames(kLeavingLayer, AnimationFrameRange(23, 40));
  layers().setLayerVisible(kLeavingLayer, false);
  // The flag changes only after he has left on his own layer. From then on buildLook() keeps him
  // hidden and takeBriefcase() lets the briefcase go.
  sequence().commitAndShow(kDedizod, kGone).actorPath({335, 479, kUpRight}).say(kText, 4);
}

void Scene6100::handOverEnvelope() {
  // Duz's own figure stays hidden until the end of this method, while the envelope layer plays.
  const HiddenActor inTheFrames(*this);
  layers().setLayerVisible(kEnvelopeLayer, true);
  playAnimationFrames(kEnvelopeLayer, AnimationFrameRange(0, 7, 75));
  // The envelope layer waits at position 7 while Dedizod takes it and reaches his reading pose,
  // then goes on from there. He starts at 32 because it shows the same sprite as the facing pose
  // he has just spoken in.
  moveDedizod(32, kReadingPose);
  playAnimationFrames(kEnvelopeLayer, AnimationFrameRange(7, 12, 75));
  layers().setLayerVisible(kEnvelopeLayer, false);
}

void Scene6100::takeBriefcase() {
  // While Dedizod is here Duz gets only a remark, and the pickup does not start.
  if (flag(kDedizod) != kGone) return say(7, 0);
  runPickup(kBriefcasePickup);
}

}  // namespace

std::unique_ptr<GameScene> createScene6100(KestravelEngine &engine) { return std::make_unique<Scene6100>(engine); }

}  // namespace Kestravel
