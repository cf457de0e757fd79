// Back in Quill's office after the lair: he talks with Duz and Zuz while the wall clock ticks.
#include "cutscenes/office.h"
#include "host/common/log.h"
#include "resources/resident_archive.h"
#include "scene/actor/actor_sprites.h"

namespace Kestravel {
namespace {

using namespace OfficeSound;

constexpr PresentationArchive kArchive = {
    .file = "RESOURCE.I09", .lastChunk = 12, .picture = 0, .palette = 1, .firstArena = 5, .lastArena = 12};
constexpr unsigned kTextStage = 910;
constexpr uint8 kTalkText = 4;
constexpr uint16 kNextScene = 9130;

// Chunks 6 and 8 are block lists and chunk 7 between them is Duz's sprite. The three clock hands
// take 10 to 12, the end of the arena.
constexpr uint8 kUnderFigures = 6, kOverFigures = 8, kHourHandChunk = 10;

// Positions 4 to 6 show frames 0, 4 and 5, and the turned rest pose 7 shows 5 again. Positions 11
// to 13 run the same frames backwards to the forward pose.
constexpr uint8 kDuzFrames[] = {0, 1, 2, 3, 0, 4, 5, 5, 6, 7, 8, 5, 4, 0};
constexpr StripSprite kDuzSprite(7, 9, kDuzFrames);
constexpr uint8 kDuzForward = 0, kDuzTurned = 7;
constexpr Turning kDuzTurns = {4, 6, kDuzTurned}, kDuzTurnsBack = {11, 13, kDuzForward};

constexpr unsigned kZuzPaletteEntry = 66, kZuzFirstColour = 208, kZuzColours = 25;
constexpr uint8 kZuzTurnCels[] = {12, 12, 12, 1, 12, 2};  // by her new facing

constexpr uint8 kTuneVolume = 30, kAmbienceVolume = 25;
constexpr uint32 kPoseMillis = 125, kZuzMouthMillis = 150;

enum Person : uint8 { kQuill, kZuz, kDuz };
constexpr SubtitleStyle kStyles[] = {
    {.at = {120, 170}, .colour = kQuillColour, .wrap = SpeechOverlayWrapStyle::kFixed},
    {.at = {304, 180}, .colour = {}, .index = kOutsideVoiceColour, .wrap = SpeechOverlayWrapStyle::kFixed},
    {.at = {192, 200}, .colour = kDuzColour, .wrap = SpeechOverlayWrapStyle::kFixed},
};

struct Line {
  Person speaker;
  uint8 variant;
};

// Zuz has a voice of her own beside the scene's, which Quill and Duz share, so she can speak at
// the same time as either of them. Each frame advances the voices first, then figures and clock,
// and then redraws everything.
struct Scene9090 final : PresentationScene {
  explicit Scene9090(KestravelEngine &engine) : PresentationScene(engine, "Scene 9090"), _zuzVoice(engine) {}

  bool play() override;
  void stopAudio() override;
  FrameOverlays frameOverlays() override { return {voice().subtitle(), _zuzVoice.subtitle()}; }
  void presentAnimationFrame() override;
  bool waitForAnimationFrame(uint32 ms, bool skippable) override;

  bool loadZuz();
  void talk();

  // Two lines are spoken at once. The gesture is made when they have begun.
  void say(std::initializer_list<Line> lines, const std::function<void()> &gesture = {});
  void sayTurned(Line line, const std::function<void()> &gesture = {});
  bool startRows(std::initializer_list<Line> lines, uint8 row);
  void endRows();
  // The scene's own voice can belong to either man, so _speaker must also match; otherwise both
  // would move their mouths.
  bool talks(Person person) { return person == kZuz ? _zuzVoice.active() : person == _speaker && voice().active(); }

  void turn(TalkingFigure &figure, const Turning &turn);
  void turnZuz(Facing facing);
  void advanceFigures(uint32 ms);
  void advanceClock(uint32 ms);
  void drawOffice();

