/*
 * Works out what can be clicked on in a scene from the names of its actions. The first word of a
 * name gives the verb, the others the thing and perhaps an item for it; things of one name are
 * merged where they fit together. Nameless ways out then get names, things get their spots, and
 * gaps among the handlers are filled with remarks. The order matters: spots are matched by
 * handler, so they come before handlers are cleared, and remarks go wherever a 0 is left.
 */
#include "tests/support/sample_things.h"

#include <set>

#include "core/gameplay_state.h"
#include "interface/hotspot_table.h"
#include "interface/inventory_handlers.h"
#include "resources/game_strings.h"
#include "tests/support/sample_scene.h"
#include "tests/support/sample_walkthrough.h"
#include "tests/support/sample_words.h"

using namespace Kestravel;
using Common::Array;
using Common::String;

namespace {

// First words of action names and the verbs they stand for. A word that is not listed makes the
// action a Use, and the word itself goes into the box.
constexpr struct FirstWord {
  std::string_view word;
  Verb verb;
} kFirstWords[] = {{"address", kTalk}, {"approach", kWalk}, {"climb", kWalk}, {"close", kClose}, {"cross", kWalk},
                   {"enter", kWalk},   {"give", kGive},     {"go", kWalk},    {"leave", kWalk},  {"look", kLook},
                   {"open", kOpen},    {"ride", kWalk},     {"take", kTake},  {"talk", kTalk},   {"travel", kWalk},
                   {"use", kUse},      {"walk", kWalk}};

// Whoever is talked to in Bruno's Room is Bruno.
String hostOf(uint16 scene) {
  // "Blind Man's Room" gives "Blind Man"; a room without an owner in its name gives "Somebody".
  const String room = SampleWords::room(scene);
  const size_t end = room.find("'s ");
  return end == String::npos ? "Somebody" : room.substr(0, end);
}

// Something taken for nothing is "takeBone"; if an item has to be used for it, "getBone". A pickup
// that gives nothing is named after the item it uses up.
String pickupName(const Pickup &pickup, uint8 owner) {
  if (!pickup.gives) return "use" + SampleWords::itemIdentifier(owner, pickup.uses);
  return (pickup.uses ? "get" : "take") + SampleWords::itemIdentifier(owner, pickup.gives);
}

// Good for one search: the things pile up in _things while the steps of find() change them in
// place.
class ThingFinder {
public:
  // The configuration is kept by reference and has to outlive the finder.
  explicit ThingFinder(const PlayableSceneConfig &config) : _config(config) {}

  // Callable on a temporary or moved finder, because it moves the result out.
  Array<SampleThing> find() &&;

private:
  void add(const SceneAction &action);
  void add(const SampleThing &thing, uint16 handler);
  uint8 itemNamed(const String &identifier) const;
  void nameWayOut();
  void putOnSpots();
  void dealOutRemarks();

