// Before the workshop in the finale, with a view of Didir and the gangsters' car once it has come.
#include "velmora/chapter4/didir.h"
#include "velmora/chapter4/workshop_front.h"
#include "velmora/chapter6/finale_story.h"
#include "velmora/chapter6/gangsters_car.h"

namespace Kestravel::Velmora {
namespace {

struct Scene8226 final : WorkshopFront {
  using WorkshopFront::WorkshopFront;

  // clang-format off
  static VelmoraRoom describe() {
    VelmoraRoom room = describePlace(8226, {
      .nearWay = Place::kFinaleWorkshopFromNearWay,
      .middleWay = Place::kFinaleWorkshopFromMiddleWay,
      .farWay = Place::kFinaleWorkshopFromFarWay,
      .lookAtStreet = runs(&Scene8226::lookAtStreet),
    });
    // This is the entry used for the far way. The middle and near ways have places of their own in
    // the list below.
    room.entry = kFromFarWay;
    room.clips = {kDidirByCar, kCarClip};
    room.ambience = {.effects = {kOutdoorLoop}};
    return room;
  }
  // clang-format on

  void lookAtStreet() { say(21, finale.gangstersInTown); }

  void applyCustomHotspotState(RoomMap &map) override { map.hotspot(kFindSpot, kNoHotspot); }
  void advanceCustomGameplayLoop(uint32) override {
    if (finale.gangstersInTown) _didir.update(now(), _random, _audio);
  }
  void drawCustomComposite(DrawTarget surface, bool front) override {
    if (front || !finale.gangstersInTown) return;
    // Didir goes first, so the car covers him where the two overlap.
    drawClip(surface, kDidirByCar, _didir.frame(false, 0));
    drawClip(surface, kCarClip, kCarParked);
  }

  DidirAnimation _didir{DidirAnimation::kFromAfar, Chapter::kFinale};
};

}  // namespace

extern const VelmoraRoomEntry kVelmoraRoom8226{
    Scene8226::describe(),
    &createVelmoraRoom<Scene8226>,
    {Place::kFinaleWorkshopFrontFromMiddleWay, Place::kFinaleWorkshopFrontFromNearWay}};

}  // namespace Kestravel::Velmora
