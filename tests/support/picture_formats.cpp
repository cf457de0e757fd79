// Writers of masks, sprites, clips, actors and the font.
#include <algorithm>

#include "graphics/canvas.h"
#include "host/common/stream.h"
#include "tests/support/formats.h"

namespace {

using Common::WriteStream;
using Graphics::Surface;
using Kestravel::PixelRun;

// A length field of one byte holds at most 255, so longer stretches are split: 300 pixels become
// runs of 255 and 45.
constexpr int kLongestShortRun = 255;

void writeWords(WriteStream &out, std::initializer_list<int> words) {
  for (const int word : words) out.writeUint16LE(uint16(word));
}

void writeLongs(WriteStream &out, std::initializer_list<int> longs) {
  for (const int value : longs) out.writeUint32LE(uint32(value));
}

// The stretches of pixels for which `wanted` holds, row by row.
template <typename Test>
Common::Array<PixelRun> findRuns(const Surface &picture, int longest, Test wanted) {
  const int pixelSize = picture.format.bytesPerPixel;
  Common::Array<PixelRun> runs;
  for (int y = 0; y < picture.h; ++y) {
    const byte *row = picture.getBasePtr(0, y);
    for (int x = 0; x < picture.w;) {
      int length = 0;
      while (x + length < picture.w && length < longest && wanted(row + (x + length) * pixelSize)) ++length;
      // The run points into the picture and copies no pixels, so the picture must outlive the
      // runs.
      if (length) runs.push_back({x, y, length, row + x * pixelSize});
      // An unwanted pixel gives length 0 and must still advance by one, or the loop would not end.
      x += std::max(length, 1);
    }
  }
  return runs;
}

Common::Array<PixelRun> opaqueRuns(const Surface &picture, int longest) {
  const int last = picture.format.bytesPerPixel - 1;
  // One-byte pixels test the same byte twice. In two-byte pixels both halves count, so 0 is clear
  // but 0x0100 is opaque.
  return findRuns(picture, longest, [last](const byte *pixel) { return pixel[0] || pixel[last]; });
}

// One span for each 255 pixels between the first and the last that changed.
void writeDeltaRow(WriteStream &out, const byte *row, const byte *before, int width) {
  // Both rows need `width` pixels of one byte. In an unchanged row `first` runs up to `end`, which
  // gives a count of 0 and no spans.
  int first = 0, end = width;
  while (first < end && row[first] == before[first]) ++first;
  while (first < end && row[end - 1] == before[end - 1]) --end;

  // Rounded up: 300 pixels give (300 + 254) / 255 = 2 spans. Unchanged pixels between the two ends
  // are written too.
  out.writeByte(byte((end - first + kLongestShortRun - 1) / kLongestShortRun));
  for (int x = first; x < end; x += kLongestShortRun) {
    const byte length = byte(std::min(end - x, kLongestShortRun));
    out.writeUint16LE(uint16(x));
    if (std::count(row + x, row + x + length, row[x]) == length) {
      // A leading 0 marks one repeated value, followed by that value and the length. It cannot be
      // mistaken for a literal span, which starts with its length of at least 1.
      for (const byte field : {byte(0), row[x], length}) out.writeByte(field);
    } else {
      out.writeByte(length);
      out.write(row + x, length);
    }
  }
}

// Shadow runs carry no pixels, as these all have the value kActorShadow. Positions take one byte
// each, so x and y must stay below 256.
int writeActorRuns(WriteStream &out, const Surface &picture, bool shadow) {
  const auto runs = findRuns(picture, kLongestShortRun,
                             [shadow](const byte *pixel) { return *pixel && (*pixel == kActorShadow) == shadow; });
  for (const PixelRun &run : runs) {
    for (const int field : {run.x, run.y, run.length}) out.writeByte(byte(field));
    if (!shadow) out.write(run.pixels, run.length);
  }
  return int(runs.size());
}

constexpr int kFacings = 6, kCels = 13, kHeadFrames = 5;

// Adds the runs of each facing and then the descriptors. `standing` is the body that heads are put on.
void addActorFrames(std::map<int, Bytes> &entries, int firstEntry, const Frames &frames, const Surface *standing) {
  const int perFacing = standing ? kHeadFrames : kCels;
  WriteStream descriptors;
  for (int facing = 0; facing < kFacings; ++facing) {
    WriteStream runs;
    for (int cel = 0; cel < perFacing && !frames.empty(); ++cel) {
      // Too few frames are used again in turn: with 13 cels and 20 frames, cel 7 of facing 1 is
      // frame (13 + 7) % 20 = 0.
      const Surface &frame = frames[(facing * perFacing + cel) % frames.size()];
      const int offset = int(runs.bytes().size()), imageRuns = writeActorRuns(runs, frame, false);
      // A head gets no shadow runs, and its last field comes from the height of the standing body.
      // A body's shadow runs land directly behind its image runs.
      if (standing)
        writeLongs(descriptors, {offset, imageRuns, frame.w / 2, standing->h - 1});
      else
        writeLongs(descriptors,
                   {offset, imageRuns, writeActorRuns(runs, frame, true), frame.w / 2, frame.h - 1, frame.w, frame.h});
    }
    entries[firstEntry + facing] = runs.bytes();
  }
  entries[firstEntry + kFacings] = descriptors.bytes();
}

}  // namespace

