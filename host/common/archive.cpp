/*
 * Finds files by name in folders and zip files, and through a SearchSet in several of them at
 * once. A folder is listed once, when its archive is made, so files added later stay unseen; a zip
 * is held whole in memory and a member is unpacked when it is opened. SearchSet keeps its entries
 * sorted by falling priority, so a lookup is a plain walk that stops at the first archive able to
 * answer.
 */
#include "host/common/archive.h"

#include <zip.h>

#include <map>

namespace Common {
namespace {

constexpr uint64 kLargestZipMember = 256 << 20;

// In byte order, so that the same folder always gives the same answers.
Array<FSNode> entriesOf(const FSNode &folder) {
  Array<FSNode> entries;
  std::error_code problem;
  for (std::filesystem::directory_iterator entry(folder, problem), end; !problem && entry != end;
       entry.increment(problem))
    entries.push_back(entry->path());
  std::ranges::sort(entries);
  return entries;
}

class FolderArchive final : public Archive {
public:
  explicit FolderArchive(const FSNode &folder) {
    std::error_code ignored;
    // emplace() keeps the first of names that differ only in case: "Data.bin" sorts before
    // "data.bin" and wins.
    for (const FSNode &entry : entriesOf(folder))
      if (std::filesystem::is_regular_file(entry, ignored)) _files.emplace(toLower(entry.filename()), entry);
  }

  bool hasFile(const Path &name) const override { return _files.contains(toLower(name)); }

  std::unique_ptr<SeekableReadStream> open(const Path &name) const override {
    const auto file = _files.find(toLower(name));
    return file == _files.end() ? nullptr : SeekableReadStream::openOnDisk(file->second);
  }

private:
  std::map<String, FSNode> _files;
};

class ZipArchive final : public Archive {
public:
  explicit ZipArchive(Array<byte> bytes) : _bytes(std::move(bytes)) {
    zip_source_t *source = zip_source_buffer_create(_bytes.data(), _bytes.size(), 0, nullptr);
    if (!source) return;
    _zip.reset(zip_open_from_source(source, ZIP_RDONLY, nullptr));
    // The archive takes over the source only when opening succeeds.
    if (!_zip) zip_source_free(source);
  }

  bool isOpen() const { return _zip && !_bytes.empty(); }

  bool hasFile(const Path &name) const override {
    return zip_name_locate(_zip.get(), name.c_str(), ZIP_FL_NOCASE) >= 0;
  }

  std::unique_ptr<SeekableReadStream> open(const Path &name) const override {
    zip_stat_t member;
    // The size comes from the zip itself, so it is limited before memory is allocated for it.
    if (zip_stat(_zip.get(), name.c_str(), ZIP_FL_NOCASE, &member) != 0 || member.size > kLargestZipMember)
      return nullptr;
    const std::unique_ptr<zip_file_t, decltype(&zip_fclose)> file(zip_fopen_index(_zip.get(), member.index, 0),
                                                                  zip_fclose);
    if (!file) return nullptr;

    // The checksum is compared only by the read that meets the member's end.
    Array<byte> content(member.size + 1);
    // One byte more than the stated size is asked for: a member of 10 bytes must yield exactly 10
    // of 11, so a longer or shorter one is refused.
    if (zip_fread(file.get(), content.data(), content.size()) != int64(member.size)) return nullptr;
    if (zip_fread(file.get(), &content.back(), 1) != 0) return nullptr;
    content.pop_back();
    return std::make_unique<SeekableReadStream>(std::move(content));
  }

private:
  // Declared before _zip and thus destroyed after it: the zip source reads from this buffer
  // without a copy.
  Array<byte> _bytes;
  std::unique_ptr<zip_t, decltype(&zip_discard)> _zip{nullptr, zip_discard};
};

}  // namespace

std::shared_ptr<Archive> openFolder(const FSNode &folder) { return std::make_shared<FolderArchive>(folder); }

std::shared_ptr<Archive> openZip(std::unique_ptr<SeekableReadStream> stream) {
  if (!stream) return nullptr;
  auto archive = std::make_shared<ZipArchive>(stream->readAll());
  return archive->isOpen() ? archive : nullptr;
}

void SearchSet::add(const String &name, std::shared_ptr<Archive> archive, int priority) {
  // Replacing also moves the entry behind others of its priority, and adding a null archive
  // amounts to removing the name.
  remove(name);
  if (!archive) return;
  const auto place = std::ranges::find_if(_entries, [&](const Entry &entry) { return entry.priority < priority; });
  _entries.insert(place, {name, std::move(archive), priority});
}

void SearchSet::remove(const String &name) {
  std::erase_if(_entries, [&](const Entry &entry) { return entry.name == name; });
}

void SearchSet::addSubDirectoriesMatching(const FSNode &parent, const String &pattern, int priority) {
  const size_t slash = pattern.find('/');
  const String wanted = pattern.substr(0, slash);
  std::error_code ignored;
  for (const FSNode &entry : entriesOf(parent)) {
    if (!std::filesystem::is_directory(entry, ignored)) continue;
    if (wanted != "*" && !equalsIgnoreCase(wanted, entry.filename())) continue;
    if (slash == String::npos)
      add(entry, openFolder(entry), priority);
    else
      addSubDirectoriesMatching(entry, pattern.substr(slash + 1), priority);
  }
}

bool SearchSet::hasFile(const Path &name) const {
  return std::ranges::any_of(_entries, [&](const Entry &entry) { return entry.archive->hasFile(name); });
}

std::unique_ptr<SeekableReadStream> SearchSet::open(const Path &name, const Archive *after) const {
  // No entry holds a null archive, so the default `after` is not found and the search starts at
  // the front, as it does for an archive outside the set.
  auto entry = std::ranges::find_if(_entries, [&](const Entry &e) { return e.archive.get() == after; });
  for (entry = entry == _entries.end() ? _entries.begin() : entry + 1; entry != _entries.end(); ++entry)
    if (auto stream = entry->archive->open(name)) return stream;
  return nullptr;
}

}  // namespace Common
