// Rutger and his saloon, the finale's map, and its blast of steam.
#include "tests/support/room_cases.h"
#include "velmora/inventory/finale_items.h"

namespace Kestravel::Velmora {
namespace {

using namespace FinaleItem;

// clang-format off
const RoomCase kCases[] = {
    {.room = 8240, .name = "TheFillingIsKeptUntilRutgerWasAsked",
     .given = [](Story &s) { s.finale.mediumTestsPassed = 1; }, .items = {kPipeFilling}, .steps = "9>3",
     .says = "Line 16/0"},
    {.room = 8242, .name = "ThePictureGivesTheSeedHolder", .given = [](Story &s) { s.finale.pictureScenePending = 1; },
     .entering = true, .sets = [](Story &s) { s.finale.pictureScenePending = 0; s.finale.pictureSceneSeen = 1; },
     .gains = {kSeedHolder}},
    {.room = 8243, .name = "TheVisitLeadsToTheThirdTest", .entering = true,
     .sets = [](Story &s) { s.finale.room8243Stage = 2; }, .leavesTo = 8103},
    {.room = 8230, .name = "TheVisitIsTalkedOverOnce",
     .given = [](Story &s) { s.finale.rutgerMet = 1; s.finale.room8243Stage = 2; }, .entering = true, .steps = "c13",
     .sets = [](Story &s) { s.finale.room8243Stage = 3; },
     .says = "Line 80/3, 1: Line 90/4, Line 80/5, 1: Line 90/5, Line 80/13, 1: Line 90/13", .leavesTo = 8242},
    {.room = 8230, .name = "TheProofIsAskedForAgainOnAPageOfItsOwn",
     .given = [](Story &s) { s.finale.rutgerMet = s.finale.mediumTestsPassed = s.finale.choice10Taken = 1; },
     .entering = true, .steps = "c9 c17 c13", .leavesTo = 8242},
    {.room = 8230, .name = "TheSecondTestLeadsToThePicture", .given = [](Story &s) { s.finale.mediumTestsPassed = 2; },
     .entering = true, .steps = "c10 c18",
     .sets = [](Story &s) { s.finale.rutgerMet = s.finale.choice11Taken = s.finale.pictureScenePending = 1; },
     .leavesTo = 8242},
    {.room = 8350, .name = "JoshuasPlaceIsVisitedOnlyOnce", .given = [](Story &s) { s.finale.mapVisit8290Done = 1; },
     .steps = "u4", .says = "Line 4/0"},
    {.room = 8350, .name = "WithTheHabitHeListensAtTheTrailer",
     .given = [](Story &s) { s.finale.trailerLead = 1; s.finale.habitState = 2; }, .steps = "u5",
     .sets = [](Story &s) { s.finale.trailerLead = 2; }, .says = "Line 5/0, Line 5/1", .leavesTo = 8403},
    {.room = 8350, .name = "TheTrailerIsOpenWhileTheGangstersAreInTown",
     .given = [](Story &s) { s.finale.trailerLead = s.finale.habitState = 2; s.finale.gangstersInTown = 1; },
     .steps = "u5", .says = "", .leavesTo = 8400},
    {.room = 8263, .name = "ThereIsNoSecondBlast", .given = [](Story &s) { s.finale.finaleSteamBlastStage = 1; },
     .steps = "u3", .says = "Line 26/3"},
    {.room = 8260, .name = "TheFindIsLookedAtBeforeItIsTaken",
     .given = [](Story &s) { s.finale.finaleSteamBlastStage = 1; }, .steps = "u5",
     .sets = [](Story &s) { s.finale.finaleSteamBlastStage = 3; }, .gains = {kGiftForDidir},
     .says = "Line 14/0, Line 15/0, Line 15/1"},
};
// clang-format on
PLAY_ROOM_CASES(RutgerAndMap, kCases);

}  // namespace
}  // namespace Kestravel::Velmora
