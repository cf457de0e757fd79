// The cues and text rows that one scene needs of the text archive.
#pragma once

#include "resources/game_text.h"
#include "resources/once_warner.h"

namespace Kestravel {

class TextTranslation;

inline constexpr char kTextArchive[] = "RESOURCE.003";

// Where a player character's static speech lies: the number of its row set and the place of its cue table.
inline constexpr uint32 kDuzStaticRowSet = 0, kDuzStaticCueOffset = 4405;
inline constexpr uint32 kZuzStaticRowSet = 50, kZuzStaticCueOffset = 24408;

struct SceneSpeechCue {
  uint16 textRecord = 0;  // the first of `lineCount` records in a row
  uint8 lineCount = 0;
  uint16 voiceSample = 0;

  bool valid() const { return textRecord != 0; }
  uint8 lines() const { return lineCount ? lineCount : 1; }
  bool operator==(const SceneSpeechCue &) const = default;
};

class SceneTextStore {
public:
  static constexpr uint16 kFirstStageRecord = 500;  // records below it are static rows

  explicit SceneTextStore(const TextTranslation *translation = nullptr) : _translation(translation) {}

  // With `speech`, the stage's voice samples must be numbered in step with its rows.
  bool load(const Common::Path &path, const Common::String &label, uint32 stage, uint32 staticSet, uint32 staticOffset,
            bool speech = false);
  bool loadStage(const Common::Path &path, const Common::String &label, uint32 stage);
  bool loadStaticSpeech(const Common::Path &path, const Common::String &label, uint32 staticSet, uint32 staticOffset);

  // Whatever is not loaded reads as an invalid cue or an empty text. A gap in the data passes in silence; only a
  // number beyond the table is warned of.
  SceneSpeechCue stageCue(uint16 textId, uint8 variant) const;
  SceneSpeechCue playableStageCue(uint16 textId, uint8 variant) const;  // invalid when its voice is out of step
  SceneSpeechCue staticSpeechCue(uint16 entry, uint8 step) const;
  Common::String largeTextRecord(uint16 record) const;
  Common::String inventoryItemName(uint8 item) const;
  Common::String dialogueMenuText(uint8 textId, uint8 variant) const;

  const Common::Array<byte> &stageSmallRows() const { return _stage.smallRows; }  // hotspot names; row 0 is empty
  uint32 stageLargeRowCount() const { return uint32(_stage.largeRows.size() / kLargeRowSize); }

private:
  class Reader;
  struct Block {
    Common::Array<byte> cues, smallRows, largeRows;
  };

  bool showsStageRows(SceneSpeechCue cue) const;
  uint16 findStageVoiceSampleBase() const;

  const TextTranslation *_translation;
  OnceWarner _warner;
  Block _stage, _static;
  uint16 _voiceSampleBase = 0;  // the voice of the first stage record; 0: voices are not checked
};

}  // namespace Kestravel
