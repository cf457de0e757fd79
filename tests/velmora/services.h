// What the engine hands to films, interface and presentations, on the sample game but without the engine.
#pragma once

#include <gtest/gtest.h>

#include "host/system/virtual_system.h"
#include "tests/support/sample_second_game.h"
#include "velmora/interface/layout.h"
#include "velmora/inventory/inventory.h"
#include "velmora/media/audio.h"
#include "velmora/media/strings.h"

namespace Kestravel::Velmora {

struct Services {
  explicit Services(VelmoraGameType type = VelmoraGameType::kFull)
      : audio(system.getMixer(), type), story{.gameType = type}, inventory(strings, story) {
    EXPECT_TRUE(strings.load(Common::Language::kEnglish));
    system.initGraphics(kVelmoraScreenWidth, kVelmoraScreenHeight, Graphics::PixelFormat::createFormatRGB565());
  }

  std::shared_ptr<SampleGame> data = sampleSecondGame(VelmoraGameType::kFull);
  VirtualSystem system{data};
  VelmoraStrings strings;
  VelmoraAudio audio;
  VelmoraSaveState story;
  VelmoraInventory inventory;
};

inline Graphics::ManagedSurface plainPicture(int width, int height, uint16 colour) {
  Graphics::ManagedSurface picture(width, height, Graphics::PixelFormat::createFormatRGB565());
  picture.fillRect(picture.bounds(), colour);
  return picture;
}

inline uint16 pixelAt(const Graphics::Surface &surface, Common::Point point) {
  return surface.getPixel(point.x, point.y);
}

}  // namespace Kestravel::Velmora
