// Out of the dark a speaker turns this way and that and says eight lines. A short film follows, and then the descent.
#include "opening/descent.h"
#include "opening/opening_film.h"
#include "scene/presentation/presentation_scene.h"

namespace Kestravel {
namespace {

constexpr PresentationArchive kArchive = {
    .file = OpeningFilm::kSceneArchive, .lastChunk = 2, .picture = 0, .palette = 1, .firstArena = 2, .lastArena = 2};
constexpr unsigned kTextStage = 901;
constexpr uint8 kTalkText = 1;
constexpr uint8 kLines[] = {1, 3, 4, 5, 2, 0, 4, 1};
constexpr uint16 kMusic = 14;

// The poses below count in positions of this list, not in frames. Positions 14 to 18 show frames
// 8, 9, 10, 12 and 8, the five mouth shapes of the turned pose; 0 to 4 serve the front in the same
// way.
constexpr uint8 kSpeakerFrames[] = {15, 13, 14, 16, 0, 1, 2, 3, 4, 5, 6, 7, 8,  11, 8,
                                    9,  10, 12, 8,  7, 6, 5, 4, 3, 2, 1, 0, 15, 0};
constexpr StripSprite kSpeaker(2, 17, kSpeakerFrames);
constexpr uint8 kMouthShapes = 5;

struct Pose {
  uint8 turnFrom, turnTo;  // how he gets into it
  uint8 resting;           // the first of its mouth shapes
  Common::Point subtitle;
};
constexpr Pose kFront = {19, 28, 0, {200, 262}}, kTurned = {5, 14, 14, {224, 264}};

constexpr uint8 kSubtitleColour = 255;  // the fade leaves it alone
constexpr uint32 kTurnMillis = 75, kMouthMillis = 125, kAfterLineMillis = 250, kFadeMillis = 150;
constexpr uint32 kFirstPictureMillis = 3000, kFilmFrameMillis = 50;

struct Scene9010 final : PresentationScene {
  explicit Scene9010(KestravelEngine &engine) : PresentationScene(engine, "intro scene 9010") {}

  bool play() override;
  // Sends the waits between a turn's frames through pause(), so that the fade from black goes on
  // while he turns.
  bool waitForAnimationFrame(uint32 ms, bool) override { return pause(ms); }

  void talk();
  void turnTo(const Pose &pose);
  void say(uint8 line, const Pose &pose);
  bool playFilm();  // false when it cannot be read
  void showFilmFrame();

  bool pause(uint32 ms);
  void brighten(uint32 ms);

  OpeningFilm _film;
  // Empty until talk() fills it. brighten() uses it without a test, so nothing may call pause()
  // before that.
  std::optional<PaletteFade> _fade;
  TimedAnimationChannel _fadeTimer{kFadeMillis};
  uint8 _mouth = 0;
};

// The archive is loaded first because the film takes its first picture from the same resources.
// The descent starts from what the film left in the framebuffer and the palette, so neither may be
// cleared in between.
bool Scene9010::play() {
  if (!loadArchive(kArchive) || !_film.loadFirstPicture(resources()) || !loadTextStage(kTextStage)) return false;
  music().playMusicCue(kMusic);
  talk();
  if (!interrupted() && !playFilm()) return false;
  if (!interrupted() && !playDescent(engine(), framebuffer().bytes(), palette())) return false;
  return endInBlack();
}

void Scene9010::talk() {
  _fade.emplace(PaletteFade::kFromBlack, basePalette().first(3 * kSubtitleColour), 1);
  redraw(kSpeaker, kFront.resting);
  presentFrame();
  for (size_t i = 0; i < std::size(kLines) && !interrupted(); ++i) {
    // The poses must alternate, as a turn's frames begin from the other pose. The talk opens at
    // the front, so the first line is spoken turned.
    const Pose &pose = i % 2 == 0 ? kTurned : kFront;
    turnTo(pose);
    say(kLines[i], pose);
  }
}

void Scene9010::turnTo(const Pose &pose) {
  playSprite(kSpeaker, AnimationFrameRange(pose.turnFrom, pose.turnTo, kTurnMillis).noFinalFrameDelay());
  // The turn to the front ends on frame 0 while its resting mouth is frame 15, hence one more
  // drawing.
  redraw(kSpeaker, pose.resting);
}

void Scene9010::say(uint8 line, const Pose &pose) {
  const SubtitleStyle style = {.at = pose.subtitle, .colour = {32, 63, 63}, .index = kSubtitleColour, .gapMillis = 375};
  constexpr TimedAnimationChannel kMovesAtOnce = {kMouthMillis, kMouthMillis};
  TimedAnimationChannel mouthTimer = kMovesAtOnce;
  speakCue(text().stageCue(kTalkText, line), style, [&](uint32 ms) {
    brighten(ms);
    if (!voice().active()) {
      // Silence winds the timer up again, so the mouth moves as soon as the voice starts and not
      // 125 ms later.
      mouthTimer = kMovesAtOnce;
    } else if (mouthTimer.consumeFrames(ms)) {
      _mouth = (_mouth + 1) % kMouthShapes;
      redraw(kSpeaker, pose.resting + _mouth);
    }
  });
  redraw(kSpeaker, pose.resting);
  pause(kAfterLineMillis);
}

bool Scene9010::pause(uint32 ms) {
  return animateFor(ms, [this](uint32 passed) { brighten(passed); });
}

void Scene9010::brighten(uint32 ms) {
  for (unsigned steps = _fadeTimer.consumeFrames(ms); steps > 0; --steps) _fade->step(palette());
}

// Enter ends the film at the frame it has reached.
bool Scene9010::playFilm() {
  setPalette({});
  presentFrame();
  showFilmFrame();
  // delay(), unlike pause(), does not step the speaker's fade, which would write into the film's
  // palette.
  if (delay(kFirstPictureMillis)) return true;
  if (!_film.openFrames()) return false;
  while (_film.hasNextFrame()) {
    if (!_film.readNextFrame()) return false;
    showFilmFrame();
    if (delay(kFilmFrameMillis)) break;
  }
  return true;
}

void Scene9010::showFilmFrame() {
  // Drawn over the last picture without clearing it, since a patch needs what is already there.
  _film.draw(framebuffer().surface());
  setPalette(_film.palette());
  presentFrame();
}

}  // namespace

std::unique_ptr<GameScene> createScene9010(KestravelEngine &engine) { return std::make_unique<Scene9010>(engine); }

}  // namespace Kestravel
