// Gina's room, where everything plays by itself: a visit, her confession after the seance, and the nightmare that
// leads to her recording.
#include "velmora/chapter6/finale_story.h"
#include "velmora/scene/figure.h"
#include "velmora/scene/room_scene.h"

namespace Kestravel::Velmora {
namespace {

// clang-format off
enum Cue : uint16 {
    kVisit = 40, kConfession = 41, kAfterConfession = 42, kRecording = 43, kNightmare = 44,
    kGinaOnVisit = 50, kGinaConfessing = 51, kGinaOnRecording = 53, kGinaDreaming = 54,
};
constexpr Speaker kGina = kPartner, kDreamVoice = kSecondPartner;
constexpr unsigned kVoicesChannel = 1;
// The idle frames end right before the first talking frame, which lets visitGina() run the idle
// out and go over into talking without a jump.
constexpr uint8 kGinaIdles = 0, kGinaIdleEnd = 60, kGinaTalks = 61;  // frames
constexpr Clip kLoop{4, 30}, kFlicker{5, 30}, kComingIn{6, 18}, kGinaClip{7, 74}, kFirstDreamFigure{15, 56},
               kSecondDreamFigure{16, 56}, kRecordingClip{17, 53};  // chunk, frames
constexpr Common::Point kDoor{1023, 450}, kByGina{462, 505};
constexpr FigureState kGinaIdle[] = {{kGinaIdles, kGinaIdleEnd, {{0, 1}}}};
const Ambience kNightmareMusic{.mode = Ambience::kLoop, .cue = 25, .volume = 255, .restart = true};

constexpr uint8 kGinasFace = kFirstPortrait, kPlayersFace = kSecondPortrait;
constexpr FilmRow she(uint8 line) { return film::speakOnStill(kGinaConfessing, line, kGinasFace); }
// Her line is heard while the picture stays on the listener, whose mouth is kept closed.
// heUnseen() does the same the other way round.
constexpr FilmRow sheUnseen(uint8 line) {
  return film::speakOnStill(kGinaConfessing, line, kPlayersFace, kMouthClosed);
}
constexpr FilmRow he(uint8 line) { return film::speakOnStill(kConfession, line, kPlayersFace); }
constexpr FilmRow heUnseen(uint8 line) { return film::speakOnStill(kConfession, line, kGinasFace, kMouthClosed); }

const Film kAfterSeanceFilm{.letter = 'H', .rows = {film::load(5), film::play(0, 163)}};

const Film kConfessionFilm{.letter = 'H', .rows = {
    film::load(8), film::still(0).firstOnly(),
    she(4), he(4), she(5), he(5), she(6), heUnseen(6), she(7),
    film::music(33), film::play(24, 24).firstOnly(),
    film::lines(kGinaConfessing, 8), film::play(25, 261).cut2(0, 237),
    film::loopMusic(34), film::waitLines(kThirdPortrait),
    film::effect(57, 26), film::play(282, 289).cut2(238, 244),
    film::lines(kGinaConfessing, 9), film::play(290, 1101).cut2(245, 1057),
    film::waitLines(kPlayersFace, kMouthClosed),
    film::loopMusic(16),
    he(9), sheUnseen(10), she(11), sheUnseen(12),
    he(12), she(13), he(13), she(14), he(14), she(15), he(15), she(16),
    he(16), she(17), he(17), she(18), he(18), she(19), he(19), she(20),
    he(20), sheUnseen(21),
}};

// Effects are kept because update() goes on starting voices while this film runs. The last row
// brings back cue 16, the room's usual music, in place of the nightmare's.
const Film kNightmareFilm{.letter = 'H', .rows = {
    film::load(6), film::music(26), film::lines(kNightmare, 2, 6), film::play(0, 163), film::waitLines(),
    film::loopMusic(16),
}, .keepEffects = true};
// clang-format on

struct Scene8420 final : VelmoraRoomScene {
  using VelmoraRoomScene::VelmoraRoomScene;

  // clang-format off
  static VelmoraRoom describe() {
    // There are no hotspots, floor clicks or saves, as the entry sequences do all the walking. The
    // two height rules meet near x 689: 521.58 less 0.263 times 689 is about 340, the fixed height
    // used beyond. At x 462, beside Gina, the first rule gives 400.
    return {
      .number = 8420,
      .entry = kDoor,
      .entrances = {{.as = Place::kGinasRoom, .from = kDoor, .to = {851, 480}, .facing = kDownLeft}},
      .lights = {{100, 100, 100}, {50, 50, 50}, {60, 60, 60}, {80, 80, 80}, {70, 70, 70}},
      .heights = {{.base = 521.57892f, .where = {.maxX = 689}, .perX = -0.26315790f}, {.base = 340}},
      .depth = {599},
      .floorClicks = false,
      .saves = false,
      .clips = {kLoop, kFlicker, kComingIn, kGinaClip, kFirstDreamFigure, kSecondDreamFigure, kRecordingClip},
      .ambience = {.mode = Ambience::kLoop, .cue = 16, .volume = 255, .restart = true},
    };
  }
  // clang-format on

