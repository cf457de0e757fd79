// The writing half of each reader of game data.
#pragma once

#include <functional>
#include <map>

#include "host/graphics/surface.h"
#include "tests/support/host_formats.h"

// Archives. `filler` stands for every chunk that is not named; an empty chunk is absent. Equal chunks are stored once.
Bytes chunkArchive(const std::map<int, Bytes> &chunks, const Bytes &filler = {}, int entries = 40);
// The entries lie back to back in the order of their numbers. The second game: 10, 500.
Bytes residentArchive(const std::map<int, Bytes> &entries, int prefix = 1, int count = 100);
Bytes soundBank(int entries, const Bytes &sample);
Bytes soundBankOf(int entries, const std::map<int, Bytes> &samples);  // the others are empty

// Pictures. Block lists and strip sprites take pixels of one byte or two; in them and in actors, colour 0 is left out.
Bytes fillRuns(const Graphics::Surface &mask);
Bytes blockList(const Graphics::Surface &picture, Common::Point at);
Bytes stripSprite(const Frames &frames, Common::Point at);
Bytes deltaClip(const Frames &frames);  // the first frame is drawn on black

// 14 entries from 78 bodies and 30 heads; fewer are repeated. A body stands on the middle of its last row, and a head
// covers the top of the first body. Pixels of the colour kActorShadow become shadow runs.
inline constexpr byte kActorShadow = 207;
std::map<int, Bytes> actorBank(const Frames &bodies, const Frames &heads, int firstEntry);

// Entries 44 and 45 of the resident archive; glyph i is `glyphs[i]`, with 1 for ink and 2 for shadow.
std::map<int, Bytes> bitmapFont(const Frames &glyphs);

inline constexpr int kFirstTalk = 40, kLastTalk = 99;  // the texts of conversations

// Every stage is the same: cue (t, v) shows row 20 t + min(v, 19), record 500 + row, with voice row + 1. Text 15 and
// those from 40 to 99 have rows of their own up to variant 41.
// Static cue (e, s) shows record e + 1 with voice e + 1, in both row sets. `items` and `spots` begin with number 1.
struct TextLines {
  using Cues = std::map<int, Common::Array<Common::String>>;

  std::function<Common::String(int text, int variant)> stage;
  std::function<Common::String(int record)> fixed;
  Common::Array<Common::String> items, spots;
  std::map<int, Common::Array<Common::String>> names = {};              // in place of them, by row set or own stage
  std::function<Common::String(int cue, int variant)> remark = {};      // in place of `fixed`: a row for every variant
  std::map<int, Cues> ownStages = {};                                   // these stages have only the lines given,
  std::function<Common::String(int text, int variant)> elsewhere = {};  // and this where there is none or an empty one

  void say(int ownStage, std::pair<int, int> cue, const Common::String &line);
};
Bytes textArchive(const TextLines &lines);

// Static records end at 499. They hold the first two variants of each remark; the others follow the stage's rows.
constexpr int kRemarkCues = 249, kStaticRemarkVariants = 2;

struct PackLanguage {
  Common::String code, name;
  std::map<Common::String, Common::String> texts;  // UTF-8
};
struct PackOverlay {
  uint8 chunk, mode;  // 0 block list, 1 picture, 2 palette
  Bytes bitmap, mask;
  Common::Point at = {};
  uint8 paletteChunk = 255;
};
struct PackFile {
  Common::String extension;
  Bytes original;
  Common::Array<PackOverlay> overlays;
};
// The members of a translation pack for the text archive `texts`; `zipFile` makes the pack of them.
std::map<Common::String, Bytes> translationPack(const Bytes &texts, const Common::Array<PackLanguage> &languages,
                                                const Common::Array<PackFile> &files = {});
