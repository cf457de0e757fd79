// Kevin's workshop. He throws a wrench, has the part for Joshua's device finished step by step, and leaves for a gift.
#include <algorithm>

#include "velmora/chapter4/catapult.h"
#include "velmora/chapter4/kevins_gift.h"
#include "velmora/chapter4/town_story.h"
#include "velmora/inventory/town_items.h"

namespace Kestravel::Velmora {
namespace {

using namespace TownItem;

// clang-format off
enum KevinsSpot : uint8 {
    kResultSpot = 14, kModelSpot = 15, kLighterSpot = 16,
    kResultOrModel = 17, kKevinOrWay = 18,  // these two only in the mask
};
constexpr uint8 kKnownModelName = 19;
enum Cue : uint16 {
    kGreeting = 0, kAskingForTool = 16, kTakingLighter = 23, kFillingBucket = 26, kShowingPart = 29,
    kWorkingPart = 30,
};
// clang-format on
enum Patch : uint16 { kWorkDone = 10, kMoreWorkDone = 11 };
enum Page : uint8 { kAboutKevin = 10, kRequests = 11, kMoreAboutKevin = 20, kAboutModel = 21 };

// chunk, frames
constexpr Clip kBench{8, 2}, kResult{9, 1}, kAtWorkbench{19, 27}, kFinishingPart{33, 33};
constexpr Clip kKevinThrowing{27, 148}, kPlayerAtThrow{28, 40}, kFlyingWrench{29, 7};
// The first counts steps of the running animation. The second is the frame where the showing clips
// stop while the player talks; of their 46 frames, 0 to 33 raise the part and 12 are left for
// lips().
constexpr unsigned kWrenchFlies = 53, kPartHeldUp = 33;
constexpr Common::Point kAtResult{211, 507};
const Ambience kKevinGone{.mode = Ambience::kOnce, .cue = kFirstTownTune, .cues = kTownTunes};

struct Showing {
  Clip clip;
  uint8 opening;  // the next line follows the call to Kevin
  Lines advice;
};
constexpr Showing kShowingOfStage[] = {{{35, 46}, 1, {3, 9}}, {{36, 46}, 11, {13, 17}}, {{37, 46}, 19, {21, 25}}};

// Progress is kept in town and the inventory, and hotspots, patches, ambience and drawing are
// worked out from it. A step that changes how the room looks therefore sets its flags first and
// calls rebuild() after them.
struct Scene6300 final : Workshop {
  using Workshop::Workshop;

