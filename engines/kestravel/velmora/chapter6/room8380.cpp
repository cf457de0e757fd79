// Sushi's office. She looks into what the player brings, lends him a recorder, and makes the call that ends the story.
#include "velmora/chapter6/finale_story.h"
#include "velmora/chapter6/phone_call.h"
#include "velmora/inventory/finale_items.h"

namespace Kestravel::Velmora {
namespace {

using namespace FinaleItem;

enum Spot : uint8 { kWayDown = 1, kWayUpstairs = 2, kSushiSpot = 3 };
enum Cue : uint16 { kGreeting = 0, kOfFind = 40, kOfBelonging = 60, kAsks = 80, kOfSeance = 81, kOfGangsters = 82 };
constexpr uint16 kAnswers = 90;
enum Patch : uint16 { kEmptyDesk = 26, kDeskWithBelonging = 27, kDeskWithFind = 28, kDeskWithRecorder = 29 };
constexpr uint8 kBothRecorded = kGinaRecorded | kGangstersRecorded;
constexpr Clip kSushiClip{4, 173}, kReachingDesk{8, 26}, kScreen{25, 953};  // chunk, frames
// clang-format off
constexpr Clip kLoops[] = {
    {9, 48}, {10, 48}, {11, 6}, {12, 4}, {13, 11}, {14, 48}, {15, 11}, {16, 11}, {17, 11}, {18, 4}, {19, 4}, {20, 4},
    {21, 6}, {22, 6}, {23, 6}, {24, 6}, {5, 97},
};
// clang-format on
constexpr Common::Point kAtStairs{866, 268}, kBeforeSushi{520, 410}, kAtDesk{553, 363};

// Each Talk script expects Sushi to be facing the player and ends by sending her back to the
// computer. whenSushiTurns() provides the first, letSushiWork() or returnToComputer() the second.
// Entry places and hotspots choose the script and how he gets to her: on foot, or standing there
// already.
struct Scene8380 final : VelmoraRoomScene {
  using VelmoraRoomScene::VelmoraRoomScene;

  // clang-format off
  static VelmoraRoom describe() {
    VelmoraRoom room{
      .number = 8380,
      .entry = kAtStairs,
      .hotspots = {
        {.id = kWayDown, .walk = kAtStairs, .lookAt = {798, 250}, .cursor = kExitDownLeft,
         .look = says(1), .use = {kWalk, leavesTo(Place::kFinaleHotelFromOffice)}},
        {.id = kWayUpstairs, .walk = {1023, 318}, .facing = kUp, .lookAt = {1123, 300}, .cursor = kExitDownRight,
         .look = says(2), .use = {kWalkAndFace, leavesTo(Place::kFinaleHotelUpstairsFromOffice)}},
        {.id = kSushiSpot, .walk = kBeforeSushi, .facing = kUpLeft, .lookAt = {442, 338}, .cursor = kTalkCursor,
         .look = saysOneOf(3, {0, 1}), .use = toSushi(&Scene8380::addressSushi)},
        {.id = 4, .walk = kAtDesk, .lookAt = {616, 346}, .look = says(4), .use = says(5)},
        {.id = 5,  .lookAt = {641, 214}, .look = says(16),              .use = says(18)},
        {.id = 6,  .lookAt = {46, 258},  .look = saysOneOf(8, {0, 1}),  .use = says(9)},
        {.id = 7,  .lookAt = {194, 247}, .look = saysOneOf(10, {0, 1}), .use = says(11)},
        {.id = 8,  .lookAt = {760, 393}, .look = saysOneOf(12, {0, 1}), .use = says(13)},
        {.id = 9,  .lookAt = {508, 200}, .look = says(14),              .use = says(15)},
        {.id = 10, .lookAt = {398, 321}, .look = saysOneOf(6, {0, 1}),  .use = says(7)},
        {.id = 11, .lookAt = {305, 220}, .look = says(17),              .use = says(18)},
        {.id = 12, .lookAt = {929, 385}, .look = saysOneOf(19, {0, 2}), .use = says(20)},
      },
      .itemUses = {
        {.items = {kGangstersBelonging}, .on = kSushiSpot, .use = toSushi(&Scene8380::handOverBelonging)},
        {.items = {kTrailerFind}, .on = kSushiSpot, .use = toSushi(&Scene8380::handOverFind)},
        {.items = {kRecorder}, .on = kSushiSpot, .use = toSushi(&Scene8380::offerRecordings)},
        {.items = {kPipeFilling}, .on = 7, .use = stock(kNoReason)},
        {.items = {kPipeFilling}, .on = 8, .use = stock(kNoReason)},
      },
      .lights = {{100, 100, 100}, {60, 60, 60}, {40, 40, 40}},
      .heights = {{.perY = 1.47651f / 2, .base = (230 - 311.275f) / 2, .perX = 0.0195503f / 2}},
      .walkArea = {.minX = 403, .maxX = 929},
      .actor = ActorKind::kFirst,
      .clips = {kSushiClip, kReachingDesk, kScreen},
      .ambience = {.mode = Ambience::kLoop, .cue = 21, .volume = 255, .restart = true},
    };
    // The same table is walked in drawCustomComposite(), so a loop added to it is both registered
    // and drawn.
    room.clips.insert(room.clips.end(), std::begin(kLoops), std::end(kLoops));
    return room;
  }
  // clang-format on

