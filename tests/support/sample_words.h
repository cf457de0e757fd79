// English words for the first sample game, read off the names that the code gives its rooms, items and scripts.
#pragma once

#include "host/common/types.h"

namespace SampleWords {

Common::Array<Common::String> split(std::string_view name);  // "kBowlHall": "Bowl" and "Hall"
Common::String join(std::span<const Common::String> words);

Common::String identifier(Common::String words);  // "BowlHall"

Common::String constant(std::string_view name);  // a room for one of its states; others as they are, without the k
Common::String item(uint8 owner, uint8 item);
Common::String room(uint16 state);                        // "Bowl Hall"; empty where no name is known
Common::Array<Common::String> roomsBeside(uint16 state);  // those that have an entry of their own for who comes from it

}  // namespace SampleWords