  // clang-format off
  static VelmoraRoom describe() {
    constexpr Ways kWays{
      .door = Place::kSaloonFromWorkshop, .nearWay = Place::kWorkshopFrontFromNearWay,
      .middleWay = Place::kWorkshopFrontFromMiddleWay, .farWay = Place::kWorkshopFront,
    };
    constexpr auto kCatapult = &Scene6300::_catapult;
    VelmoraRoom room = describePlace(6300, kWays, {
      .useLoader = runs(kCatapult, &Catapult::useLoader),
      .load = {runs(kCatapult, &Catapult::lookAtLoad), runs(kCatapult, &Catapult::tryLoad)},
      .catapult = {runs(kCatapult, &Catapult::remark, 7), runs(kCatapult, &Catapult::remark, 8)},
      .trigger = {runs(kCatapult, &Catapult::remark, 9), runs(kCatapult, &Catapult::fire)},
      .arm = {says(11), says(12)},
      .tool = {runs(&Scene6300::lookAtTool), runs(&Scene6300::askForTool)},
      .worker = {saysOneOf(19, {0, 1}), runs(&Scene6300::addressKevin)},
    });
    room.hotspots.insert(room.hotspots.end(), {
      {.id = kResultSpot, .walk = kAtResult, .facing = kUpLeft, .lookAt = {169, 502},
       .look = says(24), .use = runs(&Scene6300::tryResult)},
      {.id = kModelSpot, .walk = {216, 505}, .facing = kUpLeft, .lookAt = {179, 475},
       .look = runs(&Scene6300::remarkOnModel, 20), .use = {kWalkAndFace, runs(&Scene6300::remarkOnModel, 21)}},
      {.id = kLighterSpot, .walk = {642, 568}, .facing = kUpLeft, .lookAt = {602, 540},
       .look = says(22), .use = {kWalkAndFace, runs(&Scene6300::takeLighter)}},
    });
    room.itemUses = {
      {.items = {kOtherHalfOfDidirsGift, kDevicePartFitting, kGiftForKevin, kPot, kSecondDevicePart, kThirdDevicePart,
                 kStrapFitting},
       .on = kWorkbench, .use = says(27)},
      {.items = {kBucket}, .on = kWorkbench, .use = {kWalkAndFace, runs(&Scene6300::fillBucket)}},
      {.items = {kDevicePart}, .on = kWorkbench, .use = {kWalkAndFace, runs(&Scene6300::workOnPart)}},
      {.items = {kWrench}, .on = kToolSpot, .use = says(31)},
      {.items = {kGiftForKevin}, .on = kWorkerSpot, .use = {kWalkAndFace, runs(&Scene6300::giveGift)}},
      {.items = {kUnfinishedPart}, .on = kWorkerSpot, .use = {kWalkAndFace, runs(&Scene6300::showPart)}},
      {.items = {kWorkshopFrontFind}, .on = kWorkerSpot, .use = runs(&Scene6300::keepFind)},
    };
    room.clips = {Kevin::kClip, kBench, kResult, kAtWorkbench, kFinishingPart, kKevinThrowing, kPlayerAtThrow,
                  kFlyingWrench};
    for (const Showing &showing : kShowingOfStage) room.clips.push_back(showing.clip);
    Catapult::addTo(room);
    KevinsGift::addTo(room);
    return room;
  }
  // clang-format on

  void runCustomEntrySequence() override {
    Workshop::runCustomEntrySequence();
    // Entering from one of the ways doesn't start the greeting, and kevinGreeted keeps it from
    // coming twice.
    if (enteredAs() == Place::kWorkshop && !town.kevinGreeted) meetKevin();
  }

  void meetKevin() {
    then([this] {
      say(kGreeting, 0);
      walkTo(kBeforeWorker, kDownLeft, Walk::kStraight);
    });
    then([this] {
      _kevin.talk();
      talk(kGreeting, {1, 9}, kKevin);
      exchange(Kevin::kAsks, 2);
      town.kevinGreeted = town.kevinIntroduced = 1;
      questionKevin();
      openPage(kAboutKevin);
    });
  }

  void addressKevin() {
    _kevin.talk();
    exchange(Kevin::kAsks, 0);
    questionKevin();
  }