  using Talk = void (Scene8380::*)();
  static Action toSushi(Talk script) { return {kWalkAndFace, runs(&Scene8380::whenSushiTurns, script)}; }

  void runCustomEntrySequence() override {
    switch (enteredAs()) {
    case Place::kOfficeFromUpstairs: return placeActor({975, 291}, kDownLeft);
    case Place::kOfficeForRecorder:
      // Set before rebuild(), since desk() reads it to show the recorder. fetchRecorder() clears
      // it.
      _recorderReady = true;
      rebuild();
      return standBeforeSushi(&Scene8380::fetchRecorder);
    case Place::kOfficeForPhoneCall: return standBeforeSushi(&Scene8380::listenToCall);
    case Place::kOfficeForFindings:
      // Changed before she speaks: this ends the hotel's kFindingsReady case, and addressSushi()
      // looks for the new value later.
      finale.deskItemState = kFindingsTold;
      return walkUpToSushi(&Scene8380::hearFindings);
    case Place::kOfficeFromCar: return standBeforeSushi(&Scene8380::tellOfCar);
    default: return comeUpStairs();
    }
  }

  // The greeting comes first, then the seance, one talk per arrival. If both are open, the seance
  // waits until he comes up the stairs again.
  void comeUpStairs() {
    if (!finale.sushiDeskGreeted) return walkUpToSushi(&Scene8380::greetSushi);
    if (finale.seanceSeen && !finale.sushiSeanceTalk) return walkUpToSushi(&Scene8380::tellOfSeance);
    placeActor(kAtStairs, kDownRight);
    walkTo({877, 271}, kDownRight, Walk::kLoaded);
  }

  void walkUpToSushi(Talk script) {
    placeActor(kAtStairs, kDownRight);
    walkTo(kBeforeSushi, kUpLeft, Walk::kLoaded);
    whenSushiTurns(script);
  }

  void standBeforeSushi(Talk script) {
    placeActor(kBeforeSushi, kUpLeft);
    whenSushiTurns(script);
  }

  void greetSushi() {
    talk(kGreeting, {0, 6}, kPlayer);
    talk(kGreeting, {7, 9}, kPlayer);
    finale.sushiDeskGreeted = 1;
    letSushiWork();
  }

  void tellOfSeance() {
    exchange(kOfSeance, {0, 8});
    finale.sushiSeanceTalk = 1;
    letSushiWork();
  }

  // The warning has first call and keeps coming back while seanceStage stays below
  // kDidirConvinced, even with the recorder in hand. After that, the recorder decides between the
  // recordings and the open questions.
  void addressSushi() {
    if (finale.deskItemState == kFindingsTold && finale.seanceStage < kDidirConvinced) return hearWarning();
    _inventory.contains(kRecorder) ? offerRecordings() : questionSushi();
  }

