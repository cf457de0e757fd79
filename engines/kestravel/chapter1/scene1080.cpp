// The kitchen. Francois lets nobody into the pantry, until the gas from Duz's balloon drives him out.
#include "chapter1/mansion.h"
#include "interface/inventory_handlers.h"
#include "scene/conversation.h"
#include "scene/playable_scene.h"

namespace Kestravel {
namespace {

// Runs a kitchen in which Francois idles, works and talks in front of the pantry until gas drives
// him away for good. Everything turns on kFrancoisStage: while it is below kFrancoisGone,
// buildLook() keeps the pantry out of reach and gives its place to him; afterwards his place
// becomes the pantry's. The idle tables animate him between actions, and talkToFrancois()
// interrupts them. releaseGas() plays his departure on a separate layer and commits the stage at
// the end, which turns the room over to its other look.
struct Scene1080 final : PlayableScene {
  explicit Scene1080(KestravelEngine &engine);

  void buildLook(SceneLook &look) override;

  bool francoisIsGone() const;
  void stopWorkSound();

  void enterPantry();
  void talkToFrancois();
  void releaseGas();
  void francoisLeaves(uint8 speaker, uint8 variant, uint8 firstFrame, uint8 lastFrame);
};

enum : uint8 { kFrancoisLayer, kForegroundLayer, kLeavingFrancoisLayer };
// These are positions in kSpeakers. The last three have no layer there, because Francois is then
// drawn by the leaving layer, which francoisLeaves() plays itself, or is out of sight.
enum : uint8 { kFrancois, kFrancoisStartled, kFrancoisGoing, kFrancoisOutside };  // speakers
enum : uint8 { kPantrySpot = 2, kFrancoisSpot, kFrancoisBesidePantry = 8 };
enum : uint8 { kFrancoisUnmet, kFrancoisMet, kFrancoisGone };  // kFrancoisStage
// The values are positions in kFrancoisIdle, so both must keep the same order.
enum : uint8 { kResting, kBlinking, kGoingToWork, kWorking, kLeavingWork, kAttentive, kGlancing };
enum : uint8 { kStill, kStirring };
// It is the one effect in kChoices, which is why talkToFrancois() does not look at the row it
// gets.
constexpr uint8 kInvitesQuestion = 1;  // an effect

constexpr uint8 kFrancoisRegion = 6, kWorkChannel = 1;
constexpr uint16 kGasText = 12;

// The idle states use positions in this map. Entry 6, where he leaves his work, and entry 19,
// where he rests, both show picture 17, so the change cannot be seen.
constexpr uint8 kFrancoisFrames[] = {0, 1, 2, 3, 16, 4, 17, 5, 4, 6, 7, 8, 9, 10, 11, 12, 13, 14, 15, 17, 18};
constexpr uint8 kForegroundFrames[] = {0, 1, 2, 3, 4, 3, 2, 1, 0};
constexpr SceneLayerSpec kLayers[] = {
    {.chunk = 8, .frames = 19, .map = kFrancoisFrames},
    {.stratum = SceneAnimationStratum::kForeground, .chunk = 11, .frames = 5, .map = kForegroundFrames},
    hiddenInFront(9, 28),
};

// His work can end through kLeavingWork or, when Duz speaks to him, by a jump to kAttentive. Both
// run this on entry, or the sound would outlast the work.
constexpr SceneScript kStopsWorkSound = script<&Scene1080::stopWorkSound>();
// kAttentive and kGlancing lead only to each other. Once Duz has spoken to him, the table by
// itself does not take Francois back to resting or working.
constexpr IdleState kFrancoisIdle[] = {
    /* kResting */ {.first = 19, .last = 19, .next = kResting, .chances = {{{15, kBlinking}, {50, kGoingToWork}}}},
    /* kBlinking */ {.first = 20, .last = 20, .next = kResting},
    /* kGoingToWork */ {.first = 8, .last = 8, .next = kWorking, .millis = 105},
    /* kWorking */
    {.first = 9,
     .last = 18,
     .next = kWorking,
     .chances = {{{10, kLeavingWork}}},
     .millis = 60,
     .sound = 52,
     .sounds = 3,
     .volume = 15,
     .channel = kWorkChannel,
     .soundAt = 10,
     .entered = kStopsWorkSound},
    /* kLeavingWork */ {.first = 6, .last = 6, .next = kResting, .entered = kStopsWorkSound},
    /* kAttentive */
    {.first = 0, .last = 0, .next = kAttentive, .chances = {{{15, kGlancing}}}, .entered = kStopsWorkSound},
    /* kGlancing */ {.first = 4, .last = 4, .next = kAttentive},
};
// Entries 0 and 8 of the foreground map show the same picture, so stirring ends where stillness
// begins.
constexpr IdleState kForegroundIdle[] = {
    /* kStill */ {.first = 0, .last = 0, .next = kStill, .chances = {{{30, kStirring}}}},
    /* kStirring */ {.first = 0, .last = 8, .next = kStill},
};
constexpr IdleFigure kIdles[] = {
    {.layer = kForegroundLayer, .millis = 75, .states = kForegroundIdle},
    {.layer = kFrancoisLayer, .millis = 75, .states = kFrancoisIdle},
};

constexpr Rgb6 kFrancoisColour = {13, 50, 58};
constexpr Speaker kSpeakers[] = {
    {.anchor = {558, 132}, .colour = kFrancoisColour, .layer = kFrancoisLayer, .idleAfter = kAttentive},
    {.anchor = {558, 132}, .colour = kFrancoisColour},
    {.anchor = {445, 102}, .colour = kFrancoisColour},
    {.anchor = {340, 72}, .colour = kFrancoisColour},
};

// clang-format off
constexpr DialogueRow kChoices[] = {
    {.choice = 0, .line = 2, .reply = 2, .once = true},
    {.choice = 1, .line = 3, .reply = 3, .move = Move::kDeeper, .once = true},
    {.choice = 2, .line = 4, .reply = 4, .once = true},
    {.choice = 3, .line = 5, .reply = 5, .move = Move::kDeeper, .nextMenu = 1, .once = true},
    {.choice = 4, .line = 6, .reply = 6, .move = Move::kEnd},

    {.level = 1, .choice = 0, .line = 7, .reply = 7, .once = true, .effect = kInvitesQuestion},
    {.level = 1, .choice = 1, .line = 8, .reply = 8, .once = true, .open = false},
    {.level = 1, .choice = 2, .line = 9, .reply = 9, .move = Move::kBack},

    {.level = 1, .menu = 1, .choice = 0, .line = 10, .reply = 10, .once = true},
    {.level = 1, .menu = 1, .choice = 1, .line = 11, .reply = 11, .once = true},
    {.level = 1, .menu = 1, .choice = 2, .line = 12, .reply = 12, .once = true},
    {.level = 1, .menu = 1, .choice = 3, .line = 13, .reply = 13, .once = true},
    {.level = 1, .menu = 1, .choice = 4, .line = 9, .reply = 9, .move = Move::kBack},
};
// clang-format on

constexpr SceneEntry kEntries[] = {
    {.state = kKitchenFromSpencersRoom, .from = {343, 180, kRight}, .to = {467, 348}, .firstVisit = kKitchenSeen},
    {.from = {509, 333, kLeft}, .to = {509, 333}},  // a walk of no steps centres the view
};

constexpr ForegroundPiece kForeground[] = {
    {.chunk = 6, .maxX = 454, .maxY = 307},
    {.chunk = 7, .minX = 574, .maxY = 306},
    {.chunk = 5},
};

// clang-format off
constexpr SceneAction kActions[] = {
    runs<&Scene1080::releaseGas>(InventoryHandler::kDistractFrancois),
    leavesTo(301, kSpencersRoomFromKitchen),
    says(302, 1),
    runs<&Scene1080::enterPantry>(303),
    says(304, 3),
    runs<&Scene1080::talkToFrancois>(305),
    saysEach(306, 313, 4),
    runs<&Scene1080::releaseGas>(314),
};
// clang-format on

PlayableSceneConfig scene1080Config() {
  // Region 6, where Francois stands, is missing from the walkable ones; buildLook() turns it into
  // region 1 when he has gone.
  return {
      .sceneId = 1080,
      .layout = {12, 5, 11},
      .viewport = {160, 104, 168},
      .startPose = {467, 348, kRight},
      .walkableRegions = regions(1, 3, 5),
      .layers = kLayers,
      .entries = kEntries,
      .actions = kActions,
      .speakers = kSpeakers,
      .idles = kIdles,
      .foreground = kForeground,
  };
}

Scene1080::Scene1080(KestravelEngine &engine) : PlayableScene(engine, scene1080Config()) {}

void Scene1080::buildLook(SceneLook &look) {
  constexpr Common::Point kAtPantry = {697, 291};
  // As long as he is here, the part beside the pantry counts as Francois too, and the pantry
  // itself cannot be picked.
  if (!francoisIsGone()) {
    look.removeItem(kPantrySpot).turnItem(kFrancoisBesidePantry, kFrancoisSpot);
    return;
  }
  // releaseGas() hides him for the visit in which he flees; on later visits this line has to.
  layers().setLayerVisible(kFrancoisLayer, false);
  look.turnItem(kFrancoisSpot, kPantrySpot).removeItem(kFrancoisBesidePantry).turnRegion(kFrancoisRegion, 1);
  look.points(kPantrySpot, kAtPantry, kAtPantry).movement(kPantrySpot, kWalk, kWalksAndTurns);
}

bool Scene1080::francoisIsGone() const { return flag(kFrancoisStage) == kFrancoisGone; }

void Scene1080::stopWorkSound() { ambience().channel(kWorkChannel).stop(); }

void Scene1080::enterPantry() {
  if (francoisIsGone())
    leaveTo(kPantry);
  else
    say(2);
}

void Scene1080::talkToFrancois() {
  Conversation talk(*this, kChoices, kFrancois);
  talk.onEffect = [&](const DialogueRow &) {
    // The question starts closed through .open = false in its row. The answer to choice 0 opens
    // it, provided that restored content is enabled.
    talk.open(1, 0, 1, engine().restoredContentEnabled());
    return true;
  };
  // This comes before the greeting so that he drops his work, sound included, before a word is
  // said.
  idle(kFrancoisLayer).enter(kAttentive);
  talk.greet(kFrancoisStage);
  talk.run();
}

void Scene1080::releaseGas() {
  // Counted from 0, picture 1 is held from step 8 to step 47. Those are the steps at which the
  // hissing loop starts and stops below, so a change to this table must move both numbers.
  static constexpr uint8 kFrames[] = {0, 0, 7, 6, 5, 4, 3, 2, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1,
                                      1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1,
                                      1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 2, 3, 4, 5, 6, 7, 0};

  if (francoisIsGone()) return say(kNoNeedVaried);
  ActionOverlaySpec emptying(10, 8, kFrames, 75);
  emptying.drawAt(SceneAnimationStratum::kBackground).loopingSoundAt(8, 51, 30).stopSoundAt(47);
  // If the walk or the animation is not completed, nothing has changed yet: Duz keeps the full
  // balloon and Francois stays.
  if (!sequence().actorPath({791, 435, kUpRight}).actorReplacement(emptying).stopSound().completed()) return;
  removeInventoryItem(DuzItem::kGasBalloon);
  giveItem(DuzItem::kBalloon);
  turnActor(kUpLeft);

  // The sound belongs to the ambience channel, not to the layer, so hiding Francois would not end
  // it.
  stopWorkSound();
  layers().setLayerVisible(kFrancoisLayer, false);
  // The two parts cover frames 0 to 15 and 16 to 27, together the 28 frames of the leaving layer.
  francoisLeaves(kFrancoisStartled, 0, 0, 15);
  francoisLeaves(kFrancoisGoing, 2, 16, 27);
  sayAs(kFrancoisOutside, kGasText, 3);
  layers().setLayerVisible(kLeavingFrancoisLayer, false);
  // The stage changes only after the leaving layer is hidden and his last line is over; showing it
  // rebuilds the look with the pantry open.
  sequence().commitAndShow(kFrancoisStage, kFrancoisGone).say(kGasText, 1);
}

// Plays one part of the departure with one line. The speech starts without waiting, so that it
// runs along with the frames, and the wait at the end keeps a long line from being cut off by the
// next part.
void Scene1080::francoisLeaves(uint8 speaker, uint8 variant, uint8 firstFrame, uint8 lastFrame) {
  layers().showLayerAtFrame(kLeavingFrancoisLayer, firstFrame);
  startRealtimeSpeakerLine(speaker, kGasText, variant);
  playAnimationFrames(kLeavingFrancoisLayer, AnimationFrameRange(firstFrame, lastFrame, 60).unskippable());
  waitForRealtimeSpeech();
}

}  // namespace

std::unique_ptr<GameScene> createScene1080(KestravelEngine &engine) { return std::make_unique<Scene1080>(engine); }

}  // namespace Kestravel
