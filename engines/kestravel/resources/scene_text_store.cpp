/*
 * Loads the speech cues and text rows of a stage and a static set, and answers lookups in them by
 * number. Each load call makes a short-lived `Reader`, which reads the row key and then fills
 * `_stage`, `_static` or both with unscrambled rows, translated when there is a translation. Cues
 * lead to the rows: a record number from 500 up picks a stage row, a lower one a static row. With
 * speech, `load` also works out `_voiceSampleBase`, against which `playableStageCue` checks a cue.
 */
#include "resources/scene_text_store.h"

#include <array>
#include <map>

#include "host/common/log.h"
#include "host/common/stream.h"
#include "resources/text_translation.h"

namespace Kestravel {
namespace {

// A row key of 321 bytes and 1021 offsets of 4 bytes end at 4405, which is kDuzStaticCueOffset.
constexpr uint32 kOffsetEntries = 1021;
constexpr uint32 kCueSize = 5, kRowCountsSize = 3;
constexpr uint32 kStageTexts = 200, kStageVariants = 100, kStaticEntries = 400, kStaticSteps = 10;
constexpr uint32 kStageCueBytes = kStageTexts * kStageVariants * kCueSize;
// 20000 bytes. With 3 more for the row counts, the table at 4405 ends at 24408, which is
// kZuzStaticCueOffset.
constexpr uint32 kStaticCueBytes = kStaticEntries * kStaticSteps * kCueSize;

SceneSpeechCue cueAt(const Common::Array<byte> &cues, uint32 index) {
  // Stage text 3, variant 2 is index 302 and starts at byte 1510. An index past the table, or an
  // empty table, fails `ok` and gives an invalid cue.
  Common::ByteReader reader(cues, size_t(index) * kCueSize);
  const SceneSpeechCue cue = {reader.u16(), reader.u8(), reader.u16()};
  return reader.ok() ? cue : SceneSpeechCue{};
}

void subtract(byte *__restrict row, const byte *key, uint32 size) {
  // Bytes wrap modulo 256, so 3 minus 5 gives 254. `__restrict` holds only while row and key do
  // not overlap.
  for (uint32 column = 0; column < size; ++column) row[column] -= key[column];
}

}  // namespace

// The file: a row key, a table of offsets, and at those offsets blocks of cues, row counts and scrambled rows.
class SceneTextStore::Reader {
public:
  Reader(const Common::Path &path, const TextTranslation *translation) : _path(path), _translation(translation) {}

  bool open(const Common::String &label, const char *purpose) {
    if (!_file.open(_path)) return fail("Failed to open %s for %s %s", label.c_str(), purpose);
    return read(_rowKey) || fail("Failed to read %s row decode key");
  }

  bool readStage(uint32 stage, Block &block) {
    if (!seekOffsetEntry(stage)) return fail("%s has no stage %u offset entry", stage);
    const uint32 offset = _file.readUint32LE();
    if (offset == 0 || !seek(offset, kStageCueBytes + kRowCountsSize))
      return fail("%s stage %u descriptor table is out of range", stage);
    if (!readCues(block, kStageCueBytes)) return fail("Failed to read %s stage %u descriptor table", stage);

    const RowCounts counts = readRowCounts();
    // The position stays the same; this call tests that the rows fit in the file before memory is
    // taken for them.
    if (!seek(_file.pos(), counts.bytes())) return fail("%s stage %u text rows are out of range", stage);
    if (!readRows(block.smallRows, {kSmallRowSize, counts.small}, Common::format("stage%u-small", stage)))
      return fail("Failed to read %s stage %u small text rows", stage);
    // No empty row in front: the first stored row is record 500.
    if (!readRows(block.largeRows, {kLargeRowSize, counts.large, 0, kFirstStageRecord},
                  Common::format("stage%u-large", stage)))
      return fail("Failed to read %s stage %u large text rows", stage);

    debugC(1, kDebugResources, "Loaded %s stage %u text rows: smallRows=%u largeRows=%u", _path.c_str(), stage,
           counts.small, counts.large);
    return true;
  }

