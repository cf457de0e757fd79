#include "host/common/translation.h"

#include "host/common/log.h"
#include "host/common/text.h"

namespace Common {
namespace {

constexpr int64 kLargestCatalogue = 16 << 20;

std::optional<String> unescape(std::string_view text) {
  constexpr std::string_view kEscapes = "tv\\", kMeanings = "\t\v\\";
  String result;
  for (size_t i = 0; i < text.size(); ++i) {
    if (text[i] != '\\') {
      result += text[i];
      continue;
    }
    const size_t escape = ++i < text.size() ? kEscapes.find(text[i]) : kEscapes.npos;
    if (escape == kEscapes.npos) return std::nullopt;
    result += kMeanings[escape];
  }
  return result;
}

}  // namespace

bool TranslationManager::load(SeekableReadStream &stream) {
  *this = {};
  if (stream.size() > kLargestCatalogue) {
    warning("The translation catalogue is too large");
    return false;
  }
  unsigned number = 0;
  for (const String &line : splitLines(stream.readAll())) {
    ++number;
    if (trim(line).empty() || addLine(line)) continue;
    warning("Line %u of the translation catalogue is damaged", number);
    *this = {};
    return false;
  }
  return true;
}

bool TranslationManager::addLine(const String &line) {
  if (line[0] == '[') {
    const size_t end = line.find(']');
    if (end == String::npos) return false;
    _languages.push_back({line.substr(1, end - 1), trim(line.substr(end + 1))});
    _texts.emplace_back();
    return true;
  }

  const size_t equals = line.find('=');
  if (equals == String::npos || _texts.empty()) return false;
  const auto text = unescape(line.substr(equals + 1));
  if (text) _texts.back()[line.substr(0, equals)] = *text;
  return text.has_value();
}

bool TranslationManager::setLanguage(const String &name) {
  const auto language = std::ranges::find(_languages, name, &Language::name);
  if (language == _languages.end()) return false;
  _current = size_t(language - _languages.begin());
  return true;
}

U32String TranslationManager::getTranslation(const String &key) const {
  if (_current >= _texts.size()) return fromUtf8(key);
  const auto text = _texts[_current].find(key);
  return fromUtf8(text == _texts[_current].end() ? key : text->second);
}

}  // namespace Common
