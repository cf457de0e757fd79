/*
 * Holds the fixed table of what the interface itself does with inventory items, and finds the row
 * that fits a click. A row is keyed by owner, verb, item and partner; the rest says which effect
 * to run, which items to take and give, and which flags to need, set or clear. A row that names no
 * effect is a plain exchange. The lookups only read the table, and the caller carries out the row
 * they return.
 */
#include "interface/inventory_rules.h"

#include <algorithm>

#include "core/gameplay_state.h"
#include "core/items.h"
#include "interface/inventory_handlers.h"
#include "interface/verbs.h"

namespace Kestravel {
namespace {

using enum InventoryEffect;
namespace Duz = DuzItem;
namespace Zuz = ZuzItem;
namespace Handler = InventoryHandler;

// clang-format off
constexpr InventoryRule kRules[] = {
    {.owner = kOwnerDuz, .strip = kOpen, .item = Duz::kSuitcase, .effect = kSuitcase, .sets = kSuitcaseOpened},
    {.owner = kOwnerDuz, .strip = kOpen, .item = Duz::kWallet, .effect = InventoryEffect::kMoney,
     .gives = {Duz::kMoney}, .sets = kMoneyFound},
    {.owner = kOwnerDuz, .strip = kOpen, .item = Duz::kPackage, .effect = kTape, .sets = kTravelOpen},
    {.owner = kOwnerDuz, .strip = kUse, .item = Duz::kPackage, .with = Duz::kRecorder, .effect = kTape,
     .sets = kTravelOpen},

    {.owner = kOwnerDuz, .strip = kLook, .item = Duz::kTravelMap, .effect = kTravelMap},
    {.owner = kOwnerDuz, .strip = kLook, .item = Duz::kPocketPaper, .effect = kPicture, .picture = kPaperStill},
    {.owner = kOwnerDuz, .strip = kOpen, .item = Duz::kDiary, .effect = kPicture, .picture = kDiaryStill,
     .sets = kDiaryRead},
    {.owner = kOwnerDuz, .strip = kLook, .item = Duz::kBook, .effect = kPicture, .picture = kBookStill},
    {.owner = kOwnerDuz, .strip = kLook, .item = Duz::kFlyer, .effect = kPicture, .picture = kFlyerStill},
    {.owner = kOwnerDuz, .strip = kLook, .item = Duz::kEnvelope, .effect = kPicture, .picture = kEnvelopeStill},

    {.owner = kOwnerDuz, .strip = kUse, .item = Duz::kLamp, .with = Duz::kBottle,
     .takes = {Duz::kBottle}, .sets = kLampFilled},
    {.owner = kOwnerDuz, .strip = kUse, .item = Duz::kCord, .with = Duz::kRope,
     .takes = {Duz::kCord, Duz::kRope}, .gives = {Duz::kLongRope}},
    {.owner = kOwnerDuz, .strip = kUse, .item = Duz::kRock, .with = Duz::kSteak,
     .takes = {Duz::kRock, Duz::kSteak}, .gives = {Duz::kTigerBait}, .needs = kTigerFed},
    {.owner = kOwnerDuz, .strip = kUse, .item = Duz::kAviatorCap, .with = Duz::kBeachObject, .effect = kHandler,
     .handler = Handler::kTransformBeachObject},

    {.owner = kOwnerDuz, .strip = kOpen, .item = Duz::kFullPillbox,
     .takes = {Duz::kFullPillbox}, .gives = {Duz::kPills, Duz::kPillbox}, .clears = kPillsInBox},
    {.owner = kOwnerDuz, .strip = kUse, .item = Duz::kPills, .with = Duz::kPillbox,
     .takes = {Duz::kPills, Duz::kPillbox}, .gives = {Duz::kFullPillbox}, .sets = kPillsInBox},
    {.owner = kOwnerDuz, .strip = kUse, .item = Duz::kPills, .with = Duz::kMagneticPillbox,
     .takes = {Duz::kPills}, .sets = kPillsInBox},
    {.owner = kOwnerDuz, .strip = kOpen, .item = Duz::kMagneticPillbox,
     .gives = {Duz::kPills}, .needs = kPillsInBox, .clears = kPillsInBox},
    {.owner = kOwnerDuz, .strip = kUse, .item = Duz::kPillbox, .with = Duz::kMagnet,
     .takes = {Duz::kPillbox}, .gives = {Duz::kMagneticPillbox}},
    {.owner = kOwnerDuz, .strip = kUse, .item = Duz::kPillbox, .with = kAnyPartner,
     .takes = {Duz::kPillbox}, .gives = {Duz::kMagneticPillbox}},
    {.owner = kOwnerDuz, .strip = kUse, .item = Duz::kPillboxWithDrink, .with = Duz::kMagnet,
     .takes = {Duz::kPillboxWithDrink}, .gives = {Duz::kMagneticPillboxWithDrink}},
    {.owner = kOwnerDuz, .strip = kUse, .item = Duz::kPillboxWithDrink, .with = kAnyPartner,
     .takes = {Duz::kPillboxWithDrink}, .gives = {Duz::kMagneticPillboxWithDrink}},

    {.owner = kOwnerDuz, .strip = kOpen, .item = Duz::kMultiTool, .effect = kNextTool},
    {.owner = kOwnerDuz, .strip = kClose, .item = Duz::kMultiTool, .effect = kFoldTool},
    {.owner = kOwnerDuz, .strip = kUse, .item = Duz::kMultiTool, .with = Duz::kWire, .effect = kHandler,
     .handler = Handler::kAlterWire},

    {.owner = kOwnerZuz, .strip = kUse, .item = Zuz::kCorridorFind, .with = Zuz::kHallFind, .effect = kHandler,
     .handler = Handler::kJoinForGarden},
    {.owner = kOwnerZuz, .strip = kOpen, .item = Zuz::kBriefcase, .effect = kHandler,
     .handler = Handler::kOpenBriefcase},
    {.owner = kOwnerZuz, .strip = kOpen, .item = Zuz::kMultiTool, .effect = kNextTool},
    {.owner = kOwnerZuz, .strip = kClose, .item = Zuz::kMultiTool, .effect = kFoldTool},
};
// clang-format on

const InventoryRule *findExactRule(uint8 owner, uint8 strip, uint8 item, uint8 with) {
  // The two items are compared as a sorted pair, so a row for 5 with 9 also fits 9 with 5, and a
  // click with the verb alone, partner 0, fits only rows whose partner is 0. The owner is part of
  // the key because each owner has a separate set of item names and numbers. The first row that
  // fits wins.
  for (const InventoryRule &rule : kRules)
    if (rule.owner == owner && rule.strip == strip && std::minmax(rule.item, rule.with) == std::minmax(item, with))
      return &rule;
  return nullptr;
}

}  // namespace

// Tries the row for this very pair before the kAnyPartner rows. The pillbox with the magnet
// therefore has its own row, which works whatever the game's number is, while the pillbox with
// something else depends on that number.
const InventoryRule *findInventoryRule(uint8 owner, uint8 strip, uint8 item, uint8 with, uint16 gameNumber) {
  if (const InventoryRule *rule = findExactRule(owner, strip, item, with)) return rule;
  // A kAnyPartner row counts only if the game's table has a real answer for the pair, so no number
  // and the refusal number both stop here. The test for 0 keeps a verb used alone from being taken
  // for a combination.
  if (with == 0 || gameNumber == Handler::kNone || gameNumber == Handler::kRefuse) return nullptr;
  // The lookup treats 255 as an ordinary partner number, so no real item may use it. The first try
  // is for `item`, the one clicked last in a relation, and the second for its partner; if both had
  // such a row, that of `item` would win.
  if (const InventoryRule *rule = findExactRule(owner, strip, item, kAnyPartner)) return rule;
  return findExactRule(owner, strip, with, kAnyPartner);
}

// Tells whether the item could be half of a pair, before the other half is known. The verb is not
// compared, which holds as long as every row with a partner is for kUse, as they all are now.
bool hasCombiningRule(uint8 owner, uint8 item) {
  // Both places count, so the bottle asks for a partner just as the lamp does. A kAnyPartner row
  // counts for its own item, not for the unnamed other one.
  return std::any_of(std::begin(kRules), std::end(kRules), [&](const InventoryRule &rule) {
    return rule.owner == owner && rule.with != 0 && (rule.item == item || rule.with == item);
  });
}

}  // namespace Kestravel
