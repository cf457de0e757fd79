#include <gtest/gtest.h>

#include "tests/support/first_game.h"

namespace Kestravel {
namespace {

using Common::Platform;

TEST(MetaEngine, DetectsEachEditionByItsFiles) {
  using Files = std::map<Common::Path, Bytes>;
  const Bytes data(1);
  const struct {
    Files files;
    const char *gameId;  // null: no game
    uint32 flags = 0;
    const char *extra = "";
    Platform platform = Platform::kWindows;
  } cases[] = {
      {{{"RESOURCE.F35", data}, {"RESOURCE.D00", data}, {"RESOURCE.D05", data}}, "velmora"},
      {{{"RESOURCE.D05", data}}, "velmora", 1},
      {{{"resource.e03", data}}, "velmora", kDemoFlag},
      {{{"RESOURCE.D00", data}, {"RESOURCE.A01", data}, {"RESOURCE.I02", Bytes(0x78300)}}, "kestravel", 0, "1st edition"},
      {{{"RESOURCE.D00", data}, {"RESOURCE.A01", data}, {"RESOURCE.I02", Bytes(0x4B300)}}, "kestravel", 0, "1st edition"},
      {{{"RESOURCE.D00", data}, {"RESOURCE.A01", data}, {"RESOURCE.I02", data}, {"RESOURCE.E03", data}}, "kestravel"},
      {{{"RESOURCE.D00", data}, {"RESOURCE.D05", data}, {"QUORVELS.EXE", windowsProgram(0x401000, data)}}, "kestravel", kDemoFlag},
      {{{"RESOURCE.D00", data}, {"QUORVELS.EXE", Bytes(100)}}, "kestravel", kDemoFlag, "", Platform::kDOS},
      {{{"RESOURCE.A01", data}}, nullptr},
  };
  const VirtualSystem system;
  for (const auto &c : cases) {
    SCOPED_TRACE(&c - cases);
    SampleGame folder;
    for (const auto &[name, bytes] : c.files) folder.set(name, bytes);
    const auto game = detectGame(KestravelMetaEngine().getDetectionRules(), folder);
    ASSERT_EQ(game.has_value(), c.gameId != nullptr);
    if (!game) continue;
    EXPECT_STREQ(game->gameId, c.gameId);
    EXPECT_EQ(game->flags, c.flags);
    EXPECT_STREQ(game->extra, c.extra);
    EXPECT_EQ(game->platform, c.platform);
  }
}

TEST(MetaEngine, TheSampleGameIsTheFullEdition) {
  const VirtualSystem system;
  const auto game = detectGame(KestravelMetaEngine().getDetectionRules(), *SampleGame::first());
  ASSERT_TRUE(game);
  EXPECT_STREQ(game->gameId, "kestravel");
  EXPECT_STREQ(game->extra, "");
  EXPECT_EQ(game->flags, 0u);
}

TEST(MetaEngine, SavedGamesShowTheRoomAndNotTheOptionsMenu) {
  FirstGame game;
  game.prepare();
  const auto showColour = [&](Bytes rgb) { game.system().setPalette(rgb.data(), 0, 1); };
  const auto thumbnailColour = [] {
    Graphics::ManagedSurface thumb;
    thumb.create(Graphics::kThumbnailWidth, Graphics::kThumbnailHeight, Graphics::PixelFormat::createFormatRGB565());
    EXPECT_TRUE(KestravelMetaEngine().getSavegameThumbnail(thumb));
    return Common::ByteReader(thumb.bytes, thumb.bytes.size() - 2).u16();
  };

  showColour({255, 0, 0});
  EXPECT_EQ(thumbnailColour(), 0xF800);
  game.engine().captureLastGameplayThumbnail();
  showColour({0, 0, 255});
  EXPECT_EQ(thumbnailColour(), 0xF800);

  Common::Event event;
  game.system().getEventManager().pushEvent({Common::EventType::kMainMenu});
  game.engine().nextInput(event, MainMenu::kSavesAndLoads);
  EXPECT_EQ(thumbnailColour(), 0x001F) << "the main menu must not save an old picture";
}

}  // namespace
}  // namespace Kestravel
