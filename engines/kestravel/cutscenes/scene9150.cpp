// Opens the closing chain: four short clips on black, each with two lines of the static speech.
#include "scene/presentation/presentation_scene.h"

namespace Kestravel {
namespace {

constexpr PresentationArchive kArchive = {
    .file = "RESOURCE.I15", .lastChunk = 4, .palette = 0, .firstArena = 1, .lastArena = 4};

constexpr uint16 kNextScene = 9090;

constexpr struct {
  uint8 chunk;
  uint16 speech;
} kClips[] = {{3, 224}, {1, 225}, {4, 223}, {2, 226}};

struct Scene9150 final : PresentationScene {
  explicit Scene9150(KestravelEngine &engine) : PresentationScene(engine, "Scene 9150") {}

  bool play() override;
  void playClip(uint8 chunk, uint16 speech);
};

bool Scene9150::play() {
  if (!loadArchive(kArchive) ||
      !text().loadStaticSpeech(kTextArchive, debugName(), kDuzStaticRowSet, kDuzStaticCueOffset))
    return false;
  for (const auto &clip : kClips) playClip(clip.chunk, clip.speech);
  return leaveTo(kNextScene);
}

void Scene9150::playClip(uint8 chunk, uint16 speech) {
  clearPicture();
  setPalette(basePalette());
  playSprite(StripSprite(chunk, 31), AnimationFrameRange(31, 30));

  // The original release speaks these lines without showing them.
  const SubtitleStyle style = {
      .at = {320, 456}, .wrap = SpeechOverlayWrapStyle::kFixed, .shown = engine().restoredContentEnabled()};
  for (uint8 line : {0, 1}) speakCue(text().staticSpeechCue(speech, line), style);

  fadeOutSlowly();
}

}  // namespace

std::unique_ptr<GameScene> createScene9150(KestravelEngine &engine) { return std::make_unique<Scene9150>(engine); }

}  // namespace Kestravel
