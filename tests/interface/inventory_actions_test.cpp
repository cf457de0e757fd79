/*
 * Checks what a verb on one or two carried items does to the inventory, the story flags and the
 * scene's log. A test prepares the game state with reset() and sends a click through act(), which
 * resolves it first and dispatches it only if it turned out to be an action. Numbers that the
 * dispatcher does not take appear in the log as "scene" entries, so one log shows both what the
 * interface did and what it left to the room. The table tests compare single outcomes, and the
 * last one repeats the rules until no new item turns up.
 */
#include "interface/inventory_actions.h"

#include <set>

#include "core/items.h"
#include "interface/inventory_rules.h"
#include "tests/interface/interface_rig.h"

namespace Kestravel {
namespace {

namespace Duz = DuzItem;
namespace Zuz = ZuzItem;

using Items = std::set<int>;
using Flags = std::map<StoryFlag, int>;

// kChanged is the whole log of a rule that alters items or flags and has nothing else to show or
// say. kRefused is the spoken refusal, text 218 in variant 1.
const Log kChanged = {"sound 1"}, kRefused = {"say 218/1"};

struct ActionRig : InterfaceRig {
  // The order matters: state.reset() comes first because it would wipe the rest, flags follow the
  // items so that a test's own value has the last word, and the log is cleared at the end so that
  // it holds only what act() causes.
  void reset(uint8 owner, const Items &items, const Flags &flags = {}) {
    state.reset();
    state.mainFlowState = 3010;
    state.activeCharacter = owner;
    for (const int item : items) state.addInventoryItem(owner, item);
    for (const auto &[flag, value] : flags) state.flag(flag) = value;
    scene.log.clear();
  }

  // The parameter first is the other item of a pair, 0 for none. A click has three outcomes here:
  // it asks for a partner and logs "with what?", it does nothing and logs nothing, or it acts and
  // is dispatched.
  void act(Verb verb, uint8 item, uint8 first = 0) {
    const InventoryClick click = resolveInventoryClick(state, verb, item, first);
    if (click.kind == InventoryClick::kAsksForPartner) scene.log.push_back("with what?");
    if (click.kind != InventoryClick::kActs) return;
    // A false result means that the dispatcher did not deal with the number itself, so it is
    // logged as the room's business.
    if (!dispatchInventoryAction(engine, scene, {.owner = state.activeCharacter, .handler = click.handler}, click.rule))
      scene.log.push_back(Common::format("scene %u", click.handler));
  }

