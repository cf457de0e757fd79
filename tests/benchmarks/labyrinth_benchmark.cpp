// A whole pass in the labyrinth, whose light is painted by hand, while the actor walks.
// The limit is 20 copies of one scene picture.
#include "scene/playable_scene.h"
#include "tests/benchmarks/baseline.h"
#include "tests/support/first_game.h"

namespace Kestravel {
namespace {

void labyrinthPass(benchmark::State &state) {
  FirstGame game;
  game.beginAs(kOwnerDuz);
  game.untilIdle().call([&] {
    PlayableScene &room = game.scene<PlayableScene>();
    measureAgainstMemcpy(state, kSceneBytes, [&] {
      if (!room.actor().walking())
        room.startConcurrentActorPath({int16(room.actorPose().x < 400 ? 589 : 249), 244, kKeepFacing});
      room.advanceGameplayLoop(SceneActor::kStepMillis);
      room.presentAnimationFrame();
    });
  });
  game.stop();
  game.play(2062);
}

BENCHMARK(labyrinthPass);

}  // namespace
}  // namespace Kestravel
