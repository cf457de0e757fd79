// What happens to a room besides its scripts: its end, the travel screen, another language.
#include "sound/music_player.h"
#include "tests/scene/table_room.h"

using namespace Kestravel;

namespace {

// Leaving through a door fades to black and saves no pose. A requested restart skips the fade and
// keeps the pose, but the music ends either way.
TEST(SceneVisit, ExitEffectsRunUnlessAGameWasLoaded) {
  for (const bool loaded : {false, true}) {
    SCOPED_TRACE(loaded);
    FirstGame game;
    PlayableSceneConfig config = TableRoom::plain();
    config.exit = {.fadeToBlack = true, .stopMusic = true};
    TableRoom room(game, config);
    // Runs inside play(), once the room is idle, because the exit is reached only from a running
    // room.
    game.untilIdle().call([&] {
      game.engine().gameplayMusic().playMusicCue(11, 100, true);
      if (loaded)
        game.engine().requestSceneRestart();
      else
        room.leaveTo(7072);
    });

    ASSERT_TRUE(game.play(room));
    EXPECT_FALSE(game.engine().gameplayMusic().isPlaying());
    EXPECT_EQ(room.surfaces().colour(kActorTextColour) != Rgb6(), loaded);
    EXPECT_EQ(game.state().hasSavedActorPose, loaded);
  }
}

TEST(SceneVisit, TheTravelScreenCanComeBackToWhereTheActorStood) {
  FirstGame game;
  TableRoom room(game, TableRoom::plain());
  game.untilIdle().call([&] {
    room.setActiveActorPose({321, 432, kLeft});
    room.requestTravelScreenSelection();
  });

  ASSERT_TRUE(game.play(room));
  EXPECT_EQ(game.state().mainFlowState, kTravelScreenState);
  EXPECT_EQ(game.state().savedActorPoseState, TableRoom::kState);
  EXPECT_EQ(game.state().savedActorX, 321);
  // Scene 7080 leaves a 7 here.
  EXPECT_EQ(game.state().flag(kTravelOrigin), 7);
}

TEST(SceneVisit, ANewDestinationIsShownOnceAndTheRoomComesBack) {
  FirstGame game;
  TableRoom room(game, TableRoom::plain());
  ASSERT_TRUE(room.load());
  room.presentAnimationFrame();
  const Graphics::Surface &screen = game.system().getScreen();
  // Copies the pixels, since the surface itself is drawn over while the destination is shown.
  const Bytes before(screen.pixels, screen.pixels + screen.h * screen.pitch);
  const uint32 start = game.system().millis();

  EXPECT_TRUE(room.unlockTravelDestination(kTravelToCastle));
  EXPECT_FALSE(room.unlockTravelDestination(kTravelToCastle));
  // Covers both calls: the first takes the five seconds, and the second returns false without
  // showing anything.
  EXPECT_NEAR(game.system().millis() - start, 5000, 100);
  EXPECT_TRUE(std::equal(before.begin(), before.end(), screen.pixels));
}

TEST(SceneVisit, AnotherLanguageRenamesTheHotspotsOrLeavesThemAlone) {
  FirstGame game(FirstGame::kSpanish);
  TableRoom room(game, TableRoom::plain());
  room.look = [](SceneLook &look) { look.name(2, 5); };
  ASSERT_TRUE(room.load());

  ASSERT_TRUE(game.engine().setSubtitleLanguage("it"));
  room.refreshTranslatedText();
  // The look gives hotspot 2 the name of 5, and that has to hold in the new language too.
  EXPECT_EQ(room.hotspots().itemName(2), "Punto 5");

  // Without its archive the refresh fails with a warning, and the Italian texts read before stay
  // in use.
  game.data().remove(kTextArchive);
  room.refreshTranslatedText();
  EXPECT_EQ(game.takeWarnings().back(), "Unable to refresh Scene 7080 text after changing language");
  EXPECT_EQ(room.text().inventoryItemName(3), "Oggetto 3");
}

}  // namespace
