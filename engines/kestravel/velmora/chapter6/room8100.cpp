// Dorita's house, where the finale begins. The medium passes three tests, prays with the player and holds a seance.
#include "velmora/chapter6/finale_story.h"
#include "velmora/scene/figure.h"
#include "velmora/scene/room_scene.h"

namespace Kestravel::Velmora {
namespace {

// The player's lines come from kAsks and Dorita's from kAnswers, and both use the same small
// numbers. A line number therefore means nothing without its cue.
enum Cue : uint16 { kSeanceLines = 20, kAsks = 80, kAnswers = 90 };
constexpr Speaker kDorita = kPartner;
// Playing the close-up from 0 to 15 ends here, and the mouth frames are counted up from the same
// frame.
constexpr uint8 kPraying = 15;  // a frame of the close-up
constexpr uint16 kPrayerPatch = 7;
constexpr Clip kDoritaClip{4, 110}, kTesting{5, 23}, kToPrayer{6, 21}, kCloseUp{8, 22};  // chunk, frames
constexpr Clip kToSeance{9, 26};
constexpr Common::Point kBeforeDorita{332, 470}, kWayOut{0, 599}, kWayToGina{0, 428};

// clang-format off
const FrameList kDoritaFrames{
    {0, 15}, times(5, {15}), {16, 26}, times(8, {15}),
    {28, 58}, times(10, {58}), {59, 69}, times(8, {58}),
    {71, 88}, {8, 15}, times(4, {15}),
    {14, 8}, {88, 97}, times(4, {97}), {98, 108}, times(8, {97}),
    {96, 88}, {8, 15},
};

// Positions. Each place of rest is followed by her talking frames and her gesture there.
enum DoritaPlace : uint8 { kAtHerPlace = 20, kLeading = 80, kAtPrayer = 150 };
// The numbers are positions in kDoritaFrames once its ranges are written out, not frames of the
// clip. {0, 15} fills positions 0 to 15 and the five repeats fill 16 to 20, so kAtHerPlace is the
// end of that pause. The gesture at 26 to 31 then shows frames 21 to 26. Inserting a frame in the
// list shifts every later position, here, in DoritaPlace and in the moveDorita calls. The first
// number of each inner pair is an index into this table: a gesture leads back to the rest before
// it.
constexpr FigureState kDoritaIdle[] = {
    {kAtHerPlace, kAtHerPlace, {{0, 14}, {1, 1}}}, {26, 31, {{0, 1}}},
    {kLeading, kLeading, {{2, 14}, {3, 1}}},       {86, 91, {{2, 1}}},
    {kAtPrayer, kAtPrayer, {{4, 14}, {5, 1}}},     {156, 161, {{4, 1}}},
};

// This row starts a line over moving pictures, so the row after it must supply them. spokenBy
// carries its own still instead.
constexpr FilmRow spoken(uint8 line) { return film::lines(kSeanceLines, line); }
constexpr FilmRow spokenBy(uint8 portrait, uint8 line) { return film::speakOnStill(kSeanceLines, line, portrait); }
// Both ranges of a row must be equally long: 345 to 583 and 0 to 238 each span 238 steps. The same
// holds for the other rows with cut2.
constexpr FilmRow kFirstLoop = film::play(345, 583, Run::kWhileSpeaking).cut2(0, 238, 4);
constexpr FilmRow kSecondLoop = film::play(589, 708, Run::kWhileSpeaking).cut2(0, 119, 5);
constexpr FilmRow kThirdLoop = film::play(1266, 1516, Run::kWhileSpeaking).cut2(0, 250, 7);
constexpr FilmRow kInterlude = film::play(1517, 1557).cut2(0, 40, 8);

// Each spoken row is followed either by a play that runs kWhileSpeaking or by one of fixed length
// with waitLines after it. Keep one of the two when changing a row, or the next line can begin
// before this one is over.
const Film kSeance{.letter = 'H', .rows = {
    film::load(4), film::loopMusic(30, 96), film::play(0, 9),
    spoken(0), film::play(10, 58), film::waitLines(),
    spokenBy(1, 1),
    spoken(2), film::play(1128, 1253, Run::kWhileSpeaking).cut2(0, 125, 6),
    spoken(3), film::play(59, 299, Run::kWhileSpeaking).cut2(0, 240, 3), film::play(300, 344).cut2(58, 102),
    spokenBy(1, 4),
    film::lines(21, 4), kFirstLoop,
    spoken(5), kSecondLoop,
    spokenBy(5, 6),
    spoken(7), kSecondLoop,
    film::music(31, 96), film::play(709, 749).cut2(103, 143),
    spoken(8), film::play(750, 1107).cut2(144, 501), film::waitLines(),
    film::loopMusic(30, 96), spokenBy(5, 9), spokenBy(3, 10), spokenBy(5, 11),
    spoken(12), kThirdLoop,
    spoken(13), kInterlude, film::waitLines(),
    spoken(14), kThirdLoop,
    spokenBy(5, 15), spokenBy(3, 16),
    spoken(17), kInterlude, film::waitLines(),
    spoken(18), kThirdLoop,
    spokenBy(5, 19), spokenBy(3, 20),
    spoken(21), kInterlude, film::waitLines(),
    spoken(22), kThirdLoop,
    spokenBy(5, 23), spokenBy(1, 24),
    spoken(25), kFirstLoop,
    spokenBy(1, 26),
    film::play(1558, 1615).cut2(502, 559),
}};
// clang-format on

// A test is asked for by `line`; Dorita speaks the next one in its film, and the one after that when it is over.
struct MediumTest {
  // The number serves three ends: it is the chunk the film loads, the count stored as passed, and
  // the value compared with kAllTests.
  uint8 number, line;
  // The film plays from 0 to this frame and rests on it while Dorita speaks.
  uint16 lastFrame;
};
// Each test takes three line numbers, so the first lines lie three apart: the second test uses 18,
// 19 and 20, and the third begins at 21.
constexpr MediumTest kFirstTest{1, 15, 32}, kSecondTest{2, 18, 55}, kThirdTest{3, 21, 40};

Film filmOf(const MediumTest &test) {
  return {.letter = 'H',
          .rows = {film::load(test.number), film::play(0, test.lastFrame), film::still(test.lastFrame),
                   film::lines(kAnswers, test.line + 1), film::waitLines()}};
}

// The entrance decides which part of the story runs. The first test is started from the
// conversation, while the second and third begin when the player comes back through their own
// entrances. What has to outlast a visit is kept in finale; the verses, the close-up and Dorita's
// position belong to the scene object. Longer sequences are chains of then, and a step may queue
// further steps of its own.
struct Scene8100 final : VelmoraRoomScene {
  using VelmoraRoomScene::VelmoraRoomScene;

