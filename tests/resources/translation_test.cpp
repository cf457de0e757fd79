/*
 * Checks language packs, which lay translated rows, interface strings and images over the game's
 * own. The fixture writes the game's text file and a zip pack, then loads the pack, which has to
 * match that text file. Choosing a language comes after loading, and rows are replaced when a
 * SceneTextStore reads them. Images are patched when a chunk is opened as a stream. What cannot be
 * translated keeps its original, with a warning where the pack is at fault.
 */
#include "graphics/block_list.h"
#include "resources/chunk_archive.h"
#include "resources/game_strings.h"
#include "resources/scene_text_store.h"
#include "resources/text_translation.h"
#include "tests/support/damage.h"
#include "tests/support/game_files.h"
#include "tests/support/typed_picture.h"

namespace Kestravel {
namespace {

using Members = std::map<Common::String, Bytes>;
constexpr char kIndex[] = "quorvels.en.idx";

struct Translation : GameFilesTest {
  // Writes texts anew on each call, so a test that needs other texts must set them before it
  // loads.
  bool load(const Members &members) {
    files->set("texts", texts);
    files->set("pack", zipFile(members));
    return translation.load("pack", "texts");
  }

  Bytes texts = textBytes("any file will do for its checksum");
  TextTranslation translation;
};

TEST_F(Translation, ReplacesTheRowsOfEachLanguage) {
  texts = textArchive({.stage = [](int, int) { return "hola"; }, .items = {"hueso", "llave"}, .spots = {"puerta"}});
  // A key is the name of a row set, a dot and the record number, as in the game's own numbering.
  const std::map<Common::String, Common::String> english = {{"stage7-large.500", "It's me"},
                                                            {"stage7-small.1", "door"},
                                                            {"static0-small.2", "key"},
                                                            {"static0-large.1", "No"}};
  ASSERT_TRUE(load(translationPack(
      texts, {{"en", "English", english}, {"pt", "Português", {{"stage7-large.501", "oi"}}}, {"", "Nameless"}})));
  ASSERT_EQ(translation.languages().size(), 2u);
  EXPECT_EQ(translation.languages()[0].name, "English");
  EXPECT_EQ(translation.languages()[1].name, "pt");  // the font cannot show its name

  const auto rowsIn = [this](const char *language) {
    EXPECT_TRUE(translation.setLanguage(language));
    // The store is made after the language is set, because the rows are replaced as it loads them.
    SceneTextStore store(&translation);
    EXPECT_TRUE(store.load("texts", "test", 7, kDuzStaticRowSet, kDuzStaticCueOffset));
    return Texts{
        store.largeTextRecord(500), store.largeTextRecord(501), rowText(store.stageSmallRows(), kSmallRowSize, 1),
        store.inventoryItemName(1), store.inventoryItemName(2), store.largeTextRecord(1)};
  };
  EXPECT_EQ(rowsIn("en"), (Texts{"It%s me", "hola", "door", "hueso", "key", "No"}));
  EXPECT_EQ(rowsIn("pt"), (Texts{"hola", "oi", "puerta", "hueso", "llave", ""}));
  EXPECT_FALSE(translation.setLanguage("fr"));
  // A language that the pack lacks is refused and the one before stays chosen.
  EXPECT_EQ(translation.language(), "pt");
  EXPECT_EQ(rowsIn(""), (Texts{"hola", "hola", "puerta", "hueso", "llave", ""}));
}

TEST_F(Translation, KeepsRowsThatItCannotTranslate) {
  ASSERT_TRUE(
      load(translationPack(texts, {{"en", "English", {{"a.1", "é"}, {"a.2", "ok"}, {"b.1", "ok"}, {"b.2", "big"}}}})));
  translation.setLanguage("en");
  Bytes rows = textBytes("123456");
  // One bad record leaves the whole set alone: "big" fills all three bytes with no room for the
  // closing zero, and so b.1 is not written either.
  translation.applyRows("b", rows, 3, 0, 1);
  // Six bytes cannot be split into rows of four.
  translation.applyRows("a", rows, 4, 0, 1);
  EXPECT_EQ(rows, textBytes("123456"));
  // Here the é, which the game's characters lack, costs its own row alone, and a.2 is still
  // written.
  translation.applyRows("a", rows, 3, 0, 1);
  EXPECT_EQ(rows, (Bytes{'1', '2', '3', 'o', 'k', 0}));
  EXPECT_EQ(takeWarnings(),
            (Texts{"Invalid translated record 2 in b", "Invalid text row size in a", "Invalid translated text: a.1"}));
}

TEST_F(Translation, InterfaceStringsFollowLanguageSettingAndPack) {
  using Common::Language;
  // The literal is split because a hex escape takes every hex digit that follows, and the E of
  // "Est" is one.
  EXPECT_EQ(getGameStrings(Language::kUnset, true).text("optionsQuitPrompt"),
            "\xA8"
            "Est\xA0s seguro?");
  system.config().set("language", "fr");
  // No strings exist for "fr", so the edition's Italian is used. With false, as below, the setting
  // is not looked at.
  EXPECT_EQ(getGameStrings(Language::kItalian, true).action(8), "Dare");
  system.config().set("language", "en");
  EXPECT_EQ(getGameStrings(Language::kItalian, false).mineDestination(0), "Galleria dissestata");

  KestravelGameStrings strings = getGameStrings(Language::kItalian, true);
  ASSERT_TRUE(
      load(translationPack(texts, {{"pt", "P", {{"interface.optionsSave", "Gravar"}, {"interface.verb2", "Falar"}}}})));
  translation.setLanguage("pt");
  // Replaces just the strings that the pack names; the others stay English from the setting, and
  // verb 9 has no text.
  strings.applyTranslation(translation);
  EXPECT_EQ((Texts{strings.text("optionsSave"), strings.text("optionsLoad"), strings.verb(2), strings.verb(8),
                   strings.verb(9)}),
            (Texts{"Gravar", "Load", "Falar", "Give", ""}));
}

TEST_F(Translation, RefusesPacksThatAreNotForThisGame) {
  // A pack with nothing for this game is refused without a warning, unlike one made for other
  // texts.
  EXPECT_FALSE(load({{"velmora.en.texts", {1}}}));
  EXPECT_EQ(takeWarnings(), Texts());
  EXPECT_FALSE(load(translationPack(textBytes("other"), {{"en", "English"}})));
  EXPECT_EQ(takeWarnings(), (Texts{"Text translation does not match texts", "Invalid image translation in pack"}));
  EXPECT_FALSE(translation.setLanguage("en"));
  EXPECT_FALSE(translation.load("texts", "texts"));
  EXPECT_EQ(takeWarnings(), Texts{"Unable to open text translation: texts"});
}

struct TranslatedImages : Translation {
  enum Chunk : uint8 { kBlocks, kPicture, kPalette, kOther = 9 };

