// Reads tables and resources out of a 32-bit Windows program, which is never run.
#pragma once

#include "host/common/types.h"

namespace Common {

class WindowsExecutable {
public:
  bool open(const Path &name);   // false: missing, or no PE32 file
  bool load(Array<byte> image);  // the same for bytes in memory

  bool readAt(uint32 virtualAddress, std::span<byte> target) const;
  Array<byte> getResource(uint16 type, uint16 id) const;  // empty: absent

private:
  struct Section {
    uint32 address, extent, fileOffset;
  };

  std::span<const byte> bytesAt(uint64 relativeAddress, uint64 size) const;
  std::optional<uint32> findResourceEntry(uint32 directory, std::optional<uint16> id) const;

  Array<byte> _image;
  Array<Section> _sections;
  uint32 _imageBase = 0, _resources = 0;
};

}  // namespace Common
