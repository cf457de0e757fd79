// The labelled sprites, clips and film frames of the opening, but for its office.
#include "graphics/indexed_surface.h"
#include "tests/support/formats.h"
#include "tests/support/sample_art.h"
#include "tests/support/sample_first_game.h"
#include "tests/support/sample_scene.h"

using namespace Kestravel;
using Common::Point;
using FirstSample::blank;
using Chunks = SampleGame::Chunks;
using Look = SampleGame::Look;
using Picture = Graphics::ManagedSurface;
using Painter = SampleArt::Canvas;

namespace {

Picture card(const Common::String &label) {
  Picture picture = blank(200, 44);
  Painter painter(picture);
  painter.fill(picture.bounds(), SampleArt::kSlate);
  painter.frame(picture.bounds(), SampleArt::kGold);
  painter.centredText(label, {100, 8}, SampleArt::kWhite, 2);
  return picture;
}

Bytes cards(const char *name, int count, Point at) {
  Frames frames;
  for (int n = 0; n < count; ++n) frames.push_back(card(Common::format("%s %d", name, n)));
  return stripSprite(frames, at);
}

// What a newcomer must know, on the four pictures that come out of the dark.
void paintGuide(Chunks &chunks) {
  constexpr int kFrames = 21, kLineHeight = 40;
  constexpr const char *kCards[][4] = {
      {"Kestravel Quorvels on sample data", "The rules are the game's; all that you see", "and hear is made up.",
       "Return goes on, Escape skips a scene."},
      {"How to play", "Point at the lower edge for verbs and items.", "Click on one of them, then on a box.",
       "The right button uses the box's own verb."},
      {"How to read the boxes", "A box lists its action for each verb,", "in the order that you see",
       "on the left of the scene's number."},
      {"How to get on", "On the right of the number", "\"301 to 7030\" means that action 301", "leads to scene 7030."},
  };
  for (int chunk = 1; const auto &lines : kCards) {
    Picture picture = blank(kScreenWidth, kLineHeight * int(std::size(lines)));
    for (int y = 0; const char *line : lines) {
      Painter(picture).centredText(line, {kScreenWidth / 2, y}, y ? SampleArt::kWhite : SampleArt::kGold, 2);
      y += kLineHeight;
    }
    chunks[chunk] = stripSprite(Frames(kFrames, picture), {0, 160});
    chunk += 2;
  }
}

void paintSpeaker(Chunks &chunks) {
  chunks[2] = cards("speaker", 17, {110, 290});
  chunks[4] = blockList(card("film"), {380, 290});
}

void paintFilm(Chunks &chunks) {
  for (int n = 0; n < 40; ++n) chunks[n] = blockList(card(Common::format("film %d", n)), {380, 290});
}

void paintClips(Chunks &chunks) {
  int first = 0;
  for (int count : {144, 34, 63, 129, 15, 41, 75}) {
    Frames frames(count, blank(kScreenWidth, 24));
    for (int n = 0; n < count; ++n) {
      Painter(frames[n]).fill(frames[n].bounds(), SampleArt::kSlate);
      Painter(frames[n]).disc({20 + 600 * n / (count - 1), 12}, 10, SampleArt::kGold);
    }
    chunks[first + 3] = deltaClip(frames);
    chunks[first + 4] = cards("insert", 10, {220, 240});
    first += 5;
  }
}

void paintPanorama(Chunks &chunks) {
  chunks[2] = cards("first", 31, {100, 300});
  chunks[3] = cards("second", 31, {340, 300});
  chunks[4] = blockList(card("surround"), {220, 400});
  chunks[5] = blockList(card("overlay"), {220, 200});
}

void paintFinale(Chunks &chunks) { chunks[2] = cards("finale", 21, {220, 240}); }

void paintBlinker(Chunks &chunks) { chunks[2] = cards("blink", 2, {220, 240}); }

void paintLastTalk(Chunks &chunks) {
  Frames parts(15, blank(200, 150));
  for (int n = 0; n < 15; ++n) {
    const int part = (n >= 2) + (n >= 6);
    const Picture label = card(Common::format("%s %d", std::array{"eyes", "mouth", "wanderer"}[part], n));
    parts[n].copyFrom(label, 0, 50 * part, label.bounds());
  }
  chunks[2] = stripSprite(parts, {340, 200});
  chunks[3] = cards("flicker", 8, {80, 250});
}

void paintTallPicture(Chunks &chunks) {
  for (int n = 0; n < 6; ++n)
    chunks[2 + n] = blockList(card(Common::format("overlay %d", n + 1)), {10 + n / 2 * 210, 240 + n % 2 * 50});
  chunks[8] = cards("bob", 10, {100, 300});
  chunks[9] = cards("blink", 3, {340, 300});
}

template <void (*paint)(Chunks &)>
void forPeople(Chunks &chunks, Look look) {
  if (look == Look::kLabelled) paint(chunks);
}

const Registered<SampleScene> kGuide({.scene = 9000, .paint = forPeople<paintGuide>});
const Registered<SampleScene> kSpeaker({.scene = 9010, .paint = forPeople<paintSpeaker>});
const Registered<SampleScene> kFilm({.scene = 9020, .paint = forPeople<paintFilm>});
const Registered<SampleScene> kClips({.scene = 9050, .paint = forPeople<paintClips>});
const Registered<SampleScene> kPanorama({.scene = 9060, .paint = forPeople<paintPanorama>});
const Registered<SampleScene> kFinale({.scene = 9070, .paint = forPeople<paintFinale>});
const Registered<SampleScene> kBlinker({.scene = 9080, .paint = forPeople<paintBlinker>});
const Registered<SampleScene> kLastTalk({.scene = 9110, .paint = forPeople<paintLastTalk>});
const Registered<SampleScene> kTallPicture({.scene = 9120, .paint = forPeople<paintTallPicture>});

}  // namespace
