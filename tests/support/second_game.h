// The second game on its sample data and the virtual system, played by a test frame by frame.
#pragma once

#include <functional>

#include "core/meta_engine.h"
#include "host/system/virtual_system.h"
#include "tests/support/sample_second_game.h"
#include "velmora/engine/engine.h"
#include "velmora/scene/scene.h"

namespace Kestravel::Velmora {

// The registry's rooms, and test rooms under the numbers x999, from which SecondGame::enter comes.
const VelmoraRoomEntry *findRoomOrLobby(uint16 room);

// Whatever plays frames throws when the game ends under it or when ten minutes of play time do not suffice.
class SecondGame : private KestravelMetaEngine {
public:
  using Prepare = std::function<void(VelmoraSaveState &)>;

  explicit SecondGame(VelmoraGameType type = VelmoraGameType::kFull, SampleGame::Look look = SampleGame::Look::kPlain,
                      VelmoraRoomFinder findRoom = &findRoomOrLobby);

  // Three ways to begin. run() is the host's: the system's script plays until it quits.
  Common::Error run() { return _runner.run(); }
  // As with "boot_param"; a demo starts in its own room.
  void start(uint16 room = 0);
  // Full game: walks in from another room of the chapter, with the records and items that `prepare` leaves.
  // The actor stands at the room's entry unless it sets actorX and actorY.
  void enter(uint16 room, const Prepare &prepare = {});

  VelmoraEngine &engine() { return static_cast<VelmoraEngine &>(_runner.getEngine()); }
  VelmoraScene &scene() { return *engine().scene(); }
  VelmoraInventory &inventory() { return engine().inventory(); }
  VelmoraSaveState &records() { return scene().records(); }
  uint16 room() { return engine().room(); }
  Common::Point actor();

  void frame();
  void play(uint32 ms);
  void playUntil(const std::function<bool()> &condition);
  // In long frames, skipping lines and films, until the room is quiet and the actor stands, or choices are offered.
  void settle();

  std::optional<Common::Point> inView(uint8 hotspot);
  // Straight to the room; they scroll until the hotspot is in view.
  Common::Point find(uint8 hotspot);
  void use(uint8 hotspot, uint8 item = 0) { scene().click(find(hotspot), VelmoraVerb::kUse, item); }

  // Through the host, as a player does; each plays the frames that it takes.
  void move(Common::Point point);
  void click(Common::Point point);
  void key(int key);

  Bytes save();  // empty when it is refused
  Common::Error load(const Bytes &saved);

  std::shared_ptr<SampleGame> data;
  VirtualSystem system{data};
  Common::Array<Common::String> spoken;  // the subtitles so far; a line counts again only after another or a silence

private:
  std::unique_ptr<Engine> createInstance(OSystem &host, const ADGameDescription &game) const override;

  void require(bool running);
  void noteSubtitle();
  void playScript();
  void scrollTowards(int action, uint8 hotspot);

  VelmoraGameType _type;
  VelmoraRoomFinder _findRoom;
  GameRunner _runner{system, *this, {"velmora", "", Common::Language::kEnglish, Common::Platform::kWindows, 0}};
  Common::U32String _subtitle;
};

}  // namespace Kestravel::Velmora
