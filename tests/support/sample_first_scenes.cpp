// The first sample game's scene archives. Scenes join by the registry; unusual kinds of chunks stand here,
// and what a scene needs beyond them in its file of sample_scenes/.
#include <set>

#include "core/engine.h"
#include "core/scene_registry.h"
#include "graphics/indexed_surface.h"
#include "host/system/virtual_system.h"
#include "resources/chunk_archive.h"
#include "scene/playable_scene.h"
#include "tests/support/formats.h"
#include "tests/support/sample_art.h"
#include "tests/support/sample_first_game.h"
#include "tests/support/sample_furnished_room.h"
#include "tests/support/sample_scene.h"

using namespace Kestravel;
using FirstSample::blank;
using FirstSample::kFillerSize;
using Look = SampleGame::Look;

namespace {

constexpr uint16 kFirstCutscene = 9000;

// Says how put() fills a chunk. The plain look replaces some kinds with zeros of the filler's
// size, while kFullPicture and kZeros keep their sizes in both looks, for scenes that depend on
// them.
enum Content : uint8 {
  kPicture,      // filler for tests
  kFullPicture,  // `size` bytes, or those of a scene
  kPalette,
  kRuns,
  kTable,
  kZeros,   // `size` of them
  kStrips,  // of `size` frames
  kTitle,   // a title card's block list
  kAbsent,  // from this chunk on
};

// Replaces what build() puts into the listed chunks of one scene by default. A scene may have
// several rows, applied from top to bottom, so a later row wins over an earlier one for the same
// chunk.
struct Oddity {
  uint16 scene;
  std::initializer_list<int> chunks;
  Content content;
  uint32 size = 0;
};

// clang-format off
const Oddity kOddities[] = {
    {1000, {2}, kTitle}, {1000, {4}, kStrips, 71},
    {1030, {8}, kPalette},
    {1090, {5}, kPicture}, {1090, {6}, kPalette}, {1090, {7}, kTable},
    {2000, {3}, kTitle},
    {2050, {5}, kPalette},
    {3000, {2}, kTitle},
    {3070, {33}, kPicture}, {3070, {34}, kPalette},
    {3110, {1}, kZeros, 744}, {3110, {20}, kZeros, 360},
    {4000, {2}, kTitle}, {4010, {5}, kPicture}, {4030, {5, 6}, kZeros, kFillerSize},
    {4040, {9, 10}, kZeros, kFillerSize}, {4040, {11, 12}, kPalette},
    {4080, {27}, kPicture}, {4080, {28}, kPalette},
    {4090, {21}, kPicture}, {4090, {22}, kPalette},
    {5000, {2}, kTitle},
    {5110, {26}, kRuns}, {5110, {27}, kTable},
    {6000, {2}, kTitle}, {6000, {3}, kStrips, 43},
    {6010, {7, 8}, kZeros, 1000},
    {6070, {14}, kPalette},
    {6090, {19, 22}, kPalette}, {6090, {20, 23}, kFullPicture},
    {7010, {20}, kPalette}, {7010, {21}, kZeros, kFillerSize},
    {7040, {19}, kPalette},
    {8000, {2}, kTitle}, {8000, {4}, kStrips, 42},
    {9000, {0, 2, 4, 6, 9}, kPalette}, {9000, {1, 3, 5, 7}, kStrips, 21}, {9000, {8}, kPicture},
    {9010, {3}, kPalette},
    {9020, {0}, kZeros, 2}, {9020, {1}, kAbsent},
    {9030, {2}, kAbsent},
    {9040, {0, 12, 14, 16, 18, 20}, kFullPicture}, {9040, {1, 8, 11, 13, 15, 17, 19}, kPalette},
    {9040, {10}, kStrips, 10},
    {9050, {0, 5, 10, 15, 20, 25, 30}, kPicture}, {9050, {35}, kAbsent},
    {9050, {1, 2, 6, 7, 11, 12, 16, 17, 21, 22, 26, 27, 31, 32}, kPalette},
    {9060, {0}, kPalette}, {9060, {1}, kPicture},
    {9100, {3}, kTable}, {9100, {10, 11, 12}, kPalette}, {9100, {24, 26}, kZeros, 364},
    {9120, {0}, kFullPicture, kSceneWidth * 940},
    {9130, {5}, kZeros, 1000},
    {9150, {0}, kPalette}, {9150, {1, 2, 3, 4}, kStrips, 31},
    {9160, {0, 1}, kFullPicture, 327680}, {9160, {2}, kPalette}, {9160, {5}, kAbsent},
    {9170, {0}, kPalette}, {9170, {1}, kZeros, kFillerSize},
};
// clang-format on

Bytes palette() {
  Bytes colours;
  // From 8 bits per component to 6, so 255 becomes 63.
  for (byte component : SampleArt::palette().rgb) colours.push_back(component / 4);
  return colours;
}

// Makes the chunks of one scene's archive. build() lays them down in layers, from the general to
// the particular, and put() turns a kind of content into bytes for the chosen look. It serves for
// one build, which moves the chunks out.
class ArchiveBuilder {
public:
  ArchiveBuilder(uint16 scene, Look look) : _scene(scene), _look(look), _config(FirstSample::playableConfig(scene)) {}

