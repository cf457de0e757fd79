// The items of the museum. Where the game's data alone tell what a thing is, it is named after its part in the story.
#pragma once

#include "host/common/types.h"

namespace Kestravel::Velmora::MuseumItem {

enum : uint8 {
  kCabinetFind = 5,
  kAnthropologyBook = 16,
  kKey = 17,
};

}  // namespace Kestravel::Velmora::MuseumItem