  // Cues and row counts lie at `cueOffset`, but the rows lie at the offset in entry `rowSet`, so
  // the counts must be read before the jump to the rows.
  bool readStatic(uint32 rowSet, uint32 cueOffset, Block &block) {
    if (!seek(cueOffset, kStaticCueBytes + kRowCountsSize)) return fail("%s static speech cue table is out of range");
    if (!readCues(block, kStaticCueBytes)) return fail("Failed to read %s static speech cue table");
    const RowCounts counts = readRowCounts();
    if (_file.err()) return fail("Failed to read %s static text row counts");

    if (!seekOffsetEntry(rowSet)) return fail("%s static text row offset entry is out of range");
    const uint32 offset = _file.readUint32LE();
    if (offset == 0 || !seek(offset, counts.bytes())) return fail("%s static text rows are out of range");
    if (!readRows(block.smallRows, {kSmallRowSize, counts.small}, Common::format("static%u-small", rowSet)))
      return fail("Failed to read %s static small text rows");
    if (!readRows(block.largeRows, {kLargeRowSize, counts.large}, Common::format("static%u-large", rowSet)))
      return fail("Failed to read %s static large text rows");
    return true;
  }

private:
  struct RowCounts {
    uint32 small, large;

    uint32 bytes() const { return small * kSmallRowSize + large * kLargeRowSize; }
  };

  struct RowLayout {
    uint32 size, count;
    uint32 firstRow = 1, firstRecord = 1;  // the rows before the first are empty
  };

  // Every message begins with the path of the file.
  template <typename... Values>
  bool fail(const char *message, Values... values) const {
    warning(message, _path.c_str(), values...);
    return false;
  }

  bool seek(int64 offset, uint32 needed) {
    return Common::fitsWithin(offset, needed, _file.size()) && _file.seek(offset);
  }
  bool seekOffsetEntry(uint32 entry) { return entry < kOffsetEntries && seek(_rowKey.size() + 4 * entry, 4); }
  bool read(std::span<byte> target) { return _file.read(target.data(), uint32(target.size())) == target.size(); }
  // Braces fix the order of the two reads: the byte first, then the 16-bit count.
  RowCounts readRowCounts() { return {_file.readByte(), _file.readUint16LE()}; }

  bool readCues(Block &block, uint32 size) {
    block.cues.resize(size);
    return read(block.cues);
  }

  bool readRows(Common::Array<byte> &rows, RowLayout layout, const Common::String &translationPrefix) {
    // One empty row in front lets numbers that start at 1 index the table directly: 2 small rows
    // take 3 * 41 = 123 bytes, the stored ones from byte 41.
    rows = Common::Array<byte>((layout.firstRow + layout.count) * layout.size);
    const std::span<byte> stored = std::span(rows).subspan(layout.firstRow * layout.size);
    if (!read(stored)) return false;
    for (size_t start = 0; start < stored.size(); start += layout.size) unscramble(&stored[start], layout.size);
    // The translation comes after unscrambling, or its plain text would have the key subtracted
    // too.
    if (_translation)
      _translation->applyRows(translationPrefix, rows, layout.size, layout.firstRow, layout.firstRecord);
    return true;
  }

  void unscramble(byte *row, uint32 size) const {
    constexpr uint32 kAtOnce = 16;  // a fixed count becomes one vector instruction
    const byte *key = _rowKey.data();
    // Each row starts again at the key's first byte. A row of 41 bytes takes two steps of 16 and
    // leaves 9 to the last call; one of 321 takes twenty and leaves 1.
    for (; size >= kAtOnce; size -= kAtOnce, row += kAtOnce, key += kAtOnce) subtract(row, key, kAtOnce);
    subtract(row, key, size);
  }

