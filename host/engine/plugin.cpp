#include "host/engine/plugin.h"

#include "host/common/log.h"
#include "host/common/module.h"

namespace {

constexpr struct {
  const char *function;
  int32 answer;
} kHandshake[] = {{"PLUGIN_getVersion", 1}, {"PLUGIN_getType", 1}, {"PLUGIN_getTypeVersion", 2}};

}  // namespace

std::unique_ptr<AdvancedMetaEngine> loadPlugin(const Common::FSNode &file) {
  for (const auto &[function, answer] : kHandshake)
    if (Common::functionOfModule<int32()>(file, function)() != answer)
      error("%s was made for another version of this program", file.c_str());
  auto &createMetaEngine = Common::functionOfModule<AdvancedMetaEngine *()>(file, "PLUGIN_getObject");
  return std::unique_ptr<AdvancedMetaEngine>(createMetaEngine());
}
