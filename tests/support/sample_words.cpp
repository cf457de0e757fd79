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

template <typename Value, uint16 kFirst, uint16... kOffsets>
void addNames(Names &names, std::integer_sequence<uint16, kOffsets...>) {
  const auto add = [&](uint16 value, std::string_view name) {
    if (name.starts_with('k')) names.emplace(value, SampleWords::split(name));  // others are plain numbers
  };
  (add(kFirst + kOffsets, Common::constantName<Value(kFirst + kOffsets)>()), ...);
}

// Those of the enumeration that kExample belongs to.
template <auto kExample, uint16 kFirst = 0>
void addNamesLike(Names &names) {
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

}  // namespace

Array<String> SampleWords::split(std::string_view name) {
  if (name.starts_with('k')) name.remove_prefix(1);
  Array<String> words;
  for (const char letter : name) {
    const bool begins =
        std::isupper(letter) || (std::isdigit(letter) && !words.empty() && !std::isdigit(words.back().back()));
    if (words.empty() || begins) words.emplace_back();
    words.back() += letter;
  }
  return words;
}

String SampleWords::join(std::span<const String> words) {
  String text;
  for (const String &word : words) text += (text.empty() ? "" : " ") + word;
  return text;
}

String SampleWords::identifier(String words) {
  std::erase(words, ' ');
  return words;
}

String SampleWords::constant(std::string_view name) {
  if (!name.starts_with('k')) return String(name);
  const auto state = std::ranges::find(states(), split(name), &Names::value_type::second);
  return state == states().end() ? String(name.substr(1)) : room(state->first);
}

String SampleWords::item(uint8 owner, uint8 item) {
  static const std::array<Names, 2> names = [] {
    std::array<Names, 2> all;
    addNamesLike<DuzItem::kWallet>(all[kOwnerDuz]);
    addNamesLike<ZuzItem::kPunch>(all[kOwnerZuz]);
    return all;
  }();
  const auto found = names.at(owner).find(item);
  return found == names[owner].end() ? "" : join(found->second);
}

// What the names of its states have in common, without the way in.
String SampleWords::room(uint16 state) {
  std::optional<Array<String>> name;
  for (uint16 first = state / 10 * 10, other = first; other < first + 10; ++other) {
    const auto found = states().find(other);
    if (found == states().end()) continue;
    const std::span words(found->second.begin(), std::ranges::find(found->second, kFrom));
    if (!name) name.emplace(words.begin(), words.end());
    name->erase(std::ranges::mismatch(*name, words).in1, name->end());
  }
  if (name) return join(*name);
  return GameplayState::isMineDestination(state)
             ? KestravelGameStrings(Common::Language::kEnglish).mineDestination((state - kFirstMineScene) / 10)
             : "";
}

Array<String> SampleWords::roomsBeside(uint16 state) {
  Array<String> rooms;
  const String ending = Common::String(kFrom) + " " + room(state);
  for (const auto &[other, words] : states()) {
    const String name = room(other);
    const bool leadsThere = other / 1000 == state / 1000 && join(words).ends_with(ending);
    if (leadsThere && !std::ranges::count(rooms, name)) rooms.push_back(name);
  }
  return rooms;
}
