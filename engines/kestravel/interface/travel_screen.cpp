/*
 * Shows the travel map in three ways: to pick a destination, just to look at it, or briefly when a
 * place is unlocked. Each builds the picture through showMap and then runs passes that drain the
 * event queue until a pick, a close, a timeout or an engine unwind. The slots in the game state
 * decide which boxes appear, and the same rectangles serve for drawing and for the cursor. An
 * empty Slot means that nothing is marked.
 */
#include "interface/travel_screen.h"

#include "core/engine.h"
#include "graphics/present.h"
#include "interface/controls.h"
#include "interface/inventory_media.h"
#include "interface/style.h"
#include "interface/travel_routes.h"
#include "resources/chunk_archive.h"
#include "resources/cursor.h"
#include "resources/game_strings.h"
#include "sound/music_player.h"

namespace Kestravel {
namespace {

constexpr int kSlots = kTravelSlots.count;
constexpr uint32 kMapChunks = 8;
constexpr uint32 kUnlockBlackMillis = 500, kUnlockMapMillis = 4500;

// Only its size tells the map, or its palette, from the other chunks.
bool readMapChunk(const ChunkArchive &archive, std::span<byte> target) {
  for (uint32 chunk = 0; chunk < kMapChunks; ++chunk)
    if (archive.chunkSize(chunk) == target.size()) return archive.readAt(archive.chunkTable().offset(chunk), target);
  return false;
}

// A translation has no words for the places, so the built-in ones of its language serve where there are any.
Common::Language languageOfNames(KestravelEngine &engine) {
  const Common::Language translated = Common::parseLanguage(engine.textTranslation().language());
  return translated == Common::Language::kItalian ? translated : engine.gameStrings().language();
}

}  // namespace

bool TravelScreen::runSelection(uint8 origin, uint16 &selected) {
  _engine.gameplayMusic().stop();
  const InteractiveCursor cursor(_engine);
  // Marks what already lies under the cursor, so a pick works before the mouse moves.
  Slot marked = slotUnderCursor();
  showMap(marked);

  while (!_engine.shouldUnwind()) {
    _screen.pass();
    for (Common::Event event; _screen.nextEvent(event);) {
      if (isClose(event)) return true;
      // Runs before the pick test, so a click chooses the slot it lands on, and a click beside the
      // slots clears the mark and picks nothing. Slots are redrawn only when the mark changes.
      if (const Slot now = markedAfter(event, marked); now != marked) drawSlots(marked = now);
      if (marked && isPick(event)) {
        // travelTo may advance the story, so it is called only here, once the pick is certain.
        selected = travelTo(_engine.gameState(), origin, destinationIn(*marked));
        return true;
      }
    }
  }
  return true;
}

bool TravelScreen::showViewer() {
  showMap({});
  while (!_engine.shouldUnwind()) {
    _screen.pass();
    for (Common::Event event; _screen.nextEvent(event);)
      if (isPick(event) || isClose(event)) return true;
  }
  return true;
}

bool TravelScreen::showUnlockTransition(uint8 slot) {
  if (!isTravelDestination(destinationIn(slot))) return false;
  // A key or click during the black wait skips the map as well, and the answer is still true.
  if (waitUnlessDismissed(kUnlockBlackMillis)) {
    showMap(slot);
    waitUnlessDismissed(kUnlockMapMillis);
  }
  return true;
}

bool TravelScreen::waitUnlessDismissed(uint32 ms) {
  for (uint32 waited = 0; waited < ms && !_engine.shouldUnwind();) {
    waited += _screen.pass();
    for (Common::Event event; _screen.nextEvent(event);)
      if (isPick(event) || isClose(event)) return false;
  }
  return !_engine.shouldUnwind();
}

void TravelScreen::showMap(Slot marked) {
  ChunkArchive archive;
  IndexedSurfaceBuffer map(kSceneBytes);
  Common::Array<byte> palette(kPaletteBytes);
  // Picture and palette must both load. If either fails, the picture becomes one flat colour, and
  // the slots drawn on top stay usable.
  if (!archive.open(kTravelAndMediaArchive) || !readMapChunk(archive, map.bytes()) || !readMapChunk(archive, palette))
    map.clear(kFaceDark);

  _screen.setPalette(std::move(palette));
  _screen.paint().copyFrom(map.surface(), 0, 0, kWholeScreen);
  drawSlots(marked);
}

void TravelScreen::drawSlots(Slot marked) {
  Graphics::Surface &picture = _screen.paint();
  for (uint8 slot = 0; slot < kSlots; ++slot) {
    if (!isTravelDestination(destinationIn(slot))) continue;
    const char *name = travelDestinationName(destinationIn(slot), languageOfNames(_engine));
    // An empty `marked` equals no slot number, so no box is highlighted.
    drawBox(picture, Layout::travelSlot(slot), slot == marked);
    drawLabel(picture, _engine.font(), name, Layout::travelSlot(slot), slot == marked ? kTextActive : kText);
  }
}

uint8 TravelScreen::destinationIn(unsigned slot) const {
  return slot < kSlots ? _engine.gameState().bytes(kTravelSlots)[slot] : uint8(kNoTravelDestination);
}

TravelScreen::Slot TravelScreen::slotUnderCursor() const {
  for (uint8 slot = 0; slot < kSlots; ++slot)
    if (isTravelDestination(destinationIn(slot)) && Layout::travelSlot(slot).contains(_engine.cursor().position()))
      return slot;
  return {};
}

TravelScreen::Slot TravelScreen::nextSlot(Slot from, int step) const {
  // With nothing marked, starts one step outside the list: going down wraps from the last slot to
  // 0, going up from 0 to the last.
  int slot = from.value_or(step > 0 ? kSlots - 1 : 0);
  for (int tries = 0; tries < kSlots; ++tries) {
    // Adding kSlots keeps the remainder from going negative when stepping up from 0. After kSlots
    // tries the search is back at its start, so a lone filled slot finds itself.
    slot = (slot + step + kSlots) % kSlots;
    if (isTravelDestination(destinationIn(slot))) return slot;
  }
  return {};
}

TravelScreen::Slot TravelScreen::markedAfter(const Common::Event &event, Slot marked) const {
  using Common::EventType;
  if (event.type == EventType::kMouseMove || event.type == EventType::kLeftButtonDown) return slotUnderCursor();
  if (event.type == EventType::kKeyDown && event.key == Common::kKeyDown) return nextSlot(marked, 1);
  if (event.type == EventType::kKeyDown && event.key == Common::kKeyUp) return nextSlot(marked, -1);
  return marked;
}

}  // namespace Kestravel
