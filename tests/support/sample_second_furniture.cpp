#include "tests/support/sample_second_furniture.h"

#include <algorithm>
#include <climits>
#include <set>

#include "host/common/text.h"
#include "tests/support/sample_art.h"
#include "tests/support/sample_second_panels.h"
#include "tests/support/velmora_formats.h"
#include "velmora/inventory/inventory.h"
#include "velmora/media/strings.h"
#include "velmora/scene/actor.h"

namespace Kestravel::Velmora {
namespace {

using Chunks = SampleGame::Chunks;
using Common::Point, Common::Rect, Common::String;
using SampleArt::Canvas;

constexpr int kTallestPerson = 240, kPersonWidth = 110, kSmallestBox = 30, kMargin = 12, kNoteHeight = 13;
constexpr size_t kLongestNote = 34;
constexpr int kLetterWidth = 2 * SampleArt::kGlyphWidth, kLineHeight = 2 * (SampleArt::kGlyphHeight - 2);

const VelmoraStrings &names() {
  static const VelmoraStrings kNames = [] {
    VelmoraStrings strings;
    strings.load(Common::Language::kEnglish);
    return strings;
  }();
  return kNames;
}

bool walksThere(const Action &action) { return action.approach == kWalk || action.approach == kWalkAndFace; }

// What a hotspot looks like, wherever it answers.
class HotspotSign {
public:
  HotspotSign(const VelmoraRoom &room, const VelmoraHotspot &spot);

  Point size(int highest) const;
  void draw(Canvas canvas, const Rect &box) const;
  bool isPerson() const { return _kind == kPerson; }
  bool isShown() const { return !_name.empty(); }

private:
  enum Kind { kPerson, kWayOut, kObject, kScenery };

  int signHeight() const { return kNoteHeight + kLineHeight * std::min<int>(_words.size(), 2) + kMargin; }

