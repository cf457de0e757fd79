// The narrator on a black screen: opening, chapter cards, endings.
#pragma once

#include "velmora/film/spoken_lines.h"
#include "velmora/scene/scene.h"

namespace Kestravel::Velmora {

inline constexpr uint16 kNarratorStage = 100;

// Plays one cue at a time in either of two ways: play() loads, starts and loops until the lines
// end, while a room calls loadEndingNarration() and then start(), update() and draw() itself.
class VelmoraOpening : public VelmoraPresentation {
public:
  explicit VelmoraOpening(VelmoraAudio &audio) : _audio(audio), _lines(audio) {}

  // These run their own loops. False: data missing.
  bool playOpening();
  // The chapter's number is used as the cue.
  bool playChapterCard(uint8 chapter, const Common::U32String &title);
  bool playDemoEnding();

  // Driven by a room.
  bool loadEndingNarration(uint8 number);  // 7 to 9
  // Drops what still plays, then queues up to 100 lines of the cue, ending at the first invalid
  // one.
  void start(uint32 now);
  void update(uint32 now) { _lines.update(now); }
  bool finished() const { return !_lines.speaking(); }
  void skip(uint32 now);
  void skipSpeech(uint32 now) { _lines.skipRow(now); }
  const Common::U32String &subtitle() const { return _lines.subtitle(); }
  void draw(DrawTarget surface) const;

protected:
  void skipPresentation(uint32 now) override { skip(now); }
  void skipPresentationSpeech(uint32 now) override { skipSpeech(now); }

private:
  bool load(uint16 cue, const Common::U32String &title);
  bool play(uint16 cue, const Common::U32String &title, uint32 frameMs);
  void show(DrawList &frame) const;

  VelmoraAudio &_audio;
  SceneTextStore _texts;
  SpokenLines _lines;
  uint16 _cue = 0;
  // Empty means that no heading is drawn and the words get the larger, higher area.
  Common::U32String _title;
};

}  // namespace Kestravel::Velmora
