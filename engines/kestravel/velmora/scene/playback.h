// The one animation that a room's script plays: its description, and the clock that steps through it.
#pragma once

#include <span>

#include "host/common/random.h"
#include "velmora/scene/frames.h"
#include "velmora/scene/room.h"
#include "velmora/scene/script.h"

namespace Kestravel::Velmora {

class VelmoraAudio;

enum class DuringSpeech : uint8 {
  kHidden,  // stands still and unseen
  kFrozen,  // stands still
  kRuns,    // goes on; the last frame stays until the line ends
  kLoops,   // begins anew until the line ends
};

inline constexpr int kUnpanned = -1;  // in place of a footstep's x

struct Footstep {
  unsigned position;
  int x;
  uint8 volume = 255;
};

// Describes the animation just started.
class Playback {
public:
  enum class Kind : uint8 { kClip, kHeld, kActorAction };

  Playback(Kind kind, Clip clip, FrameList frames, VelmoraAudio &audio, Common::RandomSource &random);

  Playback &ms(uint16 perFrame);
  Playback &showActor();  // else the animation stands in for the actor
  // Drawn with it, position by position; their last frame stays.
  Playback &over(Clip clip, FrameList frames = {});
  Playback &under(Clip clip, FrameList frames = {});
  Playback &at(unsigned position, Step step);
  Playback &atFrame(unsigned frame, const Step &step);  // at each position that shows it
  Playback &sound(unsigned position, uint16 effect, uint8 volume = 255, unsigned channel = 0);
  Playback &soundFrom(unsigned position, uint16 effect, Common::Point source, uint8 volume = 255, unsigned channel = 0);
  Playback &footsteps(std::initializer_list<unsigned> positions, unsigned surface, int x, uint8 volume = 230);
  Playback &footstepsAtFrames(std::initializer_list<unsigned> frames, unsigned surface, int x, uint8 volume = 230);
  Playback &footsteps(std::span<const Footstep> steps, unsigned surface);
  Playback &speech(DuringSpeech mode);
  Playback &lips(uint8 shapes, Speaker speaker = kPlayer);  // adds his mouth shape modulo `shapes` to the frame

private:
  friend class RoomAnimation;

  struct Layer {
    Clip clip;
    FrameList frames;
  };
  struct Event {
    unsigned position;
    Step step;
  };

  static Layer layer(Clip clip, FrameList frames);
  Step footstep(unsigned surface, int x, uint8 volume) const;

  VelmoraAudio &_audio;
  Common::RandomSource &_random;
  Kind _kind;
  Common::Array<Layer> _layers;  // from the back to the front
  size_t _main = 0;
  Common::Array<Event> _events;
  uint16 _ms = kClipFrameTime;
  bool _showActor = false;
  DuringSpeech _speech;
  uint8 _lips = 1;
  Speaker _speaker = kPlayer;
};

class RoomAnimation {
public:
  using FrameVisitor = std::function<void(Clip clip, unsigned frame)>;

  Playback &start(Playback playback);
  void release();  // a held frame goes

  // Stops at the first position that has events, and answers them; the time left over is kept.
  Common::Array<Step> advance(uint32 ms, bool speaking);

  bool running() const { return _playback && _playback->_kind != Playback::Kind::kHeld; }
  bool starting() const { return _playback && !_started; }
  bool shows(Clip clip) const;
  bool visible(bool speaking) const;
  bool isActorAction() const { return _playback && _playback->_kind == Playback::Kind::kActorAction; }
  bool showsActor() const { return !_playback || _playback->_showActor; }
  unsigned position() const { return _position; }
  Speaker speaker() const { return _playback->_speaker; }
  unsigned frame(uint8 mouth = 0) const;

  void visitShownFrames(uint8 mouth, const FrameVisitor &visit) const;
  void visitHighestFrames(const FrameVisitor &visit) const;

private:
  const Playback::Layer &main() const { return _playback->_layers[_playback->_main]; }
  bool nextPosition(bool speaking);
  Common::Array<Step> eventsHere() const;

  std::optional<Playback> _playback;
  bool _started = false;
  unsigned _position = 0;
  uint32 _time = 0;  // ms at this position
};

}  // namespace Kestravel::Velmora
