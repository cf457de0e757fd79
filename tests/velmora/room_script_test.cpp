// The script queue, the animation it plays, and conversations.
#include <gmock/gmock.h>

#include "tests/support/room_bench.h"

namespace Kestravel::Velmora {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

constexpr Clip kClip{7, 29};  // of room 6090

class RoomScript : public testing::Test {
protected:
  RoomScript() { bench.enter(6090, &createVelmoraRoom<OpenRoom>); }
  ~RoomScript() override { EXPECT_THAT(bench.system.warnings, IsEmpty()); }

  OpenRoom &room() { return static_cast<OpenRoom &>(bench.scene()); }
  Step note(char letter) {
    return [this, letter] { done += letter; };
  }

  RoomBench bench;
  Common::String done;
};

TEST_F(RoomScript, NestedStepsGoBeforeTheRestAndAllRunInOneFrame) {
  room().then([&] {
    room().then([&] {
      done += 'a';
      room().then(note('b'));
    });
    room().then(note('c'));
  });
  room().then(note('d'));
  EXPECT_TRUE(room().busy());
  EXPECT_FALSE(room().canSave());
  bench.frame();
  EXPECT_EQ(done, "abcd");
  EXPECT_TRUE(room().canSave());
}

TEST_F(RoomScript, AStepWaitsForWhatWasBegunBeforeIt) {
  const struct {
    const char *name;
    Step begin;
    uint32 ms;
  } cases[] = {
      {"line", [&] { room().say(1, 0); }, 3000},
      {"animation",
       [&] {
         room().play(kClip, {{0, 4}, times(5, {4})}).ms(50);
       },
       500},
      {"wait", [&] { room().wait(700); }, 700},
      {"fade", [&] { room().fadeIn(400); }, 400},
      {"look around", [&] { room().lookAround(); }, 2440},
      {"walk at 420 pixels of height",
       [&] {
         room().walkTo({672, 551});
       },
       1000},
      {"line, then wait", [&] { room().say(1, 0), room().wait(500); }, 3500},
  };
  for (const auto &test : cases) {
    SCOPED_TRACE(test.name);
    done.clear();
    test.begin();
    room().then(note('a'));
    bench.play(test.ms - 20);
    EXPECT_EQ(done, "");
    bench.play(60);
    EXPECT_EQ(done, "a");
  }
}

TEST_F(RoomScript, WaitUntilHoldsTheQueue) {
  bool ready = false;
  room().waitUntil([&] { return ready; });
  room().then(note('a'));
  bench.play(5000);
  EXPECT_EQ(done, "");
  ready = true;
  bench.frame();
  EXPECT_EQ(done, "a");
}

TEST_F(RoomScript, AThingIsRemarkedOnOnceExaminedByItsStateAndTakenBetweenTwoLines) {
  constexpr uint8 kItem = 31;
  uint8 remarked = 0, state = kUntouched;
  for (int pass = 0; pass < 2; ++pass) {
    room().sayOnce(1, 2, remarked);
    room().examine(2, state);
  }
  room().pickUp(3, kItem, state, kTaken);
  bench.frame();
  EXPECT_FALSE(bench.inventory.contains(kItem));
  bench.settle();
  EXPECT_TRUE(bench.inventory.contains(kItem));

  room().examine(2, state);
  bench.settle();
  EXPECT_EQ(state, kTaken);
  EXPECT_THAT(bench.takeSpoken(), ElementsAre("Line 1/2", "Line 2/0", "Line 2/1", "Line 3/0", "Line 3/1", "Line 2/2"));
}

TEST_F(RoomScript, AHeldPictureStaysOverTwoLinesAndAWait) {
  room().hold(kClip, 3);
  room().say(1, 0);
  room().say(1, 1, kPartner);
  room().wait(1000);
  room().then([&] { done += room().playing(kClip) ? "still held" : "gone"; });
  for (int ms = 0; ms < 7000; ms += 100) {
    EXPECT_TRUE(room().drawingRoomAnimation()) << ms;
    bench.frame(100);
  }
  EXPECT_EQ(done, "gone");
  EXPECT_THAT(bench.takeSpoken(), ElementsAre("Line 1/0", "1: Line 1/1"));

  room().hold(kClip, 3);
  room().say(2, 0);
  bench.settle();
  EXPECT_FALSE(room().playing(kClip));
}

TEST_F(RoomScript, AnAnimationTreatsSpeechAsItsModeSays) {
  const struct {
    DuringSpeech mode;
    bool shown;
    unsigned position;  // 1250 ms into a line of 3000 ms
    uint32 end;
  } cases[] = {{DuringSpeech::kHidden, false, 0, 3800},
               {DuringSpeech::kFrozen, true, 0, 3800},
               {DuringSpeech::kRuns, true, 7, 3000},
               {DuringSpeech::kLoops, true, 4, 3200}};
  for (const auto &test : cases) {
    SCOPED_TRACE(int(test.mode));
    room().say(1, 0);
    room().play(kClip, {{0, 7}}).ms(100).speech(test.mode);
    bench.play(1250);
    EXPECT_EQ(room().drawingRoomAnimation(), test.shown);
    EXPECT_EQ(room().animationPosition(), test.position);
    bench.play(test.end - 1250 - 40);
    EXPECT_TRUE(room().playing(kClip));
    bench.play(80);
    EXPECT_FALSE(room().playing(kClip));
  }
}

TEST_F(RoomScript, ALongFrameMissesNoEventAndAnEventMayStartAnotherAnimation) {
  const Step replace = [&] { room().play(kClip, {{0}}).at(0, note('d')); };
  room().play(kClip).ms(10).at(0, note('a')).at(2, note('b')).at(2, note('c')).at(5, replace).at(6, note('x'));
  bench.frame(100);
  EXPECT_EQ(done, "abcd");
}

TEST_F(RoomScript, AnEventOfAFrameComesAtEachPositionThatShowsIt) {
  room().play(kClip, {{5, 7}, {7, 5}}).under({8, 24}).atFrame(6, [&] {
    done += std::to_string(room().animationPosition());
  });
  bench.settle();
  EXPECT_EQ(done, "14");
}

TEST_F(RoomScript, AFrameThatTheDescriptorLacksIsReported) {
  room().play(kClip).over({8, 24}, {{0, 24}});
  bench.settle();
  room().hold({20, 5}, 0);
  bench.settle();
  EXPECT_THAT(std::exchange(bench.system.warnings, {}),
              ElementsAre("Velmora: room 6090 has no frame 24 of animation 8",
                          "Velmora: room 6090 has no frame 0 of animation 20"));
}

TEST_F(RoomScript, AFilmStandsBetweenTwoStepsAndTheRoomIsLeftLast) {
  room().leaveRoom(Place::kBehindKeyboard);
  room().then([&] { room().playFilm({'F', {film::load(1), film::play(0, 500)}}); });
  room().then([&] { room().say(5, 0); });
  bench.play(500);
  EXPECT_TRUE(room().playingVideo());
  EXPECT_THAT(bench.takeSpoken(), IsEmpty());

  room().skipVideo();
  bench.frame();
  EXPECT_THAT(bench.takeSpoken(), ElementsAre("Line 5/0"));
  EXPECT_FALSE(bench.left());
  bench.settle();
  EXPECT_EQ(room().transition().room, 6280);
  EXPECT_EQ(room().transition().point, Common::Point(1023, 500));
}

TEST_F(RoomScript, HotspotsAreThereOnlyWhileTheRoomIsSeen) {
  using enum VelmoraScene::Sight;
  const Common::Point onHotspot = bench.pointOn(1).value();
  const struct {
    const char *name;
    Step show;
    VelmoraScene::Sight sight;
  } cases[] = {
      {"room", [] {}, kRoom},
      {"close-up", [&] { room().showView(OpenRoom::View::kPatch, 3); }, kOtherPicture},
      {"black view", [&] { room().showView(OpenRoom::View::kBlack); }, kNothing},
      {"room again", [&] { room().showView(OpenRoom::View::kRoom); }, kRoom},
      {"faded out", [&] { room().fadeOut(0); }, kNothing},
      {"faded in", [&] { room().fadeIn(0); }, kRoom},
      {"film",
       [&] {
         room().playFilm({'F', {film::load(1), film::play(0, 500)}});
       },
       kOtherPicture},
      {"film without a picture",
       [&] {
         room().playFilm({'F', {film::wait(500)}});
       },
       kNothing},
  };
  for (const auto &test : cases) {
    SCOPED_TRACE(test.name);
    test.show();
    EXPECT_EQ(room().sight(), test.sight);
    EXPECT_EQ(room().hotspotAt(onHotspot), test.sight == kRoom);
  }
}

TEST_F(RoomScript, TheChapterEndsAfterTheLastLine) {
  room().say(1, 0);
  room().endChapter();
  bench.play(1000);
  EXPECT_FALSE(room().escaped());
  bench.settle();
  EXPECT_TRUE(room().escaped());
}

TEST_F(RoomScript, AmbientSpeechKeepsNobodyWaitingAndIsCutByALine) {
  EXPECT_TRUE(room().startAmbientSpeech(4, 0));
  EXPECT_EQ(room().subtitle(), U"Line 4/0");
  EXPECT_TRUE(room().idle());
  room().say(1, 0);
  EXPECT_FALSE(room().startAmbientSpeech(4, 1));
  bench.settle();
  EXPECT_EQ(room().subtitle(), U"");

  room().leaveRoom(Place::kBehindKeyboard);
  EXPECT_FALSE(room().startAmbientSpeech(4, 0)) << "it would be heard in the next room";
}

TEST_F(RoomScript, AVoiceInTheBackgroundMovesItsSpeakersMouth) {
  room().startAmbientSpeech(4, 0, kSecondPartner);
  EXPECT_NE(room().mouthOf(kSecondPartner), 0);
  EXPECT_EQ(room().mouthOf(kPartner), 0);
  EXPECT_EQ(room().mouthOf(kPlayer), 0);
}

// clang-format off
const Common::Array<DialogueChoice> kTalk = {
    {.line = 1, .answer = 1, .once = true},
    {.line = 2, .answer = 2, .move = Move::kDeeper},
    {.line = 3, .once = true, .move = Move::kDeeper, .next = 1},
    {.line = 4, .answer = 4, .playerCue = 81, .answerCue = 91, .move = Move::kEnd},
    {.page = 10, .line = 5, .answer = 5, .move = Move::kDeeper},
    {.page = 10, .line = 6, .answer = 6, .move = Move::kBack},
    {.page = 11, .line = 7, .answer = 7, .once = true},
    {.page = 20, .line = 8, .answer = 8, .move = Move::kBack, .next = 1},
    {.page = 20, .line = 9, .answer = 9, .move = Move::kBackTwo},
    {.page = 20, .line = 10, .answer = 10, .offered = false},
};
// clang-format on

TEST_F(RoomScript, AConversationMovesFromPageToPage) {
  const struct {
    Common::Array<unsigned> taken;
    Common::String page;
  } cases[] = {
      {{}, "80/1 80/2 80/3 81/4 "},
      {{0}, "80/2 80/3 81/4 "},             // taken once
      {{1}, "80/5 80/6 "},                  // deeper
      {{1, 1}, "80/1 80/2 80/3 81/4 "},     // back; it may be taken again
      {{1, 0}, "80/8 80/9 "},               // one is not offered
      {{1, 0, 0}, "80/7 "},                 // back to another page
      {{1, 0, 1}, "80/1 80/2 80/3 81/4 "},  // back two
      {{2, 0}, "80/1 80/2 81/4 "},          // a used-up page
      {{3}, ""},                            // the end
      {{9}, "80/1 80/2 80/3 81/4 "},        // no such choice
  };
  for (const auto &test : cases) {
    SCOPED_TRACE(testing::PrintToString(test.taken));
    room().startConversation(80, 90, kTalk);
    for (const unsigned index : test.taken) {
      room().chooseDialogue(index);
      bench.settle();
    }
    Common::String page;
    for (const Common::U32String &text : room().dialogueChoices()) page += Common::toUtf8(text).substr(5) + " ";
    EXPECT_EQ(page, test.page);
    EXPECT_EQ(room().busy(), !page.empty());
  }
}

TEST_F(RoomScript, AnEffectMayChangeAChoiceOrBeginAnotherConversation) {
  const Step endWithSecondForm = [&] { room().choice(0, 2).move = Move::kEnd; };
  const Step beginAnew = [&] {
    room().startConversation(81, 91,
                             {{.line = 1, .once = true, .effect = endWithSecondForm},
                              {.line = 2, .answer = 2, .offered = false},
                              {.line = 2, .answer = 3}});
  };
  room().startConversation(80, 90, {{.line = 1, .move = Move::kEnd, .effect = beginAnew}});
  for (int answers = 0; answers < 3; ++answers) {
    room().chooseDialogue(0);
    bench.settle();
  }
  EXPECT_THAT(bench.takeSpoken(), ElementsAre("Line 80/1", "Line 81/1", "Line 81/2", "1: Line 91/3"));
  EXPECT_FALSE(room().busy());
}

TEST_F(RoomScript, ChoicesWaitForTheScriptAndAUsedUpConversationEnds) {
  room().startConversation(80, 90, {kTalk[0]});
  room().afterConversation(note('x'));
  room().afterConversation(note('a'));
  room().wait(500);
  bench.frame();
  EXPECT_THAT(room().dialogueChoices(), IsEmpty());
  room().chooseDialogue(0);
  bench.settle();
  EXPECT_THAT(bench.takeSpoken(), IsEmpty());

  room().chooseDialogue(0);
  bench.play(5000);
  EXPECT_EQ(done, "");
  bench.settle();
  EXPECT_THAT(bench.takeSpoken(), ElementsAre("Line 80/1", "1: Line 90/1"));
  EXPECT_EQ(done, "a");
}

}  // namespace
}  // namespace Kestravel::Velmora
