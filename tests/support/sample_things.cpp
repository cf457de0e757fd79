#include "tests/support/sample_things.h"

#include <cassert>
#include <set>

#include "core/gameplay_state.h"
#include "interface/hotspot_table.h"
#include "interface/inventory_handlers.h"
#include "tests/support/sample_scene.h"
#include "tests/support/sample_words.h"

using namespace Kestravel;
using Common::Array;
using Common::String;

namespace {

constexpr struct FirstWord {
  std::string_view word;
  Verb verb;
} kFirstWords[] = {{"address", kTalk}, {"approach", kWalk}, {"climb", kWalk}, {"close", kClose}, {"cross", kWalk},
                   {"enter", kWalk},   {"give", kGive},     {"go", kWalk},    {"leave", kWalk},  {"look", kLook},
                   {"open", kOpen},    {"ride", kWalk},     {"take", kTake},  {"talk", kTalk},   {"travel", kWalk},
                   {"use", kUse},      {"walk", kWalk}};
constexpr std::string_view kLinks[] = {"At",   "Back", "Behind", "Down",    "For", "From",
                                       "Into", "On",   "Out",    "Through", "To",  "Up"};

// Whoever is talked to in "Brunos Room" is Bruno.
String hostOf(uint16 scene) {
  const String room = SampleWords::room(scene);
  const size_t end = room.rfind("s ");
  return end == String::npos ? "Somebody" : room.substr(0, end);
}

class ThingFinder {
public:
  explicit ThingFinder(const PlayableSceneConfig &config) : _config(config) {}

  Array<SampleThing> find() &&;

private:
  void add(const SceneAction &action);
  SampleThing &add(Verb verb, const String &name, uint16 handler);
  uint8 itemIn(std::span<const Common::String> words) const;
  void nameWayOut();
  void putOnSpots();
  void dealOutRemarks();