  const PlayableSceneConfig &_config;
  const uint8 _owner = _config.character == Character::kZuz ? kOwnerZuz : kOwnerDuz;
  const KestravelGameStrings _strings{Common::Language::kEnglish};
  Array<SampleThing> _things;
};

Array<SampleThing> ThingFinder::find() && {
  for (const SceneAction &action : _config.actions)
    if (action.first > InventoryHandler::kFirstOfRooms && !nameOfAction(_config, action).empty()) add(action);
  nameWayOut();
  putOnSpots();
  for (SampleThing &thing : _things) {
    thing.withItem = InventoryHandler::kRefuse;
    // Later verbs overwrite earlier ones, so Use wins over Give, Give over Open, and Open over
    // Close. This has to be read before Give is cleared below.
    for (const Verb verb : {kClose, kOpen, kGive, kUse})
      if (thing.handlers[verb]) thing.withItem = thing.handlers[verb];
    thing.handlers[kGive] = 0;  // nothing is given with empty hands
    // Without the item the deed must not happen. The handler stays reachable through withItem, and
    // a remark takes its place under the verb.
    if (thing.item) thing.handlers[thing.verb] = 0;
    // Opening a way out also goes through it. As withItem is settled by now, this does not make an
    // item work on the door.
    if (thing.verb == kWalk && !thing.handlers[kOpen]) thing.handlers[kOpen] = thing.handlers[kWalk];
  }
  dealOutRemarks();
  return std::move(_things);
}

// "giveBoneToDog" is Give for the dog; "drawPunch", which no verb says, is Use for the punch.
void ThingFinder::add(const SceneAction &action) {
  const String identifier = nameOfAction(_config, action);
  const WalkthroughAction inStory = inWalkthrough(identifier);
  Array<String> words = SampleWords::split(identifier);
  std::erase_if(words, [](const String &word) { return std::isdigit(word[0]); });
  const auto known = std::ranges::find(kFirstWords, words[0], &FirstWord::word);
  // "leaveBone" puts something down, while "leave" alone or "leaveThroughDoor" is a way out.
  const bool leavesThing = words[0] == "leave" && words.size() > 1 && !SampleWords::isLink(words[1]);
  const bool hasVerb = known != std::end(kFirstWords) && !leavesThing;
  // A set with several items, or with the empty string for empty hands, does not name one item
  // that must be used.
  const bool takesItem = inStory.items.size() == 1 && *inStory.items.begin() != "";

  words[0][0] = char(std::toupper(words[0][0]));
  // Links right after the first word belong to the deed: "pickUpBone" becomes "Pick Up" and
  // "Bone".
  const auto name = std::find_if_not(words.begin() + 1, words.end(), SampleWords::isLink);
  SampleThing thing = {.verb = hasVerb ? known->verb : kUse, .pickup = action.pickup};
  if (takesItem && thing.verb == kWalk) thing.verb = kUse;
  thing.deed = hasVerb ? _strings.action(thing.verb) : SampleWords::join({words.begin(), name});
  if (!hasVerb && name == words.end()) std::swap(thing.deed, thing.name);  // "Dig"
  words.erase(words.begin(), name);
  if (words.empty() && thing.verb == kTalk) words = {hostOf(_config.sceneId)};
  if (hasVerb && known->word == "travel") words = {"Other Places"};

  // A link further on may part an item from its target. In "giveBoneToDog" the words are now Bone,
  // To, Dog; Bone is an item, so Dog remains. If the words before the link name no item, they stay
  // part of the thing's name.
  const auto link = std::ranges::find_if(words, SampleWords::isLink);
  if (link != words.end()) thing.item = itemNamed(SampleWords::identifier({words.begin(), link}));
  if (thing.item) words.erase(words.begin(), link + 1);
  // The walk-through overrules the name, and a pickup's own data, further down, overrules both.
  if (takesItem) thing.item = itemNamed(*inStory.items.begin());
  thing.leadsOut = thing.verb == kWalk || (inStory.leadsOut && thing.verb != kTalk && thing.verb != kTake);
  if (action.pickup) thing.item = action.pickup->uses;
  if (thing.item && (action.pickup || thing.deed.empty())) thing.deed = _strings.action(kUse);
  if (thing.item) thing.deed += ": " + SampleWords::item(_owner, thing.item);
  if (!words.empty()) thing.name = SampleWords::label(words);
  thing.identifier = SampleWords::identifier(words);
  add(thing, action.first);
}

// Gives 0 if no item has this name; if several have it, the highest number wins.
uint8 ThingFinder::itemNamed(const String &identifier) const {
  for (uint8 item = kLastInventoryItem; item > 0; --item)
    if (SampleWords::itemIdentifier(_owner, item) == identifier) return item;
  return 0;
}

// Several verbs may be for the same thing. Its box names one of them.
void ThingFinder::add(const SampleThing &thing, uint16 handler) {
  // Merging asks for the same name, a verb still without handler, and boxes that say no more than
  // their verb. So "lookAtDog" and "talkToDog" share one Dog, but "Give: Bone" stays a thing of
  // its own.
  const auto isPlain = [&](const SampleThing &any) { return any.deed == _strings.action(any.verb); };
  const auto takesIn = [&](const SampleThing &other) {
    return other.name == thing.name && !other.handlers[thing.verb] && isPlain(other) && isPlain(thing);
  };
  auto place = std::ranges::find_if(_things, takesIn);
  if (place == _things.end()) {
    place = _things.insert(place, thing);
  } else if (place->verb == kLook) {
    // Looking is the weakest claim to the box: the first other verb replaces it, and later ones
    // just add their handlers.
    place->verb = thing.verb;
    place->deed = thing.deed;
    place->pickup = thing.pickup;
    place->leadsOut = thing.leadsOut;
  }
  place->handlers[thing.verb] = handler;
}

// The room next door to which no other way leads.
void ThingFinder::nameWayOut() {
  Array<String> rooms = SampleWords::roomsBeside(_config.sceneId);
  std::erase_if(rooms, [&](const String &room) { return std::ranges::count(_things, room, &SampleThing::name) > 0; });
  // A bare "leave" has no name yet. With exactly one neighbour left over it must lead there; with
  // none or several the name stays general.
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
      if (thing == _things.end())
        throw std::runtime_error(
            Common::format("Scene %u: sample_scenes/ has handler %u for \"%s\", but its name has not", own.scene,
                           handler, _strings.action(verb).c_str()));
      // One thing may lie on several spots. The copy takes the new spot, and the original keeps
      // its own.
      if (thing->spot) thing = _things.insert(thing, *thing);
      thing->spot = spot;
      free.erase(spot);
    }
    last = own.movingSpots;
  }
  // Moving spots are held back and handed out when the others have run out.
  for (const uint8 spot : last) free.erase(spot);

  for (SampleThing &thing : _things) {
    if (thing.spot) continue;
    if (free.empty()) free.insert(last.begin(), last.end());
    // Free spots go from the highest number down.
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
  // The verb is the outer loop, so each thing gets a remark for Look before one is spent on Open.
  // With three things without Look and four remarks, the fourth goes to the first gap under Open;
  // after that there are refusals.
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

String nameOfAction(const PlayableSceneConfig &config, const SceneAction &action) {
  const uint8 owner = config.character == Character::kZuz ? kOwnerZuz : kOwnerDuz;
  String name;
  switch (action.kind) {
  case SceneAction::kLeaves: name = "goTo" + SampleWords::roomIdentifier(action.state); break;
  case SceneAction::kPicksUp: name = pickupName(*action.pickup, owner); break;
  case SceneAction::kRuns:
    for (const std::string_view part : action.names) name += SampleWords::constant(part);
    // Compared in lower case, so that the word counts wherever it stands in the name.
    if (Common::toLower(name).find("remark") != String::npos) return "";
    break;
  default: return "";
  }
  return name;
}

Array<SampleThing> thingsIn(const PlayableSceneConfig &config) { return ThingFinder(config).find(); }
