// Taking lines and numbers out of text that people wrote.
#pragma once

#include <cstdarg>
#include <string_view>

#include "host/common/types.h"

namespace Common {

String formatList(const char *text, va_list arguments);
String trim(std::string_view text);
Array<String> splitLines(std::span<const byte> text);  // without their line ends
Array<String> splitWords(std::string_view text);
std::optional<int> parseInt(std::string_view text);  // the whole text, in decimal

}  // namespace Common