Bytes fillRuns(const Surface &mask) {
  WriteStream out;
  for (int y = 0; y < mask.h; ++y) {
    const byte *end = mask.getBasePtr(0, y) + mask.w;
    for (const byte *run = mask.getBasePtr(0, y); run < end;) {
      const byte *next = std::find_if(run, end, [value = *run](byte pixel) { return pixel != value; });
      out.writeByte(*run);
      out.writeUint16LE(uint16(next - run));
      run = next;
    }
  }
  return out.bytes();
}

Bytes blockList(const Surface &picture, Common::Point at) {
  const auto runs = opaqueRuns(picture, UINT16_MAX);
  WriteStream out;
  out.writeUint16LE(uint16(runs.size()));
  for (const PixelRun &run : runs) {
    writeWords(out, {at.x + run.x, at.y + run.y, run.length});
    out.write(run.pixels, run.length * picture.format.bytesPerPixel);
  }
  return out.bytes();
}

Bytes stripSprite(const Frames &frames, Common::Point at) {
  WriteStream out, data;
  for (const Surface &frame : frames) {
    const auto runs = opaqueRuns(frame, kLongestShortRun);
    // Offsets count from the end of the table, since the run data is appended behind all the
    // 14-byte headers.
    out.writeUint32LE(uint32(data.bytes().size()));
    writeWords(out, {at.x, frame.w, at.y, at.y + frame.h - 1, int(runs.size())});
    for (const PixelRun &run : runs) {
      writeWords(data, {at.x + run.x, at.y + run.y});
      data.writeByte(byte(run.length));
      data.write(run.pixels, run.length * frame.format.bytesPerPixel);
    }
  }
  out.write(data.bytes());
  return out.bytes();
}

Bytes deltaClip(const Frames &frames) {
  WriteStream out, data;
  const Surface *before = nullptr;
  for (const Surface &frame : frames) {
    // The first frame is coded against zeros, so pixels of value 0 at either end of its rows are
    // left out.
    const Bytes black(frame.w);
    out.writeUint32LE(uint32(data.bytes().size()));
    writeWords(data, {0, frame.h - 1});
    for (int y = 0; y < frame.h; ++y)
      writeDeltaRow(data, frame.getBasePtr(0, y), before ? before->getBasePtr(0, y) : black.data(), frame.w);
    before = &frame;
  }
  out.write(data.bytes());
  return out.bytes();
}

std::map<int, Bytes> actorBank(const Frames &bodies, const Frames &heads, int firstEntry) {
  std::map<int, Bytes> entries;
  addActorFrames(entries, firstEntry, bodies, nullptr);
  // The bodies fill seven entries, so the heads begin at firstEntry + 7. The first body serves all
  // heads and must exist.
  addActorFrames(entries, firstEntry + kFacings + 1, heads, &bodies.at(0));
  return entries;
}

std::map<int, Bytes> bitmapFont(const Frames &glyphs) {
  WriteStream pixels, records;
  for (const Graphics::ManagedSurface &glyph : glyphs) {
    // The offset has 16 bits, so the glyphs before the last one may take at most 65535 bytes
    // together.
    records.writeUint16LE(uint16(pixels.bytes().size()));
    for (const int field : {0, glyph.h, glyph.w}) records.writeByte(byte(field));
    pixels.write(glyph.bytes);
  }
  return {{44, pixels.bytes()}, {45, records.bytes()}};
}
