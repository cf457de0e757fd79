// The palace pool. The tiger loses a tooth, and the princess, once called away, leaves her hat and sunglasses behind.
#include "chapter2/egypt.h"
#include "scene/conversation.h"
#include "scene/playable_scene.h"

namespace Kestravel {
namespace {

// Runs the palace pool, where Duz talks to the princess, feeds the tiger and picks up what is left
// behind. Story flags decide what lies there, and buildLook derives patches, hotspots and the
// princess's visibility from them. Tiger and princess move by idle animations; a scripted action
// holds the idle, plays positions of the same layer by hand and then resumes it. While
// _princessAttends is set, forgoStretch turns her back from a long stretch, so that a talk or a
// pickup needn't wait for it.
struct Scene2020 final : PlayableScene {
  explicit Scene2020(KestravelEngine &engine);

  void buildLook(SceneLook &look) override;
  void layOutHerThings(SceneLook &look);

  void talkToPrincess();
  void princessSays(uint8 variant);
  void forgoStretch();
  void watchPrincessLeave();
  void takeHat();
  void takeSunglasses();

  void giveSteakToTiger();
  void giveTigerBaitToTiger();
  void feedTiger(bool withRock);
  void takeTooth();

  bool _princessAttends = false;  // she begins no long stretch
};

// These number the entries of kLayers in their order, so the two must change together.
enum : uint8 { kPoolLayer, kTigerLayer, kPrincessLayer, kBiteLayer };
enum : uint8 { kPrincessSpot = 1, kHatSpot, kToothSpot, kSunglassesSpot = 8 };
// Where hat and sunglasses lie once she has gone.
enum : uint8 { kHatPlace = 9, kHatPlaceUnderPrincess, kSunglassesPlace, kSunglassesPlaceOverHat };
enum : uint8 { kToothLoose = 1, kToothTaken };  // kTigerStage
constexpr uint8 kPrincess = 0;

constexpr uint8 kPoolFrames[] = {0, 1, 0, 2};
// The idle states use positions 0 to 22: lying to 14, rising to 17, risen at 18, lying down to 22.
// Positions 23 to 35 are the snap that feedTiger plays.
constexpr uint8 kTigerFrames[] = {0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 1,  2,  3,  4,  5,  0,  6, 7,
                                  8, 8, 7, 6, 0, 0, 6, 7, 8, 9, 10, 11, 12, 13, 14, 15, 8, 0};
// Positions 0 to 7 are sitting and 8 to 24 the stretch; 25 to 31 turn her to Duz, and she speaks
// in 32 to 35. Positions 0, 24 and 25 show the same picture, so going from one to another makes no
// jump.
constexpr uint8 kPrincessFrames[] = {0,  1,  2,  1,  0,  3,  4, 3, 5,  6,  7,  8,  9,  10, 11, 12, 13, 14,
                                     15, 16, 17, 18, 19, 20, 0, 0, 21, 22, 23, 24, 25, 26, 27, 28, 29, 30};
constexpr SceneLayerSpec kLayers[] = {
    {.chunk = 5, .frames = 3, .map = kPoolFrames, .loopMillis = 150},
    {.chunk = 6, .frames = 16, .map = kTigerFrames},
    {.chunk = 11, .frames = 33, .map = kPrincessFrames},
    {.chunk = 15, .frames = 26, .visible = false},
};

enum : uint8 { kLying, kRising, kRisen, kLyingDown };
constexpr IdleState kTigerIdle[] = {
    /* kLying */ {.first = 0, .last = 14, .next = kLying, .chances = {{{30, kRising}}}},
    /* kRising */ {.first = 15, .last = 17, .next = kRisen},
    /* kRisen */ {.first = 18, .last = 18, .next = kRisen, .chances = {{{50, kLyingDown}}}},
    /* kLyingDown */ {.first = 19, .last = 22, .next = kLying},
};

enum : uint8 { kSitting, kStretching };
constexpr IdleState kPrincessIdle[] = {
    /* kSitting */ {.first = 0, .last = 7, .next = kSitting, .chances = {{{20, kStretching}}}},
    /* kStretching */ {.first = 8, .last = 24, .next = kSitting, .entered = script<&Scene2020::forgoStretch>()},
};

// What comes of the bite on the rock runs at its own pace, beside the tiger and Duz.
enum : uint8 { kBiteRunning, kBiteOver };
// 25 positions at 50 ms take 1250 ms. kBiteOver leads back to itself, so the end of the bite
// remains visible to feedTiger, which waits for that state.
constexpr IdleState kBite[] = {
    /* kBiteRunning */ {.first = 0, .last = 24, .next = kBiteOver, .sound = 43, .soundAt = 14},
    /* kBiteOver */ {.first = 25, .last = 25, .next = kBiteOver},
};

constexpr IdleFigure kIdles[] = {
    {.layer = kTigerLayer, .millis = 75, .states = kTigerIdle},
    {.layer = kPrincessLayer, .millis = 75, .states = kPrincessIdle},
    {.layer = kBiteLayer, .millis = 50, .states = kBite},
};

constexpr Speaker kSpeakers[] = {
    {.anchor = {171, 229},
     .colour = {63, 32, 52},
     .layer = kPrincessLayer,
     .restFrame = 32,
     .frames = 4,
     .millis = 125},
};

// Choice 0 leads down from level 0 to 1 and from 1 to 2. The lower levels are left by their kBack
// rows, and the talk ends by choice 3 of level 0.
constexpr DialogueRow kChoices[] = {
    {.choice = 0, .line = 4, .reply = 4, .move = Move::kDeeper, .once = true},
    {.choice = 1, .line = 5, .reply = 5, .once = true},
    {.choice = 2, .line = 6, .reply = 6, .once = true},
    {.choice = 3, .line = 7, .reply = 7, .move = Move::kEnd},
    {.level = 1, .choice = 0, .line = 8, .reply = 8, .move = Move::kDeeper, .once = true},
    {.level = 1, .choice = 1, .line = 9, .reply = 9, .once = true},
    {.level = 1, .choice = 2, .line = 10, .reply = 10, .once = true},
    {.level = 1, .choice = 3, .line = 11, .reply = 11, .move = Move::kBack},
    {.level = 2, .choice = 0, .line = 12, .reply = 12, .once = true},
    {.level = 2, .choice = 1, .line = 13, .reply = 13, .once = true},
    {.level = 2, .choice = 2, .line = 11, .reply = 11, .move = Move::kBack},
};

constexpr SceneActorPose kOutOfView = {800, 433, kLeft};
constexpr SceneEntry kEntries[] = {
    {.state = kPoolWhilePrincessLeaves, .from = kOutOfView, .then = script<&Scene2020::watchPrincessLeave>()},
    {.from = kOutOfView, .to = {400, 433}, .firstVisit = kPoolSeen},
};

constexpr Pickup leftBehind(StoryFlag atPool, uint8 item) {
  // The flag says that the thing still lies at the pool, so taking it writes 0. The tooth's pickup
  // below writes a stage instead.
  return {.flag = atPool,
          .value = 0,
          .changesAt = 4,
          .gives = item,
          .chunk = 12,
          .frames = 9,
          .extra = Extra::kHoldFirst,
          .holdsLastFrame = false,
          .done = kDoneAlready,
          .after = kGotIt};
}

constexpr Pickup kToothPickup = {
    .flag = kTigerStage,
    .value = kToothTaken,
    .changesAt = 7,
    .gives = DuzItem::kTigerTooth,
    .chunk = 18,
    .frames = 13,
    .extra = Extra::kHoldFirst,
    .holdsLastFrame = false,
    .after = kGotIt,
};

// clang-format off
constexpr SceneAction kActions[] = {
    runs<&Scene2020::talkToPrincess>(301),
    says(302, 1),
    runs<&Scene2020::takeHat>(303),
    saysBy(304, 2, {kPrincessLeftPool}),
    runs<&Scene2020::takeTooth>(305),
    says(306, 4),
    saysBy(307, 5, {kTigerStage}),
    says(308, 6),
    leavesTo(309, kPyramidFromPool),
    says(310, 7),
    runs<&Scene2020::takeSunglasses>(311),
    saysBy(312, 9, {kTigerStage}),
    runs<&Scene2020::giveSteakToTiger>(313),
    runs<&Scene2020::giveTigerBaitToTiger>(314),
};
// clang-format on

PlayableSceneConfig scene2020Config() {
  return {
      .sceneId = 2020,
      .layout = {19, 5, 18},
      .viewport = 0,
      .startPose = kOutOfView,
      .checksVoices = true,
      .walkableRegions = regionsUpTo(6),
      .presentsPreview = false,
      .usesActorDepthTest = true,
      .layers = kLayers,
      .entries = kEntries,
      .actions = kActions,
      .speakers = kSpeakers,
      .idles = kIdles,
      .ambience =
          {.sound = AmbientAudioProfile::kRandom, .firstSample = 22, .samples = 5, .soundVolume = 10, .cues = 3},
      .paletteCycle = {144, 159, 300},
  };
}

Scene2020::Scene2020(KestravelEngine &engine) : PlayableScene(engine, scene2020Config()) {}

void Scene2020::buildLook(SceneLook &look) {
  // Relies on the four places being numbered without a gap, 9 to 12. All are removed first, and
  // the code below then brings back those that the flags call for.
  for (uint8 place = kHatPlace; place <= kSunglassesPlaceOverHat; ++place) look.removeItem(place);
  layers().setLayerVisible(kPrincessLayer, !flag(kPrincessLeftPool));
  if (flag(kPrincessLeftPool))
    layOutHerThings(look);
  else
    look.turnItem(kHatPlaceUnderPrincess, kPrincessSpot);

  // Both other stages, before the tooth is loose and after it was taken, look alike: patch 17 and
  // no tooth to click on.
  if (flag(kTigerStage) == kToothLoose)
    look.patch(16);
  else
    look.patch(17).removeItem(kToothSpot);
}

void Scene2020::layOutHerThings(SceneLook &look) {
  const bool hat = flag(kHatAtPool), sunglasses = flag(kSunglassesAtPool);
  // Patch 7 shows both things, 8 the hat alone, 9 the sunglasses alone and 10 neither.
  look.patch(hat ? (sunglasses ? 7 : 8) : (sunglasses ? 9 : 10));
  look.removeItem(kPrincessSpot).removeItem(kHatSpot).removeItem(kSunglassesSpot);

  // The place where the sunglasses lie over the hat is given to the hat here and to the sunglasses
  // below. With both there it ends up as the sunglasses; once they are taken, a click there
  // reaches the hat.
  if (hat)
    for (uint8 place : {kHatPlace, kHatPlaceUnderPrincess, kSunglassesPlaceOverHat}) look.turnItem(place, kHatSpot);
  if (sunglasses)
    for (uint8 place : {kSunglassesPlace, kSunglassesPlaceOverHat}) look.turnItem(place, kSunglassesSpot);
  for (uint8 spot : {kHatSpot, kSunglassesSpot}) look.points(spot, {186, 424}, {162, 384});
}

// ---- The princess

void Scene2020::talkToPrincess() {
  Conversation talk(*this, kChoices);
  // Has to be set before the first exchange, since the replies of the introduction are to be
  // spoken through princessSays too.
  talk.onReply = [this](uint8 reply, const DialogueRow *) { princessSays(reply); };
  if (flag(kPrincessIntroHeard)) {
    talk.exchange(3, 3);
  } else {
    // The first talk goes through exchanges 0, 1 and 2 and then sets the flag; later talks open
    // with exchange 3 alone. The choices follow in both cases.
    for (uint8 variant : {0, 1, 2}) talk.exchange(variant, variant);
    setFlag(kPrincessIntroHeard);
  }
  talk.run();
}

void Scene2020::princessSays(uint8 variant) {
  RandomIdleAnimation &princess = idle(kPrincessLayer);
  _princessAttends = true;
  // Waits for position 0, whose picture is also that of position 25, where the turn to Duz begins.
  // A stretch already under way runs to its end; a new one is refused by forgoStretch, so from
  // sitting the wait is at most one round of eight positions.
  waitWhile([&] { return princess.position() != 0; }, false);
  _princessAttends = false;

  princess.hold();
  playAnimationFrames(kPrincessLayer, AnimationFrameRange(25, 31, 75).unskippable().noFinalFrameDelay());
  sayAs(kPrincess, kReplyText, variant);
  // Played backwards, from 32 to 25, to turn her away again before the idle animation takes over.
  playAnimationFrames(kPrincessLayer, AnimationFrameRange(32, 25, 75).unskippable().noFinalFrameDelay());
  princess.resume();
}

void Scene2020::forgoStretch() {
  // Runs as kStretching is entered. Going back to kSitting at once spares the waiting princessSays
  // the 17 positions of the stretch, about 1.3 seconds.
  if (_princessAttends) idle(kPrincessLayer).enter(kSitting);
}

void Scene2020::watchPrincessLeave() {
  static constexpr uint8 kLiveLayers[] = {kPoolLayer, kTigerLayer};
  static constexpr SceneClip::Hold kCurtainAtOnce[] = {{.beforeFrame = 100, .millis = 0}};

  runCurtainRevealFromBlack();
  idle(kPrincessLayer).hold();
  // Ends on position 25, which looks like position 0, so the second run joins the first without a
  // jump.
  const AnimationFrameRange stretch = AnimationFrameRange(0, 25, 75).unskippable().noFinalFrameDelay();
  sequence().layerFrames(kPrincessLayer, stretch).layerFrames(kPrincessLayer, stretch).sound(16);
  // Set without rebuilding the look, so her things don't appear before the clip has shown her
  // leaving. Her layer is missing from kLiveLayers, while pool and tiger go on moving under the
  // clip.
  setFlag(kPrincessLeftPool);
  playSceneClip({.chunk = 13, .frames = 100, .skippable = false, .layersUnder = kLiveLayers, .holds = kCurtainAtOnce});
  runCurtainClearToBlack();
  leaveTo(kAltarAfterPrincessLeft);
}

void Scene2020::takeHat() {
  if (!flag(kPrincessLeftPool)) return say(3);
  runPickup(leftBehind(kHatAtPool, DuzItem::kHat));
}

void Scene2020::takeSunglasses() {
  if (!flag(kPrincessLeftPool)) return say(8);
  runPickup(leftBehind(kSunglassesAtPool, DuzItem::kSunglasses));
}

// ---- The tiger

void Scene2020::giveSteakToTiger() {
  say(10);
  feedTiger(false);
  // Steak only marks the tiger as fed. The bait below moves kTigerStage on and shows it, which
  // puts the loose tooth into the picture.
  sequence().commit(kTigerFed).useUpItem(DuzItem::kSteak);
}

void Scene2020::giveTigerBaitToTiger() {
  say(11);
  feedTiger(true);
  sequence().commitAndShow(kTigerStage, kToothLoose);
  sequence().useUpItem(DuzItem::kTigerBait).say(11, 1);
}

// The position of his snap that shows the tiger as he is.
uint8 snapPositionFor(const RandomIdleAnimation &tiger) {
  // The snap goes on one picture after the one he shows: risen at 18 gives 27, rising at 16 gives
  // 25, and lying down at 21 gives 46 - 21 = 25. Lying starts at 23. Results stay within 23 to 27,
  // so the sound at position 28 is always passed.
  if (tiger.state() == kLying) return 23;
  return tiger.state() == kLyingDown ? 46 - tiger.position() : tiger.position() + 9;
}

// Duz holds the meat out until the tiger has it.
void Scene2020::feedTiger(bool withRock) {
  static constexpr uint8 kDuzFrames[] = {0, 0, 1, 2, 3, 4, 5, 6, 7, 8, 9};
  constexpr unsigned kHoldingOut = 7, kDone = 10, kSnapped = 30;

  overlay().beginActorReplacement(14, 10, kDuzFrames);
  playAnimationFrames(overlay(), AnimationFrameRange(0, kHoldingOut, 75).unskippable().noFinalFrameDelay());

  RandomIdleAnimation &tiger = idle(kTigerLayer), &bite = idle(kBiteLayer);
  // The idle must stand still before snapPositionFor reads its state and position; otherwise the
  // start of the snap could be out of date.
  tiger.hold();
  playAnimationFrames(kTigerLayer,
                      AnimationFrameRange(snapPositionFor(tiger), kSnapped, 75).unskippable().soundAt(28, 42));

  // kBiteOver has no way out, so a bite that has already run needs this fresh start, or the wait
  // below would end at once. With steak the layer stays hidden.
  bite.resume();
  layers().resetLayer(kBiteLayer, 0);
  layers().setLayerVisible(kBiteLayer, withRock);
  // Duz draws back in step with the tiger: position 31 gives overlay frame 7 + 31 - 30 = 8, 33
  // gives 10, and 34 and 35 stay at 10. The plus sign makes a temporary of kDone, as std::min
  // takes references and the lambda doesn't capture it.
  const auto drawBack = [this](unsigned at) { overlay().setFrame(std::min(kHoldingOut + at - kSnapped, +kDone)); };
  playAnimationFrames(
      kTigerLayer,
      AnimationFrameRange(kSnapped + 1, 35, 75).unskippable().noFinalFrameDelay().callEveryFrame(drawBack));
  // The tiger's last five positions take about 375 ms and the bite 1250 ms, so with the rock there
  // is still some of it to wait for. With steak the condition is false at once.
  waitWhile([&] { return withRock && bite.state() != kBiteOver; }, false);

  layers().setLayerVisible(kBiteLayer, false);
  overlay().finish();
  tiger.resume();
}

void Scene2020::takeTooth() {
  if (flag(kTigerStage) != kToothLoose) return say(4);
  // Keeps the princess from starting a long stretch while the pickup plays.
  _princessAttends = true;
  runPickup(kToothPickup);
  _princessAttends = false;
}

}  // namespace

std::unique_ptr<GameScene> createScene2020(KestravelEngine &engine) { return std::make_unique<Scene2020>(engine); }

}  // namespace Kestravel
