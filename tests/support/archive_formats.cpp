// Writers of archives, banks, texts and the translation pack.
#include <algorithm>

#include "host/common/stream.h"
#include "resources/scene_text_store.h"
#include "tests/support/formats.h"

namespace {

using Common::WriteStream;
using Kestravel::kLargeRowSize;
using Kestravel::kSmallRowSize;

template <typename Entry>
const Entry &entryOr(const std::map<int, Entry> &entries, int index, const Entry &otherwise) {
  const auto found = entries.find(index);
  return found == entries.end() ? otherwise : found->second;
}

Bytes offsetTableFile(const std::map<int, Bytes> &chunks, const Bytes &filler, int prefix, int count, bool shareEqual) {
  WriteStream out, sizes;
  out.write(Bytes(prefix));
  Common::Array<std::pair<const Bytes *, uint32>> stored;
  uint32 end = prefix + 8 * count;
  for (int index = 0; index < count; ++index) {
    const Bytes &chunk = entryOr(chunks, index, filler);
    const auto equal = [&](const auto &earlier) { return shareEqual && *earlier.first == chunk; };
    auto place = std::find_if(stored.begin(), stored.end(), equal);
    if (place == stored.end()) {
      place = stored.insert(place, {&chunk, end});
      end += uint32(chunk.size());
    }
    out.writeUint32LE(place->second);
    sizes.writeUint32LE(uint32(chunk.size()));
  }
  out.write(sizes.bytes());
  for (const auto &[chunk, offset] : stored) out.write(*chunk);
  return out.bytes();
}

Bytes rowKey() {
  Bytes key(kLargeRowSize);
  for (size_t column = 0; column < key.size(); ++column) key[column] = byte(37 * column + 201);
  return key;
}

void writeRows(WriteStream &out, const Common::Array<Common::String> &texts, uint32 rowSize) {
  const Bytes key = rowKey();
  for (const Common::String &text : texts) {
    Bytes row(key.begin(), key.begin() + rowSize);
    for (size_t column = 0; column < std::min(text.size(), row.size()); ++column) row[column] += byte(text[column]);
    out.write(row);
  }
}

void writeCue(WriteStream &out, int record, int voice) {
  const byte cue[] = {byte(record), byte(record >> 8), 1, byte(voice), byte(voice >> 8)};
  out.write(cue, sizeof cue);
}

constexpr int kStaticRecords = 400, kStaticSteps = 10;
constexpr int kStageTexts = 200, kStageVariants = 100, kRowsPerText = 20;
// The lair's text and those of conversations have further rows, which come last of all.
constexpr int kLairText = 15, kLongTextRows = 42;

int staticRowCount(const TextLines &lines) {
  return lines.remark ? kStaticRemarkVariants * kRemarkCues : kStaticRecords;
}

int remarkRecord(int cue, int variant) {
  constexpr int kAfterStage = Kestravel::SceneTextStore::kFirstStageRecord + kStageTexts * kRowsPerText;
  if (cue >= kRemarkCues) return 0;
  if (variant < kStaticRemarkVariants) return 1 + variant * kRemarkCues + cue;
  return kAfterStage + (variant - kStaticRemarkVariants) * kRemarkCues + cue;
}

void addRemarks(Common::Array<Common::String> &texts, const TextLines &lines, int firstVariant, int endVariant) {
  for (int variant = firstVariant; lines.remark && variant < endVariant; ++variant)
    for (int cue = 0; cue < kRemarkCues; ++cue) texts.push_back(lines.remark(cue, variant));
}

Bytes staticCues(const TextLines &lines) {
  WriteStream out;
  for (int cue = 0; cue < kStaticRecords; ++cue)
    for (int step = 0; step < kStaticSteps; ++step)
      writeCue(out, lines.remark ? remarkRecord(cue, step) : cue + 1, cue + 1);
  out.writeByte(byte(lines.items.size()));
  out.writeUint16LE(staticRowCount(lines));
  return out.bytes();
}

Bytes staticRows(const TextLines &lines, int rowSet) {
  Common::Array<Common::String> texts;
  addRemarks(texts, lines, 0, kStaticRemarkVariants);
  texts.resize(staticRowCount(lines));
  for (int row = 0; lines.fixed && row < kStaticRecords; ++row) texts[row] = lines.fixed(row + 1);
  WriteStream out;
  writeRows(out, entryOr(lines.names, rowSet, lines.items), kSmallRowSize);
  writeRows(out, texts, kLargeRowSize);
  return out.bytes();
}

void writeStage(WriteStream &out, const TextLines &lines) {
  Common::Array<Common::String> texts(kStageTexts * kRowsPerText);
  for (int row = 0; lines.stage && row < int(texts.size()); ++row)
    texts[row] = lines.stage(row / kRowsPerText, row % kRowsPerText);
  addRemarks(texts, lines, kStaticRemarkVariants, kStaticSteps);

  for (int text = 0; text < kStageTexts; ++text) {
    for (int variant = 0; variant < kStageVariants; ++variant) {
      const int row = kRowsPerText * text + std::min(variant, kRowsPerText - 1);
      const bool isLong = text == kLairText || (text >= kFirstTalk && text <= kLastTalk);
      const bool further = lines.stage && isLong && variant >= kRowsPerText && variant < kLongTextRows;
      writeCue(out, Kestravel::SceneTextStore::kFirstStageRecord + (further ? int(texts.size()) : row), row + 1);
      if (further) texts.push_back(lines.stage(text, variant));
    }
  }
  out.writeByte(byte(lines.spots.size()));
  out.writeUint16LE(uint16(texts.size()));
  writeRows(out, lines.spots, kSmallRowSize);
  writeRows(out, texts, kLargeRowSize);
}

// A stage with lines of its own. Equal ones are stored once.
class OwnStage {
public:
  void set(int text, int variant, const Common::String &line) {
    const int row = _rows.try_emplace(line, int(_rows.size())).first->second;
    WriteStream cue;
    writeCue(cue, Kestravel::SceneTextStore::kFirstStageRecord + row, row + 1);
    std::ranges::copy(cue.bytes(), &_cues[(text * kStageVariants + variant) * cue.bytes().size()]);
  }

