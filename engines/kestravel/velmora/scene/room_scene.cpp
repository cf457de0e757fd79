#include "velmora/scene/room_scene.h"

#include <algorithm>

#include "host/common/log.h"

namespace Kestravel::Velmora {
namespace {

constexpr uint32 kLongestFrame = 100, kShortestAmbientLine = 1000;  // ms
constexpr uint16 kHospitalDoorSound = 47;

}  // namespace

VelmoraRoomScene::VelmoraRoomScene(VelmoraAudio &audio, VelmoraInventory &inventory, const VelmoraStrings &strings,
                                   VelmoraSaveState &state)
    : VelmoraScene(state), _audio(audio), _inventory(inventory), _strings(strings) {}

bool VelmoraRoomScene::load(uint16 room) {
  const VelmoraRoom *found = findVelmoraRoom(room);
  _room = room;
  return found && loadFiles(*found);
}

bool VelmoraRoomScene::loadFiles(const VelmoraRoom &room) {
  _descriptor = &room;
  if (!_art.open(room)) return false;
  if (!_texts.load(kTextArchive, "Velmora room", descriptor().textStage(), kDuzStaticRowSet, kDuzStaticCueOffset))
    return false;

  _camera.setRoom(descriptor());
  _lines.shortestRecording = descriptor().shortestRecording;
  _ambientLines.shortestRecording = kShortestAmbientLine;
  setActorShown(true);
  if (!_player.shown) return true;
  return (_resident.open() && _actor.load(_resident, descriptor().actorModel())) || warnOfBadFile(resident::kFile);
}

void VelmoraRoomScene::start(uint32 now) {
  _now = now;
  _entering = true;
  placeActor(descriptor().entry, descriptor().facing);
  rebuild();
  resume();
}

bool VelmoraRoomScene::restoreState(uint32 now, bool entering) {
  _now = now;
  _entering = entering;
  _random.setSeed(_state.randomSeed);
  placeActor({_state.actorX, _state.actorY}, Facing(_state.facing));
  if (!entering) _camera.jumpTo({_state.cameraX, _state.cameraY});
  return buildBackground() && buildMaps();
}

void VelmoraRoomScene::resume() {
  // The town's map marks the start of its chapter itself, when its film is over.
  const bool inTown = velmoraChapterOf(_room) == Chapter::kTown && _room != kVelmoraChapters[Chapter::kTown].startRoom;
  if (inTown && _entering) town.chapterStarted = 1;

  if (!museumDemo()) prepareCustomGameplayLoop();
  _ambience.begin(ambience(), _entering);
  if (!std::exchange(_entering, false) || museumDemo()) return;
  walkIn();
  runCustomEntrySequence();
}

void VelmoraRoomScene::captureState() const {
  _state.actorX = actor().x;
  _state.actorY = actor().y;
  _state.facing = actorFacing();
  _state.cameraX = _camera.origin().x;
  _state.cameraY = _camera.origin().y;
  _state.randomSeed = _random.getSeed();
}

void VelmoraRoomScene::setOptions(bool antialias, bool fastScrolling) {
  _antialias = antialias;
  _camera.fastScrolling = fastScrolling;
}

void VelmoraRoomScene::update(uint32 now, int scroll, bool inventoryOpen) {
  const uint32 ms = std::min(now - std::exchange(_now, now), kLongestFrame);
  _inventoryOpen = inventoryOpen;
  if (updateFilm()) return;

  _lines.update(now);
  _ambientLines.update(now);
  if (!museumDemo()) advanceCustomGameplayLoop(ms);
  _fade.advance(ms);
  updateAnimation(ms);
  _script.run(now, [this] { return quiet(); });
  updateConversation();
  updateLeaving();
  if (_transition.room || _film.active()) return;

  updateActor(ms, scroll);
  _ambience.update(ambience(), ms);
}

// True while a film goes on.
bool VelmoraRoomScene::updateFilm() {
  if (!_film.active()) return false;
  _film.update(_now);
  if (_film.active()) return true;
  _ambience.resumeAfterFilm(ambience());
  return false;
}

void VelmoraRoomScene::updateAnimation(uint32 ms) {
  // An event may start a line, a walk or another animation, so each position is asked for anew.
  while (!walking()) {
    if (_animation.starting())
      _animation.visitHighestFrames([this](Clip clip, unsigned frame) { _art.checkFrame(clip, frame); });
    const Common::Array<Step> events = _animation.advance(std::exchange(ms, 0), _lines.speaking());
    if (events.empty()) return;
    for (const Step &event : events) event();
  }
}

void VelmoraRoomScene::updateLeaving() {
  if (!awaitsPlayer()) return;
  _transition = _departure;
  _escaped = _endingChapter;
  _animation.release();
  if (!panning()) _camera.release();
}

bool VelmoraRoomScene::quiet() const {
  return !_lines.speaking() && !walking() && !_player.head.lookingAround() && !_animation.running() &&
         !_film.active() && !_fade.running();
}

bool VelmoraRoomScene::scripted() const {
  return !_script.empty() || _animation.running() || _player.head.lookingAround() || _film.active() || _fade.running();
}

bool VelmoraRoomScene::busy() const {
  const bool bound = _click ? !descriptor().redirectsWalks : _player.turnsOnArrival();
  return scripted() || _lines.speaking() || inConversation() || bound || _departure.room || _transition.room ||
         _endingChapter;
}

bool VelmoraRoomScene::canSave() const { return idle() && descriptor().saves; }

void VelmoraRoomScene::then(Step step) {
  _script.then([this, step = std::move(step)] {
    _animation.release();
    step();
  });
}

Playback &VelmoraRoomScene::play(Clip clip, FrameList frames) {
  return _animation.start({Playback::Kind::kClip, clip, std::move(frames), _audio, _random});
}

Playback &VelmoraRoomScene::hold(Clip clip, unsigned frame) {
  return _animation.start({Playback::Kind::kHeld, clip, {{int(frame)}}, _audio, _random});
}

Playback &VelmoraRoomScene::playActor(uint16 action, uint16 frames, FrameList shown) {
  if (!_actor.loadAction(_resident, action, frames))
    error("Cannot load Velmora actor animation %u from %s", action, resident::kFile);
  return _animation.start({Playback::Kind::kActorAction, {action, frames}, std::move(shown), _audio, _random});
}

void VelmoraRoomScene::playFilm(const Film &film) {
  stopAmbientSpeech();
  _film.start(film, _texts, _now);
}

void VelmoraRoomScene::take(uint8 item, uint8 &state, uint8 value) {
  _inventory.add(item);
  state = value;
  rebuild();
}

void VelmoraRoomScene::pickUp(uint16 cue, uint8 item, uint8 &state, uint8 value) {
  say(cue, 0);
  then([=, this, &state] {
    take(item, state, value);
    say(cue, 1);
  });
}

void VelmoraRoomScene::leaveRoom(Place::Id room) {
  const VelmoraRoom *target = findVelmoraRoom(room);
  leaveRoom(room, target ? target->entry : Common::Point());
}

void VelmoraRoomScene::leaveRoom(Place::Id room, Common::Point point, Facing facing, bool door) {
  stopAmbientSpeech();
  _departure = {room, point, facing, door};
}

void VelmoraRoomScene::leaveHospitalRoom(Place::Id room, Common::Point point, Facing facing) {
  playSound(kHospitalDoorSound);
  waitUntil([this] { return !_audio.effectPlaying(0); });
  leaveRoom(room, point, facing);
}

void VelmoraRoomScene::takeExit(const RoomExit &exit) {
  if (exit.room == descriptor().number) return changeFloor(exit.upper, exit.point);
  _state.upperFloor = exit.upper;
  leaveRoom(exit.room, exit.point, kDownRight, exit.door);
}

}  // namespace Kestravel::Velmora
