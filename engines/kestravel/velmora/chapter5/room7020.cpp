// The village. The player finds Gina, knocks a part for her splint down from the top ledge, and leaves with her.
#include <algorithm>

#include "velmora/chapter5/ledges.h"
#include "velmora/inventory/hopi_items.h"
#include "velmora/scene/figure.h"
#include "velmora/scene/room_scene.h"

namespace Kestravel::Velmora {
namespace {

using namespace HopiItem;
using namespace Ledges;

// clang-format off
enum Spot : uint8 {
    // The numbers matter as well as the names, because applyCustomHotspotState works on ranges.
    // The first ledge owns 9 to 11, the second 13 to 15 and the third 16 to 17, so a new id must
    // not fall into another level's range.
    kGinaSpot = 1, kWayToSideRoom = 3, kPartSpot = 4, kTopRightWayDown = 5, kTopLeftWayDown = 7, kWayUp = 8,
    kFirstDeadEnd = 9, kFirstWayDown = 10, kFirstWayUp = 11,
    kSecondWayUp = 13, kSecondWayToGround = 14, kSecondWayDown = 15,
    kThirdWayDown = 16, kThirdWayUp = 17, kWayToPassage = 19,
};
// clang-format on
enum Cue : uint16 { kMeeting = 0, kKnockingDown = 14, kSplinting = 16 };
// The stage selects the background patch, whether kPartSpot is on the map, and whether a descent
// ends with picking up the part.
enum PartStage : uint8 { kPartInPlace, kPartFallen, kPartTaken };
enum Patch : uint16 { kPartOnGround = 13, kBareGround = 14 };
constexpr Speaker kGina = kPartner;
constexpr Clip kArrivalPicture{4, 1}, kArrival{5, 55}, kHearingGina{6, 40}, kGinaClip{7, 151};  // chunk, frames
constexpr Clip kFall{8, 32}, kKnock{9, 91}, kSplintWork{10, 43}, kSplintWorkFront{11, 34};
constexpr Clip kSplintedGina{12, 151}, kFacingGina{15, 18};
constexpr int kGinaResumes = 51, kGinaTurns = 102, kGinaTalks = 138, kPlayerTalks = 11;  // frames
constexpr int16 kArrivalViewLeft = 600, kLowerViewTop = 200;
constexpr Common::Point kInVillage{1119, 706}, kBesideGina{1132, 659}, kAtSideRoom{1500, 540}, kOnSideRoom{1554, 490};
constexpr Common::Point kAtPassage{0, 785}, kAtTopExit{609, 291}, kOnFoot{103, 507};

// clang-format off
constexpr FigureState kGinaIdle[] = {
    {67, 100, {{0, 79}, {1, 1}}},
    {67, 50, {{2, 1}}},
    {0, 50, {{3, 1}}},
    {kGinaResumes, 66, {{0, 1}}},
};

const Film kMeetingFilm{.letter = 'G', .rows = {
    film::load(2), film::loopMusic(17), film::effect(30),
    film::lines(kMeeting, 5), film::play(0, 240), film::waitLines(),
    film::lines(kMeeting, 6), film::play(241, 693), film::waitLines(),
    film::lines(kMeeting, 7), film::play(694, 870), film::waitLines(),
    film::music(11),
}};

const Film kLeavingFilm{.letter = 'G', .rows = {
    film::load(4), film::music(16), film::still(0), film::speak(kSplinting, 12, kFirstPortrait),
    film::play(12, 77).cut2(0, 65),
}, .secondCut = "DATAVG04.000"};
// clang-format on

struct Scene7020 final : VelmoraRoomScene {
  using VelmoraRoomScene::VelmoraRoomScene;

