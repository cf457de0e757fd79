#include "tests/support/room_steps.h"

#include <algorithm>
#include <stdexcept>

#include "host/common/text.h"

namespace Kestravel::Velmora {
namespace {

using Common::String;

Common::Array<String> wordsOf(String text) {
  bool remark = false;
  for (char &letter : text) {
    if (letter == '(') remark = true;
    const bool blank = remark || std::string_view(",|:\n").find(letter) != String::npos;
    if (letter == ')') remark = false;
    if (blank) letter = ' ';
  }
  return Common::splitWords(text);
}

RoomStep readStep(const String &word) {
  const auto number = [&](const String &digits) {
    if (const auto value = Common::parseInt(digits)) return *value;
    throw std::runtime_error("'" + word + "' is no step");
  };
  if (const size_t star = word.find('*'); star != String::npos) {
    RoomStep step = readStep(word.substr(0, star));
    step.times = number(word.substr(star + 1));
    return step;
  }
  if (const size_t sign = word.find_first_of(">+"); sign != String::npos) {
    return {word[sign] == '>' ? RoomStep::kUse : RoomStep::kCombine, number(word.substr(sign + 1)),
            uint8(number(word.substr(0, sign)))};
  }
  if (word == "end") return {RoomStep::kEnd};
  if (word == "c") return {RoomStep::kAnswer, RoomStep::kFirstAnswer};
  switch (word[0]) {
  case 'u': return {RoomStep::kUse, number(word.substr(1))};
  case 'l': return {RoomStep::kLook, number(word.substr(1))};
  case 'x': return {RoomStep::kExamine, number(word.substr(1))};
  case 'c': return {RoomStep::kAnswer, number(word.substr(1))};
  case '=': return {RoomStep::kReceive, number(word.substr(1))};
  default: return {RoomStep::kEnter, number(word)};
  }
}

}  // namespace

Common::Array<RoomStep> readRoomSteps(const String &text) {
  Common::Array<RoomStep> steps;
  for (const String &word : wordsOf(text)) steps.emplace_back(readStep(word)).text = word;
  return steps;
}

}  // namespace Kestravel::Velmora
