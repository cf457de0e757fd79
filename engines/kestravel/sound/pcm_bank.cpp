/*
 * Finds an item in a bank through its table of offsets, checks its span against the file and wraps
 * the bytes as a stream. Each failure gives an empty result, which callers test as a bool.
 */
#include "sound/pcm_bank.h"

#include "host/common/log.h"

namespace Kestravel {
namespace {

template <typename... Values>
BankItem fail(const char *message, const Common::Path &path, Values... values) {
  warning(message, path.c_str(), values...);
  return {};
}

}  // namespace

Common::Path musicBankName(unsigned chapter) { return Common::format("RESOURCE.M%02u", chapter); }

Common::Path soundBankName(unsigned chapter) { return Common::format("RESOURCE.S%02u", chapter); }

BankItem openBankItem(const Common::Path &path, const BankLayout &bank, uint32 id) {
  // The last entry is only the end of the last item, so a table of 100 entries has ids 0 to 98.
  if (id >= bank.entries - 1) return fail("Invalid %s %s id %u", path, bank.itemName, id);
  Common::File file;
  if (!file.open(path)) return fail("Failed to open %s", path);
  if (file.size() < 4 * bank.entries) return fail("%s is too small for the cue table", path);

  // Entry id is the start and the entry after it the end, so two reads in a row give the span.
  file.seek(4 * id);
  const uint32 start = file.readUint32LE(), end = file.readUint32LE();
  if (start >= end || end > file.size())
    return fail("Invalid %s %s %u span: start=%u end=%u fileSize=%u", path, bank.itemName, id, start, end,
                uint32(file.size()));

  // Cuts half a sample off the end: 1001 bytes of 16-bit sound become 1000, and a single byte
  // becomes nothing.
  const uint32 size = bank.pcm.wholeSamples(end - start);
  if (size == 0) return fail("%s %s %u is empty", path, bank.itemName, id);
  return {file.part(start, start + size), start, size};
}

BankSound openBankSound(const Common::Path &path, const BankLayout &bank, uint32 id, bool loop) {
  const BankItem item = openBankItem(path, bank, id);
  if (!item) return {};
  BankSound sound = {Audio::makeRawStream(*item.data, bank.pcm.rate, bank.pcm.format, loop), item.offset, item.size};
  if (!sound) warning("Failed to create raw stream for %s %s %u", path.c_str(), bank.itemName, id);
  return sound;
}

}  // namespace Kestravel
