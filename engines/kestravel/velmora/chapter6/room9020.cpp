// The ending. Three narrations and two films in turn, then the farewell.
#include "host/common/log.h"
#include "velmora/film/sequence.h"
#include "velmora/presentation/opening.h"
#include "velmora/presentation/presentation_scene.h"

namespace Kestravel::Velmora {
namespace {

// Plays the ending as five steps that alternate between a spoken narration and a film, then hands
// over to the next room. narrating() tells which of the two players is in charge, and subtitles,
// speech skipping, updates and the test for a step's end all follow it. enter() starts the player
// for a step, and advance() moves on when that player has finished. Entering kOver, by playing
// through or by skipping, sets the next place.
const VelmoraRoom kRoom{.number = 9020};

// clang-format off
const Film kFirstFilm{.letter = 'I', .rows = {
    film::load(1), film::music(28), film::effect(58), film::play(0, 2399), film::waitEffect(5000),
}};

const Film kGangstersFilm{.letter = 'I', .rows = {
    film::load(2), film::loopMusic(34),
    film::play(0, 67),
    film::speak(1, 0, 1), film::speak(1, 1, 5), film::speak(1, 2, 1), film::speak(1, 3, 5),
    film::speak(1, 4, 1), film::speak(1, 5, 7), film::speak(1, 6, 3), film::speak(1, 7, 1),
    film::effect(59),
    film::play(115, 218).cut2(68, 170), film::speak(1, 8, 9),
    film::effect(60),
    film::play(230, 352).cut2(171, 292), film::wait(2000), film::speak(1, 9),
    film::play(353, 385).cut2(293, 325), film::speak(1, 10, 11),
    film::effect(61),
    film::play(398, 445).cut2(326, 372), film::lines(1, 11),
    film::play(446, 572).cut2(373, 499), film::lines(1, 12),
    film::play(573, 747).cut2(500, 675), film::waitLines(), film::speak(1, 13, 13),
    film::play(760, 780).cut2(676, 696), film::speak(1, 14, 15),
    film::play(793, 829).cut2(697, 733),
}};
// clang-format on

struct Scene9020 final : VelmoraPresentationScene {
  using VelmoraPresentationScene::VelmoraPresentationScene;

  enum Step : unsigned { kFirstNarration, kFilm, kSecondNarration, kGangsters, kLastNarration, kOver };

  Common::U32String subtitle() const override { return narrating() ? _narration.subtitle() : _film.subtitle(); }
  Sight sight() const override { return narrating() ? Sight::kNothing : Sight::kOtherPicture; }
  void skipSpeech() override { narrating() ? _narration.skipSpeech(now()) : _film.skipSpeech(); }
  void skipVideo() override {
    // Both players are skipped whichever is running, so neither goes on after the jump to kOver.
    _film.skip();
    _film.update(now());
    _narration.skip(now());
    go(kOver);
  }
  void draw(DrawTarget screen) override { _film.draw(screen); }

  bool prepare() override {
    // Only the first narration is loaded ahead, so entering the first step just has to start it.
    // narrate() loads the other two into the same object as their steps come up.
    return _texts.loadStage(kTextArchive, "Velmora ending", 802) && _narration.loadEndingNarration(7);
  }

  void enter(unsigned step) override {
    switch (step) {
    case kFirstNarration: _narration.start(now()); break;
    case kFilm: _film.start(kFirstFilm, _texts, now()); break;
    case kSecondNarration: narrate(8); break;
    case kGangsters: _film.start(kGangstersFilm, _texts, now()); break;
    case kLastNarration: narrate(9); break;
    case kOver: _transition.room = Place::kCredits; break;
    }
  }

  void advance() override {
    // At kOver no film is active, so without this return the test below would step past the end.
    if (step() == kOver) return;
    narrating() ? _narration.update(now()) : _film.update(now());
    if (narrating() ? _narration.finished() : !_film.active()) go(step() + 1);
  }

  bool narrating() const { return step() == kFirstNarration || step() == kSecondNarration || step() == kLastNarration; }
  void narrate(uint8 number) {
    // prepare() can report a failed load by returning false, but here the scene is already
    // running, so the failure goes to error().
    if (!_narration.loadEndingNarration(number)) error("Cannot load Velmora ending narration %u", number);
    _narration.start(now());
  }

  VelmoraOpening _narration{_audio};
  VelmoraSequence _film{_audio};
};

}  // namespace

extern const VelmoraRoomEntry kVelmoraRoom9020{kRoom, &createVelmoraRoom<Scene9020>, {}};

}  // namespace Kestravel::Velmora
