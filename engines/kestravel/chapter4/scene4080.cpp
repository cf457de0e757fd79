// Darirorod's room, with a bottle, steaks, and the wide coffin that Duz can carry off once she is gone.
#include "chapter4/castle.h"
#include "chapter4/coffin_insert.h"
#include "chapter4/darirorod.h"

namespace Kestravel {
namespace {

// Shows a room whose picture and clickable items follow its occupant's flag: awake, asleep or
// staked. Her talk, refusals, staking and chewing are handed to a Darirorod member, which is also
// drawn at its own depth between the scene's other parts. Pills put into the food leave just a
// stage flag; the next fresh entry turns it into sleep, and remarkOnArrival() then comments on it.
// The bottle, gum drop and coffin flags are read again by buildLook() to choose patches and names.
struct Scene4080 final : PlayableScene {
  explicit Scene4080(KestravelEngine &engine);

  void initializeCustomPreviewState() override;
  void buildLook(SceneLook &look) override;
  void drawCustomComposite() override;
  void advanceCustomGameplayLoop(uint32) override { _darirorod.chew(); }

  void remarkOnArrival();
  void leave();
  void lookAtBottle();
  void putPillsIntoFood();
  void exchangeCoffins();

  void remarkUnlessStaked(uint16 text) { say(flag(kDarirorod) == kStaked ? 3 : text); }
  void offer(uint16 text) { _darirorod.refuse(text); }
  void talk() { _darirorod.talk(); }
  void stake() { _darirorod.stake(); }

