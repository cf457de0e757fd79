#include "velmora/media/film.h"

#include <algorithm>
#include <string_view>

#include "host/common/stream.h"
#include "resources/chunk_archive.h"
#include "velmora/media/pictures.h"

namespace Kestravel::Velmora {
namespace {

constexpr int kLargestPortraitSide = 4096;

// The pictures of one portrait; none when the chunk is malformed.
Common::Array<Graphics::ManagedSurface> readPortrait(std::span<const uint8> chunk) {
  Common::ByteReader reader(chunk);
  const int width = reader.u16(), height = reader.u16();
  if (width == 0 || height == 0 || width > kLargestPortraitSide || height > kLargestPortraitSide) return {};
  const size_t pictureSize = size_t(width) * height * 2;
  if (reader.left() % pictureSize) return {};

  Common::Array<Graphics::ManagedSurface> pictures(reader.left() / pictureSize);
  for (Graphics::ManagedSurface &picture : pictures)
    readVelmoraSurface(reader.bytes(pictureSize), width, height, picture);
  return pictures;
}

}  // namespace

Common::String velmoraFilmName(char letter, unsigned film, unsigned part) {
  return Common::format("DATAV%c%02u.%03u", letter, film, std::max(part, 1u));
}

Common::String velmoraPortraitName(char letter, unsigned film) {
  return Common::format("DATAP%c%02u.000", letter, film);
}

void restoreFilmHeader(Common::Array<uint8> &film) {
  constexpr std::string_view kBlank{"\0\0\0\0", 4}, kContainer = "RIFF", kForm = "AVI ";
  constexpr size_t kFormOffset = 8;
  if (film.size() < kFormOffset + kForm.size()) return;
  if (!std::equal(kBlank.begin(), kBlank.end(), film.begin())) return;
  if (!std::equal(kForm.begin(), kForm.end(), film.begin() + kFormOffset)) return;
  std::copy(kContainer.begin(), kContainer.end(), film.begin());
}

bool VelmoraVideo::load(const Common::String &name) {
  close();
  Common::File file;
  if (!file.open(name)) return false;
  Common::Array<uint8> film = file.readAll();
  restoreFilmHeader(film);

  auto decoder = std::make_unique<Video::FilmDecoder>();
  if (!decoder->load(std::move(film)) || decoder->getFrameCount() == 0) return false;
  _decoder = std::move(decoder);
  return true;
}

void VelmoraVideo::close() {
  _decoder.reset();
  _frame = kNoFrame;
}

uint32 VelmoraVideo::frameCount() const { return _decoder ? _decoder->getFrameCount() : 0; }

uint32 VelmoraVideo::frameAtTime(uint32 ms) const { return _decoder ? _decoder->frameAtTime(ms) : 0; }

bool VelmoraVideo::decodeToFrame(uint32 frame) {
  if (frame >= frameCount()) return false;
  if (frame != _frame) _frame = _decoder->decodeToFrame(frame) ? frame : kNoFrame;
  return frame == _frame;
}

bool VelmoraVideo::draw(Graphics::Surface &surface, const Common::Rect &target) const {
  if (_frame == kNoFrame) return false;
  surface.stretchFrom(_decoder->getFrame(), target);
  return true;
}

bool VelmoraFilmPortrait::load(char letter, unsigned film) {
  _portraits.clear();
  ChunkArchive archive;
  if (!archive.open(velmoraPortraitName(letter, film))) return false;

  _portraits.resize(kChunksPerArchive);
  Common::Array<uint8> chunk;
  for (uint32 portrait = 0; portrait < kChunksPerArchive; ++portrait) {
    if (archive.isValidChunk(portrait) && archive.readVariableChunk(portrait, chunk)) {
      _portraits[portrait] = readPortrait(chunk);
    }
  }
  return true;
}

bool VelmoraFilmPortrait::draw(Graphics::Surface &surface, const Common::Rect &target, unsigned portrait,
                               unsigned frame) const {
  if (portrait >= _portraits.size() || _portraits[portrait].empty()) return false;
  const Common::Array<Graphics::ManagedSurface> &pictures = _portraits[portrait];
  const size_t mouths = pictures.size() - 1;
  surface.stretchFrom(pictures[frame == 0 || mouths == 0 ? 0 : 1 + (frame - 1) % mouths], target);
  return true;
}

}  // namespace Kestravel::Velmora
