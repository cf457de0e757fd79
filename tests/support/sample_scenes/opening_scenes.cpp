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

// What a newcomer must know, on the four pictures that come out of the dark.
void paintGuide(Chunks &chunks) {
  constexpr int kFrames = 21, kLineHeight = 40;
  constexpr const char *kCards[][3] = {
      {"How to play", "Right-click a box to do what it says.", "Escape skips a scene, Return a line."},
      {"Gold boxes lead on", "Faint boxes do nothing for the moment.", ""},
      {"To give or use a thing", "At the lower edge, click Give or Use,", "then left-click the thing and the box."},
      {"No way on?", "Talk to everybody, take what you can,", "and come back to try again."},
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

// A disc that goes from left to right.
Picture filmFrame(int number, int count) {
  Picture picture = blank(kScreenWidth, 24);
  Painter(picture).fill(picture.bounds(), SampleArt::kSlate);
  Painter(picture).disc({20 + 600 * number / (count - 1), 12}, 10, SampleArt::kGold);
  return picture;
}

void paintSpeaker(Chunks &chunks) { chunks[2] = FirstSample::talkingPerson(17, {200, 440}); }

void paintFilm(Chunks &chunks) {
  constexpr int kFrames = 40;
  for (int n = 0; n < kFrames; ++n) chunks[n] = blockList(filmFrame(n, kFrames), {0, 290});
}

void paintClips(Chunks &chunks) {
  for (int chunk = 3; int count : {144, 34, 63, 129, 15, 41, 75}) {
    Frames frames;
    for (int n = 0; n < count; ++n) frames.push_back(filmFrame(n, count));
    chunks[chunk] = deltaClip(frames);
    chunk += 5;
  }
}

void paintPanorama(Chunks &chunks) {
  chunks[2] = FirstSample::talkingPerson(31, {200, 440});
  chunks[3] = FirstSample::talkingPerson(31, {440, 440});
}

void paintLastTalk(Chunks &chunks) { chunks[2] = FirstSample::talkingPerson(15, {440, 440}); }

template <void (*paint)(Chunks &)>
void forPeople(Chunks &chunks, Look look) {
  if (look == Look::kLabelled) paint(chunks);
}

const Registered<SampleScene> kGuide({.scene = 9000, .paint = forPeople<paintGuide>});
const Registered<SampleScene> kSpeaker({.scene = 9010,
                                        .paint = forPeople<paintSpeaker>,
                                        .caption = "It begins with a speech"});
const Registered<SampleScene> kFilm({.scene = 9020, .paint = forPeople<paintFilm>});
const Registered<SampleScene> kClips({.scene = 9050, .paint = forPeople<paintClips>, .caption = "On the way"});
const Registered<SampleScene> kPanorama(
    {.scene = 9060, .paint = forPeople<paintPanorama>, .caption = "Two on a ride", .captionX = kSceneWidth / 2});
const Registered<SampleScene> kLastTalk({.scene = 9110,
                                         .paint = forPeople<paintLastTalk>,
                                         .caption = "A talk before the game begins"});
const Registered<SampleScene> kTallPicture({.scene = 9120, .caption = "At the mansion"});

}  // namespace
