/*
 * Turns the names of constants in the game's code into words, and these into labels for people or
 * identifiers for comparison. Tables of state and item names are built at first use from the
 * enumerations themselves, so a renamed constant changes the words too. Rooms are named by what
 * their states have in common, and neighbours are found by the "From" in state names.
 */
#include "tests/support/sample_words.h"

#include <cctype>
#include <map>

#include "chapter1/mansion.h"
#include "chapter2/egypt.h"
#include "chapter2/sphinx.h"
#include "chapter3/forest.h"
#include "chapter4/castle.h"
#include "chapter5/hotel.h"
#include "chapter5/mine.h"
#include "chapter6/hideout.h"
#include "chapter6/studio.h"
#include "chapter7/mansion.h"
#include "chapter8/shore.h"
#include "core/gameplay_state.h"
#include "core/items.h"
#include "resources/game_strings.h"

using namespace Kestravel;
using Common::Array;
using Common::String;

namespace {

using Names = std::map<uint16, Array<String>>;

constexpr const char *kFrom = "From";
constexpr uint16 kFirstMineScene = 5020;
// Compared with their capitals, so the small first word of an action is never a link.
constexpr std::string_view kLinks[] = {"At", "Back", "Behind", "Down",    "For", "From", "Into", "Of",
                                       "On", "Out",  "Over",   "Through", "To",  "Up",   "With"};

template <typename Value, uint16 kFirst, uint16... kOffsets>
void addNames(Names &names, std::integer_sequence<uint16, kOffsets...>) {
  // If two enumerations name the same value, the first one added keeps it; the order of the calls
  // in states() decides.
  const auto add = [&](uint16 value, std::string_view name) {
    if (name.starts_with('k')) names.emplace(value, SampleWords::split(name));  // others are plain numbers
  };
  (add(kFirst + kOffsets, Common::constantName<Value(kFirst + kOffsets)>()), ...);
}

// Those of the enumeration that kExample belongs to.
template <auto kExample, uint16 kFirst = 0>
void addNamesLike(Names &names) {
  // Tries kFirst and the kLastInventoryItem values after it, for states as well as items. A
  // constant beyond that range gets no words.
  addNames<decltype(kExample), kFirst>(names, std::make_integer_sequence<uint16, 1 + kLastInventoryItem>());
}

const Names &states() {
  static const Names names = [] {
    Names all;
    addNamesLike<kGrateRoom, 1000>(all);
    addNamesLike<kPyramidFromMarket, 2000>(all);
    addNamesLike<kLabyrinth, 2000>(all);
    addNamesLike<kCabin, 3000>(all);
    addNamesLike<kLedge, 4000>(all);
    addNamesLike<kGasPocket, 5000>(all);
    addNamesLike<kDrinkMixer, 5050>(all);
    addNamesLike<kBackstage, 6000>(all);
    addNamesLike<kLair, 6000>(all);
    addNamesLike<kCell, 7000>(all);
    addNamesLike<kCapture, 7000>(all);
    addNamesLike<kBeach, 8000>(all);
    return all;
  }();
  return names;
}

// What the names of its states have in common, without the way in.
Array<String> roomWords(uint16 state) {
  // The ten states that differ in their last digit are one room: 2034 looks at 2030 to 2039. Each
  // name found cuts the result down to the beginning they share.
  std::optional<Array<String>> name;
  for (uint16 first = state / 10 * 10, other = first; other < first + 10; ++other) {
    const auto found = states().find(other);
    if (found == states().end()) continue;
    // "Pyramid From Market" counts as "Pyramid".
    const std::span words(found->second.begin(), std::ranges::find(found->second, kFrom));
    if (!name) name.emplace(words.begin(), words.end());
    name->erase(std::ranges::mismatch(*name, words).in1, name->end());
  }
  if (name) return *name;
  if (!GameplayState::isMineDestination(state)) return {};
  // Destinations in the mine go by tens from 5020, so 5040 is number 2. The text is returned as a
  // single word.
  return {KestravelGameStrings(Common::Language::kEnglish).mineDestination((state - kFirstMineScene) / 10)};
}

Array<String> itemWords(uint8 owner, uint8 item) {
  static const std::array<Names, 2> names = [] {
    std::array<Names, 2> all;
    addNamesLike<DuzItem::kWallet>(all[kOwnerDuz]);
    addNamesLike<ZuzItem::kPunch>(all[kOwnerZuz]);
    return all;
  }();
  // at() throws for an owner outside the table, so the plain index below is in range.
  const auto found = names.at(owner).find(item);
  return found == names[owner].end() ? Array<String>() : found->second;
}

}  // namespace

