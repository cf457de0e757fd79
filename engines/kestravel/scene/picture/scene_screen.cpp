/*
 * Keeps one box of screen pixels that are out of date and sends that box once a frame. show()
 * gathers into it the room's changes, a moved view, and subtitles or a footer that differ from
 * those last shown; send() then empties it and uploads it. Where nothing lies over the box the
 * room goes out directly, otherwise room and overlays are first put together in the staging
 * picture.
 */
#include "scene/picture/scene_screen.h"

#include <utility>

#include "host/graphics/repaint_check.h"
#include "host/system/osystem.h"

namespace Kestravel {

void SceneScreen::invalidate() {
  _palette.markAllDirty();
  _stale = kWholeScreen;
}

void SceneScreen::show(DrawList &room, std::span<const byte> colours, const Frame &frame) {
  _palette.uploadFrom6Bit(colours);

  // The new view position must be stored before the next line uses it to turn room columns into
  // screen columns: with the view at 200, room column 300 is screen column 100.
  if (std::exchange(_viewX, frame.viewX) != frame.viewX) _stale = kWholeScreen;
  Common::Rect changed = room.takeChangedBox().movedBy(-_viewX, 0);
  changed.clip(kWholeScreen);
  _stale.extend(changed);
  noteSubtitles(_actorText, frame.actorText);
  noteSubtitles(_speakerText, frame.speakerText);
  noteFooter(frame);

  if (!_stale.isEmpty()) send(room.picture());

  // The box that this full repaint yields is thrown away, or the next frame would count it as a
  // change.
  Graphics::checkRepaint(room.picture(), [&] {
    room.invalidate();
    room.takeChangedBox();
  });
  Graphics::checkRepaint(OSystem::current().getScreen(), [&] {
    _stale = kWholeScreen;
    send(room.picture());
  });
}

// Both places become stale: the old one to wipe the former text, the new one to show the next. The
// old bounds must be taken before the text is overwritten.
void SceneScreen::noteSubtitles(SpeechOverlay &shown, const SpeechOverlay &wanted) {
  if (shown == wanted) return;
  _stale.extend(speechOverlayBounds(shown));
  shown = wanted;
  _stale.extend(speechOverlayBounds(shown));
}

// footerBounds() reads _footer, so it is asked before and after the assignment. A footer of
// another kind counts as changed, even when it covers the same rows.
template <typename State>
void SceneScreen::noteFooter(const State &wanted) {
  const State *shown = std::get_if<State>(&_footer);
  if (shown && *shown == wanted) return;
  _stale.extend(footerBounds());
  _footer = wanted;
  _stale.extend(footerBounds());
}

void SceneScreen::noteFooter(const Frame &frame) {
  if (frame.menu && frame.menu->visible()) return noteFooter(*frame.menu);
  if (frame.panel && frame.panel->visible()) return noteFooter(*frame.panel);
  if (frame.caption && !frame.caption->text().empty()) return noteFooter(*frame.caption);
  // An empty footer is noted like any other, which makes the place of the one that has gone stale.
  noteFooter(std::monostate());
}

// Must cover all that drawFooter() paints, since both wiping and redrawing go by this box. Without
// a footer it is empty and meets no other box.
Common::Rect SceneScreen::footerBounds() const {
  const auto below = [](int top) { return Common::Rect(0, top, kScreenWidth, kScreenHeight); };
  if (const auto *menu = std::get_if<DialogueMenuState>(&_footer)) return Layout::dialoguePanel(menu->lines.size());
  if (const auto *panel = std::get_if<GameplayPanelState>(&_footer))
    return below(panel->open == GameplayPanelState::kInventory ? Layout::kInventoryPanelTop : Layout::kVerbPanelTop);
  return std::holds_alternative<SceneHoverCaption>(_footer) ? below(Layout::kHoverCaptionY) : Common::Rect();
}

// Needs a footer to be set: the last branches take it for a panel, and std::get throws if it is
// none. send() sees to this by testing the bounds first.
void SceneScreen::drawFooter(const Graphics::Surface &room) {
  if (const auto *menu = std::get_if<DialogueMenuState>(&_footer)) {
    _panelArt.drawDialogueMenuPanel(_staging, *menu, _font);
  } else if (const auto *caption = std::get_if<SceneHoverCaption>(&_footer)) {
    caption->draw(_staging, _font);
  } else if (const auto &panel = std::get<GameplayPanelState>(_footer); panel.open == GameplayPanelState::kInventory) {
    _panelArt.drawDialogueInventoryPanel(_staging, room, _viewX, 0, panel, _font);
  } else {
    _panelArt.drawVerbPanel(_staging, room, _viewX, 0, panel, _font);
  }
}

void SceneScreen::send(const Graphics::Surface &room) {
  Common::Rect box = std::exchange(_stale, {});
  box.clip(kWholeScreen);
  const bool actorText = speechOverlayBounds(_actorText).intersects(box);
  const bool speakerText = speechOverlayBounds(_speakerText).intersects(box);
  const bool footer = footerBounds().intersects(box);
  if (!actorText && !speakerText && !footer) {
    uploadScreen(room, {_viewX, 0}, box);
    return;
  }

  if (_staging.empty()) _staging.create(kScreenWidth, kScreenHeight, room.format);
  // The box is in screen columns, and the room is read _viewX further right. Overlays are then
  // drawn whole, but only the box is uploaded, so the rest of the staging picture may hold
  // anything.
  _staging.copyFrom(room, box.left, box.top, box.movedBy(_viewX, 0));
  if (actorText) drawSpeechOverlayText(_actorText, _font, _staging, _viewX);
  if (speakerText) drawSpeechOverlayText(_speakerText, _font, _staging, _viewX);
  if (footer) drawFooter(room);
  uploadScreen(_staging, {}, box);
}

}  // namespace Kestravel
