/*
 * Turns a pick on the travel map into the number of the next state. A journey within the current
 * chapter leads to its hub; any other leads to the chapter's title card, with an interlude before
 * it if one is due. Playing an interlude changes story flags, so travelTo should be called once
 * for each real journey.
 */
#include "interface/travel_routes.h"

#include "core/story_stages.h"

namespace Kestravel {
namespace {

struct Place {
  uint8 chapter;
  uint16 hub;  // where a journey inside the chapter ends
  const char *english, *spanish, *italian;

  uint16 titleCard() const { return chapter * 1000; }
};

// clang-format off
constexpr Place kPlaces[] = {  // by destination
    {1, 1012, "Mansion", "Mansi\xA2n", "Villa"},
    {2, 2030, "Egypt", "Egipto", "Egitto"},
    {3, 3010, "Windmill", "Molino", "Mulino"},
    {4, 4010, "Castle", "Castillo", "Castello"},
    {5, 5010, "Mine", "Mina", "Miniera"},
    {6, 6010, "Studio", "Estudio", "Studio"},
    {8, 8010, "Pier", "Muelle", "Molo"},
};
// clang-format on

constexpr uint16 kInterludeState = 9140;

struct Interlude {  // plays before the title card while `stage` holds `dueAt`, and moves it on by one
  TravelDestination destination;
  StoryFlag stage;
  uint8 dueAt;
  StoryFlag needs = kNoFlag, sets = kNoFlag;
};

constexpr Interlude kInterludes[] = {
    {kTravelToEgypt, kPrincessStage, 1, kTreasureTaken, kPyramidTravelRemark},
    {kTravelToCastle, kDraculaProgress, kRobbed},
    {kTravelToMine, kBarStage, kBarOpened, kTrophyBoxPartGiven},
};

}  // namespace

const char *travelDestinationName(uint8 destination, Common::Language language) {
  // Unchecked index: callers test isTravelDestination first.
  const Place &place = kPlaces[destination];
  if (Common::isEnglish(language)) return place.english;
  // Languages other than English and Italian get the Spanish name.
  return language == Common::Language::kItalian ? place.italian : place.spanish;
}

uint16 travelTo(GameplayState &state, uint8 originChapter, uint8 destination) {
  const Place &place = kPlaces[destination];
  if (place.chapter == originChapter) return place.hub;

  for (const Interlude &interlude : kInterludes) {
    if (interlude.destination != destination || state.flag(interlude.stage) != interlude.dueAt) continue;
    if (interlude.needs && !state.flag(interlude.needs)) continue;
    // Moves the stage past dueAt, so the same interlude does not match on the next journey.
    ++state.flag(interlude.stage);
    if (interlude.sets) state.flag(interlude.sets) = 1;
    // The interlude state goes on from here: for Egypt, 2000 is stored and 9140 returned.
    state.scene9140ReturnState = place.titleCard();
    return kInterludeState;
  }
  return place.titleCard();
}

}  // namespace Kestravel
