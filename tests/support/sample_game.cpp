#include "tests/support/sample_game.h"

void SampleGame::provide(const Common::Path &name, std::function<Bytes()> build) {
  _files[Common::toLower(name)] = {.name = name,
                                   .build = [build = std::move(build)](const Chunks &) { return build(); }};
}

void SampleGame::provideChunks(const Common::Path &name, std::function<Chunks()> build,
                               std::function<Bytes(const Chunks &)> pack) {
  const auto buildFile = [build = std::move(build), pack = std::move(pack)](Chunks changed) {
    changed.merge(build());
    return pack(changed);
  };
  _files[Common::toLower(name)] = {.name = name, .build = buildFile, .madeOfChunks = true};
}

void SampleGame::link(const Common::Path &name, const Common::Path &target) {
  _files[Common::toLower(name)] = {.name = name, .target = target};
}

void SampleGame::set(const Common::Path &name, Bytes data) {
  provide(name, [data = std::move(data)] { return data; });
}

void SampleGame::setChunk(const Common::Path &archive, int chunk, Bytes data) {
  File &file = _files.at(Common::toLower(archive));
  if (!file.madeOfChunks) throw std::logic_error(archive + " is not made of chunks");
  file.changed[chunk] = std::move(data);
  file.built.reset();
}

void SampleGame::remove(const Common::Path &name) { _files.erase(Common::toLower(name)); }

void SampleGame::buildAll() const {
  for (const auto &[key, file] : _files) open(key);
}

void SampleGame::writeTo(const Common::FSNode &folder) const {
  std::filesystem::create_directories(folder);
  for (const auto &[key, file] : _files) {
    std::filesystem::remove(folder / file.name);
    if (file.target.empty())
      writeFile(folder / file.name, file.build(file.changed));
    else
      std::filesystem::create_symlink(file.target, folder / file.name);
  }
}

bool SampleGame::hasFile(const Common::Path &name) const { return _files.contains(Common::toLower(name)); }

std::unique_ptr<Common::SeekableReadStream> SampleGame::open(const Common::Path &name) const {
  const auto entry = _files.find(Common::toLower(name));
  if (entry == _files.end()) return nullptr;
  const File &file = entry->second;
  if (!file.target.empty()) return open(file.target);
  if (!file.built) file.built = std::make_shared<Common::SeekableReadStream>(file.build(file.changed));
  return file.built->part(0, file.built->size());
}