  // clang-format off
  static VelmoraRoom describe() {
    return {
      .number = 8100,
      .entry = kBeforeDorita,
      .facing = kUpRight,
      .lights = {{100, 100, 100}, {65, 65, 65}, {55, 55, 55}, {75, 75, 75}},
      .heights = {{.perY = 0.778894f, .base = -11.5578f}},
      .depth = {599},
      .actor = ActorKind::kFirst,
      .clips = {kDoritaClip, kTesting, kToPrayer, kCloseUp, kToSeance},
      .ambience = {.mode = Ambience::kLoop, .cue = 22, .restart = true, .street = 3, .streetChannel = 2},
    };
  }
  // clang-format on

  void runCustomEntrySequence() override {
    face(kUpRight);
    // An entrance without a case falls to the default, where doritaVisited tells a first meeting
    // from a later visit. That flag is set on the ways out, not in meetDorita.
    switch (enteredAs()) {
    case Place::kDoritasHouseFromGina: return comeFromGina();
    case Place::kDoritasHouseForSecondTest: return returnForTest(kSecondTest);
    case Place::kDoritasHouseForThirdTest: return returnForTest(kThirdTest);
    default: return finale.doritaVisited ? visitAgain() : meetDorita();
    }
  }

  void meetDorita() {
    say(kAnswers, 0, kDorita);
    exchange(kAsks, {1, 2});
    say(kAsks, 4);
    questionDorita();
  }

  void visitAgain() {
    comeIn(kWayOut);
    moveDorita(0, 15, kAtHerPlace);
    // The talk is queued so that the walk and Dorita's own movement, both started above, are over
    // first.
    then([this] {
      exchange(kAsks, 3);
      questionDorita();
    });
  }

  void comeFromGina() {
    comeIn(kWayToGina);
    // Positions 100 to 125 show frames 71 to 88 and then 8 to 15. They end on the frame she rests
    // on at kAtHerPlace, so her idle state takes over without a jump.
    moveDorita(100, 125, kAtHerPlace);
    then([this] { questionDorita(); });
  }

  void comeIn(Common::Point from) {
    placeActor(from);
    walkTo(kBeforeDorita, kUpRight);
  }

