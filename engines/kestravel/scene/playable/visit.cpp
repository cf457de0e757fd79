// A visit to a room from its first picture to its last, and one pass of its time.
#include "host/common/log.h"
#include "interface/gameplay_loop.h"
#include "interface/travel_screen.h"
#include "resources/game_strings.h"
#include "scene/picture/scene_screen.h"
#include "scene/playable_scene.h"

namespace Kestravel {

// Members are initialised in the order in which the class declares them. _layers and _holds must
// stay ahead of _figures, and _layers and _view ahead of _speech, because they are handed over
// here.
PlayableScene::PlayableScene(KestravelEngine &engine, const PlayableSceneConfig &config)
    : _engine(engine),
      _config(config),
      _debugName(Common::format("Scene %u", config.sceneId)),
      _entryState(engine.gameState().mainFlowState),
      _random(Common::format("scene%u", config.sceneId)),
      _holds([this](When when) { return holds(when); }),
      _text(&engine.textTranslation()),
      _figures(_layers, config.layers, config.idles, _holds,
               [this](const IdleState &state, IdleEvent event) { handleIdleEvent(state, event); }),
      _view(config.viewport.x, config.viewport.minX, config.viewport.maxX),
      _speech(engine, _view, _layers, config.speakers,
              [this](const SpeechSlot::Turn &turn, bool completed) { lineEnded(turn, completed); }),
      _ambience(engine.gameplayMusic(), engine.gameState().musicCue, config.ambientSounds,
                engine.isDemo() && engine.getPlatform() == Common::Platform::kDOS),
      _screen(std::make_unique<SceneScreen>(engine.font(), engine.gameStrings())) {
  _layers.configure(config.layers);
  _actor.steps = config.steps;
}

PlayableScene::~PlayableScene() = default;

bool PlayableScene::play() {
  if (!load()) {
    warning("%s load failed before gameplay loop", _debugName.c_str());
    return false;
  }

  // A resumed visit skips the preview and the entry; its pose comes back in prepareGameplayLoop.
  if (_resumed) {
    resumeTune();
  } else {
    drawPreviewComposite();
    if (_config.presentsPreview) presentFrame();
    runCustomEntrySequence();
    if (animationPlaybackShouldStop() || (_engine.isDemo() && mainFlowState() == kEndOfGameState)) return true;
  }

  _keys.clear();
  const bool played = GameplayLoop(_engine, *this).run();
  stopRealtimeSpeech();
  // The pose in the game state and the sounds stay as they are when the scene is to be restarted.
  if (_engine.isSceneRestartRequested()) return played;

  // The pose belongs to one flow state. Once the story has moved on to another it is dropped, so
  // that it is not taken for a place in the next room.
  if (gameState().savedActorPoseState != mainFlowState()) gameState().hasSavedActorPose = false;
  runExitSideEffectsAfterLoop();
  return played;
}

// Where one tune follows the other, a loaded game goes on with the one that it was saved with.
void PlayableScene::resumeTune() {
  const AmbientAudioProfile profile = ambientAudioProfile();
  const uint8 cue = gameState().musicCue;
  // The cue comes from the game state and not from the profile, which is asked just for the kind
  // of music and its volume.
  if (profile.music == AmbientAudioProfile::kLoop && _ambience.playMusic(cue, profile.musicVolume))
    musicCueStarted(cue);
}

void PlayableScene::runExitSideEffectsAfterLoop() {
  // The fade comes first, so sound and music are not stopped until it is over.
  if (_config.exit.fadeToBlack) fadePaletteToBlack();
  if (_config.exit.stopSound) stopSound();
  if (_config.exit.stopAmbience) _ambience.stopAmbientSoundCues();
  if (_config.exit.stopMusic) _ambience.stopMusic();
}

void PlayableScene::applySceneStateToHotspotsAndPatches() {
  // Each build starts from the surfaces as loaded, so buildLook must put back every change that
  // still holds; whatever it leaves out is gone.
  _surfaces.restoreLoaded();
  _surfaces.setWalkableRegions(_config.walkableRegions);
  _paths.loadRouteTables(_metadata, _debugName);
  _hotspots.load(_surfaces.maskTable(), _metadata, _text.stageSmallRows());
  // The look comes last, so that a scene's own changes are not overwritten by the tables loaded
  // above.
  SceneLook look(*this);
  buildLook(look);
}

// ---- The gameplay loop

void PlayableScene::prepareGameplayLoop() {
  _keys.clear();
  // A walk that the player ordered goes on; one left over from the entry ends where it is, and its
  // handler is not run.
  if (!_actor.playerDirected()) _actor.stopWalk();
  _speech.stop();
  _overlay.finish();
  prepareCustomGameplayLoop();
  // After the hook, so the saved pose has the last word over one that the hook set.
  if (_resumed) restoreActiveActorPoseFromGameState();
  _view.noteActorAt(_actor.pose.x);
  syncActiveActorPoseToGameState();
}

void PlayableScene::advanceGameplayLoop(uint32 ms) {
  _speech.secondary.advanceMouth(ms, _random);
  advanceConcurrentActorPath(ms);
  advanceCustomGameplayLoop(ms);
  _speech.advance(ms);
  _tracks.advance(ms, _random);
  // Asked after the speech has advanced, so a figure does not go on talking for a line that ended
  // in this pass.
  _figures.advance(ms, _random, [this](uint8 layer) { return _speech.talksOn(layer); });
  advancePrimarySpeechAnimation(ms);
  _cycler.advance(ms, _surfaces.palette());
  advanceAmbience(ms);
  _view.follow(_actor.pose.x, _actor.walking());
  syncActiveActorPoseToGameState();
}

void PlayableScene::advanceAmbience(uint32 ms) {
  if (const auto cue = _ambience.advance(ms, ambientAudioProfile(), _random, _holds)) musicCueStarted(*cue);
}

void PlayableScene::presentGameplayFrame(const SceneHoverCaption &caption, const GameplayPanelState &panel) {
  syncActiveActorPoseToGameState();
  presentFrame(&caption, &panel);
}

bool PlayableScene::shouldExitGameplayLoop() const {
  return _engine.isSceneRestartRequested() || !isMainFlowStateInScene();
}

bool PlayableScene::isMainFlowStateInScene() const {
  return mainFlowState() == _entryState || isGameplayStateInScene(mainFlowState(), _entryState);
}

// ---- The pose that a saved game, or a cancelled travel screen, comes back to

void PlayableScene::restoreActiveActorPoseFromGameState() {
  const GameplayState &state = gameState();
  // Values out of range are tamed, not refused: too large a place becomes the last column or row,
  // an unknown facing kUp, an unknown cel 0.
  const SceneActorPose pose = {
      int16(std::min<int>(state.savedActorX, kSceneWidth - 1)),
      int16(std::min<int>(state.savedActorY, kSceneHeight - 1)),
      state.savedActorFacing < ActorSpriteBank::kFacings ? state.savedActorFacing : uint8(kUp)};
  setActiveActorPose(pose, state.savedActorCel < ActorSpriteBank::kCels ? state.savedActorCel : 0);
  _view.moveTo(state.savedViewportX);
}

void PlayableScene::syncActiveActorPoseToGameState() {
  GameplayState &state = gameState();
  // In a state outside the scene the flag is cleared and the other fields keep their last values,
  // which then no longer count.
  state.hasSavedActorPose = isMainFlowStateInScene();
  if (!state.hasSavedActorPose) return;
  state.savedActorPoseState = state.mainFlowState;
  // A pose may lie beyond the picture: x = -12 is stored as 0.
  state.savedActorX = std::clamp<int>(_actor.pose.x, 0, kSceneWidth - 1);
  state.savedActorY = std::clamp<int>(_actor.pose.y, 0, kSceneHeight - 1);
  state.savedActorFacing = _actor.pose.facing;
  state.savedActorCel = _actor.pose.cel;
  state.savedViewportX = _view.x();
}

// ---- The menus

void PlayableScene::prepareOptionsMenuPalette(Common::Array<byte> &palette) { palette = _surfaces.palette(); }

Common::Path PlayableScene::optionsMenuSoundBank0ArchiveName() const { return chapterBank('S'); }

bool PlayableScene::optionsMenuSpeechPreviewSampleId(uint16 &sample) const {
  const SceneSpeechCue preview = _text.staticSpeechCue(0, 0);
  sample = preview.voiceSample;
  return preview.valid();
}

void PlayableScene::suspendAudioForOptionsMenu() {
  _speech.stop();
  _ambience.stopSounds();
}

void PlayableScene::refreshTranslatedText() {
  // Kept so that a failed load of the new language leaves the room with the texts it had. On
  // success the hotspots are loaded again, since they take rows from the text.
  const SceneTextStore old = _text;
  if (loadText()) return applySceneStateToHotspotsAndPatches();
  _text = old;
  warning("Unable to refresh %s text after changing language", _debugName.c_str());
}

Common::String PlayableScene::dialogueMenuText(uint8 group, uint8 variant) const {
  return _text.dialogueMenuText(group, variant);
}

void PlayableScene::advanceDialogueMenu(uint32 ms) { advanceGameplayLoop(ms); }

void PlayableScene::drawDialogueMenuFrame() { drawPlayableComposite(); }

void PlayableScene::presentDialogueMenuFrame(const DialogueMenuState &menu) { presentFrame(nullptr, nullptr, &menu); }

const DialogueMenuState *PlayableScene::dialogueMenuOnScreen() const { return _screen->menu(); }

// ---- The story

bool PlayableScene::holds(When when) const {
  // Both bounds are included: least 1 and most 3 hold for 1, 2 and 3. Without a flag the condition
  // holds at any time.
  return when.flag == kNoFlag || (flag(when.flag) >= when.least && flag(when.flag) <= when.most);
}

bool PlayableScene::hasInventoryItem(uint8 item) const {
  return gameState().hasInventoryItem(gameState().inventoryOwner(), item);
}

void PlayableScene::addInventoryItem(uint8 item) { gameState().addInventoryItem(gameState().inventoryOwner(), item); }

void PlayableScene::removeInventoryItem(uint8 item) {
  gameState().removeInventoryItem(gameState().inventoryOwner(), item);
}

void PlayableScene::giveItem(uint8 item) {
  addInventoryItem(item);
  playSound(kInventorySound);
}

void PlayableScene::requestTravelScreenSelection() {
  // Before the request, while the state is still one of this room; a sync outside it would clear
  // the saved pose.
  syncActiveActorPoseToGameState();
  // Whole-number division: scene 3120 gives 3.
  gameState().requestTravelScreenSelection(_config.sceneId / 1000);
}

bool PlayableScene::unlockTravelDestination(uint8 destination) {
  if (!gameState().unlockTravelScreenDestination(destination)) return false;
  if (animationPlaybackShouldStop()) return true;

  playSound(kInventorySound);
  const std::span<const uint8> slots = gameState().bytes(kTravelSlots);
  // The transition is given the position in the slot list, not the destination's number: with 5,
  // 9, 2 in the slots, destination 9 gives 1.
  TravelScreen(_engine).showUnlockTransition(std::find(slots.begin(), slots.end(), destination) - slots.begin());
  invalidatePresentationPalette();
  if (!animationPlaybackShouldStop()) presentAnimationFrame();
  return true;
}

const Common::String &PlayableScene::interfaceText(const char *key) const { return _engine.gameStrings().text(key); }

}  // namespace Kestravel
