/*
 * Turns a GameplayState into a saved-game stream and back. A single function, syncGameStream,
 * walks the fields for both directions, so writing and reading cannot drift apart. The version
 * comes first, then the fields, then a trailer with the mine visits. After reading, the main-flow
 * state is checked and normalizeLoadedGameState repairs the rest.
 */
#include "core/saved_game.h"

#include "core/scene_registry.h"

namespace Kestravel {
namespace {

constexpr uint32 kVersion = 1;
constexpr uint32 kMineVisitsMagic = 0x4D564953;  // "MVIS"

// Worked out at compile time and indexed by story byte; a byte that has no entry in kStoryFlags
// counts as a plain number.
constexpr auto kIsBoolByte = [] {
  std::array<bool, kStoryByteCount> isBool{};
  for (const StoryFlagSpec &spec : kStoryFlags) isBool[spec.flag] = spec.kind == kBool;
  return isBool;
}();

void syncWords(Common::Serializer &s, std::span<uint16> words) {
  for (uint16 &word : words) s.sync(word);
}

// A flag goes through a bool, so any value but 0 comes out as 1, in the state as well as in the
// stream.
void syncStoryByte(Common::Serializer &s, uint8 &value, bool isBool) {
  if (!isBool) return s.sync(value);
  bool set = value != 0;
  s.sync(set);
  value = set;
}

// The order and width of these calls are the file format; moving one makes existing saved games
// unreadable.
void syncGameStream(Common::Serializer &s, GameplayState &state) {
  s.sync(state.mainFlowState);
  s.sync(state.hasSavedActorPose);
  s.sync(state.savedActorPoseState);
  s.sync(state.savedActorX);
  s.sync(state.savedActorY);
  s.sync(state.savedActorFacing);
  s.sync(state.savedActorCel);
  s.sync(state.savedViewportX);
  s.sync(state.audioChapter);
  s.sync(state.activeCharacter);
  s.sync(state.musicCue);
  s.sync(state.scene9140ReturnState);
  s.sync(state.scene9140Visits);

  // The format stores each field for both owners before the next field, so these loops must not be
  // merged into one.
  for (Inventory &inventory : state.inventories) s.sync(inventory.count);
  for (Inventory &inventory : state.inventories) s.sync(inventory.firstVisibleSlot);
  for (Inventory &inventory : state.inventories) s.syncBytes(inventory.slots);
  for (Inventory &inventory : state.inventories) s.syncBytes(inventory.itemSlot);
  for (Inventory &inventory : state.inventories) s.syncBytes(inventory.artPage);
  syncWords(s, state.fixedVerbHandlers);
  syncWords(s, state.useRelationHandlers);
  syncWords(s, state.giveRelationHandlers);

  for (const StoryRange &range : kSavedStoryBytes) {
    // The last byte of a range is included. Story bytes outside the ranges are not stored and keep
    // the value they had before reading.
    for (unsigned n = range.first; n <= range.last; ++n) syncStoryByte(s, state.storyBytes[n], kIsBoolByte[n]);
  }
}

// Older saved games end without this trailer.
bool loadMineVisits(Common::SeekableReadStream &stream, GameplayState &state) {
  // Too few bytes, or a different magic, is accepted as long as the stream reports no error; the
  // mine visits then stay as they were.
  if (stream.size() - stream.pos() < 4 || stream.readUint32BE() != kMineVisitsMagic) return !stream.err();
  state.setWord(kMineVisits, stream.readUint16LE());
  // Catches a trailer that breaks off after its magic.
  return !stream.err() && !stream.eos();
}

}  // namespace

// Takes the state by value because syncing works on changeable references and can rewrite flags as
// 0 or 1; the caller's state stays untouched.
Common::Error writeSavedGame(Common::WriteStream &stream, GameplayState state) {
  Common::Serializer s(stream);
  s.syncVersion(kVersion);
  syncGameStream(s, state);
  stream.writeUint32BE(kMineVisitsMagic);
  stream.writeUint16LE(state.word(kMineVisits));
  if (stream.err()) return {Common::Error::kWritingFailed, {}};
  return {};
}

Common::Error readSavedGame(Common::SeekableReadStream &stream, GameplayState &state) {
  Common::Serializer s(stream);
  if (!s.syncVersion(kVersion) || s.err() || stream.eos()) {
    return {Common::Error::kReadingFailed, "Unsupported Kestravel Quorvels save version"};
  }
  syncGameStream(s, state);
  if (s.err() || stream.eos() || !loadMineVisits(stream, state)) return {Common::Error::kReadingFailed, {}};
  // Must be checked here, as the repair does not look at whether mainFlowState has a scene.
  if (!isImplementedGameplayState(state.mainFlowState)) {
    return {Common::Error::kReadingFailed, "Save points to an unsupported gameplay state"};
  }
  normalizeLoadedGameState(state);
  return {};
}

}  // namespace Kestravel
