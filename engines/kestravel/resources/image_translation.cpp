/*
 * Builds patched copies of the game's chunk archives from the index of a translation pack. `load`
 * must come first: it checks that the pack belongs to the text file in use and fills `_files`.
 * `open` then rebuilds an archive when it is first asked for and keeps the result in `_built`.
 * `rebuild` checks the original, applies the overlays to its chunks and lays them out as a new
 * archive; if a step fails, the whole copy is given up.
 */
#include "resources/image_translation.h"

#include <array>
#include <cctype>

#include "host/common/log.h"
#include "host/system/osystem.h"
#include "resources/game_text.h"

namespace Kestravel {
namespace {

constexpr char kIndex[] = "quorvels.en.idx";
constexpr char kMagic[] = "KQTI";
constexpr uint16 kVersion = 1;
constexpr uint32 kMd5Length = 32, kExtensionLength = 3;

using Chunks = std::array<Common::Array<byte>, kChunksPerArchive>;

Common::String inCapitals(Common::String text) {
  for (char &c : text) c = char(std::toupper(byte(c)));
  return text;
}

// The text ends at the first zero, so a field not filled to its width comes back shorter.
Common::String readField(Common::ByteReader &index, uint32 width) { return rowText(index.bytes(width), width, 0); }

bool hasChecksum(Common::SeekableReadStream *file, const Common::String &md5) {
  return file && Common::computeStreamMD5AsString(*file) == md5;
}

std::unique_ptr<Common::SeekableReadStream> layOut(const Chunks &chunks) {
  // Offsets, then sizes, then the data. Two chunks of 5 and 3 bytes would get the offsets 16 and
  // 21, since the tables take 8 bytes a chunk; an empty chunk gets 0.
  Common::WriteStream out;
  // In 64 bits, so that the check below sees a total too large for 32-bit offsets instead of a
  // wrapped one.
  uint64 end = 8 * chunks.size();
  for (const auto &chunk : chunks) {
    out.writeUint32LE(chunk.empty() ? 0 : uint32(end));
    end += chunk.size();
  }
  if (end > UINT32_MAX) return nullptr;
  for (const auto &chunk : chunks) out.writeUint32LE(uint32(chunk.size()));
  for (const auto &chunk : chunks) out.write(chunk.data(), chunk.size());
  return std::make_unique<Common::SeekableReadStream>(out.bytes());
}

}  // namespace

bool ImageTranslationArchive::load(const Common::Path &textResource) {
  const auto stream = _pack->open(kIndex);
  if (!stream) return false;
  const Common::Array<byte> bytes = stream->readAll();
  Common::ByteReader index(bytes);
  if (readField(index, 4) != kMagic || index.u16() != kVersion) return false;

  const uint16 fileCount = index.u16();
  if (!hasChecksum(OSystem::current().files().open(textResource).get(), readField(index, kMd5Length))) {
    warning("Text translation does not match %s", textResource.c_str());
    return false;
  }
  for (uint16 i = 0; i < fileCount; ++i)
    if (!readFileRecord(index)) return false;
  return index.ok() && index.left() == 0;
}

bool ImageTranslationArchive::readFileRecord(Common::ByteReader &index) {
  const Common::String extension = readField(index, kExtensionLength);
  // The key is in capitals for lookups, but the overlays get the extension as written, for their
  // image names.
  PatchedFile &file = _files["RESOURCE." + inCapitals(extension)];
  file.md5 = readField(index, kMd5Length);
  if (extension.size() != kExtensionLength || file.md5.size() != kMd5Length) return false;

  for (int count = index.u8(); count > 0; --count) {
    const std::optional<ImageOverlay> overlay = readImageOverlay(index, extension);
    if (!overlay || !hasImages(*overlay)) return false;
    file.overlays.push_back(*overlay);
  }
  return true;
}

bool ImageTranslationArchive::hasImages(const ImageOverlay &overlay) const {
  return _pack->hasFile(overlay.bitmapName()) &&
         (overlay.mode == ImageOverlay::kPalette || _pack->hasFile(overlay.maskName()));
}

bool ImageTranslationArchive::hasFile(const Common::Path &path) const { return _files.contains(inCapitals(path)); }

std::unique_ptr<Common::SeekableReadStream> ImageTranslationArchive::open(const Common::Path &path) const {
  const Common::Path name = inCapitals(path);
  const auto file = _files.find(name);
  if (file == _files.end()) return nullptr;

  // A null result is stored too, so a failed rebuild is neither repeated nor warned of again.
  if (!_built.contains(name)) _built[name] = rebuild(name, file->second);
  const auto &built = _built[name];
  return built ? built->part(0, built->size()) : nullptr;
}

std::unique_ptr<Common::SeekableReadStream> ImageTranslationArchive::rebuild(const Common::Path &name,
                                                                             const PatchedFile &file) const {
  // `_built` has no entry yet, so a search that came back to this archive would call `rebuild`
  // without end; passing `this` lets the search leave it out.
  auto stream = OSystem::current().files().open(name, this);
  if (!hasChecksum(stream.get(), file.md5)) {
    warning("Image translation does not match %s; using original graphics", name.c_str());
    return nullptr;
  }
  ChunkArchive original;
  if (!original.open(std::move(stream), name)) return nullptr;

  Chunks chunks;
  for (uint32 index = 0; index < chunks.size(); ++index)
    if (original.isValidChunk(index) && !original.readVariableChunk(index, chunks[index])) return nullptr;

  for (const ImageOverlay &overlay : file.overlays) {
    Common::Array<byte> &chunk = chunks[overlay.chunk];
    // Overlays apply in index order, a later one on the result of an earlier one. Those for an
    // empty chunk are passed over.
    if (chunk.empty() || applyImageOverlay(overlay, *_pack, original, chunk)) continue;
    warning("Invalid translated image %s chunk %u; using original graphics", name.c_str(), overlay.chunk);
    return nullptr;
  }
  return layOut(chunks);
}

}  // namespace Kestravel
