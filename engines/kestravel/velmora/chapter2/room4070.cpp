// Face to face with Zavur. A call cuts the first talk short; later he answers questions, and an offer sends him off.
#include "velmora/chapter2/museum.h"
#include "velmora/inventory/museum_items.h"
#include "velmora/scene/room_scene.h"

namespace Kestravel::Velmora {
namespace {

using namespace MuseumItem;

enum Cue : uint16 { kShowing = 32, kAboutBowl = 33, kAboutOffer = 36, kAsks = 80, kAnswers = 90, kCall = 91 };
// Page numbers follow depth times 10 plus a row's next value. From page 0, kDeeper with next = 1
// gives 11; from there, kDeeper with next left at 0 gives 20, and kBack with next = 1 returns to
// 11.
enum Page : uint8 { kFirstTopic = 10, kPartTopic = 11, kGiftTopic = 12, kLabTopic = 13, kPartFollowUp = 20 };
constexpr Speaker kZavur = kPartner;
constexpr uint16 kCallSound = 15;
constexpr Clip kZavurClip{4, 188}, kHandOver{5, 53}, kZavurLeaving{6, 72};  // chunk, frames
// Each of these is a pose within kZavurClip. The first and last serve as resting poses while
// somebody speaks.
constexpr int kFacingPlayer = 54, kTakingCall = 75, kInCall = 105;          // frames

constexpr Footstep kStepsAway[] = {{10, 512}, {14, 512}, {38, 512}, {44, 412},
                                   {51, 312}, {56, 212}, {62, 112}, {68, 12}};

struct Scene4070 final : VelmoraRoomScene {
  using VelmoraRoomScene::VelmoraRoomScene;

  static VelmoraRoom describe() {
    // There are no hotspots and floor clicks are off, so the entry sequence and its conversations
    // drive the whole visit.
    return {
        .number = 4070,
        .entry = {548, 580},
        .lights = {{100, 100, 100}, {70, 70, 70}},
        .floorClicks = false,
        .clips = {kZavurClip, kHandOver, kZavurLeaving},
        .ambience = {.effects = {{.cue = 57, .volume = 102, .channel = 1}}},
        .texts = 406,
    };
  }

  // The special purposes are tested before the acquaintance, so showing the bowl to an unknown
  // Zavur leaves the first talk for a later visit.
  void runCustomEntrySequence() override {
    face(kUpLeft);
    if (enteredAs() == Place::kZavurForGiving) return makeOffer();
    if (enteredAs() == Place::kZavurForShowing) return showBowl();
    museum.zavurState == kZavurUnknown ? meetZavur() : questionZavur();
  }

  // The state moves on at once, but not yet to kZavurKnown, which keeps the lab topic out of the
  // questions below. The lure handed over here is what Scene4060::lureZavur asks for, and
  // computerHint unlocks one password in the lab.
  void meetZavur() {
    museum.zavurState = kZavurInFirstTalk;
    exchange(kAsks, {0, 3});
    then([this] {
      _inventory.add(kLureForZavur);
      _items.computerHint = 1;
      say(50, 0);
      say(kAsks, 4);
    });
    // Just the first page is used, stripped of answers and effects. Every row ends the talk, so
    // the call cuts in whichever question is chosen.
    Common::Array<DialogueChoice> unanswered;
    for (const DialogueChoice &row : questions())
      if (row.page == 0) unanswered.push_back({.line = row.line, .move = Move::kEnd, .offered = row.offered});
    startConversation(kAsks, kAnswers, std::move(unanswered));
    afterConversation([this] { takeCall(); });
  }

  // While a clip plays it shows Zavur itself; between clips drawCustomComposite draws him in
  // _pose. Each step therefore sets _pose to the frame where the preceding clip stopped, or he
  // would jump.
  void takeCall() {
    play(kZavurClip, {{kFacingPlayer}, {kTakingCall, kInCall}}).showActor().sound(0, kCallSound);
    then([this] {
      _pose = kInCall;
      monologue(kCall, {0, 5}, kZavur);
    });
    then([this] { play(kZavurClip, {{kInCall, kTakingCall}, {kFacingPlayer}}).showActor(); });
    then([this] {
      _pose = kFacingPlayer;
      say(kCall, 6, kZavur);
      say(81, 0);
      // From here the hall treats Zavur as gone to the lab, and being called away once is also
      // what permits the varnish.
      museum.zavurState = kZavurKnown;
      museum.zavurAway = kZavurInLab;
      museum.zavurCalledAway = kCalledInTalk;
    });
    seeZavurOff(38, 0);
  }

  // Nothing here changes zavurAway, so the hall resumes without any staging when the questions
  // end.
  void questionZavur() {
    say(kAsks, 5);
    say(kAnswers, 4, kZavur);
    startConversation(kAsks, kAnswers, questions());
    afterConversation([this] { goBackToHall(); });
  }

