// Paints what the player sees with an SDL renderer: picture, cursor, hotspot markers and an open dialog.
#pragma once

#include <SDL.h>

#include <functional>

#include "host/system/osystem.h"

struct ImDrawData;

namespace GUI {

struct SdlRelease {
  void operator()(SDL_Window *window) const { SDL_DestroyWindow(window); }
  void operator()(SDL_Renderer *renderer) const { SDL_DestroyRenderer(renderer); }
  void operator()(SDL_Texture *texture) const { SDL_DestroyTexture(texture); }
  void operator()(SDL_Surface *surface) const { SDL_FreeSurface(surface); }
};
template <class T>
using SdlOwned = std::unique_ptr<T, SdlRelease>;

// Owns the context of Dear ImGui. A dialog's texture id is the address of a Graphics::Surface in RGB565.
class ScreenPainter {
public:
  ScreenPainter(OSystem &system, SDL_Renderer &renderer);
  ~ScreenPainter();

  Common::Rect pictureInOverlay() const;
  void paint(const std::function<void()> &drawDialog);

private:
  SdlOwned<SDL_Texture> makeTexture(const uint32 *argb, int width, int height) const;
  void makeLetters(int size);
  void paintPicture(bool withCursor);
  void paintInterface(const ImDrawData &data);

  OSystem &_system;
  SDL_Renderer &_renderer;
  SdlOwned<SDL_Texture> _letters, _picture;
  Common::Point _pictureSize;
  int _letterSize = 0;
};

// Each moves down while it would cover an earlier one.
void spreadCaptions(Common::Array<Common::Rect> &captions);

// Needs no display.
bool writeScreenshot(OSystem &system, const std::function<void()> &drawDialog, const Common::FSNode &png);

}  // namespace GUI
