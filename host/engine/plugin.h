// Loads the engine plug-in at run time.
#pragma once

#include "host/engine/meta_engine.h"

// The module stays loaded for good. One that is missing or of another version is a FatalError.
std::unique_ptr<AdvancedMetaEngine> loadPlugin(const Common::FSNode &file);