  const Common::Path &_path;
  const TextTranslation *_translation;
  Common::File _file;
  std::array<byte, kLargeRowSize> _rowKey{};
};

bool SceneTextStore::load(const Common::Path &path, const Common::String &label, uint32 stage, uint32 staticSet,
                          uint32 staticOffset, bool speech) {
  _voiceSampleBase = 0;
  // A new warner forgets what was given, so the next scene can warn of the same number again.
  _warner = OnceWarner(label);
  Reader reader(path, _translation);
  if (!reader.open(label, "text") || !reader.readStatic(staticSet, staticOffset, _static) ||
      !reader.readStage(stage, _stage))
    return false;
  if (!speech) return true;

  _voiceSampleBase = findStageVoiceSampleBase();
  if (_voiceSampleBase == 0) warning("%s stage %u has no valid speech cue mapping", path.c_str(), stage);
  // False here comes with the texts already loaded; only the voices have no base.
  return _voiceSampleBase != 0;
}

bool SceneTextStore::loadStage(const Common::Path &path, const Common::String &label, uint32 stage) {
  _voiceSampleBase = 0;
  _static.smallRows.clear();
  _static.largeRows.clear();
  _warner = OnceWarner(label);
  Reader reader(path, _translation);
  return reader.open(label, "text") && reader.readStage(stage, _stage);
}

bool SceneTextStore::loadStaticSpeech(const Common::Path &path, const Common::String &label, uint32 staticSet,
                                      uint32 staticOffset) {
  _voiceSampleBase = 0;
  _stage = {};
  _warner = OnceWarner(label);
  Reader reader(path, _translation);
  return reader.open(label, "static speech") && reader.readStatic(staticSet, staticOffset, _static);
}

SceneSpeechCue SceneTextStore::stageCue(uint16 textId, uint8 variant) const {
  // This only warns; the lookup then runs past the table and returns an invalid cue.
  if (textId >= kStageTexts) _warner.warn("asks for cue %u, beyond the table", textId);
  return cueAt(_stage.cues, textId * kStageVariants + variant);
}

SceneSpeechCue SceneTextStore::playableStageCue(uint16 textId, uint8 variant) const {
  const SceneSpeechCue cue = stageCue(textId, variant);
  if (_voiceSampleBase == 0) return cue;
  // With base 300, a cue for record 504 must have voice 304. Without a base, the cue has already
  // been returned unchecked.
  const bool inStep = showsStageRows(cue) && cue.voiceSample == _voiceSampleBase + cue.textRecord - kFirstStageRecord;
  return inStep ? cue : SceneSpeechCue{};
}

SceneSpeechCue SceneTextStore::staticSpeechCue(uint16 entry, uint8 step) const {
  if (entry >= kStaticEntries) _warner.warn("asks for static cue %u, beyond the table", entry);
  return cueAt(_static.cues, entry * kStaticSteps + step);
}

Common::String SceneTextStore::largeTextRecord(uint16 record) const {
  if (record >= kFirstStageRecord) return rowText(_stage.largeRows, kLargeRowSize, record - kFirstStageRecord);
  return rowText(_static.largeRows, kLargeRowSize, record);
}

Common::String SceneTextStore::inventoryItemName(uint8 item) const {
  return rowText(_static.smallRows, kSmallRowSize, item);
}

Common::String SceneTextStore::dialogueMenuText(uint8 textId, uint8 variant) const {
  // Only the cue's first record is read. An invalid cue names record 0, the empty static row, and
  // so gives an empty text.
  return largeTextRecord(stageCue(textId, variant).textRecord);
}

bool SceneTextStore::showsStageRows(SceneSpeechCue cue) const {
  // With 10 rows, record 508 may have 2 lines (8 + 2 = 10), but not 3.
  return cue.textRecord >= kFirstStageRecord &&
         uint32(cue.textRecord - kFirstStageRecord + cue.lines()) <= stageLargeRowCount();
}

// Every cue votes for the base that would put its voice in step with its row. Of equals, the first to get there wins.
uint16 SceneTextStore::findStageVoiceSampleBase() const {
  std::map<uint16, uint32> votes;
  uint16 best = 0;
  uint32 bestVotes = 0;
  for (uint32 index = 0; index < kStageTexts * kStageVariants; ++index) {
    const SceneSpeechCue cue = cueAt(_stage.cues, index);
    // Record 503 with voice 303 votes for 303 - 3 = 300.
    const int base = cue.voiceSample - (cue.textRecord - kFirstStageRecord);
    // The count comes last in the test, so only cues that show stage rows and have a base of 0 or
    // more vote.
    if (!showsStageRows(cue) || base < 0 || ++votes[uint16(base)] <= bestVotes) continue;
    best = uint16(base);
    // Votes rise one at a time, so a new leader is exactly one ahead of the old best.
    ++bestVotes;
  }
  return best;
}

}  // namespace Kestravel
