// Saving and loading while a script of the chapter runs.
#include "tests/story/story_game.h"

namespace Kestravel {
namespace {

// Each case stops inside a running script at a moment that its predicate recognises, tries to save
// there, then loads the save made before the action.
TEST(SavedStory, InsideAScriptSavingIsRefusedAndALoadLeavesNothingOfItBehind) {
  using Moment = bool (*)(PlayableScene &);
  const Moment menu = [](PlayableScene &room) { return room.dialogueMenuOnScreen() != nullptr; };
  const Moment reply = [](PlayableScene &room) { return room.isPrimarySpeaking(); };
  const Moment overlay = [](PlayableScene &room) { return room.actorReplaced(); };
  const Moment closeUp = [](PlayableScene &room) { return room.viewportXOffset() == 0 && room.actorReplaced(); };
  const struct {
    const char *name;
    uint16 room;
    uint8 item;  // held from the start
    StoryFlag flag;
    const char *action;
    Moment moment;
    const char *afterwards;
  } cases[] = {
      {"Vavizuzu's menu", 7010, ZuzItem::kJoinedFinds, kNoFlag, "do 304", menu, "do 304\n answer 2\n got 9"},
      {"the attendant's reply", 7050, 0, kNoFlag, "do 303", reply, "do 303\n answer 3\n do 311\n got 16"},
      {"the dog's clip", 7010, ZuzItem::kBone, kDogInGarden, "do 307", closeUp, "got 11\n do 307\n lost 11"},
      {"Zuz at the door", 7060, ZuzItem::kKey, kNoFlag, "do 314", overlay, "enter 7060\n do 314\n enter 7070"},
  };
  for (const auto &c : cases) {
    SCOPED_TRACE(c.name);
    StoryGame game(c.room);
    game.untilIdle().call([&] {
      game.room().addInventoryItem(c.item);
      if (c.flag) game.room().setFlag(c.flag);
    });
    game.save();

    game.player.follow(c.action).until([&] { return c.moment(game.room()); });
    // The attempt must bring up exactly one message, and the moment must still hold afterwards: a
    // refusal may not break off the script.
    game.script().key(Common::kKeyF5).answer({GUI::Answer::kSave, StoryGame::kSaveSlot}).answer({}).call([&] {
      EXPECT_EQ(game.system().messages.size(), 1u);
      EXPECT_TRUE(c.moment(game.room()));
    });
    game.loadAndCompare();
    // Repeats the action from the start. This only works if the load has dropped the interrupted
    // script and given back what it had used up, such as the bone of the dog's case.
    game.player.follow(c.afterwards);
    game.boot();
  }
}

}  // namespace
}  // namespace Kestravel
