// Composes a room's frame, from the background to the pieces in front of the actor, and presents it.
#include "graphics/strip_sprite.h"
#include "host/system/osystem.h"
#include "scene/picture/scene_screen.h"
#include "scene/playable_scene.h"

namespace Kestravel {

using Stratum = SceneAnimationStratum;

void PlayableScene::drawPlayableComposite() {
  // While a picture is held, the draw list must stay as the clip composed it; beginning a new one
  // here would put the room back over the clip.
  if (_pictureHeld) return;
  // The thresholds have to be set before the composite below, as `drawActor` hands them to the
  // draw list.
  prepareCustomComposite();
  _surfaces.drawList().begin();
  drawCustomBackgroundComposite();
  drawCustomComposite();
}

void PlayableScene::drawPreviewComposite() {
  const HiddenActor notThereYet(*this);
  drawPlayableComposite();
}

// Every rule writes its entry on each composition, with either the inside or the outside value, so
// a threshold goes back by itself when the actor leaves the region. If two rules name the same
// entry, the later one wins.
void PlayableScene::prepareCustomComposite() {
  for (const DepthRule &rule : _config.depthRules)
    _surfaces.depthThresholds().at(rule.entry) = hasRegion(rule.regions, actorRegion()) ? rule.inside : rule.outside;
}

// Pieces are added from back to front, so the order of these calls decides what covers what. A
// room that overrides one of the hooks puts its own pieces at that depth.
void PlayableScene::drawCustomComposite() {
  drawLayerStack(Stratum::kBackground);
  drawActionOverlayAtStratum(Stratum::kBackground);

  if (layersReplaceActor()) {
    // `drawActor` would have done the relighting, but it is not called on this branch, and the
    // layers that stand in for him still need his colours to follow the light.
    if (_config.drawsActiveActor) relightActorColours();
    drawLayerStack(Stratum::kActorLevel);
  } else {
    drawActor();
  }
  drawCustomActorForegroundComposite();
  drawActionOverlayAtStratum(Stratum::kActorLevel);

  drawLayerStack(Stratum::kForeground);
  drawActionOverlayAtStratum(Stratum::kForeground);
  drawActionOverlayAtStratum(Stratum::kTop);
  drawCustomForegroundComposite();
}

void PlayableScene::drawCustomActorForegroundComposite() { drawForeground(false); }

void PlayableScene::drawCustomForegroundComposite() { drawForeground(true); }

void PlayableScene::drawForeground(bool overAll) {
  // The pose may lie outside the scene. An x of -12 counts as 0, so a piece whose range begins at
  // 0 already applies while he walks in from the edge.
  const int x = std::clamp<int>(_actor.pose.x, 0, kSceneWidth - 1);
  const int y = std::clamp<int>(_actor.pose.y, 0, kSceneHeight - 1);
  for (const ForegroundPiece &piece : _config.foreground) {
    // Each composition comes through here twice: pieces of every other level are drawn right after
    // the actor, and those marked `kOverAll` at the very end.
    if ((piece.level == ForegroundPiece::kOverAll) != overAll) continue;
    // Such a piece is meant to cover the actor alone, so it is left out when the overlay shows in
    // his place.
    if (piece.level == ForegroundPiece::kOverActorOnly && actorReplaced()) continue;
    if (x < piece.minX || x > piece.maxX || y < piece.minY || y > piece.maxY) continue;
    if (hasRegion(piece.inRegions, actorRegion()) && holds(piece.when)) drawBlocks(piece.chunk);
  }
}

// Tests frame 0 whatever the current frame is. A replacement without a readable picture does not
// count, so the actor stays on screen instead of vanishing.
bool PlayableScene::hasPicture(const ResourceSpriteLayer &layer) const {
  return layer.visible && findStripFrame(_resources.chunk(layer.chunk), layer.frameCount, 0);
}

bool PlayableScene::actorReplaced() const { return _overlay.replacesActor() && hasPicture(_overlay.layer); }

bool PlayableScene::layersReplaceActor() const {
  for (unsigned layer = 0; layer < _layers.layerCount(); ++layer)
    if (_layers.isInStratum(layer, Stratum::kActorLevel) && hasPicture(_layers.layer(layer))) return true;
  return false;
}

void PlayableScene::drawActor() {
  if (!_config.drawsActiveActor || _actor.hidden || actorReplaced()) return;

  const SpeechSlot &own = _speech.secondary;
  // His mouth moves just for a line of his own. When `actorSpeaksAs` lends the line to another
  // group, or an overlay is visible, the figure gets `kNoHead`.
  const bool talks = own.active() && own.turn().group == kActorHimself && !_overlay.isVisible();
  const ActorPathFrame &pose = _actor.pose;
  _surfaces.drawList().add(DrawList::Actor{
      .sprites = &_actorSprites,
      .figure = {pose.x, pose.y, pose.facing, pose.cel, talks ? own.mouth() : ActorFigure::kNoHead},
      .shadows = _surfaces.row(MaskRow::kShadow),
      .depthClasses = shouldUseActorDepthTest() ? _surfaces.row(MaskRow::kDepthClass) : DataRef(),
      .thresholds = _surfaces.depthThresholds(),
  });
  relightActorColours();
}

void PlayableScene::relightActorColours() {
  const int x = _actor.pose.x, y = _actor.pose.y;
  // The mask rows can be looked up for points inside the scene alone; outside it, brightness and
  // zone both become `kNoLight`.
  const bool lit = SceneSurfaceState::contains(x, y);
  constexpr uint8 kNoLight = 255;
  relightActor(_surfaces.palette(), _surfaces.actorColours(), _surfaces.actorLight(),
               lit ? _surfaces.lookUp(MaskRow::kBrightness, x, y) : kNoLight,
               lit ? _surfaces.lookUp(MaskRow::kZone, x, y) : kNoLight);
}

void PlayableScene::drawSceneLayer(unsigned layer) {
  if (_layers.expectLayer(layer)) drawResourceSpriteLayer(_layers.layer(layer));
}

void PlayableScene::drawSceneLayers(std::initializer_list<uint8> layers) {
  for (const uint8 layer : layers) drawSceneLayer(layer);
}

void PlayableScene::drawLayerStack(Stratum stratum) {
  for (unsigned layer = 0; layer < _layers.layerCount(); ++layer)
    if (_layers.isInStratum(layer, stratum)) drawSceneLayer(layer);
}

void PlayableScene::drawResourceSpriteLayer(const ResourceSpriteLayer &layer) {
  if (!layer.visible) return;
  // The position check takes the layer's frame number, while the drawing takes the descriptor
  // index, so the two must not be swapped.
  _resources.checkPosition(layer.chunk, layer.map, layer.frame());
  drawSprite(layer.chunk, layer.frameCount, layer.descriptorIndex());
}

void PlayableScene::drawSprite(uint8 chunk, uint16 frames, uint16 frame) {
  _surfaces.drawList().add(DrawList::Sprite{_resources.sprite(chunk, frames, frame), frames, frame});
}

void PlayableScene::drawBlocks(uint8 chunk) { _surfaces.drawList().add(DrawList::Blocks{_resources.blocks(chunk)}); }

void PlayableScene::drawActionOverlayLayer() {
  const ResourceSpriteLayer &layer = _overlay.layer;
  if (layer.visible && _overlay.restoresBackground) {
    // The background is restored under both the previous and the current sprite: going from sprite
    // 4 to 5 clears the boxes of both. A sprite without a frame in the strip is passed over.
    for (const uint8 sprite : {layer.previousDescriptor(), layer.descriptorIndex()})
      if (const auto frame = findStripFrame(_resources.chunk(layer.chunk), layer.frameCount, sprite))
        _surfaces.drawList().add(DrawList::Cutout{&_surfaces.background(), frame->box});
  }
  drawResourceSpriteLayer(layer);
}

void PlayableScene::drawActionOverlayAtStratum(Stratum stratum) {
  // `drawCustomComposite` asks once for each of four strata, and the overlay answers at its own,
  // so it is drawn once per composition.
  if (_overlay.stratum == stratum) drawActionOverlayLayer();
}

void PlayableScene::presentAnimationFrame() {
  drawPlayableComposite();
  presentFrame();
}

void PlayableScene::presentFrame(const SceneHoverCaption *caption, const GameplayPanelState *panel,
                                 const DialogueMenuState *menu) {
  const bool panelOpen = (panel && panel->visible()) || (menu && menu->visible());
  // Colours are changed before `show` below, which takes the palette together with the draw list.
  if (panelOpen && _config.appliesPanelPalette) applyInterfaceColours(_surfaces.palette());
  if (panelOpen || caption) applyCaptionColour(_surfaces.palette());

  // The speech must know the view before its overlays are asked for in the call to `show`.
  _speech.setViewportPosition(_view.x());
  _ambience.effects().setViewportPosition(_view.x());
  _screen->show(_surfaces.drawList(), _surfaces.palette(),
                {_view.x(), _speech.secondary.overlay(), _speech.primary.overlay(), menu, panel, caption});
  // Hotspots are drawn while there is a caption and neither panel nor menu is open; otherwise the
  // null scene goes to the engine.
  _engine.drawSceneHotspots(caption && !panelOpen ? this : nullptr);
  _engine.system().updateScreen();
}

// Needed after something else has used the screen, as a menu or the travel viewer does.
void PlayableScene::invalidatePresentationPalette() { _screen->invalidate(); }

}  // namespace Kestravel
