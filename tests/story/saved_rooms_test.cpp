// Saving and loading from the host's menu in the real rooms, under the engine's own run().
#include <gtest/gtest.h>

#include "tests/support/sample_first_game.h"
#include "tests/support/sample_room.h"
#include "tests/support/story_player.h"

namespace Kestravel {
namespace {

constexpr int kSlot = 1;

struct SavingGame : FirstGame {
  explicit SavingGame(uint16 bootParam) { config().setForThisRun("boot_param", std::to_string(bootParam)); }

  PlayableScene &room() { return *player.room(); }

  HostScript &walk() {
    script().call([this] {
      const bool onTheLeft = room().actorPose().x - room().viewportXOffset() < 320;
      script().click(onTheLeft ? 480 : 160, SampleRoom::kWalkRow);
    });
    return player.untilTurn();
  }

  HostScript &save() {
    player.untilTurn().call([this] { room().setFlag(kJosephGreetingDone); });  // as a load assumes indoors
    return script().key(Common::kKeyF5).answer({GUI::Answer::kSave, kSlot}).call([this] {
      saved = std::make_unique<GameplayState>(state());
      pose = room().actorPose();
      view = room().viewportXOffset();
    });
  }

  // The first turn in the loaded game must find everything as it was saved.
  HostScript &loadAndCompare() {
    script().key(Common::kKeyF5).answer({GUI::Answer::kLoad, kSlot});
    script().until([this] { return !engine().isSceneRestartRequested(); });
    return untilIdle().call([this] {
      EXPECT_EQ(room().actorPose(), pose);
      EXPECT_EQ(room().viewportXOffset(), view);
      EXPECT_EQ(room().dialogueMenuOnScreen(), nullptr);
      for (StoryFlag unsaved : {kInventoryTablesLoaded, kInventoryChanged})
        saved->flag(unsaved) = state().flag(unsaved);
      EXPECT_EQ(state().storyBytes, saved->storyBytes);
      EXPECT_TRUE(state() == *saved);
    });
  }

  void playToTheEnd() {
    script().quit();
    EXPECT_EQ(run().code, Common::Error::kNoError);
    EXPECT_TRUE(script().finished());
  }

  StoryPlayer player{*this};
  std::unique_ptr<GameplayState> saved;
  SceneActorPose pose;
  uint16 view = 0;
};

Common::Array<uint16> roomsWithActions() {
  Common::Array<uint16> rooms;
  for (const SceneDefinition &row : sceneDefinitions()) {
    const std::optional<PlayableSceneConfig> config = FirstSample::playableConfig(row.firstState);
    if (config && !config->actions.empty()) rooms.push_back(row.firstState);
  }
  return rooms;
}

class SavedRoom : public testing::TestWithParam<uint16> {};

TEST_P(SavedRoom, ComesBackAsItWasAndGoesOn) {
  SavingGame game(GetParam());
  game.script().skipping(true);
  game.untilIdle().skipping(false);
  game.walk();
  game.save();

  SceneActorPose afterNextWalk;
  game.walk().call([&] {
    afterNextWalk = game.room().actorPose();
    game.room().addInventoryItem(kLastInventoryItem);
    game.state().flag(kTravelOpen) ^= 1;
  });
  game.loadAndCompare();
  game.walk().call([&] { EXPECT_EQ(game.room().actorPose(), afterNextWalk); });
  game.playToTheEnd();
}

INSTANTIATE_TEST_SUITE_P(, SavedRoom, testing::ValuesIn(roomsWithActions()), testing::PrintToStringParamName());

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
      {"the dog's clip", 7010, ZuzItem::kBone, kGardenOverlayMode, "do 307", closeUp, "got 11\n do 307\n lost 11"},
      {"Zuz at the door", 7060, ZuzItem::kKey, kNoFlag, "do 314", overlay, "enter 7060\n do 314\n enter 7070"},
  };
  for (const auto &c : cases) {
    SCOPED_TRACE(c.name);
    SavingGame game(c.room);
    game.untilIdle().call([&] {
      game.room().addInventoryItem(c.item);
      if (c.flag) game.room().setFlag(c.flag);
    });
    game.save();

    game.player.follow(c.action).until([&] { return c.moment(game.room()); });
    game.script().key(Common::kKeyF5).answer({GUI::Answer::kSave, kSlot}).answer({}).call([&] {
      EXPECT_EQ(game.system().messages.size(), 1u);
      EXPECT_TRUE(c.moment(game.room()));
    });
    game.loadAndCompare();
    game.player.follow(c.afterwards);
    game.playToTheEnd();
  }
}

}  // namespace
}  // namespace Kestravel
