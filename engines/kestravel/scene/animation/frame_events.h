// What else happens when an animation reaches a position, and the builders that say so.
#pragma once

#include <functional>
#include <span>

#include "host/common/types.h"
#include "scene/scene_tables.h"

namespace Kestravel {

class SceneLayerStack;
class SoundBank0Player;

constexpr uint8 kMainChannel = 255;  // 0 to 2 are the ambient channels

struct AnimationFrameEvent {
  static constexpr int kEveryPosition = -1;
  enum Kind : uint8 {
    kCall,
    kSound,
    kLoopingSound,
    kStopSound,
    kLayerFrame,
    kLayerReset,
    kLayerVisible,
    kLayerMap,
    kVisibleLayerMap,
    // Only playable scenes know these:
    kLook,
    kPatch,
    kCommit,
    kResidentSound,
    kActorLine,
    kSpeakerLine,
    kActorPath,
    kFadeFromBlack,
  };

  int position;
  Kind kind;
  uint16 subject = 0;  // the sample, layer, chunk, flag or text
  uint8 value = 0;     // its volume, frame, new value or variant; the cel after a walk
  uint8 channel = kMainChannel;
  uint8 speaker = 0, speechId = 0;
  std::span<const uint8> map = {};
  int mapOffset = 0;
  SceneActorPose target = {};
  uint16 millis = 0;
  std::function<void(unsigned position)> call = {};
  bool onlyWhenSeen = false;  // not when a key skips its frame

  bool matches(int at) const { return position == kEveryPosition || position == at; }
};

// The events that all kinds of scene carry out alike. Both answer false for an event of another kind.
bool applySoundEvent(const AnimationFrameEvent &event, SoundBank0Player &player);
bool applyLayerEvent(const AnimationFrameEvent &event, unsigned position, SceneLayerStack &layers);

// Events of one position fire in the order in which they were added.
template <typename Spec>
class AnimationEventSpec {
  using Event = AnimationFrameEvent;

public:
  Spec &callAt(int at, std::function<void()> call) {
    return add({.position = at, .kind = Event::kCall, .call = [call = std::move(call)](unsigned) { call(); }});
  }
  Spec &callWhenSeenAt(int at, std::function<void()> call) {
    callAt(at, std::move(call));
    _events.back().onlyWhenSeen = true;
    return static_cast<Spec &>(*this);
  }
  Spec &callEveryFrame(std::function<void(unsigned position)> call) {
    return add({.position = Event::kEveryPosition, .kind = Event::kCall, .call = std::move(call)});
  }

  Spec &soundAt(int at, uint16 sample, uint8 volume = 100, uint8 channel = kMainChannel) {
    return add({at, Event::kSound, sample, volume, channel});
  }
  Spec &loopingSoundAt(int at, uint16 sample, uint8 volume = 100, uint8 channel = kMainChannel) {
    return add({at, Event::kLoopingSound, sample, volume, channel});
  }
  Spec &stopSoundAt(int at) { return add({at, Event::kStopSound}); }
  Spec &residentSoundAt(int at, uint8 effect, uint8 volume = 100) {
    return add(
        {.position = at, .kind = Event::kResidentSound, .subject = effect, .value = volume, .onlyWhenSeen = true});
  }

  Spec &layerFrameAt(int at, uint8 layer, uint8 frame) { return add({at, Event::kLayerFrame, layer, frame}); }
  Spec &layerResetAt(int at, uint8 layer, uint8 frame) { return add({at, Event::kLayerReset, layer, frame}); }
  Spec &layerVisibleAt(int at, uint8 layer, bool visible) { return add({at, Event::kLayerVisible, layer, visible}); }
  // From position `offset` on, the layer follows the map.
  Spec &mappedLayerFrames(uint8 layer, std::span<const uint8> map, int offset = 0) {
    return addLayerMap(Event::kLayerMap, layer, map, offset);
  }
  Spec &visibleMappedLayerFrames(uint8 layer, std::span<const uint8> map, int offset = 0) {
    return addLayerMap(Event::kVisibleLayerMap, layer, map, offset);
  }

  Spec &commitAt(int at, StoryFlag flag, uint8 value = 1) { return add({at, Event::kCommit, flag, value}); }
  Spec &patchAt(int at) { return add({at, Event::kLook}); }  // the scene's look follows its flags
  Spec &commitAndShowAt(int at, StoryFlag flag, uint8 value = 1) { return commitAt(at, flag, value).patchAt(at); }
  Spec &resourcePatchAt(int at, uint8 chunk) { return add({at, Event::kPatch, chunk}); }  // until the next look
  Spec &fadeFromBlackAt(int at) { return add({at, Event::kFadeFromBlack}); }

  // The actor's line and his walk go on beside the animation; a speaker's line holds it up.
  Spec &sayAt(int at, uint16 text, uint8 variant = 0, uint8 speechId = 0) {
    return add({.position = at, .kind = Event::kActorLine, .subject = text, .value = variant, .speechId = speechId});
  }
  Spec &sayAsAt(int at, uint8 speaker, uint16 text, uint8 variant = 0) {
    return add({.position = at, .kind = Event::kSpeakerLine, .subject = text, .value = variant, .speaker = speaker});
  }
  Spec &actorPathAt(int at, SceneActorPose target, uint8 cel = 0, uint16 millis = 60) {
    return add({.position = at, .kind = Event::kActorPath, .value = cel, .target = target, .millis = millis});
  }

  std::span<const AnimationFrameEvent> events() const { return _events; }

private:
  Spec &add(Event event) {
    _events.push_back(std::move(event));
    return static_cast<Spec &>(*this);
  }
  Spec &addLayerMap(Event::Kind kind, uint8 layer, std::span<const uint8> map, int offset) {
    return add({.position = Event::kEveryPosition, .kind = kind, .subject = layer, .map = map, .mapOffset = offset});
  }

  Common::Array<AnimationFrameEvent> _events;
};

}  // namespace Kestravel