  void questionSushi() {
    constexpr uint8 kIdeas = 10, kBetterIdeas = 20, kPlan = 21, kBackToIdeas = 30;
    const bool toDiscuss = finale.item13WithSushi && !finale.item13Discussed;
    const bool tooSoon = finale.item13WithSushi == kJustHandedOver;
    const auto idea = [](uint8 page, int line, Move move) -> DialogueChoice {
      return {.page = page, .line = line, .answer = line, .move = move};
    };
    exchange(kAsks, 0);
    // clang-format off
    startConversation(kAsks, kAnswers, {
      {.line = 1, .answer = 1, .once = true, .offered = !finale.sushiTopicTaken,
       .effect = [this] { discuss({6, 10}, finale.sushiTopicTaken); }},
      {.line = 2, .answer = 2, .once = true, .offered = finale.sushiTopicTaken != 0},
      {.line = 3, .answer = 3, .once = true},
      {.line = 4, .answer = 29, .once = true, .offered = toDiscuss && tooSoon},
      {.line = 4, .answer = 4, .once = true, .move = Move::kDeeper, .offered = toDiscuss && !tooSoon,
       .effect = [this] {
         discuss({11, 12}, finale.item13Discussed);
         // item13Discussed was still 0 when the list was built, so the way back to the ideas has
         // to be switched on here. Otherwise it would be missing until the next conversation.
         choice(0, kBackToIdeas).offered = true;
       }},
      {.line = 27, .answer = 27, .once = true,
       .offered = !finale.sushiLateTopicDone && finale.trailerLead == kLeadFollowed,
       .effect = [this] { discuss({28, 28}, finale.sushiLateTopicDone); }},
      {.line = 29, .answer = 29, .once = true, .offered = finale.deskItemState == kFindOnDesk},
      {.line = kBackToIdeas, .answer = 30, .move = Move::kDeeper,
       .offered = finale.item13Discussed && !finale.recorderReceived},
      {.line = 5, .answer = 5, .move = Move::kEnd},

      idea(kIdeas, 13, Move::kBack), idea(kIdeas, 14, Move::kBack), idea(kIdeas, 15, Move::kBack),
      idea(kIdeas, 16, Move::kBack), idea(kIdeas, 17, Move::kDeeper), idea(kIdeas, 18, Move::kBack),

      idea(kBetterIdeas, 19, Move::kBackTwo), idea(kBetterIdeas, 20, Move::kBackTwo),
      {.page = kBetterIdeas, .line = 21, .answer = 21, .once = true, .effect = [this] { openPage(kPlan); }},
      idea(kBetterIdeas, 22, Move::kBackTwo), idea(kBetterIdeas, 23, Move::kBackTwo),
      idea(kBetterIdeas, 24, Move::kBackTwo),

      {.page = kPlan, .line = 25, .answer = 25, .once = true, .move = Move::kEnd, .effect = [this] { agreeOnPlan(); }},
    });
    // clang-format on
    afterConversation([this] { _sushi.returnToComputer(); });
  }

  void discuss(Lines lines, uint8 &discussed) {
    exchange(kAsks, lines);
    discussed = 1;
  }

  void handOverFind() {
    exchange(kOfFind, 0);
    if (!finale.sushiLateTopicDone) discuss({27, 27}, finale.sushiLateTopicDone);
    exchange(kOfFind, {1, 2});
    putOnDesk(kTrailerFind, finale.deskItemState, kFindOnDesk);
  }

  void hearFindings() {
    exchange(kOfFind, {3, 13});
    letSushiWork();
  }

  void hearWarning() {
    if (finale.habitState < kTaken) {
      exchange(kOfGangsters, {0, 1});
    } else if (std::exchange(finale.sushiWarningHeard, 1)) {
      exchange(kOfGangsters, {8, 10});
      say(kOfGangsters, 11);
    } else {
      exchange(kOfGangsters, 0);
      exchange(kOfGangsters, {2, 7});
    }
    letSushiWork();
  }

  void tellOfCar() {
    exchange(kOfGangsters, {12, 18});
    letSushiWork();
  }

  void handOverBelonging() {
    exchange(kOfBelonging, {0, 2});
    putOnDesk(kGangstersBelonging, finale.item13WithSushi, kJustHandedOver);
  }

  void agreeOnPlan() {
    exchange(kAsks, 26);
    finale.deskReturnPending = 1;
    afterConversation([this] { leaveForStreet(kBeforeSushi); });
  }

