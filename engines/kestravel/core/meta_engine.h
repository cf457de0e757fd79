// What the plug-in tells the host about both games, and which engine plays them.
#pragma once

#include "host/engine/meta_engine.h"

namespace Kestravel {

// Has no fields of its own: one object answers for both games and tells them apart by the
// description or target passed in.
class KestravelMetaEngine : public AdvancedMetaEngine {
public:
  const char *getName() const override { return "kestravel"; }
  // The rules cover both games in one list.
  std::span<const DetectionRule> getDetectionRules() const override;
  std::unique_ptr<Engine> createInstance(OSystem &system, const ADGameDescription &game) const override;
  Common::String getEdition(const ADGameDescription &game) const override;
  const char *getTitle(const Common::String &target) const override;
  void registerDefaultSettings(const Common::String &target) const override;
  Common::KeymapArray initKeymaps(const Common::String &target) const override;
  std::span<const GUI::ExtraGuiOption> getAdvancedExtraGuiOptions() const override;
  // The only answer here that depends on which engine is running.
  bool getSavegameThumbnail(Graphics::Surface &thumb) const override;
};

}  // namespace Kestravel
