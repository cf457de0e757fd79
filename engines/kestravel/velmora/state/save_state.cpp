/*
 * Reads and writes a saved game, checks and mends its values, and clears the state of a chapter.
 * visitStory() is the one walk over all story values, so sync(), repair() and traceChanges() share
 * its order and bounds. valid() refuses a game whose room, facing, type or shack cannot be right.
 * repair() resets single values instead, and since it takes the chapter from the room, valid()
 * belongs before it.
 */
#include "velmora/state/save_state.h"

#include <algorithm>
#include <type_traits>

#include "host/common/log.h"

namespace Kestravel::Velmora {
namespace {

constexpr uint16 kHighestKeypadNumber = 9999;
constexpr uint32 kLongestChamberTimer = 30000;
// The furthest position the actor may have in the shack: x = 1375 passes valid(), 1376 does not.
constexpr Common::Point kShackCorner{1375, 599};
constexpr uint16 kShackCameraLimit = 352;

// The two names serve the trace; highest and initial serve repair().
struct Field {
  const char *record, *name;
  uint32 highest = 1;
  uint8 initial = 0;
};

// clang-format off
#define VELMORA_VISIT_FIELD(name, highest) visit(record.name, Field{recordName, #name, highest, fresh.name});
// The fresh record supplies each field's initial value, so the defaults stand in the record alone
// and are not repeated in the lists.
#define VELMORA_VISIT(FIELDS, member)                                                                      \
  {                                                                                                        \
    constexpr const char *recordName = #member;                                                            \
    auto &record = state.member;                                                                           \
    const decltype(state.member) fresh;                                                                    \
    FIELDS(VELMORA_VISIT_FIELD)                                                                            \
  }

// Calls visit(value, field) for every value of the story, in the order of the stream.
template <class Visit>
void visitStory(VelmoraSaveState &state, Visit visit) {
  VELMORA_VISIT(VELMORA_SHACK, shack)
  for (uint8 &taken : state.shack.taken) visit(taken, Field{"shack", "taken"});
  // Without bounds given, a field counts as a flag: highest 1, initial 0.
  for (uint8 &examined : state.shack.examined) visit(examined, Field{"shack", "examined"});
  visit(state.upperFloor, Field{"room", "upperFloor"});
  VELMORA_VISIT(VELMORA_ROOM_STATE, roomState)
  VELMORA_VISIT(VELMORA_HOSPITAL, hospital)
  VELMORA_VISIT(VELMORA_MUSEUM, museum)
  visit(state.museum.keypadNumber, Field{"museum", "keypadNumber", kHighestKeypadNumber});
  visit(state.museum.chamberTimer, Field{"museum", "chamberTimer", kLongestChamberTimer});
  for (uint8 &visited : state.desert.visited) visit(visited, Field{"desert", "visited"});
  VELMORA_VISIT(VELMORA_DESERT, desert)
  VELMORA_VISIT(VELMORA_TOWN, town)
  VELMORA_VISIT(VELMORA_HOPI, hopi)
  VELMORA_VISIT(VELMORA_FINALE, finale)
  VELMORA_VISIT(VELMORA_HOSPITAL_ITEMS, hospitalItems)
  VELMORA_VISIT(VELMORA_MUSEUM_ITEMS, museumItems)
  VELMORA_VISIT(VELMORA_DESERT_ITEMS, desertItems)
  VELMORA_VISIT(VELMORA_TOWN_ITEMS, townItems)
  VELMORA_VISIT(VELMORA_HOPI_ITEMS, hopiItems)
  VELMORA_VISIT(VELMORA_FINALE_ITEMS, finaleItems)
}

bool withinBounds(const VelmoraSaveState::Shack &shack) {
#define VELMORA_WITHIN(name, highest) && shack.name <= highest
  // Expands to true && shack.lidOpen <= 1 && shack.coolerUnplugged <= 1 and so on; the leading
  // true gives the first && its left side.
  return true VELMORA_SHACK(VELMORA_WITHIN);
}
// clang-format on

void syncItems(Common::Serializer &stream, Common::Array<uint8> &items) {
  // In saving, the count is the list's own size and the resize changes nothing. In loading, the
  // count read replaces it and makes room for the items that follow.
  uint8 count = uint8(items.size());
  stream.sync(count);
  items.resize(count);
  for (uint8 &item : items) stream.sync(item);
}

// Keeps the first of each item that the chapter has, in the old order: 5, 0, 5, 3 becomes 5, 3.
Common::Array<uint8> possibleItems(const Common::Array<uint8> &items, uint8 chapter) {
  Common::Array<uint8> kept;
  for (const uint8 item : items) {
    const bool exists = item >= 1 && item <= kVelmoraChapters[chapter].items;
    if (exists && std::find(kept.begin(), kept.end(), item) == kept.end()) kept.push_back(item);
  }
  return kept;
}

}  // namespace

bool VelmoraSaveState::sync(Common::Serializer &stream) {
  // Checked before anything else is read, so a foreign or too old file leaves the fields as they
  // were.
  if (!stream.syncMagic(kMagic) || !stream.syncVersion(kVersion) || stream.getVersion() < kOldestVersion) return false;
  stream.sync(room);
  stream.sync(actorX);
  stream.sync(actorY);
  stream.sync(cameraX);
  stream.sync(cameraY);
  stream.sync(facing);
  visitStory(*this, [&](auto &value, const Field &) { stream.sync(value); });
  syncItems(stream, items);
  stream.sync(randomSeed);
  stream.sync(gameType);
  return !stream.err();
}

bool VelmoraSaveState::valid() const {
  if (facing > kUpLeft || gameType > VelmoraGameType::kFull) return false;
  if (!velmoraEditionHasRoom(gameType, room) || !withinBounds(shack)) return false;
  // Outside the shack, position and camera are not tested here; repair() later brings the actor
  // into the room.
  const bool inShack = room >= kVelmoraShack && room <= Place::kShackUnused;
  return !inShack || (actorX <= kShackCorner.x && actorY <= kShackCorner.y && cameraX <= kShackCameraLimit);
}

void VelmoraSaveState::repair(Common::Point roomSize) {
  visitStory(*this, [](auto &value, const Field &field) {
    // Reset and not clamped: a stage that is too high says nothing about how far the story had
    // come.
    if (value > field.highest) value = field.initial;
  });
  items = possibleItems(items, velmoraChapterOf(room));
  // The size must be at least 1 by 1, as std::clamp needs a lower bound that is not above the
  // upper one. A room 640 wide allows 0 to 639.
  actorX = int16(std::clamp<int>(actorX, 0, roomSize.x - 1));
  actorY = int16(std::clamp<int>(actorY, 0, roomSize.y - 1));
}

void VelmoraSaveState::traceChanges(VelmoraSaveState before) {
  Common::Array<uint8> old;
  // Wider values are cut to a byte here, but they are never compared. They hold a place, so that
  // both walks stay in step.
  visitStory(before, [&](auto &value, const Field &) { old.push_back(uint8(value)); });
  auto was = old.begin();
  visitStory(*this, [&](auto &value, const Field &field) {
    const bool flag = sizeof(value) == 1;  // the others count, and change with every frame
    if (flag && value != *was) debugC(2, kDebugScene, "Velmora: %s.%s %u -> %u", field.record, field.name, *was, value);
    ++was;
  });
}

void VelmoraSaveState::clearChapter(uint8 chapter) {
  // Assigns a newly made value to each argument in turn, which for a plain number such as
  // upperFloor is 0.
  const auto clear = [](auto &...records) { ((records = std::remove_reference_t<decltype(records)>()), ...); };
  clear(roomState, upperFloor);
  switch (chapter) {
  case Chapter::kHospital: clear(hospital, hospitalItems); break;
  case Chapter::kMuseum: clear(museum, museumItems); break;
  case Chapter::kDesert: clear(desert, desertItems, shack); break;
  case Chapter::kTown: clear(town, townItems); break;
  case Chapter::kHopi: clear(hopi, hopiItems); break;
  case Chapter::kFinale: clear(finale, finaleItems); break;
  }
}

}  // namespace Kestravel::Velmora
