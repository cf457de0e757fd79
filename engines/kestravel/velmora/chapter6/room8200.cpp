// The room before the jail in the finale. Once the gangsters are in town, the player meets and records them here.
#include "velmora/chapter4/back_door_room.h"
#include "velmora/chapter4/town_story.h"
#include "velmora/chapter6/finale_story.h"
#include "velmora/chapter6/gangsters.h"
#include "velmora/inventory/finale_items.h"

namespace Kestravel::Velmora {
namespace {

using namespace FinaleItem;

constexpr uint8 kBelongingSpot = 3, kAroundBelonging = 4, kUnderBelonging = 6, kGangstersSpot = 8;
enum Cue : uint16 { kMeeting = 0, kLocked = 3, kTakingBelonging = 21, kRecording = 24 };
enum Patch : uint16 { kBelongingThere = 10, kBelongingGone = 11 };
constexpr Clip kRecordingClip{7, 50};  // chunk, frames
constexpr Common::Point kAwayFromDoor{901, 538};

// The index is the gangster's number throughout, so speaker, cue and clip must stay in the order
// the Gangsters class uses.
constexpr struct {
  Speaker speaker;
  uint16 cue;
  Clip clip;
} kCast[Gangsters::kCount] = {{kPartner, 15, {8, 125}}, {kSecondPartner, 16, {9, 125}}};

// Without the gangsters this is a passage to the jail; with them the door is shut and they stand
// before it. The first arrival from the street starts the meeting, and the recorder used on them
// starts the recording. Both scripts command _gangsters and then wait, while the game loop moves
// them on.
struct Scene8200 final : BackDoorRoom {
  using BackDoorRoom::BackDoorRoom;

  // clang-format off
  static VelmoraRoom describe() {
    VelmoraRoom room = describePlace(8200, {
      .fromJail = Place::kFinaleBackDoorRoomFromJail,
      .toStreet = leavesTo(Place::kFinaleMainStreetFromBackDoor),
      .lookAtDoor = runs(&Scene8200::lookAtDoor),
      .useDoor = runs(&Scene8200::tryDoor),
    });
    // The spots are added behind those from describePlace, which therefore stay in force.
    room.hotspots.insert(room.hotspots.end(), {
      {.id = kBelongingSpot, .walk = {1020, 483}, .facing = kUp, .lookAt = {1020, 480},
       .look = runs(&Scene8200::lookAtBelonging), .use = {kWalkAndFace, runs(&Scene8200::takeBelonging)}},
      {.id = kGangstersSpot, .walk = kAtDoor, .lookAt = {271, 444}, .cursor = kTalkCursor, .preferLook = true,
       .look = says(22), .use = says(23)},
    });
    room.itemUses = {{.items = {kRecorder}, .on = kGangstersSpot, .use = runs(&Scene8200::recordGangsters)}};
    room.clips.insert(room.clips.end(), {kRecordingClip, kCast[0].clip, kCast[1].clip});
    room.ambience = {.mode = Ambience::kAgain, .cue = kJailMusic, .volume = 191, .restart = true};
    return room;
  }
  // clang-format on

  void runCustomEntrySequence() override {
    face(kDownLeft);
    // All three conditions are needed: coming back from the jail does not start the meeting, and
    // gangstersMet keeps it from being repeated.
    if (enteredAs() == Place::kFinaleBackDoorRoom && finale.gangstersInTown && !finale.gangstersMet) meetGangsters();
  }

  void lookAtDoor() { say(finale.gangstersInTown ? kLocked : 2, 0); }

  void tryDoor() { finale.gangstersInTown ? say(kLocked, 0) : goThroughDoor(Place::kFinaleJail); }

  void meetGangsters() {
    walkTo({814, 525}, kUpLeft);
    then([this] { say(kMeeting, 2); });
    then([this] { _gangsters.moveToSecond(); });
    // The player walks to the door only when the gangsters have finished moving.
    waitForGangsters();
    then([this] { walkTo(kAtDoor, kUp, Walk::kLoaded); });
    then([this] {
      for (const uint8 line : {3, 6, 9}) {
        say(kMeeting, line, kCast[0].speaker);
        say(kMeeting, line + 1, kCast[1].speaker);
        say(kMeeting, line + 2);
      }
    });
    then([this] { walkTo(kAwayFromDoor, kDown); });
    then([this] {
      say(kMeeting, 12);
      // The meeting counts only once it has been played through. prepareCustomGameplayLoop later
      // reads this flag to place the gangsters.
      finale.gangstersMet = 1;
      _gangsters.letReply(0);
    });
  }

  void lookAtBelonging() {
    say(20, 0);
    // Only kBrought changes here, so looking again cannot undo a later state.
    if (_belonging == kBrought) _belonging = kNoticed;
  }

  void takeBelonging() {
    say(kTakingBelonging, 0);
    then([this] {
      face(kDown);
      // The state is handed over along with the item, and kPocketed makes belongingThere false.
      // The patch and the hotspots then show the thing as gone.
      take(kGangstersBelonging, _belonging, kPocketed);
      say(kTakingBelonging, 1);
    });
  }

