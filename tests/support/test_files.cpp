/*
 * Gives tests their folder, fixed at compile time, and whole files as bytes.
 */
#include "tests/support/test_files.h"

Common::FSNode testsFolder() { return TESTS_FOLDER; }

Bytes readFile(const Common::FSNode &file) {
  const auto stream = Common::SeekableReadStream::openOnDisk(file);
  return stream ? stream->readAll() : Bytes();
}
