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
constexpr uint32 kFrameMillis = 120, kClipMillis = (kClipFrames - 1) * kFrameMillis;
constexpr uint8 kFramesPerLowering = 12, kLoweredVoice = 85;  // a row begins at full volume

constexpr SubtitleStyle speaker(Common::Point at, Rgb6 colour) {
  return {.at = at, .colour = colour, .anchored = false, .wrap = SpeechOverlayWrapStyle::kFixed, .voicedMillis = 0};
}
constexpr SubtitleStyle kDuz = speaker({264, 218}, kDuzColour), kZuz = speaker({365, 218}, kZuzColour);
constexpr SubtitleStyle kLines[] = {kDuz, kZuz, kZuz, kDuz, kZuz};

struct Scene9130 final : PresentationScene {
  explicit Scene9130(KestravelEngine &engine) : PresentationScene(engine, "Scene 9130") {}

  bool play() override;
  void talkOverClip();
  void advanceClip(uint32 ms);

  uint32 _clipMillis = 0;
  uint16 _frame = 0;
};

bool Scene9130::play() {
  if (!loadArchive(kArchive) || !loadTextStage(kTextStage)) return false;
  drawClipFrameDelta(kClipChunk, kClipFrames, 0);
  engine().introMusic().carryOn();
  revealPicture();
  talkOverClip();
  hidePicture();
  return leaveTo(kNextScene);
}

// The last picture stays until all is said.
void Scene9130::talkOverClip() {
  const auto playOn = [this](uint32 ms) { advanceClip(ms); };
  for (uint8 line = 0; line < std::size(kLines); ++line)
    speakCue(text().stageCue(kTalkText, line), kLines[line], playOn);
  animateFor(kClipMillis - _clipMillis, playOn);
}

void Scene9130::advanceClip(uint32 ms) {
  _clipMillis = std::min(_clipMillis + ms, kClipMillis);
  while (_frame < _clipMillis / kFrameMillis) {
    drawClipFrameDelta(kClipChunk, kClipFrames, ++_frame);
    if (_frame % kFramesPerLowering == 1) voice().setVolume(kLoweredVoice);
  }
}

}  // namespace

std::unique_ptr<GameScene> createScene9130(KestravelEngine &engine) { return std::make_unique<Scene9130>(engine); }

}  // namespace Kestravel
