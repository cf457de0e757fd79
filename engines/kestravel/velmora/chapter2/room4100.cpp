// The museum's lab. Its computer runs the thermal chamber for half a minute. Dodov's visit here ends the chapter.
#include <algorithm>

#include "velmora/chapter2/lab_gauges.h"
#include "velmora/chapter2/museum.h"
#include "velmora/inventory/museum_items.h"
#include "velmora/scene/figure.h"
#include "velmora/scene/room_scene.h"

namespace Kestravel::Velmora {
namespace {

using namespace MuseumItem;

// clang-format off
enum Spot : uint8 {
    // Ids 3, 4 and 5 share the chamber's surroundings: applyCustomHotspotState folds the computer
    // and the chamber's inside into kChamber while they have no separate meaning.
    kDoor = 1, kChamber = 3, kComputerSpot = 4, kInsideChamber = 5, kScanner = 6, kTank = 7, kKeySpot = 8,
    kMicroscope = 9, kTankToolSpot = 10,
};
enum Cue : uint16 {
    kReachingIn = 9, kAboutScanner = 11, kAboutKey = 12, kRunningChamber = 20, kAtTank = 23, kScanning = 28,
    kAsks = 80, kComputerSays = 90, kFindSays = 91, kDodovSays = 92,
};
// kFirstChamberPatch is the first of four in a row, 13 to 16, chosen by sum in
// applyCustomBackgroundPatches.
enum Patch : uint16 { kKeyGone = 6, kTankToolGone = 8, kFirstChamberPatch = 13, kScannerUsed = 28 };
enum Sound : uint16 {
    kDoorSound = 32, kChamberSound = 33, kButtonSound = 34, kNitrogenSound = 41,
    kTankOpensSound = 42, kTankShutsSound = 43, kScannerSound = 55,
};
// clang-format on
constexpr Speaker kComputer = kPartner, kDodov = kPartner, kFindsVoice = kSecondPartner;
constexpr Clip kFirstDevice{4, 121}, kSecondDevice{5, 121}, kVoiceMeter{9, 49}, kStartingUp{10, 7};  // chunk, frames
constexpr Clip kScreen{11, 7}, kDoorClip{21, 13}, kDodovClip{22, 60}, kDipping{23, 69}, kSurprised{24, 28};
constexpr Clip kVapour{25, 45}, kAtScanner{26, 46}, kHoldingFind{27, 21}, kPressingButton{29, 12};
constexpr Clip kFullChamber{32, 36}, kEmptyChamber{33, 36};
// 12 and 48 are the last frames of their clips. Dodov's mouth positions are counted on from frame
// 17.
constexpr int kDoorOpen = 12, kDodovTalking = 17, kVoiceSilent = 48;  // frames
constexpr uint32 kChamberTime = 30'000;                               // ms
constexpr Common::Point kAtDoor{141, 468}, kAtChamber{310, 457}, kAtComputer{204, 448}, kBeforeScanner{906, 470};

struct Scene4100 final : VelmoraRoomScene {
  using VelmoraRoomScene::VelmoraRoomScene;

