// Zive's place. She dances until she is spoken to, and for her gift she takes on the stud in the hangar.
// A second character keeps the grease. When the three tasks are done, all meet here for the rescue plan.
#include <algorithm>

#include "velmora/chapter3/desert_room.h"

namespace Kestravel::Velmora {
namespace {

using namespace DesertItem;

// clang-format off
enum Spot : uint8 {
    kWayToMap = 1, kZiveSpot = 2, kKeeperSpot = 3, kPassage = 4, kGiftSpot = 5, kGreaseSpot = 6, kFavourSpot = 9,
};
enum Name : uint8 { kKnownGreaseName = 10, kKnownSpot7Name = 11 };
enum Cue : uint16 {
    kMeeting = 0, kTakingGift = 6, kAskingForGrease = 8, kKeeperSays = 9, kTryingFavour = 15, kDoingFavour = 16,
    kOffering = 17, kZiveOnGift = 18, kAsks = 20, kAnswers = 21,
};
// clang-format on
enum class Zive : uint8 { kDances, kStands, kInAnimation, kHasGift };
constexpr Speaker kKeeper = kPartner, kZive = kSecondPartner, kNewcomer = kThirdPartner;
constexpr uint16 kGreaseGonePatch = 9, kOfferingSound = 56;
constexpr Clip kGoingIn{5, 22}, kComingOut{6, 26}, kKeeperClip{7, 201}, kSearchClip{10, 28};  // chunk, frames
constexpr Clip kFavourClip{11, 21}, kZiveClip{12, 195}, kOfferingClip{13, 62}, kNewcomerClip{19, 58};
constexpr Clip kZiveWithGift{21, 102};
// The dance is the tail of kZiveClip, 75 frames with both ends counted. Frames below 120 of the
// same clip serve for her mouths and for the ways out of and back into the dance.
constexpr int kFirstDancing = 120, kLastDancing = 194, kTalkingWithGift = 96;  // frames
constexpr int kKeeperIdleFrames = 13, kKeeperTalking = 83, kNewcomerTalking = 45;
// These are frame numbers of kZiveClip, not ticks, and have to lie within 120 to 194 to be met
// while she dances.
constexpr unsigned kDanceSteps[] = {124, 128, 159, 181, 191};
// The index is the mouth number and the value a frame of kZiveClip: mouth 0 is frame 5, mouth 1 is
// frame 0, mouth 6 is frame 11. With twelve entries, a mouth number of 12 or more would read past
// the end.
constexpr unsigned kZivesMouths[] = {5, 0, 1, 2, 3, 4, 11, 6, 7, 8, 9, 10};
constexpr Common::Point kBeforeZive{349, 442}, kBeforeKeeper{878, 477}, kOnKeeper{866, 445}, kAtPassage{679, 448};

// The frame comes from the clock alone, so drawing, sound and stopDance() agree without a shared
// counter. Tick 74 gives frame 194, and tick 75 starts again at 120.
int danceFrame(uint32 tick) { return kFirstDancing + int(tick % (kLastDancing - kFirstDancing + 1)); }

// Two things run side by side here: chains of queued steps for talk and clips, and a drawing
// method that shows whoever is not in a clip just then. _zive, _keeperTalks and _newcomerThere
// pass a character from one to the other, so each chain has to set them before and after its
// clips. The clips end on the frame from which the drawing goes on.
struct Scene5060 final : DesertRoom {
  using DesertRoom::DesertRoom;

