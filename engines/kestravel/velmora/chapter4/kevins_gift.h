// Kevin gets his gift: he admires it, gives his tip if he has not yet, and leaves the workshop.
#pragma once

#include "velmora/chapter4/kevin.h"
#include "velmora/scene/room_scene.h"

namespace Kestravel::Velmora {

// Plays the gift scene as a chain of queued steps that alternate between clips and spoken lines.
// Kevin is shown either by these clips or by the talking pose set on the shared Kevin object, and
// movesKevin() tells the room which of the two applies.
class KevinsGift {
public:
  static constexpr uint16 kGiving = 28;  // cue

  static void addTo(VelmoraRoom &workshop) {
    workshop.clips.insert(workshop.clips.end(), {kTaking, kAdmiring, kLeaving, kHandingOver});
  }

  KevinsGift(VelmoraRoomScene &workshop, Kevin &kevin) : _room(workshop), _kevin(kevin) {}

  void handOver() {
    _room.talk(kGiving, {1, 3}, kPlayer);
    _room.then([this] {
      // Kevin waits on frame 0 for 13 steps while the player's clip, 56 steps long, begins. His
      // own ends at frame 101, the first mouth of the pose in letKevinSpeak(), so the change to
      // speech doesn't show.
      _room.play(kTaking, {times(13, {0}), {1, 101}}).over(kHandingOver, {{0}, {0, 32}, times(8, {32}), {33, 46}});
    });
    _room.then([this] { letKevinSpeak(4); });
    _room.then([this] { admire({0, 95}, 9); });
    // The clip is played back from 95 to 79 between the two remarks, and at the end from 4 to 0,
    // its starting frame.
    _room.then([this] { _room.play(kAdmiring, {{95, 79}}).showActor(); });
    _room.then([this] { admire({4, 78}, 10); });
    _room.then([this] { _room.play(kAdmiring, {{4, 0}}).showActor(); });
    _room.then([this] {
      letKevinSpeak(5);
      // Testing sets the flag, so the tip is given once. It belongs to this step because Kevin
      // leaves in the next.
      if (!std::exchange(_room.records().town.kevinTipHeard, 1)) getTipInTime();
    });
    _room.then([this] {
      _room.play(kLeaving).showActor().soundFrom(38, 33, {607, 200}, 255, 1).footsteps(kStepsAway, 3);
    });
  }

  // kHandingOver isn't asked about: it runs over kTaking, which is counted already.
  bool movesKevin() const { return _room.playing(kTaking) || _room.playing(kAdmiring) || _room.playing(kLeaving); }

private:
  static constexpr Clip kTaking{30, 107}, kAdmiring{31, 96}, kLeaving{32, 121}, kHandingOver{34, 47};  // chunk, frames
  static constexpr Footstep kStepsAway[] = {{50, 560}, {57, 610}, {63, 660},  {70, 710},   {77, 760},  {84, 810},
                                            {91, 860}, {98, 910}, {106, 960}, {113, 1010}, {120, 1060}};

  void letKevinSpeak(uint8 line) {
    // The pose outlasts the line; he stays in it until resumeWork() or rest() is called.
    _kevin.talk(kTaking, 101);
    _room.say(kGiving, line, kKevin);
  }

  void admire(FrameRun frames, uint8 line) {
    // The line starts in the middle of the clip, which is told to run on during speech.
    _room.play(kAdmiring, {frames}).showActor().speech(DuringSpeech::kRuns).atFrame(14, [this, line] {
      _room.say(kGiving, line, kKevin);
    });
  }

  void getTipInTime() {
    _room.say(kGiving, 6);
    _room.say(kGiving, 11);
    _room.say(Kevin::kAnswers, 16, kKevin);
    _room.exchange(Kevin::kAsks, 15);
    _room.say(kGiving, 12);
    _room.say(Kevin::kAnswers, 7, kKevin);
  }

  VelmoraRoomScene &_room;
  Kevin &_kevin;
};

}  // namespace Kestravel::Velmora
