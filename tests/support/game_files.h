// A virtual system whose game folder holds only what the test puts there.
#pragma once

#include <gtest/gtest.h>

#include <utility>

#include "host/system/virtual_system.h"
#include "tests/support/formats.h"
#include "tests/support/sample_game.h"

using Texts = Common::Array<Common::String>;

class GameFilesTest : public testing::Test {
protected:
  ~GameFilesTest() override { EXPECT_EQ(takeWarnings(), Texts()); }

  Texts takeWarnings() { return std::exchange(system.warnings, {}); }

  std::shared_ptr<SampleGame> files = std::make_shared<SampleGame>();
  VirtualSystem system{files};
};

// A copy with one little-endian number replaced.
inline Bytes withLong(Bytes data, size_t offset, uint32 value) {
  for (size_t i = 0; i < 4; ++i) data.at(offset + i) = byte(value >> 8 * i);
  return data;
}

inline Bytes cutTo(const Bytes &data, size_t size) { return {data.begin(), data.begin() + size}; }