  // clang-format off
  static VelmoraRoom describe() {
    return {
      .number = 5060,
      .size = {1380, 600},
      .entry = {954, 506},
      .hotspots = {
        {.id = kWayToMap, .walk = {1479, 599}, .facing = kUp, .lookAt = {1379, 587}, .cursor = kExitDownRight,
         .look = says(1), .use = {kWalkAndFace, leavesTo(Place::kDesertMap)}},
        {.id = kZiveSpot, .walk = kBeforeZive, .facing = kUpLeft, .lookAt = {238, 424}, .cursor = kTalkCursor,
         .look = runs(&Scene5060::lookAtZive), .use = {kWalkAndFace, runs(&Scene5060::talkToZive)}},
        {.id = kKeeperSpot, .walk = kBeforeKeeper, .lookAt = kOnKeeper, .cursor = kTalkCursor,
         .look = runs(&Scene5060::tellOfFavour, 3), .use = runs(&Scene5060::declineToTalk)},
        {.id = kPassage, .walk = kAtPassage, .facing = kUpRight, .lookAt = {710, 431}, .cursor = kExitUpRight,
         .look = runs(&Scene5060::lookAtPassage), .use = {kWalkAndFace, runs(&Scene5060::goIn)}},
        {.id = kGiftSpot, .walk = {376, 445}, .facing = kUpRight, .lookAt = {413, 417},
         .look = {kWalkAndFace, says(5)}, .use = {kWalkAndFace, runs(&Scene5060::searchForGift)}},
        {.id = kGreaseSpot, .walk = kBeforeKeeper, .facing = kUp, .lookAt = {840, 466},
         .look = {kWalkAndFace, runs(&Scene5060::lookAtGrease)}, .use = {kWalkAndFace, runs(&Scene5060::askForGrease)}},
        {.id = 7, .walk = {383, 446}, .facing = kDownLeft, .lookAt = {298, 476},
         .look = runs(&Scene5060::lookAtScenery), .use = says(11)},
        {.id = 8, .walk = kBeforeZive, .facing = kDownLeft, .lookAt = {149, 466},
         .look = says(12), .use = says(13)},
        {.id = kFavourSpot, .walk = kBeforeKeeper, .facing = kUp, .lookAt = kOnKeeper,
         .look = runs(&Scene5060::tellOfFavour, 14), .use = runs(&Scene5060::tryFavour)},
      },
      .itemUses = {
        {.items = {kGiftForZive}, .on = kZiveSpot, .use = runs(&Scene5060::offerGift)},
        {.items = {kFavourTool}, .on = kFavourSpot, .use = {kWalkAndFace, runs(&Scene5060::doFavour)}},
      },
      .lights = {{100, 100, 100}, {100, 95, 90}},
      .heights = {{.perY = 0.10799136f, .base = 207.21382f}},
      .foregrounds = {{.chunk = 8, .where = {.maxX = 669}}},
      .loops = {{15, 543}, {16, 411}, {17, 791}, {18, 769}},
      .clips = {kGoingIn, kComingOut, kKeeperClip, kSearchClip, kFavourClip, kZiveClip, kOfferingClip, kNewcomerClip,
                kZiveWithGift},
      .ambience = {.mode = Ambience::kLoop, .cue = 21},
    };
  }
  // clang-format on

  void runCustomEntrySequence() override {
    // The meeting takes the place of the whole normal entry, so the visit below is not run for it.
    if (enteredAs() == Place::kZivesPlaceForTasksDone) return meetForPlan();
    if (enteredAs() == Place::kZivesPlaceFromDoor) comeOut();
    // As a queued step, the visit comes after the clip and the placing that comeOut() may have put
    // first.
    then([this] { visit(Site::kZivesPlace, 2); });
  }

  void lookAtPassage() { say(4, visited(Site::kDoorRoom)); }

  void goIn() {
    play(kGoingIn).footsteps({8, 15, 21}, 4, actor().x, 179);
    leaveRoom(Place::kDoorRoom);
  }

  void comeOut() {
    placeActor(kAtPassage, kDownRight);
    play(kComingOut, {{9, 25}})
        .footstepsAtFrames({14}, 4, kAtPassage.x, 179)
        .footstepsAtFrames({21, 25}, 2, kAtPassage.x, 179);
  }

  void lookAtScenery() { look(10, desert.zivesSpot7Seen); }

  void searchForGift() {
    // The search goes from 0 to 27 and then twice more from 14 to 27. The way back from 14 to 0 is
    // added only when there is nothing left to find. Otherwise takeGift() plays it, after the gift
    // has been picked up.
    FrameList search{{0}, {0, 27}, times(2, {14, 27})};
    if (desert.giftTaken) search.add({14, 0});
    say(kTakingGift, desert.giftTaken ? 2 : 0);
    then([=, this] { play(kSearchClip, search); });
    then([this] { desert.giftTaken ? say(kTakingGift, 3) : takeGift(); });
  }

