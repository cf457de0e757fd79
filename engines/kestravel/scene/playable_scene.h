// The base of every room of the first game: what a scene's scripts may call, and the hooks it may override.
#pragma once

#include "core/engine.h"
#include "core/items.h"
#include "core/scene_registry.h"
#include "interface/delegates.h"
#include "interface/hotspot_table.h"
#include "resources/scene_text_store.h"
#include "scene/actor/scene_actor.h"
#include "scene/animation/animation_player.h"
#include "scene/animation/scene_figures.h"
#include "scene/animation/skip_keys.h"
#include "scene/blocking_sequence.h"
#include "scene/cast.h"
#include "scene/picture/palette_effects.h"
#include "scene/picture/scene_resources.h"
#include "scene/scene_ambience.h"
#include "scene/scene_config.h"
#include "scene/scene_effects.h"
#include "scene/scene_look.h"
#include "scene/speech/speech_slots.h"
#include "scene/stock_remarks.h"

namespace Kestravel {

class SceneScreen;

template <typename Target>
concept Animated = requires(Target target) {
  target.setFrame(uint8());
};

// A scene object is played once. Its constructor loads nothing and changes no game state.
//
// After a quit or a load every blocking operation returns at once, and a loaded game waits until the scene has unwound.
// So a script never guards its writes; only a loop of its own must test `animationPlaybackShouldStop`.
class PlayableScene : public GameScene,
                      public GameplayLoopDelegate,
                      public DialogueMenuDelegate,
                      public ActorPathControllerDelegate,
                      public SceneAnimationPlayerDelegate {
public:
  PlayableScene(KestravelEngine &engine, const PlayableSceneConfig &config);
  ~PlayableScene() override;

  bool play() override;

  // ---- Hooks. The defaults read the tables of the configuration; a scene overrides what a table cannot say.

  virtual void selectAudio();
  virtual void initializeCustomPreviewState() {}  // first of all, also when a saved pose is resumed
  virtual void buildLook(SceneLook &) {}
  virtual void runCustomEntrySequence();
  virtual void prepareCustomGameplayLoop() {}
  virtual void advanceCustomGameplayLoop(uint32 /*ms*/) {}  // every pass, of waits and menus too
  virtual void runExitSideEffectsAfterLoop();

  // A frame: these three in turn, after the first one the background. The last calls the two below it.
  virtual void prepareCustomComposite();
  virtual void drawCustomBackgroundComposite() {}
  virtual void drawCustomComposite();
  virtual void drawCustomActorForegroundComposite();
  virtual void drawCustomForegroundComposite();
  virtual bool shouldUseActorDepthTest() const { return _config.usesActorDepthTest; }

  void handleLeftClick(const GameplayLoopCursorState &cursor) override;
  virtual uint8 customizeSceneActionFacing(uint16 /*handler*/, uint8 facing) const { return facing; }
  virtual bool dispatchCustomSceneAction(uint16 handler);

  virtual bool adjustCustomWalkTargetToFloorMask(int &x, int &y) const;  // false: no floor there
  virtual void prepareCustomActorPathRoute(Common::Point /*start*/) {}
  const RouteRule *routeRule(const RouteStretch &stretch) const override;
  uint8 paletteRegionAt(int x, int y) const override;

  virtual void advancePrimarySpeechAnimation(uint32 ms);
  virtual void realtimeSpeechEnded(uint8 /*speechId*/, bool /*completed*/) {}
  virtual AmbientAudioProfile ambientAudioProfile() const { return _config.ambience; }
  virtual void musicCueStarted(uint8 /*cue*/) {}

  virtual bool pollEvents(bool skippable);  // true when an event ends the wait
  bool animationPlaybackShouldStop() const override { return _engine.shouldUnwind(); }

  // ---- The story

  uint8 flag(StoryFlag flag) const { return gameState().flag(flag); }
  void setFlag(StoryFlag flag, uint8 value = 1) { gameState().flag(flag) = value; }
  bool holds(When when) const;
  void applySceneStateToHotspotsAndPatches();  // builds the look anew; `setFlag` alone shows nothing

  uint16 mainFlowState() const { return gameState().mainFlowState; }
  bool hasSavedActiveActorPoseForCurrentState() const { return _resumed; }  // this visit goes on from a saved game
  void leaveTo(uint16 state) { gameState().mainFlowState = state; }
  void requestTravelScreenSelection();              // from this room's chapter
  bool unlockTravelDestination(uint8 destination);  // shows it on the map; false when it is known already

  bool hasInventoryItem(uint8 item) const;
  void addInventoryItem(uint8 item);
  void removeInventoryItem(uint8 item);
  void giveItem(uint8 item);                          // adds it, with the sound of a changing inventory
  uint8 clickedItem() const { return _clickedItem; }  // the room's item of this click
  uint8 usedItem() const { return _usedItem; }        // the inventory item used, given or clicked

  unsigned random(unsigned max) { return _random.getRandomNumber(max); }  // 0 to max
  bool oneIn(unsigned n) { return random(n - 1) == 0; }
  const Common::String &interfaceText(const char *key) const;

  // ---- Scripts

  BlockingSequence sequence() { return BlockingSequence(*this); }
  bool waitSceneMillis(uint32 ms, bool skippable = true);  // the room lives on; true when it was cut short
  // The same, for as long as `busy` holds. A loop of short waits would scroll the view too fast.
  bool waitWhile(const std::function<bool()> &busy, bool skippable = true);
  bool runEntry(const SceneEntry &entry);  // false after a quit or a load
  void runPickup(const Pickup &pickup);
  bool isTaken(const Pickup &pickup) const;  // its flag says so, or its item is held
  void runGameplayAction(uint16 handler);    // as if the actor had just arrived for it
  bool dispatchGenericSceneAction(uint16 handler);

  // ---- Speech. Lines block; realtime lines go on beside the script. Secondary is the actor, primary anybody else.

  void say(uint16 text, uint8 variant = 0) { beginSecondarySpeechLine(text, variant); }
  void say(Remark remark);
  void sayOnce(StoryFlag said, Remark remark);  // unless the flag is set; then sets it
  void sayAs(uint8 speaker, uint16 text, uint8 variant = 0) { beginSpeakerLine(speaker, text, variant); }
  void beginSecondarySpeechLine(uint16 text, uint8 variant = 0);
  void beginStaticSecondarySpeechLine(uint16 text, uint8 variant = 0);
  void beginSpeakerLine(uint8 speaker, uint16 text, uint8 variant = 0);
  void speakCue(const SceneTextStore &texts, SceneSpeechCue cue, uint8 speaker = kActorHimself);
  bool speakComposedLine(const ComposedLine &line, uint8 speaker = kActorHimself);  // false when it was dropped
  bool startRealtimeSecondarySpeechLine(uint16 text, uint8 variant = 0, uint8 speechId = 0);
  bool startRealtimeSpeakerLine(uint8 speaker, uint16 text, uint8 variant = 0, uint8 speechId = 0);
  bool waitForRealtimeSpeech(bool skippable = true);  // true when it was cut short
  void stopRealtimeSpeech();
  bool isRealtimeSpeechActive() const;
  bool isPrimarySpeaking() const;
  bool isAnybodySpeaking() const { return isPrimarySpeaking() || _speech.secondary.active(); }
  std::optional<SceneTextStore> loadDuzsTexts(uint16 stage);  // for lines that lie outside the room's own
  void actorSpeaksAs(uint8 speaker);  // while a layer shows him: his lines take place, colour and mouth from that row
  Speaker &speaker(uint8 group);      // this visit's copy: a new pose may change it

  // ---- Animation. True when it reached its end, if only by a fast-forward.

  bool playAnimationFrames(unsigned layer, const AnimationFrameRange &range);
  bool playAnimationFrames(const SceneAnimationPlayer::FrameTarget &show, const AnimationFrameRange &range);
  bool playAnimationFrames(Animated auto &target, const AnimationFrameRange &range) {
    return playAnimationFrames([&target](uint8 frame) { target.setFrame(frame); }, range);
  }
  // Lends a layer to another chunk. Cleared, it is hidden and has no sprites at all.
  bool playResourceLayerSequence(unsigned layer, uint8 chunk, uint16 frames, std::span<const uint8> map,
                                 const AnimationFrameRange &range, bool clearAfter = true);
  bool runActorReplacement(const ActionOverlaySpec &spec) { return _player.playOverlay(_overlay, spec, true); }
  bool runSceneOverlay(const ActionOverlaySpec &spec) { return _player.playOverlay(_overlay, spec, false); }

  RandomIdleAnimation &idle(uint8 layer) { return _figures.idle(layer); }
  // Waits until the figure rests, and holds it there; a key holds it where it is. False after a quit or a load.
  bool settleIdle(uint8 layer, bool skippable = false);
  // The figure stands still meanwhile, and goes on from where it was.
  void whileFrozen(uint8 layer, const std::function<void()> &action);
  void loopLayer(uint8 layer, bool running) { _figures.loopLayer(layer, running); }

  // ---- Walking

  SceneActorPose actorPose() const { return {_actor.pose.x, _actor.pose.y, _actor.pose.facing}; }
  uint8 actorRegion() const { return _actor.pose.region; }
  void setActiveActorPose(SceneActorPose pose, uint8 cel = 0);
  void turnActor(uint8 facing) { setActiveActorPose({_actor.pose.x, _actor.pose.y, facing}); }
  bool walkActiveActorTo(SceneActorPose target, uint8 cel = 0, bool interruptible = false);
  void runEntryPath(SceneActorPose from, Common::Point to);
  void startConcurrentActorPath(SceneActorPose target, uint8 cel = 0, uint32 millis = SceneActor::kStepMillis);
  void startPlayerDirectedActorPath(SceneActorPose target, uint8 cel = 0, uint16 handler = 0);
  void finishConcurrentActorPath(bool skippable = true);
  void playActiveActorFootstep();
  bool moveToFloor(const WalkArea &area, int &x, int &y) const;
  void setRoute(uint8 from, uint8 to, std::initializer_list<uint8> regions);
  void changeActor(ActorBank bank, const StepTable &steps);
  bool changeActorBodies(uint8 firstChunk);  // from the arena: a chunk for each facing, then their descriptors

  // ---- Sound and effects

  void playSound(uint16 sample, uint8 volume = 100) { _ambience.channel().playSample(sample, volume); }
  void playLoopingSound(uint16 sample, uint8 volume = 100) { _ambience.channel().playSampleLooping(sample, volume); }
  void stopSound() { _ambience.channel().stop(); }
  void finishSound();  // lets it end, for half a second at most; the room stands still

  void advanceAmbience(uint32 ms);  // for a loop of the scene's own, in which nothing else goes on
  bool fadePaletteFromBlack();      // these three: true when a quit or a load cut it short
  bool fadePaletteToBlack();
  bool runCurtainRevealFromBlack();  // brings no palette back: after a closing or a fade, restore it first
  void runCurtainClearToBlack();     // also blackens the palette
  void cutToBlack();
  void shakeView(int jolts);                                                   // keys do not end it
  void cyclePalette(PaletteCycle cycle);                                       // {} stops it
  bool playSceneClip(const SceneClip &clip, const SceneClip *next = nullptr);  // next: on the same picture
  bool playStripClip(uint8 chunk, uint16 frames, uint32 millis);               // over the room's background layers
  bool playFullscreenDeltaAnimation(uint8 firstFrameChunk, uint8 paletteChunk, uint8 clipChunk, uint16 frames,
                                    uint32 millis);

  // ---- Drawing, for the composite hooks. A missing chunk draws nothing.

  bool hasPicture(const ResourceSpriteLayer &layer) const;  // it is visible, and the data have its strip
  bool actorReplaced() const;                               // by an overlay that has a picture
  void drawActor();  // with his talking head; nothing while he is hidden or replaced
  void relightActorColours();
  void drawSceneLayer(unsigned layer);
  void drawSceneLayers(std::initializer_list<uint8> layers);
  void drawLayerStack(SceneAnimationStratum stratum);
  void drawResourceSpriteLayer(const ResourceSpriteLayer &layer);
  void drawSprite(uint8 chunk, uint16 frames, uint16 frame);
  void drawBlocks(uint8 chunk);
  void drawActionOverlayLayer();
  void drawActionOverlayAtStratum(SceneAnimationStratum stratum);

  void drawPlayableComposite();
  void presentFrame(const SceneHoverCaption *caption = nullptr, const GameplayPanelState *panel = nullptr,
                    const DialogueMenuState *menu = nullptr);
  void presentAnimationFrame() override;  // composes and presents

  // ---- The parts

  KestravelEngine &engine() const { return _engine; }
  GameplayState &gameState() const { return _engine.gameState(); }
  const PlayableSceneConfig &config() const { return _config; }
  const Common::String &debugName() const { return _debugName; }
  Common::RandomSource &randomSource() { return _random; }
  SceneResources &resources() { return _resources; }
  SceneSurfaceState &surfaces() { return _surfaces; }
  const SceneSurfaceState &surfaces() const { return _surfaces; }
  const SceneTextStore &text() const { return _text; }
  SceneHotspotTable &hotspots() { return _hotspots; }
  const SceneHotspotTable &hotspots() const override { return _hotspots; }
  SceneLayerStack &layers() { return _layers; }
  const SceneLayerStack &layers() const { return _layers; }
  RealtimeAnimationTracks &tracks() { return _tracks; }
  ActionOverlayPlayer &overlay() { return _overlay; }
  SceneActor &actor() { return _actor; }
  ActorPathController &paths() { return _paths; }
  SceneView &view() { return _view; }
  SceneSpeech &speech() { return _speech; }
  SceneAmbience &ambience() { return _ambience; }
  SkipKeys &keys() { return _keys; }

  // ---- For the gameplay loop and the menus

  const Graphics::Surface &savedFramebuffer() const override { return _surfaces.mask(); }  // the hotspot mask
  uint16 viewportXOffset() const override { return _view.x(); }
  void prepareGameplayLoop() override;
  void advanceGameplayLoop(uint32 ms) override;
  void drawGameplayFrame() override { drawPlayableComposite(); }
  void presentGameplayFrame(const SceneHoverCaption &caption, const GameplayPanelState &panel) override;
  void invalidatePresentationPalette() override;
  bool shouldExitGameplayLoop() const override;

  void prepareOptionsMenuPalette(Common::Array<byte> &palette) override;
  Common::Path optionsMenuSoundBank0ArchiveName() const override;
  bool optionsMenuSpeechPreviewSampleId(uint16 &sample) const override;
  void suspendAudioForOptionsMenu() override;
  void refreshTranslatedText() override;

  Common::String inventoryItemName(uint8 owner, uint8 item) const override;
  void beginSharedInventorySpeechLine(uint16 text, uint8 variant) override;
  uint8 randomSharedInventorySpeechFrame(uint8 last) override;
  void playSharedInventorySound(uint16 sample) override;
  void showTravelScreenViewer() override;
  bool showInventoryMedia(InventoryMediaId id) override;
  bool playZuzTapeRecording() override;
  bool beginInventoryAction() override;
  void endInventoryAction() override { _keys.clear(); }
  void handleInventoryItemClick(const GameplayLoopCursorState &cursor) override;
  bool gameplayActionInputBlocked() const;

  Common::String dialogueMenuText(uint8 group, uint8 variant) const override;
  void advanceDialogueMenu(uint32 ms) override;
  void drawDialogueMenuFrame() override;
  void presentDialogueMenuFrame(const DialogueMenuState &menu) override;
  const DialogueMenuState *dialogueMenuOnScreen() const;

  bool load();  // all that `play` does before the first picture; false after a warning

private:
  friend class HeldPicture;
  class Loader;

  Common::Path chapterBank(char kind) const;
  bool loadText();
  bool isMainFlowStateInScene() const;
  void resumeTune();
  void restoreActiveActorPoseFromGameState();
  void syncActiveActorPoseToGameState();

  const SceneEntry *arrival() const;  // its row, if there is one
  void drawPreviewComposite();
  bool layersReplaceActor() const;
  void drawForeground(bool overAll);

  void clickItem(uint8 item, const GameplayLoopCursorState &cursor);
  void clickFloor(const GameplayLoopCursorState &cursor);
  void cancelPlayerDirectedWalk();
  void dispatchSceneAction(uint16 handler);

  bool waitForAnimationFrame(uint32 ms, bool skippable) override { return waitSceneMillis(ms, skippable); }
  bool consumeAnimationFastForwardRequest() override { return _keys.consumeStepAdvanceRequest(); }
  void handleAnimationFrameEvent(const AnimationFrameEvent &event, unsigned position, bool seen) override;
  void handleIdleEvent(const IdleState &state, IdleEvent event);

  SpeechSlot *startLine(const SceneTextStore &texts, SceneSpeechCue cue, uint8 speaker,
                        std::optional<uint8> realtimeId);
  bool waitForLine(SpeechSlot &slot, bool skippable);
  void lineEnded(const SpeechSlot::Turn &turn, bool completed);

  void startWalk(SceneActor::Walk kind, SceneActorPose target, uint8 cel, uint32 millis = SceneActor::kStepMillis,
                 uint16 handler = 0);
  bool takeSteps();
  void advanceConcurrentActorPath(uint32 ms);

  KestravelEngine &_engine;
  const PlayableSceneConfig _config;
  const Common::String _debugName;
  const uint16 _entryState;
  Common::RandomSource _random;
  const std::function<bool(When)> _holds;

  SceneResources _resources{_debugName};
  Common::Array<byte> _metadata;
  SceneSurfaceState _surfaces;
  SceneTextStore _text;
  SceneHotspotTable _hotspots;
  ActorSpriteBank _actorSprites;
  ActorPathController _paths;

  SceneLayerStack _layers{_debugName};
  RealtimeAnimationTracks _tracks{_layers};
  SceneFigures _figures;
  ActionOverlayPlayer _overlay;
  SceneAnimationPlayer _player{*this, _debugName};
  SceneActor _actor;
  SceneView _view;
  SceneSpeech _speech;
  SceneAmbience _ambience;
  PaletteCycler _cycler{_config.paletteCycle};
  SkipKeys _keys;
  std::unique_ptr<SceneScreen> _screen;

  uint8 _clickedItem = 0, _usedItem = 0;
  bool _resumed = false, _pictureHeld = false;
};

constexpr SceneAction travels(uint16 handler) {
  SceneAction action = runs<&PlayableScene::requestTravelScreenSelection>(handler);
  action.names = {"travel"};
  return action;
}
inline constexpr SceneScript kOpensCurtain = script<&PlayableScene::runCurtainRevealFromBlack>();

}  // namespace Kestravel
