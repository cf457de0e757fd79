// Curtains, clips, walks and the inventory's media, as they appear on the screen.
#include <gtest/gtest.h>

#include "interface/inventory_media.h"
#include "tests/support/formats.h"
#include "tests/support/sample_art.h"
#include "tests/support/template_room.h"

namespace Kestravel {
namespace {

using Room = TemplateRoom;

struct Effects : testing::Test {
  // Measures on the game's own clock, which moves only when the game waits, so exact times can be
  // expected.
  uint32 timeOf(const std::function<void()> &action) {
    const uint32 start = game.system().millis();
    action();
    return game.system().millis() - start;
  }
  // One letter for each square of the clips: red, grey, or anything else.
  Common::String squares() const {
    Common::String letters;
    for (int n = 0; n < Room::kClipFrames; ++n) {
      const uint8 colour = room.shownAt(Room::clipSquare(n).center());
      letters += colour == SampleArt::kRed ? 'R' : colour == SampleArt::kGrey ? 'g' : '.';
    }
    return letters;
  }
  // The wait counts from the previous entry of the script, not from the start of the test. The
  // values are captured by copy, since the check runs long after this method has returned.
  void expectSquaresIn(uint32 ms, const char *letters) {
    game.script().wait(ms).call([=, this] { EXPECT_EQ(squares(), letters); });
  }
  long blackPixels() {
    const Graphics::Surface &screen = game.system().getScreen();
    return std::count(screen.pixels, screen.pixels + screen.pitch * screen.h, 0);
  }

