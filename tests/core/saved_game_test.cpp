/*
 * Pins down the byte layout of saved games and what loading does with them. playedGame supplies a
 * state that needs no repair, written turns it into bytes, and load gives bytes to an engine,
 * where they stay pending until adoptPendingState. The later tests damage the stream or call
 * normalizeLoadedGameState directly, to see that bad values are refused, replaced or brought into
 * agreement. A layout change that moves any checked offset would make existing saves unreadable.
 */
#include "core/saved_game.h"

#include <gtest/gtest.h>

#include <map>
#include <numeric>

#include "core/items.h"
#include "tests/support/damage.h"
#include "tests/support/first_game.h"

namespace Kestravel {
namespace {

// Story bytes fill 61659 - 61255 = 404 bytes, one for each character below. The trailer takes the
// last 6: four letters and a 16-bit word.
constexpr size_t kStreamSize = 61665, kStoryOffset = 61255, kTrailerOffset = 61659;

// For each story byte of the stream: b where only 0 and 1 are stored.
constexpr std::string_view kStoredKinds =
    "bb..b.b..bbbbbbbbbbb.............bbb..bb..bbbbbbbbbbbbb..bbbb.b.b.b.bbbb..bbbbbb.bbbb.bbbb........b.b"
    "b.bbb.bbbbbb.bbbb.bb.bbb.bb.bbbbb..bb.bbbb.......................................................bb.."
    "....b.b.bb...bbb.bb..b.bbbbbbbbb.bb.bbbbbbbbb.bb.b.b.b....bbbbbb.bbbbbb....bb..bb.b......b.b.bbbbb.bb"
    "..bb..................bbb.bb.bb.b.bb.bbbb.bbbbbbbbbbb..bb.bb....b..bb..bb.b...b.b..bbbbb.bbbbb.....bb";

Bytes written(const GameplayState &state) {
  Common::WriteStream stream;
  // Expects rather than asserts, because a fatal assertion cannot be used in a function that
  // returns a value.
  EXPECT_EQ(writeSavedGame(stream, state).code, Common::Error::kNoError);
  return stream.bytes();
}

Common::Error load(Engine &engine, const Bytes &bytes) {
  Common::SeekableReadStream stream(bytes);
  return engine.loadGameStream(stream);
}

// A game with every kind of field in use, and nothing to repair.
GameplayState playedGame() {
  GameplayState state;
  // Both states have to agree, since a pose saved for another state is dropped on loading.
  state.mainFlowState = state.savedActorPoseState = 7000;
  state.hasSavedActorPose = true;
  state.savedActorX = 0x0321;
  state.savedActorY = 0x0145;
  state.savedActorFacing = 4;
  state.savedActorCel = 9;
  state.savedViewportX = 0x0112;
  state.audioChapter = 7;
  state.activeCharacter = kOwnerZuz;
  state.musicCue = 13;
  state.scene9140ReturnState = 0x0FA0;
  state.scene9140Visits = 2;
  state.initializeDuzItemResourcePages();
  state.initializeZuzItemResourcePages();
  state.giveInventoryItemsWithResourcePages(kOwnerDuz);
  state.inventories[kOwnerDuz].firstVisibleSlot = 17;
  state.initializeZuzInventoryItems();
  // Consecutive numbers from a different start in each table make every entry tell its place, so
  // the layout test can find where one table ends and the next begins.
  std::iota(state.fixedVerbHandlers.begin(), state.fixedVerbHandlers.end(), 0x1000);
  std::iota(state.useRelationHandlers.begin(), state.useRelationHandlers.end(), 0x2000);
  std::iota(state.giveRelationHandlers.begin(), state.giveRelationHandlers.end(), 0x7000);
  for (const StoryFlagSpec &spec : kStoryFlags) state.flag(spec.flag) = 1;
  state.flag(kInventoryTablesLoaded) = 0;
  state.setWord(kMoney, 0x1234);
  state.setWord(kMineDestinations, 8, 5100);
  state.setWord(kMineVisits, 0x0155);
  state.arrangeSolvedMural();
  return state;
}

// Checks both sides of the borders between tables. The fixed handlers run from 0x1000 to 0x13C8,
// which is 969 words or 1938 bytes, so they start at 753 and the next table at 2691. The use and
// give tables hold 14641 words each, and the last ends at 61255, where the story bytes begin.
TEST(SavedGame, FieldsLieWhereExistingSavesHaveThem) {
  const Bytes stream = written(playedGame());
  ASSERT_EQ(stream.size(), kStreamSize);
  // Numbers are stored low byte first, so 7000 = 0x1B58 appears as 0x58, 0x1B. The first four
  // bytes are the version. From offset 27 six tables of 121 bytes follow each other up to 753.
  const std::map<size_t, Bytes> expected = {
      {0, {1, 0, 0, 0, 0x58, 0x1B, 1, 0x58, 0x1B, 0x21, 3, 0x45, 1, 4, 9, 0x12, 1, 7, 1, 13, 0xA0, 0x0F, 2}},
      {23, {108, 4, 17, 1}},  // counts, first visible slots
      {27, {0, 1, 2, 3}},     // slots
      {148, {0, 1, 7, 2, 5, 0}},
      {269, {0, 1, 2, 3}},  // slots by item
      {390, {0, 1, 3, 0, 0, 4}},
      {511, {255, 9, 92}},  // art pages
      {632, {255, 111, 124, 255}},
      {753, {0, 0x10, 1, 0x10}},  // handlers
      {2689, {0xC8, 0x13, 0, 0x20}},
      {31971, {0x30, 0x59, 0, 0x70}},
      {61253, {0x30, 0xA9}},
      {kTrailerOffset, {'M', 'V', 'I', 'S', 0x55, 1}},
  };
  for (const auto &[offset, bytes] : expected) {
    EXPECT_EQ(Bytes(&stream[offset], &stream[offset] + bytes.size()), bytes) << "at " << offset;
  }
}

TEST(SavedGame, StoryBytesKeepTheirOrderAndKind) {
  GameplayState state;
  // Gives values from 2 to 252, none of them 0 or 1. A byte stored as a flag therefore shows up as
  // 1, and neighbours differ, so a swapped pair is noticed.
  for (unsigned n = 0; n < kStoryByteCount; ++n) state.storyBytes[n] = 2 + n % 251;
  const Bytes stream = written(state);

  // The stream does not follow the order of the array. Each entry gives the number of the byte at
  // that offset, and the numbers count up from there to the next entry: 61255 and 61256 hold bytes
  // 2 and 3, then 61257 holds byte 6. Byte 106 at 61344 is followed by bytes 18 to 27, and then by
  // 107.
  const std::map<size_t, unsigned> firstOfRun = {{61255, 2},  {61257, 6},   {61262, 12},  {61266, 28},
                                                 {61345, 18}, {61355, 107}, {61580, 334}, {61657, 16}};
  unsigned number = 0;
  for (size_t offset = kStoryOffset; offset < kTrailerOffset; ++offset, ++number) {
    if (firstOfRun.contains(offset)) number = firstOfRun.at(offset);
    // Where the kind is b, any value other than 0 is expected to come out as 1.
    EXPECT_EQ(stream[offset], kStoredKinds[offset - kStoryOffset] == 'b' ? 1 : state.storyBytes[number]) << number;
  }
}

TEST(SavedGame, LoadsInTheNextRunWithEveryFieldEqual) {
  const Bytes stream = written(playedGame());
  FirstGame game;
  ASSERT_EQ(load(game.engine(), stream).code, Common::Error::kNoError);
  // Loading alone leaves the running state as it was; this call puts the loaded one in its place.
  game.engine().adoptPendingState();
  EXPECT_TRUE(game.state() == playedGame());
  EXPECT_EQ(game.config().getInt("music_volume"), 1) << "the loaded options become the settings";
}

// A scene may still be running when a game is loaded. Until it has unwound, input answers kUnwind,
// the old state stays in use and saving is refused, although setCanSave allowed it.
TEST(SavedGame, StaysPendingWhileTheSceneUnwinds) {
  FirstGame game;
  KestravelEngine &engine = game.engine();
  game.state().mainFlowState = kTravelScreenState;
  engine.setCanSave(true);
  ASSERT_EQ(load(engine, written(playedGame())).code, Common::Error::kNoError);

  Common::Event event;
  EXPECT_EQ(engine.nextInput(event, MainMenu::kLoads), InputResult::kUnwind);
  EXPECT_EQ(game.state().mainFlowState, kTravelScreenState);
  EXPECT_FALSE(engine.canSaveGameStateCurrently());
  game.state().flag(kMaceTaken) = 0;  // what a script still does on its way out
  game.state().mainFlowState = 3011;
  // A restart asked for by the old scene must not hit the loaded game, so adopting has to clear it
  // together with the two changes above.
  engine.requestSceneRestart();

  engine.adoptPendingState();
  EXPECT_FALSE(engine.isSceneRestartRequested());
  EXPECT_TRUE(game.state() == playedGame());
}

TEST(SavedGame, SavingIsRefusedOrFailsWithItsCode) {
  const struct {
    uint16 state;
    bool allowed;
    // The capacity of the stream. With one byte less than a whole save needs, writing must report
    // failure instead of leaving a short file that looks complete.
    size_t room;
    Common::Error::Code code;
  } cases[] = {
      {7000, true, kStreamSize, Common::Error::kNoError},
      {7000, true, kStreamSize - 1, Common::Error::kWritingFailed},
      {7000, false, kStreamSize, Common::Error::kWritingFailed},
      {255, true, kStreamSize, Common::Error::kWritingFailed},
  };
  FirstGame game;
  for (const auto &c : cases) {
    game.state().mainFlowState = c.state;
    game.engine().setCanSave(c.allowed);
    Common::WriteStream stream(c.room);
    EXPECT_EQ(game.engine().saveGameStream(stream).code, c.code) << &c - cases;
  }
}

// Every row changes one byte of a good save and then cuts it to size. A row that only cuts writes
// 1 at offset 0, which is the version already there. The trailer is optional as a whole, but a
// started one has to be complete: 61659 bytes load and 61664 do not.
TEST(SavedGame, DamagedStreamsLoadOrLeaveTheGameAlone) {
  constexpr char kBadVersion[] = "Unsupported Kestravel Quorvels save version";
  const struct {
    const char *what;
    size_t size, offset;
    byte value;
    // An empty text is a refusal without a message, unlike null.
    const char *refusal;  // null: it loads, with `visits`
    // Without a usable trailer the visits stay 0. For too many visits the word becomes 0xFF55, and
    // loading brings it back to 0x0155.
    uint16 visits = 0;
  } cases[] = {
      {"version 0", kStreamSize, 0, 0, nullptr, 0x155},
      {"version 2", kStreamSize, 0, 2, kBadVersion},
      {"half a version", 2, 0, 1, kBadVersion},
      {"last field missing", kTrailerOffset - 1, 0, 1, ""},
      {"no trailer", kTrailerOffset, 0, 1, nullptr},
      {"foreign trailer", kStreamSize, kTrailerOffset, 'X', nullptr},
      {"trailer cut off", kStreamSize - 1, 0, 1, ""},
      {"too many visits", kStreamSize, kStreamSize - 1, 255, nullptr, 0x155},
      {"state of no scene", kStreamSize, 5, 0, "Save points to an unsupported gameplay state"},
  };
  FirstGame game;
  for (const auto &c : cases) {
    SCOPED_TRACE(c.what);
    // Starts each row from the default state, so the comparison below can tell whether a refused
    // load has touched anything.
    game.state().reset();
    Bytes stream = written(playedGame());
    stream[c.offset] = c.value;
    stream.resize(c.size);

    const Common::Error error = load(game.engine(), stream);
    // Called after a refusal too, where nothing may be pending and the state has to remain the
    // default one.
    game.engine().adoptPendingState();
    EXPECT_EQ(error.code, c.refusal ? Common::Error::kReadingFailed : Common::Error::kNoError);
    EXPECT_EQ(error.message, c.refusal ? c.refusal : "");
    EXPECT_EQ(game.state() == GameplayState(), c.refusal != nullptr);
    EXPECT_EQ(game.state().word(kMineVisits), c.visits);
  }
}

TEST(SavedGame, HostileValuesCannotReachBeyondTheInventory) {
  Bytes extreme = written(playedGame());
  // Spares the first six bytes, the version and the main state, because a bad value there would
  // have the stream refused before the rest is tried.
  std::fill(&extreme[6], &extreme[kTrailerOffset], 255);
  Common::Array<Bytes> streams = alteredCopies(written(playedGame()), 40);
  streams.push_back(extreme);

  for (const Bytes &bytes : streams) {
    Common::SeekableReadStream stream(bytes);
    GameplayState state;
    // A refusal is a good answer as well. Only streams that load have to keep within the limits
    // below.
    if (readSavedGame(stream, state).code != Common::Error::kNoError) continue;
    EXPECT_LE(state.activeCharacter, kOwnerZuz);
    for (const Inventory &inventory : state.inventories) {
      EXPECT_LE(inventory.count, kLastInventoryItem);
      EXPECT_LE(inventory.firstVisibleSlot, kLastInventoryItem);
      EXPECT_LE(std::ranges::max(inventory.slots), kLastInventoryItem);
    }
  }
}

// Tries each byte at its largest value, which has to stay, and at one more, which has to be
// replaced. For byte 27 that means 9 stays and 10 becomes 0; for byte 39 the 4 becomes 3; for byte
// 208 the 72 becomes 42.
TEST(SavedGame, ValuesBeyondTheirRangeAreReplaced) {
  const struct {
    uint16 number;
    uint8 largest, otherwise;
  } clamps[] = {{27, 9, 0},  {37, 2, 0},   {38, 29, 0}, {39, 3, 3},  {40, 2, 0},  {53, 2, 0},  {54, 2, 0},  {57, 2, 0},
                {58, 5, 0},  {72, 2, 0},   {73, 2, 0},  {78, 9, 9},  {80, 2, 0},  {82, 2, 0},  {84, 9, 9},  {89, 2, 0},
                {90, 1, 0},  {97, 3, 0},   {102, 2, 0}, {109, 2, 0}, {113, 1, 0}, {120, 3, 0}, {125, 2, 0}, {128, 2, 0},
                {132, 2, 0}, {135, 2, 0},  {141, 2, 0}, {142, 2, 0}, {145, 3, 0}, {150, 1, 0}, {151, 3, 0}, {152, 1, 0},
                {153, 3, 0}, {154, 2, 0},  {155, 3, 0}, {207, 2, 0}, {209, 2, 0}, {210, 1, 0}, {211, 1, 0}, {212, 1, 0},
                {214, 2, 2}, {216, 2, 0},  {219, 2, 0}, {220, 2, 0}, {221, 2, 0}, {225, 2, 0}, {244, 2, 0}, {254, 2, 1},
                {257, 2, 0}, {259, 2, 0},  {261, 1, 0}, {263, 2, 0}, {264, 3, 0}, {265, 3, 0}, {266, 2, 0}, {280, 2, 0},
                {281, 2, 0}, {282, 2, 0},  {283, 1, 0}, {287, 4, 0}, {292, 2, 1}, {293, 2, 0}, {294, 1, 0}, {295, 2, 1},
                {296, 2, 0}, {297, 1, 0},  {299, 1, 0}, {301, 1, 0}, {307, 4, 0}, {310, 2, 0}, {311, 2, 0}, {337, 2, 0},
                {340, 2, 0}, {343, 4, 0},  {345, 2, 0}, {353, 2, 1}, {365, 2, 0}, {366, 4, 0}, {369, 2, 0}, {372, 3, 0},
                {389, 2, 1}, {208, 71, 42}};
  for (const auto &clamp : clamps) {
    for (int value : {int(clamp.largest), clamp.largest + 1}) {
      // A new state for each value, so that this byte alone departs from the defaults and no other
      // repair can hide the result.
      GameplayState state;
      state.storyBytes[clamp.number] = value;
      normalizeLoadedGameState(state);
      EXPECT_EQ(state.storyBytes[clamp.number], value == clamp.largest ? value : clamp.otherwise) << clamp.number;
    }
  }
}

TEST(SavedGame, FlagsThatContradictEachOtherAreRepaired) {
  using Values = std::map<int, int>;
  // Numbers of the first byte of each range; the rows address the others by adding to them.
  const int slot = kTravelSlots.first, tile = kMuralTiles.first, mine = kMineDestinations.first;
  // Loaded values are laid over a new state, and only the bytes named as repaired are checked. In
  // the longer row of travel slots the first 3 stays, the second is a duplicate and becomes 255,
  // as do 9 and 0, and 4 stays. A bad mural tile resets the mural to solved order in state 2,
  // where tile 48 holds 48, and to zeros in state 1.
  const struct {
    Values loaded, repaired;
  } cases[] = {
      {{}, {{kJosephGreetingDone, 0}, {kInventoryChanged, 1}}},
      {{{kBrunoMet, 1}, {kBowlHallFloor, 0}}, {{kJosephGreetingDone, 1}, {kBowlHallFloor, 1}}},
      {{{kPantryDark, 0}}, {{kPantryDark, 1}}},
      {{{kPantryDark, 0}, {kPantrySeen, 1}}, {{kPantryDark, 0}}},
      {{{kLabyrinthCell, 255}}, {{kLabyrinthCell, 255}}},
      {{{slot, 7}, {slot + 1, 255}}, {{slot, 0}, {slot + 1, 5}}},
      {{{slot + 2, 3}, {slot + 3, 3}, {slot + 4, 9}, {slot + 6, 0}, {slot + 7, 4}},
       {{slot + 2, 3}, {slot + 3, 255}, {slot + 4, 255}, {slot + 6, 255}, {slot + 7, 4}}},
      {{{tile + 1, 9}, {kMuralState, 2}}, {{tile + 1, 1}, {tile + 48, 48}}},
      {{{tile + 1, 9}, {kMuralState, 1}}, {{tile + 1, 0}, {tile + 48, 0}}},
      {{{kTrophyRoomPartGiven, 2}, {kPartRewardCopy, 1}}, {{kTrophyRoomPartGiven, 1}, {kPartReward, 2}}},
      {{{kPartReward, 9}}, {{kPartReward, 3}, {kPartRewardCopy, 3}}},
      {{{mine + 2, 7}, {kDestinationsDealt, 1}}, {{mine + 2, 0}, {kDestinationsDealt, 0}}},
  };
  for (const auto &c : cases) {
    GameplayState state;
    for (const auto &[number, value] : c.loaded) state.storyBytes[number] = value;
    normalizeLoadedGameState(state);
    for (const auto &[number, value] : c.repaired)
      EXPECT_EQ(state.storyBytes[number], value) << &c - cases << ": " << number;
  }
}

TEST(SavedGame, PoseAndWhatPlaceAndItemsProveAreRepaired) {
  GameplayState state = playedGame();
  // A bad facing or viewport is replaced by itself, 6 by 1 and 385 by 0, and the rest of the pose
  // is kept.
  state.savedActorFacing = 6;
  state.savedViewportX = 385;
  state.flag(kElectricBox) = 0;
  normalizeLoadedGameState(state);
  EXPECT_TRUE(state.hasSavedActorPose);
  EXPECT_EQ(state.savedActorFacing, 1);
  EXPECT_EQ(state.savedViewportX, 0);
  EXPECT_EQ(state.flag(kElectricBox), 2) << "Duz holds the wire";

  state.reset();
  state.mainFlowState = 7050;
  normalizeLoadedGameState(state);
  EXPECT_TRUE(state.flag(kJosephGreetingDone)) << "the cloakroom lies behind the hall";

  // Unlike the facing, each of these fields makes the whole pose useless when it is wrong: 1024 is
  // not the current state 7000, and neither coordinate may be that large.
  for (auto field : {&GameplayState::savedActorPoseState, &GameplayState::savedActorX, &GameplayState::savedActorY}) {
    state = playedGame();
    state.*field = 1024;
    normalizeLoadedGameState(state);
    EXPECT_FALSE(state.hasSavedActorPose);
  }
}

}  // namespace
}  // namespace Kestravel
