// The sarcophagus chamber. Its guard tells of the hair in the sarcophagus, and goes when Duz has given three answers.
#include "chapter2/sphinx.h"
#include "scene/conversation.h"
#include "scene/playable_scene.h"

namespace Kestravel {
namespace {

// Runs the sarcophagus chamber around two flags, one for the guard and one for the hair. The talk
// is put together from fixed rows and three questions; answering all three rightly makes the guard
// leave, which opens the way back and brings out the multi-tool. Hearing of the hair in that talk
// is what lets Duz search for it. The guard is a layer with idle states: scripted turns hold
// these, play their frames and resume in a state that fits the new position. Clips take Duz's
// place in the picture.
struct Scene2080 final : PlayableScene {
  explicit Scene2080(KestravelEngine &engine);

  void initializeCustomPreviewState() override {
    // kGuardGone is zero, so this means that the guard has left. The passage is then opened to
    // match, as guardLeaves would have done.
    if (!flag(kSarcophagusGuard)) setFlag(kChamberPassageOpen);
  }
  void buildLook(SceneLook &look) override;
  void drawCustomComposite() override;

  void comeFromLabyrinthExit();
  void comeFromAltar();
  void goBack();
  void goToAltar();
  bool beginClip(uint8 chunk, uint16 frames);
  void playClip(uint8 first, uint8 last);

  void talkToGuard();
  Common::Array<DialogueRow> choices() const;
  void guardTurnsToDuz();
  void guardTurnsAway();
  void guardLeaves();
  void quake();
  void searchSarcophagus();

