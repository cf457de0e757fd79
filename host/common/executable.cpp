/*
 * Reads data and resources out of a 32-bit Windows program held in memory, without running it.
 * load() must succeed first: it notes the image base, the resource address and the sections.
 * bytesAt() uses the sections to turn an address into a place in the file, and readAt() and
 * getResource() go through it; an address outside them yields nothing.
 */
#include "host/common/executable.h"

#include "host/common/stream.h"

namespace Common {
namespace {

constexpr int64 kLargestProgram = 256 << 20;
constexpr size_t kHeaderPointerAt = 60, kFileHeaderSize = 24, kSectionSize = 40;
constexpr size_t kImageBaseAt = 28, kResourcePointerAt = 112;  // in the optional header
// Compared as 32 bits, so the two zero bytes after the letters are checked too.
constexpr uint32 kSignature = 'P' | 'E' << 8;
constexpr uint16 kPe32Magic = 0x10B;
constexpr uint32 kDirectoryHeaderSize = 16, kDirectoryEntrySize = 8, kIsDirectory = 1u << 31;

}  // namespace

bool WindowsExecutable::open(const Path &name) {
  File file;
  // A file that is missing or too large is passed on as no bytes, so load() also forgets the
  // program opened before.
  return load(file.open(name) && file.size() <= kLargestProgram ? file.readAll() : Array<byte>());
}

bool WindowsExecutable::load(Array<byte> image) {
  *this = {};
  ByteReader file(image, kHeaderPointerAt);
  file.seek(file.u32());
  const auto header = file.bytes(kFileHeaderSize);
  const uint16 sectionCount = ByteReader(header, 6).u16();
  const auto optional = file.bytes(ByteReader(header, 20).u16());
  const auto table = file.bytes(sectionCount * kSectionSize);
  if (!file.ok() || ByteReader(header).u32() != kSignature) return false;
  if (optional.size() < kImageBaseAt + 4 || ByteReader(optional).u16() != kPe32Magic) return false;

  // Members are set only after both checks, so a refused image leaves the object empty.
  _imageBase = ByteReader(optional, kImageBaseAt).u32();
  _resources = ByteReader(optional, kResourcePointerAt).u32();
  for (size_t i = 0; i < sectionCount; ++i) {
    ByteReader section(table, i * kSectionSize + 8);
    const uint32 virtualSize = section.u32(), address = section.u32(), rawSize = section.u32();
    _sections.push_back({address, std::max(virtualSize, rawSize), section.u32()});
  }
  _image = std::move(image);
  return true;
}

std::span<const byte> WindowsExecutable::bytesAt(uint64 relativeAddress, uint64 size) const {
  for (const Section &section : _sections) {
    if (relativeAddress < section.address) continue;
    const uint64 offset = relativeAddress - section.address;
    // The whole range must lie in one section. Address 5000 in a section at 4096 whose data starts
    // at file offset 1024 is read at 1024 + 904 = 1928.
    if (fitsWithin(offset, size, section.extent)) return ByteReader(_image, section.fileOffset + offset).bytes(size);
  }
  return {};
}

bool WindowsExecutable::readAt(uint32 virtualAddress, std::span<byte> target) const {
  if (virtualAddress < _imageBase) return false;
  const auto bytes = bytesAt(virtualAddress - _imageBase, target.size());
  std::ranges::copy(bytes, target.begin());
  return !bytes.empty();
}

// Where the entry `id` of a resource directory leads; without an id, its first one.
std::optional<uint32> WindowsExecutable::findResourceEntry(uint32 directory, std::optional<uint16> id) const {
  const uint64 address = uint64(_resources) + (directory & ~kIsDirectory);
  ByteReader header(bytesAt(address, kDirectoryHeaderSize), 12);
  const uint32 named = header.u16(), numbered = header.u16();
  ByteReader entries(bytesAt(address + kDirectoryHeaderSize, (named + numbered) * kDirectoryEntrySize));
  while (entries.left()) {
    const uint32 name = entries.u32(), target = entries.u32();
    // Named entries have the top bit set in this field and so never match a 16-bit id.
    if (!id || name == *id) return target;
  }
  return std::nullopt;
}

Array<byte> WindowsExecutable::getResource(uint16 type, uint16 id) const {
  // The tree has three levels: type, id, language; the first language is taken.
  const auto ofType = _resources ? findResourceEntry(0, type) : std::nullopt;
  const auto languages = ofType ? findResourceEntry(*ofType, id) : std::nullopt;
  const auto leaf = languages ? findResourceEntry(*languages, std::nullopt) : std::nullopt;
  if (!leaf) return {};

  ByteReader entry(bytesAt(uint64(_resources) + *leaf, 8));
  // This address counts from the image base, unlike the offsets in the directories, which count
  // from the start of the resources.
  const uint32 address = entry.u32(), size = entry.u32();
  const auto bytes = bytesAt(address, size);
  return {bytes.begin(), bytes.end()};
}

}  // namespace Common
