// The base of all rooms: what the engine drives, the words that scripts are written in, and the hooks of a room.
#pragma once

#include <utility>

#include "velmora/film/sequence.h"
#include "velmora/inventory/inventory.h"
#include "velmora/media/audio.h"
#include "velmora/media/strings.h"
#include "velmora/scene/ambience.h"
#include "velmora/scene/camera.h"
#include "velmora/scene/dialogue.h"
#include "velmora/scene/playback.h"
#include "velmora/scene/player.h"
#include "velmora/scene/room_art.h"
#include "velmora/scene/room_map.h"
#include "velmora/scene/rooms.h"
#include "velmora/scene/scene.h"
#include "velmora/state/save_state.h"

namespace Kestravel::Velmora {

inline constexpr uint16 kArriving = 0;  // the cue of every room for what is said on coming in

// The room is quiet when nobody speaks, the actor stands and no animation, film or fade runs. Lines, walks and
// animations begin at once; a step of the script runs when the room is quiet again.
class VelmoraRoomScene : public VelmoraScene {
public:
  VelmoraRoomScene(VelmoraAudio &audio, VelmoraInventory &inventory, const VelmoraStrings &strings,
                   VelmoraSaveState &state);

  // Life cycle (room_scene.cpp)
  bool load(uint16 room) override;
  void start(uint32 now) override;
  void resume() override;
  void captureState() const override;
  bool restoreState(uint32 now, bool entering) override;
  void setOptions(bool antialias, bool fastScrolling) override;
  void update(uint32 now, int scroll, bool inventoryOpen) override;
  bool busy() const override;
  bool canSave() const override;
  bool escaped() const override { return _escaped; }
  bool playingVideo() const override { return _film.active(); }
  void skipVideo() override { _film.skip(); }

  // Picture (room_picture.cpp)
  void draw(DrawTarget screen) override;
  Sight sight() const override;
  int cameraX() const override { return _film.active() ? 0 : camera().x; }

  // Clicks (room_clicks.cpp)
  uint8 hotspotAt(Common::Point point) const override;
  Common::U32String hotspotName(uint8 id) const override;
  Cursor actionCursor(uint8 hotspot) const override { return hotspotView(hotspot).cursor; }
  bool preferLook(uint8 hotspot) const override { return hotspotView(hotspot).preferLook; }
  Common::U32String actionCaption(uint8 hotspot, VelmoraVerb verb, uint8 item) const override;
  void click(Common::Point point, VelmoraVerb verb, uint8 item) override;
  void sayInventory(const InventoryReply &reply) override;

  // Speech (room_talk.cpp)
  bool speaking() const override;
  Common::U32String subtitle() const override;
  void skipSpeech() override;
  Common::Array<Common::U32String> dialogueChoices() const override;
  void chooseDialogue(unsigned index) override;

  // The words that scripts are written in, in the room and in its members.

  // Script. Steps queued inside a running step go before the rest.
  void then(Step step);
  void waitUntil(Condition condition) { _script.waitUntil(std::move(condition)); }
  void waitFor(const auto &figure) {
    waitUntil([&figure] { return !figure.moving(); });
  }
  void wait(uint32 ms) { _script.wait(ms); }
  bool scripted() const;  // a step waits, or an animation, film or fade runs
  bool idle() const { return !busy() && !walking(); }

  // Speech
  void say(uint16 cue, uint8 line, Speaker speaker = kPlayer);
  void sayOnce(uint16 cue, uint8 line, uint8 &said);
  void tellViewer(uint16 cue, uint8 line);  // turns to the viewer
  void sayStatic(uint16 cue, uint8 line);
  void sayTaking() { sayStatic(kTakingCue, random(2)); }
  void describeItem(uint8 item);  // as when it is examined in the inventory
  void sayStock(uint8 number);    // a Stock, named or not; kRefusal is silent without an item
  void monologue(uint16 cue, Lines lines, Speaker speaker = kPlayer);
  void talk(uint16 cue, Lines lines, Speaker first);  // in turn; the other is the player, or kPartner
  void exchange(uint16 cue, Lines lines);             // each line: the player's cue, then cue + 10 by kPartner
  void exchange(uint16 cue, uint8 line) { exchange(cue, {line, line}); }
  void look(uint16 cue, uint8 &seen);      // line 0 the first time, line 1 later
  void examine(uint16 cue, uint8 &state);  // the line is the state, which is at least kExamined afterwards
  Speaker speaker() const { return _lines.speaker(); }
  uint8 speechFrame() const;             // 0 to 11
  uint8 mouthOf(Speaker speaker) const;  // the same, also in the background, but 0 while he is silent
  bool startAmbientSpeech(uint16 cue, uint8 line, Speaker speaker = kPartner);  // never busy, cut by any line
  void stopAmbientSpeech();
  bool ambientSpeaking() const { return !_ambientLines.speech().subtitle().empty(); }

