// The framework as a whole, in a room with real pictures.
#include "tests/support/template_room.h"

#include <gtest/gtest.h>

#include <set>

#include "interface/style.h"
#include "tests/support/sample_art.h"

namespace Kestravel {
namespace {

using Room = TemplateRoom;

// The actor's own colours start at kFirstActorColour in the screen's palette, so a colour of his
// picture has to be shifted by that much.
constexpr uint8 kShirt = Room::kFirstActorColour + SampleArt::kShirt;

// The box around all pixels of a colour.
Common::Rect findOnScreen(FirstGame &game, uint8 colour) {
  const Graphics::Surface &screen = game.system().getScreen();
  RunBounds found;
  for (int y = 0; y < screen.h; ++y) {
    const std::string_view row(reinterpret_cast<const char *>(screen.getBasePtr(0, y)), screen.w);
    // One run from the first to the last hit stands for the whole row; gaps inside it do not
    // change the box. A row without the colour adds nothing, so a colour that is nowhere leaves
    // the box empty.
    if (const size_t left = row.find(char(colour)); left != row.npos)
      found.add(left, y, row.rfind(char(colour)) + 1 - left);
  }
  return found.rect();
}

bool somethingSounds(FirstGame &game) {
  std::array<int16, 2 * 32> samples{};
  // The mixer counts stereo frames, hence half the number of samples. Only the last sample is
  // judged, so silence at the start of the block does not matter.
  game.system().getMixer().mix(samples.data(), samples.size() / 2);
  return samples.back() != 0;
}

// The steps are queued first and run while play() lets time pass. Their order is the order of the
// room's life: preview, entry walk, first line, idling, taking the key, scrolling and leaving by
// the door. An until() with a number fails to wait longer than that, so it also sets a deadline.
TEST(TemplateRoom, IsPlayedFromItsPreviewToItsExit) {
  FirstGame game;
  Room room(game);
  const auto actorSpeaks = [&] { return room.speech().secondary.active(); };
  HostScript &script = game.script();

  script.until([&] { return game.system().framesShown > 1; }).call([&] {
    EXPECT_EQ(room.shownAt(Room::kKey.center()), SampleArt::kGold);
    EXPECT_LT(room.actorPose().x, 60);
  });
  // He is still left of 60 in the preview and stands at 120 when the first line starts, so the
  // entry walk has ended before he speaks.
  script.until(actorSpeaks).call([&] { EXPECT_EQ(room.actorPose().x, 120); });
  game.untilIdle().until([&] { return room.layers().layerFrame(Room::kKeeper) == 7; }, 10'000);

  script.move(220, 260).wait(20).call([&] {
    EXPECT_EQ(room.lastCaption.text(), composeCaption(game.engine().gameStrings(), kWalk, "Spot 1"));
    EXPECT_GT(findOnScreen(game, kCaption).top, 450);
  });
  script.rightClick(220, 260).until([&] { return room.actor().walking() && somethingSounds(game); }, 1000);
  script.until([&] { return room.actorReplaced(); }).call([&] { EXPECT_EQ(room.actorPose().y, 350); });
  // Between the picture and the inventory lies a gap: at overlay frame 3 the key has gone from the
  // room, but he does not own it yet.
  script.until([&] { return room.overlay().layer.frame() == 3; }).call([&] {
    EXPECT_NE(room.shownAt({Room::kKey.left, Room::kKey.top}), SampleArt::kGold);
    EXPECT_FALSE(room.hasInventoryItem(Room::kKeyItem));
  });
  script.until(actorSpeaks).until([&] { return room.speech().secondary.mouth() != 0; }, 200);
  game.untilIdle().click(630, 440).until([&] { return room.view().x() == 200; });
  // Clicks are in screen coordinates. The view has scrolled to 200 by now, so the door's room
  // position has to be reduced by that.
  script.click(Room::kDoor.center().x - 200, 200);

  ASSERT_TRUE(game.play(room));
  EXPECT_TRUE(script.finished());
  EXPECT_EQ(room.heard, "A0/0 A1/0 ");
  EXPECT_TRUE(room.flag(Room::kSeen) && room.flag(Room::kKeyTaken) && room.hasInventoryItem(Room::kKeyItem));
  EXPECT_EQ(game.state().mainFlowState, Room::kNextState);
  // A pose left over here would belong to this room and not to the next state.
  EXPECT_FALSE(game.state().hasSavedActorPose);
}

TEST(TemplateRoom, ASavedGameGoesOnWhereTheActorStood) {
  FirstGame game;
  Room first(game);
  ActorPathFrame saved;
  game.untilIdle().click(450, 100).until([&] { return !first.actor().walking() && first.view().x() == 126; });
  // The pose is noted just before saving. He then walks off to the left, so that loading has
  // something to undo.
  game.script().call([&] { saved = first.actor().pose; }).key(Common::kKeyF5).answer({GUI::Answer::kSave, 1, "Here"});
  game.script().click(20, 440).wait(1000).key(Common::kKeyF5).answer({GUI::Answer::kLoad, 1});
  ASSERT_TRUE(game.play(first));
  EXPECT_EQ(Common::Point(saved.x, saved.y), Common::Point(450, 320));

  // Loading ends the first room. The second one is built on the same game and has to take up pose
  // and view from the loaded state, without its usual entry.
  Room second(game);
  game.script().wait(10);
  game.stop();
  ASSERT_TRUE(game.play(second));
  EXPECT_EQ(second.actor().pose, saved);
  EXPECT_EQ(second.view().x(), 126);
}

TEST(TemplateRoom, ShowsTheActorByDepthAndLight) {
  FirstGame game;
  Room room(game);
  // Returns the blue part of the shirt's palette entry, which shows how brightly he is lit at that
  // place.
  const auto standAt = [&](int16 x, int16 y) {
    room.setActiveActorPose({x, y, kDown});
    room.presentAnimationFrame();
    return int(game.system().getPalette().rgb[3 * kShirt + 2]);
  };
  room.playScript([&] {
    EXPECT_TRUE(findOnScreen(game, kShirt).isEmpty()) << "the preview is without him";
    // The same x is used twice with feet at 390 and at 370. In front of the pillar the shirt
    // reaches past its left edge; behind it the shirt is cut off exactly there.
    const int lit = standAt(Room::kPillar.left, 390);
    EXPECT_GT(findOnScreen(game, kShirt).right, Room::kPillar.left + 10);
    standAt(Room::kPillar.left, 370);
    EXPECT_EQ(findOnScreen(game, kShirt).right, Room::kPillar.left);
    EXPECT_EQ(standAt(Room::kShadeX, 400), lit - 4 * 20);
    EXPECT_EQ(room.shownAt({Room::kShadeX - 24, 395}), SampleArt::kBlack) << "his shadow";
    // One pixel to the left the full light is back, so the shade begins at kShadeX itself and does
    // not stay on him.
    EXPECT_EQ(standAt(Room::kShadeX - 1, 400), lit);
  });
}

TEST(TemplateRoom, ShowsSubtitlesAboveMovingMouths) {
  FirstGame game;
  Room room(game);
  const struct {
    uint8 speaker, colour;
    Common::Point above, mouth;
  } kCases[] = {{kActorHimself, kActorTextColour, {120, 210}, {120, 272}},
                {Room::kKeeper, kSpeakerTextColour, {520, 180}, {520, 212}}};
  room.playScript([&] {
    for (const auto &c : kCases) {
      ASSERT_TRUE(room.startRealtimeSpeakerLine(c.speaker, 3));
      std::set<Common::String> faces;
      // Seven looks at a column of 24 pixels through the mouth, 100 ms apart. More than one
      // distinct column means that the mouth moved.
      for (int look = 0; look < 7; ++look) {
        room.waitSceneMillis(100);
        Common::String face;
        for (int y = -12; y < 12; ++y) face += char(room.shownAt({c.mouth.x, c.mouth.y + y}));
        faces.insert(face);
      }
      EXPECT_GT(faces.size(), 1u);
      const Common::Rect text = findOnScreen(game, c.colour);
      EXPECT_NEAR(text.center().x, c.above.x, 3);
      EXPECT_NEAR(text.bottom, c.above.y - 5, 8);
      // The text is still there after 700 ms and has to be gone after 800, which pins down how
      // long the line lasts.
      room.waitSceneMillis(100);
      EXPECT_TRUE(findOnScreen(game, c.colour).isEmpty());
    }
    EXPECT_EQ(game.system().getPalette().rgb[3 * kSpeakerTextColour + 2], 4 * 45);
  });
}

// ---- One script of every kind of wait, cut short in each of them

enum class Interruption { kEscape, kEnter, kQuit, kLoad };

// Nothing here asks whether the player has interrupted: the later steps are called all the same,
// so each wait has to return by itself. The step number goes out by reference, for the rehearsal
// to watch.
void playStory(Room &room, int &step) {
  const std::function<void()> steps[] = {
      [&] { room.sequence().fadeFromBlack(); },
      [&] {
        room.runEntryPath({190, 350, kRight}, {210, 350});
      },
      [&] {
        room.sequence().actorPath({220, 350, kUpRight}).sayAs(Room::kKeeper, 2).commit(kMachineStarted);
      },
      [&] { room.runGameplayAction(301); },
      [&] { room.settleIdle(Room::kKeeper); },
      [&] {
        // The walk started at position 5 may go on after the animation;
        // finishConcurrentActorPath() in the next step waits for its end.
        room.sequence()
            .layerFrames(Room::kKeeper, AnimationFrameRange(5, 7, 75).actorPathAt(5, {260, 350, kRight}))
            .takeItem(Room::kKeyItem)
            .giveItem(DuzItem::kLever);
      },
      [&] { room.finishConcurrentActorPath(); },
      [&] { room.playSceneClip({.chunk = Room::kDeltaClipChunk, .frames = Room::kClipFrames}); },
      [&] { room.playStripClip(Room::kStripClipChunk, Room::kClipFrames, 75); },
      [&] { room.runCurtainClearToBlack(); },
      [&] {
        // This flag comes last, so finding it set proves that the story ran to its end.
        room.sequence().actorPose({300, 400, kDown}).commit(kMachineRuns);
      },
  };
  for (step = 0; step < std::ssize(steps); ++step) steps[step]();
}

// A moment in every wait of the story, counted from its start, and the state that it ends in.
struct Rehearsal {
  // The condition given to until() is polled through the whole story because it returns false. A
  // moment is noted whenever one of the watched values changes, and the first poll is noted too,
  // as step -1 matches no real step.
  Rehearsal() {
    FirstGame game;
    Room room(game);
    int step = 0;
    std::tuple<int, ActorPathFrame, int, int, bool, int> last{-1, {}, 0, 0, false, 0};
    const uint32 start = game.system().millis();
    game.script().until([&] {
      // The keeper's frame is multiplied by held(), so it counts as 0 while he idles at random and
      // adds no moments then.
      const auto now = decltype(last){step,
                                      room.actor().pose,
                                      room.overlay().layer.frame(),
                                      room.idle(Room::kKeeper).held() * room.layers().layerFrame(Room::kKeeper),
                                      room.isPrimarySpeaking(),
                                      room.shownAt(Room::clipSquare(2).center())};
      if (std::exchange(last, now) != now) moments.push_back(game.system().millis() - start);
      return false;
    });
    room.playScript([&] { playStory(room, step); });
    end = game.state();
  }

  Common::Array<uint32> moments;
  GameplayState end;
};

struct InterruptedStory : testing::TestWithParam<Interruption> {};

// Plays the story once for each rehearsed moment and interrupts it there. Escape and Enter must
// lead to the rehearsed end; quitting and loading must get out quickly, and a loaded state must
// not be touched by the steps that still follow.
TEST_P(InterruptedStory, MakesAllItsChangesOrNoneThatLast) {
  // Static, so the four kinds of interruption share one rehearsal.
  static const Rehearsal rehearsal;
  ASSERT_GT(rehearsal.moments.size(), 20u);
  ASSERT_TRUE(rehearsal.end.flag(kMachineRuns) && rehearsal.end.hasInventoryItem(kOwnerDuz, DuzItem::kLever));

  std::optional<FirstGame> game;
  for (const uint32 moment : rehearsal.moments) {
    SCOPED_TRACE(moment);
    // A quit is for the whole game, so that case starts a new one for each moment. The others keep
    // theirs and only reset its state.
    if (!game || GetParam() == Interruption::kQuit) game.emplace();
    game->state().reset();
    Room room(*game);
    GameplayState loaded;
    uint32 interruptedAt = 0;
    HostScript &script = game->script().wait(moment).call([&] { interruptedAt = game->system().millis(); });
    switch (GetParam()) {
    case Interruption::kEscape: script.key(Common::kKeyEscape); break;
    case Interruption::kEnter: script.key(Common::kKeyReturn); break;
    case Interruption::kQuit: script.quit(); break;
    case Interruption::kLoad:
      // Saving is allowed just long enough to make the file. It is then loaded once in advance, so
      // that the expected state is what loading really gives.
      game->engine().setCanSave(true);
      ASSERT_EQ(game->engine().saveGameState(1, "Before").code, Common::Error::kNoError);
      game->engine().setCanSave(false);
      game->engine().loadGameState(1);
      game->engine().adoptPendingState();
      loaded = game->state();
      script.key(Common::kKeyF5).answer({GUI::Answer::kLoad, 1});
    }

    int step = 0;
    ASSERT_TRUE(room.playScript([&] { playStory(room, step); }));
    if (GetParam() == Interruption::kEscape || GetParam() == Interruption::kEnter) {
      EXPECT_EQ(game->state().storyBytes, rehearsal.end.storyBytes);
      EXPECT_EQ(game->state().inventories, rehearsal.end.inventories);
      EXPECT_EQ(room.actorPose().x, 300);
    } else {
      // The steps after the interruption are included in these 15 ms.
      EXPECT_LE(game->system().millis() - interruptedAt, 15u);
      EXPECT_FALSE(game->engine().canSaveGameStateCurrently());
      EXPECT_TRUE(GetParam() == Interruption::kQuit || game->state() == loaded);
    }
  }
}

INSTANTIATE_TEST_SUITE_P(By, InterruptedStory,
                         testing::Values(Interruption::kEscape, Interruption::kEnter, Interruption::kQuit,
                                         Interruption::kLoad));

}  // namespace
}  // namespace Kestravel