Array<String> SampleWords::split(std::string_view name) {
  if (name.starts_with('k')) name.remove_prefix(1);
  Array<String> words;
  for (const char letter : name) {
    // A run of digits is one word: "room12B" gives room, 12, B.
    const bool begins =
        std::isupper(letter) || (std::isdigit(letter) && !words.empty() && !std::isdigit(words.back().back()));
    if (words.empty() || begins) words.emplace_back();
    words.back() += letter;
  }
  return words;
}

bool SampleWords::isLink(std::string_view word) { return std::ranges::count(kLinks, word) > 0; }

String SampleWords::join(std::span<const String> words) {
  String text;
  for (const String &word : words) text += (text.empty() ? "" : " ") + word;
  return text;
}

String SampleWords::label(Array<String> words) {
  constexpr size_t kShortestOwner = 4;  // in "Blind Mans Room"
  std::ranges::replace(words, "Find", "Thing");
  std::ranges::replace(words, "Finds", "Things");
  for (size_t i = 0; i + 1 < words.size(); ++i) {
    // "Blind Mans Room" gets its apostrophe; "Gas Pocket" is spared by the length. The last word
    // has nothing to own, and neither has one before a link, as in "Stairs To Cellar".
    const bool ownsNext = words[i].ends_with('s') && words[i].size() >= kShortestOwner && words[i] != "This";
    if (ownsNext && !isLink(words[i + 1])) words[i].insert(words[i].size() - 1, "'");
  }
  return join(words);
}

String SampleWords::identifier(std::span<const String> words) {
  String name;
  for (const String &word : words) name += word;
  // A word can hold blanks if it came as a whole text, like a mine destination.
  std::erase(name, ' ');
  return name;
}

// A state's constant becomes the name of its room, so the way in is dropped; another constant just
// loses its k, and a name without k stays as it is.
String SampleWords::constant(std::string_view name) {
  if (!name.starts_with('k')) return String(name);
  const auto state = std::ranges::find(states(), split(name), &Names::value_type::second);
  return state == states().end() ? String(name.substr(1)) : roomIdentifier(state->first);
}

String SampleWords::item(uint8 owner, uint8 item) { return label(itemWords(owner, item)); }
String SampleWords::itemIdentifier(uint8 owner, uint8 item) { return identifier(itemWords(owner, item)); }
String SampleWords::room(uint16 state) { return label(roomWords(state)); }
String SampleWords::roomIdentifier(uint16 state) { return identifier(roomWords(state)); }

// A state named "PyramidFromMarket" shows that the Pyramid can be reached from the Market, so the
// Market has it as a neighbour. Several states of one room count once.
Array<String> SampleWords::roomsBeside(uint16 state) {
  Array<String> rooms;
  const String ending = kFrom + roomIdentifier(state);
  for (const auto &[other, words] : states()) {
    const String name = room(other);
    // Rooms in different thousands are not neighbours, even if the names would fit.
    const bool leadsThere = other / 1000 == state / 1000 && identifier(words).ends_with(ending);
    if (leadsThere && !std::ranges::count(rooms, name)) rooms.push_back(name);
  }
  return rooms;
}
