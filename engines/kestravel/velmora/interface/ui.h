// The interface around a room: turns input into requests; shows inventory, captions, subtitles and choices.
#pragma once

#include <optional>
#include <string_view>

#include "host/system/events.h"
#include "velmora/interface/art.h"
#include "velmora/state/types.h"

namespace Kestravel::Velmora {

class VelmoraAudio;
class VelmoraScene;
class VelmoraStrings;

struct VelmoraRequest {
  enum Kind : uint8 { kAct, kExamine, kCombine, kSkipLine, kChoose, kMenu } kind;
  Common::Point point = {};
  VelmoraVerb verb = VelmoraVerb::kUse;
  uint8 item = 0, second = 0;
  unsigned index = 0;

  bool operator==(const VelmoraRequest &) const = default;
};

class VelmoraUI {
public:
  VelmoraUI(VelmoraInventory &inventory, const VelmoraStrings &strings, VelmoraAudio &audio)
      : _inventory(inventory), _strings(strings), _audio(audio) {}

  // Takes the mouse and every keymap action but scrolling. An event leaves at most one request.
  void handleEvent(const Common::Event &event, const VelmoraScene &scene);
  std::optional<VelmoraRequest> takeRequest();
  void update(uint32 now, const VelmoraScene &scene);  // every frame, in films too
  bool inventoryOpen() const { return _inventoryOpen; }

  struct BarText {  // what the bar below the room says
    Common::U32String text = {}, hint = {};
    bool operator==(const BarText &) const = default;
  };
  BarText barText(const VelmoraScene &scene) const;

  // Over the scene's picture; over a film only the subtitle.
  void draw(DrawTarget screen, const VelmoraScene &scene) const;

private:
  void handleAction(int action, const VelmoraScene &scene);
  void handleClick(bool left, const VelmoraScene &scene);
  void choose(const VelmoraScene &scene);
  void clickInventory(bool left);
  void clickRoom(bool left, const VelmoraScene &scene);
  void requestMenu();
  void followPointer(const VelmoraScene &scene);
  void noticeNewChoices(const VelmoraScene &scene);
  void noticeNewItem(uint32 now, const VelmoraScene &scene);

  static Common::Point pointer();
  uint8 pointedHotspot(const VelmoraScene &scene) const;
  uint8 pointedItem() const;
  bool panelShown(const VelmoraScene &scene) const;
  bool menuButtonShown(const VelmoraScene &scene) const;
  bool pointsAtMenuButton() const;
  std::optional<unsigned> pointedChoice(size_t choices) const;
  static VelmoraVerb verbOf(bool left, uint8 hotspot, const VelmoraScene &scene);

  BarText caption(const VelmoraScene &scene) const;
  BarText inventoryCaption() const;
  BarText roomCaption(const VelmoraScene &scene) const;
  Common::U32String filledText(std::string_view name, const Common::U32String &filling) const;

  void drawInventory(DrawTarget screen) const;
  void drawButton(DrawTarget screen, const Common::Rect &area, std::string_view name, bool pointed) const;
  void drawChoices(DrawTarget screen, const Common::Array<Common::U32String> &choices) const;
  void drawHeldItem(DrawTarget screen) const;

  VelmoraInventory &_inventory;
  const VelmoraStrings &_strings;
  VelmoraAudio &_audio;
  InterfaceArt _art;
  std::optional<VelmoraRequest> _request;
  uint8 _hotspot = 0;
  uint8 _newItem = 0;
  uint32 _newItemSince = 0;
  Common::Array<Common::U32String> _choices;  // in the last frame
  bool _inventoryOpen = false;
  bool _pointerInInventory = false;
};

}  // namespace Kestravel::Velmora
