/*
 * Runs givePartReward() in a table room for a handful of cases and checks the lines, the item
 * handed over, and the flag, count and pose left behind. The everyPass hook collects the lines and
 * the frame after them while the scene runs. Two cases give a part; the other two refuse, which
 * must leave flag, count and pose as they were.
 */
#include "scene/part_reward.h"

#include "tests/scene/table_room.h"
#include "tests/support/screen_probe.h"

namespace Kestravel {
namespace {

constexpr uint8 kBoxChunk = 8;
constexpr SceneLayerSpec kLayers[] = {partRewardLayer(SceneAnimationStratum::kForeground, kBoxChunk)};
constexpr Speaker kSpeakers[] = {partRewardSpeaker({400, 200}, 0, 125)};
constexpr SceneActorPose kWithPart = {450, 400, kDown};

TEST(PartReward, EachRoomGivesTheNextPartOnce) {
  const struct {
    uint8 partsBefore;
    bool givenHere, brisk;
    uint8 item;
    Texts said;
    uint8 frameAfterLine;
  } kCases[] = {
      {0, false, false, DuzItem::kFirstBodyPart, {"Line 22/0", "Line 22/1"}, 13},
      {2, false, true, DuzItem::kThirdBodyPart, {"Line 22/4", "Line 22/5"}, 14},
      {1, true, false, 0, {"Line 102/0"}, 25},
      {3, false, true, 0, {"Line 102/0"}, 26},
  };
  for (const auto &c : kCases) {
    SCOPED_TRACE(&c - kCases);
    FirstGame game;
    game.data().setChunk(TableRoom::kArchive, kBoxChunk, ScreenProbe::countingStrip(19, {}));
    PlayableSceneConfig config = TableRoom::plain();
    config.character = Character::kDuz;
    config.layers = kLayers;
    config.speakers = kSpeakers;
    TableRoom room(game, config);
    ASSERT_TRUE(room.load());
    room.setFlag(kPartRewardCopy, c.partsBefore);
    room.setFlag(kTreasureTaken, c.givenHere);

    std::optional<uint8> frameAfterLine;
    room.everyPass = [&] {
      // The layer stands in for the actor, so exactly one of the two shows at a time.
      EXPECT_EQ(room.actor().hidden, room.layers().layerVisible(0));
      // Taken on the first pass after the line; said must be filled, or the silence before the
      // speech would count.
      if (!room.isPrimarySpeaking() && !room.said.empty() && !frameAfterLine)
        frameAfterLine = room.layers().layerFrame(0);
      if (room.isPrimarySpeaking() && room.said.empty()) room.said = room.speech().primary.overlay().lines;
    };
    const PartReward reward = {.given = kTreasureTaken, .after = kWithPart, .walks = c.brisk, .brisk = c.brisk};
    EXPECT_EQ(givePartReward(room, reward), c.item != 0);

    EXPECT_EQ(room.said, c.said);
    EXPECT_EQ(frameAfterLine, c.frameAfterLine);
    for (uint8 part : kFrankensteinPartItems) EXPECT_EQ(room.hasInventoryItem(part), part == c.item);
    EXPECT_EQ(game.state().frankensteinPartRewardIndex(), c.partsBefore + (c.item != 0));
    EXPECT_EQ(room.flag(kTreasureTaken), c.givenHere || c.item);
    EXPECT_EQ(room.actorPose(), c.item ? kWithPart : config.startPose);
    EXPECT_FALSE(room.actor().hidden);
  }
}

}  // namespace
}  // namespace Kestravel