  TalkingFigure _quill{kQuillForward}, _duz{kDuzForward}, _zuzHead{0};
  ActorFigure _zuz{.x = 304, .y = 370, .facing = kUpLeft};
  ActorSpriteBank _zuzSprites;
  Common::Array<byte> _shadows;
  SpokenRecord _zuzVoice;
  Person _speaker = kQuill;  // of the scene's own voice
  OfficeClock _clock{10, 7, 3};
  TimedAnimationChannel _poseTicks{kPoseMillis}, _zuzTicks{kZuzMouthMillis}, _seconds{1000};
};

bool Scene9090::play() {
  // The order matters: loadZuz writes her colours into the base palette, which loadArchive has to
  // fill first.
  if (!loadArchive(kArchive) || !loadTextStage(kTextStage) || !loadZuz()) return false;
  drawOffice();
  engine().introMusic().playMusicCue(kTuneCue, kTuneVolume, true);
  sound(kAmbienceChannel).playSampleLooping(kAmbienceSample, kAmbienceVolume);
  revealPicture();
  talk();
  hidePicture();
  return leaveTo(kNextScene);
}

bool Scene9090::loadZuz() {
  ResidentArchive resident;
  if (!resident.open()) {
    warning("Failed to open %s for %s actors", kResidentArchive, debugName());
    return false;
  }
  if (!_zuzSprites.load(resident, ActorBank::kZuz, debugName())) return false;
  // A colour takes three bytes, so this covers the 75 bytes of entries 208 to 232, and the read
  // below fills them in place.
  const std::span<byte> colours = basePalette().subspan(3 * kZuzFirstColour, 3 * kZuzColours);
  if (!resident.readAt(resident.chunkTable().offset(kZuzPaletteEntry), colours)) {
    warning("%s secondary actor palette is out of range", kResidentArchive);
    return false;
  }
  setPaletteColour(basePalette(), kOutsideVoiceColour, kZuzColour);
  // The table is computed from the base palette, so it has to come after both changes to it.
  buildPresentationPaletteRemapTable(basePalette(), _shadows);
  return true;
}

void Scene9090::talk() {
  sayTurned({kQuill, 0});
  say({{kZuz, 1}});
  turn(_duz, kDuzTurns);
  say({{kDuz, 2}}, [this] { turnZuz(kLeft); });
  say({{kZuz, 3}});

  const auto bothFaceQuill = [this] {
    turnZuz(kUpLeft);
    turn(_duz, kDuzTurnsBack);
  };
  // One time in two Quill turns to speak the line. The gesture is the same, but in a turned line
  // it comes after his turn.
  if (oneIn(2))
    say({{kQuill, 4}}, bothFaceQuill);
  else
    sayTurned({kQuill, 4}, bothFaceQuill);

  say({{kZuz, 5}, {kDuz, 6}});
  sayTurned({kQuill, 7});
}

// ---- Talking

void Scene9090::say(std::initializer_list<Line> lines, const std::function<void()> &gesture) {
  // Rows are spoken in step: the next begins only when both voices are silent. With lines of two
  // and three rows, the third row is spoken by one voice alone, and row 3 ends the loop.
  for (uint8 row = 0; !interrupted() && startRows(lines, row); ++row) {
    presentAnimationFrame();
    // The gesture belongs to the first row and runs to its end before the loop below takes over.
    if (row == 0 && gesture) gesture();
    for (TimedPresentationLoop loop(*this); (voice().active() || _zuzVoice.active()) && loop.beginFrame();) {
      const uint32 ms = loop.finishFrame();
      voice().advance(ms);
      _zuzVoice.advance(ms);
      advanceFigures(ms);
      advanceClock(ms);
      presentAnimationFrame();
    }
    endRows();
  }
}

void Scene9090::sayTurned(Line line, const std::function<void()> &gesture) {
  turn(_quill, kQuillTurns);
  say({line}, gesture);
  turn(_quill, kQuillTurnsBack);
}

// False when none of the lines has such a row.
bool Scene9090::startRows(std::initializer_list<Line> lines, uint8 row) {
  bool started = false;
  for (const auto &[speaker, variant] : lines) {
    const SceneSpeechCue cue = text().stageCue(kTalkText, variant);
    if (!cue.valid() || row >= cue.lines()) continue;
    // Quill and Duz share one voice, so a pair of lines must include Zuz; a second line for the
    // shared voice would take it over from the first.
    if (speaker != kZuz) _speaker = speaker;
    startRow(speaker == kZuz ? _zuzVoice : voice(), cue, row, kStyles[speaker]);
    started = true;
  }
  return started;
}

void Scene9090::endRows() {
  voice().stop();
  _zuzVoice.stop();
  // The voices may have been cut off in the middle of a word, so the mouths are closed here and
  // one more frame shows it.
  for (TalkingFigure *figure : {&_quill, &_duz, &_zuzHead}) figure->rest();
  if (!interrupted()) presentAnimationFrame();
}

void Scene9090::stopAudio() {
  PresentationScene::stopAudio();
  // This voice is a member of this scene, so it is stopped here beside the base class's own.
  _zuzVoice.stop();
}

// ---- Moving

void Scene9090::turn(TalkingFigure &figure, const Turning &turn) {
  playAnimationFrames([&](uint8 pose) { figure.pose = pose; }, AnimationFrameRange(turn.first, turn.last, kPoseMillis));
  // The whole figure is replaced, so the last pose also becomes the one it rests in and talks
  // from.
  figure = {turn.rest};
}

void Scene9090::turnZuz(Facing facing) {
  if (interrupted()) return;
  _zuz.facing = facing;
  _zuz.cel = kZuzTurnCels[facing];
  presentAnimationFrame();
  // The turning cel is shown for one presented frame; the reset is seen at the next drawing.
  _zuz.cel = 0;
}

void Scene9090::advanceFigures(uint32 ms) {
  Common::RandomSource &random = randomSource();
  // Zuz's head keeps its own pace of 150 ms and is handled before the early returns below, so she
  // moves while Quill speaks.
  if (_zuzTicks.consumeFrames(ms) > 0) talks(kZuz) ? _zuzHead.talk(random) : _zuzHead.listen(random);
  if (_poseTicks.consumeFrames(ms) == 0) return;

  if (talks(kQuill)) return _quill.talk(random);  // Duz keeps still meanwhile
  // Quill listens only when facing forward. Turned but silent, he holds his pose.
  if (_quill.resting == kQuillForward) _quill.listen(random);
  talks(kDuz) ? _duz.talk(random) : _duz.listen(random);
}

void Scene9090::advanceClock(uint32 ms) {
  // Each elapsed second gets its own tick, so the clock does not fall behind after a long frame.
  for (unsigned ticks = _seconds.consumeFrames(ms); ticks > 0; --ticks) {
    _clock.tick();
    sound(kTickChannel).playSample(kTickSample);
  }
}

bool Scene9090::waitForAnimationFrame(uint32 ms, bool skippable) {
  // A wait that is cut short does not move the clock.
  if (delay(ms, skippable)) return true;
  advanceClock(ms);
  return false;
}

void Scene9090::presentAnimationFrame() {
  drawOffice();
  presentFrame();
}

void Scene9090::drawOffice() {
  restorePicture();
  drawBlocks(kUnderFigures);
  restore(kDuzSprite, _duz.pose);
  draw(kQuillSprite, _quill.pose);
  // Her separate head is drawn while she talks or until it is back in its resting pose; otherwise
  // she is drawn without one.
  _zuz.head = talks(kZuz) || _zuzHead.pose != _zuzHead.resting ? _zuzHead.pose : ActorFigure::kNoHead;
  _zuzSprites.draw(picture().paintIn(_zuzSprites.bounds(_zuz)), _zuz, _shadows);
  draw(kDuzSprite, _duz.pose);
  drawBlocks(kOverFigures);
  _clock.draw(*this, kHourHandChunk);
}

}  // namespace

std::unique_ptr<GameScene> createScene9090(KestravelEngine &engine) { return std::make_unique<Scene9090>(engine); }

}  // namespace Kestravel
