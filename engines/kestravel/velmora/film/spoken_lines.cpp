/*
 * Queues the text rows of cues and speaks the front one; update() drops it once its speech has
 * finished and starts the next.
 */
#include "velmora/film/spoken_lines.h"

#include "velmora/media/strings.h"

namespace Kestravel::Velmora {

void SpokenLines::add(const SceneTextStore &texts, const SceneSpeechCue &cue, bool shared, uint32 now,
                      Speaker speaker) {
  if (!cue.valid()) return;
  // Must be asked before the rows are added, since speaking() only looks for queued rows.
  const bool wasSilent = !speaking();
  for (unsigned row = 0; row < cue.lines(); ++row) {
    // Rows use successive recordings: sample 40 gives 40, 41, 42. Zero means none and stays zero.
    const uint16 recording = cue.voiceSample ? cue.voiceSample + row : 0;
    _rows.push_back({velmoraText(texts.largeTextRecord(cue.textRecord + row)), recording, shared, speaker});
  }
  if (wasSilent) speakFirstRow(now);
}

void SpokenLines::update(uint32 now) {
  if (_speech.finished(now)) skipRow(now);
}

void SpokenLines::skipRow(uint32 now) {
  if (!speaking()) return;
  _speech.stop();
  _rows.erase(_rows.begin());
  if (speaking()) speakFirstRow(now);
}

void SpokenLines::clear() {
  _speech.stop();
  _rows.clear();
}

void SpokenLines::speakFirstRow(uint32 now) {
  const Row &row = _rows.front();
  _speech.start(row.text, row.recording, row.shared, now, shortestRecording);
}

}  // namespace Kestravel::Velmora
