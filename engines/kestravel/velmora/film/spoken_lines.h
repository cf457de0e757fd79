// Speaks the text rows of queued cues one after the other.
#pragma once

#include "resources/scene_text_store.h"
#include "velmora/media/speech.h"
#include "velmora/state/types.h"

namespace Kestravel::Velmora {

class SpokenLines {
public:
  explicit SpokenLines(VelmoraAudio &audio) : _speech(audio, VelmoraSpeech::LipSync::kRecorded) {}

  // Begins at once unless a row is being spoken. `shared`: recorded in the speech file of all chapters.
  void add(const SceneTextStore &texts, const SceneSpeechCue &cue, bool shared, uint32 now, Speaker speaker = kPlayer);
  void update(uint32 now);
  void skipRow(uint32 now);
  void clear();

  bool speaking() const { return !_rows.empty(); }
  Speaker speaker() const { return speaking() ? _rows.front().speaker : kPlayer; }
  const VelmoraSpeech &speech() const { return _speech; }
  uint8 mouth(uint32 now) const { return _speech.frame(now); }
  const Common::U32String &subtitle() const { return _speech.subtitle(); }

  uint32 shortestRecording = 0;  // ms that a recorded row lasts at least

private:
  struct Row {
    Common::U32String text;
    uint16 recording;
    bool shared;
    Speaker speaker;
  };

  void speakFirstRow(uint32 now);

  VelmoraSpeech _speech;
  Common::Array<Row> _rows;  // the first is being spoken
};

}  // namespace Kestravel::Velmora
