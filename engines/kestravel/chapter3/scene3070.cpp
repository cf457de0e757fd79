// The laboratory. With serum, body and brain Duz revives the creature, which ends the middle of the story.
#include <algorithm>

#include "chapter3/forest.h"
#include "chapter3/lab_interlude.h"
#include "core/story_stages.h"
#include "interface/inventory_handlers.h"
#include "scene/playable_scene.h"

namespace Kestravel {
namespace {

// Takes the story from an empty operating table to the living creature, with the flags for table,
// serum and revival as its memory between visits. Duz fetches the tool from behind the door, fills
// up the serum, assembles the body and later installs the brain. A revival leaves for the storm,
// and the room is entered again through returnFromStorm. The first time this leads to the
// interlude and opens the kitchen; the second time it goes on to the awakening, after which
// meetCreature closes this part. Each step checks for itself what it needs, since the player may
// try them in any order.
struct Scene3070 final : PlayableScene {
  explicit Scene3070(KestravelEngine &engine);

  void buildLook(SceneLook &look) override;
  void drawCustomComposite() override;
  void drawCustomActorForegroundComposite() override;
  const RouteRule *routeRule(const RouteStretch &stretch) const override;

  void openDoor() { moveDoor(true); }
  void closeDoor() { moveDoor(false); }
  void moveDoor(bool open);
  void lookBehindDoor();
  void takeTool();

  void addToSerum(uint8 item, uint16 text);
  void useOnTable();
  void assembleBody();
  void installBrain();

  void tellWhatIsMissing();
  void tryRevival();
  void revive();
  void returnFromStorm();
  void meetCreature();

