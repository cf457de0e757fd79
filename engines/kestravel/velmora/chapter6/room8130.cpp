// The street before Didir's place in the finale. From here he is seen leaving his post to wait for the gangsters.
#include "velmora/chapter4/didir.h"
#include "velmora/chapter4/didirs_street.h"

namespace Kestravel::Velmora {
namespace {

constexpr Clip kWalkIn{7, 40};  // chunk, frames

constexpr Footstep kFootsteps[] = {{3, 400, 165},  {8, 350, 178},  {15, 300, 191}, {21, 250, 204},
                                   {27, 200, 216}, {32, 150, 229}, {39, 100, 242}};

// The street is mostly data laid over DidirsStreet, and gangstersInTown decides what is said and
// whether Didir is seen. The one scripted entrance shows him leaving and sets that flag at its
// end.
struct Scene8130 final : DidirsStreet {
  using DidirsStreet::DidirsStreet;

  // clang-format off
  static VelmoraRoom describe() {
    VelmoraRoom room = describePlace(8130, {
      .lookBack = says(1, 1),
      .toMap = leavesTo(Place::kFinaleMap),
      .lookAhead = runs(&Scene8130::lookAhead),
      .toDidir = leavesTo(Place::kFinaleDidirsPlace),
      .useRightScenery = saysOneOf(4, {2, 3}),
      .useLeftScenery = runs(&Scene8130::tryScenery),
    });
    // These two entrances need only a walk, so they are described here. The walk-in has its own
    // script and is left out of the list.
    room.entrances = {
      {.as = Place::kFinaleDidirsStreet,          .from = kCorner,       .to = kEntry,         .facing = kUpRight},
      {.as = Place::kFinaleDidirsStreetFromDidir, .from = kTowardsDidir, .to = kBackFromDidir, .facing = kDownLeft},
    };
    room.walkArea = {.maxX = 946};
    room.clips.push_back(kWalkIn);
    room.ambience = {.effects = {{.cue = 40, .volume = 77, .channel = 2}}, .street = 51};
    return room;
  }
  // clang-format on

  void runCustomEntrySequence() override {
    if (enteredAs() == Place::kFinaleDidirsStreetForWalkIn) seeDidirOff();
  }

  void seeDidirOff() {
    placeActor({456, 358}, kDownLeft);
    // The clip keeps running during speech, so the line queued next is heard while he walks.
    play(kWalkIn).showActor().speech(DuringSpeech::kRuns).footsteps(kFootsteps, 2);
    say(20, 0);
    then([this] {
      // The flag changes only after the clip and the line, just before the room is left.
      finale.gangstersInTown = 1;
      leaveRoom(Place::kFinaleDidirsPlaceFromWalkIn);
    });
  }

  void lookAhead() { say(2, finale.gangstersInTown ? 2 : 1); }

  // The flag itself is the line number, 0 or 1, so it must not take other values.
  void tryScenery() { say(8, finale.gangstersInTown); }

  // During the walk-in the flag is still 0. Without the test for the clip, Didir would be drawn at
  // his post and in the clip at once.
  bool didirAtHome() const { return !finale.gangstersInTown && !playing(kWalkIn); }

  void applyCustomBackgroundPatches() override {
    applyPatch(kPartGone);
    applyPatch(kFittingGone);
  }
  void applyCustomHotspotState(RoomMap &map) override { map.hotspot(kPartSpot, kNoHotspot); }
  void advanceCustomGameplayLoop(uint32) override {
    // The update and the drawing share one condition, so his animation stands still while he is
    // out of sight.
    if (didirAtHome()) _didir.update(now(), _random, _audio);
  }
  void drawCustomComposite(DrawTarget surface, bool front) override {
    if (!front && didirAtHome()) drawClip(surface, kDidirClip, _didir.frame(false, 0));
  }
  bool roomAnimationInForeground() const override { return true; }

  // The chapter is passed in, as the class is shared with an earlier chapter's code.
  DidirAnimation _didir{DidirAnimation::kFromAfar, Chapter::kFinale};
};

}  // namespace

extern const VelmoraRoomEntry kVelmoraRoom8130{
    Scene8130::describe(),
    &createVelmoraRoom<Scene8130>,
    {Place::kFinaleDidirsStreetFromDidir, Place::kFinaleDidirsStreetForWalkIn}};

}  // namespace Kestravel::Velmora
