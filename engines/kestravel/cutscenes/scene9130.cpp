// After the office: Duz and Zuz talk while a long clip plays, to the music that the office has begun.
#include "scene/cast.h"
#include "scene/presentation/presentation_scene.h"

namespace Kestravel {
namespace {

constexpr PresentationArchive kArchive = {
    .file = "RESOURCE.I13", .lastChunk = 5, .picture = 0, .palette = 1, .firstArena = 5, .lastArena = 5};
constexpr unsigned kTextStage = 912;
constexpr uint8 kTalkText = 5;
constexpr uint16 kNextScene = 9170;

constexpr uint8 kClipChunk = 5;
constexpr uint16 kClipFrames = 243;
constexpr uint32 kFrameMillis = 120;
constexpr uint8 kFramesPerLowering = 12, kLoweredVoice = 85;  // a row begins at full volume

constexpr SubtitleStyle speaker(Common::Point at, Rgb6 colour) {
  return {.at = at, .colour = colour, .anchored = false, .wrap = SpeechOverlayWrapStyle::kFixed, .voicedMillis = 0};
}
constexpr SubtitleStyle kDuz = speaker({264, 218}, kDuzColour), kZuz = speaker({365, 218}, kZuzColour);
constexpr SubtitleStyle kLines[] = {kDuz, kZuz, kZuz, kDuz, kZuz};

struct Scene9130 final : PresentationScene {
  explicit Scene9130(KestravelEngine &engine) : PresentationScene(engine, "Scene 9130") {}

  bool play() override;
  void playClip();
  bool talkForOneFrame();
  void finishRow();
  void startNextRow();

  uint8 _line = 0, _row = 0;  // what is said next
};

bool Scene9130::play() {
  if (!loadArchive(kArchive) || !loadTextStage(kTextStage)) return false;
  drawClipFrameDelta(kClipChunk, kClipFrames, 0);
  engine().introMusic().setVolume(100);
  if (revealPicture()) playClip();
  finishRow();
  hidePicture();
  return leaveTo(kNextScene);
}

void Scene9130::playClip() {
  for (uint16 frame = 1; frame < kClipFrames && talkForOneFrame(); ++frame) {
    if (frame % kFramesPerLowering == 1) voice().setVolume(kLoweredVoice);
    drawClipFrameDelta(kClipChunk, kClipFrames, frame);
    presentFrame();
  }
}

// Enter cuts a row short. When nobody speaks it ends the clip: false.
bool Scene9130::talkForOneFrame() {
  TimedPresentationLoop loop(*this, kFrameMillis);
  while (loop.beginFrame()) {
    if (!voice().active()) startNextRow();
    voice().advance(loop.finishFrame());
  }
  if (!loop.cutShort()) return true;
  const bool wasSpeaking = voice().active();
  voice().stop();
  return wasSpeaking && !interrupted();
}

// Rows that have not begun with the clip are dropped, unless Enter asks for the next one.
void Scene9130::finishRow() {
  while (voice().active() && !interrupted()) {
    presentFrame();
    TimedPresentationLoop loop(*this);
    while (voice().active() && loop.beginFrame()) voice().advance(loop.finishFrame());
    if (loop.cutShort() && !interrupted()) startNextRow();
  }
  voice().stop();
}

// A line that the texts lack ends the talk.
void Scene9130::startNextRow() {
  voice().stop();
  if (_line == std::size(kLines)) return;
  const SceneSpeechCue cue = text().stageCue(kTalkText, _line);
  if (!cue.valid()) return;
  startRow(voice(), cue, _row, kLines[_line]);
  if (++_row < cue.lines()) return;
  _row = 0;
  ++_line;
}

}  // namespace

std::unique_ptr<GameScene> createScene9130(KestravelEngine &engine) { return std::make_unique<Scene9130>(engine); }

}  // namespace Kestravel