  // clang-format off
  static VelmoraRoom describe() {
    // Ledge spots act at once and have no walking point, because the route itself moves the
    // player. kFirstDeadEnd is given an empty route, so climb queues nothing for it.
    const auto ledge = [](Spot id, Common::Point lookAt, Cursor cursor, Route route) -> VelmoraHotspot {
      return {.id = id, .lookAt = lookAt, .cursor = cursor,
              .look = {kAtOnce, says(9)}, .use = {kAtOnce, runs(&Scene7020::climb, route)}};
    };
    // The first height region lies within the second and stands before it. The two meet at y 522,
    // where 1.6980197 * 522 - 831.36633 gives about 55, the fixed height of the first, so the
    // player does not jump in size when crossing.
    return {
      .number = 7020,
      .size = {1640, 800},
      .entry = kInVillage,
      .hotspots = {
        {.id = kGinaSpot, .lookAt = {1052, 627}, .cursor = kTalkCursor, .preferLook = true,
         .look = says(1), .use = says(2)},
        {.id = 2, .walk = kAtSideRoom, .facing = kUp, .lookAt = kOnSideRoom,
         .look = saysOneOf(3, {0, 1}), .use = {kWalkAndFace, says(4)}},
        {.id = kWayToSideRoom, .walk = kAtSideRoom, .lookAt = kOnSideRoom, .cursor = kExitUpLeft,
         .look = says(5), .use = {kWalk, leavesTo(Place::kVillageSideRoom)}},
        {.id = kPartSpot, .walk = kBesideGina, .facing = kUpLeft, .lookAt = {830, 674},
         .look = says(6), .use = says(7)},
        {.id = kTopRightWayDown, .walk = kAtTopExit, .lookAt = kOnFoot, .cursor = kExitDownRight,
         .use = runs(&Scene7020::returnToGround)},
        {.id = kTopLeftWayDown, .walk = kAtTopExit, .cursor = kExitDownLeft,
         .use = runs(&Scene7020::returnToGround)},
        {.id = kWayUp, .walk = kOutOnGround.point, .facing = kUp, .lookAt = kOnFoot, .cursor = kExitUpRight,
         .look = says(8), .use = {kWalkAndFace, runs(&Scene7020::climb, kGroundToFirst)}},
        ledge(kFirstDeadEnd, {}, kExitUpLeft, {}),
        ledge(kFirstWayDown, {186, 428}, kExitUpLeft, kFirstToGround),
        ledge(kFirstWayUp, {227, 421}, kExitUpLeft, kFirstToSecond),
        ledge(kSecondWayUp, {274, 304}, kExitUpLeft, kSecondToThird),
        ledge(kSecondWayToGround, {300, 307}, kExitUpLeft, kSecondToGround),
        ledge(kSecondWayDown, {323, 311}, kExitUpLeft, kSecondToFirst),
        {.id = kThirdWayDown, .lookAt = {360, 293}, .cursor = kExitUpRight,
         .look = says(10), .use = {kAtOnce, runs(&Scene7020::climb, kThirdToSecond)}},
        ledge(kThirdWayUp, {424, 280}, kExitUpRight, kThirdToTop),
        {.id = 18, .lookAt = {1590, 536},
         .look = says(11), .use = says(12)},
        {.id = kWayToPassage, .walk = kAtPassage, .facing = kUp, .lookAt = {0, 745}, .cursor = kExitDownLeft,
         .look = says(13), .use = {kWalkAndFace, leavesTo(Place::kPassage)}},
      },
      .itemUses = {
        {.items = {1, kSplintTool, kClimbingGear, 7, kCryptFind, kBone, kAnchor}, .on = kGinaSpot,
         .use = stock(kNoReason)},
        {.items = {2, 3, kCryptKey, kCryptDoorPart, kKnockingTool, kLongBone}, .on = kGinaSpot, .use = stock(kNoUse)},
        {.items = {kSplintStuff}, .on = kGinaSpot, .use = says(15)},
        {.items = {kSplintPart}, .on = kGinaSpot, .use = runs(&Scene7020::tryPartOnGina)},
        {.items = {kSplint}, .on = kGinaSpot, .use = runs(&Scene7020::applySplint)},
        {.items = {kKnockingTool}, .on = kPartSpot, .use = runs(&Scene7020::knockPartDown)},
      },
      .lights = {{100, 100, 100}, {80, 70, 70}, {70, 60, 60}, {80, 70, 70}, {90, 80, 80}},
      .heights = {{.base = 55, .where = {.maxX = 591, .maxY = 522}},  // on the ground
                  {.perY = 1.6980197f, .base = -831.36633f, .where = {.maxX = 591}},
                  {.perY = 0.8877551f, .base = -243.90816f, .where = {.maxX = 1239}},
                  {.perY = 1.7037038f, .base = -806.85187f}},
      .depth = {0, 0, 510, 800, 703},
      .walkArea = {.maxX = 1500},
      .clips = {kArrivalPicture, kArrival, kHearingGina, kGinaClip, kFall, kKnock, kSplintWork, kSplintWorkFront,
                kSplintedGina, kFacingGina},
      .ambience = {.effects = {{.cue = 12, .volume = 230, .channel = 1}}},
    };
  }
  // clang-format on

