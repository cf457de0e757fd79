/*
 * Finds out which patches a room paints as its things disappear, by running the room's own look
 * code on a blank picture. A Stage lends the room patches of one marked pixel each and a new
 * game's state. tryAll() then steps through the story flags that matter, and after each step
 * showLook() paints and shownPatches() reads the marks back. The spots found empty under a patch
 * are intersected over all those steps. The flags may be touched only while the Stage lives, since
 * its destructor puts the former state back.
 */
#include "tests/support/sample_first_rehearsal.h"

#include "graphics/palette.h"
#include "resources/chunk_archive.h"
#include "scene/playable_scene.h"
#include "tests/support/formats.h"
#include "tests/support/sample_first_game.h"
#include "tests/support/sample_scene.h"
#include "tests/support/sample_words.h"

using namespace Kestravel;

namespace {

constexpr const char *kMarkedPatches = "marked-patches";

// Each patch is one pixel in a row of the picture.
constexpr int kMarkedRow = 100;

// Chunk n holds one pixel of colour 1 placed at (n, 100), so patch 7 shows as a set pixel in
// column 7, and several patches can be read from one picture.
std::shared_ptr<SampleGame> markedPatches() {
  SampleGame::Chunks chunks;
  Graphics::ManagedSurface pixel = FirstSample::blank(1, 1);
  pixel.fillRect(pixel.bounds(), 1);
  for (int chunk = 0; chunk < int(kChunksPerArchive); ++chunk) chunks[chunk] = blockList(pixel, {chunk, kMarkedRow});
  const auto files = std::make_shared<SampleGame>();
  files->set(kMarkedPatches, chunkArchive(chunks));
  return files;
}

// What a pickup's table says, or else a flag that is named after the thing: kMaceTaken.
struct Taken {
  StoryFlag flag = kNoFlag;
  uint8 value = 1;  // a later stage means so too, unless this is 0

