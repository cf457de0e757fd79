/*
 * Formats a warning and logs it behind the label, unless the same text is already in `_given`.
 */
#include "resources/once_warner.h"

#include <algorithm>

#include "host/common/log.h"
#include "host/common/text.h"

namespace Kestravel {

void OnceWarner::warn(const char *format, ...) const {
  va_list arguments;
  va_start(arguments, format);
  const Common::String text = Common::formatList(format, arguments);
  va_end(arguments);
  // The finished texts are compared, so the same message with another number is still given.
  if (std::ranges::count(_given, text)) return;
  _given.push_back(text);
  warning("%s %s", _label.c_str(), text.c_str());
}

}  // namespace Kestravel