  Kind _kind;
  String _number, _name, _tools;
  Common::Array<String> _words;
};

HotspotSign::HotspotSign(const VelmoraRoom &room, const VelmoraHotspot &spot)
    : _number(std::to_string(spot.id)), _name(Common::toUtf8(names().hotspotName(room.number, spot.id))) {
  VelmoraSaveState story;
  VelmoraInventory inventory(names(), story);
  inventory.startChapter(velmoraChapterOf(room.number));
  const Rehearsal &rehearsal = rehearse(room);
  for (const auto &[hotspot, item] : rehearsal.tools) {
    if (hotspot != spot.id || _tools.ends_with("...")) continue;
    const String name = Common::toUtf8(inventory.name(item));
    _tools += _tools.size() + name.size() > kLongestNote ? " ..." : (_tools.empty() ? "use: " : ", ") + name;
  }
  const bool leadsOut = spot.cursor >= kExitUpLeft || rehearsal.waysOut.contains(spot.id);
  const bool changes = rehearsal.busy.contains(spot.id) || !_tools.empty();
  _kind = spot.cursor == kTalkCursor ? kPerson : leadsOut ? kWayOut : changes ? kObject : kScenery;
  if (const auto find = rehearsal.finds.find(spot.id); _name.empty() && find != rehearsal.finds.end())
    _name = Common::toUtf8(inventory.name(find->second));
  if (_name.empty()) _name = Common::toUtf8(names().sceneActionCaption(room.number, spot.id, 0, false));
  if (_name.empty() && rehearsal.waysOut.contains(spot.id)) _name = "way out";
  if (_name.empty() && _kind == kPerson) _name = "somebody";
  _words = Common::splitWords(_name);
}

// Names of more than one word stand in two lines.
Point HotspotSign::size(int highest) const {
  if (_kind == kScenery) return {int(_name.size()) * SampleArt::kGlyphWidth + kMargin, SampleArt::kGlyphHeight + 4};
  const int longestWord = int(std::ranges::max(_words, {}, &String::size).size());
  const int columns = _words.size() > 1 ? std::max(longestWord, int(_name.size() + 1) / 2 + 2) : longestWord;
  const int note = int(_tools.size() + 2 * _number.size()) * SampleArt::kGlyphWidth;
  const int width = std::max(columns * kLetterWidth, note) + kMargin;
  if (_kind != kPerson) return {width, signHeight()};
  return {std::max(width, kPersonWidth), std::min(highest, kTallestPerson + signHeight())};
}

void HotspotSign::draw(Canvas canvas, const Rect &box) const {
  if (_kind == kScenery) {
    canvas.fill(box, SampleArt::kBox);
    return canvas.centredText(_name, {box.center().x, box.center().y - SampleArt::kGlyphHeight / 2}, SampleArt::kGrey);
  }
  Rect sign = box;
  if (_kind == kPerson) {
    sign.bottom = box.top + signHeight();
    canvas.body({box.center().x, box.bottom - 6}, box.bottom - sign.bottom - 10, 180, 0, SampleArt::kGreen);
  }
  canvas.sign(sign, _tools, _name, _kind == kWayOut ? SampleArt::kGold : SampleArt::kSlate);
  canvas.text(_number, {sign.left + 3, sign.top + 1}, SampleArt::kSlate);
}

// Finds room for a box: as near as it goes to where it is wanted, rather high than low, and not behind the player.
class Wall {
public:
  Rect place(Point size, const Rect &area, int wanted, std::span<const Rect> players) {
    constexpr int kStep = 6, kGap = 6, kHidden = 6;
    Rect best;
    int leastCost = INT_MAX;
    for (int y = area.top + kGap; y + size.y <= area.bottom; y += kStep) {
      for (int x = area.left + kGap; x + size.x + kGap <= area.right; x += kStep) {
        int cost = 2 * std::abs(x + size.x / 2 - wanted) + y - area.top;
        for (const Rect &player : players)
          if (player.intersects({x, y, x + size.x, y + size.y}))
            cost += kHidden * (std::min<int>(x + size.x, player.right) - std::max<int>(x, player.left));
        const Rect withGap(x - kGap, y - kGap, x + size.x + kGap, y + size.y + kGap);
        if (cost >= leastCost || std::ranges::any_of(_taken, [&](const Rect &box) { return box.intersects(withGap); }))
          continue;
        best = {x, y, x + size.x, y + size.y};
        leastCost = cost;
      }
    }
    if (!best.isEmpty()) _taken.push_back(best);
    return best;
  }

private:
  Common::Array<Rect> _taken;
};

float heightAt(const VelmoraRoom &room, Point feet) {
  for (const Height &line : room.heights)
    if (line.where.contains(feet)) return line.perX * feet.x + line.perY * feet.y + line.base;
  return VelmoraActor::kFullHeight;
}

// The place that he takes in the picture.
Rect standing(const VelmoraRoom &room, Point feet) {
  const int height = int(heightAt(room, feet)), half = height / 6;
  return {feet.x - half, feet.y - height, feet.x + half, feet.y};
}

bool sharePicture(const VelmoraRoom &one, const VelmoraRoom &other) {
  return one.archiveName() == other.archiveName() && one.picture == other.picture;
}

// Of the rooms that share a picture, the first has the whole of it. The others are a strip where he can walk.
const VelmoraRoom &ownerOfPicture(const VelmoraRoom &room) {
  const auto shares = [&](const VelmoraRoomEntry *entry) { return sharePicture(entry->room, room); };
  return (*std::ranges::find_if(velmoraRooms(), shares))->room;
}

// The boxes of a room, and what they show in the course of the story.
class Furniture {
public:
  Furniture(const VelmoraRoom &room, Wall &wall);

  const VelmoraRoom &room() const { return _room; }
  const Boxes &boxes() const { return _boxes; }
  const Rehearsal &rehearsal() const { return _rehearsal; }
  bool hasUnseenSpeaker() const;
  void draw(Graphics::Surface &picture, const Spots &spots) const;

private:
  std::set<uint8> hotspotsAt(uint8 value) const;