  // Actor and view (room_actor.cpp)
  enum class Walk : uint8 { kPath, kStraight, kLoaded };  // kLoaded: the map without the room's changes
  void walkTo(Common::Point point, Facing facing = kKeepFacing, Walk walk = Walk::kPath);
  void placeActor(Common::Point point, Facing facing = kKeepFacing);  // drops the path, centres the view
  void face(Facing facing) { _player.face(facing); }
  void lookAround();
  void changeFloor(bool upper, Common::Point point);
  void setActorShown(bool shown);                             // hidden, he also stands still
  Common::Point actor() const { return _player.position(); }  // his feet
  Facing actorFacing() const { return _player.facing(); }
  bool walking() const { return _player.walking(); }
  uint8 walkZone() const { return walkZone(actor()); }
  uint8 walkZone(Common::Point point) const { return _map.mask().zone(point, VelmoraMask::kWalk); }  // as loaded
  Common::Point camera() const { return _view == View::kRoom ? _camera.origin() : Common::Point(); }
  // After these two the view no longer follows the actor, until placeActor() or the script's end. They are bound by the
  // room, not by the descriptor's limits. A pan runs beside the script.
  void setCamera(Common::Point origin) { _camera.set(origin); }
  void panCamera(Common::Point to, unsigned pixels, uint32 ms) { _camera.pan(to, pixels, ms); }
  bool panning() const { return _camera.panning(); }
  void releaseCamera() { _camera.release(); }                   // the view scrolls back to him as he walks
  enum class View : uint8 { kRoom, kBlack, kPicture, kPatch };  // kPatch: on black
  void showView(View view, uint16 chunk = 0);
  void fadeIn(uint32 ms) { _fade.start(true, ms); }
  void fadeOut(uint32 ms) { _fade.start(false, ms); }  // black until fadeIn(), which may take 0 ms

  // Animations and pictures. The draw functions subtract the camera and add `offset`.
  Playback &play(Clip clip, FrameList frames = {});
  Playback &playActor(uint16 action, uint16 frames, FrameList shown = {});
  Playback &hold(Clip clip, unsigned frame);  // until the next step, or until the script is over and the room quiet
  bool playing(Clip clip) const { return _animation.shows(clip); }
  bool drawingRoomAnimation() const { return animationVisible() && !_animation.isActorAction(); }
  bool actorReplaced() const { return drawingRoomAnimation() && !_animation.showsActor(); }
  unsigned animationPosition() const { return _animation.position(); }
  void drawClip(DrawTarget surface, Clip clip, unsigned frame, Common::Point offset = {}) const;
  void drawLoop(DrawTarget surface, Clip clip) const;
  void drawPatch(DrawTarget surface, uint16 chunk, Common::Point offset = {}) const;
  void drawForeground(DrawTarget surface, uint16 chunk) const;
  void paint(Clip clip, unsigned frame);  // into the background, until the next rebuild
  void applyPatch(uint16 chunk);          // the same with a patch
  const RoomMap &map() const { return _map; }
  void updateMaps();
  void rebuild();  // background and maps

  // Films, sound and conversations
  void playSound(uint16 effect, uint8 volume = 255, unsigned channel = 0) {
    _audio.playEffect(effect, volume, channel);
  }
  void playFootstep(unsigned surface, int x, uint8 volume);
  uint8 footstepVolume() const { return VelmoraActor::footstepVolume(visibleHeight()); }  // of the player where he is
  void playFilm(const Film &film);
  bool filmSkipped() const { return _film.skipped(); }
  void resumeAmbience() { _ambience.begin(ambience(), false); }  // after ambience() has changed its answer
  void startConversation(uint16 playerCue, uint16 answerCue, Common::Array<DialogueChoice> choices);
  DialogueChoice &choice(uint8 page, uint8 line) { return _conversation.choice(page, line); }  // by the player's line
  Common::Array<DialogueChoice> offeredChoices() const;  // none while something else goes on
  void openPage(uint8 page) { _conversation.openPage(page); }
  bool inConversation() const { return _conversation.running(); }
  void afterConversation(Step step) { _afterConversation = std::move(step); }  // replaces an earlier one

  // Actions and leaving. The room is left when the script is over and the room quiet.
  void take(uint8 item, uint8 &state, uint8 value = 1);                // item added, state set, rebuild()
  void pickUp(uint16 cue, uint8 item, uint8 &state, uint8 value = 1);  // take() between the lines 0 and 1
  void putItemAway() { _inventory.select(0); }
  void actOn(uint8 hotspot, VelmoraVerb verb, uint8 item);  // what a click on it does
  HotspotView hotspotView(uint8 id, uint8 item = 0) const;
  void executeItemAction(uint8 number);  // the refusals, else sayStock()
  void leaveRoom(Place::Id room);        // to its entry point
  void leaveRoom(Place::Id room, Common::Point point, Facing facing = kDownRight, bool door = false);
  void leaveHospitalRoom(Place::Id room, Common::Point point, Facing facing);  // the door is heard first
  void takeExit(const RoomExit &exit);
  void endChapter() { _endingChapter = true; }

