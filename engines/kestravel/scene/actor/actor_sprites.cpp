/*
 * Loads the actor's body and head pictures, draws a figure from them and lights his colours.
 * Loader reads the bank's segments in one pass, bodies before heads, and load() fills a separate
 * bank that takes the place of the old one only when everything was read. bounds() and draw() look
 * frames up through the same find(), so they agree on which pictures exist. relightActor() is
 * independent of the bank and works on palette bytes alone.
 */
#include "scene/actor/actor_sprites.h"

#include "host/common/log.h"
#include "resources/resident_archive.h"

namespace Kestravel {

constexpr uint32 kBodyRunLimit = 160'000;

// A bank is fourteen segments back to back: six of runs and one of descriptors for the bodies, then so for the heads.
class ActorSpriteBank::Loader {
public:
  // What differs between the two halves of a bank, so that one read() serves both.
  struct Kind {
    const char *name;
    uint32 runLimit;
    size_t recordSize;
    Common::Array<ActorSpriteDescriptor> (*readDescriptors)(std::span<const byte>);
  };

  // _entry moves on with each segment, while _tableEntry keeps naming the bank's first one in
  // warnings. _label points into the caller's string, which must outlive the loader.
  Loader(const ResidentArchive &archive, uint32 entry, const Common::String &label)
      : _archive(archive), _label(label.c_str()), _entry(entry), _tableEntry(4 * entry) {
    // Only this offset comes from the table; the later ones are found by adding up sizes.
    _offset = archive.chunkTable().offset(entry);
  }

  bool start() const {
    if (_offset <= _archive.fileSize()) return true;
    warning("%s %s actor bank offset is out of range: tableEntry=0x%04x offset=%u fileSize=%u", _label,
            kResidentArchive, _tableEntry, _offset, uint32(_archive.fileSize()));
    return false;
  }

  // Goes on where the last call stopped, so the bodies must be read before the heads.
  bool read(const Kind &kind, Sprites &sprites) {
    for (unsigned facing = 0; facing < kFacings; ++facing)
      if (!readRuns(kind, facing, sprites.runs[facing])) return false;

    // A remainder would mean a broken last record.
    if (size() % kind.recordSize != 0) {
      warning(
          "%s %s actor %s descriptors have invalid size: tableEntry=0x%04x fileOffset=%u size=%u descriptorSize=%zu",
          _label, kResidentArchive, kind.name, _tableEntry, _offset, size(), kind.recordSize);
      return false;
    }
    Common::Array<byte> records;
    if (!readSegment(Common::format("%s descriptors", kind.name), records)) return false;
    sprites.descriptors = kind.readDescriptors(records);
    return true;
  }

private:
  uint32 size() const { return _archive.chunkSize(_entry); }

  bool readRuns(const Kind &kind, unsigned facing, Common::Array<byte> &runs) {
    const Common::String what = Common::format("%s run segment %u", kind.name, facing);
    // The size is tested first, so an oversized segment is not read at all.
    if (size() <= kind.runLimit) return readSegment(what, runs);
    warning("%s %s actor %s is too large: tableEntry=0x%04x fileOffset=%u size=%u limit=%u", _label, kResidentArchive,
            what.c_str(), _tableEntry, _offset, size(), kind.runLimit);
    return false;
  }

  bool readSegment(const Common::String &what, Common::Array<byte> &bytes) {
    if (!_archive.readAt(_offset, size(), bytes)) {
      warning("%s failed to read %s actor %s: tableEntry=0x%04x fileOffset=%u size=%u", _label, kResidentArchive,
              what.c_str(), _tableEntry, _offset, size());
      return false;
    }
    // Offset and entry must move together, because size() is that of the current entry.
    _offset += size();
    ++_entry;
    return true;
  }