  // With value 2 this holds at stages 2 and 3 but not at 1; with value 0 it holds while the flag
  // is still 0. Without a flag it is false.
  bool holds(const GameplayState &state) const {
    return flag && (value ? state.flag(flag) >= value : state.flag(flag) == 0);
  }
};

Taken takenBy(const SampleThing &thing) {
  if (thing.verb != kTake) return {};
  if (thing.pickup) return {thing.pickup->flag, thing.pickup->value};
  const Common::String wanted = "k" + thing.identifier + "Taken";
#define X(flag, number, ...) \
  if (wanted == #flag) return {flag};
#include "core/story_flags.def"
#undef X
  return {};
}

// A room that nobody enters, with a story of its own. A game that runs meanwhile goes on as it was.
class Stage {
public:
  Stage(PlayableScene &room, const SampleRoom &data);
  ~Stage();

  void showLook();
  Common::Array<uint8> shownPatches() const;
  bool hasSpot(uint8 spot) const { return std::ranges::count(_room.surfaces().row(MaskRow::kItem), spot) != 0; }

private:
  PlayableScene &_room;
  const Bytes _metadata;
  // Copied before the constructor's body replaces the state, and dependent on _room being declared
  // above it.
  const GameplayState _before = _room.gameState();
};

Stage::Stage(PlayableScene &room, const SampleRoom &data) : _room(room), _metadata(data.metadata()) {
  static const std::shared_ptr<SampleGame> kPatches = markedPatches();
  OSystem::current().files().add(kMarkedPatches, kPatches);
  room.resources().loadChunkTable(kMarkedPatches);
  for (unsigned chunk = 0; chunk < kChunksPerArchive; ++chunk) room.resources().loadOptionalChunk(chunk);
  OSystem::current().files().remove(kMarkedPatches);
  room.surfaces().setLoaded(Bytes(kSceneBytes), Bytes(kPaletteBytes), data.maskTable());
  room.surfaces().setMask(data.maskRuns(), false);

  // Replacing the whole state also resets the active character, so that has to be set afterwards.
  room.gameState() = GameplayState();
  room.gameState().activeCharacter = room.config().character == Character::kZuz ? kOwnerZuz : kOwnerDuz;
  room.surfaces().restoreLoaded();
  room.initializeCustomPreviewState();
}

Stage::~Stage() { _room.gameState() = _before; }

void Stage::showLook() {
  // Without a return to the blank picture, marks from the previous combination would count for
  // this one.
  _room.surfaces().restoreLoaded();
  _room.paths().loadRouteTables(_metadata, kMarkedPatches);
  _room.hotspots().load(_room.surfaces().maskTable(), _metadata, {});
  SceneLook look(_room);
  _room.buildLook(look);
}

Common::Array<uint8> Stage::shownPatches() const {
  Common::Array<uint8> patches;
  for (uint8 chunk = 0; chunk < kChunksPerArchive; ++chunk)
    if (*_room.surfaces().background().getBasePtr(chunk, kMarkedRow)) patches.push_back(chunk);
  return patches.empty() ? Common::Array<uint8>{kNoPatch} : patches;
}

uint8 largestValue(StoryFlag flag) { return std::ranges::find(kStoryFlags, flag, &StoryFlagSpec::flag)->largest; }

using LastValues = std::map<StoryFlag, uint8>;

// Every combination of the flags' values, beginning with a new game.
void tryAll(GameplayState &state, LastValues::const_iterator flag, LastValues::const_iterator end,
            const std::function<void()> &visit) {
  if (flag == end) return visit();
  const uint8 first = state.flag(flag->first);
  for (int n = 0; n <= flag->second; ++n) {
    // Starts at the present value and wraps round: from 1, with a last value of 2, it tries 1, 2,
    // 0. Flags with last values 1, 1 and 2 lead to 2 * 2 * 3 = 12 visits.
    state.flag(flag->first) = uint8((first + n) % (flag->second + 1));
    tryAll(state, std::next(flag), end, visit);
  }
  state.flag(flag->first) = first;
}

}  // namespace

std::map<uint8, std::set<uint8>> spotsGoneWithPatches(const SampleRoom &data, std::span<const SampleThing> things) {
  std::map<uint8, std::set<uint8>> goneWith;
  std::set<uint8> everThere;
  FirstSample::visitScene(data.scene(), [&](PlayableScene &room) {
    Stage stage(room, data);
    GameplayState &state = room.gameState();
    LastValues lastValues;
    // The last value is at least 1, even where 0 means taken, so that both cases are tried.
    for (const SampleThing &thing : things)
      if (const Taken taken = takenBy(thing); taken.flag)
        lastValues[taken.flag] = std::max<uint8>({1, lastValues[taken.flag], taken.value});
    for (const SampleScene &own : Registered<SampleScene>::all())
      if (own.scene == data.scene() && own.opensSpots) lastValues[own.opensSpots] = largestValue(own.opensSpots);

    tryAll(state, lastValues.begin(), lastValues.end(), [&] {
      stage.showLook();
      std::set<uint8> gone;
      for (const SampleThing &thing : things) {
        const bool isGone = takenBy(thing).holds(state) || !stage.hasSpot(thing.spot);
        (isGone ? gone : everThere).insert(thing.spot);
      }
      for (const uint8 patch : stage.shownPatches()) {
        // emplace leaves a set that exists already, and the erasure then intersects: a patch seen
        // with spots 3 and 4 gone, later with 4 alone, keeps 4.
        std::set<uint8> &spots = goneWith.emplace(patch, gone).first->second;
        std::erase_if(spots, [&](uint8 spot) { return !gone.contains(spot); });
      }
    });
  });
  // A spot that is missing in all combinations says nothing about a patch.
  for (auto &[patch, spots] : goneWith) std::erase_if(spots, [&](uint8 spot) { return !everThere.contains(spot); });
  std::erase_if(goneWith, [](const auto &entry) { return entry.second.empty(); });
  return goneWith;
}
