// The night of a revival: storm, machines and the table under current. After the second, the creature's awakening.
#include <algorithm>
#include <climits>

#include "chapter3/forest.h"
#include "chapter3/storm_effects.h"
#include "scene/presentation/presentation_scene.h"

namespace Kestravel {
namespace {

// A short paletteBytes leaves the remaining colours black, since prepare clears the whole palette
// first. With 744 bytes the first 248 colours are loaded, with 360 the first 120.
struct Backdrop {
  std::optional<uint8> picture;  // none: black
  uint8 palette;
  uint16 paletteBytes = kPaletteBytes;
};

// A strip that waits on its first position until `start`, and then repeats or stays on its last.
struct SpriteTrack {
  StripSprite strip;
  uint8 start = 0;
  bool holdsLast = false;

  // The length is that of the map if there is one, and must not be 0. For 32 frames with start 30
  // and holdsLast, times 0 to 30 give position 0, time 61 gives 31, and later times stay there.
  // Without holdsLast, 10 frames from 0 on give position 5 at time 85.
  uint8 positionAt(unsigned time) const {
    const unsigned length = strip.map.empty() ? strip.frames : strip.map.size(), step = time < start ? 0 : time - start;
    return holdsLast ? std::min(step, length - 1) : step % length;
  }
};

struct Scene3110 final : PresentationScene {
  explicit Scene3110(KestravelEngine &engine) : PresentationScene(engine, "scene 3110") {}

  bool play() override;
  void playStorm();
  void playAwakening();

  bool prepare(const Backdrop &backdrop, std::initializer_list<uint8> strips);
  void playTracks(const Backdrop &backdrop, std::span<const SpriteTrack> tracks, const AnimationFrameRange &range);

  bool goOutside();
  bool showSky(uint8 bolt);
  void letLightningStrike();
  void letStormReturn();

  void hearMachines();
  void showMachines();
  void drawMachines(const StormMachinery &machinery, std::optional<uint8> sparks);

