#include "host/common/log.h"

#include "host/common/text.h"
#include "host/system/osystem.h"

void warning(const char *format, ...) {
  va_list arguments;
  va_start(arguments, format);
  const Common::String text = Common::formatList(format, arguments);
  va_end(arguments);
  if (OSystem::exists())
    OSystem::current().warn(text);
  else
    std::fprintf(stderr, "Warning: %s\n", text.c_str());
}

void debugC(int level, int channel, const char *format, ...) {
  if (!OSystem::exists() || level > OSystem::current().config().getInt("debug_level")) return;
  va_list arguments;
  va_start(arguments, format);
  std::fprintf(stderr, "[%d] %s\n", channel, Common::formatList(format, arguments).c_str());
  va_end(arguments);
}

void error(const char *format, ...) {
  va_list arguments;
  va_start(arguments, format);
  const Common::String text = Common::formatList(format, arguments);
  va_end(arguments);
  throw Common::FatalError(text);
}