  const PlayableSceneConfig &_config;
  Array<SampleThing> _things;
};

Array<SampleThing> ThingFinder::find() && {
  for (const SceneAction &action : _config.actions)
    if (action.first > InventoryHandler::kFirstOfRooms && !nameOfAction(_config, action).empty()) add(action);
  nameWayOut();
  putOnSpots();
  for (SampleThing &thing : _things) {
    thing.withItem = InventoryHandler::kRefuse;
    for (const Verb verb : {kClose, kOpen, kGive, kUse})
      if (thing.handlers[verb]) thing.withItem = thing.handlers[verb];
    thing.handlers[kGive] = 0;  // nothing is given with empty hands
    if (thing.verb == kWalk && !thing.handlers[kOpen]) thing.handlers[kOpen] = thing.handlers[kWalk];
  }
  dealOutRemarks();
  return std::move(_things);
}

// "lookAtBowl" is Look for the bowl; "drawPunch", which no verb says, is Use for a thing of that name.
void ThingFinder::add(const SceneAction &action) {
  Array<String> words = SampleWords::split(nameOfAction(_config, action));
  std::erase_if(words, [](const String &word) { return std::isdigit(word[0]); });
  const auto isLink = [](const String &word) { return std::ranges::count(kLinks, word) > 0; };
  const auto known = std::ranges::find(kFirstWords, words[0], &FirstWord::word);
  const bool leavesThing = words[0] == "leave" && words.size() > 1 && !isLink(words[1]);
  if (known == std::end(kFirstWords) || leavesThing) {
    words[0][0] = char(std::toupper(words[0][0]));
    add(kUse, SampleWords::join(words), action.first);
    return;
  }
  words.erase(words.begin());
  words.erase(words.begin(), std::ranges::find_if_not(words, isLink));
  if (words.empty() && known->verb == kTalk) words = {hostOf(_config.sceneId)};
  if (known->word == "travel") words = {"Other Places"};
  SampleThing &thing = add(known->verb, SampleWords::join(words), action.first);
  if (known->verb == kGive) thing.item = itemIn(words);
}

// The bone for "Bone To Dog".
uint8 ThingFinder::itemIn(std::span<const String> words) const {
  const uint8 owner = _config.character == Character::kZuz ? kOwnerZuz : kOwnerDuz;
  const String name = SampleWords::join({words.begin(), std::ranges::find(words, "To")});
  for (uint8 item = kLastInventoryItem; item > 0; --item)
    if (SampleWords::item(owner, item) == name) return item;
  return 0;
}

SampleThing &ThingFinder::add(Verb verb, const String &name, uint16 handler) {
  const auto isFree = [&](const SampleThing &thing) { return thing.name == name && !thing.handlers[verb]; };
  auto thing = std::ranges::find_if(_things, isFree);
  if (thing == _things.end()) thing = _things.insert(thing, {.name = name});
  thing->handlers[verb] = handler;
  if (thing->verb == kLook) thing->verb = verb;
  return *thing;
}

// The room next door to which no other way leads.
void ThingFinder::nameWayOut() {
  Array<String> rooms = SampleWords::roomsBeside(_config.sceneId);
  std::erase_if(rooms, [&](const String &room) { return std::ranges::count(_things, room, &SampleThing::name) > 0; });
  for (SampleThing &thing : _things)
    if (thing.name.empty()) thing.name = rooms.size() == 1 ? rooms[0] : "Way Out";
}

void ThingFinder::putOnSpots() {
  std::set<uint8> free;
  for (uint8 spot = 1; spot < SceneHotspotTable::kItemCount; ++spot) free.insert(spot);
  Array<uint8> last;
  for (const SampleScene &own : Registered<SampleScene>::all()) {
    if (own.scene != _config.sceneId) continue;
    for (const auto &[spot, verb, handler] : own.handlers) {
      const auto has = [&](const SampleThing &thing) { return thing.handlers[verb] == handler; };
      auto thing = std::ranges::find_if(_things, has);
      assert(thing != _things.end());
      if (thing->spot) thing = _things.insert(thing, *thing);
      thing->spot = spot;
      free.erase(spot);
    }
    last = own.movingSpots;
  }
  for (const uint8 spot : last) free.erase(spot);

  for (SampleThing &thing : _things) {
    if (thing.spot) continue;
    if (free.empty()) free.insert(last.begin(), last.end());
    thing.spot = *free.rbegin();
    free.erase(thing.spot);
  }
}

// What only makes him say a line is there for who tries the other verbs.
void ThingFinder::dealOutRemarks() {
  Array<uint16> remarks;
  for (const SceneAction &action : _config.actions)
    for (uint16 handler = action.first; nameOfAction(_config, action).empty() && handler <= action.last; ++handler)
      remarks.push_back(handler);

  auto remark = remarks.begin();
  for (const Verb verb : {kLook, kOpen, kClose, kTalk, kTake, kUse, kGive}) {
    for (SampleThing &thing : _things) {
      if (thing.handlers[verb]) continue;
      thing.handlers[verb] = remark == remarks.end() ? uint16(InventoryHandler::kRefuse) : *remark++;
    }
  }
  for (SampleThing &thing : _things)
    if (!thing.handlers[kWalk]) thing.handlers[kWalk] = kOnlyWalksHandler;
}

}  // namespace

static String pickupName(const Pickup &pickup, uint8 owner) {
  if (!pickup.gives) return "use" + SampleWords::item(owner, pickup.uses);
  return (pickup.uses ? "get" : "take") + SampleWords::item(owner, pickup.gives);
}

String nameOfAction(const PlayableSceneConfig &config, const SceneAction &action) {
  const uint8 owner = config.character == Character::kZuz ? kOwnerZuz : kOwnerDuz;
  String name;
  switch (action.kind) {
  case SceneAction::kLeaves: name = "goTo" + SampleWords::room(action.state); break;
  case SceneAction::kPicksUp: name = pickupName(*action.pickup, owner); break;
  case SceneAction::kRuns:
    for (const std::string_view part : action.names) name += SampleWords::constant(part);
    if (Common::toLower(name).find("remark") != String::npos) return "";
    break;
  default: return "";
  }
  return SampleWords::identifier(name);
}

Array<SampleThing> thingsIn(const PlayableSceneConfig &config) { return ThingFinder(config).find(); }
