/*
 * Holds the interface texts in English, Spanish and Italian and hands them out by key or by
 * number. The constructor copies one language's column of kStrings into _texts, and
 * applyTranslation() may then replace those copies. Both lists run in parallel: a row's index in
 * kStrings is also the index of its text in _texts. text() searches for a key, while action(),
 * verb() and mineDestination() count from the first row of their group.
 */
#include "resources/game_strings.h"

#include <cassert>

#include "host/system/osystem.h"
#include "resources/text_translation.h"

namespace Kestravel {
namespace {

// One row of the table; its position matters as well as its key.
struct BuiltInString {
  std::string_view key;
  const char *english, *spanish, *italian;  // in the games' code page
};

// The rows of action, verb and mineDestination must stay together and in the order of their
// numbers, nine to a group, because groupText() reaches them by adding the number to the first
// row. The other rows are found by key and may stand anywhere. Accented letters are octal escapes,
// which end after three digits; a hex escape would swallow a following letter such as the d in
// "ata\243d".
constexpr BuiltInString kStrings[] = {
    {"action0", " to", " a", " a"},
    {"action1", "Walk to", "Ir a", "Andare a"},
    {"action2", "Talk with", "Hablar con", "Parlare con"},
    {"action3", "Take", "Coger", "Prendere"},
    {"action4", "Look at", "Mirar", "Guardare"},
    {"action5", "Use", "Usar", "Usare"},
    {"action6", "Open", "Abrir", "Aprire"},
    {"action7", "Close", "Cerrar", "Chiudere"},
    {"action8", "Give", "Dar", "Dare"},
    {"verb0", "", "", ""},
    {"verb1", "", "", ""},
    {"verb2", "Talk", "Hablar", "Parlare"},
    {"verb3", "Take", "Coger", "Prendere"},
    {"verb4", "Look", "Mirar", "Guardare"},
    {"verb5", "Use", "Usar", "Usare"},
    {"verb6", "Open", "Abrir", "Aprire"},
    {"verb7", "Close", "Cerrar", "Chiudere"},
    {"verb8", "Give", "Dar", "Dare"},
    {"relationTo", " to", " a", " a"},
    {"relationWith", " with", " con", " con"},
    {"inventoryCaption", "Inventory", "Inventario", "Inventario"},
    {"optionsSave", "Save", "Salvar", "Salvare"},
    {"optionsLoad", "Load", "Cargar", "Caricare"},
    {"optionsQuit", "Quit", "Salir", "Uscire"},
    {"optionsPlay", "Play", "Jugar", "Giocare"},
    {"optionsMusicOn", "Music ON", "Musica ON", "Musica ON"},
    {"optionsMusicOff", "Music OFF", "Musica OFF", "Musica OFF"},
    {"optionsSfxOn", "SFX ON", "SFX ON", "SFX ON"},
    {"optionsSfxOff", "SFX OFF", "SFX OFF", "SFX OFF"},
    {"optionsTestOn", "Test ON", "Test ON", "Test ON"},
    {"optionsTestOff", "Test OFF", "Test OFF", "Test OFF"},
    {"optionsMusicVolume", "Music volume", "Volumen musica", "Volume musica"},
    {"optionsSfxVolume", "SFX volume", "Volumen SFX", "Volume SFX"},
    {"optionsVoiceVolume", "Speech volume", "Volumen voz", "Volume voce"},
    {"optionsTextSpeed", "Text speed", "Velocidad texto", "Velocit\205 testo"},
    {"optionsText", "Text", "Texto", "Testo"},
    {"optionsVoice", "Speech", "Voz", "Voce"},
    {"optionsBoth", "Both", "Ambos", "Entrambe"},
    {"optionsQuitPrompt", "Are you sure?", "\250Est\240s seguro?", "Sei sicuro?"},
    {"optionsQuitYes", "Y", "S", "S"},
    {"optionsQuitNo", "N", "N", "N"},
    {"optionsChangeLanguage", "Change language", "Cambiar idioma", "Cambia lingua"},
    {"passageName", " passage", " pasadizo", " passaggio"},
    {"wideCoffinName", " wide coffin", " ata\243d ancho", " cassa da morto larga"},
    {"recordsName", " records", " discos", " dischi"},
    {"changeDrink", " Change drink", " Cambiar bebida", " Cambiare bevanda"},
    {"openTap", " Open tap", " Abrir grifo", " Aprire rubinetto"},
    {"stopMakingCocktails", " Stop making cocktails", " Dejar de hacer cocteles", " Smettere di fare cocktail"},
    {"mineDestination0", "Damaged tunnel", "T\243nel deteriorado", "Galleria dissestata"},
    {"mineDestination1", "Camp", "Campamento", "Accampamento"},
    {"mineDestination2", "Miner", "Minero", "Minatore"},
    {"mineDestination3", "Overturned cart", "Vagoneta volcada", "Vagoncino rovesciato"},
    {"mineDestination4", "Crack", "Grieta", "Crepa"},
    {"mineDestination5", "Hut", "Caseta", "Capanno"},
    {"mineDestination6", "Stairs", "Escaleras", "Scale"},
    {"mineDestination7", "Waterfall", "Cascada", "Cascata"},
    {"mineDestination8", "Elevator", "Ascensor", "Ascensore"},
};

constexpr size_t indexOf(std::string_view key) {
  // A plain search from the top, so the first of two equal keys would win. An unknown key gives
  // the number of rows, which is no valid index.
  size_t index = 0;
  while (index < std::size(kStrings) && kStrings[index].key != key) ++index;
  return index;
}

constexpr size_t kGroupSize = 9;
// Worked out while compiling. A first key renamed in the table must be renamed here too: indexOf()
// would otherwise return the number of rows without an error.
constexpr size_t kActions = indexOf("action0"), kVerbs = indexOf("verb0"), kDestinations = indexOf("mineDestination0");

// Reduces a language to one the table has: the English variants become kEnglish, Italian stays,
// and the rest, German for example, fall back to Spanish.
Common::Language tableFor(Common::Language language) {
  if (Common::isEnglish(language)) return Common::Language::kEnglish;
  return language == Common::Language::kItalian ? language : Common::Language::kSpanish;
}

// Expects a result of tableFor(); a value other than English and Italian gives the Spanish column.
const char *builtInText(const BuiltInString &string, Common::Language table) {
  if (table == Common::Language::kEnglish) return string.english;
  return table == Common::Language::kItalian ? string.italian : string.spanish;
}

}  // namespace

KestravelGameStrings::KestravelGameStrings(Common::Language language) : _language(tableFor(language)) {
  // Adds one text for each row in row order, which sets up the shared indices. It uses the reduced
  // _language, not the argument.
  for (const BuiltInString &string : kStrings) _texts.push_back(builtInText(string, _language));
}

void KestravelGameStrings::applyTranslation(const TextTranslation &translation) {
  // Passes the current text along with its key, so a second translation starts from what the first
  // one left, not from the built-in text.
  for (size_t i = 0; i < _texts.size(); ++i)
    _texts[i] = translation.interfaceText(Common::String(kStrings[i].key), _texts[i]);
}

const Common::String &KestravelGameStrings::text(std::string_view key) const {
  const size_t index = indexOf(key);
  // The key must be in the table; a misspelt one stops here in builds with assertions. The
  // reference returned points into _texts, so it lasts no longer than this object.
  assert(index < _texts.size());
  return _texts[index];
}

Common::Array<std::string_view> KestravelGameStrings::keys() {
  Common::Array<std::string_view> keys;
  // The views refer to string literals and stay valid for the whole run. They come in table order.
  for (const BuiltInString &string : kStrings) keys.push_back(string.key);
  return keys;
}

// The number is the one in the key: action(4) gives "Look at" in English.
const Common::String &KestravelGameStrings::action(unsigned strip) const { return groupText(kActions, strip); }

// The shorter form beside action(): verb(4) gives "Look" in English.
const Common::String &KestravelGameStrings::verb(unsigned strip) const { return groupText(kVerbs, strip); }

const Common::String &KestravelGameStrings::mineDestination(unsigned index) const {
  // In English, 0 is "Damaged tunnel" and 8, the last, is "Elevator".
  return groupText(kDestinations, index);
}

const Common::String &KestravelGameStrings::groupText(size_t first, unsigned index) const {
  // Static, so that the reference returned for a number out of range stays valid after the call.
  static const Common::String kNone;
  // Without this limit, number 9 of one group would run on into the rows that follow it. A
  // negative number becomes a huge unsigned one and gets kNone too.
  return index < kGroupSize ? _texts[first + index] : kNone;
}

KestravelGameStrings getGameStrings(Common::Language language, bool useLanguageSetting) {
  // The setting can only switch to English. With a Spanish game, a setting of English gives
  // English texts, while one of Italian leaves them Spanish. If useLanguageSetting is false, the
  // setting is not even read.
  if (useLanguageSetting && Common::isEnglish(Common::parseLanguage(OSystem::current().config().get("language"))))
    return KestravelGameStrings(Common::Language::kEnglish);
  return KestravelGameStrings(language);
}

}  // namespace Kestravel