  void runCustomEntrySequence() override {
    // Coming back from a neighbouring place takes precedence over the arrival scene, which plays
    // only while Gina has not been met.
    if (enteredAs() == Place::kVillageFromSideRoom)
      comeBack(kAtSideRoom, {1432, 584}, kDownLeft, Walk::kStraight);
    else if (enteredAs() == Place::kVillageFromPassage)
      comeBack(kAtPassage, {434, 661}, kDownRight, Walk::kPath);
    else if (!hopi.ginaMet)
      arrive();
  }

  void comeBack(Common::Point from, Common::Point to, Facing facing, Walk walk) {
    hopi.ginaMet = 1;
    // The climbing level is kept in the chapter's state, so it is set to the ground explicitly
    // before the player walks in.
    enterLevel(kGround, from, facing);
    walkTo(to, facing, walk);
  }

  void arrive() {
    // While this stage lasts, only the arrival picture is drawn from drawCustomComposite. Gina and
    // the part stay hidden until meetGina sets kOver.
    _opening = Opening::kArriving;
    setCamera({kArrivalViewLeft, 0});
    play(kArrival).sound(16, 19).at(30, [this] { panCamera({kArrivalViewLeft, 192}, 8, 80); });
    then([this] {
      hold(kArrival, 54);
      say(kMeeting, 0);
    });
    // hearGina queues steps of its own, so the film waits in a separate step behind it. The
    // sequence relies on those inner steps running before the film.
    then([this] { hearGina(); });
    then([this] { playFilm(kMeetingFilm); });
    then([this] { meetGina(); });
  }

  void hearGina() {
    _opening = Opening::kListening;
    say(kMeeting, 1, kGina);
    play(kHearingGina, {{0, 30}}).speech(DuringSpeech::kRuns).at(1, [this] {
      setCamera({kArrivalViewLeft, kLowerViewTop});
    });
    then([this] {
      hold(kHearingGina, 30);
      say(kMeeting, 2);
    });
    then([this] { play(kHearingGina, {{31, 39}}); });
    then([this] {
      hold(kHearingGina, 39);
      talk(kMeeting, {3, 4}, kPlayer);
    });
  }

  void meetGina() {
    // The meeting counts as done only here, after the film, so runCustomEntrySequence does not
    // play the arrival again on later entries.
    hopi.ginaMet = 1;
    _opening = Opening::kOver;
    enterLevel(kGround, kBesideGina, kUpLeft);
    _gina.pose(kGinaTalks);
    talkWithGina(kMeeting, {8, 16}, kGina);
    then([this] {
      // Gina plays backwards from frame 138 to 102 and then rests at 51, the frame from which the
      // last row of kGinaIdle starts.
      _gina.move(kGinaTalks, kGinaTurns, kGinaResumes);
      walkTo(kInVillage, kDown);
    });
    then([this] { say(kMeeting, 17); });
  }

  // The player is held at frame 11 of kFacingGina with moving lips, and turns back to frame 0
  // after the talk. leaveWithGina plays the turn from 0 to 11 beforehand, while meetGina comes
  // straight from the film and needs none.
  void talkWithGina(Cue cue, Lines lines, Speaker first) {
    hold(kFacingGina, kPlayerTalks).lips(kMouths);
    talk(cue, lines, first);
    then([this] { play(kFacingGina, {{kPlayerTalks, 0}}); });
  }

  void climb(Route route) {
    // Each step is queued separately, so a walk can finish before the next level begins. The
    // lambda copies the step because the route and the loop variable are gone by the time it runs.
    for (const RouteStep &step : route) then([this, step] { takeStep(step); });
  }

