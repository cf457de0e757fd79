// A catalogue of texts in several languages.
#pragma once

#include <map>

#include "host/common/stream.h"

namespace Common {

// UTF-8 text: "[name] Display name" opens a language, "key=text" lines follow; the escapes are \t, \v and \\.
class TranslationManager {
public:
  struct Language {
    String name, displayName;
  };

  bool load(SeekableReadStream &stream);  // warns of the first bad line, and is empty then
  const Array<Language> &getLanguages() const { return _languages; }
  bool setLanguage(const String &name);
  U32String getTranslation(const String &key) const;  // the key itself when there is no text

private:
  bool addLine(const String &line);

  Array<Language> _languages;
  Array<std::map<String, String>> _texts;  // by language
  size_t _current = SIZE_MAX;
};

}  // namespace Common
