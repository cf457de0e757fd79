/*
 * Keeps the game's texts under dotted keys and composes captions from them. load() reads the
 * English catalogue first and lays the chosen language over it, so rows absent there stay English.
 * Lookups end in find(), whose empty result for an unknown key lets item names and action captions
 * fall back on more general rows.
 */
#include "velmora/media/strings.h"

#include "host/common/stream.h"
#include "velmora/media/data_pack.h"

namespace Kestravel::Velmora {
namespace {

constexpr std::string_view kCatalogueMagic = "VMTX";
constexpr uint16 kCatalogueVersion = 1;

Common::String readString(Common::ByteReader &reader, size_t length) {
  const std::span<const byte> bytes = reader.bytes(length);
  return {bytes.begin(), bytes.end()};
}

Common::Array<byte> readCatalogue(const Common::String &languageCode) {
  return readDataPackMember("velmora." + languageCode + ".texts");
}

// An item outranks `look`: room 12, hotspot 5, item 3 gives "action.12.item.3.5", and without an
// item "action.12.look.5" or "action.12.use.5".
Common::String actionKey(uint16 room, uint8 hotspot, uint8 item, bool look) {
  if (item) return Common::format("action.%u.item.%u.%u", room, item, hotspot);
  return Common::format("action.%u.%s.%u", room, look ? "look" : "use", hotspot);
}

std::string_view verbName(VelmoraVerb verb, uint8 cursor) {
  if (verb == VelmoraVerb::kLook) return "look";
  if (cursor == kTalkCursor) return "talk";
  // Relies on the exit cursors having consecutive values from kExitUpLeft to kExitDownLeft.
  return cursor >= kExitUpLeft && cursor <= kExitDownLeft ? "go" : "use";
}

}  // namespace

Common::U32String velmoraText(const Common::String &row) { return Common::decode(row, Common::CodePage::kDOS); }

bool VelmoraStrings::load(Common::Language language) {
  _texts.clear();
  const Common::Array<byte> own = readCatalogue(Common::getLanguageCode(language));
  // The order matters, as add() overwrites existing keys. A language without a catalogue is fine,
  // but one that is present and malformed fails the load.
  return add(readCatalogue("en")) && (own.empty() || add(own));
}

bool VelmoraStrings::add(std::span<const byte> catalogue) {
  Common::ByteReader reader(catalogue);
  if (readString(reader, kCatalogueMagic.size()) != kCatalogueMagic || reader.u16() != kCatalogueVersion) return false;
  // A 32-bit count is followed by pairs of key and text, each behind its 16-bit length. Testing
  // the reader in each round stops a count that is too large from running on past the data. Rows
  // read before a failure stay in the map.
  for (uint32 left = reader.u32(); left > 0 && reader.ok(); --left) {
    const Common::String key = readString(reader, reader.u16());
    _texts[key] = Common::fromUtf8(readString(reader, reader.u16()));
  }
  return reader.ok();
}

Common::U32String VelmoraStrings::find(const Common::String &key) const {
  const auto found = _texts.find(key);
  return found == _texts.end() ? Common::U32String() : found->second;
}

Common::U32String VelmoraStrings::text(std::string_view name) const {
  return find("interface." + Common::String(name));
}

Common::U32String VelmoraStrings::hotspotName(uint16 room, uint8 id) const {
  return find(Common::format("hotspot.%u.%u", room, id));
}

Common::U32String VelmoraStrings::itemName(uint8 chapter, uint8 item) const {
  const Common::U32String name = find(Common::format("item.%u.%u", chapter, item));
  if (!name.empty()) return name;
  // With a template such as "Item #", item 7 would be called "Item 7".
  return formatActionCaption(text("unnamedItem"), Common::fromUtf8(std::to_string(item)), {});
}

Common::U32String VelmoraStrings::sceneActionCaption(uint16 room, uint8 hotspot, uint8 item, bool look,
                                                     std::string_view variant) const {
  // Goes from the special to the general. Room 4, hotspot 9, item 2 and variant "night" try
  // "action.4.item.2.9.night", then "action.4.item.2.9", then "action.4.item.0.9", the row for any
  // item.
  const Common::String key = actionKey(room, hotspot, item, look);
  Common::U32String caption;
  if (!variant.empty()) caption = find(key + "." + Common::String(variant));
  if (caption.empty()) caption = find(key);
  if (caption.empty() && item) caption = find(Common::format("action.%u.item.0.%u", room, hotspot));
  return caption;
}

// Goes through the template once, so a # or @ inside an inserted name stays as it is.
Common::U32String VelmoraStrings::formatActionCaption(const Common::U32String &text, const Common::U32String &first,
                                                      const Common::U32String &second) {
  Common::U32String caption;
  for (const char32_t character : text) {
    switch (character) {
    case U'#': caption += first; break;
    case U'@': caption += second; break;
    default: caption += character;
    }
  }
  return caption;
}

// Nothing is put between the parts, so blanks have to come with the stored words. With an item,
// verb and cursor do not matter: the caption starts with the "use" text, and "with" appears only
// when there is a hotspot name to follow.
Common::U32String VelmoraStrings::composeCaption(VelmoraVerb verb, uint8 cursor, const Common::U32String &item,
                                                 const Common::U32String &hotspot) const {
  if (item.empty()) return text(verbName(verb, cursor)) + (hotspot.empty() ? text("unnamedHotspot") : hotspot);
  if (hotspot.empty()) return text("use") + item;
  return text("use") + item + text("with") + hotspot;
}

}  // namespace Kestravel::Velmora