  void takeStep(const RouteStep &step) {
    // The test asks whether the step names a level, not which one, so a step to the ground is
    // recognised whatever its number. Steps without a level are plain walks on the current one.
    step.level ? enterLevel(*step.level, step.point, step.facing) : walkTo(step.point, step.facing, Walk::kStraight);
  }

  void enterLevel(Level level, Common::Point point, Facing facing) {
    // The level has to change before updateMaps, since applyCustomHotspotState reads it to decide
    // which spots can be clicked.
    _level = level;
    placeActor(point, facing);
    updateMaps();
  }

  void knockPartDown() {
    // The part can be knocked down only from up on the ledges, so from the ground the tool gets
    // just a remark.
    if (_level == kGround) return say(kKnockingDown, 0);
    say(kKnockingDown, 1);
    // The part waits on frame 1 for 54 steps and then falls through frames 2 to 31, which makes 84
    // steps. The knocking takes 92, so the part has landed before the player is finished.
    then([this] { play(kKnock, {{0}, {0, 90}}).over(kFall, {times(54, {1}), {2, 31}}).sound(51, 21); });
    then([this] {
      _part = kPartFallen;
      rebuild();
      say(kKnockingDown, 2);
      returnToGround();
    });
  }

  void returnToGround() {
    climb(kTopToGround);
    // The stage is read when the method is called, not after the climb. knockPartDown therefore
    // sets kPartFallen first, and an ordinary descent ends here, with the part either still in
    // place or already taken.
    if (_part != kPartFallen) return;
    then([this] { walkTo({793, 738}, kDownRight); });
    then([this] { say(kKnockingDown, 3); });
    then([this] {
      take(kSplintPart, _part, kPartTaken);
      say(kKnockingDown, 4);
    });
  }

  // Once the splint exists, using the part on Gina counts as using the splint.
  void tryPartOnGina() { _inventory.contains(kSplint) ? applySplint() : say(18, 0); }

  void applySplint() {
    // Two conditions hold the splint back: the part must be in the inventory, and cryptFilmStarted
    // must be set, which happens when the player goes into the crypt.
    if (!_inventory.contains(kSplintPart)) return say(kSplinting, 0);
    if (!hopi.cryptFilmStarted) return say(kSplinting, 13);
    walkTo({978, 670}, kUp);
    then([this] { say(kSplinting, 1); });
    then([this] {
      // The back clip takes 1 + 33 steps to reach frame 32, and the front clip waits on frame 0
      // for just those 34. Frames 21 to 32 then repeat four times, 48 steps, and Gina speaks from
      // step 52 while the work goes on.
      play(kSplintWork, {{0}, {0, 32}, times(4, {21, 32}), {33, 39}, {39, 42}})
          .over(kSplintWorkFront, {times(34, {0}), {1, 25}, times(10, {25}), times(12, {26}), {27, 33}})
          .sound(22, 26)
          .at(52, [this] { say(kSplinting, 2, kGina); })
          .speech(DuringSpeech::kRuns);
    });
    then([this] {
      // From here on Gina is drawn from kSplintedGina. It has 151 frames like kGinaClip, so the
      // same Figure can drive either.
      hopi.splintApplied = 1;
      _gina.move(kGinaTurns, kGinaTalks, kGinaTalks);
      say(kSplinting, 3);
    });
    then([this] { leaveWithGina(); });
  }

  void leaveWithGina() {
    walkTo(kBesideGina, kUpLeft);
    then([this] { play(kFacingGina, {{0, kPlayerTalks}}); });
    then([this] { talkWithGina(kSplinting, {4, 10}, kPlayer); });
    then([this] { say(kSplinting, 11); });
    then([this] { playFilm(kLeavingFilm); });
    leaveRoom(Place::kFinaleDidirsPlaceForArrival);
  }

