// Made-up data files for both games, each built when it is first asked for.
#pragma once

#include <functional>

#include "host/common/archive.h"
#include "tests/support/host_formats.h"

class SampleGame : public Common::Archive {
public:
  enum class Look { kPlain, kLabelled };  // least data for tests; pictures for people
  using Chunks = std::map<int, Bytes>;

  static std::shared_ptr<SampleGame> first(Look look = Look::kPlain);
  static std::shared_ptr<SampleGame> second(Look look = Look::kPlain);

  // What a game is made of. `pack` turns chunks into the file, so that a test can replace single ones.
  void provide(const Common::Path &name, std::function<Bytes()> build);
  void provideChunks(const Common::Path &name, std::function<Chunks()> build,
                     std::function<Bytes(const Chunks &)> pack);
  void link(const Common::Path &name, const Common::Path &target);

  // What a test changes.
  void set(const Common::Path &name, Bytes data);
  void setChunk(const Common::Path &archive, int chunk, Bytes data);  // only of a file from provideChunks()
  void remove(const Common::Path &name);

  void buildAll() const;  // now, so that a benchmark does not time it
  void writeTo(const Common::FSNode &folder) const;
  bool hasFile(const Common::Path &name) const override;
  std::unique_ptr<Common::SeekableReadStream> open(const Common::Path &name) const override;

private:
  struct File {
    Common::Path name, target = {};
    std::function<Bytes(const Chunks &changed)> build = {};
    bool madeOfChunks = false;
    Chunks changed = {};
    mutable std::shared_ptr<Common::SeekableReadStream> built = {};
  };

  std::map<Common::String, File> _files;  // by the name in small letters
};
