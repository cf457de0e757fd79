// The room's background and maps, and the order in which a frame is drawn.
#include "host/common/log.h"
#include "velmora/scene/room_scene.h"

namespace Kestravel::Velmora {
namespace {

Common::Point parallaxPlace(const Parallax &layer, Common::Point view) {
  // With offset 10, origin 0 and divisor 2, a view at x = 100 gives 10 - 50 = -40. drawPatch()
  // then subtracts the camera as well, which makes -140, so the layer moves faster than the room.
  // The divisor must not be 0.
  return {layer.offset + (layer.origin.x - view.x) / layer.divisor, (layer.origin.y - view.y) / layer.divisor};
}

}  // namespace

bool VelmoraRoomScene::buildBackground() {
  // The room's patches go onto the fresh background, so loading has to succeed first.
  if (!_art.loadBackground(backgroundChunk())) return false;
  applyCustomBackgroundPatches();
  return true;
}

bool VelmoraRoomScene::buildMaps() {
  // The reset drops earlier changes, so the hook has to set the room's whole hotspot state each
  // time.
  if (!_map.reset(_art.archive(), maskChunk(), descriptor().size)) return false;
  applyCustomHotspotState(_map);
  return true;
}

void VelmoraRoomScene::updateMaps() {
  if (!buildMaps()) error("Cannot update Velmora room %u", _room);
}

void VelmoraRoomScene::rebuild() {
  if (!buildBackground() || !buildMaps()) error("Cannot update Velmora room %u", _room);
}

// The frame becomes part of the background and stays there until the background is loaded again or
// painted over. It is placed in room coordinates, without the camera.
void VelmoraRoomScene::paint(Clip clip, unsigned frame) { _art.drawClip(_art.changeBackground(), clip, frame, {}); }

void VelmoraRoomScene::applyPatch(uint16 chunk) { _art.patchBackground(chunk); }

void VelmoraRoomScene::showView(View view, uint16 chunk) {
  _view = view;
  _viewChunk = chunk;
}

VelmoraScene::Sight VelmoraRoomScene::sight() const {
  // While a film runs, its own black decides, and neither the view nor the fade counts.
  const bool black = _film.active() ? _film.black() : _view == View::kBlack || !_fade.brightness();
  if (black) return Sight::kNothing;
  // A video hides the room without changing _view, so it is asked for separately.
  return _view == View::kRoom && !playingVideo() ? Sight::kRoom : Sight::kOtherPicture;
}

void VelmoraRoomScene::drawClip(DrawTarget surface, Clip clip, unsigned frame, Common::Point offset) const {
  // Offsets are given in room coordinates; subtracting the camera turns them into viewport
  // coordinates.
  _art.drawClip(surface, clip, frame, offset - camera());
}

void VelmoraRoomScene::drawLoop(DrawTarget surface, Clip clip) const {
  // The frame follows from the clock alone, so loops need no state of their own: after 7 frame
  // times a clip of 5 frames shows frame 2. A loop must have at least one frame.
  drawClip(surface, clip, _now / kClipFrameTime % clip.frames);
}

void VelmoraRoomScene::drawPatch(DrawTarget surface, uint16 chunk, Common::Point offset) const {
  _art.drawPatch(surface, chunk, offset - camera());
}

void VelmoraRoomScene::drawForeground(DrawTarget surface, uint16 chunk) const {
  _art.drawForeground(surface, chunk, camera());
}

void VelmoraRoomScene::draw(DrawTarget screen) {
  // A film takes the whole screen, so the room's fade is not applied to it.
  if (_film.active()) return _film.draw(screen);
  const DrawTarget viewport = screen.getSubArea(kVelmoraViewport);
  _view == View::kRoom ? drawRoom(viewport) : drawOtherView(viewport);
  // Dimming works on the finished pixels and so has to come after everything else in the viewport.
  dimVelmoraViewport(viewport, _fade.brightness(), Fade::kFull);
}

void VelmoraRoomScene::drawRoom(DrawTarget viewport) {
  _art.drawBackground(viewport, camera());
  for (const Clip &loop : descriptor().loops) drawLoop(viewport, loop);
  // The hook runs twice in a frame: with false for what lies behind the actor, and later with true
  // for what lies in front of him.
  drawCustomComposite(viewport, false);

  const bool animationInFront = roomAnimationInForeground();
  if (!animationInFront) drawAnimation(viewport);
  drawActor(viewport);
  if (animationInFront) drawAnimation(viewport);

  drawCustomComposite(viewport, true);
  for (const Foreground &layer : descriptor().foregrounds)
    if (layer.where.contains(actor())) drawForeground(viewport, layer.chunk);
  for (const Parallax &layer : descriptor().parallax) drawPatch(viewport, layer.chunk, parallaxPlace(layer, camera()));
}

void VelmoraRoomScene::drawOtherView(DrawTarget viewport) {
  // A picture fills the viewport regardless of the camera, while a patch is placed in the room and
  // moves with the view. For kBlack neither is drawn.
  if (_view == View::kPicture) _art.drawPicture(viewport, _viewChunk);
  if (_view == View::kPatch) drawPatch(viewport, _viewChunk);
  drawAnimation(viewport);
  drawCustomComposite(viewport, true);
}

void VelmoraRoomScene::drawAnimation(DrawTarget viewport) const {
  if (!animationVisible()) return;
  _animation.visitShownFrames(mouthOf(_animation.speaker()),
                              [&](Clip clip, unsigned frame) { drawClip(viewport, clip, frame); });
}

void VelmoraRoomScene::drawActor(DrawTarget viewport) {
  if (!_player.shown || actorReplaced()) return;
  // An action animation dictates the actor's frame. Otherwise his pose comes from the player, with
  // a speech frame only while the speaker is the player himself.
  if (animationVisible() && _animation.isActorAction())
    _actor.setActionFrame(_animation.frame());
  else
    _player.pose(_actor, _lines.speaking() && speaker() == kPlayer ? std::optional(speechFrame()) : std::nullopt);

  VelmoraActor::RenderParams params{.feet = actor(),
                                    .view = camera(),
                                    .height = visibleHeight(),
                                    .depth = descriptor().depth,
                                    .antialias = _antialias};
  // Read from the mask as loaded, so changes made through RoomMap do not affect the light.
  const uint8 lightZone = _map.mask().zone(actor(), VelmoraMask::kLight);
  // A zone beyond the list keeps the default light of the parameters.
  if (lightZone < descriptor().lights.size()) params.light = descriptor().lights[lightZone];
  // The room's hook gets the depth lines last, just before they are used for drawing.
  setupActorDepth(params.depth);
  _actor.draw(viewport, params, _map.sharedMask());
}

}  // namespace Kestravel::Velmora
