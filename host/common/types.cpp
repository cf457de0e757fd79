#include "host/common/types.h"

#include "host/common/text.h"

namespace Common {
namespace {

constexpr struct {
  const char *code;
  Language language;
} kNamedLanguages[] = {{"en", Language::kEnglish},
                       {"gb", Language::kEnglishUK},
                       {"us", Language::kEnglishUS},
                       {"es", Language::kSpanish},
                       {"it", Language::kItalian}};
constexpr int kFirstUnnamedLanguage = 100, kLetters = 26;

constexpr char32_t kDosUpperHalf[] =
    U"ÇüéâäàåçêëèïîìÄÅÉæÆôöòûùÿÖÜø£Ø×ƒáíóúñÑªº¿®¬½¼¡«»░▒▓│┤ÁÂÀ©╣║╗╝¢¥┐"
    U"└┴┬├─┼ãÃ╚╔╩╦╠═╬¤ðÐÊËÈıÍÎÏ┘┌█▄¦Ì▀ÓßÔÒõÕµþÞÚÛÙýÝ¯´\u00AD±‗¾¶§÷¸°¨·¹³²■\u00A0";
static_assert(std::size(kDosUpperHalf) == 128 + 1);

constexpr char32_t kReplacement = 0xFFFD, kLastCharacter = 0x10FFFF;

bool isSmallLetter(char c) { return c >= 'a' && c <= 'z'; }

}  // namespace

Language parseLanguage(const String &code) {
  const String small = toLower(code);
  for (const auto &named : kNamedLanguages)
    if (small == named.code) return named.language;
  if (small.size() != 2 || !std::ranges::all_of(small, isSmallLetter)) return Language::kUnset;
  return Language(kFirstUnnamedLanguage + (small[0] - 'a') * kLetters + (small[1] - 'a'));
}

String getLanguageCode(Language language) {
  for (const auto &named : kNamedLanguages)
    if (language == named.language) return named.code;
  const int number = int(language) - kFirstUnnamedLanguage;
  if (number < 0) return {};
  return {char('a' + number / kLetters), char('a' + number % kLetters)};
}

bool isEnglish(Language language) {
  return language == Language::kEnglish || language == Language::kEnglishUK || language == Language::kEnglishUS;
}

String format(const char *text, ...) {
  va_list arguments;
  va_start(arguments, text);
  String result = formatList(text, arguments);
  va_end(arguments);
  return result;
}

bool equalsIgnoreCase(const String &a, const String &b) { return toLower(a) == toLower(b); }

String toLower(String text) {
  for (char &c : text)
    if (c >= 'A' && c <= 'Z') c += 'a' - 'A';
  return text;
}

U32String decode(const String &text, CodePage) {
  U32String result;
  for (const byte c : text) result += c < 128 ? c : kDosUpperHalf[c - 128];
  return result;
}

String toUtf8(const U32String &text) {
  constexpr byte kLeads[] = {0x00, 0xC0, 0xE0, 0xF0};
  String result;
  for (char32_t c : text) {
    if (c > kLastCharacter) c = kReplacement;
    const int following = (c >= 0x80) + (c >= 0x800) + (c >= 0x10000);
    result += char(kLeads[following] | c >> 6 * following);
    for (int i = following - 1; i >= 0; --i) result += char(0x80 | (c >> 6 * i & 0x3F));
  }
  return result;
}

U32String fromUtf8(const String &text) {
  U32String result;
  for (size_t i = 0; i < text.size();) {
    const byte lead = text[i++];
    int following = (lead >= 0xC0) + (lead >= 0xE0) + (lead >= 0xF0);
    const bool validLead = lead < 0x80 || (lead >= 0xC2 && lead <= 0xF4);
    char32_t c = following ? lead & 0x3F >> following : lead;
    for (; following > 0 && i < text.size() && (text[i] & 0xC0) == 0x80; --following) c = c << 6 | (text[i++] & 0x3F);
    result += validLead && following == 0 && c <= kLastCharacter ? c : kReplacement;
  }
  return result;
}

}  // namespace Common
