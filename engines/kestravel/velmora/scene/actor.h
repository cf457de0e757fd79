// Draws the player's figure: scaled, lit, and hidden behind what stands before it.
#pragma once

#include <algorithm>

#include "velmora/media/animation.h"
#include "velmora/media/pictures.h"
#include "velmora/media/resident.h"
#include "velmora/scene/room.h"

namespace Kestravel::Velmora {

// setFrame() poses the figure from the model and setActionFrame() from the loaded action; each
// replaces the pose before it, and draw() shows the last one set.
class VelmoraActor {
public:
  static constexpr float kFullHeight = 455;
  // In proportion to the height: 455 gives 255 and 182 gives 102; taller figures are held at 255.
  static uint8 footstepVolume(float height) { return uint8(std::clamp(height * 255 / kFullHeight, 0.f, 255.f)); }
  static constexpr int kNoHead = -1;

  struct RenderParams {
    Common::Point feet, view;
    float height = kFullHeight;
    Light light{100, 100, 100};
    // Entry n belongs to mask zone n + 1, which hides the figure while the entry is at least
    // `feet.y`.
    std::array<int16, 9> depth{};
    bool antialias = true;

    bool operator==(const RenderParams &) const = default;
  };

  bool load(VelmoraResidentArchive &archive, uint16 model);
  bool loadAction(VelmoraResidentArchive &archive, uint16 action, uint16 frames);
  void setFrame(uint8 direction, uint8 cel, int head = kNoHead);  // cel 0 stands, 1 to 12 walk
  void setActionFrame(unsigned frame);
  void draw(DrawTarget surface, const RenderParams &params, const std::shared_ptr<const VelmoraMask> &mask) const;

private:
  struct Pose {
    VelmoraAnimation body, head;
    unsigned bodyFrame = 0, headFrame = 0;

    bool operator==(const Pose &) const = default;
  };

  // One pose at full size in its light, ready to be scaled.
  struct Canvas {
    struct Extent {
      // Starts empty, so that min and max take the ends of the first run as they are.
      int left = INT16_MAX, right = 0;
    };

    void show(const Pose &newPose, Light newLight);
    void clear();
    void paint(const VelmoraAnimation &animation, unsigned frame);
    void scaleOnto(Graphics::Surface &part, Common::Point offset, const RenderParams &params,
                   const VelmoraMask &mask) const;

    Pose pose;
    Light light{};
    Common::Array<uint32> texels;
    Common::Array<Extent> rows;
  };

  VelmoraAnimation _model, _action;
  Pose _pose;
  // Mutable because draw() is const, yet this cache is repainted when pose or light has changed.
  mutable Canvas _canvas;
};

}  // namespace Kestravel::Velmora
