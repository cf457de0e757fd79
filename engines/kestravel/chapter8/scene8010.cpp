// The pier, where the chapter's journeys begin and the fisherman sets his quiz.
#include "chapter8/fisherman.h"
#include "chapter8/shore.h"
#include "chapter8/story_quiz.h"
#include "interface/dialogue_menu.h"
#include "scene/clip_backdrop.h"
#include "scene/conversation.h"
#include "scene/playable_scene.h"

namespace Kestravel {
namespace {

// kFishermanQuiz remembers across visits how far Duz has come with the fisherman: it chooses his
// name, the greeting and whether there is still a quiz. Each talk turns him to Duz, runs the quiz
// or the celebration, and turns him back.
struct Scene8010 final : PlayableScene {
  explicit Scene8010(KestravelEngine &engine);

  void buildLook(SceneLook &look) override;

  void playWalk(uint8 clip);
  void returnFromBeach();
  void goToBeach();

  void talkToFisherman();
  void turnFisherman(Fisherman::State turn);
  void runQuiz();
  bool askQuestion(uint8 question);
  void celebrate();
  void duzSays(uint8 variant) { say(kChoiceText, variant); }
  void fishermanSays(uint8 variant);

  bool _secondWording = oneIn(2);  // of the quiz's next story
};

enum : uint8 { kStranger, kMet, kQuizWon };  // kFishermanQuiz
// The praise after each round is variant 7 plus the round, so three rounds use 7 to 9. A fourth
// would reach 10, which belongs to celebrate().
constexpr uint8 kQuizRounds = 3;

enum : uint8 { kFishermanLayer, kLoopLayer };
constexpr uint8 kFisherman = 0;  // a speaker
enum : uint8 { kFishermanSpot = 1, kKnownFishermanName = 7 };
constexpr SceneLayerSpec kLayers[] = {
    {.chunk = 5, .frames = Fisherman::kFrames, .map = Fisherman::kMap},
    {.chunk = 6, .frames = 8, .loopMillis = 60},
};

constexpr auto kFishermanIdle = Fisherman::idleStates(15);
constexpr IdleFigure kIdles[] = {{.layer = kFishermanLayer, .millis = Fisherman::kMillis, .states = kFishermanIdle}};

constexpr Speaker kSpeakers[] = {
    {.anchor = {250, 260},
     .colour = {63, 13, 13},
     .layer = kFishermanLayer,
     .restFrame = Fisherman::kFacingDuz,
     .millis = Fisherman::kTalkMillis,
     .idleAfter = Fisherman::kListening},
};

constexpr ForegroundPiece kForeground[] = {{.chunk = 7}};

constexpr auto kAmbientSounds = seaSounds(100);

constexpr SceneActorPose kOnThePier = {752, 381, kLeft};
constexpr SceneEntry kEntries[] = {
    {.state = kPierFromOutside, .music = 11, .from = {944, 383, kLeft}, .to = {752, 381}, .firstVisit = kPierSeen},
    {.state = kPierFromBeach, .from = kOnThePier, .then = script<&Scene8010::returnFromBeach>()},
};

constexpr uint8 kWayToBeach = 8, kWayBack = 9;
constexpr uint8 kLiveLayers[] = {kFishermanLayer, kLoopLayer};

// clang-format off
constexpr SceneAction kActions[] = {
    runs<&Scene8010::talkToFisherman>(301),
    saysEach(302, 304, 1),
    says(305, 5),
    runs<&Scene8010::goToBeach>(306),
    saysEach(307, 308, 6),
    says(309, 4),
    says(310, 8),
    travels(311),
};
// clang-format on

PlayableSceneConfig scene8010Config() {
  return {
      .sceneId = 8010,
      .layout = {5, 5, 9},
      .viewport = {0, 0, 208},
      .startPose = kOnThePier,
      .steps = kZuzsSteps,
      .presentsPreview = false,
      .loadsActorDepthTables = false,
      .layers = kLayers,
      .entries = kEntries,
      .actions = kActions,
      .speakers = kSpeakers,
      .idles = kIdles,
      .foreground = kForeground,
      .walkArea = {.minX = 365},
      .ambience = kShoreMusic,
      .ambientSounds = kAmbientSounds,
      .exit = {.fadeToBlack = true},
  };
}

Scene8010::Scene8010(KestravelEngine &engine) : PlayableScene(engine, scene8010Config()) {}

void Scene8010::buildLook(SceneLook &look) {
  if (flag(kFishermanQuiz) != kStranger) look.name(kFishermanSpot, kKnownFishermanName);
}

void Scene8010::playWalk(uint8 clip) {
  // The backdrop is a named local so that it lasts until the clip has ended; a temporary would be
  // gone before the clip starts.
  const ClipBackdrop backdrop(*this);
  // 135 frames at 40 ms take 5.4 seconds, during which the fisherman and the looping layer go on
  // beneath the clip.
  playSceneClip({.chunk = clip, .frames = 135, .millis = 40, .layersUnder = kLiveLayers});
}

void Scene8010::returnFromBeach() { playWalk(kWayBack); }

void Scene8010::goToBeach() {
  playWalk(kWayToBeach);
  leaveTo(kBeach);
}

// ---- The fisherman

void Scene8010::talkToFisherman() {
  // Read before the flag changes below. As a number it also picks the greeting: variant 0 for
  // strangers, 1 for later talks.
  const bool met = flag(kFishermanQuiz) != kStranger;
  if (!met) sequence().commitAndShow(kFishermanQuiz, kMet);
  duzSays(met);
  // The turn starts from his resting picture, so a gesture or a spell of reeling has to finish
  // first, or he would jump.
  settleIdle(kFishermanLayer);
  turnFisherman(Fisherman::kTurningToDuz);
  fishermanSays(met);
  if (met) {
    duzSays(7);
  } else {
    for (uint8 variant : {2, 3, 4}) {
      duzSays(variant);
      fishermanSays(variant);
    }
    duzSays(5);
  }

  if (flag(kFishermanQuiz) == kQuizWon)
    celebrate();
  else
    runQuiz();
  // runQuiz also returns here after a wrong or missing answer, so he turns back however the talk
  // went.
  turnFisherman(Fisherman::kTurningBack);
}

void Scene8010::turnFisherman(Fisherman::State turn) {
  idle(kFishermanLayer).resume(turn);
  // The wait ends when the idle goes on to the turn's next state, kListening or kResting. A state
  // that follows itself, such as kListening, would never let it end.
  waitWhile([&] { return idle(kFishermanLayer).state() == turn; }, false);
}

void Scene8010::runQuiz() {
  fishermanSays(5);
  duzSays(6);
  // The eight question numbers are shuffled and the first three used, so no question comes twice
  // in one quiz.
  const Common::Array<uint8> questions = shuffled(randomSource(), 0, QuizRound::kAnswers);
  for (uint8 round = 0; round < kQuizRounds; ++round) {
    // One failure ends the quiz. The flag stays at kMet, and the next talk starts again with new
    // questions and no credit for earlier rounds.
    if (!askQuestion(questions[round])) return;
    fishermanSays(7 + round);
  }
  setFlag(kFishermanQuiz, kQuizWon);
  celebrate();
}

// True for the right answer. Escape drops the rest of the story.
bool Scene8010::askQuestion(uint8 question) {
  const QuizRound round(text(), randomSource(), question, _secondWording);
  // Successive stories alternate between the two wordings, even across talks in one visit, which
  // keeps their main fragments apart.
  _secondWording = !_secondWording;
  for (uint8 line = 0; line < QuizRound::kStoryLines; ++line)
    if (!speakComposedLine(round.storyLine(line), kFisherman)) break;

  const uint8 answer = DialogueMenu(engine(), *this).choose(round.answers());
  if (answer == kNoChoice) {
    duzSays(9);
    return false;
  }
  speakComposedLine(round.spokenAnswer(answer));
  if (answer != question) fishermanSays(6);
  // The right answer has the same number as the question; kAnswerOrder in the quiz is built for
  // that.
  return answer == question;
}

void Scene8010::celebrate() {
  fishermanSays(10);
  duzSays(8);
}

void Scene8010::fishermanSays(uint8 variant) { sayAs(kFisherman, kReplyText, variant); }

}  // namespace

std::unique_ptr<GameScene> createScene8010(KestravelEngine &engine) { return std::make_unique<Scene8010>(engine); }

}  // namespace Kestravel
