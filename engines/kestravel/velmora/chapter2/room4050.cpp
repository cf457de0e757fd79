// Divor's room, where the museum demo begins. She walks to her laser now and then; once that is tampered with she stays
// there, and a gift makes her leave.
#include "velmora/chapter2/divors_walk.h"
#include "velmora/inventory/museum_items.h"
#include "velmora/state/settings.h"

namespace Kestravel::Velmora {
namespace {

using namespace MuseumItem;

// clang-format off
enum Spot : uint8 {
    // 15 to 19 have no row in describe(); applyCustomHotspotState() turns each into a hotspot that
    // has one, or into none.
    kDoor = 1, kSwapSpot = 2, kDivorSpot = 3, kFillingSpot = 4, kLaser = 10, kBriefcase = 12, kKeypadAidSpot = 14,
    // only in the mask
    kOnlyDivorAtLaser = 15, kBehindDivorAtLaser = 16, kLaserBehindDivor = 17, kDivorsPlace = 18, kDivorsEmptyPlace = 19,
};
enum Cue : uint16 {
    kAboutSwapSpot = 2, kAboutDivor = 4, kAddressing = 5, kAboutBriefcase = 18, kTakingVarnish = 19, kSwapping = 22,
    kShowingFind = 24, kGiving = 26, kFilling = 28, kTampering = 30, kAboutKeypadAid = 31, kFindingHerGone = 32,
    kMuttering = 33, kAsks = 80, kAnswers = 90,
};
// clang-format on
enum Patch : uint16 { kAfterSwap = 9, kAfterSwapBack = 10, kKeypadAidGone = 11 };
constexpr uint16 kGiftSound = 48;
enum Swap : uint8 { kNotSwapped, kSwapped, kSwappedBack };
constexpr Speaker kDivor = kPartner;
constexpr Clip kSwappingClip{17, 43}, kFillingBowl{18, 35}, kAtLaser{19, 13};  // chunk, frames
constexpr Clip kHandOver{20, 24}, kHoldingFind{21, 56}, kAtHerHand{22, 1};
constexpr int kFindHeldUp = 29;  // frame
constexpr Common::Point kBeforeDivor{382, 529}, kOnGallery{873, 311};
constexpr RoomExit kToHall{.room = Place::kHallFromDivor, .point = kOnGallery, .upper = true, .door = true};
constexpr RoomExit kToHallInDemo{.room = Place::kHall, .point = kOnGallery, .upper = true, .door = true};

struct Scene4050 final : DivorsWalk {
  using DivorsWalk::DivorsWalk;