  void takeGift() {
    take(kGiftForZive, desert.giftTaken);
    // Frame 14 is held while he speaks, and the clip below starts from that same frame, so the
    // pose does not jump.
    hold(kSearchClip, 14);
    say(kTakingGift, 1);
    then([this] { play(kSearchClip, {{14, 0}}); });
  }

  void declineToTalk() { tellViewer(19, random(2)); }

  void tellOfFavour(uint16 cue) { say(cue, desert.favourDone); }

  void tryFavour() { say(kTryingFavour, !_inventory.contains(kFavourTool) ? 0 : desert.favourDone ? 2 : 1); }

  void doFavour() {
    if (_items.favourToolState == kFavourToolAsFound) return say(kDoingFavour, 0);
    // A used tool gets the same line that tryFavour() has for a favour already done. What is left
    // after both tests is the tool made ready.
    if (_items.favourToolState == kFavourToolUsed) return say(kTryingFavour, 2);
    say(kDoingFavour, 1);
    then([this] { play(kFavourClip); });
    then([this] {
      desert.favourDone = 1;
      _items.favourToolState = kFavourToolUsed;
      say(kDoingFavour, 2);
    });
  }

  void lookAtGrease() { _grease == kUntouched ? look(7, _grease) : describeItem(kGrease); }

  // If he asks before the grease has been touched or looked at, the description comes first, as
  // though he had looked.
  void askForGrease() {
    if (_grease == kUntouched) lookAtGrease();
    say(kAskingForGrease, 0);
    // The last stretch ends on frame 83, which is kKeeperTalking. From there drawCustomComposite()
    // adds the mouth number, so the change from clip to speech is smooth.
    then([this] { play(kKeeperClip, {{13, 77}, {101, 160}, {77, 83}}).showActor(); });
    then([this] {
      // The flag must be set before the keeper speaks, or the idle frames would be drawn under the
      // speech. favourDone then picks the answer, and only a done favour leads on to getGrease().
      _keeperTalks = true;
      say(kKeeperSays, desert.favourDone, kKeeper);
      if (desert.favourDone) getGrease();
    });
    then([this] {
      _keeperTalks = false;
      play(kKeeperClip, {{95, 101}, {161, 200}}).showActor();
    });
  }

  void getGrease() {
    say(kAskingForGrease, 1);
    then([this] {
      // kTaken is what removes the grease from the picture and its hotspot from the map.
      take(kGrease, _grease, kTaken);
      say(kAskingForGrease, 2);
    });
  }

  void lookAtZive() { say(2, random(1) * (desert.ziveWonOver ? 2 : 1)); }

  void talkToZive() {
    if (desert.studState == kStudGone) return say(kAsks, 12);
    say(kAsks, 0);
    // Her round is ended before she stands, and kStands is set only in the next step. Set earlier,
    // it would draw her standing on top of the clip.
    then([this] { stopDance().showActor(); });
    then([this] {
      _zive = Zive::kStands;
      // This way ends in another room, so it returns before danceOn(). The other talks go back to
      // the dance.
      if (desert.ziveWonOver) return askForAnotherTry();
      tellNews();
      danceOn();
    });
  }

  void tellNews() {
    // The tried trick outranks the visit to the hangar, so once it is set tellOfHangar() is no
    // longer reached.
    if (desert.studTrickTried) return tellOfStud();
    visited(Site::kHangar) ? tellOfHangar() : makeSmallTalk();
  }

  // She ends the round from the frame that she is showing, whose step has been heard.
  Playback &stopDance() {
    // This state stops both the drawing of the dance and its sounds in the game loop. Otherwise
    // she would be seen twice and her steps heard twice.
    _zive = Zive::kInAnimation;
    const int shown = danceFrame(now() / kClipFrameTime);
    Playback &stopping = play(kZiveClip, {{shown, kLastDancing}, {86, 94}, {94, 119}});
    // The remaining steps are tied to places in the playback, counted from the frame shown. If
    // that is 150, frame 159 sounds at place 9. Starting one later keeps the step of the shown
    // frame from sounding again.
    for (int frame = shown + 1; frame <= kLastDancing; ++frame)
      stopping.at(frame - shown, [=, this] { soundDance(frame); });
    return stopping;
  }

