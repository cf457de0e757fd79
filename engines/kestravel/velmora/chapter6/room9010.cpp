// The farewell: two pans over a wide picture, a film after each, then the credits.
#include "resources/chunk_archive.h"
#include "velmora/film/sequence.h"
#include "velmora/media/animation.h"
#include "velmora/media/pictures.h"
#include "velmora/presentation/credits.h"
#include "velmora/presentation/presentation_scene.h"

namespace Kestravel::Velmora {
namespace {

// clang-format off
constexpr Clip kFigures{1, 136};
constexpr uint16 kNearLayerChunk = 2;

const VelmoraRoom kRoom{.number = 9010, .size = {2048, 900}, .clips = {kFigures}, .mask = 0};

// The music drops to 76 before the first spoken line and returns to 255 only with the last one, so
// a line added later would have to come before that row or accept full volume.
const Film kFarewellFilm{.letter = 'I', .rows = {
    film::load(3), film::play(0, 99),
    film::loopEffect(12, 115, 1), film::play(100, 133), film::musicVolume(76),
    film::speak(1, 0), film::speak(1, 1), film::speak(1, 2), film::speak(1, 3),
    film::effect(13, 128), film::stopEffect(2), film::play(134, 199),
    film::loopEffect(12, 115, 1), film::play(200, 220),
    film::speak(1, 4), film::speak(1, 5), film::speak(1, 6), film::speak(1, 7),
    film::effect(14, 153), film::stopEffect(2), film::play(221, 342),
    film::lines(1, 10), film::play(343, 517),
    film::loopEffect(12, 115, 1), film::play(518, 593), film::waitLines(),
    film::speakOnStill(1, 11, 1), film::speakOnStill(1, 12, 3),
    film::play(606, 649).cut2(594, 637),
    film::speakOnStill(1, 13, 3), film::speakOnStill(1, 14, 1), film::speakOnStill(1, 15, 1, kMouthClosed),
    film::speakOnStill(1, 16, 1), film::speakOnStill(1, 17, 3), film::speak(1, 18, 5).still2(638),
    film::effect(15, 153), film::stopEffect(2), film::play(674, 772).cut2(639, 735),
    film::lines(1, 19), film::musicVolume(255), film::play(773, 875).cut2(736, 839), film::waitLines(),
}, .keepEffects = true};

const Film kClosingFilm{.letter = 'I', .rows = {
    film::load(4), film::music(27), film::effect(62, 204), film::play(0, 3069).cut2(0, 3068),
}};
// clang-format on

constexpr uint32 kFadeInTime = 1000, kArrivalTime = 3040, kPanAwayTime = 18520, kFadeOutTime = 2000;
// A limit for kMusicEnds, so that the scene still ends if the music goes on playing.
constexpr uint32 kLongestMusicWait = 20000;

// The steps run in the order of the enum. enter() starts what a step needs, advance() asks
// stepIsOver() and moves on by one, and view(), figuresFrame() and draw() derive the picture from
// the current step and its time alone.
struct Scene9010 final : VelmoraPresentationScene {
  using VelmoraPresentationScene::VelmoraPresentationScene;

  // The order matters beyond the sequence itself: draw() treats everything after kCredits as an
  // empty screen.
  enum Step : unsigned { kPanIn, kArrival, kFarewell, kPanAway, kClosing, kCredits, kMusicEnds, kOver };

  Common::U32String subtitle() const override { return _film.subtitle(); }
  void skipSpeech() override { _film.skipSpeech(); }
  void skipVideo() override {
    // Updates the film at once after the skip instead of waiting for the next advance(). Going to
    // kOver passes over the credits too, and entering it stops the effects and sets the next room.
    _film.skip();
    _film.update(now());
    _audio.stopMusic();
    go(kOver);
  }

  bool prepare() override {
    ChunkArchive archive;
    Common::Array<uint8> nearLayer;
    // Any part that fails to load makes the whole preparation fail, so the steps can rely on the
    // picture, figures, texts and credits.
    if (!archive.open("RESOURCE.I01") || !archive.readVariableChunk(kNearLayerChunk, nearLayer)) return false;
    _nearLayer.load(std::move(nearLayer));
    _picture = loadVelmoraPicture(archive, 0, kRoom.size);
    return _picture && _figures.load(archive, kFigures.chunk, kFigures.frames) &&
           _texts.loadStage(kTextArchive, "Velmora Dudoduro farewell", 801) && _credits.load();
  }

