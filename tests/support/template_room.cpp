/*
 * Draws a whole room in code, packs it into the game's own chunk formats and plays it through
 * PlayableScene. install() puts the archive and the resident chunks into the game's data and sets
 * the state before prepare(), and all of that happens before the base class is built. The tables
 * and the painters share chunk numbers, mask values and frame counts, so a change to one needs the
 * same change in the other. While the room runs, the overrides note what is said and shown in the
 * public fields, and a script given to playScript() replaces the entry sequence.
 */
#include "tests/support/template_room.h"

#include "interface/style.h"
#include "tests/support/formats.h"
#include "tests/support/sample_art.h"

namespace Kestravel {
namespace {

using Room = TemplateRoom;
using namespace SampleArt;
using Art = SampleArt::Canvas;

constexpr int kHorizon = 320, kHeight = 160;
constexpr Common::Point kKeeperFeet = {520, 340}, kAtKey = {220, 350}, kAtDoor = {760, 340};

// Numbering starts at 1 because a 0 in the item row of maskTable() means that no item is there.
enum Item : uint8 { kKeySpot = 1, kDoorSpot };
enum Handler : uint16 { kTakesKey = 301, kLeaves };
// mask() does not paint kWallValue: it is 0, the value of the pixels that no rectangle covers.
enum MaskValue : uint8 { kWallValue, kLitFloor, kDarkFloor, kPillarValue, kKeyValue, kDoorValue };

// ---- The tables

constexpr auto kRoomLayers = [] {
  std::array<SceneLayerSpec, Room::kLayers> layers = {{{.chunk = 5, .frames = 8}}};
  // Layers 1 to 9 take chunks 6 to 14, which ends just below kReachChunk at 15.
  for (uint8 i = 1; i < layers.size(); ++i) layers[i] = {.chunk = uint8(5 + i), .frames = 4, .loopMillis = 150};
  return layers;
}();

// The frames follow the figure painted into chunk 5: 0 to 4 move the head, 5 to 7 are the strides
// of 30, 60 and 90 degrees that the second state runs through before it returns to state 0.
constexpr IdleState kKeeperIdle[] = {{.first = 0, .last = 0, .next = 0, .chances = {{{5, 1}}}},
                                     {.first = 5, .last = 7, .next = 0, .loops = 2}};
constexpr IdleFigure kIdles[] = {{Room::kKeeper, 75, kKeeperIdle}};
constexpr Speaker kSpeakers[] = {{.colour = {6, 63, 45}, .layer = Room::kKeeper}};
constexpr SceneEntry kEntries[] = {{.from = {40, 420, kRight}, .to = {120, 400}, .firstVisit = Room::kSeen}};

// The 4 frames must match the number that roomArchive() paints into kReachChunk.
constexpr Pickup kKeyPickup = {.flag = Room::kKeyTaken,
                               .changesAt = 2,
                               .gives = Room::kKeyItem,
                               .chunk = Room::kReachChunk,
                               .frames = 4,
                               .after = cue(1)};
// The handler numbers tie these actions to the verbs that buildLook() registers.
constexpr SceneAction kActions[] = {picksUp(kTakesKey, kKeyPickup), leavesTo(kLeaves, Room::kNextState)};

// ---- The pictures

Graphics::ManagedSurface blank(int width = kSceneWidth, int height = kSceneHeight) {
  return {width, height, Graphics::PixelFormat::createFormatCLUT8()};
}

template <typename Paint>
Frames paintFrames(int count, int width, int height, Paint paint) {
  Frames frames(count, blank(width, height));
  for (int n = 0; n < count; ++n) paint(Art(frames[n]), n);
  return frames;
}

Frames inActorColours(Frames frames) {
  // Clear and shadow pixels keep their values because they are not ordinary colours. The others
  // move up by 208, so a colour must be below 48 to stay within a byte: 47 becomes 255.
  for (Graphics::ManagedSurface &frame : frames)
    for (byte &pixel : frame.bytes) pixel += pixel == kClear || pixel == kActorShadow ? 0 : Room::kFirstActorColour;
  return frames;
}

Bytes sampleColours() {
  Bytes colours;
  // The palette has 8 bits a component and the game's colours have 6, so 255 becomes 63.
  for (byte component : palette().rgb) colours.push_back(component / 4);
  return colours;
}

SampleGame::Chunks residentEntries() {
  constexpr int kDegrees[] = {0, 45, 90, 180, 270, 315}, kActorPalette = 51, kFootstep = 85;
  constexpr Common::Point kFeet = {kHeight / 4, kHeight};
  // There are 13 poses for each of the 6 directions, 78 in all. The extra row of pixels makes room
  // for the feet, which stand at y = kHeight.
  const Frames bodies = paintFrames(78, kHeight / 2, kHeight + 1, [&](Art art, int n) {
    art.fill({15, kHeight - 6, 65, kHeight + 1}, Colour(kActorShadow));
    // Pose 0 stands still. Poses 1 to 12 swing the stride from 60 down to -90 at pose 6 and back
    // up to 90; frame 14 is pose 1 of the second direction, 45 degrees.
    art.body(kFeet, kHeight, kDegrees[n / 13], n % 13 ? 30 * std::abs(n % 13 - 6) - 90 : 0);
    art.head(kFeet, kHeight, kDegrees[n / 13]);
  });
  // Five head frames for each of the 6 directions, with the last argument going from 0 to 100 in
  // steps of 25.
  const Frames heads = paintFrames(30, kHeight / 2, kHeight / 4,
                                   [&](Art art, int n) { art.head(kFeet, kHeight, kDegrees[n / 5], 25 * (n % 5)); });
  SampleGame::Chunks entries = actorBank(inActorColours(bodies), inActorColours(heads), int(ActorBank::kDuz));

  Bytes colours = sampleColours();
  // Repeats the first 16 colours from 208 on, so that the pixels moved by inActorColours() look as
  // they were painted.
  std::copy_n(colours.begin(), 3 * 16, &colours[3 * Room::kFirstActorColour]);
  std::fill_n(&colours[3 * kActorTextColour], 3, 63);
  applyInterfaceColours(colours);
  // The entry starts at colour 208, so its first three bytes belong to that colour and not to
  // colour 0.
  entries[kActorPalette] = {colours.begin() + 3 * Room::kFirstActorColour, colours.end()};
  entries[kFootstep] = Bytes(2000, 0x20);
  return entries;
}

Graphics::ManagedSurface background() {
  Graphics::ManagedSurface picture = blank();
  Art art(picture);
  art.ground(kHorizon);
  // Has to follow the ground, which it darkens from kShadeX on. mask() uses the same rectangle, so
  // picture and brightness agree.
  art.fill({Room::kShadeX, kHorizon, kSceneWidth, kSceneHeight}, kHair);
  art.fill(Room::kPillar, kGrey);
  art.hotspot(Room::kDoor, "Door", {});
  return picture;
}

Bytes mask() {
  Graphics::ManagedSurface picture = blank();
  picture.fillRect({0, kHorizon, kSceneWidth, kSceneHeight}, kLitFloor);
  picture.fillRect({Room::kShadeX, kHorizon, kSceneWidth, kSceneHeight}, kDarkFloor);
  // Later rectangles replace earlier ones: the pillar reaches down to 380 and takes its foot out
  // of the lit floor, which begins at 320.
  picture.fillRect(Room::kPillar, kPillarValue);
  picture.fillRect(Room::kKey, kKeyValue);
  picture.fillRect(Room::kDoor, kDoorValue);
  return fillRuns(picture);
}

Bytes maskTable() {
  // One row of 256 bytes for each MaskRow, indexed by mask value. What is not set below stays 0,
  // so wall, pillar, key and door belong to no walkable region.
  Bytes table(size_t(MaskRow::kCount) * 256);
  const auto at = [&](MaskRow row, int value) -> byte & { return table[size_t(row) * 256 + value]; };
  for (int floor : {kLitFloor, kDarkFloor}) at(MaskRow::kRegion, floor) = at(MaskRow::kFootstep, floor) = 1;
  at(MaskRow::kItem, kKeyValue) = kKeySpot;
  at(MaskRow::kItem, kDoorValue) = kDoorSpot;
  // Both entries are an index of 1 and lead to the second threshold and the second brightness that
  // metadata() fills in.
  at(MaskRow::kDepthClass, kPillarValue) = at(MaskRow::kBrightness, kDarkFloor) = 1;
  for (int colour = 0; colour < 256; ++colour) at(MaskRow::kShadow, colour) = kBlack;
  return table;
}

Bytes metadata() {
  constexpr size_t kHotspotsEnd = 14678, kSecondThreshold = 2, kSecondBrightness = 43;
  Bytes data(kHotspotsEnd);
  // The threshold is stored low byte first: 380 is 0x17C, so 0x7C comes here and 0x01 after it.
  data[kSecondThreshold] = Room::kPillar.bottom & 0xFF;
  data[kSecondThreshold + 1] = Room::kPillar.bottom >> 8;
  data[kSecondBrightness] = byte(-20);
  return data;
}

Bytes deltaClipOverRoom() {
  Frames frames(Room::kClipFrames, blank());
  // Each frame starts blank, so the trail is painted anew: frame 2 has grey squares at x = 460 and
  // 490 and the red one at 520.
  for (int n = 0; n < Room::kClipFrames; ++n)
    for (int square = 0; square <= n; ++square) frames[n].fillRect(Room::clipSquare(square), square < n ? kGrey : kRed);
  return deltaClip(frames);
}

Bytes roomArchive() {
  SampleGame::Chunks chunks = {
      {0, background().bytes}, {1, sampleColours()}, {2, mask()}, {3, maskTable()}, {4, metadata()}};
  const auto figure = [](int degrees, int mouths, int stride) {
    // Captures by copy, because the arguments of the outer function are gone when the painter
    // runs.
    return [=](Art art, int n) {
      art.body({50, kHeight}, kHeight, degrees, n < mouths ? 0 : stride * (n - mouths + 1));
      art.head({50, kHeight}, kHeight, degrees, n < mouths ? 25 * n : 0);
    };
  };
  // The figures are painted with their feet at (50, 160) of the frame. Adding this turns a place
  // for the feet into the frame's corner: the keeper at (520, 340) gets (470, 180).
  const Common::Point toCorner(-50, -kHeight);
  chunks[5] = stripSprite(paintFrames(8, 100, kHeight + 1, figure(180, 5, 30)), kKeeperFeet + toCorner);
  chunks[Room::kReachChunk] =
      stripSprite(inActorColours(paintFrames(4, 100, kHeight + 1, figure(0, 0, 25))), kAtKey + toCorner);

  const Frames banner = paintFrames(4, 64, 100, [](Art art, int n) {
    art.fill({0, 0, 64, 90 + 3 * n}, kGreen);
    art.disc({20 + 8 * n, 45}, 14, kGold);
  });
  // All nine banners share the same frames. They are 64 wide and 70 apart, from x = 8 to x = 568,
  // which leaves gaps of 6 pixels.
  for (int i = 1; i < Room::kLayers; ++i) chunks[5 + i] = stripSprite(banner, {70 * i - 62, 5});

  const auto plain = [](const Common::Rect &box, Colour colour) {
    return paintFrames(1, box.width(), box.height(), [&](Art art, int) { art.fill(kWholeScene, colour); })[0];
  };
  chunks[Room::kKeyChunk] = blockList(plain(Room::kKey, kGold), {Room::kKey.left, Room::kKey.top});
  chunks[Room::kDeltaClipChunk] = deltaClipOverRoom();
  chunks[Room::kStripClipChunk] = stripSprite(
      paintFrames(Room::kClipFrames, 640, 300, [](Art art, int n) { art.fill(Room::clipSquare(n), kRed); }), {0, 0});
  // kMissingChunk, 19, has been given no data, so a test can ask for a chunk that does not exist.
  return chunkArchive(chunks);
}

KestravelEngine &install(FirstGame &game) {
  // Painting and packing are slow, so both sets are made once and reused for each game in the same
  // process.
  static const Bytes archive = roomArchive();
  static const SampleGame::Chunks entries = residentEntries();
  game.data().set("RESOURCE.C02", archive);
  for (const auto &[entry, data] : entries) game.data().setChunk("RESOURCE.000", entry, data);
  game.state().mainFlowState = Room::kState;
  return game.prepare();
}

// The tables it points to have static storage and outlive the scene.
PlayableSceneConfig templateConfig() {
  return {
      .sceneId = Room::kState,
      .layout = {Room::kKeyChunk + 1, 5, Room::kKeyChunk},
      .viewport = {0, 0, 200},
      .startPose = {120, 400, kDown},
      .usesActorDepthTest = true,
      .layers = kRoomLayers,
      .entries = kEntries,
      .actions = kActions,
      .speakers = kSpeakers,
      .idles = kIdles,
  };
}

}  // namespace

// install() runs as an argument of the base class, so the files are in place before PlayableScene
// is built. _game is set after that.
TemplateRoom::TemplateRoom(FirstGame &game) : PlayableScene(install(game), templateConfig()), _game(game) {}

bool TemplateRoom::playScript(std::function<void()> script) {
  _script = std::move(script);
  return _game.play(*this);
}

uint8 TemplateRoom::shownAt(Common::Point inRoom) const {
  // The room scrolls sideways, so just x is shifted: with an offset of 200, x = 520 in the room is
  // 320 on the screen. The point must be in view.
  return *_game.system().getScreen().getBasePtr(inRoom.x - viewportXOffset(), inRoom.y);
}

void TemplateRoom::buildLook(SceneLook &look) {
  look.target(kKeySpot, kAtKey, {}, kUp).defaultVerb(kKeySpot, kTake).verb(kKeySpot, kTake, kTakesKey, 1);
  look.target(kDoorSpot, kAtDoor, {}, kUp).verb(kDoorSpot, kWalk, kLeaves, 1);
  // The background has no key in it. The patch draws it while it is there, and once it is taken
  // both the picture and the hotspot are left out.
  if (flag(kKeyTaken))
    look.removeItem(kKeySpot);
  else
    look.patch(kKeyChunk);
}

void TemplateRoom::runCustomEntrySequence() {
  if (!_script) return PlayableScene::runCustomEntrySequence();
  _script();
  leaveTo(kNextState);
}

void TemplateRoom::advanceCustomGameplayLoop(uint32) {
  for (const bool byActor : {true, false}) {
    const SpeechOverlay &now = (byActor ? speech().secondary : speech().primary).overlay();
    // A subtitle stays up for many passes, so it is noted when it changes. Storing hidden overlays
    // too lets the same line count again after a pause.
    if (now == _subtitles[byActor]) continue;
    _subtitles[byActor] = now;
    if (now.shown()) heard += (byActor ? "A" : "S") + now.lines[0].substr(now.lines[0].find(' ') + 1) + " ";
  }
  // Comes last, so that the hook finds the lines of this pass in `heard`.
  if (onPass) onPass();
}

void TemplateRoom::realtimeSpeechEnded(uint8 speechId, bool completed) {
  heard += Common::format(completed ? "#%u " : "#%u! ", speechId);
}

void TemplateRoom::presentGameplayFrame(const SceneHoverCaption &caption, const GameplayPanelState &panel) {
  lastCaption = caption;
  PlayableScene::presentGameplayFrame(caption, panel);
}

void TemplateRoom::presentDialogueMenuFrame(const DialogueMenuState &menu) {
  lastMenu = menu;
  PlayableScene::presentDialogueMenuFrame(menu);
}

}  // namespace Kestravel