  void questionDorita() {
    constexpr uint8 kProof = 10, kTests = 20;
    const bool proven = mediumProven(finale);
    const Step askForProof = [this] { finale.mediumTestAsked = 1; };
    // clang-format off
    startConversation(kAsks, kAnswers, {
      {.line = 5, .answer = 5, .once = true, .move = Move::kDeeper, .offered = !proven && !finale.mediumTestAsked,
       .effect = askForProof},
      {.line = 6, .answer = 6, .once = true, .move = Move::kDeeper, .offered = !proven && finale.mediumTestAsked},
      {.line = 7, .answer = 7, .once = true, .move = Move::kEnd,
       .effect = [this] { afterConversation([this] { followDorita(); }); }},
      {.line = 8, .answer = 8, .once = true},
      {.line = 9, .answer = 9, .once = true, .offered = leadWanted(finale)},
      {.line = 10, .answer = 10, .move = Move::kEnd},
      {.page = kProof, .line = 11, .answer = 11, .once = true, .move = Move::kDeeper},
      {.page = kTests, .line = 12, .answer = 12, .once = true},
      {.page = kTests, .line = 13, .answer = 13, .once = true},
      {.page = kTests, .line = 14, .answer = 14, .once = true},
      {.page = kTests, .line = kFirstTest.line, .answer = kFirstTest.line, .once = true,
       .offered = finale.mediumTestsPassed <= kFirstTest.number, .effect = [this] { putToTest(kFirstTest); }},
      {.page = kTests, .line = 24, .answer = 24, .move = Move::kBackTwo},
    });
    // clang-format on
    afterConversation([this] { leaveAlone(); });
  }

  void leaveAlone() {
    finale.doritaVisited = 1;
    finale.doritaFollows = 0;
    walkTo(kWayOut, kDownLeft);
    leaveRoom(Place::kFinaleDidirsPlaceFromHouse);
  }

  void followDorita() {
    // The goal is settled first because doritaFollows depends on it: she counts as following only
    // on the way to Didir's place.
    const Place::Id place = whereDoritaLeads();
    finale.doritaVisited = 1;
    finale.doritaFollows = place == Place::kFinaleDidirsPlaceFromHouse;
    walkTo(kWayToGina, kDownLeft);
    letDoritaLead();
    leaveRoom(place);
  }

  Place::Id whereDoritaLeads() const {
    // Lack of proof outweighs all else. With proof, a recorder in hand and no kGinaRecorded bit,
    // the way leads to Gina's nightmare; once that bit is set, or without the recorder, it leads
    // to Didir's place.
    if (!mediumProven(finale)) return Place::kGinasRoom;
    const bool ginaToRecord = finale.recorderReceived && !(finale.recordings & kGinaRecorded);
    return ginaToRecord ? Place::kGinasRoomForNightmare : Place::kFinaleDidirsPlaceFromHouse;
  }

  // The test is taken and captured by value, as the queued steps run after this call has returned.
  void returnForTest(MediumTest test) {
    fadeIn(500);
    then([this, test] {
      exchange(kAsks, test.line);
      putToTest(test);
    });
    // putToTest queues its steps from inside the step above, and they have to finish before this
    // one runs. After the second test the questions resume; after the last the prayer follows.
    then([this, test] { test.number == kAllTests ? goToPrayer() : questionDorita(); });
  }

  void putToTest(MediumTest test) {
    finale.mediumTestAsked = 1;
    // She goes into the test on frames 0 to 12, the film shows the test itself, and the clip then
    // runs backwards from its last frame, 22, to 0.
    then([this] { play(kTesting, {{0, 12}}); });
    then([this, test] { playFilm(filmOf(test)); });
    then([this] { play(kTesting, {{22, 0}}); });
    then([this, test] {
      // Taking the larger number means a repeated test cannot lower the count: with 2 passed, test
      // 1 leaves 2.
      finale.mediumTestsPassed = std::max(finale.mediumTestsPassed, test.number);
      say(kAnswers, test.line + 2, kDorita);
    });
  }

  void goToPrayer() {
    exchange(kAsks, {25, 27});
    then([this] {
      walkTo({518, 492}, kUpRight);
      moveDorita(130, 146, kAtPrayer);
    });
    then([this] { exchange(kAsks, 28); });
    then([this] { play(kToPrayer); });
    then([this] {
      // The view is switched before the close-up plays, so its frames appear over the patch and
      // not over the room.
      showCloseUp(true);
      play(kCloseUp, {{0, kPraying}});
    });
    then([this] {
      say(kAnswers, 30, kDorita);
      askForVerse();
      pray();
    });
  }

