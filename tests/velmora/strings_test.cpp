#include "velmora/media/strings.h"

#include <gtest/gtest.h>

#include "host/system/virtual_system.h"
#include "tests/support/damage.h"
#include "tests/support/sample_game.h"
#include "tools/text_catalogue.h"

namespace Kestravel::Velmora {
namespace {

using Common::toUtf8;

Bytes packed(std::string_view file) {
  TextCatalogue catalogue;
  catalogue.addFile("room.txt", file);
  return catalogue.bytes();
}

TEST(VelmoraStrings, CaptionsGoFromTheSpecialKeyToTheGeneralOne) {
  VelmoraStrings strings;
  ASSERT_TRUE(strings.add(packed(R"(
    ; a remark
    action.5030.look.6 = "look"
    action.5030.use.6.open = "use, open"
    action.5030.item.2.6 = "item 2"
    action.5030.item.2.6.open = "item 2, open"
    action.5030.item.0.6 = "any item"
    action.5030.item.0.6.open = "never asked for"
  )")));
  const std::tuple<uint8, uint8, bool, const char *, const char *> cases[] = {
      {6, 0, true, "", "look"},
      {6, 0, true, "open", "look"},
      {6, 0, false, "open", "use, open"},
      {6, 0, false, "", ""},
      {6, 2, true, "open", "item 2, open"},
      {6, 2, false, "shut", "item 2"},
      {6, 3, false, "open", "any item"},
      {7, 2, false, "", ""},
  };
  for (const auto &[hotspot, item, look, variant, caption] : cases) {
    EXPECT_EQ(toUtf8(strings.sceneActionCaption(5030, hotspot, item, look, variant)), caption);
  }
  EXPECT_EQ(toUtf8(VelmoraStrings::formatActionCaption(U"%s # on @, #", U"a@", U"b#")), "%s a@ on b#, a@");
}

TEST(VelmoraStrings, TheBuiltCatalogueComposesCaptions) {
  VirtualSystem system;
  VelmoraStrings strings;
  ASSERT_TRUE(strings.load(Common::Language::kEnglish));
  using enum VelmoraVerb;
  const std::tuple<VelmoraVerb, uint8, Common::U32String, Common::U32String, const char *> cases[] = {
      {kLook, 3, U"", U"Didir", "Look at Didir"},
      {kUse, 3, U"", U"Didir", "Talk to Didir"},
      {kUse, 4, U"", U"street", "Go to street"},
      {kUse, 7, U"", U"street", "Go to street"},
      {kUse, 2, U"", U"lever", "Use lever"},
      {kUse, 0, U"", U"", "Use this"},
      {kUse, 3, U"key", U"Didir", "Use key with Didir"},
      {kUse, 0, U"key", U"", "Use key"},
  };
  for (const auto &[verb, cursor, item, hotspot, caption] : cases) {
    EXPECT_EQ(toUtf8(strings.composeCaption(verb, cursor, item, hotspot)), caption);
  }
  EXPECT_EQ(toUtf8(strings.itemName(6, 21)), "trailer key");
  EXPECT_EQ(toUtf8(strings.itemName(6, 200)), "object 200");
}

TEST(VelmoraStrings, WhatATranslationLacksIsEnglish) {
  const Bytes spanish = packed("hotspot.2020.1=\"mañana\"\r\n");
  auto files = std::make_shared<SampleGame>();
  files->set("kestravel.dat",
             zipFile({{"velmora.en.texts", packed("hotspot.2020.1 = \" tomorrow \"\nhotspot.2020.3 = \"glass\"")},
                      {"velmora.es.texts", spanish}}));
  VirtualSystem system(files);
  VelmoraStrings strings;
  ASSERT_TRUE(strings.load(Common::Language::kSpanish));
  EXPECT_EQ(strings.hotspotName(2020, 1), U"mañana");
  EXPECT_EQ(strings.hotspotName(2020, 3), U"glass");
  ASSERT_TRUE(strings.load(Common::Language::kItalian));
  EXPECT_EQ(strings.hotspotName(2020, 1), U" tomorrow ");
  EXPECT_EQ(strings.hotspotName(2020, 2), U"");

  files->set("kestravel.dat", zipFile({{"velmora.es.texts", spanish}}));
  ASSERT_TRUE(strings.load(Common::Language::kSpanish));
  EXPECT_EQ(strings.hotspotName(2020, 1), U"mañana");
  EXPECT_EQ(strings.text("look"), U"Look at ") << "the program's own";
}

TEST(VelmoraStrings, ADamagedCatalogueIsRefused) {
  const Bytes good = packed("interface.on = \"on\"\ninterface.off = \"off\"");
  VelmoraStrings strings;
  for (const Bytes &cut : cutOffCopies(good)) EXPECT_FALSE(strings.add(cut)) << cut.size();
  for (const int magicVersionOrCount : {0, 4, 9}) {
    Bytes altered = good;
    altered[magicVersionOrCount] = 0xFF;
    EXPECT_FALSE(strings.add(altered)) << magicVersionOrCount;
  }
}

TEST(VelmoraStrings, PackingStopsAtABadLine) {
  const std::pair<const char *, const char *> cases[] = {
      {"interface.on = \"again\"", "the key is repeated"},
      {"interface.off = off", "expected key = \"text\""},
      {"interface.off = \"", "expected key = \"text\""},
      {"just words", "expected key = \"text\""},
      {"hotspot.5030 = \"x\"", "the key has no known shape"},
      {"hotspot.5030.04 = \"x\"", "the key has no known shape"},
      {"hotspot.5030.4.open = \"x\"", "the key has no known shape"},
      {"action.5030.take.4 = \"x\"", "the key has no known shape"},
      {"action.5030.use.4. = \"x\"", "the key has no known shape"},
  };
  for (const auto &[line, reason] : cases) {
    try {
      packed(std::string("interface.on = \"on\"\n\n") + line);
      ADD_FAILURE() << line;
    } catch (const std::runtime_error &failure) {
      EXPECT_EQ(failure.what(), std::string("room.txt:3: ") + reason) << line;
    }
  }
}

}  // namespace
}  // namespace Kestravel::Velmora
