// The hotel's bar. A film in the projector brings it to life; then the shaker makes the cocktail for Karl's pillbox.
#include "chapter5/cocktail.h"
#include "chapter5/elevator.h"
#include "chapter5/hotel.h"
#include "scene/blinking_idle.h"
#include "scene/playable_scene.h"
#include "scene/progress_remark.h"

namespace Kestravel {
namespace {

// Takes the bar from a dark room to an open one and then through the making of a cocktail. He
// arrives by elevator; with the projector permitted and the film in hand, runFilm() brings in a
// visitor and openBar() sends the barman to the lights. During that time _opening changes the
// drawing order and lets the game loop move the barman, so it must be cleared before normal play
// resumes. Afterwards the stored bar stage decides floor, spots and furnishings, and the cocktail
// flags decide the drink's colour and which steps at the shaker remain.
struct Scene5120 final : PlayableScene {
  explicit Scene5120(KestravelEngine &engine);

  void initializeCustomPreviewState() override;
  void buildLook(SceneLook &look) override;
  void advanceCustomGameplayLoop(uint32 ms) override;
  void drawCustomComposite() override;
  void handleLeftClick(const GameplayLoopCursorState &cursor) override;
  bool adjustCustomWalkTargetToFloorMask(int &x, int &y) const override;

  void sway();

  void arrive();
  void greetBarman();
  void rideTo(uint16 state);
  void pressThisFloor();
  void openDoor();
  void closeDoor();

  void runFilm();
  void openBar();
  void dimLights(uint8 by);
  void showFurnishings(bool shown);
  void lookAtStage() { say(isOpen() ? 16 : 15); }
  void approachStage();

  void useShaker();
  void useRestoredShaker();
  void pourCocktail();
  Rgb6 cocktailColour() const;

  bool isOpen() const { return holds(kBarIsOpen); }

