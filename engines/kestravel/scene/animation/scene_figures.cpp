/*
 * Drives the layers of a scene that move on their own: plain loops from the layer specs, and idle
 * figures that pick their table by condition. Each advance runs the loops first, then the figures
 * that are visible and not talking. Conditions are asked anew as time passes, so a change in the
 * scene shows without further calls. Scripts take a figure over through its idle animation.
 */
#include "scene/animation/scene_figures.h"

#include "host/common/log.h"

namespace Kestravel {

SceneFigures::SceneFigures(SceneLayerStack &layers, std::span<const SceneLayerSpec> specs,
                           std::span<const IdleFigure> idles, std::function<bool(When)> holds,
                           const IdleListener &listener)
    : _layers(layers), _rows(idles), _holds(std::move(holds)) {
  for (uint8 layer = 0; layer < specs.size(); ++layer) {
    const SceneLayerSpec &spec = specs[layer];
    if (spec.loopMillis) _loops.push_back({layer, spec.frame, spec.loopsWhen, {spec.loopMillis}});
  }
  // Several rows may share a layer under different conditions; they get one figure between them,
  // and `chooseRow` switches its table.
  for (const IdleFigure &row : idles)
    if (!hasIdle(row.layer)) _figures.push_back({row.layer, {row.states, row.millis, listener}});
}

void SceneFigures::advance(uint32 ms, Common::RandomSource &random, const std::function<bool(uint8 layer)> &talks) {
  for (Loop &loop : _loops)
    if (loop.running) advanceLoop(loop, ms);

  for (Figure &figure : _figures) {
    if (!_layers.layerVisible(figure.layer) || talks(figure.layer)) {
      figure.animation.endSound();
      continue;
    }
    chooseRow(figure);
    if (figure.row && !figure.animation.held())
      _layers.setLayerFrame(figure.layer, figure.animation.advance(ms, random));
  }
}

void SceneFigures::advanceLoop(Loop &loop, uint32 ms) {
  const bool wasMoving = loop.moving;
  loop.moving = _holds(loop.when);
  if (!loop.moving) {
    // Done once, when the condition ceases to hold; after that the layer is free for others to
    // set.
    if (wasMoving) _layers.setLayerFrame(loop.layer, loop.first);
    return;
  }
  ResourceSpriteLayer &layer = _layers.layer(loop.layer);
  for (unsigned steps = loop.channel.consumeFrames(ms); steps > 0; --steps) {
    const unsigned next = layer.frame() + 1;
    // With first 2 and six available frames the layer runs 2, 3, 4, 5, 2.
    layer.setFrame(next < loop.first || next >= layer.availableFrames() ? loop.first : next);
  }
}

void SceneFigures::chooseRow(Figure &figure) {
  const auto found =
      std::ranges::find_if(_rows, [&](const IdleFigure &row) { return row.layer == figure.layer && _holds(row.when); });
  const IdleFigure *row = found == _rows.end() ? nullptr : &*found;
  // An unchanged row must leave the animation alone, since changing the table starts it over at
  // state 0. Where several rows fit, the earliest in the table wins.
  if (row == figure.row) return;
  figure.row = row;
  if (row)
    figure.animation.changeTable(row->states, row->millis);
  else
    figure.animation.endSound();
}

bool SceneFigures::hasIdle(uint8 layer) const {
  return std::ranges::find(_figures, layer, &Figure::layer) != _figures.end();
}

bool SceneFigures::idles(uint8 layer) {
  const auto figure = std::ranges::find(_figures, layer, &Figure::layer);
  // The row is read last on purpose: `idle` chooses it anew first.
  return figure != _figures.end() && _layers.layerVisible(layer) && !idle(layer).held() && figure->row;
}

RandomIdleAnimation &SceneFigures::idle(uint8 layer) {
  const auto figure = std::ranges::find(_figures, layer, &Figure::layer);
  if (figure == _figures.end()) error("Layer %u has no idle figure", layer);
  // Brings the table up to date before the caller acts on it; otherwise the next advance could
  // switch tables and undo a state just entered.
  chooseRow(*figure);
  return figure->animation;
}

// A stopped loop keeps its frame and gathers no time.
void SceneFigures::loopLayer(uint8 layer, bool running) {
  if (!_layers.expectLayer(layer)) return;
  for (Loop &loop : _loops)
    if (loop.layer == layer) loop.running = running;
}

}  // namespace Kestravel