  void runCustomEntrySequence() override {
    // Each of the three sequences ends by calling goOut(), so the room never waits for the player
    // to leave. An ordinary entry falls to the default.
    switch (enteredAs()) {
    case Place::kGinasRoomFromSeance: return hearConfession();
    case Place::kGinasRoomForNightmare: return watchNightmare();
    default: return visitGina();
    }
  }

  void visitGina() {
    // Chosen before tellNews() sets the flag and copied into the queued steps, so that both
    // speakers use the same greeting line, 0 on the first visit and 11 later.
    const uint8 greeting = finale.ginaFirstTalkDone ? 11 : 0;
    then([this, greeting] { say(kVisit, greeting); });
    // Runs the current idle on to its last frame before the talking pose, and waitFor() holds her
    // answer back until that is done.
    then([this] { _gina.move(_gina.position(), kGinaIdleEnd, kGinaTalks); });
    waitFor(_gina);
    then([this, greeting] { say(kGinaOnVisit, greeting, kGina); });
    then([this] { goToGina(); });
    then([this] {
      tellNews();
      questionGina();
    });
  }

  void tellNews() {
    if (!std::exchange(finale.ginaFirstTalkDone, 1)) {
      exchange(kVisit, {1, 8});
      say(kVisit, finale.mediumTestAsked ? 10 : 9);
      say(kGinaOnVisit, 10, kGina);
    } else if (finale.mediumTestAsked) {
      const uint8 line = std::exchange(finale.ginaTestTalkDone, 1) ? 13 : 12;
      say(kGinaOnVisit, line, kGina);
      say(kVisit, line);
    }
  }

  void questionGina() {
    // Each page is 10 plus the .next of the choice that leads to it: .next = 1 opens page 11 and
    // .next = 2 opens page 12. Renumbering a page means changing both.
    constexpr uint8 kDuringTests = 10, kBeforeTests = 11, kAfterTests = 12;
    const bool proven = mediumProven(finale);
    // clang-format off
    startConversation(kVisit, kGinaOnVisit, {
      {.line = 14, .answer = 15, .once = true},
      {.line = 17, .answer = 17, .move = Move::kDeeper, .offered = !proven && finale.mediumTestAsked},
      {.line = 18, .answer = 18, .move = Move::kDeeper, .next = 1, .offered = !proven && !finale.mediumTestAsked},
      {.line = 21, .answer = 21, .move = Move::kDeeper, .next = 2, .offered = proven},
      {.page = kDuringTests, .line = 19, .answer = 19, .once = true, .move = Move::kEnd},
      {.page = kBeforeTests, .line = 20, .answer = 20, .once = true, .move = Move::kEnd,
       .effect = [this] { afterConversation([this] { goOut(Place::kDoritasHouseFromGina); }); }},
      {.page = kAfterTests, .line = 20, .answer = 20, .once = true, .move = Move::kEnd},
    });
    // clang-format on
    afterConversation([this] { goOut(Place::kFinaleDidirsPlaceFromHouse); });
  }

  void hearConfession() {
    // The actor stays hidden while the kComingIn clip shows the arrival, and is shown and placed
    // at the spot in the step right after it.
    setActorShown(false);
    _gina.pose(kGinaTalks);
    playFilm(kAfterSeanceFilm);
    then([this] { play(kComingIn); });
    then([this] {
      setActorShown(true);
      placeActor({690, 475}, kDown);
      say(kConfession, 0);
    });
    then([this] {
      face(kDownLeft);
      exchange(kConfession, 1);
    });
    then([this] { goToGina(); });
    then([this] { exchange(kConfession, {2, 3}); });
    then([this] { playFilm(kConfessionFilm); });
    then([this] { exchange(kAfterConfession, {0, 8}); });
    then([this] { goOut(Place::kFinaleDidirsPlaceFromHouse); });
  }

  void watchNightmare() {
    // Keeps Gina's own clip from being drawn while the two dream figures are on screen.
    _dreaming = true;
    setActorShown(false);
    _gina.pose(kGinaTalks);
    play(kSecondDreamFigure, {{0, 36}}).over(kFirstDreamFigure, {{0, 36}});
    then([this] {
      // Both figures stop at frame 37 for the dialogue. The second one then resumes at 43, past
      // the frames from 37 on that its lips use, while the first goes on from 37 itself.
      hold(kSecondDreamFigure, 37).lips(kMouths, kDreamVoice).over(kFirstDreamFigure, {{37}});
      say(kNightmare, 0, kDreamVoice);
      say(kGinaDreaming, 0, kGina);
      say(kNightmare, 1, kDreamVoice);
    });
    then([this] {
      // From this step update() keeps the voices going, through the rest of the figures' movement
      // and the film, until wakeGina() ends them.
      _voices = true;
      play(kFirstDreamFigure, {{37, 54}}).under(kSecondDreamFigure, {{43, 55}});
    });
    then([this] { playFilm(kNightmareFilm); });
    then([this] { wakeGina(); });
    then([this] { recordGina(); });
  }

