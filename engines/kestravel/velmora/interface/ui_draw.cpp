// How the interface looks.
#include <algorithm>

#include "velmora/interface/layout.h"
#include "velmora/interface/paint.h"
#include "velmora/interface/ui.h"
#include "velmora/inventory/inventory.h"
#include "velmora/media/font.h"
#include "velmora/media/strings.h"
#include "velmora/scene/scene.h"

namespace Kestravel::Velmora {
namespace {

using namespace layout;

constexpr Common::Rect kInventoryTab{432, -1, 592, 32};
constexpr int kHeldItemDistance = 14;

void drawBar(DrawTarget screen, const VelmoraUI::BarText &bar) {
  const Common::Rect area = inset(kTextBar, 16, 0);
  drawVelmoraText(screen, bar.text, area, kText);
  drawVelmoraText(screen, bar.hint, box(area.left, area.bottom - 30, area.width(), 24), kFaintText,
                  VelmoraFontSize::kSmall);
}

}  // namespace

void VelmoraUI::draw(DrawTarget screen, const VelmoraScene &scene) const {
  drawBar(screen, barText(scene));
  if (scene.playingVideo()) return;

  const Common::Array<Common::U32String> choices = scene.dialogueChoices();
  if (!choices.empty()) return drawChoices(screen, choices);

  if (panelShown(scene))
    drawInventory(screen);
  else if (!scene.busy())
    drawButton(screen, kInventoryTab, "inventory", false);
  if (menuButtonShown(scene)) drawButton(screen, kMenuButton, "menu", pointsAtMenuButton());
  if (!scene.busy()) drawHeldItem(screen);
}

void VelmoraUI::drawInventory(DrawTarget screen) const {
  _art.drawPanel(screen);
  const std::span<const uint8> items = _inventory.items();
  const uint8 pointed = pointedItem();
  for (size_t i = 0; i < std::max(items.size(), kItemPlaces); ++i) {
    const Common::Rect place = itemPlace(i, items.size());
    if (i < items.size())
      _art.drawItem(screen, place, _inventory, items[i], items[i] == pointed || items[i] == _inventory.selected());
    else
      paintBox(screen, inset(place, 1, 1), kPanel, kTile);
  }
}

void VelmoraUI::drawButton(DrawTarget screen, const Common::Rect &area, std::string_view name, bool pointed) const {
  paintBox(screen, area, kPanel, pointed ? kAccent : kTile);
  drawVelmoraText(screen, _strings.text(name), area, pointed ? kAccent : kFaintText, VelmoraFontSize::kSmall);
}

void VelmoraUI::drawChoices(DrawTarget screen, const Common::Array<Common::U32String> &choices) const {
  Common::Rect ground = kVelmoraViewport;
  ground.top = choiceLine(0, choices.size()).top - kChoiceMargin;
  darken(screen, ground);
  screen.fillRect(box(0, ground.top, ground.width(), 1), kEdge);
  const std::optional<unsigned> pointed = pointedChoice(choices.size());
  for (unsigned i = 0; i < choices.size(); ++i) {
    const Common::Rect text = inset(choiceLine(i, choices.size()), (kScreen.width() - kChoiceTextWidth) / 2, 0);
    const uint16 colour = i == pointed ? kAccent : kText;
    screen.fillRect(box(text.left - 16, text.center().y - 3, 6, 6), i == pointed ? kAccent : kFaintText);
    paintLine(screen, choices[i], text, colour);
  }
}

void VelmoraUI::drawHeldItem(DrawTarget screen) const {
  if (!_inventory.selected() || !kVelmoraViewport.contains(pointer())) return;
  const Common::Rect size = itemPlace(0, 1);
  Common::Rect place =
      box(pointer().x + kHeldItemDistance, pointer().y + kHeldItemDistance, size.width(), size.height());
  place.constrain(kVelmoraViewport);
  _art.drawItem(screen, place, _inventory, _inventory.selected(), true);
}

}  // namespace Kestravel::Velmora
