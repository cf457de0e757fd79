// The second game's engine: start-up, the main loop, room changes, chapters and saved games.
#pragma once

#include <memory>
#include <optional>

#include "host/engine/engine.h"
#include "velmora/interface/menu.h"
#include "velmora/interface/ui.h"
#include "velmora/inventory/inventory.h"
#include "velmora/media/audio.h"
#include "velmora/media/strings.h"
#include "velmora/scene/rooms.h"
#include "velmora/state/save_state.h"

namespace Kestravel::Velmora {

class VelmoraEngine : public Engine {
public:
  VelmoraEngine(OSystem &system, Common::Language language, VelmoraGameType type,
                VelmoraRoomFinder findRoom = &findVelmoraEntry);
  ~VelmoraEngine() override;

  static void registerDefaultSettings();
  static Common::KeymapArray initKeymaps();
  bool copySaveThumbnail(Graphics::Surface &thumb) const;  // false without a room
  void draw(DrawTarget screen) const;                      // the room and the interface, on black

  // run() is startUp(), then runFrame() again and again. Both answer false when the game is over; result() says why.
  // It goes on all the same when the player has loaded another meanwhile.
  Common::Error run() override;
  bool startUp();
  bool runFrame();
  const Common::Error &result() const { return _result; }

  VelmoraScene *scene() const { return _scene.get(); }  // null before the first room and during a chapter card
  uint16 room() const { return _state.room; }           // as it was entered
  VelmoraGameType gameType() const { return _type; }
  VelmoraInventory &inventory() { return _inventory; }

  bool hasFeature(EngineFeature feature) const override;
  bool canLoadGameStateCurrently() const override { return true; }
  bool canSaveGameStateCurrently() const override;
  Common::Error loadGameStream(Common::SeekableReadStream &stream) override;
  Common::Error saveGameStream(Common::WriteStream &stream) override;
  void getHotspotPositions(Common::Array<Graphics::HotspotInfo> &out) override;
  std::unique_ptr<Graphics::HotspotRenderer> createHotspotRenderer() override;
  bool hideCursorForHotspots() const override { return false; }

private:
  enum class Prelude : uint8 { kCard, kOpening };

  // engine.cpp: one frame. False, here and below: the game is over.
  bool readInput(uint32 now);
  bool serve(const VelmoraRequest &request);
  bool openMenu();
  uint8 runMenu();
  void applyOptions(VelmoraScene &scene);
  void present();

  // engine_story.cpp: from room to room and from chapter to chapter.
  bool beginGame();
  bool beginFullGame();
  bool playOpening();
  uint8 chooseChapter();
  bool startChosenChapter();
  bool startRoom(uint16 room);
  bool startChapter(uint8 chapter, bool keepStory, Prelude prelude = Prelude::kCard);
  void startIn(std::unique_ptr<VelmoraScene> scene, uint16 room);
  bool changeRoom();
  bool enterRoom(uint16 room, bool entering);
  bool endChapter();
  Common::Error tryRoom(const VelmoraRoomEntry &entry, VelmoraSaveState state);
  bool installLoadedGame();
  std::unique_ptr<VelmoraScene> createScene(uint16 room);
  void setScene(std::unique_ptr<VelmoraScene> scene);
  void traceStory();  // what the last frame has changed
  bool fail(Common::Error::Code code, Common::String message);

  Common::Language _language;
  VelmoraGameType _type;
  VelmoraRoomFinder _findRoom;
  VelmoraStrings _strings;
  VelmoraAudio _audio;
  VelmoraSaveState _state;   // the one record, to which rooms and inventory refer
  VelmoraSaveState _traced;  // as it was in the last frame
  VelmoraInventory _inventory;
  std::optional<VelmoraSaveState> _loadedState;  // waits for the next frame
  std::unique_ptr<VelmoraScene> _scene;
  VelmoraUI _ui;
  VelmoraMenu _menu;
  DrawList _frame;
  Common::Error _result;
};

}  // namespace Kestravel::Velmora
