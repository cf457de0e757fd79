// The pictures of the first sample game's office: desk, clock, the three people and their close-ups.
#include <cmath>
#include <numbers>

#include "graphics/actor_runs.h"
#include "graphics/indexed_surface.h"
#include "scene/scene_config.h"
#include "tests/support/formats.h"
#include "tests/support/sample_art.h"
#include "tests/support/sample_first_game.h"
#include "tests/support/sample_scene.h"

using namespace Kestravel;
using namespace SampleArt;
using Common::Point;
using FirstSample::blank;
using Picture = Graphics::ManagedSurface;
using Painter = SampleArt::Canvas;

namespace {

struct Person {
  const char *name;
  Colour shirt;
};
constexpr Person kQuill = {"Quill", kGreen}, kDuz = {"Duz", kShirt}, kZuz = {"Zuz", kRed};

constexpr Point kClock = {470, 90};
constexpr int kMouths[] = {0, 40, 100, 70, 20};

void paintPerson(Picture &picture, const Person &person, Point feet, int height, int degrees, int mouth = 0) {
  Painter(picture).body(feet, height, degrees);
  std::ranges::replace(picture.bytes, byte(kShirt), byte(person.shirt));
  Painter(picture).head(feet, height, degrees, mouth);
}

void paintKeys(Painter &painter) {
  painter.fill({0, 440, kScreenWidth, kScreenHeight}, kBlack);
  painter.centredText("Esc skips this scene, Enter a line", {kScreenWidth / 2, 447}, kGold, 2);
}

Bytes office() {
  Picture picture = blank(kSceneWidth, kSceneHeight);
  Painter painter(picture);
  painter.ground(320);
  painter.centredText("Quill's office", {290, 30}, kGold, 2);
  painter.hotspot({560, 150, 636, 321}, "Door", {});
  painter.hotspot({16, 310, 156, 390}, "Desk", {});
  painter.disc(kClock, 46, kBlack);
  painter.disc(kClock, 42, kWhite);
  paintKeys(painter);
  return picture.bytes;
}

Bytes caption(const char *words) {
  Picture picture = blank(kScreenWidth, 2 * kGlyphHeight);
  Painter(picture).centredText(words, {kScreenWidth / 2, 0}, kWhite, 2);
  return blockList(picture, {0, 410});
}

// Frames 20 to 26 and 30 are turned to the visitors.
Bytes quillAtDesk() {
  Frames frames(36, blank(130, 120));
  for (int n = 0; n < 36; ++n) {
    const bool turned = (n >= 20 && n <= 26) || n == 30, resting = n == 0 || n == 13 || n == 16 || n == 23;
    paintPerson(frames[n], kQuill, {70, 220}, 220, turned ? 120 : 180, resting ? 0 : kMouths[1 + n % 4]);
  }
  return stripSprite(frames, {20, 190});
}

Bytes visitor(const Person &person, Point feet, int count, int lastDegrees) {
  Frames frames(count, blank(82, 161));
  for (int n = 0; n < count; ++n)
    paintPerson(frames[n], person, {41, 160}, 160, 315 + (lastDegrees - 315) * n / (count - 1));
  return stripSprite(frames, feet - Point(41, 160));
}

Bytes clockHand(int length, int thickness, Colour colour) {
  constexpr Point kMiddle = {42, 42};
  Frames frames(60, blank(85, 85));
  for (int n = 0; n < 60; ++n) {
    const double angle = 2 * std::numbers::pi * n / 60;
    const Point tip = kMiddle + Point(int(length * std::sin(angle)), -int(length * std::cos(angle)));
    Painter(frames[n]).line(kMiddle, tip, thickness, colour);
  }
  return stripSprite(frames, kClock - kMiddle);
}

constexpr Point kCloseUpFeet = {320, 1010}, kFaceCorner = {220, 100};
constexpr int kCloseUpHeight = 900;

Bytes closeUp(const Person &person) {
  Picture picture = blank(kScreenWidth, kScreenHeight);
  Painter painter(picture);
  painter.ground(kScreenHeight);
  painter.fill({0, 0, kScreenWidth, 90}, kBlack);
  paintPerson(picture, person, kCloseUpFeet, kCloseUpHeight, 180);
  painter.centredText(person.name, {100, 170}, kGold, 3);
  paintKeys(painter);
  return blockList(picture, {});
}

Bytes mouths() {
  Frames frames(10, blank(200, 200));
  for (int n = 0; n < 10; ++n)
    Painter(frames[n]).head(kCloseUpFeet - kFaceCorner, kCloseUpHeight, n < 5 ? 180 : 205, kMouths[n % 5]);
  return stripSprite(frames, kFaceCorner);
}

// The last facing of the figure, which walks up and to the left.
void addWalker(SampleGame::Chunks &chunks, int runChunk, ActorBank bank) {
  SampleGame::Chunks entries = FirstSample::figureBank(SampleGame::Look::kLabelled, int(bank));
  const Bytes &descriptors = entries[int(bank) + 6];
  chunks[runChunk] = entries[int(bank) + 5];
  chunks[runChunk + 1].assign(descriptors.end() - 13 * ActorSpriteDescriptor::kBodyRecordSize, descriptors.end());
}

void paintOffice(SampleGame::Chunks &chunks, SampleGame::Look look) {
  if (look == SampleGame::Look::kPlain) return;
  chunks[0] = office();
  chunks[5] = quillAtDesk();
  chunks[7] = clockHand(22, 5, kBlack);
  chunks[8] = clockHand(34, 3, kBlack);
  chunks[9] = clockHand(38, 1, kRed);
  chunks[13] = closeUp(kQuill);
  chunks[14] = closeUp(kDuz);
  chunks[15] = closeUp(kZuz);
  chunks[16] = caption("The story begins");
  chunks[17] = caption("After Zuz's capture");
  chunks[18] = visitor(kDuz, {192, 401}, 3, 110);
  chunks[19] = visitor(kZuz, {283, 366}, 6, 230);
  chunks[20] = chunks[21] = chunks[22] = mouths();
  addWalker(chunks, 23, ActorBank::kDuz);
  addWalker(chunks, 25, ActorBank::kZuz);
}

void paintClosingOffice(SampleGame::Chunks &chunks, SampleGame::Look look) {
  if (look == SampleGame::Look::kPlain) return;
  chunks[0] = office();
  chunks[5] = quillAtDesk();
  chunks[7] = visitor(kDuz, {192, 401}, 9, 110);
  chunks[10] = clockHand(22, 5, kBlack);
  chunks[11] = clockHand(34, 3, kBlack);
  chunks[12] = clockHand(38, 1, kRed);
}

const Registered<SampleScene> kOffice({.scene = 9100, .paint = paintOffice});
const Registered<SampleScene> kClosingOffice({.scene = 9090, .paint = paintClosingOffice});

}  // namespace