  const ResidentArchive &_archive;
  const char *_label;
  uint32 _entry, _tableEntry, _offset;
};

bool ActorSpriteBank::load(const ResidentArchive &archive, ActorBank bank, const Common::String &label) {
  constexpr Loader::Kind kBodies{"active", kBodyRunLimit, ActorSpriteDescriptor::kBodyRecordSize, readBodyDescriptors};
  constexpr Loader::Kind kHeads{"secondary", 16'000, ActorSpriteDescriptor::kHeadRecordSize, readHeadDescriptors};

  Loader loader(archive, uint32(bank), label);
  ActorSpriteBank loaded;
  if (!loader.start() || !loader.read(kBodies, loaded._bodies) || !loader.read(kHeads, loaded._heads)) return false;
  *this = std::move(loaded);
  debugC(1, kDebugResources, "Loaded %s actor bank for %s", kResidentArchive, label.c_str());
  return true;
}

bool ActorSpriteBank::replaceBodies(const std::array<std::span<const byte>, kFacings + 1> &parts) {
  // The limit for runs holds for the descriptors as well. All parts are tested before the first
  // one is copied.
  const auto fits = [](std::span<const byte> part) { return !part.empty() && part.size() <= kBodyRunLimit; };
  if (!std::ranges::all_of(parts, fits) || parts.back().size() % ActorSpriteDescriptor::kBodyRecordSize != 0)
    return false;
  for (unsigned facing = 0; facing < kFacings; ++facing)
    _bodies.runs[facing].assign(parts[facing].begin(), parts[facing].end());
  _bodies.descriptors = readBodyDescriptors(parts.back());
  return true;
}

const ActorSpriteDescriptor *ActorSpriteBank::Sprites::find(uint8 facing, uint8 frame, unsigned framesPerFacing) const {
  // With 13 cels, facing 2 and cel 5 give 31. The frame needs its own test, or cel 13 of facing 0
  // would find the first cel of facing 1. That test also turns kNoHead away, as 255 is beyond the
  // 5 head frames.
  const size_t index = facing * framesPerFacing + frame;
  return facing < kFacings && frame < framesPerFacing && index < descriptors.size() ? &descriptors[index] : nullptr;
}

Common::Rect ActorSpriteBank::bounds(const ActorFigure &figure) const {
  const Common::Point feet(figure.x, figure.y);
  Common::Rect box;
  if (const auto *head = _heads.find(figure.facing, figure.head, kHeadFrames))
    box.extend(actorSpriteBounds(_heads.runs[figure.facing], *head, feet));
  if (const auto *body = _bodies.find(figure.facing, figure.cel, kCels))
    box.extend(actorSpriteBounds(_bodies.runs[figure.facing], *body, feet));
  return box;
}

void ActorSpriteBank::draw(Canvas canvas, const ActorFigure &figure, std::span<const byte> shadows,
                           const ActorDepthTest *depth) const {
  ActorPlacement placement{.position = {figure.x, figure.y}, .shadows = shadows, .depth = depth};
  // The head goes first, because the last row it reports becomes the minRow for the body. Without
  // a head the body keeps the default.
  if (const auto *head = _heads.find(figure.facing, figure.head, kHeadFrames))
    placement.minRow = drawActorSpriteFrame(_heads.runs[figure.facing], *head, placement, canvas).lastRow;
  if (const auto *body = _bodies.find(figure.facing, figure.cel, kCels))
    drawActorSpriteFrame(_bodies.runs[figure.facing], *body, placement, canvas);
}

void relightActor(std::span<byte> palette, std::span<const byte> unlit, std::span<const byte> light, uint8 brightness,
                  uint8 zone) {
  constexpr unsigned kFirstColour = 208, kBrightnesses = 21, kZones = 31;
  // A zone gives the colours from 209 on a second shade, in one of two places; 220 to 223 repeat four of them.
  constexpr unsigned kFirstShaded = 209, kFirstRepeated = 220;
  constexpr uint8 kShadeTargets[2][5] = {{224, 225, 226, 227, 214}, {228, 229, 230, 231, 232}};

  // Reads from `unlit` and never from the palette, so repeated calls do not add up. The result is
  // held within 0 to 63.
  const auto shade = [&](unsigned target, unsigned source, int step) {
    for (unsigned i = 0; i < 3; ++i)
      palette[3 * target + i] = std::clamp(unlit[3 * (source - kFirstColour) + i] + step, 0, 63);
  };
  // The steps are signed bytes: 0xFE darkens by 2.
  const int step = brightness < kBrightnesses ? int8(light[brightness]) : 0;
  // Must run before the zone's shades, which replace some of the same colours, such as 220 to 223.
  for (unsigned colour = kFirstColour; colour < kFirstColour + unlit.size() / 3; ++colour) shade(colour, colour, step);

  if (zone >= kZones) return;
  // The pairs follow the 21 brightness steps: zone 3 has its mode at 27 and its step at 28.
  const uint8 mode = light[kBrightnesses + 2 * zone];
  if (mode != 1 && mode != 2) return;
  // Both steps add up: -4 and -6 turn a 50 into 40 and a 5 into 0.
  const int zoneStep = step + int8(light[kBrightnesses + 2 * zone + 1]);
  // Mode 1 puts 209 to 212 at 224 to 227 and 213 at 214; mode 2 fills 228 to 232.
  for (unsigned i = 0; i < 5; ++i) shade(kShadeTargets[mode - 1][i], kFirstShaded + i, zoneStep);
  for (unsigned i = 0; i < 4; ++i) shade(kFirstRepeated + i, kFirstShaded + i, zoneStep);
}

}  // namespace Kestravel