  void askForVerse() {
    say(kAsks, 30);
    say(kAnswers, 32 + _versesSaid, kDorita);
  }

  void pray() {
    const Step nextVerse = [this] { choice(0, 32 + ++_versesSaid).offered = true; };
    // clang-format off
    startConversation(kAsks, kAnswers, {
      {.line = 31, .answer = 31, .effect = [this] { askForVerse(); }},
      {.line = 32, .answer = 33, .once = true, .effect = nextVerse},
      {.line = 33, .answer = 34, .once = true, .offered = false, .effect = nextVerse},
      {.line = 34, .answer = 35, .once = true, .move = Move::kEnd, .offered = false},
    });
    // clang-format on
    afterConversation([this] { goToSeance(); });
  }

  void goToSeance() {
    // The way back mirrors goToPrayer: the close-up runs from 15 to 0, the room view returns, and
    // only then does kToPrayer run from 20 to 0.
    play(kCloseUp, {{kPraying, 0}});
    then([this] {
      showCloseUp(false);
      play(kToPrayer, {{20, 0}});
    });
    then([this] {
      face(kUpLeft);
      exchange(kAsks, {40, 41});
    });
    then([this] {
      walkTo({143, 435}, kUp);
      moveDorita(170, 186, kAtHerPlace);
    });
    then([this] { letDoritaLead(); });
    then([this] { exchange(kAsks, 42); });
    then([this] {
      face(kDownRight);
      say(kAsks, 43);
    });
    then([this] { holdSeance(); });
  }

  void holdSeance() {
    face(kUp);
    play(kToSeance).sound(3, 43);
    then([this] {
      // Frame 25 is the last of the clip's 26. Holding it keeps the seated picture up during the
      // fade.
      hold(kToSeance, 25);
      fadeOut(250);
    });
    then([this] { playFilm(kSeance); });
    then([this] {
      finale.seanceSeen = finale.doritaVisited = 1;
      finale.seanceStage = kSeanceHeld;
      // The film's last music row starts a loop, which would otherwise still be playing when the
      // room is left.
      _audio.stopMusic();
      leaveRoom(Place::kGinasRoomFromSeance);
    });
  }

  void letDoritaLead() { moveDorita(40, 70, kLeading); }

  // The script waits for her.
  void moveDorita(uint8 first, uint8 last, DoritaPlace rest) {
    // Her movement starts at once and is not queued, so a walkTo just before it in the same step
    // runs alongside. To make her wait for the player, call this from a later then, as goToSeance
    // does for letDoritaLead.
    _dorita.move(first, last, rest);
    waitFor(_dorita);
  }

  void showCloseUp(bool shown) {
    // The flag and the view must change together: the flag alone would draw the praying mouth over
    // the room.
    _closeUp = shown;
    showView(shown ? View::kPatch : View::kRoom, kPrayerPatch);
  }

  void prepareCustomGameplayLoop() override { _audio.stopEffect(); }
  void advanceCustomGameplayLoop(uint32) override {
    // Whether she speaks is passed on before the update, so that the frame chosen now already
    // takes it into account.
    _dorita.talk(speaker() == kDorita);
    _dorita.update(now(), _random);
  }
  void drawCustomComposite(DrawTarget surface, bool front) override {
    if (!front) return drawClip(surface, kDoritaClip, _dorita.frame(mouthOf(kDorita) % kMouths));
    // While the close-up clip plays, it is drawn as the room's animation, so the mouth waits until
    // that is over. The clip has 22 frames, so counting from 15 leaves room for at most 7 mouths.
    if (_closeUp && !drawingRoomAnimation()) drawClip(surface, kCloseUp, kPraying + mouthOf(kPlayer) % kMouths);
  }

  Figure _dorita{kDoritaFrames, kDoritaIdle};
  uint8 _versesSaid = 0;
  bool _closeUp = false;
};

}  // namespace

// A const object at namespace scope is private to its file unless declared extern, so the word is
// needed for other files to find the entry. The places listed are those runCustomEntrySequence has
// cases for.
extern const VelmoraRoomEntry kVelmoraRoom8100{
    Scene8100::describe(),
    &createVelmoraRoom<Scene8100>,
    {Place::kDoritasHouseFromGina, Place::kDoritasHouseForSecondTest, Place::kDoritasHouseForThirdTest}};

}  // namespace Kestravel::Velmora