  TranslatedImages() {
    // The bitmap counts colours to 255 and the game to 63, so 40 here equals 10 in the game's
    // palette.
    palette.rgb[3 * 'A'] = 40;
    Bytes gameColours(768);
    gameColours[3 * 'a'] = 10;  // the bitmap's 'A'
    original = chunkArchive({{kBlocks, blockList(typedPicture("abc|def"), {1, 1})},
                             {kPicture, textBytes("abab")},
                             {kPalette, gameColours},
                             {kOther, textBytes("same")}});
    files->set("RESOURCE.A01", original);
  }

  // Mode 0 changes a block list, 1 plain pixels and 2 a palette. The mask has one byte for each of
  // the four pixels, and a 1 puts the bitmap's pixel there.
  PackOverlay overlay(uint8 chunk, uint8 mode, Bytes mask, Common::Point at = {}, uint8 paletteChunk = 255) const {
    return {chunk, mode, bitmapFile(typedPicture("WX|YZ"), palette), mask, at, paletteChunk};
  }

  Members pack(const Common::Array<PackOverlay> &overlays) const {
    return translationPack(texts, {{"en", "English"}, {"pt", "P"}}, {{"A01", original, overlays}});
  }

  // Asks in lower case for the file stored as RESOURCE.A01, so the patch must be found whatever
  // the case.
  static Bytes chunk(int index) { return createResourceChunkReadStream("resource.a01", index)->readAll(); }

