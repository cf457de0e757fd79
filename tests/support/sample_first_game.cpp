// The first sample game, and those of its files that belong to no scene: texts, translation pack and sounds.
#include "tests/support/sample_first_game.h"

#include "core/gameplay_state.h"
#include "core/scene_registry.h"
#include "resources/game_strings.h"
#include "tests/support/formats.h"
#include "tests/support/sample_first_lines.h"
#include "tests/support/sample_room.h"
#include "tests/support/sample_sound.h"

using namespace Kestravel;
using Look = SampleGame::Look;

namespace {

struct Words {
  const char *item, *spot, *remark;
};
constexpr Words kEnglish = {"Item", "Spot", "Remark"};
constexpr Words kItalian = {"Oggetto", "Punto", "Commento"};

constexpr int kItemNames = kLastInventoryItem;

Common::Array<Common::String> numbered(const char *word, int count) {
  Common::Array<Common::String> names;
  for (int n = 1; n <= count; ++n) names.push_back(Common::format("%s %d", word, n));
  return names;
}

// Those among the stage's rows are not translated, like its lines.
Common::String remark(const Words &words, int cue, int variant) {
  return Common::format("%s %d/%d", variant < kStaticRemarkVariants ? words.remark : kEnglish.remark, cue, variant);
}

Bytes makeTexts(Look look) {
  TextLines lines{
      .stage = [](int text, int variant) { return Common::format("Line %d/%d", text, variant); },
      .fixed = {},
      .items = numbered(kEnglish.item, kItemNames),
      .spots = numbered(kEnglish.spot, SampleRoom::kItems),
  };
  if (look == Look::kLabelled) {
    FirstSample::addSpokenLines(lines);
    FirstSample::addNames(lines);
  } else {
    lines.remark = [](int cue, int variant) { return remark(kEnglish, cue, variant); };
  }
  return textArchive(lines);
}

const Bytes &texts(Look look) {
  static std::map<Look, Bytes> made;
  if (!made.contains(look)) made[look] = makeTexts(look);
  return made[look];
}

std::map<Common::String, Common::String> translation(const Words &words) {
  std::map<Common::String, Common::String> texts;
  const auto addRows = [&](const Common::String &prefix, const char *word, int count) {
    for (int row = 1; row <= count; ++row) {
      texts[Common::format("%s.%d", prefix.c_str(), row)] = Common::format("%s %d", word, row);
    }
  };
  for (const SceneDefinition &scene : sceneDefinitions()) {
    addRows(Common::format("stage%u-small", scene.firstState / 10), words.spot, SampleRoom::kItems);
  }
  for (int set : {0, 50}) {
    addRows(Common::format("static%d-small", set), words.item, kItemNames);
    for (int row = 0; row < kStaticRemarkVariants * kRemarkCues; ++row)
      texts[Common::format("static%d-large.%d", set, row + 1)] = remark(words, row % kRemarkCues, row / kRemarkCues);
  }
  return texts;
}

// People find the same names in every language: those on the boxes.
Bytes makeTranslationPack(Look look) {
  PackLanguage english = {"en", "English", {}}, italian = {"it", "Italiano", {}};
  if (look == Look::kPlain) {
    english.texts = translation(kEnglish);
    italian.texts = translation(kItalian);
  }
  const KestravelGameStrings builtIn(Common::Language::kItalian);
  for (std::string_view key : KestravelGameStrings::keys()) {
    Common::String text = builtIn.text(key);
    std::ranges::replace(text, '\x85', 'a');  // a pack has no accents
    if (!text.empty()) italian.texts["interface." + Common::String(key)] = text;
  }
  return zipFile(translationPack(texts(look), {english, italian}));
}

Bytes tune(Look look) { return softTone(look, 4000, 220, 2); }

// A line stays for as long as its voice, so that of people goes on in silence until they have read it.
Bytes voices(Look look) {
  constexpr int kEntries = 4000, kRoomsLines = 500, kRate = 11025, kReadingSeconds = 3;
  const Bytes voice = softTone(look, 200, 165, 1);
  if (look == Look::kPlain) return soundBank(kEntries, voice);
  Bytes longVoice = voice;
  longVoice.resize(kRate * kReadingSeconds, 128);
  std::map<int, Bytes> samples;
  for (int line = 0; line + 1 < kEntries; ++line) samples[line] = line < kRoomsLines ? longVoice : voice;
  return soundBankOf(kEntries, samples);
}

// The dancer sits out the main tune, which must last until Zuz has walked to his bone.
Bytes mansionMusic(Look look) {
  constexpr int kCues = 100, kMainTune = 15;
  std::map<int, Bytes> tunes;
  for (int cue = 0; cue + 1 < kCues; ++cue) tunes[cue] = tune(look);
  tunes[kMainTune] = look == Look::kPlain ? Bytes(200'000) : softTone(look, 12'000, 330, 2);
  return soundBankOf(kCues, tunes);
}

}  // namespace

namespace FirstSample {

void provideTexts(SampleGame &game, Look look) {
  game.provide("RESOURCE.003", [look] { return texts(look); });
  game.provide("kestravel.dat", [look] { return makeTranslationPack(look); });
}

void provideSoundBanks(SampleGame &game, Look look) {
  game.provide("RESOURCE.004", [look] { return voices(look); });
  game.provide("RESOURCE.M09", [look] { return soundBank(100, tune(look)); });
  // Many effects loop, so they are silent.
  game.provide("RESOURCE.S09", [look] { return soundBank(1000, softTone(look, 500, 0, 1)); });
  for (int chapter = 1; chapter <= 8; ++chapter) {
    game.link(Common::format("RESOURCE.M%02d", chapter), "RESOURCE.M09");
    game.link(Common::format("RESOURCE.S%02d", chapter), "RESOURCE.S09");
  }
  game.provide("RESOURCE.M07", [look] { return mansionMusic(look); });
}

}  // namespace FirstSample

std::shared_ptr<SampleGame> SampleGame::first(Look look) {
  auto game = std::make_shared<SampleGame>();
  FirstSample::provideResidentArchive(*game, look);
  FirstSample::provideTexts(*game, look);
  FirstSample::provideSoundBanks(*game, look);
  FirstSample::provideSceneArchives(*game, look);
  return game;
}
