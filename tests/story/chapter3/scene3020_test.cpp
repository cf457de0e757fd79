// The mace room.
#include "interface/inventory_handlers.h"
#include "tests/story/story_case.h"

namespace Kestravel {
namespace {

using namespace DuzItem;

// clang-format off
const StoryCase kCases[] = {
    {.name = "MaceIsTaken", .state = 3020, .handler = 303, .then = {with(kMace), {kMaceTaken}}, .said = ""},
    {.name = "MaceIsTakenOnce", .state = 3021, .given = {{kMaceTaken}}, .handler = 303, .said = "1/0"},
    {.name = "RemarkOnTheMace", .state = 3020, .given = {with(kMace)}, .handler = InventoryHandler::kMaceRemark,
     .said = "s133"},
    {.name = "ToTheForestPath", .state = 3020, .handler = 301, .leadsTo = 3011},
    {.name = "ToTheMachineRoom", .state = 3020, .handler = 304, .leadsTo = 3030},
};
// clang-format on
STORY_CASES(Scene3020, kCases);

}  // namespace
}  // namespace Kestravel
