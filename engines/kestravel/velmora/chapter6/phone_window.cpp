/*
 * Shows four passages of a phone film in a window, with a talking portrait between them.
 * playNextPassage() seeks to a passage and notes the time, update() decodes up to the present and
 * clears that time at the end, and draw() adds the portrait when no passage is running. Whether
 * the second cut's file exists decides the frame numbers and the window's size.
 */
#include "velmora/chapter6/phone_window.h"

#include <algorithm>

#include "host/common/log.h"
#include "host/common/stream.h"
#include "velmora/film/film.h"

namespace Kestravel::Velmora {
namespace {

constexpr char kLetter = 'H';
constexpr unsigned kFilm = 7;
constexpr Common::Rect kWindow{0, 312, 288, 600}, kSecondCutWindow{0, 312, 280, 592};
constexpr Common::Rect kPicture{0, 0, 288, 288};  // in the window, which may crop it

}  // namespace

PhoneWindow::PhoneWindow() : _secondCut(Common::File::exists(kSecondCutFile)) {
  if (!_video.load(velmoraFilmName(kLetter, kFilm, 1)) || !_portraits.load(kLetter, kFilm))
    error("Cannot load Velmora's Verudoduz phone call");
}

void PhoneWindow::playNextPassage(uint32 now) {
  // clang-format off
  constexpr struct {
    Frames firstCut, secondCut;
    unsigned portrait;
  } kPassages[] = {
      {{0, 27},    {0, 27},    0},
      {{39, 85},   {28, 74},   1},
      {{97, 125},  {75, 102},  2},
      {{137, 160}, {103, 126}, 2},
  };
  // clang-format on
  const auto &passage = kPassages[_passagesPlayed++];
  _frames = _secondCut ? passage.secondCut : passage.firstCut;
  _portrait = passage.portrait;
  _began = now;
  if (!_video.decodeToFrame(_frames.first)) error("Cannot seek to Velmora phone frame %u", _frames.first);
}

void PhoneWindow::update(uint32 now) {
  if (!playing()) return;
  // In the first cut the second passage starts at 39, so 10 elapsed frames give 49. At 47 the
  // result is 86, past the last frame 85: decoding stops at 85 and the passage ends.
  const uint32 frame = _frames.first + _video.frameAtTime(now - *_began);
  if (!_video.decodeToFrame(std::min(frame, _frames.last))) error("Cannot decode Velmora's phone call");
  if (frame > _frames.last) _began.reset();
}

void PhoneWindow::draw(DrawTarget viewport, uint8 mouth) const {
  const DrawTarget window = viewport.getSubArea(_secondCut ? kSecondCutWindow : kWindow);
  _video.draw(window, kPicture);
  if (!playing() && !_portraits.draw(window, kPicture, _portrait, mouth)) error("Cannot draw Velmora's phone portrait");
}

}  // namespace Kestravel::Velmora