  // Counts the ticks shown since goOutside, in milliseconds, and so sets the pace of the clouds.
  uint32 _skyMillis = 0;
  Common::Array<uint8> _nightPalette;  // as the lightning has left it, if it was watched to its end
};

// Looping background sounds use the first two channels. Thunder and current share the third.
enum : uint8 { kBedChannel, kSecondChannel, kEffectChannel };
constexpr uint8 kThunderSound = 13, kCurrentSound = 21;
constexpr uint32 kSkyTickMillis = 40;

constexpr Backdrop kOutside = {0, 1, 744}, kTable = {4, 5}, kMachines = {10, 11}, kDarkness = {{}, 25},
                   kCloseUp = {27, 28}, kFirstStir = {22, 23}, kSecondStir = {19, 20, 360};

constexpr StripSprite kClouds(2, 8), kBolt(3, 5);
// The last of the bolt's five frames. showSky draws the bolt strip at every tick, so a sky without
// lightning needs a frame too.
constexpr uint8 kNoBolt = 4;

// With its 47 entries and a start of 30, the first pass ends at position 76. The track doesn't
// hold its last, so it begins again at 77 and is cut off when the 110 positions are over.
constexpr uint8 kDarknessFrames[] = {0, 1, 2, 3, 2, 1, 2, 3, 2, 1, 2, 3, 2, 1, 2, 3, 2, 1, 2, 3, 2, 1, 2, 3,
                                     2, 1, 2, 3, 2, 1, 2, 3, 2, 1, 2, 3, 2, 1, 2, 3, 2, 1, 2, 3, 2, 1, 0};
constexpr uint8 kCloseUpFrames[] = {0, 1, 2, 1, 0};
// Started at 30, the 14 entries reach frame 7 at position 43, where the track holds until the step
// ends at 79.
constexpr uint8 kFirstStirFrames[] = {0, 1, 2, 3, 4, 5, 4, 3, 2, 3, 4, 5, 6, 7};
constexpr uint8 kSecondStirFrames[] = {4, 4, 4, 3, 2, 1, 0, 0, 0, 0, 1, 2, 3, 4, 4, 4, 4,
                                       4, 4, 4, 4, 4, 4, 3, 2, 1, 0, 0, 0, 0, 0, 0, 0};

constexpr SpriteTrack kChargedTableTracks[] = {{{6, 32}, 30, true}, {{7, 10}}, {{8, 10}}};
constexpr SpriteTrack kLastTableTracks[] = {{{9, 32}, 0, true}, {{7, 10}}, {{8, 10}}};
constexpr SpriteTrack kDarknessTracks[] = {{{26, 4, kDarknessFrames}, 30}};
constexpr SpriteTrack kCloseUpTracks[] = {{{29, 3, kCloseUpFrames}}};
constexpr SpriteTrack kFirstStirTracks[] = {{{24, 8, kFirstStirFrames}, 30, true}};
constexpr SpriteTrack kSecondStirTracks[] = {{{21, 5, kSecondStirFrames}, 30, true}};

AnimationFrameRange withThunder(unsigned positions, int first, int second) {
  return AnimationFrameRange(positions, 75)
      .soundAt(first, kThunderSound, 100, kEffectChannel)
      .soundAt(second, kThunderSound, 100, kEffectChannel);
}

// False only when the chunk table can't be loaded. The steps below report nothing: an interrupted
// one returns early, those after it find interrupted() set, and the scene still leaves for its
// next state.
bool Scene3110::play() {
  if (!resources().loadChunkTable("RESOURCE.C11")) return false;
  setSoundBank("RESOURCE.S03");
  GameplayState &state = engine().gameState();
  state.audioChapter = 3;
  state.activeCharacter = kOwnerDuz;

  if (state.mainFlowState != kStorm) {
    playAwakening();
    return leaveTo(kLaboratoryAfterAwakening);
  }
  playStorm();
  return leaveTo(kLaboratoryAfterStorm);
}

// The order matters. letLightningStrike leaves the palette that letStormReturn darkens further,
// and the second hearMachines is needed because going outside has taken over both background
// channels.
void Scene3110::playStorm() {
  letLightningStrike();

  hearMachines();
  showMachines();
  // The current starts at position 30, together with the first table track, whose 32 frames have
  // run out at 61, before the sound at 68.
  AnimationFrameRange charging(86, 75);
  charging.loopingSoundAt(30, kCurrentSound, 75, kEffectChannel).soundAt(68, 30, 100, kEffectChannel);
  playTracks(kTable, kChargedTableTracks, charging);

  letStormReturn();

  hearMachines();
  playTracks(kDarkness, kDarknessTracks, withThunder(110, 30, 80));
  playTracks(kCloseUp, kCloseUpTracks, withThunder(80, 30, 50));
  playTracks(kTable, kLastTableTracks,
             AnimationFrameRange(90, 75).loopingSoundAt(0, kCurrentSound, 75, kEffectChannel));
}

void Scene3110::playAwakening() {
  playTracks(kFirstStir, kFirstStirTracks, AnimationFrameRange(80, 75));
  playTracks(kSecondStir, kSecondStirTracks, AnimationFrameRange(80, 75));
}

// A chunk that cannot be read costs only the step that needs it.
bool Scene3110::prepare(const Backdrop &backdrop, std::initializer_list<uint8> strips) {
  if (interrupted()) return false;
  // Clearing first gives black for a backdrop without a picture and for the colours that a short
  // palette doesn't reach.
  savedFramebuffer().clear();
  std::ranges::fill(basePalette(), 0);
  if (backdrop.picture && !resources().loadFixedChunk(*backdrop.picture, savedFramebuffer().bytes())) return false;
  if (!resources().loadFixedChunk(backdrop.palette, basePalette().first(backdrop.paletteBytes))) return false;

  restorePicture();
  setPalette(basePalette());
  // Undoes the shifted view that showMachines leaves behind.
  setView({});
  // By now the picture is already up. A missing strip only tells the caller not to go on.
  return std::ranges::none_of(strips, [this](uint8 chunk) { return resources().fetchChunk(chunk).empty(); });
}

void Scene3110::playTracks(const Backdrop &backdrop, std::span<const SpriteTrack> tracks,
                           const AnimationFrameRange &range) {
  const auto missing = [this](const SpriteTrack &track) { return resources().fetchChunk(track.strip.chunk).empty(); };
  // The strips are tested here and not in prepare, which takes a list of chunk numbers and not
  // tracks.
  if (!prepare(backdrop, {}) || std::ranges::any_of(tracks, missing)) return;

  // Each position is drawn afresh over the bare picture, and later tracks cover earlier ones. A
  // uint8 is enough for the longest range, 110 positions.
  const auto show = [&](uint8 time) {
    restorePicture();
    for (const SpriteTrack &track : tracks) draw(track.strip, track.positionAt(time));
  };
  playAnimationFrames(show, range);
}

// ---- Outside, where time is counted in ticks and not by the clock

bool Scene3110::goOutside() {
  if (interrupted()) return false;
  sound(kSecondChannel).stop();
  sound(kBedChannel).playSampleLooping(15, 75);
  _skyMillis = 0;
  return prepare(kOutside, {kClouds.chunk, kBolt.chunk});
}

// For one tick. False when a key ends the step.
bool Scene3110::showSky(uint8 bolt) {
  _skyMillis += kSkyTickMillis;
  restorePicture();
  draw(kBolt, bolt);
  // A cloud frame lasts 125 ms, so with ticks of 40 ms the first three show frame 0 and the
  // fourth, at 160 ms, shows frame 1.
  draw(kClouds, _skyMillis / 125 % kClouds.frames);
  presentFrame();
  return !delay(kSkyTickMillis);
}

void Scene3110::letLightningStrike() {
  constexpr unsigned kBoltTick = 20, kNightfallTick = 30, kClosingTicks = 30, kBoltSteps = 40;
  if (!goOutside()) return;

  Nightfall nightfall(palette(), 11, false);
  for (unsigned tick = 1, lastTick = UINT_MAX; tick <= lastTick; ++tick) {
    // A bolt step lasts 60 ms but is sampled every 40. Tick 20 gives step 0, tick 21 step 1, ticks
    // 22 and 23 step 2. Step 40 ends with tick 80, and the sound stops at tick 82.
    const unsigned boltStep = tick < kBoltTick ? 0 : (tick - kBoltTick + 1) * kSkyTickMillis / 60;
    if (tick == kBoltTick) sound(kSecondChannel).playSampleLooping(12, 25);
    if (boltStep > kBoltSteps + 1) sound(kSecondChannel).stop();
    // The end is open until night has fallen. advance returns true just once, so later ticks can't
    // push lastTick further away.
    if (tick >= kNightfallTick && nightfall.advance(kSkyTickMillis, palette())) lastTick = tick + kClosingTicks;
    if (!showSky(boltStep >= 1 && boltStep <= kBoltSteps ? (boltStep - 1) % 4 : kNoBolt)) return;
  }
  _nightPalette.assign(palette().begin(), palette().end());
}

// It grows darker still, and then each of two claps of thunder lights the sky twice.
void Scene3110::letStormReturn() {
  constexpr unsigned kTicksToThunder = 30;
  if (!goOutside()) return;
  // goOutside has loaded the bright colours again, so the darkened ones are put back. The bright
  // ones remain in basePalette for the flashes.
  if (!_nightPalette.empty()) setPalette(_nightPalette);

  Nightfall nightfall(palette(), 6, true);
  for (bool over = false; !over;) {
    over = nightfall.advance(kSkyTickMillis, palette());
    if (!showSky(kNoBolt)) return;
  }

  _nightPalette.assign(palette().begin(), palette().end());
  // Ticks 30 to 59 belong to the first clap, 60 to 89 to the second, and tick 90 ends in the dark.
  // Within the first, the sky is lit at 30, 31, 34 and 35: two flashes of 80 ms, 80 ms apart.
  for (unsigned tick = 1; tick <= 3 * kTicksToThunder; ++tick) {
    const unsigned clap = tick / kTicksToThunder, since = tick % kTicksToThunder;
    const bool thunders = clap == 1 || clap == 2, flashes = since < 2 || since == 4 || since == 5;
    if (thunders && since == 0) sound(kEffectChannel).playSample(kThunderSound, 100);
    setPalette(thunders && flashes ? basePalette() : _nightPalette);
    if (!showSky(kNoBolt)) return;
  }
}

// ---- The machines

void Scene3110::hearMachines() {
  if (interrupted()) return;
  sound(kBedChannel).playSampleLooping(17, 75);
  sound(kSecondChannel).playSampleLooping(18, 75);
}

void Scene3110::showMachines() {
  if (!prepare(kMachines, {12, 13, 14, 15, 16, 17, 18})) return;
  // Has to follow prepare, which resets the view.
  setView({104, 0});
  StormMachinery machinery;
  drawMachines(machinery, {});
  if (!revealPicture(50)) return;

  // One second without sparks, then four with them. The machinery isn't restarted in between, so
  // its figures carry on from where they were.
  for (const bool sparks : {false, true}) {
    for (uint32 time = 0; time <= (sparks ? 4000 : 1000); time += StormMachinery::kTickMillis) {
      if (time > 0) machinery.tick(palette());
      // A spark frame lasts 100 ms and the ten repeat every second: at 1230 ms it is frame 2.
      drawMachines(machinery, sparks ? std::optional<uint8>(time / 100 % 10) : std::nullopt);
      presentFrame();
      if (delay(StormMachinery::kTickMillis)) return;
    }
  }
}

void Scene3110::drawMachines(const StormMachinery &machinery, std::optional<uint8> sparks) {
  Common::Array<std::pair<StripSprite, uint8>> parts = {
      {{18, 9}, 0},
      {{16, 10}, machinery.frame(StormMachinery::kLeftFigure)},
      {{17, 10}, machinery.frame(StormMachinery::kRightFigure)},
      {{14, 31}, machinery.frame(StormMachinery::kLeftArc)},
      {{15, 31}, machinery.frame(StormMachinery::kRightArc)},
  };
  if (sparks) parts.push_back({{13, 10}, *sparks});
  // All parts are restored before the first is drawn. In a single loop, restoring one could wipe
  // out a neighbour just drawn where they overlap.
  for (const auto &[strip, frame] : parts) restore(strip, frame);
  for (const auto &[strip, frame] : parts) draw(strip, frame);
}

}  // namespace

std::unique_ptr<GameScene> createScene3110(KestravelEngine &engine) { return std::make_unique<Scene3110>(engine); }

}  // namespace Kestravel