  TimedAnimationChannel _swayClock{60}, _barmanClock{75};
  // True only within openBar(); game loop and drawing both depend on it.
  bool _opening = false;
};

enum : uint8 {
  kSwayLayer,
  kBarmanLayer,
  kBounceLayer,
  kBlinkLayer,
  kFlickerLayer,
  kLightsLayer,
  kDoorLayer,
  kVisitorLayer
};
enum : uint8 { kBarman, kVisitor };  // speakers
enum : uint8 { kCocktailSpot = 7, kCounterSpot = 10, kSpotOnceOpen, kTongsSpot = 13, kBarmanSpot, kBarmanPiece = 16 };
enum : uint8 { kRestoredLowerSpot = 5, kRestoredUpperSpot = 15 };
constexpr uint8 kBarmansFloor[] = {6, 7, 8};  // closed to Duz once the bar is open
constexpr RegionSet kBehindCounter = regions(2, 7, 8);
constexpr uint16 kShakerText = 4, kGreetingText = 21, kPourText = 25, kFilmText = 26;
constexpr uint8 kNoTongsPatch = 6, kCocktailColourIndex = 160;
constexpr uint8 kLastSwayFrame = 4, kDoorClosed = 0, kDoorOpen = 17;
// Positions in kBarmanFrames, not frames of the strip: position 5 shows frame 5, but 18 shows
// frame 4 and 30 shows frame 0.
constexpr uint8 kBarmanComes = 5, kBarmanAtSwitch = 18, kBarmanInPlace = 30;  // his positions

constexpr ElevatorButtons kButtons = {.items = {2, 3, 4}, .inside = {142, 245, kRight}, .outside = {188, 254, kUpLeft}};
constexpr SceneActorPose kBeforeElevator = {295, 300, kKeepFacing};

// Repeated numbers hold a pose, as with the run of 7 on his way in. The list has 36 positions for
// 14 frames, so the layer is advanced by position.
constexpr uint8 kBarmanFrames[] = {0, 10, 11, 12, 13, 5, 6, 7, 7, 7, 7, 7, 8, 9, 1, 2, 3, 4,
                                   4, 4,  4,  4,  3,  2, 1, 9, 8, 7, 6, 5, 0, 0, 1, 2, 3, 4};
constexpr SceneLayerSpec kLayers[] = {
    {.chunk = 9, .frames = 5, .frame = kLastSwayFrame},
    {.chunk = 10, .frames = 14, .map = kBarmanFrames},
    {.chunk = 11, .frames = 4},
    {.chunk = 12, .frames = 2},
    {.chunk = 13, .frames = 6},
    {.chunk = 19, .frames = 20, .visible = false},
    {.stratum = SceneAnimationStratum::kTop, .chunk = 8, .frames = 18, .visible = false},
    {.stratum = SceneAnimationStratum::kTop, .chunk = 16, .frames = 5, .visible = false},
};

constexpr IdleFigure kIdles[] = {{.layer = kBarmanLayer, .millis = 125, .states = kBlinkingIdle}};

constexpr Speaker kSpeakers[] = {
    {.anchor = {373, 182}, .colour = {23, 51, 44}, .layer = kBarmanLayer, .millis = 125},
    {.anchor = {267, 71}, .colour = {23, 51, 44}, .layer = kVisitorLayer, .millis = 125},
};

constexpr SceneEntry kEntries[] = {
    {.state = kBarByElevator, .from = kButtons.inside, .then = script<&Scene5120::arrive>()},
    {.from = {361, 275, kUpLeft}, .fadesIn = true},
};

constexpr AmbientSound kAmbientSounds[] = {{.channel = 0, .firstSample = 31, .volume = 5, .when = kBarIsOpen}};

constexpr Pickup kTongsPickup = {
    .flag = kTongsTaken,
    .changesAt = 10,
    .gives = DuzItem::kTongs,
    .chunk = 20,
    .frames = 10,
    .extra = Extra::kHoldFirst,
    .done = cue(20),
    .after = kGotItVaried,
};

constexpr Remark kNoContainer = cue(kPourText, 2), kPillsInTheWay = cue(kPourText, 3);

// clang-format off
constexpr SceneAction kActions[] = {
    says(301, 1),
    runs<&Scene5120::pressThisFloor>(302),
    runs<&Scene5120::rideTo, kSalonFromBar>(303),
    runs<&Scene5120::rideTo, kElevatorFromHotel>(304),
    says(305, 2),
    says(306, cue(3, 0, 3)),
    says(307, restored(kNoNeed)),
    saysEach(308, 309, 5),
    runs<&Scene5120::useShaker>(310),
    saysEach(311, 317, 8),
    runs<&Scene5120::lookAtStage>(318),
    saysEach(320, 321, 17),
    says(322, cue(18, 1)),
    says(323, 19),
    picksUp(324, kTongsPickup),
    saysEach(325, 327, 20),
    says(328, restored(cue(23))),
    runs<&Scene5120::useRestoredShaker>(329),
    says(330, restored(cue(24))),
    runs<&Scene5120::pourCocktail>(331),
    runs<&Scene5120::runFilm>(332),
    runs<&Scene5120::approachStage>(333),
    says(334, kNoContainer),
    says(335, kPillsInTheWay),
};
// clang-format on

PlayableSceneConfig scene5120Config() {
  return {
      .sceneId = 5120,
      .layout = {5, 5, 21},
      .viewport = 160,
      .startPose = {295, 300, kUpLeft},
      .walkableRegions = regionsUpTo(20),
      .presentsPreview = false,
      .convertsMask255 = true,
      .layers = kLayers,
      .entries = kEntries,
      .actions = kActions,
      .speakers = kSpeakers,
      .idles = kIdles,
      .ambientSounds = kAmbientSounds,
      .exit = {.fadeToBlack = true},
  };
}

Scene5120::Scene5120(KestravelEngine &engine) : PlayableScene(engine, scene5120Config()) {}

void Scene5120::initializeCustomPreviewState() {
  // The ranges cover the whole layers: bounce has 4 frames, 0 to 3, and flicker has 6, 0 to 5.
  tracks().addPingPong(kBounceLayer, 120, 0, 3);
  tracks().addLoop(kBlinkLayer, 200);
  tracks().addRandom(kFlickerLayer, 280, 0, 5);
  showFurnishings(isOpen());
  layers().setLayerVisible(kBarmanLayer, isOpen());
}

void Scene5120::buildLook(SceneLook &look) {
  if (isTaken(kTongsPickup)) look.patch(kNoTongsPatch).removeItem(kTongsSpot);

  if (isOpen()) {
    look.patch(7).turnItem(kBarmanPiece, kBarmanSpot);
    // Region 0 takes these out of his floor, as the barman now stands there.
    for (uint8 region : kBarmansFloor) look.turnRegion(region, 0);
    // The counter is reached from the other side than before, since the former place lies beyond
    // the new right limit of 659.
    look.walkPoint(kCounterSpot, {480, 299}).facing(kCounterSpot, kUpRight);
  } else {
    look.removeItem(kSpotOnceOpen).removeItem(kBarmanSpot).removeItem(kBarmanPiece);
    look.walkPoint(kCounterSpot, {645, 277}).facing(kCounterSpot, kUpLeft);
  }

  // Any cocktail is shown in its mixed colour, but the spot stays only from kRightCocktail
  // upwards, so a drink can be seen that cannot be clicked.
  if (flag(kCocktail) == kNoCocktail)
    look.patch(15);
  else
    look.patch(14).colour(kCocktailColourIndex, cocktailColour());
  if (flag(kCocktail) < kRightCocktail) look.removeItem(kCocktailSpot);

  // The two extra spots get their targets and rectangles only with restored content, the same
  // condition that useRestoredShaker() checks.
  if (engine().restoredContentEnabled()) {
    look.targetOf(kRestoredLowerSpot, 12).overrideRect(kRestoredLowerSpot, {414, 292, 429, 337});
    look.targetOf(kRestoredUpperSpot, 6).overrideRect(kRestoredUpperSpot, {312, 140, 323, 160});
  }
  setButtonTargets(*this, kButtons);
}

void Scene5120::advanceCustomGameplayLoop(uint32 ms) {
  // Stops at position 30, however many steps are due. openBar() waits on this movement, so the
  // loop must keep running during its waits.
  if (_opening) {
    for (unsigned ticks = _barmanClock.consumeFrames(ms); ticks > 0; --ticks)
      layers().advanceLayerFrame(kBarmanLayer, kBarmanInPlace);
  }
  // With the furnishings hidden the clock is not read at all.
  if (!layers().layerVisible(kSwayLayer)) return;
  for (unsigned ticks = _swayClock.consumeFrames(ms); ticks > 0; --ticks) sway();
}

void Scene5120::sway() {
  const uint8 frame = layers().layerFrame(kSwayLayer);
  // A random walk that stays within 0 to 4: frame 4 must go back, frame 0 must go forward, and
  // between them chance decides.
  const bool back = frame == kLastSwayFrame || (frame != 0 && oneIn(2));
  layers().setLayerFrame(kSwayLayer, back ? frame - 1 : frame + 1);
}

void Scene5120::drawCustomComposite() {
  // The visitor's layer replaces the whole composition, so neither actor nor furnishings are drawn
  // while he speaks.
  if (layers().layerVisible(kVisitorLayer)) return drawSceneLayer(kVisitorLayer);

  const bool behindCounter = hasRegion(kBehindCounter, actorRegion());
  // Normally the background layers come before the actor. Behind the counter, and while the bar is
  // opening, they come after him and cover him.
  const bool behindFigures = behindCounter || _opening;
  if (!behindFigures) drawLayerStack(SceneAnimationStratum::kBackground);
  drawActor();
  drawActionOverlayAtStratum(SceneAnimationStratum::kActorLevel);
  // The counter is drawn over him again. It would bring back the tongs too, so the patch without
  // them follows when they are taken.
  if (behindCounter && !actorReplaced() && !_opening) {
    drawBlocks(5);
    if (isTaken(kTongsPickup)) drawBlocks(kNoTongsPatch);
  }
  if (behindFigures) drawLayerStack(SceneAnimationStratum::kBackground);
  drawActionOverlayAtStratum(SceneAnimationStratum::kForeground);
  drawSceneLayer(kDoorLayer);
}

void Scene5120::handleLeftClick(const GameplayLoopCursorState &cursor) {
  setButtonTargets(*this, kButtons, cursor.strip);
  PlayableScene::handleLeftClick(cursor);
}

bool Scene5120::adjustCustomWalkTargetToFloorMask(int &x, int &y) const {
  return moveToFloor({.maxX = int16(isOpen() ? 659 : 689)}, x, y);
}

// ---- The elevator

void Scene5120::arrive() {
  layers().showLayerAtFrame(kDoorLayer, kDoorClosed);
  sequence().fadeFromBlack().loopingSound(kElevatorDoorSound);
  openDoor();
  sequence().stopSound().actorPath(kBeforeElevator);
  // The first visit ends with this remark. The same flag later opens the projector choice in the
  // talk with the werewolf.
  if (!flag(kBarSeen)) return sayOnce(kBarSeen, cue(0));
  // The greeting waits for one particular stage and moves the stage on itself, so it is not
  // repeated.
  if (flag(kBarStage) == kBarAfterInterlude) greetBarman();
}

void Scene5120::greetBarman() {
  sequence().say(0, 1).actorPath({453, 304, kKeepFacing}).say(0, 2);
  turnActor(kLeft);
  sequence()
      .say(kGreetingText, 1)
      .sayAs(kBarman, kGreetingText, 2)
      .commit(kBarStage, kBarmanGreeted)
      .actorPath({273, 334, kDown});
  remarkOnProgress(*this);
}

void Scene5120::rideTo(uint16 state) {
  closeDoor();
  sequence().loopingSound(kElevatorRideSound).leaveTo(state);
}

void Scene5120::pressThisFloor() {
  closeDoor();
  openDoor();
  sequence().stopSound().actorPose(kButtons.inside).actorPath(kBeforeElevator);
}

// Chunk and frame count come from the door layer, so overlay and still door keep to the same
// strip. Its 18 frames make 17 the open door.
ActionOverlaySpec doorOpening() { return {kLayers[kDoorLayer].chunk, kLayers[kDoorLayer].frames, 60}; }

// The still door is hidden while the overlay moves and then set to the final frame, since it would
// otherwise be drawn on top. The sound is left to the callers: they start it before and stop it
// after.
void Scene5120::openDoor() {
  layers().setLayerVisible(kDoorLayer, false);
  runSceneOverlay(doorOpening());
  layers().showLayerAtFrame(kDoorLayer, kDoorOpen);
}

void Scene5120::closeDoor() {
  sequence().loopingSound(kElevatorDoorSound);
  layers().setLayerVisible(kDoorLayer, false);
  runSceneOverlay(doorOpening().reverse());
  layers().showLayerAtFrame(kDoorLayer, kDoorClosed);
}

// ---- The film

// Somebody calls the elevator meanwhile, and comes in with it.
void Scene5120::runFilm() {
  // Only the forbidden stage stops him; a projector that is allowed or already mentioned works.
  if (flag(kProjectorPermission) == kProjectorForbidden) return say(kDoesNotWork);
  if (!hasInventoryItem(DuzItem::kFilm)) return say(12);

  // The door has to be shut first, because it opens again below for the visitor.
  closeDoor();
  sequence()
      .loopingSound(kElevatorRideSound)
      .actorReplacement(ActionOverlaySpec(18, 12, 75).bookendWithLastFrame().reverse())
      .takeItem(DuzItem::kFilm);
  ambience().playNoise(kInventorySound);
  sequence().say(kFilmText, 0).loopingSound(kElevatorDoorSound);
  waitSceneMillis(2000, false);
  openDoor();

  ActionOverlaySpec visit(17, 49, 75);
  sequence().actorReplacement(visit).stopSound();
  // The replacement has ended, so this layer holds the visitor in place while he speaks; it is
  // hidden before the second replacement begins.
  layers().showLayerAtFrame(kVisitorLayer, 0);
  sayAs(kVisitor, kFilmText, 1);
  layers().setLayerVisible(kVisitorLayer, false);
  // The same strip is used a second time, now only from frame 18 to 48, the last of its 49.
  runActorReplacement(visit.frameRange(18, 48));

  openBar();
  say(kFilmText, 2);
}

// The barman comes and works the lights.
void Scene5120::openBar() {
  _opening = true;
  ambience().pause(true);
  showFurnishings(false);
  // The idle animation must be held, or it would change the same layer that the barman's clock is
  // advancing.
  idle(kBarmanLayer).hold();
  layers().showLayerAtFrame(kBarmanLayer, kBarmanComes);
  // From position 5 to 18 are 13 steps of 75 ms, about a second, before he reaches the switch.
  waitWhile([this] { return layers().layerFrame(kBarmanLayer) < kBarmanAtSwitch; }, false);

  AnimationFrameRange lights(20, 60);
  // Each callback keeps its own copy of the step, because it runs long after this loop has ended.
  for (const uint8 step : {1, 2, 3}) lights.callAt(step, [this, step] { dimLights(step); });
  layers().showLayerAtFrame(kLightsLayer, 0);
  sequence().loopingSound(kElevatorDoorSound).layerFrames(kLightsLayer, lights.unskippable().noFinalFrameDelay());
  layers().setLayerVisible(kLightsLayer, false);

  // He is in place by now: his last 12 steps take 900 ms, while the 20 light frames take 19 gaps
  // of 60 ms, or 1140 ms. The furnishings return before the new stage is committed.
  _opening = false;
  ambience().pause(false);
  showFurnishings(true);
  idle(kBarmanLayer).resume();
  sequence().stopSound().commitAndShow(kBarStage, kBarOpened);
}

void Scene5120::dimLights(uint8 by) {
  SceneLook look(*this);
  look.darken(0, 175, by).darken(208, 232, by);
  // Colour 160 lies within the darkened range 0 to 175 but belongs to the drink, so it is written
  // afterwards, dimmed by the same amount from its mixed colour.
  if (flag(kCocktail) != kNoCocktail) look.colour(kCocktailColourIndex, Cocktail::darker(cocktailColour(), by));
}

void Scene5120::showFurnishings(bool shown) {
  for (const uint8 layer : {kSwayLayer, kBounceLayer, kBlinkLayer, kFlickerLayer})
    layers().setLayerVisible(layer, shown);
}

void Scene5120::approachStage() {
  // As long as the bar is closed, walking up to the stage brings no remark.
  if (isOpen()) lookAtStage();
}

// ---- The cocktail

void Scene5120::useShaker() {
  // He needs the hint before he may mix, and once the right cocktail exists he mixes no more; in
  // between he can go back to the mixer as often as he likes.
  if (!flag(kShakerHintHeard)) return say(kShakerText, 9);
  if (flag(kCocktail) >= kRightCocktail) return say(kShakerText, 8);
  leaveTo(kDrinkMixer);
}

void Scene5120::useRestoredShaker() {
  if (engine().restoredContentEnabled()) useShaker();
}

void Scene5120::pourCocktail() {
  using namespace DuzItem;
  // Runs from 11 down to 4, stays there for the pouring and returns to 11, so he ends as he began.
  static constexpr uint8 kFrames[] = {11, 11, 10, 9, 8, 7, 6, 5, 4, 4, 4, 4, 4, 4, 4, 4, 4, 4, 5, 6, 7, 8, 9, 10, 11};

  if (flag(kPillsInBox)) return say(kPillsInTheWay);
  // The item he uses decides. If it is neither pillbox, the magnetic one is preferred when he has
  // it: using the plain pillbox pours into that one even with the magnetic one in his inventory.
  // Without either, the check below ends the attempt.
  const bool magnetic =
      usedItem() == kMagneticPillbox || (usedItem() != kPillbox && hasInventoryItem(kMagneticPillbox));
  const uint8 container = magnetic ? kMagneticPillbox : kPillbox;
  if (!hasInventoryItem(container)) return say(kNoContainer);

  sequence()
      .say(kPourText, 0)
      .actorReplacement(ActionOverlaySpec(21, 12, kFrames, 75))
      .commitAndShow(kCocktail, kCocktailPoured)
      .takeItem(container)
      .giveItem(magnetic ? kMagneticPillboxWithDrink : kPillboxWithDrink)
      .say(kPourText, 1);
}

Rgb6 Scene5120::cocktailColour() const {
  // The mixed components are used if they differ from a default colour. Otherwise the stage picks
  // a substitute: the clear colour for a wrong cocktail, the right colour for the rest.
  const Rgb6 mixed = {flag(kCocktailRed), flag(kCocktailGreen), flag(kCocktailBlue)};
  if (mixed != Rgb6()) return mixed;
  return flag(kCocktail) == kWrongCocktail ? Cocktail::kClearColour : Cocktail::kRightColour;
}

}  // namespace

std::unique_ptr<GameScene> createScene5120(KestravelEngine &engine) { return std::make_unique<Scene5120>(engine); }

}  // namespace Kestravel
