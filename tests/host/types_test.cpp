#include "host/common/types.h"

#include <gtest/gtest.h>

#include "host/common/random.h"

using Common::Rect;

TEST(Rect, ClipCutsConstrainMovesExtendGrows) {
  const Rect bounds(0, 0, 100, 50);
  const struct {
    Rect given, clipped, constrained, extended;
  } cases[] = {
      {{10, 10, 20, 20}, {10, 10, 20, 20}, {10, 10, 20, 20}, bounds},
      {{-5, 40, 15, 60}, {0, 40, 15, 50}, {0, 30, 20, 50}, {-5, 0, 100, 60}},
      {{200, 0, 210, 10}, {100, 0, 100, 10}, {90, 0, 100, 10}, {0, 0, 210, 50}},
  };
  for (const auto &c : cases) {
    Rect clipped = c.given, constrained = c.given, extended = c.given;
    clipped.clip(bounds);
    constrained.constrain(bounds);
    extended.extend(bounds);
    EXPECT_EQ(clipped, c.clipped);
    EXPECT_EQ(constrained, c.constrained);
    EXPECT_EQ(extended, c.extended);
  }
}

TEST(Language, EveryTwoLetterCodeSurvives) {
  for (const char *code : {"en", "gb", "us", "es", "it", "pt", "aa", "zz"})
    EXPECT_EQ(Common::getLanguageCode(Common::parseLanguage(code)), code);
  for (const char *code : {"", "e", "eng", "e1"}) EXPECT_EQ(Common::parseLanguage(code), Common::Language::kUnset);
  EXPECT_TRUE(Common::isEnglish(Common::parseLanguage("US")));
  EXPECT_FALSE(Common::isEnglish(Common::parseLanguage("pt")));
}

TEST(Text, ConvertsBetweenCodePageAndUnicode) {
  EXPECT_EQ(Common::decode("\xA8Mansi\xA2n? \xA4\xAD", Common::CodePage::kDOS), U"¿Mansión? ñ¡");
  EXPECT_EQ(Common::toUtf8(U"aé€😀"), "aé€😀");
  EXPECT_EQ(Common::fromUtf8("aé€😀"), U"aé€😀");
  EXPECT_EQ(Common::fromUtf8("\x80z\xE2\x82"), U"\uFFFDz\uFFFD");
}

TEST(RandomSource, CoversItsRangeAndRepeatsFromItsSeed) {
  Common::RandomSource random("dice");
  std::array<int, 6> counts{};
  for (int i = 0; i < 6000; ++i) ++counts.at(random.getRandomNumber(5));
  for (const int count : counts) EXPECT_NEAR(count, 1000, 120);

  Common::RandomSource other("other");
  EXPECT_NE(other.getSeed(), Common::RandomSource("dice").getSeed());
  other.setSeed(random.getSeed());
  for (int i = 0; i < 5; ++i) EXPECT_EQ(other.getRandomNumber(UINT32_MAX), random.getRandomNumber(UINT32_MAX));
}
