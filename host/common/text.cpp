#include "host/common/text.h"

#include <charconv>
#include <cstdio>

namespace Common {
namespace {

constexpr std::string_view kBlanks = " \t\r\n";

}  // namespace

String formatList(const char *text, va_list arguments) {
  va_list again;
  va_copy(again, arguments);
  String result(size_t(std::max(0, std::vsnprintf(nullptr, 0, text, arguments))), '\0');
  std::vsnprintf(result.data(), result.size() + 1, text, again);
  va_end(again);
  return result;
}

String trim(std::string_view text) {
  const size_t first = text.find_first_not_of(kBlanks);
  if (first == text.npos) return {};
  return String(text.substr(first, text.find_last_not_of(kBlanks) + 1 - first));
}

Array<String> splitLines(std::span<const byte> text) {
  Array<String> lines(1);
  for (const byte character : text) {
    if (character == '\n')
      lines.emplace_back();
    else if (character != '\r')
      lines.back() += char(character);
  }
  if (lines.back().empty()) lines.pop_back();
  return lines;
}

Array<String> splitWords(std::string_view text) {
  Array<String> words;
  for (size_t first = text.find_first_not_of(kBlanks); first != text.npos;) {
    const size_t end = text.find_first_of(kBlanks, first);
    words.emplace_back(text.substr(first, end - first));
    first = text.find_first_not_of(kBlanks, end);
  }
  return words;
}

std::optional<int> parseInt(std::string_view text) {
  int value = 0;
  const auto [end, problem] = std::from_chars(text.data(), text.data() + text.size(), value);
  if (problem != std::errc() || end != text.data() + text.size()) return std::nullopt;
  return value;
}

}  // namespace Common
