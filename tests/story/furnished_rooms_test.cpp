// What people see of the sample rooms comes from the scenes' tables, so every new scene is looked over here.
#include <gmock/gmock.h>

#include "core/scene_registry.h"
#include "graphics/indexed_surface.h"
#include "scene/playable_scene.h"
#include "tests/support/first_game.h"
#include "tests/support/sample_first_game.h"
#include "tests/support/sample_first_rehearsal.h"
#include "tests/support/sample_furnished_room.h"

namespace Kestravel {
namespace {

using testing::ElementsAre;

// Each entry reads "deed / name", in the order that thingsIn gives. A scene without a playable
// config makes value() throw, which fails the test that asked for it.
Common::Array<Common::String> namesIn(uint16 scene) {
  Common::Array<Common::String> names;
  for (const SampleThing &thing : thingsIn(FirstSample::playableConfig(scene).value()))
    names.push_back(thing.deed + " / " + thing.name);
  return names;
}

// ElementsAre compares the order and the number of entries too, so a thing that is added, dropped
// or moved in one of these scenes needs its line here changed with it.
TEST(FurnishedRooms, NameTheirThingsAfterTheActions) {
  EXPECT_THAT(namesIn(7030), ElementsAre("Walk to / Joseph's Hall", "Walk to / Garden", "Open / Floor", "Take / Bowl",
                                         "Draw: Bowl Thing / Punch", "Take / Bone"));
  EXPECT_THAT(namesIn(7010),
              ElementsAre("Walk to / Bowl Hall", "Walk to / Gate", "Give: Bone / Dog", "Talk with / Musician"));
  EXPECT_THAT(namesIn(3020), ElementsAre("Walk to / Forest Path", "Take / Mace", "Walk to / Machine Room"));
}

// A patch makes the box of what is gone faint.
TEST(FurnishedRooms, FindThePatchesThatShowWhatIsGone) {
  // The outer key is the scene and the inner one the patch. A thing may stand under several
  // patches: in scene 1030 the Bowl is under 6, 11 and 12. The maps are compared whole, so a patch
  // too many fails as well.
  const std::map<uint16, std::map<uint8, Common::Array<Common::String>>> goneWithPatches = {
      {3020, {{8, {"Mace"}}}},
      {3090, {{7, {"Salt Shaker"}}, {8, {"Dowsing Rod"}}}},
      {1030,
       {{6, {"Bowl", "Lemon Slice"}},
        {11, {"Bowl", "Shrinking Man"}},
        {12, {"Bowl", "Lemon Slice", "Shrinking Man"}},
        {kNoPatch, {"Lemon Slice", "Shrinking Man"}}}},
  };
  for (const auto &[scene, expected] : goneWithPatches) {
    const FurnishedRoom room(FirstSample::playableConfig(scene).value());
    std::map<uint8, Common::Array<Common::String>> names;
    // Patches come with spot numbers, which are turned into names here. The result of find is used
    // at once, so a spot must belong to one of the room's things.
    for (const auto &[patch, spots] : spotsGoneWithPatches(room, room.things()))
      for (const uint8 spot : spots)
        names[patch].push_back(std::ranges::find(room.things(), spot, &SampleThing::spot)->name);
    EXPECT_EQ(names, expected) << scene;
  }
}

// The replacement begins right after load(), with no frame played, and must leave the hero's own
// figure in place.
TEST(FurnishedRooms, KeepTheHeroInSightWhileHeTakesAThing) {
  FirstGame game(FirstGame::kEnglish, SampleGame::Look::kLabelled);
  game.state().mainFlowState = 1030;
  const std::unique_ptr<GameScene> scene = findSceneDefinition(1030)->create(game.prepare());
  auto &banquetHall = dynamic_cast<PlayableScene &>(*scene);
  ASSERT_TRUE(banquetHall.load());
  banquetHall.overlay().beginActorReplacement(7, 14);
  EXPECT_FALSE(banquetHall.actorReplaced());
}

// Scenes without a playable config are passed over. The trace names the scene, since the messages
// below name just the thing.
TEST(FurnishedRooms, ShowEveryThingInAPlaceOfItsOwn) {
  for (const SceneDefinition &scene : sceneDefinitions()) {
    const std::optional<PlayableSceneConfig> config = FirstSample::playableConfig(scene.firstState);
    if (!config) continue;
    SCOPED_TRACE(config->sceneId);
    const FurnishedRoom room(*config);
    // What can be seen reaches from the leftmost view to the right edge of the rightmost one, cut
    // off at the width of the scene.
    const int left = config->viewport.minX, right = std::min<int>(config->viewport.maxX + kScreenWidth, kSceneWidth);
    Common::Array<Common::Rect> boxes;
    for (const SampleThing &thing : room.things()) {
      const Common::Rect box = room.box(thing.spot);
      EXPECT_NE(thing.name, "");
      EXPECT_TRUE(!box.isEmpty() && box.left >= left && box.right <= right) << thing.name;
      // A box is compared with those before it and added afterwards, so it never meets itself and
      // a pair is tested once.
      for (const Common::Rect &other : boxes) EXPECT_FALSE(box.intersects(other)) << thing.name;
      boxes.push_back(box);
    }
  }
}

}  // namespace
}  // namespace Kestravel