  const VelmoraRoom &_room;
  const Rehearsal &_rehearsal;
  std::map<uint8, HotspotSign> _signs;  // by hotspot
  Boxes _boxes;
};

Furniture::Furniture(const VelmoraRoom &room, Wall &wall) : _room(room), _rehearsal(rehearse(room)) {
  for (const VelmoraHotspot &spot : room.hotspots)
    if (const HotspotSign sign(room, spot); sign.isShown()) _signs.emplace(spot.id, sign);

  struct Wish {
    uint8 value;
    Point size;
    Rect area;
    int x;
    Common::Array<Rect> players;  // where he stands when he comes in, and when he is there
  };
  Common::Array<Wish> wishes;
  for (const auto &[value, column] : room.mask ? hotspotBoxes(room) : Boxes()) {
    Wish wish{value, {}, column, column.center().x, {standing(room, room.entry)}};
    wish.area.left = inSight(room).left;
    if (&ownerOfPicture(room) != &room) wish.area.left = std::max<int>(wish.area.left, room.walkArea.minX);
    wish.area.right = inSight(room).right;
    wish.area.bottom = std::max<int>(column.bottom, groundOf(room).top);
    for (const uint8 hotspot : hotspotsAt(value)) {
      const Point size = _signs.at(hotspot).size(wish.area.height() - kMargin);
      wish.size = {std::max(size.x, wish.size.x), std::max(size.y, wish.size.y)};
      const VelmoraHotspot &spot = *room.findHotspot(hotspot);
      for (const Point place : {spot.walk, spot.lookAt})
        if (place.x) wish.x = place.x;
      if (spot.walk.x) wish.players.push_back(standing(room, spot.walk));
    }
    if (wish.size.x) wishes.push_back(wish);
  }
  std::ranges::stable_sort(wishes, std::greater(), [](const Wish &wish) { return wish.size.x * wish.size.y; });
  for (const Wish &wish : wishes) {
    Rect box = wall.place(wish.size, wish.area, wish.x, wish.players);
    if (box.isEmpty()) box = wall.place({kSmallestBox, kSmallestBox}, wish.area, wish.x, wish.players);
    if (box.isEmpty())
      throw std::runtime_error(Common::format("No place for hotspot %u of %u", wish.value, room.number));
    _boxes[wish.value] = box;
  }
}

// All that ever answer there.
std::set<uint8> Furniture::hotspotsAt(uint8 value) const {
  std::set<uint8> hotspots{value, _rehearsal.background.at(value)};
  for (const auto &[chunk, frames] : _rehearsal.pictures)
    for (const auto &[frame, spots] : frames)
      if (spots.contains(value)) hotspots.insert(spots.at(value));
  std::erase_if(hotspots, [this](uint8 hotspot) { return !_signs.contains(hotspot); });
  return hotspots;
}

// One who is no hotspot.
bool Furniture::hasUnseenSpeaker() const {
  return std::ranges::any_of(_rehearsal.lines, [](const auto &line) { return line.second.speaker != kPlayer; }) &&
         std::ranges::none_of(_signs, [](const auto &sign) { return sign.second.isPerson(); });
}

void Furniture::draw(Graphics::Surface &picture, const Spots &spots) const {
  for (const auto &[value, hotspot] : spots)
    if (_signs.contains(hotspot) && _boxes.contains(value)) _signs.at(hotspot).draw(Canvas(picture), _boxes.at(value));
}

Graphics::ManagedSurface emptyRoom(const VelmoraRoom &room) {
  const Ground ground = groundOf(room);
  Graphics::ManagedSurface picture(room.size.x, room.pictureHeight ? room.pictureHeight : room.size.y,
                                   kVelmoraPixelFormat);
  Canvas canvas(picture);
  canvas.ground(ground.top ? ground.top : room.size.y / 2);
  for (const Rect &wall : ground.walls) canvas.fill(wall, SampleArt::kWallLine);
  return picture;
}

// The part of a picture that a patch or an animation shows: the boxes that are different then.
Graphics::ManagedSurface changedPart(const Furniture &furniture, const Graphics::Surface &bare, const Spots &spots) {
  Graphics::ManagedSurface part(bare.w, bare.h, kVelmoraPixelFormat);
  for (const auto &[value, hotspot] : spots) {
    const auto box = furniture.boxes().find(value);
    if (box != furniture.boxes().end()) part.copyFrom(bare, box->second.left, box->second.top, box->second);
  }
  furniture.draw(part, spots);
  return part;
}

// Somebody opposite the place where the player comes in.
void drawAcross(Canvas canvas, const VelmoraRoom &room) {
  constexpr int kDistance = 300;
  const int side = room.entry.x < inSight(room).center().x ? 1 : -1;
  canvas.body(room.entry + Point(side * kDistance, 0), int(heightAt(room, room.entry)), side > 0 ? 270 : 90, 0,
              SampleArt::kGreen);
}

// Only these boxes answer there.
void frameStrip(Graphics::Surface &picture, const Furniture &furniture) {
  constexpr int kGap = 4;
  Rect strip = furniture.boxes().begin()->second;
  for (const auto &[value, box] : furniture.boxes()) strip.extend(box);
  Canvas canvas(picture);
  canvas.frame({strip.left - kGap, strip.top - kGap, strip.right + kGap, strip.bottom + kLineHeight + kGap},
               SampleArt::kGrey);
  canvas.centredText(roomName(furniture.room().number), {strip.center().x, strip.bottom + kGap}, SampleArt::kGold);
}

void addOwnChunks(Chunks &chunks, const Furniture &furniture, const Graphics::Surface &bare) {
  const VelmoraRoom &room = furniture.room();
  if (room.mask) addMask(chunks, room.mask, room, furniture.boxes(), groundOf(room));
  for (const OtherMask &mask : room.otherMasks)
    if (!mask.last) addMask(chunks, mask.chunk, room, furniture.boxes(), groundOf(room));

  const std::map<uint16, uint16> &shownAtRest = furniture.rehearsal().atRest;
  const auto atRest = [&](const Clip &clip) -> std::optional<uint16> {
    return shownAtRest.contains(clip.chunk) ? std::optional(shownAtRest.at(clip.chunk)) : std::nullopt;
  };
  std::map<uint16, uint16> frames;  // by chunk
  for (const Common::Array<Clip> *clips : {&room.loops, &room.clips})
    for (const Clip &clip : *clips) frames[clip.chunk] = clip.frames;
  for (const Clip &clip : room.clips) {
    const auto pose = furniture.rehearsal().poses.find(clip.chunk);
    if (pose != furniture.rehearsal().poses.end())
      chunks.emplace(clip.chunk, playerClip(room, clip, pose->second.feet, 45 * pose->second.facing, {}, atRest(clip)));
  }
  for (const auto &[chunk, changes] : furniture.rehearsal().pictures) {
    Frames parts{{1, 1, kVelmoraPixelFormat}};
    Common::Array<int> order(frames[chunk]);
    for (const auto &[frame, spots] : changes) {
      std::fill(order.begin() + frame, order.end(), int(parts.size()));
      parts.push_back(changedPart(furniture, bare, spots));
    }
    chunks.emplace(chunk, order.empty() ? blockList(parts[1], {}) : spanAnimation(parts, order, {}));
  }
}

}  // namespace

// Down to the highest place where he is meant to stand. Two lines that give him different heights meet at a wall.
Ground groundOf(const VelmoraRoom &room) {
  constexpr int kVisibleJump = 16, kWallWidth = 16;  // pixels
  Ground ground{.top = room.entry.y ? room.entry.y : room.size.y};
  const auto standsAt = [&](Point point) { ground.top = std::min<int>(ground.top, point.y); };
  for (const VelmoraHotspot &spot : room.hotspots)
    if (walksThere(spot.look) || walksThere(spot.use)) standsAt(spot.walk);
  for (const ItemUse &use : room.itemUses)
    if (walksThere(use.use)) standsAt(room.findHotspot(use.on)->walk);
  for (const Entrance &entrance : room.entrances) standsAt(entrance.to);

  for (const Height &line : room.heights) {
    const int edge = line.where.maxX + 1;
    if (edge >= room.size.x) continue;
    const auto jumps = [&](int y) {
      return std::abs(heightAt(room, {edge, y}) - heightAt(room, {edge - 1, y})) > kVisibleJump;
    };
    for (int y = ground.top; y < room.size.y; ++y)
      if (jumps(y)) ground.walls.push_back({edge, y, edge + kWallWidth, y + 1});
  }
  return ground;
}

Bytes playerClip(const VelmoraRoom &room, const Clip &clip, Point feet, int degrees, const String &doing,
                 std::optional<uint16> atRest) {
  constexpr int kWidth = 232, kSignHeight = 30, kFramesPerStride = 4;
  const int height = std::max(12, int(heightAt(room, feet)));
  const Point ownFeet{kWidth / 2, kSignHeight + height};
  Frames pictures;
  for (const int stride : {0, 30, 0, -30}) {
    Canvas canvas(pictures.emplace_back(kWidth, ownFeet.y + 1, kVelmoraPixelFormat));
    canvas.body(ownFeet, height, degrees, stride);
    if (doing.empty()) continue;
    canvas.fill({20, 0, kWidth - 20, kSignHeight - 2}, SampleArt::kBlack);
    canvas.centredText(doing, {kWidth / 2, 0}, SampleArt::kWhite, 2);
  }
  Common::Array<int> order;
  for (int frame = 0; frame < clip.frames; ++frame) order.push_back(frame / kFramesPerStride % int(pictures.size()));
  if (atRest) {
    order.at(*atRest) = int(pictures.size());
    pictures.emplace_back(1, 1, kVelmoraPixelFormat);
  }
  feet.x = std::max<int>(feet.x, kWidth / 2);  // a run cannot begin left of the room
  return spanAnimation(pictures, order, {feet.x - ownFeet.x, std::max(0, feet.y - ownFeet.y)});
}

void addFurnishedRoom(Chunks &chunks, const VelmoraRoom &room) {
  addSamplePanels(chunks, room);
  const Graphics::ManagedSurface bare = emptyRoom(room);
  Graphics::ManagedSurface picture = bare;
  String numbers;
  Wall wall;
  for (const VelmoraRoomEntry *entry : velmoraRooms()) {
    if (!sharePicture(entry->room, room)) continue;
    const Furniture furniture(entry->room, wall);
    furniture.draw(picture, furniture.rehearsal().background);
    if (&entry->room != &ownerOfPicture(room)) frameStrip(picture, furniture);
    numbers += (numbers.empty() ? "" : " ") + std::to_string(entry->room.number);
    if (furniture.hasUnseenSpeaker()) drawAcross(Canvas(picture), entry->room);
    if (&entry->room == &room) addOwnChunks(chunks, furniture, bare);
  }
  const Rect sight = inSight(room);
  Canvas(picture).centredText(roomName(ownerOfPicture(room).number), {sight.center().x, sight.bottom - 44},
                              SampleArt::kGold, 2);
  Canvas(picture).centredText(numbers, {sight.center().x, sight.bottom - 16}, SampleArt::kGrey);
  for (const int chunk : room.otherPictures) chunks.emplace(chunk, picture.bytes);
  chunks.emplace(room.picture, std::move(picture.bytes));
}

}  // namespace Kestravel::Velmora
