// Warnings about slips in a scene's numbers. Most would come again with every frame, so each is given once.
#pragma once

#include "host/common/types.h"

namespace Kestravel {

class OnceWarner {
public:
  explicit OnceWarner(Common::String label = "A scene") : _label(std::move(label)) {}

  [[gnu::format(printf, 2, 3)]] void warn(const char *format, ...) const;  // the text follows the label

private:
  Common::String _label;
  mutable Common::Array<Common::String> _given;
};

}  // namespace Kestravel
