/*
 * Composes a screen-sized staging frame from the picture, then the subtitles, then the caption,
 * and hands one box of it on with the palette. The remembered view and overlays decide whether the
 * picture's own changed box is enough.
 */
#include "scene/presentation/presentation_screen.h"

#include "graphics/present.h"
#include "host/graphics/repaint_check.h"
#include "host/system/osystem.h"
#include "interface/style.h"

namespace Kestravel {

constexpr int kCaptionRow = 456;

PresentationScreen::PresentationScreen(KestravelFont &font)
    : _font(font), _staging(kScreenWidth, kScreenHeight, Graphics::PixelFormat::createFormatCLUT8()) {}

void PresentationScreen::show(PresentationPicture &picture, std::span<const byte> colours, Common::Point view,
                              FrameOverlays overlays) {
  // Picture coordinates become screen coordinates: with the view at x 100, a change at x 150 lands
  // at 50.
  Common::Rect box = picture.takeChangedBox().movedBy(-view.x, -view.y);
  box.clip(kWholeScreen);
  // A moved window or other texts alter pixels that the picture does not report as changed.
  if (view != _view || overlays != _overlays) box = kWholeScreen;
  _view = view;
  _overlays = std::move(overlays);

  if (!box.isEmpty()) compose(picture.surface(), box);
  presentIndexedFrame(_staging, colours, _palette, {}, box);
  Graphics::checkRepaint(OSystem::current().getScreen(), [&] {
    compose(picture.surface(), kWholeScreen);
    uploadScreen(_staging);
  });
}

void PresentationScreen::compose(const Graphics::Surface &picture, const Common::Rect &box) {
  const Common::Rect wanted = box.movedBy(_view.x, _view.y);
  Common::Rect covered = wanted;
  covered.clip(picture.bounds());
  // Clears first, or old staging pixels would remain beyond the picture's edge.
  if (covered != wanted) _staging.fillRect(box, 0);
  _staging.copyFrom(picture, box.left, box.top, wanted);

  for (const SpeechOverlay *subtitle : {&_overlays.subtitle, &_overlays.secondSubtitle})
    if (speechOverlayBounds(*subtitle).intersects(box)) drawSpeechOverlayText(*subtitle, _font, _staging, 0);
  if (!_overlays.caption.empty()) drawCaptionLine(_staging, _font, _overlays.caption, kCaptionRow);
}

}  // namespace Kestravel
