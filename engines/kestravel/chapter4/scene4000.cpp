// The title card of chapter 4, with which the demos begin.
#include "chapter4/castle.h"
#include "scene/presentation/chapter_card.h"

namespace Kestravel {
namespace {

constexpr ChapterCard kCard = {.sceneId = 4000, .windowX = 104, .nextState = kHeckersRoomFromOutside};
constexpr CardPace kPace = {.fromSecond = 6, .millis = 55, .lastStep = 197};
constexpr unsigned kFirstEffectSecond = 5;
enum : uint8 { kLoopChannel, kBedChannel, kEffectChannel };

// The clip stands still twice.
constexpr uint8 clipFrameAt(uint8 step) {
  // Steps 60 to 62 show frame 60, and steps 99 to 122 show frame 97. The lag of 2 grows to 25, so
  // the last step, 197, lands on frame 172, the last of the 173.
  if (step <= 62) return std::min<uint8>(step, 60);
  return step <= 122 ? std::min(step - 2, 97) : step - 25;
}

struct Scene4000 final : ChapterIntroScene {
  explicit Scene4000(KestravelEngine &engine) : ChapterIntroScene(engine, "scene 4000", kCard) {}

  void runPresentation() override;
  void keepBedSounding();
  void playEffects();

  uint8 _lastBed = 0, _lastEffect = 0;
  bool _effectsBegun = false;
};

void Scene4000::runPresentation() {
  sound(kLoopChannel).playSampleLooping(41);
  const auto onStep = [this](uint8 step) { drawClipFrameDelta(4, 173, clipFrameAt(step)); };
  runCard(kPace, onStep, [this](uint32) {
    keepBedSounding();
    if (seconds() >= kFirstEffectSecond) playEffects();
  });
}

void Scene4000::keepBedSounding() {
  if (sound(kBedChannel).isPlaying()) return;
  // A new sample starts once the old one has ended, and the old number is passed on so that it is
  // not repeated. The initial 0 lies outside the samples from 11 up, so it rules none out.
  _lastBed = pickOther(randomSource(), 11, 3, _lastBed);
  sound(kBedChannel).playSample(_lastBed, 25);
}

void Scene4000::playEffects() {
  SoundBank0Player &player = sound(kEffectChannel);
  if (!_effectsBegun) player.playSample(42, 100);
  _effectsBegun = true;
  // getRandomNumber(99) gives 0 to 99, so a silent channel gets a new effect on about one call in
  // a hundred. Of those, one in 32768 is sample 14, which is not kept in _lastEffect.
  if (player.isPlaying() || randomSource().getRandomNumber(99) != 0) return;

  if (randomSource().getRandomNumber(32767) == 0) {
    player.playSample(14, 100);
  } else {
    _lastEffect = pickOther(randomSource(), 15, 5, _lastEffect);
    player.playSample(_lastEffect, 25);
  }
}

}  // namespace

std::unique_ptr<GameScene> createScene4000(KestravelEngine &engine) { return std::make_unique<Scene4000>(engine); }

}  // namespace Kestravel
