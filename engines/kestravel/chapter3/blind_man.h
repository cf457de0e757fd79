// The blind musician, whose playing is the music of his room.
#pragma once

#include "chapter3/note_puzzle.h"
#include "scene/animation/realtime_tracks.h"

namespace Kestravel {

class BlindMan {
public:
  static constexpr uint8 kWindowLayer = 1, kLayer = 3, kSpeaker = 0;  // of his room
  static constexpr uint8 kOpenWindowPatch = 5;

  BlindMan(PlayableScene &scene, NotePuzzle &puzzle) : _scene(scene), _puzzle(puzzle) {}

  void showPlaying();
  void advance(uint32 ms);
  bool isHeard() const { return _phase == kPlaying || _phase == kStopping; }

  void stopPlaying();  // returns when he is ready to talk
  void openWindow();
  void resumePlaying();  // returns at once

private:
  enum Phase : uint8 { kPlaying, kStopping, kSilent, kGettingReady };

  PlayableScene &_scene;
  NotePuzzle &_puzzle;
  Phase _phase = kPlaying;
  TimedAnimationChannel _clock;
};

}  // namespace Kestravel