  SampleGame::Chunks build() &&;

private:
  void put(int chunk, Content content, uint32 size = 0);
  void paintCaption(Graphics::Surface &picture, int top) const;
  Bytes picture(uint32 size) const;
  Bytes strips(uint32 count) const;
  Bytes title() const;
  SampleRoom room() const;

  uint16 _scene;
  Look _look;
  // Empty for scenes that are not playable, such as cutscenes; these get neither figures nor
  // patches.
  std::optional<PlayableSceneConfig> _config;
  SampleGame::Chunks _chunks;
};

// The order decides who wins: first the picture and palette, then the room's tables, then the
// oddities, and last the scene's own paint function, which sees all the earlier chunks and may
// replace them.
SampleGame::Chunks ArchiveBuilder::build() && {
  put(0, kPicture);
  put(1, kPalette);
  // Montage rooms have no configuration of their own but still need masks and metadata, which
  // room() makes from an empty one.
  if (_config || FirstSample::kMontageRooms.contains(_scene)) {
    put(2, kRuns);
    put(3, kTable);
    _chunks[4] = room().metadata();
    if (_look == Look::kLabelled && _config) {
      const FurnishedRoom furnished(*_config);
      _chunks.merge(furnished.figures());
      _chunks.merge(furnished.patches());
    }
  }
  for (const Oddity &oddity : kOddities) {
    if (oddity.scene != _scene) continue;
    for (int chunk : oddity.chunks) put(chunk, oddity.content, oddity.size);
  }
  for (const SampleScene &own : Registered<SampleScene>::all()) {
    if (own.scene == _scene && own.paint) own.paint(_chunks, _look);
  }
  return std::move(_chunks);
}

// What is returned is the SampleRoom part alone, even of a furnished room, which suffices for
// masks and metadata. Each call builds the room anew, so the runs, the table and the metadata
// agree only because the same configuration gives the same spots.
SampleRoom ArchiveBuilder::room() const {
  const PlayableSceneConfig config = _config.value_or(PlayableSceneConfig{_scene, {}, 0, {}});
  return _look == Look::kPlain ? SampleRoom(config) : FurnishedRoom(config);
}

void ArchiveBuilder::put(int chunk, Content content, uint32 size) {
  const bool plain = _look == Look::kPlain;
  Bytes &data = _chunks[chunk];
  switch (content) {
  case kPicture: data = plain ? Bytes(kFillerSize) : picture(kSceneBytes); break;
  // A size of 0 stands for a whole scene.
  case kFullPicture: data = picture(size ? size : kSceneBytes); break;
  case kPalette: data = palette(); break;
  case kRuns: data = room().maskRuns(); break;
  case kTable: data = room().maskTable(); break;
  case kZeros: data = Bytes(size); break;
  case kStrips: data = plain ? Bytes(kFillerSize) : strips(size); break;
  case kTitle: data = plain ? Bytes(kFillerSize) : title(); break;
  case kAbsent:
    // Stores empty entries rather than leaving the chunks out, so they can be told from chunks
    // that nobody has set. With {9020, {1}, kAbsent} this also empties the palette that build()
    // put into chunk 1.
    for (uint32 rest = chunk; rest < kChunksPerArchive; ++rest) _chunks[rest].clear();
    break;
  }
}

void ArchiveBuilder::paintCaption(Graphics::Surface &picture, int top) const {
  const auto &scenes = Registered<SampleScene>::all();
  const auto found = std::ranges::find(scenes, _scene, &SampleScene::scene);
  const SampleScene own = found == scenes.end() ? SampleScene() : *found;
  // Keeps the caption inside narrow pictures: in a strip 320 wide, its middle lies at 160 at most.
  const int middle = std::min(picture.w / 2, own.captionX);
  SampleArt::Canvas canvas(picture);
  canvas.centredText(own.caption, {middle, top}, SampleArt::kGold, 2);
  canvas.centredText("Escape skips this scene", {middle, top + 30}, SampleArt::kGrey);
}

// For a playable scene the size counts only in the plain look; the furnished room paints a whole
// scene in any case. For the others it gives the height, so it should be a whole number of rows.
Bytes ArchiveBuilder::picture(uint32 size) const {
  if (_look == Look::kPlain) return Bytes(size);
  if (_config) return FurnishedRoom(*_config).picture();
  Graphics::ManagedSurface scene = blank(kSceneWidth, size / kSceneWidth);
  SampleArt::Canvas(scene).ground(scene.h * 2 / 3);
  // Tall pictures get a caption for each screenful, so that one stays in view while the scene
  // scrolls.
  for (int top = 70; _scene >= kFirstCutscene && top < scene.h; top += kScreenHeight) paintCaption(scene, top);
  return scene.bytes;
}

// Needs at least two frames, because the disc's path is divided by count - 1. It runs from 20 to
// 300, so that the frame can be told from the disc: of 21 frames, number 10 has it at 160.
Bytes ArchiveBuilder::strips(uint32 count) const {
  Frames frames(count, blank(320, 200));
  for (uint32 n = 0; n < count; ++n) {
    SampleArt::Canvas canvas(frames[n]);
    canvas.ground(130);
    canvas.frame(frames[n].bounds(), SampleArt::kGold);
    canvas.disc({int(20 + 280 * n / (count - 1)), 160}, 14, SampleArt::kGold);
    if (_scene >= kFirstCutscene) paintCaption(frames[n], 40);
  }
  // Leaves equal margins round a 320 by 200 frame on a screen of 640 by 480.
  return stripSprite(frames, {160, 140});
}

Bytes ArchiveBuilder::title() const {
  Graphics::ManagedSurface rows = blank(kScreenWidth, 64);
  // The thousands give the chapter: scene 3000 is "Chapter 3".
  SampleArt::Canvas(rows).centredText(Common::format("Chapter %d", _scene / 1000), {320, 6}, SampleArt::kGold, 4);
  return blockList(rows, {});
}

}  // namespace

