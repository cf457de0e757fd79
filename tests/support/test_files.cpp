#include "tests/support/test_files.h"

#include <fstream>

#include "host/common/log.h"

Common::FSNode testsFolder() { return TESTS_FOLDER; }

Bytes readFile(const Common::FSNode &file) {
  const auto stream = Common::SeekableReadStream::openOnDisk(file);
  return stream ? stream->readAll() : Bytes();
}

void writeFile(const Common::FSNode &file, const Bytes &content) {
  std::filesystem::create_directories(file.parent_path());
  std::ofstream out(file, std::ios::binary);
  out.write(reinterpret_cast<const char *>(content.data()), std::streamsize(content.size()));
  if (!out.flush()) error("Cannot write %s", file.c_str());
}
