#include "interface/dialogue_menu.h"

#include "resources/font.h"
#include "tests/interface/interface_rig.h"

namespace Kestravel {
namespace {

// The choices stand in menu 3 of level 2; choice i shows text i.
struct MenuRig : InterfaceRig {
  explicit MenuRig(Common::Array<Common::String> texts = {"Hello.", "Who are you?", "Bye."}) {
    for (uint8 choice = 0; choice < texts.size(); ++choice) record(choice) = {.enabled = 1, .playerLine = choice};
    scene.choiceTexts = std::move(texts);
  }

  DialogueChoiceRecord &record(int choice) { return records[2 * 70 + 3 * 7 + choice]; }
  int choose(uint8 level = 2, uint8 menu = 3) { return DialogueMenu(engine, scene).choose(98, records, level, menu); }

  Common::Array<DialogueChoiceRecord> records = Common::Array<DialogueChoiceRecord>(700);
};

constexpr Common::Point line(int index, int lines) { return {5, 467 - 21 * (lines - index)}; }

TEST(DialogueMenu, AnswersWithoutAMenuWhenThereIsNothingToDecide) {
  MenuRig rig({"Greyed", "", "The one", "Hidden"});
  rig.record(0).selectable = 0;
  rig.record(3).enabled = 0;
  EXPECT_EQ(rig.choose(), 2);
  EXPECT_EQ(rig.choose(2, 4), kNoChoice);
  EXPECT_EQ(rig.choose(1, 13), kNoChoice);  // the same index
  rig.records.resize(2 * 70 + 3 * 7 + 2);
  EXPECT_EQ(rig.choose(), kNoChoice);
  EXPECT_FALSE(rig.scene.menu.visible());
}

TEST(DialogueMenu, TakesTheLineUnderTheCursor) {
  // clang-format off
  const struct {
    void (*play)(MenuRig &);
    int expected;
  } kCases[] = {
      {[](MenuRig &r) { r.click(line(0, 3)); }, 0},
      {[](MenuRig &r) { r.clickWithoutReading(line(0, 3)); r.click(line(1, 3)); }, 1},
      {[](MenuRig &r) { r.move({600, 466}).key(Common::kKeyReturn); }, 2},
      {[](MenuRig &r) { r.move(line(1, 3)).key(Common::kKeySpace); }, 1},
      {[](MenuRig &r) { r.click({5, 403}).click(5, 467).key(Common::kKeyReturn); r.click(line(1, 3)); }, 1},
      {[](MenuRig &r) { r.record(1).selectable = 0; r.click(line(1, 3)); r.click(line(2, 3)); }, 2},
      {[](MenuRig &r) { r.move(line(1, 3)).key(Common::kKeyEscape); }, kNoChoice},
      {[](MenuRig &r) { r.scene.redirect = 6; r.click(line(1, 3)); }, 1},
  };
  // clang-format on
  for (const auto &row : kCases) {
    MenuRig rig;
    row.play(rig);
    EXPECT_EQ(rig.choose(), row.expected) << "case " << &row - kCases;
    EXPECT_FALSE(rig.system.isMouseVisible());
  }
}

TEST(DialogueMenu, WrapsWholeWordsAndKeepsTenLines) {
  Common::String words;
  for (int i = 0; i < 22; ++i) words += " word";
  MenuRig rig({words, words, Common::String(120, 'x'), words, words, "Dropped"});
  rig.click(line(9, 10));
  EXPECT_EQ(rig.choose(), 4);

  const auto &lines = rig.scene.menu.lines;
  ASSERT_EQ(lines.size(), 10u);
  EXPECT_EQ(" " + lines[0].text + " " + lines[1].text, words);
  EXPECT_EQ(lines[4].text + lines[5].text, Common::String(120, 'x'));
  for (size_t i = 0; i < lines.size(); ++i) {
    EXPECT_LE(rig.engine.font().getStringWidth(lines[i].text), 614);
    EXPECT_EQ(lines[i].choice, i / 2);
    EXPECT_EQ(lines[i].firstOfChoice, i % 2 == 0);
  }
}

TEST(DialogueMenu, ARedirectDragsTheCursorToTheOtherLine) {
  MenuRig rig;
  rig.scene.redirect = 2;
  rig.click(line(0, 3)).wait(500).click(5, 100).key(Common::kKeyEscape);
  EXPECT_EQ(rig.choose(), 2);
  EXPECT_EQ(rig.system.getEventManager().getMousePos(), Common::Point(5, 456));
  EXPECT_EQ(rig.scene.menu.hoveredLine, 2);
  EXPECT_NEAR(rig.scene.millis, 400 + (456 - 404) * 40 + 1000, 30);
}

TEST(DialogueMenu, EndsWithAQuitOrALoad) {
  for (const Ending ending : kEndings) {
    for (const bool gliding : {false, true}) {
      MenuRig rig;
      rig.scene.redirect = 2;
      if (gliding) rig.click(line(0, 3));
      rig.script.wait(100);
      rig.end(ending);
      EXPECT_EQ(rig.choose(), kNoChoice);
      EXPECT_TRUE(rig.engine.shouldUnwind());
      EXPECT_LT(rig.scene.millis, 600u);
    }
  }
}

}  // namespace
}  // namespace Kestravel
