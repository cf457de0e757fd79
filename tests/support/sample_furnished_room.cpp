/*
 * Furnishes a sample room with labelled signs for its things and figures for its people, and draws
 * the matching background, patches and figures. The constructor does the placing: speakers are
 * found first, things to talk to are given to people, and the rest get boxes in a grid above. The
 * drawing methods read these places and change nothing. picture() and patches() both ask
 * spotsGoneWithPatches() which things are missing, so that a patch fits the background under it.
 */
#include "tests/support/sample_furnished_room.h"

#include "graphics/indexed_surface.h"
#include "tests/support/formats.h"
#include "tests/support/sample_art.h"
#include "tests/support/sample_first_game.h"
#include "tests/support/sample_first_rehearsal.h"
#include "tests/support/sample_words.h"

using namespace Kestravel;
using Common::Point;
using Common::Rect;
using FirstSample::blank;

namespace {

constexpr int kBoxesTop = 2, kSpacing = 4, kBoxWidth = 156, kWidestBox = 200, kLowestBox = 41, kHighestBox = 60;
constexpr int kAboveHero = 170, kSpokenLines = 40;  // what people say stands below the boxes
constexpr int kFigureHeight = 120, kPeoplesFeet = 330, kPlateHeight = 30, kPlateWidth = 128;
constexpr Point kTitleInView = {12, 440};
constexpr int kBesideFigure = 80;
constexpr int kFloorTop = 356;  // so that nobody on the floor hides a box
constexpr int kHighestHorizon = 200;

// The floor reaches up to the highest place where a script may put him.
int horizon(const PlayableSceneConfig &config) {
  // The smallest y wins, but is held at 200 or more: a start at 250 puts the horizon at 240, one
  // at 180 puts it at 190.
  int top = std::min<int>(kPeoplesFeet, config.startPose.y);
  for (const SceneEntry &entry : config.entries) top = std::min<int>(top, entry.walks() ? entry.to.y : entry.from.y);
  return std::max(top, kHighestHorizon) - 10;
}

}  // namespace

FurnishedRoom::FurnishedRoom(const PlayableSceneConfig &config)
    : SampleRoom(config, std::min<int>(kFloorTop, config.walkArea.maxY)), _things(thingsIn(config)) {
  // Leaves the things in three runs: those to walk to, the others, and those to talk to. `people`
  // is a view of the last run, so _things must not grow or be sorted again before the places are
  // given.
  const auto people = std::ranges::stable_partition(_things, [](const auto &thing) { return thing.verb != kTalk; });
  std::ranges::stable_partition(_things.begin(), people.begin(), [](const auto &thing) { return thing.verb == kWalk; });
  // Must precede placePeople(), which hands things to the people found here.
  findSpeakers();
  placePeople(people);
  placeBoxes(std::span(_things).first(_things.size() - people.size()));
}

void FurnishedRoom::placeThing(const SampleThing &thing, Rect box, SceneActorPose stand) {
  // The right button never walks.
  const Verb verb = thing.verb == kWalk ? kOpen : thing.verb;
  _spots[thing.spot] = {box, stand, verb, thing.handlers, thing.withItem, thing.withItem, thing.item};
}

void FurnishedRoom::findSpeakers() {
  for (const Speaker &speaker : _config.speakers) {
    if (speaker.layer >= _config.layers.size()) continue;
    const SceneLayerSpec &layer = _config.layers[speaker.layer];
    // Several speakers may share a strip; the first of them sets the place.
    if (std::ranges::count(_people, layer.chunk, &Person::chunk)) continue;
    const int x = speaker.anchor.x ? speaker.anchor.x : (_left + _right) / 2;
    // Visible people go before the hidden ones, since things are handed out from the front:
    // visible A, hidden B, visible C become A, C, B.
    const auto place = layer.visible ? std::ranges::find(_people, false, &Person::visible) : _people.end();
    _people.insert(place, {{x, kPeoplesFeet}, layer.visible, layer.chunk, layer.frames});
  }
}

void FurnishedRoom::placePeople(std::span<const SampleThing> things) {
  // People added here have no chunk, so picture() paints them into the background instead of
  // giving them a strip.
  if (_people.size() < things.size()) _people.resize(things.size(), {{(_left + _right) / 2, kPeoplesFeet}, true, {}});
  spreadPeople(std::span(_people).first(things.size()));
  for (size_t i = 0; i < things.size(); ++i) {
    const Point feet = _people[i].feet;
    // The hero stands on the side towards the middle of the room, with space to reach it: for feet
    // at 500 in a room from 0 to 640, he stands at 420 and looks right.
    const bool onTheLeft = feet.x > (_left + _right) / 2;
    placeThing(
        things[i], {feet.x - kPlateWidth / 2, feet.y - kFigureHeight, feet.x + kPlateWidth / 2, feet.y + kPlateHeight},
        {int16(feet.x + (onTheLeft ? -kBesideFigure : kBesideFigure)), kWalkRow, onTheLeft ? kUpRight : kUpLeft});
  }
}

