/*
 * Each function asks the host's configuration afresh and keeps nothing itself, so a setting
 * changed while the game runs counts from the next call.
 */
#include "velmora/state/settings.h"

#include "host/common/config.h"
#include "host/system/osystem.h"

namespace Kestravel::Velmora {

uint8 velmoraChapterReached() {
  const int chapter = OSystem::current().config().getInt(kLastChapterKey);
  return chapter >= 0 && chapter <= kVelmoraLastChapter ? uint8(chapter) : 0;
}

void setVelmoraChapterReached(uint8 chapter) {
  Common::ConfigManager &config = OSystem::current().config();
  config.setInt(kLastChapterKey, chapter);
  // Flushing at once keeps progress if the program ends abruptly, and takes along other settings
  // changed so far.
  config.flushToDisk();
}

bool velmoraSubtitlesShown(VelmoraGameType type) {
  const Common::ConfigManager &config = OSystem::current().config();
  const bool speechMuted = config.getBool("mute") || config.getBool("speech_mute");
  return type != VelmoraGameType::kFull || speechMuted || config.getBool("subtitles");
}

bool velmoraRestoredContent() { return OSystem::current().config().getBool("restored_content"); }

}  // namespace Kestravel::Velmora
