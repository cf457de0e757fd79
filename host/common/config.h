// Settings in three layers: this run, the user's file, defaults.
#pragma once

#include <map>

#include "host/common/types.h"

namespace Common {

class ConfigManager {
public:
  // A missing file is an empty one. False: it is there but cannot be read, and so flushToDisk() leaves it alone.
  bool load(const FSNode &file);
  bool refresh();       // takes over what another copy of the program has written since
  Error flushToDisk();  // writes only what this run has changed; the rest of the file stays as it is then

  bool hasKey(const String &key) const;  // set, or with a default
  String get(const String &key) const;
  int getInt(const String &key) const;  // a value that is no number reads as the default
  bool getBool(const String &key) const;

  void set(const String &key, const String &value);
  void setInt(const String &key, int value);
  void setBool(const String &key, bool value);
  void registerDefault(const String &key, const String &value);
  void setForThisRun(const String &key, const String &value);

private:
  using Layer = std::map<String, String>;

  Layer _run, _changed, _stored, _defaults;
  FSNode _file;
};

}  // namespace Common
