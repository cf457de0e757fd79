// For the clips that begin on a picture of the room with the actor in it, and paint him out themselves.
#pragma once

#include "scene/playable_scene.h"

namespace Kestravel {

// While it lives, the pieces in front of the actor are a part of the background, and so is he unless he is hidden.
class ClipBackdrop : SceneGuard {
public:
  explicit ClipBackdrop(PlayableScene &scene) : SceneGuard(scene) {
    SceneSurfaceState &surfaces = scene.surfaces();
    surfaces.drawList().begin();
    scene.drawActor();
    scene.drawCustomActorForegroundComposite();
    const Graphics::Surface &picture = surfaces.scene();
    surfaces.paintBackground().copyFrom(picture, 0, 0, kWholeScene);
  }
  ~ClipBackdrop() { _scene.applySceneStateToHotspotsAndPatches(); }
};

}  // namespace Kestravel
