/*
 * Keeps the picture of a running film and the portrait over it, and paints both when draw() is
 * called. reset() sets the letter that goes into the file names, and load() then opens the film
 * part whose frames are decoded. Calls that put up a new picture finish with show(), which notes
 * the source and drops the portrait, so a portrait must be asked for after its picture.
 */
#include "velmora/film/film_screen.h"

#include "host/common/log.h"
#include "velmora/media/resident.h"
#include "velmora/state/types.h"

namespace Kestravel::Velmora {
namespace {

constexpr unsigned kStillsPart = 2;

}  // namespace

void FilmScreen::reset(char letter) {
  _letter = letter;
  _video.close();
  _stills.close();
  _portraits.reset();
  _picture.reset();
  show(Source::kNone);
}

void FilmScreen::load(uint16 film, uint16 part) {
  // Stills and portraits are loaded once per film, so another film number has to close them. A
  // further part of the same film keeps them and swaps only the video.
  if (film != _film) reset(_letter);
  _film = film;
  const Common::String name = velmoraFilmName(_letter, film, part);
  if (!_video.load(name)) error("Cannot load Velmora film %s", name.c_str());
}

void FilmScreen::seekFrame(uint32 frame) {
  if (!_video.decodeToFrame(frame)) error("Cannot seek to Velmora film frame %u", frame);
  show(Source::kVideo);
}

void FilmScreen::showFrame(uint32 frame) {
  // Source and portrait stay as they are, so frames can run on beneath a portrait. The frame is
  // visible only if the video is already the source.
  if (!_video.decodeToFrame(frame)) error("Cannot decode Velmora film frame %u", frame);
}

void FilmScreen::showStill(uint32 frame, bool stillsFile) {
  // A frame count of zero means that the stills are not loaded yet.
  if (stillsFile && !_stills.frameCount() && !_stills.load(velmoraFilmName(_letter, _film, kStillsPart)))
    error("Cannot load Velmora film stills");
  if (!(stillsFile ? _stills : _video).decodeToFrame(frame)) error("Cannot load Velmora film still %u", frame);
  show(stillsFile ? Source::kStills : Source::kVideo);
}

void FilmScreen::showPicture(uint16 resident) {
  VelmoraResidentArchive archive;
  _picture = archive.open() ? archive.readPicture(resident) : nullptr;
  if (!_picture) {
    warnOfBadFile(resident::kFile);
    error("Cannot load Velmora image %u", resident);
  }
  show(Source::kPicture);
}

void FilmScreen::showPortrait(uint8 number, bool closed) {
  _portrait.reset();
  if (!number) return;
  if (!_portraits && !_portraits.emplace().load(_letter, _film)) {
    warnOfBadFile(velmoraPortraitName(_letter, _film));
    error("Cannot load Velmora film portraits");
  }
  // Two successive numbers share a portrait: 1 and 2 give index 0, 3 and 4 give index 1.
  _portrait = (number - 1) / 2;
  _mouthClosed = closed;
}

void FilmScreen::show(Source source) {
  _source = source;
  _portrait.reset();
}

void FilmScreen::draw(DrawTarget surface, uint8 mouth) const {
  switch (_source) {
  case Source::kNone: break;
  case Source::kVideo: _video.draw(surface, kVelmoraViewport); break;
  case Source::kStills: _stills.draw(surface, kVelmoraViewport); break;
  case Source::kPicture: stretchVelmoraPicture(surface, _picture, kVelmoraViewport); break;
  }
  if (_portrait && !_portraits->draw(surface, kVelmoraViewport, *_portrait, _mouthClosed ? 0 : mouth)) {
    warnOfBadFile(velmoraPortraitName(_letter, _film));
    error("Cannot draw Velmora film portrait %u", *_portrait);
  }
}

}  // namespace Kestravel::Velmora
