// How the game's own scenes use the framework where a table of story cases cannot see it: sounds, view, floor, colours.
#include "cutscenes/office.h"
#include "tests/story/story_game.h"

namespace Kestravel {
namespace {

TEST(RoomHabits, TheGardenScrollsOnlyAfterZuzHasWalkedIn) {
  // The script is queued first and runs in visit(), so game.room() is asked for inside its
  // callbacks. until() calls back until it gets true, so the view is checked throughout the walk.
  StoryGame game(7010);
  game.script().wait(20).until([&] {
    if (!game.room().actor().walking()) return true;
    EXPECT_EQ(game.room().viewportXOffset(), 0);
    return false;
  });
  game.untilIdle().call([&] { EXPECT_EQ(game.room().viewportXOffset(), 388 - 324); });
  game.visit();
}

TEST(RoomHabits, ARoomOpensWhereTheWalkInBegins) {
  const struct {
    uint16 state;
    int view;
    Common::Array<Fact> given = {};
  } kArrivals[] = {{2071, 168, {{kLabyrinthExitRemarks, 2}}}, {3071, 104}, {4041, 184}, {6072, 136}, {8011, 208}};
  for (const auto &arrival : kArrivals) {
    SCOPED_TRACE(arrival.state);
    StoryGame game(arrival.state);
    game.given(arrival.given);
    game.script().wait(20).until([&] {
      // Checked up to the call that finds the actor walking or the cursor free, so a view that
      // starts elsewhere and jumps into place fails.
      EXPECT_EQ(game.room().viewportXOffset(), arrival.view);
      return game.room().actor().walking() || game.engine().cursor().isInteractiveMode();
    });
    game.visit();
  }
}

TEST(RoomHabits, ZuzStandsAtADoorWhileItIsHeard) {
  constexpr uint16 kGoBack = 301;
  StoryGame game(7070);
  // At 11025 bytes a second the door sounds for one second, so the look 100 ms after its start
  // falls well inside it.
  game.data().set("RESOURCE.S07", soundBankOf(1000, {{kDoorOpensSound, Bytes(11025)}, {11, Bytes(2)}}));
  game.arrive().call([&] {
    const SceneActorPose pose = game.room().actorPose();
    game.room().startPlayerDirectedActorPath({int16(pose.x - 97), pose.y, kKeepFacing}, 0, kGoBack);
  });
  game.script().until([&] { return game.room().ambience().channel().isPlaying(); }).wait(100).call([&] {
    const Graphics::Surface &screen = game.system().getScreen();
    // A copy, because screen refers to the live surface that the next frame is drawn into.
    const Bytes seen(screen.pixels, screen.pixels + screen.pitch * screen.h);
    game.room().presentAnimationFrame();
    EXPECT_TRUE(std::ranges::equal(seen, std::span(screen.pixels, seen.size())));
  });
  game.visit();
}

TEST(RoomHabits, ZuzTakesAStepOnTheSpotWhenSheLeavesTheCloakroom) {
  StoryGame game(7041);
  // The blocking walk at 20 ms shows that she does take the step; the final pose alone would not.
  game.script().wait(20).call([&] { EXPECT_EQ(game.room().actor().walk(), SceneActor::Walk::kBlocking); });
  game.untilIdle().call([&] { EXPECT_EQ(game.room().actorPose(), (SceneActorPose{600, 306, kLeft})); });
  game.visit();
}

TEST(RoomHabits, DrawingPunchIsHeardAlsoWhenSheHasSomeAlready) {
  StoryGame game(7030);
  // About nine seconds long, so that it still sounds when the bowl has gone from the inventory.
  game.data().set("RESOURCE.S07", soundBank(30, Bytes(100'000)));
  game.given({with(ZuzItem::kBowlFind), with(ZuzItem::kPunch)});
  game.arrive();
  game.act(313).until([&] { return !game.room().hasInventoryItem(ZuzItem::kBowlFind); });
  game.script().call([&] { EXPECT_TRUE(game.room().ambience().channel().isPlaying()); });
  game.visit();
}

TEST(RoomHabits, AClosedRegionEndsTheFloorSearchOfSomeRooms) {
  constexpr uint8 kSpot = 20, kClosedRegion = 9;
  const struct {
    uint16 state;
    bool reachesFloor;
  } kCases[] = {{7050, false}, {1013, false}, {7030, true}};
  for (const auto &c : kCases) {
    StoryGame game(c.state);
    game.arrive().call([&] {
      PlayableScene &room = game.room();
      const Common::Point click = game.pointOn(kSpot);
      // x is moved into the walk area first, because the closed region must lie under the point
      // where the search starts.
      int x = std::clamp(click.x, room.config().walkArea.minX, room.config().walkArea.maxX), y = click.y;
      // The row maps mask values to regions, so this closes every pixel that has the value found
      // under the point.
      room.surfaces().changeRow(MaskRow::kRegion)[room.savedFramebuffer().getPixel(x, y)] = kClosedRegion;
      EXPECT_EQ(room.adjustCustomWalkTargetToFloorMask(x, y), c.reachesFloor) << c.state;
    });
    game.visit();
  }
}

TEST(RoomHabits, TheOfficeOpensWithTheColourOfDuzsVoice) {
  StoryGame game(9100);
  game.data().setChunk(kOfficeArchive, 1, Bytes(kPaletteBytes, 1));
  int red = 0;
  // The palette is all ones, so the red of the voice colour has to come from the scene itself. It
  // is read at 100 ms, before Escape ends the scene.
  game.at(100, [&] { red = ScreenProbe::red(kOutsideVoiceColour); }).key(Common::kKeyEscape);
  EXPECT_TRUE(game.play());
  EXPECT_EQ(red, kDuzColour.red);
}

}  // namespace
}  // namespace Kestravel
