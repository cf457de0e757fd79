// The banquet hall. Its table gives up the punch bowl, the shrinking man and a lemon slice, one after the other.
#include <algorithm>

#include "chapter1/banquet_guests.h"
#include "chapter1/mansion.h"
#include "graphics/palette.h"
#include "interface/inventory_handlers.h"
#include "scene/playable_scene.h"

namespace Kestravel {
namespace {

// The table's progress is the single flag kBanquetTable, which buildLook() turns into patches,
// spots and the shrinking man's layer. Two casts take turns on screen: the large figure, or the
// two guests with a palette of their own until the overheard talk is over.
struct Scene1030 final : PlayableScene {
  explicit Scene1030(KestravelEngine &engine);

  void initializeCustomPreviewState() override;
  void buildLook(SceneLook &look) override;
  void advanceCustomGameplayLoop(uint32 ms) override;
  void drawCustomComposite() override;
  uint8 customizeSceneActionFacing(uint16 handler, uint8 facing) const override;

  // Regions 0 to 2 lie behind the table. kDepthRules lists the same regions, so the two must
  // change together.
  bool behindTable() const { return actorRegion() <= 2; }
  void stepLargeFigure();

  void overhearGuests();
  void showGuests(bool shown);
  void castShadowsInGuestsColours();

  void remarkOnce();
  void takeShrinkingMan();

