// The cabin, with a dose of serum. Asked the same thing ten times, its occupant gives in and leaves something behind.
#include "chapter3/forest.h"
#include "scene/conversation.h"
#include "scene/playable_scene.h"

namespace Kestravel {
namespace {

struct Scene3100 final : PlayableScene {
  explicit Scene3100(KestravelEngine &engine);

  void buildLook(SceneLook &look) override;

  void talkToOccupant();
  void occupantSays(uint8 reply, const DialogueRow *row);
  bool insist();
  void settleMatter();
  void takeFind();

  // The find lies here from the moment settleMatter raises the first flag until the pickup. Either
  // flag alone is enough to hide it: takeFind lowers the first, and the pickup is recorded in the
  // second.
  bool findLiesHere() const { return flag(kCabinFindPresent) && !flag(kCabinFindTaken); }
};

// These values are positions in kLayers, so the two have to keep the same order.
enum : uint8 { kOccupantLayer, kAfterwardsLayer };
enum : uint8 { kOccupantSpot = 2, kFindSpot = 3, kDoseSpot = 8 };
enum : uint8 { kNeverTalked, kTalked, kMatterSettled };  // kCabinTalk
// The numbers are positions in kOccupantIdle, whose .next and .chances entries use them too. A new
// state must go into the enum and the table at the same place.
enum : uint8 { kBusy, kListening, kBlinking, kTurningAway };
enum : uint8 { kStill, kStirring };
// The count of refusals runs from 0 to 9: nine calls of insist use them up, and the tenth settles
// the matter.
constexpr uint8 kOccupant = 0, kInsists = 1, kMostRefusals = 9;

// Both layers start on a frame that their idle figure uses as well: 6 opens kBusy, and 15 is all
// of kStill.
constexpr SceneLayerSpec kLayers[] = {{.chunk = 6, .frames = 22, .frame = 6}, {.chunk = 12, .frames = 16, .frame = 15}};

// kBusy follows itself, so the occupant stays on frames 6 to 15 until a conversation enters
// kListening. kTurningAway is a single frame that leads from there back to kBusy.
constexpr IdleState kOccupantIdle[] = {
    /* kBusy */ {.first = 6, .last = 15, .next = kBusy},
    /* kListening */ {.first = 0, .last = 0, .next = kListening, .chances = {{{15, kBlinking}}}, .millis = 125},
    /* kBlinking */ {.first = 4, .last = 4, .next = kListening, .millis = 125},
    /* kTurningAway */ {.first = 5, .last = 5, .next = kBusy},
};
constexpr IdleState kAfterwardsIdle[] = {
    /* kStill */ {.first = 15, .last = 15, .next = kStill, .chances = {{{50, kStirring}}}},
    /* kStirring */ {.first = 0, .last = 15, .next = kStill},
};
constexpr IdleFigure kIdles[] = {
    {.layer = kOccupantLayer, .millis = 75, .states = kOccupantIdle},
    {.layer = kAfterwardsLayer, .millis = 60, .states = kAfterwardsIdle},
};

constexpr Speaker kSpeakers[] = {
    {.anchor = {511, 182}, .colour = {63, 32, 63}, .layer = kOccupantLayer, .millis = 125, .idleAfter = kListening},
};

// clang-format off
constexpr DialogueRow kChoices[] = {
    {.choice = 0, .line = 3, .reply = 3, .move = Move::kDeeper, .once = true},
    {.choice = 1, .line = 4, .reply = 4, .once = true},
    {.choice = 2, .line = 5, .reply = 5, .effect = kInsists},
    {.choice = 3, .line = 6, .reply = 6, .move = Move::kEnd},

    {.level = 1, .choice = 0, .line = 7, .reply = 7, .once = true},
    {.level = 1, .choice = 1, .line = 8, .reply = 8, .once = true},
    {.level = 1, .choice = 2, .line = 9, .reply = 9, .once = true},
    {.level = 1, .choice = 3, .line = 10, .reply = 10, .move = Move::kBack},
};
// clang-format on

constexpr ForegroundPiece kForeground[] = {{.chunk = 5, .level = ForegroundPiece::kOverActorOnly}};

constexpr SceneEntry kEntries[] = {
    {.from = {800, 470, kUpLeft}, .to = {630, 450}, .facing = kUpLeft, .firstVisit = kCabinSeen, .remark = {}},
};

constexpr Pickup kFindPickup = {
    .flag = kCabinFindTaken,
    .changesAt = 10,
    .gives = DuzItem::kCabinFind,
    .chunk = 11,
    .frames = 14,
    .extra = Extra::kHoldFirst,
    .done = cue(2),
    .after = cue(3),
};

// The 48 entries pick from only 8 frames: down from 6 to 0, a rest of 34 entries on 0, then up to
// 7, which appears just once, at the end. An entry must stay below .frames.
constexpr uint8 kFillingFrames[] = {6, 6, 5, 4, 3, 2, 1, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0,
                                    0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 1, 2, 3, 4, 5, 6, 7};
constexpr Pickup kDosePickup = {
    .flag = kCabinDoseTaken,
    .gives = DuzItem::kCabinSerumDose,
    .uses = DuzItem::kDoseContainer,
    .chunk = 7,
    .frames = 8,
    .map = kFillingFrames,
    .done = cue(7),
    .before = cue(7),
};

// clang-format off
constexpr SceneAction kActions[] = {
    leavesTo(301, kCrossingFromCabin),
    says(302, 0),
    runs<&Scene3100::talkToOccupant>(303),
    saysBy(304, 1, {kCabinTalk}),
    runs<&Scene3100::takeFind>(305),
    says(306, 2),
    saysEach(307, 309, 4),
    picksUp(310, kDosePickup),
};
// clang-format on

PlayableSceneConfig scene3100Config() {
  return {
      .sceneId = 3100,
      .layout = {13, 5, 12},
      .viewport = {40, 0, 40},
      .startPose = {630, 450, kUpLeft},
      .steps = kShortSteps,
      .walkableRegions = regionsUpTo(20),
      .layers = kLayers,
      .entries = kEntries,
      .actions = kActions,
      .speakers = kSpeakers,
      .idles = kIdles,
      .foreground = kForeground,
      .ambience = {.sound = AmbientAudioProfile::kLoop, .firstSample = 24, .soundVolume = 1},
      .paletteCycle = {144, 159, 300},
  };
}

Scene3100::Scene3100(KestravelEngine &engine) : PlayableScene(engine, scene3100Config()) {}

// The look is worked out from flags alone, so it comes out the same whenever the room is built.
// The two layers exclude each other, with kMatterSettled as the switch.
void Scene3100::buildLook(SceneLook &look) {
  const bool settled = flag(kCabinTalk) == kMatterSettled;
  layers().setLayerVisible(kOccupantLayer, !settled);
  layers().setLayerVisible(kAfterwardsLayer, settled);
  if (settled) look.removeItem(kOccupantSpot);

  // Patch 9 belongs to the time between the settlement and the pickup. Before and after it patch
  // 10 is used, and the spot goes too, so that nothing can be done with a find that isn't there.
  if (findLiesHere())
    look.patch(9);
  else
    look.patch(10).removeItem(kFindSpot);
  if (flag(kCabinDoseTaken)) look.removeItem(kDoseSpot);
}

void Scene3100::talkToOccupant() {
  Conversation talk(*this, kChoices);
  talk.onReply = [this](uint8 reply, const DialogueRow *row) { occupantSays(reply, row); };
  // The row is ignored because just one row of kChoices has an effect. A second kind of effect
  // would have to be told apart here.
  talk.onEffect = [this](const DialogueRow &) { return insist(); };

  ambience().stopMusic();
  idle(kOccupantLayer).enter(kListening);
  if (flag(kCabinTalk) == kNeverTalked) {
    talk.exchange(0, 0);
    talk.exchange(1, 1);
    // This has to come before the choices run: insist can commit kMatterSettled during them, and
    // setting kTalked afterwards would undo it.
    setFlag(kCabinTalk, kTalked);
  } else {
    talk.exchange(2, 2);
  }
  talk.run();
  // Reached however the talk ends, also after settleMatter has put the idle figure on hold.
  idle(kOccupantLayer).resume(kTurningAway);
}

// Each time that Duz insists again he gets another answer.
void Scene3100::occupantSays(uint8 reply, const DialogueRow *row) {
  // The row can be null, so it is tested before its effect is read. Other rows count as 0 refusals
  // and keep their own reply.
  const uint8 refusals = row && row->effect == kInsists ? flag(kCabinAnswerCount) : 0;
  ambience().stopMusic();
  // With a count of 0 the row's reply 5 is spoken, with 3 it is reply 13, and with 9 it is reply
  // 19.
  sayAs(kOccupant, kReplyText, refusals > 0 ? 10 + refusals : reply);
}

// False when that ends the conversation.
bool Scene3100::insist() {
  if (flag(kCabinAnswerCount) >= kMostRefusals) {
    settleMatter();
    return false;
  }
  // The count is a flag and not a member of the conversation, so leaving and asking again later
  // goes on where it stopped.
  setFlag(kCabinAnswerCount, flag(kCabinAnswerCount) + 1);
  return true;
}

void Scene3100::settleMatter() {
  static constexpr uint8 kOccupantFrames[] = {17, 18, 19, 20, 21};

  say(kChoiceText, 11);
  // The deed sets frames of this same layer, which the idle figure would otherwise go on changing.
  idle(kOccupantLayer).hold();
  ActionOverlaySpec deed(8, 11, 75);
  deed.holdFirstFrame().soundAt(5, 25).mappedLayerFrames(kOccupantLayer, kOccupantFrames, 6).soundAt(10, 26);
  // Both flags change only after the deed has been shown. Together they swap the layers in
  // buildLook and bring out the find.
  sequence().actorReplacement(deed).commit(kCabinTalk, kMatterSettled).commitAndShow(kCabinFindPresent);
  say(kChoiceText, 12);
}

void Scene3100::takeFind() {
  // Covers both the time before the matter is settled and the time after the pickup.
  if (!findLiesHere()) return say(kFindPickup.done);
  runPickup(kFindPickup);
  sequence().commitAndShow(kCabinFindPresent, 0);
}

}  // namespace

std::unique_ptr<GameScene> createScene3100(KestravelEngine &engine) { return std::make_unique<Scene3100>(engine); }

}  // namespace Kestravel
