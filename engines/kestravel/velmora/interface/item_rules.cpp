/*
 * Lists, chapter by chapter, what comes of using two items together or examining one, and finds
 * the row that fits. A row names its chapter and item pair, then a condition and an effect, and
 * some rows end with two more numbers. findItemRule() tests conditions against the inventory and
 * the saved story but runs no effect; it hands the row back for the caller to use. Progress is
 * kept in the state that the effects write and later conditions read.
 */
#include "velmora/interface/item_rules.h"

#include "velmora/interface/inventory.h"

namespace Kestravel::Velmora {
namespace {

constexpr uint8 kExamine = ItemRule::kExamine;

// clang-format off
#define WHEN(condition) \
  [](VelmoraInventory &items [[maybe_unused]], const VelmoraSaveState &story [[maybe_unused]]) -> bool { return condition; }
// Both macros name their parameters items and story, which the rows rely on. A condition sees the
// story as const, while an effect may write it. Steps are parted by semicolons because a bare
// comma would end the macro argument.
#define DO(effect) [](VelmoraInventory &items [[maybe_unused]], VelmoraSaveState &story [[maybe_unused]]) { effect; }
// A null condition fits at any time; a null effect marks a row that changes nothing.
constexpr std::nullptr_t kAlways = nullptr, kOnlySay = nullptr;

// The first fitting row wins, so a row with a condition must stand before an unconditional one for
// the same pair. In chapter 2, items 6 and 18 take the first row while item6State is zero and the
// kOnlySay row after that. Chained rows depend on each other's values: in chapter 3, items 4 and 6
// raise helmetState to 1, which items 6 and 24 need to raise it to 2.
constexpr ItemRule kItemRules[] = {
    // The hospital
    {1, 12, 17, kAlways, DO(items.hospital().headWig = 1; items.remove(12))},
    {1, 11, 16, kAlways, DO(items.hospital().chartWritten = 1)},
    {1, 15, 18, kAlways, DO(items.remove(15); items.add(9))},
    {1, 19, kExamine, WHEN(story.hospital.visitSeen && items.contains(8)), DO(story.hospital.item8Examined = 1), 68, 0},

    // The museum
    {2, 5, 6, WHEN(items.museum().chamberStage == 2), DO(items.museum().chamberStage = 3)},
    {2, 9, 11, kAlways, DO(items.remove(11); items.add(12))},
    {2, 14, 19, kAlways, DO(items.museum().items14And19Combined = 1; items.museum().item14State = 2)},
    {2, 6, 18, WHEN(!items.museum().item6State), DO(items.museum().items6And18Combined = 1; items.remove(6)), 116, 0},
    {2, 6, 18, kAlways, kOnlySay, 116, 2},

    // The desert
    {3, 1, 3, WHEN(items.desert().clothState == 0), DO(items.desert().clothState = 1)},
    {3, 10, 15, WHEN(items.desert().item15State == 0), DO(items.desert().item10State = 1; items.desert().item15State = 1)},
    {3, 11, 15, WHEN(items.desert().item15State == 1), DO(items.desert().item11State = 1; items.desert().item15State = 2)},
    {3, 14, 16, WHEN(items.desert().item14State == 0), DO(items.desert().item14State = 1)},
    {3, 14, 18, WHEN(items.desert().item14State == 1), DO(items.desert().item14State = 2)},
    {3, 4, 6, WHEN(items.desert().helmetState == 0), DO(items.desert().helmetState = 1)},
    {3, 6, 24, WHEN(items.desert().helmetState == 1), DO(items.desert().helmetState = 2; items.remove(24))},
    {3, 7, 8, kAlways, DO(items.add(17))},

    // The town
    {4, 11, 31, kAlways, DO(items.town().item11State = 2)},
    {4, 29, 32, WHEN(items.town().item29Stage == 0 && story.town.partExplained && story.town.stage0Advice),
                DO(items.town().item29Stage = 1)},
    {4, 4, 29, WHEN(items.town().item29Stage == 1 && story.town.stage1Advice),
               DO(items.town().item29Stage = 2; items.remove(4))},
    {4, 12, 24, WHEN(items.town().item24Worked == 1), DO(items.town().item24Worked = 2; items.remove(12))},
    {4, 8, 27, kAlways, DO(items.remove(8); items.remove(27); items.add(28))},

    // The Hopi rooms
    {5, 14, 15, kAlways, DO(items.hopi().boneBundleMade = 1; items.remove(14))},
    {5, 5, 10, kAlways, DO(items.remove(10); items.add(13))},

    // The finale
    {6, 19, 20, WHEN(items.finale().item19State == 0), DO(items.finale().item19And20Tried = 1), 313, 0},
    {6, 19, 20, WHEN(items.finale().item19State == 1),
                DO(items.finale().item19State = 2; items.finale().item20Done = 1; items.add(10))},
    {6, 19, kExamine, WHEN(items.finale().item19State == 1), kOnlySay, 310, 2},
    {6, 19, kExamine, WHEN(items.finale().item19State == 0 && items.finale().item19And20Tried), kOnlySay, 310, 1},
};
#undef WHEN
#undef DO
// clang-format on

}  // namespace

const ItemRule *findItemRule(uint8 first, uint8 second, VelmoraInventory &inventory, const VelmoraSaveState &records) {
  for (const ItemRule &rule : kItemRules) {
    // The order of the two items does not matter: 17 with 12 finds the row for 12 with 17.
    const bool itemsFit =
        (rule.first == first && rule.second == second) || (rule.first == second && rule.second == first);
    // Item numbers recur between chapters, as 14 does in 2, 3 and 5, so the chapter must match
    // too. The pointer leads into the constant table and is not to be freed.
    if (rule.chapter == inventory.chapter() && itemsFit && (!rule.when || rule.when(inventory, records))) return &rule;
  }
  return nullptr;
}

}  // namespace Kestravel::Velmora
