#include <utility>

#include "host/common/text.h"
#include "host/gui/dialogs.h"

namespace GUI {

void Debugger::registerCmd(const Common::String &name, Command command) { _commands[name] = std::move(command); }

void Debugger::debugPrintf(const char *format, ...) {
  va_list arguments;
  va_start(arguments, format);
  _output += Common::formatList(format, arguments);
  va_end(arguments);
}

bool Debugger::execute(const Common::String &line) {
  const Common::Array<Common::String> words = Common::splitWords(line);
  if (words.empty()) return true;
  if (words[0] == "exit") return false;

  if (const auto command = _commands.find(words[0]); command != _commands.end()) {
    Common::Array<const char *> arguments;
    for (const Common::String &word : words) arguments.push_back(word.c_str());
    return command->second(int(arguments.size()), arguments.data());
  }

  if (words[0] != "help") debugPrintf("Unknown command '%s'\n", words[0].c_str());
  _output += "Commands:";
  for (const auto &[name, command] : _commands) _output += ' ' + name;
  _output += " help exit\n";
  return true;
}

Common::String Debugger::takeOutput() { return std::exchange(_output, {}); }

}  // namespace GUI
