// What the bar below the room says.
#include "velmora/interface/layout.h"
#include "velmora/interface/paint.h"
#include "velmora/interface/ui.h"
#include "velmora/inventory/inventory.h"
#include "velmora/media/audio.h"
#include "velmora/media/strings.h"
#include "velmora/scene/scene.h"
#include "velmora/state/settings.h"

namespace Kestravel::Velmora {

VelmoraUI::BarText VelmoraUI::barText(const VelmoraScene &scene) const {
  const bool subtitled = scene.sight() == VelmoraScene::Sight::kNothing || velmoraSubtitlesShown(_audio.gameType());
  const Common::U32String subtitle = subtitled ? scene.subtitle() : U"";
  if (!subtitle.empty() || scene.playingVideo()) return {subtitle};

  BarText bar = caption(scene);
  if (_newItem) (bar.text.empty() ? bar.text : bar.hint) = filledText("newItem", _inventory.name(_newItem));
  return bar;
}

VelmoraUI::BarText VelmoraUI::caption(const VelmoraScene &scene) const {
  const Common::Array<Common::U32String> choices = scene.dialogueChoices();
  if (const auto choice = pointedChoice(choices.size())) {
    const bool cutOff = !fitsOneLine(choices[*choice], layout::kChoiceTextWidth);
    return {cutOff ? choices[*choice] : U""};
  }
  if (scene.busy()) return {};
  BarText bar = kVelmoraViewport.contains(pointer()) ? roomCaption(scene) : inventoryCaption();
  if (_inventory.selected()) bar.hint = filledText("rightClick", _strings.text("putBack"));
  return bar;
}

VelmoraUI::BarText VelmoraUI::inventoryCaption() const {
  const uint8 item = pointedItem(), held = _inventory.selected();
  const Common::U32String name = _inventory.name(item == held ? 0 : item);
  if (held) return {_strings.composeCaption(VelmoraVerb::kUse, 0, _inventory.name(held), name)};
  if (!item) return {};
  return {_strings.composeCaption(VelmoraVerb::kUse, 0, {}, name),
          filledText("rightClick", _strings.composeCaption(VelmoraVerb::kLook, 0, {}, name))};
}

VelmoraUI::BarText VelmoraUI::roomCaption(const VelmoraScene &scene) const {
  const uint8 hotspot = scene.hotspotAt(pointer());
  if (_inventory.selected()) return {scene.actionCaption(hotspot, VelmoraVerb::kUse, _inventory.selected())};
  const Common::U32String left = scene.actionCaption(hotspot, verbOf(true, hotspot, scene), 0);
  const Common::U32String right = scene.actionCaption(hotspot, verbOf(false, hotspot, scene), 0);
  return {left, right.empty() || right == left ? U"" : filledText("rightClick", right)};
}

Common::U32String VelmoraUI::filledText(std::string_view name, const Common::U32String &filling) const {
  return VelmoraStrings::formatActionCaption(_strings.text(name), filling, {});
}

}  // namespace Kestravel::Velmora
