// The base of the title cards that open the chapters.
#pragma once

#include "scene/presentation/presentation_scene.h"

namespace Kestravel {

// In its archive chunk 0 is the picture and chunk 1 the palette.
struct ChapterCard {
  uint16 sceneId;  // archive, music, sounds and chapter follow from it
  uint8 lastArenaChunk = 4;
  uint16 windowX = 0;
  uint16 nextState;
  uint8 titleChunk = 2;
  uint8 titleFrom = 3, titleUntil = 8;  // seconds: it is drawn, then the top 64 rows come back; until 0: it stays
};

// The animation that sets a card's length. Its step 1 comes when `fromSecond` begins.
struct CardPace {
  uint8 fromSecond;
  uint16 millis;
  uint8 lastStep;
  uint8 closingSeconds = 1;  // so many seconds begin after the last step, and the card ends

  constexpr uint32 timeOfStep(unsigned step) const { return 1000 * fromSecond + (step - 1) * millis; }
  constexpr uint32 totalMillis() const {
    return std::max(timeOfStep(lastStep), (timeOfStep(lastStep) / 1000 + closingSeconds) * 1000);
  }
};

// Makes Duz the player's character, fades in over the chapter's music, runs the card's presentation and fades out.
class ChapterIntroScene : public PresentationScene {
public:
  ChapterIntroScene(KestravelEngine &engine, const char *debugName, const ChapterCard &card);

  bool play() final;

  virtual void adjustPaletteAfterLoad() {}  // in basePalette()
  virtual void drawInitialFrame() {}
  virtual void runPresentation() = 0;

  // The card's clock, until its end or a key. Each pass: the title, every step that is due, `onTick`, the frame.
  void runCard(const CardPace &pace, const std::function<void(uint8 step)> &onStep, const Tick &onTick = {});
  unsigned seconds() const { return _clock / 1000; }

private:
  unsigned chapter() const { return _card.sceneId / 1000; }
  void initializeChapterState();
  bool load();
  void advanceClock(uint32 ms);

  const ChapterCard _card;
  uint32 _clock = 0;
};

}  // namespace Kestravel
