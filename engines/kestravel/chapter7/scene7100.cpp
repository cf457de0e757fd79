// The cell behind chapter 6's hideout. Zuz catches a rat, passes things to Duz, and at last tries the rescue.
#include <algorithm>

#include "chapter6/hideout.h"
#include "chapter7/cell_rat.h"
#include "chapter7/cell_rescue.h"
#include "core/story_stages.h"
#include "scene/blinking_idle.h"
#include "scene/conversation.h"
#include "scene/playable_scene.h"

namespace Kestravel {
namespace {

using namespace Cell;

// What lasts between visits is kept in story flags, and buildLook sets up the cell from them. The
// fields hold just the current stay: the rat and Duz's muttering. Both move on in
// advanceCustomGameplayLoop, while the handlers named in kActions play the longer scenes.
struct Scene7100 final : PlayableScene {
  explicit Scene7100(KestravelEngine &engine);

  void buildLook(SceneLook &look) override;
  void advanceCustomGameplayLoop(uint32 ms) override;
  void realtimeSpeechEnded(uint8 speechId, bool completed) override;
  void drawCustomComposite() override;

  void mutter();
  void faceDuz();
  void talkToDuz();
  void passItem();

  // The trap's stage picks the variant of text 8: 0 empty, 1 set, 2 sprung. The cap keeps a larger
  // value, say 3, on variant 2.
  void lookAtTrap() { say(8, std::min<uint8>(flag(kMousetrap), 2)); }
  void removePlate();
  void setTrap();
  void catchRat();

  void callForRescue();
  void attemptRescue() { Rescue(*this).attempt(); }

