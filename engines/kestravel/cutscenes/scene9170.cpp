// Before the credits: a trio talks in one room, and in another a lone speaker listens to them until something bursts.
// The view scrolls over a tall canvas, on which a third picture lies between the two rooms.
#include "cutscenes/talking_figure.h"
#include "graphics/block_list.h"
#include "scene/presentation/presentation_scene.h"

namespace Kestravel {
namespace {

constexpr PresentationArchive kArchive = {
    .file = "RESOURCE.I17", .lastChunk = 8, .palette = 0, .firstArena = 1, .lastArena = 8};
constexpr unsigned kTextStage = 921;
constexpr uint16 kCredits = 9160;

constexpr uint32 kCanvasBytes = 1024 * kSceneWidth;
enum Picture : uint8 { kLoneRoom = 1, kBetweenRooms, kTrioRoom, kAftermath };
constexpr int kTopRow = 0, kBottomRow = kSceneHeight, kAftermathRow = 544;

constexpr uint8 kLonerFrames[] = {0, 1, 2, 2, 2, 2, 3, 4, 5, 6, 7, 8};
constexpr uint8 kBustleFrames[] = {0, 1, 2, 3, 4, 5, 4, 3, 2, 1};
constexpr StripSprite kBustle(5, 6, kBustleFrames), kLoner(6, 9, kLonerFrames), kBurst(7, 4), kTrio(8, 15);
constexpr TalkingFigure kLonerAtFirst = {.resting = 0, .blinking = 1, .talking = 2}, kLonerAtLast = {7};

// Rows a step.
constexpr uint8 kToTrio[] = {4, 8, 12, 16, 20, 24, 28, 32, 36, 40, 40, 40, 36, 32, 28, 24, 20, 16, 12, 8, 4};
constexpr uint8 kToLoner[] = {4,  8,  12, 16, 20, 24, 28, 32, 36, 40, 40, 40, 40, 40, 40, 60,
                              60, 40, 40, 40, 40, 40, 40, 36, 32, 28, 24, 20, 16, 12, 8,  4};
constexpr uint8 kToAftermath[] = {4, 8, 12, 16, 20, 24, 28, 32, 36, 40, 40, 40, 24, 0,  0, 0,
                                  0, 0, 0,  0,  0,  0,  40, 36, 32, 28, 24, 20, 16, 12, 8, 4};
constexpr uint8 kFromAftermath[] = {4, 8, 12, 16, 20, 24, 28, 32, 36, 40, 0,  0,  0,  0,  0, 0,
                                    0, 0, 0,  24, 40, 40, 40, 36, 32, 28, 24, 20, 16, 12, 8, 4};
constexpr uint8 kRoomChangeStep = 15;  // of kToLoner: only the picture between the rooms is in view
constexpr int kCreepRows = 4, kShakeRows = 4;
constexpr unsigned kShakes = 50;
enum Direction : int8 { kUpwards = -1, kDownwards = 1 };

constexpr uint32 kScrollStepMillis = 50, kShakeMillis = 15, kPoseMillis = 125, kBustleMillis = 60, kBurstMillis = 60;
constexpr uint8 kTuneCue = 12, kTuneVolume = 50;
constexpr uint8 kBustleChannel = 0, kBustleSample = 27, kBurstSample = 30, kOverheardVolume = 50;

enum TrioSpeaker : uint8 { kFirst, kSecond, kThird, kAllThree };
constexpr struct {
  uint8 text;
  Common::Point at;
} kTrioSpeakers[] = {{1, {232, 204}}, {2, {325, 154}}, {3, {404, 206}}, {3, {320, 140}}};
constexpr uint8 kLastRound = 5;
constexpr Rgb6 kTrioColour = {32, 48, 63}, kLonerColour = {63, 32, 63};
constexpr uint8 kLonerText = 4;
constexpr Common::Point kLonerSubtitle = {296, 194};  // on the canvas

struct Scene9170 final : PresentationScene {
  explicit Scene9170(KestravelEngine &engine)
      : PresentationScene(engine, "Scene 9170", kCanvasBytes, kCanvasBytes),
        _overheardVoices(engine.getLanguage(), engine.hasSpeechData()) {}