  // clang-format off
  static VelmoraRoom describe() {
    // Read as base + perY * y, all three sloping height rows give 455 at y = 545, where the flat
    // row takes over. A change to one slope has to keep that meeting point.
    return {
      .number = 4100,
      .size = {1536, 600},
      .entry = kAtDoor,
      .hotspots = {
        {.id = kDoor, .walk = kAtDoor, .facing = kUpLeft, .lookAt = {43, 471}, .cursor = kExitUpLeft,
         .look = says(1), .use = {kWalkAndFace, runs(&Scene4100::goToHall)}},
        {.id = 2, .walk = {196, 451}, .facing = kUpRight, .lookAt = {220, 420},
         .look = says(2), .use = says(3)},
        {.id = kChamber, .walk = kAtChamber, .facing = kUp, .lookAt = {337, 425},
         .look = {kWalkAndFace, runs(&Scene4100::lookAtChamber)}, .use = {kWalkAndFace, runs(&Scene4100::tryChamber)}},
        {.id = kComputerSpot, .walk = kAtComputer, .facing = kUpRight, .lookAt = {270, 421},
         .look = {kWalkAndFace, says(6)}, .use = {kWalkAndFace, runs(&Scene4100::consultComputer)}},
        {.id = kInsideChamber, .walk = kAtChamber, .facing = kUp, .lookAt = {327, 425},
         .look = {kWalkAndFace, runs(&Scene4100::lookIntoChamber)}, .use = runs(&Scene4100::takeProduct)},
        {.id = kScanner, .walk = kBeforeScanner, .facing = kUp, .lookAt = {912, 400},
         .look = {kWalkAndFace, runs(&Scene4100::lookAtScanner)}, .use = {kWalkAndFace, says(kAboutScanner)}},
        {.id = kTank, .walk = {1352, 431}, .facing = kUpRight, .lookAt = {1400, 395},
         .look = runs(&Scene4100::lookAtTank), .use = says(15)},
        {.id = kKeySpot, .walk = {111, 446}, .facing = kUpRight, .lookAt = {136, 421},
         .look = {kWalkAndFace, runs(&Scene4100::lookAtKey)}, .use = {kWalkAndFace, runs(&Scene4100::takeKey)}},
        {.id = kMicroscope, .walk = {539, 439}, .facing = kUpRight, .lookAt = {576, 400},
         .look = runs(&Scene4100::lookAtMicroscope), .use = says(17)},
        {.id = kTankToolSpot, .walk = {1329, 409}, .facing = kUpRight, .lookAt = {1381, 381},
         .look = {kWalkAndFace, says(26)}, .use = {kWalkAndFace, runs(&Scene4100::takeTankTool)}},
      },
      .itemUses = {
        {.items = {kCabinetFind}, .on = kChamber, .use = runs(&Scene4100::holdFindToComputer)},
        {.items = {kChamberProduct}, .on = kChamber, .use = runs(&Scene4100::tryProductOnChamber)},
        {.items = {kAnyItem}, .on = kChamber, .use = says(18)},
        {.items = {kCabinetFind}, .on = kComputerSpot, .use = {kWalkAndFace, runs(&Scene4100::holdFindToComputer)}},
        {.items = {kLeftInSwap}, .on = kScanner, .use = says(kAboutScanner)},
        {.items = {kAnyItem}, .on = kScanner, .use = says(21)},
        {.items = {kChamberPart}, .on = kTank, .use = runs(&Scene4100::tryPartOnTank)},
        {.items = {kTankTool}, .on = kTank, .use = {kWalkAndFace, runs(&Scene4100::dipPart)}},
        {.items = {kAnyItem}, .on = kTank, .use = says(22)},
        {.items = {kLeftInSwap}, .on = kMicroscope, .use = says(25)},
        {.items = {kAnyItem}, .on = kMicroscope, .use = says(24)},
      },
      .lights = {{100, 100, 100}, {40, 40, 60}, {30, 30, 50}, {20, 20, 40}},
      .heights = {{.base = 455, .where = {.minY = 545}},
                  {.perY = 1.2807018f, .base = -242.98245f, .where = {.minX = 1261}},
                  {.perY = 0.93814433f, .base = -56.288658f, .where = {.maxX = 645}},
                  {.perY = 0.73333335f, .base = 55.333332f}},
      .depth = {599, 477},
      .clips = {kFirstDevice, kSecondDevice, kVoiceMeter, kStartingUp, kScreen, LabGauge::kFirstClip,
                LabGauge::kSecondClip, kDoorClip, kDodovClip, kDipping, kSurprised, kVapour, kAtScanner, kHoldingFind,
                kPressingButton, kFullChamber, kEmptyChamber},
      .ambience = {.mode = Ambience::kOnce, .cue = 11, .restart = true},
    };
  }

  // In the demo the door leaves at once for the plain hall, without its animation, and most of the
  // lab keeps the answers from the table.
  static void describeDemo(HotspotView &spot, uint8 item) {
    answerAsInDemo(spot, item, {
      {.id = kDoor, .use = leavesBy({.room = Place::kHall, .point = {1118, 309}, .upper = true})},
    });
    if (spot.id == kChamber || spot.id == kInsideChamber) spot.facing = kUpRight;
    if (spot.id == kInsideChamber) spot.use.approach = kWalkAndFace;
  }
  // clang-format on

  void runCustomEntrySequence() override {
    // Divor's absence turns this visit into the closing scene, which never gives control back to
    // the player.
    if (_items.divorGone) return scanAndMeetDodov();
    play(kDoorClip, {{kDoorOpen, 0}}).showActor().sound(0, kDoorSound);
    // labVisited is also read by Zavur's questions, where it closes the topic of the lab.
    then([this] { sayOnce(kArriving, 0, museum.labVisited); });
  }

  void lookAtScanner() { look(10, museum.scannerSeen); }

  void lookAtTank() { look(14, museum.tankSeen); }