  Graphics::Palette palette;
  Bytes original;
};

TEST_F(TranslatedImages, AreLaidOverTheGamesOwnInEnglishOnly) {
  ASSERT_TRUE(load(pack({overlay(kBlocks, 0, {0, 1, 0, 0}, {2, 1}), overlay(kPalette, 2, {}),
                         overlay(kPicture, 1, {0, 0, 0, 1}, {}, kPalette), overlay(kPicture, 1, {0, 0, 1, 0})})));
  EXPECT_EQ(chunk(kPicture), textBytes("abab"));

  translation.setLanguage("en");
  auto drawn = typedPicture("....|....|....");
  drawResourceBlockList(chunk(kBlocks), drawn);
  // The mask picks X, the second pixel, which lands at (2 + 1, 1) over the c.
  EXPECT_EQ(pictureText(drawn), "....|..bX|..ef");
  // Naming the palette chunk recolours the pixels outside the mask: a becomes A, which has the
  // same colour in the new palette. Y and Z come from two overlays laid one after the other.
  EXPECT_EQ(chunk(kPicture), textBytes("AbYZ"));
  EXPECT_EQ(chunk(kPalette)[3 * 'A'], 10);
  EXPECT_EQ(chunk(kOther), textBytes("same"));
  EXPECT_FALSE(createResourceChunkReadStream("RESOURCE.A01", 3));

  translation.setLanguage("pt");
  EXPECT_EQ(chunk(kPicture), textBytes("abab"));
}

TEST_F(TranslatedImages, OneThatDoesNotFitLeavesTheWholeFileAndWarnsOnce) {
  const PackOverlay misfits[] = {
      overlay(kBlocks, 0, {1, 1, 1, 1}, {1023, 0}),
      overlay(kBlocks, 0, {1, 1, 1, 2}),
      overlay(kBlocks, 0, {1, 1, 1}),
      overlay(kBlocks, 1, {1, 1, 1, 1}),
      overlay(kOther, 1, {1, 1, 1, 1}, {}, kBlocks),
      overlay(kOther, 2, {}),
      {kPalette, 2, textBytes("BM")},
  };
  for (const PackOverlay &misfit : misfits) {
    // The pack still loads, since misfits show up when a chunk is read. The good overlay beside
    // the misfit is then dropped too.
    ASSERT_TRUE(load(pack({overlay(kPicture, 1, {1, 1, 1, 1}), misfit})));
    translation.setLanguage("en");
    EXPECT_EQ(chunk(kPicture), textBytes("abab"));
    // A second read from the same file, which must not warn again.
    EXPECT_EQ(chunk(kOther), textBytes("same"));
    EXPECT_EQ(
        takeWarnings(),
        Texts{Common::format("Invalid translated image RESOURCE.A01 chunk %u; using original graphics", misfit.chunk)});
  }
}

TEST_F(TranslatedImages, AnotherEditionKeepsItsOwn) {
  ASSERT_TRUE(load(pack({overlay(kPicture, 1, {1, 1, 1, 1})})));
  translation.setLanguage("en");
  // Changed after the pack was loaded, so the match with the original is tested on reading.
  files->set("RESOURCE.A01", chunkArchive({{kPicture, textBytes("cdcd")}}));
  EXPECT_EQ(chunk(kPicture), textBytes("cdcd"));
  EXPECT_EQ(takeWarnings(), Texts{"Image translation does not match RESOURCE.A01; using original graphics"});
}

TEST_F(TranslatedImages, ABadIndexRefusesThePack) {
  Common::Array<Members> packs = {pack({overlay(40, 1, {1})}), pack({overlay(0, 3, {1})}),
                                  pack({overlay(0, 1, {1}, {}, 40)}), pack({overlay(0, 1, {})})};
  const Members good = pack({overlay(kPalette, 2, {})});
  // Each damaged index goes into its own copy of a good pack, so the index alone can be the cause.
  for (const Bytes &index : cutOffCopies(good.at(kIndex), 24)) packs.emplace_back(good)[kIndex] = index;
  // A byte too many is refused like one too few.
  packs.emplace_back(good)[kIndex].push_back(0);

  for (const Members &members : packs) {
    EXPECT_FALSE(load(members));
    EXPECT_FALSE(takeWarnings().empty());
  }
}

}  // namespace
}  // namespace Kestravel
