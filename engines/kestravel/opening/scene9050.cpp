// The opening's long middle: seven clips, six of them with pictures that unfold over them, between three rides.
#include "host/common/log.h"
#include "opening/panorama.h"

namespace Kestravel {
namespace {

constexpr uint16 kNextScene = 9120;

// Each clip has a run of chunks here: five, or six in the edition with two inserts for each.
constexpr char kClipArchive[] = "RESOURCE.I05";
// Offsets from the first chunk of a clip. From kInsertPalette on they are also the arena slots the
// chunks are loaded into, so playing a clip does not depend on where it lies in the archive.
enum ClipChunk : uint8 { kBackground, kPalette, kInsertPalette, kFrames, kFirstInsert, kSecondInsert };
// Seven clips of five chunks fill 0 to 34, so a chunk 35 means six to a clip.
constexpr uint8 kOnlyWithTwoInserts = 35;
constexpr uint8 kClipFrames[] = {144, 34, 63, 129, 15, 41, 75};
constexpr unsigned kLastClip = std::size(kClipFrames);

constexpr uint8 kInsertFrames = 10;
constexpr uint8 kFoldingFrames[] = {9, 8, 7, 6, 5, 4, 3, 2, 1, 0, 0};  // the last only wipes it away
constexpr uint32 kClipMillis = 50, kInsertMillis = 60;

constexpr PresentationArchive pictureWithSprite(const char *file) {
  return {.file = file, .lastChunk = 2, .picture = 0, .palette = 1, .firstArena = 2, .lastArena = 2};
}
constexpr PresentationArchive kBlinkArchive = pictureWithSprite("RESOURCE.I08");
constexpr StripSprite kBlinker(2, 2);

constexpr PresentationArchive kFinaleArchive = pictureWithSprite("RESOURCE.I07");
// The range played starts at position 1. Frame 6 fills positions 7 to 13, a rest of 7 * 75 = 525
// ms.
constexpr uint8 kFinaleFrames[] = {0, 0, 1, 2,  3,  4,  5,  6,  6,  6,  6,  6,  6,  6,
                                   7, 8, 9, 10, 11, 12, 13, 14, 15, 16, 17, 18, 19, 20};
constexpr StripSprite kFinale(2, 21, kFinaleFrames);

constexpr uint16 kClipAmbience = 18;

struct Scene9050 final : PresentationScene {
  explicit Scene9050(KestravelEngine &engine) : PresentationScene(engine, "Stage 9050") {}

  bool play() override;

  // False when the scene cannot go on: it is interrupted, or its data are missing.
  bool interlude(Panorama::Showing showing);
  bool clip(unsigned number);
  bool blink();
  bool finale();

  bool loadClip(unsigned number);
  void unfoldInserts();
  void foldInserts();
  SoundBank0Player &ambience() { return sound(Panorama::kAmbienceChannel); }