  void wakeGina() {
    // The flag must be down before the channel is stopped, or update() would find the channel
    // silent and start another voice.
    _dreaming = _voices = false;
    _audio.stopEffect(kVoicesChannel);
    setActorShown(true);
    placeActor(kByGina, kDownLeft);
    exchange(kRecording, {0, 1});
    monologue(kRecording, {2, 3});
    say(kGinaOnRecording, 2, kGina);
    say(kRecording, 4);
    exchange(kRecording, 3);
    askGina(5, 4);
    askGina(6, 5);
    say(kRecording, 7);
  }

  // The recording clip plays to frame 22, holds there for Gina's line, and resumes at 28 up to its
  // last frame, 52.
  void recordGina() {
    walkTo({462, 527}, kUpLeft, Walk::kStraight);
    then([this] { play(kRecordingClip, {{0, 22}}); });
    then([this] {
      hold(kRecordingClip, 22);
      say(kGinaOnRecording, 5, kGina);
    });
    then([this] { play(kRecordingClip, {{28, 52}}); });
    then([this] {
      // Set once the clip has played through, and added to the recordings already made.
      finale.recordings |= kGinaRecorded;
      goToGina();
    });
    then([this] {
      // Her answers run two behind the questions here: 8 gets 6, 9 gets 7 and 10 gets 8.
      for (const uint8 line : {8, 9, 10}) askGina(line, line - 2);
    });
    then([this] { goOut(Place::kFinaleDidirsPlaceFromHouse); });
  }

  void askGina(uint8 line, uint8 answer) {
    say(kRecording, line);
    say(kGinaOnRecording, answer, kGina);
  }

  void goToGina() { walkTo(kByGina, kDownLeft, Walk::kStraight); }

  void goOut(Place::Id place) {
    // Puts her back into the idle pose, since all three sequences leave her in the talking one.
    _gina.pose(kGinaIdles);
    walkTo(kDoor, kDownRight, Walk::kStraight);
    leaveRoom(place);
  }

  // The voices go on during the film.
  void update(uint32 now, int scroll, bool inventoryOpen) override {
    VelmoraRoomScene::update(now, scroll, inventoryOpen);
    // One voice at a time: the next is chosen only when the channel has fallen silent.
    if (!_voices || _audio.effectPlaying(kVoicesChannel)) return;
    for (const uint8 last = _voice; _voice == last;) _voice = 1 + random(2);
    _audio.playBackgroundSpeech(_texts.stageCue(kGinaDreaming, _voice).voiceSample, kVoicesChannel);
  }
  const Ambience &ambience() const override {
    return enteredAs() == Place::kGinasRoomForNightmare ? kNightmareMusic : descriptor().ambience;
  }
  void prepareCustomGameplayLoop() override { _flicker = random(kFlicker.frames - 1); }
  void advanceCustomGameplayLoop(uint32) override {
    for (unsigned steps = _clock.steps(now()); steps > 0; --steps) {
      const int jump = 1 + random(4);
      // The light jumps at random but stays within the clip: from frame 28, a jump of 4 upwards is
      // held at 29.
      _flicker = std::clamp(_flicker + (_random.getRandomBit() ? jump : -jump), 0, kFlicker.frames - 1);
    }
    _gina.update(now(), _random, [this](unsigned frame) {
      // Frame 53 lies in the idle range, so this sound belongs to her idle movement and not to her
      // talking.
      if (frame == 53) playSound(56, 102, VelmoraAudio::kFigureChannel);
    });
  }
  void drawCustomComposite(DrawTarget surface, bool front) override {
    if (!front) return;
    // Drawn in this order, the flicker and the loop lie over Gina. Both go on during the dream,
    // when she is left out.
    if (!_dreaming) drawClip(surface, kGinaClip, _gina.frame(mouthOf(kGina)));
    drawClip(surface, kFlicker, _flicker);
    drawLoop(surface, kLoop);
  }

  Figure _gina{kGinaIdle};
  StepClock _clock;
  int _flicker = 0;
  uint8 _voice = 0;
  // Two flags, because the voices start later than the dream does, after its first dialogue.
  bool _dreaming = false, _voices = false;
};

}  // namespace

extern const VelmoraRoomEntry kVelmoraRoom8420{
    Scene8420::describe(), &createVelmoraRoom<Scene8420>, {Place::kGinasRoomFromSeance, Place::kGinasRoomForNightmare}};

}  // namespace Kestravel::Velmora
