// The labelled pictures of the scenes after the last office, and of the interlude.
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

Bytes room(const char *name) {
  Picture picture = blank(kScreenWidth, kScreenHeight);
  Painter(picture).ground(320);
  Painter(picture).centredText(name, {320, 30}, SampleArt::kGold, 2);
  return blockList(picture, {});
}

void paintClip(Chunks &chunks, Look look) {
  if (look == Look::kPlain) return;
  Frames frames(243, blank(kScreenWidth, 60));
  for (int n = 0; n < 243; ++n) {
    Painter(frames[n]).fill({0, 0, kScreenWidth, 24}, SampleArt::kSlate);
    Painter(frames[n]).disc({20 + 600 * n / 242, 12}, 10, SampleArt::kGold);
  }
  chunks[5] = deltaClip(frames);
}

void paintInterlude(Chunks &chunks, Look look) {
  if (look == Look::kPlain) return;
  chunks[3] = FirstSample::talkingPerson(4, {76, 440});
  chunks[4] = FirstSample::talkingPerson(20, {177, 440});
}

void paintCredits(Chunks &chunks, Look look) {
  if (look == Look::kPlain) return;
  for (int n : {0, 1}) {
    Picture panel = blank(kScreenWidth, 512), credit = blank(kScreenWidth, 120);
    Painter(panel).ground(n == 0 ? 512 : 0);
    Painter(credit).centredText(n == 0 ? "The end" : "Thank you for playing", {320, 10}, SampleArt::kGold, 3);
    chunks[n] = panel.bytes;
    chunks[3 + n] = blockList(credit, {0, 180});
  }
}

void paintTwoRooms(Chunks &chunks, Look look) {
  if (look == Look::kPlain) return;
  chunks[1] = room("The lone room");
  chunks[2] = room("Between the rooms");
  chunks[3] = room("The trio's room");
  chunks[4] = room("After the burst");
  chunks[6] = FirstSample::talkingPerson(9, {296, 400});

  chunks[8] = FirstSample::talkingPerson(15, {320, 400});
}

void paintLastScene(Chunks &chunks, Look look) {
  if (look != Look::kPlain) chunks[2] = FirstSample::talkingPerson(29, {345, 280});
}

const Registered<SampleScene> kClip({.scene = 9130, .paint = paintClip});
const Registered<SampleScene> kInterlude({.scene = 9140, .paint = paintInterlude});
const Registered<SampleScene> kCredits({.scene = 9160, .paint = paintCredits});
const Registered<SampleScene> kTwoRooms({.scene = 9170, .paint = paintTwoRooms});
const Registered<SampleScene> kLastScene({.scene = 9180, .paint = paintLastScene});

}  // namespace
