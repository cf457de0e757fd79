// How a room's scripts make the actor and the other characters speak.
#include "graphics/strip_sprite.h"
#include "scene/playable_scene.h"

namespace Kestravel {
namespace {

// Subtracted from the pose's y to place his text: a pose at y 300 puts the anchor at 110.
constexpr int kActorHeight = 190;
constexpr uint8 kActorMouthMillis = 150;

Common::Point aboveActor(const ActorPathFrame &pose) { return {pose.x, pose.y - kActorHeight}; }

// Gives the middle of the top edge of the layer's current picture. With no such layer, no frame or
// an empty box, the text goes above the actor instead.
Common::Point aboveLayer(PlayableScene &scene, uint8 index) {
  if (!scene.layers().hasLayer(index)) return aboveActor(scene.actor().pose);
  const ResourceSpriteLayer &layer = scene.layers().layer(index);
  const auto frame = findStripFrame(scene.resources().chunk(layer.chunk), layer.frameCount, layer.descriptorIndex());
  if (!frame || frame->box.isEmpty()) return aboveActor(scene.actor().pose);
  return {frame->box.center().x, frame->box.top};
}

SpeechSlot::Turn prepareTurn(PlayableScene &scene, uint8 group) {
  // His own turn sets no colour, so the shared speaker colour is left as it was.
  if (group == kActorHimself) return {{.anchor = aboveActor(scene.actor().pose), .millis = kActorMouthMillis}};

  SpeechSlot::Turn turn{scene.speaker(group), group};
  Speaker &speaker = turn.speaker;
  // A point of (0, 0) means that the speaker has no fixed place and the anchor follows his layer.
  // Black likewise means that no colour was given, so neither value can be used as a real setting.
  if (speaker.anchor == Common::Point()) speaker.anchor = aboveLayer(scene, speaker.layer);
  if (speaker.colour != Rgb6()) {
    turn.colour = kSpeakerTextColour;
    // All coloured speakers share this one palette entry, which is rewritten at the start of each
    // turn.
    scene.surfaces().setColour(turn.colour, speaker.colour);
  }
  return turn;
}

}  // namespace

void PlayableScene::beginSecondarySpeechLine(uint16 line, uint8 variant) {
  speakCue(text(), text().playableStageCue(line, variant));
}

void PlayableScene::beginStaticSecondarySpeechLine(uint16 line, uint8 variant) {
  speakCue(text(), text().staticSpeechCue(line, variant));
}

void PlayableScene::beginSpeakerLine(uint8 speaker, uint16 line, uint8 variant) {
  speakCue(text(), text().playableStageCue(line, variant), speaker);
}

void PlayableScene::speakCue(const SceneTextStore &texts, SceneSpeechCue cue, uint8 speaker) {
  // Null when the line could not start, in which case the script simply goes on. The loop also
  // ends when the slot turns realtime, because the script must not wait for a line that was
  // started by the end of its own.
  SpeechSlot *slot = startLine(texts, cue, speaker, std::nullopt);
  while (slot && slot->active() && !slot->realtime()) waitForLine(*slot, true);
}

// True when the line ran to its end or had no text, false when it was dropped or playback has to
// stop. Unlike `startLine`, it stops a realtime line whoever is speaking.
bool PlayableScene::speakComposedLine(const ComposedLine &line, uint8 speaker) {
  if (animationPlaybackShouldStop()) return false;
  if (line.text.empty()) return true;
  stopRealtimeSpeech();
  const bool byActor = speaker == kActorHimself;
  SpeechSlot &slot = byActor ? _speech.secondary : _speech.primary;
  slot.start(line, prepareTurn(*this, byActor ? _speech.actorSpeaksAs : speaker));
  while (slot.active() && !slot.realtime())
    if (waitForLine(slot, true)) return false;
  return true;
}

bool PlayableScene::startRealtimeSecondarySpeechLine(uint16 line, uint8 variant, uint8 speechId) {
  return startRealtimeSpeakerLine(kActorHimself, line, variant, speechId);
}

bool PlayableScene::startRealtimeSpeakerLine(uint8 speaker, uint16 line, uint8 variant, uint8 speechId) {
  const SpeechSlot *slot = startLine(text(), text().playableStageCue(line, variant), speaker, speechId);
  // A line may be over as soon as it has started, so true is returned only if it is really
  // running.
  return slot && slot->active();
}

// The slot is looked up anew each time, since the end of one realtime line may start another. True
// means that a line was dropped or playback has to stop.
bool PlayableScene::waitForRealtimeSpeech(bool skippable) {
  while (SpeechSlot *slot = _speech.realtimeSlot())
    if (waitForLine(*slot, skippable)) return true;
  return animationPlaybackShouldStop();
}

void PlayableScene::stopRealtimeSpeech() {
  // Without a realtime line nothing happens, so callers need not ask first.
  if (SpeechSlot *slot = _speech.realtimeSlot()) slot->stop();
}

bool PlayableScene::isRealtimeSpeechActive() const {
  return _speech.secondary.realtime() || _speech.primary.realtime();
}

bool PlayableScene::isPrimarySpeaking() const { return _speech.primary.active(); }

void PlayableScene::actorSpeaksAs(uint8 speaker) { _speech.actorSpeaksAs = speaker; }

Speaker &PlayableScene::speaker(uint8 group) { return _speech.speakers.at(group); }

void PlayableScene::advancePrimarySpeechAnimation(uint32 ms) { _speech.primary.advanceMouth(ms, _random); }

// Returns null when the cue is invalid, playback has to stop, or the slot holds a script's line;
// otherwise it returns the slot in which the line was started.
SpeechSlot *PlayableScene::startLine(const SceneTextStore &texts, SceneSpeechCue cue, uint8 speaker,
                                     std::optional<uint8> realtimeId) {
  if (!cue.valid() || animationPlaybackShouldStop()) return nullptr;
  const bool byActor = speaker == kActorHimself;
  SpeechSlot &slot = byActor ? _speech.secondary : _speech.primary;
  if (slot.active() && !slot.realtime()) return nullptr;  // a script waits for that line

  // Only the actor, in a script, talks over somebody else's realtime line.
  if (realtimeId || !byActor || slot.realtime()) stopRealtimeSpeech();

  // Speaking as somebody else changes the anchor, the colour and the group, but the line stays in
  // the actor's secondary slot.
  SpeechSlot::Turn turn = prepareTurn(*this, byActor ? _speech.actorSpeaksAs : speaker);
  turn.realtimeId = realtimeId;
  slot.start(texts, cue, turn);
  return &slot;
}

// Up to the line's end or a key. One that advances goes on to the next record; anything else drops the line (true).
bool PlayableScene::waitForLine(SpeechSlot &slot, bool skippable) {
  const bool realtime = slot.realtime();  // the end of a script's line may start a realtime one in its slot
  // False here means that the line ended by itself and nothing was dropped.
  if (!waitWhile([&] { return slot.active() && slot.realtime() == realtime; }, skippable)) return false;
  // Taking the request also clears it, so one key press moves on by one record.
  const bool dropped = animationPlaybackShouldStop() || !_keys.consumeStepAdvanceRequest();
  if (dropped)
    slot.stop();
  else
    slot.nextRecord();
  return dropped;
}

// The figure goes back to its idle first, so whatever `realtimeSpeechEnded` does to it comes last
// and stands. Lines without a realtime id end without that call.
void PlayableScene::lineEnded(const SpeechSlot::Turn &turn, bool completed) {
  if (_figures.hasIdle(turn.speaker.layer)) _figures.idle(turn.speaker.layer).enter(turn.speaker.idleAfter);
  if (turn.realtimeId) realtimeSpeechEnded(*turn.realtimeId, completed);
}

}  // namespace Kestravel
