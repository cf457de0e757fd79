/*
 * Runs one ride from curtain to curtain. play() loads the archive, paints the first picture,
 * reveals it and hands over to run(), where four timers drive a step counter, the figures, the
 * bobbing and a colour pulse. The step count decides how far the picture pans, what the second
 * figure shows and when the ride ends, while the first figure's mood can hold the count still.
 * compose() gathers the outcome into a Look and repaints when it differs from the last one.
 */
#include "opening/panorama.h"

#include <utility>

#include "opening/theme.h"

namespace Kestravel {
namespace {

constexpr PresentationArchive kArchive = {
    .file = "RESOURCE.I06", .lastChunk = 5, .palette = 0, .firstArena = 1, .lastArena = 5};
constexpr uint8 kPictureChunk = 1, kSurroundChunk = 4, kOverlayChunk = 5;
constexpr StripSprite kFirstFigure(2, 31), kSecondFigure(3, 31);

constexpr uint16 kAmbience = 19, kReactionMusic = 11;
constexpr uint8 kAmbienceVolume = 10;

constexpr Panorama::Timing kTiming = {383, 128, 511, 16, 160, 192};
constexpr Panorama::Timing kFirstEditionTiming = {191, 64, 255, 8, 80, 96};

// Both ends of a range count. With kTiming the offset goes from 192 by 32 * -4 to 64, by 64 * 4 to
// 320 and, in an interlude, by 64 * -4 back to 64.
constexpr struct { int firstStep, lastStep, pixels; } kPans[] = {{160, 191, -4}, {256, 319, 4}, {384, 447, -4}};

// A beat is two steps. Each stretch lasts until the next begins.
constexpr struct {
  // The change is per beat, and the stretches must stay in rising order. Step 170 is beat 85, five
  // beats into {80, 16, 1}, so the frame is 21.
  int firstBeat, frame, change;
} kSecondFigureStretches[] = {{0, 15, 0},    {80, 16, 1},   {88, 23, 0}, {96, 22, -1}, {104, 15, 0},
                              {128, 14, -1}, {143, 0, 0},   {162, 1, 1}, {177, 15, 0}, {194, 16, 1},
                              {209, 30, 0},  {226, 29, -1}, {241, 15, 0}};

struct Reaction {
  std::array<uint8, 4> there, back;
  unsigned holdSteps;
};
constexpr Reaction kFirstReaction = {{23, 24, 25, 26}, {25, 24, 23, 0}, 24};
constexpr Reaction kInterludeReaction = {{15, 16, 17, 18}, {17, 16, 15, 0}, 16};
constexpr uint8 kRestingFrame = 0, kBlinkFrame = 10, kBlinkOdds = 25;

// Added to the base colours, one entry per tick. The closing 0 puts them back, since pulse()
// leaves the palette alone for the other 96 ticks of a period.
constexpr uint8 kPulse[] = {1, 2, 3, 4, 5, 6, 7, 8, 8, 8, 8, 8, 8, 8, 8, 8, 7, 6, 5, 4, 3, 2, 1, 0};
constexpr int kPulsePeriod = 120, kFirstPulsingColour = 1, kLastPulsingColour = 147;

uint8 secondFigureFrame(int step) {
  const int beat = step / 2;
  int frame = 0;
  for (const auto &stretch : kSecondFigureStretches)
    if (beat >= stretch.firstBeat) frame = stretch.frame + stretch.change * (beat - stretch.firstBeat);
  return frame;
}

}  // namespace

Panorama::Panorama(PresentationScene &scene, Showing showing)
    : _scene(scene),
      _showing(showing),
      _timing(scene.engine().isFirstEdition() ? kFirstEditionTiming : kTiming),
      _endStep(showing == kFirst ? _timing.firstEnd : _timing.interludeEnd),
      _step(showing == kFirst ? 0 : _timing.interludeStart) {}

bool Panorama::play() {
  if (!_scene.loadArchive(kArchive)) return false;
  compose();
  if (!_scene.revealPicture()) return true;
  _scene.sound(kAmbienceChannel).playSampleLooping(kAmbience, kAmbienceVolume);
  run();
  _scene.hidePicture();
  _scene.sound(kAmbienceChannel).stop();
  return true;
}

void Panorama::run() {
  PresentationScene::TimedPresentationLoop loop(_scene);
  for (uint32 ms = 0; loop.beginFrame(); ms = loop.finishFrame()) {
    if (!advance(ms)) continue;
    compose();
    _scene.presentFrame();
    // Tested after presenting, so the last picture is seen. Equality is enough because advance()
    // takes at most one step.
    if (_step == _endStep) return;
  }
  if (!_scene.interrupted()) jumpToEnd();
}

// Walks through the steps left instead of setting the count, because the picture's offset is the
// sum of the pans passed on the way.
void Panorama::jumpToEnd() {
  while (_step < _endStep) {
    ++_step;
    pan();
  }
  _firstFrame = kRestingFrame;
  _secondFrame = secondFigureFrame(_step);
  _bobbing = {};
  // isPlaying() alone would not do: the music may still be the reaction cue.
  if (_showing == kFirst && !(_themeStarted && _scene.music().isPlaying())) playTheme();
  compose();
  _scene.presentFrame();
}

// ---- Moving

bool Panorama::advance(uint32 ms) {
  // The counts are cut to yes or no, so a late frame moves things once and does not catch up.
  const bool steps = _stepTimer.consumeFrames(ms), figuresMove = _figureTimer.consumeFrames(ms);
  const bool bobs = _bobTimer.consumeFrames(ms), pulses = _pulseTimer.consumeFrames(ms);
  if (steps) takeStep();
  if (figuresMove) {
    _secondFrame = secondFigureFrame(_step);
    moveFirstFigure();
  }
  if (bobs) bob();
  if (pulses) pulse();
  return steps || figuresMove || bobs || pulses;
}

void Panorama::takeStep() {
  // In the first showing the count stops at the reaction until the first figure is idle again.
  // Both editions' reaction steps are even, so the shake is still drawn anew on each tick of the
  // standstill.
  if (_showing != kFirst || _mood == kIdle || _mood == kBlinking) {
    ++_step;
    pan();
    if (_step == _timing.reaction && _showing != kQuietInterlude) enter(kReacting);
  }
  if (_step % 2 == 0) _shake = _scene.randomSource().getRandomBit();
}

void Panorama::pan() {
  for (const auto &pan : kPans)
    if (_step >= pan.firstStep && _step <= pan.lastStep) _position += pan.pixels;
}

void Panorama::moveFirstFigure() {
  const Reaction &reaction = _showing == kFirst ? kFirstReaction : kInterludeReaction;
  const unsigned step = _moodSteps++;
  switch (_mood) {
  case kIdle:
    if (!_scene.oneIn(kBlinkOdds)) return;
    _firstFrame = kBlinkFrame;
    return enter(kBlinking);
  case kBlinking: _firstFrame = kRestingFrame; return enter(kIdle);
  case kReacting:
    if (step < reaction.there.size()) {
      _firstFrame = reaction.there[step];
      return;
    }
    if (_showing != kFirst) return enter(kHolding);
    _scene.music().playMusicCue(kReactionMusic);
    return enter(kListening);
  case kListening:
    if (_scene.music().isPlaying()) return;
    playTheme();
    return enter(kHolding);
  case kHolding:
    if (_themeStarted && !_scene.music().isPlaying()) playTheme();
    if (step == reaction.holdSteps) enter(kReturning);
    return;
  case kReturning:
    if (step == reaction.back.size()) return enter(kIdle);
    _firstFrame = reaction.back[step];
    return;
  }
}

void Panorama::enter(Mood mood) {
  _mood = mood;
  _moodSteps = 0;
}

void Panorama::playTheme() { _themeStarted = _scene.music().playMusicCue(kOpeningTheme); }

void Panorama::bob() {
  if (_mood == kReacting || _mood == kReturning)
    _bobbing.frame = 0;
  else
    _bobbing.step(_scene.randomSource());
}

void Panorama::pulse() {
  _pulse = (_pulse + 1) % kPulsePeriod;
  if (_pulse >= std::ssize(kPulse)) return;
  // Starts from the base palette and not from the shown one, so that the pulse cannot add up; the
  // clamp keeps bright colours in range.
  for (int i = 3 * kFirstPulsingColour; i < 3 * (kLastPulsingColour + 1); ++i)
    _scene.palette()[i] = std::min(kBrightestComponent, _scene.basePalette()[i] + kPulse[_pulse]);
}

// ---- Drawing

void Panorama::compose() {
  const Look look = {_position, _shake, uint8(_firstFrame + _bobbing.frame), _secondFrame,
                     _showing == kFirst && _step >= _timing.overlayOn && _step < _timing.overlayOff};
  // An empty _composed differs from any Look, so the first call paints.
  if (std::exchange(_composed, look) != look) paint(_scene, look);
}

// The picture is one run of bytes: as it pans, each row goes on with the start of the next.
void Panorama::paint(PresentationScene &scene, const Look &look) {
  const std::span<const byte> picture = scene.resources().chunk(kPictureChunk);
  scene.clearPicture();
  copyWhatFits(picture.subspan(std::min<size_t>(look.position, picture.size())), scene.framebuffer().bytes());

  // Back to front. The overlay gets no shake, so it stays still while the surround and the figures
  // jolt.
  scene.drawBlocks(kSurroundChunk, look.shake);
  scene.draw(kFirstFigure, look.firstFrame, look.shake);
  scene.draw(kSecondFigure, look.secondFrame, look.shake);
  if (look.overlay) scene.drawBlocks(kOverlayChunk);
}

}  // namespace Kestravel
