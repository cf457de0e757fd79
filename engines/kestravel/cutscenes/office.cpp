/*
 * Draws Quill's office and runs the talks in it for the scenes derived from it. Every change of
 * pose, visitor or clock hand ends in drawOffice, which rebuilds the whole picture from the saved
 * one. A spoken line first cuts to the office or to a close-up, and a close-up replaces the saved
 * picture and the palette until cutToOffice puts both back. load must succeed before openCurtain,
 * and the clock runs only through advanceOffice, which waits and spoken lines call while the
 * office is seen.
 */
#include "cutscenes/office.h"

#include <utility>

namespace Kestravel {

using namespace OfficeSound;

namespace {

constexpr PresentationArchive kArchive = {
    .file = kOfficeArchive, .lastChunk = 16, .picture = 0, .palette = 1, .firstArena = 5, .lastArena = 15};
constexpr unsigned kFirstFigureChunk = 18, kLastSpriteChunk = 22, kLastFigureChunk = 26;
constexpr unsigned kTextStage = 910;

constexpr uint8 kHandPositions = 60, kHourHandChunk = 7;
constexpr uint8 kTuneVolume = 13, kTickVolume = 24, kAmbienceVolume = 12;
constexpr uint8 kMouthShapes = TalkingFigure::kMouthShapes;
constexpr uint32 kRingMillis = 50, kPoseMillis = 100, kMouthMillis = 125;

// A voice from outside is drawn with a fixed palette entry, because its speaker carries no colour
// of its own.
SubtitleStyle styleOf(const OfficeSpeaker &speaker) {
  SubtitleStyle style = {.at = speaker.at, .colour = speaker.colour, .gapMillis = 375};
  if (speaker.place == OfficeSpeaker::kOutside) style.index = kOutsideVoiceColour;
  return style;
}

}  // namespace

void OfficeClock::tick() {
  // Reports true when the hand comes round from 59 to 0. From second 8 it takes 52 ticks before
  // the minute hand moves.
  const auto wraps = [](uint8 &hand) { return (hand = (hand + 1) % kHandPositions) == 0; };
  if (!wraps(second)) return;
  wraps(minute);
  if (minute % 5 == 0) wraps(hour);
}

void OfficeClock::draw(PresentationScene &scene, uint8 hourHandChunk) const {
  // The hands lie in consecutive chunks, 7, 8 and 9 here, and the second hand is drawn last, over
  // the others.
  uint8 chunk = hourHandChunk;
  for (const uint8 position : {hour, minute, second}) scene.draw({chunk++, kHandPositions}, position);
}

OfficeScene::OfficeScene(KestravelEngine &engine, const Setting &setting)
    : PresentationScene(engine, "intro scene 9100"),
      _patch(setting.patch),
      _quillPose(setting.quill),
      _quillRest(setting.quill),
      _clock(setting.clock) {}

// ---- Beginning and end

bool OfficeScene::load() {
  // The patch and the figures lie beyond the archive's last chunk, 16, so their range is checked
  // separately. Chunks 23 to 26 are checked but not loaded here.
  if (!loadArchive(kArchive) || !resources().validateChunkRange(_patch, _patch) ||
      !resources().validateChunkRange(kFirstFigureChunk, kLastFigureChunk) || !resources().loadArenaChunk(_patch))
    return false;
  for (unsigned chunk = kFirstFigureChunk; chunk <= kLastSpriteChunk; ++chunk)
    if (!resources().loadArenaChunk(chunk)) return false;
  // The copy must be taken before anything is drawn on the picture, as cutToOffice later restores
  // the office from it.
  _emptyOffice = framebuffer();
  return loadTextStage(kTextStage);
}

void OfficeScene::openCurtain() {
  drawOffice();
  music().playMusicCue(kTuneCue, kTuneVolume);
  // When the reveal is cut short, neither the ambience nor the patch is started.
  if (!revealPicture(kRingMillis)) return;
  sound(kAmbienceChannel).playSampleLooping(kAmbienceSample, kAmbienceVolume);
  _patchShown = true;
  drawOffice();
}

void OfficeScene::closeCurtain() { hidePicture(kRingMillis); }

// ---- Talking

void OfficeScene::say(std::span<const OfficeLine> lines) {
  for (const OfficeLine &line : lines) say(line);
}

void OfficeScene::say(const OfficeLine &line) {
  if (line.speaker.place == OfficeSpeaker::kCloseUp)
    cutToCloseUp(line.speaker);
  else
    cutToOffice();

  uint8 shape = 0;
  TimedAnimationChannel mouth{kMouthMillis};
  showMouth(line, shape);
  speakCue(text().stageCue(line.text, line.variant), styleOf(line.speaker), [&](uint32 ms) {
    if (!_closeUpShown) advanceOffice(ms);
    if (mouth.consumeFrames(ms) == 0) return;
    // A new shape always differs from the last, so the mouth visibly moves at each change; in
    // silence it returns to shape 0.
    shape = voice().active() ? pickOther(randomSource(), 0, kMouthShapes, shape) : 0;
    showMouth(line, shape);
  });
  showMouth(line, 0);
}

void OfficeScene::showMouth(const OfficeLine &line, uint8 shape) {
  // The shape is added to the rest pose: resting at 23, shape 3 shows pose 26. A speaker outside
  // has no mouth to draw.
  if (line.speaker.place == OfficeSpeaker::kAtDesk) showQuill(_quillRest + shape);
  if (line.speaker.place == OfficeSpeaker::kCloseUp) {
    restorePicture();
    draw({line.speaker.mouths, 2 * kMouthShapes}, line.mouthSet * kMouthShapes + shape);
  }
}

// A close-up is painted over the one before it, or over the empty office.
void OfficeScene::cutToCloseUp(const OfficeSpeaker &speaker) {
  _closeUpShown = true;
  _patchShown = false;
  restorePicture();
  drawBlocks(speaker.picture);
  // The close-up without a mouth becomes the saved picture, so showMouth can wipe the old mouth by
  // restoring it.
  savePicture();
  setPalette(resources().chunk(speaker.palette));
}

void OfficeScene::cutToOffice() {
  // Does nothing when the office is already shown, so callers need not check.
  if (!std::exchange(_closeUpShown, false)) return;
  savedFramebuffer() = _emptyOffice;
  setPalette(basePalette());
  drawOffice();
}

// ---- Moving

void OfficeScene::showQuill(uint8 pose) {
  _quillPose = pose;
  drawOffice();
}

void OfficeScene::settleQuill(uint8 rest) {
  _quillRest = rest;
  showQuill(rest);
}

void OfficeScene::moveQuill(uint8 first, uint8 last) {
  playAnimationFrames([this](uint8 pose) { showQuill(pose); }, AnimationFrameRange(first, last, kPoseMillis));
}

void OfficeScene::turnQuill(const Turning &turn) {
  // Without this cut, drawOffice would paint Quill over a close-up that is still the saved
  // picture.
  cutToOffice();
  moveQuill(turn.first, turn.last);
  settleQuill(turn.rest);
}

void OfficeScene::moveVisitor(Visitor &visitor, uint32 frameMillis) {
  const auto show = [&](uint8 frame) {
    visitor.frame = frame;
    drawOffice();
  };
  playAnimationFrames(show, AnimationFrameRange(visitor.sprite.frames, frameMillis));
}

void OfficeScene::playSound(uint8 sample, uint8 volume) {
  if (!interrupted()) sound().playSample(sample, volume);
}

bool OfficeScene::pause(uint32 ms) {
  return animateFor(ms, [this](uint32 slice) { advanceOffice(slice); });
}

void OfficeScene::advanceOffice(uint32 ms) {
  // Between ticks nothing is redrawn here; the first tick comes at once because _seconds starts
  // with a full period.
  if (_seconds.consumeFrames(ms) == 0) return;
  _clock.tick();
  sound(kTickChannel).playSample(kTickSample, kTickVolume);
  drawOffice();
}

void OfficeScene::drawOffice() {
  // Whatever is drawn later covers what came before, so the patch lies under Quill, the visitors
  // over him, and the clock on top.
  restorePicture();
  if (_patchShown) drawBlocks(_patch);
  draw(kQuillSprite, _quillPose);
  for (const Visitor *visitor : {&_zuz, &_duz})
    if (visitor->atDesk) draw(visitor->sprite, visitor->frame);
  _clock.draw(*this, kHourHandChunk);
}

}  // namespace Kestravel
