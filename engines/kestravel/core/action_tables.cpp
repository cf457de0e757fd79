/*
 * Fills the handler tables for one character's inventory from a block of fixed size in the
 * resident archive. kInventoryTablesLoaded is cleared first and raised after the last table is
 * filled, so a failure on the way leaves it at 0.
 */
#include "core/action_tables.h"

#include "host/common/log.h"
#include "resources/resident_archive.h"

namespace Kestravel {
namespace {

constexpr uint32 kTablesEntry = 50;
constexpr uint32 kTableSetSize = 60500;  // Duz's set, then Zuz's

bool fail(const char *message) {
  warning(message, kResidentArchive);
  return false;
}

void readWords(Common::ByteReader &reader, std::span<uint16> words) {
  for (uint16 &word : words) word = reader.u16();
}

}  // namespace

bool loadInventoryActionTables(GameplayState &state, uint8 owner) {
  state.flag(kInventoryTablesLoaded) = 0;
  if (!Common::File::exists(kResidentArchive)) return fail("Failed to open %s inventory action tables");
  ResidentArchive archive;
  if (!archive.open()) return fail("%s is too small for inventory action tables");

  // The sets lie back to back: owner 0 begins at the entry's offset, owner 1 60500 bytes later.
  const uint64 start = uint64(archive.chunkTable().offset(kTablesEntry)) + owner * kTableSetSize;
  Common::Array<byte> tables;
  if (!archive.holds(start, kTableSetSize)) return fail("%s inventory action tables are out of range");
  if (!archive.readAt(start, kTableSetSize, tables)) return fail("Failed to read %s inventory action tables");

  // One reader serves all three tables, so the order of the calls is the order of the data. Entry
  // 0 of the verbs is not stored.
  Common::ByteReader reader(tables);
  state.fixedVerbHandlers[0] = 0;
  readWords(reader, std::span(state.fixedVerbHandlers).subspan(1));
  readWords(reader, state.useRelationHandlers);
  readWords(reader, state.giveRelationHandlers);
  state.flag(kInventoryTablesLoaded) = 1;
  return true;
}

}  // namespace Kestravel
