#include "velmora/scene/scene.h"

#include <utility>

namespace Kestravel::Velmora {

void VelmoraPresentation::handlePresentationEvent(const Common::Event &event) {
  using Common::EventType;
  if (event.type == EventType::kLeftButtonDown || event.type == EventType::kRightButtonDown) _skipLine = true;
  if (event.type != EventType::kActionStart) return;
  if (event.action == kCancelAction) _skipAll = true;
  if (event.action == kSkipLineAction) _skipLine = true;
  if (event.action == kGameMenuAction) _skipAll = _skipLine = false;
}

void VelmoraPresentation::processPresentationInput(uint32 now) {
  const bool all = std::exchange(_skipAll, false);
  const bool line = std::exchange(_skipLine, false);
  if (all)
    skipPresentation(now);
  else if (line)
    skipPresentationSpeech(now);
}

Graphics::ManagedSurface VelmoraScene::picture() {
  Graphics::ManagedSurface screen(kVelmoraScreenWidth, kVelmoraScreenHeight, kVelmoraPixelFormat);
  draw(screen);
  return screen;
}

}  // namespace Kestravel::Velmora
