// Files on disk for tests: those kept in tests/, and scratch ones.
#pragma once

#include "tests/support/host_formats.h"

Common::FSNode testsFolder();
Bytes readFile(const Common::FSNode &file);  // empty when it is missing