  void danceOn() {
    then([this] {
      _zive = Zive::kInAnimation;
      play(kZiveClip, {{95, 119}, {12, 84}}).showActor();
    });
    // From here on the clock decides the frame again, so the dance resumes wherever danceFrame()
    // stands, not necessarily at frame 120.
    then([this] { _zive = Zive::kDances; });
  }

  void hearAndReply(uint8 hers, uint8 his) {
    say(kAnswers, hers, kZive);
    say(kAsks, his);
  }

  void makeSmallTalk() {
    say(kAsks, 1);
    hearAndReply(0, 2);
    say(kAnswers, 1, kZive);
  }

  void tellOfHangar() {
    say(kAsks, 3);
    hearAndReply(2, 4);
    hearAndReply(3, 5);
    desert.ziveHangarTalk = 1;
  }

  void tellOfStud() {
    // This is worked out before ziveStudTalk is set below. If neither talk has been held, the
    // exchange 8 and 13 is added and her last answer is 9. In other cases that exchange is left
    // out and the last answer is 5.
    const bool news = !desert.ziveHangarTalk && !desert.ziveStudTalk;
    say(kAsks, 6);
    hearAndReply(4, 7);
    if (news) hearAndReply(8, 13);
    hearAndReply(news ? 9 : 5, 8);
    desert.ziveStudTalk = 1;
  }

  void askForAnotherTry() {
    say(kAsks, 9);
    hearAndReply(6, 10);
    hearAndReply(7, 11);
    leaveRoom(Place::kHangarFromDance);
  }

  // Two conditions come first: the stud trick must have been tried, and the gift must be complete.
  // Only then does the chain start, and the gift stays in the inventory until she has it in hand.
  void offerGift() {
    if (!desert.studTrickTried) return say(kOffering, 7);
    if (_items.giftStage < kGiftComplete) return say(kOffering, 8);
    putItemAway();
    walkTo({490, 457}, kUpLeft);
    then([this] { say(kOffering, 0); });
    then([this] {
      // While she ends her round, he goes through frames 28 to 41 six times. The next step repeats
      // the same frames during her speech, and the sound begun here is stopped in handOverGift().
      stopDance().over(kOfferingClip, {{0}, {0, 27}, times(6, {28, 41})}).at(28, [this] {
        _audio.playEffect(kOfferingSound, 217, 1, true);
      });
    });
    then([this] {
      _zive = Zive::kStands;
      play(kOfferingClip, {{28, 41}}).speech(DuringSpeech::kLoops);
      say(kZiveOnGift, 5, kZive);
    });
    then([this] { handOverGift(); });
    then([this] { winZiveOver(); });
  }

  void handOverGift() {
    _audio.stopEffect();
    _zive = Zive::kInAnimation;
    // Both parts last 20 frames: his run from 42 to 61, hers 0 to 3, then frame 4 fifteen times,
    // then 5. Her clip therefore goes on at 6 in the next step without a gap. Changing one length
    // means changing the other.
    play(kOfferingClip, {{42, 61}}).over(kZiveWithGift, {{0, 3}, times(15, {4}), {5}});
    then([this] {
      play(kZiveWithGift, {{6, kTalkingWithGift}})
          .showActor()
          .footsteps({6, 11, 51}, 1, kUnpanned, 153)
          .footsteps({57}, 1, kUnpanned, 255);
    });
    // The clip before this ended on kTalkingWithGift, the base of her mouth frames in kHasGift, so
    // the drawing takes over on the same picture.
    then([this] {
      _zive = Zive::kHasGift;
      _inventory.remove(kGiftForZive);
      walkTo(kBeforeZive, kUpLeft);
    });
  }

  void winZiveOver() {
    say(kZiveOnGift, 6, kZive);
    for (uint8 line = 1; line <= 5; ++line) {
      say(kOffering, line);
      say(kZiveOnGift, line - 1, kZive);
    }
    say(kOffering, 6);
    desert.ziveWonOver = 1;
    leaveRoom(Place::kHangarFromDance);
  }