  void enter(unsigned step) override {
    // The second pan and the wait for the music need nothing started; their view and their end
    // follow from the step time.
    switch (step) {
    case kPanIn:
      _audio.playMusic(32, true);
      _audio.setMusicVolume(255);
      _audio.playMusicEffect(35, 255, 2, true);
      break;
    case kArrival: _audio.playEffect(11, 255, 0); break;
    case kFarewell: _film.start(kFarewellFilm, _texts, now()); break;
    case kClosing: _film.start(kClosingFilm, _texts, now()); break;
    case kCredits: _credits.start(now()); break;
    case kOver:
      _audio.stopEffect();
      _transition.room = Place::kEpilogue;
      break;
    }
  }

  void advance() override {
    _film.update(now());
    if (step() == kCredits) _credits.update(now());
    if (stepIsOver()) go(step() + 1);
  }

  bool stepIsOver() const {
    switch (step()) {
    // Ends on the position and not on a time, so the pan's speed can change without a second
    // number to adjust.
    case kPanIn: return view().x == 0;
    case kArrival: return stepTime() >= kArrivalTime;
    case kFarewell:
    case kClosing: return !_film.active();
    case kPanAway: return stepTime() >= kPanAwayTime;
    case kCredits: return _credits.finished();
    case kMusicEnds: return !_audio.musicPlaying() || stepTime() >= kLongestMusicWait;
    default: return false;
    }
  }

  Common::Point view() const {
    // After the fade-in, 192 ticks of 4 pixels cover the 768 exactly. At 40 ms each the pan takes
    // 7.68 seconds.
    if (step() == kPanIn) return {768 - 4 * ticks(40, 192, kFadeInTime), 300};
    // Up to 256 ticks move the view to x 1024 and y 44. With the delay that takes 3280 + 256 * 40
    // = 13520 ms, which leaves 5 seconds of the step at rest, the last 2 of them fading.
    const int panned = step() == kPanAway ? ticks(40, 256, 3280) : 0;
    return {4 * panned, 300 - panned};
  }

  unsigned figuresFrame() const {
    // Frame 12 is reached after 2000 + 12 * 80 = 2960 ms, one tick before the step ends at 3040.
    // The second pan runs from frame 60 to 135, the last of the clip.
    if (step() == kArrival) return ticks(80, 12, 2000);
    return step() == kPanAway ? 60 + ticks(80, 75) : 0;
  }

  void draw(DrawTarget screen) override {
    // A running film covers the whole screen, so the wide picture is drawn only when none is
    // active.
    if (_film.active()) return _film.draw(screen);
    if (step() == kCredits) return _credits.draw(screen);
    if (step() > kCredits) return;

    const auto [x, y] = view();
    const DrawTarget viewport = screen.getSubArea(kVelmoraViewport);
    drawVelmoraPicture(viewport, _picture, {-x, -y});
    _figures.draw(viewport, figuresFrame(), {-x, -y});
    // The near layer moves faster than the picture, which gives depth. As x goes from 0 to 1024 it
    // shifts from 1532 to 252, a quarter more than the picture, and vertically it moves twice as
    // far.
    _nearLayer.draw(viewport, {(6128 - x) / 4 - x, 2 * (150 - y)});
    if (step() == kPanIn) dimVelmoraViewport(viewport, stepTime(), kFadeInTime);
    // Passes the time left, so the picture darkens over the last 2 seconds.
    if (step() == kPanAway) dimVelmoraViewport(viewport, kPanAwayTime - stepTime(), kFadeOutTime);
  }

  VelmoraPicture _picture;
  VelmoraAnimation _figures;
  VelmoraPatch _nearLayer;
  VelmoraSequence _film{_audio};
  VelmoraCredits _credits;
};

}  // namespace

extern const VelmoraRoomEntry kVelmoraRoom9010{kRoom, &createVelmoraRoom<Scene9010>, {}};

}  // namespace Kestravel::Velmora
