// The descriptor of a room: everything about it that is constant data.
#pragma once

#include <array>

#include "velmora/scene/action.h"
#include "velmora/state/types.h"

namespace Kestravel::Velmora {

// Limits included.
struct Area {
  int16 minX = INT16_MIN, maxX = INT16_MAX, minY = INT16_MIN, maxY = INT16_MAX;

  bool contains(Common::Point point) const;
  Common::Point nearest(Common::Point point) const;
};

// As int they can stand beside a room's own names in `a ? b : c`.
inline constexpr int kNoHotspot = 0, kAnyItem = 0;

struct VelmoraHotspot {
  uint8 id;
  Common::Point walk = {};
  Facing facing = kUp;
  Common::Point lookAt = {};
  Cursor cursor = kArrow;
  bool preferLook = false;
  Action look = {}, use = {};
};

struct ItemUse {
  Common::Array<uint8> items;
  uint8 on;  // the hotspot
  Action use;
};

// Entered `as` this, the player appears at `from` and walks straight to `to`. The entry script begins with his walk.
struct Entrance {
  Place::Id as;
  Common::Point from, to;
  Facing facing;
};

struct Light {
  uint8 red, green, blue;  // percent

  bool operator==(const Light &) const = default;
};

// The actor is perX * x + perY * y + base pixels high.
struct Height {
  float perY = 0, base;
  Area where = {};
  float perX = 0;
};

// An animation of the room's archive.
struct Clip {
  uint16 chunk, frames;

  bool operator==(const Clip &) const = default;
};

// Drawn while the actor is in `where`.
struct Foreground {
  uint16 chunk;
  Area where = {};
};

// A mask that maskChunk() can choose. That of a close-up has the hotspots `first` to `last`, and no others.
struct OtherMask {
  uint16 chunk;
  uint8 first = 0, last = 0;
};

struct Parallax {
  uint16 chunk;
  int16 offset, divisor;
  Common::Point origin = {};
};

struct Ambience {
  // kAgain and kOutdoor begin anew after a pause; kSilent leaves the music as it is.
  enum Mode : uint8 { kChapter, kLoop, kOnce, kAgain, kOutdoor, kSilent };

  // Loops as long as the player is in the room.
  struct Effect {
    uint16 cue;
    uint8 volume, channel;
    bool music = false;  // a cue of the music file
    Common::Point source = {};
  };

  Mode mode = kChapter;
  uint16 cue = 0;
  uint8 cues = 1;        // one of this many cues, never the last one again
  uint16 first = 0;      // kOutdoor: the cue that begins; 0: one of the others
  uint8 volume = 0;      // of the music; 0: as it is
  bool restart = false;  // on entering, even when music plays
  Common::Array<Effect> effects = {};
  uint8 street = 0, streetChannel = 0;  // volume of the random street noises, 0: none
};

// The usual states of a thing that can be taken.
enum ObjectState : uint8 { kUntouched, kExamined, kTaken };

enum class ActorKind : uint8 { kAlternate, kFirst, kShack, kNone };

struct VelmoraRoom {
  uint16 number;
  Common::Point size = {1024, 600};
  Common::Point entry = {};
  Facing facing = kDownRight;  // when a game begins here
  Common::Array<VelmoraHotspot> hotspots = {};
  Common::Array<ItemUse> itemUses = {};  // the first that fits counts
  Common::Array<Entrance> entrances = {};
  Common::Array<Common::Array<uint8>> itemActions = {};  // stock by [item - 1][hotspot - 1]; outside: kRefusal
  Common::Array<Light> lights = {};                      // by light zone; missing zones 100 %
  Common::Array<Height> heights = {};                    // the first that contains the actor; none: full size
  std::array<int16, 9> depth = {};                       // lines of the depth zones 1 to 9
  Area walkArea = {};                                    // clicks on the floor are moved into it
  ActorKind actor = ActorKind::kAlternate;
  bool floorClicks = true, saves = true;
  Common::Array<Foreground> foregrounds = {};
  Common::Array<Parallax> parallax = {};
  Common::Array<Clip> loops = {};  // ambient animations
  Common::Array<Clip> clips = {};  // every other animation of the room
  Ambience ambience = {};
  uint16 archive = 0, chunks = 0, texts = 0;  // 0: by the room's number, 40 chunks
  uint16 picture = 0, mask = 1;               // chunks; mask 0: no mask
  int16 pictureHeight = 0;                    // 0: the room's
  Area camera = {};                           // limits of the view's top left corner
  bool redirectsWalks = false;                // a click may change the player's mind on his way to a hotspot
  uint16 shortestRecording = 0;               // ms that a recorded line lasts at least
  Common::Array<uint16> otherPictures = {};   // that backgroundChunk() can choose
  Common::Array<uint16> closeUps = {};        // pictures for showView()
  Common::Array<OtherMask> otherMasks = {};

  Common::String archiveName() const;
  uint16 chunkCount() const;
  uint16 textStage() const;
  uint16 actorModel() const;
  Area bounds() const;
  bool isCloseUp() const { return actor == ActorKind::kNone && !hotspots.empty(); }  // or a map
  const VelmoraHotspot *findHotspot(uint8 id) const;
  const ItemUse *findItemUse(uint8 item, uint8 hotspot) const;
};

}  // namespace Kestravel::Velmora
