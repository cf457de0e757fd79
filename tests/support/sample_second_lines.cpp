#include "tests/support/sample_second_lines.h"

#include <cctype>

#include "host/common/text.h"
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
  for (const VelmoraRoomEntry *entry : velmoraRooms())
    for (const VelmoraHotspot &spot : entry->room.hotspots)
      for (String word : Common::splitWords(Common::toUtf8(names.hotspotName(entry->room.number, spot.id)))) {
        if (word.ends_with("'s")) word.resize(word.size() - 2);
        if (std::isupper(word[0])) people.insert(word);
      }
  return people;
}

class RoomLines {
public:
  explicit RoomLines(const VelmoraRoom &room) : _room(room) { _names.load(Common::Language::kEnglish); }

  String text(int number, const Remarked &line) const {
    if (line.speaker != kPlayer) return Common::format("%s: answer %d.", partner().c_str(), number);
    if (line.answer) return Common::format("Question %d?", number);
    const VelmoraHotspot *spot = _room.findHotspot(line.hotspot);
    if (spot && spot->cursor == kTalkCursor) return Common::format("To %s: line %d.", partner().c_str(), number);
    const String name = nameOf(line.hotspot);
    if (name.empty()) return kNothingSpecial;
    return Common::format(std::isupper(name[0]) ? "Hm, %s ..." : "Hm, the %s ...", name.c_str());
  }

private:
  String nameOf(uint8 hotspot) const { return Common::toUtf8(_names.hotspotName(_room.number, hotspot)); }

  String partner() const {
    for (const VelmoraHotspot &spot : _room.hotspots)
      if (spot.cursor == kTalkCursor && !nameOf(spot.id).empty()) return nameOf(spot.id);
    return "Somebody";
  }

  const VelmoraRoom &_room;
  VelmoraStrings _names;
};

}  // namespace

// What he says of his items: it tells which of them go together.
void addItemLines(TextLines &lines) {
  VelmoraStrings names;
  names.load(Common::Language::kEnglish);
  VelmoraSaveState story;
  VelmoraInventory inventory(names, story);
  std::map<int, String> texts;  // by cue
  for (uint8 chapter = 1; chapter <= kVelmoraLastChapter; ++chapter) {
    inventory.startChapter(chapter);
    const int items = kChapterRules[chapter].examineCue ? kVelmoraChapters[chapter].items : 0;
    for (int item = 1; item <= items; ++item) {
      String text = "This is: " + Common::toUtf8(inventory.name(uint8(item))) + ".";
      for (int other = 1; other <= items; ++other)
        if (findItemRule(uint8(item), uint8(other), inventory, story))
          text += " It goes with: " + Common::toUtf8(inventory.name(uint8(other))) + ".";
      texts[kChapterRules[chapter].examineCue + item] = text;
    }
  }
  lines.fixed = [texts](int record) {
    const auto text = texts.find(record - 1);
    return text == texts.end() ? "That is no use here." : text->second;
  };
}

void addRoomLines(TextLines &lines) {
  const SampleCaseNames cases("velmora", people());
  for (const VelmoraRoomEntry *entry : velmoraRooms()) {
    const VelmoraRoom &room = entry->room;
    if (room.number == kVelmoraShack || room.number >= kFirstPresentation) continue;
    const int stage = room.textStage();
    for (int cue = 0; cue < kCues; ++cue)
      for (int line = 0; line < kLinesOfCue; ++line) lines.say(stage, {cue, line}, kNothingSpecial);
    const RoomLines said(room);
    for (const auto &[place, line] : rehearse(room).lines) lines.say(stage, place, said.text(place.second, line));
    for (const auto &[place, line] : cases.in(room.number)) lines.say(stage, place, line);
  }
}

}  // namespace Kestravel::Velmora
