// The first game's archive of what every scene shares: font, actors, action tables and effects.
#pragma once

#include "resources/chunk_archive.h"

namespace Kestravel {

inline constexpr char kResidentArchive[] = "RESOURCE.000";

// Font and actor banks span several entries that lie back to back: only the first one's offset counts. See `readAt`.
class ResidentArchive : public ChunkArchive {
public:
  static constexpr uint32 kEntries = 100, kPrefix = 1;

  bool open() { return ChunkArchive::open(kResidentArchive, kEntries, kPrefix); }
};

}  // namespace Kestravel
