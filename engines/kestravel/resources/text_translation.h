// The first game's translation pack: its languages, texts and pictures.
#pragma once

#include <memory>
#include <optional>
#include <span>

#include "host/common/archive.h"
#include "host/common/translation.h"

namespace Kestravel {

class TextTranslation {
public:
  struct Language {
    Common::String code, name;
  };

  TextTranslation() = default;
  TextTranslation(const TextTranslation &) = delete;
  TextTranslation &operator=(const TextTranslation &) = delete;
  ~TextTranslation();

  // The pack must have been made for `textResource`. Nothing is translated before a language is set.
  bool load(const Common::Path &packPath, const Common::Path &textResource);
  bool setLanguage(const Common::String &code);  // empty: the game's own texts
  const Common::String &language() const { return _language; }
  const Common::Array<Language> &languages() const { return _languages; }

  std::optional<Common::String> findText(const Common::String &key) const;
  Common::String interfaceText(const Common::String &key, const Common::String &fallback) const;
  // Row `firstRow` has the key "<prefix>.<firstRecord>". One text that is too long leaves all rows as they are.
  void applyRows(const Common::String &prefix, std::span<byte> rows, uint32 rowSize, uint32 firstRow,
                 uint32 firstRecord) const;

private:
  void switchTo(const Common::String &code);

  Common::TranslationManager _catalogue;
  std::shared_ptr<Common::Archive> _images;
  Common::Array<Language> _languages;
  Common::String _language;
};

}  // namespace Kestravel