  CellRat _rat{*this};
  TimedAnimationChannel _banterClock{75};
  // No banter has the number 255, so the first pick excludes nothing.
  uint8 _lastBanter = 255, _banterLines = 0;
  bool _provoked = false;  // he has said the one line that she always answers
  bool _talking = false;
};

enum : uint8 { kDuzSpot = 2, kFindSpot, kEmptyTrapSpot, kPlateSpot, kBehindPlateSpot = 15, kPlateOnTrapSpot };
// lookAtTrap uses these values as text variants, so reordering them would change what is said.
enum : uint8 { kTrapEmpty, kTrapSet, kTrapSprung };  // kMousetrap

constexpr uint8 kBanterId = 1, kProvokingBanter = 3, kLinesPerAnswer = 4;
constexpr uint16 kBanterText = 42;
constexpr uint8 kHandsOverToDuz = 1;  // an effect

// Positions 8 and 9 show frames 6 and 5 again, so that 5 to 9 run out and back without further
// pictures.
constexpr uint8 kDuzFrames[] = {0, 1, 2, 3, 4, 5, 6, 7, 6, 5};
constexpr uint8 kRescueFrames[] = {5, 6, 7, 8, 9, 4, 3, 2, 1, 0};
constexpr SceneLayerSpec kLayers[] = {
    {.chunk = 12, .frames = 8, .map = kDuzFrames},
    {.chunk = 13, .frames = 10, .map = kRescueFrames, .visible = false},
};

constexpr IdleFigure kIdles[] = {
    {.layer = kDuzLayer, .millis = 75, .states = kBlinkingIdle},
    {.layer = kRescueLayer, .millis = 75, .states = kBlinkingIdle},
};

constexpr Speaker kSpeakers[] = {
    {.anchor = {784, 138}, .colour = kDuzColour, .layer = kDuzLayer},
    {.anchor = {784, 138}, .colour = kDuzColour, .layer = kDuzLayer, .volume = 25},
    {.anchor = {788, 138}, .colour = {48, 63, 0}, .layer = kRescueLayer},
};

// clang-format off
constexpr DialogueRow kChoices[] = {
    {.choice = 0, .line = 4, .reply = 4, .move = Move::kEnd, .effect = kHandsOverToDuz},
    {.choice = 1, .line = 1, .reply = 1, .once = true},
    {.choice = 2, .line = 2, .reply = 2, .once = true},
    {.choice = 3, .line = 3, .reply = 3, .once = true},
    {.choice = 4, .line = 5, .reply = 5, .once = true},
    {.choice = 5, .line = 6, .reply = 6, .move = Move::kEnd},
};
// clang-format on

constexpr SceneEntry kEntries[] = {
    {.state = kCellRescue, .from = kRescueStart, .then = script<&Scene7100::attemptRescue>()},
    {.from = kBesideDuz, .then = kOpensCurtain},
};

// The limits meet at 341 and 342 without gap or overlap. Whoever moves one of them must move the
// other too.
constexpr ForegroundPiece kForeground[] = {
    {.chunk = 5, .level = ForegroundPiece::kOverAll, .maxY = 341},
    {.chunk = 6, .level = ForegroundPiece::kOverAll, .minY = 342},
};

// Taking the find sets kCellFindPresent to 0, on which buildLook drops the hotspot and lays patch
// 17.
constexpr Pickup kFindPickup = {
    .flag = kCellFindPresent,
    .value = 0,
    .gives = ZuzItem::kCellFind,
    .chunk = 16,
    .frames = 12,
    .extra = Extra::kReturnToFirst,
    .before = cue(4),
};

// clang-format off
constexpr SceneAction kActions[] = {
    saysEach(301, 302, 1),
    runs<&Scene7100::talkToDuz>(303),
    says(304, 3),
    picksUp(305, kFindPickup),
    saysEach(306, 307, 5),
    saysBy(308, 7, {kMousetrap}),
    runs<&Scene7100::lookAtTrap>(309),
    saysEach(310, 314, 9),
    runs<&Scene7100::callForRescue>(315),
    saysEach(318, 325, 17),
    runs<&Scene7100::setTrap>(326),
    runs<&Scene7100::catchRat>(327),
    runs<&Scene7100::removePlate>(328),
    says(329, 28),
    says(330, cue(29, 0, 2)),
    saysEach(331, 334, 30),
    says(335, cue(34, 0, 2)),
    saysEach(336, 337, 35),
    runs<&Scene7100::passItem>(340),
};
// clang-format on

PlayableSceneConfig scene7100Config() {
  return {
      .sceneId = 7100,
      .layout = {21, 5, 20},
      .viewport = {168, 0, 168},
      .startPose = kBesideDuz,
      .walkableRegions = regionsUpTo(6),
      .presentsPreview = false,
      .layers = kLayers,
      .entries = kEntries,
      .actions = kActions,
      .speakers = kSpeakers,
      .idles = kIdles,
      .foreground = kForeground,
      .ambience = createLoopingAmbientAudioProfile(50),
  };
}

Scene7100::Scene7100(KestravelEngine &engine) : PlayableScene(engine, scene7100Config()) {}

// The plate's item stands for the plate on the wall, and later for the trap that is made with it.
void Scene7100::buildLook(SceneLook &look) {
  if (flag(kMousetrap) == kTrapSet) look.patch(10);
  if (flag(kMousetrap) == kTrapSprung) look.patch(11);
  if (!flag(kCellFindPresent)) look.patch(17).removeItem(kFindSpot);
  // While the plate hangs, the spot behind it answers as the plate. Once it is off, the plate's
  // item goes as well, until a finished trap takes it up again below.
  if (flag(kPlateRemoved))
    look.patch(9).removeItem(kPlateSpot);
  else
    look.turnItem(kBehindPlateSpot, kPlateSpot);

  if (flag(kMousetrap) == kTrapEmpty) {
    look.removeItem(kPlateOnTrapSpot);
    return;
  }
  // Pointing at the finished trap counts as pointing at the plate. The plate's spot therefore gets
  // the trap's walk and look points, or Zuz would still go to where the plate hung.
  const SceneActionTarget trap = hotspots().actionTarget(kEmptyTrapSpot);
  look.turnItem(kEmptyTrapSpot, kPlateSpot).turnItem(kPlateOnTrapSpot, kPlateSpot);
  look.points(kPlateSpot, trap.walk, trap.look);
}

// The rat runs in front of everything.
void Scene7100::drawCustomComposite() {
  // The order is back to front. A trapped rat is drawn before Zuz and can be hidden by him, while
  // a running one comes after the foreground pieces. Just the overlays of the foreground stratum
  // are drawn later.
  drawLayerStack(SceneAnimationStratum::kBackground);
  _rat.drawInTrap();
  drawActor();
  drawActionOverlayAtStratum(SceneAnimationStratum::kActorLevel);
  drawCustomForegroundComposite();
  _rat.drawRunning();
  drawActionOverlayAtStratum(SceneAnimationStratum::kForeground);
}

void Scene7100::advanceCustomGameplayLoop(uint32 ms) {
  // A long step that spans several ticks still gives a single try.
  if (_banterClock.consumeFrames(ms) > 0) mutter();
  _rat.advance(ms);
}

// ---- Duz

void Scene7100::mutter() {
  // passItem holds Duz's idle and talkToDuz sets _talking, so neither is interrupted by a mutter.
  if (!layers().layerVisible(kDuzLayer) || idle(kDuzLayer).held() || _talking) return;
  // The dice come last and are rolled just when a line could start. With a try each 75 ms and odds
  // of 1 in 100, he stays quiet for about 7.5 seconds on average.
  if (isAnybodySpeaking() || actor().walking() || !oneIn(100)) return;
  // The upper argument is a count: 4 allows banters 0 to 3, and 3 leaves out the provoking one.
  // That line is marked as it starts, so even an interrupted one does not return during this stay.
  _lastBanter = pickOther(randomSource(), 0, _provoked ? kProvokingBanter : kProvokingBanter + 1, _lastBanter);
  _provoked |= _lastBanter == kProvokingBanter;
  startRealtimeSpeakerLine(kMutteringDuz, kBanterText, _lastBanter, kBanterId);
}

void Scene7100::realtimeSpeechEnded(uint8 speechId, bool completed) {
  if (speechId != kBanterId || !completed) return;
  // Banters 0, 2 and 1 bring the count to 3 and pass without an answer; a fourth is answered.
  // Number 3 is answered at once, whatever the count.
  if (++_banterLines < kLinesPerAnswer && _lastBanter != kProvokingBanter) return;
  // The count starts anew before the next test, so an answer that does not fit now is dropped and
  // not made up later.
  _banterLines = 0;
  if (actor().walking() || speech().secondary.active() || !engine().cursor().isInteractiveMode()) return;
  faceDuz();
  startRealtimeSecondarySpeechLine(kBanterText, 4);
}

void Scene7100::faceDuz() {
  const SceneActionTarget duz = hotspots().actionTarget(kDuzSpot);
  const Common::Point here(actorPose().x, actorPose().y);
  // On the hotspot's walk point its own facing applies; from elsewhere the direction is worked out
  // toward the look point.
  turnActor(here == duz.walk ? duz.facing : calculateFacingTowardPoint(here.x, here.y, duz.look.x, duz.look.y));
}

void Scene7100::talkToDuz() {
  stopRealtimeSpeech();
  _talking = true;
  Conversation talk(*this, kChoices, kDuz);
  talk.onEffect = [this](const DialogueRow &) {
    runCurtainClearToBlack();
    leaveTo(kHideoutFromCell);
    return false;
  };
  talk.exchange(0, 0);
  talk.run();
  _talking = false;
}

void Scene7100::passItem() {
  static constexpr uint8 kGiving[] = {0, 10, 9, 8, 7, 6, 5, 4, 3, 2, 1, 0, 0};
  // Both maps have 13 entries and run side by side. Duz waits at 0 for five steps and moves on the
  // sixth, where kGiving has reached 6. A change to one map needs the same change in the other.
  static constexpr uint8 kTaking[] = {0, 0, 0, 0, 0, 5, 6, 7, 6, 5, 6, 5, 0};

  const auto item = std::ranges::find(kPassedItems, usedItem(), &PassedItem::zuz);
  if (item == std::end(kPassedItems)) return say(35);

  stopRealtimeSpeech();
  // A running idle would overwrite the frames that kTaking sets on this layer. It may stop in
  // mid-blink, hence the reset to frame 0, where kTaking begins.
  idle(kDuzLayer).hold();
  layers().setLayerFrame(kDuzLayer, 0);
  say(39);
  runActorReplacement(ActionOverlaySpec(15, 11, kGiving, 75).mappedLayerFrames(kDuzLayer, kTaking));
  idle(kDuzLayer).resume();
  gameState().addInventoryItem(kOwnerDuz, item->duz);
  sequence().useUpItem(item->zuz);
}

// ---- The trap

void Scene7100::removePlate() {
  static constexpr uint8 kFrames[] = {0, 17, 16, 15, 14, 13, 7, 6, 5,  18, 1,  1,  2,  3,  2,  1,  2,
                                      3, 2,  1,  2,  3,  2,  1, 2, 3,  2,  1,  2,  3,  2,  1,  2,  3,
                                      2, 1,  4,  5,  6,  7,  8, 9, 10, 11, 12, 13, 14, 15, 16, 17, 0};

  // The plate's spot also stands for the finished trap, so this handler can be reached after the
  // plate has been used.
  if (flag(kMousetrap) != kTrapEmpty) return say(staticCue(17, 0, 2));
  if (flag(kMultiTool) != kScrewdriver) return say(kZuzsRefusal);
  // Entry 36 of kFrames is the 4 that follows the last 3, 2, 1 of the repeated turning; there the
  // plate leaves the wall.
  runActorReplacement(ActionOverlaySpec(18, 19, kFrames, 75).commitAndShowAt(36, kPlateRemoved));
  // Committing again after the overlay makes the result independent of whether its step 36 was
  // reached. The same value twice changes nothing.
  sequence().commitAndShow(kPlateRemoved);
  giveItem(ZuzItem::kPlate);
  sequence().say(27).say(kZuzGotIt);
}

void Scene7100::setTrap() {
  static constexpr uint8 kFrames[] = {0,  1,  2,  3,  4,  5,  6,  7,  8,  9,  10, 11, 12, 13, 14,
                                      15, 16, 17, 18, 19, 20, 21, 22, 23, 22, 21, 16, 15, 14, 13,
                                      12, 11, 10, 9,  8,  7,  6,  5,  4,  3,  2,  1,  0};

  // While the rat is away nothing is committed, and Zuz keeps the plate for another try.
  if (_rat.away()) return say(25, 1);
  say(25);
  runActorReplacement(ActionOverlaySpec(19, 24, kFrames, 75).commitAndShowAt(24, kMousetrap, kTrapSet));
  sequence().commitAndShow(kMousetrap, kTrapSet);
  sequence().useUpItem(ZuzItem::kPlate).commit(kRatActive, 0);
}

void Scene7100::catchRat() {
  static constexpr uint8 kBaiting[] = {0,  1,  2,  3,  4,  5,  6,  7,  8,  9,  10, 11, 12, 13, 14, 15, 16, 17,
                                       17, 18, 19, 20, 21, 20, 19, 18, 17, 18, 19, 20, 21, 20, 19, 18, 17, 16,
                                       15, 14, 13, 12, 11, 10, 9,  8,  7,  6,  5,  4,  3,  2,  1,  0};
  static constexpr uint8 kRatComes[] = {0, 0, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 13, 14, 15, 16};
  static constexpr uint8 kTaking[] = {0,  1,  2,  3,  4,  5,  6,  7,  8,  9,  10, 11, 12, 13, 14, 15,
                                      16, 17, 17, 18, 19, 20, 21, 22, 23, 22, 21, 20, 19, 18, 17, 16,
                                      15, 14, 13, 12, 11, 10, 9,  8,  7,  6,  5,  4,  3,  2,  1,  0};

  if (flag(kMousetrap) != kTrapSet) return say(kZuzsRefusal);
  say(26);
  // kBaiting rises to 21 twice, and entry 31 comes right after the second time. The trap springs
  // there.
  runActorReplacement(ActionOverlaySpec(19, 24, kBaiting, 75).commitAndShowAt(31, kMousetrap, kTrapSprung));
  sequence().commitAndShow(kMousetrap, kTrapSprung).actorPath({360, 408, kLeft});
  runSceneOverlay(ActionOverlaySpec(CellRat::kChunk, CellRat::kFrames, kRatComes, 75).soundAt(14, 22));
  _rat.trap();

  sequence().say(26, 1).actorPath({173, 379, kUpLeft}).say(16);
  // Entry 24 of kTaking is 23, the furthest point of the reach. The call is repeated afterwards,
  // so the rat is taken before Zuz receives it in any case.
  runActorReplacement(ActionOverlaySpec(20, 24, kTaking, 75).callAt(24, [this] { _rat.take(); }));
  _rat.take();
  giveItem(ZuzItem::kRat);
  say(15);
}

// ---- The rescue: it begins in the hideout, and comes back here

void Scene7100::callForRescue() {
  // The last picture stays for five steps, about 375 ms, so the sound that starts on step 4 has
  // time to be heard before stopSound ends it.
  static constexpr uint8 kFrames[] = {0, 1, 2, 3, 4, 4, 4, 4, 4};

  stopRealtimeSpeech();
  sequence().say(14).sayAs(kDuz, 14, 1);
  sequence().actorReplacement(ActionOverlaySpec(14, 5, kFrames, 75).soundAt(4, 15, 75)).stopSound();
  runCurtainClearToBlack();
  leaveTo(kHideoutBeforeRescue);
}

}  // namespace

std::unique_ptr<GameScene> createScene7100(KestravelEngine &engine) { return std::make_unique<Scene7100>(engine); }

}  // namespace Kestravel
