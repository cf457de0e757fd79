// What a line of a script is about, in plain words: the name of the test case in which it is said.
#pragma once

#include <map>
#include <set>

#include "host/common/types.h"

class SampleCaseNames {
public:
  SampleCaseNames(const char *folder, std::set<Common::String> people);  // whose names keep their capitals

  using Lines = std::map<std::pair<int, int>, Common::String>;  // by text and variant
  Lines in(int room) const;                                     // 7040: "Not while Joseph watches." for line 8/0

private:
  struct Part {
    Common::String name;
    int number, count;  // of the lines that its case says
  };

  void readCases(const Common::String &source);
  void add(const Common::String &name, int room, const Common::String &said);
  Common::String sentence(const Common::String &name) const;

  std::set<Common::String> _people;
  std::map<int, std::map<std::pair<int, int>, Part>> _rooms;
  std::map<int, Lines> _talks;
};
