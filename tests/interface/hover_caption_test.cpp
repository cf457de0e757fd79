#include "interface/hover_caption.h"

#include <gtest/gtest.h>

#include "resources/game_strings.h"

namespace Kestravel {
namespace {

TEST(HoverCaption, JoinsWordsWithExactlyOneSpace) {
  const KestravelGameStrings english(Common::Language::kEnglish), spanish(Common::Language::kSpanish);
  const std::pair<Common::String, const char *> kCases[] = {
      {composeCaption(english, kLook, " lamp"), "Look at lamp"},
      {composeCaption(english, kWalk, "door"), "Walk to door"},
      {composeCaption(english, kOpen, ""), "Open"},
      {composeCaption(english, kWalk, " "), ""},
      {composeCaption(spanish, kTalk, " Bruno"), "Hablar con Bruno"},
      {composeRelationCaption(english, kUseWith, " key", "old door"), "Use key with old door"},
      {composeRelationCaption(english, kGiveTo, "bone ", ""), "Give bone to"},
      {composeRelationCaption(spanish, kUseWith, "llave", ""), "Usar llave con"},
      {composeRelationCaption(spanish, kGiveTo, " hueso", " perro"), "Dar hueso a perro"},
  };
  for (const auto &[caption, expected] : kCases) EXPECT_EQ(caption, expected);
}

}  // namespace
}  // namespace Kestravel