  void questionKevin() {
    // Makes the effect of a request line. The effect runs later, so it holds a reference to the
    // flag in town and not a copy.
    const auto settles = [this](uint8 &request) {
      return [this, &request] {
        request = 1;
        choice(0, 5).offered = hasRequest();
      };
    };
    // clang-format off
    startConversation(Kevin::kAsks, Kevin::kAnswers, {
      {.line = 1, .answer = 1, .once = true},
      {.line = 2, .answer = 2, .once = true, .move = Move::kDeeper, .offered = !town.kevinIntroduced,
       .effect = [this] { town.kevinIntroduced = 1; }},
      {.line = 3, .answer = 3, .once = true, .move = Move::kDeeper, .offered = town.kevinIntroduced != 0},
      {.line = 4, .answer = 4, .once = true},
      {.line = 5, .answer = 5, .move = Move::kDeeper, .next = 1, .offered = hasRequest()},
      {.line = 6, .answer = 6, .once = true, .offered = town.catapultState != 0},
      {.line = 7, .answer = 7, .move = Move::kEnd},

      {.page = kAboutKevin, .line = 8, .answer = 8, .once = true},
      {.page = kAboutKevin, .line = 9, .answer = 9, .once = true, .move = Move::kDeeper},
      {.page = kAboutKevin, .line = 10, .answer = 10, .once = true},
      {.page = kAboutKevin, .line = 11, .answer = 11, .move = Move::kBack},

      {.page = kRequests, .line = 12, .answer = 12, .once = true, .offered = needsWorkbench(),
       .effect = settles(town.workbenchAsked)},
      {.page = kRequests, .line = 13, .answer = 13, .once = true, .offered = needsWrench(),
       .effect = settles(town.wrenchState)},
      {.page = kRequests, .line = 14, .answer = 14, .once = true, .move = Move::kDeeper, .next = 1,
       .offered = needsPart(), .effect = settles(town.partExplained)},
      {.page = kRequests, .line = 15, .answer = 15, .once = true, .offered = needsTip(),
       .effect = settles(town.kevinTipHeard)},
      {.page = kRequests, .line = 16, .answer = 16, .move = Move::kBack},

      {.page = kMoreAboutKevin, .line = 17, .answer = 17, .once = true},
      {.page = kMoreAboutKevin, .line = 18, .answer = 18, .once = true},
      {.page = kMoreAboutKevin, .line = 19, .answer = 19, .once = true},
      {.page = kMoreAboutKevin, .line = 20, .answer = 20, .move = Move::kBackTwo},

      {.page = kAboutModel, .line = 21, .answer = 21, .move = Move::kBackTwo},
    });
    // clang-format on
    afterConversation([this] { _kevin.resumeWork(); });
  }

  // A request opens when something in the town gives a reason for it and closes when its own flag
  // is set. Even a refused try at the workbench sets workbenchUsed, which lets the player ask
  // Kevin about it.
  bool needsWorkbench() const { return town.workbenchUsed && !town.workbenchAsked; }
  bool needsWrench() const { return town.item11Discussed && !town.wrenchState; }
  bool needsPart() const { return town.joshuaWorkDone && !town.partExplained; }
  bool needsTip() const { return town.room6080Greeted && !town.kevinTipHeard; }
  bool hasRequest() const { return needsWorkbench() || needsWrench() || needsPart() || needsTip(); }

  void lookAtTool() { say(15, town.wrenchState == kToolThrown ? 1 : 0); }

  void askForTool() {
    // The first check that fits gives the line. A throw needs item11Discussed, a nonzero
    // wrenchState from the talk with Kevin, and a saloonStreetObjectState still at zero.
    if (!town.item11Discussed || town.saloonStreetItemState == kWrenchTaken) return say(kAskingForTool, 0);
    if (!town.wrenchState) return say(kAskingForTool, 1);
    if (town.saloonStreetObjectState) return say(kAskingForTool, 2);
    say(kAskingForTool, 3);
    then([this] { letKevinThrowWrench(); });
  }

  // The clip runs in three parts with talk between them. Each _kevin.talk() names the frame on
  // which the part before it stopped, 26 and then 103, so that Kevin doesn't jump.
  void letKevinThrowWrench() {
    walkTo(kAtResult, kDownRight, Walk::kStraight);
    say(kAskingForTool, 4);
    play(kKevinThrowing, {{0, 26}}).showActor();
    then([this] {
      _kevin.talk(kKevinThrowing, 26);
      talk(kAskingForTool, {5, 7}, kKevin);
    });
    then([this] {
      // Both lists have to last equally long: Kevin has 72 frames and 5 repeats of the last, the
      // player 16 frames, 37 repeats and 24 more, 77 steps each. The wrench appears at step 53,
      // just as the player reaches frame 16, and the sound comes one step earlier.
      play(kKevinThrowing, {{32, 103}, times(5, {103})})
          .over(kPlayerAtThrow, {{0, 15}, times(37, {15}), {16, 39}})
          .sound(52, 31);
    });
    then([this] {
      _kevin.talk(kKevinThrowing, 103);
      talk(kAskingForTool, {8, 9}, kKevin);
      play(kKevinThrowing, {{109, 147}}).showActor();
    });
    then([this] {
      _kevin.rest();
      town.saloonStreetObjectState = kWrenchLanded;
      town.wrenchState = kToolThrown;
    });
  }

