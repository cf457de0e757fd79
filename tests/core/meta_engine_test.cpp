/*
 * Tests which edition the meta engine finds by the files in a folder, which engine object it makes
 * from a description, which picture a saved game gets, and where files are looked for. Detection
 * runs over a SampleGame folder with the rules that the meta engine supplies, while the later
 * tests hand it a description or a running game. Expected values stand in tables, and each loop
 * builds what it tests anew for its row.
 */
#include <gtest/gtest.h>

#include "tests/support/first_game.h"
#include "tests/support/test_files.h"
#include "velmora/engine/engine.h"

namespace Kestravel {
namespace {

using Common::Platform;

TEST(MetaEngine, DetectsEachEditionByItsFiles) {
  using Files = std::map<Common::Path, Bytes>;
  const Bytes data(1);
  const struct {
    Files files;
    const char *gameId;  // null: no game
    const char *edition = "";
    uint32 flags = 0;
    const char *extra = "";
    Platform platform = Platform::kWindows;
  } cases[] = {
      {{{"RESOURCE.F35", data}, {"RESOURCE.D00", data}, {"RESOURCE.D05", data}}, "velmora", "velmora"},
      {{{"RESOURCE.D05", data}}, "velmora", "velmora-museum-demo", 1},
      {{{"resource.e03", data}}, "velmora", "velmora-demo", kDemoFlag},
      {{{"RESOURCE.D00", data}, {"RESOURCE.A01", data}, {"RESOURCE.I02", Bytes(0x78300)}},
       "kestravel",
       "kestravel",
       0,
       "1st edition"},
      {{{"RESOURCE.D00", data}, {"RESOURCE.A01", data}, {"RESOURCE.I02", Bytes(0x4B300)}},
       "kestravel",
       "kestravel",
       0,
       "1st edition"},
      {{{"RESOURCE.D00", data}, {"RESOURCE.A01", data}, {"RESOURCE.I02", data}, {"RESOURCE.E03", data}},
       "kestravel",
       "kestravel"},
      {{{"RESOURCE.D00", data}, {"RESOURCE.D05", data}, {"QUORVELS.EXE", windowsProgram(0x401000, data)}},
       "kestravel",
       "kestravel-demo",
       kDemoFlag},
      {{{"RESOURCE.D00", data}, {"QUORVELS.EXE", Bytes(100)}},
       "kestravel",
       "kestravel-demo",
       kDemoFlag,
       "",
       Platform::kDOS},
      {{{"RESOURCE.A01", data}}, nullptr},
  };
  const VirtualSystem system;
  for (const auto &c : cases) {
    // The pointer difference is the row's index from 0, which a failure then prints.
    SCOPED_TRACE(&c - cases);
    // A new folder for each row, so that files of an earlier row cannot decide a later one.
    SampleGame folder;
    for (const auto &[name, bytes] : c.files) folder.set(name, bytes);
    const auto game = detectGame(KestravelMetaEngine().getDetectionRules(), folder);
    // Both sides are false for a row without a game, and the next line then skips the fields, as
    // there is nothing to read them from.
    ASSERT_EQ(game.has_value(), c.gameId != nullptr);
    if (!game) continue;
    EXPECT_STREQ(game->gameId, c.gameId);
    EXPECT_EQ(KestravelMetaEngine().getEdition(*game), c.edition);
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
  // An empty extra sets the full edition apart from the 1st edition, which has the same game id.
  EXPECT_STREQ(game->extra, "");
  EXPECT_EQ(game->flags, 0u);
}

TEST(MetaEngine, SavedGamesShowTheRoomAndNotTheOptionsMenu) {
  FirstGame game;
  game.prepare();
  // Changes only entry 0 of the palette, so the picture changes colour without being drawn again.
  const auto showColour = [&](Bytes rgb) { game.system().setPalette(rgb.data(), 0, 1); };
  const auto thumbnailColour = [] {
    Graphics::ManagedSurface thumb;
    thumb.create(Graphics::kThumbnailWidth, Graphics::kThumbnailHeight, Graphics::PixelFormat::createFormatRGB565());
    EXPECT_TRUE(KestravelMetaEngine().getSavegameThumbnail(thumb));
    // The last two bytes are the bottom right pixel. In RGB565 pure red is 31 << 11 = 0xF800 and
    // pure blue is 31 = 0x001F.
    return Common::ByteReader(thumb.bytes, thumb.bytes.size() - 2).u16();
  };

  showColour({255, 0, 0});
  EXPECT_EQ(thumbnailColour(), 0xF800);
  // From here the stored picture is used, so it stays red although the screen turns blue. Once it
  // is dropped, the thumbnail comes from the screen again.
  game.engine().captureLastGameplayThumbnail();
  showColour({0, 0, 255});
  EXPECT_EQ(thumbnailColour(), 0xF800);

  game.engine().dropLastGameplayThumbnail();
  EXPECT_EQ(thumbnailColour(), 0x001F);
}

TEST(MetaEngine, CreatesTheEngineAndEditionOfTheDescription) {
  using Velmora::VelmoraGameType;
  VirtualSystem system;
  const KestravelMetaEngine meta;
  // Has to come before the settings are read at the end of the test, which expects these defaults
  // to be on.
  meta.registerDefaultSettings("velmora");
  const std::map<uint32, VelmoraGameType> editions = {{0, VelmoraGameType::kFull},
                                                      {kDemoFlag, VelmoraGameType::kShackDemo},
                                                      {kDemoFlag | 1, VelmoraGameType::kMuseumDemo}};
  for (const auto &[flags, type] : editions) {
    const auto engine =
        meta.createInstance(system, {"velmora", "", Common::Language::kEnglish, Platform::kWindows, flags});
    // A cast to a reference throws std::bad_cast if the engine is of another class, so the cast is
    // a check too.
    EXPECT_EQ(dynamic_cast<Velmora::VelmoraEngine &>(*engine).gameType(), type);
  }
  for (const char *extra : {"1st edition", "", static_cast<const char *>(nullptr)}) {
    const auto engine =
        meta.createInstance(system, {"other", extra, Common::Language::kItalian, Platform::kWindows, 0});
    // Null is tested before the first character is read. A null and an empty extra both mean that
    // it is not the first edition.
    EXPECT_EQ(dynamic_cast<KestravelEngine &>(*engine).isFirstEdition(), extra && *extra);
  }

  for (const char *key : {"subtitles", "restored_content", "positional_audio", "velmora_antialias"}) {
    EXPECT_TRUE(system.config().getBool(key)) << key;
  }
  EXPECT_EQ(meta.initKeymaps("velmora").size(), 1u);
  EXPECT_TRUE(meta.initKeymaps("kestravel").empty());
}

TEST(MetaEngine, OnlyDemosLookInTheFoldersBesideTheirs) {
  const struct {
    uint32 flags;
    Platform platform;
    Common::String found;
  } cases[] = {{0, Platform::kDOS, "A"}, {kDemoFlag, Platform::kWindows, "ABC"}, {kDemoFlag, Platform::kDOS, "ABCD"}};
  for (const auto &c : cases) {
    VirtualSystem system;
    const Common::FSNode disc = system.userFolder() / "disc";
    // Each file lies in a folder of its own and is named by one letter, so the letters found below
    // tell which folders are searched. The game itself runs from demo/.
    for (const char *file : {"demo/A", "quorvels/B", "win/QUORVELS/C", "dos/CD/1/QUORVELS/D"})
      writeFile(disc / file, {1});
    KestravelMetaEngine meta;
    const GameRunner runner(system, meta, {"kestravel", "", Common::Language::kSpanish, c.platform, c.flags},
                            disc / "demo/");

    Common::String found;
    // The names carry no folder, so a file exists here only if its folder is among those searched.
    for (const char *name : {"A", "B", "C", "D"}) found += Common::File::exists(name) ? name : "";
    EXPECT_EQ(found, c.found);
  }
}

}  // namespace
}  // namespace Kestravel
