#include "velmora/engine/console.h"

#include <string_view>

#include "host/common/text.h"
#include "velmora/engine/engine.h"
#include "velmora/state/settings.h"

namespace Kestravel::Velmora {
namespace {

// 0 unless the whole word is a number from 1 to `highest`.
uint8 parseNumber(std::string_view word, uint8 highest) {
  const int number = Common::parseInt(word).value_or(0);
  return number >= 1 && number <= highest ? uint8(number) : 0;
}

}  // namespace

VelmoraConsole::VelmoraConsole(VelmoraEngine &engine) : _engine(engine) {
  registerCmd("get", [this](int argc, const char **argv) { return get(argc, argv); });
  registerCmd("unlock", [this](int argc, const char **argv) { return unlock(argc, argv); });
}

bool VelmoraConsole::get(int argc, const char **argv) {
  if (!_engine.scene()) {
    debugPrintf("No game is running\n");
    return true;
  }
  const uint8 highest = kVelmoraChapters[velmoraChapterOf(_engine.room())].items;
  const std::string_view word = argc == 2 ? argv[1] : "";
  const uint8 first = word == "all" ? 1 : parseNumber(word, highest);
  if (!first) {
    debugPrintf("Usage: get <item|all>, with an item from 1 to %u\n", highest);
    return true;
  }
  const uint8 last = word == "all" ? highest : first;
  unsigned added = 0;
  for (uint8 item = first; item <= last; ++item) added += _engine.inventory().add(item);
  debugPrintf("Added %u item(s)\n", added);
  return true;
}

bool VelmoraConsole::unlock(int argc, const char **argv) {
  const uint8 chapter = argc == 1 ? kVelmoraLastChapter : parseNumber(argv[1], kVelmoraLastChapter);
  if (argc > 2 || !chapter) {
    debugPrintf("Usage: unlock [chapter], with a chapter from 1 to %u\n", kVelmoraLastChapter);
    return true;
  }
  setVelmoraChapterReached(chapter);
  debugPrintf("Chapters up to %u are unlocked\n", chapter);
  return true;
}

}  // namespace Kestravel::Velmora
