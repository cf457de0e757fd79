// The ride that scene 9050 comes back to between its clips: a wide picture pans behind two shaking figures.
#pragma once

#include "opening/bobbing.h"
#include "scene/presentation/presentation_scene.h"

namespace Kestravel {

// Plays once, from curtain to curtain, on the scene's picture and with its players. Enter jumps to its last picture.
class Panorama {
public:
  enum Showing : uint8 {
    kFirst,  // with the overlay; the picture stands still while the first figure reacts to the music
    kQuietInterlude,
    kInterludeWithReaction,
  };
  struct Timing {
    int firstEnd, interludeStart, interludeEnd, overlayOn, overlayOff, reaction;  // in steps
  };
  static constexpr uint8 kAmbienceChannel = 0;

  Panorama(PresentationScene &scene, Showing showing);

  bool play();  // false when it cannot be loaded

private:
  enum Mood : uint8 { kIdle, kBlinking, kReacting, kListening, kHolding, kReturning };
  struct Look {
    int position, shake;
    uint8 firstFrame, secondFrame;
    bool overlay;
    bool operator==(const Look &) const = default;
  };

  void run();
  void jumpToEnd();
  bool advance(uint32 ms);  // true when anything took a step
  void takeStep();
  void pan();
  void moveFirstFigure();
  void enter(Mood mood);
  void playTheme();
  void bob();
  void pulse();
  void compose();
  static void paint(PresentationScene &scene, const Look &look);

  PresentationScene &_scene;
  const Showing _showing;
  const Timing &_timing;
  const int _endStep;

  int _step, _position = 192, _shake = 0, _pulse = 24;
  Mood _mood = kIdle;
  unsigned _moodSteps = 0;
  uint8 _firstFrame = 0, _secondFrame = 15;
  Bobbing _bobbing;
  std::optional<Look> _composed;
  bool _themeStarted = false;
  TimedAnimationChannel _stepTimer{60, 60}, _figureTimer{75, 75}, _bobTimer{100, 100}, _pulseTimer{50, 50};
};

}  // namespace Kestravel