  void write(WriteStream &out, const Common::Array<Common::String> &spots) const {
    Common::Array<Common::String> texts(_rows.size());
    for (const auto &[line, row] : _rows) texts[row] = line;
    out.write(_cues);
    out.writeByte(byte(spots.size()));
    out.writeUint16LE(uint16(texts.size()));
    writeRows(out, spots, kSmallRowSize);
    writeRows(out, texts, kLargeRowSize);
  }

private:
  static constexpr size_t kCueSize = 5;
  Bytes _cues = Bytes(kStageTexts * kStageVariants * kCueSize);
  std::map<Common::String, int> _rows;
};

OwnStage commonLines(const TextLines &lines) {
  OwnStage stage;
  for (int text = 0; lines.elsewhere && text < kStageTexts; ++text)
    for (int variant = 0; variant < kStageVariants; ++variant) stage.set(text, variant, lines.elsewhere(text, variant));
  return stage;
}

Common::String md5Of(const Bytes &data) {
  Common::SeekableReadStream stream(data);
  return Common::computeStreamMD5AsString(stream);
}

Bytes catalogue(const Common::Array<PackLanguage> &languages) {
  Common::String text;
  for (const PackLanguage &language : languages) {
    text += "[quorvels-" + language.code + "] " + language.name + "\n";
    for (const auto &[key, value] : language.texts) text += key + "=" + value + "\n";
  }
  return textBytes(text);
}

}  // namespace

Bytes chunkArchive(const std::map<int, Bytes> &chunks, const Bytes &filler, int entries) {
  return offsetTableFile(chunks, filler, 0, entries, true);
}

Bytes residentArchive(const std::map<int, Bytes> &entries, int prefix, int count) {
  return offsetTableFile(entries, {}, prefix, count, false);
}

Bytes soundBank(int entries, const Bytes &sample) {
  WriteStream out;
  for (int id = 0; id < entries; ++id) out.writeUint32LE(uint32(4 * entries + id * sample.size()));
  for (int id = 0; id + 1 < entries; ++id) out.write(sample);
  return out.bytes();
}

Bytes soundBankOf(int entries, const std::map<int, Bytes> &samples) {
  WriteStream out, data;
  for (int id = 0; id < entries; ++id) {
    out.writeUint32LE(uint32(4 * entries + data.bytes().size()));
    data.write(entryOr(samples, id, {}));
  }
  out.write(data.bytes());
  return out.bytes();
}

void TextLines::say(int ownStage, std::pair<int, int> cue, const Common::String &line) {
  Common::Array<Common::String> &variants = ownStages[ownStage][cue.first];
  variants.resize(std::max<size_t>(variants.size(), cue.second + 1));
  variants[cue.second] = line;
}

Bytes textArchive(const TextLines &lines) {
  constexpr uint32 kOffsetEntries = 1021;
  const Bytes cues = staticCues(lines);
  WriteStream sets;
  std::map<int, uint32> offsets;
  const auto nextOffset = [&] { return uint32(Kestravel::kZuzStaticCueOffset + cues.size() + sets.bytes().size()); };
  for (const int rowSet : {Kestravel::kDuzStaticRowSet, Kestravel::kZuzStaticRowSet}) {
    offsets[rowSet] = nextOffset();
    sets.write(staticRows(lines, rowSet));
  }
  const OwnStage common = commonLines(lines);
  for (const auto &[number, cues] : lines.ownStages) {
    OwnStage stage = common;
    for (const auto &[text, variants] : cues)
      for (size_t variant = 0; variant < variants.size(); ++variant)
        if (!variants[variant].empty()) stage.set(text, int(variant), variants[variant]);
    offsets[number] = nextOffset();
    stage.write(sets, entryOr(lines.names, number, lines.spots));
  }

  WriteStream out;
  out.write(rowKey());
  for (uint32 entry = 0; entry < kOffsetEntries; ++entry)
    out.writeUint32LE(offsets.contains(entry) ? offsets[entry] : nextOffset());
  for (const Bytes *part : {&cues, &cues, &sets.bytes()}) out.write(*part);
  writeStage(out, lines);
  return out.bytes();
}

std::map<Common::String, Bytes> translationPack(const Bytes &texts, const Common::Array<PackLanguage> &languages,
                                                const Common::Array<PackFile> &files) {
  std::map<Common::String, Bytes> members = {{"quorvels.dat", catalogue(languages)}};
  WriteStream index;
  index.write("KQTI", 4);
  index.writeUint16LE(1);
  index.writeUint16LE(uint16(files.size()));
  index.write(textBytes(md5Of(texts)));
  for (const PackFile &file : files) {
    index.write(textBytes(file.extension + md5Of(file.original)));
    index.writeByte(byte(file.overlays.size()));
    for (byte image = 0; const PackOverlay &overlay : file.overlays) {
      index.write(Bytes{overlay.chunk, image, overlay.mode, overlay.paletteChunk});
      index.writeUint16LE(overlay.at.x);
      index.writeUint16LE(overlay.at.y);
      const Common::String base = Common::toLower(Common::format("images/%s-%u", file.extension.c_str(), image++));
      members[base + ".bmp"] = overlay.bitmap;
      if (!overlay.mask.empty()) members[base + ".mask"] = overlay.mask;
    }
  }
  members["quorvels.en.idx"] = index.bytes();
  return members;
}