  // clang-format off
  static VelmoraRoom describe() {
    return {
      .number = 4050,
      .size = {1552, 600},
      .entry = kBeforeDivor,
      .hotspots = {
        {.id = kDoor, .walk = {227, 503}, .facing = kUpLeft, .lookAt = {192, 484}, .cursor = kExitUpLeft,
         .look = says(1), .use = {kWalkAndFace, runs(&Scene4050::goToHall)}},
        {.id = kSwapSpot, .walk = {311, 493}, .facing = kUpLeft, .lookAt = {291, 470},
         .look = runs(&Scene4050::lookAtSwapSpot), .use = runs(&Scene4050::trySwapSpot)},
        {.id = kDivorSpot, .walk = kBeforeDivor, .facing = kUpRight, .lookAt = {490, 508}, .cursor = kTalkCursor,
         .look = runs(&Scene4050::lookAtDivor), .use = {kWalkAndFace, runs(&Scene4050::talkToDivor)}},
        {.id = kFillingSpot, .walk = {395, 529}, .facing = kUpRight, .lookAt = {406, 493},
         .look = says(6), .use = says(7)},
        {.id = 5, .walk = {460, 543}, .facing = kUpRight, .lookAt = {527, 501},
         .look = says(8), .use = says(9)},
        {.id = 6, .walk = {637, 570}, .facing = kUpRight, .lookAt = {692, 530},
         .look = says(10), .use = says(11)},
        {.id = 7, .walk = {703, 575}, .facing = kUpRight, .lookAt = {747, 534},
         .look = {kWalkAndFace, runs(&Scene4050::sayStatic, 19, 1)}, .use = runs(&Scene4050::sayStatic, 4, 0)},
        {.id = 8, .walk = {844, 505}, .facing = kUpRight, .lookAt = {862, 481},
         .look = says(12), .use = runs(&Scene4050::sayStatic, 7, 0)},
        {.id = 9, .walk = {884, 580}, .facing = kUpRight, .lookAt = {919, 531},
         .look = says(13), .use = runs(&Scene4050::sayStock, kNoUse)},
        {.id = kLaser, .walk = {992, 556}, .facing = kUpRight, .lookAt = {1020, 519},
         .look = {kWalkAndFace, runs(&Scene4050::lookAtLaser)}, .use = says(15)},
        {.id = 11, .walk = {1327, 521}, .facing = kUpRight, .lookAt = {1376, 495},
         .look = says(16), .use = says(17)},
        {.id = kBriefcase, .walk = {1277, 514}, .facing = kUpLeft, .lookAt = {1245, 489},
         .look = {kWalkAndFace, runs(&Scene4050::lookAtBriefcase)},
         .use = {kWalkAndFace, runs(&Scene4050::takeVarnish)}},
        {.id = 13, .walk = {1211, 510}, .facing = kUpLeft, .lookAt = {1100, 443},
         .look = says(20), .use = says(21)},
        {.id = kKeypadAidSpot, .walk = {824, 531}, .facing = kUpLeft, .lookAt = {794, 503},
         .look = {kWalkAndFace, runs(&Scene4050::lookAtKeypadAid)},
         .use = {kWalkAndFace, runs(&Scene4050::takeKeypadAid)}},
      },
      .itemUses = {
        {.items = {kLeftInSwap}, .on = kSwapSpot, .use = {kWalkAndFace, runs(&Scene4050::swap)}},
        {.items = {kAnyItem}, .on = kSwapSpot, .use = stock(kNoUse)},
        {.items = {kCabinetFind}, .on = kDivorSpot, .use = {kWalkAndFace, runs(&Scene4050::showFind)}},
        {.items = {kLeftInSwap}, .on = kDivorSpot, .use = {kWalkAndFace, runs(&Scene4050::offerSwap)}},
        {.items = {kTakenInSwap, kChamberProduct, kVarnishedProduct}, .on = kDivorSpot,
         .use = runs(&Scene4050::keepFromDivor)},
        {.items = {kGiftForDivor}, .on = kDivorSpot, .use = {kWalkAndFace, runs(&Scene4050::giveGift)}},
        {.items = {kAnyItem}, .on = kDivorSpot, .use = stock(30)},
        {.items = {kMayanBowl}, .on = kFillingSpot, .use = {kWalkAndFace, runs(&Scene4050::fillBowl)}},
        {.items = {kLeftInSwap, kTakenInSwap, kChamberProduct, kVarnishedProduct, kKey}, .on = kFillingSpot,
         .use = says(27)},
        {.items = {kAnyItem}, .on = kFillingSpot, .use = stock(kNoUse)},
        {.items = {kAnyItem}, .on = 5, .use = says(29)},
        {.items = {kAnyItem}, .on = 7, .use = stock(19)},
        {.items = {kVarnishedProduct}, .on = kLaser, .use = {kWalkAndFace, runs(&Scene4050::tamperWithLaser)}},
        {.items = {kAnyItem}, .on = kLaser, .use = runs(&Scene4050::sayStock, kNoUse)},
        {.items = {kAnyItem}, .on = 11, .use = stock(kNoUse)},
      },
      .lights = {{100, 100, 100}, {60, 60, 70}, {70, 70, 80}, {60, 60, 70}},
      .heights = {{.base = 327, .where = {.maxX = 395}},
                  {.base = 291.69766f, .where = {.maxX = 912}, .perX = 0.089147285f},
                  {.base = 285.64368f, .where = {.maxX = 1173}, .perX = 0.095785439f},
                  {.perY = 0.8181818f, .base = -82.272728f, .where = {.maxY = 587}},
                  {.base = 398}},
      .clips = {DivorAnimation::kAtHerPlace, DivorAnimation::kAtLaser, DivorAnimation::kGone, kLeftBehind,
                kSwappingClip, kFillingBowl, kAtLaser, kHandOver, kHoldingFind, kAtHerHand, kWalkingOff, kWalkingBack},
      .ambience = {.mode = Ambience::kOnce, .cue = 13, .restart = true},
    };
  }