  // Bare ground is patched in both before the fall and after the part is taken.
  void applyCustomBackgroundPatches() override { applyPatch(_part == kPartFallen ? kPartOnGround : kBareGround); }
  void applyCustomHotspotState(RoomMap &map) override {
    map.blockZones({9, 10, 11, 12});
    switch (_level) {
    case kGround:
      // The ranges include the ids between their ends, so 5 to 7 and 9 to 17 are off on the
      // ground, leaving the part, Gina and the exits there.
      map.hotspots(kTopRightWayDown, kTopLeftWayDown, kNoHotspot);
      map.hotspots(kFirstDeadEnd, kThirdWayUp, kNoHotspot);
      break;
    case kFirstLedge: map.keepHotspots(kFirstDeadEnd, kFirstWayUp); break;
    case kSecondLedge: map.keepHotspots(kSecondWayUp, kSecondWayDown); break;
    case kThirdLedge: map.keepHotspots(kThirdWayDown, kThirdWayUp); break;
    case kTopLedge:
      // Seen from the top, ids 1 to 3 become the left way down and all from 8 up the right one. Id
      // 4 lies between the ranges, so the part can still be aimed at with the tool.
      map.hotspots(kGinaSpot, kWayToSideRoom, kTopLeftWayDown);
      map.hotspots(kWayUp, UINT8_MAX, kTopRightWayDown);
      break;
    }
    if (_part != kPartInPlace) map.hotspot(kPartSpot, kNoHotspot);
  }
  bool shouldPlayGameplayClickPath() const override { return _level == kGround; }
  int sceneViewportYOffset() const override { return _level == kTopLedge ? 0 : kLowerViewTop; }
  float actorHeight() const override {
    switch (_level) {
    case kFirstLedge: return 50;
    case kSecondLedge: return 25;
    case kThirdLedge: return 57;
    // The height falls steeply with y, to about 175 at the top exit's y of 291 and to zero near
    // 235, so the formula suits only places well below that on the screen.
    case kTopLedge: return 3.137255f * actor().y - 737.84314f;
    default: return std::min<float>(VelmoraActor::kFullHeight, VelmoraRoomScene::actorHeight());
    }
  }
  void setupActorDepth(std::array<int16, 9> &lines) const override {
    switch (_level) {
    // The line follows the player's x within the ledge. Entries not listed become zero, and on the
    // ground the described depths are left as they came.
    case kFirstLedge: lines = {600, 0, int16(actor().x > 199 ? 440 : 434), 800, 703}; break;
    case kSecondLedge: lines = {600, 0, int16(actor().x > 289 ? 317 : 314), 800, 703}; break;
    case kThirdLedge: lines = {800, 0, 314, 0, 703}; break;
    case kTopLedge: lines = {800, 800, 292, 800, 703}; break;
    }
  }
  void advanceCustomGameplayLoop(uint32) override {
    if (_opening == Opening::kOver) _gina.update(now(), _random);
  }
  void drawCustomComposite(DrawTarget surface, bool front) override {
    if (_opening == Opening::kArriving && !front) drawClip(surface, kArrivalPicture, 0);
    if (_opening != Opening::kOver) return;
    if (!front && !playing(kSplintWork))
      drawClip(surface, hopi.splintApplied ? kSplintedGina : kGinaClip, _gina.frame(mouthOf(kGina)));
    // The part is drawn in exactly one of the two passes: in front when the player's y is 500 or
    // less, as at the top exit with 291, and behind otherwise, as beside Gina with 659. While
    // kKnock plays, that clip brings its own fall.
    const bool fallInFront = actor().y <= 500;
    if (front == fallInFront && !playing(kKnock)) drawClip(surface, kFall, _part == kPartInPlace ? 1 : 31);
  }

  enum class Opening : uint8 { kArriving, kListening, kOver };

  uint8 &_level = hopi.climbLevel, &_part = hopi.fallenItemStage;
  Figure _gina{kGinaIdle};
  // It starts as kOver so that visits without the arrival scene show Gina right away.
  Opening _opening = Opening::kOver;
};

}  // namespace

// The list holds the further places that lead into this room, the two that runCustomEntrySequence
// tells apart.
extern const VelmoraRoomEntry kVelmoraRoom7020{
    Scene7020::describe(), &createVelmoraRoom<Scene7020>, {Place::kVillageFromSideRoom, Place::kVillageFromPassage}};

}  // namespace Kestravel::Velmora