  void recordGangsters() {
    // One recording is enough. The test comes before putItemAway, so a second try only brings a
    // remark.
    if (finale.recordings & kGangstersRecorded) return say(kRecording, 4);
    putItemAway();
    say(kRecording, 0);
    then([this] { walkTo(kAtDoor, kUp, Walk::kLoaded); });
    // Frames 0 to 29 bring the recorder up, frame 29 is held for the whole recording, and 30 to 49
    // put it away again.
    then([this] { play(kRecordingClip, {{0, 29}}).sound(27, 48); });
    whileRecording([this] { say(kRecording, 1); });
    whileRecording([this] { _gangsters.moveToSecond(); });
    waitForGangsters();
    whileRecording([this] {
      gangstersSay(0, 1);
      gangstersSay(3, 4);
    });
    whileRecording([this] { _gangsters.moveBackToFirst(); });
    waitForGangsters();
    whileRecording([this] {
      gangstersSay(Gangsters::kReply, Gangsters::kReply);
      say(kRecording, 2);
    });
    then([this] { play(kRecordingClip, {{30, 49}}).sound(0, 49); });
    then([this] {
      // The bit is added with |= because recordings also holds the one for Gina. It is set only
      // after the clip has ended.
      finale.recordings |= kGangstersRecorded;
      walkTo(kAwayFromDoor, kDown);
    });
    then([this] { say(kRecording, 3); });
  }

  // The held frame is set anew at the start of each step, so the recorder stays up while others
  // speak or move. The step is captured by value, as it runs after this call has returned.
  void whileRecording(Step step) {
    then([this, step] {
      hold(kRecordingClip, 29);
      step();
    });
  }

  void gangstersSay(uint8 line, uint8 answer) {
    say(kCast[0].cue, line, kCast[0].speaker);
    say(kCast[1].cue, answer, kCast[1].speaker);
  }

  void waitForGangsters() {
    // The loop does not update the gangsters while they are out of town, so a movement could then
    // never end. The first test keeps the script from waiting forever.
    waitUntil([this] { return !finale.gangstersInTown || !_gangsters.moving(); });
  }

  bool belongingThere() const { return _belonging == kBrought || _belonging == kNoticed; }

  void applyCustomBackgroundPatches() override {
    applyPatch(kFuelGonePatch);
    applyPatch(belongingThere() ? kBelongingThere : kBelongingGone);
  }
  void applyCustomHotspotState(RoomMap &map) override {
    map.keepZones(kFloorZone, kFloorZone);
    // With no gangsters in the way, their spot behaves as the door behind them.
    if (!finale.gangstersInTown) map.hotspot(kGangstersSpot, kDoorSpot);
    // The area around the belonging leads to it while it lies there and afterwards to what is
    // beneath. Its own spot is then switched off.
    map.hotspot(kAroundBelonging, belongingThere() ? kBelongingSpot : kUnderBelonging);
    if (!belongingThere()) map.hotspot(kBelongingSpot, kNoHotspot);
  }
  void customizeHotspot(HotspotView &spot, uint8 item) const override {
    if (spot.id != kDoorSpot) return;
    // An open door is approached by walking into the doorway. A shut one keeps its usual place to
    // stand and gets the locked variant, but only when no item is being used on it.
    if (!finale.gangstersInTown) {
      spot.walk = kInDoor;
      spot.facing = kDown;
    } else if (!item) {
      spot.useVariant = "locked";
    }
  }
  void prepareCustomGameplayLoop() override { _gangsters.takePlaces(finale.gangstersMet); }
  void advanceCustomGameplayLoop(uint32) override {
    if (!finale.gangstersInTown) return;
    // Near means an x of 474 or less. An open inventory or a running script counts as a
    // disturbance.
    const bool undisturbed = !busy() && !inventoryOpen(), playerNear = actor().x <= 474;
    _gangsters.update(now(), {.undisturbed = undisturbed, .playerNear = playerNear, .tauntGoesOn = ambientSpeaking()});
  }
  void drawCustomComposite(DrawTarget surface, bool front) override {
    if (front) return;
    if (finale.gangstersInTown) drawGangsters(surface);
    // The door is drawn last and so lies over the gangsters where they overlap.
    drawClip(surface, kDoorClip, finale.gangstersInTown ? kDoorShut : kDoorOpen);
  }
  void drawGangsters(DrawTarget surface) const {
    for (unsigned gangster = 0; gangster < Gangsters::kCount; ++gangster) {
      const Speaker he = kCast[gangster].speaker;
      // A gangster's mouth moves for scripted lines and for taunts, which run as ambient speech.
      // Without either he gets no mouth at all, which is not the same as mouth 0.
      const bool speaks = speaker() == he || _gangsters.taunting(gangster);
      const auto mouth = speaks ? std::optional(mouthOf(he)) : std::nullopt;
      drawClip(surface, kCast[gangster].clip, _gangsters.frame(gangster, mouth));
    }
  }

  // This is a reference into the story state, so a change made here outlasts the room. The main
  // street sets it to kBrought when the car arrives.
  uint8 &_belonging = finale.saloonPickupState;
  Gangsters _gangsters{_random, _audio, [this](unsigned gangster, uint8 line) {
                         return startAmbientSpeech(kCast[gangster].cue, line, kCast[gangster].speaker);
                       }};
};

}  // namespace

extern const VelmoraRoomEntry kVelmoraRoom8200{
    Scene8200::describe(), &createVelmoraRoom<Scene8200>, {Place::kFinaleBackDoorRoomFromJail}};

}  // namespace Kestravel::Velmora