  // Rows match on spot and item, and an item left out is 0. Holding kLeftInSwap over the swap spot
  // thus finds the second row, while a script with no row, such as looking at the laser, gets an
  // empty answer.
  static void describeDemo(HotspotView &spot, uint8 item) {
    answerAsInDemo(spot, item, {
      {.id = kDoor, .use = leavesBy(kToHallInDemo)},
      {.id = kSwapSpot, .item = kLeftInSwap, .use = says(kSwapping, 2)},
      {.id = kBriefcase, .look = says(kAboutBriefcase), .use = runs(&Scene4050::takeVarnish)},
      {.id = kKeypadAidSpot, .look = says(kAboutKeypadAid), .use = runs(&Scene4050::takeKeypadAid)},
    });
  }
  // clang-format on

  void runCustomEntrySequence() override {
    // Asked before divorMet, which is already set by then and would end the method.
    // findDivorGone() moves the state on to kDivorGone, so it plays once.
    if (museum.divorState == kDivorJustLeft) return findDivorGone();
    if (std::exchange(museum.divorMet, 1)) return;
    exchange(kAsks, {0, 2});
    questionDivor();
    afterConversation([this] { watchHerWalk(); });
  }

  void lookAtDivor() {
    if (_divor.gone()) return say(kAboutDivor, 2);
    if (divorAtLaser()) return say(kAboutDivor, 1);
    const bool swapOverlooked = museum.swapState && museum.divorRoomLeft;
    say(kAboutDivor, swapOverlooked ? 3 : 0);
  }

  void talkToDivor() {
    if (_divor.gone()) return say(kAddressing, 0);
    if (divorAtLaser()) {
      say(kAddressing, 1 + random(3));
      return say(kAddressing, 5 + random(2), kDivor);
    }
    exchange(kAsks, 15);
    questionDivor();
  }

  void questionDivor() {
    constexpr uint8 kFirstTopic = 10, kSecondTopic = 11, kFollowUp = 20;
    // clang-format off
    startConversation(kAsks, kAnswers, {
      {.line = 3, .answer = 3, .once = true},
      {.line = 4, .answer = 4, .once = true, .move = Move::kDeeper},
      {.line = 5, .answer = 5, .once = true, .move = Move::kDeeper, .next = 1},
      {.line = 6, .answer = 6, .once = true},
      {.line = 7, .answer = 7, .once = true, .move = Move::kEnd},
      {.page = kFirstTopic, .line = 8, .answer = 8, .once = true},
      {.page = kFirstTopic, .line = 9, .answer = 9, .once = true},
      {.page = kFirstTopic, .line = 10, .answer = 10, .once = true},
      {.page = kSecondTopic, .line = 11, .answer = 11, .once = true,
       .move = velmoraRestoredContent() ? Move::kDeeper : Move::kStay},
      {.page = kSecondTopic, .line = 12, .answer = 12, .once = true},
      {.page = kSecondTopic, .line = 13, .answer = 13, .once = true},
      {.page = kFollowUp, .line = 14, .answer = 14, .once = true, .move = Move::kBack, .next = 1},
    });
    // clang-format on
  }

  void lookAtSwapSpot() {
    // Before the swap the line is 0. After it, 3 once the swap is undone, else 2 once Divor has
    // left her place, else 1; kSwappedBack has to be asked first because she is away then too.
    const uint8 afterSwap = museum.swapState == kSwappedBack ? 3 : museum.divorState ? 2 : 1;
    say(kAboutSwapSpot, museum.swapState == kNotSwapped ? 0 : afterSwap);
    museum.swapSpotSeen = 1;
  }

  void trySwapSpot() { say(3, museum.swapState == kSwapped); }

  void offerSwap() {
    if (_divor.gone()) return say(kAddressing, 0);
    _items.divorGone ? say(kSwapping, 2) : say(23, 0);
  }

  void swap() {
    // findDivorGone() gives kLeftInSwap back to the player, so without this the swap could be made
    // again.
    if (_items.divorGone) return say(kSwapping, 2);
    sayOnce(kAboutSwapSpot, 0, museum.swapSpotSeen);
    say(kSwapping, 0);
    then([this] { play(kSwappingClip); });
    then([this] {
      _inventory.remove(kLeftInSwap);
      take(kTakenInSwap, museum.swapState, kSwapped);
      say(kSwapping, 1);
    });
  }

