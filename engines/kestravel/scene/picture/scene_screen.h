// Brings a room's picture to the screen with subtitles, caption and panels over it, sending only what changed.
#pragma once

#include "graphics/present.h"
#include "interface/dialogue_menu.h"
#include "interface/hover_caption.h"
#include "interface/panel_art.h"
#include "scene/picture/draw_list.h"
#include "scene/speech/subtitle_layout.h"

namespace Kestravel {

class SceneScreen {
public:
  // Of the last three the first that is given and visible shows.
  struct Frame {
    int viewX;
    const SpeechOverlay &actorText, &speakerText;
    const DialogueMenuState *menu;
    const GameplayPanelState *panel;
    const SceneHoverCaption *caption;
  };

  SceneScreen(KestravelFont &font, const KestravelGameStrings &strings) : _font(font), _panelArt(strings) {}

  void invalidate();  // something else has used the screen
  void show(DrawList &room, std::span<const byte> colours, const Frame &frame);
  const DialogueMenuState *menu() const { return std::get_if<DialogueMenuState>(&_footer); }

private:
  using Footer = std::variant<std::monostate, DialogueMenuState, GameplayPanelState, SceneHoverCaption>;

  void noteSubtitles(SpeechOverlay &shown, const SpeechOverlay &wanted);
  void noteFooter(const Frame &frame);
  template <typename State>
  void noteFooter(const State &wanted);
  Common::Rect footerBounds() const;
  void drawFooter(const Graphics::Surface &room);
  void send(const Graphics::Surface &room);

  KestravelFont &_font;
  GameplayPanelArt _panelArt;
  Palette6Bit _palette;
  Graphics::ManagedSurface _staging;  // right only inside the box that is being sent

  // What the screen shows, and the box in which it no longer does.
  int _viewX = 0;
  SpeechOverlay _actorText, _speakerText;
  Footer _footer;
  Common::Rect _stale = kWholeScreen;
};

}  // namespace Kestravel
