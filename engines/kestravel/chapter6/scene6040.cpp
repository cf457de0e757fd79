// Backstage: a paint can, and the electric box from which Duz cuts a wire. Only restored content gives the box a lid.
#include "chapter6/studio.h"
#include "core/story_stages.h"
#include "scene/playable_scene.h"

namespace Kestravel {
namespace {

// Runs the backstage room, where the paint can and the electric box each change through a flag.
// buildLook derives patches, spots and handlers from those flags, and the action methods play an
// overlay, commit the flag and hand over the item. The box goes from closed through lid removed to
// wire cut, but lidIsOn reports a lid only with restored content enabled. Without it, a box still
// marked closed looks and behaves as open.
struct Scene6040 final : PlayableScene {
  explicit Scene6040(KestravelEngine &engine);

  void initializeCustomPreviewState() override;
  void buildLook(SceneLook &look) override;

  void takePaintCan();
  void lookAtLid() {
    if (lidIsOn()) say(staticCue(28, 1));
  }
  void removeLid();
  void tugAtWire();
  void cutWire();

  bool lidIsOn() const;
};

// Values run on from the last one given: box 10, lid 11, can edge 12.
enum : uint8 { kBehindCanSpot = 5, kCanSpot = 9, kBoxSpot, kLidSpot, kCanEdgeSpot };
enum : uint8 { kCutWirePatch = 7, kNoCanPatch, kOpenBoxPatch };
// The lid handlers are 316 and 317, right after the numbers in use up to 315. buildLook attaches
// them to the lid spot while the lid is on.
enum : uint16 { kRemoveLidHandler = 316, kLookAtLidHandler };
enum : uint8 { kBoxClosed, kLidRemoved, kWireCut };  // kElectricBox

// Pictures of chunk 10 by position. Tugging at the wire and pulling off the lid share this list.
constexpr uint8 kTuggingFrames[] = {11, 0, 1, 2, 3, 4, 3, 2, 3, 4, 3, 2, 3, 4, 3, 2, 1, 0, 11};
constexpr uint8 kCuttingFrames[] = {11, 10, 8, 7, 6, 5, 4, 3, 2, 3, 4, 3, 2, 3, 4, 3, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11};

ActionOverlaySpec atTheBox(std::span<const uint8> frames) {
  return ActionOverlaySpec(10, 12, frames, 75).unskippable().noFinalFrameDelay();
}

constexpr SceneLayerSpec kLayers[] = {
    {.chunk = 12, .frames = 2, .loopMillis = 500},
    {.chunk = 13, .frames = 2, .loopMillis = 625},
};

constexpr SceneEntry kEntries[] = {
    {.from = {100, 476, kRight}, .to = {370, 450}, .fadesIn = true, .firstVisit = kBackstageSeen},
};

constexpr ForegroundPiece kForeground[] = {
    {.chunk = 5, .level = ForegroundPiece::kOverAll, .maxY = 416},
    {.chunk = 6, .level = ForegroundPiece::kOverAll},
};

// clang-format off
constexpr SceneAction kActions[] = {
    leavesTo(301, kGroundsFromBackstage),
    saysEach(302, 309, 1),
    runs<&Scene6040::takePaintCan>(310),
    says(311, 9),
    runs<&Scene6040::tugAtWire>(312),
    saysEach(313, 314, 11),
    runs<&Scene6040::cutWire>(315),
    runs<&Scene6040::removeLid>(kRemoveLidHandler),
    runs<&Scene6040::lookAtLid>(kLookAtLidHandler),
};
// clang-format on

PlayableSceneConfig scene6040Config() {
  return {
      .sceneId = 6040,
      .layout = {14, 5, 13},
      .viewport = {200, 200, 272},
      .startPose = {370, 450, kRight},
      .walkableRegions = regionsUpTo(20),
      .presentsPreview = false,
      .layers = kLayers,
      .entries = kEntries,
      .actions = kActions,
      .foreground = kForeground,
      .ambience = kStudioMusic,
  };
}

Scene6040::Scene6040(KestravelEngine &engine) : PlayableScene(engine, scene6040Config()) {}

// Owning the can counts as having taken it, so the look built from the flag cannot show a second
// one.
void Scene6040::initializeCustomPreviewState() {
  if (hasInventoryItem(DuzItem::kPaintCan)) setFlag(kPaintCanTaken);
}

void Scene6040::buildLook(SceneLook &look) {
  if (flag(kPaintCanTaken))
    look.patch(kNoCanPatch).removeItem(kCanSpot).turnItem(kCanEdgeSpot, kBehindCanSpot);
  else
    look.turnItem(kCanEdgeSpot, kCanSpot);

  // Checked first, since lidIsOn also depends on the restored content setting. With that off, a
  // box in state kBoxClosed falls through to the last branch and gets the open box patch.
  if (lidIsOn()) {
    look.turnItem(kBoxSpot, kLidSpot).name(kLidSpot, inventoryItemName(kOwnerDuz, DuzItem::kPlate));
    look.handler(kLidSpot, kLook, kLookAtLidHandler).verb(kLidSpot, kUse, kRemoveLidHandler, kWalksAndTurns);
  } else if (flag(kElectricBox) == kWireCut) {
    look.patch(kCutWirePatch).removeItem(kBoxSpot).removeItem(kLidSpot);
  } else {
    look.patch(kOpenBoxPatch).removeItem(kLidSpot);
  }
}

void Scene6040::takePaintCan() {
  if (flag(kPaintCanTaken) || hasInventoryItem(DuzItem::kPaintCan)) return say(kDoneAlready);
  ActionOverlaySpec taking(11, 10, 75);
  // Patch 8 goes on at position 5, during the animation, and buildLook applies the same patch once
  // the flag is committed, so the can does not reappear.
  taking.bookendWithLastFrame().unskippable().noFinalFrameDelay().resourcePatchAt(5, kNoCanPatch);
  sequence().actorReplacement(taking).commitAndShow(kPaintCanTaken);
  sequence().giveItem(DuzItem::kPaintCan).say(kGotIt);
}

// ---- The electric box

bool Scene6040::lidIsOn() const { return engine().restoredContentEnabled() && flag(kElectricBox) == kBoxClosed; }

void Scene6040::removeLid() {
  constexpr uint16 kLendingStage = 207;  // this room has no line for it

  if (!lidIsOn()) return;
  // The line is borrowed from another stage's texts; if they cannot be loaded, the lid comes off
  // without a word.
  if (const auto texts = loadDuzsTexts(kLendingStage)) speakCue(*texts, texts->playableStageCue(3, 0));
  // Position 13 is the third time the pull reaches picture 4, after positions 5 and 9; there the
  // open box replaces the closed one.
  runActorReplacement(atTheBox(kTuggingFrames).resourcePatchAt(13, kOpenBoxPatch));
  sequence().commitAndShow(kElectricBox, kLidRemoved);
}

void Scene6040::tugAtWire() { sequence().actorReplacement(atTheBox(kTuggingFrames)).say(10); }

void Scene6040::cutWire() {
  if (flag(kElectricBox) == kWireCut || hasInventoryItem(DuzItem::kWire)) return say(kDoneAlready);
  // Without the cutting tool, or with the lid still on, the attempt is refused and no state
  // changes.
  if (flag(kMultiTool) != kCuttingTool || lidIsOn()) return say(kDoesNotWork);
  sequence()
      .say(12)
      .actorReplacement(atTheBox(kCuttingFrames).resourcePatchAt(19, kCutWirePatch))
      .commitAndShow(kElectricBox, kWireCut)
      .giveItem(DuzItem::kWire);
}

}  // namespace

std::unique_ptr<GameScene> createScene6040(KestravelEngine &engine) { return std::make_unique<Scene6040>(engine); }

}  // namespace Kestravel
