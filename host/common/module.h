// Functions of shared libraries that are loaded at run time.
#pragma once

#include "host/common/types.h"

namespace Common {

// The module stays loaded for good. A missing module or function is a FatalError.
void *findInModule(const FSNode &file, const char *name);

template <class Function>
Function &functionOfModule(const FSNode &file, const char *name) {
  return *reinterpret_cast<Function *>(findInModule(file, name));
}

}  // namespace Common
