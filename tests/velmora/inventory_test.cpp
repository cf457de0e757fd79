/*
 * Checks the rules for combining and examining items, and the bookkeeping of what is carried,
 * selected and new. Tests set up `story` first and then have the inventory read it, so a change
 * made directly to `story` must come before that call. A table drives the rules: each row is
 * played on a fresh state, and the result is compared with a copy to which only the expected
 * change was made. The later tests cover the order of items, the selection, names and icons, and
 * the answers given when no rule applies.
 */
#include <set>

#include "tests/velmora/services.h"

namespace Kestravel::Velmora {
namespace {

using Items = Common::Array<uint8>;
using Edit = void (*)(VelmoraSaveState &);

constexpr InventoryReply kRefused{.action = InventoryReply::kRefusalAction};
constexpr InventoryReply kDone{18};

struct VelmoraInventoryTest : testing::Test, Services {
  // Replaces the whole story, so nothing is left from an earlier row. The chapter is set only
  // through its start room. The edit has to run before restoreState(), because it may add items or
  // flags that the inventory must find.
  void carry(uint8 chapter, const Items &items, Edit edit = nullptr) {
    story = {.room = kVelmoraChapters[chapter].startRoom, .items = items};
    if (edit) edit(story);
    inventory.restoreState();
  }
  Items carried() const { return {inventory.items().begin(), inventory.items().end()}; }
};

// Writes the state as a saved game would, so two states can be compared without naming their
// fields. The copy is needed because sync() is not const.
Bytes bytesOf(VelmoraSaveState state) {
  Common::WriteStream stream;
  Common::Serializer serializer(stream);
  state.sync(serializer);
  return stream.bytes();
}

// `before` prepares the state and `change` is applied to the expected copy; either may be null.
// `after` lists the items in their exact order.
struct RuleCase {
  uint8 chapter, first, second;  // second 0: examine
  Edit before, change;           // everything else must stay as it was
  Items after;
  InventoryReply reply = kDone;
};

// clang-format off
#define SET(statements) [](VelmoraSaveState &s) { statements; }
// Reading a row: 15 and 18 in chapter 1 leave {18, 9}, so 15 is used up and 9 joins at the end,
// with no flag changed. Rows for the same pair show what a rule depends on: 29 with 32 works only
// when both `partExplained` and `stage0Advice` are set, and either one alone is refused. The edits
// capture nothing, which lets them convert to plain function pointers.
const RuleCase kRuleCases[] = {
    {1, 12, 17, nullptr, SET(s.hospitalItems.headWig = 1), {17}},
    {1, 11, 16, nullptr, SET(s.hospitalItems.chartWritten = 1), {11, 16}},
    {1, 15, 18, nullptr, nullptr, {18, 9}},
    {1, 19, 0, SET(s.hospital.visitSeen = 1; s.items.push_back(8)), SET(s.hospital.clueSolved = 1), {19, 8}, {68}},
    {1, 19, 0, SET(s.hospital.visitSeen = 1), nullptr, {19}, {68}},
    {1, 19, 0, SET(s.items.push_back(8)), nullptr, {19, 8}, {68}},
    {2, 5, 6, SET(s.museumItems.chamberStage = 2), SET(s.museumItems.chamberStage = 3), {5, 6}},
    {2, 5, 6, SET(s.museumItems.chamberStage = 4), nullptr, {5, 6}, kRefused},
    {2, 9, 11, nullptr, nullptr, {9, 12}},
    {2, 14, 19, nullptr, SET(s.museumItems.offerReady = 1; s.museumItems.bowlState = 2), {14, 19}},
    {2, 6, 18, nullptr, SET(s.museumItems.partInTankTool = 1), {18}, {116, 0}},
    {2, 6, 18, SET(s.museumItems.partTreated = 1), nullptr, {6, 18}, {116, 2}},
    {2, 12, 17, nullptr, nullptr, {12, 17}, kRefused},  // a rule of another chapter
    {3, 1, 3, nullptr, SET(s.desertItems.clothState = 1), {1, 3}},
    {3, 1, 3, SET(s.desertItems.clothState = 2), nullptr, {1, 3}, kRefused},
    {3, 10, 15, nullptr, SET(s.desertItems.lipstickUsed = 1; s.desertItems.giftStage = 1), {10, 15}},
    {3, 10, 15, SET(s.desertItems.giftStage = 2), nullptr, {10, 15}, kRefused},
    {3, 11, 15, SET(s.desertItems.giftStage = 1), SET(s.desertItems.secondLipstickUsed = 1; s.desertItems.giftStage = 2), {11, 15}},
    {3, 11, 15, nullptr, nullptr, {11, 15}, kRefused},
    {3, 14, 16, nullptr, SET(s.desertItems.greaseToolStage = 1), {14, 16}},
    {3, 14, 16, SET(s.desertItems.greaseToolStage = 2), nullptr, {14, 16}, kRefused},
    {3, 14, 18, SET(s.desertItems.greaseToolStage = 1), SET(s.desertItems.greaseToolStage = 2), {14, 18}},
    {3, 14, 18, nullptr, nullptr, {14, 18}, kRefused},
    {3, 4, 6, nullptr, SET(s.desertItems.helmetState = 1), {4, 6}},
    {3, 4, 6, SET(s.desertItems.helmetState = 3), nullptr, {4, 6}, kRefused},
    {3, 6, 24, SET(s.desertItems.helmetState = 1), SET(s.desertItems.helmetState = 2), {6}},
    {3, 6, 24, nullptr, nullptr, {6, 24}, kRefused},
    {3, 7, 8, nullptr, nullptr, {7, 8, 17}},
    {4, 11, 31, nullptr, SET(s.townItems.item11State = 2), {11, 31}},
    {4, 29, 32, SET(s.town.partExplained = s.town.stage0Advice = 1), SET(s.townItems.item29Stage = 1), {29, 32}},
    {4, 29, 32, SET(s.town.partExplained = 1), nullptr, {29, 32}, kRefused},
    {4, 29, 32, SET(s.town.stage0Advice = 1), nullptr, {29, 32}, kRefused},
    {4, 29, 32, SET(s.town.partExplained = s.town.stage0Advice = 1; s.townItems.item29Stage = 2), nullptr, {29, 32}, kRefused},
    {4, 4, 29, SET(s.townItems.item29Stage = s.town.stage1Advice = 1), SET(s.townItems.item29Stage = 2), {29}},
    {4, 4, 29, SET(s.townItems.item29Stage = 1), nullptr, {4, 29}, kRefused},
    {4, 4, 29, SET(s.town.stage1Advice = 1), nullptr, {4, 29}, kRefused},
    {4, 12, 24, SET(s.townItems.item24Worked = 1), SET(s.townItems.item24Worked = 2), {24}},
    {4, 12, 24, nullptr, nullptr, {12, 24}, kRefused},
    {4, 8, 27, nullptr, nullptr, {28}},
    {5, 14, 15, nullptr, SET(s.hopiItems.boneBundleMade = 1), {15}},
    {5, 5, 10, nullptr, nullptr, {5, 13}},
    {6, 19, 20, nullptr, SET(s.finaleItems.item19And20Tried = 1), {19, 20}, {313, 0}},
    {6, 19, 20, SET(s.finaleItems.item19State = 1), SET(s.finaleItems.item19State = 2; s.finaleItems.item20Done = 1), {19, 20, 10}},
    {6, 19, 20, SET(s.finaleItems.item19State = 2), nullptr, {19, 20}, kRefused},
    {6, 19, 0, nullptr, nullptr, {19}, {310, 0}},
    {6, 19, 0, SET(s.finaleItems.item19And20Tried = 1), nullptr, {19}, {310, 1}},
    {6, 19, 0, SET(s.finaleItems.item19State = s.finaleItems.item19And20Tried = 1), nullptr, {19}, {310, 2}},
};
// clang-format on

TEST_F(VelmoraInventoryTest, RulesChangeWhatTheyShouldAndNothingElse) {
  for (const RuleCase &c : kRuleCases) {
    // Both orders of a pair must give the same result. Rows that examine a single item simply run
    // twice.
    for (const bool swapped : {false, true}) {
      SCOPED_TRACE(Common::format("row %td: chapter %u, %u + %u", &c - kRuleCases, c.chapter, c.first, c.second));
      carry(c.chapter, c.second ? Items{c.first, c.second} : Items{c.first}, c.before);
      // Taken after `before` has been applied, so only `change` and the item list may differ from
      // here on.
      VelmoraSaveState expected = story;
      if (c.change) c.change(expected);
      expected.items = c.after;

      InventoryReply reply = !c.second ? inventory.examine(c.first)
                             : swapped ? inventory.combine(c.second, c.first)
                                       : inventory.combine(c.first, c.second);
      if (reply.cue == kDone.cue && reply.line <= 2) reply.line = 0;
      EXPECT_EQ(reply, c.reply);
      EXPECT_EQ(story.items, c.after);
      // Catches a changed field that the row does not mention, as far as it is saved.
      EXPECT_TRUE(bytesOf(story) == bytesOf(expected));
    }
  }
}

TEST_F(VelmoraInventoryTest, KeepsOrderSelectionAndNewMark) {
  inventory.startChapter(1);
  EXPECT_EQ(carried(), (Items{1, 2, 3, 4}));
  // The items a chapter starts with are not marked as new.
  EXPECT_EQ(inventory.takeNewItem(), 0);
  // 0 is no item and 2 is already carried; 20 is refused although it is not carried.
  for (const uint8 refused : {0, 2, 20}) EXPECT_FALSE(inventory.add(refused));

  EXPECT_TRUE(inventory.add(19));
  EXPECT_TRUE(inventory.add(7));
  // Only the latest item bears the mark, so 19 is never reported, and reading the mark clears it.
  EXPECT_EQ(inventory.takeNewItem(), 7);
  EXPECT_EQ(inventory.takeNewItem(), 0);

  inventory.select(8);
  EXPECT_EQ(inventory.selected(), 0);
  inventory.add(8);
  inventory.select(8);
  // Taking out 2 moves 8 one place forward. The selection must follow the item, not its position.
  inventory.remove(2);
  EXPECT_EQ(inventory.selected(), 8);
  inventory.remove(8);
  EXPECT_EQ(inventory.selected(), 0);
  // 8 was added last and never reported as new; removing it takes the mark away too.
  EXPECT_EQ(inventory.takeNewItem(), 0);
  EXPECT_EQ(carried(), (Items{1, 3, 4, 19, 7}));
}

TEST_F(VelmoraInventoryTest, OnlyACombinationThatWorksPutsTheItemBack) {
  // 11 with 12 has no rule and leaves 11 in hand; 11 with 16 has one and clears the selection.
  carry(1, {11, 12, 16});
  inventory.select(11);
  inventory.combine(11, 12);
  EXPECT_EQ(inventory.selected(), 11);
  inventory.combine(11, 16);
  EXPECT_EQ(inventory.selected(), 0);
}

TEST_F(VelmoraInventoryTest, ChangedItemsTakeOtherNamesAndIcons) {
  // Item numbers are reused from chapter to chapter: 17 turns into a head with a wig in chapter 1,
  // while the same flag leaves the key of chapter 2 alone. Most changed items keep their icon, but
  // 15 in chapter 5 moves to icon 17.
  const struct {
    uint8 chapter, item;
    Edit change;
    const char *name;
    uint8 icon;
  } cases[] = {
      {1, 13, SET(s.hospitalItems.water = 1), "full glass", 13},
      {1, 13, SET(s.hospitalItems.water = 2), "glass", 13},
      {1, 16, SET(s.hospitalItems.chartWritten = 1), "fake chart", 16},
      {1, 17, SET(s.hospitalItems.headWig = 1), "head with a wig", 17},
      {2, 17, SET(s.hospitalItems.headWig = 1), "key", 17},
      {3, 1, SET(s.desertItems.clothState = 1), "wet cloth", 1},
      {3, 1, SET(s.desertItems.clothState = 2), "dirty cloth", 1},
      {5, 15, SET(s.hopiItems.boneBundleMade = 1), "bundle of bones", 17},
      {6, 19, SET(s.finaleItems.item19State = 1), "treated find", 22},
      {6, 20, SET(s.finaleItems.item20Done = 1), "empty seed holder", 23},
  };
  for (const auto &c : cases) {
    carry(c.chapter, {c.item}, c.change);
    EXPECT_EQ(Common::toUtf8(inventory.name(c.item)), c.name);
    EXPECT_EQ(inventory.icon(c.item), c.icon) << c.name;
    // Icons are counted from 0, so a number equal to the count would already be outside.
    EXPECT_LT(c.icon, inventory.iconCount()) << c.name;
  }
}

TEST_F(VelmoraInventoryTest, AnswersWithoutARule) {
  carry(4, {1, 2});
  EXPECT_EQ(inventory.examine(1).cue, 14);

  story.gameType = VelmoraGameType::kShackDemo;
  inventory.startChapter(3);
  // In the shack demo a pair without a rule gets cue 1 instead of the refusal; the rule for 1 and
  // 3 still works.
  EXPECT_EQ(inventory.combine(1, 2), InventoryReply{1});
  EXPECT_EQ(inventory.combine(1, 3).cue, kDone.cue);

  Common::RandomSource random("test");
  std::set<uint16> cues;
  // Enough draws for each of the seven cues to turn up, so the set shows both that none is missing
  // and that no other occurs. Only cue 20 brings a follow-up.
  for (int i = 0; i < 300; ++i) {
    const InventoryReply reply = inventory.randomReply(random);
    cues.insert(reply.cue);
    EXPECT_EQ(reply.followUp != InventoryReply::kNoFollowUp, reply.cue == 20);
  }
  EXPECT_EQ(cues, (std::set<uint16>{1, 2, 4, 14, 20, 25, 26}));
}

}  // namespace
}  // namespace Kestravel::Velmora
