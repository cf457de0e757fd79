/*
 * Paints the panels in code, straight onto the caller's surface, from a state struct that is
 * passed in with each call. The verb and inventory panels first restore a band of the scene and
 * put the caption on it, then draw their boxes below, and both end with the same row of verbs. The
 * dialogue menu is a dark box with one label per line. Nothing is remembered between calls, so
 * later drawing simply covers earlier drawing.
 */
#include "interface/panel_art.h"

#include "graphics/indexed_surface.h"
#include "interface/dialogue_menu.h"
#include "resources/font.h"
#include "resources/game_strings.h"

namespace Kestravel {
namespace {

constexpr int kArrowHeight = 12;
constexpr int kTabMargin = 12;

// The band shows the scene again, without the speech that may lie over it. A tab keeps the caption readable there.
void drawCaptionBand(Graphics::Surface &target, const Graphics::Surface &scene, uint16 viewportX, uint16 viewportY,
                     int top, const Common::String &caption, KestravelFont &font) {
  // Restoring the scene comes before the test for an empty caption, so an old caption disappears
  // even when no new one follows.
  target.copyFrom(scene, 0, top, Layout::box(viewportX, viewportY + top, kScreenWidth, Layout::kBandHeight));
  if (caption.empty()) return;
  const int width = font.getStringWidth(caption) + 2 * kTabMargin;
  // One row taller than the band: with top 415 the tab ends on row 437, where the verb cells
  // begin. They are drawn afterwards and cover its lower edge, so tab and panel join.
  drawDarkBox(target, Layout::box((kScreenWidth - width) / 2, top, width, Layout::kBandHeight + 1));
  drawCaptionLine(target, font, caption, top);
}

void drawArrow(Graphics::Surface &target, const Common::Rect &box, bool up, bool live) {
  drawBox(target, box, false);
  const Common::Point centre = box.center();
  for (int row = 0; row < kArrowHeight; ++row) {
    // Half the width of this row. Upwards it grows from 1 to 12, giving rows 2 to 24 pixels wide;
    // downwards it shrinks from 12 to 1.
    const int reach = up ? row + 1 : kArrowHeight - row;
    target.fillRect(Layout::box(centre.x - reach, centre.y - kArrowHeight / 2 + row, 2 * reach, 1),
                    live ? kTextActive : kEdge);
  }
}

byte lineColour(const DialogueMenuState &menu, int line) {
  if (line == menu.hoveredLine) return kTextActive;
  return menu.lines[line].selectable ? kText : kEdge;
}

}  // namespace

void GameplayPanelArt::drawVerbRow(Graphics::Surface &target, const GameplayPanelState &panel,
                                   KestravelFont &font) const {
  // Verbs count from 1, so a hoveredStrip of 0 lights none of them.
  for (uint8 strip = kWalk; strip <= kGive; ++strip) {
    const Common::Rect cell = Layout::verbCell(strip);
    const bool chosen = strip == panel.strip;
    const Common::String &label = _strings.verb(strip).empty() ? _strings.action(strip) : _strings.verb(strip);
    drawBox(target, cell, chosen);
    drawLabel(target, font, label, cell, chosen || strip == panel.hoveredStrip ? kTextActive : kText);
  }
}

void GameplayPanelArt::drawVerbPanel(Graphics::Surface &target, const Graphics::Surface &scene, uint16 viewportX,
                                     uint16 viewportY, const GameplayPanelState &panel, KestravelFont &font) const {
  drawCaptionBand(target, scene, viewportX, viewportY, Layout::kVerbPanelTop, panel.caption, font);
  drawVerbRow(target, panel, font);
}

void GameplayPanelArt::drawDialogueInventoryPanel(Graphics::Surface &target, const Graphics::Surface &scene,
                                                  uint16 viewportX, uint16 viewportY, const GameplayPanelState &panel,
                                                  KestravelFont &font) const {
  drawCaptionBand(target, scene, viewportX, viewportY, Layout::kInventoryPanelTop, panel.caption, font);
  drawDarkBox(target, Layout::kItemArea);
  // kNoPlace is 255 and places end at 15, so without a hovered place all names get the plain
  // colour.
  for (int place = 0; place < Layout::kItemPlaces; ++place)
    drawLabel(target, font, panel.itemNames[place], Layout::itemPlace(place),
              place == panel.hoveredPlace ? kTextActive : kText, false);
  drawArrow(target, Layout::kArrowUp, true, panel.canScrollUp);
  drawArrow(target, Layout::kArrowDown, false, panel.canScrollDown);
  drawVerbRow(target, panel, font);
}

void GameplayPanelArt::drawDialogueMenuPanel(Graphics::Surface &target, const DialogueMenuState &menu,
                                             KestravelFont &font) const {
  if (!menu.visible()) return;
  const int lines = menu.lines.size();
  drawDarkBox(target, Layout::dialoguePanel(lines));
  for (int line = 0; line < lines; ++line)
    drawLabel(target, font, menu.lines[line].text, Layout::dialogueLine(line, lines), lineColour(menu, line), false);
}

}  // namespace Kestravel
