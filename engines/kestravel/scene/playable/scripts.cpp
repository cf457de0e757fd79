// What scripts are made of: waits, animations with their events, remarks, arrivals and pickups.
#include "interface/slice_clock.h"
#include "scene/playable_scene.h"

namespace Kestravel {

// ---- Waiting

bool PlayableScene::pollEvents(bool skippable) {
  return _keys.poll(_engine, MainMenu::kLoads, skippable, [this] { invalidatePresentationPalette(); });
}

// The first pass always shows a frame; the last one only lets the time pass.
bool PlayableScene::waitSceneMillis(uint32 ms, bool skippable) {
  SliceClock clock;
  // With ms at 0 no pass runs: no key is polled and no frame is shown.
  for (bool first = true; ms > 0 && !animationPlaybackShouldStop(); first = false) {
    if (pollEvents(skippable)) return true;
    advanceGameplayLoop(clock.lap());
    // Tested after the room has been given its time, so the last stretch of the wait is not lost
    // to it.
    if (!first && clock.elapsed() >= ms) break;
    presentAnimationFrame();
    clock.sleep(ms);
  }
  // Time that ran out gives false; a quit or a load that ended the loop gives true, as a key does.
  return animationPlaybackShouldStop();
}

bool PlayableScene::waitWhile(const std::function<bool()> &busy, bool skippable) {
  for (SliceClock clock; busy() && !animationPlaybackShouldStop(); clock.sleep()) {
    if (pollEvents(skippable)) return true;
    advanceGameplayLoop(clock.lap());
    // Advancing may itself have ended what was waited for. The finished state is then left for the
    // caller to show.
    if (!busy()) break;
    presentAnimationFrame();
  }
  return animationPlaybackShouldStop();
}

bool PlayableScene::settleIdle(uint8 layer, bool skippable) {
  idle(layer).settle();
  // True from the wait means that a key or a quit came first, so the figure is held in
  // mid-movement. A key does not make the result false.
  if (waitWhile([&] { return _figures.idles(layer); }, skippable)) idle(layer).hold();
  return !animationPlaybackShouldStop();
}

void PlayableScene::whileFrozen(uint8 layer, const std::function<void()> &action) {
  idle(layer).endSound();
  // The copy is taken after the sound has ended and before the hold, so putting it back lets the
  // figure go on, and undoes whatever the action did to this animation.
  const RandomIdleAnimation before = idle(layer);
  idle(layer).hold();
  action();
  idle(layer) = before;
}

// ---- Animations

bool PlayableScene::playAnimationFrames(unsigned layer, const AnimationFrameRange &range) {
  return _layers.expectLayer(layer) &&
         playAnimationFrames([&](uint8 frame) { _layers.setLayerFrame(layer, frame); }, range);
}

bool PlayableScene::playAnimationFrames(const SceneAnimationPlayer::FrameTarget &show,
                                        const AnimationFrameRange &range) {
  return _player.playFrames(show, range.frames(), range.events());
}

bool PlayableScene::playResourceLayerSequence(unsigned layer, uint8 chunk, uint16 frames, std::span<const uint8> map,
                                              const AnimationFrameRange &range, bool clearAfter) {
  _layers.setLayerResource(layer, chunk, frames, map);
  _layers.setLayerVisible(layer, true);
  const bool reachedEnd = playAnimationFrames(layer, range);
  if (clearAfter) _layers.setLayerResource(layer, 0, 0);
  return reachedEnd;
}

void PlayableScene::handleAnimationFrameEvent(const AnimationFrameEvent &event, unsigned position, bool) {
  // The two helpers come first, and an event that either of them accepts does not reach the
  // switch.
  if (applySoundEvent(event, _ambience.channel(event.channel)) || applyLayerEvent(event, position, _layers)) return;

  using Event = AnimationFrameEvent;
  switch (event.kind) {
  case Event::kLook: applySceneStateToHotspotsAndPatches(); break;
  case Event::kPatch: SceneLook(*this).patch(event.subject); break;
  case Event::kCommit: setFlag(StoryFlag(event.subject), event.value); break;
  case Event::kResidentSound: _ambience.effects().playSample(event.subject, event.value); break;
  case Event::kActorLine: startRealtimeSecondarySpeechLine(event.subject, event.value, event.speechId); break;
  case Event::kSpeakerLine: sayAs(event.speaker, event.subject, event.value); break;
  case Event::kActorPath: startConcurrentActorPath(event.target, event.value, event.millis); break;
  case Event::kFadeFromBlack: sequence().fadeFromBlack(); break;
  default: break;
  }
}

void PlayableScene::handleIdleEvent(const IdleState &state, IdleEvent event) {
  _ambience.playIdleSound(state, event, _random);
  if (event == IdleEvent::kEntered && state.entered) state.entered(*this);
}

// ---- Remarks

void PlayableScene::say(Remark remark) {
  if (remark.restoredOnly && !_engine.restoredContentEnabled()) return;
  // The random number includes its upper bound: variant 2 with 3 choices gives 2 plus 0 to 2, so
  // 2, 3 or 4. With 0 or 1 choices nothing is drawn.
  const uint8 variant = remark.variant + (remark.choices > 1 ? random(remark.choices - 1) : 0);
  switch (remark.kind) {
  case Remark::kNothing: break;
  case Remark::kCue: say(remark.text, variant); break;
  case Remark::kStatic: beginStaticSecondarySpeechLine(remark.text, variant); break;
  }
}

void PlayableScene::sayOnce(StoryFlag said, Remark remark) {
  if (flag(said)) return;
  say(remark);
  // Set even when the remark was dropped for want of restored content, so it does not come later
  // either.
  setFlag(said);
}

// ---- Arrivals

const SceneEntry *PlayableScene::arrival() const {
  // The first row that fits wins, so a kAnyState row without a condition hides the rows below it.
  for (const SceneEntry &entry : _config.entries)
    if ((entry.state == kAnyState || entry.state == mainFlowState()) && holds(entry.when)) return &entry;
  return nullptr;
}

void PlayableScene::runCustomEntrySequence() {
  if (const SceneEntry *entry = arrival())
    runEntry(*entry);
  else
    presentAnimationFrame();
}

bool PlayableScene::runEntry(const SceneEntry &entry) {
  if (entry.sound) playSound(entry.sound);
  if (entry.music) _ambience.playMusic(entry.music);
  setActiveActorPose(entry.from);

  if (entry.fadesIn) {
    sequence().fadeFromBlack();
    // The fade shows him at his starting place, and he walks afterwards; without a fade
    // runEntryPath also centres the view.
    if (entry.walks()) walkActiveActorTo(poseAt(entry.to, kKeepFacing));
  } else if (entry.walks()) {
    runEntryPath(entry.from, entry.to);
  }
  turnActor(entry.facing);
  if (!entry.then) presentAnimationFrame();

  // Without a flag the remark is not spoken at all, rather than on every visit.
  if (entry.firstVisit != kNoFlag) sayOnce(entry.firstVisit, entry.remark);
  if (entry.then) entry.then(*this);
  return !animationPlaybackShouldStop();
}

// ---- Pickups

static bool hasChangedFlag(const PlayableScene &scene, const Pickup &pickup) {
  return pickup.flag != kNoFlag && scene.flag(pickup.flag) == pickup.value;
}

bool PlayableScene::isTaken(const Pickup &pickup) const {
  return hasChangedFlag(*this, pickup) || hasInventoryItem(pickup.gives);
}

void PlayableScene::runPickup(const Pickup &pickup) {
  const auto change = [&] {
    if (pickup.flag != kNoFlag) setFlag(pickup.flag, pickup.value);
    applySceneStateToHotspotsAndPatches();
  };
  if (isTaken(pickup)) return say(pickup.done);

  say(pickup.before);
  ActionOverlaySpec overlay(pickup.chunk, pickup.frames, pickup.map, pickup.millis);
  // A changesAt left at its default names no frame; the change then waits until the overlay is
  // over.
  if (pickup.changesAt != Pickup().changesAt) overlay.callAt(pickup.changesAt, change);
  if (!pickup.holdsLastFrame) overlay.noFinalFrameDelay();
  runActorReplacement(overlay.with(pickup.extra));
  // Catches the cases in which the overlay did not make the change. A pickup without a flag comes
  // here too, as there is no value to tell by, and has its look built once more.
  if (!hasChangedFlag(*this, pickup)) change();

  // The look was built before this, so buildLook sees the new flag but not yet the new inventory.
  removeInventoryItem(pickup.uses);
  addInventoryItem(pickup.gives);
  if (pickup.uses || pickup.gives) playSound(kInventorySound);
  say(pickup.after);
}

}  // namespace Kestravel
