/*
 * Reads a zip pack of texts and pictures and answers lookups in the language now chosen. load()
 * fills the catalogue, the pictures and the language list, and leaves no language chosen.
 * setLanguage() accepts a code from that list and hands it to switchTo(), which alone changes
 * _language and mounts or removes the pictures. While _language is empty the lookups find nothing,
 * so the game's own texts stay.
 */
#include "resources/text_translation.h"

#include <algorithm>
#include <string_view>

#include "host/common/log.h"
#include "host/system/osystem.h"
#include "resources/game_text.h"
#include "resources/image_translation.h"

namespace Kestravel {
namespace {

constexpr char kCatalogue[] = "quorvels.dat";
constexpr std::string_view kLanguagePrefix = "quorvels-";
constexpr char kImageLanguage[] = "en";
constexpr char kImageMount[] = "quorvels-translated-graphics";
constexpr int kBeforeGameFiles = 1;

Common::Array<TextTranslation::Language> listLanguages(const Common::TranslationManager &catalogue) {
  Common::Array<TextTranslation::Language> languages;
  for (const auto &[name, displayName] : catalogue.getLanguages()) {
    // A bare prefix has no code behind it, and an empty code already stands for the game's own
    // texts. "quorvels-de" gives "de".
    if (!name.starts_with(kLanguagePrefix) || name == kLanguagePrefix) continue;
    const Common::String code = name.substr(kLanguagePrefix.size());
    // A display name that the game's character set cannot hold is replaced by the code.
    languages.push_back({code, unicodeToGameText(Common::fromUtf8(displayName)).value_or(code)});
  }
  return languages;
}

}  // namespace

TextTranslation::~TextTranslation() { switchTo(""); }

bool TextTranslation::load(const Common::Path &packPath, const Common::Path &textResource) {
  // Comes first because the mounted pictures belong to the pack that is about to be replaced.
  switchTo("");
  _languages.clear();
  _images.reset();

  auto file = OSystem::current().files().open(packPath);
  const std::shared_ptr<Common::Archive> pack = file ? Common::openZip(std::move(file)) : nullptr;
  if (pack && !pack->hasFile(kCatalogue)) return false;  // the file also serves the second game
  const auto catalogue = pack ? pack->open(kCatalogue) : nullptr;
  if (!catalogue || !_catalogue.load(*catalogue)) {
    warning("Unable to open text translation: %s", packPath.c_str());
    return false;
  }

  auto images = std::make_shared<ImageTranslationArchive>(pack);
  if (!images->load(textResource)) {
    warning("Invalid image translation in %s", packPath.c_str());
    return false;
  }
  // The list is filled only after all checks, so after a failed load setLanguage() refuses every
  // code but the empty one.
  _images = std::move(images);
  _languages = listLanguages(_catalogue);
  return !_languages.empty();
}

bool TextTranslation::setLanguage(const Common::String &code) {
  if (code == _language) return true;
  if (!code.empty()) {
    const auto offered = [&](const Language &language) { return language.code == code; };
    if (std::none_of(_languages.begin(), _languages.end(), offered)) return false;
    // The catalogue changes before _language does; when it refuses, the mount and the code stay as
    // they were.
    if (!_catalogue.setLanguage(Common::String(kLanguagePrefix) + code)) {
      warning("Unable to load Kestravel subtitles for %s", code.c_str());
      return false;
    }
  }
  switchTo(code);
  return true;
}

void TextTranslation::switchTo(const Common::String &code) {
  // Must look at the old code before it is overwritten, or the mount would be left behind.
  if (_language == kImageLanguage) OSystem::current().files().remove(kImageMount);
  _language = code;
  if (_language == kImageLanguage) OSystem::current().files().add(kImageMount, _images, kBeforeGameFiles);
}

std::optional<Common::String> TextTranslation::findText(const Common::String &key) const {
  if (_language.empty()) return std::nullopt;
  const Common::U32String translated = _catalogue.getTranslation(key);
  // An answer equal to its key counts as no translation.
  if (translated == Common::fromUtf8(key)) return std::nullopt;

  std::optional<Common::String> text = unicodeToGameText(translated);
  if (!text) warning("Invalid translated text: %s", key.c_str());
  return text;
}

Common::String TextTranslation::interfaceText(const Common::String &key, const Common::String &fallback) const {
  return findText("interface." + key).value_or(fallback);
}

void TextTranslation::applyRows(const Common::String &prefix, std::span<byte> rows, uint32 rowSize, uint32 firstRow,
                                uint32 firstRecord) const {
  if (_language.empty()) return;
  if (rowSize == 0 || rows.size() % rowSize != 0) return warning("Invalid text row size in %s", prefix.c_str());

  // Works on a copy, so that a bad record halfway leaves the caller's rows whole.
  Common::Array<byte> translated(rows.begin(), rows.end());
  for (uint32 row = firstRow; row < rows.size() / rowSize; ++row) {
    // With firstRow 1 and firstRecord 5, row 1 takes record 5 and row 2 record 6.
    const uint32 record = firstRecord + row - firstRow;
    std::optional<Common::String> text = findText(Common::format("%s.%u", prefix.c_str(), record));
    if (!text) continue;
    // A row of 20 bytes takes at most 19 of text, and the padding overwrites what the old text had
    // there.
    if (text->size() >= rowSize) return warning("Invalid translated record %u in %s", record, prefix.c_str());
    text->resize(rowSize);
    std::copy(text->begin(), text->end(), &translated[size_t(row) * rowSize]);
  }
  std::copy(translated.begin(), translated.end(), rows.begin());
}

}  // namespace Kestravel
