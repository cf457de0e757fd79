#include "velmora/media/resident.h"

#include "velmora/state/types.h"

namespace Kestravel::Velmora {
namespace {

bool directoryFits(const ChunkArchive &archive) {
  for (uint32 entry = 0; entry < resident::kEntries; ++entry) {
    if (archive.isValidChunk(entry) && !archive.isChunkInFile(entry)) return false;
  }
  return true;
}

}  // namespace

// Nothing in the file tells the length of its prefix: the right one is that whose directory fits the file.
bool VelmoraResidentArchive::open() {
  for (const uint32 prefix : {10, 20}) {
    if (_archive.open(resident::kFile, resident::kEntries, prefix) && directoryFits(_archive)) return true;
  }
  _archive.close();
  return false;
}

bool VelmoraResidentArchive::read(uint32 entry, Common::Array<uint8> &data) const {
  return _archive.isValidChunk(entry) && _archive.readVariableChunk(entry, data);
}

VelmoraPicture VelmoraResidentArchive::readPicture(uint32 entry) const {
  Common::Array<uint8> data;
  if (!read(entry, data)) return nullptr;
  return readVelmoraPicture(std::move(data), {kVelmoraViewport.width(), kVelmoraViewport.height()});
}

}  // namespace Kestravel::Velmora