  Items held() const {
    const Inventory &inventory = state.inventories[state.activeCharacter];
    // The bag's items start at slot 1, so a count of 2 reads slots 1 and 2, and a count of 0 gives
    // an empty set. The set drops order and duplicates, so tests compare only which items are
    // held.
    return {&inventory.slots[1], &inventory.slots[1] + inventory.count};
  }
};

// Each row is one click with the state before and after it. Using the cord with the rope, for
// example, must leave only the long rope and log kChanged, while giving the one to the other must
// leave both and log nothing at all. The multi-tool rows show that its flag matters: the wire is
// refused at 5 and accepted at 7, and closing turns 9 into 10 but is refused at 2.
TEST(InventoryRules, ChangeItemsAndFlags) {
  // clang-format off
  const struct {
    Verb verb;
    // A with of 0 means that the verb is tried on a single item. It is still passed to reset(),
    // and the expected sets contain no 0, so adding item 0 must leave no trace.
    uint8 item, with;
    Flags before;
    Items after;
    // Only the flags named here are compared; a change to another flag goes unnoticed by that row.
    Flags flags;
    Log log;
    // Stands last with a default, so that rows for Duz can leave it out.
    uint8 owner = kOwnerDuz;
  } kCases[] = {
      {kOpen, Duz::kSuitcase, 0, {}, {Duz::kSuitcase, Duz::kCotton, Duz::kSuitcaseItem3, 4, Duz::kRevivalTool, 6, 7, Duz::kDoseContainer, Duz::kRevealingTool, Duz::kSuitcaseItem16, Duz::kFirstCeremonyObject, 19, 20, Duz::kSlimmingTreatment, 102, 103, 104}, {{kSuitcaseOpened, 1}}, kChanged},
      {kOpen, Duz::kSuitcase, 0, {{kSuitcaseOpened, 1}}, {Duz::kSuitcase}, {}, kRefused},
      {kOpen, Duz::kWallet, 0, {}, {Duz::kWallet, Duz::kMoney}, {{kMoneyFound, 1}}, kChanged},
      {kOpen, Duz::kWallet, 0, {{kMoneyFound, 1}}, {Duz::kWallet}, {}, kRefused},
      {kOpen, Duz::kPackage, 0, {}, {Duz::kPackage}, {{kTravelOpen, 1}}, {"tape", "sound 1"}},
      {kUse, Duz::kPackage, Duz::kRecorder, {}, {Duz::kPackage, Duz::kRecorder}, {{kTravelOpen, 1}}, {"tape", "sound 1"}},
      {kOpen, Duz::kPackage, 0, {{kTravelOpen, 1}}, {Duz::kPackage}, {{kTravelOpen, 1}}, {"tape"}},
      {kOpen, Duz::kDiary, 0, {}, {Duz::kDiary}, {{kDiaryRead, 1}}, {"still 1", "sound 1"}},
      {kLook, Duz::kPocketPaper, 0, {}, {Duz::kPocketPaper}, {}, {"still 0"}},
      {kLook, Duz::kBook, 0, {}, {Duz::kBook}, {}, {"still 2"}},
      {kLook, Duz::kFlyer, 0, {}, {Duz::kFlyer}, {}, {"still 3"}},
      {kLook, Duz::kEnvelope, 0, {}, {Duz::kEnvelope}, {}, {"still 4"}},
      {kLook, Duz::kTravelMap, 0, {}, {Duz::kTravelMap}, {}, {"map"}},
      {kUse, Duz::kLamp, Duz::kBottle, {}, {Duz::kLamp}, {{kLampFilled, 1}}, kChanged},
      {kUse, Duz::kCord, Duz::kRope, {}, {Duz::kLongRope}, {}, kChanged},
      {kGive, Duz::kCord, Duz::kRope, {}, {Duz::kCord, Duz::kRope}, {}, {}},
      {kUse, Duz::kRope, 0, {}, {Duz::kRope}, {}, {"with what?"}},
      {kUse, Duz::kRock, Duz::kSteak, {{kTigerFed, 1}}, {Duz::kTigerBait}, {}, kChanged},
      {kUse, Duz::kRock, Duz::kSteak, {}, {Duz::kRock, Duz::kSteak}, {}, kRefused},
      {kUse, Duz::kAviatorCap, Duz::kBeachObject, {}, {Duz::kAviatorCap, Duz::kBeachObject}, {}, kRefused},
      {kOpen, Duz::kFullPillbox, 0, {{kPillsInBox, 1}}, {Duz::kPills, Duz::kPillbox}, {{kPillsInBox, 0}}, kChanged},
      {kUse, Duz::kPills, Duz::kPillbox, {}, {Duz::kFullPillbox}, {{kPillsInBox, 1}}, kChanged},
      {kUse, Duz::kPills, Duz::kMagneticPillbox, {}, {Duz::kMagneticPillbox}, {{kPillsInBox, 1}}, kChanged},
      {kOpen, Duz::kMagneticPillbox, 0, {{kPillsInBox, 1}}, {Duz::kMagneticPillbox, Duz::kPills}, {{kPillsInBox, 0}}, kChanged},
      {kOpen, Duz::kMagneticPillbox, 0, {}, {Duz::kMagneticPillbox}, {}, kRefused},
      {kUse, Duz::kPillbox, Duz::kMagnet, {}, {Duz::kMagneticPillbox, Duz::kMagnet}, {}, kChanged},
      {kUse, Duz::kPillboxWithDrink, Duz::kMagnet, {}, {Duz::kMagneticPillboxWithDrink, Duz::kMagnet}, {}, kChanged},
      {kUse, Duz::kMultiTool, Duz::kWire, {{kMultiTool, 5}}, {Duz::kMultiTool, Duz::kWire}, {}, kRefused},
      {kUse, Duz::kMultiTool, Duz::kWire, {{kMultiTool, 7}}, {Duz::kMultiTool, Duz::kWire}, {}, {"sound 1", "say 190/1"}},
      {kClose, Duz::kMultiTool, 0, {{kMultiTool, 9}}, {Duz::kMultiTool}, {{kMultiTool, 10}}, kChanged},
      {kClose, Duz::kMultiTool, 0, {{kMultiTool, 2}}, {Duz::kMultiTool}, {{kMultiTool, 2}}, kRefused},
      {kUse, Zuz::kCorridorFind, Zuz::kHallFind, {}, {Zuz::kCorridorFind, Zuz::kHallFind}, {}, {"scene 68"}, kOwnerZuz},
      {kOpen, Zuz::kBriefcase, 0, {}, {Zuz::kBriefcase}, {}, {"scene 66"}, kOwnerZuz},
      {kOpen, Zuz::kMultiTool, 0, {{kMultiTool, 8}}, {Zuz::kMultiTool}, {{kMultiTool, 9}}, kChanged, kOwnerZuz},
      {kClose, Zuz::kMultiTool, 0, {}, {Zuz::kMultiTool}, {}, {"say 22/1"}, kOwnerZuz},
      {kOpen, Zuz::kHat, 0, {}, {Zuz::kHat}, {{kSuitcaseOpened, 0}}, {}, kOwnerZuz},
  };
  // clang-format on
  ActionRig rig;
  for (const auto &row : kCases) {
    // With a partner the values are false and true, so the pair is tried in both click orders.
    // Without one both are false, and the row simply runs twice.
    for (const bool swapped : {false, row.with != 0}) {
      SCOPED_TRACE(Common::format("verb %u, items %u and %u, swapped %d", row.verb, row.item, row.with, swapped));
      // Set up again on each pass, because the first one may have used up the items or changed the
      // flags.
      rig.reset(row.owner, {row.item, row.with}, row.before);
      swapped ? rig.act(row.verb, row.with, row.item) : rig.act(row.verb, row.item, row.with);
      EXPECT_EQ(rig.held(), row.after);
      for (const auto &[flag, value] : row.flags) EXPECT_EQ(rig.state.flag(flag), value);
      // The whole log is compared, so the order of entries counts and an unexpected sound or
      // remark fails the row.
      EXPECT_EQ(rig.scene.log, row.log);
    }
  }
}

// The first opening turns 400 into 435. The second finds the money flag set and must add nothing,
// or the sum would be 470.
TEST(InventoryRules, TheWalletAddsItsMoneyOnce) {
  ActionRig rig;
  rig.reset(kOwnerDuz, {Duz::kWallet});
  rig.state.setWord(kMoney, 400);
  rig.act(kOpen, Duz::kWallet);
  rig.act(kOpen, Duz::kWallet);
  EXPECT_EQ(rig.state.word(kMoney), 435);
}

TEST(InventoryRules, TheMultiToolGoesRoundAndAltersTheWire) {
  ActionRig rig;
  // Indexed by the flag before opening. Opening moves on to the next odd number: 7 and 8 both lead
  // to 9, and 9 and 10 both wrap round to 1. The even numbers are where closing leads, as from 9
  // to 10, so a closed tool opens at the one after it.
  const int kNextTool[] = {1, 3, 3, 5, 5, 7, 7, 9, 9, 1, 1};
  for (int tool = 0; tool <= 10; ++tool) {
    // kInventoryChanged starts at 0, so the 1 expected below can only come from opening the tool,
    // not from the setup.
    rig.reset(kOwnerDuz, {Duz::kMultiTool}, {{kMultiTool, tool}, {kInventoryChanged, 0}});
    rig.act(kOpen, Duz::kMultiTool);
    EXPECT_EQ(rig.state.flag(kMultiTool), kNextTool[tool]) << tool;
    EXPECT_EQ(rig.state.flag(kInventoryChanged), 1);
  }
  // The last pass went from 10 to 1, so page 30 is the picture for 1. Only Duz opened it, yet both
  // owners' pages must follow, since they share the flag.
  EXPECT_EQ(rig.state.inventories[kOwnerDuz].artPage[Duz::kMultiTool], 30);
  EXPECT_EQ(rig.state.inventories[kOwnerZuz].artPage[Zuz::kMultiTool], 30);

  rig.reset(kOwnerDuz, {Duz::kMultiTool, Duz::kWire}, {{kMultiTool, 7}});
  rig.act(kUse, Duz::kWire, Duz::kMultiTool);
  // The wire stays in the bag as the same item; only its picture tells that it was altered.
  EXPECT_EQ(rig.state.inventories[kOwnerDuz].artPage[Duz::kWire], kAlteredWireArtPage);
}

// A pair that has no rule of its own can still act as pillbox and magnet if the relation table
// holds 150 for it. With 0 or 231 in the same place the pillbox stays as it was.
TEST(InventoryRules, TheGamesOwnTableNamesTheMagnet) {
  constexpr uint8 kOther = Duz::kFirstCard;
  const struct {
    uint16 number;
    Items after;
  } kCases[] = {{0, {Duz::kPillbox, kOther}}, {231, {Duz::kPillbox, kOther}}, {150, {Duz::kMagneticPillbox, kOther}}};
  ActionRig rig;
  for (const auto &row : kCases) {
    rig.reset(kOwnerDuz, {Duz::kPillbox, kOther});
    // The table is flat, one run of kItemIds entries per item. The row is the item chosen first,
    // here the pillbox, and the column is the item clicked after it, matching the call to act()
    // below.
    rig.state.useRelationHandlers[Duz::kPillbox * GameplayState::kItemIds + kOther] = row.number;
    rig.act(kUse, kOther, Duz::kPillbox);
    EXPECT_EQ(rig.held(), row.after) << row.number;
  }
}

// A missing picture or tape must not block the story: the package and the diary still set their
// flags and play their sound. The paper has nothing to offer but its picture, so looking at it
// ends in the ordinary refusal.
TEST(InventoryRules, TheStoryGoesOnWithoutPictures) {
  ActionRig rig;
  rig.scene.hasMedia = false;
  rig.reset(kOwnerDuz, {Duz::kPackage, Duz::kDiary, Duz::kPocketPaper});
  rig.act(kOpen, Duz::kPackage);
  rig.act(kOpen, Duz::kDiary);
  rig.act(kLook, Duz::kPocketPaper);
  EXPECT_TRUE(rig.state.flag(kTravelOpen));
  EXPECT_TRUE(rig.state.flag(kDiaryRead));
  EXPECT_EQ(rig.scene.log, (Log{"sound 1", "sound 1", "say 218/1"}));
}

TEST(InventoryRules, GiveWayToANumberThatTheRoomTakes) {
  ActionRig rig;
  // Room 3020 takes 144, so the number goes to the scene and the map's own rule stays out. Room
  // 3010 does not take it, and there the rule shows the map.
  for (const auto &[state, expected] : {std::pair{3020, "scene 144"}, {3010, "map"}}) {
    rig.reset(kOwnerDuz, {Duz::kTravelMap});
    rig.state.mainFlowState = state;
    rig.state.setFixedInventoryVerbHandler(Duz::kTravelMap, kLook, 144);
    rig.act(kLook, Duz::kTravelMap);
    EXPECT_EQ(rig.scene.log, Log{expected});
  }
}

// Gives one item a fixed handler number and checks where that number ends up. The distance from
// number to text is not constant: 81 speaks 76, 108 speaks 100, 141 speaks 130 and 183 speaks 170,
// so an answer cannot be found by one subtraction. The room and the owner count too: 310 reaches
// the scene only in 8020, and 183 gets a different answer from Zuz.
TEST(InventoryHandlers, GoToTheSceneOrGetAnAnswer) {
  // clang-format off
  const struct {
    uint16 handler, state;
    const char *expected;
    uint8 owner = kOwnerDuz;
  } kCases[] = {
      {69, 3010, "scene 69"},   {70, 3010, "say 218/1"},  {200, 3010, "scene 200"}, {224, 3010, "scene 224"},
      {227, 3010, "scene 227"}, {230, 3010, "scene 230"}, {231, 3010, "scene 231"}, {238, 3010, "scene 238"},
      {299, 3010, "say 218/1"}, {300, 3010, "scene 300"}, {81, 3010, "say 76/0"},   {108, 3010, "say 100/0"},
      {141, 3010, "say 130/0"}, {144, 3010, "say 133/0"}, {144, 3021, "scene 144"}, {178, 3020, "say 218/1"},
      {183, 3010, "say 170/0"}, {226, 3010, "say 213/1"}, {229, 3010, "say 216/0"}, {232, 3010, "say 218/1"},
      {183, 7050, "say 22/1", kOwnerZuz}, {239, 7050, "say 22/1", kOwnerZuz}, {230, 7050, "scene 230", kOwnerZuz},
      {310, 3010, "say 218/1"}, {310, 8020, "scene 310"},
  };
  // clang-format on
  ActionRig rig;
  for (const auto &row : kCases) {
    rig.reset(row.owner, {70}, {{kMultiTool, 7}});
    rig.state.mainFlowState = row.state;
    rig.state.setFixedInventoryVerbHandler(70, kTake, row.handler);
    rig.act(kTake, 70);
    EXPECT_EQ(rig.scene.log, Log{row.expected}) << row.handler << " in " << row.state;
  }
}

// What Duz starts with, and what rooms hand him without asking for the result of a rule.
const Items kGivenByRooms = {1,  9,  106, 22, 24, 25, 26, 27, 28, 29, 30, 31, 32, 33, 34,  35,  36,  37, 39, 40,
                             42, 43, 44,  45, 46, 47, 48, 49, 50, 51, 52, 53, 54, 55, 57,  58,  60,  61, 62, 63,
                             64, 65, 66,  67, 68, 69, 70, 71, 72, 73, 75, 76, 77, 78, 79,  80,  81,  82, 83, 84,
                             85, 86, 87,  88, 89, 90, 91, 92, 94, 95, 96, 97, 98, 99, 100, 101, 105, 108};
// What rooms give for the result of a rule: {asked for, given}.
constexpr std::pair<int, int> kTrades[] = {
    {Duz::kCotton, Duz::kGreasyCotton},      {Duz::kDoseContainer, Duz::kCabinSerumDose},
    {Duz::kTigerBait, Duz::kTigerTooth},     {Duz::kSlimmingTreatment, Duz::kFullPillbox},
    {Duz::kPillbox, Duz::kPillboxWithDrink}, {Duz::kMagneticPillboxWithDrink, Duz::kKarlsFind}};

// Tries every verb on every item and every pair until nothing new turns up. What is used up is given back, so this
// asks whether a way exists, not whether a player can spoil it.
TEST(InventoryRules, ReachEveryItemFromThoseThatRoomsGive) {
  ActionRig rig;
  // Rock and steak make the bait only once the tiger has been fed, so without this flag the bait,
  // and the tooth traded for it, would never turn up.
  rig.reset(kOwnerDuz, {}, {{kTigerFed, 1}});
  rig.state.mainFlowState = 8020;  // this room takes part in one rule
  // Items that come out of rules, such as 4, 6 and 7 from the suitcase, must stay out of this
  // starting set. Listed there, they would count as reached even if their rule broke.
  Items reached = kGivenByRooms;
  const auto attempt = [&](Verb verb, int item, int first) {
    // Skips combinations without a rule, so the log and the flags change only through real ones.
    if (!findInventoryRule(kOwnerDuz, verb, item, first, 0)) return;
    rig.hold({uint8(item), uint8(first)});
    rig.act(verb, item, first);
    // Adds whatever the bag now holds; items already reached stay as they are.
    reached.merge(rig.held());
  };

  // Starts with known empty, so at least one pass runs, and ends after a pass that adds nothing.
  // An item found late in one pass gets its turn in the next, because the loops walk the copy in
  // known while attempt() adds to reached.
  for (Items known; known != reached;) {
    known = reached;
    for (const int item : known) {
      for (const Verb verb : {kLook, kOpen, kClose}) attempt(verb, item, 0);
      // Both loops cover the whole set, so each pair is tried in both orders.
      for (const int first : known) attempt(kUse, item, first);
    }
    for (const auto &[asked, given] : kTrades)
      if (reached.contains(asked)) reached.insert(given);
    // The rule behind 310 hands over to the room and gives no item by itself. Its log entry
    // therefore stands for the room handing out the dose.
    if (std::count(rig.scene.log.begin(), rig.scene.log.end(), "scene 310")) reached.insert(Duz::kBeachSerumDose);
  }

  // A room's own tables may ask for any item that has a picture.
  rig.state.initializeDuzItemResourcePages();
  // Works in both directions: an item with a picture that cannot be reached fails, and so does a
  // reached item that has no picture.
  for (int item = 1; item <= kLastInventoryItem; ++item)
    EXPECT_EQ(reached.contains(item), rig.state.inventories[kOwnerDuz].artPage[item] != kNoArtPage) << item;
  for (const StoryFlag asked : {kTravelOpen, kDiaryRead, kLampFilled}) EXPECT_TRUE(rig.state.flag(asked)) << asked;
}

}  // namespace
}  // namespace Kestravel
