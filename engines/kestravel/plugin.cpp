// The four functions by which the program finds the plug-in.
#include "core/meta_engine.h"

extern "C" {

int32 PLUGIN_getVersion() { return 1; }
int32 PLUGIN_getType() { return 1; }
int32 PLUGIN_getTypeVersion() { return 2; }
AdvancedMetaEngine *PLUGIN_getObject() { return new Kestravel::KestravelMetaEngine; }  // the caller owns it
}
