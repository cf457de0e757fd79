// The interlude on the way to another place: two people hold the next of their four talks.
#include "scene/cast.h"
#include "scene/presentation/presentation_scene.h"

namespace Kestravel {
namespace {

constexpr PresentationArchive kArchive = {
    .file = "RESOURCE.I14", .lastChunk = 4, .picture = 0, .palette = 1, .firstArena = 2, .lastArena = 4};
constexpr unsigned kTextStage = 913;
constexpr uint16 kInterlude = 9140, kFirstChapterCard = 1000;

constexpr uint8 kRightFrames[] = {0, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 7, 6, 5, 0, 13, 14, 15, 16, 17, 18, 19, 0};
constexpr StripSprite kLeftSprite(3, 4), kRightSprite(4, 20, kRightFrames);
constexpr uint8 kRightMouthShapes = 5, kTurned = 8, kFirstFidget = 17, kFidgets = 8;
constexpr uint32 kPoseMillis = 125;

constexpr SubtitleStyle speaker(Common::Point at, Rgb6 colour) {
  return {.at = at, .colour = colour, .index = 248, .anchored = false, .wrap = SpeechOverlayWrapStyle::kFixed};
}
constexpr SubtitleStyle kLeftStyle = speaker({76, 234}, kVavizuzuColour);
constexpr SubtitleStyle kRightStyle = speaker({177, 239}, kAccompliceColour);
constexpr SubtitleStyle kTurnedStyle = speaker({167, 257}, kAccompliceColour);

enum Delivery : uint8 { kLeftOne, kLeftOneAsTheOtherFidgets, kRightOne, kRightOneTurned };
struct Line {
  Delivery delivery;
  uint8 text, variant;
};

// clang-format off
constexpr Line kFirstTalk[] = {
    {kLeftOne, 0, 0},
    {kRightOneTurned, 1, 0},
    {kLeftOneAsTheOtherFidgets, 1, 1},
    {kRightOne, 1, 2},
};
constexpr Line kSecondTalk[] = {
    {kLeftOne, 2, 0},
    {kRightOne, 2, 1},
    {kLeftOneAsTheOtherFidgets, 2, 2},
    {kRightOneTurned, 2, 3},
    {kLeftOne, 2, 4},
};
constexpr Line kThirdTalk[] = {
    {kLeftOne, 3, 0},
    {kRightOneTurned, 3, 1},
    {kLeftOneAsTheOtherFidgets, 3, 2},
    {kRightOne, 3, 3},
    {kLeftOneAsTheOtherFidgets, 3, 4},
};
constexpr Line kLastTalk[] = {
    {kLeftOneAsTheOtherFidgets, 4, 0},
    {kRightOne, 4, 1},
    {kLeftOneAsTheOtherFidgets, 4, 2},
    {kRightOneTurned, 4, 3},
};
// clang-format on
constexpr std::span<const Line> kTalks[] = {kFirstTalk, kSecondTalk, kThirdTalk, kLastTalk};

struct Scene9140 final : PresentationScene {
  explicit Scene9140(KestravelEngine &engine) : PresentationScene(engine, "Scene 9140") {}

  bool play() override;
  std::span<const Line> takeNextTalk();
  uint16 destination() const;

  void say(const Line &line);
  void speak(const Line &line, const SubtitleStyle &style, const std::function<void(unsigned tick)> &showTick);
  void moveRightOne(uint8 first, uint8 last);
  void show(uint8 leftPose, uint8 rightPose);
};

bool Scene9140::play() {
  if (!loadArchive(kArchive) || !loadTextStage(kTextStage)) return false;
  show(0, 0);
  revealPicture();
  for (const Line &line : takeNextTalk()) say(line);
  hidePicture();
  fadeOutSlowly();
  return leaveTo(destination());
}

std::span<const Line> Scene9140::takeNextTalk() {
  uint8 &visits = engine().gameState().scene9140Visits;
  return visits < std::size(kTalks) ? kTalks[visits++] : std::span<const Line>();
}

// It may come from a saved game, and be anything.
uint16 Scene9140::destination() const {
  const uint16 state = engine().gameState().scene9140ReturnState;
  return findSceneDefinition(state) && state != kInterlude ? state : kFirstChapterCard;
}

void Scene9140::say(const Line &line) {
  switch (line.delivery) {
  case kLeftOne: speak(line, kLeftStyle, [this](unsigned tick) { show(tick % kLeftSprite.frames, 0); }); break;
  case kLeftOneAsTheOtherFidgets:
    speak(line, kLeftStyle, [this](unsigned tick) { show(tick % kLeftSprite.frames, kFirstFidget + tick % kFidgets); });
    break;
  case kRightOne: speak(line, kRightStyle, [this](unsigned tick) { show(0, tick % kRightMouthShapes); }); break;
  case kRightOneTurned:
    moveRightOne(4, kTurned);
    speak(line, kTurnedStyle, [this](unsigned tick) { show(0, kTurned + tick % kRightMouthShapes); });
    moveRightOne(12, 16);
    break;
  }
}

void Scene9140::speak(const Line &line, const SubtitleStyle &style,
                      const std::function<void(unsigned tick)> &showTick) {
  TimedAnimationChannel ticks{kPoseMillis};
  unsigned tick = 0;
  showTick(0);
  speakCue(text().stageCue(line.text, line.variant), style, [&](uint32 ms) {
    if (ticks.consumeFrames(ms) > 0) showTick(++tick);
  });
  showTick(0);
}

void Scene9140::moveRightOne(uint8 first, uint8 last) {
  playAnimationFrames([this](uint8 pose) { show(0, pose); }, AnimationFrameRange(first, last, kPoseMillis));
}

void Scene9140::show(uint8 leftPose, uint8 rightPose) {
  restorePicture();
  draw(kRightSprite, rightPose);
  draw(kLeftSprite, leftPose);
}

}  // namespace

std::unique_ptr<GameScene> createScene9140(KestravelEngine &engine) { return std::make_unique<Scene9140>(engine); }

}  // namespace Kestravel
