#include "velmora/presentation/opening.h"

#include "host/engine/engine.h"
#include "host/system/osystem.h"
#include "velmora/interface/layout.h"
#include "velmora/media/audio.h"
#include "velmora/media/font.h"
#include "velmora/state/input.h"

namespace Kestravel::Velmora {
namespace {

// The narrator's cues; a chapter card has the number of its chapter.
constexpr uint16 kOpeningCue = 0, kFirstEndingCue = 7, kLastEndingCue = 9, kDemoEndingCue = 11;
constexpr unsigned kLinesPerCue = 100;

constexpr uint32 kCardFrameTime = 10;
constexpr Common::Rect kTitleArea{32, 280, 992, 350};
constexpr Common::Rect kTitleRule{392, 362, 632, 363};
constexpr Common::Rect kCardTextArea{152, 376, 872, 496};
constexpr Common::Rect kNarrationArea{152, 284, 872, 484};

}  // namespace

bool VelmoraOpening::playOpening() { return play(kOpeningCue, {}, kCardFrameTime); }

bool VelmoraOpening::playChapterCard(uint8 chapter, const Common::U32String &title) {
  return play(chapter, title, kCardFrameTime);
}

bool VelmoraOpening::playDemoEnding() { return play(kDemoEndingCue, {}, kVelmoraFrameTime); }

bool VelmoraOpening::loadEndingNarration(uint8 number) {
  return number >= kFirstEndingCue && number <= kLastEndingCue && load(number, {});
}

bool VelmoraOpening::load(uint16 cue, const Common::U32String &title) {
  _cue = cue;
  _title = title;
  return _texts.loadStage(kTextArchive, "Velmora narrator", kNarratorStage);
}

void VelmoraOpening::start(uint32 now) {
  skip(now);
  for (unsigned line = 0; line < kLinesPerCue && _texts.stageCue(_cue, line).valid(); ++line)
    _lines.add(_texts, _texts.stageCue(_cue, line), true, now);
}

void VelmoraOpening::skip(uint32) {
  _lines.clear();
  _audio.stopAll();
}

void VelmoraOpening::draw(DrawTarget surface) const {
  if (_title.empty()) return;
  drawVelmoraText(surface, _title, kTitleArea, layout::kAccent, VelmoraFontSize::kTitle);
  surface.fillRect(kTitleRule, layout::kEdge);
}

bool VelmoraOpening::play(uint16 cue, const Common::U32String &title, uint32 frameMs) {
  if (!load(cue, title)) return false;
  OSystem &system = OSystem::current();
  Engine *engine = system.getEngine();
  const auto now = [&] { return engine ? engine->getTotalPlayTime() : system.millis(); };
  system.showMouse(false);
  start(now());
  DrawList frame;
  while (!finished() && !Engine::shouldQuit()) {
    show(frame);
    system.updateScreen();
    system.delay(frameMs);
    for (Common::Event event; system.getEventManager().pollEvent(event);) {
      // The game's own menu needs a room behind it, so here its key opens the host's.
      // A game that is loaded there takes the place of the narration.
      const bool asksForMenu = event.type == Common::EventType::kMainMenu || asksForGameMenu(event);
      if (engine && asksForMenu && engine->openMainMenuDialog()) skip(now());
      handlePresentationEvent(event);
    }
    processPresentationInput(now());
    update(now());
  }
  _lines.clear();
  return true;
}

// The words are all there is to see, so they are shown whatever the subtitle setting says.
void VelmoraOpening::show(DrawList &frame) const {
  const DrawTarget screen = frame.begin();
  draw(screen);
  drawVelmoraText(screen, subtitle(), _title.empty() ? kNarrationArea : kCardTextArea, layout::kText);
  frame.paintScreen();
}

}  // namespace Kestravel::Velmora