  void keepFromDivor() { say(_divor.gone() ? kAddressing : 25, 0); }

  void lookAtBriefcase() { look(kAboutBriefcase, museum.briefcaseSeen); }

  void takeVarnish() {
    if (std::exchange(roomState.varnishTaken, 1)) return say(kTakingVarnish, 2);
    // The flag is exchanged before demo() is asked, so the demo marks the briefcase as seen too
    // but skips the line.
    if (!std::exchange(museum.briefcaseSeen, 1) && !demo()) say(kAboutBriefcase, 0);
    _inventory.add(kVarnish);
    monologue(kTakingVarnish, {0, 1});
  }

  void lookAtKeypadAid() { look(kAboutKeypadAid, museum.keypadAidSeen); }

  void takeKeypadAid() {
    if (!std::exchange(museum.keypadAidSeen, 1) || demo()) say(kAboutKeypadAid, 0);
    take(kKeypadAid, roomState.keypadAidTaken);
    if (!demo()) sayTaking();
  }

  void showFind() {
    if (!museum.computerConsulted) return sayStatic(kRefusalCue, 0);
    if (_divor.gone()) return say(kAddressing, 0);
    if (_inventory.contains(kChamberPart) || _items.partInTankTool) return say(kShowingFind, 3);
    if (_items.findShownToDivor) return say(kShowingFind, 2);
    // The raising plays first; the two talkOverFind() calls queue the player's line and Divor's
    // reply, each with its own ending. The first dips the find and brings it back to the held
    // frame, the second lowers it for good, and it is marked as shown after that.
    play(kHoldingFind, {{0}, {0, 24}, {kFindHeldUp}}).sound(2, kFindSound, 204).sound(4, kFindSound, 204);
    talkOverFind(0, kPlayer, {{28, 25}, {26, kFindHeldUp}});
    talkOverFind(1, kDivor, {{28, 0}});
    then([this] {
      _items.findShownToDivor = 1;
      rebuild();
    });
  }

  // framesAfter refers to a temporary of the caller, but [=] copies the list itself into the step,
  // which runs later. Capturing it by reference would leave it dangling.
  void talkOverFind(uint8 line, Speaker speaker, const FrameList &framesAfter) {
    then([=, this] {
      hold(kHoldingFind, kFindHeldUp);
      say(kShowingFind, line, speaker);
      rebuild();
    });
    then([=, this] {
      play(kHoldingFind, framesAfter);
      rebuild();
    });
  }

  void lookAtLaser() { say(14, museum.laserAltered ? 2 : museum.divorWalkSeen); }

  void tamperWithLaser() {
    if (!museum.divorWalkSeen) return sayStatic(kRefusalCue, 0);
    say(kTampering, 0);
    then([this] { play(kAtLaser); });
    then([this] { playFilm(museumFilm(kTamperingFilm)); });
    then([this] { play(kAtLaser, {{4, 0}}); });
    then([this] {
      _inventory.remove(kVarnishedProduct);
      say(kTampering, 1);
      walkTo({464, 544}, kDownRight, Walk::kStraight);
    });
    // The same walk as in watchHerWalk(), but no way back follows, so she stays.
    then([this] { walkOff(); });
    then([this] { playFilm(museumFilm(kAlteredLaserFilm)); });
    then([this] {
      // Set after the film, so until then she counts as being at her place. rebuild() then gives
      // _divor the new state, and letHerWalkWhenDue() stops sending her off.
      museum.divorState = kDivorAtLaser;
      museum.laserAltered = 1;
      say(kTampering, 2);
      say(kMuttering, 1, kDivor);
      rebuild();
    });
  }

  void fillBowl() {
    // Coffee has its own refusal, so it is asked before the general test, which it would fail as
    // well.
    if (_items.bowlState == kBowlWithCoffee) return sayStatic(kRefusalCue, 2);
    if (_items.bowlState != kBowlEmpty || !museum.bowlShownEarly) return sayStatic(kRefusalCue, 0);
    say(kFilling, 0);
    then([this] { play(kFillingBowl, {{0}, {0, 34}, times(10, {26, 34}), {26, 0}}); });
    then([this] {
      _items.bowlState = kBowlFilled;
      say(kFilling, 1);
      rebuild();
    });
  }

