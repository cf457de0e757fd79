#include "scene/presentation/presentation_scene.h"

#include "graphics/block_list.h"
#include "graphics/delta_clip.h"
#include "graphics/present.h"
#include "graphics/strip_sprite.h"

namespace Kestravel {

PresentationScene::PresentationScene(KestravelEngine &engine, const char *debugName, uint32 framebufferSize,
                                     uint32 savedFramebufferSize)
    : _engine(engine),
      _debugName(debugName),
      _random(debugName),
      _resources(debugName),
      _text(&engine.textTranslation()),
      _picture(framebufferSize, savedFramebufferSize),
      _screen(engine.font()),
      _voice(engine) {}

// ---- Beginning and end

bool PresentationScene::loadArchive(const PresentationArchive &archive) {
  if (!_resources.loadChunkTable(archive.file) || !_resources.validateChunkRange(0, archive.lastChunk)) return false;
  if (archive.picture >= 0) {
    if (!_resources.loadFixedChunk(archive.picture, framebuffer().bytes())) return false;
    savePicture();
  }
  if (archive.palette >= 0 && !_resources.loadFixedChunk(archive.palette, _basePalette)) return false;
  if (archive.lastArena == 0) return true;
  for (unsigned chunk = archive.firstArena; chunk <= archive.lastArena; ++chunk)
    if (!_resources.loadArenaChunk(chunk)) return false;
  return true;
}

bool PresentationScene::endInBlack() {
  stopAudio();
  clearPicture();
  setPalette({});
  presentFrame();
  return true;
}

bool PresentationScene::leaveTo(uint16 state) {
  if (!_engine.shouldQuit()) _engine.gameState().mainFlowState = state;
  return endInBlack();
}

// ---- Waits

bool PresentationScene::TimedPresentationLoop::beginFrame() {
  if (cutShort() || elapsed() >= _millis) return false;
  _keyPressed = _scene.pollEvents(_skippable);
  return !_keyPressed;
}

uint32 PresentationScene::TimedPresentationLoop::finishFrame() {
  _clock.sleep(_millis);
  return _clock.lap();
}

bool PresentationScene::pollEvents(bool skippable) {
  if (!_keys.poll(_engine, MainMenu::kNone, skippable)) return false;
  if (interrupted()) {
    stopAudio();
    _engine.introMusic().stop();
  }
  return true;
}

bool PresentationScene::pollAnyKey() {
  using enum Common::EventType;
  for (Common::Event event; _engine.nextInput(event, MainMenu::kNone) == InputResult::kEvent;)
    if ((event.type == kKeyDown && !event.kbdRepeat) || event.type == kLeftButtonDown || event.type == kRightButtonDown)
      return true;
  return false;
}

bool PresentationScene::delay(uint32 ms, bool skippable) {
  TimedPresentationLoop loop(*this, ms, skippable);
  while (loop.beginFrame()) loop.finishFrame();
  return loop.cutShort();
}

bool PresentationScene::animateFor(uint32 ms, const Tick &onTick) {
  TimedPresentationLoop loop(*this, ms);
  while (loop.beginFrame()) animate(loop.finishFrame(), onTick);
  return loop.cutShort();
}

void PresentationScene::animate(uint32 ms, const Tick &onTick) {
  if (!onTick) return;
  onTick(ms);
  presentFrame();
}

// ---- Steps

bool PresentationScene::playSprite(const StripSprite &sprite, const AnimationFrameRange &range) {
  return playAnimationFrames([&](uint8 position) { redraw(sprite, position); }, range);
}

bool PresentationScene::playAnimationFrames(unsigned layer, const AnimationFrameRange &range) {
  return playAnimationFrames([&](uint8 frame) { _layers.setLayerFrame(layer, frame); }, range);
}

bool PresentationScene::playAnimationFrames(const SceneAnimationPlayer::FrameTarget &show,
                                            const AnimationFrameRange &range) {
  return _player.playFrames(show, range.frames(), range.events());
}

void PresentationScene::handleAnimationFrameEvent(const AnimationFrameEvent &event, unsigned position, bool seen) {
  if (event.kind == AnimationFrameEvent::kSound && !seen) return sound(event.channel).stop();  // what it would replace
  if (!applySoundEvent(event, sound(event.channel))) applyLayerEvent(event, position, _layers);
}

bool PresentationScene::speakCue(SceneSpeechCue cue, const SubtitleStyle &style, const Tick &onTick) {
  for (uint8 row = 0; cue.valid() && row < cue.lines() && !interrupted(); ++row) {
    speakRow(cue, row, style, onTick);
    const bool last = row + 1 == cue.lines();
    if (last || style.gapMillis > 0) presentFrame();  // without the subtitle
    if (!last) animateFor(style.gapMillis, onTick);
  }
  return !interrupted();
}

void PresentationScene::startRow(SpokenRecord &voice, SceneSpeechCue cue, uint8 row, const SubtitleStyle &style) {
  voice.start(_text.largeTextRecord(cue.textRecord + row), cue.voiceSample ? cue.voiceSample + row : 0, style);
  if (voice.subtitle().shown() && style.colour != Rgb6{}) setColour(style.index, style.colour);
}

void PresentationScene::speakRow(SceneSpeechCue cue, uint8 row, const SubtitleStyle &style, const Tick &onTick) {
  startRow(_voice, cue, row, style);
  presentFrame();
  for (TimedPresentationLoop loop(*this); _voice.active() && loop.beginFrame();) {
    const uint32 ms = loop.finishFrame();
    _voice.advance(ms);
    animate(ms, onTick);
  }
  _voice.stop();
}

bool PresentationScene::fade(PaletteFade fade, uint32 stepMillis) {
  while (!interrupted() && fade.step(_palette)) {
    presentFrame();
    if (delay(stepMillis)) break;
  }
  if (interrupted()) return false;
  fade.finish(_palette);
  presentFrame();
  return true;
}

bool PresentationScene::revealPicture(uint32 ringMillis) {
  if (interrupted()) return false;
  const IndexedSurfaceBuffer hidden = framebuffer();
  framebuffer().surface().fillRect(kWholeScreen.movedBy(_view.x, _view.y), 0);
  setPalette(_basePalette);
  return runCurtain(kInnermostCurtainInset, -kCurtainRing, ringMillis, [&](int row, int x, int length) {
    copySurfaceRun(hidden.surface(), framebuffer().surface(), _view.y + row, _view.x + x, length);
  });
}

bool PresentationScene::hidePicture(uint32 ringMillis) {
  return runCurtain(0, kCurtainRing, ringMillis, [this](int row, int x, int length) {
    clearSurfaceRun(framebuffer().surface(), _view.y + row, _view.x + x, length);
  });
}

bool PresentationScene::runCurtain(int inset, int step, uint32 ringMillis, const CurtainRun &paint) {
  bool hurried = false;
  for (; inset >= 0 && inset <= kInnermostCurtainInset && !interrupted(); inset += step) {
    forEachCurtainRun(inset, kCurtainRing, paint);
    if (hurried) continue;
    presentFrame();
    hurried = delay(ringMillis);
  }
  if (interrupted()) return false;
  if (hurried) presentFrame();
  return true;
}

bool PresentationScene::finishSound() {
  TimedPresentationLoop loop(*this, kLongestSoundWait);
  while (sound().isPlaying() && loop.beginFrame()) loop.finishFrame();
  return !interrupted();
}

// ---- Drawing

void PresentationScene::restore(const StripSprite &sprite, uint8 position) {
  _picture.paint([&](Canvas canvas) {
    return restoreSpriteBackground(_resources.chunk(sprite.chunk), sprite.frames, sprite.frameAt(position),
                                   _picture.saved(), canvas);
  });
}

void PresentationScene::draw(const StripSprite &sprite, uint8 position, int rowsLower) {
  _resources.checkPosition(sprite.chunk, sprite.map, position);
  const uint8 frame = sprite.frameAt(position);
  const std::span<const byte> strip = _resources.sprite(sprite.chunk, sprite.frames, frame);
  _picture.paint(
      [&](Canvas canvas) { return drawStripSpriteFrame(strip, sprite.frames, frame, canvas.movedBy(0, rowsLower)); });
}

void PresentationScene::redraw(const StripSprite &sprite, uint8 position) {
  restore(sprite, position);
  draw(sprite, position);
}

void PresentationScene::drawBlocks(uint8 chunk, int rowsLower) {
  _picture.paint(
      [&](Canvas canvas) { return drawResourceBlockList(_resources.blocks(chunk), canvas.movedBy(0, rowsLower)); });
}

void PresentationScene::drawClipFrameDelta(uint8 chunk, uint16 frames, uint16 frame) {
  _picture.paint([&](Canvas canvas) {
    Common::Rect touched;
    drawResourceDeltaClipFrame(_resources.clip(chunk, frames, frame), frames, frame, canvas, &touched);
    return touched;
  });
}

void PresentationScene::drawResourceSpriteLayer(const ResourceSpriteLayer &layer) {
  if (layer.visible) draw({layer.chunk, layer.frameCount, layer.map}, layer.frame());
}

void PresentationScene::drawLayerStack(SceneAnimationStratum stratum) {
  for (unsigned layer = 0; layer < _layers.layerCount(); ++layer)
    if (_layers.isInStratum(layer, stratum)) drawResourceSpriteLayer(_layers.layer(layer));
}

void PresentationScene::setPalette(std::span<const uint8> palette) {
  _palette = {};
  copyWhatFits(palette, _palette);
}

void PresentationScene::presentFrame() { _screen.show(_picture, _palette, _view, frameOverlays()); }

// ---- Sound

SoundBank0Player &PresentationScene::sound(uint8 channel) {
  return channel == kMainChannel ? _sounds.back() : _sounds.at(channel);
}

void PresentationScene::setSoundBank(const Common::Path &bank) {
  for (SoundBank0Player &player : _sounds) player.setArchive(bank);
}

void PresentationScene::stopSounds() {
  for (SoundBank0Player &player : _sounds) player.stop();
}

void PresentationScene::stopAudio() {
  _voice.stop();
  _music.stop();
  stopSounds();
}

}  // namespace Kestravel
