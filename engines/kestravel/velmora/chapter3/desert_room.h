// What the rooms of the open desert share: first visits, and the three tasks that lead to the rescue.
#pragma once

#include "velmora/inventory/desert_items.h"
#include "velmora/scene/room_scene.h"

namespace Kestravel::Velmora {

class DesertRoom : public VelmoraRoomScene {
public:
  using VelmoraRoomScene::VelmoraRoomScene;

protected:
  // In the order of the saved flags.
  enum class Site : uint8 {
    kMap,
    kOutsideShack,
    kGreasingSite,
    kZivesPlace,
    kDesertSite,
    kAnts,
    kHangar,
    kBeyondAnts,
    kVuvozsRoom,
    kDoorRoom,
  };
  enum StudState : uint8 { kStudAtRest, kStudProvoked, kStudGone };
  enum DoorState : uint8 { kDoorNeverMoved, kDoorClosed, kDoorOpenAgain };
  enum LipstickState : uint8 { kFirstLipstickTaken = 2, kBothLipsticksTaken = 3 };  // after kUntouched and kExamined

  bool visited(Site site) const { return desert.visited[size_t(site)]; }
  void visit(Site site, uint8 lines = 0);  // the first time he says so many lines of kArriving
  void finishTask(uint8 &task);            // the last of the three leads to Zive's place

  VelmoraSaveState::DesertItems &_items = _inventory.desert();
};

}  // namespace Kestravel::Velmora