  void remarkOnModel(uint16 cue) { say(cue, !town.joshuaWorkDone ? 0 : town.partExplained ? 2 : 1); }
  void tryResult() { say(25, town.kevinLeft); }
  void keepFind() { sayStatic(11, 2); }

  void showPart() {
    // The clamp keeps the index inside kShowingOfStage when the inventory holds a higher number.
    const uint8 stage = std::min<uint8>(_inventory.town().item29Stage, kCompletePart);
    const bool advised = (stage == kBarePart && town.stage0Advice) || (stage == kPartWithAddition && town.stage1Advice);
    if (!town.partExplained) return say(kShowingPart, 0);
    if (advised) return say(kShowingPart, 36);
    holdPartUp(kShowingOfStage[stage]);
    then([this, stage] { stage == kCompletePart ? finishPart() : takeAdvice(stage); });
  }

  // Later steps read showing by reference, so it has to outlive this call, as the entries of
  // kShowingOfStage do. The clip runs to frame 33, is held there for the talk, and then runs
  // backwards to lower the part.
  void holdPartUp(const Showing &showing) {
    _kevin.talk();
    tellViewer(kShowingPart, showing.opening);
    callKevin();
    say(kShowingPart, showing.opening + 1);
    play(showing.clip, {{0, kPartHeldUp}});
    then([this, &showing] {
      talk(kShowingPart, showing.advice, kPlayer);
      hold(showing.clip, kPartHeldUp).lips(12);
    });
    then([this, &showing] { play(showing.clip, {{kPartHeldUp, 0}}); });
  }

  void takeAdvice(uint8 stage) {
    (stage == kBarePart ? town.stage0Advice : town.stage1Advice) = 1;
    say(kShowingPart, stage == kBarePart ? 10 : 18);
    _kevin.resumeWork();
  }

  void finishPart() {
    walkTo(kAtResult, kUpLeft, Walk::kStraight);
    play(kFinishingPart);
    then([this] {
      // The flag comes before rebuild(), because it brings in the two patches and turns the area
      // shared with the model over to the result.
      town.kevinWorkDone = 1;
      _inventory.remove(kUnfinishedPart);
      rebuild();
      talk(kShowingPart, {26, 31}, kKevin);
      say(kShowingPart, 32);
    });
    then([this] {
      for (const uint8 item : {kDevicePartFitting, kSecondDevicePart, kThirdDevicePart, kDevicePart})
        _inventory.add(item);
      monologue(kShowingPart, {33, 35});
      _kevin.resumeWork();
    });
  }

  void callKevin() { say(KevinsGift::kGiving, 0); }

  void giveGift() {
    _kevin.talk();
    callKevin();
    _gift.handOver();
    then([this] {
      // This also opens the middle way where Kevin stood, frees the lighter, lifts the need to ask
      // for the workbench and changes the ambience. There is no resumeWork() here, as he is no
      // longer updated or drawn.
      town.kevinLeft = 1;
      town.loaderUsed = 0;
      _inventory.remove(kGiftForKevin);
      rebuild();
      monologue(KevinsGift::kGiving, {7, 8});
      _audio.playMusic(anyTownTune(_random), false);
    });
  }

  void workOnPart() {
    town.workbenchUsed = 1;
    uint8 &worked = _inventory.town().item24Worked;
    worked ? say(kWorkingPart, worked == kPartWorked ? 2 : 3) : useWorkbench(worked, kWorkingPart, 0, 19);
  }

  void fillBucket() {
    town.workbenchUsed = 1;
    uint8 &worked = _inventory.town().item23Worked;
    worked ? say(kFillingBucket, 0) : useWorkbench(worked, kFillingBucket, 2, 18);
  }

  // The line is said before the work, the next one after it.
  void useWorkbench(uint8 &worked, Cue cue, uint8 line, uint16 sound) {
    if (!town.kevinLeft && !town.workbenchAsked) return say(kFillingBucket, 1);
    say(cue, line);
    play(kAtWorkbench).sound(25, sound, 230);
    then([this, &worked, cue, line] {
      worked = 1;
      putItemAway();
      say(cue, line + 1);
    });
  }

