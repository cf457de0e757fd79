/*
 * Checks how long speech lasts, who may talk over whom, and how conversations move through their
 * menus. Scripts run inside playScript(), where speaking blocks while simulated time passes, so
 * keys, clicks and checks during a line are queued beforehand. The room keeps a transcript of who
 * spoke which record, and the tests compare it as a string.
 */
#include <gtest/gtest.h>

#include "interface/style.h"
#include "scene/conversation.h"
#include "tests/support/formats.h"
#include "tests/support/template_room.h"

namespace Kestravel {
namespace {

constexpr uint8 kKeeper = TemplateRoom::kKeeper;

struct Speaking : testing::Test {
  // Measures simulated time, which moves on only as the action waits or speaks.
  uint32 timeOf(const std::function<void()> &action) {
    const uint32 start = game.system().millis();
    action();
    return game.system().millis() - start;
  }

  // Has to stay above the room, which is built from it.
  FirstGame game;
  TemplateRoom room{game};
};

TEST_F(Speaking, ARecordLastsAsLongAsItsVoiceOrItsText) {
  game.data().set("RESOURCE.004", soundBankOf(4000, {{1, Bytes(22050 * 4 / 10)}, {2, Bytes(22050 * 2)}}));
  const auto texts = [](int text, int) { return Common::String(text == 1 ? 60 : text == 2 ? 0 : 9, 'x'); };
  game.data().set("RESOURCE.003", textArchive({texts, [](int) { return ""; }, {}, {}}));
  // From 500 on a cue finds its text in steps of 20, so 520 starts text 1 and 540 text 2. Sample 1
  // lasts 400 ms but its record is held for 750, and the second record takes the next sample with
  // its 2000, together 2750. A count of 0 still speaks one record, and an empty text takes no
  // time.
  const std::pair<SceneSpeechCue, uint32> kCases[] = {
      {{500, 0, 0}, 1200}, {{500, 1, 1}, 750}, {{500, 2, 1}, 2750}, {{520, 1, 0}, 2200},
      {{539, 3, 0}, 2200}, {{540, 2, 0}, 0},   {{0, 2, 0}, 0},
  };
  room.playScript([&] {
    for (const auto &c : kCases) EXPECT_NEAR(timeOf([&] { room.speakCue(room.text(), c.first); }), c.second, 20);
  });
}

TEST_F(Speaking, TheOptionsHideVoicedSubtitlesAndStretchSilentOnes) {
  game.data().set("RESOURCE.004", soundBankOf(4000, {{1, Bytes(22050)}}));
  // Slow settings stretch a record by (300 - speed) / 100, never below 1: the silent 1200 ms
  // become 3600 at speed 0 and 2400 at 100. A voice that is heard keeps its 1000 ms, but with
  // subtitles only the same record is stretched to 3000.
  const struct {
    uint8 mode, speed;
    uint16 sample;
    bool shown;
    uint32 millis;
  } kCases[] = {{kSpeechOnly, 200, 1, false, 1000},      {kSpeechOnly, 200, 0, true, 1200},
                {kSpeechAndSubtitles, 0, 1, true, 1000}, {kSpeechAndSubtitles, 0, 0, true, 3600},
                {kSubtitlesOnly, 100, 0, true, 2400},    {kSubtitlesOnly, 255, 0, true, 1200},
                {kSubtitlesOnly, 0, 1, true, 3000}};
  room.playScript([&] {
    for (const auto &c : kCases) {
      SCOPED_TRACE(&c - kCases);
      room.setFlag(kTextMode, c.mode);
      room.setFlag(kTextSpeed, c.speed);
      // Queued before the cue starts, because speakCue() returns only when it has ended.
      game.script().wait(200).call([&] {
        EXPECT_EQ(room.speech().secondary.overlay().shown(), c.shown);
        EXPECT_NE(room.speech().secondary.mouth(), 0);
        EXPECT_TRUE(room.gameplayActionInputBlocked());
      });
      EXPECT_NEAR(timeOf([&] { room.speakCue(room.text(), {500, 1, c.sample}); }), c.millis, 20);
    }
  });
}

TEST_F(Speaking, EnterGoesToTheNextRecordAndEscapeEndsTheCue) {
  // Enter ends the first record after 100 ms and Escape the whole cue 100 ms later, so the third
  // record is never heard.
  game.script().wait(100).key(Common::kKeyReturn).wait(100).key(Common::kKeyEscape);
  room.playScript([&] { EXPECT_LT(timeOf([&] { room.speakCue(room.text(), {500, 3, 0}, kKeeper); }), 300u); });
  EXPECT_EQ(room.heard, "S0/0 S0/1 ");
  EXPECT_EQ(room.layers().layerFrame(kKeeper), 0);
}

TEST_F(Speaking, OnlyTheActorsScriptTalksOverARealtimeLine) {
  const auto after = [&](uint8 realtime, const std::function<void()> &then) {
    room.waitSceneMillis(10);
    room.heard.clear();
    room.startRealtimeSpeakerLine(realtime, 1, 0, 7);
    room.waitSceneMillis(100);
    then();
    room.waitForRealtimeSpeech();
    return room.heard;
  };
  room.playScript([&] {
    EXPECT_EQ(after(kKeeper, [] {}), "S1/0 #7 ");
    EXPECT_EQ(after(kKeeper, [&] { room.say(2); }), "S1/0 A2/0 #7 ");
    EXPECT_EQ(after(kKeeper, [&] { room.sayAs(kKeeper, 2); }), "S1/0 #7! S2/0 ");
    EXPECT_EQ(after(kKeeper, [&] { room.startRealtimeSecondarySpeechLine(2, 0, 8); }), "S1/0 #7! A2/0 #8 ");
    EXPECT_EQ(after(kActorHimself, [&] { room.say(2); }), "A1/0 #7! A2/0 ");
    EXPECT_EQ(after(kActorHimself, [&] { room.sayAs(kKeeper, 2); }), "A1/0 #7! S2/0 ");
  });
}

TEST_F(Speaking, TheActorBorrowsASpeakersPlaceAndMouth) {
  room.playScript([&] {
    room.speaker(kKeeper) = {.anchor = {300, 100}, .layer = kKeeper, .restFrame = 2, .frames = 2};
    room.actorSpeaksAs(kKeeper);
    room.startRealtimeSecondarySpeechLine(1);
    room.waitSceneMillis(80);
    // The text sits 20 above the speaker's anchor but keeps the actor's own colour, and the mouth
    // frame counts from the rest frame, 2 + 1 = 3.
    EXPECT_EQ(room.speech().secondary.overlay(), (SpeechOverlay{kActorTextColour, 300, 80, {"Line 1/0"}}));
    EXPECT_EQ(room.layers().layerFrame(kKeeper), 3);
    EXPECT_TRUE(room.gameplayActionInputBlocked());
  });
}

constexpr DialogueRow kTree[] = {
    {.choice = 0, .line = 1, .reply = 11, .once = true},
    {.choice = 1, .line = 2, .reply = kNoReply, .move = Move::kDeeper, .nextMenu = 3},
    {.choice = 2, .line = 3, .reply = 13, .move = Move::kEnd},
    {.choice = 3, .line = 4, .reply = kNoReply, .effect = 2, .open = false},
    {.level = 1, .menu = 3, .choice = 0, .line = 5, .reply = kNoReply, .move = Move::kBack, .effect = 1},
    {.level = 1, .menu = 3, .choice = 1, .line = 6, .reply = kNoReply, .move = Move::kDeeper},
    {.level = 1, .menu = 3, .choice = 2, .line = 7, .reply = kNoReply, .move = Move::kBackFour},
    {.level = 2, .choice = 0, .line = 8, .reply = kNoReply, .move = Move::kBackTwo},
};

TEST(Conversation, MovesThroughItsTree) {
  const struct {
    const char *picks;  // lines of the menus; 'x' cancels, 'q' loads a game
    const char *menus, *heard;
    Conversation::End end;
  } kCases[] = {
      {"01", "123 23 ", "A98/1 S99/11 A98/3 S99/13 ", Conversation::kFinished},
      {"x", "123 ", "A98/3 S99/13 ", Conversation::kCancelled},
      {"103", "123 567 1234 ", "A98/2 A98/5 A98/4 ", Conversation::kFinished},
      {"11q", "123 567 123 ", "A98/2 A98/6 A98/8 ", Conversation::kStopped},
      {"12q", "123 567 123 ", "A98/2 A98/7 ", Conversation::kStopped},
  };
  FirstGame game;
  for (const auto &c : kCases) {
    game.state().reset();
    TemplateRoom room(game);
    Common::String menus;
    for (const char pick : std::string_view(c.picks))
      game.untilIdle().call([&, pick] {
        for (const DialogueMenuLine &line : room.lastMenu.lines) menus += line.text.back();
        menus += ' ';
        if (pick == 'x')
          game.script().key(Common::kKeyEscape);
        else if (pick == 'q')
          game.stop();
        else
          game.script().click(100, Layout::dialogueLine(pick - '0', room.lastMenu.lines.size()).center().y);
      });
    room.playScript([&] {
      Conversation talk(room, kTree);
      talk.onEffect = [&](const DialogueRow &row) {
        talk.open(0, 0, 3);
        return row.effect == 1;
      };
      EXPECT_EQ(talk.run(), c.end) << c.picks;
    });
    EXPECT_EQ(menus, c.menus);
    EXPECT_EQ(room.heard, c.heard);
  }
}

TEST_F(Speaking, AGreetingRemembersTheFirstMeeting) {
  room.playScript([&] {
    Conversation talk(room, kTree);
    talk.greet(kBlindManMet);
    EXPECT_EQ(room.flag(kBlindManMet), 1);
    room.setFlag(kBlindManMet, 2);
    talk.onReply = [&](uint8 reply, const DialogueRow *row) { room.sayAs(kKeeper, row ? 4 : 5, reply); };
    talk.greet(kBlindManMet);
    EXPECT_EQ(room.flag(kBlindManMet), 2);
  });
  EXPECT_EQ(room.heard, "A98/0 S99/0 A98/1 S5/1 ");
}

}  // namespace
}  // namespace Kestravel
