// From a click to an action, and the answers that all rooms share.
#include "host/common/log.h"
#include "velmora/scene/room_scene.h"

namespace Kestravel::Velmora {
namespace {

enum ItemAction : uint16 {
  kRefusal = InventoryReply::kRefusalAction,
  kShortRefusal = 2,
  kOtherRefusal = 5,
  kLongRefusal = 24,
  kMixedRefusal = 29,
  kFixedRefusal = 32,
};

// Static lines; of several, one at random.
struct Answer {
  uint16 action, cue;
  uint8 line = 0, lines = 1;
};

// clang-format off
constexpr Answer kGenericAnswers[] = {
    {3, 2}, {4, 3}, {5, 4}, {6, 5}, {8, 7}, {9, 8}, {10, 9}, {11, 10}, {13, 12}, {14, 13}, {15, 14, 0, 3},
    {16, 15}, {17, 1, 2}, {18, 16}, {19, 17, 0, 2}, {20, 11}, {22, 19}, {23, 19, 1}, {29, 23}, {30, 24}, {31, 25},
};
// clang-format on

template <class Rows>
auto findAction(const Rows &rows, uint16 action) -> decltype(&rows[0]) {
  for (const auto &row : rows)
    if (row.action == action) return &row;
  return nullptr;
}

uint16 defaultItemAction(const VelmoraRoom &room, uint8 item, uint8 hotspot) {
  if (item > room.itemActions.size() || hotspot > room.itemActions[item - 1].size()) return kRefusal;
  return room.itemActions[item - 1][hotspot - 1];
}

Common::Point roomPoint(Common::Point screen, Common::Point camera) {
  return screen + camera - Common::Point(kVelmoraViewport.left, kVelmoraViewport.top);
}

}  // namespace

uint8 VelmoraRoomScene::hotspotAt(Common::Point point) const {
  if (!kVelmoraViewport.contains(point)) return 0;
  const uint8 id = _map.hotspotAt(roomPoint(point, camera()));
  return descriptor().findHotspot(id) ? id : 0;
}

// A number without a record gives the view of hotspot 0.
HotspotView VelmoraRoomScene::hotspotView(uint8 id, uint8 item) const {
  const VelmoraHotspot *record = descriptor().findHotspot(id);
  if (!record) return {{0}, 0};
  HotspotView spot{*record, id};
  if (item) {
    const ItemUse *use = descriptor().findItemUse(item, id);
    spot.use = use ? use->action : defaultItemAction(descriptor(), item, id);
    spot.useApproach = use ? use->approach : demo() ? 1 : 0;
  }
  customizeHotspot(spot, item);
  return spot;
}

Common::U32String VelmoraRoomScene::hotspotName(uint8 id) const {
  const HotspotView spot = hotspotView(id);
  if (!spot.id) return {};
  if (spot.itemName) return _inventory.name(spot.itemName);
  if (!spot.interfaceName.empty()) return _strings.text(spot.interfaceName);
  const Common::U32String name = _strings.hotspotName(descriptor().number, spot.name);
  return name.empty() ? _strings.text("unnamedHotspot") : name;
}

Common::U32String VelmoraRoomScene::actionCaption(uint8 hotspot, VelmoraVerb verb, uint8 item) const {
  const HotspotView spot = hotspotView(hotspot, item);
  if (!spot.id && !item) return {};
  const Common::U32String name = hotspotName(hotspot);
  const Common::U32String itemName = item ? _inventory.name(item) : Common::U32String();

  if (spot.id && !demo()) {
    const bool looking = verb == VelmoraVerb::kLook && !item;
    const Common::U32String written = _strings.sceneActionCaption(descriptor().number, hotspot, item, looking,
                                                                  looking ? spot.lookVariant : spot.useVariant);
    if (!written.empty()) return VelmoraStrings::formatActionCaption(written, itemName, name);
  }
  return item ? _strings.composeCaption(verb, spot.cursor, itemName, name) : composedCaption(spot, verb);
}

Common::U32String VelmoraRoomScene::composedCaption(const HotspotView &spot, VelmoraVerb verb) const {
  return _strings.composeCaption(verb, spot.cursor, {}, hotspotName(spot.id));
}

void VelmoraRoomScene::click(Common::Point point, VelmoraVerb verb, uint8 item) {
  if (busy() || !kVelmoraViewport.contains(point)) return;
  if (const uint8 hotspot = hotspotAt(point))
    actOn(hotspot, verb, item);
  else if (_player.shown && shouldPlayGameplayClickPath())
    walkOnFloor(roomPoint(point, camera()));
}

void VelmoraRoomScene::actOn(uint8 hotspot, VelmoraVerb verb, uint8 item) {
  const HotspotView spot = hotspotView(hotspot, item);
  const bool looking = verb == VelmoraVerb::kLook && !item;
  const int approach = !_player.shown ? -1 : looking ? spot.lookApproach : spot.useApproach;

  _player.stop();
  if (approach == 0) _player.lookAt(spot.lookAt);
  if (approach > 0) walkTo(spot.walk, approach == 1 ? spot.facing : kKeepFacing);
  _click = Click{looking ? spot.look : spot.use, item != 0};
  actOnArrival();
}

void VelmoraRoomScene::actOnArrival() {
  if (!_click || walking()) return;
  const Click click = *std::exchange(_click, std::nullopt);
  click.withItem ? executeItemAction(click.action) : execute(click.action);
}

void VelmoraRoomScene::sayInventory(const InventoryReply &reply) {
  if (_click || !busy()) _player.stop();
  _click.reset();
  reply.action ? executeItemAction(reply.action) : sayReply(reply);
}

void VelmoraRoomScene::sayReply(const InventoryReply &reply) {
  sayStatic(reply.cue, reply.line);
  if (reply.followUp != InventoryReply::kNoFollowUp) sayStatic(reply.cue, reply.followUp);
}

void VelmoraRoomScene::executeItemAction(uint16 action) {
  switch (action) {
  case kRefusal:
  case kOtherRefusal: demo() ? sayStatic(1, 0) : sayReply(_inventory.randomReply(_random)); break;
  case kShortRefusal: sayStatic(1, random(2)); break;
  case kLongRefusal: sayReply({20, 0, uint8(1 + random(2))}); break;
  case kMixedRefusal: sayStatic(random(3) ? 23 : 14, 0); break;
  case kFixedRefusal: sayStatic(26, 0); break;
  default: execute(action);
  }
}

void VelmoraRoomScene::execute(uint16 action) {
  if (dispatchCustomSceneAction(action) || takeExit(action) || answerWithLine(action)) return;
  if (action > kRefusal) warning("Velmora: room %u action %u is not implemented yet", _room, action);
}

bool VelmoraRoomScene::takeExit(uint16 action) {
  const RoomExit *exit = findAction(descriptor().exits, action);
  if (!exit) return false;
  if (exit->room == descriptor().number) {
    changeFloor(exit->upper, exit->point);
  } else {
    _state.upperFloor = exit->upper;
    leaveRoom(exit->room, exit->point, Transition().facing, exit->door);
  }
  return true;
}

bool VelmoraRoomScene::answerWithLine(uint16 action) {
  if (const SayLine *line = findAction(descriptor().lines, action)) {
    say(line->cue, line->line);
    return true;
  }
  const Answer *answer = findAction(kGenericAnswers, action);
  if (answer) sayStatic(answer->cue, answer->line + (answer->lines > 1 ? random(answer->lines - 1) : 0));
  return answer;
}

}  // namespace Kestravel::Velmora