  void takeLighter() { pickUp(kTakingLighter, kLighter, town.benchItemTaken); }

  // The lighter stays out of reach while Kevin is here. The bench frame and the hotspot both use
  // this test, so that they agree.
  bool lighterOnBench() const { return town.kevinLeft && !town.benchItemTaken; }
  bool kevinAnimated() const { return playing(kKevinThrowing) || _gift.movesKevin(); }

  void applyCustomBackgroundPatches() override {
    if (!town.kevinWorkDone) return;
    applyPatch(kWorkDone);
    applyPatch(kMoreWorkDone);
  }
  void applyCustomHotspotState(RoomMap &map) override {
    Workshop::applyCustomHotspotState(map);
    _catapult.mapSpots(map);
    if (town.kevinLeft) map.hotspot(kWorkerSpot, kNoHotspot);
    map.hotspot(kKevinOrWay, town.kevinLeft ? kMiddleWay : kWorkerSpot);
    // Just one of the two can be reached: until kevinWorkDone the shared area is the model and the
    // result is off, afterwards the other way round.
    map.hotspot(town.kevinWorkDone ? kModelSpot : kResultSpot, kNoHotspot);
    map.hotspot(kResultOrModel, town.kevinWorkDone ? kResultSpot : kModelSpot);
    if (!lighterOnBench()) map.hotspot(kLighterSpot, kNoHotspot);
  }
  void customizeHotspot(HotspotView &spot, uint8 item) const override {
    Workshop::customizeHotspot(spot, item);
    _catapult.customizeHotspot(spot, item);
    if (spot.id == kModelSpot && town.partExplained) spot.name = kKnownModelName;
  }
  const Ambience &ambience() const override { return town.kevinLeft ? kKevinGone : descriptor().ambience; }

  void advanceCustomGameplayLoop(uint32) override {
    if (!town.kevinLeft && !kevinAnimated()) _kevin.update(now(), _random, _audio);
  }
  // Called for the back layer and for the front one. Kevin and the bench go to the front layer
  // when the player is behind the worker, otherwise to the back.
  void drawCustomComposite(DrawTarget surface, bool front) override {
    if (_catapult.showingImpact()) return;
    if (!front && town.kevinWorkDone) drawClip(surface, kResult, 0);
    _catapult.draw(surface, front);
    if (front == behindWorker()) drawKevinAtBench(surface);
    if (!front) return;
    _catapult.drawLoad(surface);
    // The other two parts of the throw have 27 and 39 steps and end before 53. Steps 53 to 59 show
    // frames 0 to 6, and the minimum then holds the last frame.
    if (playing(kKevinThrowing) && animationPosition() >= kWrenchFlies)
      drawClip(surface, kFlyingWrench, std::min(animationPosition() - kWrenchFlies, kFlyingWrench.frames - 1u));
  }
  void drawKevinAtBench(DrawTarget surface) const {
    drawClip(surface, kBench, lighterOnBench() ? 0 : 1);
    if (town.kevinLeft || (kevinAnimated() && drawingRoomAnimation())) return;
    drawClip(surface, _kevin.clip(), _kevin.frame(mouthOf(kKevin)));
  }
  bool roomAnimationInForeground() const override {
    return _catapult.throwing() ? _catapult.hidesPlayer() : behindWorker();
  }

  // Has to stay ahead of the next two members, which are built from it: members are set up in the
  // order of their declaration.
  Kevin _kevin;
  Catapult _catapult{*this, _kevin};
  KevinsGift _gift{*this, _kevin};
};

}  // namespace

extern const VelmoraRoomEntry kVelmoraRoom6300{
    Scene6300::describe(),
    &createVelmoraRoom<Scene6300>,
    {Place::kWorkshopFromNearWay, Place::kWorkshopFromMiddleWay, Place::kWorkshopFromFarWay}};

}  // namespace Kestravel::Velmora
