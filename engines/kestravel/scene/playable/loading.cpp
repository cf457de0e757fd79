// Reads a room from the resident archive, its own archive and the text archive.
#include "core/action_tables.h"
#include "graphics/palette.h"
#include "host/common/log.h"
#include "resources/resident_archive.h"
#include "scene/playable_scene.h"
#include "sound/music_player.h"

namespace Kestravel {
namespace {

constexpr unsigned kMetadataChunk = 4;
// In the demo this caps the number of chunks a room must have: a room that asks for 9 is checked
// for 5, one that asks for 3 still for 3.
constexpr unsigned kDemoRequiredChunks = 5;
// Indexes into the resident archive's table. In messages they appear multiplied by four: 51 as
// 0x00cc and 66 as 0x0108.
constexpr unsigned kDuzPaletteEntry = 51, kZuzPaletteEntry = 66;
constexpr unsigned kZuzChapter = 7;  // has no audio chapter of its own in a saved game

// Messages name an entry of the resident archive by its place in the directory.
constexpr unsigned tablePosition(auto entry) { return 4 * unsigned(entry); }

// Always returns false, so that a failing step can report and leave in one statement.
bool warn(const Common::String &message) {
  warning("%s", message.c_str());
  return false;
}

}  // namespace

// Lives for a single load and, being nested, may write the scene's private parts. It keeps what
// one step leaves for another: the open resident archive, and the mask table, which the metadata
// and the hotspots need later.
class PlayableScene::Loader {
public:
  explicit Loader(PlayableScene &scene) : _scene(scene) {}

  bool load();

private:
  bool loadResidentParts();
  bool loadActorPalette();
  bool loadPicturesAndMask();
  bool loadMetadata();
  bool loadArena();

  bool fail(const Common::String &what) const { return warn(_scene._debugName + " load failed: " + what); }
  bool failChunk(unsigned chunk, const char *what) const {
    return fail(Common::format("%s chunk %u %s", _archive.c_str(), chunk, what));
  }
  // Words the message by whether the room uses the usual chunk: for a palette, "chunk 1 palette"
  // when it is number 1, but "alternate palette chunk 9" when the room names 9.
  bool failChunk(unsigned chunk, unsigned usualChunk, const char *what, const char *otherwise) const {
    if (chunk == usualChunk) return failChunk(chunk, what);
    return fail(Common::format("%s %s %s chunk %u", _archive.c_str(), otherwise, what, chunk));
  }

