#include "tools/text_catalogue.h"

#include <algorithm>
#include <cctype>
#include <stdexcept>

namespace {

constexpr uint16_t kVersion = 1;

// N stands for a number, W for a word.
constexpr std::string_view kKeyShapes[] = {
    "interface.W",    "item.N.N",         "hotspot.N.N",       "action.N.look.N",     "action.N.look.N.W",
    "action.N.use.N", "action.N.use.N.W", "action.N.item.N.N", "action.N.item.N.N.W",
};

// Takes the text up to the separator off the front.
std::string_view takeUntil(std::string_view &text, char separator) {
  const std::string_view front = text.substr(0, text.find(separator));
  text.remove_prefix(std::min(front.size() + 1, text.size()));
  return front;
}

std::string_view trimmed(std::string_view text) {
  constexpr std::string_view kBlanks = " \t\r";
  text.remove_prefix(std::min(text.find_first_not_of(kBlanks), text.size()));
  return text.substr(0, text.find_last_not_of(kBlanks) + 1);
}

bool fits(std::string_view piece, std::string_view shape) {
  const auto all = [&](auto test) { return !piece.empty() && std::all_of(piece.begin(), piece.end(), test); };
  if (shape == "N") return all([](unsigned char c) { return std::isdigit(c); }) && (piece == "0" || piece[0] != '0');
  if (shape == "W") return all([](unsigned char c) { return std::isalnum(c) || c == '_'; });
  return piece == shape;
}

bool isKey(std::string_view key) {
  return !key.ends_with('.') && std::any_of(std::begin(kKeyShapes), std::end(kKeyShapes), [&](std::string_view shape) {
    std::string_view rest = key;
    while (!shape.empty()) {
      if (!fits(takeUntil(rest, '.'), takeUntil(shape, '.'))) return false;
    }
    return rest.empty();
  });
}

void putNumber(std::vector<uint8_t> &bytes, size_t value, int size) {
  for (int i = 0; i < size; ++i) bytes.push_back(uint8_t(value >> 8 * i));
}

void putString(std::vector<uint8_t> &bytes, const std::string &text) {
  putNumber(bytes, text.size(), 2);
  bytes.insert(bytes.end(), text.begin(), text.end());
}

}  // namespace

void TextCatalogue::addFile(const std::string &name, std::string_view content) {
  for (int number = 1; !content.empty(); ++number) {
    if (const char *fault = addLine(trimmed(takeUntil(content, '\n')))) {
      throw std::runtime_error(name + ":" + std::to_string(number) + ": " + fault);
    }
  }
}

// Answers what is wrong with the line, or null.
const char *TextCatalogue::addLine(std::string_view line) {
  if (line.empty() || line.front() == ';') return nullptr;
  if (line.size() > UINT16_MAX) return "the line is too long";
  const std::string_view key = trimmed(takeUntil(line, '='));
  const std::string_view text = trimmed(line);
  if (text.size() < 2 || text.front() != '"' || text.back() != '"') return "expected key = \"text\"";
  if (!isKey(key)) return "the key has no known shape";
  if (!_texts.emplace(key, text.substr(1, text.size() - 2)).second) return "the key is repeated";
  return nullptr;
}

std::vector<uint8_t> TextCatalogue::bytes() const {
  std::vector<uint8_t> bytes{'V', 'M', 'T', 'X'};
  putNumber(bytes, kVersion, 2);
  putNumber(bytes, _texts.size(), 4);
  for (const auto &[key, text] : _texts) {
    putString(bytes, key);
    putString(bytes, text);
  }
  return bytes;
}