  void lookAtMicroscope() { look(16, museum.microscopeSeen); }

  void lookAtKey() { look(kAboutKey, museum.keySeen); }

  // A key taken unseen is first looked at, so its description is heard and keySeen is set before
  // it goes.
  void takeKey() {
    if (!museum.keySeen) lookAtKey();
    take(kKey, museum.keyTaken);
    monologue(13, {0, 2});
  }

  void takeTankTool() {
    take(kTankTool, museum.tankToolTaken);
    describeItem(kTankTool);
  }

  void lookAtChamber() {
    const bool seen = std::exchange(museum.chamberSeen, 1);
    say(4, seen ? 1 + museum.productTaken : 0);
    updateMaps();
  }

  void lookIntoChamber() { say(8, museum.chamberRunning); }

  // Trying the chamber marks it as used, which separates the computer's hotspot from it. The
  // update makes that take effect at once.
  void tryChamber() {
    look(5, museum.chamberUsed);
    updateMaps();
  }

  // The list starts with frame 0 twice, so the click at step 12 falls on frame 11, the button
  // fully pressed.
  void wakeComputer() {
    then([this] { play(kPressingButton, {{0}, {0, 11}, {10, 0}}).sound(12, kButtonSound, 230); });
    then([this] { say(kComputerSays, 0, kComputer); });
  }

  // Consulting the computer is required before the find can be held up to it.
  void consultComputer() {
    museum.computerConsulted = 1;
    wakeComputer();
    // Every password gets the same answer, lights the screen and ends the talk. The fourth is
    // offered once Zavur has given his hint.
    const auto password = [this](int line, bool offered = true) -> DialogueChoice {
      return {
          .line = line, .answer = 1, .move = Move::kEnd, .offered = offered, .effect = [this] { _screenOn = true; }};
    };
    startConversation(kAsks, kComputerSays,
                      {password(0), password(1), password(2), password(3, _items.computerHint), password(4)});
    afterConversation([this] {
      _screenOn = false;
      look(7, museum.computerTalkEnded);
    });
  }

  // One method serves both the chamber and the computer. The checks ask for a consulted computer,
  // a find that Divor has seen, a chamber at rest, and a part that is not still waiting to be
  // joined.
  void holdFindToComputer() {
    if (!museum.computerConsulted) return sayStatic(2, 0);
    if (!_items.findShownToDivor) return say(kRunningChamber, 0);
    if (museum.chamberRunning) return sayStatic(kRefusalCue, 2);
    if (_stage == kPartGiven) return say(kRunningChamber, 1);
    // Kept in a local because the later steps need the answer as it was now, while getPart and
    // startChamber change the stage.
    const bool refused = _stage == kChamberUnused;
    say(kRunningChamber, refused ? 3 : _stage == kPartJoined ? 7 : 9);
    walkTo(kAtComputer, kUpRight, Walk::kStraight);
    wakeComputer();
    letFindSpeak(refused);
    then([=, this] { refused ? getPart() : startChamber(); });
  }

  // The find is raised, held at its last frame 20 while it speaks, and lowered, before the
  // computer replies. A refusal also lights the screen, which getPart turns off again.
  void letFindSpeak(bool refused) {
    then([this] { play(kHoldingFind).sound(15, kFindSound, 204); });
    then([=, this] {
      hold(kHoldingFind, 20);
      say(kFindSays, refused ? 0 : 1, kFindsVoice);
    });
    then([this] { play(kHoldingFind, {{20, 0}}).sound(4, kFindSound, 204); });
    then([=, this] {
      _screenOn = refused;
      say(kComputerSays, refused ? 1 : 2, kComputer);
    });
  }

  // The stage stays at kPartGiven until the part is joined to the find, and holdFindToComputer
  // answers with a reminder meanwhile.
  void getPart() {
    _screenOn = false;
    _stage = kPartGiven;
    _inventory.add(kChamberPart);
    monologue(kRunningChamber, {4, 6});
  }

  void tryPartOnTank() { say(27, _items.partTreated); }

