// What people see of the sample rooms comes from the scenes' tables, so every new scene is looked over here.
#include <gmock/gmock.h>

#include "core/scene_registry.h"
#include "graphics/indexed_surface.h"
#include "tests/support/sample_first_game.h"
#include "tests/support/sample_furnished_room.h"

namespace Kestravel {
namespace {

using testing::ElementsAre;

Common::Array<Common::String> namesIn(uint16 scene) {
  Common::Array<Common::String> names;
  for (const SampleThing &thing : thingsIn(FirstSample::playableConfig(scene).value())) names.push_back(thing.name);
  return names;
}

TEST(FurnishedRooms, NameTheirThingsAfterTheActions) {
  EXPECT_THAT(namesIn(7030), ElementsAre("Josephs Hall", "Garden", "Floor", "Bowl", "Draw Punch", "Bone"));
  EXPECT_THAT(namesIn(7050), ElementsAre("Josephs Hall", "Somebody", "Records", "Cloakroom Find"));
  EXPECT_THAT(namesIn(3020), ElementsAre("Forest Path", "Mace", "Machine Room"));
}

TEST(FurnishedRooms, ShowEveryThingInAPlaceOfItsOwn) {
  for (const SceneDefinition &scene : sceneDefinitions()) {
    const std::optional<PlayableSceneConfig> config = FirstSample::playableConfig(scene.firstState);
    if (!config) continue;
    SCOPED_TRACE(config->sceneId);
    const FurnishedRoom room(*config);
    const int left = config->viewport.minX, right = std::min<int>(config->viewport.maxX + kScreenWidth, kSceneWidth);
    Common::Array<Common::Rect> boxes;
    for (const SampleThing &thing : room.things()) {
      const Common::Rect box = room.box(thing.spot);
      EXPECT_NE(thing.name, "");
      EXPECT_TRUE(!box.isEmpty() && box.left >= left && box.right <= right) << thing.name;
      for (const Common::Rect &other : boxes) EXPECT_FALSE(box.intersects(other)) << thing.name;
      boxes.push_back(box);
    }
  }
}

}  // namespace
}  // namespace Kestravel
