#include "tests/support/sample_second_lines.h"

#include <algorithm>
#include <cctype>

#include "host/common/random.h"
#include "host/common/text.h"
#include "tests/support/record_fields.h"
#include "tests/support/sample_case_names.h"
#include "tests/support/sample_second_rehearsal.h"
#include "tests/support/sample_second_rooms.h"
#include "velmora/inventory/inventory.h"
#include "velmora/inventory/item_rules.h"
#include "velmora/media/strings.h"
#include "velmora/state/chapters.h"

namespace Kestravel::Velmora {
namespace {

using Common::String;

constexpr const char *kNothingSpecial = "Hm ...";
constexpr int kCues = 100;
constexpr int kLinesOfCue = 30;

std::set<String> people() {
  VelmoraStrings names;
  names.load(Common::Language::kEnglish);
  std::set<String> people;
  const auto findIn = [&](const Common::U32String &name) {
    for (String word : Common::splitWords(Common::toUtf8(name))) {
      if (word.ends_with("'s")) word.resize(word.size() - 2);
      if (std::isupper(word[0])) people.insert(word);
    }
  };
  for (const VelmoraRoomEntry *entry : velmoraRooms())
    for (const VelmoraHotspot &spot : entry->room.hotspots) findIn(names.hotspotName(entry->room.number, spot.id));
  for (uint8 chapter = 1; chapter <= kVelmoraLastChapter; ++chapter)
    for (uint8 item = 1; item <= kVelmoraChapters[chapter].items; ++item) findIn(names.itemName(chapter, item));
  return people;
}

String withArticle(const String &name) {
  const String first = Common::splitWords(name).front();
  const bool isName = std::isupper(name[0]) && (first == name || first.ends_with("'s"));
  return isName || first == "the" ? name : "the " + name;
}

// What he says of his items: what they go with, now or later.
class ItemLines {
public:
  explicit ItemLines(uint8 chapter) : _chapter(chapter) {
    _names.load(Common::Language::kEnglish);
    _inventory.startChapter(chapter);
    findItems();
    findBoxes();
  }

  std::map<uint8, String> all() const {
    constexpr size_t kMostUses = 3;
    std::map<uint8, String> lines;
    for (uint8 item = 1; item <= kVelmoraChapters[_chapter].items; ++item) {
      String &line = lines[item];
      if (_telling.contains(item)) line = "One look at it is enough once all else is ready. ";
      const auto uses = _uses.find(item);
      if (uses == _uses.end()) {
        if (line.empty()) line = "Who knows what it is for.";
        continue;
      }
      Common::Array<String> names(uses->second.begin(), uses->second.end());
      names.resize(std::min(names.size(), kMostUses));
      line += "It goes with " + names[0];
      for (size_t i = 1; i < names.size(); ++i) line += (i + 1 < names.size() ? ", " : " and ") + names[i];
      line += ".";
    }
    return lines;
  }

private:
  void findItems() {
    constexpr int kTimes = 100;
    Common::RandomSource random("items");
    random.setSeed(_chapter);
    const int items = kVelmoraChapters[_chapter].items;
    for (int time = 0; time < kTimes; ++time) {
      VelmoraSaveState story;
      VelmoraInventory inventory(_names, story);
      inventory.startChapter(_chapter);
      for (uint8 item = 1; item <= items; ++item) inventory.add(item);
      forEachField(
          story, [&](const String &, uint8 &field, uint8 highest) { field = uint8(random.getRandomNumber(highest)); });
      for (uint8 item = 1; item <= items; ++item) {
        const ItemRule *look = findItemRule(item, ItemRule::kExamine, inventory, story);
        if (look && look->effect) _telling.insert(item);
        for (uint8 other = 1; other <= items; ++other)
          if (findItemRule(item, other, inventory, story)) _uses[item].insert(nameOf(other));
      }
    }
  }

  void findBoxes() {
    for (const VelmoraRoomEntry *entry : velmoraRooms()) {
      const VelmoraRoom &room = entry->room;
      if (velmoraChapterOf(room.number) != _chapter || room.number >= kFirstPresentation) continue;
      for (const auto &[hotspot, item] : rehearse(room).tools) {
        const String name = Common::toUtf8(_names.hotspotName(room.number, hotspot));
        if (!name.empty())
          _uses[item].insert(Common::format("%s (%s)", withArticle(name).c_str(), roomName(room.number).c_str()));
      }
    }
  }

  String nameOf(uint8 item) const { return withArticle(Common::toUtf8(_inventory.name(item))); }

  uint8 _chapter;
  VelmoraStrings _names;
  VelmoraSaveState _story;
  VelmoraInventory _inventory{_names, _story};
  std::map<uint8, std::set<String>> _uses;  // by item
  std::set<uint8> _telling;                 // items that a look makes something of
};

class RoomLines {
public:
  explicit RoomLines(const VelmoraRoom &room) : _room(room), _rehearsal(rehearse(room)) {
    _names.load(Common::Language::kEnglish);
    _inventory.startChapter(velmoraChapterOf(room.number));
  }