  void giveGift() {
    if (!divorAtLaser()) return sayStatic(kRefusalCue, 0);
    say(kGiving, 0);
    then([this] {
      // Both lists run for 25 frames: 1 + 24 for the hand-over, 1 + 10 + 8 + 6 for Divor. Change
      // one and the other must follow, or the gesture and her reaction drift apart. She ends on
      // 117, where the next step picks her up.
      play(kHandOver, {{0}, {0, 23}}).over(DivorAnimation::kAtLaser, {{102}, {102, 111}, times(8, {112}), {112, 117}});
    });
    then([this] {
      _inventory.remove(kGiftForDivor);
      playSound(kGiftSound, 204);
      play(DivorAnimation::kAtLaser, {{117, 143}}).showActor();
    });
    then([this] {
      talk(kGiving, {1, uint8(velmoraRestoredContent() ? 3 : 2)}, kPlayer);
      rebuild();
    });
    then([this] { playFilm(museumFilm(kDivorLeavesFilm)); });
    then([this] {
      // Both states have to be set before the exit: the next entry finds kDivorJustLeft and plays
      // findDivorGone(), and the swap spot answers as swapped back.
      museum.divorState = kDivorJustLeft;
      museum.swapState = kSwappedBack;
      takeExit(kToHall);
    });
  }

  void findDivorGone() {
    // Set before rebuild(), so the room already shows her gone when the monologue starts.
    // _items.divorGone is what makes swap() refuse from here on.
    museum.divorState = kDivorGone;
    _items.divorGone = 1;
    rebuild();
    monologue(kFindingHerGone, {0, 1});
    then([this] {
      _inventory.add(kLeftInSwap);
      monologue(kFindingHerGone, {2, 3});
    });
  }

  void goToHall() {
    playActor(70, 11, {{0, 5}}).ms(60);
    then([this] { museum.divorRoomLeft = 1; });
    takeExit(kToHall);
  }

  bool divorAtLaser() const { return museum.divorState == kDivorAtLaser; }
  bool undisturbed() const { return idle() && !inventoryOpen(); }

  // The first walk is due 15 seconds or more after this: at 20000 with 3 from random(5), 20000 +
  // 1000 * 18 = 38000.
  void prepareCustomGameplayLoop() override { planWalk(kPause); }
  void advanceCustomGameplayLoop(uint32) override {
    animateDivor();
    letHerWalkWhenDue();
  }
  void animateDivor() {
    // Cuts her muttering short as soon as something else begins; it must come before the next
    // test, which would otherwise go on moving her mouth for it.
    if (busy() || inventoryOpen()) stopAmbientSpeech();
    if (speaker() == kDivor || ambientSpeaking()) return _divor.talk(mouthOf(kDivor));
    // With the camera left of 23, or the player busy, she counts as unnoticed and idles without
    // turning.
    const bool turned = _divor.idle(now(), undisturbed() && camera().x >= 23, _random);
    // If the speech starts, talk(0) takes over at once rather than on the next pass, when
    // mouthOf() supplies the mouth.
    if (turned && undisturbed() && startAmbientSpeech(kMuttering, random(3), kDivor)) _divor.talk(0);
  }
  void letHerWalkWhenDue() {
    if (museum.divorState != kDivorAtHerPlace || now() < _nextWalk) return;
    if (undisturbed() && actor().x <= 529) watchHerWalk();
    // Planned anew even when the walk was missed, so a due walk does not start the moment the
    // player comes back to x 529 or less or closes the inventory. After a walk, watchHerWalk()
    // plans again with the shorter pause.
    planWalk(kLongPause);
  }

