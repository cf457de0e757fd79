#include "tests/support/sample_second_panels.h"

#include "host/common/text.h"
#include "tests/support/sample_art.h"
#include "tests/support/sample_second_rooms.h"
#include "tests/support/velmora_formats.h"
#include "velmora/chapter4/melody.h"
#include "velmora/chapter4/town_map.h"
#include "velmora/media/strings.h"

namespace Kestravel::Velmora {
namespace {

using Common::Point, Common::Rect, SampleArt::Canvas;
using Chunks = SampleGame::Chunks;

constexpr Rect kPanel(0, 0, 1024, 600);

Graphics::ManagedSurface clear(const Rect &area) { return {area.width(), area.height(), kVelmoraPixelFormat}; }

void drawPlate(Canvas canvas, const Rect &box, const Common::String &label, SampleArt::Colour colour) {
  canvas.fill(box, colour);
  canvas.frame(box, SampleArt::kGold);
  canvas.centredText(label, box.center() - Point(0, SampleArt::kGlyphHeight), SampleArt::kWhite, 2);
}

Bytes platePatch(const Rect &box, const Common::String &label, SampleArt::Colour colour) {
  Graphics::ManagedSurface plate = clear(box);
  drawPlate(Canvas(plate), plate.bounds(), label, colour);
  return blockList(plate, {box.left, box.top});
}

Bytes closeUpPatch(const char *note) {
  Graphics::ManagedSurface picture = clear(kPanel);
  Canvas canvas(picture);
  canvas.ground(kPanel.center().y);
  canvas.title("A closer look", note, {kPanel.center().x, 200});
  return blockList(picture, {});
}

void paintKeypad(Chunks &chunks, const VelmoraRoom &room) {
  constexpr const char *kKeys[] = {"1", "2", "3", "4", "5", "6", "7", "8", "9", "Clear", "0", "Enter"};
  constexpr uint8 kCasingSpot = 16;
  constexpr int kFirstKeyDown = 3, kCleanPanel = 15, kWrongLight = 19, kAcceptedLight = 20, kFirstDigitMark = 21;
  constexpr Rect kCasing(342, 70, 682, 560), kLight(362, 140, 662, 176), kState(362, 510, 662, 546);

  Graphics::ManagedSurface picture = clear(kPanel);
  Canvas canvas(picture);
  canvas.ground(kPanel.bottom);
  canvas.title("Keypad", "Click beside the keypad to step back", {170, 240});
  drawPlate(canvas, kCasing, "", SampleArt::kSlate);
  drawPlate(canvas, kLight, "", SampleArt::kBlack);

  // The casing has the highest number and would lie on the keys, so only its head is a hotspot.
  Boxes boxes{{kCasingSpot, {kCasing.left, kCasing.top, kCasing.right, 190}}};
  for (int key = 0; key < std::ssize(kKeys); ++key) {
    const Rect box = boxes[key + 1] = Rect(362, 190, 462, 268).movedBy(key % 3 * 100, key / 3 * 78);
    drawPlate(canvas, box, kKeys[key], SampleArt::kBox);
    chunks[kFirstKeyDown + key] = platePatch(box, kKeys[key], SampleArt::kShirt);
  }
  for (int digit = 0; digit < 4; ++digit) {
    const Rect box = Rect(362, 86, 431, 130).movedBy(digit * 77, 0);
    drawPlate(canvas, box, "", SampleArt::kBlack);
    chunks[kFirstDigitMark + digit] = platePatch(box, "*", SampleArt::kBlack);
  }
  for (int chunk = kCleanPanel; const char *state : {"clean", "varnished", "code 9416"})
    chunks[chunk++] = platePatch(kState, state, SampleArt::kSlate);
  chunks[kWrongLight] = platePatch(kLight, "wrong", SampleArt::kRed);
  chunks[kAcceptedLight] = platePatch(kLight, "accepted", SampleArt::kGreen);
  chunks[room.picture] = std::move(picture.bytes);
  addMask(chunks, room.mask, room, boxes);
}

// The view's clip holds the keys at rest; that of the keys has six frames for each of them while it is down.
void paintKeyboard(Chunks &chunks, const VelmoraRoom &room) {
  constexpr int kKeysClip = 6, kPanelClip = 9, kNotes = 7, kFramesDown = 6;
  constexpr Rect kBoard(112, 60, 912, 290);
  const OtherMask &mask = room.otherMasks.front();

  Graphics::ManagedSurface view = clear(kBoard);
  Frames keysDown(1 + kNotes, clear(kBoard));
  Common::Array<int> order{0};
  Boxes boxes;
  for (int key = 0; key <= kNotes; ++key) {
    const Rect box = Rect(0, 0, 100, kBoard.height()).movedBy(key * 100, 0);
    boxes[mask.first + key] = box.movedBy(kBoard.left, kBoard.top);
    const Common::String label = key < kNotes ? Common::format("Key %d", key + 1) : "Leave";
    drawPlate(Canvas(view), box, label, key < kNotes ? SampleArt::kSlate : SampleArt::kBlack);
    if (key == kNotes) break;
    drawPlate(Canvas(keysDown[1 + key]), box, label, SampleArt::kShirt);
    order.insert(order.end(), kFramesDown, 1 + key);
  }
  for (int place = 1; const uint8 note : kAcceptedMelody)
    Canvas(view).centredText(Common::format("note %d", place++), {note * 100 + 50, 190}, SampleArt::kGold);
  chunks[kPanelClip] = spanAnimation({view}, {0, 0}, {kBoard.left, kBoard.top});
  chunks[kKeysClip] = spanAnimation(keysDown, order, {kBoard.left, kBoard.top});
  addMask(chunks, mask.chunk, room, boxes);
}

// Two buttons beside the number, and below them a scale for each direction.
void paintDial(Chunks &chunks, const VelmoraRoom &room) {
  constexpr int kNumbersClip = 3, kNumbers = 100;
  constexpr uint8 kSliderCaption = 5;
  constexpr Rect kNumber(432, 180, 592, 270);
  const Boxes boxes{
      {1, {142, 180, 402, 270}}, {2, {622, 180, 882, 270}}, {3, {72, 360, 472, 420}}, {4, {552, 360, 952, 420}}};
  VelmoraStrings strings;
  strings.load(Common::Language::kEnglish);
  const auto caption = [&](uint8 spot, std::string_view variant = {}) {
    const Common::U32String text = strings.sceneActionCaption(room.number, spot, 0, false, variant);
    return Common::toUtf8(VelmoraStrings::formatActionCaption(text, U"0 - 99", {}));
  };

  Graphics::ManagedSurface picture = clear(kPanel);
  Canvas canvas(picture);
  canvas.ground(kPanel.bottom);
  canvas.title("Dial", "Click beside it to step back", {kPanel.center().x, 50});
  drawPlate(canvas, boxes.at(1), caption(1), SampleArt::kBox);
  drawPlate(canvas, boxes.at(2), caption(2), SampleArt::kBox);
  drawPlate(canvas, boxes.at(3), caption(kSliderCaption, "left"), SampleArt::kSlate);
  drawPlate(canvas, boxes.at(4), caption(kSliderCaption, "right"), SampleArt::kSlate);

  Frames numbers;
  Common::Array<int> order;
  for (int number = 0; number < kNumbers; ++number) {
    Canvas face(numbers.emplace_back(clear(kNumber)));
    drawPlate(face, numbers.back().bounds(), "", SampleArt::kBlack);
    face.centredText(std::to_string(number), {kNumber.width() / 2, 10}, SampleArt::kGold, 5);
    order.push_back(number);
  }
  chunks[kNumbersClip] = spanAnimation(numbers, order, {kNumber.left, kNumber.top});
  chunks[room.picture] = std::move(picture.bytes);
  addMask(chunks, room.mask, room, boxes);
}

// Roads lead from the main street to the other places. The trailer is a patch, since it appears late.
void paintTownMap(Chunks &chunks, const VelmoraRoom &room) {
  using namespace TownMap;
  constexpr int kTrailerPatch = 4;
  const std::map<uint8, Point> centres{{kTownsEnd, {170, 500}}, {kMainStreet, {512, 330}}, {kDidirsStreet, {840, 480}},
                                       {kJoshua, {840, 150}},   {kTrailer, {170, 110}},    {kBoilerStreet, {230, 230}}};
  VelmoraStrings strings;
  strings.load(Common::Language::kEnglish);

  Graphics::ManagedSurface picture = clear(kPanel);
  Canvas canvas(picture);
  canvas.ground(0);
  canvas.title("Town map", {}, {kPanel.center().x, 30});
  for (const VelmoraHotspot &spot : room.hotspots)
    if (spot.id != kTrailer) canvas.line(centres.at(kMainStreet), centres.at(spot.id), 14, SampleArt::kGrey);

  Boxes boxes;
  for (const VelmoraHotspot &spot : room.hotspots) {
    const Common::String name = Common::toUtf8(strings.hotspotName(room.number, spot.id));
    const int half = int(name.size()) * SampleArt::kGlyphWidth + 20;
    const Rect box = boxes[spot.id] = Rect(-half, -36, half, 36).movedBy(centres.at(spot.id).x, centres.at(spot.id).y);
    if (spot.id == kTrailer)
      chunks[kTrailerPatch] = platePatch(box, name, SampleArt::kBox);
    else
      drawPlate(canvas, box, name, SampleArt::kBox);
  }
  chunks[room.picture] = std::move(picture.bytes);
  addMask(chunks, room.mask, room, boxes);
}

}  // namespace

void addSamplePanels(Chunks &chunks, const VelmoraRoom &room) {
  switch (room.number) {
  case 4140: paintKeypad(chunks, room); break;
  case 6290: paintKeyboard(chunks, room); break;
  case 6390: paintDial(chunks, room); break;
  case 6350:
  case 8350: paintTownMap(chunks, room); break;
  case 7050: chunks[4] = closeUpPatch("the sight in the side room"); break;
  case 8100: chunks[7] = closeUpPatch("the prayer"); break;
  }
}

}  // namespace Kestravel::Velmora
