// The value types that everything else is written in.
#pragma once

#include <algorithm>
#include <array>
#include <cstdint>
#include <filesystem>
#include <memory>
#include <optional>
#include <span>
#include <stdexcept>
#include <string>
#include <vector>

using byte = uint8_t;
using int8 = int8_t;
using uint8 = uint8_t;
using int16 = int16_t;
using uint16 = uint16_t;
using int32 = int32_t;
using uint32 = uint32_t;
using int64 = int64_t;
using uint64 = uint64_t;

namespace Common {

using String = std::string;  // one byte a character, in the games' code page
using U32String = std::u32string;
template <class T>
using Array = std::vector<T>;
using Path = String;                   // a name on the search path, with '/'
using FSNode = std::filesystem::path;  // a place on disk

struct Point {
  int16 x = 0, y = 0;

  constexpr Point() = default;
  constexpr Point(int px, int py) : x(int16(px)), y(int16(py)) {}
  constexpr bool operator==(const Point &) const = default;
  constexpr Point operator+(Point other) const { return {x + other.x, y + other.y}; }
  constexpr Point operator-(Point other) const { return {x - other.x, y - other.y}; }
  constexpr Point operator-() const { return {-x, -y}; }

  constexpr uint32 sqrDist(Point other) const {
    const int64 dx = x - other.x, dy = y - other.y;
    return uint32(std::min<int64>(dx * dx + dy * dy, UINT32_MAX));
  }
};

// Right and bottom are excluded.
struct Rect {
  int16 left = 0, top = 0, right = 0, bottom = 0;

  constexpr Rect() = default;
  constexpr Rect(int l, int t, int r, int b) : left(int16(l)), top(int16(t)), right(int16(r)), bottom(int16(b)) {}
  constexpr bool operator==(const Rect &) const = default;

  constexpr int width() const { return right - left; }
  constexpr int height() const { return bottom - top; }
  constexpr bool isEmpty() const { return left >= right || top >= bottom; }
  constexpr bool contains(Point p) const { return p.x >= left && p.x < right && p.y >= top && p.y < bottom; }
  constexpr bool intersects(const Rect &other) const {
    return std::max(left, other.left) < std::min(right, other.right) &&
           std::max(top, other.top) < std::min(bottom, other.bottom);
  }
  constexpr Point center() const { return {(left + right) / 2, (top + bottom) / 2}; }
  constexpr Rect movedBy(int dx, int dy) const { return {left + dx, top + dy, right + dx, bottom + dy}; }

  // Grows to hold `other`. An empty rectangle holds nothing, wherever it lies.
  constexpr void extend(const Rect &other) {
    if (other.isEmpty()) return;
    if (isEmpty()) *this = other;
    *this = {std::min(left, other.left), std::min(top, other.top), std::max(right, other.right),
             std::max(bottom, other.bottom)};
  }

  // Cuts off what lies outside `bounds`.
  constexpr void clip(const Rect &bounds) {
    left = std::min(std::max(left, bounds.left), bounds.right);
    top = std::min(std::max(top, bounds.top), bounds.bottom);
    right = std::max(std::min(right, bounds.right), left);
    bottom = std::max(std::min(bottom, bounds.bottom), top);
  }

  // Moves into `bounds`, keeping the size.
  constexpr void constrain(const Rect &bounds) {
    *this = movedBy(std::max(std::min(0, bounds.right - right), bounds.left - left),
                    std::max(std::min(0, bounds.bottom - bottom), bounds.top - top));
  }
};

// Every other two-letter code has a value of its own too, so that no setting is lost.
enum class Language : int16 { kUnset = -1, kEnglish = 7, kEnglishUK = 8, kEnglishUS = 9, kSpanish = 10, kItalian = 20 };
Language parseLanguage(const String &code);
String getLanguageCode(Language language);
bool isEnglish(Language language);

enum class Platform : uint8 { kWindows = 1, kDOS = 9 };

struct Error {
  enum Code { kNoError = 0, kNoSuchRoom = 2, kWrongScreenFormat = 3, kReadingFailed = 11, kWritingFailed = 12 };
  Code code = kNoError;
  String message = {};
};

struct FatalError : std::runtime_error {
  using std::runtime_error::runtime_error;
};

[[gnu::format(printf, 1, 2)]] String format(const char *text, ...);
bool equalsIgnoreCase(const String &a, const String &b);
String toLower(String text);

enum class CodePage { kDOS = 18 };
U32String decode(const String &text, CodePage page);
String toUtf8(const U32String &text);
U32String fromUtf8(const String &text);  // a broken sequence becomes U+FFFD

}  // namespace Common
