/*
 * Supplies the pictures and palettes of the opening film from whichever layout the data files
 * have. loadFirstPicture must come first: it fills _picture and _palettes, from the scene's chunks
 * or from a single still, and settles the format. openFrames then finds the further frames, as
 * chunks or as a raw stream, and readNextFrame overwrites _picture with the next one. draw and
 * palette show the current state, tied together by _framesRead.
 */
#include "opening/opening_film.h"

#include "graphics/block_list.h"
#include "graphics/palette.h"
#include "host/common/log.h"
#include "host/system/osystem.h"

namespace Kestravel {
namespace {

constexpr char kFile[] = "RESOURCE.I02";
constexpr uint8 kPalettesChunk = 3, kFirstPictureChunk = 4;
constexpr uint32 kScreenBytes = kScreenWidth * kScreenHeight;
constexpr int kBlockListReach = 1024 * 1024;

std::unique_ptr<Common::SeekableReadStream> openFile() {
  auto file = OSystem::current().files().open(kFile);
  if (!file) warning("Failed to open %s", kFile);
  return file;
}

bool isBlockList(std::span<const byte> data) {
  Common::ByteReader reader(data);
  bool inside = true;
  // Accepts the data only if the walk through the blocks succeeds and no run ends beyond the
  // limit. Nothing is drawn during the test.
  const bool whole = forEachBlock(reader, 1, [&](const PixelRun &run) {
    if (run.y * kSceneWidth + run.x + run.length > kBlockListReach) inside = false;
  });
  return whole && inside;
}

void drawRows(std::span<const byte> pixels, int width, Canvas canvas) {
  for (int row = 0; row < kScreenHeight; ++row) canvas.copy({0, row, width, &pixels[row * width]});
}

}  // namespace

bool OpeningFilm::loadFirstPicture(SceneResources &scene) {
  // Both chunks or neither: one alone is an error, and neither means that the film is a single
  // still.
  if (scene.hasChunk(kPalettesChunk) != scene.hasChunk(kFirstPictureChunk)) {
    warning("%s is missing required post-intro chunks", kSceneArchive);
    return false;
  }
  if (!scene.hasChunk(kPalettesChunk)) return loadStill();
  if (!scene.loadVariableChunk(kPalettesChunk, _palettes) || !scene.loadVariableChunk(kFirstPictureChunk, _picture))
    return false;

  _format = detectFormat();
  if (_format == kUnknown)
    warning("%s chunk 4 has unknown I02 frame payload format: size=%zu", kSceneArchive, _picture.size());
  // At least one whole palette is required, because palette() counts back from the number of
  // palettes.
  if (_format == kUnknown || _palettes.size() < kPaletteBytes) {
    warning("%s has invalid I02 animation resources", kSceneArchive);
    return false;
  }
  debugC(1, kDebugResources, "Detected %s I02 frame payload format %u: paletteFrames=%zu payloadSize=%zu",
         kSceneArchive, unsigned(_format), _palettes.size() / kPaletteBytes, _picture.size());
  return true;
}

// Only the size tells its format: a black corner would read as an empty block list.
bool OpeningFilm::loadStill() {
  const auto file = openFile();
  if (!file) return false;
  // Signed, so a file shorter than a palette gives a negative size and matches neither format.
  const int64 pixels = file->size() - int64(kPaletteBytes);
  if (pixels != kSceneBytes && pixels != kScreenBytes) {
    warning("%s has unexpected first-edition still frame size: %u", kFile, unsigned(file->size()));
    return false;
  }
  _picture = file->part(0, pixels)->readAll();
  _palettes = file->part(pixels, file->size())->readAll();
  if (int64(_picture.size() + _palettes.size()) != file->size()) {
    warning("Failed to read %s first-edition still frame", kFile);
    return false;
  }
  _format = pixels == kSceneBytes ? kSceneRows : kScreenRows;
  _still = true;
  debugC(1, kDebugResources, "Loaded %s first-edition still frame: frame=%zu palette=%zu", kFile, _picture.size(),
         _palettes.size());
  return true;
}

bool OpeningFilm::openFrames() {
  // A still has no further frames to open.
  if (_still) return true;
  _frameCount = countChunks();
  if (_frameCount > 0) return true;

  _stream = openFile();
  if (!_stream) return false;
  // Frames in a raw stream are as long as the first picture, so the file must hold a whole number
  // of them. _picture must already be loaded.
  if (_stream->size() == 0 || _stream->size() % _picture.size() != 0) {
    warning("%s has unexpected raw stream size: %lld payloadSize=%zu", kFile, static_cast<long long>(_stream->size()),
            _picture.size());
    return false;
  }
  _frameCount = _stream->size() / _picture.size();
  return true;
}

// 0: the file is no chunk archive.
unsigned OpeningFilm::countChunks() {
  if (!_chunks.open(kFile)) return 0;
  unsigned count = 0;
  // Counts up to the first invalid chunk. A chunk that reaches outside the file makes the count 0,
  // and openFrames then tries the file as a raw stream.
  for (; _chunks.isValidChunk(count); ++count)
    if (!_chunks.isChunkInFile(count)) return 0;
  return count;
}

bool OpeningFilm::readNextFrame() {
  // Counts the frame even when reading fails, so the palette moves on as well.
  const unsigned frame = _framesRead++;
  // Without a raw stream the frames come from the chunk archive.
  if (!_stream) return _chunks.readVariableChunk(frame, _picture);
  if (_stream->read(_picture.data(), _picture.size()) == _picture.size()) return true;
  warning("Failed to read %s animation frame", kFile);
  return false;
}

bool OpeningFilm::fits(Format format) const {
  if (format == kBlockList) return isBlockList(_picture);
  return _picture.size() == (format == kScreenRows ? kScreenBytes : kSceneBytes);
}

OpeningFilm::Format OpeningFilm::detectFormat() const {
  // The order matters: data that passes as a block list is taken as one, whatever its size.
  for (Format format : {kBlockList, kScreenRows, kSceneRows})
    if (fits(format)) return format;
  return kUnknown;
}

void OpeningFilm::draw(Graphics::Surface &target) const {
  // Checks each frame again, since a chunk can differ in size from the first picture. A mismatch
  // is detected afresh for this frame and leaves _format as it was.
  switch (fits(_format) ? _format : detectFormat()) {
  case kBlockList: drawResourceBlockList(_picture, target); break;
  case kScreenRows: drawRows(_picture, kScreenWidth, target); break;
  case kSceneRows: drawRows(_picture, kSceneWidth, target); break;
  case kUnknown: warning("%s frame has unknown I02 payload format: size=%zu", kFile, _picture.size()); break;
  }
}

std::span<const byte> OpeningFilm::palette() const {
  const size_t last = _palettes.size() / kPaletteBytes - 1;
  // When the palettes run out, the last one stays: with 10 palettes and 12 frames read, index 9 is
  // used. A still with one palette keeps index 0.
  return std::span(_palettes).subspan(std::min<size_t>(_framesRead, last) * kPaletteBytes, kPaletteBytes);
}

}  // namespace Kestravel
