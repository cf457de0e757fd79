/*
 * Points every elevator button at the inside pose for kUse and at the outside pose for any other
 * verb.
 */
#include "chapter5/elevator.h"

#include "scene/playable_scene.h"

namespace Kestravel {

void setButtonTargets(PlayableScene &scene, const ElevatorButtons &buttons, uint8 verb) {
  const SceneActorPose place = verb == kUse ? buttons.inside : buttons.outside;
  for (const uint8 item : buttons.items) scene.hotspots().setActionInteraction(item, {place.x, place.y}, place.facing);
}

}  // namespace Kestravel
