// The two speech slots of a room, the actor's and that of all others, each with its line and its moving mouth.
#pragma once

#include <functional>
#include <optional>

#include "scene/animation/realtime_tracks.h"
#include "scene/speech/cue_player.h"

namespace Kestravel {

constexpr uint8 kActorTextColour = 253, kSpeakerTextColour = 251;
constexpr uint8 kActorHimself = 255;  // in place of a speaker's number

class SpeechSlot {
public:
  struct Turn {
    Speaker speaker;  // with its anchor settled
    uint8 group = kActorHimself;
    uint8 colour = kActorTextColour;
    bool positioned = true;
    std::optional<uint8> realtimeId = {};  // none: a script waits for the line
  };
  using Listener = std::function<void(const Turn &turn, bool completed)>;

  SpeechSlot(KestravelEngine &engine, const SceneView &view, SceneLayerStack &layers, Listener ended);

  // A cue without any text ends at once, as completed.
  void start(const SceneTextStore &texts, SceneSpeechCue cue, const Turn &turn);
  void start(const ComposedLine &line, const Turn &turn);
  void advance(uint32 ms);
  void advanceMouth(uint32 ms, Common::RandomSource &random);
  void nextRecord();
  void setVolume(uint8 volume) { _line.setVolume(volume); }
  void stop();

  bool active() const { return _turn.has_value(); }
  bool realtime() const { return _turn && _turn->realtimeId; }
  bool talksOn(uint8 layer) const { return _turn && _turn->speaker.layer == layer; }
  const Turn &turn() const { return _turn.value(); }
  uint8 mouth() const { return _mouth; }
  const SpeechOverlay &overlay() const { return _line.overlay(); }
  void setViewportPosition(int viewX) { _line.setViewportPosition(viewX); }

private:
  SubtitleStyle begin(const Turn &turn);
  void moveMouth(uint8 frame);
  void end(bool completed);

  SceneLayerStack &_layers;
  Listener _ended;
  CuePlayer _line;
  std::optional<Turn> _turn;
  TimedAnimationChannel _mouthClock;
  uint8 _mouth = 0;
};

struct SceneSpeech {
  SceneSpeech(KestravelEngine &engine, const SceneView &view, SceneLayerStack &layers,
              std::span<const Speaker> speakerRows, const SpeechSlot::Listener &ended);

  SpeechSlot *realtimeSlot();  // there is one realtime line at most
  bool talksOn(uint8 layer) const { return secondary.talksOn(layer) || primary.talksOn(layer); }
  void advance(uint32 ms);  // the lines, not the mouths
  void stop();
  void setViewportPosition(int viewX);

  SpeechSlot secondary, primary;    // the actor; everybody else
  Common::Array<Speaker> speakers;  // this visit's copies
  uint8 actorSpeaksAs = kActorHimself;
};

}  // namespace Kestravel