  // Small talk fills the first page up to five lines.
  Common::Array<DialogueChoice> questions() {
    // The three flags open the topics about the part, the gift spot and the lab, each closing
    // again once the player has got past it.
    const bool ofPart = _items.findShownToDivor && _inventory.contains(kChamberPart) && !_items.partTreated;
    const bool ofGift = museum.giftSpotSeen && !museum.offerState;
    const bool ofLab = museum.zavurState == kZavurKnown && !museum.labVisited;
    const int topics = ofPart + ofGift + ofLab;
    const Step changeWayBack = [this] {
      choice(kFirstTopic, 16).offered = false;
      choice(kFirstTopic, 22).offered = true;
    };
    // clang-format off
    return {
      {.line = 6, .answer = 5, .once = true, .move = Move::kDeeper},
      {.line = 7, .answer = 6, .once = true, .move = Move::kDeeper, .next = 1, .offered = ofPart,
       .effect = [this] { museum.zavurTopicRaised = 1; }},
      {.line = 8, .answer = 7, .once = true, .move = Move::kDeeper, .next = 2, .offered = ofGift},
      {.line = 9, .answer = 8, .once = true, .offered = topics <= 2},
      {.line = 10, .answer = 9, .once = true, .offered = topics <= 1},
      {.line = 11, .answer = 10, .once = true, .move = Move::kDeeper, .next = 3, .offered = ofLab},
      {.line = 12, .answer = 11, .move = Move::kEnd},
      {.page = kFirstTopic, .line = 13, .answer = 12, .once = true, .effect = changeWayBack},
      {.page = kFirstTopic, .line = 14, .answer = 13, .once = true, .effect = changeWayBack},
      {.page = kFirstTopic, .line = 15, .answer = 14, .once = true, .effect = changeWayBack},
      {.page = kFirstTopic, .line = 16, .answer = 15, .move = Move::kBack},
      {.page = kFirstTopic, .line = 22, .answer = 21, .move = Move::kBack, .offered = false},
      {.page = kPartTopic, .line = 17, .answer = 16, .once = true},
      {.page = kPartTopic, .line = 18, .answer = 17, .once = true, .move = Move::kDeeper},
      {.page = kPartTopic, .line = 19, .answer = 18, .move = Move::kBack},
      {.page = kGiftTopic, .line = 20, .answer = 19, .once = true},
      {.page = kGiftTopic, .line = 21, .answer = 20, .once = true},
      {.page = kGiftTopic, .line = 22, .answer = 21, .move = Move::kBack},
      {.page = kLabTopic, .line = 23, .answer = 22, .once = true},
      {.page = kLabTopic, .line = 24, .answer = 23, .once = true},
      {.page = kPartFollowUp, .line = 25, .answer = 24, .once = true, .move = Move::kBack, .next = 1},
    };
    // clang-format on
  }

  // An empty bowl is merely noted. One with something in it makes coffeeWanted true, and that lets
  // the player take the coffee in the hall.
  void showBowl() {
    say(kShowing, 0);
    if (_items.bowlState == kBowlEmpty) {
      say(kAboutBowl, 0, kZavur);
      museum.bowlShownEarly = 1;
    } else {
      say(kAboutBowl, 1, kZavur);
      say(kShowing, 1);
      say(kAboutBowl, 2, kZavur);
      museum.coffeeWanted = 1;
    }
    goBackToHall();
  }

  void makeOffer() {
    say(kShowing, 0);
    say(kAboutBowl, 3, kZavur);
    then([this] { play(kHandOver, {{19, 33}}); });
    then([this] {
      // Both lists last 31 steps, 1 + 29 + 1 against 10 + 9 + 12, which keeps the two hands in
      // time. Changing one means changing the other.
      play(kZavurClip, {{kFacingPlayer}, {159, 187}, {kFacingPlayer}})
          .under(kHandOver, {times(10, {33}), {34, 42}, times(12, {18})});
    });
    then([this] {
      _inventory.remove(kCoffee);
      say(kAboutBowl, 4, kZavur);
      // The extra lines refer back to the part topic, whose effect sets this flag.
      if (museum.zavurTopicRaised) {
        say(kAboutBowl, 5, kZavur);
        say(kAboutOffer, 1);
        say(kAboutBowl, 6, kZavur);
      }
      say(kAboutBowl, 7, kZavur);
      museum.offerState = kOfferGiven;
      museum.zavurAway = kZavurWithOffer;
    });
    seeZavurOff(kAboutOffer, 2);
  }

  // Shared by the call and the offer, which differ in the player's closing line and in the
  // zavurAway set beforehand.
  void seeZavurOff(uint16 cue, uint8 line) {
    then([this] { play(kZavurLeaving).showActor().footsteps(kStepsAway, 1); });
    then([=, this] {
      // Holding the last frame, 71, keeps the place empty during the line. Without it
      // drawCustomComposite would put Zavur back in his pose.
      hold(kZavurLeaving, kZavurLeaving.frames - 1).showActor();
      say(cue, line);
    });
    goBackToHall();
  }

  // Zavur stands on the lower floor, so the floor must be set along with the point in front of
  // him.
  void goBackToHall() {
    _state.upperFloor = 0;
    leaveRoom(Place::kHallFromZavur, {921, 813}, kUpLeft);
  }

  void drawCustomComposite(DrawTarget surface, bool front) override {
    // These two clips contain Zavur already, and drawing the pose as well would show him twice.
    // The hand-over clip does not stop the pose.
    if (front || playing(kZavurClip) || playing(kZavurLeaving)) return;
    // The mouth position is added to the pose, so the talking frames must follow each resting
    // frame in the clip.
    drawClip(surface, kZavurClip, _pose + mouthOf(kZavur));
  }

  VelmoraSaveState::MuseumItems &_items = _inventory.museum();
  unsigned _pose = kFacingPlayer;
};

}  // namespace

extern const VelmoraRoomEntry kVelmoraRoom4070{
    Scene4070::describe(), &createVelmoraRoom<Scene4070>, {Place::kZavurForGiving, Place::kZavurForShowing}};

}  // namespace Kestravel::Velmora