// Where the speakers stand, unless one would hide the other.
void FurnishedRoom::spreadPeople(std::span<Person> people) {
  Common::Array<Person *> row;
  for (Person &person : people) {
    person.feet.x = std::clamp<int>(person.feet.x, _left + kPlateWidth / 2, _right - kPlateWidth / 2);
    row.push_back(&person);
  }
  std::ranges::sort(row, {}, [](const Person *person) { return person->feet.x; });
  const auto touch = [](const Person *one, const Person *next) { return next->feet.x - one->feet.x < kPlateWidth; };
  // Nobody is moved beyond the walls' limit if all stand at least a plate's width apart. An empty
  // row also ends here, before the division by its size.
  if (std::ranges::adjacent_find(row, touch) == row.end()) return;

  // One overlap spreads the whole row, in its order from left to right: three people between 0 and
  // 640 get a pitch of 213 and stand at 106, 319 and 532.
  const int pitch = (_right - _left) / int(row.size());
  for (int x = _left + pitch / 2; Person * person : row) {
    person->feet.x = x;
    x += pitch;
  }
}

void FurnishedRoom::placeBoxes(std::span<const SampleThing> things) {
  if (things.empty()) return;
  // Both divisions round up. Between 0 and 640, five boxes need 780 pixels, hence 2 rows of up to
  // 3 columns; four need 624 and fit in one row.
  const int count = int(things.size()), rows = (count * kBoxWidth - 1) / (_right - _left) + 1;
  const int columns = (count + rows - 1) / rows;
  int bottom = kAboveHero;
  for (const Speaker &speaker : _config.speakers)
    if (speaker.anchor.y) bottom = std::min(bottom, speaker.anchor.y - kSpokenLines);
  const int pitchX = (_right - _left) / columns;
  // With two rows above 170 the pitch would be 84 and is cut to 64. The lower limit keeps the text
  // legible and wins over `bottom`: four rows get 45 each and end at 182.
  const int pitchY = std::clamp((bottom - kBoxesTop) / rows, kLowestBox + kSpacing, kHighestBox + kSpacing);
  const int width = std::min(pitchX - kSpacing, kWidestBox), height = pitchY - kSpacing;
  for (int n = 0; n < count; ++n) {
    const Point middle = {_left + pitchX * (n % columns) + pitchX / 2, kBoxesTop + pitchY * (n / columns) + pitchY / 2};
    const Point corner = middle - Point(width / 2, height / 2);
    placeThing(things[n], {corner.x, corner.y, corner.x + width, corner.y + height}, {middle.x, kWalkRow, kUp});
  }
}

Point FurnishedRoom::titlePlace() const {
  // The left edge of the view that has the starting pose in its middle, kept within the room. The
  // room must be at least a screen wide, or the limits of the clamp would cross.
  const int firstView = std::clamp<int>(_config.startPose.x - kScreenWidth / 2, _left, _right - kScreenWidth);
  return kTitleInView + Point(firstView, 0);
}

Bytes FurnishedRoom::picture() const {
  Graphics::ManagedSurface scene = blank(kSceneWidth, kSceneHeight);
  SampleArt::Canvas canvas(scene);
  canvas.ground(horizon(_config));
  canvas.text(SampleWords::room(_config.sceneId), titlePlace(), SampleArt::kGold, 2);

  for (const Person &person : _people)
    if (!person.chunk) canvas.body(person.feet, kFigureHeight, 180);
  // If no thing is missing without a patch, the index yields an empty set and all signs are drawn
  // as present.
  const std::set<uint8> goneAtFirst = spotsGoneWithPatches(*this, _things)[kNoPatch];
  for (const SampleThing &thing : _things) drawThing(scene, thing.spot, !goneAtFirst.contains(thing.spot));
  return scene.bytes;
}

void FurnishedRoom::drawThing(Graphics::ManagedSurface &picture, uint8 spot, bool isThere) const {
  const SampleThing &thing = *std::ranges::find(_things, spot, &SampleThing::spot);
  Rect area = box(spot);
  // A person's spot covers the whole figure, but the sign takes just the lowest 30 rows, so as not
  // to hide it.
  if (thing.verb == kTalk) area.top = area.bottom - kPlateHeight;
  Graphics::ManagedSurface sign = blank(area.width(), area.height());
  SampleArt::Canvas(sign).sign(sign.bounds(), thing.verb == kTalk ? "" : thing.deed, thing.name,
                               thing.leadsOut ? SampleArt::kGold : SampleArt::kSlate);
  // A thing that is gone keeps its sign in the colours of the wall, so the place can still be
  // recognized.
  if (!isThere) {
    for (byte &colour : sign.bytes)
      colour = colour == SampleArt::kBox     ? SampleArt::kWall
               : colour == SampleArt::kWhite ? SampleArt::kSlate
                                             : SampleArt::kWallLine;
  }
  picture.copyFrom(sign, area.left, area.top, sign.bounds());
}

SampleGame::Chunks FurnishedRoom::patches() const {
  SampleGame::Chunks chunks;
  std::map<uint8, std::set<uint8>> goneWith = spotsGoneWithPatches(*this, _things);
  const std::set<uint8> goneAtFirst = goneWith[kNoPatch];
  for (const auto &[patch, gone] : goneWith) {
    if (patch == kNoPatch) continue;
    Graphics::ManagedSurface picture = blank(kSceneWidth, kSceneHeight);
    // The background shows these as gone, so a patch has to bring them back. Those gone with this
    // patch come second and cover any that are in both sets.
    for (const uint8 spot : goneAtFirst) drawThing(picture, spot);
    for (const uint8 spot : gone) drawThing(picture, spot, false);
    chunks[patch] = blockList(picture, {});
  }
  return chunks;
}

SampleGame::Chunks FurnishedRoom::figures() const {
  SampleGame::Chunks chunks;
  // Hidden people get their strips as well, for scripts that show them later.
  for (const Person &person : _people)
    if (person.chunk) chunks[*person.chunk] = FirstSample::talkingPerson(person.frames, person.feet);
  return chunks;
}
