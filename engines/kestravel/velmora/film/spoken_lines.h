// Speaks the text rows of queued cues one after the other.
#pragma once

#include "resources/scene_text_store.h"
#include "velmora/media/speech.h"

namespace Kestravel::Velmora {

class SpokenLines {
public:
  explicit SpokenLines(VelmoraAudio &audio) : _speech(audio, VelmoraSpeech::LipSync::kRecorded) {}

  // Begins at once unless a row is being spoken. `shared`: recorded in the speech file of all chapters.
  void add(const SceneTextStore &texts, const SceneSpeechCue &cue, bool shared, uint32 now, uint8 speaker = 0);
  void update(uint32 now);
  void skipRow(uint32 now);
  void clear();

  bool speaking() const { return !_rows.empty(); }
  uint8 speaker() const { return speaking() ? _rows.front().speaker : 0; }
  const VelmoraSpeech &speech() const { return _speech; }
  uint8 mouth(uint32 now) const { return _speech.frame(now); }
  const Common::U32String &subtitle() const { return _speech.subtitle(); }

private:
  struct Row {
    Common::U32String text;
    uint16 recording;
    bool shared;
    uint8 speaker;
  };

  void speakFirstRow(uint32 now);

  VelmoraSpeech _speech;
  Common::Array<Row> _rows;  // the first is being spoken
};

}  // namespace Kestravel::Velmora
