// Named collections of files, and the search path that is made of them.
#pragma once

#include "host/common/stream.h"

namespace Common {

// Names count without regard to case.
class Archive {
public:
  virtual ~Archive() = default;
  virtual bool hasFile(const Path &name) const = 0;
  virtual std::unique_ptr<SeekableReadStream> open(const Path &name) const = 0;  // none: the next archive is asked
};

std::shared_ptr<Archive> openFolder(const FSNode &folder);                     // its files, not its sub-folders
std::shared_ptr<Archive> openZip(std::unique_ptr<SeekableReadStream> stream);  // none: no zip file

// Higher priority first; within one priority, first added first.
class SearchSet {
public:
  void add(const String &name, std::shared_ptr<Archive> archive, int priority = 0);  // replaces one of that name
  void remove(const String &name);

  // Each part of `pattern` is matched against one folder level; "*" is any name.
  void addSubDirectoriesMatching(const FSNode &parent, const String &pattern, int priority);

  bool hasFile(const Path &name) const;
  std::unique_ptr<SeekableReadStream> open(const Path &name, const Archive *after = nullptr) const;

private:
  struct Entry {
    String name;
    std::shared_ptr<Archive> archive;
    int priority;
  };

  Array<Entry> _entries;
};

}  // namespace Common