  // Must stand before room, which is built from it.
  FirstGame game;
  Room room{game};
  const SceneClip clip = {.chunk = Room::kDeltaClipChunk, .frames = Room::kClipFrames, .millis = 100};
};

TEST(Curtain, ItsRingsCoverTheViewOnce) {
  Common::Array<uint8> covered(640 * 480);
  for (int inset = 0; inset <= kInnermostCurtainInset; inset += kCurtainRing)
    forEachCurtainRun(inset, kCurtainRing, [&](int row, int x, int length) {
      for (int i = 0; i < length; ++i) ++covered.at(640 * row + x + i);
    });
  // Each pixel has to be counted exactly once: 0 would be a gap between the rings and 2 an
  // overlap.
  EXPECT_EQ(std::ranges::count(covered, 1), std::ssize(covered));
}

TEST_F(Effects, CurtainsOpenFromTheMiddleOfTheViewAndCloseTowardsIt) {
  room.playScript([&] {
    room.view().moveTo(200);
    // After the first of twelve steps the opening is 200 x 40, which is the screen less 220 pixels
    // on each side. Each further step adds 20 on each side, and the last reaches the edge.
    game.script().wait(15).call([&] { EXPECT_EQ(blackPixels(), 640 * 480 - 200 * 40); });
    EXPECT_EQ(timeOf([&] { EXPECT_FALSE(room.runCurtainRevealFromBlack()); }), 12 * 15u);
    EXPECT_EQ(blackPixels(), 0);
    // Closing runs the other way: its first ring is 20 pixels wide and leaves 600 x 440.
    game.script().wait(15).call([&] { EXPECT_EQ(blackPixels(), 640 * 480 - 600 * 440); });
    room.runCurtainClearToBlack();
    EXPECT_EQ(blackPixels(), 640 * 480);
    // The screen is black already, so the fade must take no time.
    EXPECT_EQ(timeOf([&] { room.fadePaletteToBlack(); }), 0u);
  });
}

TEST_F(Effects, AClipGathersItsFramesAndKeepsItsPace) {
  // The hold keeps the first frame until 300 ms, and the other three follow at 100 each. That
  // makes 600 ms, with onStep called every 100 ms during the hold too.
  constexpr SceneClip::Hold kHolds[] = {{1, 300}};
  Common::Array<uint32> steps;
  SceneClip held = clip;
  held.holds = kHolds;
  room.playScript([&] {
    const uint32 start = game.system().millis();
    held.onStep = [&](uint16) { steps.push_back(game.system().millis() - start); };
    expectSquaresIn(290, "R...");
    expectSquaresIn(140, "ggR.");
    EXPECT_EQ(timeOf([&] { EXPECT_TRUE(room.playSceneClip(held)); }), 600u);
    EXPECT_EQ(squares(), "gggR");
    // The finished clip stays on the screen until the room is next drawn.
    room.waitSceneMillis(10);
    EXPECT_EQ(squares(), "....");
  });
  EXPECT_EQ(steps, (Common::Array<uint32>{0, 100, 200, 300, 400, 500}));
}

TEST_F(Effects, LayersLieUnderOrOverAClipsCurrentFrame) {
  constexpr uint8 kKeeper[] = {Room::kKeeper};  // he stands on the third square
  room.playScript([&] {
    SceneClip under = clip, over = clip;
    // Under the clip, the keeper is covered by the third frame. Over it, he hides that frame, and
    // the R is missing.
    under.layersUnder = over.layersOver = kKeeper;
    expectSquaresIn(250, "ggR.");
    room.playSceneClip(under);
    expectSquaresIn(250, "gg..");
    room.playSceneClip(over);
  });
  // A check that never ran would pass unnoticed, so the script must have come to its end.
  EXPECT_TRUE(game.script().finished());
}

TEST_F(Effects, AKeySkipsToTheEndOfBothClips) {
  room.playScript([&] {
    game.script().wait(50).key(Common::kKeyReturn);
    EXPECT_LT(timeOf([&] { EXPECT_TRUE(room.playSceneClip(clip, &clip)); }), 100u);
    EXPECT_EQ(squares(), "gggR");
    // The clip has used up the key. Were the skip still set, the next clip would not be shown
    // either.
    EXPECT_FALSE(room.keys().skipped());

    // A strip clip shows just its current frame, so no grey squares are left behind.
    expectSquaresIn(150, ".R..");
    game.script().key(Common::kKeyEscape);
    EXPECT_LT(timeOf([&] { EXPECT_TRUE(room.playStripClip(Room::kStripClipChunk, Room::kClipFrames, 100)); }), 200u);
    EXPECT_EQ(squares(), "...R");

    EXPECT_FALSE(room.playSceneClip({.chunk = Room::kMissingChunk, .frames = 4}));
    game.takeWarnings();
  });
}

TEST_F(Effects, AnUnskippableClipIgnoresTheKeys) {
  SceneClip binding = clip;
  binding.skippable = false;
  game.script().wait(50).key(Common::kKeyReturn).wait(50).key(Common::kKeyEscape);
  room.playScript([&] { EXPECT_EQ(timeOf([&] { room.playSceneClip(binding); }), 400u); });
}

// Waiting, talking and waiting for speech must all keep the view moving. It covers 100 pixels in
// 500 ms, far from the 380 that would centre the actor at 700.
TEST_F(Effects, TheViewScrollsAtOnePaceWhateverAScriptWaitsFor) {
  const std::function<void()> kWaits[] = {
      [&] { room.waitSceneMillis(600); },
      [&] { room.say(1); },
      [&] {
        room.startRealtimeSpeakerLine(Room::kKeeper, 1);
        room.waitForRealtimeSpeech();
      },
  };
  room.playScript([&] {
    room.setActiveActorPose({700, 400});
    for (const auto &wait : kWaits) {
      room.view().moveTo(0);
      game.script().wait(500).call([&] { EXPECT_NEAR(room.viewportXOffset(), 100, 4) << &wait - kWaits; });
      wait();
      // Makes sure that the wait lasted beyond 500 ms; otherwise the check would fall into the
      // next round.
      ASSERT_TRUE(game.script().finished());
    }
  });
}

TEST_F(Effects, AFullscreenAnimationGivesTheRoomBack) {
  room.playScript([&] {
    room.view().moveTo(100);
    room.surfaces().setColour(SampleArt::kRed, {1, 2, 3});
    game.script().wait(150).key(Common::kKeyEscape).call([&] {
      EXPECT_EQ(room.viewportXOffset(), 0);
      // Two clip squares of 20 x 20 and a picture of 40 x 20 are all that is not black, so nothing
      // of the room shows through.
      EXPECT_EQ(blackPixels(), 640 * 480 - 2 * 20 * 20 - 40 * 20);
      EXPECT_NE(game.system().getPalette().rgb[3 * SampleArt::kRed], 4);
    });
    const auto play = [&] { room.playFullscreenDeltaAnimation(Room::kKeyChunk, 1, clip.chunk, clip.frames, 100); };
    // The Escape at 150 ms does not shorten the four frames of 100 ms.
    EXPECT_EQ(timeOf(play), 400u);
    room.presentFrame();
    EXPECT_EQ(room.viewportXOffset(), 100);
    EXPECT_EQ(blackPixels(), 0);
    // The room's own colour is back, a red of 1 that the system's palette holds as 4.
    EXPECT_EQ(game.system().getPalette().rgb[3 * SampleArt::kRed], 4);
  });
}

TEST_F(Effects, AClipOverlayAddsUpItsFramesOverTheRoom) {
  room.playScript([&] {
    ClipOverlay overlay(room, clip.chunk, clip.frames);
    // Going back from frame 2 to frame 0 must also remove the later squares, although each frame
    // only adds to the one before.
    for (const auto &[frame, letters] : {std::pair(2, "ggR."), std::pair(0, "R...")}) {
      overlay.setFrame(frame);
      room.drawPlayableComposite();
      overlay.draw();
      room.presentFrame();
      EXPECT_EQ(squares(), letters);
    }
  });
}

TEST_F(Effects, GuardsChangeTheRulesWhileTheyLive) {
  ASSERT_TRUE(room.load());
  {
    const OpenFloor floor(room);
    const HiddenActor outer(room);
    { const HiddenActor inner(room); }
    // Applying the scene's state again must not close the floor or show the actor while the guards
    // live. The end of the inner guard must not show him either.
    room.applySceneStateToHotspotsAndPatches();
    EXPECT_EQ(room.paletteRegionAt(10, 10), 1);
    EXPECT_TRUE(room.actor().hidden);
  }
  EXPECT_EQ(room.paletteRegionAt(10, 10), 0);
  EXPECT_FALSE(room.actor().hidden);
  // After keep, the end of the guard leaves the actor hidden.
  HiddenActor(room).keep();
  EXPECT_TRUE(room.actor().hidden);
}

TEST_F(Effects, OnlyAnInterruptibleWalkStopsOnTheWay) {
  room.playScript([&] {
    // The order matters: the first walk uses up the key by stopping, and the second goes on to 500
    // and leaves the skip set for the entry path below.
    for (const bool interruptible : {true, false}) {
      game.script().wait(200).key(Common::kKeyEscape);
      EXPECT_EQ(room.walkActiveActorTo({500, 400, kLeft}, 0, interruptible), !interruptible);
      EXPECT_EQ(room.actorPose().x == 500, !interruptible);
      EXPECT_EQ(room.keys().skipped(), !interruptible);
      EXPECT_FALSE(room.actor().walking());
    }
    EXPECT_EQ(timeOf([&] { room.runEntryPath({40, 420, kRight}, {300, 420}); }), 0u) << "the skip holds";
    EXPECT_EQ(room.actor().pose, (ActorPathFrame{300, 420, kRight, 0, 1}));
  });
}

TEST_F(Effects, AStillStaysUntilItIsDismissed) {
  game.data().setChunk(kTravelAndMediaArchive, 14, Bytes(kSceneBytes, 9));
  room.playScript([&] {
    room.view().moveTo(100);
    // The letter at 1000 ms does not close the still, but the click at 2000 does.
    game.script().wait(1000).call([&] { EXPECT_EQ(room.shownAt({350, 200}), 9); }).key('a').wait(1000).click(5, 5);
    EXPECT_NEAR(timeOf([&] { EXPECT_TRUE(room.showInventoryMedia(kDiaryStill)); }), 2000, 30);
    room.presentFrame();
    EXPECT_EQ(room.viewportXOffset(), 100);
    EXPECT_EQ(room.shownAt({350, 200}), SampleArt::kGrey);
  });
}

TEST_F(Effects, TheTapeTurnsThroughNineLinesUnlessItIsStopped) {
  Frames reels(InventoryMediaPlayer::kTapeFrames, {1, 1, Graphics::PixelFormat::createFormatCLUT8()});
  // Each reel frame is a single pixel of its own colour, so the pixel at 5,5 tells which one is
  // shown.
  for (size_t n = 0; n < reels.size(); ++n) reels[n].bytes[0] = 100 + n;
  game.data().setChunk(kTravelAndMediaArchive, 10, stripSprite(reels, {5, 5}));
  const auto play = [&] { EXPECT_TRUE(room.playZuzTapeRecording()); };
  room.playScript([&] {
    // 1250 ms fall into the second line, which lasts from 750 to 1500 and has the number 1.
    game.script().wait(1250).call([&] {
      EXPECT_EQ(room.shownAt({5, 5}), 101);
      EXPECT_EQ(room.speech().primary.overlay(), (SpeechOverlay{kSpeakerTextColour, 320, 80, {"Remark 81/1"}}));
      EXPECT_EQ(game.system().getPalette().rgb[3 * kSpeakerTextColour + 1], 4 * 40);
    });
    EXPECT_EQ(timeOf(play), 9 * 750u);

    game.script().wait(500).key(Common::kKeySpace);
    // The space key ends only the first line, at 500 ms, and the other eight run in full. Escape
    // ends the whole tape.
    EXPECT_EQ(timeOf(play), 500 + 8 * 750u);
    game.script().wait(500).key(Common::kKeyEscape);
    EXPECT_EQ(timeOf(play), 500u);
    EXPECT_FALSE(room.isPrimarySpeaking());
  });
}

TEST_F(Effects, AlteredItemsHaveOtherNames) {
  ASSERT_TRUE(room.load());
  const struct {
    uint8 owner, item, tool, wirePage;
    const char *name;
  } kCases[] = {{kOwnerDuz, 45, 3, 0, "Item 110"},  {kOwnerDuz, 45, 10, 0, "Item 45"}, {kOwnerDuz, 26, 3, 0, "Item 26"},
                {kOwnerDuz, 95, 0, 64, "Item 114"}, {kOwnerDuz, 95, 1, 63, "Item 95"}, {kOwnerZuz, 26, 3, 0, ""}};
  for (const auto &c : kCases) {
    room.setFlag(kMultiTool, c.tool);
    game.state().inventories[kOwnerDuz].artPage[DuzItem::kWire] = c.wirePage;
    EXPECT_EQ(room.inventoryItemName(c.owner, c.item), c.name);
  }
}

}  // namespace
}  // namespace Kestravel
