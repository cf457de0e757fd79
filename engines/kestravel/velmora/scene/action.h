// What a look, a use or an item does on a hotspot: how the player approaches it, and the answer.
#pragma once

#include <functional>
#include <type_traits>
#include <utility>
#include <variant>

#include "host/common/types.h"
#include "velmora/state/places.h"

namespace Kestravel::Velmora {

class VelmoraRoomScene;

// kTurn looks to the hotspot's `lookAt`; the walks go to its `walk`, and kWalkAndFace takes its `facing` there.
enum Approach : int8 { kAtOnce = -1, kTurn, kWalkAndFace, kWalk };

// The answers that all rooms share; the others go by their numbers.
enum Stock : uint8 { kRefusal = 1, kNoUse = 15, kNoReason = 31 };

struct Lines {
  uint8 first, last;
};

struct Remark {
  uint16 cue;
  Lines oneOf;
};

// One that leads to its own room changes the floor.
struct RoomExit {
  Place::Id room;
  Common::Point point;
  bool upper = false, door = false;
};

using Script = std::function<void(VelmoraRoomScene &)>;
using Answer = std::variant<std::monostate, Remark, Stock, Place::Id, RoomExit, Script>;

Answer says(uint16 cue, uint8 line = 0);
Answer saysOneOf(uint16 cue, Lines lines);
Answer stock(uint8 number);  // with an item: executeItemAction(), else sayStock()
Answer leavesTo(Place::Id room);
Answer leavesBy(const RoomExit &exit);

template <class Scene, class... Arguments>
Answer runs(void (Scene::*script)(Arguments...), std::type_identity_t<Arguments>... arguments) {
  return Script([=](auto &room) { (dynamic_cast<Scene &>(room).*script)(arguments...); });
}

// The same with a script of a member of the room.
template <class Scene, class Member, class... Arguments>
Answer runs(Member Scene::*member, void (Member::*script)(Arguments...), std::type_identity_t<Arguments>... arguments) {
  return Script([=](auto &room) { (dynamic_cast<Scene &>(room).*member.*script)(arguments...); });
}

struct Action {
  Action(Answer answer = {});
  Action(Approach approach, Answer answer);

  Approach approach = kTurn;
  Answer answer;
};

}  // namespace Kestravel::Velmora