  void dipPart() {
    if (!_items.partInTankTool) return say(kAtTank, 0);
    say(kAtTank, 1);
    then([this] {
      // Sounds count in steps: 12 is frame 11 going in, and 105 is frame 11 again on the way out,
      // after 1 + 47 + 23 + 18 steps and 16 more. The vapour waits 17 steps before it rises.
      play(kDipping, {{0}, {0, 46}, times(23, {46}), {47, 64}, {27, 0}})
          .over(kVapour, {times(17, {0}), {0, 44}})
          .sound(12, kTankOpensSound)
          .sound(20, kNitrogenSound, 255, 1)
          .sound(105, kTankShutsSound);
    });
    // The part comes back from the tool into the inventory, now treated, which also closes Zavur's
    // topic about it.
    then([this] {
      _items.partInTankTool = 0;
      _items.partTreated = 1;
      _inventory.add(kChamberPart);
      monologue(kAtTank, {2, 3});
    });
  }

  void startChamber() {
    play(kStartingUp).showActor();
    then([this] { moveChamber({{0, 35}}); });
    then([this] {
      // The exchange marks the chamber as run and tells the first run from later ones, which pass
      // without the remark.
      if (std::exchange(_stage, kChamberRun) == kPartJoined) say(kRunningChamber, 8);
      museum.chamberRunning = museum.chamberUsed = 1;
      // The time starts after the opening animation, so the player gets all of it. The rebuild
      // then shows the open chamber and its hotspots.
      museum.chamberTimer = kChamberTime;
      rebuild();
    });
  }

  // The product can be reached while the chamber runs. Taking it closes the chamber early,
  // whatever time is left.
  void takeProduct() {
    if (!museum.chamberRunning) return say(kReachingIn, 0);
    take(kChamberProduct, museum.productTaken);
    monologue(kReachingIn, {1, 2});
    then([this] { closeChamber(); });
  }

  void tryProductOnChamber() { say(19, _items.productState); }

  // The running flag is cleared after the closing clip has ended, and the picture is rebuilt last
  // so that it shows the closed state.
  void closeChamber() {
    moveChamber({{35, 0}});
    then([this] {
      stopChamber();
      rebuild();
    });
  }

  // The clip depends on whether the product is still inside, so productTaken must be set before
  // closing.
  void moveChamber(FrameList frames) {
    play(museum.productTaken ? kEmptyChamber : kFullChamber, std::move(frames))
        .showActor()
        .sound(0, kChamberSound, 191);
  }

  void stopChamber() {
    museum.chamberRunning = 0;
    museum.chamberTimer = 0;
  }

  void goToHall() {
    play(kDoorClip).showActor().soundFrom(0, kDoorSound, {43, 200});
    then([this] {
      paint(kDoorClip, kDoorOpen);
      walkTo({0, 465}, kKeepFacing, Walk::kStraight);
    });
    // Leaving ends the run along with its timer, so the chamber is at rest on the next visit. No
    // rebuild is needed with the room about to go.
    then([this] { stopChamber(); });
    takeExit({.room = Place::kHallFromLab, .point = {1095, 300}, .upper = true});
  }

  // The player's clip is cut into 0 to 4, 5 to 9 and 10 to 27, with the last frame of a piece held
  // while Dodov speaks. Dodov comes in with frames 0 to 16 and moves again from 44.
  void scanAndMeetDodov() {
    walkTo(kBeforeScanner, kUp, Walk::kStraight);
    then([this] { say(kScanning, 1); });
    then([this] { play(kAtScanner).sound(35, kScannerSound); });
    then([this] { playFilm(museumFilm(kScannerFilm)); });
    then([this] {
      applyPatch(kScannerUsed);
      walkTo({915, 547}, kDown, Walk::kStraight);
    });
    then([this] { say(kScanning, 0); });
    then([this] { play(kSurprised, {{0, 4}}); });
    then([this] {
      setCamera({0, 0});
      play(kDodovClip, {{0, 16}}).over(kSurprised, {{4}});
    });
    then([this] {
      _dodovTalks = true;
      hold(kSurprised, 4);
      say(kDodovSays, 0, kDodov);
    });
    then([this] { play(kSurprised, {{5, 9}}); });
    then([this] {
      hold(kSurprised, 9);
      say(kDodovSays, 1, kDodov);
    });
    then([this] {
      // Switched off before his clip plays again, or drawCustomComposite would draw Dodov a second
      // time.
      _dodovTalks = false;
      play(kDodovClip, {{44, 59}}).over(kSurprised, {{9}});
    });
    then([this] { play(kSurprised, {{10, 27}}); });
    then([this] { playFilm(museumFilm(kClosingFilm)); });
    endChapter();
  }