  // Must stay the first member: the references and constants below are initialised from it, in the
  // order of declaration.
  PlayableScene &_scene;
  const PlayableSceneConfig &_config = _scene._config;
  SceneResources &_resources = _scene._resources;
  SceneSurfaceState &_surfaces = _scene._surfaces;
  const Common::Path _archive = sceneArchiveName(_config.sceneId);
  const uint8 _owner = _config.character == Character::kZuz ? kOwnerZuz : kOwnerDuz;
  // Chosen by the sprite bank and not by the character, since a room may show a figure other than
  // its owner's. Every bank but `kZuz` takes Duz's entry.
  const unsigned _paletteEntry = _config.actorBank == ActorBank::kZuz ? kZuzPaletteEntry : kDuzPaletteEntry;
  ResidentArchive _resident;
  Common::Array<byte> _maskTable;
};

bool PlayableScene::Loader::load() {
  GameplayState &state = _scene.gameState();
  state.initializeItemResourcePages(_owner);
  state.activeCharacter = _owner;
  debugC(1, kDebugResources,
         "%s load begin: state=0x%04x archive=%s stage=%u actorBankEntry=0x%04x actorPaletteEntry=0x%04x",
         _scene._debugName.c_str(), state.mainFlowState, _archive.c_str(), _config.textStage,
         tablePosition(_config.actorBank), tablePosition(_paletteEntry));

  const unsigned required = _config.layout.requiredChunks;
  if (!loadResidentParts()) return false;
  if (!_resources.loadChunkTable(_archive)) return fail(_archive + " chunk table");
  if (!_resources.validateRequiredChunks(_scene._engine.isDemo() ? std::min(required, kDemoRequiredChunks) : required,
                                         _config.backgroundChunk))
    return fail(_archive + " required chunk validation");
  // The order matters, because the metadata step looks at the size of the mask table that the
  // picture step reads. The first failure ends the load.
  if (!loadPicturesAndMask() || !loadMetadata() || !loadArena()) return false;
  if (!_scene.loadText()) return fail(Common::format("%s stage %u rows", kTextArchive, _config.textStage));
  // Comes last, as it needs the mask table, the metadata and the rows of the text just loaded.
  if (!_scene._hotspots.load(_maskTable, _scene._metadata, _scene._text.stageSmallRows())) return fail("hotspot table");

  debugC(1, kDebugScene, "%s loaded %s", _scene._debugName.c_str(), _archive.c_str());
  return true;
}

bool PlayableScene::Loader::loadResidentParts() {
  if (!_resident.open()) {
    // `open` fails both for a missing archive and for one that is too short; whether the file
    // exists tells the two apart.
    warning(Common::File::exists(kResidentArchive) ? "%s is too small for runtime tables"
                                                   : "Failed to open %s for actor resources",
            kResidentArchive);
    return fail("RESOURCE.000 runtime tables");
  }
  if (!_scene._actorSprites.load(_resident, _config.actorBank, _scene._debugName))
    return fail(Common::format("RESOURCE.000 actor bank entry 0x%04x", tablePosition(_config.actorBank)));
  if (_config.loadsInventoryActionTables && !loadInventoryActionTables(_scene.gameState(), _owner))
    return fail("RESOURCE.000 inventory action tables");
  if (!loadActorPalette())
    return fail(Common::format("RESOURCE.000 actor palette entry 0x%04x", tablePosition(_paletteEntry)));
  return true;
}

bool PlayableScene::Loader::loadActorPalette() {
  std::array<byte, SceneSurfaceState::kActorPaletteBytes> colours;
  // The array fixes how many bytes are read, and nothing is set if they cannot all be had.
  if (!_resident.readAt(_resident.chunkTable().offset(_paletteEntry), colours))
    return warn("RESOURCE.000 actor palette is out of range");
  _surfaces.setActorPalette(colours);
  return true;
}

bool PlayableScene::Loader::loadPicturesAndMask() {
  // The picture and the palette have fixed sizes, given here; the fill runs and the mask table
  // take the size of their chunks.
  Common::Array<byte> background(kSceneBytes), palette(kPaletteBytes), fillRuns;
  if (!_resources.loadFixedChunk(_config.backgroundChunk, background))
    return failChunk(_config.backgroundChunk, "framebuffer");
  if (!_resources.loadFixedChunk(_config.paletteChunk, palette))
    return failChunk(_config.paletteChunk, 1, "palette", "alternate");
  if (!_resources.loadVariableChunk(_config.fillRunsChunk, fillRuns))
    return failChunk(_config.fillRunsChunk, 2, "fill runs", "replacement");
  if (!_resources.loadVariableChunk(_config.maskTableChunk, _maskTable))
    return failChunk(_config.maskTableChunk, 3, "palette mask", "replacement");
  // At least one full row is required here. Whether the further rows for the light exist is
  // decided in `loadMetadata`.
  if (_maskTable.size() < SceneSurfaceState::kRowBytes)
    return warn(_archive + " chunk 3 is shorter than the scene palette mask table");

  // The surfaces receive these only after all four chunks have been read and checked, so a failure
  // above does not leave them half changed.
  _surfaces.setLoaded(background, palette, _maskTable);
  _surfaces.setMask(fillRuns, _config.convertsMask255);
  return true;
}

// Depth thresholds and the light on the actor; then the routes and the hotspots, which every look reads again.
bool PlayableScene::Loader::loadMetadata() {
  if (!_resources.loadVariableChunk(kMetadataChunk, _scene._metadata)) return failChunk(kMetadataChunk, "metadata");
  if (!_scene._paths.loadRouteTables(_scene._metadata, _archive)) return fail("path tables");

  Common::ByteReader metadata(_scene._metadata);
  DepthThresholds thresholds;
  // Read even when the room does not use them, because the light values follow directly and the
  // reader has to move past the thresholds to reach them.
  for (uint16 &threshold : thresholds) threshold = metadata.u16();
  if (_config.loadsActorDepthTables) _surfaces.setLoadedDepthThresholds(thresholds);

  // True when every mask row numbered below `kFootstep` is complete. With a shorter table the
  // actor's light is filled with zeros and the metadata is not read for it.
  const bool hasLightRows = _maskTable.size() >= size_t(MaskRow::kFootstep) * SceneSurfaceState::kRowBytes;
  for (byte &value : _surfaces.actorLight()) value = hasLightRows ? metadata.u8() : 0;
  return true;
}

bool PlayableScene::Loader::loadArena() {
  // Both ends are included, so a layout whose first chunk is greater than its last has no arena
  // chunks and the step succeeds.
  for (unsigned chunk = _config.layout.firstArenaChunk; chunk <= _config.layout.lastArenaChunk; ++chunk)
    if (!_resources.loadOptionalChunk(chunk)) return fail(Common::format("%s arena chunk %u", _archive.c_str(), chunk));
  return true;
}

bool PlayableScene::load() {
  if (!Loader(*this).load()) return false;
  selectAudio();

  GameplayState &state = gameState();
  // A saved pose counts only if it was stored for the present flow state; one from another room is
  // ignored.
  _resumed = state.hasSavedActorPose && state.savedActorPoseState == state.mainFlowState;
  // Puts the loaded pictures and tables in place before the steps below, so that the changes the
  // story makes start from them and are not overwritten.
  _surfaces.restoreLoaded();
  // The start pose comes before the room's own setup, which may then move the actor.
  setActiveActorPose(_config.startPose);
  initializeCustomPreviewState();
  applySceneStateToHotspotsAndPatches();
  setActiveActorPose(actorPose());  // the look may have turned the region under his feet
  // Without an entry for this arrival, the view stays where the steps above have left it.
  if (const SceneEntry *entry = arrival()) _view.centerOn(entry->from.x);
  state.visitMineDestination(_config.sceneId);
  return true;
}

bool PlayableScene::loadText() {
  const bool zuz = _config.character == Character::kZuz;
  // Voices are checked only if the room asks for it, and not in the demo.
  return _text.load(kTextArchive, _debugName, _config.textStage, zuz ? kZuzStaticRowSet : kDuzStaticRowSet,
                    zuz ? kZuzStaticCueOffset : kDuzStaticCueOffset, _config.checksVoices && !_engine.isDemo());
}

// Reads Duz's static rows whatever character the room belongs to, into a store of its own, so the
// room's texts stay as they are. `speakCue` takes such a store as an argument.
std::optional<SceneTextStore> PlayableScene::loadDuzsTexts(uint16 stage) {
  SceneTextStore texts(&_engine.textTranslation());
  if (!texts.load(kTextArchive, _debugName, stage, kDuzStaticRowSet, kDuzStaticCueOffset)) return std::nullopt;
  return texts;
}

Common::Path PlayableScene::chapterBank(char kind) const {
  // The thousands of the scene number give the chapter: scene 3012 with kind 'M' gives
  // RESOURCE.M03.
  return Common::format("RESOURCE.%c%02u", kind, _config.sceneId / 1000);
}

void PlayableScene::selectAudio() {
  // Chapter 7 leaves the audio chapter of the former room in the state, while the two archives
  // below are still named after 7.
  if (const unsigned chapter = _config.sceneId / 1000; chapter != kZuzChapter) gameState().audioChapter = chapter;
  _engine.gameplayMusic().setArchive(chapterBank('M'));
  _ambience.setArchive(chapterBank('S'));
}

void PlayableScene::changeActor(ActorBank bank, const StepTable &steps) {
  ResidentArchive resident;
  // If the bank cannot be loaded, the steps are left alone too, so that the actor's walk keeps
  // matching his figure.
  if (!resident.open() || !_actorSprites.load(resident, bank, _debugName)) return;
  // Only the address is kept, so the table must live as long as the actor uses it.
  _actor.steps = &steps;
  // The list refers to the sprites by the same address as before and cannot tell by itself that
  // the pictures behind it are new.
  _surfaces.drawList().invalidate();
}

bool PlayableScene::changeActorBodies(uint8 firstChunk) {
  // The parts lie in consecutive chunks from `firstChunk` on, one more than there are facings, and
  // are passed on in that order.
  std::array<std::span<const byte>, ActorSpriteBank::kFacings + 1> parts;
  for (unsigned part = 0; part < parts.size(); ++part) parts[part] = _resources.chunk(firstChunk + part);
  _surfaces.drawList().invalidate();
  return _actorSprites.replaceBodies(parts);
}

}  // namespace Kestravel
