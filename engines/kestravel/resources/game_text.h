// The games' one-byte texts: rows of a fixed size, and the way to Unicode and back.
#pragma once

#include <optional>
#include <span>

#include "host/common/types.h"

namespace Kestravel {

inline constexpr uint32 kSmallRowSize = 41, kLargeRowSize = 321;

// Up to the row's first zero byte; empty when there is no such row.
Common::String rowText(std::span<const byte> rows, uint32 rowSize, size_t row);

// The DOS code page, with the first game's own codes for the apostrophe and the two quotation marks.
Common::U32String gameTextToUnicode(const Common::String &text);
// Nothing when the text has a character that a translation may not use.
std::optional<Common::String> unicodeToGameText(const Common::U32String &text);

}  // namespace Kestravel
