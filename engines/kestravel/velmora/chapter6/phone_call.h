// Sushi's call to Verudoduz, which sets up the last meeting.
#pragma once

#include <optional>

#include "velmora/chapter6/finale_story.h"
#include "velmora/chapter6/phone_window.h"
#include "velmora/chapter6/sushi_at_desk.h"
#include "velmora/scene/room_scene.h"

namespace Kestravel::Velmora {

// Queues the whole call on the office's scene and owns the phone window while it is needed. The
// queued steps capture this object, so it must outlive them.
class PhoneCall {
public:
  static constexpr uint16 kTalk = 83;  // cue

  PhoneCall(VelmoraRoomScene &office, SushiAtDesk &sushi) : _room(office), _sushi(sushi) {}

  void listen() {
    _room.exchange(kTalk, 5);
    _room.then([this] { turnSushiToPhone(); });
    _room.then([this] { _room.say(kAnswers, 6, kSushi); });
    _room.then([this] { turnSushiToPlayer(); });
    _room.then([this] {
      _room.say(kAnswers, 7, kSushi);
      _room.exchange(kTalk, 8);
      _room.say(kTalk, 9);
    });
    _room.then([this] { turnSushiToPhone(); });
    // The call queues its own steps from inside this one; the order here relies on them running
    // before Sushi turns back.
    _room.then([this] { callVerudoduz(); });
    _room.then([this] { turnSushiToPlayer(); });
    _room.then([this] {
      _room.say(kAnswers, 18, kSushi);
      _room.exchange(kTalk, {19, 25});
    });
  }

  void update() {
    if (_phone) _phone->update(_room.now());
  }
  // Passing Verudoduz's mouth makes the portrait move with his lines and not with Sushi's.
  void draw(DrawTarget surface) const {
    if (_phone) _phone->draw(surface, _room.mouthOf(kVerudoduz));
  }

private:
  static constexpr uint16 kAnswers = 93;
  static constexpr Speaker kVerudoduz = kSecondPartner, kUnseenVoice = kThirdPartner;

  // The window must exist before the first passage is queued, since the steps use it unchecked.
  // Four passages alternate with three stretches of talk, and the window goes after the last.
  void callVerudoduz() {
    _phone.emplace();
    watchPassage();
    _room.then([this] { talkOnPhone({10, 12}); });
    watchPassage();
    _room.then([this] { talkOnPhone({13, 15}); });
    watchPassage();
    _room.then([this] {
      talkOnPhone({16, 16});
      _room.say(kTalk, 17, kUnseenVoice);
      _room.say(kAnswers, 17, kVerudoduz);
    });
    watchPassage();
    _room.then([this] { _phone.reset(); });
  }

  // The wait ends when update() has carried the film past the passage, so update() must keep being
  // called meanwhile.
  void watchPassage() {
    _room.then([this] { _phone->playNextPassage(_room.now()); });
    _room.waitUntil([this] { return !_phone->playing(); });
  }

  // Both ends count: {10, 12} queues six lines, Verudoduz's and then Sushi's for each number.
  void talkOnPhone(Lines lines) {
    for (int line = lines.first; line <= lines.last; ++line) {
      _room.say(kTalk, line, kVerudoduz);
      _room.say(kAnswers, line, kSushi);
    }
  }

  void turnSushiToPlayer() {
    _sushi.turnToPlayer();
    _room.waitFor(_sushi);
  }

  void turnSushiToPhone() {
    _sushi.turnToPhone();
    _room.waitFor(_sushi);
  }

  VelmoraRoomScene &_room;
  SushiAtDesk &_sushi;
  std::optional<PhoneWindow> _phone;
};

}  // namespace Kestravel::Velmora
