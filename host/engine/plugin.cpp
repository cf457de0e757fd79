#include "host/engine/plugin.h"

#include <dlfcn.h>

#include "host/common/log.h"

namespace {

constexpr struct {
  const char *function;
  int32 answer;
} kHandshake[] = {{"PLUGIN_getVersion", 1}, {"PLUGIN_getType", 1}, {"PLUGIN_getTypeVersion", 2}};

template <class Result>
Result call(void *module, const char *name) {
  const auto function = reinterpret_cast<Result (*)()>(dlsym(module, name));
  if (!function) error("The plug-in lacks %s", name);
  return function();
}

}  // namespace

std::unique_ptr<AdvancedMetaEngine> loadPlugin(const Common::FSNode &file) {
  void *module = dlopen(file.c_str(), RTLD_NOW);
  if (!module) error("Cannot load the plug-in: %s", dlerror());
  for (const auto &[function, answer] : kHandshake)
    if (call<int32>(module, function) != answer) error("%s was made for another version of this program", file.c_str());
  return std::unique_ptr<AdvancedMetaEngine>(call<AdvancedMetaEngine *>(module, "PLUGIN_getObject"));
}
