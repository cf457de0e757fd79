/*
 * Runs a single room scene on a virtual clock, so that a test can act in it and read what was
 * said. Opening a room copies the public state into the working records, which the scene and the
 * inventory share; what the room makes of them comes back only through keepState(). Each frame
 * moves the clock, updates the scene and notes new subtitles, and settle() repeats frames until
 * the room rests.
 */
#include "tests/support/room_bench.h"

namespace Kestravel::Velmora {
namespace {

constexpr uint32 kPatience = 600'000, kLongFrame = 100;

}  // namespace

std::optional<unsigned> placeOfAnswer(VelmoraRoomScene &scene, int line) {
  // The using-declarations of OpenRoom make these members accessible, and such a pointer still
  // belongs to VelmoraRoomScene, so it works on a scene that is no OpenRoom.
  const Common::Array<DialogueChoice> choices = (scene.*&OpenRoom::offeredChoices)();
  for (unsigned place = 0; place < choices.size(); ++place)
    if (line < 0 || choices[place].line == line) return place;
  return std::nullopt;
}

bool mapsAreUpToDate(VelmoraRoomScene &scene) {
  const RoomMap before = (scene.*&OpenRoom::map)();
  (scene.*&OpenRoom::updateMaps)();
  return (scene.*&OpenRoom::map)() == before;
}

RoomBench::RoomBench(VelmoraGameType type, SampleGame::Look look)
    : data(sampleSecondGame(type, look)), audio(system.getMixer(), type), inventory(strings, _records) {
  state.gameType = type;
  if (!strings.load(Common::Language::kEnglish)) throw std::runtime_error("No text catalogue");
}

void RoomBench::enter(uint16 room, VelmoraRoomFactory create) {
  state.actorX = findVelmoraRoom(room)->entry.x;
  state.actorY = findVelmoraRoom(room)->entry.y;
  open(room, create, true);
}

void RoomBench::resume(uint16 room, VelmoraRoomFactory create) { open(room, create, false); }

void RoomBench::open(uint16 room, VelmoraRoomFactory create, bool entering) {
  state.room = room;
  _records = state;
  inventory.restoreState();
  audio.setChapter(velmoraChapterOf(room));
  _scene = (create ? create : findVelmoraEntry(room)->create)(audio, inventory, strings, _records);
  if (!_scene->load(room) || !_scene->restoreState(system.millis(), entering))
    throw std::runtime_error(Common::format("Cannot load room %u", room));
  _scene->resume();
}

void RoomBench::keepState() {
  _scene->captureState();
  state = _records;
}

std::optional<Common::Point> RoomBench::pointOn(uint8 hotspot) {
  constexpr int kStep = 24;
  // Samples every 24 pixels across and every 96 down; a hotspot that covers no sampled point gives
  // nullopt.
  for (int y = kVelmoraViewport.top; y < kVelmoraViewport.bottom; y += 4 * kStep)
    for (int x = 0; x < kVelmoraViewport.right; x += kStep)
      if (_scene->hotspotAt({x, y}) == hotspot) return Common::Point(x, y);
  return std::nullopt;
}

bool RoomBench::resting() { return left() || (scene().*&OpenRoom::idle)() || !scene().dialogueChoices().empty(); }

void RoomBench::frame(uint32 ms) {
  if (system.script().finished()) system.script().call([] {});  // the system would take a silent script for a hang
  // Noted on both sides of the update, since a caller's action may bring up a line that the update
  // then replaces.
  noteLine();
  system.delay(ms);
  _scene->update(system.millis(), 0, false);
  noteLine();
  if (drawEvery && ++_frames % drawEvery == 0 && !left()) show();
}

void RoomBench::show() {
  if (system.getScreen().empty()) system.initGraphics(kVelmoraScreenWidth, kVelmoraScreenHeight, kVelmoraPixelFormat);
  _scene->draw(_drawn.begin());
  _drawn.paintScreen();
}

void RoomBench::play(uint32 ms) {
  for (; ms > 0; ms -= std::min(ms, kVelmoraFrameTime)) frame(std::min(ms, kVelmoraFrameTime));
}

void RoomBench::settle() {
  const uint32 start = system.millis();
  do {
    if (system.millis() - start > kPatience) throw HostTimeout(Common::format("Room %u does not rest", state.room));
    // The line has to be noted before it is skipped, or takeSpoken() would lack it. At least one
    // frame runs, even if the room already rests.
    noteLine();
    _scene->playingVideo() ? _scene->skipVideo() : _scene->skipSpeech();
    frame(kLongFrame);
  } while (!resting());
  if (!left() && !mapsAreUpToDate(scene()))
    throw std::runtime_error(Common::format("Room %u has not updated its maps", state.room));
}

void RoomBench::act(uint8 hotspot, VelmoraVerb verb, uint8 item) { (scene().*&OpenRoom::actOn)(hotspot, verb, item); }

void RoomBench::noteLine() {
  const Common::U32String subtitle = _scene->subtitle();
  const Speaker speaker = (scene().*&OpenRoom::speaker)();
  // A line that stays up is noted once; an empty subtitle in between lets the same text count
  // again.
  if (!subtitle.empty() && subtitle != _subtitle)
    _spoken.push_back((speaker ? Common::format("%u: ", speaker) : "") + Common::toUtf8(subtitle));
  _subtitle = subtitle;
}

Common::Array<Common::String> RoomBench::takeSpoken() { return std::exchange(_spoken, {}); }

}  // namespace Kestravel::Velmora
