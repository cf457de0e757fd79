// Turns the second game's text files into the catalogue that the engine reads.
#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <string_view>
#include <vector>

class TextCatalogue {
public:
  // Takes the lines `key = "text"`; empty lines and those that begin with ';' are passed over.
  // Throws std::runtime_error with "name:line: reason" at the first bad one.
  void addFile(const std::string &name, std::string_view content);

  const std::map<std::string, std::string> &texts() const { return _texts; }

  // 'VMTX', u16 version, u32 count, then for each text {u16 length, key, u16 length, UTF-8 text}.
  std::vector<uint8_t> bytes() const;

private:
  const char *addLine(std::string_view line);

  std::map<std::string, std::string> _texts;
};
