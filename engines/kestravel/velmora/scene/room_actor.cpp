// The room's actor: walking, and the view that follows him.
#include <algorithm>

#include "velmora/scene/room_scene.h"

namespace Kestravel::Velmora {
namespace {

constexpr float kFullSpeed = 0.18f;    // pixels per ms at full size
constexpr float kSmallestHeight = 12;  // beyond the horizon a height line turns negative
constexpr int kFeetBelowViewTop = 400;

}  // namespace

// Drops a click that still waits for the actor, so a caller that wants an answer on arrival must
// set _click after this call.
void VelmoraRoomScene::walkTo(Common::Point point, Facing facing, Walk walk) {
  _click.reset();
  const VelmoraWalkMap map = walk == Walk::kLoaded ? _map.loadedWalkMap() : _map.walkMap();
  _player.walkTo(point, facing, walk == Walk::kStraight ? nullptr : &map);
}

void VelmoraRoomScene::walkIn() {
  // Without an entrance for the place he comes from, the actor stays where he was put.
  const auto entrance = std::ranges::find(descriptor().entrances, enteredAs(), &Entrance::as);
  if (entrance == descriptor().entrances.end()) return;
  placeActor(entrance->from);
  walkTo(entrance->to, entrance->facing, Walk::kStraight);
}

void VelmoraRoomScene::walkOnFloor(Common::Point point) {
  // The default walkArea is unlimited, so the clamp to the picture is what keeps a click inside
  // such a room.
  point = descriptor().walkArea.nearest(descriptor().bounds().nearest(point));
  if (adjustCustomWalkTargetToFloorMask(point))
    walkTo(point);
  else if (const auto ground = _map.walkMap().groundFor(point, descriptor().walkArea))
    walkTo(*ground);
}

void VelmoraRoomScene::placeActor(Common::Point point, Facing facing) {
  _click.reset();
  _player.place(point);
  _player.face(facing);
  // The view is computed from the actor's position, so he has to be placed first.
  _camera.jumpTo(viewOnActor());
}

void VelmoraRoomScene::lookAround() {
  face(kDown);
  _player.head.lookAround();
}

void VelmoraRoomScene::changeFloor(bool upper, Common::Point point) {
  _state.upperFloor = upper;
  placeActor(point, kDownRight);
  // Comes last, so that the room's hook in buildMaps() runs with the new floor and position
  // already set.
  updateMaps();
}

void VelmoraRoomScene::setActorShown(bool shown) { _player.shown = shown && descriptor().actor != ActorKind::kNone; }

float VelmoraRoomScene::actorHeight() const {
  for (const Height &line : descriptor().heights)
    if (line.where.contains(actor())) return line.perX * actor().x + line.perY * actor().y + line.base;
  return VelmoraActor::kFullHeight;
}

float VelmoraRoomScene::visibleHeight() const { return std::max(kSmallestHeight, actorHeight()); }

// Speed shrinks with the actor: at half of the full height he walks 0.09 pixels per ms. The lower
// limit in visibleHeight() keeps him moving where a height line reaches zero or less.
float VelmoraRoomScene::actorWalkSpeed() const { return visibleHeight() * kFullSpeed / VelmoraActor::kFullHeight; }

// Feet at y = 450 put the view's top at 50, and y = 300 gives -100; no limit is applied here.
int VelmoraRoomScene::sceneViewportYOffset() const { return actor().y - kFeetBelowViewTop; }

Common::Point VelmoraRoomScene::viewOnActor() const {
  return {actor().x - kVelmoraViewport.width() / 2, sceneViewportYOffset()};
}

void VelmoraRoomScene::updateActor(uint32 ms, int scroll) {
  // Noted before the step, because the step that ends a walk must still move the camera.
  const bool walked = walking();
  if (_player.walk(ms, actorWalkSpeed()))
    playFootstep(_map.mask().zone(actor(), VelmoraMask::kFootstep), actor().x, footstepVolume());
  _player.head.update(ms, idle(), _random);

  _camera.advancePan(ms);
  // Scrolling by hand takes precedence over following the walk.
  if (scroll && _player.shown)
    _camera.scroll(scroll, ms);
  else if (walked)
    _camera.follow(viewOnActor(), ms);
  // Runs after the step, so a walk that ends in this update is answered at once.
  actOnArrival();
}

void VelmoraRoomScene::playFootstep(unsigned surface, int x, uint8 volume) {
  _audio.playFootstep(surface, _random.getRandomBit(), volume, x);
}

}  // namespace Kestravel::Velmora