  bool lacksBrain() const;
};

enum : uint8 { kCreature = 2 };  // layer and speaker, after those of the interlude
enum : uint8 { kControlPanelSpot = 6, kDoorSpot = 8, kToolSpot = 9, kBodySpot = 10 };
enum : uint8 { kToolUnseen, kToolSeen, kToolTaken };          // kToolBehindDoor
enum : uint8 { kTableEmpty, kBodyOnTable, kBrainInstalled };  // kOperatingTable

// The number of items is also the number of doses the revival asks for, so a longer list raises
// both.
constexpr uint8 kAllDoses = std::size(kSerumDoseItems);
constexpr uint16 kDoorText = 8, kRevivalText = 13, kSerumText = 17;
constexpr uint16 kVisitScene = 9140, kStudioCard = 6000;
constexpr uint8 kVisitsBeforeStudio = 3;  // picks what that scene shows
constexpr SceneActorPose kAtTable = {586, 317, kUpLeft};
// routeRule compares route points with these two exactly. Moving Duz to the lever or away from it
// by other coordinates would lose the backward step.
constexpr Common::Point kAtLever = {220, 438}, kBesideLever = {230, 437};

constexpr Remark kNoPower = staticCue(76), kNoBody = staticCue(76, 2), kNoSerum = cue(22), kNoSunglasses = cue(22, 1),
                 kNoBrain = cue(14);

// The positions that meetCreature plays, 0 to 48, end on picture 8. Position 49, the rest frame of
// the speaker, shows picture 8 too, so the creature does not jump when it begins to speak.
constexpr uint8 kCreatureFrames[] = {0,  1,  2,  3,  4,  5,  6,  7,  8,  12, 13, 14, 15, 16, 17, 18, 19, 18,
                                     17, 16, 15, 16, 17, 18, 19, 18, 17, 16, 15, 16, 17, 18, 19, 18, 17, 16,
                                     15, 16, 17, 18, 19, 18, 17, 16, 15, 14, 13, 12, 8,  8,  9,  10, 11, 20};
constexpr SceneLayerSpec kLayers[] = {
    BanquetGuests::leftLayer(SceneAnimationStratum::kTop, 36),
    BanquetGuests::rightLayer(SceneAnimationStratum::kTop, 35),
    {.chunk = 22, .frames = 21, .map = kCreatureFrames, .visible = false},
};

constexpr Speaker kSpeakers[] = {
    BanquetGuests::leftSpeaker(LabInterlude::kLeftGuest),
    BanquetGuests::rightSpeaker(LabInterlude::kRightGuest),
    {.anchor = {530, 158}, .colour = {32, 0, 63}, .layer = kCreature, .restFrame = 49},
};

constexpr ForegroundPiece kForeground[] = {{.chunk = 5, .maxY = 317}, {.chunk = 6, .maxY = 376}};

constexpr StepTable kShufflingSteps = {{{4, 1, 1, 2, 2, 2, 5, 1, 0, 0, 3, 2}}};
// In these rows the regions up to 4 are mostly crossed with shuffling steps, while the rows that
// start in 5 and 6 keep the default ones.
constexpr RouteRule kRouteRules[] = {
    {.from = 3, .to = 2, .facing = kLeft, .steps = &kShufflingSteps},
    {.from = 4, .to = 5, .facing = kUpLeft, .steps = &kShufflingSteps},
    {.from = 5, .to = 6, .facing = kUpRight},
    {.from = 6, .to = 5, .facing = kRight},
    {.from = 5, .to = 4, .facing = kLeft},
    {.from = 4, .to = 2, .facing = kRight, .steps = &kShufflingSteps},
    {.stretch = RouteRule::kLast, .from = 3, .facing = kUpRight, .steps = &kShufflingSteps},
    {.stretch = RouteRule::kLast, .from = 4, .facing = kUpLeft, .steps = &kShufflingSteps},
    {.stretch = RouteRule::kLast, .from = 6, .facing = kUpLeft},
};

// The entry after the storm has no goal, because returnFromStorm must raise the curtain before Duz
// walks. After the awakening start and goal are the same point, so he stays at the table.
constexpr SceneEntry kEntries[] = {
    {.state = kLaboratoryFromGlobeRoom,
     .from = {766, 307, kUpLeft},
     .to = {575, 402},
     .facing = kUpLeft,
     .firstVisit = kRevivalLabSeen},
    {.state = kLaboratoryAfterStorm, .from = poseAt(kAtLever, kUpRight), .then = script<&Scene3070::returnFromStorm>()},
    {.state = kLaboratoryAfterAwakening,
     .from = kAtTable,
     .to = {kAtTable.x, kAtTable.y},
     .then = script<&Scene3070::meetCreature>()},
};

// clang-format off
constexpr SceneAction kActions[] = {
    runs<&Scene3070::tryRevival>(InventoryHandler::kRevive),
    runs<&Scene3070::useOnTable>(InventoryHandler::kAssembleBody),
    leavesTo(301, kGlobeRoomFromLaboratory),
    saysEach(302, 303, 1),
    saysBy(304, 3, {kOperatingTable}),
    saysEach(305, 308, 4),
    runs<&Scene3070::lookBehindDoor>(309),
    runs<&Scene3070::openDoor>(310),
    runs<&Scene3070::closeDoor>(311),
    runs<&Scene3070::takeTool>(312),
    saysEach(313, 315, 9),
    saysBy(316, 12, {kRevival}),
    runs<&Scene3070::tryRevival>(317),
    runs<&Scene3070::installBrain>(318),
    runs<&Scene3070::assembleBody>(319),
    runs<&Scene3070::addToSerum, DuzItem::kGumDrop, 18>(320),
    runs<&Scene3070::addToSerum, DuzItem::kBone, 19>(321),
    runs<&Scene3070::addToSerum, DuzItem::kCabinSerumDose, 20>(322),
    runs<&Scene3070::addToSerum, DuzItem::kBeachSerumDose, 21>(323),
    says(324, 24),
    runs<&Scene3070::tellWhatIsMissing>(325),
    runs<&Scene3070::addToSerum, DuzItem::kLemonSlice, 25>(326),
    saysBy(327, kSerumText, {kSerumDoses, 3}),
};
// clang-format on

PlayableSceneConfig scene3070Config(KestravelEngine &engine) {
  // The engine is needed here because one setting depends on how the room is entered: after the
  // storm there is no preview, as returnFromStorm reveals the picture itself.
  return {
      .sceneId = 3070,
      .layout = {24, 5, 36},
      .viewport = {144, 104, 144},
      .startPose = {575, 402, kUpLeft},
      .actorBank = ActorBank::kDuzSmall,
      .steps = kShortSteps,
      .walkableRegions = regionsUpTo(2),
      .presentsPreview = engine.gameState().mainFlowState != kLaboratoryAfterStorm,
      .layers = kLayers,
      .entries = kEntries,
      .actions = kActions,
      .speakers = kSpeakers,
      .foreground = kForeground,
      .routeRules = kRouteRules,
      .walkArea = {},
      .ambience = {.sound = AmbientAudioProfile::kLoop,
                   .firstSample = 24,
                   .soundVolume = 1,
                   .music = AmbientAudioProfile::kSilent},
  };
}

Scene3070::Scene3070(KestravelEngine &engine) : PlayableScene(engine, scene3070Config(engine)) {}

void Scene3070::buildLook(SceneLook &look) {
  look.patch(flag(kRevivalLabDoorOpen) ? 7 : 8).walkPoint(kControlPanelSpot, {167, 448});

  // The tool has three looks. Once taken it is gone; behind a shut door, or before Duz has looked
  // there, its spot passes for the door; with the door open and the tool seen it is a thing of its
  // own.
  if (flag(kToolBehindDoor) == kToolTaken || flag(kAssemblyToolTaken))
    look.removeItem(kToolSpot);
  else if (!flag(kRevivalLabDoorOpen) || flag(kToolBehindDoor) == kToolUnseen)
    look.turnItem(kToolSpot, kDoorSpot);

  // The body's spot stays through both later stages of the table, with the brain or without it.
  if (flag(kOperatingTable) == kTableEmpty)
    look.removeItem(kBodySpot);
  else
    look.patch(18).patch(17);
}

void Scene3070::drawCustomComposite() {
  // During the interlude only the top stratum is drawn, which holds the two guests; the room and
  // Duz are left out.
  if (LabInterlude::isShowing(*this)) return drawLayerStack(SceneAnimationStratum::kTop);
  PlayableScene::drawCustomComposite();
}

void Scene3070::drawCustomActorForegroundComposite() {
  PlayableScene::drawCustomActorForegroundComposite();
  // These blocks cover Duz in the regions above 5, but not once the creature is visible.
  if (actorRegion() > 5 && !layers().layerVisible(kCreature)) drawBlocks(19);
}

// Duz steps back from the lever without turning. The row of region 4 says so already.
const RouteRule *Scene3070::routeRule(const RouteStretch &stretch) const {
  // Static, because the caller gets a pointer to it that must outlive this call.
  static constexpr RouteRule kBackwards = {.facing = kUpLeft};

  const bool fromLever = stretch.stretch == RouteRule::kLast && stretch.here == kAtLever && stretch.end == kBesideLever;
  return fromLever && stretch.from != 4 ? &kBackwards : PlayableScene::routeRule(stretch);
}

// ---- The door, and the tool behind it

void Scene3070::moveDoor(bool open) {
  static constexpr uint8 kFrames[] = {8, 0, 1, 2, 2, 1, 0, 8};

  // The flag already has the wanted value, so there is nothing to move and a remark is enough.
  if (flag(kRevivalLabDoorOpen) == open) return say(open ? kNoNeed : kShutAlready);
  // Opening and closing share one animation; the flag, and with it the door's patch, changes when
  // it is over.
  sequence().actorReplacement(ActionOverlaySpec(9, 9, kFrames, 75)).commitAndShow(kRevivalLabDoorOpen, open);
}

void Scene3070::lookBehindDoor() {
  if (!flag(kRevivalLabDoorOpen)) return say(kDoorText);
  if (flag(kToolBehindDoor) == kToolTaken) return say(kDoorText, 2);
  // Looking is what makes the tool a spot of its own: buildLook keeps it hidden until this flag is
  // set.
  sequence().say(kDoorText, 1).commitAndShow(kToolBehindDoor, kToolSeen);
}

void Scene3070::takeTool() {
  if (flag(kAssemblyToolTaken)) return say(kDoorText, 2);
  runActorReplacement(ActionOverlaySpec(9, 9, 75).bookendWithLastFrame());
  // Both flags are set before the room is shown again, so the spot disappears in a single update.
  sequence().commit(kToolBehindDoor, kToolTaken).commitAndShow(kAssemblyToolTaken);
  giveItem(DuzItem::kAssemblyTool);
}

// ---- Serum, body and brain

void Scene3070::addToSerum(uint8 item, uint16 text) {
  static constexpr uint8 kDropping[] = {10, 9, 8, 7, 6, 5, 4, 3, 2, 1, 0, 10};
  static constexpr uint8 kPouring[] = {10, 9, 8, 7, 6, 5, 4, 3, 3, 3, 3, 3, 3, 3, 3, 3, 3, 3, 2, 1, 0, 10};

  // Until the diary has been read nothing goes into the serum, whatever Duz carries.
  if (!flag(kDiaryRead)) return say(kSerumText);
  if (!hasInventoryItem(item)) return say(kRefusal);

  // Two items are special: the gum drop gets its remark after the animation instead of before it,
  // and the cabin dose is poured slowly and leaves its container behind.
  const bool speaksAfter = item == DuzItem::kGumDrop, pours = item == DuzItem::kCabinSerumDose;
  if (!speaksAfter) say(text);
  // The two lists differ in length, so one side is made a span to give the choice a common type.
  runActorReplacement(ActionOverlaySpec(10, 11, pours ? std::span<const uint8>(kPouring) : kDropping, 75));
  // Doses are only counted, not told apart. Using up the item keeps it from being counted twice,
  // and the cap keeps the flag from passing kAllDoses.
  setFlag(kSerumDoses, std::min<int>(flag(kSerumDoses) + 1, kAllDoses));
  if (pours) addInventoryItem(DuzItem::kDoseContainer);
  sequence().useUpItem(item);
  if (speaksAfter) say(text);
}

// Duz lays so many pieces on the table, and works on them seven times.
Common::Array<uint8> surgeryFrames(int pieces) {
  // The list has 150 entries and 12 more for each piece. One piece gives 4 + 12 + 4 + 7 * 19 + 9 =
  // 162, which at 75 ms lasts about 12 seconds. The highest picture is 28, so an overlay that uses
  // it needs 29 frames.
  Common::Array<uint8> frames = {10, 10, 9, 8};
  const auto add = [&](std::initializer_list<uint8> more) { frames.insert(frames.end(), more); };
  for (int piece = 0; piece < pieces; ++piece) add({7, 6, 5, 4, 3, 2, 3, 4, 5, 6, 7, 8});
  add({12, 13, 14, 15});
  for (int round = 0; round < 7; ++round)
    add({16, 17, 18, 19, 20, 21, 21, 22, 22, 23, 23, 24, 24, 25, 25, 26, 26, 27, 28});
  add({16, 15, 14, 13, 12, 8, 9, 10, 11});
  return frames;
}

void Scene3070::useOnTable() {
  // The brain has a path of its own; whatever else was used on the table counts as an attempt at
  // the body, and assembleBody checks the parts itself.
  if (usedItem() == DuzItem::kBrain) return installBrain();
  assembleBody();
}

void Scene3070::assembleBody() {
  const auto held = [this](uint8 item) { return hasInventoryItem(item); };
  // All parts are needed at once. They are taken away at the end, so a second attempt stops here.
  if (!std::ranges::all_of(kFrankensteinPartItems, held)) return say(16);
  if (!held(DuzItem::kAssemblyTool)) return say(16, 1);

  // Declared before the sequence that plays it, so the list is still there when the sequence ends.
  const Common::Array<uint8> frames = surgeryFrames(std::size(kFrankensteinPartItems));
  BlockingSequence steps = sequence();
  steps.actorPath(kAtTable).say(16, 2);
  steps.actorReplacement(ActionOverlaySpec(15, 29, frames, 75).resourcePatchAt(10, 21));
  steps.actorReplacement(ActionOverlaySpec(16, 20, 75).holdFirstFrame());
  steps.commitAndShow(kOperatingTable, kBodyOnTable);
  for (uint8 part : kFrankensteinPartItems) steps.takeItem(part);
  steps.sound(kInventorySound);
}

// Without the body the brain would be lost, and the story could not end.
void Scene3070::installBrain() {
  if (!hasInventoryItem(DuzItem::kBrain)) return say(kRefusal);
  // This refuses an empty table and one where the brain is already in place.
  if (flag(kOperatingTable) != kBodyOnTable) return say(kNoBody);

  const Common::Array<uint8> frames = surgeryFrames(1);
  BlockingSequence steps = sequence();
  steps.actorPath({549, 318, kUpLeft}).actorReplacement(ActionOverlaySpec(20, 29, frames, 75));
  steps.commitAndShow(kOperatingTable, kBrainInstalled);
  steps.useUpItem(DuzItem::kBrain).say(15);
}

// ---- The revivals. Only the second needs the brain.

bool Scene3070::lacksBrain() const { return flag(kRevival) == kRevivedOnce && flag(kOperatingTable) == kBodyOnTable; }

void Scene3070::tellWhatIsMissing() {
  if (flag(kOperatingTable) == kTableEmpty) return say(kNoBody);
  if (flag(kSerumDoses) < kAllDoses) return say(kNoSerum);
  if (!flag(kMachineStarted)) return say(kNoPower);
  if (!hasInventoryItem(DuzItem::kSunglasses)) return say(kNoSunglasses);
  say(lacksBrain() ? kNoBrain : cue(24, 1));
}

void Scene3070::tryRevival() {
  // The first thing missing is named and the rest is not mentioned: body, power, serum,
  // sunglasses, then brain. Nothing has been changed by then, so Duz may try as often as he likes.
  if (flag(kOperatingTable) == kTableEmpty) return say(kNoBody);
  if (!flag(kMachineStarted)) return say(kNoPower);
  if (flag(kSerumDoses) < kAllDoses) return say(kNoSerum);
  if (!hasInventoryItem(DuzItem::kSunglasses)) return say(kNoSunglasses);
  if (lacksBrain()) return say(kNoBrain);
  revive();
}

void Scene3070::revive() {
  // Index 5 is the first showing of picture 4, where the lever is all the way over. Sound, hum and
  // patch of the lever's animation all start there.
  static constexpr uint8 kLever[] = {5, 0, 1, 2, 3, 4, 4, 4, 4, 3, 2, 1, 0, 5};
  // Index 20 begins the part that repeats pictures 20 to 23 ten times, and index 60 is the first
  // picture after it. The sound of the charge starts and stops at these two, so they must move
  // with the list.
  static constexpr uint8 kCharge[] = {0,  1,  2,  3,  4,  5,  6,  7,  8,  9,  10, 11, 12, 13, 14, 15, 16, 17, 18,
                                      19, 20, 21, 22, 23, 20, 21, 22, 23, 20, 21, 22, 23, 20, 21, 22, 23, 20, 21,
                                      22, 23, 20, 21, 22, 23, 20, 21, 22, 23, 20, 21, 22, 23, 20, 21, 22, 23, 20,
                                      21, 22, 23, 19, 18, 17, 16, 15, 14, 13, 12, 11, 10, 9,  8,  7,  6,  5,  4};
  constexpr uint8 kHumChannel = 0;

  BlockingSequence steps = sequence();
  steps.actorPath(poseAt(kAtLever, kUpLeft));
  // The remark depends on how far the story is: one before the first revival, another before the
  // second, none once the creature has been met.
  if (flag(kRevival) != kCreatureMet) steps.say(kRevivalText, flag(kRevival) == kNotRevived ? 0 : 4);
  // The music is not part of the sequence, so it has to ask whether the sequence ran to its end.
  if (steps.completed()) engine().gameplayMusic().playMusicCue(18);

  ActionOverlaySpec lever(13, 6, kLever, 75);
  steps.actorReplacement(lever.soundAt(5, 20).loopingSoundAt(5, 17, 50, kHumChannel).resourcePatchAt(5, 12));
  steps.actorPath(poseAt(kBesideLever, kUpRight));
  steps.actorReplacement(ActionOverlaySpec(11, 24, kCharge, 75).loopingSoundAt(20, 12, 25).stopSoundAt(60));
  steps.actorReplacement(ActionOverlaySpec(14, 19, 75).startAt(4));
  runCurtainClearToBlack();
  steps.leaveTo(kStorm).stopSound();
  // The hum began with the lever and was given its own channel, so it is ended there by hand.
  ambience().channel(kHumChannel).stop();
}

void Scene3070::returnFromStorm() {
  runCurtainRevealFromBlack();
  // The entry only places Duz at the lever; the walk to the table is made here, with the picture
  // already visible.
  runEntryPath(poseAt(kAtLever, kUpRight), {kAtTable.x, kAtTable.y});
  turnActor(kUpLeft);
  // Here kRevival still has its value from before the storm. Anything but kNotRevived means this
  // was a later revival, which goes straight on to the awakening.
  if (flag(kRevival) != kNotRevived) {
    sequence().say(kRevivalText, 5).leaveTo(kAwakening);
    return;
  }

  // From now on lacksBrain can be true, so the next revival needs the brain.
  sequence().commit(kRevival, kRevivedOnce).say(kRevivalText, 2);
  LabInterlude::play(*this);
  sequence().say(kRevivalText, 3).commit(kKitchenOpen);
}

void Scene3070::meetCreature() {
  SceneLook(*this).patch(23);
  // The layer starts hidden. Showing it also stops the foreground blocks from being drawn over the
  // place.
  layers().setLayerVisible(kCreature, true);

  BlockingSequence steps = sequence();
  steps.layerFrames(kCreature, AnimationFrameRange(0, 48, 75));
  steps.sayAs(kCreature, kRevivalText, 6).say(kRevivalText, 7);
  steps.sayAs(kCreature, kRevivalText, 8).sayAs(kCreature, kRevivalText, 9).say(kRevivalText, 10);

  // All that the following scenes read is written before the curtain closes: the revival's flags,
  // the two studio flags, and the visit count and return state for kVisitScene.
  steps.commit(kRevival, kCreatureMet).commit(kRevivalLateBranchDone);
  steps.commit(kStudioTravelRefused).commit(kStudioEarly, 0);
  gameState().scene9140Visits = kVisitsBeforeStudio;
  gameState().scene9140ReturnState = kStudioCard;
  leaveTo(kVisitScene);
  runCurtainClearToBlack();
}

}  // namespace

std::unique_ptr<GameScene> createScene3070(KestravelEngine &engine) { return std::make_unique<Scene3070>(engine); }

}  // namespace Kestravel
