// KestravelEngine: editions, and the options that live both in the host's settings and in the game state.
#include <cstring>

#include "core/engine.h"
#include "host/common/log.h"
#include "resources/scene_text_store.h"

namespace Kestravel {
namespace {

// loadTranslation treats this file as optional: if it is absent, the game keeps its own text and
// reports nothing.
constexpr char kTranslationPack[] = "kestravel.dat";

// Both sync directions walk this table, so a level added here is carried both ways. The last
// column is the top of the host's scale for that key, and the game's own scale ends at
// kMaxOptionLevel for each of them.
constexpr struct {
  StoryFlag level;
  const char *key;
  int largest;
} kLevelSettings[] = {
    {kMusicVolume, "music_volume", 256},
    {kEffectsVolume, "sfx_volume", 256},
    {kSpeechVolume, "speech_volume", 256},
    {kTextSpeed, "talkspeed", 255},
};

// Adding half of the divisor rounds to the nearest step instead of down: 100 on a scale of 256
// becomes (1000 + 128) / 256 = 4 on a scale of 10, where plain division gives 3. The clamp keeps a
// hand-edited setting from leaving the target range.
int rescale(int value, int from, int to) { return (std::clamp(value, 0, from) * to + from / 2) / from; }

}  // namespace

bool KestravelEngine::isFirstEdition() const {
  return _description.extra && std::strcmp(_description.extra, kFirstEditionExtra) == 0;
}

bool KestravelEngine::hasSpeechData() const {
  return !isDemo() || (getLanguage() == Common::Language::kSpanish && getPlatform() == Common::Platform::kDOS);
}

bool KestravelEngine::restoredContentEnabled() const { return system().config().getBool("restored_content"); }

// Carries the host's settings into the game state. The base class goes first, so the speech mute
// set further down has the last word.
void KestravelEngine::syncSoundSettings() {
  Engine::syncSoundSettings();
  Common::ConfigManager &config = system().config();
  _gameState.flag(kMusicOn) = !config.getBool("music_mute");
  _gameState.flag(kEffectsOn) = !config.getBool("sfx_mute");
  for (const auto &[level, key, largest] : kLevelSettings) {
    _gameState.flag(level) = rescale(config.getInt(key), largest, kMaxOptionLevel);
  }

  if (hasSpeechData() && !config.getBool("speech_mute")) {
    _gameState.flag(kTextMode) = config.getBool("subtitles") ? kSpeechAndSubtitles : kSpeechOnly;
    return;
  }
  _gameState.flag(kTextMode) = kSubtitlesOnly;
  system().getMixer().muteSoundType(Audio::Mixer::kSpeech, true);
  // Muted speech without subtitles would leave no words at all, so the stored setting is corrected
  // too. An edition without speech data leaves it alone, because the demos share their settings.
  if (hasSpeechData() && !config.getBool("subtitles")) config.setBool("subtitles", true);
}

void KestravelEngine::syncSoundSettingsFromGameState() {
  Common::ConfigManager &config = system().config();
  config.setBool("music_mute", !_gameState.flag(kMusicOn));
  config.setBool("sfx_mute", !_gameState.flag(kEffectsOn));
  for (const auto &[level, key, largest] : kLevelSettings) {
    config.setInt(key, rescale(_gameState.flag(level), kMaxOptionLevel, largest));
  }
  if (hasSpeechData()) {  // the demos share their settings, and only one has voices
    config.setBool("subtitles", subtitlesEnabled());
    config.setBool("speech_mute", _gameState.flag(kTextMode) == kSubtitlesOnly);
  }
  // Running the other direction last lets the base class and the mixer take up what was just
  // stored.
  syncSoundSettings();
}

// The pack translates the Spanish text of the full game.
void KestravelEngine::loadTranslation() {
  const auto isSpanish = [](Common::Language language) {
    return language == Common::Language::kSpanish || language == Common::Language::kUnset;
  };
  if (isDemo() || !isSpanish(getLanguage()) || !Common::File::exists(kTranslationPack)) return;
  // Loaded before the wanted language is looked at, so that a player who starts in Spanish can
  // still cycle to the pack's languages.
  if (!_translation.load(kTranslationPack, kTextArchive)) return;

  const Common::Language wanted = Common::parseLanguage(system().config().get("language"));
  if (isSpanish(wanted)) return;
  const Common::String code = Common::isEnglish(wanted) ? "en" : Common::getLanguageCode(wanted);
  if (!setSubtitleLanguage(code)) warning("No Kestravel Quorvels translation for %s", code.c_str());
}

// A refused code changes nothing. Otherwise the strings are built afresh before the translation
// goes over them, so nothing of the previous language remains. An empty code means the game's own
// language, any other starts from the English strings.
bool KestravelEngine::setSubtitleLanguage(const Common::String &code) {
  if (!_translation.setLanguage(code)) return false;
  _gameStrings = getGameStrings(code.empty() ? getLanguage() : Common::Language::kEnglish, false);
  _gameStrings.applyTranslation(_translation);
  return true;
}

// Null: the untranslated text, which follows the last language.
const TextTranslation::Language *KestravelEngine::nextSubtitleLanguage() const {
  const auto &languages = _translation.languages();
  const auto current = std::ranges::find(languages, _translation.language(), &TextTranslation::Language::code);
  // With two languages the cycle is untranslated, first, second, untranslated: a code that is not
  // in the list leads to the first entry, and the last entry leads to the end.
  const auto next = current == languages.end() ? languages.begin() : current + 1;
  return next == languages.end() ? nullptr : &*next;
}

void KestravelEngine::cycleSubtitleLanguage() {
  const TextTranslation::Language *next = nextSubtitleLanguage();
  // An empty list also gives null, which would otherwise pass for a return to Spanish and be
  // written to the settings.
  if (_translation.languages().empty() || !setSubtitleLanguage(next ? next->code : "")) return;
  system().config().set("language", next ? next->code : "es");
  system().config().flushToDisk();
}

Common::String KestravelEngine::nextSubtitleLanguageName() const {
  const TextTranslation::Language *next = nextSubtitleLanguage();
  return next ? next->name : "Espa\xA4ol";
}

}  // namespace Kestravel