  bool play() override;
  void stopAudio() override;

  void visitTrio();
  void trioSays(TrioSpeaker speaker, uint8 round);
  void drawTrio();

  void visitLoner();
  void enterLoneRoom();
  void lonerSays(uint8 variant);
  void lonerWaits(uint32 ms);
  void burst();
  void startBustle();
  void advanceBustle(uint32 ms);
  void stopBustle();
  void showLoner();
  void drawLoneRoom();

  void paint(Picture picture, int top);
  void clearRows(int top);
  void scroll(std::span<const uint8> steps, Direction direction, const std::function<void(uint8 step)> &onStep = {});
  void creepTo(int row);

  std::array<TalkingFigure, 3> _trio = {{{0}, {5}, {10}}};
  TalkingFigure _loner = kLonerAtFirst;
  TimedAnimationChannel _poseTicks{kPoseMillis};

  TimedAnimationChannel _bustleTicks;  // runs until the burst
  uint8 _bustlePosition = 0;
  SpeechPlayer _overheardVoices;
};

bool Scene9170::play() {
  if (!loadArchive(kArchive) || !loadTextStage(kTextStage)) return false;
  engine().introMusic().playMusicCue(kTuneCue, kTuneVolume);
  visitTrio();
  visitLoner();
  return leaveTo(kCredits);
}

void Scene9170::stopAudio() {
  PresentationScene::stopAudio();
  _overheardVoices.stop();
}

// ---- The trio

void Scene9170::visitTrio() {
  paint(kTrioRoom, kBottomRow);
  drawTrio();
  paint(kBetweenRooms, kTopRow);
  fadeInSlowly();
  delay(7000);
  scroll(kToTrio, kDownwards);

  for (uint8 round = 0; round <= kLastRound; ++round) {
    trioSays(kFirst, round);
    trioSays(kSecond, round);
    trioSays(round == kLastRound ? kAllThree : kThird, round);
  }
  trioSays(kAllThree, kLastRound);
}

void Scene9170::trioSays(TrioSpeaker speaker, uint8 round) {
  const auto &[line, at] = kTrioSpeakers[speaker];
  const std::span<TalkingFigure> speaking = speaker == kAllThree ? _trio : std::span(_trio).subspan(speaker, 1);
  speakCue(text().stageCue(line, round), {.at = at, .colour = kTrioColour}, [&](uint32 ms) {
    if (_poseTicks.consumeFrames(ms) == 0) return;
    TalkingFigure &leader = speaking.front();
    leader.talk(randomSource());
    for (TalkingFigure &other : _trio) {
      if (speaker == kAllThree)
        other.pose = other.talking + leader.pose - leader.talking;
      else if (&other != &leader)
        other.listen(randomSource());
    }
    drawTrio();
  });
  for (TalkingFigure &figure : speaking) figure.rest();
  drawTrio();
}

void Scene9170::drawTrio() {
  restorePicture();
  for (const TalkingFigure &figure : _trio) draw(kTrio, figure.pose, kBottomRow);
}

// ---- The loner

void Scene9170::visitLoner() {
  scroll(kToLoner, kUpwards, [this](uint8 step) {
    if (step == kRoomChangeStep) enterLoneRoom();
  });
  startBustle();
  lonerWaits(2000);
  lonerSays(0);
  lonerWaits(2000);

  burst();
  lonerSays(1);
  lonerWaits(1000);
  scroll(kToAftermath, kDownwards);
  delay(3000);
  scroll(kFromAftermath, kUpwards);
  lonerSays(2);
  lonerWaits(2000);

  creepTo(320);
  delay(3000);
  _loner = kLonerAtLast;
  showLoner();
  creepTo(160);
  delay(1000);
  lonerSays(3);
  lonerWaits(2000);
  creepTo(320);
}

// The picture between the rooms moves to the bottom of the canvas, and the view with it.
void Scene9170::enterLoneRoom() {
  clearRows(kTopRow);
  paint(kLoneRoom, kTopRow);
  drawLoneRoom();
  clearRows(kBottomRow);
  paint(kBetweenRooms, kBottomRow);
  setView({0, kBottomRow});
}

void Scene9170::lonerSays(uint8 variant) {
  const SubtitleStyle style = {.at = kLonerSubtitle - view(), .colour = kLonerColour};
  speakCue(text().stageCue(kLonerText, variant), style, [this](uint32 ms) {
    advanceBustle(ms);
    if (_poseTicks.consumeFrames(ms) == 0) return;
    _loner.talk(randomSource());
    showLoner();
  });
  _loner.rest();
  showLoner();
}

void Scene9170::lonerWaits(uint32 millis) {
  animateFor(millis, [this](uint32 ms) {
    advanceBustle(ms);
    if (_poseTicks.consumeFrames(ms) == 0) return;
    _loner.listen(randomSource());
    showLoner();
  });
}

void Scene9170::burst() {
  const auto showBurst = [this](uint8 frame) {
    restore(kBurst, frame);
    drawLoneRoom();
    draw(kBurst, frame);
  };
  if (!playAnimationFrames(showBurst, AnimationFrameRange(kBurst.frames, kBurstMillis).noFinalFrameDelay())) return;
  clearRows(kBottomRow);
  paint(kAftermath, kAftermathRow);

  stopBustle();
  sound().playSample(kBurstSample);
  playAnimationFrames(
      [this](uint8) {
        setView({0, kShakeRows * int(randomSource().getRandomNumber(2))});
      },
      AnimationFrameRange(kShakes, kShakeMillis));
  setView({0, kTopRow});
}

void Scene9170::startBustle() {
  _bustleTicks = {kBustleMillis};
  sound(kBustleChannel).playSampleLooping(kBustleSample);
  const uint16 overheard = text().stageCue(kTrioSpeakers[kAllThree].text, kLastRound).voiceSample;
  if (overheard) _overheardVoices.playSample(overheard, kOverheardVolume, true);
}

void Scene9170::advanceBustle(uint32 ms) {
  if (_bustleTicks.consumeFrames(ms) == 0) return;
  _bustlePosition = (_bustlePosition + 1) % std::size(kBustleFrames);
  restore(kBustle, _bustlePosition);
  drawLoneRoom();
}

void Scene9170::stopBustle() {
  _bustleTicks = {};
  _overheardVoices.stop();
  sound(kBustleChannel).stop();
}

void Scene9170::showLoner() {
  restore(kLoner, _loner.pose);
  drawLoneRoom();
}

// Only the box of what has moved is restored before this, so the last frame of the burst stays.
void Scene9170::drawLoneRoom() {
  draw(kLoner, _loner.pose);
  draw(kBustle, _bustlePosition);
}

// ---- The canvas

void Scene9170::paint(Picture picture, int top) {
  for (IndexedSurfaceBuffer *canvas : {&framebuffer(), &savedFramebuffer()})
    drawResourceBlockList(resources().blocks(picture), Canvas(canvas->surface()).movedBy(0, top));
}

void Scene9170::clearRows(int top) {
  for (IndexedSurfaceBuffer *canvas : {&framebuffer(), &savedFramebuffer()})
    canvas->surface().fillRect(kWholeScene.movedBy(0, top), 0);
}

void Scene9170::scroll(std::span<const uint8> steps, Direction direction,
                       const std::function<void(uint8 step)> &onStep) {
  const auto move = [&](uint8 step) {
    setView({0, view().y + direction * steps[step]});
    if (onStep) onStep(step);
  };
  playAnimationFrames(move, AnimationFrameRange(steps.size(), kScrollStepMillis).noFinalFrameDelay());
}

void Scene9170::creepTo(int row) {
  const Common::Array<uint8> steps(std::abs(row - view().y) / kCreepRows, kCreepRows);
  scroll(steps, row < view().y ? kUpwards : kDownwards);
}

}  // namespace

std::unique_ptr<GameScene> createScene9170(KestravelEngine &engine) { return std::make_unique<Scene9170>(engine); }

}  // namespace Kestravel