  VelmoraAudio &audio() { return _audio; }
  VelmoraInventory &inventory() { return _inventory; }
  uint32 now() const { return _now; }
  unsigned random(unsigned highest) { return _random.getRandomNumber(highest); }  // 0 to highest

protected:
  // Hooks
  virtual void runCustomEntrySequence() {}
  virtual void noteAction(uint8 /*hotspot*/, VelmoraVerb, uint8 /*item*/) {}  // when its answer has begun
  virtual void prepareCustomGameplayLoop() {}                                 // for members that follow the records
  virtual void advanceCustomGameplayLoop(uint32 /*ms*/) {}
  virtual void applyCustomBackgroundPatches() {}
  virtual void applyCustomHotspotState(RoomMap &) {}
  virtual void customizeHotspot(HotspotView &, uint8 /*item*/) const {}  // on a click, for captions and names
  virtual void drawCustomComposite(DrawTarget, bool /*front*/) {}        // behind, then before the actor
  virtual Common::U32String composedCaption(const HotspotView &spot, VelmoraVerb verb) const;  // without an item
  virtual const Ambience &ambience() const { return descriptor().ambience; }
  virtual uint16 backgroundChunk() const { return descriptor().picture; }
  virtual uint16 maskChunk() const { return descriptor().mask; }
  virtual float actorHeight() const;
  virtual float actorWalkSpeed() const;  // pixels per ms
  virtual void setupActorDepth(std::array<int16, 9> & /*lines*/) const {}
  virtual bool shouldPlayGameplayClickPath() const { return descriptor().floorClicks; }
  virtual bool adjustCustomWalkTargetToFloorMask(Common::Point &) const { return false; }  // true: as it is
  virtual int sceneViewportYOffset() const;
  virtual bool roomAnimationInForeground() const { return false; }

  bool loadFiles(const VelmoraRoom &room);  // which becomes the descriptor
  const VelmoraRoom &descriptor() const { return *_descriptor; }
  Place::Id enteredAs() const { return Place::Id(_room); }
  bool entering() const { return _entering; }  // during resume(), up to the entry script
  bool inventoryOpen() const { return _inventoryOpen; }
  bool demo() const { return _state.gameType != VelmoraGameType::kFull; }

  VelmoraAudio &_audio;
  VelmoraInventory &_inventory;
  const VelmoraStrings &_strings;
  SceneTextStore _texts;
  Common::RandomSource _random{"velmora"};  // saved
  VelmoraSaveState::Shack &shack = _state.shack;
  VelmoraSaveState::RoomState &roomState = _state.roomState;
  VelmoraSaveState::Hospital &hospital = _state.hospital;
  VelmoraSaveState::Museum &museum = _state.museum;
  VelmoraSaveState::Desert &desert = _state.desert;
  VelmoraSaveState::Town &town = _state.town;
  VelmoraSaveState::Hopi &hopi = _state.hopi;
  VelmoraSaveState::Finale &finale = _state.finale;

private:
  struct Click {
    uint8 hotspot;
    VelmoraVerb verb;
    uint8 item;
    Answer answer;
  };

  bool quiet() const;
  bool awaitsPlayer() const { return _script.empty() && quiet() && !_transition.room; }
  bool museumDemo() const { return _state.gameType == VelmoraGameType::kMuseumDemo; }
  bool updateFilm();
  void updateAnimation(uint32 ms);
  void updateConversation();
  void updateLeaving();

  void walkIn();
  void updateActor(uint32 ms, int scroll);
  void walkOnFloor(Common::Point point);
  float visibleHeight() const;
  Common::Point viewOnActor() const;

  void actOnArrival();
  void giveAnswer(const Answer &answer, bool withItem);
  uint8 anyOf(Lines lines);
  void sayReply(const InventoryReply &reply);
  void speak(SpokenLines &lines, SceneSpeechCue cue, bool shared, Speaker speaker);

  bool buildBackground();
  bool buildMaps();
  bool animationVisible() const { return _animation.visible(_lines.speaking()) && !walking(); }
  void drawRoom(DrawTarget viewport);
  void drawOtherView(DrawTarget viewport);
  void drawAnimation(DrawTarget viewport) const;
  void drawActor(DrawTarget viewport);

  const VelmoraRoom *_descriptor = nullptr;
  uint32 _now = 0;
  bool _entering = false, _inventoryOpen = false, _antialias = true;

  ScriptQueue _script;
  RoomAnimation _animation;
  VelmoraSequence _film{_audio};
  SpokenLines _lines{_audio}, _ambientLines{_audio};
  Conversation _conversation;
  Step _afterConversation;
  AmbiencePlayer _ambience{_audio, _random};
  Transition _departure;
  bool _endingChapter = false, _escaped = false;

  RoomMap _map;
  Player _player;
  std::optional<Click> _click;  // waits for the actor to arrive

  mutable RoomArt _art;
  VelmoraResidentArchive _resident;
  VelmoraActor _actor;
  RoomCamera _camera;
  Fade _fade;
  View _view = View::kRoom;
  uint16 _viewChunk = 0;
};

}  // namespace Kestravel::Velmora
