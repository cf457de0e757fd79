/*
 * Plays a game in steps of one engine frame, so that a test can act and look in between. The rooms
 * are entered through start(), which enter() uses to reach a lobby first and then leave it for the
 * room in question. All waiting comes down to frame(), which collects subtitles and throws once
 * the engine stops. Mouse and key input is queued on the system's script, and frames are played
 * until that script is finished. Positions are read from the save records, which the scene must
 * refresh first.
 */
#include "tests/support/second_game.h"

#include "tests/support/test_room.h"
#include "velmora/scene/room.h"

namespace Kestravel::Velmora {
namespace {

constexpr uint16 kLobby = 999;
constexpr uint32 kPatience = 600'000, kLongFrame = 80;

}  // namespace

const VelmoraRoomEntry *findRoomOrLobby(uint16 room) {
  return room % 1000 == kLobby ? &TestRoom::kEntry : findVelmoraEntry(room);
}

SecondGame::SecondGame(VelmoraGameType type, SampleGame::Look look, VelmoraRoomFinder findRoom)
    : data(sampleSecondGame(type, look)), _type(type), _findRoom(findRoom) {}

std::unique_ptr<Engine> SecondGame::createInstance(OSystem &host, const ADGameDescription &game) const {
  return std::make_unique<VelmoraEngine>(host, game.language, _type, _findRoom);
}

void SecondGame::require(bool running) {
  if (running) return;
  const Common::Error &result = engine().result();
  throw std::runtime_error(Common::format("The game has ended with code %d. %s", result.code, result.message.c_str()));
}

void SecondGame::start(uint16 room) {
  if (room) system.config().setForThisRun("boot_param", std::to_string(room));
  require(engine().startUp());
  noteSubtitle();
}

// For room 3010 the game starts in 3999, the lobby of the same thousand, and leaves it with the
// records as they are then.
void SecondGame::enter(uint16 room, const Prepare &prepare) {
  start(room / 1000 * 1000 + kLobby);
  VelmoraSaveState &state = records();
  state.items.clear();
  if (const VelmoraRoomEntry *entry = _findRoom(room)) {
    // Set before `prepare` runs, so that a position which it chooses replaces the room's own.
    state.actorX = entry->room.entry.x;
    state.actorY = entry->room.entry.y;
  }
  if (prepare) prepare(state);
  // After `prepare`, so that the inventory takes over the items as it left them.
  inventory().restoreState();
  static_cast<TestRoom &>(scene()).leave({room, {state.actorX, state.actorY}, Facing(state.facing)});
  frame();
}

// The records hold the position of the last capture, so a fresh one comes before they are read.
Common::Point SecondGame::actor() {
  scene().captureState();
  return {records().actorX, records().actorY};
}

// Silence is remembered as well: A, A, silence, A adds two entries.
void SecondGame::noteSubtitle() {
  const Common::U32String subtitle = scene().subtitle();
  if (!subtitle.empty() && subtitle != _subtitle) spoken.push_back(Common::toUtf8(subtitle));
  _subtitle = subtitle;
}

void SecondGame::frame() {
  if (system.script().finished()) system.script().call([] {});  // the system would take a silent script for a hang
  noteSubtitle();
  require(engine().runFrame());
  noteSubtitle();
}

void SecondGame::play(uint32 ms) {
  for (const uint32 start = system.millis(); system.millis() - start < ms;) frame();
}

// The condition is tested before each frame, so one that holds at once plays none.
void SecondGame::playUntil(const std::function<bool()> &condition) {
  for (const uint32 start = system.millis(); !condition(); frame()) {
    if (system.millis() - start > kPatience) throw HostTimeout(Common::format("Waited in vain in room %u", room()));
  }
}

// The room counts as quiet when two checks in a row find it idle with the actor in the same place;
// a busy check forgets the place. Subtitles are noted before speech is skipped, or a short line
// would be lost.
void SecondGame::settle() {
  std::optional<Common::Point> stood;
  playUntil([&] {
    if (!scene().dialogueChoices().empty()) return true;
    if (!scene().busy() && !scene().escaped() && stood == actor()) return true;
    stood = scene().busy() ? std::nullopt : std::optional(actor());
    noteSubtitle();
    if (scene().playingVideo()) {
      scene().skipVideo();
    } else if (scene().speaking()) {
      scene().skipSpeech();
    }
    system.delay(kLongFrame - kVelmoraFrameTime);
    return false;
  });
}

// Tries the middle of each 8 by 8 cell, row by row from the top, so a spot that lies between these
// points counts as out of view.
std::optional<Common::Point> SecondGame::inView(uint8 hotspot) {
  constexpr int kStep = 8;
  for (int y = kVelmoraViewport.top + kStep / 2; y < kVelmoraViewport.bottom; y += kStep) {
    for (int x = kStep / 2; x < kVelmoraViewport.right; x += kStep) {
      const Common::Point point{int16(x), int16(y)};
      if (scene().hotspotAt(point) == hotspot) return point;
    }
  }
  return std::nullopt;
}

// Holds the key down until the hotspot shows or four long frames leave the camera where it was,
// which is taken for the room's edge. The end event must follow, as the action would otherwise
// stay held.
void SecondGame::scrollTowards(int action, uint8 hotspot) {
  Common::Event key{.type = Common::EventType::kActionStart, .action = action};
  system.getEventManager().pushEvent(key);
  for (int camera = -1; camera != scene().cameraX() && !inView(hotspot);) {
    camera = scene().cameraX();
    for (int frames = 0; frames < 4; ++frames) {
      system.delay(kLongFrame - kVelmoraFrameTime);
      frame();
    }
  }
  key.type = Common::EventType::kActionEnd;
  system.getEventManager().pushEvent(key);
}

// The first pass goes left and the second right from there, so the two together sweep the room.
Common::Point SecondGame::find(uint8 hotspot) {
  for (const int action : {kScrollLeftAction, kScrollRightAction}) {
    if (!inView(hotspot)) scrollTowards(action, hotspot);
  }
  if (const std::optional<Common::Point> point = inView(hotspot)) return *point;
  throw std::runtime_error(Common::format("Room %u does not show hotspot %u", room(), hotspot));
}

void SecondGame::playScript() {
  playUntil([this] { return system.script().finished(); });
}

void SecondGame::move(Common::Point point) {
  system.script().move(point.x, point.y);
  playScript();
}

void SecondGame::click(Common::Point point) {
  system.script().click(point.x, point.y);
  playScript();
}

void SecondGame::key(int key) {
  system.script().key(key);
  playScript();
}

Bytes SecondGame::save() {
  Common::WriteStream stream;
  engine().saveGameStream(stream);
  return stream.bytes();
}

Common::Error SecondGame::load(const Bytes &saved) {
  Common::SeekableReadStream stream(saved);
  const Common::Error result = engine().loadGameStream(stream);
  frame();
  return result;
}

}  // namespace Kestravel::Velmora
