#include "host/common/config.h"

#include "host/common/log.h"
#include "host/common/stream.h"
#include "host/common/text.h"

namespace Common {
namespace {

constexpr int64 kLargestFile = 1 << 20;

const String *find(const std::map<String, String> &layer, const String &key) {
  const auto entry = layer.find(key);
  return entry == layer.end() ? nullptr : &entry->second;
}

std::optional<bool> parseBool(const String &text) {
  const String small = toLower(text);
  if (small == "true" || small == "yes" || small == "1") return true;
  if (small == "false" || small == "no" || small == "0") return false;
  return std::nullopt;
}

std::optional<Array<byte>> readSettingsFile(const FSNode &file) {
  std::error_code ignored;
  if (std::filesystem::symlink_status(file, ignored).type() == std::filesystem::file_type::not_found)
    return Array<byte>();
  const auto stream = SeekableReadStream::openOnDisk(file);
  if (!stream || stream->size() > kLargestFile) return std::nullopt;
  Array<byte> content = stream->readAll();
  return stream->err() ? std::nullopt : std::optional(std::move(content));
}

}  // namespace

bool ConfigManager::load(const FSNode &file) {
  const auto content = readSettingsFile(file);
  _file = content ? file : FSNode();
  if (!content) return false;

  unsigned badLines = 0;
  for (const String &line : splitLines(*content)) {
    const String text = trim(line);
    if (text.empty() || text[0] == '#') continue;
    const size_t equals = text.find('=');
    if (equals == 0 || equals == String::npos)
      ++badLines;
    else
      _stored[trim(text.substr(0, equals))] = trim(text.substr(equals + 1));
  }
  if (badLines) warning("%s: %u lines are not of the form key=value and are ignored", file.c_str(), badLines);
  return true;
}

bool ConfigManager::flushToDisk() {
  if (_file.empty()) return true;
  WriteStream out;
  for (const auto &[key, value] : _stored) {
    const String line = key + '=' + value + '\n';
    out.write(line.data(), line.size());
  }
  return replaceFile(_file, out.bytes());
}

bool ConfigManager::hasKey(const String &key) const {
  return _run.contains(key) || _stored.contains(key) || _defaults.contains(key);
}

String ConfigManager::get(const String &key) const {
  for (const Layer *layer : {&_run, &_stored, &_defaults})
    if (const String *value = find(*layer, key)) return *value;
  return {};
}

int ConfigManager::getInt(const String &key) const {
  if (const auto value = parseInt(get(key))) return *value;
  const String *byDefault = find(_defaults, key);
  return byDefault ? parseInt(*byDefault).value_or(0) : 0;
}

bool ConfigManager::getBool(const String &key) const {
  if (const auto value = parseBool(get(key))) return *value;
  const String *byDefault = find(_defaults, key);
  return byDefault && parseBool(*byDefault).value_or(false);
}

void ConfigManager::set(const String &key, const String &value) {
  _stored[key] = value;
  _run.erase(key);
}

void ConfigManager::setInt(const String &key, int value) { set(key, std::to_string(value)); }

void ConfigManager::setBool(const String &key, bool value) { set(key, value ? "true" : "false"); }

void ConfigManager::registerDefault(const String &key, const String &value) { _defaults[key] = value; }

void ConfigManager::setForThisRun(const String &key, const String &value) { _run[key] = value; }

}  // namespace Common
