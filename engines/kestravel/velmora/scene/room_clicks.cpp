// From a click to an action, and the answers that all rooms share.
#include <algorithm>

#include "host/common/log.h"
#include "velmora/scene/room_scene.h"

namespace Kestravel::Velmora {
namespace {

// Numbers that executeItemAction() resolves itself, several of them at random. Numbers without a
// case there go on to sayStock().
enum ItemRefusal : uint8 {
  kShortRefusal = 2,
  kOtherRefusal = 5,
  kLongRefusal = 24,
  kMixedRefusal = 29,
  kFixedRefusal = 32,
};

// Static lines.
struct StockAnswer {
  uint8 number;
  uint16 cue;
  Lines oneOf = {0, 0};
};

// clang-format off
constexpr StockAnswer kStockAnswers[] = {
    {3, 2}, {4, 3}, {5, 4}, {6, 5}, {8, 7}, {9, 8}, {10, 9}, {11, 10}, {13, 12}, {14, 13},
    {kNoUse, kShrugCue, {0, 2}}, {16, 15}, {17, kRefusalCue, {2, 2}}, {18, 16}, {19, 17, {0, 1}}, {20, 11}, {22, 19},
    {23, 19, {1, 1}}, {29, 23}, {30, 24}, {kNoReason, 25},
};
// clang-format on

static_assert(kRefusal == InventoryReply::kRefusalAction);

// The tables start at id 1, so item 3 on hotspot 5 reads itemActions[2][4]. Neither number may be
// 0 here; hotspotView() asks only when there is an item. Missing or short rows give kRefusal.
uint8 defaultItemAction(const VelmoraRoom &room, uint8 item, uint8 hotspot) {
  if (item > room.itemActions.size() || hotspot > room.itemActions[item - 1].size()) return kRefusal;
  return room.itemActions[item - 1][hotspot - 1];
}

Common::Point roomPoint(Common::Point screen, Common::Point camera) {
  // The top left corner of the viewport maps to the camera position itself.
  return screen + camera - Common::Point(kVelmoraViewport.left, kVelmoraViewport.top);
}

}  // namespace

uint8 VelmoraRoomScene::hotspotAt(Common::Point point) const {
  // While the view is black or shows another picture or a video, no hotspot answers.
  if (sight() != Sight::kRoom || !kVelmoraViewport.contains(point)) return 0;
  const uint8 id = _map.hotspotAt(roomPoint(point, camera()));
  // The mask may yield an id that the descriptor does not list. It counts as no hotspot, and
  // click() then treats the place as floor.
  return descriptor().findHotspot(id) ? id : 0;
}

// A number without a record gives the view of hotspot 0.
HotspotView VelmoraRoomScene::hotspotView(uint8 id, uint8 item) const {
  const VelmoraHotspot *record = descriptor().findHotspot(id);
  if (!record) return {{0}, 0};
  // A copy of the record, so customizeHotspot() can change it without touching the descriptor.
  HotspotView spot{*record, id};
  if (item) {
    const ItemUse *row = descriptor().findItemUse(item, id);
    // The room's own row for the item wins; otherwise the stock table supplies the answer, and
    // only the approach depends on demo().
    spot.use = row ? row->use : Action(demo() ? kWalkAndFace : kTurn, stock(defaultItemAction(descriptor(), item, id)));
  }
  // Comes last, so the room's hook sees the use chosen for the item and can still replace it.
  customizeHotspot(spot, item);
  return spot;
}

Common::U32String VelmoraRoomScene::hotspotName(uint8 id) const {
  // Asked without an item, so the name does not depend on what the player holds. An inventory name
  // goes before an interface text, and that before the room's own text.
  const HotspotView spot = hotspotView(id);
  if (!spot.id) return {};
  if (spot.itemName) return _inventory.name(spot.itemName);
  if (!spot.interfaceName.empty()) return _strings.text(spot.interfaceName);
  const Common::U32String name = _strings.hotspotName(descriptor().number, spot.name);
  return name.empty() ? _strings.text("unnamedHotspot") : name;
}

Common::U32String VelmoraRoomScene::actionCaption(uint8 hotspot, VelmoraVerb verb, uint8 item) const {
  const HotspotView spot = hotspotView(hotspot, item);
  // An item held over an empty place still gets a caption; without an item there is nothing to
  // say.
  if (!spot.id && !item) return {};
  const Common::U32String name = hotspotName(hotspot);
  const Common::U32String itemName = item ? _inventory.name(item) : Common::U32String();

  if (spot.id && !demo()) {
    // With an item, even kLook counts as use, just as in actOn(), so the caption matches what a
    // click does.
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
  // A hotspot takes precedence over the floor beneath it.
  if (const uint8 hotspot = hotspotAt(point))
    actOn(hotspot, verb, item);
  else if (_player.shown && shouldPlayGameplayClickPath())
    walkOnFloor(roomPoint(point, camera()));
}

void VelmoraRoomScene::actOn(uint8 hotspot, VelmoraVerb verb, uint8 item) {
  const HotspotView spot = hotspotView(hotspot, item);
  const bool looking = verb == VelmoraVerb::kLook && !item;
  const Action &action = looking ? spot.look : spot.use;

  // An actor who is not shown cannot approach, so the answer then comes at once whatever the
  // action asks for.
  switch (_player.shown ? action.approach : kAtOnce) {
  case kAtOnce: _player.stop(); break;
  case kTurn:
    _player.stop();
    _player.lookAt(spot.lookAt);
    break;
  case kWalkAndFace: walkTo(spot.walk, spot.facing); break;
  case kWalk: walkTo(spot.walk); break;
  }
  // Set after the switch because walkTo() clears it. With no walk under way the next call answers
  // immediately; otherwise updateActor() tries again in each update until the walk has ended.
  _click = Click{hotspot, verb, item, action.answer};
  actOnArrival();
}

void VelmoraRoomScene::actOnArrival() {
  if (!_click || walking()) return;
  // The click is taken out before it is answered, so an answer that leads back here cannot run it
  // a second time.
  const Click click = *std::exchange(_click, std::nullopt);
  giveAnswer(click.answer, click.item != 0);
  noteAction(click.hotspot, click.verb, click.item);
}

// An answer holds one alternative at a time, so at most one of these tests succeeds. A stock
// number means different things with and without an item: only with one does it pass through the
// refusals of executeItemAction().
void VelmoraRoomScene::giveAnswer(const Answer &answer, bool withItem) {
  if (const auto *remark = std::get_if<Remark>(&answer)) say(remark->cue, anyOf(remark->oneOf));
  if (const auto *number = std::get_if<Stock>(&answer)) withItem ? executeItemAction(*number) : sayStock(*number);
  if (const auto *place = std::get_if<Place::Id>(&answer)) leaveRoom(*place);
  if (const auto *exit = std::get_if<RoomExit>(&answer)) takeExit(*exit);
  if (const auto *script = std::get_if<Script>(&answer)) (*script)(*this);
}

// A single line draws no random number.
uint8 VelmoraRoomScene::anyOf(Lines lines) {
  return lines.first == lines.last ? lines.first : lines.first + random(lines.last - lines.first);
}

void VelmoraRoomScene::sayInventory(const InventoryReply &reply) {
  // A waiting click means that the actor is on his way to a hotspot, and the remark cancels that
  // walk. A walk while busy without such a click is left to finish.
  if (_click || !busy()) _player.stop();
  _click.reset();
  // A reply with an action number is answered by that number; with 0 its own cue and line are
  // spoken.
  reply.action ? executeItemAction(reply.action) : sayReply(reply);
}

void VelmoraRoomScene::sayReply(const InventoryReply &reply) {
  sayStatic(reply.cue, reply.line);
  if (reply.followUp != InventoryReply::kNoFollowUp) sayStatic(reply.cue, reply.followUp);
}

void VelmoraRoomScene::executeItemAction(uint8 number) {
  switch (number) {
  case kRefusal:
  case kOtherRefusal: demo() ? sayStatic(kRefusalCue, 0) : sayReply(_inventory.randomReply(_random)); break;
  case kShortRefusal: sayStatic(kRefusalCue, random(2)); break;
  case kLongRefusal: sayReply({20, 0, uint8(1 + random(2))}); break;
  case kMixedRefusal: sayStatic(random(3) ? 23 : kShrugCue, 0); break;
  case kFixedRefusal: sayStatic(26, 0); break;
  // The remaining numbers mean the same with an item as without one.
  default: sayStock(number);
  }
}

void VelmoraRoomScene::sayStock(uint8 number) {
  const StockAnswer *answer = std::ranges::find(kStockAnswers, number, &StockAnswer::number);
  // A number up to kRefusal that has no row stays silent; only higher ones are reported.
  if (answer != std::end(kStockAnswers))
    sayStatic(answer->cue, anyOf(answer->oneOf));
  else if (number > kRefusal)
    warning("Velmora: room %u asks for the unknown stock answer %u", _room, number);
}

}  // namespace Kestravel::Velmora