  Darirorod _darirorod{*this};
  // Carries the news from initializeCustomPreviewState() to remarkOnArrival(), as the stage flag
  // that held it has been reset by then.
  bool _justFellAsleep = false;
};

enum : uint8 { kCoffinSpot = 3, kBottleSpot = 5, kDarirorodSpot = 8, kFoodSpot, kGumDropSpot };
enum : uint8 { kKnownBottleName = 11, kExchangedCoffinName, kKnownDarirorodName, kBetterKnownDarirorodName };
// kPillsInFood lasts until the next fresh entry, which puts the stage back to kNotVisited.
enum : uint8 { kNotVisited, kVisited, kPillsInFood };      // kDarirorodsRoomStage
enum : uint8 { kBottleTaken, kBottleThere, kBottleSeen };  // kBottle

// The flicker layer follows her own layers, so kLayers must list exactly kLayerCount of hers
// before it.
constexpr uint8 kFlickerLayer = Darirorod::kLayerCount;
const SceneLayerSpec kLayers[] = {Darirorod::layers()[0], Darirorod::layers()[1], {.chunk = 7, .frames = 4}};

constexpr SceneEntry kEntries[] = {
    {.sound = kHeavyDoorShutsSound,
     .from = {289, 302, kRight},
     .fadesIn = true,
     .then = script<&Scene4080::remarkOnArrival>()},
};

// The lambda adds a condition to the shared night noises and still yields a compile-time constant.
constexpr AmbientSound kNoisesOnceSheIsGone = [] {
  AmbientSound noises = nightNoises(2, 8, 50);
  noises.when = is(kDarirorod, kStaked);
  return noises;
}();

constexpr Pickup kBottlePickup = {
    .flag = kBottle,
    .value = kBottleTaken,
    .gives = DuzItem::kBottle,
    .chunk = 15,
    .frames = 12,
    .extra = Extra::kReturnToFirst,
    .holdsLastFrame = false,
    .done = cue(7, 1),
    .before = kGotIt,
};

constexpr Pickup kGumDropPickup = {
    .flag = kGumDropPresent,
    .value = 0,
    .changesAt = 7,
    .gives = DuzItem::kGumDrop,
    .chunk = 18,
    .frames = 14,
    .extra = Extra::kHoldFirst,
    .holdsLastFrame = false,
    .done = cue(16),
    .before = kGotIt,
};

// There is always another steak, so it has no flag.
constexpr uint8 kCuttingSteak[] = {0, 10, 9, 8, 7, 6, 5, 4, 3, 2, 1, 0, 1, 2, 1, 0, 1, 2, 1, 0, 1, 2, 1, 0,  1, 2,
                                   1, 0,  1, 2, 1, 0, 1, 2, 1, 0, 1, 2, 1, 0, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11};
// The map stretches 12 pictures into a long act: from 10 down to 0, then 1, 2, 1, 0 over and over
// for the cutting, and finally back up to 11.
constexpr Pickup kSteakPickup = {
    .gives = DuzItem::kSteak,
    .chunk = 16,
    .frames = 12,
    .map = kCuttingSteak,
    .holdsLastFrame = false,
    .done = cue(17, 1),
    .before = cue(17),
};

constexpr CoffinInsert kInsert = {
    .actorChunk = 24,
    .lettingGo = {0, 2, 1, 0},
    .firstClip = 25,
    .secondClip = 26,
    .pauseBefore = 0,
    .pauseBetween = 75,
    .pictureChunk = 27,
    .paletteChunk = 28,
};

// clang-format off
constexpr SceneAction kActions[] = {
    says(301, 1),
    runs<&Scene4080::leave>(302),
    says(303, 2),
    runs<&Scene4080::remarkUnlessStaked, 16>(304),
    runs<&Scene4080::remarkUnlessStaked, 10>(305),
    runs<&Scene4080::exchangeCoffins>(306),
    saysBy(307, 5, {kCoffinsExchanged}),
    says(308, 6),
    picksUp(309, kBottlePickup),
    runs<&Scene4080::lookAtBottle>(310),
    saysEach(311, 314, 8),
    runs<&Scene4080::talk>(315),
    saysEach(316, 319, 12),
    picksUp(320, kGumDropPickup),
    says(321, 16),
    picksUp(322, kSteakPickup),
    runs<&Scene4080::stake>(323),
    runs<&Scene4080::putPillsIntoFood>(324),
    runs<&Scene4080::offer, 20>(325),
    runs<&Scene4080::offer, 21>(326),
};
// clang-format on

PlayableSceneConfig scene4080Config() {
  return {
      .sceneId = 4080,
      .layout = {5, 5, 26},
      .viewport = {160, 144, 228},
      .startPose = {289, 302, kRight},
      .walkableRegions = regionsUpTo(20),
      .presentsPreview = false,
      .layers = kLayers,
      .entries = kEntries,
      .actions = kActions,
      .speakers = Darirorod::speakers(),
      .idles = Darirorod::idles(),
      .walkArea = {.maxX = 712},
      .ambientSounds = {&kNoisesOnceSheIsGone, 1},
      .exit = {.fadeToBlack = true, .stopAmbience = true},
  };
}

Scene4080::Scene4080(KestravelEngine &engine) : PlayableScene(engine, scene4080Config()) {
  tracks().addRandom(kFlickerLayer, 75, 0, 3, false);
}

void Scene4080::initializeCustomPreviewState() {
  // Must be worked out before the flags below change. With a saved pose the pills stay pending, so
  // restoring the scene does not put her to sleep early.
  _justFellAsleep = flag(kDarirorodsRoomStage) == kPillsInFood && !hasSavedActiveActorPoseForCurrentState();
  if (!_justFellAsleep) return;
  setFlag(kDarirorodsRoomStage, kNotVisited);
  setFlag(kDarirorod, kAsleep);
}

void Scene4080::buildLook(SceneLook &look) {
  // Makes parts of the loaded picture count as another item. Part 16, for example, belongs to the
  // coffin while she is awake, to her while she sleeps, and to the coffin again once she is
  // staked. Each branch has to place all of 11 to 16, or a click on a forgotten part would not
  // reach the right item.
  const auto turn = [&](std::initializer_list<uint8> loadedItems, uint8 item) {
    for (uint8 loaded : loadedItems) look.turnItem(loaded, item);
  };
  // Items 11 to 16 are the parts of the picture that her different poses cover.
  if (flag(kDarirorod) == kStaked) {
    look.patch(12);
    turn({kDarirorodSpot, kFoodSpot, 13, 14, 16}, kCoffinSpot);
    turn({11, 12, 15}, 0);
  } else if (flag(kDarirorod) == kAwake) {
    turn({11, 14, 15}, kDarirorodSpot);
    turn({12, 13}, kFoodSpot);
    turn({16}, kCoffinSpot);
  } else {
    turn({kDarirorodSpot, kFoodSpot}, kCoffinSpot);
    turn({11, 12}, 0);
    turn({13, 14, 15, 16}, kDarirorodSpot);
  }
  _darirorod.showAsSheIs();

  if (flag(kCoffinsExchanged))
    look.patch(13).name(kCoffinSpot, kExchangedCoffinName);
  else
    look.patch(14);
  if (flag(kBottle) == kBottleTaken) look.patch(11).removeItem(kBottleSpot);
  if (flag(kBottle) == kBottleSeen) look.name(kBottleSpot, kKnownBottleName);
  if (flag(kDarirorodTalk) == kTalkedToDarirorod) look.name(kDarirorodSpot, kKnownDarirorodName);
  if (flag(kDarirorodTalk) == kSpecialTopicHeard) look.name(kDarirorodSpot, kBetterKnownDarirorodName);
  if (flag(kGumDropPresent))
    look.patch(19);
  else
    look.patch(20).removeItem(kGumDropSpot);
}

void Scene4080::drawCustomComposite() {
  constexpr int kLastRowBehindCoffin = 335;

  const auto drawDuz = [this] {
    drawActor();
    drawActionOverlayLayer();
  };
  // Up to and including row 335 Duz is drawn first, and the coffin blocks and Darirorod cover him;
  // from 336 on he is drawn after her. The coffin blocks depend on the exchange, so the piece that
  // hides him matches the coffin on show. Blocks 8 go over everything in both cases.
  const bool behindCoffin = actorPose().y <= kLastRowBehindCoffin;
  if (behindCoffin) {
    drawDuz();
    drawBlocks(flag(kCoffinsExchanged) ? 10 : 9);
  }
  _darirorod.draw();
  if (!behindCoffin) drawDuz();
  if (!_darirorod.fillsTheRoom()) drawSceneLayer(kFlickerLayer);
  drawBlocks(8);
}

void Scene4080::remarkOnArrival() {
  if (flag(kDarirorodsRoomStage) == kNotVisited) {
    if (flag(kDarirorod) == kAwake) say(0);
    setFlag(kDarirorodsRoomStage, kVisited);
  }
  if (_justFellAsleep) say(restored(cue(22)));
}

void Scene4080::leave() {
  sequence()
      .actorReplacement(ActionOverlaySpec(17, 6, 75).noFinalFrameDelay())
      .sound(kDoorOpensSound)
      .leaveTo(kCorridorFromDarirorodsRoom);
}

void Scene4080::lookAtBottle() {
  // The first look moves the flag to kBottleSeen, which gives the bottle its known name in
  // buildLook() and leads later looks to this shorter answer.
  if (flag(kBottle) != kBottleThere) return say(7, 1);
  sequence().say(7).commitAndShow(kBottle, kBottleSeen);
}

// They have done their work by his next visit.
void Scene4080::putPillsIntoFood() {
  // The stage replaces kVisited, so that single flag tells the next entry that pills are waiting.
  if (!hasInventoryItem(DuzItem::kPills)) return say(18);
  sequence()
      .actorReplacement(ActionOverlaySpec(21, 12, 75).holdFirstFrame().noFinalFrameDelay())
      .useUpItem(DuzItem::kPills)
      .commit(kDarirorodsRoomStage, kPillsInFood)
      .actorPath({220, 460, kDown})
      .say(19);
}

void Scene4080::exchangeCoffins() {
  if (flag(kDarirorod) != kStaked) return say(4);
  if (flag(kCoffinsExchanged)) return say(4, 2);
  say(4, 1);
  // The closing line depends on the result of the insert, so a run that returns false ends without
  // it.
  if (runCoffinInsertSequence(*this, kInsert)) say(4, 3);
}

}  // namespace

std::unique_ptr<GameScene> createScene4080(KestravelEngine &engine) { return std::make_unique<Scene4080>(engine); }

}  // namespace Kestravel
