// The engine's way through the game: where it begins, room changes, chapters, and loading and saving.
#include <algorithm>

#include "host/common/config.h"
#include "host/common/log.h"
#include "host/system/osystem.h"
#include "velmora/engine/engine.h"
#include "velmora/presentation/opening.h"
#include "velmora/scene/room.h"
#include "velmora/scene/scene.h"
#include "velmora/state/settings.h"

namespace Kestravel::Velmora {
namespace {

using Common::Error;

constexpr int kBootToChapterMenu = 1000;
constexpr uint16 kArrivalInTown = 8092;  // the last moment of chapter 5, played in a room of chapter 6
constexpr uint16 kFirstPresentationRoom = 9000;

// 0 when no chapter begins there.
uint8 chapterStartingIn(uint16 room) {
  const uint8 chapter = velmoraChapterOf(room);
  return kVelmoraChapters[chapter].startRoom == room ? chapter : 0;
}

Common::String missingRoom(unsigned room) { return Common::format("Velmora has no room %u", room); }
Common::String unloadableRoom(unsigned room) { return Common::format("Cannot load Velmora scene %u", room); }

}  // namespace

bool VelmoraEngine::fail(Error::Code code, Common::String message) {
  _result = {code, std::move(message)};
  return false;
}

bool VelmoraEngine::beginGame() {
  const Common::ConfigManager &config = system().config();
  if (config.hasKey("save_slot") && config.getInt("save_slot") >= 0) {
    _result = loadGameState(config.getInt("save_slot"));
    return _result.code == Error::kNoError && installLoadedGame();
  }
  if (_type == VelmoraGameType::kShackDemo) return playOpening() && startRoom(kVelmoraShack);
  if (_type == VelmoraGameType::kMuseumDemo) return startRoom(kVelmoraMuseumDemoStart);
  return beginFullGame();
}

bool VelmoraEngine::beginFullGame() {
  const int boot = system().config().getInt("boot_param");
  if (boot == kBootToChapterMenu || (!boot && velmoraChapterReached())) return playOpening() && startChosenChapter();
  if (!boot) return playOpening() && startChapter(Chapter::kHospital, false);

  const uint16 room = uint16(boot);
  if (room != boot) return fail(Error::kNoSuchRoom, missingRoom(boot));
  const uint8 chapter = chapterStartingIn(room);
  if (!chapter) return startRoom(room);
  return startChapter(chapter, false, chapter == Chapter::kHospital ? Prelude::kOpening : Prelude::kCard);
}

bool VelmoraEngine::playOpening() {
  if (!VelmoraOpening(_audio).playOpening()) return fail(Error::kReadingFailed, "Cannot play Velmora opening");
  return !shouldQuit() && !_loadedState;
}

uint8 VelmoraEngine::chooseChapter() { return _menu.chooseChapter(std::max<uint8>(velmoraChapterReached(), 1)); }

bool VelmoraEngine::startChosenChapter() {
  const uint8 chapter = chooseChapter();
  return chapter && startChapter(chapter, false);
}

// Null, with the reason in _result, when this edition has no such room.
std::unique_ptr<VelmoraScene> VelmoraEngine::createScene(uint16 room) {
  const VelmoraRoomEntry *entry = velmoraEditionHasRoom(_type, room) ? _findRoom(room) : nullptr;
  if (!entry) {
    fail(Error::kNoSuchRoom, missingRoom(room));
    return nullptr;
  }
  std::unique_ptr<VelmoraScene> scene = entry->create(_audio, _inventory, _strings, _state);
  applyOptions(*scene);
  return scene;
}

void VelmoraEngine::setScene(std::unique_ptr<VelmoraScene> scene) {
  _scene = std::move(scene);
  _frame = {};  // it shares the last room's pictures
  clearHotspots();
}

bool VelmoraEngine::startRoom(uint16 room) {
  std::unique_ptr<VelmoraScene> scene = createScene(room);
  if (!scene) return false;
  if (!scene->load(room)) return fail(Error::kReadingFailed, unloadableRoom(room));
  _state = {.gameType = _type};
  startIn(std::move(scene), room);
  return true;
}

bool VelmoraEngine::startChapter(uint8 chapter, bool keepStory, Prelude prelude) {
  const uint16 room = kVelmoraChapters[chapter].startRoom;
  std::unique_ptr<VelmoraScene> scene = createScene(room);
  if (!scene) return false;
  if (!scene->load(room)) return fail(Error::kReadingFailed, "Cannot load Velmora chapter resources");

  if (!keepStory) {
    _state = {.gameType = _type};
    setSavedPlayTime(0);
  }
  _state.clearChapter(chapter);
  setScene(nullptr);
  _audio.stopAll();
  _audio.setChapter(chapter);
  if (prelude == Prelude::kOpening) {
    if (!playOpening()) return false;
  } else if (!VelmoraOpening(_audio).playChapterCard(chapter, _strings.text(Common::format("chapter%u", chapter)))) {
    return fail(Error::kReadingFailed, Common::format("Cannot play Velmora chapter card %u", chapter));
  }
  if (_loadedState) return false;
  startIn(std::move(scene), room);
  system().config().refresh();  // another copy of the program may have come further
  setVelmoraChapterReached(std::max(chapter, velmoraChapterReached()));
  return true;
}

void VelmoraEngine::startIn(std::unique_ptr<VelmoraScene> scene, uint16 room) {
  debugC(1, kDebugScene, "Velmora: starting in room %u", room);
  const uint8 chapter = velmoraChapterOf(room);
  _audio.stopAll();
  _audio.setChapter(chapter);

  _state.room = room;
  _inventory.startChapter(chapter);
  setScene(std::move(scene));
  _scene->start(getTotalPlayTime());
}

void VelmoraEngine::traceStory() {
  if (system().config().getInt("debug_level") < 2) return;
  _state.traceChanges(std::exchange(_traced, _state));
}

bool VelmoraEngine::changeRoom() {
  if (_state.room == kArrivalInTown) return startChapter(Chapter::kFinale, true);

  const VelmoraScene::Transition target = _scene->transition();
  const bool leavesCloseUp = _findRoom(_state.room)->room.isCloseUp();
  _scene->captureState();
  _state.actorX = target.point.x;
  _state.actorY = target.point.y;
  _state.facing = target.facing;
  _state.roomState.digitsTyped = 0;
  if (!enterRoom(target.room, true)) return false;
  // A click leads there and back at once, and may be the first half of a double click.
  if (leavesCloseUp || _findRoom(target.room)->room.isCloseUp()) system().getEventManager().awaitCalm();
  if (target.doorSound) _audio.playDoor();
  return true;
}

// The old room stays until the new one stands, so that a failure never leaves the engine without one.
bool VelmoraEngine::enterRoom(uint16 room, bool entering) {
  debugC(1, kDebugScene, "Velmora: entering room %u", room);
  std::unique_ptr<VelmoraScene> scene = createScene(room);
  if (!scene) return false;
  if (!scene->load(room) || !scene->restoreState(getTotalPlayTime(), entering)) {
    return fail(Error::kReadingFailed, unloadableRoom(room));
  }
  setScene(std::move(scene));
  _state.room = room;
  _audio.setChapter(velmoraChapterOf(room));
  _scene->resume();
  return true;
}

bool VelmoraEngine::endChapter() {
  const uint8 chapter = velmoraChapterOf(_state.room);
  if (_type == VelmoraGameType::kFull && chapter < kVelmoraLastChapter) return startChapter(chapter + 1, true);

  setScene(nullptr);
  dropHeldGame();
  _audio.stopAll();
  if (_type == VelmoraGameType::kFull) return startChosenChapter();
  if (!VelmoraOpening(_audio).playDemoEnding()) fail(Error::kReadingFailed, "Cannot play Velmora demo ending");
  return false;
}

bool VelmoraEngine::canSaveGameStateCurrently() const { return _scene && !_loadedState && _scene->canSave(); }

Error VelmoraEngine::saveGameStream(Common::WriteStream &stream) {
  if (!canSaveGameStateCurrently()) return {Error::kWritingFailed, "The game cannot be saved right now"};
  _scene->captureState();
  Common::Serializer serializer(stream);
  if (!_state.sync(serializer)) return {Error::kWritingFailed, "The saved game could not be written"};
  return {};
}

Error VelmoraEngine::loadGameStream(Common::SeekableReadStream &stream) {
  VelmoraSaveState state;
  Common::Serializer serializer(stream);
  if (!state.sync(serializer) || !state.valid()) return {Error::kReadingFailed, "The saved game is damaged"};
  if (state.gameType != _type) return {Error::kReadingFailed, "The saved game belongs to another edition"};
  const VelmoraRoomEntry *entry = state.room < kFirstPresentationRoom ? _findRoom(state.room) : nullptr;
  if (!entry) return {Error::kReadingFailed, Common::format("A saved game cannot go on in room %u", state.room)};

  state.repair(entry->room.size);
  const Error result = tryRoom(*entry, state);
  if (result.code == Error::kNoError) _loadedState = std::move(state);
  return result;
}

// Builds the room of a saved game aside, so that the running game is given up only for one that can go on.
Error VelmoraEngine::tryRoom(const VelmoraRoomEntry &entry, VelmoraSaveState state) try {
  VelmoraInventory inventory(_strings, state);
  inventory.restoreState();
  const std::unique_ptr<VelmoraScene> scene = entry.create(_audio, inventory, _strings, state);
  if (scene->load(state.room) && scene->restoreState(getTotalPlayTime(), false)) return {};
  return {Error::kReadingFailed, unloadableRoom(state.room)};
} catch (const Common::FatalError &fatal) {
  return {Error::kReadingFailed, fatal.what()};
}

bool VelmoraEngine::installLoadedGame() {
  _state = std::move(*_loadedState);
  _loadedState.reset();
  _audio.stopAll();
  _inventory.restoreState();
  return enterRoom(_state.room, false);
}

}  // namespace Kestravel::Velmora
