// The gorilla room, between banquet hall, cloakroom and laboratory. A balloon and a cord are to be had here.
#include "chapter1/mansion.h"
#include "scene/playable_scene.h"

namespace Kestravel {
namespace {

// Runs a room with an idling gorilla, exits to three neighbouring scenes, a balloon, and a cord
// that passes through three stages. The tables describe the room and reach PlayableScene through
// scene1040Config(), where kActions ties action numbers to lines, pickups, exits or the methods
// here. The flag kGorillaCord links the parts: setUpCord() moves it from kCordUntouched to
// kCordSetUp, the pickup started by takeCord() moves it on to kCordTaken, and buildLook() and the
// foreground follow it.
struct Scene1040 final : PlayableScene {
  explicit Scene1040(KestravelEngine &engine);

  void buildLook(SceneLook &look) override;

  void enterCloakroom();
  void setUpCord();
  void takeCord();
};

enum : uint8 { kCordSpot = 3, kBalloonSpot, kSpotBehindCord, kGorillaSpot = 9, kLooseCord = 11 };
enum : uint8 { kCordUntouched, kCordSetUp, kCordTaken };  // kGorillaCord
enum : uint8 { kStirring, kPausing, kGrunting, kLongPause };

// Maps 49 positions to the layer's eight pictures. The ranges in kGorillaIdle count positions, not
// pictures: 14 to 21 in kGrunting shows 3, 2, 1 and then 0 five times.
constexpr uint8 kGorillaFrames[] = {0, 0, 0, 1, 1, 2, 2, 3, 3, 3, 3, 3, 3, 3, 3, 2, 1, 0, 0, 0, 0, 0, 0, 4, 5,
                                    6, 7, 7, 7, 7, 7, 7, 7, 7, 7, 7, 7, 7, 7, 7, 7, 7, 7, 7, 7, 7, 6, 5, 4};
constexpr SceneLayerSpec kLayers[] = {{.chunk = 7, .frames = 8, .map = kGorillaFrames}};

// States name each other by index, so the rows must keep the order of the enum that starts with
// kStirring.
constexpr IdleState kGorillaIdle[] = {
    /* kStirring */ {.first = 0, .last = 5, .next = kPausing},
    /* kPausing */ {.first = 6, .last = 13, .next = kGrunting, .chances = {{{15, kLongPause}}}},
    /* kGrunting */ {.first = 14, .last = 21, .next = kStirring, .sound = 18, .sounds = 3, .volume = 50},
    /* kLongPause */ {.first = 22, .last = 48, .next = kPausing},
};
constexpr IdleFigure kIdles[] = {{.layer = 0, .millis = 75, .states = kGorillaIdle}};

constexpr SceneEntry kEntries[] = {
    {.state = kGorillaRoomFromLaboratory, .from = {280, 267, kRight}, .to = {355, 304}},
    {.state = kGorillaRoomFromCloakroom, .sound = kDoorShutsSound, .from = {644, 317, kLeft}},
    {.state = kGorillaRoomFromBanquetHall,
     .from = {216, 417, kUpLeft},
     .to = {403, 368},
     .firstVisit = kGorillaRoomSeen},
};

// The first two pieces exclude each other: chunk 6 belongs to the untouched and set-up stages,
// chunk 15 to the taken one.
constexpr ForegroundPiece kForeground[] = {
    {.chunk = 6, .level = ForegroundPiece::kOverAll, .maxY = 350, .when = {kGorillaCord, kCordUntouched, kCordSetUp}},
    {.chunk = 15, .level = ForegroundPiece::kOverAll, .maxY = 350, .when = is(kGorillaCord, kCordTaken)},
    {.chunk = 5, .level = ForegroundPiece::kOverAll},
};

// The flag has three stages, so the value to store is spelled out here, unlike in kBalloonPickup.
constexpr Pickup kCordPickup = {
    .flag = kGorillaCord,
    .value = kCordTaken,
    .changesAt = 0,
    .gives = DuzItem::kCord,
    .chunk = 12,
    .frames = 25,
    .extra = Extra::kHoldFirst,
    .after = kGotIt,
};

constexpr Pickup kBalloonPickup = {
    .flag = kBalloonTaken,
    .changesAt = 7,
    .gives = DuzItem::kBalloon,
    .chunk = 9,
    .frames = 13,
    .extra = Extra::kHoldFirst,
    .after = kGotIt,
};

// clang-format off
constexpr SceneAction kActions[] = {
    saysBy(301, 1, {kCloakroomDoorUsed}),
    runs<&Scene1040::enterCloakroom>(302),
    leavesTo(303, kLaboratoryFromGorillaRoom),
    says(304, 2),
    runs<&Scene1040::takeCord>(305),
    says(306, 4),
    picksUp(307, kBalloonPickup),
    saysEach(308, 315, 5),
    runs<&Scene1040::setUpCord>(316),
    leavesTo(317, kBanquetHallFromGorillaRoom),
};
// clang-format on

PlayableSceneConfig scene1040Config() {
  return {
      .sceneId = 1040,
      .layout = {17, 5, 16},
      .viewport = {304, 304, 320},
      .startPose = {355, 304, kRight},
      .walkableRegions = regionsUpTo(6),
      .layers = kLayers,
      .entries = kEntries,
      .actions = kActions,
      .idles = kIdles,
      .foreground = kForeground,
      .ambience = kMansionAmbience,
  };
}

Scene1040::Scene1040(KestravelEngine &engine) : PlayableScene(engine, scene1040Config()) {}

void Scene1040::buildLook(SceneLook &look) {
  const bool setUp = flag(kGorillaCord) == kCordSetUp;
  const Common::Point atCord = setUp ? Common::Point(575, 367) : Common::Point(709, 410);
  // The loose cord's area answers as the cord itself while it is set up, and as the spot behind it
  // in the other two stages.
  look.turnItem(kLooseCord, setUp ? kCordSpot : kSpotBehindCord);
  look.points(kCordSpot, atCord, atCord);
  if (setUp) look.patch(13);
  if (flag(kGorillaCord) == kCordTaken) look.patch(14).removeItem(kCordSpot);
  if (flag(kBalloonTaken)) look.patch(10).removeItem(kBalloonSpot);

  // A misprint in the Spanish text.
  Common::String gorilla = hotspots().itemName(kGorillaSpot);
  // The test on the beginning of the name leaves other languages and already correct texts alone.
  // Position 0 is a space and 1 is the "e", so replacing one character at 2 gives " enorme gorila"
  // and keeps whatever follows.
  if (engine().restoredContentEnabled() && gorilla.starts_with(" emorme gorila"))
    look.name(kGorillaSpot, gorilla.replace(2, 1, "n"));
}

void Scene1040::enterCloakroom() {
  sequence()
      .actorReplacement(ActionOverlaySpec(8, 4, 75).holdFrame(1).startAt(1))
      .sound(kDoorOpensSound)
      .commit(kCloakroomDoorUsed)
      .leaveTo(kCloakroomFromGorillaRoom);
}

// The frame list swings between pictures 0 and 2, reaching 0 at steps 10, 14, 18, 22 and 26. The
// looping sound covers steps 8 to 28, around that swinging.
void Scene1040::setUpCord() {
  static constexpr uint8 kFrames[] = {9, 9, 8, 7, 6, 5, 4, 3, 2, 1, 0, 1, 2, 1, 0, 1, 2, 1, 0,
                                      1, 2, 1, 0, 1, 2, 1, 0, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10};

  // Both later stages leave early, so the flag can't fall back from kCordTaken to kCordSetUp.
  if (flag(kGorillaCord) == kCordTaken) return;
  if (flag(kGorillaCord) == kCordSetUp) return say(13, 1);
  sequence()
      .actorReplacement(ActionOverlaySpec(16, 11, kFrames, 75).loopingSoundAt(8, 35, 75).stopSoundAt(28))
      .stopSound()
      .say(13, 0)
      .commitAndShow(kGorillaCord, kCordSetUp);
}

void Scene1040::takeCord() {
  if (flag(kGorillaCord) == kCordUntouched) return say(3);
  runPickup(kCordPickup);
}

}  // namespace

std::unique_ptr<GameScene> createScene1040(KestravelEngine &engine) { return std::make_unique<Scene1040>(engine); }

}  // namespace Kestravel