// A scene's constructor loads nothing and changes nothing, so any engine will do.
void FirstSample::visitScene(uint16 scene, const std::function<void(PlayableScene &)> &visit) {
  const SceneDefinition *definition = findSceneDefinition(scene);
  if (!definition) return;

  // The order of these declarations matters: the scene goes first, then the engine, then the
  // system, each before what it was built on. A system or an engine that exists already is used
  // and left alone.
  std::optional<VirtualSystem> ownSystem;
  if (!OSystem::exists()) ownSystem.emplace();
  std::optional<KestravelEngine> ownEngine;
  auto *engine = static_cast<KestravelEngine *>(OSystem::current().getEngine());
  if (!engine) engine = &ownEngine.emplace(OSystem::current(), ADGameDescription{});

  const std::unique_ptr<GameScene> made = definition->create(*engine);
  if (auto *playable = dynamic_cast<PlayableScene *>(made.get())) visit(*playable);
}

std::optional<PlayableSceneConfig> FirstSample::playableConfig(uint16 scene) {
  std::optional<PlayableSceneConfig> config;
  // The room is gone after the visit, so the configuration is copied.
  visitScene(scene, [&](const PlayableScene &room) { config.emplace(room.config()); });
  return config;
}

void FirstSample::provideSceneArchives(SampleGame &game, Look look) {
  std::set<uint16> scenes = {1010, 4000};  // the game is detected by their archives
  // Rounds down to the scene's number: state 1234 belongs to 1230. States of one scene fall
  // together in the set.
  for (const SceneDefinition &scene : sceneDefinitions()) scenes.insert(scene.firstState / 10 * 10);
  scenes.insert(kMontageRooms.begin(), kMontageRooms.end());
  // All the cutscene numbers, whether or not a definition names them.
  for (uint16 scene = 9000; scene <= 9180; scene += 10) scenes.insert(scene);

  // For people it is an empty block list alone: without a strip in his place, the hero stays to be seen.
  const Bytes filler(look == Look::kPlain ? kFillerSize : 2);
  for (uint16 scene : scenes) {
    game.provideChunks(
        sceneArchiveName(scene), [=] { return ArchiveBuilder(scene, look).build(); },
        [=](const SampleGame::Chunks &chunks) { return chunkArchive(chunks, filler); });
  }
}