  void advanceCustomGameplayLoop(uint32 ms) override {
    for (unsigned steps = _clock.steps(now()); steps > 0; --steps) {
      // The meter moves for the computer's and the find's voices. Dodov shares a speaker value
      // with the computer, so a flag has to exclude him.
      _voiceFrame = speaker() != kPlayer && !_dodovTalks ? random(kVoiceSilent) : kVoiceSilent;
      for (LabGauge &gauge : _gauges) gauge.tick(museum.chamberRunning, _random);
    }
    // Subtracting the smaller value keeps the unsigned timer from wrapping: with 10 ms left and 16
    // passed, 10 come off and it stops at 0.
    museum.chamberTimer -= std::min(ms, museum.chamberTimer);
    // Waiting for idle() keeps the closing out of a running sequence, such as taking the product.
    // It also prevents a second closing while the first plays, since chamberRunning is still set
    // then.
    if (museum.chamberRunning && !museum.chamberTimer && idle()) closeChamber();
  }

  void applyCustomBackgroundPatches() override {
    if (demo()) return;
    // The sum covers four pictures: 13 at rest and full, 14 at rest and empty, 15 running and
    // full, 16 running and empty.
    applyPatch(kFirstChamberPatch + museum.productTaken + 2 * museum.chamberRunning);
    if (museum.keyTaken) applyPatch(kKeyGone);
    if (museum.tankToolTaken) applyPatch(kTankToolGone);
  }
  void applyCustomHotspotState(RoomMap &map) override {
    if (demo()) return;
    map.blockZones({4, 5});
    // The computer is a separate spot when the chamber has been used and is at rest. Otherwise
    // clicks on it count as the chamber.
    if (!museum.chamberUsed || museum.chamberRunning) map.hotspot(kComputerSpot, kChamber);
    // The inside matters between the first look and the taking of the product; before and after,
    // it is part of the chamber.
    if (!museum.chamberSeen || museum.productTaken) map.hotspot(kInsideChamber, kChamber);
    if (museum.keyTaken) map.hotspot(kKeySpot, kNoHotspot);
    if (museum.tankToolTaken) map.hotspot(kTankToolSpot, kNoHotspot);
  }
  void customizeHotspot(HotspotView &spot, uint8 item) const override {
    if (demo()) return describeDemo(spot, item);
    if (spot.id == kChamber && museum.chamberSeen) spot.interfaceName = "thermalChamber";
    if (spot.id == kTank && museum.tankSeen) spot.interfaceName = "nitrogenTank";
    if (spot.id == kKeySpot && museum.keySeen) spot.interfaceName = "key";
    if (spot.id == kMicroscope && museum.microscopeSeen) spot.interfaceName = "electronMicroscope";
    if (spot.id == kScanner && museum.scannerSeen) spot.look.approach = kTurn;
    // What follows concerns a bare use of the running chamber, so it is skipped with an item in
    // hand.
    if (item || !museum.chamberRunning) return;
    if (spot.id == kChamber) spot.useVariant = "open";
    // With the chamber at rest, takeProduct is a mere remark and needs no walk. When it runs, the
    // player must stand in front to reach in.
    if (spot.id == kInsideChamber) spot.use.approach = kWalkAndFace;
  }
  void drawCustomComposite(DrawTarget surface, bool front) override {
    if (front || demo()) return;
    // The result stays within the devices' 121 frames: a swing of 106 gives 120, the highest, and
    // 216 gives 0, the lowest.
    const unsigned swing = (now() / kClipFrameTime + 46) % 217;
    for (const Clip device : {kFirstDevice, kSecondDevice})
      drawClip(surface, device, swing > 106 ? 216 - swing : swing + 14);
    for (const LabGauge &gauge : _gauges) drawClip(surface, gauge.clip(), gauge.frame());
    if (_dodovTalks) drawClip(surface, kDodovClip, kDodovTalking + mouthOf(kDodov));
    drawClip(surface, kVoiceMeter, _voiceFrame);
    if (_screenOn) drawClip(surface, kScreen, 6);
  }

  VelmoraSaveState::MuseumItems &_items = _inventory.museum();
  // A reference into the saved items, so changes of stage are kept. It is bound through _items,
  // which must stay declared before it.
  uint8 &_stage = _items.chamberStage;
  StepClock _clock;
  std::array<LabGauge, 2> _gauges{LabGauge::first(), LabGauge::second()};
  unsigned _voiceFrame = kVoiceSilent;
  bool _dodovTalks = false, _screenOn = false;
};

}  // namespace

extern const VelmoraRoomEntry kVelmoraRoom4100{
    Scene4100::describe(), &createVelmoraRoom<Scene4100>, {Place::kLabUnused}};

}  // namespace Kestravel::Velmora