  // Each rebuild also begins her idling anew.
  void applyCustomBackgroundPatches() override {
    if (roomState.keypadAidTaken) applyPatch(kKeypadAidGone);
    if (museum.swapState) applyPatch(museum.swapState == kSwapped ? kAfterSwap : kAfterSwapBack);
    // Once she has left her place for good, what she leaves behind is fixed at frame 0, whatever
    // the last walk showed.
    if (museum.divorState != kDivorAtHerPlace) _leftBehind = 0;
    if (_leftBehind) paint(kLeftBehind, *_leftBehind);
    // _divor.gone() goes by this copy of the state, so a new museum.divorState reaches the scripts
    // that ask it only through a rebuild.
    _divor = DivorAnimation(DivorState(museum.divorState));
  }
  void applyCustomHotspotState(RoomMap &map) override {
    if (roomState.keypadAidTaken) map.hotspot(kKeypadAidSpot, kNoHotspot);
    if (museum.divorState == kDivorAtHerPlace) map.hotspot(kFillingSpot, kNoHotspot);
    if (museum.divorState != kDivorAtHerPlace) map.hotspot(kDivorSpot, kNoHotspot);
    if (divorAtLaser()) {
      map.hotspots(kOnlyDivorAtLaser, kLaserBehindDivor, kDivorSpot);
      return map.hotspots(kDivorsPlace, kDivorsEmptyPlace, kNoHotspot);
    }
    map.hotspot(kOnlyDivorAtLaser, kNoHotspot);
    map.hotspot(kBehindDivorAtLaser, 13);
    map.hotspot(kLaserBehindDivor, kLaser);
    map.hotspot(kDivorsPlace, kDivorSpot);
    // While she is at her place the empty-place area is off; once she is gone it joins
    // kDivorsPlace in answering as Divor, which gives the lines for her absence.
    map.hotspot(kDivorsEmptyPlace, _divor.gone() ? kDivorSpot : kNoHotspot);
  }
  void customizeHotspot(HotspotView &spot, uint8 item) const override {
    if (spot.id == kLaser && museum.laserAltered) spot.interfaceName = "alteredLaser";
    if (spot.id == kBriefcase && museum.briefcaseSeen) spot.interfaceName = "varnishBriefcase";
    if (spot.id == kKeypadAidSpot && museum.keypadAidSeen) spot.itemName = kKeypadAid;
    if (demo()) return describeDemo(spot, item);
    if (spot.id == kFillingSpot && item == kMayanBowl)
      spot.useVariant = _items.bowlState == kBowlWithCoffee ? "empty" : "coffee";
    if (spot.id != kDivorSpot) return;
    spot.lookAt = divorAtLaser() ? Common::Point(1063, 563) : Common::Point(490, 481);
    if (divorAtLaser()) spot.walk = {912, 584};
  }
  float actorHeight() const override {
    const float x = actor().x, y = actor().y;
    switch (walkZone()) {
    // The first two terms repeat describe()'s rule for x up to 912, so change both together; y -
    // 578 then adds depth. At (600, 580): 53.49 + 291.70 + 2 = 347.19.
    case 3: return x * 0.089147285f + 291.69766f + y - 578;
    case 4: return y * 1.3125f - 341.0625f;
    case 5: return 380.13177f - (583 - y) * 0.5882353f - 1;
    default: return VelmoraRoomScene::actorHeight();
    }
  }
  void drawCustomComposite(DrawTarget surface, bool front) override {
    if (front) return drawForegrounds(surface);
    // These clips show Divor herself, so drawing her as well would double her.
    for (const Clip clip : {kWalkingOff, kWalkingBack, kHandOver, DivorAnimation::kAtLaser})
      if (playing(clip)) return;
    drawClip(surface, _divor.clip(), _divor.frame());
    if (museum.divorState == kDivorAtHerPlace) drawClip(surface, kAtHerHand, 0);
  }
  void drawForegrounds(DrawTarget surface) {
    if (actor().x > 1200) drawForeground(surface, 4);
    if (Area{.minX = 790, .maxX = 845, .maxY = 540}.contains(actor())) drawForeground(surface, 5);
    if (actor().x < 430) drawForeground(surface, 6);
    if (actor().y > 500) return;
    drawForeground(surface, 7);
    // The back pass has drawn this already; here it comes again on top of layer 7, while the actor
    // is no lower than y 500.
    if (_divor.gone()) drawClip(surface, _divor.clip(), _divor.frame());
  }

  // A reference, so writes through it change the saved museum items directly.
  VelmoraSaveState::MuseumItems &_items = _inventory.museum();
  DivorAnimation _divor;
};

}  // namespace

// extern is needed: a const at namespace scope is otherwise visible in this file alone.
extern const VelmoraRoomEntry kVelmoraRoom4050{Scene4050::describe(), &createVelmoraRoom<Scene4050>, {}};

}  // namespace Kestravel::Velmora
