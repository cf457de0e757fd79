/*
 * Registers two tests for each row of a story table, one watched and one with Escape, and plays
 * the row's case in a game of its own. The script is queued first: arrival, the stage, the action
 * and the menu picks. After playing, the state is compared with a copy taken before the action,
 * along with the spots, pose and lines that the row names.
 */
#include "tests/story/story_case.h"

#include <sstream>

#include "tests/story/story_game.h"

namespace Kestravel {
namespace {

// Leaves out the variants of the lines that are expected without one.
Common::String asExpected(const Common::String &said, const char *expected) {
  std::istringstream saidWords(said), expectedWords(expected);
  Common::String text;
  for (Common::String word, wanted; saidWords >> word;) {
    expectedWords >> wanted;
    // A wanted "s45" looks for "s45/", so a said "s45/2" is written back as "s45"; a star at the
    // end works alike, and other words stay as said. Words beyond the expected ones are kept too
    // and make the comparison fail.
    const Common::String start = wanted.ends_with('*') ? wanted.substr(0, wanted.size() - 1) : wanted + '/';
    text += (text.empty() ? "" : " ") + (word.starts_with(start) ? wanted : word);
  }
  return text;
}

class StoryCaseTest : public testing::Test {
public:
  StoryCaseTest(const StoryCase &row, bool escapes) : _row(row), _game(row.state, row.edition) {
    _game.escapes = escapes;
  }

  void TestBody() override;

private:
  void setTheStage();
  void expectOutcome();

  const StoryCase &_row;
  StoryGame _game;
  std::optional<GameplayState> _before;
};

void StoryCaseTest::TestBody() {
  _game.prepare();
  _game.given(_row.given);
  // For an arrival the copy is taken before the entry, so what the entry does counts. Otherwise
  // setTheStage() takes it once the actor has arrived, and the entry's changes are left out.
  if (_row.handler == kArrival) {
    _before = _game.state();
  } else {
    _game.arrive().call([this] { setTheStage(); });
    _game.act(_row.handler, _row.clicked, _row.used);
  }
  _game.watch(_row.picks);
  _game.stop();
  ASSERT_TRUE(_game.play());
  ASSERT_TRUE(_before) << "the room was left before the action";
  expectOutcome();
}

void StoryCaseTest::setTheStage() {
  // establish() passes over music, as it belongs to the room and not to the state, so it is
  // started here.
  for (const Fact &fact : _row.given)
    if (fact.kind == Fact::kMusic) _game.room().ambience().playMusic(fact.value);
  if (_row.from) _game.room().setActiveActorPose(*_row.from);
  _before = _game.state();
}

void StoryCaseTest::expectOutcome() {
  expectStory(*_before, _row.then, _game.state());
  EXPECT_EQ(_game.state().mainFlowState, _row.leadsTo ? _row.leadsTo : _row.state);
  EXPECT_EQ(_game.picked, _row.picks.size());
  for (const auto &[spot, item] : _row.spots) EXPECT_EQ(_game.itemOn(spot), int(item)) << "on spot " << int(spot);
  if (_row.pose) {
    const auto parts = [](SceneActorPose pose) { return std::array<int, 3>{pose.x, pose.y, pose.facing}; };
    EXPECT_EQ(parts(_game.room().actorPose()), parts(*_row.pose));
  }
  if (_row.said && !_game.escapes) {
    EXPECT_EQ(asExpected(_game.said, _row.said), _row.said);
  }
}

}  // namespace

bool registerStoryCases(const char *suite, std::span<const StoryCase> rows, const char *file, int line) {
  for (const StoryCase &row : rows) {
    for (bool escapes : {false, true}) {
      const Common::String name = Common::format("%s/%s", row.name, escapes ? "Escaped" : "Watched");
      // The row is held by reference until the test runs, so the table must outlive the
      // registration. GoogleTest deletes the test it gets.
      testing::RegisterTest(suite, name.c_str(), nullptr, nullptr, file, line,
                            [&row, escapes]() -> testing::Test * { return new StoryCaseTest(row, escapes); });
    }
  }
  return true;
}

}  // namespace Kestravel
