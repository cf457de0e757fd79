// The second game's own texts from the catalogue in kestravel.dat: names, captions and the words of the interface.
#pragma once

#include <span>
#include <string_view>
#include <unordered_map>

#include "velmora/state/types.h"

namespace Kestravel::Velmora {

// A row of a text store as it is shown.
Common::U32String velmoraText(const Common::String &row);

class VelmoraStrings {
public:
  bool load(Common::Language language);       // what its catalogue lacks is English
  bool add(std::span<const byte> catalogue);  // of two texts with one key the later one counts

  Common::U32String text(std::string_view name) const;          // of the interface; empty when missing
  Common::U32String hotspotName(uint16 room, uint8 id) const;   // empty when missing
  Common::U32String itemName(uint8 chapter, uint8 item) const;  // "object 7" when missing

  // The caption written for this action: the variant's, the plain one, the one for any item; else empty.
  Common::U32String sceneActionCaption(uint16 room, uint8 hotspot, uint8 item, bool look,
                                       std::string_view variant = {}) const;
  // '#' becomes `first` (the item), '@' becomes `second` (the hotspot).
  static Common::U32String formatActionCaption(const Common::U32String &text, const Common::U32String &first,
                                               const Common::U32String &second);
  // The caption of every other action. A hotspot without a name is "this"; an item without a hotspot is "Use I".
  Common::U32String composeCaption(VelmoraVerb verb, uint8 cursor, const Common::U32String &item,
                                   const Common::U32String &hotspot) const;

private:
  Common::U32String find(const Common::String &key) const;

  std::unordered_map<Common::String, Common::U32String> _texts;
};

}  // namespace Kestravel::Velmora
