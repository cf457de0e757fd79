/*
 * Keeps the rules for combining two items, or examining one, in one constant table per chapter.
 * findItemRule() picks the table by the inventory's chapter and returns the first row whose items
 * and condition fit. It does not run the effect: the caller gets a pointer to the row and applies
 * the effect and the line itself. Conditions and effects work on the inventory and the saved story
 * handed to them and keep no state of their own. Rows that share a pair are told apart by their
 * conditions and their order, so a new row must be placed with care.
 */
#include "velmora/inventory/item_rules.h"

#include "velmora/inventory/desert_items.h"
#include "velmora/inventory/finale_items.h"
#include "velmora/inventory/hopi_items.h"
#include "velmora/inventory/hospital_items.h"
#include "velmora/inventory/inventory.h"
#include "velmora/inventory/museum_items.h"
#include "velmora/inventory/town_items.h"

namespace Kestravel::Velmora {
namespace {

constexpr uint8 kExamine = ItemRule::kExamine;

// clang-format off
#define WHEN(condition) \
  [](VelmoraInventory &items [[maybe_unused]], const VelmoraSaveState &story [[maybe_unused]]) -> bool { \
    return condition; \
  }
// The effect is a macro argument: its statements are parted by semicolons, since a comma outside
// parentheses would split it into further arguments. These lambdas and those of WHEN capture
// nothing, which is what lets them become the plain function pointers of ItemRule.
#define DO(effect) [](VelmoraInventory &items [[maybe_unused]], VelmoraSaveState &story [[maybe_unused]]) { effect; }
// Both are null pointers, named for the column they stand in: no condition to test, or no effect
// to run.
constexpr std::nullptr_t kAlways = nullptr, kOnlySay = nullptr;

namespace hospital {
using namespace HospitalItem;
// The clue can be examined with a result only after the visit and while its companion is still
// held; before that the search finds no row. Filling the syringe swaps it for another item but
// leaves the filling in the inventory.
constexpr ItemRule kRules[] = {
    {kWig, kHead, kAlways, DO(items.hospital().headWig = 1; items.remove(kWig))},
    {kChartPen, kBlankChart, kAlways, DO(items.hospital().chartWritten = 1)},
    {kSyringe, kSyringeFilling, kAlways, DO(items.remove(kSyringe); items.add(kFilledSyringe))},
    {kClue, kExamine, WHEN(story.hospital.visitSeen && items.contains(kClueCompanion)),
        DO(story.hospital.clueSolved = 1), 68, 0},
};
}

namespace museum {
using namespace MuseumItem;
constexpr ItemRule kRules[] = {
    {kCabinetFind, kChamberPart, WHEN(items.museum().chamberStage == kPartGiven),
        DO(items.museum().chamberStage = kPartJoined)},
    {kVarnish, kChamberProduct, kAlways, DO(items.remove(kChamberProduct); items.add(kVarnishedProduct))},
    {kMayanBowl, kCoffee, kAlways, DO(items.museum().offerReady = 1; items.museum().bowlState = kBowlWithCoffee)},
    {kChamberPart, kTankTool, WHEN(!items.museum().partTreated),
        DO(items.museum().partInTankTool = 1; items.remove(kChamberPart)), 116, 0},
    {kChamberPart, kTankTool, kAlways, kOnlySay, 116, 2},
};
}

namespace desert {
using namespace DesertItem;
// The stages enforce an order of work. The second lipstick finds no row while the gift is as
// found; the first must move it to kGiftHalfDone. The grease tool and the helmet advance in the
// same way, and a finished step cannot be repeated because its condition no longer holds.
constexpr ItemRule kRules[] = {
    {kCloth, kLiquid, WHEN(items.desert().clothState == kClothDry), DO(items.desert().clothState = kClothWet)},
    {kLipstick, kGiftForZive, WHEN(items.desert().giftStage == kGiftAsFound),
        DO(items.desert().lipstickUsed = 1; items.desert().giftStage = kGiftHalfDone)},
    {kSecondLipstick, kGiftForZive, WHEN(items.desert().giftStage == kGiftHalfDone),
        DO(items.desert().secondLipstickUsed = 1; items.desert().giftStage = kGiftComplete)},
    {kGreaseTool, kGreaseToolPart, WHEN(items.desert().greaseToolStage == kToolAsFound),
        DO(items.desert().greaseToolStage = kToolHalfDone)},
    {kGreaseTool, kLastGreaseToolPart, WHEN(items.desert().greaseToolStage == kToolHalfDone),
        DO(items.desert().greaseToolStage = kToolComplete)},
    {kHelmetFitting, kHelmet, WHEN(!items.desert().helmetState), DO(items.desert().helmetState = kHelmetFitted)},
    {kHelmet, kHelmetFilling, WHEN(items.desert().helmetState == kHelmetFitted),
        DO(items.desert().helmetState = kHelmetFilled; items.remove(kHelmetFilling))},
    {kOddmentMate, kOddment, kAlways, DO(items.add(kJoinedOddments))},
};
}

namespace town {
using namespace TownItem;
// The unfinished part goes from stage 0 to 1 to 2, and either step also waits for its own advice
// in the story. Only the second addition is used up. The device part must already be kPartWorked,
// which no row here sets.
constexpr ItemRule kRules[] = {
    {kStrap, kStrapFitting, kAlways, DO(items.town().item11State = kStrapReady)},
    {kUnfinishedPart, kFirstAddition,
        WHEN(items.town().item29Stage == kBarePart && story.town.partExplained && story.town.stage0Advice),
        DO(items.town().item29Stage = kPartWithAddition)},
    {kUnfinishedPart, kSecondAddition, WHEN(items.town().item29Stage == kPartWithAddition && story.town.stage1Advice),
        DO(items.town().item29Stage = kCompletePart; items.remove(kSecondAddition))},
    {kDevicePart, kDevicePartFitting, WHEN(items.town().item24Worked == kPartWorked),
        DO(items.town().item24Worked = kPartFitted; items.remove(kDevicePartFitting))},
    {kHalfOfDidirsGift, kOtherHalfOfDidirsGift, kAlways,
        DO(items.remove(kHalfOfDidirsGift); items.remove(kOtherHalfOfDidirsGift); items.add(kGiftForDidir))},
};
}

namespace hopi {
using namespace HopiItem;
// The item that is worked on or added is used up, while the long bone and the splint tool stay in
// the inventory.
constexpr ItemRule kRules[] = {
    {kBone, kLongBone, kAlways, DO(items.hopi().boneBundleMade = 1; items.remove(kBone))},
    {kSplintTool, kSplintStuff, kAlways, DO(items.remove(kSplintStuff); items.add(kSplint))},
};
}

namespace finale {
using namespace FinaleItem;
constexpr ItemRule kRules[] = {
    {kJailFind, kSeedHolder, WHEN(items.finale().item19State == kFindUntreated),
        DO(items.finale().item19And20Tried = 1), 313, 0},
    {kJailFind, kSeedHolder, WHEN(items.finale().item19State == kFindTreated),
        DO(items.finale().item19State = kFindUsed; items.finale().item20Done = 1; items.add(kSeeds))},
    {kJailFind, kExamine, WHEN(items.finale().item19State == kFindTreated), kOnlySay, 310, 2},
    {kJailFind, kExamine, WHEN(items.finale().item19State == kFindUntreated && items.finale().item19And20Tried),
        kOnlySay, 310, 1},
};
}
#undef WHEN
#undef DO
// clang-format on

constexpr std::span<const ItemRule> kRulesOfChapter[] = {{},           hospital::kRules, museum::kRules, desert::kRules,
                                                         town::kRules, hopi::kRules,     finale::kRules};

}  // namespace

const ItemRule *findItemRule(uint8 first, uint8 second, VelmoraInventory &inventory, const VelmoraSaveState &records) {
  // The chapter is used as an index without a check, so it must be 0 to 6. Chapter 0 has an empty
  // table and finds nothing.
  for (const ItemRule &rule : kRulesOfChapter[inventory.chapter()]) {
    // Either order fits: the row for 9 and 11 in the museum also answers a call with 11 and 9. An
    // examination is matched in the same way, with 0 as one of the two.
    const bool itemsFit =
        (rule.first == first && rule.second == second) || (rule.first == second && rule.second == first);
    if (itemsFit && (!rule.when || rule.when(inventory, records))) return &rule;
  }
  return nullptr;
}

}  // namespace Kestravel::Velmora
