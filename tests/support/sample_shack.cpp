#include "tests/support/sample_shack.h"

#include <algorithm>

#include "tests/support/sample_art.h"
#include "tests/support/sample_second_furniture.h"
#include "tests/support/sample_second_game.h"
#include "tests/support/sample_second_rooms.h"
#include "tests/support/velmora_formats.h"
#include "velmora/chapter3/shack.h"
#include "velmora/media/data_pack.h"
#include "velmora/media/film.h"

namespace Kestravel::Velmora {
namespace {

using namespace ShackRoom;
using Common::Point;
using Common::Rect;
using SampleArt::Canvas;

constexpr int kHorizon = 370;

struct Thing {
  Spot spot;
  Rect box;
  const char *name, *note = "";
};

// clang-format off
constexpr Thing kThings[] = {
    {kDoor,        {8, 110, 150, 480},     "door"},
    {kPeephole,    {16, 180, 80, 220},     "peephole"},
    {kBackWindow,  {330, 40, 470, 140},    "skylight"},
    {kWindow,      {1150, 40, 1360, 200},  "window", "dirty"},
    {kOddmentSpot, {840, 60, 930, 110},    "coin"},
    {kShirt,       {300, 180, 380, 280},   "shirt"},
    {kCooler,      {1090, 430, 1180, 480}, "cooler"},
    {kClothSpot,   {940, 60, 1030, 110},   "cloth"},
    {kPlug,        {1290, 300, 1366, 360}, "plug"},
    {kDrain,       {1090, 480, 1180, 530}, "drain"},
    {kPhone,       {470, 190, 550, 250},   "phone"},
    {kShelf,       {830, 114, 1040, 170},  "shelf"},
    {kToolSpot,    {830, 310, 940, 366},   "crowbar"},
    {kFixture,     {170, 300, 290, 400},   "chest"},
    {kFillingSpot, {180, 246, 260, 296},   "tin"},
    {kLiquidSpot,  {700, 300, 796, 366},   "bottle"},
    {kLid,         {1090, 386, 1180, 430}, "lid", "closed"},
};
constexpr Rect kCoolerAside{1090, 350, 1180, 430}, kHatchBox{1090, 430, 1180, 530}, kCorner{1090, 300, 1376, 540};

// The clips that stand in for the player.
constexpr struct {
  Clip clip;
  Point feet;
  int degrees;
  const char *doing;
} kDoings[] = {
    {kGettingUp, {623, 447}, 135, "gets up"},          {kPeeping, kAtDoor, 315, "peeps"},
    {kLiftingLid.dark, kAtCooler, 45, "moves the lid"}, {kLiftingLid.sunlit, kAtCooler, 45, "moves the lid"},
    {kBending.dark, kAtHatch, 315, "bends down"},      {kBending.sunlit, kAtHatch, 315, "bends down"},
    {kPushingInVain.dark, {1222, 538}, 315, "pushes"}, {kPushingInVain.sunlit, {1222, 538}, 315, "pushes"},
    {kPushing, {1222, 538}, 315, "pushes"},            {kWiping, kAtCooler, 45, "wipes"},
    {kStirring, kAtCooler, 315, "stirs"},              {kUnlocking, kAtHatch, 315, "unlocks"},
    {kOpeningHatch, kAtHatch, 315, "opens"},           {kClimbingOut, kAtHatch, 315, "climbs out"},
    {kClimbingIn, kAtHatch, 135, "climbs in"},
};
// clang-format on

const Thing &thingAt(Spot spot) { return *std::ranges::find(kThings, spot, &Thing::spot); }

Graphics::ManagedSurface bareRoom(const VelmoraRoom &room, bool sunlit) {
  Graphics::ManagedSurface picture(room.size.x, room.size.y, kVelmoraPixelFormat);
  Canvas canvas(picture);
  canvas.ground(kHorizon);
  canvas.title("The shack", {}, {room.size.x / 2, 520});
  for (int ray = 0; sunlit && ray < 8; ++ray)
    canvas.line({1165 + ray * 26, 200}, {1060 + ray * 28, 530}, 3, SampleArt::kGold);
  return picture;
}

Bytes furnishedRoom(Graphics::ManagedSurface picture, bool sunlit) {
  Canvas canvas(picture);
  for (const Thing &thing : kThings) {
    const bool usedUp = sunlit && (thing.spot == kClothSpot || thing.spot == kLiquidSpot);
    if (!usedUp) canvas.hotspot(thing.box, thing.name, {thing.note});
  }
  if (sunlit) {
    const Rect window = thingAt(kWindow).box;
    canvas.hotspot(window, "window", {"clean"});
    canvas.disc(window.center() + Point(0, 22), 48, SampleArt::kGold);
  }
  return std::move(picture.bytes);
}

void addPatches(SampleGame::Chunks &chunks, const Graphics::ManagedSurface &bare, bool sunlit) {
  const auto lit = [&](const Lit<uint16> &chunk) { return sunlit ? chunk.sunlit : chunk.dark; };
  const auto patch = [&](uint16 chunk, const Rect &area, std::initializer_list<Thing> things = {}) {
    Graphics::ManagedSurface picture(area.width(), area.height(), kVelmoraPixelFormat);
    picture.copyFrom(bare, 0, 0, area);
    for (const Thing &thing : things)
      Canvas(picture).hotspot(thing.box.movedBy(-area.left, -area.top), thing.name, {thing.note});
    if (chunk) chunks[chunk] = blockList(picture, {area.left, area.top});
  };

  for (const Pickup &pickup : kPickups) patch(lit(pickup.gone), thingAt(pickup.spot).box);
  patch(lit(kUnplugged), thingAt(kPlug).box);
  const Rect lid = thingAt(kLid).box, drain = thingAt(kDrain).box;
  patch(lit(kLidOpen), lid, {{kLid, lid, "lid", "open"}});
  patch(lit(kLidClosed), lid, {thingAt(kLid)});
  if (!sunlit) return;

  patch(kPuddle, drain, {{kDrain, drain, "drain", "open"}});
  const std::pair<Patch, const char *> hatches[] = {
      {kCoolerLifted, "locked"}, {kHatchLocked, "locked"}, {kHatchUnlocked, "unlocked"}, {kHatchOpen, "open"}};
  for (const auto &[chunk, state] : hatches)
    patch(chunk, kCorner, {{kCooler, kCoolerAside, "cooler"}, {kHatch, kHatchBox, "hatch", state}});
}

// A bar along the foot of a box, which grows as the lid or the hatch opens and as the water runs.
Bytes barClip(Clip clip, const Rect &box) {
  constexpr int kHeight = 4;
  Frames pictures(clip.frames, {box.width(), kHeight, kVelmoraPixelFormat});
  for (int frame = 0; frame < clip.frames; ++frame)
    Canvas(pictures[frame]).fill({0, 0, box.width() * frame / (clip.frames - 1), kHeight}, SampleArt::kGreen);
  return stripSprite(pictures, {box.left, box.bottom - kHeight});
}

}  // namespace

void addLabelledShack(SampleGame::Chunks &chunks, const VelmoraRoom &room) {
  for (const bool sunlit : {false, true}) {
    chunks[sunlit ? kBackground.sunlit : kBackground.dark] = furnishedRoom(bareRoom(room, sunlit), sunlit);
    addPatches(chunks, bareRoom(room, sunlit), sunlit);
  }
  for (const auto &[clip, feet, degrees, doing] : kDoings)
    chunks[clip.chunk] = playerClip(room, clip, feet, degrees, doing);
  for (const Clip &lid : {kCoolerLid.dark, kCoolerLid.sunlit}) chunks[lid.chunk] = barClip(lid, thingAt(kLid).box);
  chunks[kHatchCover.chunk] = barClip(kHatchCover, kHatchBox);
  chunks[kWater.chunk] = barClip(kWater, thingAt(kDrain).box);

  Boxes boxes{{kMovedCooler, {kCoolerAside.left, kCoolerAside.top, kCoolerAside.right, thingAt(kLid).box.top}}};
  for (const Thing &thing : kThings) boxes[thing.spot == kCooler ? kHatch : thing.spot] = thing.box;  // it stands on it
  addMask(chunks, room.mask, room, boxes, {.top = kHorizon});
}

void provideShackFilms(SampleGame &game) {
  game.provide(velmoraFilmName('E', 3, 1), [] { return sampleFilm("A film: the way to the shack", 360); });
  game.provide(velmoraFilmName('E', 1, 1), [] { return sampleFilm("A film: the window is cleaned", 100); });
}

// The program's own catalogue, then the names on the boxes: of two texts with one key the later one counts.
void provideShackNames(SampleGame &game) {
  game.provide(kDataPack, [] {
    constexpr char kCatalogue[] = "velmora.en.texts";
    constexpr size_t kCountAt = 6;
    std::map<Common::String, Common::String> names;
    for (const Thing &thing : kThings) names[Common::format("hotspot.%u.%u", kVelmoraShack, thing.spot)] = thing.name;
    for (const Pickup &pickup : kPickups)
      names[Common::format("item.%u.%u", Chapter::kDesert, pickup.item)] = shackItemName(pickup.item);

    const Bytes own = readOwnDataPackMember(kCatalogue);
    Common::ByteReader reader(own);
    Common::WriteStream out;
    out.write(reader.bytes(kCountAt).data(), kCountAt);
    out.writeUint32LE(reader.u32() + uint32(names.size()));
    out.write(own.data() + kCountAt + 4, own.size() - kCountAt - 4);
    for (const auto &[key, name] : names) {
      for (const Common::String &text : {key, name}) {
        out.writeUint16LE(text.size());
        out.write(text.data(), text.size());
      }
    }
    return zipFile({{kCatalogue, out.bytes()}});
  });
}

Common::String shackItemName(uint8 item) {
  const Pickup *pickup = std::ranges::find(kPickups, item, &Pickup::item);
  return pickup == std::end(kPickups) ? "" : thingAt(pickup->spot).name;
}

}  // namespace Kestravel::Velmora
