// The first game's interface words that are not in its data files.
#pragma once

#include <string_view>

#include "host/common/types.h"

namespace Kestravel {

class TextTranslation;

class KestravelGameStrings {
public:
  explicit KestravelGameStrings(Common::Language language = Common::Language::kUnset);

  // The built-in table underneath: kEnglish, kItalian or kSpanish.
  Common::Language language() const { return _language; }
  void applyTranslation(const TextTranslation &translation);

  const Common::String &text(std::string_view key) const;  // "optionsSave"; the keys stand in game_strings.cpp
  static Common::Array<std::string_view> keys();
  // By verb strip or destination, 0 to 8; empty beyond.
  const Common::String &action(unsigned strip) const;
  const Common::String &verb(unsigned strip) const;
  const Common::String &mineDestination(unsigned index) const;

private:
  const Common::String &groupText(size_t first, unsigned index) const;

  Common::Language _language;
  Common::Array<Common::String> _texts;
};

// With `useLanguageSetting`, an English "language" setting takes the place of `language`.
KestravelGameStrings getGameStrings(Common::Language language, bool useLanguageSetting);

}  // namespace Kestravel