  void fetchRecorder() {
    exchange(kAsks, {31, 37});
    reachToDesk();
    then([this] {
      // Cleared as he takes it, or desk() would go on showing the recorder.
      _recorderReady = false;
      take(kRecorder, finale.recorderReceived);
      say(kAsks, 38);
    });
  }

  void offerRecordings() {
    exchange(PhoneCall::kTalk, 0);
    if (finale.recordings != kBothRecorded) {
      exchange(PhoneCall::kTalk, 1);
      say(PhoneCall::kTalk, 2);
      return letSushiWork();
    }
    exchange(PhoneCall::kTalk, {3, 4});
    putOnDesk(kRecorder, finale.recorderOnDesk, kErrandBegun);
    then([this] { leaveForStreet({564, 415}); });
  }

  void listenToCall() {
    _call.listen();
    then([this] {
      finale.finalMeetingCalled = kErrandBegun;
      _sushi.returnToComputer();
      leaveRoom(Place::kFinaleMainStreetFromHotel);
    });
  }

  // The item leaves the inventory, the state changes and the desk is redrawn in one step after the
  // reaching clip, so the item doesn't show in both places. state is written after this method has
  // returned, so callers must pass a field that lasts and not a local.
  void putOnDesk(uint8 item, uint8 &state, uint8 value) {
    reachToDesk();
    then([this, item, &state, value] {
      _inventory.remove(item);
      state = value;
      rebuild();
    });
  }

  void reachToDesk() {
    letSushiWork();
    then([this] { walkTo(kAtDesk, kUp, Walk::kLoaded); });
    then([this] { play(kReachingDesk); });
  }

  void leaveForStreet(Common::Point from) {
    walkTo(from, kUpLeft, Walk::kLoaded);
    leaveRoom(Place::kFinaleMainStreetFromHotel);
  }

  // The script starts from a then() behind waitFor(), so its lines don't begin while she is still
  // turning.
  void whenSushiTurns(Talk script) {
    _sushi.turnToPlayer();
    waitFor(_sushi);
    then([this, script] { (this->*script)(); });
  }

  void letSushiWork() {
    then([this] { _sushi.returnToComputer(); });
  }

  // The recorder hides the find, and the find hides the belonging, as one patch is applied at a
  // time. kEmptyDesk is a patch too, so something replaces the old picture when an object goes.
  Patch desk() const {
    if (_recorderReady || finale.recorderOnDesk == kErrandBegun) return kDeskWithRecorder;
    if (finale.deskItemState == kFindOnDesk) return kDeskWithFind;
    return finale.item13WithSushi == kJustHandedOver ? kDeskWithBelonging : kEmptyDesk;
  }

  void applyCustomBackgroundPatches() override { applyPatch(desk()); }
  void applyCustomHotspotState(RoomMap &map) override { map.blockZones({6}); }
  void advanceCustomGameplayLoop(uint32) override {
    _sushi.update(now());
    _call.update();
  }
  void drawCustomComposite(DrawTarget surface, bool front) override {
    if (front) return drawFront(surface);
    drawClip(surface, kScreen, _sushi.screenFrame(now()));
    for (const Clip &loop : kLoops) drawLoop(surface, loop);
    drawClip(surface, kSushiClip, _sushi.frame(mouthOf(kSushi)));
  }
  void drawFront(DrawTarget surface) const {
    // The farther back he stands, the more foreground covers him: both pieces at the stairs (y
    // 268), piece 7 alone at the desk (y 363), neither in front of Sushi (y 410).
    if (actor().y <= 282) drawForeground(surface, 6);
    if (actor().y <= 375) drawForeground(surface, 7);
    _call.draw(surface);
  }

  SushiAtDesk _sushi{_random, _audio};
  // Declared after _sushi, because members are built in this order and the call is handed _sushi.
  PhoneCall _call{*this, _sushi};
  bool _recorderReady = false;
};

}  // namespace

// These are the cases of runCustomEntrySequence(). A plain arrival falls through to comeUpStairs()
// and isn't listed.
extern const VelmoraRoomEntry kVelmoraRoom8380{
    Scene8380::describe(),
    &createVelmoraRoom<Scene8380>,
    {Place::kOfficeFromUpstairs, Place::kOfficeForRecorder, Place::kOfficeForPhoneCall, Place::kOfficeForFindings,
     Place::kOfficeFromCar}};

}  // namespace Kestravel::Velmora