  void meetForPlan() {
    // Both are drawn as speakers from the start and stay so until the room is left, as no clip of
    // theirs is played here.
    _zive = Zive::kStands;
    _keeperTalks = true;
    placeActor({870, 525}, kUpLeft);
    setCamera({132, 0});
    uint8 line = 2;
    for (const Speaker who : {kPlayer, kKeeper, kPlayer, kZive, kPlayer, kZive, kKeeper, kNewcomer})
      say(kMeeting, line++, who);
    then([this] {
      play(kNewcomerClip, {{0}, {0, kNewcomerTalking}})
          .showActor()
          .footsteps({3, 12, 17, 25, 29}, 4, kUnpanned, 153)
          .footsteps({39}, 4, kUnpanned);
    });
    then([this] {
      // The clip has ended on frame 45, which is kNewcomerTalking. Set before the clip, the flag
      // would draw the newcomer a second time.
      _newcomerThere = true;
      talk(kMeeting, {10, 11}, kNewcomer);
    });
    leaveRoom(Place::kRescuePlan);
  }

  void soundDance(unsigned frame) {
    if (std::ranges::count(kDanceSteps, frame)) playFootstep(2, 160, 153);
  }

  void advanceCustomGameplayLoop(uint32 ms) override {
    if (_zive != Zive::kDances) return;
    // This goes through the ticks passed since the last call, so a slow call skips no step and a
    // quick one repeats none. If a frame took 100 ms, a call at 1050 after 250 ms would cover
    // ticks 9 and 10.
    for (uint32 tick = (now() - ms) / kClipFrameTime + 1; tick <= now() / kClipFrameTime; ++tick)
      soundDance(danceFrame(tick));
  }

  void applyCustomBackgroundPatches() override {
    if (_grease == kTaken) applyPatch(kGreaseGonePatch);
  }
  void applyCustomHotspotState(RoomMap &map) override {
    if (_grease == kTaken) map.hotspot(kGreaseSpot, kNoHotspot);
  }
  void customizeHotspot(HotspotView &spot, uint8) const override {
    if (spot.id == kGreaseSpot && _grease != kUntouched) spot.name = kKnownGreaseName;
    if (spot.id == 7 && desert.zivesSpot7Seen) spot.name = kKnownSpot7Name;
  }
  void drawCustomComposite(DrawTarget surface, bool front) override {
    if (front) return;
    const uint32 tick = now() / kClipFrameTime;
    if (_newcomerThere) drawClip(surface, kNewcomerClip, kNewcomerTalking + mouthOf(kNewcomer));
    // While the keeper's clip plays, the playback shows the keeper. Otherwise it is a talking
    // frame, or one of the idle frames 0 to 12 by the clock.
    if (!playing(kKeeperClip))
      drawClip(surface, kKeeperClip, _keeperTalks ? kKeeperTalking + mouthOf(kKeeper) : tick % kKeeperIdleFrames);
    switch (_zive) {
    case Zive::kDances: drawClip(surface, kZiveClip, danceFrame(tick)); break;
    case Zive::kStands: drawClip(surface, kZiveClip, kZivesMouths[mouthOf(kZive)]); break;
    // The remainder keeps the mouth number within the kMouths frames that start at 96. In kStands
    // the table does that work instead.
    case Zive::kHasGift: drawClip(surface, kZiveWithGift, kTalkingWithGift + mouthOf(kZive) % kMouths); break;
    case Zive::kInAnimation: break;
    }
  }

  // This is a reference into the desert state, not a copy, so a change made through it outlasts
  // the scene.
  uint8 &_grease = desert.greaseSourceState;
  Zive _zive = Zive::kDances;
  bool _keeperTalks = false, _newcomerThere = false;
};

}  // namespace

// The list names the two entries that runCustomEntrySequence() tells apart, and has to be kept in
// step with it.
extern const VelmoraRoomEntry kVelmoraRoom5060{
    Scene5060::describe(), &createVelmoraRoom<Scene5060>, {Place::kZivesPlaceFromDoor, Place::kZivesPlaceForTasksDone}};

}  // namespace Kestravel::Velmora