  TimedAnimationChannel _largeFigureClock{75};
};

// These number the entries of kLayers, so their order must match.
enum : uint8 { kLargeFigureLayer, kShrinkingManLayer, kLeftGuestLayer, kRightGuestLayer };
enum : uint8 { kLeftGuest, kRightGuest, kPosedLeftGuest, kPosedRightGuest };  // speakers
enum : uint8 { kBowlSpot = 5, kLemonSpot, kShrinkingManSpot = 8, kDescribedManName = 10 };
// The values follow the only order in which things can be taken, and each pickup sets the next
// one.
enum : uint8 { kTableLaid, kBowlTaken, kManTaken, kLemonTaken };  // kBanquetTable

// The large figure's positions: it begins, then waits over and over, and reacts when Duz has come near.
enum : uint8 { kLastOfBeginning = 27, kFirstOfWaiting, kLastOfWaiting = 36, kFirstOfReaction, kLastOfReaction = 72 };

constexpr uint8 kBowlDepthClass = 5, kTableDepthClass = 3;
constexpr uint16 kAcrossTableHandler = 310, kLeftGuestText = 13, kRightGuestText = 14, kShrinkingManText = 12;

// Waiting runs over positions 28 to 36, which show frames 28 to 35 and then 27, the frame that
// ended the beginning, so the loop closes smoothly. The reaction starts at position 37 with frame
// 0 and goes on from 28 to 62.
constexpr uint8 kLargeFigureFrames[] = {0,  1,  2,  3,  4,  5,  6,  7,  8,  9,  10, 11, 12, 13, 14, 15, 16, 17, 18,
                                        19, 20, 21, 22, 23, 24, 25, 26, 27, 28, 29, 30, 31, 32, 33, 34, 35, 27, 0,
                                        28, 29, 30, 31, 32, 33, 34, 35, 36, 37, 38, 39, 40, 41, 42, 43, 44, 45, 46,
                                        47, 48, 49, 50, 51, 52, 53, 54, 55, 56, 57, 58, 59, 60, 61, 62};
constexpr SceneLayerSpec kLayers[] = {
    {.chunk = 5, .frames = 63, .map = kLargeFigureFrames},
    {.chunk = 13, .frames = 2, .visible = false},
    BanquetGuests::leftLayer(SceneAnimationStratum::kBackground, 9),
    BanquetGuests::rightLayer(SceneAnimationStratum::kBackground, 10),
};

// The two states of one frame each lead to one another, so the man changes pose every 2.4 seconds
// and makes a sound in the second.
constexpr IdleState kShrinkingManIdle[] = {
    {.first = 0, .last = 0, .next = 1},
    {.first = 1, .last = 1, .next = 0, .sound = 15, .sounds = 3, .volume = 5},
};
constexpr IdleFigure kIdles[] = {{.layer = kShrinkingManLayer, .millis = 2400, .states = kShrinkingManIdle}};

constexpr Speaker kSpeakers[] = {
    BanquetGuests::leftSpeaker(kLeftGuestLayer),
    BanquetGuests::rightSpeaker(kRightGuestLayer),
    BanquetGuests::leftSpeaker(kLeftGuestLayer, BanquetGuests::kPosed),
    BanquetGuests::rightSpeaker(kRightGuestLayer, BanquetGuests::kPosed),
};

// The last entry has no condition, so it must stay last: it serves only the first visit from the
// entrance hall.
constexpr SceneEntry kEntries[] = {
    {.state = kBanquetHallFromGorillaRoom, .from = {81, 285, kRight}, .to = {220, 350}},
    {.when = {kBanquetIntroSeen}, .from = {660, 375, kLeft}, .to = {220, 350}},
    {.from = {660, 375, kLeft}, .then = script<&Scene1030::overhearGuests>()},
};

constexpr RouteRule kRouteRules[] = {
    {.from = 1, .to = 2, .facing = kLeft, .steps = kShortSteps, .stepsOf = kLeft},
    {.stretch = RouteRule::kLast, .from = 1, .facing = kUpRight, .steps = kShortSteps, .stepsOf = kUpRight},
};

constexpr DepthRule kDepthRules[] = {
    {.entry = kTableDepthClass, .regions = regions(0, 1, 2), .inside = 480, .outside = 0}};

// The three things on the table share one animation and differ in item, remarks and the value the
// table's flag takes at position 4.
constexpr Pickup fromTable(uint8 item, uint8 tableAfter, Remark before, Remark after) {
  return {.flag = kBanquetTable,
          .value = tableAfter,
          .changesAt = 4,
          .gives = item,
          .chunk = 7,
          .frames = 14,
          .extra = Extra::kHoldFirst,
          .before = before,
          .after = after};
}
constexpr Pickup kBowlPickup = fromTable(DuzItem::kBowl, kBowlTaken, {}, cue(20, 0, 5));
constexpr Pickup kShrinkingManPickup = fromTable(DuzItem::kShrinkingMan, kManTaken, cue(11), {});
constexpr Pickup kLemonSlicePickup = fromTable(DuzItem::kLemonSlice, kLemonTaken, {}, cue(20, 0, 5));

// Goes down from frame 12 to 2, repeats 13 to 15 for the greasing and climbs back to 12.
constexpr uint8 kGreasingFrames[] = {12, 12, 11, 10, 9,  8,  7,  6,  5,  4, 3, 2, 13, 14, 15, 14, 13, 14, 15, 14,
                                     13, 14, 15, 14, 13, 14, 15, 14, 13, 2, 3, 4, 5,  6,  7,  8,  9,  10, 11, 12};
constexpr Pickup kGreasedCottonPickup = {
    .gives = DuzItem::kGreasyCotton,
    .uses = DuzItem::kCotton,
    .chunk = 14,
    .frames = 16,
    .map = kGreasingFrames,
    .before = cue(15),
};

// clang-format off
constexpr SceneAction kActions[] = {
    says(InventoryHandler::kBanquetRemark, staticCue(100)),
    leavesTo(301, kGorillaRoomFromBanquetHall),
    saysEach(302, 303, 1),
    runs<&Scene1030::remarkOnce>(304),
    saysEach(305, 306, 4),
    says(307, 7),
    says(308, 6),
    picksUp(309, kBowlPickup),
    says(kAcrossTableHandler, 8),
    picksUp(311, kLemonSlicePickup),
    says(312, 9),
    leavesTo(313, kEntranceFromBanquetHall),
    says(314, 10),
    runs<&Scene1030::takeShrinkingMan>(315),
    saysFirst(316, kShrinkingManText, kShrinkingManDescribed),
    picksUp(317, kGreasedCottonPickup),
};
// clang-format on

PlayableSceneConfig scene1030Config() {
  return {
      .sceneId = 1030,
      .layout = {15, 5, 14},
      .viewport = 16,
      .startPose = {381, 314, kLeft},
      .walkableRegions = regions(2, 3, 4),
      .usesActorDepthTest = true,
      .layers = kLayers,
      .entries = kEntries,
      .actions = kActions,
      .speakers = kSpeakers,
      .idles = kIdles,
      .routeRules = kRouteRules,
      .depthRules = kDepthRules,
      .walkArea = {.minX = 80, .maxX = 499},
      .ambience = kMansionAmbience,
  };
}

Scene1030::Scene1030(KestravelEngine &engine) : PlayableScene(engine, scene1030Config()) {}

void Scene1030::initializeCustomPreviewState() {
  // After the overheard talk the large figure starts out waiting instead of playing its beginning.
  // Before it, the guests appear only on the way in from the entrance hall and without a saved
  // pose for Duz.
  if (flag(kBanquetIntroSeen))
    layers().resetLayer(kLargeFigureLayer, kFirstOfWaiting);
  else if (mainFlowState() == kBanquetHallFromEntrance && !hasSavedActiveActorPoseForCurrentState())
    showGuests(true);
}

void Scene1030::buildLook(SceneLook &look) {
  const uint8 table = flag(kBanquetTable);
  switch (table) {
  // While the bowl is there, the lemon slice and the man count as part of it, so neither can be
  // taken first.
  case kTableLaid: look.turnItem(kLemonSpot, kBowlSpot).turnItem(kShrinkingManSpot, kBowlSpot); break;
  case kBowlTaken: look.patch(6).removeItem(kBowlSpot).removeItem(kLemonSpot); break;
  // With the man gone, his spot answers as the lemon slice, the last thing left to take.
  case kManTaken: look.patch(11).removeItem(kBowlSpot).turnItem(kShrinkingManSpot, kLemonSpot); break;
  default: look.patch(12).removeItem(kBowlSpot).removeItem(kLemonSpot).removeItem(kShrinkingManSpot);
  }
  // The bowl shares the table's depth class while it stands there and drops to 0 when taken.
  look.depthClass(kBowlDepthClass, table == kTableLaid ? kTableDepthClass : 0);
  layers().setLayerVisible(kShrinkingManLayer, table == kBowlTaken);
  if (flag(kShrinkingManDescribed)) look.name(kShrinkingManSpot, kDescribedManName);
  if (layers().layerVisible(kLeftGuestLayer)) castShadowsInGuestsColours();
}

// Behind the table Duz is drawn first, so the shrinking man covers him; in front he is drawn over
// the man. The large figure comes after both, except while Duz is replaced, when it goes beneath
// the man. The overlay is on top of everything.
void Scene1030::drawCustomComposite() {
  if (behindTable()) drawActor();
  if (actorReplaced()) drawSceneLayer(kLargeFigureLayer);
  drawSceneLayer(kShrinkingManLayer);
  if (!behindTable()) drawActor();
  if (!actorReplaced()) drawSceneLayer(kLargeFigureLayer);
  drawSceneLayers({kLeftGuestLayer, kRightGuestLayer});
  drawActionOverlayLayer();
}

uint8 Scene1030::customizeSceneActionFacing(uint16 handler, uint8 facing) const {
  // From behind, the table lies towards the viewer, so Duz faces down there instead of in the
  // direction given.
  return handler == kAcrossTableHandler && behindTable() ? uint8(kDown) : facing;
}

// ---- The large figure

void Scene1030::advanceCustomGameplayLoop(uint32 ms) {
  if (!layers().layerVisible(kLargeFigureLayer)) return;
  // Each due tick is stepped singly, so a long pause between calls cannot skip a turning point or
  // a sound.
  for (unsigned ticks = _largeFigureClock.consumeFrames(ms); ticks > 0; --ticks) stepLargeFigure();
}

void Scene1030::stepLargeFigure() {
  static constexpr uint8 kSoundsAt[] = {9, 18, 27, 36, 46, 55, 64};

  const bool duzIsNear = actorPose().x <= 217 && actorPose().y >= 367;
  uint8 frame = layers().layerFrame(kLargeFigureLayer);
  // Duz's nearness counts only at the ends of the three runs. If he comes near at position 30, the
  // figure still waits on to 36 before going to 37. After the reaction it holds position 72 until
  // he leaves, then begins again at 0.
  if (frame == kLastOfReaction)
    frame = duzIsNear ? kLastOfReaction : 0;
  else if (frame == kLastOfBeginning || frame == kLastOfWaiting)
    frame = duzIsNear ? kFirstOfReaction : kFirstOfWaiting;
  else
    ++frame;
  layers().setLayerFrame(kLargeFigureLayer, frame);
  // Position 72 can repeat while Duz stays near, but it is not in the list, so no sound repeats
  // with it.
  if (std::ranges::count(kSoundsAt, frame)) ambience().playNoise(36, 20);
}

// ---- The two guests, who leave as Duz first comes in

void Scene1030::overhearGuests() {
  using namespace BanquetGuests;
  const auto showBoth = [this](unsigned frame) {
    // The left guest's map ends at position 26, six before the right one's: for frame 30 he stays
    // at 26 while the other goes on to 30.
    layers().setLayerFrame(kLeftGuestLayer, std::min<unsigned>(frame, kLeftGone));
    layers().setLayerFrame(kRightGuestLayer, frame);
  };

  // Duz walks to his place during the talk; the path is finished only after the guests have left.
  startConcurrentActorPath({381, 314, kKeepFacing}, 0, 75);
  presentAnimationFrame();
  sequence()
      .sayAs(kLeftGuest, kLeftGuestText, 0)
      .sayAs(kRightGuest, kRightGuestText, 0)
      .layerFrames(kRightGuestLayer,
                   AnimationFrameRange(kRightGesture, 75).mappedLayerFrames(kLeftGuestLayer, kLeftGesture));
  // Both gesture lists end at this position. Setting it again gives the same pose if the sequence
  // was cut short.
  showBoth(kGestureEnds);
  sequence().sayAs(kPosedLeftGuest, kLeftGuestText, 1).sayAs(kPosedRightGuest, kRightGuestText, 1);
  playAnimationFrames(showBoth, AnimationFrameRange(kLeaving, kRightGone, 75));
  showBoth(kRightGone);
  finishConcurrentActorPath(false);

  // The room's palette and the large figure come back before the flag is committed, so the redraw
  // that follows already uses them.
  showGuests(false);
  layers().resetLayer(kLargeFigureLayer, kFirstOfWaiting);
  sequence().commitAndShow(kBanquetIntroSeen).say(0);
}

// They have a palette of their own, in which the large figure cannot be shown.
void Scene1030::showGuests(bool shown) {
  constexpr size_t kRoomColours = 176;
  const std::span<const byte> colours = shown ? resources().chunk(8) : surfaces().loadedPalette();
  // Only the first 176 colours, three bytes each, are exchanged; those above stay the same for
  // both casts.
  copyWhatFits(colours, std::span(surfaces().palette()).first(3 * kRoomColours));
  layers().setLayerVisible(kLeftGuestLayer, shown);
  layers().setLayerVisible(kRightGuestLayer, shown);
  layers().setLayerVisible(kLargeFigureLayer, !shown);
}

// The shadow row maps colours to darker ones of a given palette, so it has to be worked out from
// the guests' palette while that is in use.
void Scene1030::castShadowsInGuestsColours() {
  Common::Array<byte> shadows;
  buildPresentationPaletteRemapTable(surfaces().palette(), shadows);
  copyWhatFits(shadows, surfaces().changeRow(MaskRow::kShadow));
}

// ---- The table

void Scene1030::remarkOnce() {
  // Only the first try gets the remark of its own; later ones get the static cue.
  if (flag(kBanquetRemarkMade)) return say(staticCue(14));
  sequence().commit(kBanquetRemarkMade).say(3);
}

void Scene1030::takeShrinkingMan() {
  // A man not yet described gets his description first, and the pickup follows in either case.
  if (!flag(kShrinkingManDescribed)) say(kShrinkingManText);
  runPickup(kShrinkingManPickup);
}

}  // namespace

std::unique_ptr<GameScene> createScene1030(KestravelEngine &engine) { return std::make_unique<Scene1030>(engine); }

}  // namespace Kestravel
