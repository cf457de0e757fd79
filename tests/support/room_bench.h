// One room of the second game on its sample data, without engine and interface: nothing is drawn unless a test asks.
#pragma once

#include "host/system/virtual_system.h"
#include "tests/support/sample_second_game.h"
#include "velmora/scene/room_scene.h"

namespace Kestravel::Velmora {

// A room without a script of its own, whose vocabulary is open to a test.
struct OpenRoom : VelmoraRoomScene {
  using VelmoraRoomScene::VelmoraRoomScene;

  using VelmoraRoomScene::actOn, VelmoraRoomScene::actor, VelmoraRoomScene::actorFacing,
      VelmoraRoomScene::afterConversation, VelmoraRoomScene::animationPosition, VelmoraRoomScene::camera,
      VelmoraRoomScene::choice, VelmoraRoomScene::drawingRoomAnimation, VelmoraRoomScene::endChapter,
      VelmoraRoomScene::fadeIn, VelmoraRoomScene::fadeOut, VelmoraRoomScene::hold, VelmoraRoomScene::idle,
      VelmoraRoomScene::leaveRoom, VelmoraRoomScene::lookAround, VelmoraRoomScene::map, VelmoraRoomScene::mouthOf,
      VelmoraRoomScene::offeredChoices, VelmoraRoomScene::play, VelmoraRoomScene::playFilm, VelmoraRoomScene::playing,
      VelmoraRoomScene::say, VelmoraRoomScene::speaker, VelmoraRoomScene::startAmbientSpeech,
      VelmoraRoomScene::startConversation, VelmoraRoomScene::then, VelmoraRoomScene::updateMaps, VelmoraRoomScene::wait,
      VelmoraRoomScene::waitUntil, VelmoraRoomScene::walkTo;
  using VelmoraRoomScene::descriptor, VelmoraRoomScene::examine, VelmoraRoomScene::pickUp, VelmoraRoomScene::sayOnce,
      VelmoraRoomScene::setCamera;
};

// Which of the offered choices has the player's line; below 0: the first.
std::optional<unsigned> placeOfAnswer(VelmoraRoomScene &scene, int line);
// False: something has changed without updateMaps(), which this makes up for.
bool mapsAreUpToDate(VelmoraRoomScene &scene);

class RoomBench {
public:
  explicit RoomBench(VelmoraGameType type = VelmoraGameType::kFull, SampleGame::Look look = SampleGame::Look::kPlain);

  // With a copy of `state`, at the room's entry. `create` replaces the room's own class.
  void enter(uint16 room, VelmoraRoomFactory create = nullptr);
  void resume(uint16 room, VelmoraRoomFactory create = nullptr);  // as after loading `state`
  void keepState();                                               // `state` becomes what the room has made of it

  VelmoraRoomScene &scene() { return static_cast<VelmoraRoomScene &>(*_scene); }
  VelmoraSaveState &records() { return _records; }
  bool left() const { return _scene->transition().room || _scene->escaped(); }
  std::optional<Common::Point> pointOn(uint8 hotspot);  // in the present view
  bool resting();                                       // the room is left, offers choices, or is idle

  void frame(uint32 ms = kVelmoraFrameTime);
  void play(uint32 ms);
  void show();  // on the system's screen, as the engine does
  // In long frames, skipping lines and films, until the room rests. Throws after ten minutes of play time.
  void settle();
  // As a click does, but also on a hotspot that is out of view or hidden.
  void act(uint8 hotspot, VelmoraVerb verb, uint8 item = 0);
  Common::Array<Common::String> takeSpoken();  // "Line 3/0"; another speaker's as "1: Line 3/0"

  std::shared_ptr<SampleGame> data;
  VirtualSystem system{data};
  VelmoraStrings strings;
  VelmoraAudio audio;
  VelmoraSaveState state;
  VelmoraInventory inventory;
  unsigned drawEvery = 0;  // frames; 0: never

private:
  void open(uint16 room, VelmoraRoomFactory create, bool entering);
  void noteLine();

  VelmoraSaveState _records;
  std::unique_ptr<VelmoraScene> _scene;
  Common::Array<Common::String> _spoken;
  Common::U32String _subtitle;
  unsigned _frames = 0;
  DrawList _drawn;
};

}  // namespace Kestravel::Velmora
