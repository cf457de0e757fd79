// What the source calls a constant: constantName<&Scene7030::takeBone>() is "takeBone", constantName<3>() is "3".
#pragma once

#include <source_location>
#include <string_view>

namespace Common {

template <auto kConstant>
constexpr const char *functionNamedAfter() {
  return std::source_location::current().function_name();  // ends in "kConstant = &Scene7030::takeBone]"
}

template <auto kConstant>
constexpr std::string_view constantName() {
  std::string_view name = functionNamedAfter<kConstant>();
  name.remove_suffix(1);
  return name.substr(name.find_last_of(" :&)") + 1);
}

}  // namespace Common
