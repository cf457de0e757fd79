// The line at the foot of the screen that tells what a click would do.
#pragma once

#include "host/common/types.h"
#include "host/graphics/surface.h"
#include "interface/verbs.h"

namespace Kestravel {

class KestravelFont;
class KestravelGameStrings;

// Empty for walking to something that has no name.
Common::String composeCaption(const KestravelGameStrings &strings, uint8 strip, const Common::String &item);
Common::String composeRelationCaption(const KestravelGameStrings &strings, uint8 mode, const Common::String &first,
                                      const Common::String &second);

class SceneHoverCaption {
public:
  void show(uint8 item, uint8 requestedStrip, const Common::String &text);

  uint8 item() const { return _item; }                      // under the cursor
  uint8 requestedStrip() const { return _requestedStrip; }  // its default verb
  const Common::String &text() const { return _text; }

  void draw(Graphics::Surface &target, KestravelFont &font) const;

  bool operator==(const SceneHoverCaption &) const = default;

private:
  uint8 _item = 0;
  uint8 _requestedStrip = kWalk;
  Common::String _text;
};

}  // namespace Kestravel