  // Also tells how many chunks a clip has: one more than this.
  uint8 _lastInsert = kFirstInsert;
};

bool Scene9050::play() {
  if (!Panorama(*this, Panorama::kFirst).play()) return false;
  // clang-format off
  const bool complete =
      clip(1) && blink() && clip(2) && hidePicture() && clip(3) && interlude(Panorama::kQuietInterlude) &&
      clip(4) && blink() && clip(5) && interlude(Panorama::kInterludeWithReaction) &&
      clip(6) && hidePicture() && clip(7) && finale();
  // clang-format on
  if (complete) return leaveTo(kNextScene);
  // The chain above stops at the first part that returns false, be it for a key or for missing
  // data. interrupted() tells them apart: a scene cut short is a success, missing data are not.
  endInBlack();
  return interrupted();
}

bool Scene9050::interlude(Panorama::Showing showing) {
  // Panorama plays its own loop on this same channel, so the clip's sound gives way first.
  ambience().stop();
  return hidePicture() && Panorama(*this, showing).play();
}

bool Scene9050::clip(unsigned number) {
  if (interrupted() || !loadClip(number) || !revealPicture()) return false;
  const uint8 frames = kClipFrames[number - 1];
  debugC(1, kDebugScene, "Playing Stage 9050 %s segment %u to frame %u", kClipArchive, number, frames);
  // Clips 3 and 7 follow another clip with just a curtain between, so the loop may still be
  // running and is not started over.
  if (!ambience().isPlaying()) ambience().playSampleLooping(kClipAmbience);
  delay(3000);
  playAnimationFrames([&](uint8 frame) { drawClipFrameDelta(kFrames, frames, frame); },
                      AnimationFrameRange(frames, kClipMillis).noFinalFrameDelay());
  if (number != kLastClip) {
    unfoldInserts();
    delay(5000);
    foldInserts();
  }
  return !interrupted();
}

bool Scene9050::loadClip(unsigned number) {
  // Loaded anew for each clip, because rides and blinks open other archives in between.
  if (!resources().loadChunkTable(kClipArchive)) return false;
  const bool twoInserts = resources().hasChunk(kOnlyWithTwoInserts);
  _lastInsert = twoInserts ? kSecondInsert : kFirstInsert;
  // Clip 3 takes chunks 10 to 14 with one insert and 12 to 17 with two. In the edition with two,
  // the last clip has no inserts and ends at kFrames: 36 to 39.
  const unsigned first = (number - 1) * (_lastInsert + 1);
  const unsigned last = twoInserts && number == kLastClip ? uint8(kFrames) : _lastInsert;

  if (!resources().validateChunkRange(first, first + last) ||
      !resources().loadFixedChunk(first + kBackground, framebuffer().bytes()) ||
      !resources().loadFixedChunk(first + kPalette, basePalette()))
    return false;
  savePicture();
  for (unsigned slot = kInsertPalette; slot <= last; ++slot)
    if (!resources().loadArenaChunk(first + slot, slot)) return false;
  return true;
}

void Scene9050::unfoldInserts() {
  const std::span<const byte> colours = resources().chunk(kInsertPalette);
  // A shorter chunk is passed over, and the colours stay as they are.
  if (colours.size() >= kPaletteBytes) setPalette(colours);
  for (uint8 insert = kFirstInsert; insert <= _lastInsert; ++insert) {
    if (insert == kSecondInsert) delay(2000);
    playSprite({insert, kInsertFrames}, AnimationFrameRange(kInsertFrames, kInsertMillis).noFinalFrameDelay());
  }
}

void Scene9050::foldInserts() {
  // Both inserts fold in the same frame, though they unfolded one after the other. Position 0
  // shows frame 9, position 9 shows frame 0, and position 10 draws nothing.
  const auto fold = [this](uint8 position) {
    for (uint8 insert = kFirstInsert; insert <= _lastInsert; ++insert) {
      const StripSprite sprite(insert, kInsertFrames, kFoldingFrames);
      restore(sprite, position);
      if (position < kInsertFrames) draw(sprite, position);
    }
  };
  playAnimationFrames(fold, AnimationFrameRange(0, kInsertFrames, kInsertMillis).noFinalFrameDelay());
}

bool Scene9050::blink() {
  ambience().stop();
  // Even n show frame 1 and odd n frame 0, 120 times at 50 ms, so the blinking takes 6 seconds.
  return hidePicture() && loadArchive(kBlinkArchive) && revealPicture() &&
         playAnimationFrames([this](uint8 n) { redraw(kBlinker, 1 - n % 2); }, AnimationFrameRange(120, 50)) &&
         hidePicture();
}

// Sound 23 starts with the first position played and sound 24 with the last, 27.
bool Scene9050::finale() {
  return hidePicture() && loadArchive(kFinaleArchive) && revealPicture() &&
         playSprite(kFinale, AnimationFrameRange(1, 27, 75).noFinalFrameDelay().soundAt(1, 23).soundAt(27, 24)) &&
         finishSound();
}

}  // namespace

std::unique_ptr<GameScene> createScene9050(KestravelEngine &engine) { return std::make_unique<Scene9050>(engine); }

}  // namespace Kestravel
