// English words for the first sample game, read off the names that the code gives its rooms, items and scripts.
#pragma once

#include "host/common/types.h"

namespace SampleWords {

Common::Array<Common::String> split(std::string_view name);  // "kBowlHall": "Bowl" and "Hall"
Common::String join(std::span<const Common::String> words);
bool isLink(std::string_view word);  // "To", "On"

// As people read them: "Joseph's Hall", and a "Bowl Find" is a "Bowl Thing".
Common::String label(Common::Array<Common::String> words);
Common::String item(uint8 owner, uint8 item);
Common::String room(uint16 state);                        // empty where no name is known
Common::Array<Common::String> roomsBeside(uint16 state);  // those that have an entry of their own for who comes from it

// As the code and the walk-through write them: "JosephsHall", "BowlFind".
Common::String identifier(std::span<const Common::String> words);
Common::String itemIdentifier(uint8 owner, uint8 item);
Common::String roomIdentifier(uint16 state);
Common::String constant(std::string_view name);  // a room for one of its states; others as they are, without the k

}  // namespace SampleWords
