#include "host/common/module.h"

#include <dlfcn.h>

#include "host/common/log.h"

namespace Common {

void *findInModule(const FSNode &file, const char *name) {
  void *module = dlopen(file.c_str(), RTLD_NOW);
  void *found = module ? dlsym(module, name) : nullptr;
  if (!found) error("Cannot load a part of the program: %s", dlerror());
  return found;
}

}  // namespace Common
