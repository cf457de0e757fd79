/*
 * Keeps settings as text and looks a key up in four maps in turn: this run's values, unsaved
 * changes, the file's values, defaults. load() names the file and refresh() fills the file's map
 * from it. set() records a change, and flushToDisk() works the changes into the file's current
 * text, then counts them as stored.
 */
#include "host/common/config.h"

#include <utility>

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
  // The link itself is examined, so a link to a missing target counts as there but unreadable, and
  // is not taken for an empty file.
  if (std::filesystem::symlink_status(file, ignored).type() == std::filesystem::file_type::not_found)
    return Array<byte>();
  const auto stream = SeekableReadStream::openOnDisk(file);
  if (!stream || stream->size() > kLargestFile) return std::nullopt;
  Array<byte> content = stream->readAll();
  return stream->err() ? std::nullopt : std::optional(std::move(content));
}

bool isRemark(const String &line) {
  const String text = trim(line);
  return text.empty() || text[0] == '#';
}

// Empty: the line sets nothing.
String keyIn(const String &line) {
  const size_t equals = line.find('=');
  return isRemark(line) || equals == String::npos ? "" : trim(line.substr(0, equals));
}

}  // namespace

bool ConfigManager::load(const FSNode &file) {
  _file = file;
  if (refresh()) return true;
  _file.clear();
  return false;
}

bool ConfigManager::refresh() {
  // Read before the old values are cleared, so a failure leaves them in force. If a key occurs
  // twice, its last line wins.
  const auto content = readSettingsFile(_file);
  if (!content) return false;
  _stored.clear();
  unsigned badLines = 0;
  for (const String &line : splitLines(*content)) {
    const String key = keyIn(line);
    if (!key.empty())
      _stored[key] = trim(line.substr(line.find('=') + 1));
    else if (!isRemark(line))
      ++badLines;
  }
  if (badLines) warning("%s: %u lines are not of the form key=value and are ignored", _file.c_str(), badLines);
  return true;
}

Error ConfigManager::flushToDisk() {
  if (_file.empty() || _changed.empty()) return {};
  const auto content = readSettingsFile(_file);
  if (!content)
    return {Error::kWritingFailed, format("Cannot read %s: %s", _file.c_str(), whyUnreadable(_file).c_str())};

  String text;
  // Keys are struck off here as their lines are met; what remains is appended. Lines a=1, b=2 with
  // changes b=3, c=4 become a=1, b=3, c=4.
  Layer added = _changed;
  for (const String &line : splitLines(*content)) {
    const String key = keyIn(line);
    const String *value = find(_changed, key);
    text += (value ? key + '=' + *value : line) + '\n';
    added.erase(key);
  }
  for (const auto &[key, value] : added) text += key + '=' + value + '\n';

  const Error result = replaceFile(_file, Array<byte>(text.begin(), text.end()));
  if (result.code != Error::kNoError) return result;
  // merge() moves over only keys that have no change, so the new values win. If writing failed,
  // the changes are still pending for the next call.
  _changed.merge(_stored);
  _stored = std::exchange(_changed, {});
  return {};
}

bool ConfigManager::hasKey(const String &key) const {
  return _run.contains(key) || _changed.contains(key) || _stored.contains(key) || _defaults.contains(key);
}

String ConfigManager::get(const String &key) const {
  for (const Layer *layer : {&_run, &_changed, &_stored, &_defaults})
    if (const String *value = find(*layer, key)) return *value;
  return {};
}

int ConfigManager::getInt(const String &key) const {
  if (const auto value = parseInt(get(key))) return *value;
  // An unreadable value falls straight to the default, not to the next layer: abc for this run, 5
  // in the file and default 3 give 3.
  const String *byDefault = find(_defaults, key);
  return byDefault ? parseInt(*byDefault).value_or(0) : 0;
}

bool ConfigManager::getBool(const String &key) const {
  if (const auto value = parseBool(get(key))) return *value;
  const String *byDefault = find(_defaults, key);
  return byDefault && parseBool(*byDefault).value_or(false);
}

void ConfigManager::set(const String &key, const String &value) {
  // get() answers an unknown key with empty text, so hasKey() has to tell that from a key set to
  // nothing.
  if (hasKey(key) && get(key) == value) return;
  _changed[key] = value;
  // A value left for this run would hide the new one.
  _run.erase(key);
}

void ConfigManager::setInt(const String &key, int value) { set(key, std::to_string(value)); }

void ConfigManager::setBool(const String &key, bool value) { set(key, value ? "true" : "false"); }

void ConfigManager::registerDefault(const String &key, const String &value) { _defaults[key] = value; }

void ConfigManager::setForThisRun(const String &key, const String &value) { _run[key] = value; }

}  // namespace Common