  String text(const Remarked &line) const {
    if (line.speaker != kPlayer) return (line.speaker == kPartner ? partnerAnswers() : "Somebody else speaks") + ".";
    if (!line.hotspot) return talksOnArrival() ? "I talk." : "I look around.";
    const String name = nameOf(line.hotspot);
    if (name.empty()) return kNothingSpecial;
    const auto cursor = _room.findHotspot(line.hotspot)->cursor;
    const bool isPerson = cursor == kTalkCursor;
    const auto find = _rehearsal.finds.find(line.hotspot);
    const bool looks = line.verb == VelmoraVerb::kLook;
    if (line.item) {
      const bool helps = _rehearsal.tools.contains({line.hotspot, line.item});
      return capitalised(itemName(line.item)) + (helps ? " may help with " : " is no help with ") + name + ".";
    }
    if (isPerson) return looks ? "That is " + name + "." : "I talk with " + name + ".";
    if (find != _rehearsal.finds.end()) return (looks ? "I could take " : "I take ") + itemName(find->second) + ".";
    if (cursor >= kExitUpLeft || _rehearsal.waysOut.contains(line.hotspot))
      return capitalised(name) + (looks ? ". I could go there." : ".");
    if (needsItem(line.hotspot)) return "The right thing would help with " + name + ".";
    if (_rehearsal.busy.contains(line.hotspot)) return (looks ? "I could try " : "I try ") + name + ".";
    return "There is nothing to do with " + name + " now.";
  }

private:
  String nameOf(uint8 hotspot) const {
    const String name = Common::toUtf8(_names.hotspotName(_room.number, hotspot));
    return name.empty() ? name : withArticle(name);
  }

  String itemName(uint8 item) const { return withArticle(Common::toUtf8(_inventory.name(item))); }

  String partnerAnswers() const {
    for (const VelmoraHotspot &spot : _room.hotspots)
      if (spot.cursor == kTalkCursor && !nameOf(spot.id).empty()) return capitalised(nameOf(spot.id)) + " answers";
    return "An answer";
  }

  bool needsItem(uint8 hotspot) const {
    return std::ranges::any_of(_rehearsal.tools, [=](const auto &tool) { return tool.first == hotspot; });
  }

  bool talksOnArrival() const {
    return std::ranges::any_of(_rehearsal.lines,
                               [](const auto &line) { return !line.second.hotspot && line.second.speaker != kPlayer; });
  }

  static String capitalised(String text) {
    text[0] = char(std::toupper(text[0]));
    return text;
  }

  const VelmoraRoom &_room;
  const Rehearsal &_rehearsal;
  VelmoraStrings _names;
  VelmoraSaveState _story;
  VelmoraInventory _inventory{_names, _story};
};

String textOf(int number, const Question &question) {
  const char *kind = "Small talk (%d).";
  if (question.move == Move::kBack || question.move == Move::kBackTwo) kind = "Something else (%d).";
  if (question.move == Move::kEnd) kind = "Goodbye (%d).";
  if (question.leadsOn) kind = "Question %d?";
  return Common::format(kind, number);
}

// Lines of one cue are about the same thing. Those of films are left out.
String remarkOn(int cue, const SampleCaseNames::Lines &lines) {
  const auto line = lines.lower_bound({cue, 0});
  return line == lines.end() || line->first.first != cue ? "" : line->second;
}

}  // namespace

// What he says when he takes or looks at an item. Everything else that all rooms share is a refusal.
void addItemLines(TextLines &lines) {
  std::map<int, String> texts{{kTakingCue, "Got it."}};  // by cue
  for (uint8 chapter = 1; chapter <= kVelmoraLastChapter; ++chapter) {
    if (!kChapterRules[chapter].examineCue) continue;
    for (const auto &[item, text] : ItemLines(chapter).all()) texts[kChapterRules[chapter].examineCue + item] = text;
  }
  lines.fixed = [texts](int record) {
    const auto text = texts.find(record - 1);
    return text == texts.end() ? "That is no use now." : text->second;
  };
}

// Some rooms share their lines. What a case says of one goes before what a rehearsal does.
void addRoomLines(TextLines &lines) {
  const SampleCaseNames cases("velmora", people());
  std::map<int, SampleCaseNames::Lines> said, rehearsed;  // by stage
  for (const VelmoraRoomEntry *entry : velmoraRooms()) {
    const VelmoraRoom &room = entry->room;
    if (room.number == kVelmoraShack || room.number >= kFirstPresentation) continue;
    const int stage = room.textStage();
    const RoomLines texts(room);
    for (const auto &[place, line] : rehearse(room).lines) rehearsed[stage].try_emplace(place, texts.text(line));
    for (const auto &[place, question] : rehearse(room).questions)
      said[stage].try_emplace(place, textOf(place.second, question));
    said[stage].merge(cases.in(room.number));
  }
  for (auto &[stage, texts] : said) {
    texts.insert(rehearsed[stage].begin(), rehearsed[stage].end());
    for (int cue = 0; cue < kCues; ++cue)
      for (int line = 0; line < kLinesOfCue; ++line) texts.try_emplace({cue, line}, remarkOn(cue, rehearsed[stage]));
    for (const auto &[place, text] : texts) lines.say(stage, place, text);
  }
}

}  // namespace Kestravel::Velmora
