// A room's hotspots: which item lies under a point, what it is called, and what each verb does with it.
#pragma once

#include "graphics/hotspot_display.h"
#include "host/common/types.h"
#include "host/graphics/hotspots.h"
#include "host/graphics/surface.h"
#include "interface/verbs.h"

namespace Kestravel {

struct SceneVerbActionRecord {
  uint16 handler = 0, mode = 0;
};

struct SceneActionTarget {
  Common::Point walk, look;
  uint8 facing = 0;
};

// Outside the table a getter answers zeros and a setter does nothing. All changes last until the next load.
class SceneHotspotTable {
public:
  static constexpr int kItemCount = 21;  // item 0 is "nothing"
  static constexpr int kInventoryItemCount = 121;

  // A failed load leaves the table empty.
  bool load(const Common::Array<byte> &paletteMask, const Common::Array<byte> &metadata,
            const Common::Array<byte> &nameRows);
  void setItemNames(const Common::Array<byte> &nameRows);

  uint8 resolveItemAt(const Graphics::Surface &mask, uint16 x, uint16 y, uint16 viewX, uint16 viewY) const;
  void getHotspotPositions(Common::Array<Graphics::HotspotInfo> &out, const Graphics::Surface &mask, uint16 viewX,
                           uint16 viewY) const;

  const Common::String &itemName(uint8 item) const;
  uint8 itemDefaultStrip(uint8 item) const;  // always a verb
  SceneActionTarget actionTarget(uint8 item) const;
  SceneVerbActionRecord verbActionRecord(uint8 item, uint8 verb) const;
  SceneVerbActionRecord relationActionRecord(uint8 inventoryItem, uint8 item, uint8 mode) const;

  void setItemOfMaskValue(uint8 maskValue, uint8 item);
  void setItemName(uint8 item, const Common::String &name);  // empty: its own name again
  void setItemDefaultStrip(uint8 item, uint8 strip);
  void setActionTarget(uint8 item, Common::Point walk, Common::Point look);
  void setActionInteraction(uint8 item, Common::Point walk, uint8 facing);
  // The index of a verb record is item * 8 + verb.
  void setVerbActionHandlerByGlobalRecordIndex(unsigned index, uint16 handler);
  void setVerbMovementModeByGlobalRecordIndex(unsigned index, uint16 mode);
  void setRelationActionHandler(uint8 inventoryItem, uint8 item, uint8 mode, uint16 handler);
  void setRelationMovementMode(uint8 inventoryItem, uint8 item, uint8 mode, uint16 movement);

  // Override rectangles count before the mask, fallback rectangles after it; of each kind the latest first.
  void addOverrideRectHotspot(uint8 item, const Common::Rect &box);
  void setOverrideRectHotspot(uint8 item, const Common::Rect &box);  // replaces or adds; an empty box removes
  void addFallbackRectHotspot(uint8 item, const Common::Rect &box);

private:
  struct Item {
    Common::String name, overrideName;
    uint8 defaultStrip = kWalk;
    SceneActionTarget target;
  };
  struct RectHotspot {
    uint8 item;
    Common::Rect box;
  };

  static uint8 itemInRects(const Common::Array<RectHotspot> &rects, Common::Point point);
  static size_t relationIndex(uint8 inventoryItem, uint8 item, uint8 mode);

  Common::Array<byte> _itemOfMaskValue;
  Common::Array<Item> _items;
  Common::Array<SceneVerbActionRecord> _verbs;
  Common::Array<SceneVerbActionRecord> _relations;  // the use table, then the give table
  Common::Array<RectHotspot> _overrideRects, _fallbackRects;
};

// The table as the host's hotspot display sees it.
class SceneHotspotSource final : public HotspotSource {
public:
  SceneHotspotSource(const SceneHotspotTable &table, const Graphics::Surface &mask, uint16 viewX, uint16 viewY)
      : _table(table), _mask(mask), _viewX(viewX), _viewY(viewY) {}

  uint8 hotspotAt(Common::Point point) const override;
  Common::U32String hotspotName(uint8 id) const override;

private:
  const SceneHotspotTable &_table;
  const Graphics::Surface &_mask;
  uint16 _viewX, _viewY;
};

}  // namespace Kestravel
