#include "tests/support/sample_case_names.h"

#include <filesystem>
#include <regex>

#include "tests/support/formats.h"
#include "tests/support/sample_talk.h"
#include "tests/support/sample_words.h"
#include "tests/support/test_files.h"

using Common::Array;
using Common::String;

namespace {

constexpr int kStatesPerRoom = 10;
constexpr int kAnyVariant = -1, kLastVariant = 5;  // of those that a script picks from

}  // namespace

// The tables are read from their source: to link them would take the whole test program.
SampleCaseNames::SampleCaseNames(const char *folder, std::set<String> people) : _people(std::move(people)) {
  for (const auto &file : std::filesystem::recursive_directory_iterator(testsFolder() / folder)) {
    if (!file.path().native().ends_with("_test.cpp")) continue;
    const Bytes source = readFile(file.path());
    readCases({source.begin(), source.end()});
  }
}

SampleCaseNames::Lines SampleCaseNames::in(int room) const {
  Lines lines;
  const auto found = _rooms.find(room / kStatesPerRoom);
  if (found == _rooms.end()) return lines;
  for (const auto &[line, part] : found->second) {
    const char *ending = part.number < part.count ? " ..." : ".";
    const auto [text, variant] = line;
    const bool any = variant == kAnyVariant;  // comes before the text's single variants
    for (int each = any ? 0 : variant; each <= (any ? kLastVariant : variant); ++each)
      lines[{text, each}] = sentence(part.name) + ending;
  }
  if (const auto talks = _talks.find(room / kStatesPerRoom); talks != _talks.end())
    lines.insert(talks->second.begin(), talks->second.end());
  return lines;
}

void SampleCaseNames::readCases(const String &source) {
  static const std::regex kField(R"re(\.(name|state|room|picks|said|says) = (\d+|\{[^}]*\}|"[^"]*"(\s+"[^"]*")*))re");
  String name;
  int room = 0, lastPick = 0;
  for (std::sregex_iterator field(source.begin(), source.end(), kField), end; field != end; ++field) {
    const String key = field->str(1), value = field->str(2);
    if (key == "name") {
      name = value.substr(1, value.size() - 2);
      lastPick = 0;
    } else if (key == "picks") {
      lastPick = std::stoi(value.substr(value.find_last_of("{ ") + 1));
    } else if (key == "state" || key == "room") {
      room = std::stoi(value) / kStatesPerRoom;
    } else {
      add(name, room, value);
      _talks[room].merge(linesOfTalk(value, lastPick, sentence(name) + "."));
    }
  }
}

// Where several cases say a line, the shortest tells most of it.
void SampleCaseNames::add(const String &name, int room, const String &said) {
  static const std::regex kLine(R"([ "](\d+)/(\d+|\*))");
  const bool hasMenu = said.find('[') != String::npos;
  Array<std::pair<int, int>> lines;
  for (std::sregex_iterator line(said.begin(), said.end(), kLine), end; line != end; ++line)
    if (const int text = std::stoi(line->str(1)); text < kFirstTalk || !hasMenu)
      lines.emplace_back(text, line->str(2) == "*" ? kAnyVariant : std::stoi(line->str(2)));

  const int count = int(lines.size());
  for (int number = 0; const auto &line : lines) {
    const Part part{name, ++number, count};
    const auto [known, isNew] = _rooms[room].try_emplace(line, part);
    if (!isNew && count < known->second.count) known->second = part;
  }
}

// "NotWhileJosephWatches": only the first word and names begin with a capital.
String SampleCaseNames::sentence(const String &name) const {
  Array<String> words = SampleWords::split(name);
  for (String &word : words) {
    const bool isTheirs = word.ends_with('s') && _people.contains(word.substr(0, word.size() - 1));
    if (isTheirs)
      word.insert(word.size() - 1, "'");
    else if (&word != &words[0] && !_people.contains(word))
      word = Common::toLower(word);
  }
  return SampleWords::join(words);
}
