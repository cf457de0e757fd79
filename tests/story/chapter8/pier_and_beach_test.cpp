// The title card 8000, the pier 8010 with its quiz, and the beach 8020.
#include "interface/dialogue_menu.h"
#include "interface/style.h"
#include "tests/story/presentation_case.h"
#include "tests/story/story_case.h"

namespace Kestravel {
namespace {

using Common::Array;
using Common::String;
using DuzItem::kBeachSerumDose;

constexpr PresentationCase kCard = {8000, 8010, "RESOURCE.H00", "scene 8000", 4, 440 + 7000 + 440};
PRESENTATION_CASE(Scene8000, kCard);

// The flag and the inventory item have the same name, so these aliases keep them apart. In the
// beach cases the flag is 2 while the object is carried, 0 after it is put back and 1 after the
// cap has transformed it.
constexpr StoryFlag kCreature = StoryFlag::kBeachObject;
constexpr uint8 kCarriedCreature = DuzItem::kBeachObject, kCap = DuzItem::kAviatorCap;

// clang-format off
const StoryCase kPierCases[] = {
    {.name = "TalkAfterTheQuiz", .state = 8011, .given = {{kFishermanQuiz, 2}}, .handler = 301,
     .said = "98/1 99/1 98/7 99/10 98/8"},
    {.name = "TravelsFromChapter8", .state = 8011, .handler = 311, .then = {{kTravelOrigin, 8}},
     .leadsTo = kTravelScreenState},
};
// Spot 3 follows the flag: no item while the object is carried, item 3 when it is put back and
// item 4 when it is transformed. Spot 5 has item 5 while the dose lies there.
const StoryCase kBeachCases[] = {
    {.name = "TheBeachObjectIsTaken", .state = 8020, .handler = 304, .then = {{kCreature, 2}, with(kCarriedCreature)},
     .spots = {{3, 0}, {5, 0}}, .said = "4/0"},
    {.name = "NotAwayFromHereWithTheBeachObject", .state = 8020, .given = {{kCreature, 2}, with(kCarriedCreature)},
     .handler = 301, .said = "1/0"},
    {.name = "TheBeachObjectIsPutBack", .state = 8020, .given = {{kCreature, 2}, with(kCarriedCreature)},
     .handler = 311, .then = {{kCreature, 0}, without(kCarriedCreature)}, .spots = {{3, 3}}, .said = "1/1"},
    {.name = "TheAviatorCapTransformsTheBeachObject", .state = 8020,
     .given = {{kCreature, 2}, with(kCarriedCreature), with(kCap)}, .handler = 310,
     .then = {{kCreature, 1}, {kBeachDosePresent}, without(kCarriedCreature), without(kCap)}, .spots = {{3, 4}, {5, 5}},
     .said = "8/0 8/1 8/2"},
    {.name = "TakesTheDose", .state = 8020, .given = {{kCreature, 1}, {kBeachDosePresent}}, .handler = 308,
     .then = {{kBeachDosePresent, 0}, with(kBeachSerumDose)}, .spots = {{5, 0}}},
};
// clang-format on
STORY_CASES(Scene8010, kPierCases);
STORY_CASES(Scene8020, kBeachCases);

// Listens to a story until its menu opens. The right answer is the one ending that stands in its own place.
void answerRound(StoryGame &game, bool rightly) {
  // The steps queued below run after this function has returned, so they share ownership of the
  // list.
  const auto endings = std::make_shared<Array<String>>();
  game.script().until([&game, endings] {
    const Array<String> &rows = game.room().speech().primary.overlay().lines;
    // The last row counts as an ending once the overlay has more than one row. It is compared with
    // the previous ending because the same rows are seen at many polls.
    if (rows.size() > 1 && (endings->empty() || endings->back() != rows.back())) endings->push_back(rows.back());
    return !endings->empty() && game.room().dialogueMenuOnScreen();
  });
  game.script().call([&game, endings, rightly] {
    const auto &answers = game.room().dialogueMenuOnScreen()->lines;
    ASSERT_EQ(endings->size(), 9u);
    ASSERT_EQ(answers.size(), 8u);
    unsigned line = 0;
    while (line < answers.size() && (*endings)[line].starts_with(answers[line].text + '.') != rightly) ++line;
    const Common::Point point = Layout::dialogueLine(line, answers.size()).center();
    // The click is queued from inside a running step, since the line to click is known only when
    // the menu is open.
    game.script().click(point.x, point.y);
  });
}

TEST(Scene8010, TheQuizIsWonByThreeRightAnswersAndLostByOneWrongOne) {
  const struct {
    Array<bool> answers;
    int outcome;
    const char *lastLines;
  } quizzes[] = {{{true, true, true}, 2, "99/9 99/10 98/8"}, {{true, true, false}, 1, "99/6"}, {{false}, 1, "99/6"}};
  for (const auto &quiz : quizzes) {
    StoryGame game(8011);
    game.arrive();
    game.act(301);
    // A wrong answer in the third round must still lose, so two right ones earn nothing by
    // themselves.
    for (bool rightly : quiz.answers) answerRound(game, rightly);
    game.watch();
    game.visit();
    EXPECT_EQ(game.state().flag(kFishermanQuiz), quiz.outcome);
    EXPECT_TRUE(game.said.ends_with(quiz.lastLines)) << game.said;
    EXPECT_LT(game.frame(0), 16) << "he has turned back";
  }
}

TEST(Scene8010, EscapeDropsTheStoryAndThenGivesUp) {
  StoryGame game(8011);
  game.arrive();
  game.act(301).until([&] { return game.room().speech().primary.overlay().lines.size() > 1; });
  // The menu has to open within 50, far sooner than the story would end by itself. The second
  // Escape then closes the menu without an answer, which sets the same outcome 1 as a wrong one.
  game.script().key(Common::kKeyEscape).until([&] { return game.room().dialogueMenuOnScreen(); }, 50);
  game.script().key(Common::kKeyEscape);
  game.watch();
  game.visit();
  EXPECT_EQ(game.said, "98/9");
  EXPECT_EQ(game.state().flag(kFishermanQuiz), 1);
}

TEST(Scene8010, TheQuizEndsWhenAGameIsLoaded) {
  StoryGame game(8010);
  game.save();
  // The game is loaded while the menu is still waiting for an answer.
  game.act(301).until([&] { return game.room().dialogueMenuOnScreen(); });
  game.loadAndCompare();
  game.boot();
}

TEST(Scene8010, ALineOfTheStoryLastsAsItsVoicesDoOrIsLeftToBeRead) {
  // Two voices of 250 ms make 500 ms. With four zeros there is nothing to hear, and the two rows
  // stay for 2200 ms.
  for (const auto &[voices, millis] : {std::pair{Array<uint16>{1, 0, 2, 0}, 2 * 250u}, {{0, 0, 0, 0}, 2 * 1100u}}) {
    StoryGame game(8011);
    game.arrive();
    game.visit();
    const uint32 start = game.system().millis();
    SpeechSlot &slot = game.room().speech().primary;
    slot.start(ComposedLine{"One\nTwo", voices}, {});
    EXPECT_EQ(slot.overlay().lines, Array<String>({"One", "Two"}));
    // The slot is advanced by hand in the same steps of 10 ms as the clock. Both expected times
    // are multiples of 10, so they can be compared exactly.
    for (; slot.active(); slot.advance(10)) game.system().delay(10);
    EXPECT_EQ(game.system().millis() - start, millis);
  }
}

}  // namespace
}  // namespace Kestravel