  std::optional<ClipOverlay> _clip;  // in place of the actor
  // Tells drawCustomComposite to put the passage's pieces around the clip. Set by goToAltar, just
  // before Duz leaves the scene.
  bool _standsAtPassage = false;
};

enum : uint8 { kAmbientLayer, kGuardLayer };
constexpr uint8 kGuard = 0;
enum : uint8 { kBackPassageSpot = 1, kGuardSpot, kBehindGuardSpot, kWallSpot = 6, kGuardOverWall = 9 };
constexpr uint8 kKnownGuardName = 9;
constexpr uint8 kLeftPiece = 11, kRightPiece = 12, kPassageChunk = 7, kPassageFrames = 6;

enum : uint8 { kGuardGone, kGuardUnknown, kGuardKnown };  // kSarcophagusGuard
enum : uint8 { kHairUnknown, kHairKnown, kHairFound };    // kSarcophagusStage

// Swaps the first two frames: position 1, where the guard rests, shows frame 0, and position 0,
// the blink, shows frame 1. A turn from rest to position 11 thus runs straight up without passing
// the blink.
constexpr uint8 kGuardFrames[] = {1, 0, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 13, 14, 15};
constexpr SceneLayerSpec kLayers[] = {
    {.chunk = 10, .frames = 26, .loopMillis = 75},
    {.chunk = 5, .frames = 16, .map = kGuardFrames, .frame = 1},
};

constexpr uint8 kHalfTurned = 8, kFacingDuz = 11;  // the guard's positions
enum : uint8 { kResting, kBlinking, kLookingUp, kGazing, kLookingDown, kListening, kBlinkingAtDuz };
// Indexed by the enum above, so the order must match. The states form two groups that do not lead
// into each other: resting, blinking, looking up, gazing and looking down on one side, listening
// and its blink on the other. guardTurnsToDuz and guardTurnsAway change between them. A first
// position above the last runs backwards, as 7 to 1 does.
constexpr IdleState kGuardIdle[] = {
    /* kResting */ {.first = 1, .last = 1, .next = kResting, .chances = {{{30, kLookingUp}, {15, kBlinking}}}},
    /* kBlinking */ {.first = 0, .last = 0, .next = kResting},
    /* kLookingUp */ {.first = 2, .last = kHalfTurned, .next = kGazing},
    /* kGazing */ {.first = kHalfTurned, .last = kHalfTurned, .next = kLookingDown, .moreLoops = 19},
    /* kLookingDown */ {.first = 7, .last = 1, .next = kResting},
    /* kListening */ {.first = kFacingDuz, .last = kFacingDuz, .next = kListening, .chances = {{{15, kBlinkingAtDuz}}}},
    /* kBlinkingAtDuz */ {.first = 15, .last = 15, .next = kListening},
};
constexpr IdleFigure kIdles[] = {{.layer = kGuardLayer, .millis = 75, .states = kGuardIdle}};

// After speaking the guard falls back to listening, turned to Duz. So guardTurnsToDuz belongs
// before his lines and guardTurnsAway after them.
constexpr Speaker kSpeakers[] = {
    {.anchor = {425, 105},
     .colour = {32, 48, 63},
     .layer = kGuardLayer,
     .restFrame = kFacingDuz,
     .idleAfter = kListening},
};

enum : uint8 { kTellsOfHair = 1, kGivesHint, kGivesWay };  // effects
constexpr uint8 kFarewell = 6, kWrong = 10;

// clang-format off
constexpr DialogueRow kChoices[] = {
    {.choice = 0, .line = 2, .reply = 2, .once = true, .effect = kGivesHint, .open = false},
    {.choice = 1, .line = 3, .reply = 3, .move = Move::kDeeper, .nextMenu = 0, .once = true, .effect = kTellsOfHair},
    {.choice = 2, .line = 4, .reply = 4, .move = Move::kDeeper, .nextMenu = 2, .once = true, .open = false},
    {.choice = 3, .line = 5, .reply = 5, .move = Move::kDeeper, .nextMenu = 1, .once = true},
    {.choice = 4, .line = kFarewell, .reply = kFarewell, .move = Move::kEnd},
    {.level = 1, .menu = 0, .line = 7, .reply = 7, .move = Move::kBack, .once = true},
    {.level = 1, .menu = 1, .line = 8, .reply = 8, .move = Move::kBack, .once = true},
};

// Each new game has its own right answers; any other ends the talk.
constexpr struct Question {
  // Must match where the talk leads. Choice 2 of the first menu goes to level 1, menu 2, and each
  // right answer but the last goes one level deeper.
  uint8 level, menu;
  std::array<uint8, 4> answers;
  StoryFlag right;
  uint8 replyIfRight;
} kQuestions[] = {
    {1, 2, { 9, 10, 11, 12}, kGuardAnswer1,  9},
    {2, 0, {13, 14, 15, 16}, kGuardAnswer2, 11},
    {3, 0, {17, 19, 20, 21}, kGuardAnswer3, 12},
};
// clang-format on

constexpr SceneEntry kEntries[] = {
    {.state = kChamberFromAltar, .from = {383, 299, kUpLeft}, .then = script<&Scene2080::comeFromAltar>()},
    {.from = {100, 304, kRight}, .fadesIn = true, .then = script<&Scene2080::comeFromLabyrinthExit>()},
};

constexpr RouteRule kRouteRules[] = {
    {.from = 1, .to = 2, .facing = kUpLeft},
    {.stretch = RouteRule::kLast, .from = 2, .facing = kUpLeft, .heading = RouteRule::kLeftward},
};

// clang-format off
constexpr SceneAction kActions[] = {
    runs<&Scene2080::goBack>(301),
    saysBy(302, 2, is(kSarcophagusGuard, kGuardGone)),
    runs<&Scene2080::talkToGuard>(303),
    saysBy(304, 3, is(kSarcophagusGuard, kGuardKnown)),
    runs<&Scene2080::goToAltar>(305),
    says(306, 4),
    saysBy(307, 5, {kSarcophagusStage}),
    saysEach(308, 310, 6),
    saysFirst(311, 9, kSarcophagusRemarkMade),
    says(312, 10),
    runs<&Scene2080::searchSarcophagus>(313),
    says(314, 11),
};
// clang-format on

PlayableSceneConfig scene2080Config() {
  return {
      .sceneId = 2080,
      .layout = {13, 5, 12},
      .viewport = {208, 208, 312},
      .startPose = {360, 323, kUpRight},
      .checksVoices = true,
      .walkableRegions = regions(1),
      .presentsPreview = false,
      .layers = kLayers,
      .entries = kEntries,
      .actions = kActions,
      .speakers = kSpeakers,
      .idles = kIdles,
      .routeRules = kRouteRules,
      .walkArea = {.minX = 216, .maxX = 759},
      .ambience = kUnderTheSphinx,
      .exit = {.fadeToBlack = true},
  };
}

Scene2080::Scene2080(KestravelEngine &engine) : PlayableScene(engine, scene2080Config()) {}

void Scene2080::buildLook(SceneLook &look) {
  // Reads the present walk point, so that the changes below replace one coordinate and keep the
  // other.
  const auto walkPoint = [this](uint8 spot) { return hotspots().actionTarget(spot).walk; };
  const bool guarded = flag(kSarcophagusGuard) != kGuardGone;

  layers().setLayerVisible(kGuardLayer, guarded);
  // One piece changes its owner: with the guard there it belongs to him, without him to the wall.
  // The spot behind him counts as wall only as long as he stands there.
  if (guarded)
    look.turnItem(kBehindGuardSpot, kWallSpot).turnItem(kGuardOverWall, kGuardSpot);
  else
    look.removeItem(kGuardSpot).turnItem(kGuardOverWall, kWallSpot);
  if (flag(kSarcophagusGuard) == kGuardKnown) look.name(kGuardSpot, kKnownGuardName);
  for (const uint8 spot : {kBehindGuardSpot, kWallSpot}) look.walkPoint(spot, {walkPoint(spot).x, guarded ? 305 : 299});

  // What follows applies only to a back passage in use, so changes for other cases belong above
  // this line.
  if (!flag(kBackPassageUsed)) return;
  // This is the x to which goBack walks Duz the first time. Later the walk to the spot itself
  // brings him there.
  look.walkPoint(kBackPassageSpot, {100, walkPoint(kBackPassageSpot).y});
  look.movement(kBackPassageSpot, kWalk, kWalksAndTurns);
}

void Scene2080::drawCustomComposite() {
  // A clip replaces the usual drawing altogether: neither the actor, the guard's layer nor the
  // action overlay is drawn while it is set.
  if (_clip) {
    if (_standsAtPassage) drawBlocks(kRightPiece);
    drawSceneLayer(kAmbientLayer);
    if (_standsAtPassage) drawSprite(kPassageChunk, kPassageFrames, 0);
    return _clip->draw();
  }

  // Picks the piece on Duz's side of the picture: x 588 still takes the left one, 589 the right.
  const uint8 piece = actorPose().x > 588 ? kRightPiece : kLeftPiece;
  // The piece is drawn once, either here or at the end. An action overlay comes over it, while a
  // walking Duz goes behind it.
  if (overlay().isVisible()) drawBlocks(piece);
  drawSceneLayers({kGuardLayer, kAmbientLayer});
  drawActionOverlayLayer();
  drawActor();
  if (!overlay().isVisible()) drawBlocks(piece);
}

// ---- Coming and going

void Scene2080::comeFromLabyrinthExit() {
  // The greeting needs the guard present and his line not yet heard. Otherwise Duz just walks in
  // and keeps the way he faces.
  const bool greeted = flag(kSarcophagusGuard) != kGuardGone && !flag(kGuardLineHeard);
  walkActiveActorTo({360, 323, greeted ? kUpRight : kKeepFacing});
  if (!greeted) return;
  guardTurnsToDuz();
  sayAs(kGuard, 0);
  guardTurnsAway();
  setFlag(kGuardLineHeard);
}

void Scene2080::comeFromAltar() {
  if (beginClip(14, 21)) {
    // This entry does not fade in by itself, unlike the one from the labyrinth side, so the fade
    // waits until the clip is there to be seen.
    sequence().fadeFromBlack();
    playClip(1, 20);
    stopSound();
  }
  walkActiveActorTo({500, 340, kKeepFacing});
}

void Scene2080::goBack() {
  // As long as the guard is there, Duz only speaks and stays.
  if (flag(kSarcophagusGuard) != kGuardGone) return say(1);
  // The longer remark and the walk to the passage come once. After that buildLook has moved the
  // walk point, and Duz already stands there when this runs.
  if (!flag(kBackPassageUsed)) sequence().say(1, 1).actorPath({100, 304, kKeepFacing}).commitAndShow(kBackPassageUsed);
  leaveTo(kLabyrinthExitFromChamber);
}

void Scene2080::goToAltar() {
  // Opens up to frame 5, goes back and forth between 4 and 5, then closes again to 0.
  static constexpr uint8 kFrames[] = {0, 1, 2, 3, 4, 5, 4, 5, 4, 3, 2, 1, 0};

  ActionOverlaySpec opening(kPassageChunk, kPassageFrames, kFrames, 75);
  opening.callAt(6, [this] { ambience().playNoise(17); });
  runActorReplacement(opening.startAt(1).noFinalFrameDelay());
  // Without the clip Duz still goes on to the altar; only the pictures and their sound are left
  // out.
  if (beginClip(13, 20)) {
    _standsAtPassage = true;
    playSound(18);
    playClip(0, 19);
  }
  leaveTo(kAltarFromChamber);
}

// False when the archive lacks it.
bool Scene2080::beginClip(uint8 chunk, uint16 frames) {
  // The chunk may fail to load or may be empty. Both are tested before the clip is set, so on
  // false the drawing stays as it was.
  if (!resources().loadOptionalChunk(chunk) || resources().chunk(chunk).empty()) return false;
  _clip.emplace(*this, chunk, frames);
  return true;
}

// Call it only after beginClip has returned true. It drops the clip at the end, which brings the
// usual drawing back, so each clip needs its own beginClip.
void Scene2080::playClip(uint8 first, uint8 last) {
  if (playAnimationFrames(*_clip, AnimationFrameRange(first, last, 75).noFinalFrameDelay())) presentAnimationFrame();
  _clip.reset();
}

// ---- The guard

void Scene2080::talkToGuard() {
  // Read before the flag changes below, so that Duz's greeting and the guard's reply come from the
  // same meeting: variant 0 at the first, 1 later.
  const bool known = flag(kSarcophagusGuard) == kGuardKnown;
  say(kChoiceText, known);
  guardTurnsToDuz();
  sequence().sayAs(kGuard, kReplyText, known).commitAndShow(kSarcophagusGuard, kGuardKnown);

  Conversation talk(*this, choices());
  // Two rows of the first menu start closed. Choice 0 opens when the hair is known of, choice 2
  // when the hint has been heard, so a later talk picks up where the last one stopped.
  talk.open(0, 0, 0, flag(kSarcophagusStage) != kHairUnknown);
  talk.open(0, 0, 2, flag(kGuardHintHeard));
  // Opens the same rows during the talk: choice 1 tells of the hair and opens choice 0, its hint
  // opens choice 2, and that leads to the questions.
  talk.onEffect = [&](const DialogueRow &row) {
    // The stage is raised only from kHairUnknown. Without this test a hair already found would
    // fall back to being merely known.
    if (row.effect == kTellsOfHair && flag(kSarcophagusStage) == kHairUnknown) {
      setFlag(kSarcophagusStage, kHairKnown);
      talk.open(0, 0, 0);
    }
    if (row.effect == kGivesHint && !flag(kGuardHintHeard)) {
      setFlag(kGuardHintHeard);
      talk.open(0, 0, 2);
    }
    return true;
  };
  talk.run();
  // Only the right answer to the last question carries this effect. A farewell or a wrong answer
  // ends the talk here, and the guard turns away.
  if (talk.lastRow().effect != kGivesWay) return guardTurnsAway();

  talk.exchange(18, 13);
  guardLeaves();
}

// Starts as a wrong answer, which ends the talk with reply 10, and changes only what a right one
// needs. The question has to be an element of kQuestions itself, because the last one is known by
// its address.
DialogueRow answerRow(const Question &question, uint8 choice, bool right) {
  DialogueRow row = {question.level, question.menu, choice, question.answers[choice], kWrong, Move::kEnd};
  if (!right) return row;

  row.reply = question.replyIfRight;
  // The last right answer keeps Move::kEnd, so the talk stops on this row and talkToGuard finds
  // its effect.
  if (&question == std::end(kQuestions) - 1)
    row.effect = kGivesWay;
  else
    row.move = Move::kDeeper;
  return row;
}

Common::Array<DialogueRow> Scene2080::choices() const {
  Common::Array<DialogueRow> rows(std::begin(kChoices), std::end(kChoices));
  // Taken by reference for answerRow's sake: the address of a copy would never match the last
  // question, and the guard would not give way.
  for (const Question &question : kQuestions) {
    const uint8 answers = question.answers.size();
    // One of the four rows is right if the flag holds 0 to 3; with any other value none would be.
    for (uint8 choice = 0; choice < answers; ++choice)
      rows.push_back(answerRow(question, choice, choice == flag(question.right)));
    // The farewell comes after the answers, as choice 4 here, so Duz can leave the talk at any
    // question.
    rows.push_back({question.level, question.menu, answers, kFarewell, kFarewell, Move::kEnd});
  }
  return rows;
}

// Holds the idle states, so that they do not move the layer during the turn. It starts from the
// guard's present position, whichever state he was in: from rest it runs 1 to 11, from gazing 8 to
// 11.
void Scene2080::guardTurnsToDuz() {
  idle(kGuardLayer).hold();
  playAnimationFrames(kGuardLayer,
                      AnimationFrameRange(layers().layerFrame(kGuardLayer), kFacingDuz, 75).noFinalFrameDelay());
  idle(kGuardLayer).resume(kListening);
}

// Runs back from 11 to 8 and resumes in kGazing. From there the idle states themselves bring him
// down to rest.
void Scene2080::guardTurnsAway() {
  idle(kGuardLayer).hold();
  playAnimationFrames(kGuardLayer,
                      AnimationFrameRange(layers().layerFrame(kGuardLayer), kHalfTurned, 75).noFinalFrameDelay());
  idle(kGuardLayer).resume(kGazing);
}

void Scene2080::guardLeaves() {
  ActionOverlaySpec leaving(6, 33, 75);
  for (const int step : {6, 12, 19, 24, 30}) leaving.residentSoundAt(step, 10);
  // The overlay shows the guard from here on, so his layer must go first or he would be seen
  // twice. The flag that hides it for good is set only afterwards.
  layers().setLayerVisible(kGuardLayer, false);
  runSceneOverlay(leaving.noFinalFrameDelay());

  // The guard, the passage and the multi-tool change in one go. The scene behind the labyrinth
  // relies on the last two being set together.
  sequence()
      .commit(kSarcophagusGuard, kGuardGone)
      .commit(kChamberPassageOpen)
      .commitAndShow(kMultiToolPresent)
      .actorPath({360, 323, kUpLeft});
  // By now the flags are set, so stopping here costs only the quake and Duz's remark.
  if (waitSceneMillis(2000, false)) return;
  quake();
  say(12);
}

void Scene2080::quake() {
  // Lives until the end of the function, so it covers both the sound and the shaking.
  const HeldPicture held(*this);
  playSound(19, 50);
  shakeView(75);
}

// ---- The sarcophagus

void Scene2080::searchSarcophagus() {
  // Goes down to frame 11, stays there for 23 of the 45 steps and comes back up the same way.
  static constexpr uint8 kFrames[] = {0,  1,  2,  3,  4,  5,  6,  7,  8,  9,  10, 11, 11, 11, 11,
                                      11, 11, 11, 11, 11, 11, 11, 11, 11, 11, 11, 11, 11, 11, 11,
                                      11, 11, 11, 11, 10, 9,  8,  7,  6,  5,  4,  3,  2,  1,  0};

  // Only kHairKnown gets past these two tests. Duz does not search before the guard has told him,
  // and does not find a second hair.
  if (flag(kSarcophagusStage) == kHairUnknown) return say(11);
  if (flag(kSarcophagusStage) == kHairFound) return say(11, 4);
  // The hair is given and the stage set right after each other, between the last animation and the
  // closing line, so that the item and the flag agree.
  sequence()
      .say(11, 1)
      .actorReplacement(ActionOverlaySpec(8, 12, kFrames, 75).startAt(1).noFinalFrameDelay())
      .say(11, 2)
      .actorReplacement(ActionOverlaySpec(9, 13, 75).startAt(1).noFinalFrameDelay())
      .giveItem(DuzItem::kHair)
      .commit(kSarcophagusStage, kHairFound)
      .say(11, 3);
}

}  // namespace

std::unique_ptr<GameScene> createScene2080(KestravelEngine &engine) { return std::make_unique<Scene2080>(engine); }

}  // namespace Kestravel
